#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <variant>

namespace KIVO {
class Parcel;
}

namespace KIVO::QOR {

class SaveStateValue;

/// The saved state of a component. Each class of component chooses its own keys.
using SaveStateMap = std::unordered_map<std::string, SaveStateValue>;

/// A value in a SaveStateMap.
///
/// It can be written to a Parcel, but not restored from there: a parcel connects processes, and on
/// the desktop it keeps nothing that could be read.
class SaveStateValue {
public:
    /// The strings that begin and end a map in a parcel.
    static const std::string MASHALLING_MAP_START_FLAG;
    static const std::string MASHALLING_MAP_END_FLAG;

    /// Creates an empty value.
    SaveStateValue() = default;
    explicit SaveStateValue(int value) : value_(value) {}
    explicit SaveStateValue(long long value) : value_(value) {}
    explicit SaveStateValue(float value) : value_(value) {}
    explicit SaveStateValue(double value) : value_(value) {}
    explicit SaveStateValue(bool value) : value_(value) {}
    explicit SaveStateValue(const std::string& value) : value_(value) {}
    /// Creates a string. Without this constructor, a literal would become a bool.
    explicit SaveStateValue(const char* value) : value_(std::string(value)) {}
    explicit SaveStateValue(char value) : value_(value) {}
    explicit SaveStateValue(std::shared_ptr<SaveStateMap> map) : value_(std::move(map)) {}

    /// Returns null if the value has another type.
    template <typename T>
    const T* Get() const {
        return std::get_if<T>(&value_);
    }

    bool IsInteger() const { return Get<int>() != nullptr; }
    bool IsLong() const { return Get<long long>() != nullptr; }
    bool IsFloat() const { return Get<float>() != nullptr; }
    bool IsDouble() const { return Get<double>() != nullptr; }
    bool IsBool() const { return Get<bool>() != nullptr; }
    bool IsString() const { return Get<std::string>() != nullptr; }
    bool IsChar() const { return Get<char>() != nullptr; }
    /// Returns false for a null map.
    bool IsValueMap() const;

    /// Writes the value to the parcel. An empty value and a null map only log an error.
    void Marshalling(Parcel& parcel) const;
    /// Writes only the values, without the keys, the start flag and the end flag.
    static void MarshallingMap(Parcel& parcel, const SaveStateMap& map);
    /// Despite its name, restores nothing: only logs an error if the start flag is missing.
    static void UnMarshallingMap(Parcel& parcel, SaveStateMap& map);
    /// Despite its name, reads nothing: returns the integer 0, whatever the parcel holds.
    static SaveStateValue Creator(Parcel&) { return SaveStateValue(0); }

private:
    std::variant<std::monostate, int, long long, float, double, bool, std::string, char,
                 std::shared_ptr<SaveStateMap>>
        value_;
};

}  // namespace KIVO::QOR
