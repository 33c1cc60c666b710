#include <algorithm>
#include <memory>

#include "kivo_qor_components_element_VectorElement.h"
#include "qor/element/vector_element.h"
#include "qor/element/vector_element_utils.h"
#include "qor/jni/element/element_values.h"
#include "qorcoreui_adapter/paint/qor_shader.h"

using namespace KIVO::QOR;

namespace {

using FullPath = VectorElement::FullPath;
using Group = VectorElement::Group;

constexpr Receiver<VectorElement> SELF;

constexpr const char* NO_ELEMENT = "VectorElement jni:: vector element is null";

/// Indices in the host's array with the properties of a group.
enum GroupProperty : size_t {
    ROTATION,
    PIVOT_X,
    PIVOT_Y,
    SCALE_X,
    SCALE_Y,
    TRANSLATE_X,
    TRANSLATE_Y,
    GROUP_PROPERTY_COUNT
};

/// Returns the enumerator with this number. Returns the first if there is none.
template <typename Enum>
Enum EnumOrFirst(jint value, Enum last) {
    return static_cast<Enum>(value >= 0 && value <= static_cast<jint>(last) ? value : 0);
}

/// Despite its name, returns a copy of the host's gradient. The copy has no matrix, even if the
/// gradient has one: hosts may rely on that. Returns null for handle 0 and for a shader that is no
/// gradient.
std::shared_ptr<QORShader> GetShader(jlong handle) {
    if (handle == 0) {
        return nullptr;
    }
    switch (FromHandle<QORShader>(handle)->GetShaderType()) {
        case QORShader::LINEAR: {
            const auto& from = *FromHandle<QORLinearGradientShader>(handle);
            return std::make_shared<QORLinearGradientShader>(/*matrix=*/nullptr, from.GetPoints(),
                                                             from.GetPositions(), from.GetColors(),
                                                             from.GetTileMode());
        }
        case QORShader::SWEEP: {
            const auto& from = *FromHandle<QORSweepGradientShader>(handle);
            return std::make_shared<QORSweepGradientShader>(
                /*matrix=*/nullptr, from.GetCenterX(), from.GetCenterY(), from.GetColors(),
                from.GetPositions(), from.GetTileMode());
        }
        case QORShader::RADIAL: {
            const auto& from = *FromHandle<QORRadialGradientShader>(handle);
            return std::make_shared<QORRadialGradientShader>(/*matrix=*/nullptr, from.GetCenter(),
                                                             from.GetRadius(), from.GetPositions(),
                                                             from.GetColors(), from.GetTileMode());
        }
        default:
            LogError("VectorElement jni:, Unknown shaderType.");
            return nullptr;
    }
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_VectorElement

STATIC_NATIVE(jlong, nativeGetVectorElementHandle) {
    return ToHandle(new VectorElement());
}

CALL(void, nativeSetElementSize, SetElementSize, jint, jint, jint, jint)
SETTER(nativeSetAntiAlias, jboolean, SetAntiAlias)
GETTER(nativeGetAntiAlias, jboolean, GetAntiAlias)

STATIC_NATIVE(void, nativeBindVectorSharedProps, jlong handle, jlong props) {
    VectorElement* element = SELF(handle, "VectorElement jni:::bind vector element is null");
    if (element != nullptr && RequireTrue(props != 0, "VectorElement jni:::bind props is null")) {
        BindProps<VectorElement::VectorSharedProps>(element, props);
    }
}

// Nodes. ------------------------------------------------------------------------------------------

// A node is a path or a group of nodes. The shared properties own the nodes: a handle is valid as
// long as they exist.

STATIC_NATIVE(void, nativeSetPathDataString, jlong node, jstring text, jint length) {
    VectorElement::Path* path = nullptr;
    if (!RequireObject(node, path, "VectorElement jni:: path data error") || text == nullptr) {
        return;
    }
    VectorElement::Path::Data data;
    const auto [failed, reason] = VectorElementUtils::GetPathDataFromString(
        data, JStringToString(env, text), std::max(length, 0));
    if (RequireTrue(!failed, "VectorElement jni:: parse path data error")) {
        path->SetData(std::move(data));
        path->UpdatePath();
    }
}

STATIC_NATIVE(void, nativeUpdateFullPathProperties, jlong node, jint strokeColor, jint fillColor,
              jfloat strokeWidth, jfloat strokeAlpha, jfloat fillAlpha, jfloat trimStart,
              jfloat trimEnd, jfloat trimOffset, jfloat miterLimit, jint cap, jint join,
              jint fillType) {
    FullPath* path = nullptr;
    if (!RequireObject(node, path, "VectorElement jni:: full path update error")) {
        return;
    }
    path->SetProperty({
        .strokeColor = static_cast<uint32_t>(strokeColor),
        .fillColor = static_cast<uint32_t>(fillColor),
        .strokeWidth = strokeWidth,
        .strokeAlpha = strokeAlpha,
        .fillAlpha = fillAlpha,
        .trimPathStart = trimStart,
        .trimPathEnd = trimEnd,
        .trimPathOffset = trimOffset,
        .strokeMiterLimit = miterLimit,
        .strokeLineCap = EnumOrFirst(cap, SkPaint::kLast_Cap),
        .strokeLineJoin = EnumOrFirst(join, SkPaint::kLast_Join),
        .fillType = EnumOrFirst(fillType, QORPath::FillType::INVERSE_EVEN_ODD),
    });
}

STATIC_NATIVE(void, nativeUpdateFullPathFillGradient, jlong node, jlong shader) {
    if (FullPath* path = FromHandle<FullPath>(node)) {
        path->SetFillGradientShader(GetShader(shader));
    }
}

STATIC_NATIVE(void, nativeUpdateFullPathStrokeGradient, jlong node, jlong shader) {
    if (FullPath* path = FromHandle<FullPath>(node)) {
        path->SetStrokeGradientShader(GetShader(shader));
    }
}

STATIC_NATIVE(void, nativeUpdateGroupListProperties, jlong node, jfloatArray properties) {
    const std::vector<float> values = ReadArray(env, properties);
    Group* group = nullptr;
    if (RequireTrue(values.size() == GROUP_PROPERTY_COUNT,
                    "Properties list should contains all props: rotation, pivotX, pivotY, scaleX, "
                    "scaleY, translateX, translateY") &&
        RequireObject(node, group, "VectorElement jni:: group is null")) {
        group->SetProperty({
            .rotation = values[ROTATION],
            .scaleX = values[SCALE_X],
            .scaleY = values[SCALE_Y],
            .pivotX = values[PIVOT_X],
            .pivotY = values[PIVOT_Y],
            .translateX = values[TRANSLATE_X],
            .translateY = values[TRANSLATE_Y],
        });
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_VectorElement_00024VGroup

/// Despite its name, adds a new group to `parent`, or to the root for 0.
STATIC_NATIVE(jlong, nativeGetGroupHandle, jlong handle, jlong parent) {
    VectorElement* element = SELF(handle, NO_ELEMENT);
    return element != nullptr ? ToHandle(element->GetGroup(FromHandle<Group>(parent))) : 0;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_VectorElement_00024VFullPath

/// Despite its name, adds a new path to `parent`, or to the root for 0.
STATIC_NATIVE(jlong, nativeGetFullPathHandle, jlong handle, jlong parent) {
    VectorElement* element = SELF(handle, NO_ELEMENT);
    return element != nullptr ? ToHandle(element->GetFullPath(FromHandle<Group>(parent))) : 0;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_VectorElement_00024VClipPath

/// Despite its name, adds a new clip to `parent`, or to the root for 0.
STATIC_NATIVE(jlong, nativeGetClipPathHandle, jlong handle, jlong parent) {
    VectorElement* element = SELF(handle, NO_ELEMENT);
    return element != nullptr ? ToHandle(element->GetClipPath(FromHandle<Group>(parent))) : 0;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_VectorElement_00024VectorSharedProps

/// Despite its name, makes the element use other properties, and returns their handle.
STATIC_NATIVE(jlong, nativeGetNativeVectorSharedPropsHandle, jlong props, jlong element,
              jboolean copy) {
    return ReplacePropsOf<VectorElement::VectorSharedProps>(SELF(element, NO_ELEMENT), props, copy);
}
