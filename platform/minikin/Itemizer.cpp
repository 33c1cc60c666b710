#include "platform/minikin/Itemizer.h"

#include <unicode/uchar.h>
#include <unicode/unorm2.h>
#include <unicode/uscript.h>
#include <unicode/utf16.h>

#include <algorithm>

namespace minikin {
namespace {

constexpr uint32_t TEXT_SELECTOR = 0xFE0E;
constexpr uint32_t EMOJI_SELECTOR = 0xFE0F;
// The lowest variation selector, and the lowest character that is an emoji by default. Characters
// below them need no slow look-up of their properties.
constexpr uint32_t FIRST_SELECTOR = 0x180B;
constexpr uint32_t FIRST_EMOJI = 0x231A;

bool isVariationSelector(uint32_t c) {
    return c >= FIRST_SELECTOR && u_hasBinaryProperty(c, UCHAR_VARIATION_SELECTOR);
}

/// Returns whether the character is invisible, like a joiner, so that a font can draw the text
/// without having it. Such a character belongs to the run around it.
bool needsNoGlyph(uint32_t c) {
    if (c < 0x034F) {
        return c == 0x00AD;  // the soft hyphen
    }
    return c == 0x034F ||                   // the combining grapheme joiner
           c == 0x061C ||                   // the Arabic letter mark
           (c >= 0x200C && c <= 0x200F) ||  // joiners and direction marks
           (c >= 0x202A && c <= 0x202E) ||  // direction embeddings and overrides
           (c >= 0x2066 && c <= 0x2069) ||  // direction isolates
           c == 0xFEFF ||                   // the zero width no-break space
           isVariationSelector(c);
}

bool isMark(uint32_t c) {
    return c >= 0x0300 && (U_GET_GC_MASK(c) & U_GC_M_MASK) != 0;
}

/// Returns whether the character looks best in the font of the character before it.
bool prefersFontBefore(uint32_t c) {
    switch (c) {
        case '!':
        case ',':
        case '-':
        case '.':
        case ':':
        case ';':
        case '?':
        case 0x00A0:
        case 0x2010:
        case 0x2011:
        case 0x202F:
        // The signs for female, male and medical end emoji of several characters.
        case 0x2640:
        case 0x2642:
        case 0x2695:
            return true;
        default:
            return isMark(c);
    }
}

/// Returns whether `c` changes the look of the character `before` it.
bool modifies(uint32_t c, uint32_t before) {
    return isMark(c) || (u_hasBinaryProperty(c, UCHAR_EMOJI_MODIFIER) &&
                         u_hasBinaryProperty(before, UCHAR_EMOJI_MODIFIER_BASE));
}

/// Returns the variation selector at `index`, or 0 if there is none.
uint32_t selectorAt(const U16StringPiece& text, uint32_t index) {
    if (index >= text.size() || text[index] < FIRST_SELECTOR) {
        return 0;
    }
    uint32_t c;
    U16_NEXT_OR_FFFD(text, index, text.size(), c);
    return isVariationSelector(c) ? c : 0;
}

/// Returns the base letter of a character such as U+00C5, an A with a ring. Returns the character
/// itself if it has none.
uint32_t baseLetterOf(uint32_t c) {
    UErrorCode error = U_ZERO_ERROR;
    const UNormalizer2* normalizer = unorm2_getNFDInstance(&error);
    char16_t parts[32];
    const int32_t length = unorm2_getDecomposition(normalizer, c, parts, 32, &error);
    if (U_FAILURE(error) || length <= 0) {
        return c;
    }
    uint32_t first;
    U16_GET_UNSAFE(parts, 0, first);
    return first;
}

/// Returns whether a font has all characters of a range that need a glyph. Characters that its
/// family does not cover do not count.
bool hasLetters(const Font& font, const CodePointSet& covered, const U16StringPiece& text,
                const Range& range) {
    for (uint32_t next = range.getStart(); next < range.getEnd();) {
        uint32_t c;
        U16_NEXT_OR_FFFD(text, next, range.getEnd(), c);
        if (covered.get(c) && !needsNoGlyph(c) && !font.hasGlyph(c)) {
            return false;
        }
    }
    return true;
}

bool isEmojiByDefault(uint32_t c) {
    return c >= FIRST_EMOJI && u_hasBinaryProperty(c, UCHAR_EMOJI_PRESENTATION);
}

/// Returns whether the character is an emoji by default, and the family leaves it to a colour font.
bool leavesToColorFont(const FontFamily& family, uint32_t c) {
    return isEmojiByDefault(c) && family.getRegularFont()->typeface()->LeavesEmojiToColorFonts();
}

EmojiStyle emojiStyleFor(uint32_t selector, EmojiStyle otherwise) {
    switch (selector) {
        case EMOJI_SELECTOR:
            return EmojiStyle::EMOJI;
        case TEXT_SELECTOR:
            return EmojiStyle::TEXT;
        default:
            return otherwise;
    }
}

bool hasStyle(const FontFamily& family, EmojiStyle style) {
    return family.isColorEmojiFamily() == (style == EmojiStyle::EMOJI);
}

/// Returns whether the family has the typical letter of the character's script. A family for
/// another script may have only its digits or signs.
bool isMadeForScriptOf(const FontFamily& family, uint32_t c) {
    UErrorCode error = U_ZERO_ERROR;
    char16_t sample[2];
    if (uscript_getSampleString(uscript_getScript(c, &error), sample, 2, &error) == 0) {
        return false;
    }
    uint32_t letter;
    U16_GET_UNSAFE(sample, 0, letter);
    return family.getCoverage().get(letter);
}

/// Returns whether a family of the variant `offered` suits a paint that wants `wanted`. A paint
/// without a wish gets compact glyphs.
bool suits(FamilyVariant wanted, FamilyVariant offered) {
    return offered == wanted || offered == FamilyVariant::DEFAULT ||
           (wanted == FamilyVariant::DEFAULT && offered == FamilyVariant::COMPACT);
}

}  // namespace

Itemizer::Itemizer(const MinikinPaint& paint)
    : paint_(paint),
      collection_(*paint.font),
      locales_(getLocaleList(paint.localeListId)),
      firstFont_(collection_.baseFontFaked(paint.fontStyle)) {
    for (const Locale& locale : locales_) {
        if (locale.emojiStyle != EmojiStyle::NONE) {
            emojiStyle_ = locale.emojiStyle;
            break;
        }
    }
}

void Itemizer::itemize(const U16StringPiece& text, const Range& range, std::vector<FontRun>* runs) {
    if (isPlain(text, range)) {
        runs->push_back({/*start=*/0, chooseFont(/*family=*/0, text, range)});
        return;
    }
    findFamilies(text, range);
    for (size_t i = 0; i < families_.size(); ++i) {
        const auto [start, family] = families_[i];
        const uint32_t end = i + 1 < families_.size() ? families_[i + 1].start : range.getEnd();
        runs->push_back({start - range.getStart(), chooseFont(family, text, Range(start, end))});
    }
}

FakedFont Itemizer::chooseFont(size_t family, const U16StringPiece& text,
                               const Range& range) const {
    const FontFamily& fonts = *collection_.families()[family];
    // The characters of the regular font are those of the family, so it is always complete.
    const auto isComplete = [&](const Font& font) {
        return &font == fonts.getRegularFont() ||
               hasLetters(font, fonts.getCoverage(), text, range);
    };
    const FakedFont closest = family == 0 ? firstFont_ : fonts.getClosestMatch(paint_.fontStyle);
    return isComplete(*closest.font) ? closest
                                     : fonts.getClosestMatch(paint_.fontStyle, isComplete);
}

bool Itemizer::isPlain(const U16StringPiece& text, const Range& range) const {
    const CodePointSet& coverage = collection_.families().front()->getCoverage();
    return std::all_of(text.data() + range.getStart(), text.data() + range.getEnd(),
                       [&](uint16_t c) { return c < 0x7F && coverage.get(c); }) &&
           selectorAt(text, range.getEnd()) == 0;
}

void Itemizer::findFamilies(const U16StringPiece& text, const Range& range) {
    families_.clear();
    uint32_t previous = 0;  // the last character that needs a glyph
    uint32_t previousStart = 0;
    for (uint32_t next = range.getStart(); next < range.getEnd();) {
        const uint32_t start = next;
        uint32_t c;
        U16_NEXT_OR_FFFD(text, next, range.getEnd(), c);
        if (needsNoGlyph(c)) {
            continue;
        }
        const uint32_t selector = selectorAt(text, next);
        const size_t family =
            continuesLastRun(c, selector) ? families_.back().family : chooseFamily(c, selector);
        if (families_.empty()) {
            // Characters before this one that need no glyph belong to the first run too.
            families_.push_back({range.getStart(), family});
        } else if (family != families_.back().family) {
            // The font of a letter also places its marks. So the letter moves to the family of the
            // mark.
            const bool movesLetter = modifies(c, previous) && covers(family, previous);
            startRun(movesLetter ? previousStart : start, family);
        }
        previous = c;
        previousStart = start;
    }
    if (families_.empty()) {
        families_.push_back({range.getStart(), 0});
    }
}

bool Itemizer::continuesLastRun(uint32_t codePoint, uint32_t selector) const {
    if (families_.empty() || !covers(families_.back().family, codePoint)) {
        return false;
    }
    const size_t family = families_.back().family;
    if (prefersFontBefore(codePoint)) {
        const EmojiStyle wanted = emojiStyleFor(selector, EmojiStyle::NONE);
        return wanted == EmojiStyle::NONE || hasStyle(*collection_.families()[family], wanted);
    }
    // chooseFamily() would return the first family too, but slower.
    return family == 0 && selector == 0 && !isEmojiByDefault(codePoint);
}

void Itemizer::startRun(uint32_t start, size_t family) {
    if (families_.back().start == start) {
        families_.pop_back();
    }
    if (families_.empty() || families_.back().family != family) {
        families_.push_back({start, family});
    }
}

bool Itemizer::covers(size_t family, uint32_t codePoint) const {
    return collection_.families()[family]->getCoverage().get(codePoint);
}

size_t Itemizer::chooseFamily(uint32_t codePoint, uint32_t selector) {
    const std::span<const uint16_t> candidates =
        collection_.familiesOfPage(codePoint >> CodePointSet::PAGE_SHIFT);
    size_t best = 0;
    uint64_t bestScore = 0;
    for (const size_t family : candidates) {
        // The first family and custom fallbacks take every character that they have. The score
        // decides between the others.
        const FontFamily& candidate = *collection_.families()[family];
        const bool preferred = (family == 0 || candidate.isCustomFallback()) &&
                               !leavesToColorFont(candidate, codePoint);
        if (preferred && covers(family, codePoint) &&
            (selector == 0 || candidate.hasGlyph(codePoint, selector))) {
            return family;
        }
        const uint64_t candidateScore = score(family, codePoint, selector);
        if (candidateScore > bestScore) {
            best = family;
            bestScore = candidateScore;
        }
    }
    if (bestScore > 0) {
        return best;
    }
    // No family has the character. If it has a base letter, choose the family of that letter.
    const uint32_t letter = baseLetterOf(codePoint);
    return letter == codePoint ? 0 : chooseFamily(letter, /*selector=*/0);
}

uint64_t Itemizer::score(size_t family, uint32_t codePoint, uint32_t selector) {
    if (!covers(family, codePoint)) {
        return 0;
    }
    const FontFamily& candidate = *collection_.families()[family];
    const EmojiStyle style = emojiStyleFor(selector, emojiStyle_);
    const bool hasRightStyle = style != EmojiStyle::NONE ? hasStyle(candidate, style)
                                                         : !leavesToColorFont(candidate, codePoint);
    uint64_t glyph = hasRightStyle ? 2 : 1;
    if (selector != 0 && candidate.hasGlyph(codePoint, selector)) {
        glyph = 3;  // the family has a glyph for just this pair
    }
    const uint64_t variant = suits(paint_.familyVariant, candidate.variant()) ? 1 : 0;
    const uint64_t script = isMadeForScriptOf(candidate, codePoint) ? 1 : 0;
    // The most important criterion has the highest bits. The locale score has 32 bits, and the two
    // criteria below it have 1 bit each.
    return glyph << 34 | static_cast<uint64_t>(localeScore(family)) << 2 | script << 1 | variant;
}

uint32_t Itemizer::localeScore(size_t family) {
    localeScores_.resize(collection_.families().size());
    std::optional<uint32_t>& known = localeScores_[family];
    if (!known) {
        const uint32_t offered = collection_.families()[family]->localeListId();
        known = scoreLocales(locales_, getLocaleList(offered));
    }
    return *known;
}

}  // namespace minikin
