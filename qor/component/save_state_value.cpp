/*
 * Writes the value in a variant to a parcel, with the write method that fits the type it holds.
 * Marshalling and MarshallingMap call each other, so nested maps are walked depth first and only
 * their leaf values are written. A value that can't be written is logged and skipped, and the rest
 * of its map still follows.
 */
#include "qor/component/save_state_value.h"

#include "base/logger.h"
#include "qor/device/parcel.h"

namespace KIVO::QOR {

const std::string SaveStateValue::MASHALLING_MAP_START_FLAG = "startParcelFlag";
const std::string SaveStateValue::MASHALLING_MAP_END_FLAG = "endParcelFlag";

bool SaveStateValue::IsValueMap() const {
    // The variant may hold no map, or a map pointer that is null. Marshalling dereferences twice,
    // so both are ruled out here.
    const auto* map = Get<std::shared_ptr<SaveStateMap>>();
    return map != nullptr && *map != nullptr;
}

void SaveStateValue::Marshalling(Parcel& parcel) const {
    // Each check matches one exact type, so the order of the branches does not matter.
    if (IsInteger()) {
        parcel.WriteInt32(*Get<int>());
    } else if (IsLong()) {
        parcel.WriteInt64(*Get<long long>());
    } else if (IsFloat()) {
        parcel.WriteFloat(*Get<float>());
    } else if (IsDouble()) {
        parcel.WriteDouble(*Get<double>());
    } else if (IsBool()) {
        parcel.WriteBool(*Get<bool>());
    } else if (IsString()) {
        parcel.WriteString(*Get<std::string>());
    } else if (IsChar()) {
        parcel.WriteChar(*Get<char>());
    } else if (IsValueMap()) {
        MarshallingMap(parcel, **Get<std::shared_ptr<SaveStateMap>>());
    } else {
        LogError("the data is not support to marshalling");
    }
}

void SaveStateValue::MarshallingMap(Parcel& parcel, const SaveStateMap& map) {
    // Neither the keys nor the flags are written. Nothing reads the values back.
    for (const auto& [key, value] : map) {
        value.Marshalling(parcel);
    }
}

void SaveStateValue::UnMarshallingMap(Parcel& parcel, SaveStateMap& /*map*/) {
    // Only checks the start flag. Nothing is read into the map.
    if (parcel.ReadString() != MASHALLING_MAP_START_FLAG) {
        LogError("the data of parcel is wrong");
    }
}

}  // namespace KIVO::QOR
