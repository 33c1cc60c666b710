#include "qor/widget/scroll/turned_drag.h"

#include <utility>

#include "qor/component/ui_component.h"
#include "qor/event/multimodal_event_impl.h"
#include "qor/event/unified_non_touch_scroller.h"

namespace KIVO::QOR {

void TurnedDrag::Start(const MultimodalEventImpl& event) {
    byCrown_ = event.sourceDevice == SourceDevice::ROTATION;
    Begin();
}

void TurnedDrag::Begin() {
    running_ = true;
    point_ = {};
    velocity_.Clear();
    component_.SetupUnifiedNonTouchScroller().TakeDrag();
    component_.HandleScrollStart({});
}

bool TurnedDrag::IsTaken() const {
    return !component_.SetupUnifiedNonTouchScroller().HasDrag();
}

void TurnedDrag::Move(LayoutAxis axis, float dx, float dy) {
    if (!running_ || IsTaken()) {
        Begin();
    }
    point_ += byCrown_ ? axis.Join<double>(axis.Of(dx, dy), 0) : Vector2<double>(dx, dy);
    velocity_.Add(TruncToInt(point_.x), TruncToInt(point_.y));
    DragInfo info;
    info.updatePoint = point_;
    component_.HandleScrollUpdate(info);
}

void TurnedDrag::End() {
    if (!std::exchange(running_, false) || IsTaken()) {
        return;
    }
    const Vector2<int> velocity = byCrown_ ? velocity_.Get() : Vector2<int>();
    DragInfo info;
    info.velocity = Velocity(velocity.x, velocity.y);
    component_.HandleScrollEnd(info);
}

}  // namespace KIVO::QOR
