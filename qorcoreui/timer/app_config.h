#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Settings that hold for the whole process.
class AppConfig {
public:
    /// What animations count their frames by, and timers turn periods into frames with.
    static uint64_t framePerSecond_;
    /// While true, a component with gestures consumes its touches, and a gesture that wins takes
    /// the touch away from the components below its own.
    static bool isTouchGestureBound_;
};

}  // namespace KIVO::QOR
