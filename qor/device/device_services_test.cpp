#include <cstdint>

#include "gtest/gtest.h"
#include "qor/device/accessibility_service.h"
#include "qor/device/audio_manager.h"
#include "qor/device/multimodal_event.h"
#include "qor/device/subscribe_events.h"
#include "qor/device/system_parameters.h"

namespace KIVO {
namespace {

TEST(DeviceServices, SystemParametersKeepTheirDefaults) {
    EXPECT_FALSE(system::SetParameter("key", "1"));
    EXPECT_EQ(system::GetParameter("key", "default"), "default");
    EXPECT_FALSE(system::GetBoolParameter("key", /*defaultValue=*/false));
    EXPECT_EQ(system::GetUintParameter<uint64_t>("key", /*defaultValue=*/7), 7u);
}

TEST(DeviceServices, DeviceTypeIsFixed) {
    EXPECT_EQ(system::GetDeviceType(), "stubbed_device");
}

TEST(DeviceServices, VolumeIsNotStored) {
    Audio::AudioManager audio;
    float volume = 0.25f;
    EXPECT_TRUE(audio.SetMasterVolume(1) && audio.GetMasterVolume(volume));
    EXPECT_EQ(volume, 0.25f);  // GetMasterVolume returns true, but sets nothing
}

TEST(DeviceServices, AccessibilityServiceDoesNotExist) {
    EXPECT_EQ(AccessibilitySystemAbilityClient::GetInstance(/*context=*/nullptr), nullptr);
}

TEST(DeviceServices, VoiceSubscriptionStoresAndMatchesNothing) {
    VoiceSubscribeEvent voice("open", VoiceSubscribeEvent::Scene{1}, /*flag=*/true);
    voice.SetSynonyms({"show"});
    EXPECT_EQ(voice.GetVoiceContent(), "");
    EXPECT_TRUE(voice.GetSynonyms().empty());
    EXPECT_FALSE(voice == std::string());  // although its content is empty
}

TEST(DeviceServices, GestureSubscriptionMatchesNothing) {
    // Both have the gesture 0.
    EXPECT_FALSE(GestureSubscribeEvent(/*kind=*/0, /*flag=*/false, /*value=*/0) ==
                 MultimodalEvent().GetGesture());
}

}  // namespace
}  // namespace KIVO
