#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

class PartPath;
class UIBaseDataComponent;

/// Finds the component that gets the focus when a key moves it in a data container, the list.
///
/// 1. Find searches in the focused item, then in the items beside it, one after the other.
/// 2. If the next item has no component yet, the list loads it at once, out of view, and the search
///    goes on. The list does not move: it scrolls only when the item has got the focus.
/// 3. If no item can take the focus, Tab leads out of the list, and an arrow scrolls on. The next
///    layout releases the items that were loaded for the search.
///
/// So nothing is stored between two calls, and lists in the items of a list can search in turn.
class ItemFocus {
public:
    using FocusSide = UIComponent::FocusSide;

    explicit ItemFocus(UIBaseDataComponent& list) : list_(list) {}

    /// Returns the component that a key reaches from `focused`, which may be outside the list.
    /// Returns null if the key leads out of the list.
    UIComponent* Find(UIComponent* focused, FocusSide side);
    /// Returns the side of the screen on which the next item lies for FOCUS_NEXT, or the previous
    /// one for FOCUS_PREVIOUS.
    FocusSide GetSideInOrder(FocusSide side) const;

private:
    static constexpr size_t NONE = SIZE_MAX;

    // From the focused item. ----------------------------------------------------------------------

    /// Returns the part of `item` that the key reaches next after `focused`, or null.
    static UIComponent* FindNextPart(UIComponent& item, UIComponent& focused, FocusSide side);
    /// Returns the parts of an item that can take the focus, in the order of Tab, or of Shift and
    /// Tab for FOCUS_PREVIOUS. `present` is the part that has the focus, and is included even if it
    /// is disabled.
    static std::vector<UIComponent*> GetTabOrder(UIComponent& item, FocusSide side,
                                                 UIComponent* present = nullptr);
    /// Searches the items on this side of `item`, one after the other.
    UIComponent* FindInNextItems(UIComponent& item, UIComponent& focused, FocusSide side);
    /// Returns the component to which the key leads in `item`: for Tab the first part, and for an
    /// arrow the counterpart of the focused part, or another part before it, or else what lies
    /// ahead on the screen. `path` is the place of the focused part in its own item. Returns null
    /// if nothing there can take the focus.
    UIComponent* FindFirstPart(UIComponent& item, const PartPath& path, UIComponent& focused,
                               FocusSide side);
    /// Returns the item that the layout manager places next to `item` on this side, or null if
    /// there is none. If it has no component yet, loads up to `mostToLoad` items to reach it.
    UIComponent* FindNearestComponent(UIComponent* item, FocusSide side, size_t mostToLoad);
    /// Returns whether the list scrolls to another item, and releases `item` when it arrives. Its
    /// window is there already, so it can't load the items beside `item`.
    bool IsListLeaving(const UIComponent& item) const;
    /// Returns whether the list can load items now: not during a layout, or while it calls the
    /// host.
    bool MayLoad() const;
    /// Loads further items in the direction of this position. Returns false if it can't, or if that
    /// many are loaded already.
    bool LoadTowards(size_t position, size_t mostToLoad);
    /// Returns how many further items a search from `item` may load. These are few if something
    /// else has the focus: an application that asks for the order of focus, item by item, would
    /// load thousands of items.
    size_t GetMostItemsToLoad(UIComponent& item);
    /// Returns the part of `item` that an arrow reaches before `target`, or else `target` itself.
    UIComponent* FindFirstOnWay(UIComponent& focused, UIComponent& item, UIComponent& target,
                                FocusSide side);
    /// Returns the part of `item` that lies straight ahead of `focused` on this side, or else the
    /// one that lies least to the side of that. Returns null if nothing there can take the focus.
    UIComponent* FindPartAhead(UIComponent& item, UIComponent& focused, FocusSide side);
    /// Returns whether something in `item` scrolls the part, as a list in it does.
    static bool IsScrolledWithin(const UIComponent& item, const UIComponent& part);
    /// Called for an arrow if no further item takes the focus, the outermost of which is `last`.
    /// Scrolls on, by one view at most. Returns the component that has the focus then: `focused` if
    /// it stays in view, or the list. Returns null if the list can't scroll any further.
    UIComponent* ScrollOn(UIComponent& item, UIComponent& last, UIComponent& focused,
                          FocusSide side);
    /// Scrolls `item` into view, unless most of the focused item would leave it. Returns whether it
    /// scrolls.
    bool ScrollIntoViewBeside(UIComponent& focusedItem, UIComponent& item);

    // Into the list. ------------------------------------------------------------------------------

    /// Returns the component that a key reaches when the list itself has the focus, or is leaving
    /// the item that has it. If nothing in view can take the focus, Tab searches the other items.
    /// An arrow key scrolls on, and the list keeps the focus.
    UIComponent* FindFocusOrScroll(FocusSide side);
    /// Returns the last component that can take the focus, for a key that leads into the list
    /// backwards. Shows the end of the list, unless nothing there can take the focus.
    UIComponent* FindFocusFromBehind();

    UIBaseDataComponent& list_;
};

}  // namespace KIVO::QOR
