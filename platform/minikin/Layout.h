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

/// The direction of text. The first two give the paragraph's and let right-to-left letters run
/// their own way; the next two do the same, but for a text that tells its own direction; the last
/// two make everything run one way.
enum class Bidi : uint8_t {
    LTR = 0,
    RTL = 1,
    DEFAULT_LTR = 2,
    DEFAULT_RTL = 3,
    FORCE_LTR = 4,
    FORCE_RTL = 5,
};

/// Whether letters that meet at that offset are never joined or kerned, whatever their fonts. Also
/// true at the ends of the text.
bool isWordStart(const U16StringPiece& text, uint32_t offset);

/// The glyphs of a stretch of text on one line, from left to right, with their places. Keeps its
/// fonts alive.
///
/// Laying out is safe on any thread.
class Layout {
    static constexpr size_t SHORT_TEXT = 32;  // units; a label takes no memory from the heap

public:
    using Advances = KIVO::QOR::SmallVector<float, SHORT_TEXT>;

    /// Lays out `range` of `text`. The text around it is read too: it decides how letters join and
    /// which way they run. Of a range that reaches beyond the text, only what lies in it has
    /// glyphs.
    Layout(const U16StringPiece& text, const Range& range, Bidi bidi, MinikinPaint paint,
           StartHyphenEdit startHyphen, EndHyphenEdit endHyphen);

    /// Returns the sum of the advances that a Layout would have, for less than its glyphs cost.
    /// `advances` is null, or has room for each unit of the range.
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
    /// How wide the glyph is for its neighbours, letter and word spacing left out.
    float getGlyphAdvance(size_t i) const { return glyphs_[i].advance; }
    /// The first of the units that the glyph stands for, counted from the start of the range.
    uint32_t getCluster(size_t i) const { return glyphs_[i].cluster; }

    float getAdvance() const { return advance_; }
    /// An advance for each unit of the range, in the order of the text. Letters that became one
    /// glyph, or one letter with its marks, have their whole advance on the first unit.
    const Advances& getAdvances() const { return advances_; }

    /// What the glyphs cover. Asks the fonts anew each time.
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
