// What a data container does when its provider tells of a change.
#include <algorithm>
#include <climits>
#include <utility>

#include "base/logger.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

// The notifications. ------------------------------------------------------------------------------

bool UIBaseDataComponent::handlesChange_ = false;

void UIBaseDataComponent::OnChanged() {
    ReadCount();
    if (provider_ == nullptr) {
        window_.ForgetLastHolder();
    } else if (!IsAddedToScene() || IsBusy() || removal_) {
        RequestChangePass();
    } else {
        HandleChange([this] { DataChanged(0, NONE); });
    }
}

void UIBaseDataComponent::OnItemRangeChanged(size_t start, size_t count) {
    HandleRangeChange(start, count, [&] { DataChanged(start, start + count); });
}

void UIBaseDataComponent::OnItemRangeInserted(size_t start, size_t count) {
    HandleRangeChange(start, count, [&] {
        if (itemTransition_ && count > 0) {
            itemTransition_->StopTransition();
        }
        if (itemTransition_ && count > 0) {
            inserted_ = {start, count};
            if (itemTransition_->IsTransitionEnabled(IComponentTransition::CHANGE_APPEARING)) {
                itemTransition_->SetupChangingAnimation();
            }
        }
        ShiftCache(start, static_cast<ptrdiff_t>(count));
        if (!reloadPending_) {
            HideItems(std::max(start, window_.GetLoadedEnd()));
        }
        ForceReload();
    });
}

void UIBaseDataComponent::OnItemRangeRemoved(size_t start, size_t count) {
    HandleRangeChange(start, count, [&] { RunRemoval({start, count}); });
}

void UIBaseDataComponent::RunRemoval(const Range& range) {
    const auto animates = [this] {
        return itemTransition_ &&
               itemTransition_->IsTransitionEnabled(IComponentTransition::DISAPPEARING);
    };
    if (animates()) {
        itemTransition_->StopTransition();
    }
    inserted_.reset();
    removal_ = range;
    if (!animates() || changePassPending_) {
        FinishRemoval();
        return;
    }
    for (size_t i = window_.LowerBound(range.start);
         animates() && i < window_.LowerBound(range.start + range.count); ++i) {
        itemTransition_->SetupDisappearingAnimation(GetItemAt(i));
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
    if (!removal_) {  // or else its end brings the layout
        RequestLayout();
    }
}

// What comes before each. -------------------------------------------------------------------------

template <typename Change>
void UIBaseDataComponent::HandleRangeChange(size_t start, size_t count, const Change& change) {
    const bool negative = static_cast<ptrdiff_t>(start | count) < 0;
    if (!negative && !IsBusy()) {
        EndRemoval();
    }
    if (negative || IsBusy() || changePassPending_) {
        OnChanged();
        return;
    }
    ReadCount();
    if (provider_ == nullptr) {
        window_.ForgetLastHolder();
        return;
    }
    HandleChange(change);
}

template <typename Change>
void UIBaseDataComponent::HandleChange(const Change& change) {
    handlesChange_ = true;
    RestoreStateBeforeScrolling();
    CorrectOverCount();
    if (std::exchange(changePassPending_, false)) {
        DataChanged(0, NONE);
    } else {
        change();
    }
    handlesChange_ = false;
}

void UIBaseDataComponent::CorrectOverCount() {
    const size_t first = reloadPending_ ? 0 : geometry_.FirstInSight(scrollPosition_);
    dataChangeAdjust_ |= window_.DropFilling(first);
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
    if (from == 0 && to == NONE) {
        FollowTypedItem();
    } else if (typedItem_.position >= from && typedItem_.position < to) {
        PutTypedItemBack();
    }
    std::vector<const UIComponent*> settled;  // components that no other position may claim
    std::vector<size_t> positions;
    for (const auto& [position, component] : GetItems()) {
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
    NoteTypedItem();
    ForceReload();
}

void UIBaseDataComponent::ChangeItemComponent(size_t position,
                                              std::vector<const UIComponent*>& settled) {
    const UIBaseItemProvider* asked = provider_;
    UIComponent* old = GetCachedComponent(position);
    UIComponent* item = nullptr;
    if (position < GetTotalCount()) {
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
    window_.TakeOut(*item);
    ReleaseItems(position, position + 1);
    AdoptItem(position, *item);
}

// Inserted and removed ones. ----------------------------------------------------------------------

void UIBaseDataComponent::ShiftCache(size_t from, ptrdiff_t delta) {
    window_.Shift(from, delta);
    if (typedItem_.component != nullptr && typedItem_.position >= from) {
        typedItem_.position += delta;
    }
    NoteTypedItem();
    for (size_t i = window_.LowerBound(from + delta); i < GetItemCount(); ++i) {
        const Position2Component entry = GetItems()[i];
        if (entry.component != nullptr) {
            CallOut([&] { OnItemPositionChanged(*entry.component, entry.position); });
        }
    }
}

void UIBaseDataComponent::EndRemoval() {
    const bool nested = std::exchange(handlesChange_, true);
    if (removal_ && itemTransition_) {
        itemTransition_->StopTransition();
    }
    FinishRemoval();
    handlesChange_ = nested;
}

void UIBaseDataComponent::FinishRemoval() {
    if (!removal_) {
        return;
    }
    const auto [start, count] = *std::exchange(removal_, std::nullopt);
    ReleaseItems(start, start + count);
    if (typedItem_.position >= start && typedItem_.position < start + count) {
        ReleaseTypedItem(true);
    }
    ShiftCache(start + count, -static_cast<ptrdiff_t>(count));
    ForceReload();
}

void UIBaseDataComponent::RunInsertion() {
    if (!inserted_ || reloadPending_) {
        return;
    }
    const auto [start, count] = *std::exchange(inserted_, std::nullopt);
    for (size_t i = window_.LowerBound(start);
         itemTransition_ && i < window_.LowerBound(start + count); ++i) {
        itemTransition_->SetupAppearingAnimation(GetItemAt(i));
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

IComponentTransition* UIBaseDataComponent::GetComponentTransition() const {
    return itemTransition_.Get();
}

}  // namespace KIVO::QOR
