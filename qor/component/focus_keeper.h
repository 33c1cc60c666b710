#pragma once

#include <map>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"
#include "qor/component/window_focus.h"

namespace KIVO::QOR {

/// Where a part is inside an item. Another item may have its counterpart there.
class FocusPlace {
public:
    /// The item itself.
    FocusPlace() = default;
    FocusPlace(const UIComponent& item, const UIComponent& part);

    /// Null when the item has none.
    UIComponent* FindCounterpart(UIComponent& item) const;
    /// The counterpart when it can take the focus, or else the item, or else the first in it that
    /// can. Null when there is none.
    UIComponent* FindIn(UIComponent& item) const;

private:
    std::vector<int> indices_;  // of the children, from the item down
    int id_ = -1;               // of the part; goes before its place
};

/// Decides who has the focus after a container has changed what it shows. The rule is the same for
/// lists, list containers and pages:
///
/// 1. The same part of what shows the same data has it. If it can't take it now, nobody has it, and
///    keys set out from there.
/// 2. When the item has gone, its counterpart in the next item has it, or else that in the one
///    before. It is never a text, into which the next letter would fall, and a text has none.
/// 3. Or else nobody has it, and keys set out from the gap.
///
/// The container sees to it that whoever has asked for the focus meanwhile keeps it.
class FocusKeeper {
public:
    /// Notes nothing.
    FocusKeeper() = default;
    /// Before the change: notes which part of an item has the focus. While nobody has it, that is
    /// the part from which keys set out.
    explicit FocusKeeper(UIComponentContainer& container);

    /// The child of the container in which that part lies. Null when it lies in none.
    UIComponent* GetItem() const { return item_.Get(); }
    UIComponent* GetPart() const { return part_.Get(); }
    bool IsLost() const { return isLost_; }
    /// Whether keys would have set out from behind the part.
    bool IsBehindPart() const { return (sidesOfPart_ >> UIComponent::FOCUS_PREVIOUS & 1) != 0; }
    /// Whether a text had the focus, or has left the gap from which keys would have set out.
    bool IsTyping() const { return isText_ || sidesOfPart_ != 0; }

    /// What a container shows after the change.
    struct Shown {
        UIComponent* item = nullptr;  // that has the same data
        bool hasGone = false;         // or else the item may only be out of view
        // Who may inherit the focus, by positions: the nearest from `place` on, or else before it.
        std::map<size_t, UIComponent*> items;
        size_t place = 0;
        UIComponent::FocusSide sideOfNext = UIComponent::FOCUS_DOWN;
    };
    void Recover(UIComponentContainer& container, const Shown& shown) const;

private:
    UIComponent* FindSamePart(UIComponent& item) const;
    UIComponent* FindHeir(const Shown& shown) const;

    SharedDataPointer<UIComponent> item_;
    SharedDataPointer<UIComponent> part_;
    FocusPlace place_;          // of that part in that item
    bool isLost_ = false;       // nobody had the focus
    bool isText_ = false;       // the part is one that can be edited
    uint32_t sidesOfPart_ = 0;  // as in WindowFocus::Origin
};

/// The gap that a component is about to leave which takes the focus along, or the place where that
/// was lost. Keys set out from right behind what comes before it, and so lead to what is put in its
/// place. Without a part for any other, and at the beginning of the page.
WindowFocus::Origin FindFocusGap(UIComponent& leaving);

}  // namespace KIVO::QOR
