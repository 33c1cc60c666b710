#include "qor/component/own_coordinates.h"

#include "qor/component/ui_component.h"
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

}  // namespace

Vector2<double> ToOwnPoint(const UIComponent& component, const Vector2<double>& touched) {
    SkMatrix back;
    if (!GetWayBack(component, back)) {
        return touched;
    }
    const Vector2<int> corner = component.GetLocationOnScreen();
    const SkPoint point = back.mapXY(static_cast<float>(touched.x + corner.x),
                                     static_cast<float>(touched.y + corner.y));
    return {point.x(), point.y()};
}

Vector2<float> ToOwnPoint(const UIComponent& component, const Vector2<float>& touched) {
    const Vector2<double> own = ToOwnPoint(component, Vector2<double>(touched.x, touched.y));
    return {static_cast<float>(own.x), static_cast<float>(own.y)};
}

Vector2<double> ToOwnWay(const UIComponent& component, const Vector2<double>& way) {
    SkMatrix back;
    if (!GetWayBack(component, back)) {
        return way;
    }
    const SkVector own = back.mapVector(static_cast<float>(way.x), static_cast<float>(way.y));
    return {own.x(), own.y()};
}

DragInfo ToOwnDrag(const UIComponent& component, const DragInfo& reported) {
    SkMatrix matrix;
    if (!GetWayBack(component, matrix)) {
        return reported;
    }
    const Vector2<int> corner = component.GetLocationOnScreen();
    matrix.preTranslate(static_cast<float>(corner.x), static_cast<float>(corner.y));
    matrix.preRotate(component.GetRotation(), component.GetPivotX(), component.GetPivotY());
    const auto toOwn = [&matrix](const Vector2<double>& point) -> Vector2<double> {
        const SkPoint own = matrix.mapXY(static_cast<float>(point.x), static_cast<float>(point.y));
        return {own.x(), own.y()};
    };
    const Vector2<double> origin = toOwn({});

    DragInfo info = reported;
    for (Vector2<double>* point : {&info.downPoint, &info.startPoint, &info.updatePoint}) {
        *point = toOwn(*point);
    }
    const Vector2<double> step = toOwn({info.deltaX, info.deltaY}) - origin;
    info.deltaX = step.x;
    info.deltaY = step.y;
    info.velocity = toOwn(info.velocity) - origin;
    return info;
}

Vector2<int> OwnPointOnScreen(const UIComponent& component, const Vector2<int>& point) {
    if (MatrixOf(component).isTranslate()) {
        return component.GetLocationOnScreen() + point;
    }
    const SkPoint shown =
        MatrixOf(component).mapXY(static_cast<float>(point.x), static_cast<float>(point.y));
    return {TruncToInt(shown.x()), TruncToInt(shown.y())};
}

}  // namespace KIVO::QOR
