#pragma once

#include <climits>
#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/list/scroll/fling_scroller.h"
#include "qor/list/ui_vsync_callback.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIListComponent;

/// Moves a list frame by frame while no finger does: flings, smooth scrolls, the steps of a smooth
/// scroller and the return from an over-scroll. The list is settling meanwhile, and idle after.
/// Does nothing without a list.
class UIListFlinger : public UIVsyncCallback {
public:
    /// For a duration: it follows from the distance.
    static constexpr int UNDEFINED_DURATION = INT_MIN;
    static constexpr int MAX_SCROLL_DURATION = 2000;  // of a computed one, in milliseconds

    explicit UIListFlinger(UIListComponent* list);
    ~UIListFlinger() override;

    /// Pixels per second, from the list's scroll position.
    void Fling(int velocityX, int velocityY, int startX, int startY);
    /// Despite its name, scrolls by a distance, in `duration` milliseconds. Without an interpolator
    /// the list has a curve of its own.
    void SmoothScrollIndexOf(int dx, int dy, int duration,
                             std::shared_ptr<Interpolator> interpolator, int startX, int startY);
    /// Leaves the list where it is, and its scroll state alone.
    void Stop();
    /// Asks for a frame; during a frame, for one more.
    void PostOnAnimation();
    void OnVsync(long long timestampNs) override;

    /// In milliseconds; 0 for a list without a size.
    int ComputeScrollDuration(int dx, int dy, int velocityX, int velocityY) const;
    static float DistanceInfluenceForStickDuration(float ratio);

    /// Never null. Another interpolator brings another one.
    std::shared_ptr<FlingScroller> GetScrollHelper() const { return overScroller_; }
    /// Whether it moves on after a fling, and no spring has taken it back yet.
    bool IsGliding() const {
        return overScroller_->GetMode() == ScrollHelper::Mode::FLINGING &&
               !overScroller_->IsFinished();
    }
    /// Whether it moves the list just now. The listeners are notified of each step.
    bool IsStepping() const { return eatRunOnAnimationRequest_; }
    /// What a scroll to some place has still to go. A fling has no such place.
    Vector2<int> GetRemainingScroll() const;
    /// So much over-scroll may stay. A negative component is logged, and keeps its old value.
    void SetOverScrollExtraSpace(Vector2<int> space);
    Vector2<int> GetOverScrollExtraSpace() const { return overScrollExtraSpace_; }
    /// The list's over-scroll beyond that space.
    Vector2<int> GetOverScrollToUndo() const;

    const SelfReference<UIListFlinger>& GetSelfReference() const { return self_; }

private:
    void UseInterpolator(std::shared_ptr<Interpolator> interpolator);

    void RunTask();
    /// Lets the list follow the scroller.
    void ScrollOffset();
    /// The list's step, then that of its smooth scroller. Returns what was consumed.
    Vector2<int> LocalScroll(Vector2<int> offset);
    /// Starts to scroll back an over-scroll that fills the extra space, unless the running scroll
    /// returns by itself. `offset` is the step that the list has just made.
    void SpringBack(Vector2<int> offset);
    /// Asks for the next frame and its items, unless the scroll is over.
    void HandlePrefetch(Vector2<int> consumed, Vector2<int> unconsumed);

    SelfReference<UIListFlinger> self_{this};
    Vector2<int> overScrollExtraSpace_;
    Vector2<int> lastFling_;                 // the scroller's position at the frame before
    bool eatRunOnAnimationRequest_ = false;  // a frame runs
    bool reschedulePostAnimationCallback_ = false;
    SharedDataPointer<UIListComponent> listComponent_;
    const std::shared_ptr<Interpolator> ownInterpolator_;
    std::shared_ptr<Interpolator> uiInterpolator_;  // what the scroller was made with
    std::shared_ptr<FlingScroller> overScroller_;
};

}  // namespace KIVO::QOR
