#pragma once

#include <cstdint>
#include <memory>

#include "base/destroy_notificator.h"
#include "base/shared_data_pointer.h"
#include "qor/scroll/scroll_helper.h"
#include "qor/scroll/scroller_owner.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

class UIComponent;

/// Scrolls and flings one component, and fades its scroll bars afterwards. Stops when the component
/// leaves its window. Scroller and component may be destroyed in any order.
///
/// While a scroll or a fling runs, OnUpdate is called at each frame. It computes the position and
/// scrolls the component there. The run ends when its time is up, or when the component says that
/// it has reached a border. Meanwhile a second timer calls OnScrollBarUpdate: first it counts the
/// frames of the fade delay, then it lowers the alpha of the scroll bars.
class Scroller : public ScrollHelper, public OnDestroyListener<UIComponent> {
public:
    /// A new scroller shows the scroll bars at once, and fades them after the delay.
    explicit Scroller(UIComponent& component);
    explicit Scroller(std::unique_ptr<ScrollerOwner> owner);
    ~Scroller() override;

    /// Returns whether a scroll or a fling runs.
    bool IsActive() const { return scrollTimer_.IsActive(); }
    /// Returns the position at which the fling will end.
    Vector2<int> Fling(int startX, int startY, int velocityX, int velocityY, int minX, int maxX,
                       int minY, int maxY);
    /// If both distances are 0, ends the present run and calls OnScrollerFinished at once.
    void StartScroll(int startX, int startY, int dx, int dy, int velocityX, int velocityY);
    void Shift(const Vector2<int>& offset) override;

    // Stopping. -----------------------------------------------------------------------------------

    // These functions end the run, and call OnScrollerFinished. They do not move the component, not
    // even if GetCurrent then returns the final position, at which the run would have ended.

    /// GetCurrent then returns the final position. The scroll bars stay visible.
    void StopScroll();
    /// GetCurrent then returns the final position. The scroll bars fade after the delay.
    void AbortAnimation() override;
    /// GetCurrent then returns the position of the last frame. The scroll bars stay visible.
    void ResetAnimation();

    // The scroll bars. ----------------------------------------------------------------------------

    /// Despite its name, shows the scroll bars, and starts the delay after which they fade.
    void UpdateFadeCounts();
    /// Despite its name, shows the scroll bars and stops the fade timer. They do not fade until
    /// UpdateFadeCounts is called.
    void ResetScrollBarFadeTimer();
    /// Makes the scroll bars opaque.
    void ResetFadeAlpha();

    /// Despite its name, changes no event. Returns how far the content of the component moves when
    /// a finger moves by `delta` and pulls the content beyond its border.
    static Vector2<int> UpdateTouchEventForOverscroll(const UIComponent& component,
                                                      const Vector2<int>& delta,
                                                      const OverscrollParams& params);

    void OnDestroy(const UIComponent* component) override;
    const SelfReference<Scroller>& GetSelfReference() const { return self_; }

protected:
    /// Called at each frame of a scroll or a fling.
    virtual void OnUpdate();
    /// Called at each frame of the fade delay and the fade.
    virtual void OnScrollBarUpdate();
    /// Despite its name, lets a spring bring the content back if a physical fling has crossed its
    /// border.
    virtual void CheckOverFling();

    Vector2<int> lastPosition_;  // of the component, at the previous frame

private:
    static constexpr uint8_t OPAQUE = 255;

    /// Scrolls the component to the present position of the run. Returns false if the run is
    /// over.
    bool Step();
    /// Stops the scroll timer and calls OnScrollerFinished. Does not stop the fade timer, which
    /// AbortAnimation starts next: a timer that is stopped and started again during a frame would
    /// miss that frame.
    void EndRun();
    bool IsFadingEnabled() const;
    /// Stops the fade timer, and makes the scroll bars opaque again.
    void CancelFade();
    void SetAlpha(uint8_t alpha);

    SelfReference<Scroller> self_{this};
    std::unique_ptr<ScrollerOwner> owner_;  // null once the component is destroyed
    VsyncTimer scrollTimer_;
    VsyncTimer fadeTimer_;
    uint8_t alpha_ = OPAQUE;
    int fadeDelayFrames_ = 0;  // until the fade begins
    int fadeFramesLeft_ = 0;
    int fadeFrames_ = 0;  // length of the whole fade
};

}  // namespace KIVO::QOR
