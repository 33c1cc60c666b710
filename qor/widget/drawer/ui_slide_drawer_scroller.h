#pragma once

#include "qor/component/layout_axis.h"
#include "qor/gesture/gesture_info.h"
#include "qor/scroll/scroll_helper.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

class UISlideDrawer;

/// Moves a UISlideDrawer by itself. At each frame, it calls SlideByDragInfo as if a finger dragged.
///
/// When a scroll or a fling has reached its end, AlignAfterScroll starts the next scroll. That
/// leads one pixel beyond the open or the closed place. The drawer refuses this last step, which
/// ends the movement. AbortAnimation ends it at once.
class UISlideDrawerScroller : public ScrollHelper {
public:
    explicit UISlideDrawerScroller(UISlideDrawer& slideDrawer);

    // Positions are offsets of the drawer's content. `info` is the drag before the scroll, or an
    // empty one. At each step, SlideByDragInfo gets a copy of it with the delta of the step.

    /// If `ms` is not positive, the scroll takes the default duration.
    void StartScrollAlong(LayoutAxis axis, const DragInfo& info, int start, int delta, int ms);
    void FlingAlong(LayoutAxis axis, const DragInfo& info, int start, int velocity, int min,
                    int max);
    void AbortAnimation() override;
    /// Returns whether the running scroll or fling moves the content towards its closed place.
    bool IsClosing() const;

private:
    void Begin(LayoutAxis axis, const DragInfo& info, int ms);
    void OnUpdate();

    UISlideDrawer& slideDrawer_;
    VsyncTimer timer_;
    DragInfo info_;
    LayoutAxis axis_ = X_AXIS;
};

}  // namespace KIVO::QOR
