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

/// The layout pass of a list: the requests for it, the provider's reports that it applies, and its
/// three steps. 1 applies the reports and notes where the items are, 2 lays them out, 3 animates
/// them. UIListComponent documents the functions that it forwards here.
class UIListPass {
public:
    UIListPass(UIListComponent& list, UIListParts& parts);
    ~UIListPass();

    // Requests. -----------------------------------------------------------------------------------

    /// Call first in each request. True when the request has to wait; it is noted then.
    bool DeferRequestIfNeeded();
    bool IsRequestDeferred() const { return requests_.deferred; }
    void SetRequestDeferred(bool deferred) { requests_.deferred = deferred; }
    bool IsSuppressed() const { return requests_.frozen; }
    void SetSuppressed(bool suppressed) { requests_.frozen = suppressed; }
    /// Requests made during a pass are dropped. This one is remembered, and made when the pass
    /// ends.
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

    void OnWindowBound();
    bool IsFirstLayoutComplete() const { return firstLayoutComplete_; }
    /// For a list with a layout manager. The specs include the paddings.
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec);
    void ForwardListLayout();
    void CompleteFirstLayout();
    UIListFocusKeeper& GetFocusKeeper() { return focusKeeper_; }
    const UIListFocusKeeper& GetFocusKeeper() const { return focusKeeper_; }

    void RecordAnimationInfoIfBouncedHiddenView(UIComponentOwner* owner,
                                                std::shared_ptr<ItemOwnerInfo> info);

private:
    void InitUpdateManager();
    /// Behind this one; -1 without any.
    int FindNextShownPosition(int position) const;
    /// Whether one has asked for a layout since its last one.
    bool IsAnyItemOutdated() const;
    /// A request that was dropped may have been the only one for what changed meanwhile.
    void RequestLayoutForLateChanges();

    bool CanLayOut() const;
    void ForwardMeasureLayoutStep1();
    void ForwardMeasureLayoutStep2();
    void ForwardMeasureLayoutStep3();
    void LayOutChildren();
    /// Step 2 under these specs, for the size of the items. False when the pass cannot go on.
    bool MeasureByLayout(Vector2<uint32_t> layoutSpecs, Vector2<uint32_t> measureSpecs);
    void ProcessProviderUpdatesAndSetAnimationFlags();
    bool IsPredictiveItemAnimationsEnabled() const;
    void RunPreLayout();
    void SaveOldListPositions();
    void ResetOldPosition();
    /// For step 2, which has applied reports that came after step 1.
    void CatchUpWithLateReports();
    /// Leaves state, caches and layout manager ready for the next pass.
    void FinishLayout();

    /// The least and the greatest layout position of the shown items; -1 without any.
    struct PositionRange {
        int min = 0;
        int max = 0;
        bool operator==(const PositionRange&) const = default;
    };
    PositionRange FindMinMaxChildViewLayoutPositions() const;

    /// Note where the shown items are: before the pass, after its pre-layout, and after the layout.
    void RecordItemsBeforeLayout();
    void RecordItemsOfPreLayout();
    void RecordItemsAfterLayout();
    /// Pairs a changed item's new owner with its old one: the item's id, or else its position.
    int64_t GetChangedOwnerKey(const UIComponentOwner& owner) const;
    void RecordIfChanged(UIComponentOwner& owner);
    void RecordOrAnimateChange(UIComponentOwner& owner);
    void OwnerMissingPreInfoForChangeError(int64_t key, const UIComponentOwner& owner) const;

    UIListComponent& list_;
    UIListParts& parts_;
    UIListFocusKeeper focusKeeper_;
    const std::shared_ptr<UIProcessCallback> processCallback_;

    struct Requests {
        int interceptDepth = 0;
        bool frozen = false;
        bool deferred = false;  // one came while they were intercepted or frozen
    } requests_;

    /// What has happened to the data.
    struct DataChanges {
        // Until step 1 of the next pass.
        bool itemsChanged = false;
        bool itemsAddedOrRemoved = false;
        // Until its end.
        bool entirely = false;
        bool dispatchItemsChanged = false;  // the layout manager is to hear of that
    } changes_;

    int layoutOrScrollDepth_ = 0;
    bool firstLayoutComplete_ = false;
    bool needsAnotherPass_ = false;  // reports or another manager came in the middle of a pass
    // What measuring leaves for the layout.
    bool measureSkipped_ = false;  // both specs were exact
    Vector2<int> measuredSize_;    // when they last were not
    PositionRange shownRange_;     // before the pass
};

}  // namespace KIVO::QOR
