#include "qor/list/touch/ui_item_touch_expand_callback.h"

#include <algorithm>
#include <cstdint>

#include "base/numbers.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/touch/item_touch_axis.h"
#include "qor/list/touch/ui_item_touch_ui_tool.h"
#include "qor/list/touch/ui_recover_animation.h"
#include "qor/list/ui_interpolator.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {
namespace {

using namespace ItemTouch;

// The movement flags of an item have a byte for each touch state (idle, swipe and drag), with the
// directions in which the item can move in that state.
constexpr unsigned BITS_PER_STATE = 8;
constexpr unsigned STATE_BYTE = 0xFF;
constexpr unsigned IN_ALL_STATES = 0x010101;

constexpr long DRAG_RECOVER_MS = 200;
constexpr long SWIPE_RECOVER_MS = 250;
/// How long an automatic scroll takes to reach its full speed.
constexpr long DRAG_SCROLL_RAMP_MS = 2000;
/// At full speed, the list scrolls by its own length in so many frames.
constexpr int FRAMES_PER_LIST = 40;

/// Despite its name, computes the speed of an automatic scroll from the time since it began.
class DragScrollInterpolator : public Interpolator {
public:
    float Interpolate(float t) const override { return t * t * t * t * t; }
};
/// Despite its name, computes the top speed from how far the item sticks out of the list.
using DragViewScrollCapInterpolator = UIInterpolator;

unsigned ShiftOf(unsigned touchState) {
    // Callers may pass any state, and C++ defines no shift by 32 bits or more.
    return BITS_PER_STATE * touchState % 32;
}

/// Replaces one direction by another, in the bytes of all states.
unsigned Replace(unsigned flags, unsigned from, unsigned to) {
    // Both directions are single bits, so the division moves each found bit to the place of `to`.
    const unsigned found = flags & (from * IN_ALL_STATES);
    return (flags & ~found) | (found / from * to);
}

UIComponent* ViewOf(const UIComponentOwner* item) {
    return item != nullptr ? item->GetItemView() : nullptr;
}

/// Returns by how many pixels the dragged item has passed the far edge of the target. 0 or less if
/// it has not passed that, or if the target lies on the other side. `shownStart` is where the item
/// begins under the finger.
int64_t GetDropScore(LayoutAxis axis, const UIComponent& dragged, int64_t shownStart,
                     const UIComponent& target) {
    const int start = axis.Of(CornerOf(dragged));
    const int targetStart = axis.Of(CornerOf(target));
    const int targetEnd = axis.Of(FarCornerOf(target));
    // The item is dragged to the right or down, and the target lies there.
    if (shownStart > start && targetEnd > axis.Of(FarCornerOf(dragged))) {
        return shownStart + SizeOf(dragged, axis) - targetEnd;
    }
    // The same to the left or up.
    return shownStart < start && targetStart < start ? targetStart - shownStart : 0;
}

/// Returns whether the child reaches into the list's padding on this axis, or up to it.
bool TouchesPadding(const UIListComponent& list, const UIComponent* child, LayoutAxis axis) {
    using Manager = UIListLayoutManager;
    const AxisSides padding = axis.Padding(list);
    return axis.Of(Manager::GetAdornedLeft(child), Manager::GetAdornedTop(child)) <=
               padding.before ||
           axis.Of(Manager::GetAdornedRight(child), Manager::GetAdornedBottom(child)) >=
               int64_t{SizeOf(list, axis)} - padding.after;
}

/// Calls `draw` for the items that `animations` move back to their places or off the list. Then
/// calls it for the selected item, which is shown `selectedOffset` from its place. Restores the
/// state of the canvas after each call.
template <typename Draw>
void DrawItems(Draw draw, CanvasHolder& canvas, UIListComponent& list, UIComponentOwner* selected,
               const UIItemTouchExpandCallback::RecoverAnimations& animations, int touchState,
               Vector2<float> selectedOffset) {
    const auto show = [&](UIComponentOwner* item, Vector2<float> offset, int state, bool active) {
        const int count = canvas.Save();
        draw(canvas, list, item, offset.x, offset.y, state, active);
        canvas.RestoreToCount(count);
    };
    for (const auto& animation : animations) {
        show(animation->GetComponentOwner(), {animation->GetX(), animation->GetY()},
             animation->GetTouchSate(), /*active=*/false);
    }
    if (selected != nullptr) {
        show(selected, selectedOffset, touchState, /*active=*/true);
    }
}

}  // namespace

