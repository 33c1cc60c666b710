#pragma once

#include <map>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"
#include "qor/component/window_focus.h"

namespace KIVO::QOR {

/// Where a component, the part, lies in an item of a container. Another item may have its
/// counterpart at the same place.
class PartPath {
public:
    /// Creates the path to the item itself.
    PartPath() = default;
    PartPath(const UIComponent& item, const UIComponent& part);

    /// Returns the component with the id of the part, or else the one at the same place in the
    /// item. Null if there is neither.
    UIComponent* FindCounterpart(UIComponent& item) const;
    /// Returns the counterpart if it can take the focus, or else the item, or else the first
    /// component in it that can. Null if there is none.
    UIComponent* FindIn(UIComponent& item) const;

private:
    std::vector<int> indices_;  // indices of the children, from the item down
    int id_ = -1;               // id of the part, or -1 if it has none
};

/// Decides which component has the focus after a container has changed what it shows. The items are
/// the children of the container. The part is the component in an item that had the focus before,
/// or was about to get it, or from which the next key would have started.
///
/// The rule is the same for lists, list containers and pages:
///
/// 1. The same part of the same item gets the focus, as soon as it can take it.
/// 2. If the item was removed or is out of view, the part's successor gets the focus: its
///    counterpart in the next item, or else in the one before. A text field has no successor, and
///    is not a successor itself: the user would type on into another text.
/// 3. Otherwise nothing has the focus, and the next key starts from the gap.
///
/// Only the place of the focus moves, and no component gets it, if the page is blocked, or if keys
/// only started from the part (see IsWaiting) and its item was not removed.
///
/// Containers call `Recover` only if nothing else has got the focus meanwhile: see IsFocusFree.
class FocusKeeper {
public:
    /// Creates an empty object, without an item.
    FocusKeeper() = default;
    /// To be called before the change. Stores the part that has the focus or is about to get it. If
    /// there is none, stores the place in the container at which the focus was lost.
    explicit FocusKeeper(UIComponentContainer& container);

    /// Returns the item in which the stored part lies. Null if nothing was stored.
    UIComponent* GetItem() const { return item_.Get(); }
    UIComponent* GetPart() const { return place_.component.Get(); }
    /// Returns whether the part is to get the focus after the change. If not, keys only start from
    /// there.
    bool IsWaiting() const { return place_.kind != WindowFocus::Place::START; }
    /// Returns whether the place is a gap behind the part, from which Shift+Tab leads to the part.
    bool IsBehindPart() const {
        return (place_.keysToComponent & (1u << UIComponent::FOCUS_PREVIOUS)) != 0;
    }
    /// Returns whether the part is a text that can be edited, or the place is a gap. Neither has a
    /// successor.
    bool IsTextOrGap() const { return isText_ || place_.keysToComponent != 0; }

    /// What a container shows after the change.
    struct Shown {
        UIComponent* item = nullptr;  // the item that shows the same data; null if none does
        bool isItemRemoved = false;   // its data were removed, and are not only out of view
        // The items that may inherit the focus, by their positions. The search goes forward from
        // `position`, and then back from the item before it. It stops at a position without an
        // item.
        std::map<size_t, UIComponent*> items;
        size_t position = 0;  // position of the item, or of the gap that it has left
        // The arrow key that leads from an item to the next one.
        UIComponent::FocusSide sideOfNext = UIComponent::FOCUS_DOWN;
    };
    /// Gives the focus to a component, or moves its place, by the rule above.
    void Recover(UIComponentContainer& container, const Shown& shown) const;

private:
    /// Where the focus goes on, or with `getsFocus` unset only the next key. Null for the gap.
    struct Target {
        UIComponent* component;
        bool getsFocus;
    };
    Target FindTarget(UIComponentContainer& container, const Shown& shown) const;
    /// Returns the part if it still lies in the item, or else its counterpart if that can stand in
    /// for it. Null if there is neither.
    UIComponent* FindSamePart(UIComponent& item) const;
    /// Returns a place at a component that stands in for the part. If the place of the focus was a
    /// gap beside the part, returns the gap on the same side of the component.
    WindowFocus::Place MakePlace(UIComponentContainer& container, UIComponent& component,
                                 bool getsFocus) const;
    /// Returns the component that inherits the focus. If no item can take it, that is the container
    /// itself, so that keys can scroll it. Null if only a text could inherit the focus.
    UIComponent* ChooseSuccessor(UIComponentContainer& container, const Shown& shown) const;
    /// Returns the successor in the items from `shown.position` on. If there is none, or if it is a
    /// text, prefers the one in the items before. Null if no item can take the focus.
    UIComponent* FindSuccessor(const Shown& shown) const;

    SharedDataPointer<UIComponent> item_;
    WindowFocus::Place place_;
    PartPath path_;        // from the item to the part of the place
    bool isText_ = false;  // the part is one that can be edited
};

/// Returns the component before this one in the order of Tab, or null for the first of its page.
UIComponent* FindPreviousInTabOrder(const UIComponent& component);

/// To be called before a component is removed. Forgets the places in it, and returns a gap for each
/// of them and for the focus, to be passed to WindowFocus::SetPlace after the removal. The next key
/// then leads to a component that was put into the gap, or else to its neighbours.
///
/// If the component lies over a container, as a dialog lies over a page, returns that container in
/// place of the gap. Returns nothing for the first component of a page.
std::vector<WindowFocus::Place> TakeFocusGaps(UIComponent& leaving);

}  // namespace KIVO::QOR
