#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"
#include "qor/widget/data/item_geometry.h"

namespace KIVO::QOR {

class PartPath;
class UIBaseDataComponent;

/// Finds the component that gets the focus when a key moves it in a data container, the list.
///
/// 1. Find searches in the focused item, then in the items beside it, one after the other.
/// 2. If the next item has no component yet, Find moves the window of items there. The search is
///    then pending: the focus stays where it is until the next layout.
/// 3. When that layout has loaded the items, Continue starts the search again from the same item,
///    and loads further ones as long as none can take the focus. If Tab finds none, the list shows
///    what it showed before.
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

    // The pending search. -------------------------------------------------------------------------

    bool IsPending() const { return start_ != NONE; }
    /// Returns the position of the item from which the search continues. That is the item count for
    /// a search that comes from behind the list, and NONE without a pending search.
    size_t GetStart() const { return start_; }
    /// Updates the start after a change of the data. `newPosition` is that of its item, or NONE if
    /// it was removed. The search then starts from the item before or after the gap at
    /// `removedFrom`.
    void MoveStart(size_t newPosition, size_t removedFrom);
    void Cancel() { start_ = NONE; }
    /// Returns the component from which the key of the pending search started. Null without one.
    UIComponent* GetKeyStart() const { return IsPending() ? search_.from.Get() : nullptr; }
    /// Called when the window of items is laid out. Moves the focus if a search is pending.
    void Continue();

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
    /// arrow the counterpart of the focused part, or another part before it. `path` is the place of
    /// the focused part in its own item. Returns null if nothing there can take the focus.
    UIComponent* FindFirstPart(UIComponent& item, const PartPath& path, UIComponent& focused,
                               FocusSide side);
    /// Returns the item that the layout manager places next to `item` on this side, or null if
    /// there is none. Also returns null if it has no component yet. If `mayLoad` is set or
    /// KeepsFocusInWindow is true, this function then calls LoadAndWait.
    UIComponent* FindNearestComponent(UIComponent* item, FocusSide side, bool mayLoad);
    /// Moves the window by so many items, and makes the search pending.
    void LoadAndWait(size_t startPosition, int64_t windowShift, FocusSide side);
    /// Returns whether a search from `item` may load further items. It may not if `item` could take
    /// the focus but something else has it: an application that asks for the order of focus, item
    /// by item, would load thousands of items.
    bool CanLoadMoreForFocus(UIComponent& item);
    /// Returns whether the focused item stays in view if the window moves by `shift` items. If so,
    /// a search from any item may load further ones: Enter in a text field has to find the next
    /// field, which may lie behind items without one.
    bool KeepsFocusInWindow(int64_t shift) const;
    /// Returns the part of `item` that an arrow reaches before `target`, or else `target` itself.
    UIComponent* FindFirstOnWay(UIComponent& focused, UIComponent& item, UIComponent& target,
                                FocusSide side);
    /// Scrolls `item` into view, unless that would move the focused item out of it. Returns whether
    /// it scrolls.
    bool ScrollIntoViewBeside(UIComponent& focusedItem, UIComponent& item);

    // Into the list. ------------------------------------------------------------------------------

    /// Returns the component that a key reaches when the list itself has the focus. If nothing in
    /// view can take the focus, Tab searches the other items. An arrow key scrolls on, and the list
    /// keeps the focus.
    UIComponent* FindFocusOrScroll(FocusSide side);
    /// Returns the component of the last item that gets the focus when a key leads into the list
    /// backwards. Returns the list itself until the next layout has built that item.
    UIComponent* FindFocusFromBehind();

    /// Makes the search pending. The next layout continues it from the item at `startPosition`, or
    /// from behind the list if that is the item count.
    void Wait(size_t startPosition, FocusSide side);
    /// Moves the window, and makes the search pending. Returns false if the window can't move, or
    /// if the search has loaded enough.
    bool MoveWindowAndWait(size_t originItem, size_t startPosition, FocusSide side);
    /// Searches again from the start of the pending search, and moves the focus. If that needs
    /// further items, the search is pending again. If it was in vain, calls GoBack.
    void MoveFocusFromStart();
    /// Returns whether the component is, or lies in, an item of the window. False for an item in
    /// use that the window has left behind.
    bool IsInWindow(UIComponent* part) const;
    /// Called when the search was in vain. Shows again what the list showed before, and lets the
    /// key lead from where it started to what has a component there, in the list or outside.
    void GoBack();

    /// What is known of the search from the key on.
    struct Search {
        /// The component from which the key started, in the list or behind it.
        SharedDataPointer<UIComponent> from;
        /// How often the search may still move the window. If an item takes half a millisecond to
        /// make, so many take a tenth of a second, for which the user waits.
        int loadsLeft = 200;
        /// The origin item before the search moved the window; NONE if it has not.
        size_t originItem = NONE;
        /// An item in view at that time, and its place. Empty if there was none.
        std::optional<ItemGeometry::Anchor> anchor = {};
    };

    UIBaseDataComponent& list_;
    size_t start_ = NONE;
    FocusSide side_ = UIComponent::FOCUS_NEXT;
    Search search_;
    bool isContinuing_ = false;  // set while Continue runs, whose calls of Find begin no new search
};

}  // namespace KIVO::QOR
