#pragma once

#include <cstdint>
#include <list>
#include <string>
#include <utility>
#include <vector>

namespace KIVO {

class Parcel;
enum class PredefinedBodyLanguage : int32_t;

// The voice commands and body gestures for which a component subscribes at the multimodal input
// service. On the desktop, these records are placeholders:
// - They ignore the values that they get, and keep their defaults.
// - `==` always returns false, so that they match no event.
// - `<` always returns true, so that they cannot be the keys of a map.
// The service defines what `kind`, `flag` and `value` mean.

class VoiceSubscribeEvent {
public:
    enum Scene : int32_t { DEFAULT_SCENE = 3 };

    VoiceSubscribeEvent() = default;
    VoiceSubscribeEvent(const std::string& content, Scene scene, bool flag);

    bool Marshalling(Parcel& parcel) const;
    void SetBadges(const std::vector<std::pair<std::string, std::string>>& badges);
    void SetSynonyms(const std::list<std::string>& synonyms);
    std::list<std::string> GetSynonyms() const;
    const std::string& GetVoiceContent() const;
    Scene GetScene() const { return scene_; }
    bool GetFlag() const { return flag_; }

    bool operator==(const std::string& words) const;
    bool operator==(const VoiceSubscribeEvent& other) const;
    bool operator<(const VoiceSubscribeEvent& other) const;

private:
    std::string content_;
    std::list<std::string> synonyms_;
    Scene scene_ = DEFAULT_SCENE;
    bool flag_ = false;
    std::vector<std::pair<std::string, std::string>> badges_;
};

class GestureSubscribeEvent {
public:
    GestureSubscribeEvent() = default;
    GestureSubscribeEvent(int kind, bool flag, short value);

    bool Marshalling(Parcel& parcel) const;
    int GetKind() const { return kind_; }
    bool GetFlag() const { return flag_; }
    short GetValue() const { return value_; }

    bool operator==(const PredefinedBodyLanguage& gesture) const;
    bool operator==(const GestureSubscribeEvent& other) const;
    bool operator<(const GestureSubscribeEvent& other) const;

private:
    int kind_ = 0;
    bool flag_ = false;
    short value_ = 0;
};

}  // namespace KIVO
