#pragma once

#include <cstdint>
#include <memory>

#include "qor/list/animation/item_owner_info.h"
#include "qor/list/ui_list_focus_keeper.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;
class UIProcessCallback;
struct UIListParts;

/// Runs the layout passes of a list. A pass has three steps:
///
/// 1. Apply the provider's reports. If the changes are to be animated, record where the items are.
///    A *pre-layout* may follow, which finds out from where items will come into view.
/// 2. Have the layout manager lay out the items.
/// 3. Start the animations, recycle the items that were not placed again, and give the focus back.
///
/// When the tree is laid out, OnMeasure runs the steps 1 and 2 if the size of the list depends on
/// its items. ForwardListLayout runs the steps that are left. ConsumePendingUpdateOperations runs a
/// pass without a layout of the tree.
///
/// Layout requests that come during a pass are dropped. If something has changed meanwhile, the end
/// of the pass requests another one.
///
/// UIListComponent documents the functions that it forwards here.
class UIListPass {
public:
    UIListPass(UIListComponent& list, UIListParts& parts);
    ~UIListPass();

    // Requests. -----------------------------------------------------------------------------------

    /// Called for each layout request of the list. Returns true and notes the request if it has to
    /// wait, because requests are intercepted or the layout is suppressed.
    bool DeferRequestIfNeeded();
    bool IsRequestDeferred() const { return requests_.deferred; }
    void SetRequestDeferred(bool deferred) { requests_.deferred = deferred; }
    bool IsSuppressed() const { return requests_.suppressed; }
    void SetSuppressed(bool suppressed) { requests_.suppressed = suppressed; }
    /// Has the end of the running pass or scroll step request a layout. A normal request would be
    /// dropped then. Does nothing at other times.
    void RequestAnotherPass();

    void StartInterceptRequestListLayout();
    void StopInterceptRequestListLayout(bool performLayoutChildren);
    void OnEnterListLayoutOrScroll() { ++layoutOrScrollDepth_; }
    void OnExitListLayoutOrScroll();
    bool IsCalculatingLayout() const { return layoutOrScrollDepth_ > 0; }

    // The provider's reports. ---------------------------------------------------------------------

    void OnAllDataChanged(bool forwardItemsChanged);
    bool IsProviderChangedEntirely() const { return changes_.entirely; }
    bool HasPendingProviderUpdates() const;
    void ConsumePendingUpdateOperations();

    // The pass. -----------------------------------------------------------------------------------

    /// Called when the list has been attached to a window.
    void OnWindowBound();
    bool IsFirstLayoutComplete() const { return firstLayoutComplete_; }
    /// Measures the list, which must have a layout manager. The specs include the paddings.
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec);
    /// Runs the steps of the pass that OnMeasure has not run.
    void ForwardListLayout();
    /// Called at the end of each layout of the list. After the first, scrolls to an item that was
    /// given the focus before.
    void CompleteFirstLayout();
    UIListFocusKeeper& GetFocusKeeper() { return focusKeeper_; }
    const UIListFocusKeeper& GetFocusKeeper() const { return focusKeeper_; }

    /// Despite its name, checks nothing. Called for an item that the layout has taken back from the
    /// hidden children. Records `info` as the rectangle of the item before the layout.
    void RecordAnimationInfoIfBouncedHiddenView(UIComponentOwner* owner,
                                                std::shared_ptr<ItemOwnerInfo> info);

