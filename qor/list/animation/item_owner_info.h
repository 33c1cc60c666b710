#pragma once

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponentOwner;

/// The rectangle of an item before or after a layout pass, in the coordinates of the list.
struct ItemOwnerInfo {
    /// Copies the rectangle of the owner's component. Does nothing if that has been destroyed.
    void SetByComponentOwner(UIComponentOwner& owner);
    void MoveBy(const Vector2<int>& offset);

    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
};

}  // namespace KIVO::QOR
