// How a dragged item changes places with others, and scrolls the list at its edges.

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/clock.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/stick/ui_stick_helper.h"
#include "qor/list/touch/item_touch_axis.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

using namespace ItemTouch;
using OwnerLink = SharedDataPointer<UIComponentOwner>;

/// The part of an axis that a component covers. Both ends belong to it.
struct Span {
    static Span Of(const UIComponent& view, LayoutAxis axis) {
        return {axis.Of(CornerOf(view)), axis.Of(FarCornerOf(view))};
    }
    bool Touches(const Span& other) const { return start <= other.end && other.start <= end; }
    /// Returns the squared distance between the centres. The sum of two results fits into 64 bits.
    int64_t SquaredDistance(const Span& other) const {
        const int64_t offset =
            SaturatedInt(std::abs((start + end) / 2 - (other.start + other.end) / 2));
        return offset * offset;
    }

    int64_t start;
    int64_t end;
};

}  // namespace

// Changing places. --------------------------------------------------------------------------------

void UIItemTouchExpand::MoveIfNeed() {
    // Wait until the last move has been laid out. A list with a fixed size requests no layout for
    // it. So check also whether the provider's report of the move is still pending.
    if (listComponent_->IsLayoutRequested() || listComponent_->HasPendingProviderUpdates()) {
        LogInfo("UIItemTouchExpand::MoveIfNeed IsLayoutRequested is true");
        return;
    }
    if (!IsDragging()) {
        LogInfo("UIItemTouchExpand::MoveIfNeed touchState_ is not drag!");
        return;
    }
    // A removed item follows the finger while it fades out, but can't change places any more.
    if (!callback_ || selected_->GetAbsoluteProviderPosition() == UIComponentOwner::NO_POSITION) {
        return;
    }
    const Vector2<int> corner(TruncToInt(GetSelectedCorner().x), TruncToInt(GetSelectedCorner().y));
    if (IsNearItsPlace(corner)) {
        return;
    }
    UIComponentOwner* const item = selected_.Get();
    UIComponentOwner* const target = AskForDropTarget(corner);
    if (target == nullptr) {
        return;
    }

    // The application moves the item in its data. OnMoved keeps the item in view.
    UIListComponent& list = *listComponent_;
    const int from = item->GetAbsoluteProviderPosition();
    const int to = target->GetAbsoluteProviderPosition();
    if (callback_->OnMove(list, *item, *target)) {
        LogInfo("UIItemTouchExpand::MoveIfNeed OnMove");
        Callback::OnMoved(list, *item, from, *target, to, corner.x, corner.y);
    }
}

bool UIItemTouchExpand::IsNearItsPlace(const Vector2<int>& corner) const {
    const UIComponent& view = *GetSelectedView();
    const float threshold = callback_->GetMoveThreshold(*selected_);
    LogInfo("UIItemTouchExpand::MoveIfNeed y:%d, x:%d", corner.y, corner.x);
    LogInfo("UIItemTouchExpand::MoveIfNeed top:%d, height:%d left:%d with:%d", view.GetTop(),
            view.GetHeight(), view.GetLeft(), view.GetWidth());
    const auto isNear = [&](LayoutAxis axis) {
        return std::abs(int64_t{axis.Of(corner)} - axis.Of(CornerOf(view))) <
               SizeOf(view, axis) * threshold;
    };
    return isNear(X_AXIS) && isNear(Y_AXIS);
}

UIComponentOwner* UIItemTouchExpand::AskForDropTarget(const Vector2<int>& corner) {
    // Each of these callbacks may end the drag.
    UIComponentOwner* const item = selected_.Get();
    const auto isStillSelected = [&] { return selected_ == item; };
    Callback::Candidates candidates;
    for (const OwnerLink& other : QuerySwapComponentOwners()) {
        if (isStillSelected() && callback_->CanDropOver(*listComponent_, *item, *other)) {
            candidates.push_back(other);
        }
    }
    if (candidates.empty()) {
        LogInfo("UIItemTouchExpand::MoveIfNeed swapOwners is empty ");
        return nullptr;
    }
    UIComponentOwner* const target =
        isStillSelected() ? callback_->ChooseDropTarget(*item, candidates, corner.x, corner.y)
                          : nullptr;
    return isStillSelected() ? target : nullptr;
}

