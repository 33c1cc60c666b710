#include <array>

#include "kivo_qor_colors_ColorConverter.h"
#include "qor/jni/element/element_values.h"
#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/jni/host_fields.h"

using namespace KIVO::QOR;

namespace {

using namespace Colors;

constexpr int NO_SPEC = 0;  // UNKNOWN in the host's ColorSpec

constexpr HostConstructor HOST_RGB{"kivo/qor/colors/RgbColor", "(IIII)V"};
constexpr HostConstructor HOST_CMYK{"kivo/qor/colors/CmykColor", "(FFFFI)V"};
constexpr HostConstructor HOST_HSL{"kivo/qor/colors/HslColor", "(FFFI)V"};
constexpr HostConstructor HOST_HSV{"kivo/qor/colors/HsvColor", "(FFFI)V"};

HostFields<5> g_cmykFields(
    {{{"mCyan", "F"}, {"mMagenta", "F"}, {"mYellow", "F"}, {"mBlack", "F"}, {"mAlpha", "I"}}});
HostFields<4> g_hslFields(
    {{{"mHue", "F"}, {"mSaturation", "F"}, {"mLightness", "F"}, {"mAlpha", "I"}}});
HostFields<4> g_hsvFields(
    {{{"mHue", "F"}, {"mSaturation", "F"}, {"mValue", "F"}, {"mAlpha", "I"}}});

struct Channels {
    std::array<float, 4> values{};
    uint8_t alpha = 255;
};

/// Reads the channels of a host colour from `fields`, of which the last is the alpha. If the colour
/// lacks one of these fields, returns the default channels.
template <size_t N>
Channels ReadChannels(JNIEnv* env, jobject color, HostFields<N>& fields) {
    Channels channels;
    typename HostFields<N>::Ids ids;
    if (!fields.FindOf(env, color, ids)) {
        ClearHostException(env);
        return channels;
    }
    for (size_t i = 0; i + 1 < N; ++i) {
        channels.values[i] = env->GetFloatField(color, ids[i]);
    }
    channels.alpha = static_cast<uint8_t>(env->GetIntField(color, ids.back()));
    return channels;
}

CmykColor FromJavaCmyk(JNIEnv* env, jobject color) {
    const auto [values, alpha] = ReadChannels(env, color, g_cmykFields);
    return {values[0], values[1], values[2], values[3], alpha};
}

HslColor FromJavaHsl(JNIEnv* env, jobject color) {
    const auto [values, alpha] = ReadChannels(env, color, g_hslFields);
    return {values[0], values[1], values[2], alpha};
}

HsvColor FromJavaHsv(JNIEnv* env, jobject color) {
    const auto [values, alpha] = ReadChannels(env, color, g_hsvFields);
    return {values[0], values[1], values[2], alpha};
}

jobject CreateRgbColor(JNIEnv* env, const Color& color) {
    const RgbColor rgb = ColorConverter::ToRgb(color);
    return HOST_RGB.New(env, rgb.GetRed(), rgb.GetGreen(), rgb.GetBlue(), rgb.GetAlpha());
}

/// Returns the Color::Spec of a host colour. If it can't be read, logs the reason and returns
/// NO_SPEC.
int ColorSpecToInt(JNIEnv* env, jobject color) {
    const JobjHolder specClass(env, env->FindClass("kivo/qor/colors/ColorSpec"));
    if (ClearHostFailure(env, "Error. No ColorSpec class")) {
        return NO_SPEC;
    }
    const jmethodID ordinal =
        env->GetMethodID(static_cast<jclass>(specClass.Get()), "ordinal", "()I");
    if (ClearHostFailure(env, "Error. No method ordinal in enum")) {
        return NO_SPEC;
    }
    const JobjHolder colorClass(env, env->GetObjectClass(color));
    const jmethodID getSpec = env->GetMethodID(static_cast<jclass>(colorClass.Get()), "getSpec",
                                               "()Lkivo/qor/colors/ColorSpec;");
    if (ClearHostFailure(env, "Error. No method getSpec()")) {
        return NO_SPEC;
    }
    const JobjHolder spec(env, env->CallObjectMethod(color, getSpec));
    if (!RequireTrue(!ClearHostException(env) && spec.Get() != nullptr, "Error. No spec object")) {
        return NO_SPEC;
    }
    const jint number = env->CallIntMethod(spec.Get(), ordinal);  // the same as in Color::Spec
    return ClearHostException(env) ? NO_SPEC : number;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_colors_ColorConverter

STATIC_NATIVE(jobject, nativeToCmyk, jint rgba) {
    const CmykColor color = ColorConverter::ToCmyk(RgbColor::FromRgbaInt(rgba));
    return HOST_CMYK.New(env, color.GetCyan(), color.GetMagenta(), color.GetYellow(),
                         color.GetBlack(), color.GetAlpha());
}

STATIC_NATIVE(jobject, nativeToHsl, jint rgba) {
    const RgbColor rgb = RgbColor::FromRgbaInt(rgba);
    const HslColor color = ColorConverter::ToHsl(rgb);
    return HOST_HSL.New(env, color.GetHue(), color.GetSaturation(), color.GetLightness(),
                        rgb.GetAlpha());  // `color` itself is always opaque
}

STATIC_NATIVE(jobject, nativeToHsv, jint rgba) {
    const RgbColor rgb = RgbColor::FromRgbaInt(rgba);
    const HsvColor color = ColorConverter::ToHsv(rgb);
    return HOST_HSV.New(env, color.GetHue(), color.GetSaturation(), color.GetValue(),
                        rgb.GetAlpha());  // `color` itself is always opaque
}

STATIC_NATIVE(jobject, nativeToRgb, jobject color) {
    switch (color != nullptr ? ColorSpecToInt(env, color) : NO_SPEC) {
        case Color::RGB:
            return color;
        case Color::CMYK:
            return CreateRgbColor(env, FromJavaCmyk(env, color));
        case Color::HSV:
            return CreateRgbColor(env, FromJavaHsv(env, color));
        case Color::HSL:
            return CreateRgbColor(env, FromJavaHsl(env, color));
        default:
            return nullptr;
    }
}
