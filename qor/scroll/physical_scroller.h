#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "qor/scroll/dynamic_curve_rate.h"
#include "qor/scroll/over_fling_spring.h"
#include "qoranimation/physical_fling_interpolator.h"
#include "qoranimation/physical_spring_interpolator.h"

namespace KIVO::QOR {

enum ScrollAxis : int { SCROLL_AXIS_X = 0, SCROLL_AXIS_Y = 1 };

/// The physical models of a ScrollHelper. Each axis keeps the last model of each kind. An axis that
/// does not exist, or on which nothing was started, is logged and reads 0. Durations are in
/// milliseconds, and a fraction is the share of one that has passed.
class PhysicalScroller {
public:
    static constexpr float DEFAULT_MASS = 1;
    static constexpr float DEFAULT_STIFFNESS = 228;
    static constexpr float DEFAULT_DAMPING = 30;

    enum Mode : int {
        DEFAULT = 0,  // flings that follow each other go ever further
        FIXED_GAIN = 1,
        FIXED_GAIN_ALTERNATE = 2,
    };

    explicit PhysicalScroller(Mode mode = DEFAULT);

    // A fling that slows down by itself. ----------------------------------------------------------

    /// Call it before each StartFling, with the signed distance of a spline fling: it tells whether
    /// the new fling has the direction of the last one.
    void NoteFlingDistance(int axis, int distance);
    /// The duration. Without a velocity it is 0, and nothing starts.
    float StartFling(int axis, int velocity);
    /// From the start.
    float GetFlingValue(int axis, float fraction) const;
    float GetFlingVelocity(int axis, float fraction) const;
    /// Despite its name, also counts a fling. Returns the factor for the velocity of that fling.
    float GetGain();

    // A spring that carries a scroll to its end. --------------------------------------------------

    /// The duration.
    float StartSpringBack(int axis, int displacement, float velocity);
    /// The share of the way.
    float GetSpringBackValue(int axis, float fraction) const;

    // A spring that brings content back from beyond its border. -----------------------------------

    void StartOverFling(int axis, float start, float end, float velocity);
    /// Despite its name, changes nothing: returns whether the spring has settled, or there is none.
    bool UpdateOverFling(int axis) const;
    float GetOverFlingValue(int axis) const;
    float GetOverFlingVelocity(int axis) const;
    void ShiftOverFling(int axis, int offset);

    // Content that follows the hand beyond its border. --------------------------------------------

    /// What is left of a drag's step in a view of size `range`.
    int GetFollowHandValue(int range, int delta, int overscroll);
    void InitFollowHand(int range);

private:
    template <typename Model>
    using ByAxis = std::array<std::optional<Model>, 2>;

    static bool ValidAxisKey(int axis);
    /// The model of the axis, or null.
    template <typename Model>
    static const Model* AvailableAxis(int axis, const ByAxis<Model>& models);

    float ComputeMultiGain();
    void EndGainRun();

    Mode mode_;
    std::array<bool, 2> sameSign_{true, true};
    std::array<float, 2> lastFlingDistance_{};
    float multiGain_ = 0;
    int consecutiveFlings_ = 0;
    int64_t lastFlingTime_ = 0;  // 0 for none
    ByAxis<PhysicalSpringInterpolator> springs_;
    ByAxis<PhysicalFlingInterpolator> flings_;
    ByAxis<OverFlingSpring> overFlings_;
    std::optional<DynamicCurveRate> followHand_;
    int followHandRange_ = 0;
};

}  // namespace KIVO::QOR
