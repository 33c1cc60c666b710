// The three steps of a list's layout pass, and measuring, which runs the first two.
//
// A report is the provider's message that its data have changed. UIState speaks of simple
// animations if a pass animates its changes, and of predictive ones if it also has a pre-layout.
// "Opera" means "run" there.
//
// Many of the calls below reach the application, which may remove the provider or the layout
// manager. The step then ends early.
#include "qor/list/ui_list_pass.h"

#include <algorithm>
#include <utility>

#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/scroll/ui_list_scrolling.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

using LayoutOrScrollScope = UIListComponent::LayoutOrScrollScope;

uint32_t Exactly(int size) {
    return Make(std::max(size, 0), EXACTLY);
}

}  // namespace

bool UIListPass::CanLayOut() const {
    return parts_.layout && parts_.provider;
}

void UIListPass::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    const Vector2<uint32_t> specs(widthSpec, heightSpec);
    parts_.layout->OnMeasure(parts_.cachePolicy, parts_.state, specs.x, specs.y);
    // With exact specs, the size of the list does not depend on its items. ForwardListLayout lays
    // them out.
    measuredExactly_ = GetMode(specs.x) == EXACTLY && GetMode(specs.y) == EXACTLY;
    if (measuredExactly_ || !parts_.provider) {
        return;
    }

    // The list may be measured several times before it is laid out. Only the first time begins a
    // pass.
    if (parts_.state->GetLayoutStateStep() == UIState::STATE_START) {
        RunStep1();
    }
    if (!MeasureByLayout(specs, specs)) {
        return;
    }
    if (parts_.layout->ShouldMeasureTwice()) {
        // Lay out the items again, now for the size that they have given the list.
        const Vector2<uint32_t> exactSpecs(Exactly(list_.GetMeasuredWidth()),
                                           Exactly(list_.GetMeasuredHeight()));
        if (!MeasureByLayout(exactSpecs, specs)) {
            return;
        }
    }
    measuredSize_ = {list_.GetMeasuredWidth(), list_.GetMeasuredHeight()};
}

bool UIListPass::MeasureByLayout(Vector2<uint32_t> layoutSpecs, Vector2<uint32_t> measureSpecs) {
    if (!CanLayOut()) {
        return false;
    }
    parts_.layout->SetMeasureSpecs(layoutSpecs.x, layoutSpecs.y);
    parts_.state->SetListMeasuring(true);
    RunStep2();
    if (!parts_.layout) {
        return false;
    }
    parts_.layout->SetMeasuredDimensionFromChildren(measureSpecs.x, measureSpecs.y);
    return true;
}

bool UIListPass::IsLaidOutByMeasure(const Vector2<int>& size) const {
    const bool hasBegunPass = parts_.state->GetLayoutStateStep() != UIState::STATE_START;
    const bool isForThisSize =
        size == Vector2(parts_.layout->GetWidth(), parts_.layout->GetHeight());
    // After OnMeasure has laid out the items, a parent may have measured the list again, with exact
    // specs for another size.
    const bool wasResized = measuredExactly_ && measuredSize_ != size;
    // Reports in the queue are left for the next pass, unless earlier ones have been postponed.
    return hasBegunPass && isForThisSize && !wasResized && !parts_.updates->HasUpdates();
}

void UIListPass::ForwardListLayout() {
    if (!CanLayOut()) {
        return;
    }
    parts_.state->SetListMeasuring(false);
    const Vector2<int> size(list_.GetWidth(), list_.GetHeight());
    const bool isLaidOutByMeasure = IsLaidOutByMeasure(size);
    measuredExactly_ = false;

    if (parts_.state->GetLayoutStateStep() == UIState::STATE_START) {
        RunStep1();
    }
    if (!parts_.layout) {
        return;
    }
    parts_.layout->SetMeasureSpecs(Exactly(size.x), Exactly(size.y));
    if (!isLaidOutByMeasure) {
        RunStep2();
    }
    RunStep3();
    list_.GetScrolling().RestoreScrollAfterLayout();
    if (firstLayoutComplete_) {
        list_.GetScrolling().GetDestination().ScrollToFocusIfRequested(/*immediate=*/false);
    }
    if (!list_.IsInLayout()) {
        // The adornments and the scroll bars have to be drawn again. After a layout of the tree
        // that happens anyway.
        list_.Invalidate();
    }
}

void UIListPass::CompleteFirstLayout() {
    if (!std::exchange(firstLayoutComplete_, true)) {
        // Nobody has seen the list yet, so it need not scroll smoothly.
        list_.GetScrolling().GetDestination().ScrollToFocusIfRequested(/*immediate=*/true);
    }
}

