/*
 * Finds where the focus is or was lost, and sets where the next key starts. While nobody has the
 * focus, the window scene manager holds one origin, which the functions here read and move. A
 * FocusGap has to be built while the component is still in its tree, since it reads the Tab order
 * and positions there; MakeOrigin follows after the removal. FocusPlace records child indices in
 * one item and follows them in another.
 */
#include "qor/component/focus_place.h"

#include <algorithm>

#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"

namespace KIVO::QOR {

bool IsTypedIn(UIComponent& component) {
    UIComponent* focused = component.HasFocus() ? component.FindFocus() : nullptr;
    return focused != nullptr && focused->isCurrentViewEditable();
}

bool StopAwaitingFocus(UIComponent& component) {
    bool awaited = component.HasState(STATE_FOCUS_PENDING);
    if (awaited) {
        component.ClearFocus();
    }
    if (auto* container = QorDynamicCast<UIComponentContainer>(&component)) {
        // `|=` does not short-circuit, so children after the first hit are still visited and
        // cleared.
        container->ForEachChild([&](UIComponent& child) { awaited |= StopAwaitingFocus(child); });
    }
    return awaited;
}

bool IsFocusFree(const UIComponent& component) {
    const UIComponentContainer* root = component.GetSceneRoot();
    // Without a scene root the answer is false, so a detached component never counts as free.
    return root != nullptr && root->GetFocusedChild() == nullptr && root->FindAwaited() == nullptr;
}

void MakeFocusOrigin(UIComponent& component, uint32_t sides) {
    if (const std::shared_ptr<WindowSceneManager>& window = component.GetWindowSceneManager()) {
        window->SetFocusOrigin(component, sides);
    }
}

void MakeFocusOriginBeside(UIComponent& item, int inOrder, int side) {
    std::vector<UIComponent*> order;
    if (auto* container = QorDynamicCast<UIComponentContainer>(&item)) {
        container->GetFocusableList(order, nullptr);
    }
    if (const std::shared_ptr<WindowSceneManager>& window = item.GetWindowSceneManager()) {
        UIComponent* nearest = &item;
        if (!order.empty()) {
            // The place before the item is nearest to its first focusable component, the place
            // behind it to its last. An item without one stands in itself.
            nearest = inOrder == UIComponent::FOCUS_NEXT ? order.front() : order.back();
        }
        // Each direction is one bit: values 1 and 3 would give 2 | 8 = 10.
        window->SetFocusOrigin(*nearest, 1u << inOrder | 1u << side);
    }
}

UIComponent* FindFocusOrigin(const UIComponentContainer& container) {
    const WindowSceneManager* window = container.GetWindowSceneManager().get();
    UIComponent* origin = window != nullptr ? window->GetFocusOrigin() : nullptr;
    return container.HasChild(origin) ? origin : nullptr;
}

bool IsMostlyInView(const RectT<int>& view, const RectT<int>& part) {
    const auto areaOf = [](const RectT<int>& rect) { return int64_t{rect.width} * rect.height; };
    // Exactly half is not enough: of a part 40 high, 20 visible rows fail and 21 pass at full
    // width. An empty part fails too.
    return 2 * areaOf(part.IntersectRect(view)) > areaOf(part);
}

int GetWayToNextView(LayoutAxis axis, const RectT<int>& view, const std::vector<RectT<int>>& items,
                     bool towardsEnd) {
    const int length = axis.Length(view);
    int way = length;
    for (const RectT<int>& item : items) {
        const int start = axis.Of(item.x - view.x, item.y - view.y);
        const int end = start + axis.Length(item);
        // Towards the start, positions are measured from the far edge, so one test serves both
        // directions.
        const int near = towardsEnd ? start : length - end;
        const int far = towardsEnd ? end : length - start;
        // Only an item that crosses the edge and starts inside the view shortens the way. In a
        // view of 100, an item from 60 to 120 gives 60; one from 0 to 150 leaves 100, or else the
        // scroll would stand still.
        way = near > 0 && far > length ? std::min(way, near) : way;
    }
    return towardsEnd ? way : -way;
}

void TakeFocusOrigin(UIComponentContainer& container, const UIComponent& leaving) {
    const WindowSceneManager* window = container.GetWindowSceneManager().get();
    const UIComponent* origin = window != nullptr ? window->GetFocusOrigin() : nullptr;
    if (origin != nullptr && (origin == &leaving || origin->IsDescendantOf(&leaving))) {
        MakeFocusOrigin(container);
    }
}

FocusGap::FocusGap(UIComponent& leaving) {
    UIComponentContainer* const root = leaving.GetSceneRoot();
    if (root == nullptr) {
        return;
    }
    const auto leaves = [&](const UIComponent* each) {
        return each == &leaving || each->IsDescendantOf(&leaving);
    };
    UIComponent* const place = leaving.HasFocus() ? leaving.FindFocus() : FindFocusOrigin(*root);
    // The lost place may be elsewhere on the page. Then `before_` stays null and MakeOrigin
    // changes nothing.
    if (place == nullptr || !leaves(place)) {
        return;
    }
    std::vector<UIComponent*> order;
    root->GetFocusableList(order, place);
    for (UIComponent* each : order) {
        if (leaves(each)) {
            break;
        }
        // A focusable ancestor of the leaving component encloses the gap and does not lie before
        // it, so it is skipped.
        if (!leaving.IsDescendantOf(each)) {
            before_ = each;
        }
    }
    if (before_) {
        const RectT<int> from = place->GetRectOnScreen();
        const RectT<int> to = before_->GetRectOnScreen();
        // Beside means that the vertical ranges overlap: 100 to 140 and 120 to 160 do, while 100
        // to 140 and 140 to 180 only touch, which gives FOCUS_UP.
        const bool isBeside = to.y < from.Bottom() && from.y < to.Bottom();
        const int across = to.x < from.x ? UIComponent::FOCUS_LEFT : UIComponent::FOCUS_RIGHT;
        side_ = isBeside ? across : UIComponent::FOCUS_UP;
    }
}

void FocusGap::MakeOrigin() const {
    if (before_) {
        MakeFocusOrigin(*before_, 1u << UIComponent::FOCUS_PREVIOUS | 1u << side_);
    }
}

FocusPlace::FocusPlace(const UIComponent& item) {
    const auto* container = QorDynamicCast<UIComponentContainer>(&item);
    // Follows the focused children down. If the item holds no focus, the path stays empty and
    // stands for the item itself.
    while (container != nullptr && container->GetFocusedChild() != nullptr) {
        const UIComponent* child = container->GetFocusedChild();
        way_.push_back(container->IndexOfChild(child));
        container = QorDynamicCast<UIComponentContainer>(child);
    }
}

FocusPlace::FocusPlace(const UIComponent& item, const UIComponent& part) {
    for (const UIComponent* link = &part; link != &item && link->GetParent() != nullptr;
         link = link->GetParent()) {
        // The walk goes up but the path is read downwards, hence the insertion at the front: child
        // 2 of child 0 gives {2}, then {0, 2}.
        way_.insert(way_.begin(), link->GetParent()->IndexOfChild(link));
    }
}

UIComponent* FocusPlace::FindCounterpart(UIComponent& item) const {
    UIComponent* counterpart = &item;
    for (const int place : way_) {
        const auto* container = QorDynamicCast<UIComponentContainer>(counterpart);
        counterpart = container != nullptr ? container->GetChildAt(place) : nullptr;
    }
    return counterpart;
}

UIComponent* FocusPlace::FindIn(UIComponent& item) const {
    std::vector<UIComponent*> order;
    if (auto* container = QorDynamicCast<UIComponentContainer>(&item)) {
        container->GetFocusableList(order, nullptr);
    }
    // Not on another page, which would turn to it.
    const auto isInReach = [&](const UIComponent* part) {
        // A container also counts as in reach if something inside it is in the list.
        return part == &item || std::ranges::any_of(order, [part](const UIComponent* each) {
                   return each == part || each->IsDescendantOf(part);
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

}  // namespace KIVO::QOR
