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

/// The physical models of a ScrollHelper: flings that friction slows down, and springs. Each axis
/// keeps its last model of each kind. If an axis does not exist, or has no such model yet, the
/// functions log an error and return 0. Durations are in milliseconds. A `fraction` is the part of
/// the duration that has passed, from 0 to 1.
class PhysicalScroller {
public:
    static constexpr float DEFAULT_MASS = 1;
    static constexpr float DEFAULT_STIFFNESS = 228;
    static constexpr float DEFAULT_DAMPING = 30;

    enum Mode : int {
        /// After some quick vertical flings in one direction, the next ones go further.
        DEFAULT = 0,
        /// The velocity of each fling is multiplied by the same factor.
        FIXED_GAIN = 1,
        /// Works like FIXED_GAIN. The engine does not set this mode.
        FIXED_GAIN_ALTERNATE = 2,
    };

    explicit PhysicalScroller(Mode mode = DEFAULT);

    // A fling that slows down by itself. ----------------------------------------------------------

    /// Call it before each StartFling, with the signed distance that SplineScrollHelper computes
    /// for the fling. GetGain uses it to find out whether the direction is still the same.
    void NoteFlingDistance(int axis, int distance);
    /// Returns the duration. If the velocity is 0, starts nothing and returns 0.
    float StartFling(int axis, int velocity);
    /// Returns the signed distance from the start of the fling.
    float GetFlingValue(int axis, float fraction) const;
    float GetFlingVelocity(int axis, float fraction) const;
    /// Despite its name, also counts a fling. Returns the factor for the velocity of that fling.
    float GetGain();

    // A spring that carries a scroll to its end. --------------------------------------------------

    /// Despite its name, starts a spring that leads forward, by `displacement` pixels. Returns the
    /// duration.
    float StartSpringBack(int axis, int displacement, float velocity);
    /// Returns the part of `displacement` that is covered: 0 at the start, and 1 at the end.
    float GetSpringBackValue(int axis, float fraction) const;

    // A spring that brings content back from beyond its border. -----------------------------------

    void StartOverFling(int axis, float start, float end, float velocity);
    /// Despite its name, changes nothing. Returns true if the spring is at rest, or if there is
    /// none.
    bool UpdateOverFling(int axis) const;
    float GetOverFlingValue(int axis) const;
    float GetOverFlingVelocity(int axis) const;
    /// Call it when the content has been moved by `offset`.
    void ShiftOverFling(int axis, int offset);

    // Content that follows the hand beyond its border. --------------------------------------------

    /// Returns how far the content moves when the finger moves by `delta`, in a view of size
    /// `range`. `overscroll` is the distance by which the content is already pulled.
    int GetFollowHandValue(int range, int delta, int overscroll);
    /// Called by GetFollowHandValue for the first range, and for each new one.
    void InitFollowHand(int range);

private:
    template <typename Model>
    using ByAxis = std::array<std::optional<Model>, 2>;

    static bool ValidAxisKey(int axis);
    /// Returns the model of the axis. If there is none, logs an error and returns null.
    template <typename Model>
    static const Model* AvailableAxis(int axis, const ByAxis<Model>& models);

    /// Returns the factor by which several quick flings increase the base gain.
    float ComputeMultiGain();
    /// Forgets the flings so far. The next one gets only the base gain.
    void ResetGain();

    Mode mode_;
    /// For each axis: whether the last two flings had the same direction.
    std::array<bool, 2> sameSign_{true, true};
    std::array<int, 2> lastFlingDistance_{};
    float multiGain_ = 0;  // the last result of ComputeMultiGain
    int consecutiveFlings_ = 0;
    int64_t lastFlingTime_ = 0;  // in ms; 0 if the next fling begins a series
    ByAxis<PhysicalSpringInterpolator> springs_;
    ByAxis<PhysicalFlingInterpolator> flings_;
    ByAxis<OverFlingSpring> overFlings_;
    std::optional<DynamicCurveRate> followHand_;
    int followHandRange_ = 0;
};

}  // namespace KIVO::QOR
