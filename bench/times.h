#pragma once

#include <algorithm>
#include <chrono>
#include <ctime>
#include <vector>

namespace KIVO::QOR::Bench {

/// Measures how long each run of a function takes.
template <typename Clock>
class TimesBy {
public:
    template <typename Function>
    void Add(Function function) {
        const auto start = Clock::now();
        function();
        times_.push_back(Clock::now() - start);
    }

    /// Returns the median of all runs. Unlike the mean, it hardly changes when other programs slow
    /// down a few runs.
    double MedianInMicroseconds() {
        const auto middle = times_.begin() + times_.size() / 2;
        std::nth_element(times_.begin(), middle, times_.end());
        return middle->count();
    }

private:
    std::vector<std::chrono::duration<double, std::micro>> times_;
};

/// Measures the processor time of the calling thread. Waiting for other programs does not count.
struct ThreadClock {
    static std::chrono::nanoseconds now() {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
    }
};

using Times = TimesBy<std::chrono::steady_clock>;
using ThreadTimes = TimesBy<ThreadClock>;

/// Returns the median of `times` divided by that of `reference`.
template <typename Clock>
double Ratio(TimesBy<Clock>& times, TimesBy<Clock>& reference) {
    return times.MedianInMicroseconds() / reference.MedianInMicroseconds();
}

}  // namespace KIVO::QOR::Bench
