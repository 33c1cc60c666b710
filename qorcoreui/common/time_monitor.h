#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>

namespace KIVO::QOR {

/// Measures how long something takes, once or repeatedly. Each measurement, from Begin to End,
/// gives one sample in whole microseconds.
class TimeMonitor {
public:
    /// Deletes all samples and cancels the running measurement.
    void Reset();
    /// Begins a measurement. Does nothing while a measurement is running.
    void Begin();
    /// Ends the running measurement, if there is one. Returns the number of samples.
    size_t End();

    /// Returns the sum of the samples with an index from `from` up to, but not including, `to`.
    /// Returns 0 if there are none.
    uint64_t GetTotalTime(unsigned long from, unsigned long to) const;
    /// Returns the average of these samples, rounded to the nearest microsecond. An exact half is
    /// rounded down. Returns 0 if there are none.
    uint64_t GetAverageTime(unsigned long from, unsigned long to) const;

    size_t Size() const { return samples_.size(); }
    /// Returns the most recent sample, or 0 if there is none.
    uint64_t LastestTime() const { return samples_.empty() ? 0 : samples_.back(); }
    bool IsActive() const { return active_; }

private:
    bool active_ = false;
    std::deque<uint64_t> samples_;  // in microseconds
    int64_t beginNs_ = 0;
};

}  // namespace KIVO::QOR
