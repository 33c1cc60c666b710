#pragma once

#include <vector>

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

class UIListComponent;
struct KeyEvent;
struct UIListParts;

/// Finds the component of a UIListComponent to which a key moves the focus. That can be in an item
/// that is not laid out yet.
///
/// The course of events for a key:
///
/// 1. OnKey stores the side to which the key moves the focus.
/// 2. FindFocusableComponent searches the items that are laid out, in the order of Tab or on the
///    side of an arrow key.
/// 3. If it finds nothing, LayOutForFocus has the layout manager lay out more items on that side,
///    and the search goes on there. At the end of the list it returns null, and the focus leaves
///    the list.
/// 4. When a component has got the focus, LayOutNextItem lays out more items on the same side, for
///    the next key.
class UIListFocusSearch {
public:
    using FocusSide = UIComponent::FocusSide;

    UIListFocusSearch(UIListComponent& list, UIListParts& parts) : list_(list), parts_(parts) {}

    /// Called for each key that the list gets.
    void OnKey(const KeyEvent& event);
    /// Does the work of UIListComponent::FindFocusableComponent.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side);
    /// Called when a component in the list has got the focus. If no other one on the side of the
    /// last arrow key can take it, lays out more items there. Does nothing after Tab.
    void LayOutNextItem();

    /// Returns the side of the next items for FOCUS_NEXT, and that of the previous items for
    /// FOCUS_PREVIOUS.
    FocusSide GetSideInOrder(FocusSide side) const;
    /// Does the work of UIListComponent::IsPreferredNextFocus.
    bool IsPreferredNextFocus(UIComponent* focused, UIComponent* next, int direction) const;

private:
    // The order of Tab, for FOCUS_NEXT and FOCUS_PREVIOUS. ----------------------------------------
    //
    // These functions return null after the last item and before the first: there the focus leaves
    // the list.

    UIComponent* FindNextInOrderOrLayOut(UIComponent& focused, FocusSide side);
    /// Searches only the items that are laid out.
    UIComponent* FindNextInOrder(UIComponent& focused, FocusSide side);
    /// Returns the components in the items that are laid out, in the order in which the key leads
    /// to them. Includes `current`, unless that is null or the list itself.
    std::vector<UIComponent*> GetTabOrder(UIComponent* current, FocusSide side) const;
    /// Returns the last child in the order of Tab, or the first one for FOCUS_PREVIOUS. Returns
    /// null if there are no items.
    UIComponent* FindOutermostChild(FocusSide side) const;
    /// Lays out more items until one of them has a component that can take the focus.
    UIComponent* LayOutInOrder(UIComponent& focused, FocusSide side);

    // Arrow keys. ---------------------------------------------------------------------------------

    /// If no component on that side can take the focus, lays out more items there. If these have
    /// none either, scrolls to them and returns `focused`.
    UIComponent* FindNextFocusOrLayOut(UIComponent& focused, FocusSide side);
    /// Searches only the items that are laid out. For a side across the direction of scrolling, may
    /// return a component of a container around the list.
    UIComponent* FindNextFocusInternel(UIComponent& focused, FocusSide side);
    UIComponent* FindNearestFocusableChild(UIComponent& focused, FocusSide side);
    /// Returns whether a key may scroll to `item`, which can't take the focus. False if that would
    /// move `focused` out of view while the user types in it.
    bool MayShowBeside(UIComponent& focused, UIComponent& item);

    // The way into the list. ----------------------------------------------------------------------

    /// Called when the list itself has the focus.
    UIComponent* FindFocusInside(FocusSide side);
    /// Returns the first component in view that can take the focus, or the last one if `side` leads
    /// back. Null for a side across the direction of scrolling.
    UIComponent* FindFocusInView(FocusSide side) const;
    /// Scrolls on by about one view. Returns false if the list can't scroll to that side.
    bool ScrollToNextView(FocusSide side);
    /// Called when Shift+Tab moves the focus into the list from behind. Brings the last component
    /// that can take the focus into view and returns it. If there is none, returns the list itself.
    /// Null if the list is empty, must not lay out items now, or keeps the focus out of them.
    UIComponent* FindFocusFromBehind();
    /// Jumps to the item at `position`, if it is not laid out. Then returns the last component that
    /// can take the focus. If there is none, lays out the items before that one, until one of them
    /// has such a component. After a jump, that component is in view. May return null.
    UIComponent* FindLastFocusableFrom(int position);
    /// Shows the item at `position` at once.
    void JumpTo(int position);
    /// Searches only the items that are laid out.
    UIComponent* FindLastFocusable();

    // For Tab and arrow keys. ---------------------------------------------------------------------

    /// Returns the component in the list that the application has set as the list's next focus on
    /// that side. Null if it has set none, or if that can't take the focus.
    UIComponent* FindChosenNextFocus(FocusSide side);
    /// Returns whether the side lies in the direction of scrolling. False for the order of Tab.
    bool IsAlongList(FocusSide side) const;
    bool MayLayOutForFocus() const;
    /// Has the layout manager lay out more items on that side of `from`, and returns the outermost
    /// one. Null if there are no more, or if `from` is not in the list.
    UIComponent* LayOutForFocus(UIComponent& from, FocusSide side);

    UIListComponent& list_;
    UIListParts& parts_;
    /// The side of the last key that can move the focus. FOCUS_NEXT also stands for Shift+Tab.
    FocusSide lastFocusSide_ = UIComponent::FOCUS_NEXT;
};

}  // namespace KIVO::QOR
