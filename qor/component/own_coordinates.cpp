#include "qor/component/own_coordinates.h"

#include <cmath>

#include "qor/component/ui_component_container.h"
#include "qor/gesture/gesture_info.h"

namespace KIVO::QOR {

namespace {

const SkMatrix& MatrixOf(const UIComponent& component) {
    return component.GetLayerGroup().GetGeometory().absMatrix;
}

/// False for a component that is neither scaled nor turned, or that has no size on the screen.
bool GetWayBack(const UIComponent& component, SkMatrix& back) {
    return !MatrixOf(component).isTranslate() && MatrixOf(component).invert(&back);
}

/// How large a pixel of the component is on the screen; 1 where points stay as they are.
double SizeOnScreen(const UIComponent& component) {
    SkMatrix back;
    if (!GetWayBack(component, back)) {
        return 1;
    }
    const double area =
        double{back.getScaleX()} * back.getScaleY() - double{back.getSkewX()} * back.getSkewY();
    return 1 / std::sqrt(std::fabs(area));
}

}  // namespace

Vector2<double> ToLocalPoint(const UIComponent& component, const Vector2<double>& touched) {
    SkMatrix back;
    if (!GetWayBack(component, back)) {
        return touched;
    }
    const Vector2<int> corner = component.GetLocationOnScreen();
    const SkPoint point = back.mapXY(static_cast<float>(touched.x + corner.x),
                                     static_cast<float>(touched.y + corner.y));
    return {point.x(), point.y()};
}

Vector2<float> ToLocalPoint(const UIComponent& component, const Vector2<float>& touched) {
    const Vector2<double> own = ToLocalPoint(component, Vector2<double>(touched.x, touched.y));
    return {static_cast<float>(own.x), static_cast<float>(own.y)};
}

Vector2<double> ToLocalDistance(const UIComponent& component, const Vector2<double>& offset) {
    SkMatrix back;
    if (!GetWayBack(component, back)) {
        return offset;
    }
    const SkVector own = back.mapVector(static_cast<float>(offset.x), static_cast<float>(offset.y));
    return {own.x(), own.y()};
}

Vector2<float> ToDragPoint(const UIComponent& component, const Vector2<float>& touched) {
    const Vector2<float> own = ToLocalPoint(component, touched);
    const auto size = static_cast<float>(SizeOnScreen(component));
    return {own.x * size, own.y * size};
}

DragInfo ToLocalDrag(const UIComponent& component, const DragInfo& measured) {
    const double size = SizeOnScreen(component);
    DragInfo own = measured;
    for (Vector2<double>* offset :
         {&own.downPoint, &own.startPoint, &own.updatePoint, &own.velocity}) {
        *offset = {offset->x / size, offset->y / size};
    }
    own.deltaX /= size;
    own.deltaY /= size;
    return own;
}

Vector2<float> ToUprightPoint(const UIComponent& component, const Vector2<float>& touched) {
    if (MatrixOf(component).isTranslate()) {
        return touched;
    }
    // 1. The offset from the component's middle to the finger, along the parent's axes.
    const SkPoint middle{component.GetWidth() / 2.0f, component.GetHeight() / 2.0f};
    const SkPoint shown = MatrixOf(component).mapPoint(middle);
    const Vector2<int> corner = component.GetLocationOnScreen();
    Vector2<double> offset(touched.x + corner.x - shown.x(), touched.y + corner.y - shown.y());
    double size = 1;
    if (const UIComponent* parent = component.GetParent()) {
        size = SizeOnScreen(*parent);
        offset = ToLocalDistance(*parent, offset);
    }
    // 2. That offset along the component's own axes, counted from its corner.
    const UILayerGroup& layers = component.GetLayerGroup();
    const SkVector back =
        SkMatrix::RotateDeg(-layers.GetRotation())
            .mapVector(static_cast<float>(offset.x), static_cast<float>(offset.y));
    return {static_cast<float>(size) * (middle.x() * std::fabs(layers.GetScaleX()) + back.x()),
            static_cast<float>(size) * (middle.y() * std::fabs(layers.GetScaleY()) + back.y())};
}

DragInfo ToUprightDrag(const UIComponent& component, const DragInfo& measured) {
    const UIComponent* parent = component.GetParent();
    return parent != nullptr ? ToLocalDrag(*parent, measured) : measured;
}

Vector2<int> LocalPointOnScreen(const UIComponent& component, const Vector2<int>& point) {
    if (MatrixOf(component).isTranslate()) {
        return component.GetLocationOnScreen() + point;
    }
    const SkPoint shown =
        MatrixOf(component).mapXY(static_cast<float>(point.x), static_cast<float>(point.y));
    return {TruncToInt(shown.x()), TruncToInt(shown.y())};
}

}  // namespace KIVO::QOR
