#include "kivo_qor_components_TreskLayout.h"
#include "qor/jni/component/host_layout_config.h"
#include "qor/layout/tresk/ui_tresk_layout.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UITreskLayout> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_TreskLayout

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UITreskLayout());
}

SETTER(nativeSetAlignment, jint, SetAlignment)
GETTER(nativeGetAlignment, jint, GetAlignment)
SETTER(nativeSetOrientation, jint, SetOrientation)
GETTER(nativeGetOrientation, jint, GetOrientation)
SETTER(nativeSetMaxWidth, jint, SetMaxWidth)
GETTER(nativeGetMaxWidth, jint, GetMaxWidth)
SETTER(nativeSetMaxHeight, jint, SetMaxHeight)
GETTER(nativeGetMaxHeight, jint, GetMaxHeight)
SETTER(nativeSetHorizontalFilteredMin, jint, SetLayoutHorizontalFilteredMin)
SETTER(nativeSetVerticalFilteredMin, jint, SetLayoutVerticalFilteredMin)

SETTER(nativeSetFoldEnabled, jboolean, SetLayoutFoldEnabled)
GETTER(nativeGetFoldEnabled, jboolean, GetLayoutFoldEnabled)
SETTER(nativeSetFoldDirection, jint, SetFoldDirection)
GETTER(nativeGetFoldDirection, jint, GetFoldDirection)
SETTER(nativeSetFoldAlignment, jint, SetFoldAlignment)
GETTER(nativeGetFoldAlignment, jint, GetFoldAlignment)

SETTER(nativeSetScaleEnabled, jboolean, SetLayoutScaleEnabled)
GETTER(nativeGetScaleEnabled, jboolean, GetLayoutScaleEnabled)
SETTER(nativeSetSpecifiedScaleEnabled, jboolean, SetSpecifiedChildScaleEnabled)
GETTER(nativeGetSpecifiedChildScaleEnabled, jboolean, GetSpecifiedChildScaleEnabled)

SETTER(nativeSetHideEnabled, jboolean, SetLayoutHideEnabled)
GETTER(nativeGetHideEnabled, jboolean, GetLayoutHideEnabled)

SETTER(nativeSetEqualizeEnabled, jboolean, SetLayoutEqualizeEnabled)
GETTER(nativeGetEqualizeEnabled, jboolean, GetLayoutEqualizeEnabled)
SETTER(nativeSetEqualizeType, jint, SetEqualizeType)
GETTER(nativeGetEqualizeType, jint, GetEqualizeType)
SETTER(nativeSetMaxEqualizeMargin, jint, SetMaxEqualizeMargin)
GETTER(nativeGetMaxEqualizeMargin, jint, GetMaxEqualizeMargin)
SETTER(nativeSetMinEqualizeMargin, jint, SetMinEqualizeMargin)
GETTER(nativeGetMinEqualizeMargin, jint, GetMinEqualizeMargin)

SETTER(nativeSetWeightEnabled, jboolean, SetLayoutWeightEnabled)
GETTER(nativeGetWeightEnabled, jboolean, GetLayoutWeightEnabled)

SETTER(nativeSetExtendEnabled, jboolean, SetLayoutExtendEnabled)
GETTER(nativeGetExtendEnabled, jboolean, GetLayoutExtendEnabled)
SETTER(nativeSetExtendRevealEnabled, jboolean, SetLayoutExtendRevealEnabled)
GETTER(nativeGetExtendRevealEnabled, jboolean, GetLayoutExtendRevealEnabled)
SETTER(nativeSetExtendRevealLength, jint, SetLayoutExtendRevealLength)
GETTER(nativeGetExtendRevealLength, jint, GetLayoutExtendRevealLength)
SETTER(nativeSetDefaultExtendMargin, jint, SetLayoutDefaultExtendMargin)
GETTER(nativeGetDefaultExtendMargin, jint, GetLayoutDefaultExtendMargin)
SETTER(nativeSetMinExtendMargin, jint, SetLayoutMinExtendMargin)
GETTER(nativeGetMinExtendMargin, jint, GetLayoutMinExtendMargin)

SETTER(nativeSetHorizontalStretchEnabled, jboolean, SetLayoutHorizontalStretchEnabled)
GETTER(nativeGetHorizontalStretchEnabled, jboolean, GetLayoutHorizontalStretchEnabled)
SETTER(nativeSetVerticalStretchEnabled, jboolean, SetLayoutVerticalStretchEnabled)
GETTER(nativeGetVerticalStretchEnabled, jboolean, GetLayoutVerticalStretchEnabled)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_TreskLayout_00024LayoutConfig

STATIC_NATIVE(void, nativeSetTreskLayoutConfig, jlong component, jintArray valueArray,
              jboolean relative, jfloatArray ratioArray) {
    // Indices in the arrays. In the first, the size and the margins precede these values.
    enum : size_t {
        REFERENCE = 6,
        MAX_WIDTH,
        MIN_WIDTH,
        MAX_HEIGHT,
        MIN_HEIGHT,
        PRIORITY,
        VALUE_COUNT
    };
    enum : size_t { WIDTH_RATIO, HEIGHT_RATIO, WEIGHT_RATIO, RATIO_COUNT };
    jint values[VALUE_COUNT];
    jfloat ratios[RATIO_COUNT];
    if (component == 0 || !ReadFirstElements(env, valueArray, values) ||
        !ReadFirstElements(env, ratioArray, ratios)) {
        return;
    }
    UITreskLayoutConfig config;
    // Reads only the size and the margins. A UITreskLayoutConfig would also read an alignment,
    // which this array does not have.
    ReadLayoutConfig<UIMarginLayoutConfig>(env, valueArray, relative, config);
    config.SetReferenceSize(values[REFERENCE]);
    config.SetMaxScaleWidth(values[MAX_WIDTH]);
    config.SetMinScaleWidth(values[MIN_WIDTH]);
    config.SetMaxScaleHeight(values[MAX_HEIGHT]);
    config.SetMinScaleHeight(values[MIN_HEIGHT]);
    config.hidePriority = values[PRIORITY];
    config.widthScaleRatio = ratios[WIDTH_RATIO];
    config.heightScaleRatio = ratios[HEIGHT_RATIO];
    config.weightRatio = ratios[WEIGHT_RATIO];
    FromHandle<UIComponent>(component)->SetLayoutConfig(&config);
}
