#include "kivo_qor_components_ProgressBar.h"
#include "qor/widget/progress/ui_progress_bar.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UIProgressBar> SELF;

/// Returns the progress element of the bar. If there is no bar or no such element, or if it is no
/// shape, logs an error that begins with `native`, and returns null.
ShapeElement* FindProgressShape(const UIProgressBar* bar, const char* native) {
    if (bar == nullptr) {
        LogError("%s Invalid ProgressBar", native);
        return nullptr;
    }
    Element* element = bar->GetProgressElement();
    if (element == nullptr) {
        LogError("%s Invalid element", native);
        return nullptr;
    }
    ShapeElement* shape = AsShape(element);
    if (shape == nullptr) {
        LogError("%s Invalid gradient element type", native);
    }
    return shape;
}

/// Returns whether the gradient is in the stroke of the shape. Otherwise it is in the fill.
bool HasStrokeGradient(const ShapeElement& shape) {
    return shape.GetShape() == ShapeElement::OVAL || shape.GetShape() == ShapeElement::ARC;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ProgressBar

STATIC_NATIVE(jlong, nativeGetProgressBarHandle) {
    return ToHandle(new UIProgressBar());
}

SETTER(nativeSetProgressBarMin, jint, SetMin)
GETTER(nativeGetProgressBarMin, jint, GetMin)
SETTER(nativeSetProgressBarMax, jint, SetMax)
GETTER(nativeGetProgressBarMax, jint, GetMax)
SETTER(nativeSetProgressBarProgress, jint, SetProgress)
GETTER(nativeGetProgressBarProgress, jint, GetProgress)
SETTER(nativeSetProgressBarSecondaryProgress, jint, SetSecondaryProgress)
GETTER(nativeGetProgressBarSecondaryProgress, jint, GetSecondaryProgress)
SETTER(nativeSetProgressBarStep, jint, SetStep)
GETTER(nativeGetProgressBarStep, jint, GetStep)
SETTER(nativeSetProgressBarIndeterminate, jboolean, SetIndeterminate)
GETTER(nativeGetProgressBarIndeterminate, jboolean, GetIsIndeterminate)
GETTER(nativeIsIndeterminate, jboolean, GetIsIndeterminate)

SETTER(nativeSetOrientation, jint, SetOrientation)
GETTER(nativeGetOrientation, jint, GetOrientation)
SETTER(nativeSetProgressBarMaxWidth, jint, SetMaxWidth)
GETTER(nativeGetProgressBarMaxWidth, jint, GetMaxWidth)
SETTER(nativeSetProgressBarMaxHeight, jint, SetMaxHeight)
GETTER(nativeGetProgressBarMaxHeight, jint, GetMaxHeight)

SETTER(nativeSetProgressBackgroundElement, jlong, SetBackElement)
SETTER(nativeSetProgressElement, jlong, SetProgressElement)
SETTER(nativeSetSecondaryProgressElement, jlong, SetSecondaryProgressElement)
SETTER(nativeSetProgressBarIndeterminateElement, jlong, SetIndeterminateElement)
SETTER(nativeSetProgressBarProgressWidth, jint, SetProgressWidth)
GETTER(nativeGetProgressBarProgressWidth, jint, GetProgressWidth)
SETTER(nativeSetColor, jint, SetProgressColor)
GETTER(nativeGetColor, jint, GetProgressColor)

SETTER(nativeSetHintText, jstring, SetHintText)
GETTER(nativeGetHintText, jstring, GetHintText)
SETTER(nativeSetHintTextSize, jint, SetHintTextSize)
GETTER(nativeGetHintTextSize, jint, GetHintTextSize)
SETTER(nativeSetHintTextColor, jint, SetHintTextColor)
GETTER(nativeGetHintTextColor, jint, GetHintTextColor)
SETTER(nativeSetTextAlignment, jint, SetHintTextAlignment)
GETTER(nativeGetTextAlignment, jint, GetHintTextAlignment)

SETTER(nativeEnableDividerLines, jboolean, EnableDividerLines)
GETTER(nativeIsDividerLinesEnabled, jboolean, IsDividerLinesEnabled)
SETTER(nativeSetDividerLineThickness, jint, SetDividerLineThickness)
GETTER(nativeGetDividerLineThickness, jint, GetDividerLineThickness)
SETTER(nativeSetDividerLineColor, jint, SetDividerLineColor)
GETTER(nativeGetDividerLineColor, jint, GetDividerLineColor)
SETTER(nativeSetDividerLinesNumber, jint, SetDividerLinesNumber)
GETTER(nativeGetDividerLinesNumber, jint, GetDividerLinesNumber)

NATIVE(void, nativeSetColors, jlong handle, jintArray argbs) {
    const UIProgressBar* bar = SELF(handle);
    ShapeElement* shape = FindProgressShape(bar, __func__);
    if (shape == nullptr || argbs == nullptr) {
        return;
    }
    ShapeElement::ColorList colors;
    for (const jint argb : ReadArray(env, argbs)) {
        colors.push_back(Colors::RgbColor::FromArgbInt(argb));
    }
    if (HasStrokeGradient(*shape)) {
        // An oval is filled with red inside its stroke, and so is an arc that is drawn as a sector.
        // Hosts rely on that.
        shape->SetColor(Colors::RgbPalette::Red());
        shape->SetStroke(bar->GetProgressWidth(), colors);
    } else {
        shape->SetColors(colors);
        shape->SetGradientOrientation(bar->IsVertical() ? ShapeElement::BOTTOM_TO_TOP
                                                        : ShapeElement::LEFT_TO_RIGHT);
    }
}

NATIVE(jintArray, nativeGetColors, jlong handle) {
    const ShapeElement* shape = FindProgressShape(SELF(handle), __func__);
    if (shape == nullptr) {
        return nullptr;
    }
    std::vector<jint> argbs;
    for (const auto& color :
         HasStrokeGradient(*shape) ? shape->GetStrokeColors() : shape->GetColors()) {
        argbs.push_back(static_cast<jint>(color.AsArgbInt()));
    }
    const jintArray array = NewArray<jint>(env, std::span<const jint>(argbs));
    if (array == nullptr) {
        LogError("%s Fail to new int array", __func__);
    }
    return array;
}

}  // namespace KIVO::QOR
