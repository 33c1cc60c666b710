#pragma once

#include <algorithm>
#include <cstdint>

namespace minikin {

/// A stretch of text, in UTF-16 units; the end is exclusive. An end before the start makes it
/// empty.
class Range {
public:
    Range() = default;
    Range(uint32_t start, uint32_t end) : start_(start), end_(std::max(start, end)) {}

    uint32_t getStart() const { return start_; }
    uint32_t getEnd() const { return end_; }
    uint32_t getLength() const { return end_ - start_; }
    bool isEmpty() const { return start_ == end_; }

    /// Returns the units that lie in both ranges; empty if there are none.
    Range intersection(const Range& other) const {
        const uint32_t start = std::max(start_, other.start_);
        return {start, std::min(end_, other.end_)};
    }

    bool operator==(const Range&) const = default;

private:
    uint32_t start_ = 0;
    uint32_t end_ = 0;
};

}  // namespace minikin
