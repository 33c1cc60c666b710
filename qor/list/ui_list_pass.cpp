// The three steps of a list's layout pass, and measuring, which runs the first two.
//
// The application is called all along the way, and may take the provider or the layout manager
// away: a step then stops where it is.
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

void UIListPass::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    const Vector2<uint32_t> specs(widthSpec, heightSpec);
    uiListLayout_->OnMeasure(cachePolicy_, uiState_, specs.x, specs.y);
    measureSkipped_ = GetMode(specs.x) == EXACTLY && GetMode(specs.y) == EXACTLY;
    if (measureSkipped_ || !provider_) {
        return;
    }

    if (uiState_->GetLayoutStateStep() == UIState::STATE_START) {
        ForwardMeasureLayoutStep1();
    }
    if (!MeasureByLayout(specs, specs)) {
        return;
    }
    const auto exactly = [this] {
        return Vector2(Exactly(list_.GetMeasuredWidth()), Exactly(list_.GetMeasuredHeight()));
    };
    if (uiListLayout_->ShouldMeasureTwice() && !MeasureByLayout(exactly(), specs)) {
        return;
    }
    measuredSize_ = {list_.GetMeasuredWidth(), list_.GetMeasuredHeight()};
}

bool UIListPass::MeasureByLayout(Vector2<uint32_t> layoutSpecs, Vector2<uint32_t> measureSpecs) {
    if (!CanLayOut()) {
        return false;
    }
    uiListLayout_->SetMeasureSpecs(layoutSpecs.x, layoutSpecs.y);
    uiState_->SetListMeasuring(true);
    ForwardMeasureLayoutStep2();
    if (!uiListLayout_) {
        return false;
    }
    uiListLayout_->SetMeasuredDimensionFromChildren(measureSpecs.x, measureSpecs.y);
    return true;
}

void UIListPass::ForwardListLayout() {
    if (!CanLayOut()) {
        return;
    }
    uiState_->SetListMeasuring(false);
    const Vector2<int> size(list_.GetWidth(), list_.GetHeight());
    const bool sizeChanged = std::exchange(measureSkipped_, false) && measuredSize_ != size;
    const bool atStart = uiState_->GetLayoutStateStep() == UIState::STATE_START;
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
    list_.GetScrolling().PullAgain();
    if (!list_.IsInLayout()) {
        // Adornments and scroll bars: only a layout of the tree is always drawn.
        list_.Invalidate();
    }
}

// Step 1. -----------------------------------------------------------------------------------------

void UIListPass::ForwardMeasureLayoutStep1() {
    uiState_->AssertLayoutStateStep(UIState::STATE_START);
    list_.GetScrolling().FillSurplusListScrollValues(*uiState_);
    uiState_->SetListMeasuring(false);

    const LayoutOrScrollScope scope(list_);
    viewInfoManager_->Clear();
    ProcessProviderUpdatesAndSetAnimationFlags();
    if (!CanLayOut()) {
        return;
    }
    list_.SaveFocusStateInfo();
    uiState_->SetTrackOldChangeOwner(uiState_->IsOperaSimpleAnimations() && changes_.itemsChanged);
    changes_.itemsChanged = false;
    changes_.itemsAddedOrRemoved = false;
    uiState_->SetInPreLayout(uiState_->IsOperaPredictiveAnimations());
    uiState_->SetListItemCount(provider_->GetItemCount());
    shownRange_ = FindMinMaxChildViewLayoutPositions();

    if (uiState_->IsOperaSimpleAnimations()) {
        RecordItemsBeforeLayout();
    }
    if (uiState_->IsOperaPredictiveAnimations()) {
        RunPreLayout();
    }
    ResetOldPosition();
    uiState_->SetLayoutStateStep(UIState::STATE_LAYOUT);
}

void UIListPass::ProcessProviderUpdatesAndSetAnimationFlags() {
    if (changes_.entirely) {
        updateManager_->Reset();
        if (std::exchange(changes_.dispatchItemsChanged, false)) {
            uiListLayout_->OnItemsChanged(&list_);
        }
    }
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
                            ? list_.HasStableIds()
                            : updated || uiListLayout_->HasSimpleAnimationsRequestInNextLayout();
    // Outside a window no frame would come to run an animation.
    const bool simple = wanted && firstLayoutComplete_ && itemAnimation_ && list_.HasFrame();
    uiState_->SetOperaSimpleAnimations(simple);
    uiState_->SetOperaPredictiveAnimations(simple && updated && !changes_.entirely &&
                                           IsPredictiveItemAnimationsEnabled());
}

