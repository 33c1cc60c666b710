#pragma once

#include <cstdint>

namespace minikin {

/// How tall the glyphs of a family are. Some scripts have a compact design for user interfaces, and
/// an elegant one with natural heights for reading.
enum class FamilyVariant : uint8_t { DEFAULT = 0, COMPACT = 1, ELEGANT = 2 };

}  // namespace minikin
