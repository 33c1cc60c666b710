#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "qor/scroll/overscroll_params.h"
#include "qor/scroll/physical_scroller.h"
#include "qor/scroll/spline_scroll_helper.h"
#include "qoranimation/interpolator.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Computes the positions of a scroll or a fling on both axes. The owner starts one, then calls
/// ComputeScrollOffset at each frame and reads the position.
///
/// Normally a scroll takes a fixed time and follows an interpolator, and a fling follows a spline.
/// With the physical models, a spring carries a scroll to its end, friction slows a fling down, and
/// a third model, the over-fling spring, brings content back from beyond its border.
class ScrollHelper {
public:
    static constexpr int DEFAULT_DURATION = 600;  // milliseconds
    static constexpr int MAX_VELOCITY = 10000;    // pixels per second

    enum class Mode : uint8_t { IDLE, SCROLLING, FLINGING, OVER_FLINGING };

    /// With `flywheel`, a new fling also gets the velocity of the running one, if both go in the
    /// same direction.
    explicit ScrollHelper(bool flywheel) : ScrollHelper(nullptr, flywheel) {}
    /// `interpolator` is for scrolls without the physical models. Null stands for a
    /// ViscousFluidInterpolator.
    ScrollHelper(std::shared_ptr<Interpolator> interpolator, bool flywheel);
    virtual ~ScrollHelper();

    /// Call this before InitPhysical: the physical models of a watch are different.
    void SetDeviceType(int deviceType) { deviceType_ = deviceType; }
    /// Switches the physical models on or off. If they are already on, they keep their state.
    void InitPhysical(bool enable);
    bool IsPhysical() const { return physical_ != nullptr; }
    /// Sets the duration of the next scrolls, in milliseconds. Physical scrolls ignore it.
    void SetDuration(int duration) { duration_ = duration; }
    int GetDuration() const { return duration_; }
    void SetFriction(float friction);
    float GetFriction() const { return AxisX().GetFriction(); }

    /// Returns the final position, which lies within the limits. The positions on the way there may
    /// lie outside. A physical fling ignores the limits.
    Vector2<int> Fling(int startX, int startY, int velocityX, int velocityY, int minX, int maxX,
                       int minY, int maxY);
    /// Scrolls by `dx` and `dy`. Only physical scrolls use the velocities.
    void StartScroll(int startX, int startY, int dx, int dy, int velocityX, int velocityY);
    /// Updates the position to the present time. Returns false if nothing was running.
    bool ComputeScrollOffset();
    /// Despite its name, jumps to the final position. Finish stops at the present one.
    virtual void AbortAnimation();
    /// Stops at the present position and sets the mode to IDLE. Despite its name, does not change
    /// what IsFinished returns.
    virtual void Finish();
    /// Call it when the content has been moved by `offset`: the running scroll moves with it.
    virtual void Shift(const Vector2<int>& offset);

    /// Returns what was started last, or IDLE after Finish. Once an over-fling spring has taken
    /// over an axis, returns OVER_FLINGING, unless the other axis still moves without one.
    Mode GetMode() const;
    bool IsFinished() const { return AxisX().IsFinished() && AxisY().IsFinished(); }
    const SplineScrollHelper& AxisX() const { return axes_[SCROLL_AXIS_X]; }
    const SplineScrollHelper& AxisY() const { return axes_[SCROLL_AXIS_Y]; }
    Vector2<int> GetCurrent() const { return {AxisX().GetCurrent(), AxisY().GetCurrent()}; }
    Vector2<int> GetFinal() const { return {AxisX().GetFinal(), AxisY().GetFinal()}; }
    int GetStartX() const { return AxisX().GetStart(); }
    int getScrollDistanceX() const { return AxisX().GetDistance(); }
    int getScrollDistanceY() const { return AxisY().GetDistance(); }
    int GetFlingVelocityX() const { return AxisX().GetCurrentVelocity(); }
    int GetFlingVelocityY() const { return AxisY().GetCurrentVelocity(); }
    /// Returns how far a fling of this velocity goes without the physical models. Never negative.
    int GetFlingDistanceX(int velocity) const;
    int GetFlingDistanceY(int velocity) const;

    /// For content that is already pulled beyond its border, by `overscroll`: returns how far it
    /// moves when the finger moves by `delta`, in a view of size `range`. Returns 0 beyond the
    /// limit of `params`, for content that is not pulled, and without the physical models.
    float GetFollowHandValue(int range, int delta, int overscroll, const OverscrollParams& params);

protected:
    /// Returns null without the physical models.
    PhysicalScroller* GetPhysicalScroller() { return physical_.get(); }
    /// Lets an over-fling spring bring the content back by `over` along one axis. Does nothing if
    /// the axis no longer moves, or has such a spring already. Needs the physical models.
    void StartOverFling(ScrollAxis axis, int over);

private:
    /// Sets the mode of both axes, and drops their over-fling springs.
    void ResetMode(Mode mode);
    /// Starts the spring that carries a physical scroll to its end. Returns the duration. Without a
    /// distance, starts nothing and returns 0.
    int StartSpring(ScrollAxis axis, int distance, float velocity);
    /// Makes friction slow down the fling of this axis, which has just been started with a spline.
    void StartFriction(ScrollAxis axis, int velocity);
    // These functions move one axis to its present position.
    void StepScroll(ScrollAxis axis);
    void StepFling(ScrollAxis axis);
    void StepOverFling(ScrollAxis axis);

    int deviceType_ = 0;
    int duration_ = DEFAULT_DURATION;
    std::array<SplineScrollHelper, 2> axes_;
    bool flywheel_;
    Mode mode_ = Mode::IDLE;              // applies to the axes without an over-fling spring
    std::array<bool, 2> hasOverFling_{};  // for each axis: an over-fling spring has taken over
    std::shared_ptr<Interpolator> interpolator_;
    std::unique_ptr<PhysicalScroller> physical_;
};

}  // namespace KIVO::QOR
