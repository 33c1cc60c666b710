/*
 * Takes an item's rectangle from its component and shifts it by an offset.
 */
#include "qor/list/animation/item_owner_info.h"

#include "qor/component/ui_component.h"
#include "qor/list/recycle/ui_component_owner.h"

namespace KIVO::QOR {

void ItemOwnerInfo::SetByComponentOwner(UIComponentOwner& owner) {
    if (const UIComponent* component = owner.GetItemView()) {
        *this = {component->GetLeft(), component->GetTop(), component->GetRight(),
                 component->GetBottom()};
    }
}

// An offset of (0, 5) turns top 20 and bottom 30 into 25 and 35. Sums stop at the limits of int.
void ItemOwnerInfo::MoveBy(const Vector2<int>& offset) {
    *this = {SaturatingAdd(left, offset.x), SaturatingAdd(top, offset.y),
             SaturatingAdd(right, offset.x), SaturatingAdd(bottom, offset.y)};
}

}  // namespace KIVO::QOR
