#include <algorithm>
#include <span>
#include <vector>

#include "kivo_qor_components_element_ShapeElement.h"
#include "qor/element/shape_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<ShapeElement> SELF;

constexpr HostConstructor HOST_ARC{"kivo/qor/render/Arc", "(FFZ)V",
                                   "ShapeElement jni: failed to get java Arc class",
                                   "ShapeElement jni: failed to construct Arc from native"};

ShapeElement::ColorList ReadColors(JNIEnv* env, jintArray array) {
    ShapeElement::ColorList colors;
    for (const jint argb : ReadArray(env, array)) {
        colors.push_back(Colors::RgbColor::FromArgbInt(argb));
    }
    return colors;
}

jintArray NewColors(JNIEnv* env, const ShapeElement::ColorList& colors) {
    std::vector<jint> values;
    for (const Colors::RgbColor& color : colors) {
        values.push_back(static_cast<jint>(color.AsArgbInt()));
    }
    return NewArray<jint>(env, values, "Fail to new int array of java ShapeElement");
}

jfloatArray NewFloats(JNIEnv* env, std::span<const float> values) {
    return NewArray<jfloat>(env, values, "Fail to new float array of java ShapeElement");
}

jfloatArray NewPoint(JNIEnv* env, const QORPoint& point) {
    return NewFloats(env, std::array{point.x, point.y});
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_ShapeElement

STATIC_NATIVE(jlong, nativeGetShapeElementHandle) {
    return ToHandle(new ShapeElement());
}

STATIC_NATIVE(void, nativeBindShapeElementProps, jlong handle, jlong props) {
    BindProps<ShapeElement::ShapeElementSharedProps>(SELF(handle), props);
}

// Geometry. ---------------------------------------------------------------------------------------

SETTER(nativeSetShape, jint, SetShape)
GETTER(nativeGetShape, jint, GetShape)
CALL(void, nativeSetShapeSize, SetShapeSize, jint, jint)
SETTER(nativeSetCornerRadius, jfloat, SetCornerRadius)
GETTER(nativeGetCornerRadius, jfloat, GetCornerRadius)

STATIC_NATIVE(void, nativeSetPadding, jlong handle, jintArray padding) {
    ShapeElement* shape = SELF(handle);
    jint sides[4];
    if (shape != nullptr && ReadFirstElements(env, padding, sides)) {
        const auto [left, top, right, bottom] = sides;
        shape->SetPadding(left, top, right, bottom);
    }
}

STATIC_NATIVE(void, nativeSetPaddingRtl, jlong handle, jintArray padding) {
    ShapeElement* shape = SELF(handle);
    jint sides[4];
    if (shape != nullptr && ReadFirstElements(env, padding, sides)) {
        const auto [start, top, end, bottom] = sides;
        shape->SetPaddingRtl(start, top, end, bottom);
    }
}

STATIC_NATIVE(void, nativeSetCornerRadii, jlong handle, jfloatArray radii, jboolean relative) {
    ShapeElement* shape = SELF(handle);
    if (shape != nullptr &&
        RequireTrue(radii != nullptr, "ShapeElement jni SetCornerRadii: Set corner radii failed")) {
        const std::vector<float> values = ReadArray(env, radii);
        shape->SetCornerRadii(values.data(), static_cast<int>(values.size()), relative);
    }
}

STATIC_NATIVE(jfloatArray, nativeGetCornerRadii, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? NewFloats(env, shape->GetCornerRadii()) : nullptr;
}

STATIC_NATIVE(jfloatArray, nativeGetCornerRadiiResolved, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? NewFloats(env, shape->GetCornerRadiiResolved()) : nullptr;
}

STATIC_NATIVE(void, nativeSetArc, jlong handle, jfloat startAngle, jfloat sweepAngle,
              jboolean useCenter) {
    if (ShapeElement* shape = SELF(handle)) {
        shape->SetArcData({startAngle, sweepAngle, useCenter != JNI_FALSE});
    }
}

NATIVE(jobject, nativeGetArc, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    if (shape == nullptr) {
        return nullptr;
    }
    const QORArc& arc = shape->GetArcData();
    return HOST_ARC.New(env, arc.startAngle, arc.sweepAngle, arc.useCenter);
}

STATIC_NATIVE(void, nativeSetPath, jlong handle, jlong path) {
    ShapeElement* shape = SELF(handle);
    QORPath* source = nullptr;
    if (shape != nullptr &&
        RequireObject(path, source, "ShapeElement jni: DBG failed to construct Path from native")) {
        shape->SetPath(std::unique_ptr<QORPath>(QORPath::CloneQORPath(*source)));
    }
}

SETTER(nativeSetSectorEnabled, jboolean, SetSectorEnabled)
GETTER(nativeIsSectorEnabled, jboolean, IsSectorEnabled)
SETTER(nativeSetRingRadius, jint, SetRingRadius)
GETTER(nativeGetRingRadius, jint, GetRingRadius)
SETTER(nativeSetRingRadiusProportion, jfloat, SetRingRadiusProportion)
GETTER(nativeGetRingRadiusProportion, jfloat, GetRingRadiusProportion)
SETTER(nativeSetRingThickness, jint, SetRingThickness)
GETTER(nativeGetRingThickness, jint, GetRingThickness)
SETTER(nativeSetRingThicknessProportion, jfloat, SetRingThicknessProportion)
GETTER(nativeGetRingThicknessProportion, jfloat, GetRingThicknessProportion)

// The fill. ---------------------------------------------------------------------------------------

SETTER(nativeSetColor, jint, SetColor)

STATIC_NATIVE(void, nativeSetColors, jlong handle, jintArray colors) {
    ShapeElement* shape = SELF(handle);
    if (shape != nullptr && colors != nullptr) {
        shape->SetColors(ReadColors(env, colors));
    }
}

STATIC_NATIVE(jintArray, nativeGetColors, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? NewColors(env, shape->GetColors()) : nullptr;
}

SETTER(nativeSetShaderType, jint, SetShaderType)
GETTER(nativeGetShaderType, jint, GetShaderType)
SETTER(nativeSetOrientation, jint, SetGradientOrientation)
GETTER(nativeGetOrientation, jint, GetGradientOrientation)
CALL(void, nativeSetShaderRadius, SetShaderRadius, jfloat, jint)
GETTER(nativeGetShaderRadius, jfloat, GetShaderRadius)
GETTER(nativeGetShaderRadiusType, jint, GetShaderRadiusType)

STATIC_NATIVE(void, nativeSetShaderStops, jlong handle, jfloatArray stops) {
    ShapeElement* shape = SELF(handle);
    if (shape != nullptr && stops != nullptr) {
        shape->SetShaderStops(ReadArray(env, stops));
    }
}

STATIC_NATIVE(jfloatArray, nativeGetShaderStops, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? NewFloats(env, shape->GetShaderStops()) : nullptr;
}

STATIC_NATIVE(void, nativeSetShaderCenter, jlong handle, jfloat x, jfloat y) {
    if (ShapeElement* shape = SELF(handle)) {
        shape->SetShaderCenter({x, y});
    }
}

STATIC_NATIVE(jfloatArray, nativeGetShaderCenter, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? NewPoint(env, shape->GetShaderCenter()) : nullptr;
}

// The stroke. -------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeSetStroke, jlong handle, jint width, jint color) {
    if (ShapeElement* shape = SELF(handle)) {
        shape->SetStroke(width, Colors::RgbColor::FromArgbInt(color));
    }
}

