#include "qor/gesture/gesture_stage_member.h"

namespace KIVO::QOR {

bool GestureStageMember::operator<(const GestureStageMember& other) const {
    const GestureType type = GetGestureType();
    if (type != other.GetGestureType()) {
        return type > other.GetGestureType();
    }
    const bool isDrag = type >= GestureType::HORZ_VERT_DRAG && type <= GestureType::VERTICAL_DRAG;
    return !isDrag && GetPriority() > other.GetPriority();
}

}  // namespace KIVO::QOR
