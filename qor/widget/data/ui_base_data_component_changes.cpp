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
    if (BeginChange() && DataChanged(0, NONE)) {
        ForceReload();
    }
}

void UIBaseDataComponent::OnItemRangeChanged(size_t start, size_t count) {
    if (BeginRangeChange(start, count) && DataChanged(start, start + count)) {
        ForceReload();
    }
}

void UIBaseDataComponent::OnItemRangeInserted(size_t start, size_t count) {
    const Link alive(this);
    if (!BeginRangeChange(start, count)) {
        return;
    }
    if (itemTransition_ && count > 0) {
        inserted_ = {start, count};
        if (itemTransition_->IsTransitionEnabled(IComponentTransition::CHANGE_APPEARING)) {
            itemTransition_->SetupChangingAnimation();
        }
    }
    if (alive) {
        ShiftCache(start, static_cast<long>(count));
    }
    if (alive && !reloadPending_) {
        HideItems(std::max(start, nextItemPos_));
    }
    if (alive) {
        ForceReload();
    }
}

void UIBaseDataComponent::OnItemRangeRemoved(size_t start, size_t count) {
    const Link alive(this);
    if (!BeginRangeChange(start, count)) {
        return;
    }
    const auto animates = [&] {
        return alive && itemTransition_ &&
               itemTransition_->IsTransitionEnabled(IComponentTransition::DISAPPEARING);
    };
    if (animates()) {
        itemTransition_->StopTransition();
    }
    if (!alive) {
        return;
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
        itemTransition_->SetEndAnimationCallback([alive, this] {
            if (alive) {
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
    if (!RestoreStateBeforeScrolling()) {
        return false;
    }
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
    return EndRemoval() && !covered && BeginChange();
}

void UIBaseDataComponent::CorrectOverCount() {
    const size_t over = std::exchange(overCount_, 0);
    if (over != 0 && !reloadPending_ && !GetCentralScrollMode() &&
        baseItemPos_ < firstVisibleSnapshot_ && GetLayoutManager() != nullptr) {
        baseItemPos_ += std::min(over, firstVisibleSnapshot_ - baseItemPos_);
        dataChangeAdjust_ = true;
    }
}

bool UIBaseDataComponent::RestoreStateBeforeScrolling() {
    const std::optional<Vector2<int>> focusTarget = focusScrollTarget_;
    if (!StopScroll()) {
        return false;
    }
    recenterPending_ = GetCentralScrollMode();
    return !focusTarget || MoveComponentPortTo(*focusTarget, true);
}

// Changed items. ----------------------------------------------------------------------------------

bool UIBaseDataComponent::DataChanged(size_t from, size_t to) {
    std::vector<Link> settled;  // components that no other position may claim
    std::vector<size_t> positions;
    for (const auto& [position, component] : cache_) {
        if (position >= from && position < to) {
            positions.push_back(position);
        } else {
            settled.emplace_back(component);
        }
    }
    return std::ranges::all_of(positions, [&](size_t position) {
        return GetCachedComponent(position) == nullptr || ChangeItemComponent(position, settled);
    });
}

bool UIBaseDataComponent::ChangeItemComponent(size_t position, std::vector<Link>& settled) {
    const UIBaseItemProvider* asked = provider_;
    UIComponent* old = GetCachedComponent(position);
    Link item;
    if (position < count_ && !CallOut([&] { item = TakeChangedComponent(position, old); })) {
        return false;
    }
    if (provider_ != asked && item && item->GetParent() == nullptr) {
        // It is of no use any more. The old one went back with all the others.
        return item == old || ReleaseItemComponent({position, item.Get()});
    }
    if (!item || (item->GetParent() != nullptr && item->GetParent() != this)) {
        return ReleaseItems(position, position + 1);
    }
    if (std::ranges::find(settled, item) != settled.end()) {
        LogWarn("%s: the new component is already exists in the cache_!", __PRETTY_FUNCTION__);
        return true;
    }
    settled.push_back(item);
    if (item == GetCachedComponent(position)) {
        return CallOut([&] { VerifyLayoutConfig(*item, *item->GetLayoutConfig()); });
    }
    // One that has shown another position only moves; the next load fills that position again.
    std::erase_if(cache_, [&](const Position2Component& entry) { return item == entry.component; });
    const Link alive(this);
    if (ReleaseItems(position, position + 1) && item) {
        AdoptItem(position, *item);
    }
    return static_cast<bool>(alive);
}

// Inserted and removed ones. ----------------------------------------------------------------------

void UIBaseDataComponent::ShiftCache(size_t from, long delta) {
    const size_t first = LowerBound(from);
    for (size_t i = first; i < cache_.size(); ++i) {
        cache_[i].position += delta;
    }
    for (size_t i = first; i < cache_.size(); ++i) {
        const Position2Component entry = cache_[i];
        if (entry.component != nullptr &&
            !CallOut([&] { OnItemPositionChanged(*entry.component, entry.position); })) {
            return;
        }
    }
}

bool UIBaseDataComponent::EndRemoval() {
    const Link alive(this);
    if (removal_ && itemTransition_) {
        itemTransition_->StopTransition();
    }
    return alive && FinishRemoval();
}

bool UIBaseDataComponent::FinishRemoval() {
    if (!removal_) {
        return true;
    }
    const Link alive(this);
    const auto [start, count] = *std::exchange(removal_, std::nullopt);
    if (ReleaseItems(start, start + count)) {
        ShiftCache(start + count, -static_cast<long>(count));
    }
    if (alive) {
        ForceReload();
    }
    if (alive && std::exchange(changeAfterRemoval_, false)) {
        OnChanged();
    }
    return static_cast<bool>(alive);
}

bool UIBaseDataComponent::RunInsertion() {
    if (!inserted_ || reloadPending_) {
        return true;
    }
    const Link alive(this);
    const auto [start, count] = *std::exchange(inserted_, std::nullopt);
    const auto animates = [&] { return alive && itemTransition_; };
    for (size_t i = LowerBound(start); animates() && i < LowerBound(start + count); ++i) {
        itemTransition_->SetupAppearingAnimation(cache_[i].component);
    }
    if (animates()) {
        itemTransition_->StopTransition();
    }
    if (animates()) {
        itemTransition_->SetEndAnimationCallback([alive, this] {
            if (alive) {
                ForceReload();
            }
        });
        itemTransition_->RunTransition();
    }
    return static_cast<bool>(alive);
}

void UIBaseDataComponent::SetComponentTransition(IComponentTransition* transition) {
    const Link alive(this);
    const SharedDataPointer<UIComponentTransition> next(
        static_cast<UIComponentTransition*>(transition));
    const auto old = std::exchange(itemTransition_, {});
    if (old && old->GetAttachedLayout() == this) {
        old->StopTransition();
        if (old) {
            old->AttachToLayout(nullptr);
        }
    }
    if (!alive || !FinishRemoval() || !next) {
        return;
    }
    if (UIComponentContainer* other = next->GetAttachedLayout()) {
        other->SetComponentTransition(nullptr);
    }
    if (alive && next) {
        next->AttachToLayout(this);
        itemTransition_ = next;
    }
}

}  // namespace KIVO::QOR
