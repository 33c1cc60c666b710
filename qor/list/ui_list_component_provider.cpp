// The provider of a list: replacing it, applying its reports of changed data to the owners, and
// recycling the owners.

#include <algorithm>

#include "base/logger.h"
#include "qor/component/item_gestures.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/data/ui_list_container_provider_data_observer.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

/// Returns whether the user would lose something if the item got another component: a touch, a text
/// cursor, or the scroll position of an inner list with the focus.
bool IsInUse(UIComponent& item) {
    if (IsTouchedOrPressed(item)) {
        return true;
    }
    UIComponent* focused = item.FindFocus();
    if (focused == nullptr) {
        return false;
    }
    if (focused->isCurrentViewEditable()) {
        return true;
    }
    // Look for a scrolling container around the focus: only these have a viewport.
    for (const UIComponent* inner = focused; inner != &item; inner = inner->GetParent()) {
        if (!inner->GetParent()->GetViewport(*inner).IsEmpty()) {
            return true;
        }
    }
    return false;
}

/// Has the next layout ask the adornments again how much space they need around the item.
void MarkInsetsDirty(const UIComponent* child) {
    if (UIListLayoutConfig* config = UIListLayoutConfig::Of(child)) {
        config->SetInsetsDirty(true);
    }
}

}  // namespace

// Replacing the provider. -------------------------------------------------------------------------

void UIListComponent::SetProvider(UIProvider* provider) {
    LogInfo("UIListComponent:%s provider=%p", __func__, static_cast<void*>(provider));
    SetProviderInternal(provider, /*compatibleWithPrevious=*/false, /*removeAndRecycleViews=*/true);
}

void UIListComponent::SwapProvider(UIProvider* provider, bool removeAndRecycleExistingViews) {
    LogInfo("UIListComponent:%s provider=%p,removeAndRecycleExistingViews=%d", __func__,
            static_cast<void*>(provider), removeAndRecycleExistingViews);
    SetProviderInternal(provider, /*compatibleWithPrevious=*/true, removeAndRecycleExistingViews);
}

void UIListComponent::SetProviderInternal(UIProvider* provider, bool compatibleWithPrevious,
                                          bool removeAndRecycleViews) {
    if (provider == nullptr) {
        return;
    }
    SetSuppressLayout(false);

    // 1. Detach the previous provider. It stays in `parts_` while its items are recycled, because
    // the list notifies it of that.
    UIProvider* const previous = parts_.provider.Get();
    if (previous != nullptr) {
        previous->UnregisterProviderDataObserver(*parts_.dataObserver);
        previous->OnUnboundFromListContainer(*this);
    }
    if (!compatibleWithPrevious || removeAndRecycleViews) {
        RemoveAndCacheViews();
    }
    if (parts_.provider != previous) {
        return;  // a listener has set another provider meanwhile
    }
    parts_.updates->Reset();

    // 2. Attach the new provider, and notify the parts that store items.
    parts_.provider = provider;
    provider->RegisterProviderDataObserver(*parts_.dataObserver);
    provider->OnBoundToListContainer(*this);
    if (parts_.layout) {
        parts_.layout->OnProviderChanged(previous, provider);
    }
    parts_.cachePolicy->OnProviderChanged(previous, provider, compatibleWithPrevious);

    // 3. Request a layout that binds all items again.
    parts_.state->SetStructureChange(true);
    RequestLayout();
    ProcessProviderDataSetCompletelyChanged(/*forwardItemsChanged=*/true);
}

void UIListComponent::ProcessProviderDataSetCompletelyChanged(bool forwardItemsChanged) {
    LogInfo("UIListComponent:%s forwardItemsChanged=%d", __func__, forwardItemsChanged);
    pass_.OnAllDataChanged(forwardItemsChanged);
    SetKnownViewsInvalid();
}

void UIListComponent::RemoveAndCacheViews() {
    LogInfo("UIListComponent:%s IN", __func__);
    if (parts_.animation) {
        parts_.animation->EndAnimations();
    }
    if (parts_.layout) {
        parts_.layout->RemoveAndCacheAllViews(parts_.cachePolicy);
    }
    if (parts_.layout) {  // a listener may have removed it
        parts_.layout->RemoveAndCacheDripInt(parts_.cachePolicy);
    }
    parts_.cachePolicy->Clear();
}

void UIListComponent::SetKnownViewsInvalid() {
    parts_.ForEachOwner([](UIComponentOwner& owner) {
        owner.AddFlags(UIComponentOwner::INVALID);
        owner.RequestFullBind();
    });
    SetItemDecorInsetsDirty();
    parts_.cachePolicy->MarkCacheViewsInvalid();
}

void UIListComponent::SetItemDecorInsetsDirty() {
    for (int offset = 0; offset < parts_.children->GetAllChildCount(); ++offset) {
        MarkInsetsDirty(parts_.children->GetAllChildOfIndex(offset));
    }
    parts_.cachePolicy->MarkItemDecorToInsetsDirty();
}

// Applying reports of changed data. ---------------------------------------------------------------

// The owner of a moved item also stores the position of its successor: the item that followed it
// before the move. Each report shifts both positions.

bool UIListComponent::HasUpdatedView() const {
    for (int index = 0, count = parts_.children->GetShownChildCount(); index < count; ++index) {
        const UIComponentOwner* owner = parts_.GetShownOwner(index);
        if (owner != nullptr && !owner->ShouldIgnore() && owner->IsUpdate()) {
            return true;
        }
    }
    return false;
}

