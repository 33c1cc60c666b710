#pragma once

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
struct DragInfo;

// Touches and the host know a component by the upright rectangle around it on the screen. Here a
// point or a distance has one of three coordinates:
// - Own: as in layout, neither scaled nor rotated.
// - Drag: along the component's own axes, in screen pixels, for thresholds.
// - Upright: for the application's listener. The component's rotation and mirroring are undone, its
//   scale is kept, and lengths are the parent's pixels.

/// Where a finger is in the component's own coordinates. `touched` counts from the corner on the
/// screen, as in the infos of gestures.
Vector2<double> ToLocalPoint(const UIComponent& component, const Vector2<double>& touched);
Vector2<float> ToLocalPoint(const UIComponent& component, const Vector2<float>& touched);
/// How far a finger has moved, in the component's own coordinates.
Vector2<double> ToLocalDistance(const UIComponent& component, const Vector2<double>& offset);
Vector2<float> ToDragPoint(const UIComponent& component, const Vector2<float>& touched);
/// Converts a drag that was measured between points of ToDragPoint to own coordinates.
DragInfo ToLocalDrag(const UIComponent& component, const DragInfo& measured);
/// A component that is moved by the distance between two such points follows the finger.
Vector2<float> ToUprightPoint(const UIComponent& component, const Vector2<float>& touched);
DragInfo ToUprightDrag(const UIComponent& component, const DragInfo& measured);
/// Where a point of the component is on the screen.
Vector2<int> LocalPointOnScreen(const UIComponent& component, const Vector2<int>& point);

}  // namespace KIVO::QOR
