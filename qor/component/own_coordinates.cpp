#include "qor/component/own_coordinates.h"

#include <cmath>

#include "qor/component/ui_component_container.h"
#include "qor/gesture/gesture_info.h"

namespace KIVO::QOR {

namespace {

const SkMatrix& MatrixOf(const UIComponent& component) {
    return component.GetLayerGroup().GetGeometory().absMatrix;
}

/// Writes the matrix that converts points of the screen to the component. Returns false if that is
/// not needed or not possible: the component is neither scaled nor rotated, or it is scaled to 0.
bool GetScreenToLocal(const UIComponent& component, SkMatrix& toLocal) {
    return !MatrixOf(component).isTranslate() && MatrixOf(component).invert(&toLocal);
}

/// Returns the length of a pixel of the component on the screen. That is 1 if GetScreenToLocal
/// returns false.
double GetScaleOnScreen(const UIComponent& component) {
    SkMatrix toLocal;
    if (!GetScreenToLocal(component, toLocal)) {
        return 1;
    }
    // The area that a pixel of the screen covers in the component.
    const double pixelArea = double{toLocal.getScaleX()} * toLocal.getScaleY() -
                             double{toLocal.getSkewX()} * toLocal.getSkewY();
    return 1 / std::sqrt(std::fabs(pixelArea));
}

}  // namespace

Vector2<double> ToLocalPoint(const UIComponent& component, const Vector2<double>& touched) {
    SkMatrix toLocal;
    if (!GetScreenToLocal(component, toLocal)) {
        return touched;
    }
    // `touched` counts from this corner, that of the component's bounding box.
    const Vector2<int> corner = component.GetLocationOnScreen();
    const SkPoint point = toLocal.mapXY(static_cast<float>(touched.x + corner.x),
                                        static_cast<float>(touched.y + corner.y));
    return {point.x(), point.y()};
}

Vector2<float> ToLocalPoint(const UIComponent& component, const Vector2<float>& touched) {
    const Vector2<double> local = ToLocalPoint(component, Vector2<double>(touched.x, touched.y));
    return {static_cast<float>(local.x), static_cast<float>(local.y)};
}

Vector2<double> ToLocalDistance(const UIComponent& component, const Vector2<double>& offset) {
    SkMatrix toLocal;
    if (!GetScreenToLocal(component, toLocal)) {
        return offset;
    }
    const SkVector local =
        toLocal.mapVector(static_cast<float>(offset.x), static_cast<float>(offset.y));
    return {local.x(), local.y()};
}

Vector2<float> ToDragPoint(const UIComponent& component, const Vector2<float>& touched) {
    const Vector2<float> local = ToLocalPoint(component, touched);
    const auto scale = static_cast<float>(GetScaleOnScreen(component));
    return {local.x * scale, local.y * scale};
}

DragInfo ToLocalDrag(const UIComponent& component, const DragInfo& measured) {
    const double scale = GetScaleOnScreen(component);
    DragInfo local = measured;
    for (Vector2<double>* value :
         {&local.downPoint, &local.startPoint, &local.updatePoint, &local.velocity}) {
        *value = {value->x / scale, value->y / scale};
    }
    local.deltaX /= scale;
    local.deltaY /= scale;
    return local;
}

Vector2<float> ToUprightPoint(const UIComponent& component, const Vector2<float>& touched) {
    if (MatrixOf(component).isTranslate()) {
        return touched;
    }
    // 1. Find the distance from the middle of the component to the finger, along the parent's axes.
    const SkPoint middle{component.GetWidth() / 2.0f, component.GetHeight() / 2.0f};
    const SkPoint middleOnScreen = MatrixOf(component).mapPoint(middle);
    const Vector2<int> corner = component.GetLocationOnScreen();
    Vector2<double> offset(touched.x + corner.x - middleOnScreen.x(),
                           touched.y + corner.y - middleOnScreen.y());
    float parentScale = 1;
    if (const UIComponent* parent = component.GetParent()) {
        parentScale = static_cast<float>(GetScaleOnScreen(*parent));
        offset = ToLocalDistance(*parent, offset);
    }
    // 2. Undo the component's own rotation.
    const UILayerGroup& layers = component.GetLayerGroup();
    const SkVector upright =
        SkMatrix::RotateDeg(-layers.GetRotation())
            .mapVector(static_cast<float>(offset.x), static_cast<float>(offset.y));
    // 3. Count from the corner of the upright component, in pixels of the screen.
    return {parentScale * (middle.x() * std::fabs(layers.GetScaleX()) + upright.x()),
            parentScale * (middle.y() * std::fabs(layers.GetScaleY()) + upright.y())};
}

DragInfo ToUprightDrag(const UIComponent& component, const DragInfo& measured) {
    const UIComponent* parent = component.GetParent();
    return parent != nullptr ? ToLocalDrag(*parent, measured) : measured;
}

Vector2<int> LocalPointInWindow(const UIComponent& component, const Vector2<int>& point) {
    if (MatrixOf(component).isTranslate()) {
        return component.GetLocationOnScreen() + point;
    }
    const SkPoint inWindow =
        MatrixOf(component).mapXY(static_cast<float>(point.x), static_cast<float>(point.y));
    return {TruncToInt(inWindow.x()), TruncToInt(inWindow.y())};
}

Vector2<int> ScreenToPosition(const UIComponent& component, const Vector2<int>& point) {
    const UILayerGroup* parentGroup = component.GetLayerGroup().GetParent();
    return parentGroup != nullptr ? point - parentGroup->GetAbsPosition() : point;
}

}  // namespace KIVO::QOR
