#pragma once

#include <cstddef>
#include <cstdint>

namespace minikin {

/// A view of UTF-16 text, which the caller owns. All functions that take one accept unpaired
/// surrogates.
class U16StringPiece {
public:
    U16StringPiece() = default;
    U16StringPiece(const uint16_t* data, uint32_t length)
        : data_(data), length_(data ? length : 0) {}
    U16StringPiece(const char16_t* data, uint32_t length)
        : U16StringPiece(reinterpret_cast<const uint16_t*>(data), length) {}

    const uint16_t* data() const { return data_; }
    /// Like data(), in the type that ICU uses.
    const char16_t* chars() const { return reinterpret_cast<const char16_t*>(data_); }
    uint32_t size() const { return length_; }
    uint16_t operator[](size_t index) const { return data_[index]; }

private:
    const uint16_t* data_ = nullptr;
    uint32_t length_ = 0;
};

}  // namespace minikin
