#pragma once

#include <cstdint>

namespace KIVO::QOR {

class UIProvider;

/// What a layout pass of a list tells those who work for it. Each list has one.
class UIState {
public:
    /// The step that comes next. Bits, so that a mask can name several.
    enum LayoutStep : int { STATE_START = 1, STATE_LAYOUT = 2, STATE_ANIMATIONS = 4 };

    // The pass. -----------------------------------------------------------------------------------

    int GetLayoutStateStep() const { return layoutStateStep_; }
    void SetLayoutStateStep(int step) { layoutStateStep_ = step; }
    /// Despite its name, only writes to the log if the step is none of these.
    void AssertLayoutStateStep(int accepted) const;
    /// The items are laid out as they were before the updates, to see where animations begin.
    bool IsInPreLayout() const { return inPreLayout_; }
    void SetInPreLayout(bool inPreLayout) { inPreLayout_ = inPreLayout; }
    /// The items are laid out to find the size of the list.
    bool IsListMeasuring() const { return listMeasuring_; }
    void SetListMeasuring(bool measuring) { listMeasuring_ = measuring; }
    /// For a list in a prefetched item, whose items are fetched before any pass. Without a provider
    /// the item count stays.
    void PrepareForNestedPrefetch(UIProvider* provider);

    // The items. ----------------------------------------------------------------------------------

    /// How many this pass lays out: the pre-layout, as many as there were before the updates.
    int GetListItemCount() const {
        return inPreLayout_ ? previousItemCount_ - deletedNotLaidCount_ : listItemCount_;
    }
    /// The provider's count for this pass, in the pre-layout too.
    int GetProviderItemCount() const { return listItemCount_; }
    void SetListItemCount(int count) { listItemCount_ = count; }
    /// The item count of the last pass that was completed.
    int GetPreviousLaidLayoutItemCount() const { return previousItemCount_; }
    void SetPreviousLaidLayoutItemCount(int count) { previousItemCount_ = count; }
    /// How many items that were not laid out have been removed since.
    int GetDeletedNotLaidItemCountSincePreviousLayout() const { return deletedNotLaidCount_; }
    void SetDeletedNotLaidItemCountSincePreviousLayout(int count) { deletedNotLaidCount_ = count; }
    /// Whether items that are laid out have got other positions.
    bool IsStructureChange() const { return structureChange_; }
    void SetStructureChange(bool changed) { structureChange_ = changed; }

    // The item animations of this pass. -----------------------------------------------------------

    bool IsOperaSimpleAnimations() const { return simpleAnimations_; }
    void SetOperaSimpleAnimations(bool run) { simpleAnimations_ = run; }
    /// Whether the pass has a pre-layout.
    bool IsOperaPredictiveAnimations() const { return predictiveAnimations_; }
    void SetOperaPredictiveAnimations(bool run) { predictiveAnimations_ = run; }
    /// Whether the owners of changed items are noted, to be paired with their successors.
    bool IsTrackOldChangeOwner() const { return trackOldChangeOwner_; }
    void SetTrackOldChangeOwner(bool track) { trackOldChangeOwner_ = track; }

    // Scrolling. ----------------------------------------------------------------------------------

    /// Where a smooth scroll is heading; -1 without one.
    int GetTargetListScrollPosition() const { return targetPosition_; }
    void SetTargetListScrollPosition(int position) { targetPosition_ = position; }
    bool IsTargetScrollPosition() const { return targetPosition_ != -1; }
    /// How far a list that settles has still to go.
    int GetSurplusScrollHorizontal() const { return surplusHorizontal_; }
    void SetSurplusScrollHorizontal(int distance) { surplusHorizontal_ = distance; }
    int GetSurplusScrollVertical() const { return surplusVertical_; }
    void SetSurplusScrollVertical(int distance) { surplusVertical_ = distance; }

    // Who had the focus before the pass. Step 1 writes -1 for what is not known. ------------------

    int GetFocusedListItemPosition() const { return focusedItemPosition_; }
    void SetFocusedListItemPosition(int position) { focusedItemPosition_ = position; }
    int64_t GetFocusedListItemId() const { return focusedItemId_; }
    void SetFocusedListItemId(int64_t id) { focusedItemId_ = id; }
    /// The id of the component inside that item.
    int GetFocusedSubChildViewId() const { return focusedSubChildId_; }
    void SetFocusedSubChildViewId(int id) { focusedSubChildId_ = id; }

private:
    int layoutStateStep_ = STATE_START;
    bool inPreLayout_ = false;
    bool listMeasuring_ = false;

    int listItemCount_ = 0;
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
