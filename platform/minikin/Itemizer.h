#pragma once

#include <cstdint>
#include <vector>

#include "platform/minikin/Locale.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/Range.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

/// The text from `start` up to the next run is drawn by one font.
struct FontRun {
    uint32_t start;
    FakedFont font;
};

/// Finds the font of each character. Made for one paint, which outlives it and whose collection has
/// at least one family.
class Itemizer {
public:
    explicit Itemizer(const MinikinPaint& paint);

    /// Adds the runs of a range, in the order of the text. They start from the start of the range.
    void itemize(const U16StringPiece& text, const Range& range, std::vector<FontRun>* runs);

private:
    struct FamilyRun {
        uint32_t start;
        size_t family;
    };

    bool covers(size_t family, uint32_t codePoint) const;
    size_t chooseFamily(uint32_t codePoint, uint32_t selector);
    /// More is better; 0 for a family without the character.
    uint64_t score(size_t family, uint32_t codePoint, uint32_t selector);
    uint32_t localeScore(size_t family);
    bool isPlain(const U16StringPiece& text, const Range& range) const;
    void findFamilies(const U16StringPiece& text, const Range& range);
    /// The family of the next character, which follows those in families_.
    size_t familyOf(uint32_t codePoint, uint32_t selector);
    void startRun(uint32_t start, size_t family);
    /// The font of a family that draws a range. Bold and slanted fonts often lack letters of the
    /// regular one: the nearest style that has them all is better than a box.
    FakedFont chooseFont(size_t family, const U16StringPiece& text, const Range& range) const;

    const MinikinPaint& paint_;
    const FontCollection& collection_;
    const LocaleList& locales_;
    const FakedFont firstFont_;
    EmojiStyle emojiStyle_ = EmojiStyle::NONE;
    std::vector<FamilyRun> families_;     // of the text at hand
    std::vector<uint32_t> localeScores_;  // by family, one more than the score; 0 is not known yet
};

}  // namespace minikin
