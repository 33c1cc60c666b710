#include "qor/widget/data/item_transition.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "qor/animation/ui_component_transition.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

// Calls that may reach the host can replace or destroy the transition. So each function checks
// transition_ again after such a call.

void ItemTransition::Set(UIComponentTransition* transition) {
    UIComponentTransition* const old = std::exchange(transition_, {}).Get();
    if (old != nullptr && old->GetAttachedLayout() == &list_) {
        old->StopTransition();
        old->AttachToLayout(nullptr);
    }
    End();
    if (transition == nullptr) {
        return;
    }
    if (UIComponentContainer* other = transition->GetAttachedLayout()) {
        other->SetComponentTransition(nullptr);
    }
    transition->AttachToLayout(&list_);
    transition_ = transition;
}

void ItemTransition::SetUp(const ItemShift& shift, bool isAnimated) {
    isSetUp_ = isAnimated && transition_;
    inserted_ = {shift.start, /*removed=*/0, shift.inserted};
    const auto typeOfMoves = shift.removed > 0 ? IComponentTransition::CHANGE_DISAPPEARING
                                               : IComponentTransition::CHANGE_APPEARING;
    if (isSetUp_ && transition_->IsTransitionEnabled(typeOfMoves)) {
        transition_->SetupChangingAnimation();
    }
}

bool ItemTransition::TakeRemoved(const Item& item) {
    if (item.component == nullptr || !isSetUp_ || !transition_ ||
        !transition_->IsTransitionEnabled(IComponentTransition::DISAPPEARING)) {
        return false;
    }
    removed_.push_back(item);
    return true;
}

void ItemTransition::Run() {
    if (!std::exchange(isSetUp_, false)) {
        return;
    }
    if (transition_) {
        transition_->StopTransition();
    }

    // 1. Let the removed items shrink, and the new ones grow.
    for (const Item& item : std::exchange(removed_, {})) {
        leaving_.push_back(item);
        if (transition_) {
            transition_->SetupDisappearingAnimation(item.component);
        }
    }
    const ItemShift inserted = std::exchange(inserted_, {});
    for (size_t i = cache_.LowerBound(inserted.start);
         transition_ && i < cache_.LowerBound(inserted.start + inserted.inserted); ++i) {
        transition_->SetupAppearingAnimation(list_.GetItemAt(i));
    }
    if (!transition_) {
        return;
    }

    // 2. Let what has come into view move with its neighbour. AnimateMoveWith does nothing for a
    // component that was in the list before the change. First, an item moves with the item before
    // it.
    for (size_t i = 1; i < list_.GetItemCount(); ++i) {
        transition_->AnimateMoveWith(list_.GetItemAt(i), list_.GetItemAt(i - 1));
    }
    // Then the boundary lines, which lie between the items and at both ends. A new line moves with
    // the item after it, and one after the last item with the item before it.
    const size_t count = list_.GetVirtualChildCount();
    for (size_t i = count; i-- > 1;) {
        transition_->AnimateMoveWith(list_.GetVirtualChildAt(i - 1), list_.GetVirtualChildAt(i));
    }
    if (count > 1) {
        transition_->AnimateMoveWith(list_.GetVirtualChildAt(count - 1),
                                     list_.GetVirtualChildAt(count - 2));
    }

    // 3. Start the animations. When they end, release the removed items.
    transition_->SetEndAnimationCallback([list = SharedDataPointer<UIComponent>(&list_), this] {
        if (list) {
            ReleaseLeaving();
        }
    });
    transition_->RunTransition();
    // An item that is in use keeps its component when it goes out of view. It does not move there
    // with an animation, because it would cover the other items on its way.
    for (const Item& item : cache_.GetKept()) {
        if (transition_) {
            transition_->EndAnimationOffset(*item.component);
        }
    }
}

void ItemTransition::End() {
    const bool isUsed = std::exchange(isSetUp_, false) || !leaving_.empty();
    std::ranges::move(std::exchange(removed_, {}), std::back_inserter(leaving_));
    if (isUsed && transition_) {
        transition_->StopTransition();
    }
    if (isUsed && transition_) {
        transition_->AbandonSetup();
    }
    ReleaseLeaving();
}

void ItemTransition::ReleaseLeaving() {
    while (!leaving_.empty()) {
        const Item item = leaving_.back();
        leaving_.pop_back();
        release_(item);
    }
}

bool ItemTransition::Forget(const UIComponent* component) {
    const auto matches = [=](const Item& item) { return item.component == component; };
    return std::erase_if(removed_, matches) + std::erase_if(leaving_, matches) > 0;
}

void ItemTransition::MoveRemoved(const Vector2<int>& distance) {
    for (const auto* items : {&removed_, &leaving_}) {
        for (const Item& item : *items) {
            const RectT<int> rect = item.component->GetRect();
            item.component->SetPosition(Vector2<int>(rect.x, rect.y) + distance);
        }
    }
}

}  // namespace KIVO::QOR
