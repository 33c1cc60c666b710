#pragma once

#include <map>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component.h"
#include "qor/component/window_focus.h"

namespace KIVO::QOR {

/// Where a part is inside an item. Another item may have its counterpart there.
class PartPath {
public:
    /// The item itself.
    PartPath() = default;
    PartPath(const UIComponent& item, const UIComponent& part);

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
/// 1. The same part of the same item gets it, as soon as it can take it.
/// 2. When the item was removed, the counterpart of the part gets it: that in the next item, or
///    else in the one before. A text field neither inherits the focus nor passes it on, or the next
///    letter would fall into a text where nobody expects it.
/// 3. Otherwise nothing has the focus, and the next key starts from the gap.
///
/// In a blocked page, and for an item that had lost the focus before, the place moves in this way.
/// The container calls `Recover` only if IsFocusFree.
class FocusKeeper {
public:
    /// Notes nothing.
    FocusKeeper() = default;
    /// To be called before the change. Notes which part of an item has the focus or is about to get
    /// it, or else the place in the container.
    explicit FocusKeeper(UIComponentContainer& container);

    /// The child of the container in which that part lies. Null when it lies in none.
    UIComponent* GetItem() const { return item_.Get(); }
    UIComponent* GetPart() const { return place_.part.Get(); }
    /// Whether the part gets the focus after the change. If not, keys only start from there.
    bool IsWaiting() const { return place_.kind != WindowFocus::Place::START; }
    /// Whether the place is a gap behind the part.
    bool IsBehindPart() const {
        return (place_.sidesOfPart >> UIComponent::FOCUS_PREVIOUS & 1) != 0;
    }
    /// Whether the part is a text that can be edited, or the place is a gap. Neither has an heir.
    bool IsTyping() const { return isText_ || place_.sidesOfPart != 0; }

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
    WindowFocus::Place place_;
    PartPath path_;        // of the part of the place, from the item
    bool isText_ = false;  // the part is one that can be edited
};

/// Returns the component that Tab comes to last before this one, or null for the first of its page.
UIComponent* FindPreviousInTabOrder(const UIComponent& component);

/// To be called before a component is removed. If the focus or places are in it, forgets these, and
/// returns the gaps that take their place: a key leads from right behind the component before the
/// gap to what is put in there. If the component lies over a container, as a dialog lies over a
/// page, that container takes the place of the gap. At the beginning of a page there is no gap.
std::vector<WindowFocus::Place> TakeFocusGaps(UIComponent& leaving);

}  // namespace KIVO::QOR
