// Measuring a list, and the three steps of its layout pass.
//
// The application is called all along the way, and may take the provider or the layout manager
// away: a step then stops where it is.

#include <algorithm>
#include <utility>

#include "qor/component/layout_axis.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

/// A component is given the specs of its content; a layout manager counts the paddings itself.
uint32_t WithPadding(uint32_t spec, int padding) {
    // With all bits set, GetSize gives the largest size a spec can hold. The sum is formed in 64
    // bits and capped to that, so a huge spec plus a padding cannot overflow.
    constexpr int64_t MAX_SIZE = GetSize(~0u);
    const int size = static_cast<int>(std::min(int64_t{GetSize(spec)} + padding, MAX_SIZE));
    // A spec of EXACTLY 100 with a padding of 30 becomes EXACTLY 130. An unspecified one sets no
    // limit that could be widened, and stays as it is.
    return GetMode(spec) == UNSPECIFIED ? spec : Make(size, GetMode(spec));
}

uint32_t Exactly(int size) {
    return Make(std::max(size, 0), EXACTLY);
}

// The minimum covers the content alone, so the padding is added before the spec has its say: 25 of
// content and 15 of padding offer 40. The sum saturates instead of overflowing.
int ChooseEmptySize(uint32_t spec, int padding, int minContent) {
    return UIListLayoutManager::ChooseSize(spec, padding,
                                           SaturatedInt(int64_t{minContent} + padding));
}

}  // namespace

// The provider's updates. -------------------------------------------------------------------------

void UIListComponent::InitUpdateManager() {
    // The callbacks translate each update into new positions or flags of the owners, and note its
    // kind in `changes_`. Step 1 reads these notes to choose the animations, then clears them.
    updateManager_->RegisterCallback({
        .findComponentOwner = [this](int position) -> UIComponentOwner* {
            UIComponentOwner* owner = FindComponentOwnerForPosition(position, true);
            const UIComponent* view = owner != nullptr ? owner->GetItemView() : nullptr;
            // A hidden child stays only for its animation, so the update manager is told that the
            // position has no owner.
            return view != nullptr && !childManager_->IsHidden(*view) ? owner : nullptr;
        },
        .removeInvisibleOffsetPositions =
            [this](int start, int count) {
                changes_.itemsAddedOrRemoved = true;
                // The count adds up over several removals until step 2 sets it back to 0. Unlike
                // the next callback, this one also applies the shift to the pre-layout.
                uiState_->SetDeletedNotLaidItemCountSincePreviousLayout(SaturatedInt(
                    int64_t{uiState_->GetDeletedNotLaidItemCountSincePreviousLayout()} + count));
                OffsetPositionRecordsForRemove(start, count, true);
            },
        .removeLaidOutOrNewViewPositions =
            [this](int start, int count) {
                changes_.itemsAddedOrRemoved = true;
                OffsetPositionRecordsForRemove(start, count, false);
            },
        .markComponentOwnersUpdated =
            [this](int start, int count, int64_t crabId) {
                changes_.itemsChanged = true;
                ViewRangeUpdate(start, count, crabId);
            },
        .onForwarded = [this](const UIUpdateAc& op, auto /*pass*/) { ForwardUpdate(op); },
        .offsetPositionsForAdd =
            [this](int start, int count) {
                changes_.itemsAddedOrRemoved = true;
                OffsetPositionRecordsForInsert(start, count);
            },
        .offsetPositionsForMove =
            [this](int from, int to) {
                changes_.itemsAddedOrRemoved = true;
                OffsetPositionRecordsForMove(from, to);
            },
    });
}

