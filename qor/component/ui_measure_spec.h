#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// A spec is a size that a parent gives a child to measure itself on one axis. It has a mode in the
/// top two bits, and pixels in the rest.
namespace MeasureSpec {

/// The child may have any size.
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

// A measured size, which a child returns, has pixels in the low 24 bits and states in the top 8.
inline constexpr uint32_t MEASURED_SIZE_MASK = 0x00FFFFFF;
inline constexpr uint32_t MEASURED_STATE_MASK = 0xFF000000;
/// The child needs more space than the spec allows.
inline constexpr uint32_t MEASURED_STATE_TOO_SMALL = 0x01000000;
/// UIComponent::GetMeasuredState returns the states of both axes. Those of the height are shifted
/// right by this many bits.
inline constexpr int MEASURED_HEIGHT_STATE_SHIFT = 16;

}  // namespace KIVO::QOR
