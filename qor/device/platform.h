#pragma once

namespace KIVO::QOR::Platform {

/// The host's number for what the engine was built for.
constexpr int GetPlatformType() {
    constexpr int DESKTOP = 3;
    return DESKTOP;
}

}  // namespace KIVO::QOR::Platform
