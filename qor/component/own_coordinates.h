#pragma once

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
struct DragInfo;

// These functions convert points for components that are scaled or rotated. `touched` is a point
// relative to the corner of the component's bounding box on the screen, as gestures report it. The
// results are in one of three coordinate systems:
// - Local: as in layout, neither scaled nor rotated.
// - Drag: like local, but in screen pixels, so that thresholds hold at any scale. If the component
//   is scaled differently on its two axes, both use the mean.
// - Upright: for the application's listener. The component's rotation and mirroring are undone, and
//   each axis keeps its own scale. Points are in screen pixels.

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
/// Converts a point in local coordinates to the window.
Vector2<int> LocalPointInWindow(const UIComponent& component, const Vector2<int>& point);

/// Returns the position with which the component lies at this point of the window.
Vector2<int> ScreenToPosition(const UIComponent& component, const Vector2<int>& point);

}  // namespace KIVO::QOR
