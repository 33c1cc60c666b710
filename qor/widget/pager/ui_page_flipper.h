#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "qor/layout/ui_stack_layout.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

class Animator;
class ViewPropertyAnimator;

/// Shows one of its children, the pages, and turns to another on command or by a timer. If the
/// shown page is removed, the next one is shown, or the last if there is no next.
///
/// SetCurrentIndex calls ShowOnly, which hides the old page and shows the new one. With animators,
/// it starts the incoming animator on the new page, and the outgoing one on the old page. That page
/// is hidden only when its animator stops.
class UIPageFlipper : public UIStackLayout, public OnDestroyListener<Animator> {
    QOR_TYPE(UIPageFlipper, UIStackLayout)

public:
    static constexpr unsigned DEFAULT_FLIP_PERIOD = 3000;  // milliseconds

    UIPageFlipper();

    /// Shows the page at `index`. If there is no such page, only writes to the log.
    void SetCurrentIndex(size_t index);
    /// Returns the index of the shown page. First turns to the page that the timer has reached by
    /// now: see StartFlipping.
    size_t GetCurrentIndex();
    /// Like GetCurrentIndex, but returns the page itself, or null if there are no pages.
    UIComponent* GetCurrentComponent();
    // ShowNext and ShowPrevious wrap around at the ends.
    void ShowNext();
    void ShowPrevious();

    /// Sets the time between two flips of the timer. The timer waits for at least one frame.
    void SetFlipPeriod(unsigned ms);
    unsigned GetFlipPeriod() const { return flipPeriod_; }
    /// Starts the timer, if there are pages. While the flipper can't be seen, it requests no
    /// frames. When it is seen again, or GetCurrentIndex or GetCurrentComponent is called, it turns
    /// to the page that the timer has reached by then.
    void StartFlipping();
    void StopFlipping();
    bool IsFlipping() const { return GetPageCount() > 0 && timer_.IsActive(); }

    // The incoming animator plays on a page that appears, and the outgoing one on a page that
    // leaves. Both only add an effect: the page keeps its own alpha, position and so on. They may
    // be null. The caller owns them, and may destroy them before the flipper.

    void SetIncomingAnimation(ViewPropertyAnimator* animator) { SetAnimation(incoming_, animator); }
    void SetOutgoingAnimation(ViewPropertyAnimator* animator) { SetAnimation(outgoing_, animator); }

    /// Leaves out the components of a page that is leaving.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;
    /// Returns whether the pages may get the touch. Where a page that is leaving lies on top, none
    /// gets it.
    bool ForwardTouch(const TouchEvent& event) override;
    void RemoveFromScene() override;
    using UIStackLayout::AddComponent;
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    /// Also called by RemoveComponent and RemoveComponents.
    bool RemoveComponentInLayout(UIComponent* child) override;
    bool RemoveRemoveAllComponents() override;
    void OnComponentRemoved(UIComponent* child) override;
    void OnDestroy(const Animator* animator) override;

private:
    /// Returns the number of children that are pages. If the flipper is the root of a window, it
    /// can also have children that float above the pages.
    size_t GetPageCount() const;
    template <typename Visitor>
    void ForEachPage(const Visitor& visit);
    void OnTimer() { ShowNext(); }
    /// Returns the page that is shown now, even if the timer has reached a later one.
    UIComponent* GetShownPage() const;
    /// Makes up for the flips that the timer has left out while the flipper could not be seen.
    /// Shows the page to which they lead, without an animation.
    void PassPages(uint64_t flips);
    /// Shows the page at `index` in place of the one at `oldIndex`.
    void ShowOnly(size_t index, size_t oldIndex);
    /// Gives the focus to the first component of the new page that is in view without a scroll,
    /// unless that is an editable text.
    void MoveFocusToCurrentPage();
    /// Takes the focus from the old page. Makes the flipper the place of the focus, so that the
    /// next key leads to the new page.
    void GiveUpFocus();
    /// Starts the outgoing animator. Its effect begins with `startValues`.
    void AnimateOut(UIComponent& page, const AnimationEffect::Values& startValues);
    /// Shows or hides the page, and removes the effects of animations from it.
    static void SetShown(UIComponent& page, bool shown);
    void SetAnimation(ViewPropertyAnimator*& slot, ViewPropertyAnimator* animator);
    /// Stops the animators that have this page as their target, and removes the target. With null,
    /// does so for both animators.
    void ClearAnimations(const UIComponent* page);
    /// Sets the current index to that of `page`. Returns false if `page` is null or no child.
    bool UpdateIndexTo(const UIComponent* page);

    ViewPropertyAnimator* incoming_ = nullptr;
    ViewPropertyAnimator* outgoing_ = nullptr;
    /// The listener that hides a page when the outgoing animator stops.
    std::shared_ptr<const std::function<void()>> outgoingStopListener_;
    size_t currentIndex_ = 0;
    unsigned flipPeriod_ = DEFAULT_FLIP_PERIOD;
    VsyncTimer timer_;
};

}  // namespace KIVO::QOR
