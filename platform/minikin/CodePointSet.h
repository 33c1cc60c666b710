#pragma once

#include <array>
#include <cstdint>
#include <vector>

struct hb_set_t;

namespace minikin {

/// An immutable set of code points. A lookup takes constant time.
class CodePointSet {
public:
    /// A page is 256 code points that differ only in their lowest PAGE_SHIFT bits.
    static constexpr uint32_t PAGE_SHIFT = 8;

    CodePointSet() = default;
    explicit CodePointSet(const hb_set_t* codePoints);

    /// Returns whether the set contains `codePoint`.
    bool get(uint32_t codePoint) const {
        const uint32_t page = codePoint >> PAGE_SHIFT;
        if (page >= pageIndex_.size()) {
            return false;
        }
        return (pages_[pageIndex_[page]][wordOf(codePoint)] & maskOf(codePoint)) != 0;
    }

    /// Returns one more than the largest code point in the set; 0 if it is empty.
    uint32_t length() const { return length_; }

    /// Returns whether the set has a code point of that page.
    bool hasPage(uint32_t page) const { return page < pageIndex_.size() && pageIndex_[page] != 0; }
    uint32_t pageCount() const { return static_cast<uint32_t>(pageIndex_.size()); }

private:
    using Page = std::array<uint64_t, 4>;  // one bit for each code point

    /// Returns which of the four numbers of its page has the bit of a code point.
    static uint32_t wordOf(uint32_t codePoint) { return (codePoint & 0xFF) >> 6; }
    /// Returns a number in which only the bit of the code point is set.
    static uint64_t maskOf(uint32_t codePoint) { return uint64_t{1} << (codePoint & 63); }

    std::vector<uint16_t> pageIndex_;  // by page, its index in pages_
    std::vector<Page> pages_;          // the first one is empty, and stands for all empty pages
    uint32_t length_ = 0;
};

}  // namespace minikin
