#pragma once

#include "qor/component/layout_axis.h"
#include "qor/gesture/gesture_info.h"
#include "qor/scroll/scroll_helper.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

class UISlideDrawer;

/// Moves a drawer frame by frame, as a finger would. When a run ends the drawer starts the next, so
/// that only a step which it refuses, or AbortAnimation, ends the movement.
class UISlideDrawerScroller : public ScrollHelper {
public:
    explicit UISlideDrawerScroller(UISlideDrawer& drawer);

    /// Positions are offsets of the drawer's content; its vetoes see `info` with each step. Below
    /// 1 ms a scroll takes the default duration.
    void StartScrollAlong(LayoutAxis axis, const DragInfo& info, int start, int delta, int ms);
    void FlingAlong(LayoutAxis axis, const DragInfo& info, int start, int velocity, int min,
                    int max);
    void AbortAnimation() override;
    /// Whether it leads away from the open place.
    bool IsClosing() const;

private:
    void Begin(LayoutAxis axis, const DragInfo& info, int ms);
    void OnUpdate();

    UISlideDrawer& drawer_;
    VsyncTimer timer_;
    DragInfo info_;
    LayoutAxis axis_ = X_AXIS;
};

}  // namespace KIVO::QOR
