#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "platform/minikin/MeasuredText.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

enum class BreakStrategy : uint8_t {
    Greedy = 0,       ///< Each line takes what fits.
    HighQuality = 1,  ///< As little white at the line ends as possible, the last line left out.
    Balanced = 2,     ///< Lines of like length, the last one too.
};

enum class HyphenationFrequency : uint8_t { None = 0, Normal = 1, Full = 2 };

/// How much room there is for each line of a paragraph.
struct LineWidth {
    virtual ~LineWidth() = default;
    /// Pixels; less than 0 counts as 0.
    virtual float getAt(size_t line) const = 0;
    /// No line is narrower.
    virtual float getMin() const = 0;
};

/// Where tabs lead to, in pixels from the start of the line.
class TabStops {
public:
    /// `stops`, ascending, may be null when `count` is 0. Behind the last one there is a stop at
    /// each multiple of `tabWidth`, or none when that is 0 or less.
    TabStops(const float* stops, size_t count, float tabWidth)
        : stops_(stops, stops + count), tabWidth_(tabWidth) {}

    /// The first stop beyond `x`, or `x` when there is none.
    float nextStop(float x) const;

private:
    std::vector<float> stops_;
    float tabWidth_;
};

/// The lines of a paragraph: one entry of each list for each line.
struct LineBreakResult {
    /// Bits of `flags`: the line's hyphen edits, EndHyphenEdit and StartHyphenEdit, and whether it
    /// contains a tab.
    static constexpr int END_HYPHEN_MASK = 0x7;
    static constexpr int START_HYPHEN_SHIFT = 3;
    static constexpr int START_HYPHEN_MASK = 0x3 << START_HYPHEN_SHIFT;
    static constexpr int TAB_BIT = 1 << 29;

    std::vector<int> breakPoints;  ///< Where lines end, in units from the start of the paragraph.
    std::vector<float> widths;     ///< Without the spaces at the end of the line.
    std::vector<float> ascents;    ///< Negative; the tallest font that the line really uses.
    std::vector<float> descents;
    std::vector<int> flags;
};

/// Breaks one paragraph into lines. `measured` was built from the same text. Line feeds force no
/// break. An empty text has no lines; one without runs has a single line of width 0.
///
/// `justified` tells that spaces will be stretched, or shrunk a little, to fill the lines.
LineBreakResult breakIntoLines(const U16StringPiece& text, BreakStrategy strategy,
                               HyphenationFrequency frequency, bool justified,
                               const MeasuredText& measured, const LineWidth& lineWidth,
                               const TabStops& tabStops);

}  // namespace minikin
