#pragma once

namespace KIVO::QOR::Platform {

/// Returns the host's number for the platform for which the engine was built.
constexpr int GetPlatformType() {
    constexpr int DESKTOP = 3;
    return DESKTOP;
}

}  // namespace KIVO::QOR::Platform
