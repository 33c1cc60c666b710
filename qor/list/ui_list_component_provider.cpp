// The list and its provider: changing it, renumbering the owners for its updates, and recycling.

#include <algorithm>

#include "base/logger.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/data/ui_list_container_provider_data_observer.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

enum class Ignored { SKIPPED, INCLUDED };

/// Visits the owners of the shown and of the hidden children.
template <typename Visit>
void ForEachOwner(const UIChildManager& children, Ignored ignored, const Visit& visit) {
    for (int offset = 0; offset < children.GetAllChildCount(); ++offset) {
        UIComponentOwner* owner =
            UIListComponent::GetChildComponentOwnerIn(children.GetAllChildOfIndex(offset));
        if (owner != nullptr && (ignored == Ignored::INCLUDED || !owner->ShouldIgnore())) {
            visit(*owner);
        }
    }
}

void MarkInsetsDirty(const UIComponent* child) {
    if (UIListLayoutConfig* config = UIListLayoutConfig::Of(child)) {
        config->SetInsetsDirty(true);
    }
}

}  // namespace

// Changing the provider

void UIListComponent::SetProvider(UIProvider* provider) {
    LogInfo("UIListComponent:%s provider=%p", __func__, static_cast<void*>(provider));
    SetProviderInternal(provider, false, true);
}

void UIListComponent::SwapProvider(UIProvider* provider, bool removeAndRecycleExistingViews) {
    LogInfo("UIListComponent:%s provider=%p,removeAndRecycleExistingViews=%d", __func__,
            static_cast<void*>(provider), removeAndRecycleExistingViews);
    SetProviderInternal(provider, true, removeAndRecycleExistingViews);
}

void UIListComponent::SetProviderInternal(UIProvider* provider, bool compatibleWithPrevious,
                                          bool removeAndRecycleViews) {
    if (provider == nullptr) {
        return;
    }
    SetSuppressLayout(false);

    // 1. The last provider takes its leave, and its items go while it is still the list's.
    UIProvider* const previous = provider_.Get();
    if (previous != nullptr) {
        previous->UnregisterProviderDataObserver(*dataObserver_);
        previous->OnUnboundFromListContainer(*this);
    }
    if (!compatibleWithPrevious || removeAndRecycleViews) {
        RemoveAndCacheViews();
    }
    if (provider_ != previous) {
        return;  // one that was told of it has set another
    }
    updateManager_->Reset();

    // 2. The next one comes, and all who keep items hear of it.
    provider_ = provider;
    provider->RegisterProviderDataObserver(*dataObserver_);
    provider->OnBoundToListContainer(*this);
    if (uiListLayout_) {
        uiListLayout_->OnProviderChanged(previous, provider);
    }
    cachePolicy_->OnProviderChanged(previous, provider, compatibleWithPrevious);

    // 3. All is laid out anew.
    uiState_->SetStructureChange(true);
    RequestLayout();
    ProcessProviderDataSetCompletelyChanged(true);
}

void UIListComponent::ProcessProviderDataSetCompletelyChanged(bool forwardItemsChanged) {
    LogInfo("UIListComponent:%s forwardItemsChanged=%d", __func__, forwardItemsChanged);
    pass_.OnAllDataChanged(forwardItemsChanged);
    SetKnownViewsInvalid();
}

void UIListComponent::RemoveAndCacheViews() {
    LogInfo("UIListComponent:%s IN", __func__);
    if (itemAnimation_) {
        itemAnimation_->EndAnimations();
    }
    if (uiListLayout_) {
        uiListLayout_->RemoveAndCacheAllViews(cachePolicy_);
    }
    if (uiListLayout_) {
        uiListLayout_->RemoveAndCacheDripInt(cachePolicy_);
    }
    cachePolicy_->Clear();
}

void UIListComponent::SetKnownViewsInvalid() {
    ForEachOwner(*childManager_, Ignored::SKIPPED, [](UIComponentOwner& owner) {
        owner.AddFlags(UIComponentOwner::UPDATE | UIComponentOwner::INVALID);
    });
    SetItemDecorInsetsDirty();
    cachePolicy_->MarkCacheViewsInvalid();
}

void UIListComponent::SetItemDecorInsetsDirty() {
    for (int offset = 0; offset < childManager_->GetAllChildCount(); ++offset) {
        MarkInsetsDirty(childManager_->GetAllChildOfIndex(offset));
    }
    cachePolicy_->MarkItemDecorToInsetsDirty();
}

// Updates

