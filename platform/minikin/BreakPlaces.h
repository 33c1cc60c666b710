#pragma once

#include <cstdint>
#include <vector>

#include "platform/minikin/LineBreaker.h"

namespace minikin {

/// A place where a line of a paragraph may end.
struct BreakPlace {
    /// The better ones last.
    enum class Kind : uint8_t { LETTER, HYPHEN, ADDRESS, WORD };

    uint32_t offset;
    Kind kind;
    EndHyphenEdit edit = EndHyphenEdit::NO_EDIT;
    float endExtra = 0;    ///< What the line that ends here has on top of its advances.
    float startExtra = 0;  ///< The same for the line behind it.
};

struct BrokenLine {
    uint32_t end;
    double width;  ///< Without the spaces at its end.
    EndHyphenEdit edit = EndHyphenEdit::NO_EDIT;
};

/// A paragraph on its way into lines. Text that was not measured has no width.
class Paragraph {
public:
    Paragraph(const U16StringPiece& text, const MeasuredText& measured, const LineWidth& lineWidth,
              const TabStops& tabStops)
        : text(text), measured(measured), lineWidth(lineWidth), tabStops(tabStops) {}

    float widthAt(uint32_t offset) const {
        return offset < measured.widths.size() ? measured.widths[offset] : 0;
    }

    /// The room for a line, in pixels.
    double limitAt(size_t line) const {
        const float limit = lineWidth.getAt(line);
        return limit > 0 ? limit : 0;
    }

    /// Whether a line can be parted in front of that unit, where no word ends. `before` is the last
    /// place of that kind.
    bool isLetterStart(uint32_t offset, uint32_t before) const;

    const U16StringPiece& text;
    const MeasuredText& measured;
    const LineWidth& lineWidth;
    const TabStops& tabStops;
};

/// Whether a line has room for a width. Sums of floats depend on their order; a text has to fit
/// into the width that was measured for it.
inline bool fits(double width, double limit) {
    return width <= limit * 1.00001;
}

/// Looks for the breaks that cost least over all lines. `places` ends with the end of the text,
/// which has no tabs.
std::vector<BrokenLine> breakOptimally(const Paragraph& paragraph,
                                       const std::vector<BreakPlace>& places, bool balanced,
                                       HyphenationFrequency frequency, bool justified);

}  // namespace minikin
