#pragma once

#include "base/small_vector.h"
#include "platform/minikin/Layout.h"
#include "platform/minikin/Shaper.h"

namespace minikin {

/// A stretch of text that runs one way. `whole` is all of it, `range` the part that is wanted.
struct BidiRun {
    Range whole;
    Range range;
    bool rtl;
};
using BidiRuns = KIVO::QOR::SmallVector<BidiRun, 4>;

/// The runs of a range of `text`, from left to right.
BidiRuns findBidiRuns(const U16StringPiece& text, const Range& range, Bidi bidi);

/// The word that the unit at `position` belongs to, in a run of text. Spaces, controls and marks of
/// direction are words of their own, and each ideograph begins one: nothing is kerned across.
Range findWord(const U16StringPiece& text, const Range& run, uint32_t position);

/// Calls `visit(range, word)` for each word of a range, from left to right. Nothing when there is
/// no font. Other threads wait for the visitor: it only copies what it needs.
template <typename Visitor>
void visitWords(const U16StringPiece& text, const Range& range, Bidi bidi,
                const MinikinPaint& paint, StartHyphenEdit startEdit, EndHyphenEdit endEdit,
                Visitor visit) {
    const Range inText = range.intersection(Range(0, text.size()));
    if (inText.isEmpty() || !paint.font || paint.font->families().empty()) {
        return;
    }
    const BidiRuns runs = findBidiRuns(text, inText, bidi);
    WordSource words(paint);
    for (const BidiRun& run : runs) {
        Range rest = run.range;
        while (!rest.isEmpty()) {
            const uint32_t position = run.rtl ? rest.getEnd() - 1 : rest.getStart();
            const Range whole = findWord(text, run.whole, position);
            const Range part = whole.intersection(rest);
            const uint32_t start = whole.getStart();
            const WordPart wanted = {
                U16StringPiece(text.data() + start, whole.getLength()),
                Range(part.getStart() - start, part.getEnd() - start), run.rtl,
                part.getStart() == inText.getStart() ? startEdit : StartHyphenEdit::NO_EDIT,
                part.getEnd() == inText.getEnd() ? endEdit : EndHyphenEdit::NO_EDIT};
            visit(part, words.get(wanted));
            rest = run.rtl ? Range(rest.getStart(), part.getStart())
                           : Range(part.getEnd(), rest.getEnd());
        }
    }
}

}  // namespace minikin
