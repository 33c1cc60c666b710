#pragma once

#include "qor/component/focus_keeper.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;
struct UIListParts;
struct UIUpdateAc;

/// Keeps the focus on its item across a layout pass, which may bind that to another component:
/// finds out for FocusKeeper where the item is now, and what lies beside it. The state of the list
/// has the record, for the application to read during the pass.
class UIListFocusKeeper {
public:
    UIListFocusKeeper(UIListComponent& list, UIListParts& parts) : list_(list), parts_(parts) {}

    void SetEnabled(bool enabled) { enabled_ = enabled; }
    bool IsEnabled() const { return enabled_; }

    /// At the beginning of the pass, when the positions of the items are already the new ones.
    void Save();
    /// For each report of the provider as it comes, also in the middle of the pass.
    void OnReported(const UIUpdateAc& op);
    /// At the end of the pass.
    void Recover();

    /// For each item that is given the focus, or whose part is.
    void OnFocusTaken(const UIComponent& item);

private:
    void ClearRecord();
    void WriteRecord(UIComponentOwner& owner);
    /// Finds out where the item is now, or what has taken its old place.
    void FindPosition(const UIComponentOwner& owner, int old);
    /// Whether the focus belongs to that item, or to its successor, and nobody has asked for it
    /// since.
    bool IsToBeRecovered() const;
    /// Null when it is out of view, or animates out of it.
    UIComponent* FindShownItem() const;

    UIListComponent& list_;
    UIListParts& parts_;
    bool enabled_ = true;
    FocusKeeper record_;
    int position_ = -1;     // of the item now, or of what has taken its place
    bool hasGone_ = false;  // it has, or any of them may show its data; or the list had no items
};

}  // namespace KIVO::QOR
