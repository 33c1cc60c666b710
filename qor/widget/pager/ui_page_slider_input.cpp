// How finger, wheel, crown and the accessibility service turn the pages of a slider. The pages lie
// side by side in the holder, each in a slot. The holder moves as a whole.
#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "base/util.h"
#include "qor/device/audio_manager.h"
#include "qor/event/multimodal_event_impl.h"
#include "qor/event/wheel_lock.h"
#include "qor/scroll/scroller.h"
#include "qor/widget/pager/page_slider_scroll_tool.h"

namespace KIVO::QOR {
namespace {

/// Pixels per second. A release at least as fast turns the page, however short the drag.
constexpr int FLING_VELOCITY = 1200;
/// A page closer than this to its place counts as arrived.
constexpr float NEAR_VP = 4;

}  // namespace

// Dragging. ---------------------------------------------------------------------------------------

bool UIPageSlider::CanBeScrolledByWheel(DragDirection direction) const {
    if (!slidingEnabled_) {
        return false;
    }
    if (circular_) {
        return true;
    }
    DragDirection toNext = MainAxis().Of(DragDirection::LEFT, DragDirection::UP);
    DragDirection toPrevious = MainAxis().Of(DragDirection::RIGHT, DragDirection::DOWN);
    if (IsMirrored()) {
        std::swap(toNext, toPrevious);
    }
    const size_t item = GetCurrentItem();
    return !(direction == toPrevious && item == 0) &&
           !(direction == toNext && item == itemCount_ - 1);
}

void UIPageSlider::SetSlidingEnabled(bool enabled) {
    if (!enabled) {
        EndDragWithoutTurn();
    }
    slidingEnabled_ = enabled;
}

void UIPageSlider::EndDragWithoutTurn() {
    DragInfo info;
    info.wasCancelled = true;
    HandleScrollEnd(info);
}

void UIPageSlider::HandleScrollStart(const DragInfo& info) {
    if (!slidingEnabled_) {
        return;
    }
    velocityDetector_.Clear();
    dragging_ = true;
    dragStart_ = lastDragPosition_ = TruncToInt(MainAxis().Of(info.startPoint));
    crown_.dragEnded = false;
    crown_.targetItem = GetCurrentItem();
    StopSettle();
    NotifyState(DRAGGING);
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, /*force=*/false);
}

void UIPageSlider::HandleScrollUpdate(const DragInfo& info) {
    if (dragging_ && notifiedState_ != DRAGGING) {  // SetCurrentItem was called during the drag
        StopSettle();
        NotifyState(DRAGGING);
    }
    if (!dragging_) {  // checked last, because a listener may have ended the drag
        return;
    }
    const Vector2<int> point(TruncToInt(info.updatePoint.x), TruncToInt(info.updatePoint.y));
    velocityDetector_.Add(point.x, point.y);
    ScrollUpdate(MainAxis().Of(point));
}

void UIPageSlider::ScrollUpdate(int position) {
    const LayoutAxis axis = MainAxis();
    const int length = axis.Of(GetWidth(), GetHeight());
    if (length == 0 || itemCount_ == 0) {
        LogError("PageSlider length error in dragging");
        return;
    }
    const int step = SaturatingSubtract(position, lastDragPosition_);
    // The offset of the holder goes from 0 at the one end to -range at the other.
    const int range = std::max(0, SaturatedInt((int64_t{axis.ContentSize(*this)} + pageMargin_) *
                                               (std::ssize(itemInfos_) - 1)));
    const int offset = rebound_ && !circular_
                           ? ApplyRebound(step, range)
                           : std::clamp(SaturatingAdd(currentOffset_, step), -range, 0);
    // This call does not know the new step yet, which is stored below. So the watch vibrates one
    // step late: callers may rely on that.
    HandleRotationVibrationEffect();
    MoveHolder(offset);
    lastDragPosition_ = position;
    state_ = DRAGGING;

    const int pixels = SaturatingSubtract(GetRestOffset(currentSlot_), offset);
    const float size = static_cast<float>(length) + pageMargin_;
    const float share = size > 0 ? std::min(1.0f, std::fabs(static_cast<float>(pixels)) / size) : 0;
    listeners_.NotifyPageScrolled(GetCurrentItem(), share, pixels);
}

