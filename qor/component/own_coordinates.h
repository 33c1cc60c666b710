#pragma once

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
struct DragInfo;

// Touches and the host know a component by the upright rectangle around it on the screen. Its own
// coordinates are those of its frame and its content, which is neither scaled nor turned there.

/// Where a finger is in the component's own coordinates. `touched` counts from the corner on the
/// screen, as in the infos of gestures.
Vector2<double> ToOwnPoint(const UIComponent& component, const Vector2<double>& touched);
Vector2<float> ToOwnPoint(const UIComponent& component, const Vector2<float>& touched);
/// The same for a way that a finger has made.
Vector2<double> ToOwnWay(const UIComponent& component, const Vector2<double>& way);
/// Along the component's own axes but at its size on the screen, where a drag is measured: how far
/// a finger has to go does not depend on that size.
Vector2<float> ToDragPoint(const UIComponent& component, const Vector2<float>& touched);
/// What a drag between such points reports.
DragInfo ToOwnDrag(const UIComponent& component, const DragInfo& measured);
/// The same for a listener, which hears of the component as if that were upright, but as large as
/// it is in its parent and not mirrored. Whoever moves it there by such a way has it follow the
/// finger.
Vector2<float> ToUprightPoint(const UIComponent& component, const Vector2<float>& touched);
DragInfo ToUprightDrag(const UIComponent& component, const DragInfo& measured);
/// Where a point of the component is on the screen.
Vector2<int> OwnPointOnScreen(const UIComponent& component, const Vector2<int>& point);

}  // namespace KIVO::QOR
