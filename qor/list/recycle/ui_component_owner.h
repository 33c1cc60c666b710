#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UICachePolicy;
class UIComponent;
class UIListComponent;
class UIProvider;

/// An item of a list: its component, and what the list knows about it. It belongs to whoever made
/// it and owns nothing; each of its links reads null once the target is gone.
class UIComponentOwner {
public:
    static constexpr int NO_POSITION = -1;
    static constexpr int64_t NO_ID = -1;
    static constexpr int NO_VIEW_TYPE = -1;
    /// The crab id of a change without payload.
    static constexpr int64_t NO_PAYLOAD = -1;
    static constexpr int NO_PENDING_ACCESSIBILITY = -1;

    enum Flag : uint32_t {
        BOUND = 0x1,                        // the component shows the item's data
        UPDATE = 0x2,                       // the item has changed since
        INVALID = 0x4,                      // position, id and data cannot be trusted
        REMOVED = 0x8,                      // the item has left the provider's data
        NOT_RECYCLABLE = 0x10,              // see SetIsRecyclable
        RETURNED_FROM_DRIP = 0x20,          // handed out from a drip list in this pass
        FETCHED_AHEAD = 0x40,               // bound ahead of a scroll, and not shown since
        IGNORE = 0x80,                      // layout and bookkeeping skip it
        TMP_UNBOUND = 0x100,                // off the list's children, but still in the scene
        PROVIDER_POSITION_UNKNOWN = 0x200,  // counts like INVALID where positions are asked for
        FULL_UPDATE = 0x400,                // payloads do not describe the change
        MOVED = 0x800,                      // only among the change flags of item animations
        APPEARED_IN_PRE_LAYOUT = 0x1000,    // only among the change flags of item animations
        BOUNCED_FROM_HIDDEN = 0x2000,       // taken back from the hidden children by a lookup
    };

    explicit UIComponentOwner(UIComponent& itemView);
    const SelfReference<UIComponentOwner>& GetSelfReference() const { return self_; }

    UIComponent* GetItemView() const { return itemView_.Get(); }
    int64_t GetItemId() const { return itemId_; }
    void SetItemId(int64_t id) { itemId_ = id; }
    int GetItemViewType() const { return itemViewType_; }
    void SetItemViewType(int viewType) { itemViewType_ = viewType; }

    /// Forgets the item, for reuse. View type, component, provider, list and drip list stay.
    void Reset();
    std::string ToString() const { return "null"; }

    // Positions. ----------------------------------------------------------------------------------

    int GetPosition() const { return position_; }
    void SetPosition(int position) { position_ = position; }
    /// Before the current pass; NO_POSITION when it was not saved.
    int GetOldPosition() const { return oldPosition_; }
    /// What the layout manager goes by: the pre-layout position, while there is one.
    int GetLayoutPosition() const {
        return preLayoutPosition_ != NO_POSITION ? preLayoutPosition_ : position_;
    }
    void SetPreLayoutPosition(int position) { preLayoutPosition_ = position; }
    /// Only the first call of a pass counts.
    void SaveOldPosition();
    /// Forgets the old and the pre-layout position.
    void ClearOldPosition();
    /// Saves the old and the pre-layout position first.
    void SetPositionByOffset(int offset, bool applyToPreLayout);
    void FlagRemovedAndOffsetPosition(int newPosition, int offset, bool applyToPreLayout);
    /// Where the item is now that followed this one in the last layout. Still right after this one
    /// was removed or moved.
    int GetSuccessorPosition() const {
        return successor_ != NO_POSITION ? successor_ : position_ + 1;
    }
    void SaveSuccessor() { successor_ = GetSuccessorPosition(); }
    void ClearSuccessor() { successor_ = NO_POSITION; }
    /// `count` items were inserted at `start`; a negative count means removed.
    void ShiftSuccessor(int start, int count);
    /// After the updates that are still pending; NO_POSITION when the list cannot tell.
    int GetAbsoluteProviderPosition();
    /// GetAbsoluteProviderPosition, counted within the provider that bound it.
    int GetBindingProviderPosition();

    // Flags. --------------------------------------------------------------------------------------

    void AddFlags(uint32_t bits) { flags_ |= bits; }
    void RemoveFlags(uint32_t bits) { flags_ &= ~bits; }
    /// Changes the bits of `mask` alone.
    void SetFlags(uint32_t values, uint32_t mask) { flags_ = (flags_ & ~mask) | (values & mask); }
    uint32_t GetFlags() const { return flags_; }
    bool HasAnyOfTheFlags(uint32_t bits) const { return (flags_ & bits) != 0; }

