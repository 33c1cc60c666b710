#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class VelocityDetectorStrategy;

/// Estimates how fast a pointer moves, from its latest positions. Not thread-safe.
class VelocityDetector {
public:
    static constexpr const char* STRATEGY_SIMPLE = "simple";
    static constexpr const char* STRATEGY_DEFAULT = STRATEGY_SIMPLE;

    /// Ignores the name `strategy`: there is only the simple one.
    explicit VelocityDetector(const std::string& strategy);
    VelocityDetector() : VelocityDetector(STRATEGY_DEFAULT) {}
    virtual ~VelocityDetector();

    void Clear();
    /// Adds the present position of the pointer.
    void Add(int x, int y);
    /// Adds the position of the pointer at a time of the steady clock, in nanoseconds.
    void Add(int x, int y, int64_t timeNs);
    /// Returns the velocity in pixels per second. Zero until two samples are at least 10 ms apart.
    Vector2<int> Get() const;
    /// Like Get, but leaves out what the pointer did before a rest of more than 200 ms. So content
    /// does not fly on if the finger has stopped before it was lifted.
    Vector2<int> GetFlingVelocity() const;

private:
    const std::unique_ptr<VelocityDetectorStrategy> strategy_;
};

/// The native side of the host's velocity detector. It keeps the velocity that was last computed.
class VelocityDetectorState {
public:
    explicit VelocityDetectorState(const std::string& strategy) : detector_(strategy) {}

    void Clear();
    void AddMovement(int x, int y) { detector_.Add(x, y); }
    /// Computes the velocity in pixels per `units` milliseconds. The result is at most `maxX` and
    /// `maxY` in either direction.
    void ComputeCurrentVelocity(int units, float maxX, float maxY);
    /// Returns the result of the last ComputeCurrentVelocity.
    void GetVelocity(float& x, float& y) const;

private:
    VelocityDetector detector_;
    Vector2<float> velocity_;
};

}  // namespace KIVO::QOR
