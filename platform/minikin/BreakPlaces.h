#pragma once

#include <cstdint>
#include <vector>

#include "platform/minikin/LineBreaker.h"

namespace minikin {

/// A place where a line of a paragraph may end. Those between words and inside addresses come from
/// findBreakOpportunities(). Hyphenation and the breaking of long words add others.
struct BreakPlace {
    /// Between the letters of a word, at a hyphen, inside an address, or between words. Later kinds
    /// are preferred.
    enum class Kind : uint8_t { LETTER, HYPHEN, ADDRESS, WORD };

    uint32_t offset;
    Kind kind;
    EndHyphenEdit edit = EndHyphenEdit::NO_EDIT;
    // Hyphenation changes the glyphs on both sides of the place. So the lines are wider than the
    // sum of their advances, by this many pixels.
    float endExtra = 0;    ///< For the line that ends here.
    float startExtra = 0;  ///< For the next line.
};

struct BrokenLine {
    uint32_t end;
    double width;  ///< In pixels, without the spaces at its end.
    EndHyphenEdit edit = EndHyphenEdit::NO_EDIT;
};

/// What the line breakers have to know of a paragraph. It keeps references to its arguments. Text
/// that was not measured has the width 0.
class Paragraph {
public:
    Paragraph(const U16StringPiece& text, const MeasuredText& measured, const LineWidth& lineWidth,
              const TabStops& tabStops)
        : text(text), measured(measured), lineWidth(lineWidth), tabStops(tabStops) {}

    float widthAt(uint32_t offset) const {
        return offset < measured.widths.size() ? measured.widths[offset] : 0;
    }

    /// Returns the available width of a line, in pixels.
    double limitAt(size_t line) const {
        const float limit = lineWidth.getAt(line);
        return limit > 0 ? limit : 0;
    }

    /// Returns whether a letter begins at `offset`, so that a line can end before it inside a word.
    /// `before` is the previous such place, or the start of the line.
    bool isLetterStart(uint32_t offset, uint32_t before) const;

    const U16StringPiece& text;
    const MeasuredText& measured;
    const LineWidth& lineWidth;
    const TabStops& tabStops;
};

/// Returns whether a line of that width fits. Allows a small excess: sums of floats depend on their
/// order, but a text has to fit into the width that was measured for it.
inline bool fits(double width, double limit) {
    return width <= limit * 1.00001;
}

/// Breaks the paragraph where all lines together have the lowest cost: empty space at the end of a
/// line has a cost, and so has a break inside a word or an address. The last of `places` is the end
/// of the text. The text must not have tabs. `balanced` tells BreakStrategy::Balanced from
/// HighQuality.
std::vector<BrokenLine> breakOptimally(const Paragraph& paragraph,
                                       const std::vector<BreakPlace>& places, bool balanced,
                                       HyphenationFrequency frequency, bool justified);

}  // namespace minikin
