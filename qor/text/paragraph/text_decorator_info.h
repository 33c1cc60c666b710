#pragma once

#include <cstdint>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// A stretch of a line that is underlined, struck through or both. Colours are ARGB.
struct TextDecoratorInfo {
    /// Takes in the other, which stands behind it, when both make one bar. False, and no change,
    /// when they do not.
    bool Merge(const TextDecoratorInfo& other);
    Rect GetUnderline() const;
    Rect GetStrikeThrough() const;

    float x = 0;
    float y = 0;  // the baseline
    float width = 0;
    int textSize = 0;
    int baselineShift = 0;
    bool underline = false;
    bool strikeThrough = false;
    uint32_t underlineColor = 0;
    uint32_t strikeThroughColor = 0;
    float underlineThickness = 0;  // 0 or less stands for the default
};

}  // namespace KIVO::QOR