void UIListComponent::OffsetPositionRecordsForInsert(int start, int count) {
    LogInfo("UIListComponent:%s start=%d, count=%d", __func__, start, count);
    parts_.ForEachOwner([&](UIComponentOwner& owner) {
        owner.ShiftSuccessor(start, count);
        if (owner.GetPosition() >= start) {
            owner.SetPositionByOffset(count, /*applyToPreLayout=*/false);
            parts_.state->SetStructureChange(true);
        }
    });
    parts_.cachePolicy->OffsetPositionForInsert(start, count);
    RequestLayout();
}

void UIListComponent::OffsetPositionRecordsForRemove(int start, int count, bool applyToPreLayout) {
    LogInfo("UIListComponent:%s start=%d, count=%d", __func__, start, count);
    parts_.ForEachOwner([&](UIComponentOwner& owner) {
        owner.ShiftSuccessor(start, -count);
        if (owner.GetPosition() < start) {
            return;
        }
        if (owner.GetPosition() - start >= count) {  // behind the removed items
            owner.SetPositionByOffset(-count, applyToPreLayout);
        } else {  // a removed item gets the position before the removed range
            owner.FlagRemovedAndOffsetPosition(/*newPosition=*/start - 1, -count, applyToPreLayout);
        }
        parts_.state->SetStructureChange(true);
    });
    RequestLayout();
    parts_.cachePolicy->OffsetPositionForRemove(start, count, applyToPreLayout);
}

void UIListComponent::OffsetPositionRecordsForMove(int from, int to) {
    LogInfo("UIListComponent:%s from=%d, to=%d", __func__, from, to);
    const int shift = to > from ? -1 : 1;  // for the items between the two positions
    const auto renumber = [&](UIComponentOwner& owner) {
        const int position = owner.GetPosition();
        if (position == from) {
            owner.SaveSuccessor();
        }
        owner.ShiftSuccessor(from, -1);
        owner.ShiftSuccessor(to, 1);
        if (position >= std::min(from, to) && position <= std::max(from, to)) {
            owner.SetPositionByOffset(position == from ? to - from : shift,
                                      /*applyToPreLayout=*/false);
            parts_.state->SetStructureChange(true);
        }
    };
    // Unlike an insertion or a removal, a move also renumbers items marked by IgnoreChildView:
    // layout managers may rely on it.
    parts_.ForEachOwner(renumber, UIListParts::Ignored::INCLUDED);
    parts_.cachePolicy->OffsetPositionForMove(from, to);
    RequestLayout();
}

void UIListComponent::ViewRangeUpdate(int start, int count, int64_t payload) {
    LogInfo("UIListComponent:%s start=%d, count=%d", __func__, start, count);
    parts_.ForEachOwner([&](UIComponentOwner& owner) {
        if (owner.GetPosition() >= start && owner.GetPosition() - start < count) {
            owner.AddFlags(UIComponentOwner::UPDATE);
            owner.AddChangeCrabId(payload);
            MarkInsetsDirty(owner.GetItemView());
        }
    });
    parts_.cachePolicy->UpdateViewRange(start, count);
}

void UIListComponent::ForwardUpdate(const UIUpdateAc& op) {
    if (!parts_.layout) {
        return;
    }
    switch (op.cmd) {
        case UIUpdateAc::ADD:
            return parts_.layout->OnItemsAdded(this, op.positionStart, op.itemCount);
        case UIUpdateAc::REMOVE:
            return parts_.layout->OnItemsRemoved(this, op.positionStart, op.itemCount);
        case UIUpdateAc::UPDATE:
            return parts_.layout->OnItemsUpdated(this, op.positionStart, op.itemCount, op.payload);
        case UIUpdateAc::MOVE:
            return parts_.layout->OnItemsMoved(this, op.positionStart, op.MoveTarget());
    }
}

// Recycling. --------------------------------------------------------------------------------------

void UIListComponent::SetListCachedPool(UIListComponentPool* pool) {
    LogInfo("UIListComponent:%s pool=%p", __func__, static_cast<void*>(pool));
    if (pool != nullptr) {
        parts_.cachePolicy->SetListCachedPool(pool);
    }
}

UIListComponentPool* UIListComponent::GetListCachedPool() const {
    return parts_.cachePolicy->GetListCachedPool();
}

void UIListComponent::SetChildCacheSize(int size) {
    LogInfo("UIListComponent:%s size=%d", __func__, size);
    parts_.cachePolicy->SetChildCacheSize(size);
}

void UIListComponent::AddCachePolicyCallback(
    const std::shared_ptr<OnCachePolicyCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        listeners_.cachePolicy.AddCallBack(callbacks->onRecycled, callbacks->id);
    }
}

void UIListComponent::RemoveCachePolicyCallback(
    const std::shared_ptr<OnCachePolicyCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        listeners_.cachePolicy.RemoveCallBack(callbacks->id);
    }
}

void UIListComponent::ForwardCachePolicyCallback(UIComponentOwner* owner) {
    LogInfo("UIListComponent:%s vo=%p", __func__, static_cast<void*>(owner));
    listeners_.cachePolicy.Call(owner);
}

bool UIListComponent::CanReuseUpdatedComponentOwner(UIComponentOwner* owner) const {
    if (owner == nullptr || !parts_.animation) {
        return true;
    }
    // An item in use keeps its owner, so its change is not animated.
    const bool isDraggedOrSwiped = itemTouchExpand_ && itemTouchExpand_->IsHandlingItem(*owner);
    UIComponent* item = owner->GetItemView();
    if (isDraggedOrSwiped || (item != nullptr && IsInUse(*item))) {
        return true;
    }
    return parts_.animation->CanReuseUpdatedComponentOwner(*owner, owner->GetUnmodifiedExtraData());
}

}  // namespace KIVO::QOR
