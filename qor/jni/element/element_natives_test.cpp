// Tests that can't be written in Java: calls of the host fail, or the engine's objects are checked.
// The natives get null for the host class, their second argument, which they do not use.

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <tuple>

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

/// Creates a host PixelMap for an element. That takes three JNI calls, one of which fails.
class PixelMapCreation : public ElementNatives {
protected:
    void ExpectNullWithoutLeak() {
        Media::PixelMap* pixels = Media::PixelMap::Create({1, 1, Media::PixelFormat::BGRA_8888,
                                                           Media::AlphaType::PREMULTIPLIED})
                                      .release();
        const PixelMapElement element(pixels);
        const int references = pixels->GetSptrRefCount();
        const jobject hostPixelMap =
            Java_kivo_qor_components_element_PixelMapElement_nativeCreatePixelMapObject(
                env_, nullptr, ToHandle(&element));
        EXPECT_EQ(hostPixelMap, nullptr);
        EXPECT_FALSE(env_->ExceptionCheck());
        EXPECT_EQ(pixels->GetSptrRefCount(), references);
    }
};

TEST_F(PixelMapCreation, ReturnsNullWithoutLeakIfTheClassIsNotFound) {
    calls_.FindClass = Fail<jclass>;
    ExpectNullWithoutLeak();
}

TEST_F(PixelMapCreation, ReturnsNullWithoutLeakIfTheConstructorIsNotFound) {
    calls_.GetMethodID = Fail<jmethodID>;
    ExpectNullWithoutLeak();
}

TEST_F(PixelMapCreation, ReturnsNullWithoutLeakIfTheConstructorFails) {
    calls_.NewObjectV = Fail<jobject>;
    ExpectNullWithoutLeak();
}

TEST_F(ElementNatives, DefaultColorStaysWhenStatesAreAdded) {
    UIStateColor colors;
    Java_kivo_qor_colors_StateColor_nativeSetDefaultColor(env_, nullptr, ToHandle(&colors),
                                                          /*color=*/5);
    colors.AddState({.required = STATE_PRESSED}, /*color=*/1);
    EXPECT_EQ(colors.GetColorOfState(/*state=*/0), 5);
}

TEST_F(ElementNatives, NewDefaultColorReplacesTheOldWhenThereAreStates) {
    UIStateColor colors;
    colors.SetDefaultColor(5);
    colors.AddState({.required = STATE_PRESSED}, /*color=*/1);
    Java_kivo_qor_colors_StateColor_nativeSetDefaultColor(env_, nullptr, ToHandle(&colors),
                                                          /*color=*/6);
    EXPECT_EQ(colors.GetColorOfState(/*state=*/0), 6);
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

/// Two shadow presets in a configuration file. The native writes the size, mode and device of each
/// to one array, and its four numbers to another. Either array may be null.
class ShadowPresets : public ElementNatives {
protected:
    ShadowPresets() {
        ShadowElementUtils::SetRootFolder(mkdtemp(root_.data()));
        std::filesystem::create_directories(root_ + "/zqv_product/etc/xml");
        std::ofstream(root_ + "/zqv_product/etc/xml/shadow_effect_config.xml")
            << "<zqv_shadow_effect_config>"
               "<shadow_effect_config size='a' mode='b' device='c' elevation='1' ambientAlpha='2'"
               " spotAlpha='3' translationY='4'/>"
               "<shadow_effect_config size='d' mode='e' device='f' elevation='5' ambientAlpha='6'"
               " spotAlpha='7' translationY='8'/>"
               "</zqv_shadow_effect_config>";
    }
    ~ShadowPresets() override {
        ShadowElementUtils::SetRootFolder("");
        std::filesystem::remove_all(root_);
    }

    /// Returns an array of strings, each of which is "-".
    jobjectArray NewArrayOfDashes(jsize size) {
        return env_->NewObjectArray(size, env_->FindClass("java/lang/String"),
                                    env_->NewStringUTF("-"));
    }

    std::string Join(jobjectArray array) {
        std::string text;
        for (jsize i = 0; i < env_->GetArrayLength(array); ++i) {
            text +=
                JStringToString(env_, static_cast<jstring>(env_->GetObjectArrayElement(array, i)));
        }
        return text;
    }

private:
    std::string root_ = std::filesystem::temp_directory_path() / "presets-XXXXXX";
};

TEST_F(ShadowPresets, AreWrittenUntilTheArrayIsFull) {
    const jobjectArray devices = NewArrayOfDashes(4);
    Java_kivo_qor_components_element_ShadowElement_nativeGetShadowEffectConfig(
        env_, nullptr, devices, /*effects=*/nullptr);
    EXPECT_EQ(Join(devices), "abcd");
}

TEST_F(ShadowPresets, LeaveTheRestOfALargerArray) {
    const jobjectArray effects = NewArrayOfDashes(9);
    Java_kivo_qor_components_element_ShadowElement_nativeGetShadowEffectConfig(
        env_, nullptr, /*devices=*/nullptr, effects);
    EXPECT_EQ(Join(effects), "12345678-");
}

}  // namespace
}  // namespace KIVO::QOR
