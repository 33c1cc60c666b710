#include "qor/editing/edge_stepper.h"

#include <algorithm>
#include <utility>

#include "base/call_if_set.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

namespace {

/// 1 beyond the end, -1 before the start.
int SideOf(double value, double start, double end) {
    return value < start ? -1 : value > end ? 1 : 0;
}

}  // namespace

void EdgeStepper::Follow(UIText& text, const Vector2<double>& point, Reach reach) {
    const RectT<int> layer = text.GetTextContentRect();
    const double left = SaturatingAdd(text.GetContentLeft(), layer.x);
    const double top = SaturatingAdd(text.GetContentTop(), layer.y);
    const double right = left + layer.width;
    const double bottom = top + std::max(layer.height - 1, 0);
    const bool lines = text.IsMultipleLine();
    const int side = lines ? SideOf(point.y, top, bottom) : SideOf(point.x, left, right);
    if (side == 0 || !text.IsScrollable() || !text.CanDoTextScroll()) {
        Stop();
        reach(point);
        return;
    }

    edge_ = lines ? Vector2<double>(point.x, side < 0 ? top : bottom)
                  : Vector2<double>(side < 0 ? left : right, point.y);
    const double length = text.GetLineHeight();
    step_ = lines ? Vector2<double>(0, side * length) : Vector2<double>(side * length / 2, 0);
    reach_ = std::move(reach);
    if (!timer_) {
        timer_.emplace();
        timer_->SetCallback([this] { CallIfSet(reach_, edge_ + step_); });
    }
    if (timer_->IsActive()) {
        return;  // the next step comes in its time
    }
    timer_->SetInterval(lines ? LINE_MS : LETTER_MS);
    timer_->Start();
    CallIfSet(reach_, edge_);
}

void EdgeStepper::Stop() {
    if (timer_) {
        timer_->Stop();
    }
}

}  // namespace KIVO::QOR
