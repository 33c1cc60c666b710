// What a data container does when its provider tells of a change.
#include <algorithm>
#include <climits>
#include <utility>

#include "base/logger.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

// The notifications. ------------------------------------------------------------------------------

void UIBaseDataComponent::OnChanged() {
    if (!IsAddedToScene()) {
        ReadCount();
        RequestChangePass();
        return;
    }
    if (removal_) {
        changeAfterRemoval_ = true;
        ReadCount();
        return;
    }
    if (BeginChange()) {
        DataChanged(0, NONE);
        ForceReload();
    }
}

void UIBaseDataComponent::OnItemRangeChanged(size_t start, size_t count) {
    if (BeginRangeChange(start, count)) {
        DataChanged(start, start + count);
        ForceReload();
    }
}

void UIBaseDataComponent::OnItemRangeInserted(size_t start, size_t count) {
    if (!BeginRangeChange(start, count)) {
        return;
    }
    if (itemTransition_ && count > 0) {
        inserted_ = {start, count};
        if (itemTransition_->IsTransitionEnabled(IComponentTransition::CHANGE_APPEARING)) {
            itemTransition_->SetupChangingAnimation();
        }
    }
    ShiftCache(start, static_cast<long>(count));
    if (!reloadPending_) {
        HideItems(std::max(start, nextItemPos_));
    }
    ForceReload();
}

void UIBaseDataComponent::OnItemRangeRemoved(size_t start, size_t count) {
    if (!BeginRangeChange(start, count)) {
        return;
    }
    const auto animates = [this] {
        return itemTransition_ &&
               itemTransition_->IsTransitionEnabled(IComponentTransition::DISAPPEARING);
    };
    if (animates()) {
        itemTransition_->StopTransition();
    }
    inserted_.reset();
    removal_ = {start, count};
    if (!animates()) {
        FinishRemoval();
        return;
    }
    for (size_t i = LowerBound(start); animates() && i < LowerBound(start + count); ++i) {
        itemTransition_->SetupDisappearingAnimation(cache_[i].component);
    }
    if (animates()) {
        itemTransition_->SetEndAnimationCallback([list = Link(this), this] {
            if (list) {
                FinishRemoval();
            }
        });
        itemTransition_->RunTransition();
    }
}

void UIBaseDataComponent::RequestChangePass() {
    changePassPending_ = true;
    RequestLayout();
}

// What comes before each. -------------------------------------------------------------------------

bool UIBaseDataComponent::BeginChange() {
    ReadCount();
    if (provider_ == nullptr) {
        maxBase_ = NONE;
        return false;
    }
    if (!idle_ || callsOut_ > 0) {
        changeDeferred_ = true;
        RequestLayout();
        return false;
    }
    RestoreStateBeforeScrolling();
    CorrectOverCount();
    return true;
}

bool UIBaseDataComponent::BeginRangeChange(size_t start, size_t count) {
    const bool negative = static_cast<ptrdiff_t>(start | count) < 0;
    if (negative || !idle_ || callsOut_ > 0) {
        OnChanged();
        return false;
    }
    // A whole change that has waited for the removal sees this one's data already.
    const bool covered = changeAfterRemoval_;
    EndRemoval();
    return !covered && BeginChange();
}

void UIBaseDataComponent::CorrectOverCount() {
    const size_t over = std::exchange(overCount_, 0);
    if (over != 0 && !reloadPending_ && !GetCentralScrollMode() &&
        baseItemPos_ < firstVisibleSnapshot_ && GetLayoutManager() != nullptr) {
        baseItemPos_ += std::min(over, firstVisibleSnapshot_ - baseItemPos_);
        dataChangeAdjust_ = true;
    }
}

void UIBaseDataComponent::RestoreStateBeforeScrolling() {
    const std::optional<Vector2<int>> focusTarget = focusScrollTarget_;
    StopScroll();
    recenterPending_ = GetCentralScrollMode();
    if (focusTarget) {
        MoveComponentPortTo(*focusTarget, true);
    }
}

// Changed items. ----------------------------------------------------------------------------------