void UIListComponent::ConsumePendingUpdateOperations() {
    // During a layout or scroll the updates stay queued. The end of the outermost bracket looks
    // for them again, see RequestLayoutForLateChanges.
    if (IsCalculatingLayout() || !HasPendingProviderUpdates()) {
        return;
    }
    // The inverted mask asks for updates of any type but UPDATE. One insertion, removal or move is
    // enough to need a full pass, as is a list that has not been laid out yet.
    const bool onlyChanges = pass_.firstLayoutComplete && !changes_.entirely &&
                             !updateManager_->HasAnyUpdatesForTypes(~uint32_t{UIUpdateAc::UPDATE});
    if (!onlyChanges) {
        ForwardListLayout();
        return;
    }
    // Changes need a pass only when they touch an item that is shown.
    LayoutOrScrollScope scope(*this);
    // From here on, layout requests are only noted. If one is still noted when the scope ends, the
    // pass runs there.
    scope.PerformLayoutAtEnd();
    updateManager_->PreProcess();
    // Preprocessing has led to a layout request, so the pass at the end of the scope does the
    // rest.
    if (requests_.deferred) {
        return;
    }
    // With items 0 to 4 shown, a change of item 30 flags no shown owner and ends without a pass,
    // while a change of item 2 starts one.
    if (HasUpdatedView()) {
        ForwardListLayout();
    } else {
        updateManager_->ConsumePostponedUpdates();
    }
}

// Measuring. --------------------------------------------------------------------------------------

void UIListComponent::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    const Vector2<uint32_t> specs(WithPadding(widthSpec, GetHPadding()),
                                  WithPadding(heightSpec, GetVPadding()));
    if (!uiListLayout_) {
        DefaultOnMeasureContent(specs.x, specs.y);
        return;
    }
    uiListLayout_->OnMeasure(cachePolicy_, uiState_, specs.x, specs.y);
    // With two exact specs the size is known without placing an item. The flag tells
    // ForwardListLayout that `measuredSize` was not renewed by this measuring.
    pass_.measureSkipped =
        MeasureSpec::GetMode(specs.x) == EXACTLY && MeasureSpec::GetMode(specs.y) == EXACTLY;
    if (pass_.measureSkipped || !provider_) {
        return;
    }

    // The tree may measure a list several times before it lays it out. Step 1 runs only for the
    // first of these; the later ones continue the same pass with step 2.
    if (uiState_->GetLayoutStateStep() == UIState::STATE_START) {
        ForwardMeasureLayoutStep1();
    }
    if (!MeasureByLayout(specs, specs)) {
        return;
    }
    // The second round places the items for the size found by the first, but the original specs
    // still decide the final size. Under a limit of 90, three items of 20 give 60, and are then
    // placed again for exactly 60.
    if (uiListLayout_->ShouldMeasureTwice() &&
        !MeasureByLayout({Exactly(GetMeasuredWidth()), Exactly(GetMeasuredHeight())}, specs)) {
        return;
    }
    pass_.measuredSize = {GetMeasuredWidth(), GetMeasuredHeight()};
}

bool UIListComponent::MeasureByLayout(Vector2<uint32_t> layoutSpecs,
                                      Vector2<uint32_t> measureSpecs) {
    // Checked on each call, because step 1 or the previous round may have cost the list its
    // provider or manager.
    if (!CanLayOut()) {
        return false;
    }
    uiListLayout_->SetMeasureSpecs(layoutSpecs.x, layoutSpecs.y);
    // Tells the manager that this layout only looks for a size. ForwardListLayout turns it off
    // again before the final layout.
    uiState_->SetListMeasuring(true);
    ForwardMeasureLayoutStep2();
    if (!uiListLayout_) {
        return false;
    }
    uiListLayout_->SetMeasuredDimensionFromChildren(measureSpecs.x, measureSpecs.y);
    return true;
}

void UIListComponent::DefaultOnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    SetMeasuredDimension(ChooseEmptySize(widthSpec, GetHPadding(), GetSuggestedMinimumWidth()),
                         ChooseEmptySize(heightSpec, GetVPadding(), GetSuggestedMinimumHeight()));
}

// Layout and drawing. -----------------------------------------------------------------------------

void UIListComponent::OnLayout(const RectT<int>& rect) {
    OnLayout(rect, 0, 0);
}

void UIListComponent::OnLayout(const RectT<int>& rect, size_t /*first*/, size_t /*last*/) {
    UIComponent::OnLayout(rect);
    viewport_->SetRect(GetContentRect());
    GetContentLayerGroup().SetRect({-GetContentLeft(), -GetContentTop(), GetWidth(), GetHeight()});

    CheckCanvasLayer();
    ForwardListLayout();
    // Set after the pass, so that the first pass animates nothing: all its items would be new.
    pass_.firstLayoutComplete = true;
}

