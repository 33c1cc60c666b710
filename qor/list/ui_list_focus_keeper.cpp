#include "qor/list/ui_list_focus_keeper.h"

#include <algorithm>

#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_list_parts.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

constexpr int NO_COMPONENT_ID = -1;

/// Despite its name, returns an id: that of the part or, if it has none, that of the nearest
/// container around it, up to the item.
int GetDeepestFocusedListViewById(const UIComponent* part, const UIComponent& item) {
    while (part != &item && part->GetId() == NO_COMPONENT_ID) {
        part = part->GetParent();
    }
    return part->GetId();
}

}  // namespace

void UIListFocusKeeper::Save() {
    ClearRecord();
    if (!parts_.provider || !enabled_) {
        return;
    }
    // 1. Find the item that has the focus, is to get it, or has lost it.
    record_ = FocusKeeper(list_);
    UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(record_.GetItem());
    if (owner == nullptr) {
        // No item has the focus. If the list has it because there are no items, the first new item
        // gets the focus, as after a removal.
        record_ = {};
        isItemGone_ = list_.IsFocused() && parts_.children->GetShownChildCount() == 0;
        return;
    }

    // 2. Record which item it is, and its present position.
    WriteToState(*owner);
    const int lastKnownPosition = list_.IsProviderChangedEntirely()
                                      ? owner->GetPosition()
                                      : owner->GetAbsoluteProviderPosition();
    RecordPosition(*owner, lastKnownPosition);

    // 3. Prepare the list for the layout.
    if (list_.HasFocus()) {
        PrepareFocusedItem(/*hasMoved=*/!isItemGone_ && position_ != lastKnownPosition);
    } else if (record_.GetPart() == list_.FindPendingFocus()) {
        list_.GetScrolling().GetDestination().ScrollToFocusAfterLayout();
    }
}

void UIListFocusKeeper::PrepareFocusedItem(bool hasMoved) {
    UIComponent& item = *record_.GetItem();
    // The list may still be scrolling to the item. The scroll would miss one that has moved. If new
    // data replace one that is out of view, the pass would not lay out the place where it was.
    const bool isReplaced = isItemGone_ && list_.IsProviderChangedEntirely();
    const bool isInView = list_.GetContentRect().Overlaps(item.GetRect());
    if ((hasMoved || (isReplaced && !isInView)) && !parts_.children->IsHidden(item)) {
        const int last = parts_.provider->GetItemCount() - 1;
        list_.GetScrolling().GetDestination().JumpToFocus(item, std::min(position_, last));
    }
    if (isItemGone_ && record_.IsTextOrGap()) {
        item.ClearFocus();  // its component may show another text now
    }
}

void UIListFocusKeeper::WriteToState(UIComponentOwner& owner) {
    if (parts_.HasStableIds()) {
        parts_.state->SetFocusedListItemId(owner.GetItemId());
    }
    if (!list_.IsProviderChangedEntirely()) {
        parts_.state->SetFocusedListItemPosition(
            owner.IsRemoved() ? owner.GetOldPosition() : owner.GetAbsoluteProviderPosition());
    } else if (!list_.HasFocus()) {  // the focus will return to this position, as after a dialog
        parts_.state->SetFocusedListItemPosition(owner.GetPosition());
    }
    parts_.state->SetFocusedSubChildViewId(
        GetDeepestFocusedListViewById(record_.GetPart(), *record_.GetItem()));
}

void UIListFocusKeeper::RecordPosition(const UIComponentOwner& owner, int lastKnownPosition) {
    const bool hasIds = parts_.HasStableIds();
    if (owner.IsRemoved()) {
        isItemGone_ = true;
        position_ = owner.GetPosition() + 1;  // a removed owner has the position before the gap
        return;
    }
    position_ = hasIds ? parts_.cachePolicy->FindPositionAgain(owner.GetItemId(), lastKnownPosition)
                       : lastKnownPosition;
    // Without ids, an item under a dialog is known by its position if there are as many items as
    // before. A text is not: the items may have been sorted, and the next letter would go into
    // another text.
    const bool isKnownByPosition =
        !list_.HasFocus() && record_.IsWaiting() && !record_.IsTextOrGap() &&
        parts_.state->GetPreviousLaidLayoutItemCount() == parts_.provider->GetItemCount();
    isItemGone_ = hasIds ? position_ == UIComponentOwner::NO_POSITION
                         : list_.IsProviderChangedEntirely() && !isKnownByPosition;
    if (isItemGone_) {
        // Keys start from where the item was, or from behind that if they did so before.
        position_ = record_.IsBehindPart() ? lastKnownPosition + 1 : lastKnownPosition;
    }
}

void UIListFocusKeeper::OnDataChangeReported(const UIUpdateAc& op) {
    // An item that is inserted into the gap comes behind it, so the gap keeps its position.
    const bool isInsertedInGap =
        isItemGone_ && op.cmd == UIUpdateAc::ADD && op.positionStart == position_;
    if (!isInsertedInGap) {
        position_ = UIProviderUpdateManager::GetPositionAfter(position_, op);
    }
}

