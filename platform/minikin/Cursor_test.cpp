#include <cmath>

#include "platform/minikin/GraphemeBreak.h"
#include "platform/minikin/Measurement.h"
#include "platform/minikin/test_fonts.h"

namespace minikin {
namespace {

const uint16_t* units(const std::u16string& text) {
    return piece(text).data();
}

/// Returns the places for a cursor inside a text, without a hint from advances: they are all 0.
std::vector<size_t> breaksOf(const std::u16string& text) {
    const std::vector<float> advances(text.size());
    std::vector<size_t> breaks;
    for (size_t i = 1; i < text.size(); ++i) {
        if (GraphemeBreak::isGraphemeBreak(advances.data(), units(text), 0, text.size(), i)) {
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

TEST(GraphemeBreak, UnitWithAdvanceStartsLetterExceptInHangul) {
    const std::u16string text = u"\u0915\u094D\u0937";  // a conjunct that this font does not join
    const float apart[] = {10, 0, 10};
    EXPECT_TRUE(GraphemeBreak::isGraphemeBreak(apart, units(text), 0, 3, 2));
    const std::u16string hangul = u"\u1100\u1161";
    const float parts[] = {10, 10};
    EXPECT_FALSE(GraphemeBreak::isGraphemeBreak(parts, units(hangul), 0, 2, 1));
}

TEST(GraphemeBreak, CursorsStayWithinRun) {
    // The run goes from offset 2 to offset 5.
    const std::u16string text = u"..x\u0301y..";
    const float advances[] = {10, 0, 10};
    struct Case {
        size_t offset;
        GraphemeBreak::MoveOpt option;
        size_t expected;
    };
    const Case cases[] = {
        {2, GraphemeBreak::AFTER, 4},        {3, GraphemeBreak::AFTER, 4},
        {5, GraphemeBreak::AFTER, 5},        {3, GraphemeBreak::AT_OR_AFTER, 4},
        {4, GraphemeBreak::AT_OR_AFTER, 4},  {4, GraphemeBreak::BEFORE, 2},
        {2, GraphemeBreak::BEFORE, 2},       {3, GraphemeBreak::AT_OR_BEFORE, 2},
        {4, GraphemeBreak::AT_OR_BEFORE, 4}, {3, GraphemeBreak::AT, size_t(-1)},
        {4, GraphemeBreak::AT, 4},           {99, GraphemeBreak::AFTER, 5},
        {99, GraphemeBreak::BEFORE, 4},      {0, GraphemeBreak::AFTER, 4},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(GraphemeBreak::getTextRunCursor(advances, units(text), 2, 3, c.offset, c.option),
                  c.expected)
            << c.offset << " with option " << c.option;
    }
    EXPECT_EQ(GraphemeBreak::getTextRunCursor(nullptr, nullptr, 0, 0, 3, GraphemeBreak::AFTER), 0u);
}

TEST(Measurement, LettersOfALigatureShareItsAdvance) {
    struct Case {
        const char* what;
        std::u16string text;
        std::vector<float> advances;
        std::vector<float> positions;  // by offset
    };
    const Case cases[] = {
        {"ligature", u"fix", {10, 0, 6}, {0, 5, 10, 16}},
        {"mark", u"x\u0301y", {10, 0, 10}, {0, 10, 10, 20}},
        {"line feed", u"a\nb", {10, 0, 10}, {0, 10, 10, 20}},
        {"hidden behind an ellipsis", u"\u2026\uFEFF\uFEFF", {10, 0, 0}, {0, 10, 10, 10}},
    };
    for (const Case& c : cases) {
        const std::u16string text = u"#" + c.text;
        const size_t count = c.text.size();
        for (size_t i = 0; i <= count; ++i) {
            EXPECT_EQ(getRunAdvance(c.advances.data(), units(text), 1, count, 1 + i),
                      c.positions[i])
                << c.what << " at " << i;
        }
        // Offsets outside the run count as its nearer end.
        EXPECT_EQ(getRunAdvance(c.advances.data(), units(text), 1, count, 0), 0) << c.what;
        EXPECT_EQ(getRunAdvance(c.advances.data(), units(text), 1, count, 99), c.positions.back())
            << c.what;
    }
}

TEST(Measurement, FindsNearestCursorPosition) {
    // The positions 0, 1, 2 and 4 are at 0, 5, 10 and 20 pixels. Of two equally near, the first
    // wins.
    const std::u16string text = u"fix\u0301\n";
    const float advances[] = {10, 0, 10, 0, 0};
    const std::pair<float, size_t> cases[] = {
        {-5, 0}, {2.5f, 0}, {4, 1},     {7.6f, 2},     {14, 2},        {16, 4},
        {20, 4}, {99, 4},   {1e30f, 4}, {INFINITY, 4}, {-INFINITY, 0}, {NAN, 0},
    };
    for (const auto& [x, offset] : cases) {
        EXPECT_EQ(getOffsetForAdvance(advances, units(text), 0, 5, x), offset) << x;
    }
    EXPECT_EQ(getOffsetForAdvance(nullptr, nullptr, 7, 0, 5), 7u);
}

}  // namespace
}  // namespace minikin