// Step 1. -----------------------------------------------------------------------------------------

void UIListPass::RunStep1() {
    parts_.state->AssertLayoutStateStep(UIState::STATE_START);
    list_.GetScrolling().FillSurplusListScrollValues(*parts_.state);
    parts_.state->SetListMeasuring(false);

    const LayoutOrScrollScope scope(list_);

    // Apply the reports, and decide whether the pass animates their changes.
    parts_.records->Clear();
    ProcessProviderUpdatesAndSetAnimationFlags();
    if (!CanLayOut()) {
        return;
    }

    // Update the hidden item in which the user types, and record which item has the focus. Step 3
    // gives the focus back.
    parts_.cachePolicy->UpdateEditedItem();
    focusKeeper_.Save();
    if (!CanLayOut()) {
        return;
    }

    // Prepare the state for the layouts of this pass.
    parts_.state->SetTrackOldChangeOwner(parts_.state->IsOperaSimpleAnimations() &&
                                         changes_.itemsChanged);
    changes_.itemsChanged = false;
    changes_.itemsAddedOrRemoved = false;
    parts_.state->SetInPreLayout(parts_.state->IsOperaPredictiveAnimations());
    parts_.state->SetListItemCount(parts_.provider->GetItemCount());
    rangeBeforePass_ = FindMinMaxChildViewLayoutPositions();

    // Record from where the items start their animations.
    if (parts_.state->IsOperaSimpleAnimations()) {
        RecordItemsBeforeLayout();
    }
    if (parts_.state->IsOperaPredictiveAnimations()) {
        RunPreLayout();
    }
    ResetOldPosition();
    parts_.state->SetLayoutStateStep(UIState::STATE_LAYOUT);
}

void UIListPass::ProcessProviderUpdatesAndSetAnimationFlags() {
    ApplyReports();
    if (CanLayOut()) {
        SetAnimationFlags();
    }
}

void UIListPass::ApplyReports() {
    if (changes_.entirely) {
        // The pass binds all items again, so drop the reports about single ones. Prefetched items
        // do not get the new positions from these reports then, so have them bound again too.
        if (parts_.updates->HasPendingUpdates()) {
            list_.SetKnownViewsInvalid();
        }
        parts_.updates->Reset();
        if (std::exchange(changes_.dispatchItemsChanged, false)) {
            parts_.layout->OnItemsChanged(&list_);
        }
    }
    // A pre-layout shows the items as they were, so PreProcess applies only the reports that do not
    // affect it.
    if (IsPredictiveItemAnimationsEnabled()) {
        parts_.updates->PreProcess();
    } else {
        parts_.updates->ConsumePendingUpdates();
    }
}

void UIListPass::SetAnimationFlags() {
    // After a change of all the data, only stable ids tell where each item is now.
    const bool updated = changes_.itemsAddedOrRemoved || changes_.itemsChanged;
    const bool wanted = changes_.entirely
                            ? parts_.HasStableIds()
                            : updated || parts_.layout->HasSimpleAnimationsRequestInNextLayout();
    // Outside a window no frame would come to run an animation.
    const bool simple =
        wanted && firstLayoutComplete_ && parts_.animation && list_.IsAttachedToWindow();
    parts_.state->SetOperaSimpleAnimations(simple);
    parts_.state->SetOperaPredictiveAnimations(simple && updated && !changes_.entirely &&
                                               IsPredictiveItemAnimationsEnabled());
}

bool UIListPass::IsPredictiveItemAnimationsEnabled() const {
    return parts_.animation && parts_.layout && parts_.layout->SupportsPredictiveItemAnimations();
}

void UIListPass::RunPreLayout() {
    SaveOldListPositions();
    // The pre-layout lays out the items as they were before their positions changed.
    const bool structureChanged = parts_.state->IsStructureChange();
    parts_.state->SetStructureChange(false);
    LayOutChildren();
    parts_.state->SetStructureChange(structureChanged);
    RecordItemsAddedByPreLayout();
}

void UIListPass::SaveOldListPositions() {
    for (int i = 0; i < parts_.children->GetAllChildCount(); ++i) {
        UIComponentOwner* owner =
            UIListComponent::GetChildComponentOwnerIn(parts_.children->GetAllChildOfIndex(i));
        if (owner == nullptr) {
            return;  // applications may rely on it that a child that is no item ends the loop
        }
        if (!owner->ShouldIgnore()) {
            owner->SaveOldPosition();
        }
    }
}

void UIListPass::ResetOldPosition() {
    parts_.ForEachOwner([](UIComponentOwner& owner) { owner.ClearOldPosition(); });
    parts_.cachePolicy->ClearOldPositions();
}

