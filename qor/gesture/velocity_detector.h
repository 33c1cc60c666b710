#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class VelocityDetectorStrategy;

/// Estimates how fast a pointer moves from its latest positions. For one thread.
class VelocityDetector {
public:
    static constexpr const char* STRATEGY_SIMPLE = "simple";
    static constexpr const char* STRATEGY_DEFAULT = STRATEGY_SIMPLE;

    /// Every name gives the simple strategy.
    explicit VelocityDetector(const std::string& strategy);
    VelocityDetector() : VelocityDetector(STRATEGY_DEFAULT) {}
    virtual ~VelocityDetector();

    void Clear();
    /// Where the pointer is now.
    void Add(int x, int y);
    /// Where it was at a time of the steady clock.
    void Add(int x, int y, int64_t timeNs);
    /// Pixels per second. Zero until two samples lie 10 ms apart.
    Vector2<int> Get() const;
    /// The velocity of a fling: zero when the finger has rested before its last sample.
    Vector2<int> GetFlingVelocity() const;

private:
    const std::unique_ptr<VelocityDetectorStrategy> strategy_;
};

/// What stands behind the host's velocity detector: one that keeps its last result.
class VelocityDetectorState {
public:
    explicit VelocityDetectorState(const std::string& strategy) : detector_(strategy) {}

    void Clear();
    void AddMovement(int x, int y) { detector_.Add(x, y); }
    /// In pixels per `units` milliseconds, and no faster than the maxima in either direction.
    void ComputeCurrentVelocity(int units, float maxX, float maxY);
    /// As last computed.
    void GetVelocity(float& x, float& y) const;

private:
    VelocityDetector detector_;
    Vector2<float> velocity_;
};

}  // namespace KIVO::QOR
