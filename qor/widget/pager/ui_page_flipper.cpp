#include "qor/widget/pager/ui_page_flipper.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/part_to_show.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/component/window_focus.h"
#include "qor/event/touch_event.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {
namespace {

using Link = SharedDataPointer<UIComponent>;  // null once the component is destroyed

}  // namespace

UIPageFlipper::UIPageFlipper() {
    SetClassName("UIPageFlipper");
    ClipScrolledContent();
    timer_.SetInterval(flipPeriod_);
    timer_.SetCallback([this] { OnTimer(); });
    // While the flipper can't be seen, the timer pauses. MakeUpForPause turns to the page that the
    // timer would have reached, so it is called before the current page is read or changed.
    timer_.RunOnlyWhile([this] { return CanBeSeen(); },
                        [this](uint64_t flips) { PassPages(flips); });
}

// Turning. ----------------------------------------------------------------------------------------

size_t UIPageFlipper::GetPageCount() const {
    return GetChildCount() - CountFloatingChildren(*this);
}

UIComponent* UIPageFlipper::GetShownPage() const {
    return currentIndex_ < GetPageCount() ? GetChildAt(currentIndex_) : nullptr;
}

UIComponent* UIPageFlipper::GetCurrentComponent() {
    timer_.MakeUpForPause();
    return GetShownPage();
}

size_t UIPageFlipper::GetCurrentIndex() {
    timer_.MakeUpForPause();
    return currentIndex_;
}

template <typename Visitor>
void UIPageFlipper::ForEachPage(const Visitor& visit) {
    ForEachChild([&](UIComponent& child) {
        // Children float only in a root, which has no parent.
        if (GetParent() != nullptr || !IsFloating(child)) {
            visit(child);
        }
    });
}

void UIPageFlipper::SetCurrentIndex(size_t index) {
    timer_.MakeUpForPause();
    if (index >= GetPageCount()) {
        LogWarn("%s invalid value: childIndex >= childCount [%zu >= %zu]",
                "void KIVO::QOR::UIPageFlipper::SetCurrentIndex(size_t)", index, GetPageCount());
        return;
    }
    ShowOnly(index, std::exchange(currentIndex_, index));
}

void UIPageFlipper::ShowNext() {
    if (GetPageCount() == 0) {
        LogWarn("%s child count is zero", "void KIVO::QOR::UIPageFlipper::ShowNext()");
        return;
    }
    SetCurrentIndex((GetCurrentIndex() + 1) % GetPageCount());
}

void UIPageFlipper::ShowPrevious() {
    if (GetPageCount() == 0) {
        LogWarn("%s child count is zero", "void KIVO::QOR::UIPageFlipper::ShowPrevious()");
        return;
    }
    const size_t index = GetCurrentIndex();
    SetCurrentIndex((index == 0 ? GetPageCount() : index) - 1);
}

void UIPageFlipper::ShowOnly(size_t index, size_t oldIndex) {
    const UIComponent* const shown = GetChildAt(index);
    UIComponent* const leaving = GetChildAt(oldIndex);
    // Animators have listeners, and these may turn to another page. That call has then done all
    // that is left to do here.
    const auto isCurrent = [&] { return shown == GetShownPage(); };

    // 1. Take the focus from the old page.
    const bool hadFocus = leaving != shown && leaving != nullptr &&
                          (CancelPendingFocus(*leaving) || leaving->HasFocus());
    if (hadFocus) {
        GiveUpFocus();
    }

    // 2. Stop the animators of an earlier turn. When the outgoing one stops, the page that was
    // still leaving is hidden. The stop listeners may also destroy the other animator, which
    // empties its slot.
    for (ViewPropertyAnimator* const* slot : {&outgoing_, &incoming_}) {
        if (*slot != nullptr && isCurrent()) {
            (*slot)->Stop();
        }
    }
    // If the old page was still appearing, it leaves from where it is.
    const AnimationEffect::Values startValues =
        incoming_ != nullptr && incoming_->GetTarget() == leaving ? incoming_->GetEffectValues()
                                                                  : AnimationEffect::Values();

    // 3. Show the new page, and hide all others.
    ForEachPage([&](UIComponent& page) {
        if (!isCurrent()) {
            return;
        }
        if (&page == shown) {
            SetShown(page, true);
            if (incoming_ != nullptr) {
                incoming_->SetEffectTarget(page, {});
                incoming_->Start();
            }
        } else if (&page == leaving && outgoing_ != nullptr) {
            AnimateOut(page, startValues);
        } else {
            SetShown(page, false);
        }
    });

    // 4. Give the focus to the new page if the old one had it.
    if (hadFocus && isCurrent()) {
        MoveFocusToCurrentPage();
    }
}