// Step 2. -----------------------------------------------------------------------------------------

void UIListPass::LayOutChildren() {
    if (!parts_.layout) {
        return;
    }
    list_.GetScrolling().GetOverscroll().LayOutAtRest(
        [this] { parts_.layout->OnLayoutChildren(parts_.cachePolicy, parts_.state); });
}

void UIListPass::RunStep2() {
    if (!CanLayOut()) {
        return;
    }
    const LayoutOrScrollScope scope(list_);
    parts_.state->AssertLayoutStateStep(UIState::STATE_LAYOUT | UIState::STATE_ANIMATIONS);
    const bool reportedSinceStep1 = parts_.updates->HasPendingUpdates();
    parts_.updates->ConsumePendingUpdates();
    if (!parts_.provider) {
        return;
    }
    if (reportedSinceStep1) {
        CatchUpWithLateReports();
    }
    parts_.state->SetListItemCount(parts_.provider->GetItemCount());
    parts_.state->SetDeletedNotLaidItemCountSincePreviousLayout(0);
    parts_.state->SetInPreLayout(false);

    LayOutChildren();
    parts_.state->SetStructureChange(false);
    parts_.state->SetOperaSimpleAnimations(parts_.state->IsOperaSimpleAnimations() &&
                                           parts_.animation);
    parts_.state->SetLayoutStateStep(UIState::STATE_ANIMATIONS);
}

void UIListPass::CatchUpWithLateReports() {
    needsAnotherPass_ = true;
    ResetOldPosition();
    // The reports have renumbered only the children. Have the items bound again that an earlier
    // layout of this pass has left in the drip list.
    for (const SharedDataPointer<UIComponentOwner>& owner : parts_.cachePolicy->GetDripList()) {
        if (owner) {
            owner->RequestFullBind();
        }
    }
}

// Step 3. -----------------------------------------------------------------------------------------

void UIListPass::RunStep3() {
    if (!parts_.layout) {
        return;
    }
    parts_.state->AssertLayoutStateStep(UIState::STATE_ANIMATIONS);
    {
        const LayoutOrScrollScope scope(list_);
        // Only in this state does the end of `scope` request a layout for late changes.
        parts_.state->SetLayoutStateStep(UIState::STATE_START);
        if (parts_.state->IsOperaSimpleAnimations()) {
            RecordItemsAfterLayout();
        }
        if (parts_.layout) {
            parts_.layout->RemoveAndCacheDripInt(parts_.cachePolicy);
        }
        FinishLayout();
    }
    parts_.records->Clear();
    focusKeeper_.Recover();
    if (FindMinMaxChildViewLayoutPositions() != rangeBeforePass_) {
        // Other items are in view now, although the scroll position is the same.
        list_.NotifyScrolled(list_.GetScrollX(), list_.GetScrollY());
    }
}

void UIListPass::FinishLayout() {
    parts_.state->SetPreviousLaidLayoutItemCount(parts_.state->GetListItemCount());
    parts_.state->SetOperaSimpleAnimations(false);
    parts_.state->SetOperaPredictiveAnimations(false);
    // Step 1 has reset dispatchItemsChanged. If it is set again, all data have changed since then,
    // which is left for the next pass.
    changes_.entirely = changes_.dispatchItemsChanged;
    parts_.cachePolicy->ClearChangeDirp();
    parts_.cachePolicy->UpdateEditedItem();

    UIListLayoutManager* const layout = parts_.layout.Get();
    if (layout == nullptr) {
        return;
    }
    // The puddle has had room for the items that were prefetched before the list was shown. They
    // are shown now, so take that room back.
    if (layout->IsPrefetchPeakInitial()) {
        layout->SetPrefetchPeak(0, /*initial=*/false);
        parts_.cachePolicy->UpdateCachedPuddle();
    }
    layout->ClearSimpleAnimationsRequestInNextLayout();
    layout->OnLayoutFinished(parts_.state);
}

UIListPass::PositionRange UIListPass::FindMinMaxChildViewLayoutPositions() const {
    const int count = parts_.children->GetShownChildCount();
    if (count == 0) {
        return {-1, -1};
    }
    PositionRange range{INT_MAX, INT_MIN};
    for (int i = 0; i < count; ++i) {
        const UIComponentOwner* owner = parts_.GetShownOwner(i);
        if (owner != nullptr && !owner->ShouldIgnore()) {
            range.min = std::min(range.min, owner->GetLayoutPosition());
            range.max = std::max(range.max, owner->GetLayoutPosition());
        }
    }
    return range;
}

}  // namespace KIVO::QOR
