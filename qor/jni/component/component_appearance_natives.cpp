#include "include/core/SkMatrix.h"
#include "qor/component/ui_corner_mark.h"
#include "qor/component/ui_relief.h"
#include "qor/element/element.h"
#include "qor/jni/callback/host_rect.h"
#include "qor/jni/component/component_natives.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

using namespace KIVO::QOR;

namespace {

void SetEdges(UIComponent& component, int left, int top, int right, int bottom) {
    component.SetFrame(
        {left, top, SaturatingSubtract(right, left), SaturatingSubtract(bottom, top)});
}

/// Writes nothing if the array is null or too short.
void WritePoint(JNIEnv* env, jintArray array, const Vector2<int>& point) {
    const jint values[] = {point.x, point.y};
    WriteArray(env, array, values, std::size(values));
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Component

// Size, frame and position. -----------------------------------------------------------------------

// Three kinds of natives move a component:
// - The setters of left, top, right and bottom, and of the "component position", which is all four
//   of them, set edges of its rectangle.
// - nativeSetPosition, nativeSetPositionX and nativeSetPositionY move the rectangle as a whole.
// - The setters of the "content position" leave the rectangle alone, and only show the component in
//   another place.

SETTER(nativeSetWidth, jint, SetWidth)
GETTER(nativeGetWidth, jint, GetWidth)
SETTER(nativeSetHeight, jint, SetHeight)
GETTER(nativeGetHeight, jint, GetHeight)
SETTER(nativeSetMinWidth, jint, SetMinWidth)
GETTER(nativeGetMinWidth, jint, GetMinWidth)
SETTER(nativeSetMinHeight, jint, SetMinHeight)
GETTER(nativeGetMinHeight, jint, GetMinHeight)
SETTER(nativeSetLeft, jint, SetLeft)
GETTER(nativeGetLeft, jint, GetLeft)
SETTER(nativeSetTop, jint, SetTop)
GETTER(nativeGetTop, jint, GetTop)
SETTER(nativeSetRight, jint, SetRight)
GETTER(nativeGetRight, jint, GetRight)
SETTER(nativeSetBottom, jint, SetBottom)
GETTER(nativeGetBottom, jint, GetBottom)
SETTER(nativeSetPositionX, jint, SetPositionX)
SETTER(nativeSetPositionY, jint, SetPositionY)
GETTER(nativeIsBoundToWindow, jboolean, IsAttachedToWindow)

NATIVE(void, nativeSetComponentSize, jlong handle, jint width, jint height) {
    if (UIComponent* component = SELF(handle)) {
        component->SetWidth(width);
        component->SetHeight(height);
    }
}

NATIVE(jintArray, nativeGetComponentSize, jlong handle) {
    const UIComponent* component = SELF(handle);
    return component != nullptr
               ? NewArray<jint>(env, {component->GetWidth(), component->GetHeight()},
                                NEW_INTS_FAILED)
               : nullptr;
}

NATIVE(void, nativeSetComponentPosition, jlong handle, jint left, jint top, jint right,
       jint bottom) {
    if (UIComponent* component = SELF(handle)) {
        SetEdges(*component, left, top, right, bottom);
    }
}

NATIVE(void, nativeSetHorizontalPosition, jlong handle, jint left, jint right) {
    if (UIComponent* component = SELF(handle)) {
        SetEdges(*component, left, component->GetTop(), right, component->GetBottom());
    }
}

NATIVE(void, nativeSetVerticalPosition, jlong handle, jint top, jint bottom) {
    if (UIComponent* component = SELF(handle)) {
        SetEdges(*component, component->GetLeft(), top, component->GetRight(), bottom);
    }
}

NATIVE(jintArray, nativeGetComponentPosition, jlong handle) {
    const UIComponent* component = SELF(handle);
    return component != nullptr ? NewArray<jint>(env,
                                                 {component->GetLeft(), component->GetTop(),
                                                  component->GetRight(), component->GetBottom()},
                                                 NEW_INTS_FAILED)
                                : nullptr;
}

NATIVE(jintArray, nativeGetHorizontalPosition, jlong handle) {
    const UIComponent* component = SELF(handle);
    return component != nullptr
               ? NewArray<jint>(env, {component->GetLeft(), component->GetRight()}, NEW_INTS_FAILED)
               : nullptr;
}

NATIVE(jintArray, nativeGetVerticalPosition, jlong handle) {
    const UIComponent* component = SELF(handle);
    return component != nullptr
               ? NewArray<jint>(env, {component->GetTop(), component->GetBottom()}, NEW_INTS_FAILED)
               : nullptr;
}

NATIVE(void, nativeSetPosition, jlong handle, jint x, jint y) {
    if (UIComponent* component = SELF(handle)) {
        component->SetPosition({x, y});
    }
}

CALL(void, nativeSetContentPosition, SetContentPosition, jfloat, jfloat)

NATIVE(void, nativeSetContentPositionX, jlong handle, jfloat x) {
    if (UIComponent* component = SELF(handle)) {
        component->SetContentPosition(TruncToInt(x), component->GetContentPosition().y);
    }
}

NATIVE(void, nativeSetContentPositionY, jlong handle, jfloat y) {
    if (UIComponent* component = SELF(handle)) {
        component->SetContentPosition(component->GetContentPosition().x, TruncToInt(y));
    }
}

NATIVE(jfloat, nativeGetContentPositionX, jlong handle) {
    const UIComponent* component = SELF(handle);
    return component != nullptr ? static_cast<jfloat>(component->GetContentPosition().x) : 0;
}

NATIVE(jfloat, nativeGetContentPositionY, jlong handle) {
    const UIComponent* component = SELF(handle);
    return component != nullptr ? static_cast<jfloat>(component->GetContentPosition().y) : 0;
}

// Measuring and layout. ---------------------------------------------------------------------------

// The host calls measuring "estimating", and layout "arranging".

CALL(void, nativeEstimateSize, Measure, jint, jint)
CALL(void, nativeSetEstimatedSize, SetMeasuredDimension, jint, jint)
GETTER(nativeGetEstimatedWidth, jint, GetMeasuredWidth)
GETTER(nativeGetEstimatedHeight, jint, GetMeasuredHeight)
CALL(void, nativeRequestLayout, RequestLayout)
CALL(void, nativeInvalidate, Invalidate)
GETTER(nativeGetBaseLine, jint, GetBaseLine)

NATIVE(void, nativeArrange, jlong handle, jint x, jint y, jint width, jint height) {
    if (UIComponent* component = SELF(handle)) {
        component->Layout({x, y, width, height});
    }
}

/// The engine passes these insets to the root, but does not use them.
NATIVE(void, nativeUpdateInternalInsets, jlong handle, jintArray insets) {
    UIComponent* component = SELF(handle);
    jint values[InternalInsetsInfo::ENCODED_SIZE];
    if (component != nullptr && ReadFirstElements(env, insets, values)) {
        component->SetInternalInsets(InternalInsetsInfo::Decode(values));
    }
}

// Padding and layout direction. -------------------------------------------------------------------

CALL(void, nativeSetPadding, SetPadding, jint, jint, jint, jint)
CALL(void, nativeSetPaddingRelative, SetPaddingRelative, jint, jint, jint, jint)
GETTER(nativeGetPaddingLeft, jint, GetPaddingLeft)
GETTER(nativeGetPaddingStart, jint, GetPaddingStart)
GETTER(nativeGetPaddingTop, jint, GetPaddingTop)
GETTER(nativeGetPaddingRight, jint, GetPaddingRight)
GETTER(nativeGetPaddingEnd, jint, GetPaddingEnd)
GETTER(nativeGetPaddingBottom, jint, GetPaddingBottom)
SETTER(nativeSetLayoutDirection, jint, SetLayoutDirection)
GETTER(nativeGetLayoutDirection, jint, GetRawLayoutDirection)
GETTER(nativeGetLayoutDirectionResolved, jint, GetLayoutDirection)
GETTER(nativeIsRtl, jboolean, IsLayoutRtl)

// Position on the screen. -------------------------------------------------------------------------

// These natives return values as of the last frame.

GETTER(nativeIsIdentityMatrix, jboolean, HasIdentityMatrix)

NATIVE(void, nativeGetMatrix, jlong handle, jlong matrix) {
    const UIComponent* component = SELF(handle);
    if (component != nullptr && matrix != 0) {
        component->GetMatrix(*FromHandle<SkMatrix>(matrix));
    }
}

NATIVE(void, nativeGetLocationOnScreen, jlong handle, jintArray out) {
    if (const UIComponent* component = SELF(handle)) {
        // Despite its name, GetLocationOnScreen returns the position in the window.
        WritePoint(env, out, component->GetLocationOnScreen() + component->GetWindowOffset());
    }
}

NATIVE(jboolean, nativeGetLocalVisibleRect, jlong handle, jobject out) {
    return CopyRectToHost(env, SELF(handle), &UIComponent::GetLocalVisibleRect, out);
}

NATIVE(jboolean, nativeGetWindowVisibleRect, jlong handle, jobject out) {
    return CopyRectToHost(env, SELF(handle), &UIComponent::GetWindowVisibleRect, out);
}

NATIVE(jboolean, nativeGetVisibleRectOnScreen, jlong handle, jobject out, jintArray outOffset) {
    const UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return JNI_FALSE;
    }
    RectT<int> rect;
    Vector2<int> offset;
    const bool visible = component->GetGlobalVisibleRect(rect, offset);
    SetHostRect(env, out, rect);
    WritePoint(env, outOffset, offset);
    return visible;
}

// Transforms and alpha. ---------------------------------------------------------------------------

SETTER(nativeSetRotation, jfloat, SetRotation)
GETTER(nativeGetRotation, jfloat, GetRotation)
SETTER(nativeSetPivotX, jfloat, SetPivotX)
GETTER(nativeGetPivotX, jfloat, GetPivotX)
SETTER(nativeSetPivotY, jfloat, SetPivotY)
GETTER(nativeGetPivotY, jfloat, GetPivotY)
SETTER(nativeSetScaleX, jfloat, SetScaleX)
GETTER(nativeGetScaleX, jfloat, GetScaleX)
SETTER(nativeSetScaleY, jfloat, SetScaleY)
GETTER(nativeGetScaleY, jfloat, GetScaleY)
SETTER(nativeSetTranslationX, jfloat, SetTranslationX)
GETTER(nativeGetTranslationX, jfloat, GetTranslationX)
SETTER(nativeSetTranslationY, jfloat, SetTranslationY)
GETTER(nativeGetTranslationY, jfloat, GetTranslationY)
SETTER(nativeSetTranslationZ, jfloat, GetRelief().SetTranslationZ)
GETTER(nativeGetTranslationZ, jfloat, GetRelief().GetTranslationZ)
SETTER(nativeSetAltitude, jfloat, GetRelief().SetAltitude)
GETTER(nativeGetAltitude, jfloat, GetRelief().GetAltitude)
SETTER(nativeSetAlpha, jfloat, SetAlpha)
GETTER(nativeGetAlpha, jfloat, GetAlpha)
GETTER(nativeHasOverlaps, jboolean, HasOverlaps)

// Background, foreground and content. -------------------------------------------------------------

// The component does not own the elements.

SETTER(nativeSetBackground, jlong, SetBackground)
SETTER(nativeSetForeground, jlong, SetForeground)
SETTER(nativeSetForegroundGravity, jint, SetForegroundGravity)
GETTER(nativeGetForegroundGravity, jint, GetForegroundGravity)
SETTER(nativeSetContentEnable, jboolean, SetContentEnable)
GETTER(nativeGetContentEnable, jboolean, GetContentEnable)
CALL(void, nativeDraw, Draw, jlong)

// Contour, clip and shadow. -----------------------------------------------------------------------

NATIVE(void, nativeSetContour, jlong handle, jlong contour) {
    UIComponent* component = SELF(handle);
    if (component != nullptr && contour != 0) {
        component->GetRelief().SetOutLine(*FromHandle<UIOutLine>(contour));
    }
}

SETTER(nativeSetContourFromElement, jlong, GetRelief().UpdateOutLineFromElement)
SETTER(nativeSetDefaultContour, jint, GetRelief().SetDefaultContour)
CALL(void, nativeRefreshContour, GetRelief().InvalidateOutline)
SETTER(nativeSetClipToContourEnabled, jboolean, GetRelief().SetClipToOutLine)
GETTER(nativeIsClipToContourEnabled, jboolean, GetRelief().GetClipToOutLine)
SETTER(nativeSetClipEnabled, jboolean, SetClipEnabled)
GETTER(nativeGetClipEnabled, jboolean, GetClipEnabled)
SETTER(nativeSetCornerRadius, jfloat, GetRelief().SetCornerRadius)
GETTER(nativeGetCornerRadius, jfloat, GetRelief().GetCornerRadius)
SETTER(nativeSetShadowColor, jint, GetRelief().SetShadowColor)
GETTER(nativeGetShadowColor, jint, GetRelief().GetShadowColor)
SETTER(nativeSetShadowStyle, jlong, GetRelief().SetShadowStyle)

NATIVE(void, nativeSetCornerRadii, jlong handle, jfloatArray hostRadii) {
    UIComponent* component = SELF(handle);
    if (component != nullptr &&
        RequireTrue(hostRadii != nullptr,
                    "UIComponent jni SetCornerRadii: Set corner radii failed")) {
        const std::vector<float> radii = ReadArray(env, hostRadii);
        component->GetRelief().SetCornerRadii(radii.data(), static_cast<int>(radii.size()));
    }
}

NATIVE(jfloatArray, nativeGetCornerRadii, jlong handle) {
    UIComponent* component = SELF(handle);
    return component != nullptr
               ? NewArray<jfloat>(env,
                                  std::span(component->GetRelief().GetCornerRadii(),
                                            UIComponent::CORNER_RADII_COUNT),
                                  NEW_FLOATS_FAILED)
               : nullptr;
}

NATIVE(void, nativeSetShadowEffectParams, jlong handle, jfloatArray params) {
    UIComponent* component = SELF(handle);
    jfloat values[4];
    if (component != nullptr && ReadFirstElements(env, params, values)) {
        const auto [elevation, ambientAlpha, spotAlpha, offsetY] = values;
        component->GetRelief().SetShadowEffectParams(elevation, ambientAlpha, spotAlpha, offsetY);
    }
}

// Fade edges and the corner mark. -----------------------------------------------------------------

SETTER(nativeSetFadeEffectBoundaryWidth, jint, SetFadeEffectBoundaryWidth)
GETTER(nativeGetFadeEffectBoundaryWidth, jint, GetFadeEffectBoundaryWidth)
SETTER(nativeSetFadeEffectColor, jint, SetFadeEffectColor)
GETTER(nativeGetFadeEffectColor, jint, GetFadeEffectColor)
SETTER(nativeSetBoundaryFadeEffectEnable, jboolean, SetBoundaryFadeEffectEnabled)
GETTER(nativeGetBoundaryFadeEffectEnable, jboolean, IsBoundaryFadeEffectEnabled)
SETTER(nativeSetCornerMark, jlong, SetCornerMark)
SETTER(nativeEnableCornerMark, jboolean, EnableCornerMark)

/// The sides are left, top, right and bottom, from 0 to 3.
NATIVE(jfloat, nativeGetBoundaryFadeEffectRate, jlong handle, jint side) {
    const UIComponent* component = SELF(handle);
    return component != nullptr && side >= 0 && side <= 3 ? component->GetFadeEffectStrength()[side]
                                                          : 0;
}
