#pragma once

/// The host's numbers for types of device. Apart from the default focus border, which only some
/// types have, the engine behaves differently only on a watch.
namespace KIVO::QOR::DeviceType {

inline constexpr int WATCH = 6;

}  // namespace KIVO::QOR::DeviceType
