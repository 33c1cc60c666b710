// Finding, adding, moving and recycling children.
#include <algorithm>
#include <iterator>

#include "base/logger.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/scroll/ui_smooth_scroller.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

namespace {

// The result can be null, so callers in this file either pass it through Require or test it
// themselves.
UIComponentOwner* OwnerOf(const UIComponent* child) {
    return UIListComponent::GetChildComponentOwnerIn(child);
}

/// Returns `owner`. If it is null, writes that to the log, with the name of the function.
UIComponentOwner* Require(UIComponentOwner* owner, const char* operation) {
    // The null is logged but still handed back, so each caller has to check the result before
    // using it.
    if (owner == nullptr) {
        LogInfo("UIListLayoutManager:%s owner is null", operation);
    }
    return owner;
}

/// Returns whether the cache policy exists. If not, writes an error to the log.
bool RequireCachePolicy(const std::shared_ptr<UICachePolicy>& cachePolicy, const char* operation) {
    if (cachePolicy == nullptr) {
        LogError("UIListLayoutManager:%s cachePolicy is nullptr", operation);
    }
    return cachePolicy != nullptr;
}

/// Records whether the item leaves the view with this layout, so that it can be animated out.
void RecordDisappearing(UIListComponent& list, UIComponentOwner& owner, bool disappearing) {
    // A removed owner counts as disappearing even when the caller passes false. In the other case
    // an earlier record is taken back, so an item that returns is not animated out.
    if (disappearing || owner.IsRemoved()) {
        list.GetViewInfoManager()->AddToDisappearedInLayout(&owner);
    } else {
        list.GetViewInfoManager()->RemoveFromDisappearedInLayout(&owner);
    }
}

/// Draws the child again if it was bound to other data while it was off the list.
void InvalidateIfPending(UIComponent* child) {
    UIListLayoutConfig* config = UIListLayoutConfig::Of(child);
    // The flag is cleared before the redraw is requested, so one rebinding leads to one Invalidate
    // and later calls do nothing until the flag is set again.
    if (config != nullptr && config->GetPendingInvalidate()) {
        config->SetPendingInvalidate(false);
        child->Invalidate();
    }
}

}  // namespace

// Finding children. -------------------------------------------------------------------------------

int UIListLayoutManager::GetShownChildCount() const {
    // Without a child manager the count is 0, so the loops over shown children in this file simply
    // do not run.
    return RequireChildManager(__func__) != nullptr ? childManager_->GetShownChildCount() : 0;
}

UIComponent* UIListLayoutManager::GetShownChildOfIndex(int index) const {
    return RequireChildManager(__func__) != nullptr ? childManager_->GetShownChildOfIndex(index)
                                                    : nullptr;
}

// Walks the shown children from index 0 and returns the first whose owner has this layout
// position. The position belongs to the data and is independent of the child's index. Null means
// that no usable child is shown for it.
UIComponent* UIListLayoutManager::FindChildViewByPosition(int position) const {
    UIListComponent* list = RequireList(__func__);
    if (list == nullptr) {
        return nullptr;
    }
    const bool preLayout = list->GetState()->IsInPreLayout();
    for (int index = 0, count = GetShownChildCount(); index < count; ++index) {
        UIComponent* child = GetShownChildOfIndex(index);
        const UIComponentOwner* owner = OwnerOf(child);
        // Ignored children are never returned. Removed ones count only in pre-layout: if the owner
        // at position 3 is removed, a search for 3 finds it in pre-layout and passes over it
        // otherwise.
        if (owner != nullptr && owner->GetLayoutPosition() == position && !owner->ShouldIgnore() &&
            (preLayout || !owner->IsRemoved())) {
            return child;
        }
    }
    return nullptr;
}

UIListLayoutConfig* UIListLayoutManager::GetLayoutConfig(const UIComponent* child) {
    return UIListLayoutConfig::Of(child);
}