void UIListComponent::OnDraw() {
    CheckCanvasLayer();
    ShowScrollBars();
    UIComponentContainer::OnDraw();
}

// Runs the steps that measuring has left over: all three if the pass is at its start, otherwise
// step 3, preceded by another step 2 if the places found while measuring no longer hold.
void UIListComponent::ForwardListLayout() {
    if (!CanLayOut()) {
        return;
    }
    uiState_->SetListMeasuring(false);
    const Vector2<int> size(GetWidth(), GetHeight());
    // The exchange comes first, so the flag is cleared whatever the sizes are. `measuredSize` then
    // still dates from the last measuring that placed items.
    const bool sizeChanged =
        std::exchange(pass_.measureSkipped, false) && pass_.measuredSize != size;
    // Taken before step 1, which moves the state on.
    const bool atStart = uiState_->GetLayoutStateStep() == UIState::STATE_START;
    // Three items of 20 measured under a limit of 50 were placed for 50, and the list gets 50:
    // nothing to repeat. Under a limit of 90 they were placed for 90 but the list gets 60, so step
    // 2 runs again.
    const bool measuredForThis =
        !atStart && !sizeChanged && !updateManager_->HasUpdates() &&
        size == Vector2(uiListLayout_->GetWidth(), uiListLayout_->GetHeight());

    if (atStart) {
        ForwardMeasureLayoutStep1();
    }
    if (!uiListLayout_) {
        return;
    }
    uiListLayout_->SetMeasureSpecs(Exactly(size.x), Exactly(size.y));
    if (!measuredForThis) {
        ForwardMeasureLayoutStep2();
    }
    ForwardMeasureLayoutStep3();
    if (overscroll_ != Vector2<int>()) {
        // The list is pulled out once more, so that new items fill the gap as far as they reach.
        ShiftByOverscroll(true);
        // The value is taken out before the items move, so that `overscroll_` afterwards holds
        // only what moving them has left there. The bounce gets both values, along the axis that
        // was pulled.
        const Vector2<int> over = std::exchange(overscroll_, {});
        MoveItems(over);
        const LayoutAxis axis(over.x == 0);
        ForwardBounceBack(axis.Of(over), axis.Of(overscroll_));
    }
    if (!IsInLayout()) {
        Invalidate();  // adornments and scroll bars: only a layout of the tree is always drawn
    }
}

// Step 1. -----------------------------------------------------------------------------------------

void UIListComponent::ForwardMeasureLayoutStep1() {
    uiState_->AssertLayoutStateStep(UIState::STATE_START);
    FillSurplusListScrollValues(uiState_);
    uiState_->SetListMeasuring(false);

    // Requests made during the step are noted and then dropped, since the rest of the pass serves
    // them. The same holds for the scopes of the other steps.
    const LayoutOrScrollScope scope(*this);
    viewInfoManager_->Clear();
    ProcessProviderUpdatesAndSetAnimationFlags();
    if (!CanLayOut()) {
        return;
    }
    SaveFocusStateInfo();
    // Has to come after the updates were processed, which may set `itemsChanged`, and before the
    // next line clears it. Updates applied later set the flags again, for the next pass.
    uiState_->SetTrackOldChangeOwner(uiState_->IsOperaSimpleAnimations() && changes_.itemsChanged);
    changes_.itemsChanged = false;
    changes_.itemsAddedOrRemoved = false;
    uiState_->SetInPreLayout(uiState_->IsOperaPredictiveAnimations());
    uiState_->SetListItemCount(provider_->GetItemCount());
    // Step 3 compares this with the range after the layout.
    pass_.shownRange = FindMinMaxChildViewLayoutPositions();

    if (uiState_->IsOperaSimpleAnimations()) {
        RecordItemsBeforeLayout();
    }
    if (uiState_->IsOperaPredictiveAnimations()) {
        RunPreLayout();
    }
    // The old positions serve the pre-layout only; step 2 has to work with the new ones.
    ResetOldPosition();
    // Set while the scope is still open: its end looks for late changes only at STATE_START, and
    // would otherwise request a layout for changes that step 2 is about to apply.
    uiState_->SetLayoutStateStep(UIState::STATE_LAYOUT);
}

