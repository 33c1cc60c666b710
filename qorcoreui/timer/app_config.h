#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Settings that hold for the whole process.
class AppConfig {
public:
    /// The frame rate that the engine assumes where it converts between times and frames.
    static uint64_t framePerSecond_;
    /// While true, a component with gesture recognizers consumes its touches. Before one of its
    /// recognizers wins, the component takes the touch over from the components inside it. If one
    /// of these forbids that, the recognizer loses.
    static bool isTouchGestureBound_;
};

}  // namespace KIVO::QOR
