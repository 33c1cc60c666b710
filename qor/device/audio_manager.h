#pragma once

#include <string>

namespace KIVO::Audio {

/// The sounds of a click, and of a key that moves the focus.
enum SOUND_TYPE : int {
    SOUND_CLICK = 0,
    SOUND_NAVIGATION_UP = 1,
    SOUND_NAVIGATION_DOWN = 2,
    SOUND_NAVIGATION_LEFT = 3,
    SOUND_NAVIGATION_RIGHT = 4,
};

/// Calls the audio service. The desktop has no such service: nothing is played or stored, but the
/// functions that return bool return true.
class AudioManager {
public:
    bool SetAudioParameters(const std::string& parameters);
    /// Returns an empty string.
    std::string GetAudioParameters(const std::string& keys);
    bool IsMicrophoneMute();
    /// Does not change `volume`.
    bool GetMasterVolume(float& volume);
    bool SetMasterVolume(float volume);
    bool PlaySound(SOUND_TYPE sound);
};

}  // namespace KIVO::Audio
