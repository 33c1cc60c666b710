#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// What a parent offers a child along one axis: a mode in the top two bits, pixels in the rest.
namespace MeasureSpec {

/// As large as the child likes.
inline constexpr uint32_t UNSPECIFIED = 0;
inline constexpr uint32_t EXACTLY = 0x40000000;
inline constexpr uint32_t AT_MOST = 0x80000000;
inline constexpr uint32_t MODE_MASK = 0xC0000000;

constexpr uint32_t Make(int size, uint32_t mode) {
    return (static_cast<uint32_t>(size) & ~MODE_MASK) | mode;
}
constexpr uint32_t GetMode(uint32_t spec) {
    return spec & MODE_MASK;
}
constexpr int GetSize(uint32_t spec) {
    return static_cast<int>(spec & ~MODE_MASK);
}

}  // namespace MeasureSpec

// What a child returns: pixels in the low 24 bits, states in the top 8.
inline constexpr uint32_t MEASURED_SIZE_MASK = 0x00FFFFFF;
inline constexpr uint32_t MEASURED_STATE_MASK = 0xFF000000;
/// The child needs more room than it was offered.
inline constexpr uint32_t MEASURED_STATE_TOO_SMALL = 0x01000000;
/// In a combined state, that of the height stands this many bits below that of the width.
inline constexpr int MEASURED_HEIGHT_STATE_SHIFT = 16;

}  // namespace KIVO::QOR
