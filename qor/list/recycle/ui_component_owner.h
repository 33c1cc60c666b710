#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/list/data/ui_update_ac.h"

namespace KIVO::QOR {

class UICachePolicy;
class UIComponent;
class UIListComponent;
class UIProvider;

/// The component of a list item, with its position and its state. The provider creates an owner,
/// and binds it to an item. When the list no longer shows that item, the owner waits in
/// UICachePolicy, and may be bound to another one.
///
/// Despite its name, an owner owns nothing. A link to an object that has been destroyed, even to
/// the component, is null.
class UIComponentOwner {
public:
    static constexpr int NO_POSITION = -1;
    static constexpr int64_t NO_ID = -1;
    static constexpr int NO_VIEW_TYPE = -1;
    static constexpr int NO_PENDING_ACCESSIBILITY = -1;

    enum Flag : uint32_t {
        BOUND = 0x1,                        // the component shows the data of the item
        UPDATE = 0x2,                       // the item has changed since it was bound
        INVALID = 0x4,                      // the position and the data may be wrong
        REMOVED = 0x8,                      // the item is no longer in the provider's data
        NOT_RECYCLABLE = 0x10,              // locked against recycling by SetIsRecyclable
        RETURNED_FROM_DRIP = 0x20,          // a lookup of this pass found it in a drip list
        FETCHED_AHEAD = 0x40,               // prefetched, and not shown since
        IGNORE = 0x80,                      // must not be dripped, recycled or animated
        TMP_UNBOUND = 0x100,                // no child of the list for now, but still in the scene
        PROVIDER_POSITION_UNKNOWN = 0x200,  // the position in the provider's data is not known
        FULL_UPDATE = 0x400,                // the item must be bound without payloads
        MOVED = 0x800,                      // passed to item animations, never set in an owner
        APPEARED_IN_PRE_LAYOUT = 0x1000,    // passed to item animations, never set in an owner
        BOUNCED_FROM_HIDDEN = 0x2000,       // was a hidden child until a lookup returned it
    };

    explicit UIComponentOwner(UIComponent& itemView);
    const SelfReference<UIComponentOwner>& GetSelfReference() const { return self_; }

    UIComponent* GetItemView() const { return itemView_.Get(); }
    int64_t GetItemId() const { return itemId_; }
    void SetItemId(int64_t id) { itemId_ = id; }
    int GetItemViewType() const { return itemViewType_; }
    void SetItemViewType(int viewType) { itemViewType_ = viewType; }

    /// Forgets the item, so that the owner can be bound to another one. Keeps the view type, the
    /// component, and the links to the provider, the list and the drip list.
    void Reset();
    /// Despite its name, describes nothing: always returns "null".
    std::string ToString() const { return "null"; }

    // Positions. ----------------------------------------------------------------------------------

    int GetPosition() const { return position_; }
    void SetPosition(int position) { position_ = position; }
    /// Returns the position before the current pass, or NO_POSITION if it was not saved.
    int GetOldPosition() const { return oldPosition_; }
    /// Returns the position that the layout manager uses: the pre-layout position if there is one,
    /// otherwise the present position.
    int GetLayoutPosition() const {
        return preLayoutPosition_ != NO_POSITION ? preLayoutPosition_ : position_;
    }
    void SetPreLayoutPosition(int position) { preLayoutPosition_ = position; }
    /// Saves the present position as the old one, unless one is saved already.
    void SaveOldPosition();
    /// Forgets the old and the pre-layout position.
    void ClearOldPosition();
    /// Saves the old position, and adds `offset` to the present one. The layout position changes
    /// only with `applyToPreLayout`.
    void SetPositionByOffset(int offset, bool applyToPreLayout);
    /// Marks the item as removed, and sets its position to `newPosition`. Adds `offset` only to the
    /// layout position, and only with `applyToPreLayout`.
    void FlagRemovedAndOffsetPosition(int newPosition, int offset, bool applyToPreLayout);
    /// Returns the position of the item after this one. If this one has been moved or removed since
    /// the last layout, returns the present position of the item that followed it before.
    int GetSuccessorPosition() const {
        return successor_ != NO_POSITION ? successor_ : position_ + 1;
    }
    void SaveSuccessor() { successor_ = GetSuccessorPosition(); }
    void ClearSuccessor() { successor_ = NO_POSITION; }
    /// Called when `count` items have been inserted at `start`, or removed if `count` is negative.
    void ShiftSuccessor(int start, int count);
    /// Returns the position in the present data of the provider, which the list may not show yet.
    /// NO_POSITION if it is not known, or if the item has been removed.
    int GetAbsoluteProviderPosition();
    /// Like GetAbsoluteProviderPosition, but returns NO_POSITION if another provider than that of
    /// the list has bound the owner.
    int GetBindingProviderPosition();

