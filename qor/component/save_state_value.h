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

/// What a component saves of itself, under keys of its own choosing.
using SaveStateMap = std::unordered_map<std::string, SaveStateValue>;

/// One saved value, of exactly one kind.
class SaveStateValue {
public:
    /// What opens and closes a map in a parcel.
    static const std::string MASHALLING_MAP_START_FLAG;
    static const std::string MASHALLING_MAP_END_FLAG;

    /// Holds nothing.
    SaveStateValue() = default;
    explicit SaveStateValue(int value) : value_(value) {}
    explicit SaveStateValue(long long value) : value_(value) {}
    explicit SaveStateValue(float value) : value_(value) {}
    explicit SaveStateValue(double value) : value_(value) {}
    explicit SaveStateValue(bool value) : value_(value) {}
    explicit SaveStateValue(const std::string& value) : value_(value) {}
    /// A string; without this it would be taken for a bool.
    explicit SaveStateValue(const char* value) : value_(std::string(value)) {}
    explicit SaveStateValue(char value) : value_(value) {}
    explicit SaveStateValue(std::shared_ptr<SaveStateMap> map) : value_(std::move(map)) {}

    /// Null when the value is of another kind.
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
    /// False for a null map.
    bool IsValueMap() const;

    /// A value of no kind and a null map are logged, and write nothing.
    void Marshalling(Parcel& parcel) const;
    /// The values alone, without keys or flags.
    static void MarshallingMap(Parcel& parcel, const SaveStateMap& map);
    /// Checks the opening flag, and leaves the map as it is.
    static void UnMarshallingMap(Parcel& parcel, SaveStateMap& map);
    /// Despite its name, reads nothing: returns the integer 0, whatever the parcel holds.
    static SaveStateValue Creator(Parcel&) { return SaveStateValue(0); }

private:
    std::variant<std::monostate, int, long long, float, double, bool, std::string, char,
                 std::shared_ptr<SaveStateMap>>
        value_;
};

}  // namespace KIVO::QOR
