#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace KIVO {

class Parcel;

/// The number that the multimodal input service has for a body gesture.
enum class PredefinedBodyLanguage : int32_t {};

// The records of the multimodal input service. Their Marshalling functions would write them to a
// parcel; on the desktop they write nothing and return false.

struct Speech {
    bool Marshalling(Parcel&) const { return false; }

    int32_t action = 0;  // how the words were matched
    int32_t scene = 0;
    int32_t mode = 0;
    std::string text;  // the words that were recognized
    std::string actionProperty;
    std::string badge;
    std::string extra;
};

struct Sensor {
    bool Marshalling(Parcel&) const { return false; }

    int32_t gesture = 0;
    std::vector<double> data;
};

struct ComputerVision {
    bool Marshalling(Parcel&) const { return false; }

    int32_t gesture = 0;
    std::vector<double> data;
};

/// Spoken words, or a gesture that a camera or a sensor has noticed.
struct MultimodalEvent {
    enum Type : int32_t { SPEECH = 1, COMPUTER_VISION = 2, SENSOR = 3 };

    bool Marshalling(Parcel&) const { return false; }
    bool IsGesture() const { return type == COMPUTER_VISION || type == SENSOR; }
    PredefinedBodyLanguage GetGesture() const {
        return PredefinedBodyLanguage{type == SENSOR ? sensor.gesture : computerVision.gesture};
    }

    int64_t occurredTime = 0;
    int32_t type = 0;
    Speech speech;
    Sensor sensor;
    ComputerVision computerVision;
};

}  // namespace KIVO