void UIPageFlipper::MoveFocusToCurrentPage() {
    std::vector<UIComponent*> order;
    GetFocusableList(order, /*current=*/nullptr);
    std::erase(order, this);
    // The timer may have turned the page, and not the user. So nothing may scroll to the component,
    // and a text must not get what the user is typing.
    const auto found = std::ranges::find_if(
        order, [](UIComponent* each) { return PartToShow(*each).GoToRootWithoutScrolling(); });
    if (found != order.end() && !(*found)->isCurrentViewEditable() && IsFocusFree(*this)) {
        WindowFocus::Give(**found, FocusCause::SUCCESSOR);
    }
}

void UIPageFlipper::GiveUpFocus() {
    ClearFocus();
    WindowFocus::StartKeysFrom(*this);
}

void UIPageFlipper::GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) {
    const auto oldSize = static_cast<ptrdiff_t>(list.size());
    UIStackLayout::GetFocusableList(list, current);
    ForEachPage([&](UIComponent& page) {
        const auto* container = QorDynamicCast<UIComponentContainer>(&page);
        // `current` stays in the list: the search for the next focus starts from there.
        const auto isLeftOut = [&](UIComponent* each) {
            return each != current &&
                   (each == &page || (container != nullptr && container->HasChild(each)));
        };
        if (&page != GetShownPage()) {
            list.erase(std::remove_if(list.begin() + oldSize, list.end(), isLeftOut), list.end());
        }
    });
}

bool UIPageFlipper::ForwardTouch(const TouchEvent& event) {
    const bool forward = UIStackLayout::ForwardTouch(event);
    if (!forward || event.action != TouchAction::FIRST_DOWN) {
        return forward;
    }
    const Vector2<float> point = event.GetChangedPointer()->position;
    const UIComponent* const hit = GetTopVisibleChild(TruncToInt(point.x), TruncToInt(point.y));
    return hit == nullptr || hit == GetShownPage() || IsFloating(*hit);
}

void UIPageFlipper::SetShown(UIComponent& page, bool shown) {
    AnimationEffect::RemoveAll(page);
    page.SetVisibility(shown ? VISIBLE : HIDDEN);
}

void UIPageFlipper::AnimateOut(UIComponent& page, const AnimationEffect::Values& startValues) {
    outgoing_->SetEffectTarget(page, startValues);
    if (outgoing_ == nullptr) {  // a stop callback has removed the animator
        return;
    }
    // The listener is not removed when the animator stops: the application may start the animator
    // again at any time.
    outgoingStopListener_ = outgoing_->AddStopListener([this, leaving = Link(&page)] {
        if (leaving && leaving->GetParent() == this && !IsBeingDestroyed() &&
            leaving != GetShownPage()) {
            SetShown(*leaving, false);
        }
    });
    outgoing_->Start();
}

// The timer. --------------------------------------------------------------------------------------

void UIPageFlipper::SetFlipPeriod(unsigned ms) {
    if (ms == flipPeriod_) {
        return;
    }
    timer_.MakeUpForPause();
    flipPeriod_ = ms;
    const uint64_t frameMs = 1000 / std::clamp<uint64_t>(AppConfig::framePerSecond_, 1, 1000);
    timer_.SetInterval(std::max<uint64_t>(ms, frameMs));
}

void UIPageFlipper::StartFlipping() {
    if (GetPageCount() > 0) {
        timer_.Start();
    }
}

