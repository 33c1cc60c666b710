// Lets swipes and drags of items use the same code for both axes.
#pragma once

#include <cmath>

#include "qor/component/layout_axis.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/touch/ui_item_touch_expand_callback.h"

namespace KIVO::QOR::ItemTouch {

using enum UIItemTouchExpandCallback::Direction;
using enum UIItemTouchExpandCallback::RecoverType;
using enum UIItemTouchExpandCallback::TouchState;

/// Returns the direction of a move by `offset` along the axis. 0 counts as LEFT or UP.
constexpr unsigned DirectionOf(LayoutAxis axis, double offset) {
    return offset > 0 ? axis.Of(RIGHT, DOWN) : axis.Of(LEFT, UP);
}

constexpr unsigned BothDirections(LayoutAxis axis) {
    return DirectionOf(axis, -1) | DirectionOf(axis, 1);
}

/// Returns the axis on which the move is longer; the vertical one if both are equal.
inline LayoutAxis LongerAxis(Vector2<float> offset) {
    return std::fabs(offset.x) > std::fabs(offset.y) ? X_AXIS : Y_AXIS;
}

/// Returns whether the list can scroll along the axis.
inline bool Scrolls(const UIListLayoutManager& manager, LayoutAxis axis) {
    return axis.IsVertical() ? manager.CanScrollVertically() : manager.CanScrollHorizontally();
}

/// Returns the top left corner of the component, without its translation.
inline Vector2<int> CornerOf(const UIComponent& view) {
    return {view.GetLeft(), view.GetTop()};
}
/// Returns the bottom right corner of the component, without its translation.
inline Vector2<int> FarCornerOf(const UIComponent& view) {
    return {view.GetRight(), view.GetBottom()};
}
inline int SizeOf(const UIComponent& view, LayoutAxis axis) {
    return axis.Of(view.GetWidth(), view.GetHeight());
}

}  // namespace KIVO::QOR::ItemTouch