// A child without an owner gives NO_POSITION and no log entry, unlike GetItemViewType, which logs
// the missing owner and returns 0.
int UIListLayoutManager::GetLayoutPosition(const UIComponent* child) {
    const UIComponentOwner* owner = OwnerOf(child);
    return owner != nullptr ? owner->GetLayoutPosition() : UIComponentOwner::NO_POSITION;
}

int UIListLayoutManager::GetItemViewType(const UIComponent* child) {
    const UIComponentOwner* owner = Require(OwnerOf(child), __func__);
    return owner != nullptr ? owner->GetItemViewType() : 0;
}

bool UIListLayoutManager::HasFlexibleChildInBothOrientations() const {
    for (int index = 0, count = GetShownChildCount(); index < count; ++index) {
        const UILayoutConfig* config = GetShownChildOfIndex(index)->GetLayoutConfig();
        // Both sizes must be negative on the same child. A child with width -1 and height 200 does
        // not count, and two children with one negative size each do not add up to a match.
        if (config->width < 0 && config->height < 0) {  // MATCH_PARENT or MATCH_CONTENT
            return true;
        }
    }
    return false;
}

// Adding and moving children. ---------------------------------------------------------------------

void UIListLayoutManager::VerifyLayoutConfig(UIComponent& child) {
    // A child that already has the list's own config type keeps it untouched, so calling this
    // again changes nothing.
    if (GetLayoutConfig(&child) != nullptr) {
        return;
    }
    // Margins survive the change of config type if the child has a margin config. Otherwise it
    // starts with MATCH_CONTENT in both directions, and its former width and height are not
    // carried over.
    const auto* margins = QorDynamicCast<UIMarginLayoutConfig>(child.GetLayoutConfig());
    const UIListLayoutConfig config = margins != nullptr
                                          ? UIListLayoutConfig(*margins)
                                          : UIListLayoutConfig(MATCH_CONTENT, MATCH_CONTENT);
    child.SetLayoutConfig(&config);
}

void UIListLayoutManager::AddComponent(UIComponent* child, int index) {
    AddComponentInternal(child, index, /*disappearing=*/false);
}

void UIListLayoutManager::AddDisappearingComponent(UIComponent* child, int index) {
    AddComponentInternal(child, index, /*disappearing=*/true);
}

// Takes one of three paths, depending on where the child is now: bind it again if it was dripped,
// move it if it is already in the list, or add it as new. Whichever path ran, its text direction
// and any pending redraw are dealt with at the end.
void UIListLayoutManager::AddComponentInternal(UIComponent* child, int index, bool disappearing) {
    UIListComponent* list = RequireList(__func__);
    if (list == nullptr || RequireChildManager(__func__) == nullptr) {
        return;
    }
    UIComponentOwner* owner = Require(list->GetChildComponentOwner(child), __func__);
    if (owner == nullptr) {
        return;
    }
    RecordDisappearing(*list, *owner, disappearing);

    if (owner->IsDrip() || owner->IsReturnedFromDrip()) {
        // The child was taken off the list, but is still in the scene. Put it back.
        if (owner->IsDrip()) {
            owner->Undrip();
        } else {
            owner->RemoveReturnedFromDripFlag();
        }
        childManager_->BoundViewToParent(*child, index, *child->GetLayoutConfig(),
                                         /*hidden=*/false);
    } else if (child->GetParent() == list) {
        const int from = childManager_->IndexOfChild(*child);
        // With four shown children, an index of -1 becomes 4. The count is taken while the child
        // itself is still among them.
        const int to = index == -1 ? GetShownChildCount() : index;  // beyond all others: at the end
        if (from != to) {
            MoveView(from, to);
        }
    } else {
        AddNewChild(*child, index);
    }
    // The layout direction may have changed while the child was off the list.
    child->ResolveRtlPropertiesIfNeeded();
    InvalidateIfPending(child);
}

