#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace KIVO::QOR {

/// The space that the decorations of a window take from its content: ten records of four values.
/// The engine passes them down the tree until all are consumed, and does not use them itself. A
/// record is consumed if its values are all 0.
class WindowInsets {
public:
    static constexpr size_t RECORD_COUNT = 10;
    using Record = std::array<uint32_t, 4>;

    /// Copies the 40 values of the ten records.
    explicit WindowInsets(const uint32_t* values);
    virtual ~WindowInsets() = default;

    const Record& GetRecord(size_t index) const { return records_[index]; }
    bool IsAllConsumed() const;

private:
    std::array<Record, RECORD_COUNT> records_;
};

}  // namespace KIVO::QOR
