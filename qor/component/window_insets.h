#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace KIVO::QOR {

/// What the window's own decorations take of its content, as ten records of four values. The
/// engine hands them down the tree and never reads them.
class WindowInsets {
public:
    static constexpr size_t RECORD_COUNT = 10;
    using Record = std::array<uint32_t, 4>;

    /// From the 40 values of the ten records. A record of zeros counts as consumed.
    explicit WindowInsets(const uint32_t* values);
    virtual ~WindowInsets() = default;

    const Record& GetRecord(size_t index) const { return records_[index]; }
    bool IsAllConsumed() const;

private:
    std::array<Record, RECORD_COUNT> records_;
};

}  // namespace KIVO::QOR
