#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// The steady clock behind every delay, fade, fling and gesture. Tests set it by hand.
class SteadyClock {
public:
    static int64_t NowNs();

    /// From now on NowNs returns `nanoseconds`, until Release. Waits that are under way keep their
    /// real time; loops look at the clock again when they are woken.
    static void Set(int64_t nanoseconds);
    static void Release();
    static bool IsSet();
};

namespace TimeUtils {

/// The steady clock in whole milliseconds. Not the time of day.
int64_t CurrentTimeMillis();

/// The interval between two frames in microseconds; 0 for 0 frames per second.
constexpr unsigned long long operator""_FPS(unsigned long long framesPerSecond) {
    return framesPerSecond == 0 ? 0 : 1'000'000 / framesPerSecond;
}

}  // namespace TimeUtils

}  // namespace KIVO::QOR
