/*
 * Turns text into positioned glyphs, or only into widths, by having visitWords() supply shaped
 * words one at a time. The constructor appends each word's glyphs at the current advance_, which
 * serves as the pen position, and then moves the pen on. Words come in visual order, while
 * advances are stored by text offset, so right-to-left text fills the advances out of order.
 * measureText() does the same sums without storing glyphs or fonts.
 */
#include "platform/minikin/Layout.h"

#include <algorithm>
#include <utility>

#include "platform/minikin/Words.h"

namespace minikin {
namespace {

/// Returns the word spacing to add to a word. Only spaces get any; each is a word of its own.
float wordSpacingOf(const U16StringPiece& text, const Range& word, const MinikinPaint& paint) {
    return text[word.getStart()] == ' ' ? paint.wordSpacing : 0;
}

/// Writes the advances of the word's units to `advances`, and adds the word spacing to the first.
void copyAdvances(const Word& word, float wordSpacing, float* advances) {
    // The word needs at least one unit, since its first advance is written even when the spacing
    // is 0.
    std::copy(word.advances.begin(), word.advances.end(), advances);
    *advances += wordSpacing;
}

}  // namespace

Layout::Layout(const U16StringPiece& text, const Range& range, Bidi bidi, MinikinPaint paint,
               StartHyphenEdit startHyphen, EndHyphenEdit endHyphen)
    : paint_(std::move(paint)),
      advances_(range.intersection(Range(0, text.size())).getLength(), 0) {
    glyphs_.reserve(advances_.size());
    // Passes paint_, because the paint argument has already been moved from.
    visitWords(text, range, bidi, paint_, startHyphen, endHyphen,
               [&](const Range& part, const Word& word) {
                   const uint32_t offset = part.getStart() - range.getStart();
                   const float wordSpacing = wordSpacingOf(text, part, paint_);
                   // Must come before advance_ grows, since addGlyphs() uses it as the left edge
                   // of this word.
                   addGlyphs(word, offset);
                   copyAdvances(word, wordSpacing, &advances_[offset]);
                   advance_ += word.advance + wordSpacing;
               });
}

float Layout::measureText(const U16StringPiece& text, const Range& range, Bidi bidi,
                          const MinikinPaint& paint, StartHyphenEdit startHyphen,
                          EndHyphenEdit endHyphen, float* advances) {
    if (advances) {
        // Units beyond the text belong to no word, so they keep this 0: Range(2, 7) of four units
        // gets three zeros at its end.
        std::fill_n(advances, range.getLength(), 0.0f);
    }
    float advance = 0;
    visitWords(text, range, bidi, paint, startHyphen, endHyphen,
               [&](const Range& part, const Word& word) {
                   const uint32_t offset = part.getStart() - range.getStart();
                   const float wordSpacing = wordSpacingOf(text, part, paint);
                   if (advances) {
                       copyAdvances(word, wordSpacing, advances + offset);
                   }
                   advance += word.advance + wordSpacing;
               });
    return advance;
}

void Layout::addGlyphs(const Word& word, uint32_t offset) {
    size_t fontRun = word.fontRuns.size();  // none yet
    uint16_t font = 0;
    for (const Word::Glyph& glyph : word.glyphs) {
        if (glyph.fontRun != fontRun) {
            fontRun = glyph.fontRun;
            font = fontIndex(word.fontRuns[fontRun].font);
        }
        // Word positions count from the word's own start. In "ab cd" with glyphs 10 wide, "cd" has
        // offset 3 and starts at 30, so "d" gets cluster 3 + 1 and x 30 + 10.
        glyphs_.push_back(
            {glyph.id, font, offset + glyph.cluster, advance_ + glyph.x, glyph.y, glyph.advance});
    }
}

uint16_t Layout::fontIndex(const FakedFont& font) {
    const auto known = std::find(fonts_.begin(), fonts_.end(), font);
    // Taken before push_back(), which may invalidate the iterators. For a new font this is the old
    // size, hence its index once added.
    const auto index = static_cast<uint16_t>(known - fonts_.begin());
    if (known == fonts_.end()) {
        fonts_.push_back(font);
    }
    return index;
}

MinikinRect Layout::getBounds() const {
    MinikinRect bounds;
    for (const Glyph& glyph : glyphs_) {
        const FakedFont& font = fonts_[glyph.font];
        MinikinRect glyphBounds;
        font.font->typeface()->GetBounds(&glyphBounds, glyph.id, paint_, font.fakery);
        bounds.join({glyphBounds.mLeft + glyph.x, glyphBounds.mTop + glyph.y,
                     glyphBounds.mRight + glyph.x, glyphBounds.mBottom + glyph.y});
    }
    return bounds;
}

}  // namespace minikin