bool UIListPass::IsPredictiveItemAnimationsEnabled() const {
    return itemAnimation_ && uiListLayout_ && uiListLayout_->SupportsPredictiveItemAnimations();
}

// It shows the items that the updates bring into view at the places that they come from.
void UIListPass::RunPreLayout() {
    SaveOldListPositions();
    const bool structureChanged = uiState_->IsStructureChange();
    uiState_->SetStructureChange(false);
    LayOutChildren();
    uiState_->SetStructureChange(structureChanged);
    RecordItemsOfPreLayout();
}

void UIListPass::SaveOldListPositions() {
    for (int i = 0; i < childManager_->GetAllChildCount(); ++i) {
        UIComponentOwner* owner =
            UIListComponent::GetChildComponentOwnerIn(childManager_->GetAllChildOfIndex(i));
        if (owner == nullptr) {
            return;
        }
        if (!owner->ShouldIgnore()) {
            owner->SaveOldPosition();
        }
    }
}

void UIListPass::ResetOldPosition() {
    for (int i = 0; i < childManager_->GetAllChildCount(); ++i) {
        UIComponentOwner* owner =
            UIListComponent::GetChildComponentOwnerIn(childManager_->GetAllChildOfIndex(i));
        if (owner != nullptr && !owner->ShouldIgnore()) {
            owner->ClearOldPosition();
        }
    }
    cachePolicy_->ClearOldPositions();
}

// Step 2. -----------------------------------------------------------------------------------------

void UIListPass::LayOutChildren() {
    if (!uiListLayout_) {
        return;
    }
    list_.GetScrolling().GetOverscroll().LayOutWithout(
        [this] { uiListLayout_->OnLayoutChildren(cachePolicy_, uiState_); });
}

void UIListPass::ForwardMeasureLayoutStep2() {
    if (!CanLayOut()) {
        return;
    }
    const LayoutOrScrollScope scope(list_);
    uiState_->AssertLayoutStateStep(UIState::STATE_LAYOUT | UIState::STATE_ANIMATIONS);
    const bool reportedSinceStep1 = updateManager_->HasPendingUpdates();
    updateManager_->ConsumePendingUpdates();
    if (!provider_) {
        return;
    }
    if (reportedSinceStep1) {
        CatchUpWithLateReports();
    }
    uiState_->SetListItemCount(provider_->GetItemCount());
    uiState_->SetDeletedNotLaidItemCountSincePreviousLayout(0);
    uiState_->SetInPreLayout(false);

    LayOutChildren();
    uiState_->SetStructureChange(false);
    uiState_->SetOperaSimpleAnimations(uiState_->IsOperaSimpleAnimations() && itemAnimation_);
    uiState_->SetLayoutStateStep(UIState::STATE_ANIMATIONS);
}

void UIListPass::CatchUpWithLateReports() {
    outdated_ = true;
    ResetOldPosition();
    // What an earlier layout of this pass has left in the drip list has not heard of them.
    for (const SharedDataPointer<UIComponentOwner>& owner : cachePolicy_->GetDripList()) {
        if (owner) {
            owner->AddFlags(UIComponentOwner::UPDATE | UIComponentOwner::FULL_UPDATE);
        }
    }
}

// Step 3. -----------------------------------------------------------------------------------------

void UIListPass::ForwardMeasureLayoutStep3() {
    if (!uiListLayout_) {
        return;
    }
    uiState_->AssertLayoutStateStep(UIState::STATE_ANIMATIONS);
    {
        const LayoutOrScrollScope scope(list_);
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
    if (FindMinMaxChildViewLayoutPositions() != shownRange_) {
        list_.GetScrolling().ForwardListOnScrolled(0, 0);
    }
    list_.RecoverViewFocusFromState();
    list_.ClearFocusInfo();
}

void UIListPass::FinishLayout() {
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
    layout->ClearSimpleAnimationsRequestInNextLayout();
    layout->OnLayoutFinished(uiState_);
}

UIListPass::PositionRange UIListPass::FindMinMaxChildViewLayoutPositions() const {
    const int count = childManager_->GetShownChildCount();
    if (count == 0) {
        return {-1, -1};
    }
    PositionRange range{INT_MAX, INT_MIN};
    for (int i = 0; i < count; ++i) {
        const UIComponentOwner* owner = list_.GetShownOwner(i);
        if (owner != nullptr && !owner->ShouldIgnore()) {
            range.min = std::min(range.min, owner->GetLayoutPosition());
            range.max = std::max(range.max, owner->GetLayoutPosition());
        }
    }
    return range;
}

}  // namespace KIVO::QOR
