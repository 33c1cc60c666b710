#include "qor/list/scroll/ui_smooth_scroller.h"

#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

UISmoothScroller::UISmoothScroller()
    : smoothAction_(std::make_shared<SmoothAction>(
          /*dx=*/0, /*dy=*/0, SmoothAction::UNDEFINED_DURATION, /*interpolator=*/nullptr)) {}

UISmoothScroller::~UISmoothScroller() = default;

// Start and stop. ---------------------------------------------------------------------------------

void UISmoothScroller::SetTargetPosition(int position) {
    targetPosition_ = position;
    if (list_) {
        list_->GetState()->SetTargetListScrollPosition(position);
    }
}

void UISmoothScroller::Start(UIListComponent* list, UIListLayoutManager* layoutManager) {
    list_ = list;
    layoutManager_ = layoutManager;
    if (targetPosition_ == NO_TARGET) {
        LogInfo("UISmoothScroller:%s LIST_NO_POSITION", __func__);
    }
    if (list != nullptr) {
        list->GetListFlinger()->Stop();
        list->GetState()->SetTargetListScrollPosition(targetPosition_);
    }
    initialRunPending_ = true;
    running_ = true;
    targetUIView_ = FindChildViewByPosition(targetPosition_);
    LogInfo("UISmoothScroller:%s targetUIView_:%p", __func__,
            static_cast<void*>(targetUIView_.Get()));
    OnStart();
    FlingerPostOnAnimation();
}

void UISmoothScroller::Stop() {
    if (!running_) {
        return;
    }
    running_ = false;
    OnStop();
    if (list_) {
        list_->GetState()->SetTargetListScrollPosition(NO_TARGET);
    }
    targetUIView_ = {};
    targetPosition_ = NO_TARGET;
    initialRunPending_ = false;
    if (layoutManager_) {
        layoutManager_->OnSmoothScrollerStopped(GetSharedFromThis());
    }
    list_ = {};
    layoutManager_ = {};
}

// A frame. ----------------------------------------------------------------------------------------

void UISmoothScroller::OnAnimation(int dx, int dy) {
    if (!list_) {
        return;
    }
    if (targetPosition_ != NO_TARGET) {
        TakeStep(dx, dy);
    }
    if (targetPosition_ == NO_TARGET) {
        Stop();
    }
}

void UISmoothScroller::TakeStep(int dx, int dy) {
    LogInfo("UISmoothScroller:%s pendingInitialRun_:%d,targetUIView_:%p", "OnAnimation",
            initialRunPending_, static_cast<void*>(targetUIView_.Get()));
    if (initialRunPending_ && !targetUIView_) {
        NudgeTowardTarget();
    }
    initialRunPending_ = false;
    // Each step may call a listener that stops the scroller. That clears `list_`.
    if (list_) {
        ArriveIfTargetIsLaidOut();
    }
    if (list_ && targetPosition_ != NO_TARGET) {
        Seek(dx, dy);
    }
}

void UISmoothScroller::OnChildBoundToWindow(UIComponent* child) {
    if (GetChildPosition(child) == targetPosition_) {
        targetUIView_ = child;
    }
}

// Scrolls by one pixel, so that the layout manager lays out some items beyond the edge. If the
// target is one of these items, the scroller finds it now, before the first long step could pass
// it.
void UISmoothScroller::NudgeTowardTarget() {
    const Vector2<float> direction = ComputeSmoothScrollForPosition(targetPosition_);
    LogInfo("UISmoothScroller:%s x:%f, y:%f", "OnAnimation", direction.x, direction.y);
    if (direction != Vector2<float>() && list_) {
        list_->GetScrolling().ScrollStep(TruncToInt(Signum(direction.x)),
                                         TruncToInt(Signum(direction.y)));
    }
}

void UISmoothScroller::ArriveIfTargetIsLaidOut() {
    // Search again, because the stored component may be outdated: after a long step, it may show
    // another item, or wait in the cache. And none is stored if the item was attached before it
    // became the target.
    targetUIView_ = FindChildViewByPosition(targetPosition_);
    UIComponent* target = targetUIView_.Get();
    if (target == nullptr) {
        return;
    }
    LogInfo("UISmoothScroller:%s GetChildPosition(targetUIView_):%d", "OnAnimation",
            GetChildPosition(target));
    UIListComponent* list = list_.Get();
    OnTargetFound(target, list->GetState(), smoothAction_);
    smoothAction_->RunIfNecessary(list);
    SetTargetPosition(NO_TARGET);  // so OnAnimation stops the scroller
}

void UISmoothScroller::Seek(int dx, int dy) {
    // A subclass may set a jump and call Stop in the same step. Stop clears `list_`, but the jump
    // is still made.
    UIListComponent* list = list_.Get();
    OnSeekTargetStep(dx, dy, list->GetState(), smoothAction_);
    const bool jumps = smoothAction_->IsJumpTarget();
    smoothAction_->RunIfNecessary(list);
    if (jumps && running_) {
        initialRunPending_ = true;  // the target may lie just beyond the edge now
        FlingerPostOnAnimation();
    }
}

// For subclasses. ---------------------------------------------------------------------------------

UIComponent* UISmoothScroller::FindChildViewByPosition(int position) const {
    return list_ && layoutManager_ ? layoutManager_->FindChildViewByPosition(position) : nullptr;
}

int UISmoothScroller::GetChildPosition(UIComponent* child) const {
    return list_ ? list_->GetChildLayoutPosition(child) : -1;
}

int UISmoothScroller::GetChildCount() const {
    return list_ && layoutManager_ ? layoutManager_->GetShownChildCount() : 0;
}

void UISmoothScroller::InstantScrollToPosition(int position) {
    if (list_) {
        list_->ScrollToPosition(position);
    }
}

Vector2<float> UISmoothScroller::ComputeSmoothScrollForPosition(int position) const {
    const Vector2<float> direction = layoutManager_
                                         ? layoutManager_->ComputeSmoothScrollForPosition(position)
                                         : Vector2<float>();
    LogInfo("UISmoothScroller:%s IN,x:%f,y:%f", __func__, direction.x, direction.y);
    return direction;
}

void UISmoothScroller::FlingerPostOnAnimation() {
    if (list_) {
        list_->GetListFlinger()->PostOnAnimation();
    }
}

float UISmoothScroller::Signum(float value) {
    return value > 0 ? 1.0f : value < 0 ? -1.0f : 0.0f;
}

void UISmoothScroller::Normalize(Vector2<float>* vector) {
    const float length = std::hypot(vector->x, vector->y);
    *vector = {vector->x / length, vector->y / length};
}

}  // namespace KIVO::QOR
