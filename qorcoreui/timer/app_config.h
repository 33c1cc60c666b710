#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Settings that hold for the whole process.
class AppConfig {
public:
    /// The frame rate that the engine assumes where it converts between times and frames.
    static uint64_t framePerSecond_;
    /// True by default. Then gesture recognizers also affect how touches are dispatched:
    /// - A component with recognizers consumes its touches, even without a touch listener.
    /// - A recognizer wins only if it can take the touch away from the components inside its own
    ///   component. If one of them forbids that, the recognizer loses.
    static bool isTouchGestureBound_;
};

}  // namespace KIVO::QOR
