#include <cmath>
#include <numbers>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/own_coordinates.h"
#include "qor/widget/index/ui_index_bar.h"
#include "qorcoreui/geometry2d/qor_shapes.h"

namespace KIVO::QOR {

// The strings of the bar lie on an arc, each in a slot. The slot behind the last visible string may
// have a key: the open key expands the bar to all its strings, and the close key collapses it.
// Angles are in degrees, clockwise from the top.

float UIIndexBar::GetAngleOf(const Vector2<float>& point) const {
    const double radians = std::atan2(double{point.x} - center_.x, double{center_.y} - point.y);
    const auto angle = static_cast<float>(radians * 180 / std::numbers::pi);
    return angle < 0 ? angle + FULL_CIRCLE : angle;
}

bool UIIndexBar::IsHotZoneHit(const QorVec2& point) const {
    const Vector2<int> corner = GetLocationOnScreen();
    const Vector2<float> local =
        ToLocalPoint(*this, Vector2<float>(point.x - static_cast<float>(corner.x),
                                           point.y - static_cast<float>(corner.y)));
    const float distance = std::hypot(local.x - center_.x, local.y - center_.y);
    return std::fabs(distance - GetIndexRadius()) <= arcPaint_.GetSkPaint().getStrokeWidth() / 2 &&
           IsInArcRange(local);
}

bool UIIndexBar::IsInArcRange(const Vector2<float>& point) const {
    const float low = GetStartAngle() - GetAnglePerSlot() / 2;
    const float high = GetStartAngle() + sweep_ + GetAnglePerSlot() / 2;
    const float angle = GetAngleOf(point);
    // The arc may go on beyond the top, where the angles begin at 0 again.
    return high < FULL_CIRCLE ? angle >= low && angle <= high
                              : angle >= low || angle <= high - FULL_CIRCLE;
}

int UIIndexBar::GetPressPosition() const {
    const float angle = GetAngleOf(touchPoint_) - GetStartAngle();
    const float slot = std::round((angle < 0 ? angle + FULL_CIRCLE : angle) / GetAnglePerSlot());
    return TruncToInt(slot) % maxCount_;
}

bool UIIndexBar::IsPressOpenKey(int slot) const {
    return status_ == COLLAPSED && HasOpenKey() && slot == GetVisibleCount();
}

void UIIndexBar::SetTouchPoint(const Vector2<double>& point) {
    touchPoint_ = {static_cast<float>(point.x), static_cast<float>(point.y)};
}

bool UIIndexBar::OperateKey() {
    const int slot = GetPressPosition();
    if (IsPressOpenKey(slot)) {
        LogDebug("IndexBar openkey has been pressed");
        SetIndexBarExpandedStatus(true);
        return true;
    }
    if (IsPressCloseKey(slot)) {
        LogDebug("IndexBar closekey has been pressed");
        SetIndexBarExpandedStatus(false);
        return true;
    }
    return false;
}

void UIIndexBar::HandleScrollDown(const DragInfo& info) {
    SetTouchPoint(info.downPoint);
    if (!OperateKey()) {
        selecting_ = true;
        SelectTouched();  // at once: a short tap may end before the next draw
        RequestLayout();
    }
}

// A move only stores the point. DrawBar selects the string there, once in each frame.

void UIIndexBar::HandleScrollStart(const DragInfo& info) {
    SetTouchPoint(info.startPoint);
    RequestLayout();
}

void UIIndexBar::HandleScrollUpdate(const DragInfo& info) {
    SetTouchPoint(info.updatePoint);
    if (!OperateKey()) {
        RequestLayout();
    }
}

void UIIndexBar::HandleScrollEnd(const DragInfo& info) {
    SetTouchPoint(info.updatePoint);
    if (std::exchange(selecting_, false)) {
        SelectTouched();
    }
    RequestLayout();
}

void UIIndexBar::SelectTouched() {
    if (status_ == OPENING || status_ == CLOSING) {
        return;
    }
    if (!selectedCallback_) {
        LogError("IndexBar selectedCallback is nullptr");
        return;
    }
    const int slot = GetPressPosition();
    const int index = slot + firstVisible_;
    if (IsPressOpenKey(slot) || index >= GetCount() || index == selected_ ||
        !IsInArcRange(touchPoint_)) {
        return;
    }
    selected_ = index;
    CallIfSet(selectedCallback_, index);
    LogDebug("IndexBar selectedCallback count = [%d]", index);
}

}  // namespace KIVO::QOR
