#pragma once

#include <cstdint>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// A stretch of a line that is underlined, struck through or both. Colours are ARGB.
struct TextDecoratorInfo {
    /// Extends this stretch by `other` if that looks the same and begins where this one ends.
    /// Returns false, and changes nothing, if it does not.
    bool Merge(const TextDecoratorInfo& other);
    Rect GetUnderline() const;
    Rect GetStrikeThrough() const;

    float x = 0;
    float y = 0;  // the baseline
    float width = 0;
    int textSize = 0;
    int baselineShift = 0;  // in pixels, downwards
    bool underline = false;
    bool strikeThrough = false;
    uint32_t underlineColor = 0;
    uint32_t strikeThroughColor = 0;
    float underlineThickness = 0;  // 0 or less means the default
};

}  // namespace KIVO::QOR