STATIC_NATIVE(void, nativeSetStrokeGradient, jlong handle, jint width, jintArray colors) {
    ShapeElement* shape = SELF(handle);
    if (shape != nullptr && colors != nullptr) {
        shape->SetStroke(width, ReadColors(env, colors));
    }
}

STATIC_NATIVE(void, nativeSetStrokeDashPathEffect, jlong handle, jint width, jint color,
              jfloat dash, jfloat gap) {
    if (ShapeElement* shape = SELF(handle)) {
        shape->SetStroke(width, Colors::RgbColor::FromArgbInt(color));
        shape->SetDashPath({/*phase=*/0, {dash, gap}});
    }
}

STATIC_NATIVE(void, nativeSetStrokeDashPathEffectGradient, jlong handle, jint width,
              jintArray colors, jfloat dash, jfloat gap) {
    ShapeElement* shape = SELF(handle);
    if (shape != nullptr && colors != nullptr) {
        shape->SetStroke(width, ReadColors(env, colors));
        shape->SetDashPath({/*phase=*/0, {dash, gap}});
    }
}

STATIC_NATIVE(void, nativeSetDashPathEffectValues, jlong handle, jfloatArray intervals, jint count,
              jfloat phase) {
    ShapeElement* shape = SELF(handle);
    if (shape != nullptr && RequireTrue(intervals != nullptr,
                                        "ShapeElement jni nativeSetDashPathEffectValues failed")) {
        QORDashPath dashes{phase, ReadArray(env, intervals)};
        dashes.intervals.resize(std::clamp(count, 0, static_cast<jint>(dashes.intervals.size())));
        shape->SetDashPath(dashes);
    }
}

