#include "qor/list/scroll/ui_list_flinger.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/recycle/ui_prefetch_worker.h"
#include "qor/list/scroll/ui_smooth_scroller.h"
#include "qor/list/ui_interpolator.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

using ScrollState = UIComponent::ScrollState;

constexpr float MILLISECONDS_PER_PAGE = 300;
constexpr float INFLUENCE_ANGLE = 0.47123894f;  // 0.15 pi

int LengthOf(int x, int y) {
    return TruncToInt(std::hypot(x, y));
}

/// Returns null if the list has no smooth scroller.
UISmoothScroller* SmoothScrollerOf(const UIListComponent& list) {
    const UIListLayoutManager* layout = list.GetListLayoutManager();
    return layout != nullptr ? layout->GetSmoothScroller().get() : nullptr;
}

bool IsPending(const UISmoothScroller* scroller) {
    return scroller != nullptr && scroller->IsPendingInitialRun();
}

/// Returns whether a scroll, of which this distance is left, leads back further than `overScroll`.
bool UndoesOverscroll(int remainingScroll, int overScroll) {
    return int64_t{remainingScroll} * overScroll < 0 &&
           std::abs(int64_t{remainingScroll}) > std::abs(int64_t{overScroll});
}

bool MovesFurtherOut(int offset, int overScroll) {
    return int64_t{offset} * overScroll > 0;
}

// Durations of a scroll in milliseconds. `size` is the size of the list on the axis on which the
// scroll goes further.

float GetDurationForDistance(float distance, int size) {
    return (distance / size + 1) * MILLISECONDS_PER_PAGE;
}

/// Returns four times as long as it takes to scroll by half the list at this velocity. A long
/// distance makes that up to a quarter longer, and a short one up to a quarter shorter.
float GetDurationForVelocity(int velocity, int distance, int size) {
    const float ratio = std::min(1.0f, static_cast<float>(distance) / size);
    const int half = size / 2;
    const float pixels = half + half * UIListFlinger::DistanceInfluenceForStickDuration(ratio);
    return 4 * std::round(1000 * std::fabs(pixels / velocity));
}

}  // namespace

UIListFlinger::UIListFlinger(UIListComponent* list)
    : listComponent_(list), ownInterpolator_(std::make_shared<UIInterpolator>()) {
    UseInterpolator(ownInterpolator_);
}

UIListFlinger::~UIListFlinger() = default;

void UIListFlinger::SetOverScrollExtraSpace(Vector2<int> space) {
    LogInfo("UIListFlinger:%s IN:%d, %d", __func__, space.x, space.y);
    for (const auto axis : {&Vector2<int>::x, &Vector2<int>::y}) {
        if (space.*axis < 0) {
            LogWarn("UIListFlinger:%s should not be minus value:%d, %d", __func__, space.x,
                    space.y);
        } else {
            overScrollExtraSpace_.*axis = space.*axis;
        }
    }
}

Vector2<int> UIListFlinger::GetOverScrollToUndo() const {
    if (!listComponent_) {
        return {};
    }
    const Vector2<int> over = listComponent_->GetOverscroll();
    // If the list is not elastic, the extra space is that of an earlier stick helper or stick type.
    const bool isElastic = listComponent_->GetScrolling().IsElastic();
    const Vector2<int> space = isElastic ? overScrollExtraSpace_ : Vector2<int>();
    return {over.x - std::clamp(over.x, -space.x, space.x),
            over.y - std::clamp(over.y, -space.y, space.y)};
}

Vector2<int> UIListFlinger::GetRemainingScroll() const {
    return scrollHelper_->GetMode() == ScrollHelper::Mode::SCROLLING
               ? scrollHelper_->GetFinal() - scrollHelper_->GetCurrent()
               : Vector2<int>();
}

// Starting and stopping. --------------------------------------------------------------------------

bool UIListFlinger::StartSettling() {
    if (listComponent_) {
        listComponent_->GetScrolling().SetState(ScrollState::SETTLING);
    }
    return listComponent_ && listComponent_->GetScrolling().GetState() == ScrollState::SETTLING;
}

void UIListFlinger::Fling(int velocityX, int velocityY, int startX, int startY) {
    if (!StartSettling()) {
        return;
    }
    UseInterpolator(ownInterpolator_);
    scrollHelper_->InitPhysical(/*enable=*/true);
    scrollHelper_->Fling(startX, startY, velocityX, velocityY, /*minX=*/INT_MIN, /*maxX=*/INT_MAX,
                         /*minY=*/INT_MIN, /*maxY=*/INT_MAX);
    lastPosition_ = {startX, startY};
    PostOnAnimation();
}

