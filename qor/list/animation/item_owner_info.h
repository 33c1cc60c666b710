#pragma once

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponentOwner;

/// The frame that an item had at one moment, in the list's coordinates.
struct ItemOwnerInfo {
    /// Takes the frame of the owner's component. Without one nothing changes.
    void SetByComponentOwner(UIComponentOwner& owner);
    void MoveBy(const Vector2<int>& offset);

    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;
};

}  // namespace KIVO::QOR
