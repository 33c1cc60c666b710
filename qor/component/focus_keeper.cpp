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

/// Returns the components in this one, itself included, to which Tab leads, in the order of Tab.
std::vector<UIComponent*> GetTabOrder(UIComponent& component) {
    std::vector<UIComponent*> order;
    if (auto* container = QorDynamicCast<UIComponentContainer>(&component)) {
        container->GetFocusableList(order, /*current=*/nullptr);
    } else if (component.CanTakeFocus()) {
        order.push_back(&component);
    }
    return order;
}

/// Returns whether Tab leads to the component. It does not if a slider or flipper has turned to
/// another page.
bool IsInReach(UIComponent& component) {
    // Search the whole window. A blocked page has no order of Tab, but its children have. So in
    // such a page, search only the child that contains the component.
    UIComponent* top = &component;
    while (top->GetParent() != nullptr && !top->GetParent()->IsFocusBlocked()) {
        top = top->GetParent();
    }
    const std::vector<UIComponent*> order = GetTabOrder(*top);
    return std::ranges::find(order, &component) != order.end();
}

/// Returns the container around `previous` over which `component` lies, as a dialog lies over a
/// page, or a star over its card. Null if there is none.
UIComponent* FindContainerBelow(UIComponent& previous, const UIComponent& component) {
    // Go up from both to the two children of the nearest container around them.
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

/// Returns a value for WindowFocus::Place::keysToComponent: the keys that lead from a gap to the
/// component beside it. These are Tab or Shift+Tab, and an arrow.
uint32_t BitsOf(FocusSide inOrder, FocusSide arrow) {
    return 1u << inOrder | 1u << arrow;
}

/// Returns the arrow in the opposite direction. FocusSide lists the four arrows clockwise.
FocusSide GetOppositeSide(FocusSide arrow) {
    return static_cast<FocusSide>((arrow + 2) % 4);
}

/// Returns the arrow that leads from `part` back to the component before it in the order of Tab: to
/// the side within a row, and otherwise up.
FocusSide GetArrowToPrevious(const UIComponent& part, const UIComponent& previous) {
    const RectT<int> from = part.GetRectOnScreen();
    const RectT<int> to = previous.GetRectOnScreen();
    const bool isInSameRow = to.y < from.Bottom() && from.y < to.Bottom();
    if (!isInSameRow) {
        return UIComponent::FOCUS_UP;
    }
    return to.x < from.x ? UIComponent::FOCUS_LEFT : UIComponent::FOCUS_RIGHT;
}

/// Returns the gap at `shown.position`, as a place beside the item before or after it. Chooses the
/// item in view, because the next layout may drop the other.
WindowFocus::Place FindGap(UIComponentContainer& container, const FocusKeeper::Shown& shown) {
    if (shown.items.empty()) {
        return WindowFocus::Place::At(&container, WindowFocus::Place::START);
    }
    const RectT<int> view(0, 0, container.GetWidth(), container.GetHeight());
    const auto next = shown.items.lower_bound(shown.position);
    const bool usesPrevious =
        next != shown.items.begin() &&
        (next == shown.items.end() || view.Overlaps(std::prev(next)->second->GetRect()));
    UIComponent* const item = (usesPrevious ? std::prev(next) : next)->second;
    const std::vector<UIComponent*> order = GetTabOrder(*item);
    if (usesPrevious) {
        return WindowFocus::Place::Gap(
            !order.empty() ? order.back() : item,
            BitsOf(UIComponent::FOCUS_PREVIOUS, GetOppositeSide(shown.sideOfNext)), &container);
    }
    return WindowFocus::Place::Gap(!order.empty() ? order.front() : item,
                                   BitsOf(UIComponent::FOCUS_NEXT, shown.sideOfNext), &container);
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
    auto* container = id_ != NO_ID ? QorDynamicCast<UIComponentContainer>(&item) : nullptr;
    UIComponent* const withId = container != nullptr ? container->FindComponentById(id_) : nullptr;
    if (withId != nullptr) {
        return withId;
    }
    UIComponent* atSamePlace = &item;
    for (const int index : indices_) {
        const auto* parent = QorDynamicCast<UIComponentContainer>(atSamePlace);
        atSamePlace = parent != nullptr ? parent->GetChildAt(index) : nullptr;
    }
    return atSamePlace;
}

UIComponent* PartPath::FindIn(UIComponent& item) const {
    const std::vector<UIComponent*> order = GetTabOrder(item);
    // A part on another page is out of reach: the slider would turn to it.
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
    // 1. Find the part that has the focus or is about to get it, or else the place of the focus.
    //    The kind GETS_FOCUS means that the part is to get the focus again.
    const WindowFocus* window = WindowFocus::Of(container);
    UIComponent* part = container.HasFocus() ? container.FindFocus() : container.FindPendingFocus();
    if (container.HasChild(part)) {
        place_ = WindowFocus::Place::At(part, WindowFocus::Place::GETS_FOCUS);
    } else if (const auto* place = window != nullptr ? window->FindPlaceIn(container) : nullptr) {
        place_ = *place;
        part = place_.component.Get();
    } else {
        return;
    }
    // 2. Find the item around the part. If the part is the container itself, there is none.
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
        return;  // a list inside the item has already moved the place
    }
    const auto [target, getsFocus] = FindTarget(container, shown);
    if (target != nullptr && getsFocus && !IsInBlockedPage(container) && target->CanTakeFocus()) {
        WindowFocus::Give(*target, FocusCause::SUCCESSOR);
        return;
    }
    // Nothing can take the focus now. Move only its place.
    if (UIComponent* child = container.GetFocusedChild()) {
        child->ClearFocus();
    }
    if (WindowFocus* window = WindowFocus::Of(container)) {
        window->RemovePlacesIn(container);  // forgets the old place
    }
    WindowFocus::SetPlace(target != nullptr ? MakePlace(container, *target, getsFocus)
                                            : FindGap(container, shown));
}

