#include "qor/list/scroll/ui_list_destination.h"

#include <algorithm>
#include <utility>

#include "qor/component/part_to_show.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/scroll/ui_smooth_scroller.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

void UIListDestination::Set(int position) {
    position_ = position;
    focused_ = {};
    lastPlace_.reset();
    hasWaited_ = false;
}

void UIListDestination::SetToFocus(int position, UIComponent& focused) {
    Set(position);
    focused_ = &focused;
    SavePlace();
}

bool UIListDestination::IsFocusIn(const UIComponent& item) const {
    return position_ != NONE && focused_ && focused_->IsWithin(item);
}

void UIListDestination::JumpToFocus(const UIComponent& item, int position) {
    if (IsFocusIn(item)) {
        list_.ScrollToPosition(position);
        // The jump shows the start of the item. In a long item, the focused component may still be
        // out of view.
        ScrollToFocusAfterLayout();
    }
}

void UIListDestination::ScrollToFocusIfRequested(bool immediate) {
    if (!std::exchange(scrollsToFocusAfterLayout_, false)) {
        return;
    }
    if (UIComponent* child = list_.GetFocusedChild()) {
        list_.RequestChildOnScreen(child, list_.FindFocus(), immediate);
    }
}

void UIListDestination::OnDataChangeReported(const UIUpdateAc& op) {
    if (position_ != NONE) {
        position_ = UIProviderUpdateManager::GetPositionAfter(position_, op);
    }
    const UIListLayoutManager* layout = list_.GetListLayoutManager();
    if (layout == nullptr || !layout->IsSmoothScrolling()) {
        return;
    }
    UISmoothScroller& scroller = *layout->GetSmoothScroller();
    if (const int target = scroller.GetTargetPosition(); target != UISmoothScroller::NO_TARGET) {
        scroller.SetTargetPosition(UIProviderUpdateManager::GetPositionAfter(target, op));
    }
}

UIComponent* UIListDestination::FindItem() const {
    const UIListLayoutManager* layout = list_.GetListLayoutManager();
    // A smooth scroll to a position behind the last item ends at the last item.
    const int last = list_.GetState()->GetListItemCount() - 1;
    return layout != nullptr ? layout->FindChildViewByPosition(std::min(position_, last)) : nullptr;
}

std::optional<UIListDestination::Place> UIListDestination::GetPlace() const {
    const UIListLayoutManager* layout = list_.GetListLayoutManager();
    if (position_ == NONE || layout == nullptr || layout->IsSmoothScrolling()) {
        return std::nullopt;
    }
    const UIComponent* item = FindItem();
    return Place{item != nullptr ? item->GetRect() : RectT<int>(),
                 {layout->GetWidth(), layout->GetHeight()}};
}

bool UIListDestination::HasMoved() const {
    return lastPlace_ && GetPlace() != lastPlace_;
}

void UIListDestination::RestartScroll() {
    if (position_ == NONE || (IsInView() && list_.GetRemainingScroll() == Vector2<int>())) {
        return;
    }
    // A restart clears `hasWaited_`, as if there were a new destination. Restore it at the end, or
    // an item that moves in each frame would keep the list scrolling forever.
    const bool hasWaited = hasWaited_;
    UIComponent* item = focused_ ? FindItem() : nullptr;
    if (item != nullptr && IsFocusIn(*item)) {
        const PartToShow part = list_.FindPartToShow(*item, *focused_);
        const bool runningScrollMissesIt =
            list_.GetScrolling().AlongScrollingAxes(part.GetMoveDistance()) != Vector2<int>();
        // Without this check, sizes that change in each frame would restart the scroll forever.
        if (runningScrollMissesIt) {
            list_.RequestChildOnScreen(item, focused_.Get());
        }
    } else {
        list_.SmoothScrollToPosition(position_);
    }
    hasWaited_ = hasWaited;
}

bool UIListDestination::IsInView() const {
    const std::optional<Place> place = GetPlace();
    if (!place) {
        return false;
    }
    const RectT<int>& item = place->item;
    const RectT<int> viewport = list_.GetContentRect();
    const RectT<int> visible = viewport.IntersectRect(item);
    return !visible.IsEmpty() && visible.width == std::min(item.width, viewport.width) &&
           visible.height == std::min(item.height, viewport.height);
}

void UIListDestination::SavePlace() {
    lastPlace_ = GetPlace();
}

bool UIListDestination::HasToWaitForLayout() {
    const UIComponentContainer* root = position_ != NONE ? list_.GetSceneRoot() : nullptr;
    if (root == nullptr || hasWaited_) {
        return false;
    }
    if (UIListLayoutManager* layout = list_.GetListLayoutManager()) {
        // Requests a layout now if that would move the items. Without this call, the layout manager
        // would request it when the list has come to rest, and the item might move away again.
        layout->CloseGaps();
    }
    hasWaited_ = root->NeedLayout();
    return hasWaited_;
}

}  // namespace KIVO::QOR
