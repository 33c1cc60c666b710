// The children of a list: finding them and their owners, adding and removing them, moving them.

#include "base/logger.h"
#include "qor/component/layout_axis.h"
#include "qor/component/window_focus.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

namespace {

// Both ends count as inside: a start of 10 and a length of 20 accept 10 to 30. Two items that
// touch therefore both match a point on their common edge, and the order of the search in
// FindChildViewUnder decides. The saturating sum keeps a far end from wrapping round to a negative
// number.
bool IsBetween(float value, int start, int length) {
    return value >= static_cast<float>(start) &&
           value <= static_cast<float>(SaturatingAdd(start, length));
}

/// Returns the layout manager of the list, or null if it does not scroll along the axis.
const UIListLayoutManager* FindManagerScrolling(const UIListComponent& list, LayoutAxis axis) {
    // A list without a manager is treated like one that cannot scroll along this axis, so the
    // callers need only one null check.
    const UIListLayoutManager* layout = list.GetListLayoutManager();
    const bool scrolls = layout != nullptr && (axis.IsVertical() ? layout->CanScrollVertically()
                                                                 : layout->CanScrollHorizontally());
    return scrolls ? layout : nullptr;
}

}  // namespace

// From a component to its owner. ------------------------------------------------------------------

UIComponentOwner* UIListComponent::GetChildComponentOwnerIn(const UIComponent* child) {
    const UIListLayoutConfig* config = UIListLayoutConfig::Of(child);
    return config != nullptr ? config->GetComponentOwner() : nullptr;
}

// Stricter than GetChildComponentOwnerIn: a component inside another container gives null, even if
// that container is an item of this list. A component without a parent is still accepted.
UIComponentOwner* UIListComponent::GetChildComponentOwner(const UIComponent* child) const {
    const UIComponent* parent = child != nullptr ? child->GetParent() : nullptr;
    return parent == nullptr || parent == this ? GetChildComponentOwnerIn(child) : nullptr;
}

// Climbs the parents until it reaches a direct child of this list, which may be `view` itself. For
// a component in a nested list, the result is the item of this outer list. The climb ends with
// null if `view` is the list itself or lies outside it.
UIComponent* UIListComponent::FindContainingChildView(UIComponent* view) const {
    while (view != nullptr && view->GetParent() != this) {
        view = view->GetParent();
    }
    return view;
}

UIComponentOwner* UIListComponent::FindContainingComponentOwner(UIComponent* view) const {
    return GetChildComponentOwnerIn(FindContainingChildView(view));
}

// Searches from the last shown child to the first, so where frames overlap or touch, the child
// with the higher index wins. With items of height 30 at 0 and 30, y = 30 finds the second one.
// Hidden children are not searched.
UIComponent* UIListComponent::FindChildViewUnder(float x, float y) const {
    for (int i = parts_.children->GetShownChildCount() - 1; i >= 0; --i) {
        UIComponent* child = parts_.children->GetShownChildOfIndex(i);
        const auto [left, top] = child->GetContentPosition();
        // An item animation changes only the alpha of the layers, not that of the component.
        const bool isYetToFadeIn = child->GetLayerGroup().GetAlpha() == 0 && child->GetAlpha() != 0;
        // A component whose own alpha is 0 can still be found; only one that is transparent
        // through its layers alone is passed over.
        if (!isYetToFadeIn && IsBetween(x, left, child->GetWidth()) &&
            IsBetween(y, top, child->GetHeight())) {
            return child;
        }
    }
    return nullptr;
}

// Positions and ids. ------------------------------------------------------------------------------

int UIListComponent::GetChildProviderPosition(const UIComponent* child) const {
    UIComponentOwner* owner = GetChildComponentOwnerIn(child);
    return owner != nullptr ? owner->GetAbsoluteProviderPosition() : UIComponentOwner::NO_POSITION;
}

int UIListComponent::GetChildLayoutPosition(const UIComponent* child) const {
    const UIComponentOwner* owner = GetChildComponentOwnerIn(child);
    return owner != nullptr ? owner->GetLayoutPosition() : UIComponentOwner::NO_POSITION;
}

// The position stored in an owner does not yet reflect the changes that wait in the update
// manager, so it is carried over them here. An owner that is unbound, removed or without a known
// position has no place in the present data and gives NO_POSITION.
int UIListComponent::GetProviderPositionInListComponent(const UIComponentOwner* owner) const {
    if (owner == nullptr || !owner->IsBound() || owner->IsRemoved() ||
        owner->IsProviderPositionUnknown()) {
        return UIComponentOwner::NO_POSITION;
    }
    return parts_.updates->GetPositionByPendingUpdates(owner->GetPosition());
}

