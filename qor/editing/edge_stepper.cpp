#include "qor/editing/edge_stepper.h"

#include <algorithm>
#include <utility>

#include "base/call_if_set.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

namespace {

/// Returns -1 for a value before the start, 1 for a value beyond the end, and otherwise 0.
int SideOf(double value, double start, double end) {
    return value < start ? -1 : value > end ? 1 : 0;
}

}  // namespace

void EdgeStepper::Follow(UIText& text, const Vector2<double>& point, MoveTo moveTo) {
    const RectT<int> layer = text.GetTextContentRect();
    const double left = SaturatingAdd(text.GetContentLeft(), layer.x);
    const double top = SaturatingAdd(text.GetContentTop(), layer.y);
    const double right = left + layer.width;
    const double bottom = top + std::max(layer.height - 1, 0);  // in the last line, not below it
    const bool isMultipleLine = text.IsMultipleLine();
    const int side = isMultipleLine ? SideOf(point.y, top, bottom) : SideOf(point.x, left, right);
    if (side == 0 || !text.IsScrollable() || !text.CanDoTextScroll()) {
        Stop();
        moveTo(point);  // the finger is over the text, or there is nothing to scroll
        return;
    }

    const double lineHeight = text.GetLineHeight();
    if (isMultipleLine) {
        edge_ = {point.x, side < 0 ? top : bottom};
        step_ = {0, side * lineHeight};
    } else {
        edge_ = {side < 0 ? left : right, point.y};
        step_ = {side * lineHeight / 2, 0};  // about a letter
    }
    moveTo_ = std::move(moveTo);
    if (!timer_) {
        timer_.emplace();
        timer_->SetCallback([this] { CallIfSet(moveTo_, edge_ + step_); });
    }
    if (timer_->IsActive()) {
        return;  // the timer makes the next step
    }
    timer_->SetInterval(isMultipleLine ? LINE_MS : LETTER_MS);
    timer_->Start();
    CallIfSet(moveTo_, edge_);  // at once; the steps beyond the edge follow
}

void EdgeStepper::Stop() {
    if (timer_) {
        timer_->Stop();
    }
}

}  // namespace KIVO::QOR
