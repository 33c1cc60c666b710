#pragma once

#include "base/small_vector.h"
#include "platform/minikin/Layout.h"
#include "platform/minikin/Shaper.h"

namespace minikin {

/// A run of text in one direction. `whole` is the entire run, `range` its part inside the range
/// that was asked for.
struct BidiRun {
    Range whole;
    Range range;
    bool rtl;
};
using BidiRuns = KIVO::QOR::SmallVector<BidiRun, 4>;

/// Returns the runs of a range of `text`, from left to right.
BidiRuns findBidiRuns(const U16StringPiece& text, const Range& range, Bidi bidi);

/// Returns the word that contains the UTF-16 unit at `position`, as far as it lies in `run`.
///
/// Words are shaped one by one: no font joins or kerns letters across their ends. Each space,
/// control and direction mark is a word of its own, and each ideograph begins a word.
Range findWord(const U16StringPiece& text, const Range& run, uint32_t position);

/// Calls `visit(part, word)` for each word of a range, from left to right. `part` is the part of
/// the word inside the range, and `word` has the glyphs of that part. Without fonts, there are no
/// calls.
///
/// The word cache is locked during the calls, so `visit` should only copy what it needs.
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
            // The leftmost word of the rest is the last one of a text from right to left.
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
