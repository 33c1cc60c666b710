#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "platform/minikin/MeasuredText.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

enum class BreakStrategy : uint8_t {
    Greedy = 0,       ///< Fills one line after the other.
    HighQuality = 1,  ///< Leaves little space at the line ends; the last line does not count.
    Balanced = 2,     ///< Like HighQuality, but the last line counts too, so all are equally long.
};

/// How readily words are hyphenated. Greedy lines treat Normal like Full.
enum class HyphenationFrequency : uint8_t { None = 0, Normal = 1, Full = 2 };

/// The width that is available for each line of a paragraph.
struct LineWidth {
    virtual ~LineWidth() = default;
    /// Pixels; less than 0 counts as 0.
    virtual float getAt(size_t line) const = 0;
    /// The width of the narrowest line, or less.
    virtual float getMin() const = 0;
};

/// The positions that tabs lead to, in pixels from the start of the line.
class TabStops {
public:
    /// `stops` are in ascending order, and may be null if `count` is 0. After the last one there is
    /// a stop at each multiple of `tabWidth`, or none if that is 0 or less.
    TabStops(const float* stops, size_t count, float tabWidth)
        : stops_(stops, stops + count), tabWidth_(tabWidth) {}

    /// Returns the first stop after `x`, or `x` if there is none.
    float nextStop(float x) const;

private:
    std::vector<float> stops_;
    float tabWidth_;
};

/// The lines of a paragraph: one entry of each list for each line.
struct LineBreakResult {
    /// Bits of `flags`: the line's EndHyphenEdit, its StartHyphenEdit, which is always NO_EDIT, and
    /// whether it contains a tab.
    static constexpr int END_HYPHEN_MASK = 0x7;
    static constexpr int START_HYPHEN_SHIFT = 3;
    static constexpr int START_HYPHEN_MASK = 0x3 << START_HYPHEN_SHIFT;
    static constexpr int TAB_BIT = 1 << 29;

    std::vector<int> breakPoints;  ///< Where lines end, in UTF-16 units from the start.
    std::vector<float> widths;     ///< Without the spaces at the end of the line.
    std::vector<float> ascents;    ///< Negative; of the tallest font on the line.
    std::vector<float> descents;
    std::vector<int> flags;
};

/// Breaks one paragraph into lines. `measured` was built from the same text. A line feed does not
/// end a line. An empty text has no lines; a text without runs has a single line of width 0. A text
/// with tabs is always broken greedily.
///
/// `justified` means that the caller will stretch the spaces, or shrink them a little, so that they
/// fill the lines.
LineBreakResult breakIntoLines(const U16StringPiece& text, BreakStrategy strategy,
                               HyphenationFrequency frequency, bool justified,
                               const MeasuredText& measured, const LineWidth& lineWidth,
                               const TabStops& tabStops);

}  // namespace minikin
