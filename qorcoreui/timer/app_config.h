#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Settings that hold for the whole process.
class AppConfig {
public:
    /// What animations count their frames by, and timers turn periods into frames with.
    static uint64_t framePerSecond_;
};

}  // namespace KIVO::QOR
