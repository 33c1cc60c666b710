/*
 * Copies a HarfBuzz set into a two-level bit table, so that a lookup takes two array accesses.
 */
#include "platform/minikin/CodePointSet.h"

#include <hb.h>

#include <algorithm>

namespace minikin {
namespace {

constexpr uint32_t CODE_POINTS = 0x110000;

}  // namespace

CodePointSet::CodePointSet(const hb_set_t* codePoints) {
    hb_codepoint_t first = HB_SET_VALUE_INVALID;
    hb_codepoint_t last = HB_SET_VALUE_INVALID;
    while (hb_set_next_range(codePoints, &first, &last) && first < CODE_POINTS) {
        // A range may begin below the limit and end above it.
        last = std::min(last, CODE_POINTS - 1);
        length_ = last + 1;
        pageIndex_.resize((last >> PAGE_SHIFT) + 1);
        // The first page stays empty. It stands for all pages without code points.
        pages_.resize(std::max<size_t>(pages_.size(), 1));
        for (uint32_t codePoint = first; codePoint <= last; ++codePoint) {
            uint16_t& index = pageIndex_[codePoint >> PAGE_SHIFT];
            // Index 0 marks a page without code points so far, so its bits get storage only when
            // the first one arrives.
            if (index == 0) {
                index = static_cast<uint16_t>(pages_.size());
                pages_.emplace_back();
            }
            pages_[index][wordOf(codePoint)] |= maskOf(codePoint);
        }
    }
}

}  // namespace minikin
