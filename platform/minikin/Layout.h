#pragma once

#include <cstddef>
#include <cstdint>

#include "base/small_vector.h"
#include "platform/minikin/Font.h"
#include "platform/minikin/HyphenEdit.h"
#include "platform/minikin/MinikinFont.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/Range.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

struct Word;

/// The direction of a paragraph. Letters inside it still run in their own direction, unless one is
/// forced.
enum class Bidi : uint8_t {
    LTR = 0,
    RTL = 1,
    DEFAULT_LTR = 2,  ///< The direction of the first letter that has one, or else LTR.
    DEFAULT_RTL = 3,  ///< The direction of the first letter that has one, or else RTL.
    FORCE_LTR = 4,    ///< All letters run from left to right.
    FORCE_RTL = 5,    ///< All letters run from right to left.
};

/// Returns whether a word starts or ends at `offset`: no font joins or kerns the letters on both
/// sides of it. Also true at the ends of the text.
bool isWordEdge(const U16StringPiece& text, uint32_t offset);

/// The glyphs of a text on one line, from left to right, with their positions. A layout keeps its
/// fonts alive.
///
/// The constructor lays out the text, on any thread. visitWords() splits the text into words, and
/// gets the glyphs of each from the word cache or from a Shaper. The layout puts these words in a
/// row.
class Layout {
    static constexpr size_t SHORT_TEXT = 32;  // UTF-16 units; such texts need no heap memory

public:
    using Advances = KIVO::QOR::SmallVector<float, SHORT_TEXT>;

    /// Lays out `range` of `text`. The text around the range is read too: it affects how letters
    /// join and in which direction they run. A part of the range beyond the text has no glyphs.
    Layout(const U16StringPiece& text, const Range& range, Bidi bidi, MinikinPaint paint,
           StartHyphenEdit startHyphen, EndHyphenEdit endHyphen);

    /// Returns the advance of the Layout with these arguments, but faster than making it. Writes
    /// the advance of each unit of the range to `advances`, unless that is null.
    static float measureText(const U16StringPiece& text, const Range& range, Bidi bidi,
                             const MinikinPaint& paint, StartHyphenEdit startHyphen,
                             EndHyphenEdit endHyphen, float* advances);

    size_t nGlyphs() const { return glyphs_.size(); }
    const MinikinFont* getFont(size_t i) const { return fontOf(i).font->typeface().get(); }
    FontFakery getFakery(size_t i) const { return fontOf(i).fakery; }
    uint32_t getGlyphId(size_t i) const { return glyphs_[i].id; }
    /// Pixels from the start of the baseline; y points down.
    float getX(size_t i) const { return glyphs_[i].x; }
    float getY(size_t i) const { return glyphs_[i].y; }
    /// The advance of the glyph, without letter and word spacing.
    float getGlyphAdvance(size_t i) const { return glyphs_[i].advance; }
    /// The first of the units that the glyph stands for, counted from the start of the range.
    uint32_t getCluster(size_t i) const { return glyphs_[i].cluster; }

    float getAdvance() const { return advance_; }
    /// An advance for each unit of the range, in the order of the text. Letters that became one
    /// glyph, or one letter with its marks, have their whole advance on the first unit.
    const Advances& getAdvances() const { return advances_; }

    /// Returns the rectangle that the glyphs cover. Slow: each call gets the bounds from the fonts.
    MinikinRect getBounds() const;

private:
    struct Glyph {
        uint16_t id;
        uint16_t font;  // index into fonts_
        uint32_t cluster;
        float x;
        float y;
        float advance;
    };

    void addGlyphs(const Word& word, uint32_t offset);
    uint16_t fontIndex(const FakedFont& font);
    const FakedFont& fontOf(size_t i) const { return fonts_[glyphs_[i].font]; }

    MinikinPaint paint_;
    KIVO::QOR::SmallVector<FakedFont, 4> fonts_;
    KIVO::QOR::SmallVector<Glyph, SHORT_TEXT> glyphs_;
    Advances advances_;
    float advance_ = 0;
};

}  // namespace minikin
