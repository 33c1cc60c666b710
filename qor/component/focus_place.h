#pragma once

#include <cstdint>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/layout_axis.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Whether the focus is in it, on a text that can be edited.
bool IsTypedIn(UIComponent& component);

/// Nothing in it, nor itself, waits for the first layout to take the focus any more. False when
/// nothing did.
bool StopAwaitingFocus(UIComponent& component);

/// Whether nobody in the window has the focus, or will get it with the next layout. The root takes
/// what is lost.
bool IsFocusFree(const UIComponent& component);

/// While nobody has the focus, the next key that moves it sets out from here. With sides, as
/// WindowSceneManager::SetFocusOrigin takes them, it does so from beside the component.
void MakeFocusOrigin(UIComponent& component, uint32_t sides = 0);
/// The same for the place right behind all that this item of a list holds, from where
/// FOCUS_PREVIOUS leads into it, or right before, with FOCUS_NEXT. Seen from there, the item lies
/// on that side.
void MakeFocusOriginBeside(UIComponent& item, int inOrder, int side);

/// Where in the container the focus has been lost, while nobody has it. Null when that has gone,
/// too.
UIComponent* FindFocusOrigin(const UIComponentContainer& container);

/// Whether a key that comes from the whole view may lead to this part of it: more than half shows.
bool IsMostlyInView(const RectT<int>& view, const RectT<int>& part);
/// How far an arrow scrolls a view of items that take no focus, to read them: what its edge cuts
/// comes whole. Negative towards the start.
int GetWayToNextView(LayoutAxis axis, const RectT<int>& view, const std::vector<RectT<int>>& items,
                     bool towardsEnd);

/// What leaves the container may come back as another item: when the focus has been lost in it, the
/// next key sets out from the container.
void TakeFocusOrigin(UIComponentContainer& container, const UIComponent& leaving);

/// What a component leaves behind that takes the focus along, or the place where it has been lost.
/// The next key sets out from right behind what comes before it, and so leads to what may have been
/// put in its place. From the beginning of the page, it does so anyway.
class FocusGap {
public:
    explicit FocusGap(UIComponent& leaving);
    /// Once it has left.
    void MakeOrigin() const;

private:
    SharedDataPointer<UIComponent> before_;
    int side_ = 0;
};

/// Where the focus is inside an item of a list. Another item may have its counterpart there.
class FocusPlace {
public:
    /// The item itself.
    FocusPlace() = default;
    explicit FocusPlace(const UIComponent& item);
    /// That of a part which may have lost it.
    FocusPlace(const UIComponent& item, const UIComponent& part);

    /// Null when the item has none.
    UIComponent* FindCounterpart(UIComponent& item) const;
    /// The counterpart when it can take the focus, or else the item, or else the first in it that
    /// can. Null when there is none.
    UIComponent* FindIn(UIComponent& item) const;

private:
    std::vector<int> way_;  // down from the item, by the places of the children
};

}  // namespace KIVO::QOR