void UIListFlinger::SmoothScrollIndexOf(int dx, int dy, int duration,
                                        std::shared_ptr<Interpolator> interpolator, int startX,
                                        int startY) {
    LogInfo("UIListFlinger:%s dx=%d,dy=%d, %d, %d, %d", __func__, dx, dy, duration, startX, startY);
    if (!StartSettling()) {
        return;
    }
    if (interpolator == nullptr) {
        LogInfo("UIListFlinger:%s IN interpolator is null", __func__);
        interpolator = ownInterpolator_;
    }
    if (interpolator != interpolatorInUse_) {
        LogInfo("UIListFlinger:%s IN uiInterpolator_ is different with interpolator", __func__);
    }
    UseInterpolator(std::move(interpolator));
    scrollHelper_->InitPhysical(/*enable=*/false);
    scrollHelper_->SetDuration(duration == UNDEFINED_DURATION
                                   ? ComputeScrollDuration(dx, dy, /*velocityX=*/0, /*velocityY=*/0)
                                   : duration);
    LogInfo("UIListFlinger:%s IN,duration:%d", __func__, scrollHelper_->GetDuration());
    scrollHelper_->StartScroll(startX, startY, dx, dy, /*velocityX=*/0, /*velocityY=*/0);
    lastPosition_ = {startX, startY};
    // An overscrolled list springs back from the start. If the springs took over after a first step
    // of the scroll, which is fast, the list would jump and then begin anew.
    SpringBack(/*offset=*/{});
    PostOnAnimation();
}

void UIListFlinger::UseInterpolator(std::shared_ptr<Interpolator> interpolator) {
    if (scrollHelper_ == nullptr || interpolator != interpolatorInUse_) {
        interpolatorInUse_ = std::move(interpolator);
        // Deletes the previous scroll helper later: it may be calling the application's
        // interpolator just now.
        ReleaseOnUiThread(
            std::exchange(scrollHelper_, std::make_shared<FlingScroller>(interpolatorInUse_)));
    }
    scrollHelper_->SetDeviceType(listComponent_ ? listComponent_->GetDeviceType() : 0);
}

void UIListFlinger::Stop() {
    scrollHelper_->AbortAnimation();
    UnRegister();
}

void UIListFlinger::PostOnAnimation() {
    LogInfo("UIListFlinger:%s IN,eatRunOnAnimationRequest_:%d", __func__, isInFrame_);
    if (isInFrame_) {
        needsNextFrame_ = true;
    } else {
        Post(/*force=*/false);
    }
}

int UIListFlinger::ComputeScrollDuration(int dx, int dy, int velocityX, int velocityY) const {
    if (!listComponent_) {
        return 0;
    }
    const float distanceX = std::fabs(static_cast<float>(dx));
    const float distanceY = std::fabs(static_cast<float>(dy));
    const int size =
        distanceX > distanceY ? listComponent_->GetWidth() : listComponent_->GetHeight();
    if (size == 0) {
        return 0;
    }
    const int velocity = LengthOf(velocityX, velocityY);
    const float duration = velocity > 0
                               ? GetDurationForVelocity(velocity, LengthOf(dx, dy), size)
                               : GetDurationForDistance(std::max(distanceX, distanceY), size);
    return std::min(TruncToInt(duration), MAX_SCROLL_DURATION);
}

float UIListFlinger::DistanceInfluenceForStickDuration(float ratio) {
    return std::sin((ratio - 0.5f) * INFLUENCE_ANGLE);
}

// A frame. ----------------------------------------------------------------------------------------

void UIListFlinger::OnVsync(long long /*timestampNs*/) {
    if (!listComponent_) {
        return;
    }
    isInFrame_ = true;
    needsNextFrame_ = false;
    RunTask();
    isInFrame_ = false;
    LogInfo("UIListFlinger:%s IN,reschedulePostAnimationCallback_:%d", "RunTask", needsNextFrame_);
    if (needsNextFrame_ || listComponent_->GetScrolling().GetDestination().HasToWaitForLayout()) {
        Post(/*force=*/false);
    } else {
        listComponent_->GetScrolling().HandleScrollEndImpl();
    }
}