void UIListComponent::ProcessProviderUpdatesAndSetAnimationFlags() {
    // A change of all the data makes the queued updates meaningless, so they are discarded. The
    // manager hears of it once, but `entirely` stays set until FinishLayout because the choice of
    // animations below depends on it.
    if (changes_.entirely) {
        updateManager_->Reset();
        if (std::exchange(changes_.dispatchItemsChanged, false)) {
            uiListLayout_->OnItemsChanged(this);
        }
    }
    // A pre-layout shows the items as they were before the updates, so these are only preprocessed
    // for it. Without one they are applied at once.
    if (IsPredictiveItemAnimationsEnabled()) {
        updateManager_->PreProcess();
    } else {
        updateManager_->ConsumePendingUpdates();
    }
    if (!CanLayOut()) {
        return;
    }
    // After a change of all the data, only stable ids tell which item has gone where.
    const bool updated = changes_.itemsAddedOrRemoved || changes_.itemsChanged;
    const bool wanted = changes_.entirely
                            ? HasStableIds()
                            : updated || uiListLayout_->HasSimpleAnimationsRequestInNextLayout();
    // A removal gives simple and predictive animations. A change of all the data gives simple ones
    // with stable ids and none without. A mere request by the layout manager gives simple ones, as
    // no item comes from or goes to another position.
    const bool simple = wanted && pass_.firstLayoutComplete && itemAnimation_;
    uiState_->SetOperaSimpleAnimations(simple);
    uiState_->SetOperaPredictiveAnimations(simple && updated && !changes_.entirely &&
                                           IsPredictiveItemAnimationsEnabled());
}

bool UIListComponent::IsPredictiveItemAnimationsEnabled() const {
    return itemAnimation_ && uiListLayout_ && uiListLayout_->SupportsPredictiveItemAnimations();
}

// It shows the items that the updates bring into view at the places that they come from.
void UIListComponent::RunPreLayout() {
    SaveOldListPositions();
    // The pre-layout shows the old structure, so the flag is hidden from it and restored for step
    // 2, which has to see it.
    const bool structureChanged = uiState_->IsStructureChange();
    uiState_->SetStructureChange(false);
    LayOutChildren();
    uiState_->SetStructureChange(structureChanged);
    RecordItemsOfPreLayout();
}

void UIListComponent::SaveOldListPositions() {
    for (const UIComponent* child : children_) {
        UIComponentOwner* owner = GetChildComponentOwnerIn(child);
        if (owner == nullptr) {
            return;
        }
        if (!owner->ShouldIgnore()) {
            owner->SaveOldPosition();
        }
    }
}

void UIListComponent::ResetOldPosition() {
    for (const UIComponent* child : children_) {
        UIComponentOwner* owner = GetChildComponentOwnerIn(child);
        if (owner != nullptr && !owner->ShouldIgnore()) {
            owner->ClearOldPosition();
        }
    }
    // Owners held by the cache policy are no children, so the loop does not reach them.
    cachePolicy_->ClearOldPositions();
}

// Step 2. -----------------------------------------------------------------------------------------

void UIListComponent::LayOutChildren() {
    if (!uiListLayout_) {
        return;
    }
    // The manager would close the gap of an over-scroll: it sees the items as they will rest.
    overscroll_ = AlongScrollingAxes(overscroll_);
    ShiftByOverscroll(true);
    uiListLayout_->OnLayoutChildren(cachePolicy_, uiState_);
    // Undoes the shift, so the over-scroll stays visible until ForwardListLayout settles it after
    // step 3.
    ShiftByOverscroll(false);
}

// May run several times in a pass: for each round of measuring and once more for the layout. That
// is why it also accepts the state that it sets itself at its end.
void UIListComponent::ForwardMeasureLayoutStep2() {
    if (!CanLayOut()) {
        return;
    }
    const LayoutOrScrollScope scope(*this);
    uiState_->AssertLayoutStateStep(UIState::STATE_LAYOUT | UIState::STATE_ANIMATIONS);
    // Has to be read before the next line, which empties the queue.
    const bool reportedSinceStep1 = updateManager_->HasPendingUpdates();
    updateManager_->ConsumePendingUpdates();
    if (!provider_) {
        return;
    }
    if (reportedSinceStep1) {
        CatchUpWithLateReports();
    }
    uiState_->SetListItemCount(provider_->GetItemCount());
    // The new item count no longer includes the deleted items, so they need no separate count from
    // here on.
    uiState_->SetDeletedNotLaidItemCountSincePreviousLayout(0);
    uiState_->SetInPreLayout(false);

    LayOutChildren();
    uiState_->SetStructureChange(false);
    // The application may have taken the item animation away during the layout; step 3 then
    // records nothing for it.
    uiState_->SetOperaSimpleAnimations(uiState_->IsOperaSimpleAnimations() && itemAnimation_);
    uiState_->SetLayoutStateStep(UIState::STATE_ANIMATIONS);
}