void UIListFocusKeeper::Recover() {
    if (parts_.provider && enabled_ && IsToBeRecovered()) {
        record_.Recover(list_, DescribeShownItems());
    }
    ClearRecord();
}

FocusKeeper::Shown UIListFocusKeeper::DescribeShownItems() const {
    // If a button had the focus, and neither the id nor the position of its item is known, the
    // first item gets the focus.
    const bool isPlaceUnknown =
        !record_.IsTextOrGap() && parts_.state->GetFocusedListItemId() == UIComponentOwner::NO_ID &&
        parts_.state->GetFocusedListItemPosition() == UIComponentOwner::NO_POSITION;
    FocusKeeper::Shown shown;
    shown.item = FindShownItem();
    shown.isItemRemoved = isItemGone_;
    shown.position =
        isPlaceUnknown ? 0 : std::max(std::min(position_, parts_.provider->GetItemCount()), 0);
    shown.sideOfNext = list_.GetSideInOrder(UIComponent::FOCUS_NEXT);
    if (shown.item == nullptr && !isItemGone_) {
        return shown;  // the item is only out of view, so no other one inherits the focus
    }
    for (int i = 0; i < parts_.children->GetShownChildCount(); ++i) {
        UIComponent* item = parts_.children->GetShownChildOfIndex(i);
        if (const int position = list_.GetChildProviderPosition(item); position >= 0) {
            shown.items.emplace(position, item);
        }
    }
    return shown;
}

bool UIListFocusKeeper::IsToBeRecovered() const {
    const unsigned focusability = list_.GetDescendantFocusability();
    const bool isAnythingRecorded = record_.GetItem() != nullptr || isItemGone_;
    if (!isAnythingRecorded || focusability == UIComponentContainer::FOCUS_BLOCK_DESCENDANTS) {
        return false;
    }
    // If the page of the list is blocked, as under a dialog, a request from elsewhere does not
    // count.
    if (IsFocusRequestedElsewhere() && !IsInBlockedPage(list_)) {
        return false;
    }
    const bool isOnlyStartOfKeys = record_.GetItem() != nullptr && !record_.IsWaiting();
    if (isOnlyStartOfKeys || !list_.HasFocus()) {
        return IsFocusFree(list_);
    }
    if (list_.IsFocused()) {
        // The list holds the focus for an item. With FOCUS_BEFORE_DESCENDANTS, the application
        // wants the list itself to have it.
        return focusability != UIComponentContainer::FOCUS_BEFORE_DESCENDANTS;
    }
    return !MayKeepFocus(*list_.GetFocusedChild());
}

bool UIListFocusKeeper::IsFocusRequestedElsewhere() const {
    UIComponent* pending = list_.FindPendingFocus();
    return pending != nullptr && !list_.HasChild(pending);
}

bool UIListFocusKeeper::MayKeepFocus(const UIComponent& child) const {
    if (child.GetParent() != nullptr && child.HasFocus() && !parts_.children->IsHidden(child)) {
        return true;
    }
    // The item in which the user types may be out of view, or on its way there.
    UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&child);
    return owner != nullptr && parts_.cachePolicy->UpdateIfEdited(*owner);
}

void UIListFocusKeeper::OnFocusTaken(const UIComponent& item) {
    // IsCalculatingLayout is also true during a scroll step. The next step of the pass is
    // STATE_START then, and no layout is pending.
    const bool isLayoutPending = list_.IsCalculatingLayout()
                                     ? parts_.state->GetLayoutStateStep() != UIState::STATE_START
                                     : list_.NeedLayout();
    // An item that had the focus before stays where it is, even if it is only partly in view.
    const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&item);
    const bool hadFocus =
        record_.GetPart() != nullptr && owner != nullptr && owner->GetPosition() == position_;
    if (isLayoutPending && !hadFocus) {
        list_.GetScrolling().GetDestination().ScrollToFocusAfterLayout();
    }
}

void UIListFocusKeeper::ClearRecord() {
    record_ = {};
    isItemGone_ = false;
    parts_.state->SetFocusedListItemId(UIComponentOwner::NO_ID);
    parts_.state->SetFocusedListItemPosition(UIComponentOwner::NO_POSITION);
    parts_.state->SetFocusedSubChildViewId(NO_COMPONENT_ID);
}

UIComponent* UIListFocusKeeper::FindShownItem() const {
    if (isItemGone_) {
        return nullptr;
    }
    const UIComponentOwner* owner =
        parts_.HasStableIds()
            ? list_.FindComponentOwnerForItemId(parts_.state->GetFocusedListItemId())
            : list_.FindComponentOwnerForProviderPosition(position_);
    UIComponent* view = owner != nullptr ? owner->GetItemView() : nullptr;
    return view != nullptr && !parts_.children->IsHidden(*view) ? view : nullptr;
}

}  // namespace KIVO::QOR
