#pragma once

#include <cstdint>

namespace KIVO::QOR {

class UIProvider;

/// The state of a list's layout passes, for the layout manager, the adornments and the parts of the
/// list. Each list has one.
class UIState {
public:
    /// The next step of the pass. The values are bits, so that a mask can name several.
    enum LayoutStep : int { STATE_START = 1, STATE_LAYOUT = 2, STATE_ANIMATIONS = 4 };

    // The pass. -----------------------------------------------------------------------------------

    int GetLayoutStateStep() const { return layoutStateStep_; }
    void SetLayoutStateStep(int step) { layoutStateStep_ = step; }
    /// Despite its name, only writes to the log if the next step is not in the mask `accepted`.
    void AssertLayoutStateStep(int accepted) const;
    /// Returns true during a pre-layout. It lays out the items as they were before the updates, to
    /// find out where their animations start.
    bool IsInPreLayout() const { return inPreLayout_; }
    void SetInPreLayout(bool inPreLayout) { inPreLayout_ = inPreLayout; }
    /// Returns whether the items are laid out only to find the size of the list.
    bool IsListMeasuring() const { return listMeasuring_; }
    void SetListMeasuring(bool measuring) { listMeasuring_ = measuring; }
    /// Called before items of a nested list are prefetched, since no pass has prepared the state
    /// for them. Without a provider, the item count stays as it is.
    void PrepareForNestedPrefetch(UIProvider* provider);

    // The items. ----------------------------------------------------------------------------------
    //
    // There are three counts: GetProviderItemCount is that of the present data, and
    // GetPreviousLaidLayoutItemCount that of the last pass. GetListItemCount, for layouts, equals
    // the first one, except in a pre-layout, which shows the items as they were.

    /// Returns the number of items for the current layout. A pre-layout still counts the removed
    /// items that were laid out, and does not yet count the added ones.
    int GetListItemCount() const {
        return inPreLayout_ ? previousItemCount_ - deletedNotLaidCount_ : providerItemCount_;
    }
    /// Returns the provider's number of items, also in a pre-layout. SetListItemCount stores it.
    int GetProviderItemCount() const { return providerItemCount_; }
    void SetListItemCount(int count) { providerItemCount_ = count; }
    /// Returns the item count of the last completed pass.
    int GetPreviousLaidLayoutItemCount() const { return previousItemCount_; }
    void SetPreviousLaidLayoutItemCount(int count) { previousItemCount_ = count; }
    /// Returns how many items that were not laid out have been removed since the previous layout.
    int GetDeletedNotLaidItemCountSincePreviousLayout() const { return deletedNotLaidCount_; }
    void SetDeletedNotLaidItemCountSincePreviousLayout(int count) { deletedNotLaidCount_ = count; }
    /// Returns whether the provider's reports have changed the positions of laid-out items since
    /// the last layout, or all data have changed.
    bool IsStructureChange() const { return structureChange_; }
    void SetStructureChange(bool changed) { structureChange_ = changed; }

    // The item animations of this pass. -----------------------------------------------------------
    //
    // In these names, "Opera" means "run".

    /// Returns whether the pass animates its changes.
    bool IsOperaSimpleAnimations() const { return simpleAnimations_; }
    void SetOperaSimpleAnimations(bool run) { simpleAnimations_ = run; }
    /// Returns whether the pass has a pre-layout.
    bool IsOperaPredictiveAnimations() const { return predictiveAnimations_; }
    void SetOperaPredictiveAnimations(bool run) { predictiveAnimations_ = run; }
    /// Returns whether the pass records the owners of changed items, to animate the change from the
    /// old owner to the new one.
    bool IsTrackOldChangeOwner() const { return trackOldChangeOwner_; }
    void SetTrackOldChangeOwner(bool track) { trackOldChangeOwner_ = track; }

    // Scrolling. ----------------------------------------------------------------------------------

    /// Returns the position of the item to which a smooth scroll leads, or -1.
    int GetTargetListScrollPosition() const { return targetPosition_; }
    void SetTargetListScrollPosition(int position) { targetPosition_ = position; }
    /// Despite its name, returns whether there is such an item.
    bool IsTargetScrollPosition() const { return targetPosition_ != -1; }
    /// Returns the distance in pixels that a fling or a smooth scroll had left at the beginning of
    /// the pass.
    int GetSurplusScrollHorizontal() const { return surplusHorizontal_; }
    void SetSurplusScrollHorizontal(int distance) { surplusHorizontal_ = distance; }
    int GetSurplusScrollVertical() const { return surplusVertical_; }
    void SetSurplusScrollVertical(int distance) { surplusVertical_ = distance; }

    // The item that had the focus before the pass. ------------------------------------------------
    //
    // The first step of each pass sets these values, to -1 if they are not known. Before the first
    // pass they are 0.

    int GetFocusedListItemPosition() const { return focusedItemPosition_; }
    void SetFocusedListItemPosition(int position) { focusedItemPosition_ = position; }
    int64_t GetFocusedListItemId() const { return focusedItemId_; }
    void SetFocusedListItemId(int64_t id) { focusedItemId_ = id; }
    /// Returns the id of the component with the focus. If that has no id, returns the id of the
    /// nearest component around it, up to the component of the item.
    int GetFocusedSubChildViewId() const { return focusedSubChildId_; }
    void SetFocusedSubChildViewId(int id) { focusedSubChildId_ = id; }

private:
    int layoutStateStep_ = STATE_START;
    bool inPreLayout_ = false;
    bool listMeasuring_ = false;

    int providerItemCount_ = 0;
    int previousItemCount_ = 0;
    int deletedNotLaidCount_ = 0;
    bool structureChange_ = false;

    bool simpleAnimations_ = false;
    bool predictiveAnimations_ = false;
    bool trackOldChangeOwner_ = false;

    int targetPosition_ = -1;
    int surplusHorizontal_ = 0;
    int surplusVertical_ = 0;

    int focusedItemPosition_ = 0;
    int64_t focusedItemId_ = 0;
    int focusedSubChildId_ = 0;
};

}  // namespace KIVO::QOR