void UIListLayoutManager::AddNewChild(UIComponent& child, int index) {
    childManager_->AddComponent(child, index, /*hidden=*/false);
    UIListLayoutConfig* config = GetLayoutConfig(&child);
    // The child has already been added at this point. Without a list config it stays in the list,
    // but its insets are not marked and the smooth scroller is not told about it.
    if (config == nullptr) {
        // Log texts stay as they are, and this one has always named the caller.
        LogInfo("UIListLayoutManager:%s QorDynamicCast failed", "AddComponentInternal");
        return;
    }
    config->SetInsetsDirty(true);
    if (IsSmoothScrolling()) {
        smoothScroller_->OnChildBoundToWindow(&child);
    }
}

// The target index applies to the children left after the child has been taken out. With A, B, C,
// D, moving 0 to 2 first leaves B, C, D and then gives B, C, A, D.
void UIListLayoutManager::MoveView(int from, int to) {
    // The child is fetched before it is unbound, because afterwards the same index refers to its
    // neighbour.
    if (UIComponent* child = GetShownChildOfIndex(from)) {
        UnboundViewOfIndex(from);
        BoundView(child, to);
    }
}

void UIListLayoutManager::UnboundView(UIComponent* child) {
    // A child that is not shown has index -1 and is left alone.
    if (const int index = IndexOfShownChild(child); index >= 0) {
        UnboundViewOfIndex(index);
    }
}

void UIListLayoutManager::UnboundViewOfIndex(int index) {
    if (UIChildManager* children = RequireChildManager(__func__)) {
        children->UnboundViewFromParent(index);
    }
}

void UIListLayoutManager::BoundView(UIComponent* child, int index) {
    BoundView(child, index, GetLayoutConfig(child));
}

// Binds a child that was unbound before, such as by MoveView. It does not clear the drip state or
// draw a pending change, so a dripped child has to come back through AddComponent.
void UIListLayoutManager::BoundView(UIComponent* child, int index, UIListLayoutConfig* config) {
    UIListComponent* list = RequireList(__func__);
    if (list == nullptr || RequireChildManager(__func__) == nullptr) {
        return;
    }
    UIComponentOwner* owner = Require(OwnerOf(child), __func__);
    if (owner == nullptr) {
        return;
    }
    RecordDisappearing(*list, *owner, /*disappearing=*/false);
    // A null config falls back to the one the child already has. A removed item is bound as
    // hidden, so that it does not count as a normal shown child.
    childManager_->BoundViewToParent(*child, index,
                                     config != nullptr ? *config : *child->GetLayoutConfig(),
                                     /*hidden=*/owner->IsRemoved());
}

void UIListLayoutManager::RemoveUnboundView(UIComponent* child) {
    if (UIListComponent* list = RequireList(__func__)) {
        list->RemoveUnboundedComponent(child, /*animate=*/false);
    }
}

// Once the flag is set, position search, drip and recycling in this class pass over the child, so
// the code that set it is responsible for the child until StopIgnoringChildView. Null, or a child
// that is not in this list, is left unchanged.
void UIListLayoutManager::IgnoreChildView(UIComponent* child) {
    UIListComponent* list = RequireList(__func__);
    if (list == nullptr || child == nullptr || child->GetParent() != list ||
        list->IndexOfChild(child) < 0) {
        return;
    }
    if (UIComponentOwner* owner = Require(OwnerOf(child), __func__)) {
        owner->AddFlags(UIComponentOwner::IGNORE);
        // The records for layout animations are dropped too, since the list no longer manages this
        // item.
        list->GetViewInfoManager()->RemoveComponentOwner(owner);
    }
}

void UIListLayoutManager::StopIgnoringChildView(UIComponent* child) {
    if (UIComponentOwner* owner = Require(OwnerOf(child), __func__)) {
        owner->Reset();
        // INVALID is added after Reset so that the reset cannot wipe it. The item then has to be
        // bound to its data again before use.
        owner->AddFlags(UIComponentOwner::INVALID);
    }
}

