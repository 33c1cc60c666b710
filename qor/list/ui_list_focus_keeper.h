#pragma once

#include "qor/component/focus_keeper.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;
struct UIListParts;
struct UIUpdateAc;

/// Keeps the focus on its item across a layout pass, which may show the item in another component.
/// FocusKeeper decides who gets the focus; this class tells it where the item is now, and which
/// items lie beside it. During the pass, the application can read in UIState which item had the
/// focus.
class UIListFocusKeeper {
public:
    UIListFocusKeeper(UIListComponent& list, UIListParts& parts) : list_(list), parts_(parts) {}

    void SetEnabled(bool enabled) { enabled_ = enabled; }
    bool IsEnabled() const { return enabled_; }

    /// Records which item has the focus. Called at the beginning of a pass, when the reported
    /// changes of the data have been applied.
    void Save();
    /// Updates the recorded position. Called as soon as the provider reports a change of its data,
    /// even during a pass.
    void OnDataChangeReported(const UIUpdateAc& op);
    /// Gives the focus back to the recorded item, or to its successor. Called at the end of a pass.
    void Recover();
    /// Called when an item, or a part of it, has been given the focus. If a layout is pending, the
    /// list scrolls to the item after that layout.
    void OnFocusTaken(const UIComponent& item);

private:
    /// Forgets the recorded item, also in UIState.
    void ClearRecord();
    /// Writes to UIState, for the application, which item has the focus. `owner` is that of the
    /// recorded item.
    void WriteToState(UIComponentOwner& owner);
    /// Sets position_ and isItemGone_ for the item of `owner`. After a change of all the data, the
    /// item may have left its last known position.
    void RecordPosition(const UIComponentOwner& owner, int lastKnownPosition);
    /// Prepares the recorded item, which has the focus, for the layout. `hasMoved` tells whether it
    /// has another position than before the change of the data.
    void PrepareFocusedItem(bool hasMoved);
    /// Returns whether Recover has to give the focus back, or to move the place from which keys
    /// start. Returns false if a shown item has the focus, or if another component has asked for it
    /// meanwhile.
    bool IsToBeRecovered() const;
    /// Returns whether a component outside the list is about to get the focus.
    bool IsFocusRequestedElsewhere() const;
    /// Returns whether the child, which contains the focus, may keep it: the child is a shown item,
    /// or the user types in it.
    bool MayKeepFocus(const UIComponent& child) const;
    /// Returns the component of the recorded item. Null if the item is gone or out of view, or if
    /// its component stays only until an animation ends, or while the user types in it.
    UIComponent* FindShownItem() const;
    /// Describes the items after the pass, for record_.Recover.
    FocusKeeper::Shown DescribeShownItems() const;

    UIListComponent& list_;
    UIListParts& parts_;
    bool enabled_ = true;
    FocusKeeper record_;  // the part that has the focus, is to get it, or has lost it
    int position_ = -1;   // the present position of the item, or of the gap that it has left
    // Set if the item was removed, if all data have changed and the item can't be found again, or
    // if the list had the focus itself because it had no items.
    bool isItemGone_ = false;
};

}  // namespace KIVO::QOR