    // Flags. --------------------------------------------------------------------------------------

    void AddFlags(uint32_t bits) { flags_ |= bits; }
    void RemoveFlags(uint32_t bits) { flags_ &= ~bits; }
    /// Sets the bits in `mask` to those of `values`, and keeps all others.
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

    /// False locks the owner against recycling, and true removes one such lock. The owner can be
    /// recycled when all locks are removed. Ignores true if there is no lock.
    void SetIsRecyclable(bool recyclable);
    bool IsRecyclable() const { return !HasAnyOfTheFlags(NOT_RECYCLABLE); }
    /// Despite its name, returns only the opposite of IsRecyclable.
    bool IsKeptAsChild() const { return !IsRecyclable(); }
    /// Despite its name, returns the same as IsRecyclable.
    bool CheckTransientStatePreventRecycling() const { return IsRecyclable(); }

    /// Called when the cache policy puts the owner into its drip list, or with `inChangeDrip` into
    /// its change drip: the list of the old owners of changed items, which are needed to animate
    /// the change.
    void SetDripContainer(UICachePolicy& cachePolicy, bool inChangeDrip);
    /// Called when the owner leaves its drip list.
    void ClearDripContainer();
    /// Returns whether the owner is in one of the two drip lists.
    bool IsDrip() const { return static_cast<bool>(dripContainer_); }
    bool GetInChangeDrip() const { return inChangeDrip_; }
    /// Takes the owner out of its drip list.
    void Undrip();

    // The payloads of the changes since the last bind. --------------------------------------------

    /// Adds a payload, which this name calls a crab id. With NO_PAYLOAD, the item has to be bound
    /// in full, and all payloads are ignored.
    void AddChangeCrabId(int64_t payload);
    /// Returns the payloads in the order in which they were added. Empty if the item has to be
    /// bound in full.
    std::vector<int64_t> GetUnmodifiedExtraData() const;
    void ClearExtraData();
    /// Has the item bound again in full: any of its data may have changed. Call this instead of
    /// setting the flag UPDATE, which leaves the payloads of earlier changes in effect.
    void RequestFullBind() { AddFlags(UPDATE | FULL_UPDATE); }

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

    /// Sets the list in the component of the item. Its items are prefetched with this one.
    void SetNestedListContainer(UIListComponent& list);
    UIListComponent* GetNestedListContainer() const { return nestedListContainer_.Get(); }
    void ClearNestedListContainer() { nestedListContainer_ = {}; }

    // If a changed item gets a new owner, both owners are linked while the change is animated.

    /// Called on the old owner, with the new one.
    void SetShadowedOwner(UIComponentOwner& owner) { shadowedOwner_ = &owner; }
    UIComponentOwner* GetShadowedOwner() const { return shadowedOwner_.Get(); }
    void ClearShadowedOwner() { shadowedOwner_ = {}; }
    /// Called on the new owner, with the old one.
    void SetShadowingOwner(UIComponentOwner& owner) { shadowingOwner_ = &owner; }
    UIComponentOwner* GetShadowingOwner() const { return shadowingOwner_.Get(); }
    void ClearShadowingOwner() { shadowingOwner_ = {}; }

    // Accessibility. ------------------------------------------------------------------------------

    /// Stores the importance for accessibility that was requested during a pass or a scroll step.
    /// Nothing applies it to the component later.
    void SetPendingAccessibilityState(int state) { pendingAccessibilityState_ = state; }
    int GetPendingAccessibilityState() const { return pendingAccessibilityState_; }
    /// Called when the component becomes a hidden child, or is no longer one. During a pass or a
    /// scroll step, calls SetPendingAccessibilityState and returns false. At other times, only
    /// returns true.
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
    int successor_ = NO_POSITION;  // see GetSuccessorPosition; set only if the item has been moved
    uint32_t flags_ = 0;
    std::vector<int64_t> payloads_;
    int savedAccessibility_ = 0;  // the importance before the component became a hidden child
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