// These updates came too late for what step 1 recorded. The pass is finished with the new data,
// and `outdated` makes the end of step 3 request another one.
void UIListComponent::CatchUpWithLateReports() {
    pass_.outdated = true;
    ResetOldPosition();
    // What an earlier layout of this pass has left in the drip list has not heard of them.
    for (const SharedDataPointer<UIComponentOwner>& owner : cachePolicy_->GetDripList()) {
        if (owner) {
            // The flags mark the owners as changed, so that their old contents are not taken for
            // current.
            owner->AddFlags(UIComponentOwner::UPDATE | UIComponentOwner::FULL_UPDATE);
        }
    }
}

// Step 3. -----------------------------------------------------------------------------------------

void UIListComponent::ForwardMeasureLayoutStep3() {
    if (!uiListLayout_) {
        return;
    }
    uiState_->AssertLayoutStateStep(UIState::STATE_ANIMATIONS);
    {
        const LayoutOrScrollScope scope(*this);
        // Set inside the scope, so that its end finds the pass complete and looks for changes that
        // came too late for it.
        uiState_->SetLayoutStateStep(UIState::STATE_START);
        if (uiState_->IsOperaSimpleAnimations()) {
            RecordItemsAfterLayout();
        }
        if (uiListLayout_) {
            uiListLayout_->RemoveAndCacheDripInt(cachePolicy_);
        }
        FinishLayout();
    }
    viewInfoManager_->Clear();
    // Items may come into view or leave it without a scroll, which is reported as one by (0, 0).
    // The first pass of a filled list goes from {-1, -1} to, say, {0, 4}.
    if (FindMinMaxChildViewLayoutPositions() != pass_.shownRange) {
        ForwardListOnScrolled(0, 0);
    }
    // Focus is restored last, when the items are in place and the scope has ended.
    RecoverViewFocusFromState();
    ClearFocusInfo();
}

void UIListComponent::FinishLayout() {
    uiState_->SetPreviousLaidLayoutItemCount(uiState_->GetListItemCount());
    uiState_->SetOperaSimpleAnimations(false);
    uiState_->SetOperaPredictiveAnimations(false);
    // A change of all the data that came after step 1 is left for the next pass.
    changes_.entirely = changes_.dispatchItemsChanged;
    cachePolicy_->ClearChangeDirp();

    UIListLayoutManager* const layout = uiListLayout_.Get();
    if (layout == nullptr) {
        return;
    }
    if (layout->IsPrefetchPeakInitial()) {
        layout->SetPrefetchPeak(0, false);
        cachePolicy_->UpdateCachedPuddle();
    }
    // A request holds for one pass. Step 1 has used it, and leaving it set would animate the next
    // pass too.
    layout->ClearSimpleAnimationsRequestInNextLayout();
    layout->OnLayoutFinished(uiState_);
}

UIListComponent::PositionRange UIListComponent::FindMinMaxChildViewLayoutPositions() const {
    const int count = childManager_->GetShownChildCount();
    if (count == 0) {
        return {-1, -1};
    }
    // If all shown items are ignored, this inverted range is returned unchanged. It differs from
    // the {-1, -1} of a list without shown items.
    PositionRange range{INT_MAX, INT_MIN};
    for (int i = 0; i < count; ++i) {
        const UIComponentOwner* owner = GetShownOwner(i);
        if (owner != nullptr && !owner->ShouldIgnore()) {
            range.min = std::min(range.min, owner->GetLayoutPosition());
            range.max = std::max(range.max, owner->GetLayoutPosition());
        }
    }
    return range;
}

}  // namespace KIVO::QOR
