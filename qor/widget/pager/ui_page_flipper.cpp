#include "qor/widget/pager/ui_page_flipper.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {

UIPageFlipper::UIPageFlipper() {
    SetClassName("UIPageFlipper");
    timer_.SetInterval(flipPeriod_);
    timer_.SetCallback([this] { OnTimer(); });
}

// Turning. ----------------------------------------------------------------------------------------

void UIPageFlipper::SetCurrentIndex(size_t index) {
    if (index >= GetChildCount()) {
        LogWarn("%s invalid value: childIndex >= childCount [%zu >= %zu]",
                "void KIVO::QOR::UIPageFlipper::SetCurrentIndex(size_t)", index, GetChildCount());
        return;
    }
    ShowOnly(index, std::exchange(currentIndex_, index));
}

void UIPageFlipper::ShowNext() {
    if (GetChildCount() == 0) {
        LogWarn("%s child count is zero", "void KIVO::QOR::UIPageFlipper::ShowNext()");
        return;
    }
    SetCurrentIndex((currentIndex_ + 1) % GetChildCount());
}

void UIPageFlipper::ShowPrevious() {
    if (GetChildCount() == 0) {
        LogWarn("%s child count is zero", "void KIVO::QOR::UIPageFlipper::ShowPrevious()");
        return;
    }
    SetCurrentIndex((currentIndex_ == 0 ? GetChildCount() : currentIndex_) - 1);
}

void UIPageFlipper::ShowOnly(size_t index, size_t old) {
    const Link self(this);
    const Link shown(GetChildAt(index));
    const Link leaving(GetChildAt(old));
    if (outgoing_ != nullptr) {
        outgoing_->Stop();  // this hides the page that it has been taking out
    }
    if (!self) {
        return;
    }
    ForEachChild([&](UIComponent& page) {
        if (shown == &page) {
            page.SetVisibility(VISIBLE);
            if (self && incoming_ != nullptr) {
                incoming_->SetTarget(shown.Get());
            }
            if (self && incoming_ != nullptr) {
                incoming_->Start();
            }
        } else if (leaving == &page && outgoing_ != nullptr) {
            AnimateOut(page);
        } else {
            page.SetVisibility(HIDDEN);
        }
    });
}

void UIPageFlipper::AnimateOut(UIComponent& page) {
    const Link self(this);
    const Link leaving(&page);
    outgoing_->SetTarget(&page);
    if (!self || outgoing_ == nullptr) {
        return;
    }
    // The callback stays with the animator, which the application may play again at any time.
    outgoing_->SetInternalStopCallback([this, self, leaving] {
        if (self && leaving && leaving->GetParent() == self.Get() && !self->IsBeingDestroyed() &&
            leaving != GetCurrentComponent()) {
            leaving->SetVisibility(HIDDEN);
        }
    });
    outgoing_->Start();
}

// The timer. --------------------------------------------------------------------------------------

void UIPageFlipper::SetFlipPeriod(unsigned ms) {
    if (ms == flipPeriod_) {
        return;
    }
    flipPeriod_ = ms;
    const uint64_t frameMs = 1000 / std::clamp<uint64_t>(AppConfig::framePerSecond_, 1, 1000);
    timer_.SetInterval(std::max<uint64_t>(ms, frameMs));
}

void UIPageFlipper::StartFlipping() {
    if (GetChildCount() > 0) {
        timer_.Start();
    }
}

// The animators. ----------------------------------------------------------------------------------

void UIPageFlipper::SetAnimation(ViewPropertyAnimator*& slot, ViewPropertyAnimator* animator) {
    ViewPropertyAnimator* const old = std::exchange(slot, animator);
    if (old != nullptr && old != incoming_ && old != outgoing_) {
        old->RemoveDestroyListener(this);
    }
    if (animator != nullptr) {
        animator->AddDestroyListener(this);
    }
}

void UIPageFlipper::ClearAnimations(const UIComponent* page) {
    const Link self(this);
    for (ViewPropertyAnimator* const* slot : {&incoming_, &outgoing_}) {
        if (self && *slot != nullptr && (page == nullptr || (*slot)->GetTarget() == page)) {
            (*slot)->SetTarget(nullptr);  // stops it first
        }
    }
}

// An animator has stopped, and left its target, by the time that this is told.
void UIPageFlipper::OnDestroy(const Animator* animator) {
    for (ViewPropertyAnimator** slot : {&incoming_, &outgoing_}) {
        if (*slot == animator) {
            *slot = nullptr;
        }
    }
}

void UIPageFlipper::RemoveFromScene() {
    const Link self(this);
    ClearAnimations(nullptr);
    if (self) {
        UIStackLayout::RemoveFromScene();
    }
}

// The children. -----------------------------------------------------------------------------------

bool UIPageFlipper::FollowPage(const Link& page) {
    if (!page || page->GetParent() != this) {
        return false;
    }
    if (page != GetCurrentComponent()) {
        currentIndex_ = static_cast<size_t>(IndexOfChild(page.Get()));
    }
    return true;
}

bool UIPageFlipper::AddComponent(UIComponent* child, int index, UILayoutConfig* config) {
    const Link self(this);
    const Link added(child);
    const Link shown(GetCurrentComponent());
    if (!UIStackLayout::AddComponent(child, index, config)) {
        return false;
    }
    if (!self || !added) {
        return true;
    }
    FollowPage(shown);
    if (added != GetCurrentComponent()) {
        added->SetVisibility(HIDDEN);
    } else {
        // The only child; or the shown one has moved, and another has stood in for it meanwhile.
        ForEachChild(
            [&](UIComponent& page) { page.SetVisibility(added == &page ? VISIBLE : HIDDEN); });
    }
    return true;
}

bool UIPageFlipper::RemoveComponentInLayout(UIComponent* child) {
    const Link self(this);
    const Link shown(GetCurrentComponent());
    if (!UIStackLayout::RemoveComponentInLayout(child)) {
        return false;
    }
    if (!self || FollowPage(shown)) {
        return true;
    }
    if (GetChildCount() == 0) {
        currentIndex_ = 0;
    } else {
        SetCurrentIndex(std::min(currentIndex_, GetChildCount() - 1));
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