// Movement flags. ---------------------------------------------------------------------------------

unsigned UIItemTouchExpandCallback::MarkFlag(unsigned touchState, unsigned directions) {
    return directions << ShiftOf(touchState);
}

unsigned UIItemTouchExpandCallback::GetDirections(unsigned touchState, unsigned flags) {
    return (flags >> ShiftOf(touchState)) & STATE_BYTE;
}

unsigned UIItemTouchExpandCallback::MarkMovementFlags(unsigned dragDirections,
                                                      unsigned swipeDirections) {
    return MarkFlag(ITME_TOUCH_IDLE_STATE, dragDirections | swipeDirections) |
           MarkFlag(ITME_TOUCH_SWIPE_STATE, swipeDirections) |
           MarkFlag(ITME_TOUCH_DRAG_STATE, dragDirections);
}

unsigned UIItemTouchExpandCallback::ConvertToRelativeDirection(unsigned flags,
                                                               int layoutDirection) {
    const bool rtl = layoutDirection != 0;
    return Replace(Replace(flags, rtl ? RIGHT : LEFT, START), rtl ? LEFT : RIGHT, END);
}

unsigned UIItemTouchExpandCallback::ConvertToAbsoluteDirection(unsigned flags,
                                                               int layoutDirection) {
    const bool rtl = layoutDirection != 0;
    return Replace(Replace(flags, START, rtl ? RIGHT : LEFT), END, rtl ? LEFT : RIGHT);
}

unsigned UIItemTouchExpandCallback::GetAbsoluteMovementFlags(UIListComponent& list,
                                                             UIComponentOwner& item) {
    return ConvertToAbsoluteDirection(GetMovementFlags(list, item), list.GetLayoutDirection());
}

bool UIItemTouchExpandCallback::HasDragFlag(UIListComponent& list, UIComponentOwner& item) {
    return GetDirections(ITME_TOUCH_DRAG_STATE, GetAbsoluteMovementFlags(list, item)) != 0;
}

bool UIItemTouchExpandCallback::HasSwipeFlag(UIListComponent& list, UIComponentOwner& item) {
    return GetDirections(ITME_TOUCH_SWIPE_STATE, GetAbsoluteMovementFlags(list, item)) != 0;
}

// Selecting and swiping. --------------------------------------------------------------------------

void UIItemTouchExpandCallback::OnSelectedChangedBase(UIComponentOwner& item, int /*touchState*/) {
    if (UIComponent* view = item.GetItemView()) {
        GetDefaultTool()->OnSelected(*view);
    }
}

long UIItemTouchExpandCallback::GetAnimationDuration(UIListComponent& list, int recoverType,
                                                     float /*dx*/, float /*dy*/) {
    const UIItemAnimation* animation = list.GetItemAnimation();
    if (recoverType == RECOVER_TYPE_DRAG) {
        return animation != nullptr ? animation->GetMoveDuration() : DRAG_RECOVER_MS;
    }
    return animation != nullptr ? animation->GetRemoveDuration() : SWIPE_RECOVER_MS;
}

// Dragging. ---------------------------------------------------------------------------------------

UIComponentOwner* UIItemTouchExpandCallback::ChooseDropTargetBase(
    UIComponentOwner& dragged, const std::vector<UIComponentOwner*>& candidates, int curX,
    int curY) {
    const UIComponent* draggedView = dragged.GetItemView();
    UIComponentOwner* winner = nullptr;
    int64_t winnerScore = 0;
    for (UIComponentOwner* candidate : candidates) {
        const UIComponent* target = ViewOf(candidate);
        if (draggedView == nullptr || target == nullptr) {
            continue;
        }
        const int64_t score = std::max(GetDropScore(X_AXIS, *draggedView, curX, *target),
                                       GetDropScore(Y_AXIS, *draggedView, curY, *target));
        if (score > winnerScore) {
            winner = candidate;
            winnerScore = score;
        }
    }
    return winner;
}

