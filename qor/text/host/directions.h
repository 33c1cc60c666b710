#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace KIVO::QOR {

/// The runs of a line, in the order of the text. A run is a part of the line with one embedding
/// level. Even levels run left to right, odd ones right to left.
///
/// A run is stored in two words: its start, counted from the start of the line, and its length,
/// with the level in the upper bits.
class Directions {
public:
    /// A run that covers the whole line has this length, whatever the length of the line.
    static constexpr uint32_t WHOLE_LINE = 0x3FFFFFF;

    /// Returns the runs of `line`, whose characters have these levels. `baseLevel` is the level of
    /// the paragraph, 0 or 1. White space at the end of the line gets that level too, so that it
    /// never runs the other way.
    static Directions FromLevels(uint8_t baseLevel, std::span<const uint8_t> levels,
                                 std::wstring_view line);

    /// Despite its name, appends runs: `values` has `count` words, two for each run.
    void SetDirections(const uint32_t* values, size_t count);

    size_t GetRunCount() const { return words_.size() / 2; }

    // GetRunStart, GetRunLength and GetRunLevel return -1 for a run that does not exist.

    int GetRunStart(size_t run) const;
    int GetRunLength(size_t run) const;
    int GetRunLevel(size_t run) const;

    /// Returns true for a run that does not exist, since the level -1 is odd.
    bool IsRunRtl(size_t run) const { return (GetRunLevel(run) & 1) != 0; }

private:
    static constexpr uint32_t RUN_LENGTH_MASK = WHOLE_LINE;
    static constexpr int RUN_LEVEL_SHIFT = 26;

    void AddRun(size_t start, size_t length, uint32_t level);

    std::vector<uint32_t> words_;
};

}  // namespace KIVO::QOR
