#include "qor/text/paragraph/text_decorator_info.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "qor/text/paragraph/layout_records.h"

namespace KIVO::QOR {
namespace {

// As parts of the text size.
constexpr float UNDERLINE_DEPTH = 1 / 12.0f;
constexpr float STRIKE_THROUGH_HEIGHT = 0.3134921f;
constexpr float THICKNESS = 1 / 18.0f;

float GetDefaultThickness(int textSize) {
    return std::max(1.0f, static_cast<float>(textSize) * THICKNESS);
}

}  // namespace

bool TextDecoratorInfo::Merge(const TextDecoratorInfo& other) {
    // Where the direction changes, neighbours in the text may stand apart.
    const float gap = std::max(x, other.x) - std::min(x + width, other.x + other.width);
    const bool adjacent =
        (start == other.end || end == other.start) && std::fabs(gap) <= LARGEST_UNSEEN_GAP;
    const bool alike =
        underline == other.underline && strikeThrough == other.strikeThrough &&
        underlineColor == other.underlineColor && strikeThroughColor == other.strikeThroughColor &&
        baselineShift == other.baselineShift && textSize == other.textSize &&
        NearlyEqual(y, other.y) && NearlyEqual(underlineThickness, other.underlineThickness);
    if (!adjacent || !alike) {
        return false;
    }
    start = std::min(start, other.start);
    end = std::max(end, other.end);
    x = std::min(x, other.x);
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
