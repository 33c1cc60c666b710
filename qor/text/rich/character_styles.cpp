#include "qor/text/rich/character_styles.h"

#include <cmath>

#include "base/numbers.h"
#include "base/util.h"

namespace KIVO::QOR {
namespace {

/// The pixels of 1 vp. The number is fixed, because a style does not know the screen on which it is
/// shown.
constexpr float DENSITY = 3.0f;
/// The factor for the text size of sub- and superscripts.
constexpr float SCRIPT_SCALE = 0.6666667f;

int RoundToInt(float value) {
    return TruncToInt(std::round(value));
}

/// Shrinks the text, and shifts it so that `edge`, its ascent or descent, stays in place.
void ShrinkTowards(float QORPaint::FontMetrics::*edge, QORPaint& paint) {
    const float edgeBefore = paint.GetFontMetrics().*edge;
    paint.SetTextSize(TruncToInt(static_cast<float>(paint.GetTextSize()) * SCRIPT_SCALE));
    paint.SetBaselineShift(TruncToInt(edgeBefore - paint.GetFontMetrics().*edge));
}

}  // namespace

void BackgroundColorRichStyle::UpdatePaint(QORPaint& paint) const {
    paint.SetBackgroundColor(color_);
}

void FontRichStyle::UpdatePaint(QORPaint& paint) const {
    paint.SetFont(&font_);
}

void FontSizeRichStyle::UpdatePaint(QORPaint& paint) const {
    // Each constructor sets either the ratio or the size.
    if (ratio_ > 0) {
        paint.SetTextSize(RoundToInt(ratio_ * static_cast<float>(paint.GetTextSize())));
    } else if (size_ != 0) {
        const bool isScaled = sizeType_ == VP || sizeType_ == FP;
        paint.SetTextSize(isScaled ? RoundToInt(Util::vp2px(static_cast<float>(size_), DENSITY))
                                   : static_cast<int>(size_));
    }
}

void ForegroundColorRichStyle::UpdatePaint(QORPaint& paint) const {
    paint.SetColor(color_);
}

void HorizontalScaleRichStyle::UpdatePaint(QORPaint& paint) const {
    paint.SetScaleX(scale_);
}

void StrikeThroughRichStyle::UpdatePaint(QORPaint& paint) const {
    paint.SetStrikeThrough(true);
}

void SubscriptRichStyle::UpdatePaint(QORPaint& paint) const {
    ShrinkTowards(&QORPaint::FontMetrics::descent, paint);
}

void SuperscriptRichStyle::UpdatePaint(QORPaint& paint) const {
    ShrinkTowards(&QORPaint::FontMetrics::ascent, paint);
}

void UnderlineRichStyle::UpdatePaint(QORPaint& paint) const {
    paint.SetUnderline(true);
    if (hasColor_) {
        paint.SetDecorationColor(color_);
    }
}

}  // namespace KIVO::QOR
