#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "platform/minikin/Locale.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/Range.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

/// The text from `start` up to the next run is drawn by one font. A FakedFont also tells whether
/// its glyphs have to be made bolder or slanted.
struct FontRun {
    uint32_t start;
    FakedFont font;
};

/// Chooses the font of each character, and joins neighbours with the same font into runs.
///
/// itemize() first chooses a family for each character, in findFamilies(). Then chooseFont()
/// chooses a font for each run of one family: the nearest style that has all letters of the run.
/// Plain ASCII text goes to the first family without that search.
///
/// An itemizer works for one paint, which has to outlive it and whose collection must not be empty.
class Itemizer {
public:
    explicit Itemizer(const MinikinPaint& paint);

    /// Appends the runs of a range to `runs`, in the order of the text. Their offsets count from
    /// the start of the range.
    void itemize(const U16StringPiece& text, const Range& range, std::vector<FontRun>* runs);

private:
    struct FamilyRun {
        uint32_t start;
        size_t family;
    };

    // A family is an index into the collection. A selector is the variation selector after the
    // character, or 0.

    /// Returns whether a range is ASCII text that the first family covers, without a variation
    /// selector just after it.
    bool isPlain(const U16StringPiece& text, const Range& range) const;
    /// Fills families_ with the runs of a range.
    void findFamilies(const U16StringPiece& text, const Range& range);
    /// Returns whether the character can be drawn by the family of the last run, without a search
    /// for the best one. False if there is no run yet.
    bool continuesLastRun(uint32_t codePoint, uint32_t selector) const;
    /// Starts a run at `start`. Replaces the last run if that starts there too, and continues the
    /// run before it if that has the same family.
    void startRun(uint32_t start, size_t family);
    bool covers(size_t family, uint32_t codePoint) const;
    /// Returns the best family for a character, whatever stands before it.
    size_t chooseFamily(uint32_t codePoint, uint32_t selector);
    /// Rates how well a family suits a character. More is better; 0 if it lacks the character.
    uint64_t score(size_t family, uint32_t codePoint, uint32_t selector);
    /// Rates how well a family suits the locales of the paint; see scoreLocales().
    uint32_t localeScore(size_t family);
    /// Returns the font that draws a range: the nearest style that has all of its letters. Bold and
    /// slanted fonts often lack letters that the regular font of the family has.
    FakedFont chooseFont(size_t family, const U16StringPiece& text, const Range& range) const;

    const MinikinPaint& paint_;
    const FontCollection& collection_;
    const LocaleList& locales_;
    const FakedFont firstFont_;  // the closest match in the first family
    /// That of the first locale that asks for text or emoji. A variation selector after a character
    /// overrides it.
    EmojiStyle emojiStyle_ = EmojiStyle::NONE;
    std::vector<FamilyRun> families_;  // the runs of the range that is being itemized
    std::vector<std::optional<uint32_t>> localeScores_;  // by family; empty if not yet known
};

}  // namespace minikin
