#pragma once

#include "qor/scroll/scroll_helper.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

class UIPicker;

/// Runs the flings and timed scrolls of a picker. It calls ScrollBy of the picker with each frame,
/// and AlignAfterScroll at the end.
class PickerScroller : public ScrollHelper {
public:
    explicit PickerScroller(UIPicker& picker);

    /// Starts a fling. `velocityY` is in pixels per second. The other numbers are positions, in
    /// pixels.
    void Fling(int startY, int velocityY, int minY, int maxY);
    /// Starts a timed scroll by `dy`.
    void StartScroll(int startY, int dy);
    /// Does what the base class does, and stops requesting frames.
    void AbortAnimation() override;
    /// Called with each frame.
    void OnUpdate();
    /// Returns how far a timed scroll still has to go, in pixels; 0 for a fling.
    int GetRemainingDistance() const;

private:
    int lastPosition_ = 0;  // the position in the last frame, or at the start
    UIPicker& picker_;
    VsyncTimer timer_;
};

}  // namespace KIVO::QOR