private:
    void InitUpdateManager();
    /// Returns the lowest position above `position` that a shown item has, or -1.
    int FindNextShownPosition(int position) const;
    /// Returns whether a shown item needs a layout.
    bool IsAnyItemOutdated() const;
    /// Called at the end of a pass or a scroll step. Requests a layout if something has changed
    /// meanwhile, since the requests for it were dropped.
    void RequestLayoutForLateChanges();

    /// Returns whether the list has a layout manager and a provider.
    bool CanLayOut() const;
    /// Returns whether OnMeasure has laid out the items for this size of the list, so that step 2
    /// can be skipped.
    bool IsLaidOutByMeasure(const Vector2<int>& size) const;

    void RunStep1();
    void RunStep2();
    void RunStep3();

    void LayOutChildren();
    /// Runs step 2 with `layoutSpecs`, and computes the size of the list from its items and
    /// `measureSpecs`. Returns false if the list has lost its provider or its layout manager.
    bool MeasureByLayout(Vector2<uint32_t> layoutSpecs, Vector2<uint32_t> measureSpecs);
    /// Calls ApplyReports, and then SetAnimationFlags.
    void ProcessProviderUpdatesAndSetAnimationFlags();
    /// Applies the provider's reports. Those that affect a pre-layout wait until after it.
    void ApplyReports();
    /// Decides whether the pass animates its changes, and whether it has a pre-layout.
    void SetAnimationFlags();
    bool IsPredictiveItemAnimationsEnabled() const;
    /// Lays out the items as they were before the changes. Those that the changes bring into view
    /// are placed too, at the positions from which they come.
    void RunPreLayout();
    void SaveOldListPositions();
    void ResetOldPosition();
    /// Called in step 2 if it has applied reports that came after step 1.
    void CatchUpWithLateReports();
    /// Prepares the state, the caches and the layout manager for the next pass.
    void FinishLayout();

    /// The lowest and the highest layout position of the shown items. Both are -1 if there is no
    /// shown child.
    struct PositionRange {
        int min;
        int max;
        bool operator==(const PositionRange&) const = default;
    };
    PositionRange FindMinMaxChildViewLayoutPositions() const;

    /// Called before the layout. Records the rectangles of the shown items.
    void RecordItemsBeforeLayout();
    /// Called after the pre-layout. Records where these items come from.
    void RecordItemsAddedByPreLayout();
    /// Called after the layout. Records the rectangles of the shown items, and starts the
    /// animations.
    void RecordItemsAfterLayout();
    /// Returns the key by which the new owner of a changed item finds the old one: the id of the
    /// item, or without stable ids its position.
    int64_t GetChangedOwnerKey(const UIComponentOwner& owner) const;
    /// If the item has changed, records the owner as its old one.
    void RecordIfChanged(UIComponentOwner& owner);
    /// Records the rectangle of an item after the layout. If the item has changed, animates the
    /// change instead.
    void RecordOrAnimateChange(UIComponentOwner& owner);
    /// Returns whether the change of an item from its old owner to its new one can be animated.
    /// Both can be the same.
    bool CanAnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner) const;
    /// Logs that there is no rectangle from before the layout for the old owner of a changed item,
    /// and whether another item has the same key.
    void OwnerMissingPreInfoForChangeError(int64_t key, const UIComponentOwner& owner) const;

    UIListComponent& list_;
    UIListParts& parts_;
    UIListFocusKeeper focusKeeper_;
    const std::shared_ptr<UIProcessCallback> processCallback_;

    struct Requests {
        int interceptDepth = 0;
        bool suppressed = false;
        bool deferred = false;  // set if a request came while they were intercepted or suppressed
    } requests_;

    /// The changes of the data that the next steps have to consider.
    struct DataChanges {
        // Set when reports are applied, and reset in step 1.
        bool itemsChanged = false;
        bool itemsAddedOrRemoved = false;  // also set for moved items
        // Set when all data may have changed, and reset at the end of the pass.
        bool entirely = false;
        bool dispatchItemsChanged = false;  // the layout manager has to be notified of `entirely`
    } changes_;

    int layoutOrScrollDepth_ = 0;
    bool firstLayoutComplete_ = false;
    bool needsAnotherPass_ = false;    // set if reports or another manager came during a pass
    PositionRange rangeBeforePass_{};  // of the shown items; set in step 1

    /// Set by OnMeasure if both specs are exact: it lays out no items then. Reset by
    /// ForwardListLayout.
    bool measuredExactly_ = false;
    Vector2<int> measuredSize_;  // the size of the list when OnMeasure last laid out items
};

}  // namespace KIVO::QOR
