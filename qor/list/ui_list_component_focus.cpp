// The focus in a list: the functions for the search, and keeping the focused item in view.

#include <algorithm>
#include <cstdint>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/part_to_show.h"
#include "qor/component/window_focus.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/scroll/content_scroll.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/stick/ui_stick_helper.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

/// Returns the rectangle of the component in its own coordinates.
RectT<int> OwnRect(const UIComponent& component) {
    return {0, 0, component.GetWidth(), component.GetHeight()};
}

/// Like OwnRect, but with the adornments of an item if their size is known.
RectT<int> AdornedOwnRect(const UIComponent& component) {
    const UIListLayoutConfig* config = UIListLayoutConfig::Of(&component);
    if (config == nullptr || config->GetInsetsDirty()) {
        return OwnRect(component);
    }
    const UIAround& insets = *config->GetDecorInsets();
    return {SaturatedInt(-int64_t{insets.left}), SaturatedInt(-int64_t{insets.top}),
            SaturatingAdd(component.GetWidth(), insets.left, insets.right),
            SaturatingAdd(component.GetHeight(), insets.top, insets.bottom)};
}

/// Returns the point of the container from which the frames of its children are measured.
Vector2<int> ChildOrigin(UIComponent& container) {
    if (QorDynamicCast<UIListComponent>(&container) != nullptr) {
        return {};  // the frames of items include the paddings of the list
    }
    return {container.GetContentLeft(), container.GetContentTop()};
}

}  // namespace

// The search. -------------------------------------------------------------------------------------

bool UIListComponent::DispatchKeyEvent(const KeyEvent& event) {
    focusSearch_.OnKey(event);
    return UIComponentContainer::DispatchKeyEvent(event);
}

void UIListComponent::ScrollByFocusChange() {
    focusSearch_.LayOutNextItem();
}

UIComponent* UIListComponent::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    return focusSearch_.FindFocusableComponent(focused, side);
}

UIComponent::FocusSide UIListComponent::GetSideInOrder(FocusSide side) const {
    return focusSearch_.GetSideInOrder(side);
}

bool UIListComponent::IsPreferredNextFocus(UIComponent* focused, UIComponent* next, int direction) {
    return focusSearch_.IsPreferredNextFocus(focused, next, direction);
}

bool UIListComponent::IsCollapsed() const {
    return IsAttachedToWindow() && parts_.layout &&
           LayoutAxis(parts_.layout->CanScrollVertically()).ContentSize(*this) <= 0;
}

void UIListComponent::GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) {
    if (!parts_.layout) {
        return;
    }
    if (IsCollapsed()) {
        if (current != nullptr && current->IsWithin(*this)) {
            list.push_back(current);  // a key may start there
        }
        return;
    }
    std::vector<UIComponent*> ignored = list;
    const bool mustNotFocus = parts_.layout->OnGetFocusableList(this, ignored);
    if (mustNotFocus) {
        return;
    }
    const size_t countBefore = list.size();
    UIComponentContainer::GetFocusableList(list, current);
    const auto firstAdded = list.begin() + static_cast<ptrdiff_t>(countBefore);
    // A key does not lead into a hidden child, but may start there.
    list.erase(std::remove_if(firstAdded, list.end(),
                              [&](UIComponent* each) {
                                  const UIComponent* item = FindContainingChildView(each);
                                  return each != current && item != nullptr &&
                                         parts_.children->IsHidden(*item);
                              }),
               list.end());
    // Some managers do not keep their children in the order of the items. The list itself has no
    // position, and so comes first.
    std::ranges::stable_sort(firstAdded, list.end(), {}, [this](UIComponent* component) {
        return GetChildLayoutPosition(FindContainingChildView(component));
    });
}

RectT<int> UIListComponent::GetRectForFocus(UIComponent& component) {
    // Use the frames of the layout: on the screen, the items still lie where they were last drawn.
    RectT<int> rect = OwnRect(component);
    OffsetDescendantRectToCoords(&component, &rect);
    return rect;
}

void UIListComponent::TakeLostFocus() {
    // If an item is to get the focus back, the list must not take it.
    if (IsFocusFree(*this) && FindLostFocus(*this) == nullptr) {
        RequestFocus();
    }
}

// Keeping the focused item in view. ---------------------------------------------------------------

void UIListComponent::RequestChildFocus(UIComponent& child, UIComponent* focused) {
    if (!parts_.layout) {
        return;
    }
    const FocusCause cause = GetFocusCause(*this);
    if (cause == FocusCause::RETURN) {  // does not scroll: the user may have scrolled away
        UIComponentContainer::RequestChildFocus(child, focused);
        return;
    }
    // 1. Stop a smooth scroller that would move the component out of view.
    if (focused != nullptr && parts_.layout->IsSmoothScrolling() && !IsCalculatingLayout() &&
        cause == FocusCause::KEY && !GetViewport(child).Contains(child.GetRect())) {
        StopScroll();
    }

    // 2. Scroll to the component, if the layout manager allows it.
    const bool mustNotScroll =
        parts_.layout->OnRequestChildFocus(this, parts_.state, &child, focused);
    if (focused != nullptr && !mustNotScroll) {
        ScrollToNewFocus(child, *focused);
    }

    // 3. Store the child as the focused one, unless the scroll has removed it.
    if (focused != nullptr) {
        pass_.GetFocusKeeper().OnFocusTaken(child);
    }
    if (child.GetParent() == this) {
        UIComponentContainer::RequestChildFocus(child, focused);
        if (UIStickHelper* helper = GetStickHelper()) {
            helper->AlignForFocus();
        }
    }
}

