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
/// 1. The same part of the same item gets it. If the part can't take it now, nobody has the focus,
///    and the next key sets out from the part.
/// 2. When the item was removed, the counterpart of the part gets it: that in the next item, or
///    else in the one before. A text field neither inherits the focus nor passes it on, or the next
///    letter would fall into a text where nobody expects it.
/// 3. Otherwise nobody has the focus, and the next key sets out from the gap.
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
        UIComponent* item = nullptr;  // the item that shows the same data; null when none does
        bool hasGone = false;         // its data were removed, and are not only out of view
        // The items that may inherit the focus, by their positions. The nearest from `place` on is
        // preferred, and then the nearest before it, but none beyond a missing one.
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

/// Call it before a component is removed. If the focus, or the place from which the next key would
/// set out, is in it, returns the gap that it will leave: the next key sets out from right behind
/// the component before the gap, and so leads to what is put in there. Returns an origin without a
/// part for any other component, and for one at the beginning of the page.
WindowFocus::Origin FindFocusGap(UIComponent& leaving);

}  // namespace KIVO::QOR
