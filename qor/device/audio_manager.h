#pragma once

#include <string>

namespace KIVO::Audio {

/// The sounds of a click and of a focus that is moved by keys.
enum SOUND_TYPE : int {
    SOUND_CLICK = 0,
    SOUND_NAVIGATION_UP = 1,
    SOUND_NAVIGATION_DOWN = 2,
    SOUND_NAVIGATION_LEFT = 3,
    SOUND_NAVIGATION_RIGHT = 4,
};

/// The audio service. On the desktop it is silent, keeps nothing and reports success.
class AudioManager {
public:
    bool SetAudioParameters(const std::string& parameters);
    /// Empty.
    std::string GetAudioParameters(const std::string& keys);
    /// True.
    bool IsMicrophoneMute();
    /// Leaves `volume` as it is.
    bool GetMasterVolume(float& volume);
    bool SetMasterVolume(float volume);
    bool PlaySound(SOUND_TYPE sound);
};

}  // namespace KIVO::Audio
