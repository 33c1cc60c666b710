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

/// A stack that shows one of its children, and turns to the next on command or on a timer. When the
/// shown one is removed, its successor shows, or else the last.
class UIPageFlipper : public UIStackLayout, public OnDestroyListener<Animator> {
    QOR_TYPE(UIPageFlipper, UIStackLayout)

public:
    static constexpr unsigned DEFAULT_FLIP_PERIOD = 3000;

    UIPageFlipper();

    /// An index without a child is logged and refused.
    void SetCurrentIndex(size_t index);
    size_t GetCurrentIndex();
    /// Null without a page.
    UIComponent* GetCurrentComponent();
    // ShowNext and ShowPrevious go round.
    void ShowNext();
    void ShowPrevious();

    /// Milliseconds. No flip follows another sooner than a frame.
    void SetFlipPeriod(unsigned ms);
    unsigned GetFlipPeriod() const { return flipPeriod_; }
    /// Does nothing without a child. A flipper that nobody sees asks for no frames, but has come to
    /// the page that it would show by now.
    void StartFlipping();
    void StopFlipping();
    bool IsFlipping() const { return GetPageCount() > 0 && timer_.IsActive(); }

    /// For the page that comes, and the one that goes, which shows until its animator stops. What
    /// they show lies on top of the page's own look. They stay with the caller, may be null, and
    /// may end first.
    void SetIncomingAnimation(ViewPropertyAnimator* animator) { SetAnimation(incoming_, animator); }
    void SetOutgoingAnimation(ViewPropertyAnimator* animator) { SetAnimation(outgoing_, animator); }

    /// Without a page that is on its way out.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;
    /// Not to a page that is on its way out, nor to what that covers.
    bool ForwardTouch(const TouchEvent& event) override;
    void RemoveFromScene() override;
    using UIStackLayout::AddComponent;
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    /// RemoveComponent and RemoveComponents come through here.
    bool RemoveComponentInLayout(UIComponent* child) override;
    bool RemoveRemoveAllComponents() override;
    void OnComponentRemoved(UIComponent* child) override;
    void OnDestroy(const Animator* animator) override;

private:
    /// Without what floats over it where it is the root.
    size_t GetPageCount() const;
    template <typename Visitor>
    void ForEachPage(const Visitor& visit);
    void OnTimer() { ShowNext(); }
    UIComponent* GetShownPage() const;
    /// Skips the pages that nobody has seen.
    void PassPages(uint64_t count);
    void ShowOnly(size_t index, size_t old);
    /// Gives the focus to the first component of the page that has come, if that is in view.
    void TakeFocusAlong();
    /// The next key leads to the page that has come.
    void GiveUpFocus();
    void AnimateOut(UIComponent& page, const AnimationEffect::Values& look);
    /// In its own look, without what an animation has left.
    static void SetShown(UIComponent& page, bool shown);
    void SetAnimation(ViewPropertyAnimator*& slot, ViewPropertyAnimator* animator);
    /// Removes the animations that work on this page; both for null.
    void ClearAnimations(const UIComponent* page);
    /// Makes this page the current index. Returns false if it is no child.
    bool UpdateIndexTo(const UIComponent* page);

    ViewPropertyAnimator* incoming_ = nullptr;
    ViewPropertyAnimator* outgoing_ = nullptr;
    std::shared_ptr<const std::function<void()>> outgoingStops_;  // hears of them
    size_t currentIndex_ = 0;
    unsigned flipPeriod_ = DEFAULT_FLIP_PERIOD;
    VsyncTimer timer_;
};

}  // namespace KIVO::QOR
