#pragma once

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
struct DragInfo;

// Touches and the host know a component by its bounding box on the screen. `touched` is a point
// relative to the corner of that box, as in the infos of gestures. These functions convert it to
// one of three coordinates:
// - Local: as in layout, neither scaled nor rotated.
// - Drag: along the component's own axes, in screen pixels, for thresholds.
// - Upright: for the application's listener. The component's rotation and mirroring are undone, and
//   its scale is kept. Points are in screen pixels.

Vector2<double> ToLocalPoint(const UIComponent& component, const Vector2<double>& touched);
Vector2<float> ToLocalPoint(const UIComponent& component, const Vector2<float>& touched);
/// Converts the distance that a finger has moved on the screen.
Vector2<double> ToLocalDistance(const UIComponent& component, const Vector2<double>& offset);
Vector2<float> ToDragPoint(const UIComponent& component, const Vector2<float>& touched);
/// Converts a drag that was measured between points of ToDragPoint to local coordinates.
DragInfo ToLocalDrag(const UIComponent& component, const DragInfo& measured);
Vector2<float> ToUprightPoint(const UIComponent& component, const Vector2<float>& touched);
/// Converts a drag that was measured between points of ToUprightPoint to the pixels of the parent.
/// A component that is moved by this distance follows the finger.
DragInfo ToUprightDrag(const UIComponent& component, const DragInfo& measured);
/// Converts a point in local coordinates to the screen.
Vector2<int> LocalPointOnScreen(const UIComponent& component, const Vector2<int>& point);

}  // namespace KIVO::QOR
