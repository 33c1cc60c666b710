#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace KIVO::QOR {

/// The runs of one embedding level that a line is made of, in logical order.
///
/// They are kept as pairs of words: the start, counted from that of the line, and the length with
/// the level above it.
class Directions {
public:
    /// Also the length of a run that has the whole line, however long that is.
    static constexpr uint32_t RUN_LENGTH_MASK = 0x3FFFFFF;
    static constexpr int RUN_LEVEL_SHIFT = 26;

    /// The runs of a line that has these levels, one for each character. White space at its end
    /// runs the way of the paragraph, whose level is 0 or 1.
    static Directions FromLevels(uint8_t baseLevel, std::span<const uint8_t> levels,
                                 std::wstring_view line);

    /// Appends pairs.
    void SetDirections(const uint32_t* values, size_t count);

    size_t GetRunCount() const { return words_.size() / 2; }
    /// -1 for a run that is not there.
    int GetRunStart(size_t run) const;
    int GetRunLength(size_t run) const;
    int GetRunLevel(size_t run) const;
    /// True for a run that is not there.
    bool IsRunRtl(size_t run) const { return (GetRunLevel(run) & 1) != 0; }

private:
    void AddRun(size_t start, size_t length, uint32_t level);

    std::vector<uint32_t> words_;
};

}  // namespace KIVO::QOR
