#pragma once

#include <cstdint>

#include "base/shared_data_pointer.h"
#include "qor/text/rich/rich_style.h"

namespace KIVO::QOR {

/// A style and its range [start, end) in a rich text, in UTF-16 units. The rich text adapts the
/// range to every edit.
struct RangedRichStyle {
    /// Says whether the range grows when text is inserted exactly at its start or end.
    enum Flag : uint8_t { INCLUDE_NONE, INCLUDE_START, INCLUDE_END, INCLUDE_BOTH };

    /// `flag` is a Flag. Its other bits are ignored.
    void SetFlag(uint8_t flag) {
        includeStart = (flag & INCLUDE_START) != 0;
        includeEnd = (flag & INCLUDE_END) != 0;
    }
    Flag GetFlag() const { return static_cast<Flag>(includeStart | includeEnd << 1); }

    uint32_t start = 0;
    uint32_t end = 0;
    bool includeStart = false;
    bool includeEnd = false;
    /// The type and capability that the style had when it was applied. Lookups use these.
    RichStyle::TypeID type{};
    uint32_t capability = 0;
    /// Becomes null when the style is destroyed.
    SharedDataPointer<RichStyle> style;
};

}  // namespace KIVO::QOR
