#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Adds up time that runs faster or slower than real time. The unit is the caller's.
class TimeAccumulator {
public:
    explicit TimeAccumulator(float baseFactor = 1.0f)
        : baseFactor_(baseFactor), factor_(baseFactor) {}

    /// Goes back to the base factor and on from the time elapsed so far.
    void Start();
    /// The elapsed time becomes 0.
    void Stop();
    void Pause() { active_ = false; }
    void Resume() { active_ = true; }

    /// Adds `delta` times the factor while active. The sum has the precision of a float.
    void Update(unsigned long delta);
    uint64_t GetElapsedTime() const { return elapsed_; }

    /// Holds until the next Start.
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
