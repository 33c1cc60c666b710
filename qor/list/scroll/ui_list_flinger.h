#pragma once

#include <climits>
#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/list/scroll/fling_scroller.h"
#include "qor/list/ui_vsync_callback.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIListComponent;

/// Moves a list frame by frame: for flings, smooth scrolls and the way back from an overscroll.
/// Meanwhile the scroll state of the list is SETTLING.
///
/// 1. Fling or SmoothScrollIndexOf starts the scroll helper, which computes the positions.
/// 2. In each frame, OnVsync moves the list to the present position. Then it runs the
///    UISmoothScroller of the layout manager, which may start another scroll.
/// 3. If the list is overscrolled, the scroll helper brings it back with springs.
/// 4. When the scroll is over, UIListScrolling::HandleScrollEndImpl makes the list idle.
///
/// When the list has been destroyed, the flinger does nothing.
class UIListFlinger : public UIVsyncCallback {
public:
    /// A duration for SmoothScrollIndexOf, which then computes one from the distance.
    static constexpr int UNDEFINED_DURATION = INT_MIN;
    static constexpr int MAX_SCROLL_DURATION = 2000;  // limit of a computed duration, in ms

    explicit UIListFlinger(UIListComponent* list);
    ~UIListFlinger() override;

    // `startX` and `startY` are the scroll position of the list.

    /// Starts a fling. Velocities are in pixels per second.
    void Fling(int velocityX, int velocityY, int startX, int startY);
    /// Despite its name, scrolls by a distance, in `duration` milliseconds. If `interpolator` is
    /// null, uses a UIInterpolator.
    void SmoothScrollIndexOf(int dx, int dy, int duration,
                             std::shared_ptr<Interpolator> interpolator, int startX, int startY);
    /// Stops the list where it is. Does not change its scroll state.
    void Stop();
    /// Requests a frame. Called during a frame, requests another one after it.
    void PostOnAnimation();
    void OnVsync(long long timestampNs) override;

    /// Returns the duration of a scroll in milliseconds; 0 if the list has no size.
    int ComputeScrollDuration(int dx, int dy, int velocityX, int velocityY) const;
    /// The duration of a scroll with a velocity depends a little on the distance. Returns by which
    /// share: from -0.23 (23 percent shorter) for a tiny distance to 0.23 for the size of the list.
    /// `ratio` is the distance divided by that size, and at most 1.
    static float DistanceInfluenceForStickDuration(float ratio);

    /// Never returns null. A scroll with another interpolator gets a new scroll helper.
    std::shared_ptr<FlingScroller> GetScrollHelper() const { return scrollHelper_; }
    /// Returns whether a fling is running, and has not yet been taken over by a spring.
    bool IsFlinging() const {
        return scrollHelper_->GetMode() == ScrollHelper::Mode::FLINGING &&
               !scrollHelper_->IsFinished();
    }
    /// Returns true during a frame of the flinger, in which it moves the list and the listeners are
    /// called.
    bool IsStepping() const { return isInFrame_; }
    /// Returns the distance that is left of a smooth scroll. (0, 0) during a fling.
    Vector2<int> GetRemainingScroll() const;
    /// Sets the extra space: how far the list may stay overscrolled when it rests, in pixels. Logs
    /// and ignores a negative value.
    void SetOverScrollExtraSpace(Vector2<int> space);
    Vector2<int> GetOverScrollExtraSpace() const { return overScrollExtraSpace_; }
    /// Returns by how much the list is overscrolled further than it may rest: beyond the extra
    /// space, or at all if the list is not elastic.
    Vector2<int> GetOverScrollToUndo() const;

    const SelfReference<UIListFlinger>& GetSelfReference() const { return self_; }

private:
    /// Sets the state SETTLING. Returns false if a listener of the state has ended the scroll or
    /// released the list.
    bool StartSettling();
    void UseInterpolator(std::shared_ptr<Interpolator> interpolator);

    /// Does the work of one frame.
    void RunTask();
    /// Moves the list to the present position of the scroll helper.
    void ScrollOffset();
    /// Scrolls the list by `offset`, and then runs its smooth scroller. Returns how far the list
    /// has scrolled.
    Vector2<int> LocalScroll(Vector2<int> offset);
    /// Called when a scroll starts, and after each step that has left the list overscrolled. Lets
    /// springs bring the list back, unless it may stay there, or the running scroll leads back
    /// anyway. `offset` is the step, or (0, 0) at the start.
    void SpringBack(Vector2<int> offset);
    /// Unless the scroll is over, requests the next frame, and has the next items prefetched.
    void RequestNextStep(Vector2<int> consumed, Vector2<int> unconsumed);

    SelfReference<UIListFlinger> self_{this};
    Vector2<int> overScrollExtraSpace_;
    Vector2<int> lastPosition_;  // position of the scroll helper in the last frame
    bool isInFrame_ = false;
    bool needsNextFrame_ = false;  // set if the running frame has requested another one
    SharedDataPointer<UIListComponent> listComponent_;
    const std::shared_ptr<Interpolator> ownInterpolator_;
    std::shared_ptr<Interpolator> interpolatorInUse_;
    std::shared_ptr<FlingScroller> scrollHelper_;
};

}  // namespace KIVO::QOR
