/*
 * Tests where a text cursor may stand, and how cursor offsets and pixel positions are converted
 * into each other. The first tests set all advances to 0 to show the character rules alone, and
 * later ones add advances that do or do not separate letters. Advances are indexed from the start
 * of the run, but offsets count from the start of the text, so several runs begin after other
 * characters to tell the two apart.
 */
#include <cmath>
#include <utility>

#include "gtest/gtest.h"
#include "platform/minikin/GraphemeBreak.h"
#include "platform/minikin/Measurement.h"
#include "platform/minikin/test_fonts.h"

namespace minikin {
namespace {

const uint16_t* units(const std::u16string& text) {
    return piece(text).data();
}

/// Returns the offsets inside a text where a cursor may stand. All advances are 0, so only the
/// characters decide.
std::vector<size_t> breaksOf(const std::u16string& text) {
    const std::vector<float> advances(text.size());
    std::vector<size_t> breaks;
    // The ends of the text are not asked for. For "a\r\n\n" the loop tries 1, 2 and 3, and 2 is
    // missing from the result because it lies between \r and \n.
    for (size_t i = 1; i < text.size(); ++i) {
        if (GraphemeBreak::isGraphemeBreak(advances.data(), units(text), /*start=*/0, text.size(),
                                           i)) {
            breaks.push_back(i);
        }
    }
    return breaks;
}

TEST(GraphemeBreak, CursorsStandBetweenLetters) {
    struct Case {
        const char* what;
        std::u16string text;
        std::vector<size_t> breaks;
    };
    // Offsets count UTF-16 units, and an emoji here takes two. So the family has 2 + 1 + 2 + 1 + 2
    // = 8 units, and its only break is at 8, before the x. Four flag letters take 8 units and form
    // two pairs, which gives the break at 4.
    const Case cases[] = {
        {"ligature", u"ffi", {1, 2}},
        {"marks", u"a\u0301\u0302b", {3}},
        {"line end", u"a\r\n\n", {1, 3}},
        {"surrogates", u"\U0001F600\U0001F600", {2}},
        {"half characters", u"\xDE00\xD83D\xD83D", {1, 2}},
        {"Hangul from parts", u"\u1100\u1161\u11A8\u1100\u1161", {3}},
        {"flags", u"\U0001F1E9\U0001F1EA\U0001F1EB\U0001F1F7", {4}},
        {"a number sign before a flag", u"\u0600\U0001F1E9\U0001F1EA", {}},
        {"family", u"\U0001F468\u200D\U0001F469\u200D\U0001F467x", {8}},
        {"skin colour", u"\U0001F44D\U0001F3FBx", {4}},
        {"letters are not joined by a joiner", u"a\u200Db", {2}},
        {"Hindi conjunct", u"\u0915\u094D\u0937\u093F", {}},
        {"Sinhala conjunct", u"\u0DC1\u0DCA\u200D\u0DBB", {}},
        {"Thai sara am", u"\u0E01\u0E33", {1}},
        {"hidden characters", u"a\u00AD\u200B\uFEFF\u2066b", {5}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(breaksOf(c.text), c.breaks) << c.what;
    }
}

// The same conjunct has no break in the test above, where all advances are 0. Here the 10 at index
// 2 makes the second consonant a letter of its own.
TEST(GraphemeBreak, UnitWithAdvanceStartsLetter) {
    // A Hindi conjunct in a font that does not join its consonants: both have an advance.
    const std::u16string text = u"\u0915\u094D\u0937";
    const float advances[] = {10, 0, 10};
    EXPECT_TRUE(GraphemeBreak::isGraphemeBreak(advances, units(text), /*start=*/0, text.size(),
                                               /*offset=*/2));
}

// The counterpart of the test before: the second part has an advance too, but the rule for Hangul
// syllables outweighs it.
TEST(GraphemeBreak, HangulSyllableStaysTogetherDespiteAdvances) {
    const std::u16string text = u"\u1100\u1161";
    const float advances[] = {10, 10};
    EXPECT_FALSE(GraphemeBreak::isGraphemeBreak(advances, units(text), /*start=*/0, text.size(),
                                                /*offset=*/1));
}

TEST(GraphemeBreak, CursorsStayWithinRun) {
    // The run is the x with its mark, and the y. So cursors can stand at 2, 4 and 5.
    const std::u16string text = u"..x\u0301y..";
    constexpr size_t START = 2;
    constexpr size_t COUNT = 3;
    // The first entry belongs to the x at offset 2, not to the start of the text.
    const float advances[] = {10, 0, 10};
    constexpr auto NO_CURSOR = static_cast<size_t>(-1);
    struct Case {
        size_t offset;
        GraphemeBreak::MoveOpt option;
        size_t expected;
    };
    // Offsets outside the run count as its nearer end: 99 is taken as 5, so BEFORE gives 4, and 0
    // is taken as 2, so AFTER gives 4. At the ends of the run the cursor stays where it is, as
    // with AFTER at 5.
    const Case cases[] = {
        {2, GraphemeBreak::AFTER, 4},        {3, GraphemeBreak::AFTER, 4},
        {5, GraphemeBreak::AFTER, 5},        {3, GraphemeBreak::AT_OR_AFTER, 4},
        {4, GraphemeBreak::AT_OR_AFTER, 4},  {4, GraphemeBreak::BEFORE, 2},
        {2, GraphemeBreak::BEFORE, 2},       {3, GraphemeBreak::AT_OR_BEFORE, 2},
        {4, GraphemeBreak::AT_OR_BEFORE, 4}, {3, GraphemeBreak::AT, NO_CURSOR},
        {4, GraphemeBreak::AT, 4},           {99, GraphemeBreak::AFTER, 5},
        {99, GraphemeBreak::BEFORE, 4},      {0, GraphemeBreak::AFTER, 4},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(GraphemeBreak::getTextRunCursor(advances, units(text), START, COUNT, c.offset,
                                                  c.option),
                  c.expected)
            << c.offset << " with option " << c.option;
    }
}

// The null pointers show that neither array may be read when the count is 0.
TEST(GraphemeBreak, EmptyRunHasCursorOnlyAtItsStart) {
    EXPECT_EQ(GraphemeBreak::getTextRunCursor(/*advances=*/nullptr, /*text=*/nullptr, /*start=*/0,
                                              /*count=*/0, /*offset=*/3, GraphemeBreak::AFTER),
              0u);
}

TEST(Measurement, CursorPositionsDivideLigaturesButNotMarks) {
    struct Case {
        const char* what;
        std::u16string text;
        std::vector<float> advances;
        std::vector<float> positions;  // by offset
    };
    // The 10 pixels of the ligature are shared by f and i, which puts offset 1 at 5. A mark, a
    // line feed and a hidden character also have the advance 0, but take no share of the character
    // before them.
    const Case cases[] = {
        {"ligature", u"fix", {10, 0, 6}, {0, 5, 10, 16}},
        {"mark", u"x\u0301y", {10, 0, 10}, {0, 10, 10, 20}},
        {"line feed", u"a\nb", {10, 0, 10}, {0, 10, 10, 20}},
        {"hidden behind an ellipsis", u"\u2026\uFEFF\uFEFF", {10, 0, 0}, {0, 10, 10, 10}},
    };
    for (const Case& c : cases) {
        // The run starts after another character, since offsets count from the start of the text.
        const std::u16string text = u"#" + c.text;
        const auto positionAt = [&](size_t offset) {
            return getRunAdvance(c.advances.data(), units(text), /*start=*/1, c.text.size(),
                                 offset);
        };
        // Includes the end of the run, so `positions` has one entry more than `advances`.
        for (size_t i = 0; i <= c.text.size(); ++i) {
            EXPECT_EQ(positionAt(1 + i), c.positions[i]) << c.what << " at " << i;
        }
        // Offsets outside the run count as its nearer end.
        EXPECT_EQ(positionAt(0), 0) << c.what;
        EXPECT_EQ(positionAt(99), c.positions.back()) << c.what;
    }
}

TEST(Measurement, FindsNearestCursorPosition) {
    // The positions 0, 1, 2 and 4 are at 0, 5, 10 and 20 pixels. Of two equally near, the first
    // wins.
    const std::u16string text = u"fix\u0301\n";
    const float advances[] = {10, 0, 10, 0, 0};
    // 2.5 is halfway between 0 and 5, and 14 is nearer to 10 than to 20. The end of the text,
    // offset 5, is also at 20 pixels, but offset 4 comes first.
    const std::pair<float, size_t> cases[] = {
        {-5, 0}, {2.5f, 0}, {4, 1},     {7.6f, 2},     {14, 2},        {16, 4},
        {20, 4}, {99, 4},   {1e30f, 4}, {INFINITY, 4}, {-INFINITY, 0}, {NAN, 0},
    };
    for (const auto& [x, offset] : cases) {
        EXPECT_EQ(getOffsetForAdvance(advances, units(text), /*start=*/0, text.size(), x), offset)
            << x;
    }
}

// The result is 7 and not 0, because offsets count from the start of the text.
TEST(Measurement, NearestCursorPositionOfEmptyRunIsItsStart) {
    EXPECT_EQ(getOffsetForAdvance(/*advances=*/nullptr, /*text=*/nullptr, /*start=*/7, /*count=*/0,
                                  /*advance=*/5),
              7u);
}

}  // namespace
}  // namespace minikin