int UIPageSlider::ApplyRebound(int step, int range) {
    const LayoutAxis axis = MainAxis();
    if (overscroll_ != Vector2<int>()) {  // beyond an end, the pages move less than the finger
        step = axis.Of(
            Scroller::UpdateTouchEventForOverscroll(*this, axis.Join(step, 0), overscrollParams_));
    }
    const int offset = SaturatingAdd(currentOffset_, step);
    overscroll_ = axis.Join(offset - std::clamp(offset, -range, 0), 0);
    return offset;
}

void UIPageSlider::HandleScrollEnd(const DragInfo& info) {
    if (!std::exchange(dragging_, false)) {
        return;
    }
    const int velocity = info.wasCancelled ? 0 : GetVelocity();
    velocityDetector_.Clear();
    const int direction = info.wasCancelled ? 0 : ChooseDirection(velocity);
    ScrollEnd(IsMirrored() ? -direction : direction, velocity);
    SendBarrierfreeEvent(BarrierfreeEvent::CONTENT_CHANGED, /*force=*/false);
}

int UIPageSlider::ChooseDirection(int velocity) const {
    // The page turns after a fast release, or after a drag by at least half a page.
    const int64_t doubleDistance = 2 * GetDragDistance();
    if (velocity <= -FLING_VELOCITY || doubleDistance >= GetPageSize()) {
        return 1;
    }
    return velocity >= FLING_VELOCITY || -doubleDistance >= GetPageSize() ? -1 : 0;
}

// Called when a touch ends without a drag. A cancelled drag ends in HandleScrollEnd.
void UIPageSlider::HandleScrollCancel(const DragInfo& /*info*/) {
    dragging_ = false;
    ScrollSmooth(/*velocity=*/0, /*announce=*/false);
}

void UIPageSlider::ScrollEnd(int direction, int velocity) {
    direction_ = direction;
    crown_.targetItem = GetNextItem(direction);
    crown_.dragEnded = true;
    previousItem_ = GetCurrentItem();

    const size_t slot = currentSlot_ + direction;
    if (direction != 0 && slot < itemInfos_.size()) {
        HandleRotationVibrationEffect();
        const int64_t distance = int64_t{currentOffset_} - GetRestOffset(slot);
        const size_t item = Wrap(baseItem_ + slot);
        TurnToPage(item, direction);
        if (GetCurrentItem() != item) {
            FinishIfAtRest();  // a listener has turned to another page
            return;
        }
        PlaySound(Audio::SOUND_CLICK);
        // The pages may have changed their slots. Show them where they were.
        MoveHolder(SaturatedInt(GetRestOffset(currentSlot_) + distance));
    }
    ScrollSmooth(velocity, /*announce=*/true);
}

bool UIPageSlider::IsTooUnsettledToTap() const {
    return IsSettling() && std::abs(int64_t{currentOffset_} - scrollTool_->GetTarget()) >
                               Util::vp2px(NEAR_VP, GetDensity());
}

void UIPageSlider::OnScrollerFinished() {
    overscroll_ = {};
    UIStackLayout::OnScrollerFinished();
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLLED, /*force=*/false);
}

// Wheel and crown. --------------------------------------------------------------------------------

bool UIPageSlider::ShouldAcceptNonTouchScroll(const MultimodalEventImpl& event, float dx,
                                              float dy) const {
    // The crown turns forwards or back, and forwards means in reading direction.
    const bool isMirrored = event.sourceDevice == SourceDevice::ROTATION && IsLayoutRtl();
    return ShouldAcceptCurrentGesture(
        MainAxis().Of((dx < 0) != isMirrored ? DragDirection::LEFT : DragDirection::RIGHT,
                      dy < 0 ? DragDirection::UP : DragDirection::DOWN));
}

bool UIPageSlider::OnNonTouchScrollStart(const MultimodalEventImpl& event) {
    if (event.sourceDevice == SourceDevice::ROTATION) {
        crown_.rotating = crown_.armed = true;
        crown_.ticked = false;
    }
    nonTouchScroller_.StartDrag(event);
    // Go on from where the last scroll has left the page, so that slow steps add up.
    if (const auto lastPlace = WheelLock::TakePlace(*this); dragging_ && lastPlace) {
        const auto [item, dragged] = *lastPlace;  // as OnNonTouchScrollEnd has stored them
        if (item == static_cast<int>(GetCurrentItem())) {
            MoveHolder(SaturatingAdd(GetRestOffset(currentSlot_), dragged));
            dragStart_ = SaturatingSubtract(lastDragPosition_, dragged);
        }
    }
    return true;
}

