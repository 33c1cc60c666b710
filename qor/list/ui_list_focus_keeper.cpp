#include "qor/list/ui_list_focus_keeper.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "qor/list/data/ui_provider.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_list_parts.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

constexpr int NO_COMPONENT_ID = -1;

/// The last id on the way from `view` down to the focused component.
int GetDeepestFocusedListViewById(UIComponent* view) {
    int id = NO_COMPONENT_ID;
    while (view != nullptr) {
        if (view->GetId() != NO_COMPONENT_ID) {
            id = view->GetId();
        }
        const auto* container = QorDynamicCast<UIComponentContainer>(view);
        view = container != nullptr && !view->IsFocused() ? container->GetFocusedChild() : nullptr;
    }
    return id;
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
        // Without items, the list has it for the first that comes.
        hadFocus_ = hasGone_ = list_.IsFocused() && parts_.children->GetShownChildCount() == 0;
        return;
    }
    hadFocus_ = !record_.IsLost();
    const bool hasAllChanged = list_.IsProviderChangedEntirely();
    const bool hasIds = parts_.HasStableIds();
    hasGone_ = owner->IsRemoved() || (hasAllChanged && !hasIds);
    position_ = owner->IsRemoved() ? UIComponentOwner::NO_POSITION
                : hasAllChanged    ? owner->GetPosition()
                                   : owner->GetAbsoluteProviderPosition();
    if (hasIds) {
        parts_.state->SetFocusedListItemId(owner->GetItemId());
    }
    if (!hasAllChanged) {
        parts_.state->SetFocusedListItemPosition(owner->IsRemoved() ? owner->GetOldPosition()
                                                                    : position_);
    }
    parts_.state->SetFocusedSubChildViewId(GetDeepestFocusedListViewById(owner->GetItemView()));

    if (owner->IsRemoved()) {
        next_ = owner->GetPosition() + 1;
    } else if (!hasGone_) {
        next_ = position_;
    } else if (record_.IsTyping()) {
        next_ = record_.IsBehindPart() ? position_ + 1 : position_;
    }
    if (hadFocus_ && !parts_.children->IsHidden(*owner->GetItemView())) {
        EndWayTo(*owner);
    }
}

void UIListFocusKeeper::EndWayTo(const UIComponentOwner& owner) {
    const UIComponent& view = *owner.GetItemView();
    if (!list_.GetScrolling().GetDestination().IsFocusIn(view)) {
        return;
    }
    const int position = parts_.cachePolicy->FindPositionAgain(owner.GetItemId(), position_);
    const bool isFound = position != UIComponentOwner::NO_POSITION;
    if (!list_.GetContentRect().Overlaps(view.GetRect()) || (isFound && position != position_)) {
        const int last = parts_.provider->GetItemCount() - 1;
        list_.ScrollToPosition(isFound ? position : std::min(owner.GetPosition(), last));
    }
}

void UIListFocusKeeper::Recover() {
    hasGone_ = hasGone_ || IsMissing();
    if (parts_.provider && enabled_ && IsToBeRecovered()) {
        FocusKeeper::Shown shown;
        shown.item = FindShownItem();
        shown.hasGone = hasGone_;
        shown.place = next_;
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
    const UIComponent* awaited = list_.FindAwaited();
    if (focusability == UIComponentContainer::FOCUS_BLOCK_DESCENDANTS ||
        (awaited != nullptr && awaited != &list_ && !awaited->IsDescendantOf(&list_))) {
        return false;
    }
    if (!hadFocus_ || !list_.HasFocus()) {
        return (hadFocus_ || record_.GetPart() != nullptr) && IsFocusFree(list_);
    }
    if (list_.IsFocused()) {
        return focusability != UIComponentContainer::FOCUS_BEFORE_DESCENDANTS;
    }
    const UIComponent* child = list_.GetFocusedChild();
    if (child->GetParent() != nullptr && child->HasFocus() && !parts_.children->IsHidden(*child)) {
        return record_.IsTyping() && hasGone_ && !isTaken_;
    }
    // One that is typed in waits out of view, or is on its way there.
    UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(child);
    return !record_.IsTyping() || hasGone_ || owner == nullptr ||
           !parts_.cachePolicy->IsBeingEdited(*owner);
}

void UIListFocusKeeper::OnFocusTaken(const UIComponent& item) {
    isTaken_ = true;
    // In a step of a scroll, the scroll goes on.
    const bool isPassDue = list_.IsCalculatingLayout()
                               ? parts_.state->GetLayoutStateStep() != UIState::STATE_START
                               : list_.NeedLayout();
    const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&item);
    const bool hadFocus =
        record_.GetPart() != nullptr && owner != nullptr && owner->GetPosition() == position_;
    if (isPassDue && !hadFocus) {
        list_.GetScrolling().GetDestination().AwaitFocus();
    }
}

void UIListFocusKeeper::ShowNewFocus(bool immediate) {
    const bool isAwaited = list_.GetScrolling().GetDestination().TakeAwaitedFocus();
    if (UIComponent* child = isAwaited ? list_.GetFocusedChild() : nullptr) {
        list_.RequestChildOnScreen(child, list_.FindFocus(), immediate);
    }
}

bool UIListFocusKeeper::IsMissing() const {
    const int64_t id = parts_.state->GetFocusedListItemId();
    return id != UIComponentOwner::NO_ID && FindShownItem() == nullptr &&
           parts_.state->GetFocusedListItemPosition() == UIComponentOwner::NO_POSITION &&
           parts_.cachePolicy->FindPositionAgain(id, position_) == UIComponentOwner::NO_POSITION;
}

void UIListFocusKeeper::ClearRecord() {
    record_ = {};
    hadFocus_ = hasGone_ = isTaken_ = false;
    next_ = 0;
    parts_.state->SetFocusedListItemId(UIComponentOwner::NO_ID);
    parts_.state->SetFocusedListItemPosition(UIComponentOwner::NO_POSITION);
    parts_.state->SetFocusedSubChildViewId(NO_COMPONENT_ID);
}

UIComponent* UIListFocusKeeper::FindShownItem() const {
    const int64_t id = parts_.state->GetFocusedListItemId();
    const UIComponentOwner* owner = nullptr;
    if (id != UIComponentOwner::NO_ID) {
        owner = list_.FindComponentOwnerForItemId(id);
    } else if (record_.GetPart() != nullptr && !hasGone_) {
        owner =
            list_.FindComponentOwnerForProviderPosition(parts_.state->GetFocusedListItemPosition());
    }
    UIComponent* view = owner != nullptr ? owner->GetItemView() : nullptr;
    return view != nullptr && !parts_.children->IsHidden(*view) ? view : nullptr;
}

}  // namespace KIVO::QOR
