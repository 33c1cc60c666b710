// Records where the items are before and after a layout pass, and has the changes animated.

#include <utility>

#include "base/logger.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

namespace {

using OwnerInfo = UIListComponent::OwnerInfo;

/// Returns the present rectangle of the owner, to be recorded as the one before the layout.
OwnerInfo MakeInfoBefore(UIState& state, UIComponentOwner& owner, int moreFlags) {
    const int flags = UIItemAnimation::BuildProviderChangeFlagsForAnimations(owner) | moreFlags;
    return UIItemAnimation::StorePreLayoutInformation(state, owner, flags,
                                                      owner.GetUnmodifiedExtraData());
}

}  // namespace

void UIListPass::RecordItemsBeforeLayout() {
    for (int i = 0; i < parts_.children->GetShownChildCount(); ++i) {
        UIComponentOwner* owner = parts_.GetShownOwner(i);
        // The item of an invalid owner may have moved, as after a change of all the data. Only a
        // stable id tells where it is now.
        if (owner == nullptr || owner->ShouldIgnore() ||
            (owner->IsInvalid() && !parts_.HasStableIds())) {
            continue;
        }
        parts_.records->AddToPreLayout(owner,
                                       MakeInfoBefore(*parts_.state, *owner, /*moreFlags=*/0));
        if (!owner->IsInvalid()) {
            RecordIfChanged(*owner);
        }
    }
}

void UIListPass::RecordItemsAddedByPreLayout() {
    for (int i = 0; parts_.animation && i < parts_.children->GetShownChildCount(); ++i) {
        UIComponentOwner* owner = parts_.GetShownOwner(i);
        if (owner == nullptr || owner->ShouldIgnore() || parts_.records->IsInPreLayout(owner)) {
            continue;
        }
        // A hidden child that is shown again, such as an item that was fading out, was on the
        // screen before the pass too. All others come into view.
        if (owner->HasAnyOfTheFlags(UIComponentOwner::BOUNCED_FROM_HIDDEN)) {
            RecordAnimationInfoIfBouncedHiddenView(
                owner, MakeInfoBefore(*parts_.state, *owner, /*moreFlags=*/0));
        } else {
            parts_.records->AddToAppearedInPreLayoutOwners(
                owner,
                MakeInfoBefore(*parts_.state, *owner, UIComponentOwner::APPEARED_IN_PRE_LAYOUT));
        }
    }
}

void UIListPass::RecordAnimationInfoIfBouncedHiddenView(UIComponentOwner* owner, OwnerInfo info) {
    if (owner == nullptr) {
        return;
    }
    owner->RemoveFlags(UIComponentOwner::BOUNCED_FROM_HIDDEN);
    RecordIfChanged(*owner);
    parts_.records->AddToPreLayout(owner, std::move(info));
}

void UIListPass::RecordIfChanged(UIComponentOwner& owner) {
    if (parts_.state->IsTrackOldChangeOwner() && owner.IsUpdate() && !owner.IsRemoved() &&
        !owner.ShouldIgnore()) {
        parts_.records->AddToOldChangeComponentOwner(GetChangedOwnerKey(owner), &owner);
    }
}

int64_t UIListPass::GetChangedOwnerKey(const UIComponentOwner& owner) const {
    return parts_.HasStableIds() ? owner.GetItemId() : owner.GetPosition();
}

void UIListPass::RecordItemsAfterLayout() {
    // Goes backwards, because animating a change may hide the child.
    for (int i = parts_.children->GetShownChildCount() - 1; parts_.animation && i >= 0; --i) {
        UIComponentOwner* owner = parts_.GetShownOwner(i);
        if (owner == nullptr) {
            break;  // applications may rely on it that a child that is no item ends the loop
        }
        if (!owner->ShouldIgnore()) {
            RecordOrAnimateChange(*owner);
        }
    }
    parts_.records->ProcessCallback(processCallback_);
}

void UIListPass::RecordOrAnimateChange(UIComponentOwner& owner) {
    UIViewInfoManager& records = *parts_.records;
    const int64_t key = GetChangedOwnerKey(owner);
    records.AddToPostLayout(&owner,
                            UIItemAnimation::StorePostLayoutInformation(*parts_.state, owner));
    UIComponentOwner* old = records.GetFromOldChangeOwners(key);
    if (old == nullptr || !CanAnimateChange(*old, owner)) {
        return;
    }
    const bool oldDisappearing = records.IsDisappearing(old);
    const bool newDisappearing = records.IsDisappearing(&owner);
    OwnerInfo preInfo = records.PopFromPreLayout(old);
    OwnerInfo postInfo = records.PopFromPostLayout(&owner);
    // Otherwise a new owner that was shown before the pass would be animated as disappearing.
    records.PopFromPreLayout(&owner);
    if (preInfo == nullptr) {
        OwnerMissingPreInfoForChangeError(key, owner);
        return;
    }
    list_.AnimateChange(old, &owner, std::move(preInfo), std::move(postInfo), oldDisappearing,
                        newDisappearing);
}

bool UIListPass::CanAnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner) const {
    if (oldOwner.ShouldIgnore()) {
        return false;
    }
    if (changes_.itemsAddedOrRemoved ||
        parts_.updates->HasAnyUpdatesForTypes(~uint32_t{UIUpdateAc::UPDATE})) {
        // Changes of the data have shifted items since the keys were recorded, so a key may belong
        // to another item now. The old owner disappears and the new one appears instead.
        return false;
    }
    const bool oldDisappearing = parts_.records->IsDisappearing(&oldOwner);
    if (&oldOwner == &newOwner) {
        return !oldDisappearing;  // otherwise the disappearance is animated
    }
    // If the layout shows the old owner again, the new one does not replace it.
    const UIComponent* oldComponent = oldOwner.GetItemView();
    const bool isOldShown =
        oldComponent != nullptr && parts_.children->IndexOfChild(*oldComponent) >= 0;
    return oldDisappearing || !isOldShown;
}

void UIListPass::OwnerMissingPreInfoForChangeError(int64_t key,
                                                   const UIComponentOwner& owner) const {
    for (int i = 0; i < parts_.children->GetShownChildCount(); ++i) {
        const UIComponentOwner* other = parts_.GetShownOwner(i);
        if (other == nullptr || other == &owner || GetChangedOwnerKey(*other) != key) {
            continue;
        }
        if (parts_.HasStableIds()) {
            LogError(
                "UIListComponent:%s Two different ComponentOwners have the same stableID. Stable "
                "IDs in your provider MUST BE unique and SHOULD NOT change.",
                __func__);
        } else {
            LogError(
                "UIListComponent:%s Two different ViewOweners have the same change ID. This might "
                "happen due to inconsistent Provider update events or if the LayoutManager lays "
                "out the same View multiple times.",
                __func__);
        }
    }
    LogError("UIListComponent:%s Problem while matching changed view holders with the new ones.",
             __func__);
}

}  // namespace KIVO::QOR