bool UIPageSlider::OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) {
    if (!ShouldAcceptNonTouchScroll(event, dx, dy)) {
        return false;
    }
    nonTouchScroller_.MoveDrag(MainAxis(), dx, dy);
    return true;
}

bool UIPageSlider::OnNonTouchScrollEnd() {
    if (overscroll_ == Vector2<int>()) {
        // The place is the position of the page, and how far the page was dragged.
        WheelLock::StorePlace(*this,
                              {static_cast<int>(GetCurrentItem()),
                               SaturatingSubtract(currentOffset_, GetRestOffset(currentSlot_))});
    }
    nonTouchScroller_.EndDrag();
    crown_.rotating = false;
    return true;
}

void UIPageSlider::HandleRotationVibrationEffect() {
    if (!IsVibrationEffectEnabled() || !crown_.rotating || overscroll_ != Vector2<int>()) {
        return;
    }
    const bool turnsWithoutTick = crown_.dragEnded && !crown_.ticked;
    if (turnsWithoutTick) {
        PageSwitchVibrate();
        return;
    }
    const int half = GetPageSize() / 2;
    const int64_t distance = std::abs(GetDragDistance());
    if (crown_.targetItem != GetCurrentItem()) {
        if (distance < half) {  // the drag had passed half a page, and has come back
            crown_.targetItem = GetCurrentItem();
            PageSwitchVibrate();
        }
    } else if (distance <= half) {
        crown_.armed = true;
    } else {  // the drag has just passed half a page
        crown_.targetItem = GetNextItem((GetDragDistance() > 0) != IsMirrored() ? 1 : -1);
        if (std::exchange(crown_.armed, false)) {
            PageSwitchVibrate();
            crown_.ticked = true;
        }
    }
}

void UIPageSlider::PageSwitchVibrate() {
    const bool atEnd =
        !circular_ && (crown_.targetItem == 0 || crown_.targetItem == itemCount_ - 1);
    PerformVibrationEffect(atEnd ? CROWN_EFFECT_STRONG : CROWN_EFFECT_WEAK);
}

// Accessibility. ----------------------------------------------------------------------------------

void UIPageSlider::InitBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIStackLayout::InitBarrierfreeEventImpl(event);
    event.className = GetClassName();
    event.scrollable = IsScrollable();
    if (event.type == BarrierfreeEvent::SCROLLED) {
        event.fromIndex = event.toIndex = static_cast<int32_t>(GetCurrentItem());
        event.itemCount = static_cast<int32_t>(itemCount_);
    }
}

void UIPageSlider::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIStackLayout::InitBarrierfreeNodeInfoImpl(info);
    info.className = GetClassName();
    info.scrollable = IsScrollable();
    info.actions.push_back(BarrierfreeAction::SCROLL_FORWARD);
    info.actions.push_back(BarrierfreeAction::SCROLL_BACKWARD);
}

bool UIPageSlider::PerformBarrierfreeActionImpl(BarrierfreeAction& action) {
    if (UIStackLayout::PerformBarrierfreeActionImpl(action)) {
        return true;
    }
    const bool forward = action.type == BarrierfreeAction::SCROLL_FORWARD;
    if (!forward && action.type != BarrierfreeAction::SCROLL_BACKWARD) {
        return false;
    }
    SetCurrentItem(GetCurrentItem() + (forward ? 1 : -1), /*smooth=*/true);
    return true;
}

void PageSliderBarrierfreeDelegate::InitBarrierfreeNodeInfo(UIComponent& component,
                                                            BarrierfreeNodeInfo& info) {
    component.InitBarrierfreeNodeInfoImpl(info);
    if (!slider_) {
        return;
    }
    const UIComponentContainer* current = slider_->GetCurrentContainer();
    if (current == nullptr || !current->HasChild(&component)) {
        info.visibleToUser = false;
    }
}

}  // namespace KIVO::QOR
