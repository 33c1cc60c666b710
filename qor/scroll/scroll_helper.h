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

/// Works out where a scroll or a fling is at this moment, on both axes. It does not drive itself:
/// its owner calls ComputeScrollOffset once a frame, and reads the position.
class ScrollHelper {
public:
    static constexpr int DEFAULT_DURATION = 600;  // milliseconds
    static constexpr int MAX_VELOCITY = 10000;    // pixels per second

    enum class Mode : uint8_t { IDLE, SCROLLING, FLINGING, OVER_FLINGING };

    /// With `flywheel`, a fling in the direction of one that still runs adds to its velocity.
    explicit ScrollHelper(bool flywheel) : ScrollHelper(nullptr, flywheel) {}
    /// `interpolator` shapes timed scrolls; null stands for a ViscousFluidInterpolator.
    ScrollHelper(std::shared_ptr<Interpolator> interpolator, bool flywheel);
    virtual ~ScrollHelper();

    /// Decides the mode of the next physical scroller.
    void SetDeviceType(int deviceType) { deviceType_ = deviceType; }
    /// Whether physical models take the place of spline and interpolator. Switching them on again
    /// keeps what they remember.
    void InitPhysical(bool enable);
    bool IsPhysical() const { return physical_ != nullptr; }
    /// How long the timed scrolls to come take, in milliseconds.
    void SetDuration(int duration) { duration_ = duration; }
    int GetDuration() const { return duration_; }
    void SetFriction(float friction);
    float GetFriction() const { return AxisX().GetFriction(); }

    /// Returns the final position, which lies within the limits. Positions before that may lie
    /// outside, and a physical fling ignores the limits.
    Vector2<int> Fling(int startX, int startY, int velocityX, int velocityY, int minX, int maxX,
                       int minY, int maxY);
    /// A timed scroll, or springs that start with the velocities.
    void StartScroll(int startX, int startY, int dx, int dy, int velocityX, int velocityY);
    /// Brings the position up to now. False when there was nothing left to do.
    bool ComputeScrollOffset();
    /// Despite its name, jumps to the final position. Finish stops at the present one.
    virtual void AbortAnimation();
    /// Stops where it is.
    virtual void Finish();
    /// Moves the running scroll, after its content was moved by `offset`.
    virtual void Shift(const Vector2<int>& offset);

    /// OVER_FLINGING once nothing moves but springs.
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
    /// How far a spline fling of this velocity goes; never negative.
    int GetFlingDistanceX(int velocity) const;
    int GetFlingDistanceY(int velocity) const;

    /// What is left of a drag's step in a view of size `range` whose content is pulled by
    /// `overscroll`. 0 where it is not pulled, beyond the limit, and without the physical models.
    float GetFollowHandValue(int range, int delta, int overscroll, const OverscrollParams& params);

protected:
    /// Null without the physical models.
    PhysicalScroller* GetPhysicalScroller() { return physical_.get(); }
    /// Hands an axis that still moves to a spring, which brings it back by `over`. The other moves
    /// on as it did. Needs the physical models.
    void StartOverFling(ScrollAxis axis, int over);

private:
    void Begin(Mode mode);
    void FlingPhysical(ScrollAxis axis, int velocity);
    void PreScrolling(ScrollAxis axis);
    void PreFling(ScrollAxis axis);
    void PreOverFling(ScrollAxis axis);

    int deviceType_ = 0;
    int duration_ = DEFAULT_DURATION;
    std::array<SplineScrollHelper, 2> axes_;
    bool flywheel_;
    Mode mode_ = Mode::IDLE;         // of an axis without a spring
    std::array<bool, 2> springs_{};  // on its way back from beyond the border
    std::shared_ptr<Interpolator> interpolator_;
    std::unique_ptr<PhysicalScroller> physical_;
};

}  // namespace KIVO::QOR
