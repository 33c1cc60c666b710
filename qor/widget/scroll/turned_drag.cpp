/*
 * Turns steps of the wheel or crown into the start, update and end calls of a component's drag.
 * The steps add up in one point, and each update passes on that sum. If the drag has been taken
 * meanwhile, the next step begins a new one, and an end is dropped.
 */
#include "qor/widget/scroll/turned_drag.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/numbers.h"
#include "qor/component/ui_component.h"
#include "qor/event/multimodal_event_impl.h"
#include "qor/event/unified_non_touch_scroller.h"

namespace KIVO::QOR {
namespace {

/// Two quick steps are as fast as many, but no swing: the fling is to follow the way, too.
int Limit(int velocity, double offset) {
    constexpr double LEAST_SECONDS = 0.25;
    // An offset of -30 pixels limits the velocity to 120 either way, so -900 becomes -120. An
    // offset of 0 gives 0.
    const double most = std::fabs(offset) / LEAST_SECONDS;
    return TruncToInt(std::clamp<double>(velocity, -most, most));
}

}  // namespace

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
    // After End, `byCrown_` still holds the device of the last Start, so a late step is handled as
    // before.
    if (!running_ || IsTaken()) {
        Begin();
    }
    if (byCrown_) {
        const double offset = axis.Of(dx, dy);
        const bool isBack = !axis.IsVertical() && component_.IsLayoutRtl();
        point_ +=
            axis.Join<double>(isBack ? -offset : offset, 0);  // forwards is where one reads on
    } else {
        point_ += Vector2<double>(dx, dy);
    }
    // Fractions stay in `point_`: three steps of 0.4 add 0, 0 and 1 here.
    velocity_.Add(TruncToInt(point_.x), TruncToInt(point_.y));
    DragInfo info;
    info.updatePoint = point_;
    component_.HandleScrollUpdate(info);
}

void TurnedDrag::End() {
    // Clears the flag even if the drag is taken, so a second End does nothing.
    if (!std::exchange(running_, false) || IsTaken()) {
        return;
    }
    DragInfo info;
    if (byCrown_) {
        const Vector2<int> velocity = velocity_.GetForFling();
        info.velocity = Velocity(Limit(velocity.x, point_.x), Limit(velocity.y, point_.y));
    }
    component_.HandleScrollEnd(info);
}

}  // namespace KIVO::QOR