// Without stable ids, the id stored in an owner does not identify its item, so NO_ID is returned
// even if there is an owner.
int64_t UIListComponent::GetChildViewId(const UIComponent* child) const {
    const UIComponentOwner* owner = GetChildComponentOwnerIn(child);
    return owner != nullptr && parts_.HasStableIds() ? owner->GetItemId() : UIComponentOwner::NO_ID;
}

// Returns the first shown child that matches. A hidden match is only remembered while the search
// goes on: if child 0 is hidden and child 3 is shown, and both match, the owner of child 3 is
// returned. Owners of removed items never match, whatever the predicate says.
template <typename Predicate>
UIComponentOwner* UIListComponent::FindOwner(const Predicate& matches) const {
    UIComponentOwner* hidden = nullptr;  // returned only if no shown child matches
    for (const UIComponent* child : children_) {
        UIComponentOwner* owner = GetChildComponentOwnerIn(child);
        if (owner == nullptr || owner->IsRemoved() || !matches(*owner)) {
            continue;
        }
        if (!parts_.children->IsHidden(*child)) {
            return owner;
        }
        // Later hidden matches replace earlier ones, so without a shown match the last hidden one
        // is returned.
        hidden = owner;
    }
    return hidden;
}

UIComponentOwner* UIListComponent::FindComponentOwnerForItemId(int64_t id) const {
    if (!parts_.HasStableIds()) {
        return nullptr;
    }
    return FindOwner([id](const UIComponentOwner& owner) { return owner.GetItemId() == id; });
}

UIComponentOwner* UIListComponent::FindComponentOwnerForProviderPosition(int position) const {
    // After a change of the whole data, the old positions cannot be mapped to new ones, so no
    // owner is better than a wrong one.
    if (IsProviderChangedEntirely()) {
        return nullptr;
    }
    return FindOwner([this, position](const UIComponentOwner& owner) {
        return GetProviderPositionInListComponent(&owner) == position;
    });
}

// Compares either the current position of the owners or the one they have in the layout. Neither
// is carried over the pending updates, which is the difference from
// FindComponentOwnerForProviderPosition.
UIComponentOwner* UIListComponent::FindComponentOwnerForPosition(int position,
                                                                 bool checkNewPosition) const {
    return FindOwner([=](const UIComponentOwner& owner) {
        return (checkNewPosition ? owner.GetPosition() : owner.GetLayoutPosition()) == position;
    });
}

// Lists in items. ---------------------------------------------------------------------------------

UIListComponent* UIListComponent::FindNestedListComponent(UIComponent* view) {
    // Searches depth first, starting with the view itself. The loop stops at the first list found
    // and does not run at all if the view is a list, so lists inside a nested list are not
    // returned.
    auto* found = QorDynamicCast<UIListComponent>(view);
    if (const auto* container = QorDynamicCast<UIComponentContainer>(view)) {
        for (size_t i = 0; found == nullptr && i < container->GetChildCount(); ++i) {
            found = FindNestedListComponent(container->GetChildAt(i));
        }
    }
    return found;
}

void UIListComponent::ClearNestedListComponentIfNotNested(UIComponentOwner* owner) {
    if (owner == nullptr) {
        return;
    }
    const UIListComponent* nested = owner->GetNestedListContainer();
    const UIComponent* view = owner->GetItemView();
    // The item's view may itself be the nested list, hence the comparison before the test for a
    // descendant. In all other cases the stored list no longer belongs to this item, and the owner
    // must forget it.
    if (nested == nullptr || (nested != view && !nested->IsDescendantOf(view))) {
        owner->ClearNestedListContainer();
    }
}

// Adding and removing. ----------------------------------------------------------------------------

void UIListComponent::RemoveUnboundedComponent(UIComponent* child, bool animate) {
    // Leaves the removal to the child manager, which also knows which children are hidden. Taking
    // the child out of the container itself is done in RemoveUnboundedComponentInternal.
    parts_.children->RemoveUnboundedComponent(child, animate);
}

