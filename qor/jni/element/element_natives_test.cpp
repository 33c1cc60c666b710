// Tests that can't be written in Java: calls of the host fail, or the engine's objects are checked.
// The natives get null for the host class, their second argument, which they do not use.

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "kivo_qor_colors_StateColor.h"
#include "kivo_qor_components_element_PixelMapElement.h"
#include "kivo_qor_components_element_ShadowElement.h"
#include "qor/element/pixel_map_element.h"
#include "qor/element/shadow_element.h"
#include "qor/jni/element/element_values.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

using ElementNatives = HostFixture;

TEST_F(ElementNatives, FailedPixelMapCreationReleasesItsReference) {
    Media::PixelMap* pixels = Media::PixelMap::Create({1, 1, Media::PixelFormat::BGRA_8888,
                                                       Media::AlphaType::PREMULTIPLIED})
                                  .release();
    const PixelMapElement element(pixels);
    const int references = pixels->GetSptrRefCount();
    const JNINativeInterface_ workingCalls = calls_;
    // Expects the native to fail, and then makes the host work again.
    const auto expectFailureWithoutLeak = [&] {
        const jobject hostPixelMap =
            Java_kivo_qor_components_element_PixelMapElement_nativeCreatePixelMapObject(
                env_, nullptr, ToHandle(&element));
        calls_ = workingCalls;
        EXPECT_EQ(hostPixelMap, nullptr);
        EXPECT_FALSE(env_->ExceptionCheck());
        EXPECT_EQ(pixels->GetSptrRefCount(), references);
    };
    // The host fails in each of the three calls that create an object.
    calls_.FindClass = Fail<jclass>;
    expectFailureWithoutLeak();
    calls_.GetMethodID = Fail<jmethodID>;
    expectFailureWithoutLeak();
    calls_.NewObjectV = Fail<jobject>;
    expectFailureWithoutLeak();
}

TEST_F(ElementNatives, DefaultColorStaysWhenStatesAreAdded) {
    UIStateColor colors;
    for (const jint color : {5, 6}) {  // the second replaces the first
        Java_kivo_qor_colors_StateColor_nativeSetDefaultColor(env_, nullptr, ToHandle(&colors),
                                                              color);
        colors.AddState({.required = STATE_PRESSED}, /*color=*/1);
        EXPECT_EQ(colors.GetColorOfState(/*state=*/0), color);
    }
}

TEST_F(ElementNatives, ShadowElementReadsLaterChangesOfItsParameters) {
    const jlong params =
        Java_kivo_qor_components_element_ShadowElement_nativeCreatShadowEffect(env_, nullptr);
    const std::unique_ptr<ShadowElement> shadow(FromHandle<ShadowElement>(
        Java_kivo_qor_components_element_ShadowElement_nativeCreateShadowElement(env_, nullptr,
                                                                                 params)));
    Java_kivo_qor_components_element_ShadowElement_nativeSetShadowEffectParams(
        env_, nullptr, params, /*elevation=*/1, /*ambientAlpha=*/2, /*spotAlpha=*/3,
        /*translationY=*/4);
    EXPECT_EQ(std::tuple(shadow->GetElevation(), shadow->GetAmbientAlpha(), shadow->GetSpotAlpha(),
                         shadow->GetTranslationY()),
              std::tuple(1, 2, 3, 4));
}

TEST_F(ElementNatives, ShadowPresetsAreWrittenUntilTheArrayIsFull) {
    std::string root = std::filesystem::temp_directory_path() / "presets-XXXXXX";
    ShadowElementUtils::SetRootFolder(mkdtemp(root.data()));
    std::filesystem::create_directories(root + "/zqv_product/etc/xml");
    std::ofstream(root + "/zqv_product/etc/xml/shadow_effect_config.xml")
        << "<zqv_shadow_effect_config>"
           "<shadow_effect_config size='a' mode='b' device='c' elevation='1' ambientAlpha='2'"
           " spotAlpha='3' translationY='4'/>"
           "<shadow_effect_config size='d' mode='e' device='f' elevation='5' ambientAlpha='6'"
           " spotAlpha='7' translationY='8'/>"
           "</zqv_shadow_effect_config>";
    // The native writes the size, mode and device of each preset to `devices`, and its four numbers
    // to `effects`. So two presets fill more than the 4 places of `devices`, and 8 of the 9 places
    // of `effects`.
    const jclass string = env_->FindClass("java/lang/String");
    const jobjectArray devices = env_->NewObjectArray(4, string, nullptr);
    const jobjectArray effects = env_->NewObjectArray(9, string, env_->NewStringUTF("-"));

    // Either array may be null.
    Java_kivo_qor_components_element_ShadowElement_nativeGetShadowEffectConfig(
        env_, nullptr, devices, /*effects=*/nullptr);
    Java_kivo_qor_components_element_ShadowElement_nativeGetShadowEffectConfig(
        env_, nullptr, /*devices=*/nullptr, effects);
    ShadowElementUtils::SetRootFolder("");
    std::filesystem::remove_all(root);

    const auto join = [&](jobjectArray array) {
        std::string text;
        for (jsize i = 0; i < env_->GetArrayLength(array); ++i) {
            text +=
                JStringToString(env_, static_cast<jstring>(env_->GetObjectArrayElement(array, i)));
        }
        return text;
    };
    EXPECT_EQ(join(devices), "abcd");
    EXPECT_EQ(join(effects), "12345678-");
}

}  // namespace
}  // namespace KIVO::QOR
