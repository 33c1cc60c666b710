#include "qor/widget/scroll/turned_drag.h"

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void TurnedDrag::Start() {
    running_ = true;
    point_ = {};
    component_.HandleScrollStart({});
}

void TurnedDrag::Move(LayoutAxis axis, float dx, float dy) {
    point_ += axis.Join<double>(axis.Of(dx, dy), 0);
    velocity_.Add(TruncToInt(point_.x), TruncToInt(point_.y));
    DragInfo info;
    info.updatePoint = point_;
    component_.HandleScrollUpdate(info);
}

void TurnedDrag::End() {
    running_ = false;
    const Vector2<int> velocity = velocity_.Get();
    velocity_.Clear();
    DragInfo info;
    info.velocity = Velocity(velocity.x, velocity.y);
    component_.HandleScrollEnd(info);
}

}  // namespace KIVO::QOR
