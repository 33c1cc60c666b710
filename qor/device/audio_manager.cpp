#include "qor/device/audio_manager.h"

namespace KIVO::Audio {

// The desktop has no audio service: nothing is played or stored.

bool AudioManager::SetAudioParameters(const std::string&) {
    return true;
}

std::string AudioManager::GetAudioParameters(const std::string&) {
    return {};
}

bool AudioManager::IsMicrophoneMute() {
    return true;
}

bool AudioManager::GetMasterVolume(float&) {
    return true;
}

bool AudioManager::SetMasterVolume(float) {
    return true;
}

bool AudioManager::PlaySound(SOUND_TYPE) {
    return true;
}

}  // namespace KIVO::Audio
