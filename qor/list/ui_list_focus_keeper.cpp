#include "qor/list/ui_list_focus_keeper.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "qor/component/focus_pace.h"
#include "qor/component/window_scene_manager.h"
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

/// In the tree of `component`, or null.
UIComponent* FindById(UIComponent& component, int id) {
    if (auto* container = QorDynamicCast<UIComponentContainer>(&component)) {
        return container->FindComponentById(id);
    }
    return component.GetId() == id ? &component : nullptr;
}

}  // namespace

void UIListFocusKeeper::Save() {
    ClearRecord();
    UIComponent* child = list_.GetFocusedChild();
    UIComponent* part = child != nullptr ? list_.FindFocus() : FindFocusOrigin(list_);
    UIComponentOwner* owner = list_.FindContainingComponentOwner(child != nullptr ? child : part);
    // A list that has no items holds it for them.
    recorded_ = list_.IsFocused() && parts_.children->GetShownChildCount() == 0;
    if (!parts_.provider || !enabled_ || owner == nullptr) {
        return;
    }
    recorded_ = child != nullptr;
    part_ = part;
    sides_ = recorded_ ? 0 : list_.GetWindowSceneManager()->GetFocusOriginSides();
    position_ = owner->IsRemoved()                  ? UIComponentOwner::NO_POSITION
                : list_.IsProviderChangedEntirely() ? owner->GetPosition()
                                                    : owner->GetAbsoluteProviderPosition();
    if (parts_.HasStableIds()) {
        parts_.state->SetFocusedListItemId(owner->GetItemId());
        next_ = owner->GetPosition();
    }
    if (!list_.IsProviderChangedEntirely()) {
        parts_.state->SetFocusedListItemPosition(
            owner->IsRemoved() ? owner->GetOldPosition() : owner->GetAbsoluteProviderPosition());
        next_ =
            owner->IsRemoved() ? owner->GetPosition() + 1 : owner->GetAbsoluteProviderPosition();
    }
    parts_.state->SetFocusedSubChildViewId(GetDeepestFocusedListViewById(owner->GetItemView()));
    const UIComponent* view = owner->GetItemView();
    place_ = view != nullptr && part != nullptr ? FocusPlace(*view, *part) : FocusPlace();

    if (recorded_ && view != nullptr && !parts_.children->IsHidden(*view)) {
        EndWayTo(*owner);
    }

    isTyping_ = part != nullptr && part->isCurrentViewEditable();
    hasGone_ = owner->IsRemoved() || (list_.IsProviderChangedEntirely() && !parts_.HasStableIds());
    if (hasGone_ && !owner->IsRemoved() && (sides_ >> UIComponent::FOCUS_PREVIOUS & 1) != 0) {
        next_ = position_ + 1;  // the place was behind that item, or whatever is there now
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
    if (parts_.provider && enabled_ && !IsTaken()) {
        hasGone_ = hasGone_ || IsMissing();
        if (!IsLeftToItem()) {
            const FocusHandover handover;
            GiveBack();
        }
    }
    ClearRecord();
}

bool UIListFocusKeeper::IsTaken() const {
    const UIComponent* awaited = list_.FindAwaited();
    if (awaited != nullptr && awaited != &list_ && !awaited->IsDescendantOf(&list_)) {
        return true;
    }
    const UIComponentContainer* root = list_.GetSceneRoot();
    return list_.HasFocus() ? isTaken_ && list_.GetFocusedChild() != nullptr && !IsFocusAstray()
                            : root != nullptr && root->GetFocusedChild() != nullptr;
}

void UIListFocusKeeper::GiveBack() {
    if (part_ && !recorded_) {
        if (hasGone_ && !isTyping_ && sides_ == 0) {
            RefocusFromRecord();  // who sees no focus would not know from where keys set out
        } else {
            LeaveToNobody();
        }
    } else if (((isTyping_ && hasGone_) || IsFocusAstray()) && !RefocusItem()) {
        RefocusFromRecord();
    }
}

void UIListFocusKeeper::OnFocusTaken(const UIComponent& item) {
    isTaken_ = true;
    // In a step of a scroll, the scroll goes on.
    const bool isPassDue = list_.IsCalculatingLayout()
                               ? parts_.state->GetLayoutStateStep() != UIState::STATE_START
                               : list_.NeedLayout();
    const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&item);
    const bool hadFocus = part_ && owner != nullptr && owner->GetPosition() == position_;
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
    recorded_ = isTyping_ = hasGone_ = isTaken_ = false;
    part_ = {};
    sides_ = 0;
    next_ = 0;
    parts_.state->SetFocusedListItemId(UIComponentOwner::NO_ID);
    parts_.state->SetFocusedListItemPosition(UIComponentOwner::NO_POSITION);
    parts_.state->SetFocusedSubChildViewId(NO_COMPONENT_ID);
}

bool UIListFocusKeeper::IsFocusAstray() const {
    if (list_.GetDescendantFocusability() == UIComponentContainer::FOCUS_BLOCK_DESCENDANTS) {
        return false;
    }
    if (list_.IsFocused()) {
        return recorded_ &&
               list_.GetDescendantFocusability() != UIComponentContainer::FOCUS_BEFORE_DESCENDANTS;
    }
    if (const UIComponent* child = list_.GetFocusedChild()) {
        return child->GetParent() == nullptr || !child->HasFocus() ||
               parts_.children->IsHidden(*child);
    }
    // A child that is removed hands the focus to the root, or to nobody.
    return recorded_ && IsFocusFree(list_);
}

