#pragma once

/// The host's numbers for types of device. The engine behaves differently only on a watch.
namespace KIVO::QOR::DeviceType {

inline constexpr int WATCH = 6;

}  // namespace KIVO::QOR::DeviceType