void UIBaseDataComponent::DataChanged(size_t from, size_t to) {
    std::vector<const UIComponent*> settled;  // components that no other position may claim
    std::vector<size_t> positions;
    for (const auto& [position, component] : cache_) {
        if (position >= from && position < to) {
            positions.push_back(position);
        } else {
            settled.push_back(component);
        }
    }
    for (const size_t position : positions) {
        if (GetCachedComponent(position) != nullptr) {
            ChangeItemComponent(position, settled);
        }
    }
}

void UIBaseDataComponent::ChangeItemComponent(size_t position,
                                              std::vector<const UIComponent*>& settled) {
    const UIBaseItemProvider* asked = provider_;
    UIComponent* old = GetCachedComponent(position);
    UIComponent* item = nullptr;
    if (position < count_) {
        CallOut([&] { item = TakeChangedComponent(position, old); });
    }
    if (item == nullptr || (item->GetParent() != nullptr && item->GetParent() != this)) {
        ReleaseItems(position, position + 1);
        return;
    }
    if (provider_ != asked && item->GetParent() == nullptr) {
        // It is of no use any more. The old one went back with all the others.
        if (item != old) {
            ReleaseItemComponent({position, item});
        }
        return;
    }
    if (std::ranges::find(settled, item) != settled.end()) {
        LogWarn("%s: the new component is already exists in the cache_!", __PRETTY_FUNCTION__);
        return;
    }
    settled.push_back(item);
    if (item == GetCachedComponent(position)) {
        CallOut([&] { VerifyLayoutConfig(*item, *item->GetLayoutConfig()); });
        return;
    }
    // One that has shown another position only moves; the next load fills that position again.
    std::erase_if(cache_, [&](const Position2Component& entry) { return item == entry.component; });
    ReleaseItems(position, position + 1);
    AdoptItem(position, *item);
}

// Inserted and removed ones. ----------------------------------------------------------------------

void UIBaseDataComponent::ShiftCache(size_t from, long delta) {
    const size_t first = LowerBound(from);
    for (size_t i = first; i < cache_.size(); ++i) {
        cache_[i].position += delta;
    }
    for (size_t i = first; i < cache_.size(); ++i) {
        const Position2Component entry = cache_[i];
        if (entry.component != nullptr) {
            CallOut([&] { OnItemPositionChanged(*entry.component, entry.position); });
        }
    }
}

void UIBaseDataComponent::EndRemoval() {
    if (removal_ && itemTransition_) {
        itemTransition_->StopTransition();
    }
    FinishRemoval();
}

void UIBaseDataComponent::FinishRemoval() {
    if (!removal_) {
        return;
    }
    const auto [start, count] = *std::exchange(removal_, std::nullopt);
    ReleaseItems(start, start + count);
    ShiftCache(start + count, -static_cast<long>(count));
    ForceReload();
    if (std::exchange(changeAfterRemoval_, false)) {
        OnChanged();
    }
}

void UIBaseDataComponent::RunInsertion() {
    if (!inserted_ || reloadPending_) {
        return;
    }
    const auto [start, count] = *std::exchange(inserted_, std::nullopt);
    for (size_t i = LowerBound(start); itemTransition_ && i < LowerBound(start + count); ++i) {
        itemTransition_->SetupAppearingAnimation(cache_[i].component);
    }
    if (itemTransition_) {
        itemTransition_->StopTransition();
    }
    if (itemTransition_) {
        itemTransition_->SetEndAnimationCallback([list = Link(this), this] {
            if (list) {
                ForceReload();
            }
        });
        itemTransition_->RunTransition();
    }
}

void UIBaseDataComponent::SetComponentTransition(IComponentTransition* transition) {
    UIComponentTransition* const old = std::exchange(itemTransition_, {}).Get();
    if (old != nullptr && old->GetAttachedLayout() == this) {
        old->StopTransition();
        old->AttachToLayout(nullptr);
    }
    FinishRemoval();
    if (transition == nullptr) {
        return;
    }
    auto& next = static_cast<UIComponentTransition&>(*transition);
    if (UIComponentContainer* other = next.GetAttachedLayout()) {
        other->SetComponentTransition(nullptr);
    }
    next.AttachToLayout(this);
    itemTransition_ = &next;
}

}  // namespace KIVO::QOR