void UIItemTouchExpandCallback::OnMoved(UIListComponent& list, UIComponentOwner& dragged,
                                        int /*fromPosition*/, UIComponentOwner& target,
                                        int toPosition, int x, int y) {
    UIListLayoutManager* manager = list.GetListLayoutManager();
    UIComponent* targetView = target.GetItemView();
    if (manager == nullptr || dragged.GetItemView() == nullptr || targetView == nullptr) {
        return;
    }
    if (auto* linear = QorDynamicCast<UIListLinearLayoutManager>(manager)) {
        linear->PrepareForDrop(*dragged.GetItemView(), *targetView, x, y);
        return;
    }
    // Other layout managers only scroll, and only if the target is at an edge of the view.
    const auto atEdge = [&](LayoutAxis axis) {
        return Scrolls(*manager, axis) && TouchesPadding(list, targetView, axis);
    };
    if (atEdge(X_AXIS) || atEdge(Y_AXIS)) {
        list.ScrollToPosition(toPosition);
    }
}

int UIItemTouchExpandCallback::InterpolateOutOfBoundsScroll(UIListComponent& /*list*/, int viewSize,
                                                            int viewSizeOutOfBounds, int totalSize,
                                                            long msSinceStartScroll) const {
    // The speeds are pixels per frame. The top speed depends on how much of the item is outside.
    const double outsideShare =
        viewSize != 0 ? std::min(1.0, std::fabs(viewSizeOutOfBounds) / viewSize) : 1;
    const float speedByDistance = DragViewScrollCapInterpolator().Interpolate(outsideShare);
    const int topSpeed = TruncToInt(speedByDistance * totalSize / FRAMES_PER_LIST);
    // The list reaches the top speed at the end of the ramp.
    const float rampShare =
        static_cast<float>(std::min(msSinceStartScroll, DRAG_SCROLL_RAMP_MS)) / DRAG_SCROLL_RAMP_MS;
    const float speedByTime = DragScrollInterpolator().Interpolate(rampShare);
    const int step = std::max(1, TruncToInt(speedByTime * topSpeed));
    return viewSizeOutOfBounds > 0 ? step : -step;
}

// Drawing. ----------------------------------------------------------------------------------------

std::shared_ptr<UIItemTouchUITool> UIItemTouchExpandCallback::GetDefaultTool() {
    // Never deleted: a UIItemTouchExpand may still use it while the process ends.
    static const auto& tool =
        *new std::shared_ptr<UIItemTouchUITool>(std::make_shared<UIItemTouchUIToolImpl>());
    return tool;
}

void UIItemTouchExpandCallback::OnDraw(CanvasHolder& canvas, UIListComponent& list,
                                       UIComponentOwner* selected,
                                       const RecoverAnimations& animations, int touchState,
                                       float dx, float dy) {
    for (const auto& animation : animations) {
        animation->Update();
    }
    DrawItems(OnChildDraw, canvas, list, selected, animations, touchState, {dx, dy});
}

void UIItemTouchExpandCallback::OnDrawOver(CanvasHolder& canvas, UIListComponent& list,
                                           UIComponentOwner* selected,
                                           RecoverAnimations& animations, int touchState, float dx,
                                           float dy) {
    DrawItems(OnChildDrawOver, canvas, list, selected, animations, touchState, {dx, dy});
    // An animation that is "pending clear" stays: it keeps a swiped item off the list.
    std::erase_if(animations, [](const auto& animation) {
        return animation->IsEnd() &&
               (!animation->IsPendingClear() || animation->GetComponentOwner() == nullptr);
    });
    if (!std::ranges::all_of(animations, &UIRecoverAnimation::IsEnd)) {
        list.Invalidate();
    }
}

void UIItemTouchExpandCallback::OnChildDraw(CanvasHolder& canvas, UIListComponent& list,
                                            UIComponentOwner* item, float dx, float dy,
                                            int touchState, bool active) {
    if (UIComponent* view = ViewOf(item)) {
        GetDefaultTool()->OnDraw(canvas, list, *view, dx, dy, touchState, active);
    }
}

void UIItemTouchExpandCallback::OnChildDrawOver(CanvasHolder& canvas, UIListComponent& list,
                                                UIComponentOwner* item, float dx, float dy,
                                                int touchState, bool active) {
    if (UIComponent* view = ViewOf(item)) {
        GetDefaultTool()->OnDrawOver(canvas, list, *view, dx, dy, touchState, active);
    }
}

void UIItemTouchExpandCallback::ClearView(UIListComponent& /*list*/, UIComponentOwner& item) {
    if (UIComponent* view = item.GetItemView()) {
        GetDefaultTool()->ClearView(*view);
    }
}

}  // namespace KIVO::QOR
