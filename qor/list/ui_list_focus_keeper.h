#pragma once

#include "qor/component/focus_keeper.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;
struct UIListParts;

/// Keeps the focus on its item across a layout pass, which may bind that to another component. The
/// state of the list has the record, for the application to read during the pass.
class UIListFocusKeeper {
public:
    UIListFocusKeeper(UIListComponent& list, UIListParts& parts) : list_(list), parts_(parts) {}

    void SetEnabled(bool enabled) { enabled_ = enabled; }
    bool IsEnabled() const { return enabled_; }

    /// Notes which item has the focus.
    void Save();
    /// Finds out where that item is now, has the focus given back, and forgets the record.
    void Recover();

    /// For each item that is given the focus, or whose part is.
    void OnFocusTaken(const UIComponent& item);
    /// After a pass: brings one into view that was given the focus while the pass was due, or in
    /// its middle.
    void ShowNewFocus(bool immediate);

private:
    void ClearRecord();
    /// Shows the item at once to which the list scrolls, when the pass would drop it or new data
    /// have another item at its place.
    void EndWayTo(const UIComponentOwner& owner);
    /// After a change of all the data: whether none of them has the id of the item.
    bool IsMissing() const;
    /// Whether the focus belongs to that item, or to its heir, and nobody has asked for it since.
    bool IsToBeRecovered() const;
    /// Null when it is out of view, or animates out of it.
    UIComponent* FindShownItem() const;

    UIListComponent& list_;
    UIListParts& parts_;
    bool enabled_ = true;
    FocusKeeper record_;
    bool hadFocus_ = false;  // an item, or the list for want of any
    int position_ = -1;      // of that item, after the changes
    int next_ = 0;           // the item itself, or what follows one that has gone
    bool hasGone_ = false;   // that item has, or it may be any of them now
    bool isTaken_ = false;   // by an item that has asked for the focus since
};

}  // namespace KIVO::QOR