void UIListLayoutManager::EndAnimation(UIComponent* child) {
    UIListComponent* list = RequireList(__func__);
    UIItemAnimation* animation = list != nullptr ? list->GetItemAnimation() : nullptr;
    if (animation == nullptr) {
        return;
    }
    if (UIComponentOwner* owner = Require(OwnerOf(child), __func__)) {
        animation->EndAnimation(*owner);
    }
}

// Returns -1 for a null child or a missing child manager, without logging. Callers test for an
// index of at least 0.
int UIListLayoutManager::IndexOfShownChild(const UIComponent* child) const {
    return child != nullptr && childManager_ != nullptr ? childManager_->IndexOfChild(*child) : -1;
}

// Removing and recycling children. ----------------------------------------------------------------

void UIListLayoutManager::RemoveView(UIComponent* child) {
    if (RequireChildManager(__func__) != nullptr && child != nullptr) {
        childManager_->RemoveView(*child);
    }
}

void UIListLayoutManager::RemoveViewOfIndex(int index) {
    if (RequireChildManager(__func__) != nullptr && GetShownChildOfIndex(index) != nullptr) {
        childManager_->RemoveViewOfIndex(index);
    }
}

void UIListLayoutManager::RemoveAllViews() {
    // Runs from the end because each removal shifts the later children down. Counting up with
    // three children would remove the first and the third: after index 0 goes, the old second
    // child sits at 0 and is never reached.
    for (int index = GetShownChildCount() - 1; index >= 0; --index) {
        RemoveViewOfIndex(index);
    }
}

void UIListLayoutManager::RemoveAndCacheView(UIComponent* child,
                                             const std::shared_ptr<UICachePolicy>& cachePolicy) {
    if (child == nullptr || cachePolicy == nullptr) {
        LogError("UIListLayoutManager:%s cachePolicy or child is nullptr: %p", __func__,
                 static_cast<void*>(child));
        return;
    }
    // When the policy hides an item that is being edited, the item is neither removed nor
    // recycled, so the user's input stays alive. Otherwise removal has to come first, as the
    // policy takes a view that is off the list.
    if (!cachePolicy->HideItemIfEdited(*child)) {
        RemoveView(child);
        cachePolicy->RecycleUnboundView(*child);
    }
}

void UIListLayoutManager::RemoveAndCacheViewOfIndex(
    int index, const std::shared_ptr<UICachePolicy>& cachePolicy) {
    if (!RequireCachePolicy(cachePolicy, __func__)) {
        return;
    }
    if (UIComponent* child = GetShownChildOfIndex(index)) {
        RemoveAndCacheView(child, cachePolicy);
    }
}

void UIListLayoutManager::RemoveAndCacheAllViews(
    const std::shared_ptr<UICachePolicy>& cachePolicy) {
    if (!RequireCachePolicy(cachePolicy, __func__)) {
        return;
    }
    for (int index = GetShownChildCount() - 1; index >= 0; --index) {
        UIComponent* child = GetShownChildOfIndex(index);
        const UIComponentOwner* owner = OwnerOf(child);
        // Ignored children stay in the list. A child without an owner is still removed and handed
        // to the policy.
        if (child != nullptr && (owner == nullptr || !owner->ShouldIgnore())) {
            // RemoveAndCacheView would only hide an item in which the user types.
            RemoveView(child);
            cachePolicy->RecycleUnboundView(*child);
        }
    }
}

