#pragma once

#include <cstdint>

namespace minikin {

/// The four letters of an axis name, the first in the highest byte: "wght" is 0x77676874.
using AxisTag = uint32_t;

/// The value of one axis of a variable font.
struct FontVariation {
    FontVariation(AxisTag tag, float setting) : axisTag(tag), value(setting) {}

    bool operator==(const FontVariation&) const = default;

    AxisTag axisTag;
    float value;
};

}  // namespace minikin
