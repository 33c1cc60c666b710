#include "platform/image/row_shrinker.h"

#include <algorithm>

namespace KIVO::Media {

namespace {

constexpr int CHANNELS = 4;

}  // namespace

RowShrinker::RowShrinker(SkISize picture, const SkPixmap& target)
    : picture_(picture), target_(target), sums_(size_t(picture.width()) * CHANNELS) {}

void RowShrinker::AddRow(const uint8_t* row) {
    for (int left = target_.height(); left > 0;) {
        const int part = std::min(left, picture_.height() - weight_);
        for (size_t i = 0; i < sums_.size(); ++i) {
            sums_[i] += part * row[i];
        }
        left -= part;
        weight_ += part;
        if (weight_ == picture_.height()) {
            FinishRow();
        }
    }
}

void RowShrinker::FinishRow() {
    const double whole = static_cast<double>(picture_.width()) * picture_.height();
    auto* pixel = static_cast<uint8_t*>(target_.writable_addr(0, row_));
    const uint32_t* column = sums_.data();
    int left = target_.width();  // of the column, which counts for as many as the target has
    for (int x = 0; x < target_.width(); ++x, pixel += CHANNELS) {
        double sums[CHANNELS] = {};
        for (int filled = 0; filled < picture_.width();) {
            const int part = std::min(left, picture_.width() - filled);
            for (int channel = 0; channel < CHANNELS; ++channel) {
                sums[channel] += static_cast<double>(part) * column[channel];
            }
            filled += part;
            left -= part;
            if (left == 0) {
                column += CHANNELS;
                left = target_.width();
            }
        }
        std::ranges::transform(
            sums, pixel, [whole](double sum) { return static_cast<uint8_t>(sum / whole + 0.5); });
    }
    std::ranges::fill(sums_, 0);
    weight_ = 0;
    ++row_;
}

}  // namespace KIVO::Media
