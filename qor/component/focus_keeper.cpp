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

/// Whether Tab comes to the component. Not if it is on a page that a slider or flipper has turned
/// away.
bool IsInReach(UIComponent& component) {
    UIComponent* top = &component;
    while (top->GetParent() != nullptr && !top->GetParent()->IsFocusBlocked()) {
        top = top->GetParent();
    }
    const std::vector<UIComponent*> order = GetTabOrder(*top);
    return std::ranges::find(order, &component) != order.end();
}

/// Returns the container around the previous component that `component` lies over, as a dialog lies
/// over a page, and a star over its card. Null if there is none.
UIComponent* FindContainerBelow(UIComponent& previous, const UIComponent& component) {
    const UIComponent* above = &component;
    while (!previous.IsWithin(*above->GetParent())) {
        above = above->GetParent();
    }
    UIComponent* below = &previous;
    while (below->GetParent() != above->GetParent()) {
        below = below->GetParent();
    }
    return below != &previous && below->GetRect().Overlaps(above->GetRect()) ? below : nullptr;
}

uint32_t BitsOf(FocusSide inOrder, FocusSide arrow) {
    return 1u << inOrder | 1u << arrow;
}

/// The gap at `shown.place`. It is tied to the item before or after it that is in view: the next
/// layout may drop the other.
WindowFocus::Place FindGap(UIComponentContainer& container, const FocusKeeper::Shown& shown) {
    if (shown.items.empty()) {
        return {&container, WindowFocus::Place::START, 0, &container};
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
        return {!order.empty() ? order.back() : item, WindowFocus::Place::START,
                BitsOf(UIComponent::FOCUS_PREVIOUS, sideOfPrevious), &container};
    }
    return {!order.empty() ? order.front() : item, WindowFocus::Place::START,
            BitsOf(UIComponent::FOCUS_NEXT, shown.sideOfNext), &container};
}

}  // namespace

// The place in an item. ---------------------------------------------------------------------------

PartPath::PartPath(const UIComponent& item, const UIComponent& part) : id_(part.GetId()) {
    for (const UIComponent* link = &part; link != &item && link->GetParent() != nullptr;
         link = link->GetParent()) {
        indices_.insert(indices_.begin(), link->GetParent()->IndexOfChild(link));
    }
}

UIComponent* PartPath::FindCounterpart(UIComponent& item) const {
    UIComponent* counterpart = &item;
    for (const int index : indices_) {
        const auto* container = QorDynamicCast<UIComponentContainer>(counterpart);
        counterpart = container != nullptr ? container->GetChildAt(index) : nullptr;
    }
    auto* container = id_ != NO_ID ? QorDynamicCast<UIComponentContainer>(&item) : nullptr;
    UIComponent* const same = container != nullptr ? container->FindComponentById(id_) : nullptr;
    return same != nullptr ? same : counterpart;
}

UIComponent* PartPath::FindIn(UIComponent& item) const {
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
    const WindowFocus* window = WindowFocus::Of(container);
    UIComponent* part = container.HasFocus() ? container.FindFocus() : container.FindPendingFocus();
    if (container.HasChild(part)) {
        place_ = {part, WindowFocus::Place::HOLDER, 0, part};
    } else if (const auto* place = window != nullptr ? window->FindPlaceIn(container) : nullptr) {
        place_ = *place;
        part = place_.part.Get();
    } else {
        return;
    }
    UIComponent* item = part != &container ? part : nullptr;
    while (item != nullptr && item->GetParent() != &container) {
        item = item->GetParent();
    }
    if (item == nullptr) {
        place_ = {};
        return;
    }
    item_ = item;
    path_ = PartPath(*item, *part);
    isText_ = part->isCurrentViewEditable();
}

