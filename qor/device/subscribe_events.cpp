#include "qor/device/subscribe_events.h"

// The desktop has no service for these events. They store nothing, equal nothing and have no order.

namespace KIVO {

VoiceSubscribeEvent::VoiceSubscribeEvent(const std::string&, Scene, bool) {}

bool VoiceSubscribeEvent::Marshalling(Parcel&) const {
    return true;
}

void VoiceSubscribeEvent::SetBadges(const std::vector<std::pair<std::string, std::string>>&) {}

void VoiceSubscribeEvent::SetSynonyms(const std::list<std::string>&) {}

std::list<std::string> VoiceSubscribeEvent::GetSynonyms() const {
    return synonyms_;
}

const std::string& VoiceSubscribeEvent::GetVoiceContent() const {
    return content_;
}

bool VoiceSubscribeEvent::operator==(const std::string&) const {
    return false;
}

bool VoiceSubscribeEvent::operator==(const VoiceSubscribeEvent&) const {
    return false;
}

bool VoiceSubscribeEvent::operator<(const VoiceSubscribeEvent&) const {
    return true;
}

GestureSubscribeEvent::GestureSubscribeEvent(int, bool, short) {}

bool GestureSubscribeEvent::Marshalling(Parcel&) const {
    return true;
}

bool GestureSubscribeEvent::operator==(const PredefinedBodyLanguage&) const {
    return false;
}

bool GestureSubscribeEvent::operator==(const GestureSubscribeEvent&) const {
    return false;
}

bool GestureSubscribeEvent::operator<(const GestureSubscribeEvent&) const {
    return true;
}

}  // namespace KIVO