// Either drips the child for quick reuse or removes and recycles it, as the policy decides. The
// index and the child must belong together: the list is changed by index, while the policy works
// on the child or its owner. An ignored child, or a list without a provider, is left as it is.
void UIListLayoutManager::DripOrRecycleView(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                            int index, UIComponent* child) {
    UIListComponent* list = RequireList(__func__);
    if (list == nullptr || !RequireCachePolicy(cachePolicy, __func__)) {
        return;
    }
    UIComponentOwner* owner = Require(OwnerOf(child), __func__);
    if (owner == nullptr || owner->ShouldIgnore() || list->GetProvider() == nullptr) {
        return;
    }
    if (!cachePolicy->CanBeDripped(*owner)) {
        RemoveViewOfIndex(index);
        cachePolicy->RecycleComponentOwnerInInternal(*owner);
        return;
    }
    // Unbinding keeps the child in the scene, which lets AddComponentInternal bind it again
    // without adding it anew. It happens before the policy takes the child, and the animation
    // records are told last.
    UnboundViewOfIndex(index);
    cachePolicy->DripView(*child);
    list->GetViewInfoManager()->OnViewUnbound(owner);
}

void UIListLayoutManager::UnboundAndDripView(UIComponent* child,
                                             const std::shared_ptr<UICachePolicy>& cachePolicy) {
    if (const int index = IndexOfShownChild(child); index >= 0) {
        DripOrRecycleView(cachePolicy, index, child);
    }
}

void UIListLayoutManager::UnboundAndDripViewAt(int index,
                                               const std::shared_ptr<UICachePolicy>& cachePolicy) {
    DripOrRecycleView(cachePolicy, index, GetShownChildOfIndex(index));
}

void UIListLayoutManager::UnboundAndDripBoundViews(
    const std::shared_ptr<UICachePolicy>& cachePolicy) {
    // Both outcomes take the child out of the shown ones, so the loop goes backwards to keep the
    // lower indices valid. Ignored children stay and are simply passed.
    for (int index = GetShownChildCount() - 1; index >= 0; --index) {
        UnboundAndDripViewAt(index, cachePolicy);
    }
}

void UIListLayoutManager::RemoveAndCacheDripInt(const std::shared_ptr<UICachePolicy>& cachePolicy) {
    if (RequireList(__func__) == nullptr || !RequireCachePolicy(cachePolicy, __func__)) {
        return;
    }
    // The change drip list holds the old owners of changed items. Some are left if a change was
    // reported too late to be animated.
    UICachePolicy::OwnerLinks drip = cachePolicy->GetChangeDripList();
    std::ranges::copy(cachePolicy->GetDripList(), std::back_inserter(drip));
    for (auto owner = drip.rbegin(); owner != drip.rend(); ++owner) {
        if (*owner && !(*owner)->ShouldIgnore()) {
            RecycleDripped(**owner, *cachePolicy);
        }
    }
    cachePolicy->ClearDrip();
    // The test uses the copy, which ClearDrip does not empty. A redraw is therefore requested
    // whenever something was dripped, even if the loop skipped it.
    if (!drip.empty() && list_) {
        list_->Invalidate();
    }
}

// Finishes off one owner that the layout did not take back. The order matters: block recycling,
// take the view out of the scene, end its animation, allow recycling, and only then recycle.
void UIListLayoutManager::RecycleDripped(UIComponentOwner& owner, UICachePolicy& cachePolicy) {
    UIComponent* item = owner.GetItemView();
    // An item being edited is left before its flags are touched, so it is neither taken out of the
    // scene nor recycled.
    if (item != nullptr && cachePolicy.HideItemIfEdited(*item)) {
        return;
    }
    // When an animation ends, the list recycles the owner if it is recyclable. Prevent that here:
    // the owner is recycled below, and must not be recycled twice.
    owner.SetIsRecyclable(false);
    // A view that is only unbound for the moment is still in the scene, so it is removed for good
    // before its owner is reused.
    if (owner.IsTmpUnbound()) {
        RemoveUnboundView(item);
    }
    EndAnimation(item);
    // Restored only after the animation has ended, and before the policy receives the view, so
    // that the owner arrives there as recyclable.
    owner.SetIsRecyclable(true);
    if (item != nullptr) {
        cachePolicy.QuickRecycleyDripView(*item);
    }
}

}  // namespace KIVO::QOR
