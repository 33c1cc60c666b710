#include "qor/list/recycle/ui_component_owner.h"

#include <algorithm>
#include <utility>

#include "base/numbers.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

namespace {

/// The importance that hides an item, and all in it, from the accessibility service.
constexpr int HIDDEN_IMPORTANCE = 4;

}  // namespace

UIComponentOwner::UIComponentOwner(UIComponent& itemView) : itemView_(&itemView) {}

void UIComponentOwner::Reset() {
    position_ = NO_POSITION;
    ClearSuccessor();
    ClearOldPosition();
    itemId_ = NO_ID;
    flags_ = 0;
    recyclableLockCount_ = 0;
    savedAccessibility_ = 0;
    pendingAccessibilityState_ = NO_PENDING_ACCESSIBILITY;
    ClearShadowedOwner();
    ClearShadowingOwner();
    payloads_.clear();
    if (listComponent_) {
        // Clears the link to a nested list that is no longer in the component.
        UIListComponent::ClearNestedListComponentIfNotNested(this);
    }
}

// Positions. --------------------------------------------------------------------------------------

void UIComponentOwner::SaveOldPosition() {
    if (oldPosition_ == NO_POSITION) {
        oldPosition_ = position_;
    }
}

void UIComponentOwner::ClearOldPosition() {
    oldPosition_ = NO_POSITION;
    preLayoutPosition_ = NO_POSITION;
}

void UIComponentOwner::SetPositionByOffset(int offset, bool applyToPreLayout) {
    SaveOldPosition();
    // Until a pre-layout position is set, the layout position is `position_`, which changes below.
    // So set one even if the layout position has to stay the same.
    preLayoutPosition_ = SaturatingAdd(GetLayoutPosition(), applyToPreLayout ? offset : 0);
    position_ = SaturatingAdd(position_, offset);
    if (UIListLayoutConfig* config = UIListLayoutConfig::Of(GetItemView())) {
        config->SetInsetsDirty(true);  // the space of an adornment may depend on the position
    }
}

void UIComponentOwner::ShiftSuccessor(int start, int count) {
    if (successor_ >= start) {
        // If the successor itself was removed, the item that is now at `start` takes its place.
        successor_ = std::max(start, SaturatingAdd(successor_, count));
    }
}

void UIComponentOwner::FlagRemovedAndOffsetPosition(int newPosition, int offset,
                                                    bool applyToPreLayout) {
    AddFlags(REMOVED);
    SetPositionByOffset(offset, applyToPreLayout);
    position_ = newPosition;  // only the layout position keeps the offset
}

int UIComponentOwner::GetAbsoluteProviderPosition() {
    return listComponent_ ? listComponent_->GetProviderPositionInListComponent(this) : NO_POSITION;
}

int UIComponentOwner::GetBindingProviderPosition() {
    UIProvider* const provider = listComponent_ ? listComponent_->GetProvider() : nullptr;
    if (!bindingProvider_ || provider == nullptr) {
        return NO_POSITION;
    }
    const int position = GetAbsoluteProviderPosition();
    return position != NO_POSITION
               ? provider->FindRelativeProviderPositionIn(*bindingProvider_, *this, position)
               : NO_POSITION;
}

// Recycling. --------------------------------------------------------------------------------------

void UIComponentOwner::SetIsRecyclable(bool recyclable) {
    if (!recyclable) {
        if (++recyclableLockCount_ == 1) {
            AddFlags(NOT_RECYCLABLE);
        }
    } else if (recyclableLockCount_ > 0 && --recyclableLockCount_ == 0) {
        RemoveFlags(NOT_RECYCLABLE);
    }
}

void UIComponentOwner::SetDripContainer(UICachePolicy& cachePolicy, bool inChangeDrip) {
    dripContainer_ = &cachePolicy;
    inChangeDrip_ = inChangeDrip;
}

void UIComponentOwner::ClearDripContainer() {
    dripContainer_ = {};
    inChangeDrip_ = false;
}

void UIComponentOwner::Undrip() {
    if (dripContainer_) {
        dripContainer_->UndripView(*this);
    }
}

// Payloads, which some names call crab ids or extra data. -----------------------------------------

void UIComponentOwner::AddChangeCrabId(int64_t payload) {
    if (payload == NO_PAYLOAD) {
        AddFlags(FULL_UPDATE);
    } else if (!HasAnyOfTheFlags(FULL_UPDATE)) {
        payloads_.push_back(payload);
    }
}

std::vector<int64_t> UIComponentOwner::GetUnmodifiedExtraData() const {
    return HasAnyOfTheFlags(FULL_UPDATE) ? std::vector<int64_t>() : payloads_;
}

void UIComponentOwner::ClearExtraData() {
    payloads_.clear();
    RemoveFlags(FULL_UPDATE);
}

// Links. ------------------------------------------------------------------------------------------

void UIComponentOwner::SetBindingProvider(UIProvider& provider) {
    bindingProvider_ = &provider;
}

void UIComponentOwner::SetListComponent(UIListComponent& list) {
    listComponent_ = &list;
}

bool UIComponentOwner::IsBoundToListContainer() const {
    const UIComponentContainer* const parent = itemView_ ? itemView_->GetParent() : nullptr;
    return parent != nullptr && listComponent_ && parent != listComponent_.Get();
}

void UIComponentOwner::SetNestedListContainer(UIListComponent& list) {
    nestedListContainer_ = &list;
}

// Accessibility. ----------------------------------------------------------------------------------

bool UIComponentOwner::OnHiddenStateChanged(UIListComponent& list, bool hidden) {
    if (!hidden) {
        return list.SetChildImportantForBarrierFreeInternal(this,
                                                            std::exchange(savedAccessibility_, 0));
    }
    if (pendingAccessibilityState_ != NO_PENDING_ACCESSIBILITY) {
        savedAccessibility_ = pendingAccessibilityState_;
    } else if (itemView_) {
        savedAccessibility_ = itemView_->GetAccessibility();
    }
    return list.SetChildImportantForBarrierFreeInternal(this, HIDDEN_IMPORTANCE);
}

}  // namespace KIVO::QOR