bool UIListComponent::HasUpdatedView() const {
    for (int index = 0, count = childManager_->GetShownChildCount(); index < count; ++index) {
        const UIComponentOwner* owner = GetShownOwner(index);
        if (owner != nullptr && !owner->ShouldIgnore() && owner->IsUpdate()) {
            return true;
        }
    }
    return false;
}

void UIListComponent::OffsetPositionRecordsForInsert(int start, int count) {
    LogInfo("UIListComponent:%s start=%d, count=%d", __func__, start, count);
    ForEachOwner(*childManager_, Ignored::SKIPPED, [&](UIComponentOwner& owner) {
        if (owner.GetPosition() >= start) {
            owner.SetPositionByOffset(count, false);
            uiState_->SetStructureChange(true);
        }
    });
    cachePolicy_->OffsetPositionForInsert(start, count);
    RequestLayout();
}

void UIListComponent::OffsetPositionRecordsForRemove(int start, int count, bool applyToPreLayout) {
    LogInfo("UIListComponent:%s start=%d, count=%d", __func__, start, count);
    ForEachOwner(*childManager_, Ignored::SKIPPED, [&](UIComponentOwner& owner) {
        if (owner.GetPosition() < start) {
            return;
        }
        if (owner.GetPosition() - start >= count) {
            owner.SetPositionByOffset(-count, applyToPreLayout);
        } else {
            owner.FlagRemovedAndOffsetPosition(start - 1, -count, applyToPreLayout);
        }
        uiState_->SetStructureChange(true);
    });
    RequestLayout();
    cachePolicy_->OffsetPositionForRemove(start, count, applyToPreLayout);
}

void UIListComponent::OffsetPositionRecordsForMove(int from, int to) {
    LogInfo("UIListComponent:%s from=%d, to=%d", __func__, from, to);
    const int shift = to > from ? -1 : 1;  // of the items that it passes
    ForEachOwner(*childManager_, Ignored::INCLUDED, [&](UIComponentOwner& owner) {
        const int position = owner.GetPosition();
        if (position >= std::min(from, to) && position <= std::max(from, to)) {
            owner.SetPositionByOffset(position == from ? to - from : shift, false);
            uiState_->SetStructureChange(true);
        }
    });
    cachePolicy_->OffsetPositionForMove(from, to);
    RequestLayout();
}

void UIListComponent::ViewRangeUpdate(int start, int count, int64_t crabId) {
    LogInfo("UIListComponent:%s start=%d, count=%d", __func__, start, count);
    ForEachOwner(*childManager_, Ignored::SKIPPED, [&](UIComponentOwner& owner) {
        if (owner.GetPosition() >= start && owner.GetPosition() - start < count) {
            owner.AddFlags(UIComponentOwner::UPDATE);
            owner.AddChangeCrabId(crabId);
            MarkInsetsDirty(owner.GetItemView());
        }
    });
    cachePolicy_->UpdateViewRange(start, count);
}

void UIListComponent::ForwardUpdate(const UIUpdateAc& op) {
    if (!uiListLayout_) {
        return;
    }
    switch (op.cmd) {
        case UIUpdateAc::ADD:
            return uiListLayout_->OnItemsAdded(this, op.positionStart, op.itemCount);
        case UIUpdateAc::REMOVE:
            return uiListLayout_->OnItemsRemoved(this, op.positionStart, op.itemCount);
        case UIUpdateAc::UPDATE:
            return uiListLayout_->OnItemsUpdated(this, op.positionStart, op.itemCount, op.crabId);
        case UIUpdateAc::MOVE:
            return uiListLayout_->OnItemsMoved(this, op.positionStart, op.itemCount);
    }
}

// Recycling

void UIListComponent::SetListCachedPool(UIListComponentPool* pool) {
    LogInfo("UIListComponent:%s pool=%p", __func__, static_cast<void*>(pool));
    if (pool != nullptr) {
        cachePolicy_->SetListCachedPool(pool);
    }
}

UIListComponentPool* UIListComponent::GetListCachedPool() const {
    return cachePolicy_->GetListCachedPool();
}

void UIListComponent::SetChildCacheSize(int size) {
    LogInfo("UIListComponent:%s size=%d", __func__, size);
    cachePolicy_->SetChildCacheSize(size);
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
    return owner == nullptr || !itemAnimation_ ||
           itemAnimation_->CanReuseUpdatedComponentOwner(*owner, owner->GetUnmodifiedExtraData());
}

}  // namespace KIVO::QOR