void UIListComponent::RemoveUnboundedComponentInternal(UIComponent* child, bool /*animate*/) {
    // Only a component that a pass has taken off the list may be removed here, or one that the
    // layout manager has marked with IgnoreChildView.
    UIComponentOwner* owner = GetChildComponentOwnerIn(child);
    if (owner != nullptr && owner->IsTmpUnbound()) {
        owner->RemoveTmpUnboundFlag();
    } else if (owner != nullptr && !owner->ShouldIgnore()) {
        // The error is only logged; the child is still removed below.
        LogError("You should not delete this.");
    }
    // Runs before the base class drops the child, so that the focus places can be moved and the
    // provider and the listeners told first.
    ForwardChildViewUnbound(child);
    UIComponentContainer::RemoveUnboundedComponent(child);
}

// Covers the items that the list has at this moment. Items that come or go while the list is
// disabled are handled in ForwardChildViewBound and ForwardChildViewUnbound, so the three must
// agree.
void UIListComponent::SetEnabled(bool enabled) {
    UIComponentContainer::SetEnabled(enabled);
    // During a pass, some children are unbound and wait in the drip lists.
    for (const auto& drip :
         {parts_.cachePolicy->GetDripList(), parts_.cachePolicy->GetChangeDripList()}) {
        for (const auto& owner : drip) {
            if (owner && owner->GetItemView() != nullptr) {
                owner->GetItemView()->SetEnabled(enabled);
            }
        }
    }
}

void UIListComponent::ForwardChildViewBound(UIComponent* child) {
    UIComponentOwner* owner = GetChildComponentOwner(child);
    if (owner == nullptr) {
        return;
    }
    // An enabled list does not touch the child, so an item that was disabled on its own stays so.
    if (!IsEnabled()) {
        child->SetEnabled(false);  // it was not yet a child when the list was disabled
    }
    OnChildBoundToWindow(child);
    if (parts_.provider) {
        parts_.provider->OnViewBoundToWindow(*owner);
    }
    // The listeners come last, after the list's own hook and the provider. ForwardChildViewUnbound
    // keeps the same order.
    listeners_.childBound.Call(child);
}

void UIListComponent::ForwardChildViewUnbound(UIComponent* child) {
    UIComponentOwner* owner = GetChildComponentOwnerIn(child);
    if (!IsEnabled()) {
        child->SetEnabled(true);  // it will not be a child when the list is enabled again
    }
    MoveFocusPlacesToContainer(*this, *child);
    OnChildUnboundFromWindow(child);
    // A child without an owner skips only this call. Unlike in ForwardChildViewBound, the hook and
    // the listeners still run for it.
    if (parts_.provider && owner != nullptr) {
        parts_.provider->OnViewUnboundFromWindow(*owner);
    }
    listeners_.childUnbound.Call(child);
}

// Both functions are stored under the one id of the callbacks object. Removal goes by this id and
// not by the functions, so the id must be the same in both calls.
void UIListComponent::AddOnChildBoundStateChangeCallback(
    const std::shared_ptr<OnChildBoundStateChangeCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        listeners_.childBound.AddCallBack(callbacks->onBound, callbacks->id);
        listeners_.childUnbound.AddCallBack(callbacks->onUnbound, callbacks->id);
    }
}

void UIListComponent::RemoveOnChildBoundStateChangeCallback(
    const std::shared_ptr<OnChildBoundStateChangeCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        const uint64_t id = callbacks->id;
        listeners_.childBound.RemoveCallBack(id);
        listeners_.childUnbound.RemoveCallBack(id);
    }
}

void UIListComponent::ClearOnChildBoundStateChangeCallbacks() {
    listeners_.childBound.Clear();
    listeners_.childUnbound.Clear();
}

// Geometry. ---------------------------------------------------------------------------------------

void UIListComponent::OffsetChildrenHorizontal(int dx) {
    OffsetChildren({dx, 0}, /*hidden=*/false);
}

void UIListComponent::OffsetChildrenVertical(int dy) {
    OffsetChildren({0, dy}, /*hidden=*/false);
}

void UIListComponent::OffsetHiddenChildren(Vector2<int> offset) {
    OffsetChildren(offset, /*hidden=*/true);
}

// Moves either the shown or the hidden children, never both, so that a scroll of the items does
// not drag along the hidden ones; those need their own call. An offset of -20 takes a child from
// top 15 to -5.
void UIListComponent::OffsetChildren(Vector2<int> offset, bool hidden) {
    for (UIComponent* child : children_) {
        if (parts_.children->IsHidden(*child) == hidden) {
            child->SetPosition({SaturatingAdd(child->GetLeft(), offset.x),
                                SaturatingAdd(child->GetTop(), offset.y)});
        }
    }
}

