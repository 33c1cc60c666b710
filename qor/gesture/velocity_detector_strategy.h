#pragma once

#include <array>
#include <cstdint>

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Computes the velocity for a VelocityDetector.
class VelocityDetectorStrategy {
public:
    struct Movement {
        int32_t x = 0;
        int32_t y = 0;
        int64_t timeNs = 0;
    };

    virtual ~VelocityDetectorStrategy() = default;

    virtual void Clear() = 0;
    virtual void Add(int x, int y, int64_t timeNs) = 0;
    /// Returns the velocity in pixels per second.
    virtual Vector2<int> Get() const = 0;
    /// Like Get, but leaves out what the pointer did before a rest of more than 200 ms.
    virtual Vector2<int> GetFlingVelocity() const = 0;
};

/// Despite its name, a ring that keeps the newest `CAPACITY` values of any type.
template <typename T, int CAPACITY>
class VelocityVector {
public:
    int GetCount() const { return count_; }
    /// Age 0 is the newest, `GetCount() - 1` the oldest.
    const T& GetByAge(int age) const { return values_[(next_ + CAPACITY - 1 - age) % CAPACITY]; }

    void Add(const T& value) {
        values_[next_] = value;
        next_ = (next_ + 1) % CAPACITY;
        count_ += count_ < CAPACITY ? 1 : 0;
    }
    void Clear() { count_ = 0; }

private:
    std::array<T, CAPACITY> values_{};
    int count_ = 0;
    int next_ = 0;
};

/// Computes a weighted average of the velocities from each older sample to the newest one.
class SimpleVelocityDetectorStrategy : public VelocityDetectorStrategy {
public:
    void Clear() override { movements_.Clear(); }
    void Add(int x, int y, int64_t timeNs) override { movements_.Add({x, y, timeNs}); }
    Vector2<int> Get() const override;
    Vector2<int> GetFlingVelocity() const override;

private:
    /// Returns the velocity of the last 200 ms. If that is zero, returns the velocity of the last
    /// `maxDeltaUs` microseconds.
    Vector2<int> GetWithin(int64_t maxDeltaUs) const;
    /// Returns the average velocity. Uses the samples that are older than the newest one by
    /// `minDeltaUs` to `maxDeltaUs`.
    Vector2<float> Calc(int64_t minDeltaUs, int64_t maxDeltaUs) const;

    /// Returns the time from the sample of this age to the newest one, in microseconds.
    int64_t GetDeltaUs(int age) const;
    /// Returns the time from the previous sample to the newest one, in microseconds. Samples less
    /// than 10 ms before the newest one do not count. Returns 0 if there is no previous sample.
    int64_t GetDeltaToPreviousUs() const;

    VelocityVector<Movement, 20> movements_;
};

}  // namespace KIVO::QOR
