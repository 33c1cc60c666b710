#pragma once

/// The host's numbers for types of device. Only this one has a look and a feel of its own.
namespace KIVO::QOR::DeviceType {

inline constexpr int WATCH = 6;

}  // namespace KIVO::QOR::DeviceType
