#pragma once

#include <concepts>
#include <limits>
#include <string>

/// The store of system parameters. The desktop has none: every key returns the caller's default.
namespace KIVO::system {

std::string GetParameter(const std::string& key, const std::string& def);
bool GetBoolParameter(const std::string& key, bool def);

template <std::unsigned_integral T>
T GetUintParameter(const std::string& /*key*/, T def, T /*max*/ = std::numeric_limits<T>::max()) {
    return def;
}

/// False: nothing is stored.
bool SetParameter(const std::string& key, const std::string& value);

std::string GetDeviceType();

}  // namespace KIVO::system
