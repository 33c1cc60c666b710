#pragma once

#include "qor/component/focus_place.h"

namespace KIVO::QOR {

class UIComponent;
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

private:
    void ClearRecord();
    /// Whether the focus belongs to a shown item, and is on none.
    bool IsFocusAstray() const;
    /// What a bind has disabled or hidden while it had the focus. That goes to nothing else: the
    /// next key might act there, and one that moves the focus sets out from here.
    UIComponent* FindSwitchedOffPart() const;
    void RefocusFromRecord();
    /// What was being typed goes to the same text or to nobody: the next key that moves the focus
    /// sets out from there.
    void RefocusTyping();
    /// In its item, whether it can take the focus or not.
    UIComponent* FindTypedText(UIComponent& view) const;
    /// In an item, the one with the recorded id, or else the counterpart of what had the focus.
    UIComponent* FindFocusTarget(UIComponent& view) const;
    /// In the first item that has one, from the recorded position on, or else before it.
    UIComponent* FindNextTarget() const;

    UIListComponent& list_;
    UIListParts& parts_;
    bool enabled_ = true;
    bool recorded_ = false;  // an item had the focus when the pass began
    FocusPlace place_;       // in that item
    bool isTyping_ = false;  // it was on a text that can be edited
    bool isLost_ = false;    // and that item has gone, or may be any of them now
};

}  // namespace KIVO::QOR