FocusKeeper::Target FocusKeeper::FindTarget(UIComponentContainer& container,
                                            const Shown& shown) const {
    if (UIComponent* same = shown.item != nullptr ? FindSamePart(*shown.item) : nullptr) {
        return {same, /*getsFocus=*/IsWaiting()};
    }
    if (!IsTextOrGap() && (IsWaiting() || shown.isItemRemoved)) {
        return {ChooseSuccessor(container, shown), /*getsFocus=*/true};
    }
    return {shown.item, /*getsFocus=*/false};
}

WindowFocus::Place FocusKeeper::MakePlace(UIComponentContainer& container, UIComponent& component,
                                          bool getsFocus) const {
    if (place_.keysToComponent != 0) {
        return WindowFocus::Place::Gap(&component, place_.keysToComponent, &container);
    }
    return WindowFocus::Place::At(
        &component, getsFocus ? WindowFocus::Place::GETS_FOCUS : WindowFocus::Place::START);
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

UIComponent* FocusKeeper::ChooseSuccessor(UIComponentContainer& container,
                                          const Shown& shown) const {
    UIComponent* const successor = FindSuccessor(shown);
    if (successor == nullptr) {
        return &container;
    }
    return successor->isCurrentViewEditable() ? nullptr : successor;
}

UIComponent* FocusKeeper::FindSuccessor(const Shown& shown) const {
    const auto findFrom = [&](size_t position, int step) -> UIComponent* {
        for (; shown.items.contains(position); position += step) {
            if (UIComponent* successor = path_.FindIn(*shown.items.at(position))) {
                return successor;
            }
        }
        return nullptr;
    };
    UIComponent* const next = findFrom(shown.position, 1);
    if (next != nullptr && !next->isCurrentViewEditable()) {
        return next;
    }
    // Before position 0, the number wraps around to one at which there is no item.
    UIComponent* const previous = findFrom(shown.position - 1, -1);
    return previous != nullptr ? previous : next;
}

// A component that is removed. --------------------------------------------------------------------

UIComponent* FindPreviousInTabOrder(const UIComponent& component) {
    const UIComponent* inner = &component;
    for (UIComponentContainer* around = inner->GetParent(); around != nullptr;
         inner = around, around = around->GetParent()) {
        // Search the children before `inner`, the nearest first.
        const bool canChildrenTakeFocus =
            around->GetDescendantFocusability() != UIComponentContainer::FOCUS_BLOCK_DESCENDANTS;
        const int childrenBefore = canChildrenTakeFocus ? around->IndexOfChild(inner) : 0;
        for (int i = childrenBefore - 1; i >= 0; --i) {
            const std::vector<UIComponent*> order = GetTabOrder(*around->GetChildAt(i));
            if (!order.empty() && IsInReach(*order.back())) {
                return order.back();
            }
        }
        if (around->IsFocusBlocked()) {
            break;  // the page ends here
        }
    }
    return nullptr;
}

std::vector<WindowFocus::Place> TakeFocusGaps(UIComponent& leaving) {
    using Place = WindowFocus::Place;
    // 1. Collect the places that are lost: those in the component, and the focus itself.
    WindowFocus* const window = WindowFocus::Of(leaving);
    std::vector<Place> places =
        window != nullptr ? window->RemovePlacesIn(leaving) : std::vector<Place>();
    if (leaving.HasFocus()) {
        places.push_back(Place::At(leaving.FindFocus(), Place::START));
    }

    // 2. Replace each by a gap beside the previous component, or by the container that `leaving`
    //    lies over.
    UIComponent* const previous = !places.empty() ? FindPreviousInTabOrder(leaving) : nullptr;
    std::vector<Place> gaps;
    for (const Place& place : places) {
        if (previous == nullptr || !place.component) {
            continue;
        }
        // The container in which the new gap lies: that of the old place or, if it leaves too, the
        // parent of `leaving`.
        UIComponent* const around =
            Holds(leaving, place.container.Get()) ? leaving.GetParent() : place.container.Get();
        if (UIComponent* below = FindContainerBelow(*previous, leaving)) {
            // Keep a place of the page below a dialog. A listener may block the page again before
            // this one is stored, which would then replace it.
            if (window->FindPlace() == nullptr) {
                gaps.push_back({below, Place::START, /*keysToComponent=*/0, around});
            }
            continue;
        }
        const uint32_t keysToPrevious =
            BitsOf(UIComponent::FOCUS_PREVIOUS, GetArrowToPrevious(*place.component, *previous));
        gaps.push_back(Place::Gap(previous, keysToPrevious, around));
    }
    return gaps;
}

}  // namespace KIVO::QOR
