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

void ItemOwnerInfo::MoveBy(const Vector2<int>& offset) {
    *this = {SumOf(left, offset.x), SumOf(top, offset.y), SumOf(right, offset.x),
             SumOf(bottom, offset.y)};
}

}  // namespace KIVO::QOR
