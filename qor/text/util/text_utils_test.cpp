/*
 * Checks the text helpers and the emoji predicates against literal inputs with known results.
 * Larger sets of inputs stand in tables, whose loops add the input to the failure message, because
 * one line reports for a whole table. The tests share no state and can run in any order.
 */
#include "qor/text/util/text_utils.h"

#include "gtest/gtest.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/util/emoji.h"

namespace KIVO::QOR::TextUtils {
namespace {

TEST(TextUtils, CapsModeDependsOnPrecedingText) {
    constexpr uint32_t BOTH = CAPS_WORDS | CAPS_SENTENCES;
    // Callers rely on two odd results. At the start of a text or a line, a request for sentences
    // gives CAPS_WORDS. Elsewhere, a request for both never gives CAPS_WORDS.
    const struct {
        const char16_t* text;
        uint32_t requested;
        uint32_t expected;
    } cases[] = {
        {u"", CAPS_WORDS, CAPS_WORDS},
        {u"a\n (", CAPS_SENTENCES, CAPS_WORDS},
        {u"", CAPS_CHARACTERS, CAPS_CHARACTERS},
        {u"hi", CAPS_WORDS | CAPS_CHARACTERS, CAPS_CHARACTERS},
        {u"hi\t\"", CAPS_WORDS, CAPS_WORDS},
        {u"hi ", BOTH, 0},
        {u"Hello.", CAPS_SENTENCES, 0},
        {u"Hello. ", BOTH, CAPS_SENTENCES},
        {u"a (\"Why?\") [", CAPS_SENTENCES, CAPS_SENTENCES},
        {u"a. b! ", CAPS_SENTENCES, CAPS_SENTENCES},
        {u"e.g. ", CAPS_SENTENCES, 0},
        {u") ", CAPS_SENTENCES, 0},
    };
    // In the "Why?" case, the code steps from 12 over the bracket to 11 and over the space to 10,
    // then over the closing bracket and quote to the question mark at 7, which ends a sentence.
    for (const auto& [text, requested, expected] : cases) {
        const int end = static_cast<int>(std::u16string(text).size());
        for (const int offset : {end, end + 5}) {  // an offset beyond the text means its end
            EXPECT_EQ(DetermineCapsMode(text, offset, requested), static_cast<int>(expected))
                << U16ToString(text, "");
        }
    }
    // Text behind the offset does not count.
    EXPECT_EQ(DetermineCapsMode(u"a. bc", /*offset=*/3, CAPS_SENTENCES), CAPS_SENTENCES);
    // A negative offset returns before the modes are read, so even CAPS_CHARACTERS, which
    // otherwise passes through, is dropped.
    EXPECT_EQ(DetermineCapsMode(u"", /*offset=*/-1, CAPS_CHARACTERS), 0);
}

TEST(TextUtils, CaseConversionFollowsLocale) {
    // The result has 7 characters for 6, so the first ICU call overflows and MapCase repeats it
    // with the reported length.
    EXPECT_EQ(UpperCase(u"straße", "de"), u"STRASSE");
    EXPECT_EQ(UpperCase(u"i", "tr"), u"İ");
    EXPECT_EQ(LowerCase(u"I", "tr"), u"ı");
    EXPECT_EQ(LowerCase(u"", ""), u"");
}

TEST(TextUtils, CaseConversionContinuesAfterZeroCharacter) {
    // The explicit length 3 matters: built from the pointer alone, the string would end before the
    // zero.
    EXPECT_EQ(UpperCase(std::u16string(u"a\0b", 3), "en"), std::u16string(u"A\0B", 3));
}

TEST(TextUtils, WideCaseConversionChangesOnlyAsciiLetters) {
    // The second letter is below 0x100 and does reach toupper, which leaves it alone in the
    // default "C" locale. The third is above 0xFF and is skipped.
    EXPECT_EQ(ToUpper(L"aä\u0161z"), L"Aä\u0161Z");
    EXPECT_EQ(ToLower(L"AÄ"), L"aÄ");
}

TEST(TextUtils, CaseConversionKeepsStylesOnTheirCharacters) {
    // The text gets pointers to these styles, so they are declared first and destroyed last.
    UnderlineRichStyle sharp, next, whole;
    RichText text(u"aßbß");
    // Text that is inserted between the first two styles would belong to both. Converted text has
    // to keep the style that it had.
    text.SetRichStyle(&sharp, 1, 2, RangedRichStyle::INCLUDE_BOTH);
    text.SetRichStyle(&next, 2, 3, RangedRichStyle::INCLUDE_BOTH);
    text.SetRichStyle(&whole, 0, 4);

    // The pieces are converted from the back: the last one, at 3, grows to "SS" while the offsets
    // 0 to 3 stay valid for the rest.
    UpperCase(text, "de");
    const auto covered = [&](const RichStyle& style) {
        const auto range = text.GetRangedRichStyle(&style);
        return text.GetText().substr(range->start, range->end - range->start);
    };
    EXPECT_EQ(covered(sharp), u"SS");
    EXPECT_EQ(covered(next), u"B");
    EXPECT_EQ(covered(whole), u"ASSBSS");

    // Lower case turns "SS" into "ss", not back into one letter, so the ranges keep their lengths
    // here.
    LowerCase(text, "de");
    EXPECT_EQ(covered(next), u"b");
}

TEST(TextUtils, LineEndSpacesExcludeTabsAndNonBreakingSpaces) {
    for (const char16_t c : std::u16string(u"\n \u1680\u2000\u200A\u205F\u3000")) {
        EXPECT_TRUE(IsLineEndSpace(c)) << int{c};
    }
    // U+2007 lies inside the accepted range but is excluded by name, and U+200B is the first
    // character behind that range.
    for (const char16_t c : std::u16string(u"\t\u00A0\u2007\u200B")) {
        EXPECT_FALSE(IsLineEndSpace(c)) << int{c};
    }
}

TEST(TextUtils, HebrewLocaleIsRightToLeft) {
    EXPECT_TRUE(IsRtlLocaleDirection("he_IL"));
    EXPECT_FALSE(IsRtlLocaleDirection("en"));
}

TEST(TextUtils, TrimRemovesGivenCharactersFromEnds) {
    EXPECT_EQ(Trim(L" -a b- ", L"- "), L"a b");
    // The search finds nothing and returns npos. Without the limit to the text's size, substr
    // would throw.
    EXPECT_EQ(TrimLeft(L"  ", L" "), L"");
    EXPECT_EQ(TrimRight(L"  ", L" "), L"");
}

TEST(TextUtils, StartsWithAndEndsWithNeedFullMatch) {
    EXPECT_FALSE(EndsWith(L"ab", L"xab"));
    EXPECT_FALSE(StartsWith(L"aab", L"ab"));
}

TEST(TextUtils, IsContainedLooksForFirstCharactersOfList) {
    EXPECT_FALSE(IsContained(u"abc", {u'x', u'c'}, /*count=*/1));
    EXPECT_TRUE(IsContained(u"abc", {u'x', u'c'}, /*count=*/9));  // more than the list has
}

TEST(TextUtils, ReplaceAppliesCompletePairsInOrder) {
    // The first pair gives "bbc", and the second then changes both letters b. Replacing in one
    // pass would give "bcc".
    EXPECT_EQ(Replace(u"abc", {u'a', u'b'}, {u'b', u'c'}, /*count=*/2), u"ccc");
    EXPECT_EQ(Replace(u"abc", {u'a', u'b'}, {u'b'}, /*count=*/2), u"bbc");  // only one pair
}

TEST(TextUtils, UnpairedSurrogateConvertsToErrorMessage) {
    // Two UTF-16 units become one wchar_t, which needs a wchar_t of 32 bits.
    EXPECT_EQ(U16ToWstring(u"a\U0001F600"), L"a\U0001F600");
    EXPECT_EQ(U16ToWstring(u"a\xD83D"), L"Error in conversion from u16string to string.");
}

TEST(Emoji, NewEmojiListHasAllCodePoints) {
    int newEmojiCount = 0;
    // The count reveals a lost or added code point, but not one exchanged for another. The next
    // test checks single values.
    for (uint32_t c = 0; c <= 0x10FFFF; ++c) {
        if (Emoji::IsNewEmoji(c)) {
            ++newEmojiCount;
        }
    }
    EXPECT_EQ(newEmojiCount, 61);  // as many as Unicode 12 has added
}

TEST(Emoji, CodePointsAreRecognizedAsPartsOfSequences) {
    const struct {
        bool (*is)(uint32_t);
        uint32_t yes;
        uint32_t no;
    } cases[] = {
        {Emoji::IsNewEmoji, 0x1F6D5, 0x1F940},
        {Emoji::IsNewEmoji, 0x1FA95, 0x1FA96},
        {Emoji::IsEmoji, 0x1F600, 'a'},
        {Emoji::IsEmojiBase, 0x1F93C, 0x1F9B7},
        {Emoji::IsEmojiBase, 0x1F44D, 0x1F600},
        {Emoji::IsEmojiModifier, 0x1F3FB, 0x1F3FA},
        {Emoji::IsRegionalIndicatorSymbol, 0x1F1FF, 0x1F200},
        {Emoji::IsKeycapBase, '*', '+'},
        {Emoji::IsTagSpecChar, 0xE0020, 0xE007F},
    };
    for (const auto& [is, yes, no] : cases) {
        EXPECT_TRUE(is(yes)) << std::hex << yes;
        EXPECT_FALSE(is(no)) << std::hex << no;
    }
}

}  // namespace
}  // namespace KIVO::QOR::TextUtils