void UIListComponent::ScrollToNewFocus(UIComponent& child, UIComponent& focused) {
    const UIListFlinger& flinger = *GetListFlinger();
    const FocusCause cause = GetFocusCause(*this);
    if (flinger.IsFlinging() && cause == FocusCause::SUCCESSOR) {
        return;
    }
    // End a fling, which would move the component out of view again. The fling goes on only if a
    // listener moves the focus, without a key, during a layout or a step of the fling.
    const bool isInStep = IsCalculatingLayout() || flinger.IsStepping();
    if (flinger.IsFlinging() && (!isInStep || cause == FocusCause::KEY)) {
        GetScrolling().SetState(ScrollState::IDLE);
    }
    RequestChildOnScreen(&child, &focused);
}

PartToShow UIListComponent::FindPartToShow(const UIComponent& child, UIComponent& focused) {
    // Other containers between the component and the list may still scroll. PartToShow finds out
    // where the component is after that.
    PartToShow part(focused, AdornedOwnRect(focused));
    part.GoUpTo(*this);
    // A user who types in an item needs the rest of it too, such as a label. But a list that need
    // not scroll stays where it is: a finger may just have tapped the text. A list that snaps would
    // scroll back, as its alignment only keeps the text in view.
    const bool scrolls =
        GetScrolling().GetDestination().IsFocusIn(child) ||
        GetScrolling().AlongScrollingAxes(part.GetMoveDistance()) != Vector2<int>();
    if (scrolls && focused.isCurrentViewEditable() && GetStickHelper() == nullptr) {
        RectT<int> item = AdornedOwnRect(child);
        RectOffset(&item, child.GetLeft(), child.GetTop());
        part.SetSurroundings(item);
    }
    return part;
}

bool UIListComponent::RequestChildOnScreen(UIComponent* child, UIComponent* focused,
                                           bool immediate) {
    if (child == nullptr || !parts_.layout) {
        return false;
    }
    RectT<int> rect = AdornedOwnRect(*child);
    if (focused != nullptr) {
        rect = FindPartToShow(*child, *focused).GetRectShownAfterMove();
        OffsetRectIntoDescendantCoords(child, &rect);
    }
    const bool scrolls = parts_.layout->RequestChildViewOnScreen(
        this, child, rect, immediate, /*keepFocusedChildVisible=*/focused == nullptr);
    if (scrolls && !immediate && focused != nullptr) {
        GetScrolling().GetDestination().SetToFocus(GetChildLayoutPosition(child), *focused);
    }
    return scrolls;
}

RectT<int> UIListComponent::GetViewport(const UIComponent& /*child*/) const {
    // The frames of the children do not include the rest of the running scroll yet. So return the
    // part of the content that will be in view after the scroll.
    const Vector2<int> remaining = GetRemainingScroll();
    RectT<int> viewport = GetContentRect();
    viewport.x = SaturatingAdd(viewport.x, remaining.x);
    viewport.y = SaturatingAdd(viewport.y, remaining.y);
    return viewport;
}

Vector2<int> UIListComponent::GetRemainingScroll() const {
    return GetListFlinger()->GetRemainingScroll();
}

void UIListComponent::ScrollAtOnce(const Vector2<int>& by) {
    if (by != Vector2<int>() || GetListFlinger()->IsFlinging()) {
        const Vector2<int> offset = GetRemainingScroll() + by;
        StopScroll();
        ScrollBy(offset.x, offset.y);
        if (UIStickHelper* helper = GetStickHelper()) {
            helper->AlignForCursor();
        }
    }
}

bool UIListComponent::ScrollBackToEdited(UIComponent& child) {
    const UIComponentOwner* owner = GetChildComponentOwnerIn(&child);
    if (owner == nullptr || owner->IsRemoved() || !parts_.children->IsHidden(child)) {
        return false;
    }
    ScrollToPosition(owner->GetPosition());
    return true;
}

void UIListComponent::OffsetDescendantRectToCoords(UIComponent* descendant, RectT<int>* rect) {
    OffsetRectBetweenParentAndChild(descendant, rect, /*childToParent=*/true,
                                    /*clipToBounds=*/false);
}

void UIListComponent::OffsetRectIntoDescendantCoords(UIComponent* descendant, RectT<int>* rect) {
    OffsetRectBetweenParentAndChild(descendant, rect, /*childToParent=*/false,
                                    /*clipToBounds=*/false);
}

void UIListComponent::OffsetRectBetweenParentAndChild(UIComponent* descendant, RectT<int>* rect,
                                                      bool childToParent, bool clipToBounds) {
    if (descendant == nullptr || rect == nullptr) {
        return;
    }
    const int64_t sign = childToParent ? 1 : -1;
    for (UIComponent* inner = descendant; inner != this; inner = inner->GetParent()) {
        UIComponent* outer = inner->GetParent();
        if (outer == nullptr) {
            LogError("The parameter must be a descendant of ListComponent");
            return;
        }
        const bool clip = clipToBounds && outer != this;
        if (clip && !childToParent) {
            *rect = rect->IntersectRect(OwnRect(*outer));
        }
        const Vector2<int> origin = ChildOrigin(*outer);
        const Vector2<int> scroll = ContentScrollOf(*inner);
        const int64_t x = int64_t{origin.x} + inner->GetLeft() - scroll.x;
        const int64_t y = int64_t{origin.y} + inner->GetTop() - scroll.y;
        rect->x = SaturatedInt(rect->x + sign * x);
        rect->y = SaturatedInt(rect->y + sign * y);
        if (clip && childToParent) {
            *rect = rect->IntersectRect(OwnRect(*outer));
        }
    }
}

}  // namespace KIVO::QOR
