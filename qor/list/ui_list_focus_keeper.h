#pragma once

#include <cstdint>

#include "base/shared_data_pointer.h"
#include "qor/component/focus_place.h"

namespace KIVO::QOR {

class UIComponent;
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
    /// Gives the focus back to it, or else to an item near its place, and forgets the record.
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
    /// Whether somebody has asked for the focus during the pass, and keeps it or waits for it.
    bool IsTaken() const;
    void GiveBack();
    /// Whether the focus belongs to a shown item, and is on none.
    bool IsFocusAstray() const;
    /// Whether a list in the item, or anything else there that looks after the focus, has held the
    /// part and left the focus to nobody.
    bool IsLeftToItem() const;
    /// Gives the focus back to the same part of the same item. One that is disabled or hidden now
    /// leaves it to nobody, as the next key might act elsewhere. So does a text that has gone.
    /// False when the focus is to go to another item.
    bool RefocusItem();
    /// The next key that moves the focus sets out from that part, or else from the item, or from
    /// where that was between its neighbours, or else from the list.
    void LeaveToNobody();
    /// The same for a focus that an item still has.
    void TakeToNobody();
    /// Null when it has gone.
    UIComponentOwner* FindItem() const;
    /// Null also when it is out of view, or animates out of it.
    UIComponent* FindShownItem() const;
    UIComponent* GetShownView(const UIComponentOwner* owner) const;
    /// Of that item, whether it can take the focus or not.
    UIComponent* FindSamePart() const;
    void RefocusFromRecord();
    /// In an item, the one with the recorded id, or else the counterpart of what had the focus.
    UIComponent* FindFocusTarget(UIComponent& view) const;
    /// In the first item that has one, from its place on, or else before it.
    UIComponent* FindNextTarget() const;

    UIListComponent& list_;
    UIListParts& parts_;
    bool enabled_ = true;
    bool recorded_ = false;                // an item had the focus, or the list for want of any
    SharedDataPointer<UIComponent> part_;  // that had it, or from which it has been lost before
    uint32_t sides_ = 0;                   // if it was lost beside the part: where that lies
    FocusPlace place_;                     // in that item
    int position_ = -1;                    // of that item, after the changes
    int next_ = 0;                         // the item itself, or what follows one that has gone
    bool isTyping_ = false;                // it was on a text that can be edited
    bool hasGone_ = false;                 // that item has, or it may be any of them now
    bool isTaken_ = false;                 // by an item that has asked for it since
};

}  // namespace KIVO::QOR