bool UIListFocusKeeper::IsLeftToItem() const {
    UIComponent* item = FindShownItem();
    UIComponent* origin = FindFocusOrigin(list_);
    return item != nullptr && origin != nullptr && origin != part_.Get() &&
           (origin == item || origin->IsDescendantOf(item));
}

void UIListFocusKeeper::RefocusFromRecord() {
    UIComponent* item = FindShownItem();
    const bool isOutOfView = part_ && !hasGone_ && item == nullptr;
    UIComponent* target = item != nullptr ? FindFocusTarget(*item) : nullptr;
    if (target == nullptr && !isOutOfView) {
        target = FindNextTarget();
    }
    // A text that nobody has chosen is not to receive what is typed.
    if (target != nullptr && !target->isCurrentViewEditable()) {
        target->RequestFocus();
    } else if (target != nullptr && hasGone_) {
        TakeToNobody();
    } else if (!list_.IsFocused()) {
        list_.RequestFocus();
    }
}

bool UIListFocusKeeper::RefocusItem() {
    UIComponentOwner* owner = FindItem();
    if (isTyping_ && owner != nullptr && owner->GetItemView() == list_.GetFocusedChild() &&
        parts_.cachePolicy->IsToBeKept(*owner)) {
        return true;  // it waits out of view, or is on its way there
    }
    UIComponent* part = FindSamePart();
    if (part == nullptr && !isTyping_) {
        return false;
    }
    if (part != nullptr && part->CanTakeFocus()) {
        part->RequestFocus();
        return true;
    }
    TakeToNobody();
    return true;
}

void UIListFocusKeeper::TakeToNobody() {
    if (UIComponent* child = list_.GetFocusedChild()) {
        child->ClearFocus();
    }
    LeaveToNobody();
}

void UIListFocusKeeper::LeaveToNobody() {
    UIComponent* part = FindSamePart();
    UIComponent* origin = part != nullptr ? part : FindShownItem();
    const int next = std::max(next_, position_);
    for (const auto& [position, inOrder] : {std::pair(next - 1, UIComponent::FOCUS_PREVIOUS),
                                            std::pair(next, UIComponent::FOCUS_NEXT)}) {
        UIComponent* neighbour =
            GetShownView(list_.FindComponentOwnerForProviderPosition(position));
        if (origin == nullptr && hasGone_ && neighbour != nullptr) {
            MakeFocusOriginBeside(*neighbour, inOrder, list_.GetSideInOrder(inOrder));
            return;
        }
    }
    MakeFocusOrigin(origin != nullptr ? *origin : list_, origin != nullptr ? sides_ : 0);
}

UIComponentOwner* UIListFocusKeeper::FindItem() const {
    const int64_t id = parts_.state->GetFocusedListItemId();
    if (id != UIComponentOwner::NO_ID) {
        return list_.FindComponentOwnerForItemId(id);
    }
    return part_ && !hasGone_ ? list_.FindComponentOwnerForProviderPosition(
                                    parts_.state->GetFocusedListItemPosition())
                              : nullptr;
}

UIComponent* UIListFocusKeeper::FindShownItem() const {
    return GetShownView(FindItem());
}

UIComponent* UIListFocusKeeper::GetShownView(const UIComponentOwner* owner) const {
    UIComponent* view = owner != nullptr ? owner->GetItemView() : nullptr;
    return view != nullptr && !parts_.children->IsHidden(*view) ? view : nullptr;
}

UIComponent* UIListFocusKeeper::FindSamePart() const {
    UIComponent* view = FindShownItem();
    if (view == nullptr) {
        return nullptr;
    }
    if (part_ && (part_ == view || part_->IsDescendantOf(view))) {
        return part_.Get();
    }
    const int id = parts_.state->GetFocusedSubChildViewId();
    UIComponent* part = id != NO_COMPONENT_ID ? FindById(*view, id) : nullptr;
    UIComponent* counterpart = place_.FindCounterpart(*view);
    if (part == nullptr || (counterpart != nullptr && counterpart->IsDescendantOf(part))) {
        part = counterpart;  // the id was that of a container around it
    }
    const bool isAlike =
        part != nullptr && part->IsFocusable() && (!isTyping_ || part->isCurrentViewEditable());
    return isAlike ? part : nullptr;
}

UIComponent* UIListFocusKeeper::FindFocusTarget(UIComponent& view) const {
    const int id = parts_.state->GetFocusedSubChildViewId();
    UIComponent* same = id != NO_COMPONENT_ID ? FindById(view, id) : nullptr;
    return same != nullptr && same->CanTakeFocus() ? same : place_.FindIn(view);
}

UIComponent* UIListFocusKeeper::FindNextTarget() const {
    const int count = parts_.state->GetListItemCount();
    const auto firstTarget = [&](int position, int step) -> UIComponent* {
        for (; position >= 0 && position < count; position += step) {
            UIComponent* view = GetShownView(list_.FindComponentOwnerForProviderPosition(position));
            UIComponent* target = view != nullptr ? FindFocusTarget(*view) : nullptr;
            if (view == nullptr || target != nullptr) {
                return target;
            }
        }
        return nullptr;
    };
    const int start = std::max(0, next_);
    UIComponent* target = firstTarget(start, 1);
    return target != nullptr ? target : firstTarget(std::min(start, count) - 1, -1);
}

}  // namespace KIVO::QOR
