#include "qor/text/paragraph/text_decorator_info.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "qor/text/paragraph/layout_records.h"

namespace KIVO::QOR {
namespace {

// The thickness of both lines, and the distance of their top edges from the baseline, as fractions
// of the text size. The middle of the strike-through is 2/7 above the baseline.
constexpr float THICKNESS = 1 / 18.0f;
constexpr float UNDERLINE_DEPTH = 1 / 12.0f;
constexpr float STRIKE_THROUGH_HEIGHT = 2 / 7.0f + THICKNESS / 2;

float GetDefaultThickness(int textSize) {
    return std::max(1.0f, static_cast<float>(textSize) * THICKNESS);
}

}  // namespace

bool TextDecoratorInfo::Merge(const TextDecoratorInfo& other) {
    const bool adjacent = std::fabs(other.x - x - width) <= LARGEST_UNSEEN_GAP;
    const bool alike =
        underline == other.underline && strikeThrough == other.strikeThrough &&
        underlineColor == other.underlineColor && strikeThroughColor == other.strikeThroughColor &&
        baselineShift == other.baselineShift && textSize == other.textSize &&
        NearlyEqual(y, other.y) && NearlyEqual(underlineThickness, other.underlineThickness);
    if (!adjacent || !alike) {
        return false;
    }
    width += other.width;
    return true;
}

Rect TextDecoratorInfo::GetUnderline() const {
    const float top = y + static_cast<float>(textSize) * UNDERLINE_DEPTH;
    return Rect(x, top + static_cast<float>(baselineShift), width,
                underlineThickness > 0 ? underlineThickness : GetDefaultThickness(textSize));
}

Rect TextDecoratorInfo::GetStrikeThrough() const {
    const float top = y - static_cast<float>(textSize) * STRIKE_THROUGH_HEIGHT;
    return Rect(x, top + static_cast<float>(baselineShift), width, GetDefaultThickness(textSize));
}

}  // namespace KIVO::QOR
