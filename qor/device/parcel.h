#pragma once

#include <cstdint>
#include <string>

namespace KIVO {

/// Passes values to another process. The desktop has no such connection: written values are
/// dropped, and ReadString returns an empty string.
class Parcel {
public:
    virtual ~Parcel() = default;

    virtual void WriteInt32(int32_t) {}
    virtual void WriteInt64(int64_t) {}
    virtual void WriteFloat(float) {}
    virtual void WriteDouble(double) {}
    virtual void WriteBool(bool) {}
    virtual void WriteString(const std::string&) {}
    virtual void WriteChar(char) {}

    virtual std::string ReadString() { return {}; }
};

}  // namespace KIVO