UIItemTouchExpand::Callback::Candidates UIItemTouchExpand::QuerySwapComponentOwners() const {
    const UIListLayoutManager* manager = listComponent_->GetListLayoutManager();
    if (manager == nullptr) {
        return {};
    }
    const UIComponent& view = *GetSelectedView();
    const int64_t margin = callback_->GetMarginOfBoundingBox();
    // If the finger is beyond an edge of the list, search along that edge. So the item goes on
    // changing places there while the list scrolls.
    const auto reach = [&](LayoutAxis axis) {
        const int lastCorner = std::max(0, SizeOf(*listComponent_, axis) - SizeOf(view, axis));
        const int corner = TruncToInt(std::round(axis.Of(GetSelectedCorner())));
        const int64_t start = std::clamp(corner, 0, lastCorner) - margin;
        return Span{start, start + 2 * margin + SizeOf(view, axis)};
    };
    const Span reachX = reach(X_AXIS);
    const Span reachY = reach(Y_AXIS);

    // Both lists begin with the nearest item.
    Callback::Candidates owners;
    std::vector<int64_t> distances;
    for (int i = 0, count = manager->GetShownChildCount(); i < count; ++i) {
        const UIComponent* child = manager->GetShownChildOfIndex(i);
        UIComponentOwner* owner = listComponent_->GetChildComponentOwner(child);
        if (owner == nullptr || child == &view) {
            continue;
        }
        const Span x = Span::Of(*child, X_AXIS);
        const Span y = Span::Of(*child, Y_AXIS);
        if (reachX.Touches(x) && reachY.Touches(y)) {
            const int64_t distance = reachX.SquaredDistance(x) + reachY.SquaredDistance(y);
            const auto insertAt = std::ranges::lower_bound(distances, distance);
            owners.emplace(owners.begin() + (insertAt - distances.begin()), owner);
            distances.insert(insertAt, distance);
        }
    }
    return owners;
}

// Scrolling. --------------------------------------------------------------------------------------

void UIItemTouchExpand::ContinueDragScroll() {
    const bool hasScrolled = IsScroll();  // scrolls the list, despite its name
    if (hasScrolled && selected_) {       // the scroll may have ended the selection
        scrollVsyncCallback_.Post(/*force=*/false);
        MoveIfNeed();
    }
}

void UIItemTouchExpand::AlignAfterRelease() {
    UIStickHelper* helper = listComponent_->GetStickHelper();
    if (helper == nullptr ||
        listComponent_->GetListScrollState() != UIComponent::ScrollState::IDLE) {
        return;
    }
    if (listComponent_->IsLayoutRequested() && listComponent_->IsShown()) {
        scrollVsyncCallback_.Post(/*force=*/false);  // after the layout, which may move the items
    } else {
        helper->AlignAfterScroll();
    }
}

bool UIItemTouchExpand::IsScroll() {
    UIListLayoutManager* manager = selected_ ? listComponent_->GetListLayoutManager() : nullptr;
    if (manager == nullptr || GetSelectedView() == nullptr) {
        return false;
    }
    UIAround insets;
    manager->CalculateListAdornmentsForChild(GetSelectedView(), insets);
    const UIComponent* view = GetSelectedView();  // the adornments may have removed the item
    if (view == nullptr) {
        return false;
    }
    const int64_t now = TimeUtils::CurrentTimeMillis();
    const int64_t startTime = dragScrollStartTime_.value_or(now);
    // Returns by how many pixels to scroll along the axis.
    const auto step = [&](LayoutAxis axis) {
        const int overflow = GetOverflow(axis, *view, insets);
        if (overflow == 0 || !callback_) {
            return overflow;  // without a callback, scrolls the whole item into view at once
        }
        return callback_->InterpolateOutOfBoundsScroll(*listComponent_, SizeOf(*view, axis),
                                                       overflow, SizeOf(*listComponent_, axis),
                                                       now - startTime);
    };
    const Vector2<int> offset(step(X_AXIS), step(Y_AXIS));
    if (offset == Vector2<int>()) {
        dragScrollStartTime_.reset();
        LogInfo("UIItemTouchExpand::IsScroll End");
        return false;
    }
    dragScrollStartTime_ = startTime;
    listComponent_->ScrollBy(offset.x, offset.y);
    return true;
}

int UIItemTouchExpand::GetOverflow(LayoutAxis axis, const UIComponent& view,
                                   const UIAround& insets) const {
    const UIListLayoutManager* manager = listComponent_->GetListLayoutManager();
    if (manager == nullptr || !Scrolls(*manager, axis) || axis.Of(dragOffset_) == 0) {
        return 0;
    }
    const int64_t start = TruncToInt(axis.Of(GetSelectedCorner()));
    const AxisSides padding = axis.Padding(*listComponent_);
    if (axis.Of(dragOffset_) < 0) {
        return std::min(0, SaturatedInt(start - axis.Of(insets.left, insets.top) - padding.before));
    }
    const int64_t end = start + SizeOf(view, axis) + axis.Of(insets.right, insets.bottom);
    return std::max(0, SaturatedInt(end - SizeOf(*listComponent_, axis) + padding.after));
}

}  // namespace KIVO::QOR
