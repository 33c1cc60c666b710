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

/// The id of the part, or else that of the container nearest around it in the item.
int GetNearestId(const UIComponent* part, const UIComponent& item) {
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
    record_ = FocusKeeper(list_);
    UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(record_.GetItem());
    if (owner == nullptr) {
        record_ = {};
        hasGone_ = list_.IsFocused() && parts_.children->GetShownChildCount() == 0;
        return;
    }
    WriteRecord(*owner);
    const int old = list_.IsProviderChangedEntirely() ? owner->GetPosition()
                                                      : owner->GetAbsoluteProviderPosition();
    FindPosition(*owner, old);
    if (!list_.HasFocus()) {
        if (record_.GetPart() == list_.FindPendingFocus()) {
            list_.GetScrolling().GetDestination().MarkFocusPending();
        }
        return;
    }
    UIComponent& item = *record_.GetItem();
    if (!parts_.children->IsHidden(item)) {
        const int last = parts_.provider->GetItemCount() - 1;
        list_.GetScrolling().GetDestination().JumpToFocus(item, std::min(position_, last),
                                                          !hasGone_ && position_ != old);
    }
    if (hasGone_ && record_.IsTyping()) {
        item.ClearFocus();  // its component may show another text now
    }
}

void UIListFocusKeeper::WriteRecord(UIComponentOwner& owner) {
    if (parts_.HasStableIds()) {
        parts_.state->SetFocusedListItemId(owner.GetItemId());
    }
    if (!list_.IsProviderChangedEntirely()) {
        parts_.state->SetFocusedListItemPosition(
            owner.IsRemoved() ? owner.GetOldPosition() : owner.GetAbsoluteProviderPosition());
    } else if (!list_.HasFocus()) {  // it returns, as after a dialog
        parts_.state->SetFocusedListItemPosition(owner.GetPosition());
    }
    parts_.state->SetFocusedSubChildViewId(GetNearestId(record_.GetPart(), *record_.GetItem()));
}

void UIListFocusKeeper::FindPosition(const UIComponentOwner& owner, int old) {
    const bool hasIds = parts_.HasStableIds();
    if (owner.IsRemoved()) {
        hasGone_ = true;
        position_ = owner.GetPosition() + 1;
        return;
    }
    position_ = hasIds ? parts_.cachePolicy->FindPositionAgain(owner.GetItemId(), old) : old;
    // A focus that returns, as after a dialog, finds the same items if there are as many. But they
    // may have been sorted, and the next letter would fall into another text.
    const bool isAlike =
        !list_.HasFocus() && record_.IsWaiting() && !record_.IsTyping() &&
        parts_.state->GetPreviousLaidLayoutItemCount() == parts_.provider->GetItemCount();
    hasGone_ = hasIds ? position_ == UIComponentOwner::NO_POSITION
                      : list_.IsProviderChangedEntirely() && !isAlike;
    if (hasGone_) {
        position_ = record_.IsBehindPart() ? old + 1 : old;
    }
}

void UIListFocusKeeper::OnReported(const UIUpdateAc& op) {
    // What comes into the gap comes after it.
    const bool isForGap = hasGone_ && op.cmd == UIUpdateAc::ADD && op.positionStart == position_;
    position_ = isForGap ? position_ : UIProviderUpdateManager::GetPositionAfter(position_, op);
}

void UIListFocusKeeper::Recover() {
    if (parts_.provider && enabled_ && IsToBeRecovered()) {
        // After a change of all the data, only its id tells which of them a button belonged to.
        const bool isAnywhere =
            !record_.IsTyping() &&
            parts_.state->GetFocusedListItemId() == UIComponentOwner::NO_ID &&
            parts_.state->GetFocusedListItemPosition() == UIComponentOwner::NO_POSITION;
        FocusKeeper::Shown shown;
        shown.item = FindShownItem();
        shown.hasGone = hasGone_;
        shown.place =
            isAnywhere ? 0 : std::max(std::min(position_, parts_.provider->GetItemCount()), 0);
        shown.sideOfNext = list_.GetSideInOrder(UIComponent::FOCUS_NEXT);
        const bool isOutOfView = shown.item == nullptr && !hasGone_;
        for (int i = 0; i < parts_.children->GetShownChildCount() && !isOutOfView; ++i) {
            UIComponent* item = parts_.children->GetShownChildOfIndex(i);
            if (const int position = list_.GetChildProviderPosition(item); position >= 0) {
                shown.items.emplace(position, item);
            }
        }
        record_.Recover(list_, shown);
    }
    ClearRecord();
}

bool UIListFocusKeeper::IsToBeRecovered() const {
    const unsigned focusability = list_.GetDescendantFocusability();
    UIComponent* awaited = list_.FindPendingFocus();
    if ((record_.GetItem() == nullptr && !hasGone_) ||
        focusability == UIComponentContainer::FOCUS_BLOCK_DESCENDANTS ||
        (awaited != nullptr && !list_.HasChild(awaited) && !IsInBlockedPage(list_))) {
        return false;
    }
    if ((record_.GetItem() != nullptr && !record_.IsWaiting()) || !list_.HasFocus()) {
        return IsFocusFree(list_);
    }
    if (list_.IsFocused()) {
        return focusability != UIComponentContainer::FOCUS_BEFORE_DESCENDANTS;
    }
    const UIComponent* child = list_.GetFocusedChild();
    if (child->GetParent() != nullptr && child->HasFocus() && !parts_.children->IsHidden(*child)) {
        return false;
    }
    // An item that is typed in waits out of view, or is on its way there.
    UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(child);
    return owner == nullptr || !parts_.cachePolicy->IsBeingEdited(*owner);
}

void UIListFocusKeeper::OnFocusTaken(const UIComponent& item) {
    // In a step of a scroll, the scroll goes on.
    const bool isPassDue = list_.IsCalculatingLayout()
                               ? parts_.state->GetLayoutStateStep() != UIState::STATE_START
                               : list_.NeedLayout();
    const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&item);
    const bool hadFocus =
        record_.GetPart() != nullptr && owner != nullptr && owner->GetPosition() == position_;
    if (isPassDue && !hadFocus) {
        list_.GetScrolling().GetDestination().MarkFocusPending();
    }
}

void UIListFocusKeeper::ClearRecord() {
    record_ = {};
    hasGone_ = false;
    parts_.state->SetFocusedListItemId(UIComponentOwner::NO_ID);
    parts_.state->SetFocusedListItemPosition(UIComponentOwner::NO_POSITION);
    parts_.state->SetFocusedSubChildViewId(NO_COMPONENT_ID);
}

UIComponent* UIListFocusKeeper::FindShownItem() const {
    if (hasGone_) {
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
