#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// The engine's steady clock. Delays, fades, flings and gestures read the time here. Tests can set
/// it. Tests of an application do so through the host class `Hand`.
class SteadyClock {
public:
    static int64_t NowNs();

    /// Stops the clock at `nanoseconds` until Release is called. This wakes no message loop: one
    /// that waits for a delayed message reads the new time when another message wakes it, or when
    /// the delay has passed in real time.
    static void Set(int64_t nanoseconds);
    static void Release();
    static bool IsSet();
};

namespace TimeUtils {

/// Despite its name, returns the time of the steady clock in whole milliseconds, not the time of
/// day.
int64_t CurrentTimeMillis();

/// Returns the interval between two frames in microseconds, or 0 for 0 frames per second.
constexpr unsigned long long operator""_FPS(unsigned long long framesPerSecond) {
    return framesPerSecond == 0 ? 0 : 1'000'000 / framesPerSecond;
}

}  // namespace TimeUtils

}  // namespace KIVO::QOR
