#include "qor/text/paragraph/text_decorator_info.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "qor/text/paragraph/layout_records.h"

namespace KIVO::QOR {
namespace {

// Fractions of the text size.
constexpr float UNDERLINE_DEPTH = 1 / 12.0f;         // below the baseline
constexpr float STRIKE_THROUGH_HEIGHT = 0.3134921f;  // above the baseline
constexpr float THICKNESS = 1 / 18.0f;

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
