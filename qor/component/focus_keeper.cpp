#include "qor/component/focus_keeper.h"

#include <algorithm>
#include <iterator>
#include <ranges>

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {
namespace {

using FocusSide = UIComponent::FocusSide;

constexpr int NO_ID = -1;

bool Holds(const UIComponent& component, const UIComponent* part) {
    return part != nullptr && part->IsWithin(component);
}

/// What Tab comes to in the component, one after the other.
std::vector<UIComponent*> GetTabOrder(UIComponent& component) {
    std::vector<UIComponent*> order;
    if (auto* container = QorDynamicCast<UIComponentContainer>(&component)) {
        container->GetFocusableList(order, nullptr);
    } else if (component.CanTakeFocus()) {
        order.push_back(&component);
    }
    return order;
}

/// What Tab comes to last before the component. Null at the beginning of the page.
UIComponent* FindPrevious(const UIComponent& component) {
    const UIComponent* inner = &component;
    for (UIComponentContainer* around = inner->GetParent(); around != nullptr;
         inner = around, around = around->GetParent()) {
        if (around->GetDescendantFocusability() == UIComponentContainer::FOCUS_BLOCK_DESCENDANTS) {
            continue;
        }
        for (int i = around->IndexOfChild(inner) - 1; i >= 0; --i) {
            const std::vector<UIComponent*> order = GetTabOrder(*around->GetChildAt(i));
            if (!order.empty()) {
                return order.back();
            }
        }
    }
    return nullptr;
}

uint32_t BitsOf(FocusSide inOrder, FocusSide arrow) {
    return 1u << inOrder | 1u << arrow;
}

/// The gap at `shown.place`. It is tied to the item before or after it that is in view: the next
/// layout may drop the other.
WindowFocus::Origin FindGap(UIComponentContainer& container, const FocusKeeper::Shown& shown) {
    if (shown.items.empty()) {
        return {&container, 0, &container};
    }
    const RectT<int> view(0, 0, container.GetWidth(), container.GetHeight());
    const auto next = shown.items.lower_bound(shown.place);
    const bool isBehind =
        next != shown.items.begin() &&
        (next == shown.items.end() || view.Overlaps(std::prev(next)->second->GetRect()));
    UIComponent* const item = (isBehind ? std::prev(next) : next)->second;
    const std::vector<UIComponent*> order = GetTabOrder(*item);
    if (isBehind) {
        const auto sideOfPrevious = static_cast<FocusSide>((shown.sideOfNext + 2) % 4);
        return {!order.empty() ? order.back() : item,
                BitsOf(UIComponent::FOCUS_PREVIOUS, sideOfPrevious), &container};
    }
    return {!order.empty() ? order.front() : item,
            BitsOf(UIComponent::FOCUS_NEXT, shown.sideOfNext), &container};
}

}  // namespace

// The place in an item. ---------------------------------------------------------------------------

FocusPlace::FocusPlace(const UIComponent& item, const UIComponent& part) : id_(part.GetId()) {
    for (const UIComponent* link = &part; link != &item && link->GetParent() != nullptr;
         link = link->GetParent()) {
        indices_.insert(indices_.begin(), link->GetParent()->IndexOfChild(link));
    }
}

UIComponent* FocusPlace::FindCounterpart(UIComponent& item) const {
    UIComponent* counterpart = &item;
    for (const int index : indices_) {
        const auto* container = QorDynamicCast<UIComponentContainer>(counterpart);
        counterpart = container != nullptr ? container->GetChildAt(index) : nullptr;
    }
    auto* container = id_ != NO_ID ? QorDynamicCast<UIComponentContainer>(&item) : nullptr;
    UIComponent* const same = container != nullptr ? container->FindComponentById(id_) : nullptr;
    return same != nullptr ? same : counterpart;
}

UIComponent* FocusPlace::FindIn(UIComponent& item) const {
    const std::vector<UIComponent*> order = GetTabOrder(item);
    // Not on another page, which would turn to it.
    const auto isInReach = [&](const UIComponent* part) {
        return part == &item || std::ranges::any_of(order, [part](const UIComponent* each) {
                   return Holds(*part, each);
               });
    };
    UIComponent* counterpart = FindCounterpart(item);
    if (counterpart != nullptr && counterpart->CanTakeFocus() && isInReach(counterpart)) {
        return counterpart;
    }
    if (item.CanTakeFocus()) {
        return &item;
    }
    return !order.empty() ? order.front() : nullptr;
}

// Items that change. ------------------------------------------------------------------------------

FocusKeeper::FocusKeeper(UIComponentContainer& container) {
    UIComponent* part = container.HasFocus() ? container.FindFocus() : container.FindPendingFocus();
    isLost_ = !container.HasChild(part);
    part = isLost_ ? FindFocusOrigin(container) : part;
    UIComponent* item = part != &container ? part : nullptr;
    while (item != nullptr && item->GetParent() != &container) {
        item = item->GetParent();
    }
    if (item != nullptr) {
        item_ = item;
        part_ = part;
        place_ = FocusPlace(*item, *part);
        isText_ = part->isCurrentViewEditable();
        sidesOfPart_ = isLost_ ? WindowFocus::Of(container)->GetOrigin().sidesOfPart : 0;
    }
}

void FocusKeeper::Recover(UIComponentContainer& container, const Shown& shown) const {
    const UIComponent* origin = FindFocusOrigin(container);
    if (origin != nullptr && origin != &container && origin != part_) {
        return;  // a list in the item has seen to it
    }
    UIComponent* const same = shown.item != nullptr ? FindSamePart(*shown.item) : nullptr;
    if (same != nullptr && !isLost_ && same->CanTakeFocus()) {
        WindowFocus::GiveToSuccessor(*same);
        return;
    }
    const bool isForHeir = same == nullptr && !IsTyping() && (!isLost_ || shown.hasGone);
    UIComponent* const heir = isForHeir ? FindHeir(shown) : nullptr;
    if (isForHeir && (heir == nullptr || !heir->isCurrentViewEditable())) {
        // A container in which nothing takes the focus holds it, and can be scrolled.
        WindowFocus::GiveToSuccessor(heir != nullptr ? *heir : container);
        return;
    }
    if (UIComponent* child = container.GetFocusedChild()) {
        child->ClearFocus();
    }
    UIComponent* const part = same != nullptr || isForHeir ? same : shown.item;
    WindowFocus::SetOrigin(part == nullptr     ? FindGap(container, shown)
                           : sidesOfPart_ != 0 ? WindowFocus::Origin{part, sidesOfPart_, &container}
                                               : WindowFocus::Origin{part, 0, part});
}

UIComponent* FocusKeeper::FindSamePart(UIComponent& item) const {
    if (Holds(item, part_.Get())) {
        return part_.Get();
    }
    UIComponent* part = place_.FindCounterpart(item);
    const bool isAlike = part != nullptr && part->IsFocusable() &&
                         (isLost_ || part->isCurrentViewEditable() == isText_);
    return isAlike ? part : nullptr;
}

UIComponent* FocusKeeper::FindHeir(const Shown& shown) const {
    const auto findFrom = [&](size_t position, int step) -> UIComponent* {
        for (; shown.items.contains(position); position += step) {
            if (UIComponent* heir = place_.FindIn(*shown.items.at(position))) {
                return heir;
            }
        }
        return nullptr;
    };
    UIComponent* const next = findFrom(shown.place, 1);
    if (next != nullptr && !next->isCurrentViewEditable()) {
        return next;
    }
    UIComponent* const last = findFrom(shown.place - 1, -1);
    return last != nullptr ? last : next;
}

// A component that goes. --------------------------------------------------------------------------

WindowFocus::Origin FindFocusGap(UIComponent& leaving) {
    const WindowFocus* window = WindowFocus::Of(leaving);
    WindowFocus::Origin old = window != nullptr ? window->GetOrigin() : WindowFocus::Origin();
    if (leaving.HasFocus()) {
        old.part = old.around = leaving.FindFocus();
    }
    const bool takesGap = Holds(leaving, old.around.Get());
    const bool takesPart = Holds(leaving, old.part.Get());
    UIComponent* const previous = takesGap || takesPart ? FindPrevious(leaving) : nullptr;
    if (previous == nullptr || !old.part) {
        return {};
    }
    const RectT<int> from = old.part->GetRectOnScreen();
    const RectT<int> to = previous->GetRectOnScreen();
    const bool isBeside = to.y < from.Bottom() && from.y < to.Bottom();
    const FocusSide across = to.x < from.x ? UIComponent::FOCUS_LEFT : UIComponent::FOCUS_RIGHT;
    return {previous,
            BitsOf(UIComponent::FOCUS_PREVIOUS, isBeside ? across : UIComponent::FOCUS_UP),
            takesGap ? leaving.GetParent() : old.around.Get()};
}

}  // namespace KIVO::QOR