void FocusKeeper::Recover(UIComponentContainer& container, const Shown& shown) const {
    const UIComponent* lost = FindLostFocus(container);
    if (lost != nullptr && lost != &container && lost != GetPart()) {
        return;  // a list in the item has seen to it
    }
    UIComponent* const same = shown.item != nullptr ? FindSamePart(*shown.item) : nullptr;
    const bool isForHeir = same == nullptr && !IsTyping() && (IsWaiting() || shown.hasGone);
    UIComponent* const heir = isForHeir ? FindHeir(shown) : nullptr;
    // A container in which nothing takes the focus holds it, and can be scrolled.
    UIComponent* const next = !isForHeir                       ? same
                              : heir == nullptr                ? &container
                              : !heir->isCurrentViewEditable() ? heir
                                                               : nullptr;
    const bool isWaiting = isForHeir || IsWaiting();
    if (next != nullptr && isWaiting && !IsInBlockedPage(container) && next->CanTakeFocus()) {
        WindowFocus::GiveToSuccessor(*next);
        return;
    }
    if (UIComponent* child = container.GetFocusedChild()) {
        child->ClearFocus();
    }
    if (WindowFocus* window = WindowFocus::Of(container)) {
        window->TakePlacesIn(container);
    }
    UIComponent* const part = next != nullptr || isForHeir ? next : shown.item;
    if (part == nullptr) {
        WindowFocus::SetPlace(FindGap(container, shown));
    } else if (place_.sidesOfPart != 0) {
        WindowFocus::SetPlace({part, place_.kind, place_.sidesOfPart, &container});
    } else {
        const auto kind =
            next != nullptr && isWaiting ? WindowFocus::Place::HOLDER : WindowFocus::Place::START;
        WindowFocus::SetPlace({part, kind, 0, part});
    }
}

UIComponent* FocusKeeper::FindSamePart(UIComponent& item) const {
    if (Holds(item, GetPart())) {
        return GetPart();
    }
    UIComponent* part = path_.FindCounterpart(item);
    const bool isAlike = part != nullptr && part->IsFocusable() &&
                         (!IsWaiting() || part->isCurrentViewEditable() == isText_);
    return isAlike ? part : nullptr;
}

UIComponent* FocusKeeper::FindHeir(const Shown& shown) const {
    const auto findFrom = [&](size_t position, int step) -> UIComponent* {
        for (; shown.items.contains(position); position += step) {
            if (UIComponent* heir = path_.FindIn(*shown.items.at(position))) {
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

UIComponent* FindPreviousInTabOrder(const UIComponent& component) {
    const UIComponent* inner = &component;
    for (UIComponentContainer* around = inner->GetParent(); around != nullptr;
         inner = around, around = around->GetParent()) {
        const bool isListed =
            around->GetDescendantFocusability() != UIComponentContainer::FOCUS_BLOCK_DESCENDANTS;
        for (int i = isListed ? around->IndexOfChild(inner) - 1 : -1; i >= 0; --i) {
            const std::vector<UIComponent*> order = GetTabOrder(*around->GetChildAt(i));
            if (!order.empty() && IsInReach(*order.back())) {
                return order.back();
            }
        }
        if (around->IsFocusBlocked()) {
            break;
        }
    }
    return nullptr;
}

std::vector<WindowFocus::Place> TakeFocusGaps(UIComponent& leaving) {
    using Place = WindowFocus::Place;
    WindowFocus* const window = WindowFocus::Of(leaving);
    std::vector<Place> places =
        window != nullptr ? window->TakePlacesIn(leaving) : std::vector<Place>();
    if (leaving.HasFocus()) {
        UIComponent* const focused = leaving.FindFocus();
        places.push_back({focused, Place::START, 0, focused});
    }
    UIComponent* const previous = !places.empty() ? FindPreviousInTabOrder(leaving) : nullptr;
    std::vector<Place> gaps;
    for (const Place& place : places) {
        if (previous == nullptr || !place.part) {
            continue;
        }
        UIComponent* const around =
            Holds(leaving, place.around.Get()) ? leaving.GetParent() : place.around.Get();
        if (UIComponent* below = FindContainerBelow(*previous, leaving)) {
            if (window->FindPlace() == nullptr) {  // the page of a dialog may have a place already
                gaps.push_back({below, Place::START, 0, around});
            }
            continue;
        }
        const RectT<int> from = place.part->GetRectOnScreen();
        const RectT<int> to = previous->GetRectOnScreen();
        const bool isBeside = to.y < from.Bottom() && from.y < to.Bottom();
        const FocusSide across = to.x < from.x ? UIComponent::FOCUS_LEFT : UIComponent::FOCUS_RIGHT;
        gaps.push_back(
            {previous, Place::START,
             BitsOf(UIComponent::FOCUS_PREVIOUS, isBeside ? across : UIComponent::FOCUS_UP),
             around});
    }
    return gaps;
}

}  // namespace KIVO::QOR
