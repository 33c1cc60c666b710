#include "qor/text/host/directions.h"

#include <algorithm>

namespace KIVO::QOR {
namespace {

/// Returns the length of the line without its trailing blanks. If a line feed ends the line, leaves
/// out only that, and not the blanks before it.
size_t GetVisibleLength(std::wstring_view line) {
    const size_t length = line.find_last_not_of(L" \t") + 1;  // npos + 1 is 0
    return length > 0 && line[length - 1] == L'\n' ? length - 1 : length;
}

}  // namespace

Directions Directions::FromLevels(uint8_t baseLevel, std::span<const uint8_t> levels,
                                  std::wstring_view line) {
    Directions directions;
    // Most lines have a single run. An empty line always runs left to right.
    if (std::ranges::all_of(levels, [&](uint8_t level) { return level == baseLevel; })) {
        directions.AddRun(0, WHOLE_LINE, levels.empty() ? 0 : baseLevel);
        return directions;
    }
    // If the line ends against the direction of the paragraph, its last white space gets a run of
    // its own.
    const size_t visible = (levels.back() & 1) != baseLevel ? GetVisibleLength(line) : line.size();
    size_t start = 0;
    for (size_t i = 1; i < visible; ++i) {
        if (levels[i] != levels[start]) {
            directions.AddRun(start, i - start, levels[start]);
            start = i;
        }
    }
    directions.AddRun(start, visible - start, levels[start]);
    if (visible < line.size()) {
        directions.AddRun(visible, line.size() - visible, baseLevel);
    }
    return directions;
}

void Directions::SetDirections(const uint32_t* values, size_t count) {
    words_.insert(words_.end(), values, values + count);
}

void Directions::AddRun(size_t start, size_t length, uint32_t level) {
    words_.push_back(static_cast<uint32_t>(start));
    words_.push_back(static_cast<uint32_t>(length) | level << RUN_LEVEL_SHIFT);
}

int Directions::GetRunStart(size_t run) const {
    return run < GetRunCount() ? static_cast<int>(words_[2 * run]) : -1;
}

int Directions::GetRunLength(size_t run) const {
    return run < GetRunCount() ? static_cast<int>(words_[2 * run + 1] & RUN_LENGTH_MASK) : -1;
}

int Directions::GetRunLevel(size_t run) const {
    return run < GetRunCount() ? static_cast<int>(words_[2 * run + 1] >> RUN_LEVEL_SHIFT) : -1;
}

}  // namespace KIVO::QOR
