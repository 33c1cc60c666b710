#include "kivo_qor_text_RawFont.h"
#include "platform/font/font_manager.h"
#include "platform/font/font_variation_utils.h"
#include "platform/font/minikin_font_utils.h"
#include "qor/jni/text/text_values.h"
#include "qorcoreui_adapter/host/global_wrapper.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<minikin::Font> SELF;

struct NativeRawFontBuilder {
    std::string variations;
};

/// Returns the description of a font. Returns an empty one, with weight 0, for handle 0 and for a
/// font without a description.
std::shared_ptr<const CustomFontInfo> GetInfo(jlong rawFont) {
    auto info = FontManager::GetFontInfoWithPtr(rawFont);
    return info ? info
                : std::make_shared<CustomFontInfo>(/*path=*/"", /*index=*/0,
                                                   FontStyle(/*weight=*/0, /*italic=*/false),
                                                   /*localeProfile=*/"");
}

/// Returns the bytes of a direct buffer without copying them. They keep the buffer alive until
/// their last reference is released, which may happen on any thread. Returns null if the buffer is
/// null, empty or not direct.
sk_sp<SkData> PinBuffer(JNIEnv* env, jobject buffer) {
    const void* address = buffer != nullptr ? env->GetDirectBufferAddress(buffer) : nullptr;
    const jlong capacity = address != nullptr ? env->GetDirectBufferCapacity(buffer) : 0;
    if (capacity <= 0) {
        return nullptr;
    }
    const auto unpin = [](const void*, void* pin) { delete static_cast<GlobalWrapper*>(pin); };
    return SkData::MakeWithProc(address, capacity, unpin, new GlobalWrapper(buffer));
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_RawFont

STATIC_NATIVE(jobjectArray, nativeGetSupportedAxes, jlong handle) {
    const minikin::Font* font = SELF(handle);
    if (font == nullptr) {
        return nullptr;
    }
    return NewStringArray(env, FontVariationUtils::ToFontVariationTag(font->getSupportedAxes()));
}

STATIC_NATIVE(jstring, nativeGetLocaleProfile, jlong handle) {
    return StringToJString(env, GetInfo(handle)->GetLocaleProfile());
}

STATIC_NATIVE(jstring, nativeGetFontVariations, jlong handle) {
    return StringToJString(
        env, FontVariationUtils::ToFontVariationSettings(GetInfo(handle)->GetVariationAxes()));
}

STATIC_NATIVE(jstring, nativeGetFontPath, jlong handle) {
    return StringToJString(env, GetInfo(handle)->GetPath());
}

STATIC_NATIVE(jint, nativeGetFontCollectionIndex, jlong handle) {
    return GetInfo(handle)->GetCollectionIndex();
}

STATIC_NATIVE(jboolean, nativeGetItalic, jlong handle) {
    return GetInfo(handle)->GetStyle().IsItalic();
}

STATIC_NATIVE(jint, nativeGetWeight, jlong handle) {
    return GetInfo(handle)->GetStyle().GetWeight();
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_RawFont_00024Builder

STATIC_NATIVE(jlong, nativeInitBuilder) {
    return ToHandle(new NativeRawFontBuilder());
}

STATIC_NATIVE(void, nativeSetVariations, jlong handle, jstring settings) {
    if (auto* builder = FromHandle<NativeRawFontBuilder>(handle)) {
        builder->variations = JStringToString(env, settings);
    }
}

STATIC_NATIVE(jlong, nativeBuild, jlong handle, jobject buffer, jint weight, jint italic,
              jint index) {
    // The builder is deleted when this function returns, even if it fails.
    const std::unique_ptr<NativeRawFontBuilder> builder(FromHandle<NativeRawFontBuilder>(handle));
    const sk_sp<SkData> data = builder ? PinBuffer(env, buffer) : nullptr;
    if (!data) {
        return 0;
    }
    const auto axes = FontVariationUtils::GetFontVariationAxis(builder->variations);
    const auto bytes = std::make_shared<FontDataBuffer>(data->data(), data->size());
    if (!bytes->BuildCustomSkTypeface(data, axes, index)) {
        return 0;
    }
    const auto info = std::make_shared<CustomFontInfo>(bytes, weight, italic, index, axes);
    info->AnalyzeStyle();  // reads the weight and the slant from the font if the host gave none
    return MinikinFontUtils::BuildCustomMinikinFont(info);
}

// The getters of the Builder class take a finished font, not a builder. Unlike those of RawFont,
// they read the font itself, and so need no description of it.

STATIC_NATIVE(jint, nativeGetWeight, jlong rawFont) {
    const minikin::Font* font = SELF(rawFont);
    return font != nullptr ? font->style().weight() : 0;
}

STATIC_NATIVE(jboolean, nativeGetIsItalic, jlong rawFont) {
    const minikin::Font* font = SELF(rawFont);
    return font != nullptr && font->style().slant() != minikin::FontStyle::Slant::UPRIGHT;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_RawFont_00024RawFontCleaner

STATIC_NATIVE(void, nativeRawFontRelease, jlong handle) {
    delete SELF(handle);
}