    bool IsBound() const { return HasAnyOfTheFlags(BOUND); }
    bool IsUpdate() const { return HasAnyOfTheFlags(UPDATE); }
    bool IsInvalid() const { return HasAnyOfTheFlags(INVALID); }
    bool IsRemoved() const { return HasAnyOfTheFlags(REMOVED); }
    bool ShouldIgnore() const { return HasAnyOfTheFlags(IGNORE); }
    bool IsTmpUnbound() const { return HasAnyOfTheFlags(TMP_UNBOUND); }
    bool IsReturnedFromDrip() const { return HasAnyOfTheFlags(RETURNED_FROM_DRIP); }
    bool IsProviderPositionUnknown() const {
        return HasAnyOfTheFlags(PROVIDER_POSITION_UNKNOWN | INVALID);
    }
    void RemoveReturnedFromDripFlag() { RemoveFlags(RETURNED_FROM_DRIP); }
    void RemoveTmpUnboundFlag() { RemoveFlags(TMP_UNBOUND); }
    void RemoveIgnoring() { RemoveFlags(IGNORE); }

    // Recycling. ----------------------------------------------------------------------------------

    /// Calls nest: each false wants a true. A true without a false is ignored.
    void SetIsRecyclable(bool recyclable);
    bool IsRecyclable() const { return !IsKeptAsChild(); }
    bool IsKeptAsChild() const { return HasAnyOfTheFlags(NOT_RECYCLABLE); }
    /// Despite its name, returns whether the owner may be recycled.
    bool CheckTransientStatePreventRecycling() const { return IsRecyclable(); }

    void SetDripContainer(UICachePolicy& cachePolicy, bool inChangeDrip);
    void ClearDripContainer();
    /// Whether it waits in one of the two drip lists.
    bool IsDrip() const { return static_cast<bool>(dripContainer_); }
    bool GetInChangeDrip() const { return inChangeDrip_; }
    /// Leaves its drip list.
    void Undrip();

    // The payloads of the changes since the last bind. --------------------------------------------

    /// NO_PAYLOAD asks for a full update.
    void AddChangeCrabId(int64_t crabId);
    /// In the order of their coming; none while a full update is due.
    std::vector<int64_t> GetUnmodifiedExtraData() const;
    void ClearExtraData();

    // Links. --------------------------------------------------------------------------------------

    void SetBindingProvider(UIProvider& provider);
    UIProvider* GetBindingProvider() const { return bindingProvider_.Get(); }
    void ClearBindingProvider() { bindingProvider_ = {}; }

    void SetListComponent(UIListComponent& list);
    UIListComponent* GetListComponent() const { return listComponent_.Get(); }
    void ClearListComponent() { listComponent_ = {}; }
    /// Despite its name, returns whether the component is in another container than the owner's
    /// list.
    bool IsBoundToListContainer() const;

    /// A list inside the item's component.
    void SetNestedListContainer(UIListComponent& list);
    UIListComponent* GetNestedListContainer() const { return nestedListContainer_.Get(); }
    void ClearNestedListContainer() { nestedListContainer_ = {}; }

    /// On the old owner of a change animation: the one that replaces it.
    void SetShadowedOwner(UIComponentOwner& owner) { shadowedOwner_ = &owner; }
    UIComponentOwner* GetShadowedOwner() const { return shadowedOwner_.Get(); }
    void ClearShadowedOwner() { shadowedOwner_ = {}; }
    /// On the new one: the one that it replaces.
    void SetShadowingOwner(UIComponentOwner& owner) { shadowingOwner_ = &owner; }
    UIComponentOwner* GetShadowingOwner() const { return shadowingOwner_.Get(); }
    void ClearShadowingOwner() { shadowingOwner_ = {}; }

    // Accessibility. ------------------------------------------------------------------------------

    /// The importance that was asked for during a pass or a scroll step.
    void SetPendingAccessibilityState(int state) { pendingAccessibilityState_ = state; }
    int GetPendingAccessibilityState() const { return pendingAccessibilityState_; }
    /// Asks the list to hide the item from the service, or to give it back its importance. False
    /// when the list has put that off.
    bool OnHiddenStateChanged(UIListComponent& list, bool hidden);

private:
    SelfReference<UIComponentOwner> self_{this};
    SharedDataPointer<UIComponent> itemView_;
    SharedDataPointer<UIListComponent> nestedListContainer_;
    int position_ = NO_POSITION;
    int oldPosition_ = NO_POSITION;
    int64_t itemId_ = NO_ID;
    int itemViewType_ = NO_VIEW_TYPE;
    int preLayoutPosition_ = NO_POSITION;
    int successor_ = NO_POSITION;  // unless it follows from the position
    uint32_t flags_ = 0;
    std::vector<int64_t> extraData_;
    int savedAccessibility_ = 0;  // while hidden
    SharedDataPointer<UIProvider> bindingProvider_;
    SharedDataPointer<UIListComponent> listComponent_;
    SharedDataPointer<UICachePolicy> dripContainer_;
    bool inChangeDrip_ = false;
    int recyclableLockCount_ = 0;
    int pendingAccessibilityState_ = NO_PENDING_ACCESSIBILITY;
    SharedDataPointer<UIComponentOwner> shadowedOwner_;
    SharedDataPointer<UIComponentOwner> shadowingOwner_;
};

}  // namespace KIVO::QOR