STATIC_NATIVE(jfloatArray, nativeGetDashPathEffectIntervals, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? NewFloats(env, shape->GetDashPath().intervals) : nullptr;
}

STATIC_NATIVE(jfloat, nativeGetDashPathEffectPhase, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? shape->GetDashPath().phase : 0;
}

STATIC_NATIVE(jintArray, nativeGetStrokeColors, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? NewColors(env, shape->GetStrokeColors()) : nullptr;
}

STATIC_NATIVE(void, nativeSetStrokeCap, jlong handle, jint cap) {
    ShapeElement* shape = SELF(handle);
    if (shape != nullptr && cap >= 0 && cap < SkPaint::kCapCount) {
        shape->SetStrokeCap(static_cast<SkPaint::Cap>(cap));
    }
}

GETTER(nativeGetStrokeCap, jint, GetStrokeCap)
SETTER(nativeSetStrokeCapEnabled, jboolean, SetStrokeCapEnabled)
GETTER(nativeIsStrokeCapEnabled, jboolean, IsStrokeCapEnabled)
GETTER(nativeGetStrokeWidth, jint, GetStrokeWidth)
SETTER(nativeSetStrokeShaderType, jint, SetStrokeShaderType)
GETTER(nativeGetStrokeShaderType, jint, GetStrokeShaderType)
SETTER(nativeSetStrokeOrientation, jint, SetStrokeOrientation)
GETTER(nativeGetStrokeOrientation, jint, GetStrokeOrientation)
CALL(void, nativeSetStrokeShaderRadius, SetStrokeShaderRadius, jfloat, jint)
GETTER(nativeGetStrokeShaderRadius, jfloat, GetStrokeShaderRadius)
GETTER(nativeGetStrokeShaderRadiusType, jint, GetStrokeShaderRadiusType)

STATIC_NATIVE(void, nativeSetStrokeStops, jlong handle, jfloatArray stops) {
    ShapeElement* shape = SELF(handle);
    if (shape != nullptr && stops != nullptr) {
        shape->SetStrokeStops(ReadArray(env, stops));
    }
}

STATIC_NATIVE(jfloatArray, nativeGetStrokeStops, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? NewFloats(env, shape->GetStrokeStops()) : nullptr;
}

STATIC_NATIVE(void, nativeSetStrokeShaderCenter, jlong handle, jfloat x, jfloat y) {
    if (ShapeElement* shape = SELF(handle)) {
        shape->SetStrokeShaderCenter({x, y});
    }
}

STATIC_NATIVE(jfloatArray, nativeGetStrokeShaderCenter, jlong handle) {
    const ShapeElement* shape = SELF(handle);
    return shape != nullptr ? NewPoint(env, shape->GetStrokeShaderCenter()) : nullptr;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_ShapeElement_00024ShapeElementSharedProps

/// Despite its name, makes the element use `props` or a copy. Returns the properties in use.
STATIC_NATIVE(jlong, nativeGetShapeElementPropsHandle, jlong props, jlong element, jboolean copy) {
    return ReplacePropsOf<ShapeElement::ShapeElementSharedProps>(SELF(element), props, copy);
}