// Puts a hidden child beyond the nearer end of the list, along the scrolling axis only. A child
// that is already out of view stays where it is, as does any child if there is no layout manager.
void UIListComponent::MoveOutOfView(UIComponent& hiddenChild) {
    const RectT<int> item = hiddenChild.GetRect();
    if (!item.Overlaps({0, 0, GetWidth(), GetHeight()}) || !parts_.layout) {
        return;
    }
    const LayoutAxis axis(parts_.layout->CanScrollVertically());
    const int itemLength = axis.Length(item);
    const int listLength = axis.Of(GetWidth(), GetHeight());
    // Compares the doubled middle of the item with the length of the list, which avoids a
    // division; 64 bits keep the doubling from overflowing. In a list of height 300, an item of
    // height 50 at 40 gives 130 and goes to -100, so it ends at -50. At 200 it gives 450 and goes
    // to 350.
    const bool toStart = 2 * int64_t{axis.Of(item.x, item.y)} + itemLength < listLength;
    // The gap of one item's length keeps the shadow out of view too.
    hiddenChild.SetPosition(
        axis.Join(toStart ? -2 * itemLength : SaturatingAdd(listLength, itemLength),
                  axis.Cross().Of(item.x, item.y)));
}

// Leaves `out` unchanged if the child is null or has no layout config, so the caller should give
// it a usable value beforehand.
void UIListComponent::GetAdornedBoundsWithMargins(const UIComponent* child, RectT<int>& out) {
    if (child == nullptr) {
        return;
    }
    const UIListLayoutConfig* config = UIListLayoutConfig::Of(child);
    if (config == nullptr) {
        LogError("%s Invalid lp", "GetAdornedBoundsWithMarginsInt");
        return;
    }
    const UIAround& insets = *config->GetDecorInsets();
    const Sides& margins = config->GetMargins();
    // The origin moves out by the left and top sides, while the size grows by both sides. With
    // insets of 3 and margins of 5 all round, a child at left 20 with width 100 gives x = 12 and
    // width 116.
    out = {
        SaturatingSubtract(child->GetLeft(), insets.left, margins.left),
        SaturatingSubtract(child->GetTop(), insets.top, margins.top),
        SaturatingAdd(child->GetWidth(), insets.left, margins.left, insets.right, margins.right),
        SaturatingAdd(child->GetHeight(), insets.top, margins.top, insets.bottom, margins.bottom),
    };
}

// Moves the rectangle in place and keeps its size.
void UIListComponent::RectOffset(RectT<int>* rect, int dx, int dy) {
    if (rect != nullptr) {
        rect->x = SaturatingAdd(rect->x, dx);
        rect->y = SaturatingAdd(rect->y, dy);
    }
}

// This and the next five functions ask the manager only about an axis along which it scrolls, and
// otherwise return 0. A list that scrolls only vertically thus has a content width of 0 here,
// which does not mean that it is empty.
int UIListComponent::GetScrollContentWidth() const {
    const UIListLayoutManager* layout = FindManagerScrolling(*this, X_AXIS);
    return layout != nullptr ? layout->ComputeHorizontalScrollRange(parts_.state) : 0;
}

int UIListComponent::GetScrollContentHeight() const {
    const UIListLayoutManager* layout = FindManagerScrolling(*this, Y_AXIS);
    return layout != nullptr ? layout->ComputeVerticalScrollRange(parts_.state) : 0;
}

// The extent is the part of the scroll range that is in view, so it must be measured in the same
// units as the range and the offset. All three come from the same manager and state.
int UIListComponent::GetScrollContentShowWidth() const {
    const UIListLayoutManager* layout = FindManagerScrolling(*this, X_AXIS);
    return layout != nullptr ? layout->ComputeHorizontalScrollExtent(parts_.state) : 0;
}

int UIListComponent::GetScrollContentShowHeight() const {
    const UIListLayoutManager* layout = FindManagerScrolling(*this, Y_AXIS);
    return layout != nullptr ? layout->ComputeVerticalScrollExtent(parts_.state) : 0;
}

int UIListComponent::ComputeHorizontalScrollOffset() const {
    const UIListLayoutManager* layout = FindManagerScrolling(*this, X_AXIS);
    return layout != nullptr ? layout->ComputeHorizontalScrollOffset(parts_.state) : 0;
}

int UIListComponent::ComputeVerticalScrollOffset() const {
    const UIListLayoutManager* layout = FindManagerScrolling(*this, Y_AXIS);
    return layout != nullptr ? layout->ComputeVerticalScrollOffset(parts_.state) : 0;
}

}  // namespace KIVO::QOR
