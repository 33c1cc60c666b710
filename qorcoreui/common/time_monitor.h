#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>

namespace KIVO::QOR {

/// Records how long something took, time after time, in microseconds.
class TimeMonitor {
public:
    /// Forgets all samples.
    void Reset();
    /// A second Begin keeps the time of the first.
    void Begin();
    /// Ends a measurement that was begun. Returns the number of samples.
    size_t End();

    // Over the samples with an index from `from` up to, but not including, `to`; 0 for none.
    uint64_t GetTotalTime(unsigned long from, unsigned long to) const;
    /// To the nearest microsecond; an exact half goes down.
    uint64_t GetAverageTime(unsigned long from, unsigned long to) const;

    size_t Size() const { return samples_.size(); }
    /// The most recent sample, 0 without one.
    uint64_t LastestTime() const { return samples_.empty() ? 0 : samples_.back(); }
    bool IsActive() const { return active_; }

private:
    bool active_ = false;
    std::deque<uint64_t> samples_;
    int64_t beginNs_ = 0;
};

}  // namespace KIVO::QOR
