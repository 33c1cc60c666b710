#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// A part of a text, in UTF-16 units. It does not include the unit at `end`.
struct TextRange {
    uint32_t start = 0;
    uint32_t end = 0;

    uint32_t Length() const { return end - start; }
    bool operator==(const TextRange&) const = default;
};

}  // namespace KIVO::QOR
