// The moves of a slide drawer: the steps of a finger or of the scroller, and their limits.
#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "qor/widget/drawer/ui_slide_drawer.h"

namespace KIVO::QOR {
namespace {

void MoveBy(UIComponent& component, const Vector2<int>& step) {
    component.SetPosition(Vector2(component.GetLeft(), component.GetTop()) + step);
}

}  // namespace

bool UISlideDrawer::ShouldAcceptCurrentGesture(DragDirection direction) const {
    const bool vertical = direction == DragDirection::UP || direction == DragDirection::DOWN;
    const bool forwards = direction == DragDirection::RIGHT || direction == DragDirection::DOWN;
    const auto isOnAxisOf = [&](SlideDirection side) {
        return OpeningOf(side).axis.IsVertical() == vertical;
    };
    const auto opens = [&](SlideDirection side) {
        return isOnAxisOf(side) && OpeningOf(side).isLeftOrTop == forwards;
    };
    switch (state_) {
        case DrawerState::OPEN:
            return isOnAxisOf(direction_) && !opens(direction_);
        case DrawerState::CLOSE:
            return std::ranges::any_of(SIDES, [&](SlideDirection side) {
                return opens(side) && GetSlideDistance(side) > 0;
            });
        default:
            return true;
    }
}

void UISlideDrawer::HandleTapUp(const TapUpDownInfo& info) {
    UIComponentContainer::HandleTapUp(info);
    if (touchForClose_ && state_ == DrawerState::OPEN) {
        CloseSmoothly();
    }
}

void UISlideDrawer::ResetScrollProps() {
    firstMove_ = true;
    openingSmoothly_ = false;
    scroller_.AbortAnimation();
}

UISlideDrawer::SlideDirection UISlideDrawer::GetDirectionByDragInfo(const DragInfo& info) const {
    // The angle is 0 to the left, 90 upwards, 180 to the right and -90 downwards.
    const double angle = std::atan2(-info.deltaY, -info.deltaX) * 180 / std::numbers::pi_v<float>;
    // A step is vertical if it is steeper than 45 degrees. The angle of an exactly diagonal step is
    // a bit smaller than 45 or 135, because the pi of floats is a bit too large. So such a step
    // counts as horizontal to the left, and as vertical to the right.
    if (std::fabs(angle) > 45 && std::fabs(angle) < 135) {
        return angle > 0 ? SlideDirection::BOTTOM : SlideDirection::TOP;
    }
    const bool rightwards = std::fabs(angle) >= 135;
    return rightwards != IsLayoutRtl() ? SlideDirection::START : SlideDirection::END;
}

void UISlideDrawer::HandleScrollUpdate(const DragInfo& info) {
    const DrawerState before = state_;
    if (before == DrawerState::MIDDLE) {
        SlideByDragInfo(info, /*byFinger=*/true);
        return;
    }
    // No drawer is moving yet. After HandleScrollStart, a step that has a direction starts to move
    // one.
    if (!firstMove_ || (info.deltaX == 0 && info.deltaY == 0)) {
        return;
    }
    if (before == DrawerState::CLOSE) {
        direction_ = GetDirectionByDragInfo(info);
        ApplyDisplayModeIfNeeded();
    }
    if (SlideByDragInfo(info, /*byFinger=*/true)) {
        OnMiddleInternal(before);
    } else if (state_ == DrawerState::CLOSE) {
        PlaceClosed();  // ApplyDisplayModeIfNeeded may have put the drawer under the content
    }
}

void UISlideDrawer::HandleScrollEnd(const DragInfo& info) {
    if (state_ != DrawerState::MIDDLE) {
        return;
    }
    const LayoutAxis axis = OpeningOf(direction_).axis;
    scroller_.FlingAlong(axis, info, GetCurrentOffset(), TruncToInt(axis.Of(info.velocity)),
                         std::min(GetOpenOffset(), 0), std::max(GetOpenOffset(), 0));
}

std::optional<double> UISlideDrawer::GetPossibleSlide(const DragInfo& info) const {
    // The offset is 0 at the closed place. On the right or at the bottom, the drawer opens with
    // negative steps and offsets.
    const int offset = GetCurrentOffset();
    const int openOffset = GetOpenOffset();
    const int closingStep = -offset;
    const auto isOutOfRange = [range = std::minmax({closingStep, openOffset})](double value) {
        return value < range.first || value > range.second;
    };
    double step = OpeningOf(direction_).axis.Of(info.deltaX, info.deltaY);

    // 1. The longest step back is the one that closes the drawer. The longest step forward is as
    //    long as the whole drawer. A longer step in either direction closes the drawer: callers may
    //    rely on that.
    if (isOutOfRange(step)) {
        if (offset == 0) {
            return std::nullopt;
        }
        step = closingStep;
    }
    // 2. Now the step leads back to the closed place at most.
    const bool passesOpenPlace = isOutOfRange(offset + step);
    if (passesOpenPlace) {
        if (std::abs(offset) >= std::abs(openOffset)) {
            return std::nullopt;
        }
        step = openOffset - offset;
    }
    return step;
}

bool UISlideDrawer::SlideByDragInfo(const DragInfo& info, bool byFinger) {
    const DrawerState before = state_;
    const bool isDisabled = byFinger && !slideEnabled_;
    const std::optional<double> delta = isDisabled ? std::nullopt : GetPossibleSlide(info);
    const bool isRefused = !delta || slideDisables_.CallUntilTrue(this, direction_, info);
    if (state_ != before) {  // a SlideDisable has opened or closed a drawer
        return false;
    }
    if (isRefused) {  // end the movement
        ResetScrollProps();
        if (state_ == DrawerState::MIDDLE) {
            const bool closed = content_.GetLeft() == 0 && content_.GetTop() == 0;
            if (closed) {
                OnCloseInternal();
            } else {
                OnOpenInternal();
            }
        }
        return false;
    }
    if (std::exchange(firstMove_, false) && byFinger) {
        return true;  // the first step of a drag moves nothing
    }
    const Vector2<int> step = OpeningOf(direction_).axis.Join(TruncToInt(*delta), 0);
    MoveBy(content_, step);
    if (GetDisplayMode(direction_) == DisplayMode::WITH_ANIMATION) {
        MoveBy(DrawerOf(direction_), step);
    }
    slideChangeCallbacks_.Call(this, direction_, TruncToInt(info.deltaX), TruncToInt(info.deltaY));
    return true;
}

void UISlideDrawer::AlignAfterScroll(const DragInfo& info) {
    const auto [axis, isLeftOrTop] = OpeningOf(direction_);
    const bool open = openingSmoothly_ || GetSlideDistanceRatio() > openThreshold_;
    // The target is one pixel beyond the open or the closed place: SlideByDragInfo refuses the step
    // to that pixel, which ends the movement.
    const int pixel = isLeftOrTop ? 1 : -1;
    const int target = open ? GetOpenOffset() + pixel : -pixel;
    scroller_.StartScrollAlong(axis, info, GetCurrentOffset(), target - GetCurrentOffset(),
                               SLIDE_MS);
    UpdateClosedDrawers();
}

}  // namespace KIVO::QOR