void UIListFlinger::RunTask() {
    if (listComponent_->GetListLayoutManager() == nullptr) {
        Stop();
        return;
    }
    listComponent_->ConsumePendingUpdateOperations();

    // If a layout has moved the destination, the scroll starts again after this step. Ask before
    // the step, which moves the destination too.
    UIListDestination& destination = listComponent_->GetScrolling().GetDestination();
    const bool hasDestinationMoved = destination.HasMoved();
    if (scrollHelper_->ComputeScrollOffset()) {
        ScrollOffset();
    }
    if (hasDestinationMoved) {
        destination.RestartScroll();
    }

    // Run a smooth scroller that has just been started. In later frames, LocalScroll runs it.
    if (UISmoothScroller* scroller = SmoothScrollerOf(*listComponent_); IsPending(scroller)) {
        scroller->OnAnimation(/*dx=*/0, /*dy=*/0);
    }
    destination.SavePlace();
}

void UIListFlinger::ScrollOffset() {
    UIListComponent& list = *listComponent_;
    const Vector2<int> position = scrollHelper_->GetCurrent();
    LogInfo("UIListFlinger:%s IN,overScroller_->GetCurrY:%d", __func__, position.y);
    const Vector2<int> offset = position - std::exchange(lastPosition_, position);
    Vector2<int> consumed = LocalScroll(offset);
    if (list.GetOverscroll() != Vector2<int>()) {
        // The whole step counts as done, or RequestNextStep would end the scroll before the list
        // has sprung back.
        consumed = offset;
        SpringBack(offset);
    }
    const bool moved = consumed != Vector2<int>();
    if (moved) {
        list.GetScrolling().ForwardListOnScrolled(consumed.x, consumed.y);
    }
    if (moved || list.GetListAdornmentCount() > 0) {
        list.Invalidate();
    }
    RequestNextStep(consumed, offset - consumed);
}

Vector2<int> UIListFlinger::LocalScroll(Vector2<int> offset) {
    UIListComponent& list = *listComponent_;
    if (list.GetProvider() == nullptr) {
        return {};
    }
    const Vector2<int> consumed = list.GetScrolling().ScrollStep(offset.x, offset.y);
    UISmoothScroller* const scroller = SmoothScrollerOf(list);
    if (scroller == nullptr || IsPending(scroller) || !scroller->IsRunning()) {
        return consumed;
    }
    if (const int count = list.GetState()->GetListItemCount(); count == 0) {
        scroller->Stop();
    } else {
        scroller->SetTargetPosition(std::min(scroller->GetTargetPosition(), count - 1));
        scroller->OnAnimation(consumed.x, consumed.y);
    }
    return consumed;
}

void UIListFlinger::SpringBack(Vector2<int> offset) {
    const Vector2<int> over = GetOverScrollToUndo();
    const Vector2<int> remaining = GetRemainingScroll();
    const bool leadsBackAnyway =
        UndoesOverscroll(remaining.x, over.x) || UndoesOverscroll(remaining.y, over.y);
    if (over == Vector2<int>() || leadsBackAnyway) {
        return;
    }
    const bool hadScroll = scrollHelper_->StartOverFling(over);
    if (!hadScroll) {
        return;
    }
    if (!scrollHelper_->IsFinished()) {
        // The springs begin at the present position, which has changed if the smooth scroller has
        // just started a new scroll.
        lastPosition_ = scrollHelper_->GetCurrent();
    } else if (MovesFurtherOut(offset.x, over.x) || MovesFurtherOut(offset.y, over.y)) {
        // The last step of the scroll has crossed the edge. No scroll is left that a spring could
        // take over, so start one that leads back.
        const Vector2<int> back = -over;
        SmoothScrollIndexOf(back.x, back.y, UNDEFINED_DURATION, /*interpolator=*/nullptr,
                            lastPosition_.x, lastPosition_.y);
    }
}

void UIListFlinger::RequestNextStep(Vector2<int> consumed, Vector2<int> unconsumed) {
    // A spring may pass the final position of the scroll that it has taken over, and go on.
    const bool springs = scrollHelper_->GetMode() == ScrollHelper::Mode::OVER_FLINGING;
    const auto isDone = [springs](const SplineScrollHelper& axis, int unconsumedStep) {
        const bool hasArrived = !springs && axis.GetCurrent() == axis.GetFinal();
        const bool isAtEndOfList = unconsumedStep != 0;
        return hasArrived || isAtEndOfList || axis.IsFinished();
    };
    if (isDone(scrollHelper_->AxisX(), unconsumed.x) &&
        isDone(scrollHelper_->AxisY(), unconsumed.y) &&
        !IsPending(SmoothScrollerOf(*listComponent_))) {
        listComponent_->GetPrefetchRegistry()->ClearPrefetchPositions();
        return;
    }
    PostOnAnimation();
    if (const auto& worker = listComponent_->GetPrefetchWorker()) {
        worker->PostFromTraversal(listComponent_.Get(), consumed.x, consumed.y);
    }
}

}  // namespace KIVO::QOR
