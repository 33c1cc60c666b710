#pragma once

#include <cstdint>

#include "base/shared_data_pointer.h"
#include "qor/text/rich/rich_style.h"

namespace KIVO::QOR {

/// A style over the units [start, end) of a rich text, which moves the range with every edit.
struct RangedRichStyle {
    /// Whether text that is inserted exactly at an edge joins the range.
    enum Flag : uint8_t { INCLUDE_NONE, INCLUDE_START, INCLUDE_END, INCLUDE_BOTH };

    /// Only the two low bits count.
    void SetFlag(uint8_t flag) {
        includeStart = (flag & INCLUDE_START) != 0;
        includeEnd = (flag & INCLUDE_END) != 0;
    }
    Flag GetFlag() const { return static_cast<Flag>(includeStart | includeEnd << 1); }

    uint32_t start = 0;
    uint32_t end = 0;
    bool includeStart = false;
    bool includeEnd = false;
    /// What the style was when it was applied: a rich text finds it by these.
    RichStyle::TypeID type{};
    uint32_t capability = 0;
    /// Reads null once the style is gone.
    SharedDataPointer<RichStyle> style;
};

}  // namespace KIVO::QOR
