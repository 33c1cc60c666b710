#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Adds up time that a factor makes faster or slower than real time. The caller chooses the unit.
class TimeAccumulator {
public:
    explicit TimeAccumulator(float baseFactor = 1.0f)
        : baseFactor_(baseFactor), factor_(baseFactor) {}

    /// Begins to count, with the base factor. Continues from the time elapsed so far.
    void Start();
    /// Ends counting and sets the elapsed time to 0.
    void Stop();
    void Pause() { active_ = false; }
    void Resume() { active_ = true; }

    /// While counting, adds `delta` times the factor to the elapsed time, which never becomes
    /// negative. The sum is computed as a float, so long times are not exact.
    void Update(unsigned long delta);
    uint64_t GetElapsedTime() const { return elapsed_; }

    /// Sets the factor until the next Start, which goes back to the base factor.
    void SetFactor(float factor) { factor_ = factor; }
    float GetFactor() const { return factor_; }
    bool IsActive() const { return active_; }

private:
    float baseFactor_;
    bool active_ = false;
    uint64_t elapsed_ = 0;
    float factor_;
};

}  // namespace KIVO::QOR
