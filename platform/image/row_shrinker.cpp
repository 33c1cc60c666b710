#include "platform/image/row_shrinker.h"

#include <algorithm>

namespace KIVO::Media {

namespace {

constexpr int CHANNELS = 4;

}  // namespace

RowShrinker::RowShrinker(SkISize picture, const SkPixmap& target)
    : picture_(picture), target_(target), sums_(size_t(picture.width()) * CHANNELS) {}

void RowShrinker::AddRow(const uint8_t* row) {
    // The row has as many units as the target has rows, and a row of the target as many as the
    // picture has rows. So the row may lie partly in one row of the target and partly in the next.
    for (int unitsLeft = target_.height(); unitsLeft > 0;) {
        const int units = std::min(unitsLeft, picture_.height() - filledHeight_);
        for (size_t i = 0; i < sums_.size(); ++i) {
            sums_[i] += units * row[i];
        }
        unitsLeft -= units;
        filledHeight_ += units;
        if (filledHeight_ == picture_.height()) {
            FinishRow();
        }
    }
}

void RowShrinker::FinishRow() {
    const double unitsOfPixel = static_cast<double>(picture_.width()) * picture_.height();
    auto* pixel = static_cast<uint8_t*>(target_.writable_addr(0, targetRow_));
    const uint32_t* column = sums_.data();  // the current column of the picture
    int unitsLeft = target_.width();        // in that column
    for (int x = 0; x < target_.width(); ++x, pixel += CHANNELS) {
        // Adds up the columns that the pixel covers, each multiplied by its units in the pixel.
        double sums[CHANNELS] = {};
        for (int filledWidth = 0; filledWidth < picture_.width();) {
            const int units = std::min(unitsLeft, picture_.width() - filledWidth);
            for (int channel = 0; channel < CHANNELS; ++channel) {
                sums[channel] += static_cast<double>(units) * column[channel];
            }
            filledWidth += units;
            unitsLeft -= units;
            if (unitsLeft == 0) {
                column += CHANNELS;
                unitsLeft = target_.width();
            }
        }
        std::ranges::transform(sums, pixel, [unitsOfPixel](double sum) {
            return static_cast<uint8_t>(sum / unitsOfPixel + 0.5);
        });
    }
    std::ranges::fill(sums_, 0);
    filledHeight_ = 0;
    ++targetRow_;
}

}  // namespace KIVO::Media
