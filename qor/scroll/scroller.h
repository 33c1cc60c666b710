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

/// Scrolls and flings one component frame by frame, and fades its scroll bars afterwards. It stops
/// when the component leaves its window. Either may outlive the other.
class Scroller : public ScrollHelper, public OnDestroyListener<UIComponent> {
public:
    /// A new scroller shows the bars and starts to fade them.
    explicit Scroller(UIComponent& component);
    explicit Scroller(std::unique_ptr<ScrollerOwner> owner);
    ~Scroller() override;

    /// Whether a scroll or a fling runs.
    bool IsActive() const { return scrollTimer_.IsActive(); }
    Vector2<int> Fling(int startX, int startY, int velocityX, int velocityY, int minX, int maxX,
                       int minY, int maxY);
    /// Without a distance the component hears at once that it has finished.
    void StartScroll(int startX, int startY, int dx, int dy, int velocityX, int velocityY);
    void Shift(const Vector2<int>& offset) override;

    // Ends. None of them moves the component; each tells it that the scroller has finished. -------

    /// The scroll bars stay.
    void StopScroll();
    /// The scroll bars fade.
    void AbortAnimation() override;
    /// Only stops the frames: position and velocity can still be read.
    void ResetAnimation();

    // The scroll bars. ----------------------------------------------------------------------------

    /// Despite its name, shows the scroll bars, and starts the delay after which they fade.
    void UpdateFadeCounts();
    /// Despite its name, shows the scroll bars without a timer: they stay until UpdateFadeCounts.
    void ResetScrollBarFadeTimer();
    void ResetFadeAlpha();

    /// Despite its name, changes no event: returns what is left of `delta`, the step of a drag that
    /// pulls the component's content beyond its border.
    static Vector2<int> UpdateTouchEventForOverscroll(const UIComponent& component,
                                                      const Vector2<int>& delta,
                                                      const OverscrollParams& params);

    void OnDestroy(const UIComponent* component) override;
    const SelfReference<Scroller>& GetSelfReference() const { return self_; }

protected:
    /// One frame of the scroll, and one of the fade.
    virtual void OnUpdate();
    virtual void OnScrollBarUpdate();
    /// Turns a physical fling that has crossed the content's border into a spring back to it.
    virtual void CheckOverFling();

    Vector2<int> lastPosition_;  // what the component was given last

private:
    static constexpr uint8_t OPAQUE = 255;

    /// False when the scroll is over.
    bool Step();
    /// Without a word to the fade: a timer that stops and starts again misses the frame.
    void EndScroll();
    bool IsFadingEnabled() const;
    void StopFading();
    void SetAlpha(uint8_t alpha);

    SelfReference<Scroller> self_{this};
    std::unique_ptr<ScrollerOwner> owner_;  // null once the component is gone
    VsyncTimer scrollTimer_;
    VsyncTimer fadeTimer_;
    uint8_t alpha_ = OPAQUE;
    int fadeDelayFrames_ = 0;  // still to wait
    int fadeFramesLeft_ = 0;
    int fadeFrames_ = 0;  // of a whole fade
};

}  // namespace KIVO::QOR
