#pragma once

#include <concepts>
#include <limits>
#include <string>

/// Reads and writes the parameters of the system. The desktop has none, so that the getters return
/// `defaultValue` for every key.
namespace KIVO::system {

std::string GetParameter(const std::string& key, const std::string& defaultValue);
bool GetBoolParameter(const std::string& key, bool defaultValue);

template <std::unsigned_integral T>
T GetUintParameter(const std::string& /*key*/, T defaultValue,
                   T /*max*/ = std::numeric_limits<T>::max()) {
    return defaultValue;
}

/// Stores nothing, and returns false.
bool SetParameter(const std::string& key, const std::string& value);

/// Returns a fixed text on the desktop.
std::string GetDeviceType();

}  // namespace KIVO::system
