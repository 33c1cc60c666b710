#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Settings that hold for the whole process.
class AppConfig {
public:
    /// The frame rate that the engine assumes where it converts between times and frames.
    static uint64_t framePerSecond_;
    /// While true, a component with gesture recognizers consumes its touches. Before a recognizer
    /// wins, it takes the touch away from the components inside its owner. If one of these
    /// components forbids that, the recognizer loses.
    static bool isTouchGestureBound_;
};

}  // namespace KIVO::QOR