void UIPageFlipper::StopFlipping() {
    timer_.MakeUpForPause();
    timer_.Stop();
}

void UIPageFlipper::PassPages(uint64_t flips) {
    if (GetPageCount() == 0) {
        return;
    }
    SetCurrentIndex((currentIndex_ + flips) % GetPageCount());
    // The flips are over, so their animations must not play now.
    for (ViewPropertyAnimator* const* slot : {&outgoing_, &incoming_}) {
        if (*slot != nullptr) {
            (*slot)->End();
        }
    }
}

// The animators. ----------------------------------------------------------------------------------

void UIPageFlipper::SetAnimation(ViewPropertyAnimator*& slot, ViewPropertyAnimator* animator) {
    ViewPropertyAnimator* const old = std::exchange(slot, animator);
    // The old animator is still in use if it is in the other slot too, or was set again.
    if (old != nullptr && old != incoming_ && old != outgoing_) {
        old->RemoveDestroyListener(this);
        UIComponent* const page = old->GetTarget();
        if (page != nullptr && page == GetShownPage() && !old->IsRunning()) {
            // Remove the effect that remains after the animation. A running animator goes on.
            AnimationEffect::RemoveAll(*page);
        }
    }
    if (animator != nullptr) {
        animator->AddDestroyListener(this);
    }
}

void UIPageFlipper::ClearAnimations(const UIComponent* page) {
    for (ViewPropertyAnimator* const* slot : {&incoming_, &outgoing_}) {
        if (*slot != nullptr && (page == nullptr || (*slot)->GetTarget() == page)) {
            (*slot)->SetTarget(nullptr);  // stops it first
        }
    }
}

// The animator has already stopped, and no longer has a target.
void UIPageFlipper::OnDestroy(const Animator* animator) {
    for (ViewPropertyAnimator** slot : {&incoming_, &outgoing_}) {
        if (*slot == animator) {
            *slot = nullptr;
        }
    }
}

void UIPageFlipper::RemoveFromScene() {
    ClearAnimations(/*page=*/nullptr);
    UIStackLayout::RemoveFromScene();
}

// The children. -----------------------------------------------------------------------------------

bool UIPageFlipper::UpdateIndexTo(const UIComponent* page) {
    if (page == nullptr || page->GetParent() != this) {
        return false;
    }
    if (page != GetShownPage()) {
        currentIndex_ = static_cast<size_t>(IndexOfChild(page));
    }
    return true;
}

bool UIPageFlipper::AddComponent(UIComponent* child, int index, UILayoutConfig* config) {
    const UIComponent* const shown = GetCurrentComponent();
    if (!UIStackLayout::AddComponent(child, index, config)) {
        return false;
    }
    UpdateIndexTo(shown);
    if (GetParent() == nullptr && IsFloating(*child)) {
        return true;
    }
    if (child != GetShownPage()) {
        child->SetVisibility(HIDDEN);
    } else {
        // The child is the only page, or it was the shown page and has moved to another index. The
        // move removes it first, and another page is shown until it is back.
        ForEachPage(
            [&](UIComponent& page) { page.SetVisibility(&page == child ? VISIBLE : HIDDEN); });
    }
    return true;
}

bool UIPageFlipper::RemoveComponentInLayout(UIComponent* child) {
    const UIComponent* const shown = GetCurrentComponent();
    if (!UIStackLayout::RemoveComponentInLayout(child)) {
        return false;
    }
    if (UpdateIndexTo(shown)) {
        return true;
    }
    if (GetPageCount() == 0) {
        currentIndex_ = 0;
    } else {
        SetCurrentIndex(std::min(currentIndex_, GetPageCount() - 1));
    }
    return true;
}

bool UIPageFlipper::RemoveRemoveAllComponents() {
    currentIndex_ = 0;
    return UIStackLayout::RemoveRemoveAllComponents();
}

void UIPageFlipper::OnComponentRemoved(UIComponent* child) {
    ClearAnimations(child);
}

}  // namespace KIVO::QOR
