#include "platform/minikin/LineBreaker.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "gmock/gmock.h"
#include "platform/minikin/Layout.h"
#include "platform/minikin/test_fonts.h"

namespace minikin {
namespace {

using testing::ElementsAre;
using Strategy = BreakStrategy;
using Frequency = HyphenationFrequency;
using Numbers = std::vector<int>;

constexpr float UNLIMITED = std::numeric_limits<float>::max();
const TabStops NO_TAB_STOPS(/*stops=*/nullptr, /*count=*/0, /*tabWidth=*/0);

/// The width of each line; the last one is that of all further lines.
struct Limits : LineWidth {
    Limits(std::initializer_list<float> widths) : widths(widths) {}
    float getAt(size_t line) const override { return widths[std::min(line, widths.size() - 1)]; }
    float getMin() const override { return 0; }
    std::vector<float> widths;
};

std::unique_ptr<MeasuredText> measure(const std::u16string& text, const char* locales = "en-US") {
    MinikinPaint paint = makePaint();
    paint.localeListId = registerLocaleList(locales);
    MeasuredTextBuilder builder;
    builder.addStyleRun(0, static_cast<int>(text.size()), std::move(paint), /*rtl=*/false);
    return builder.build(piece(text), /*hyphenation=*/true, /*layout=*/false, /*hint=*/nullptr);
}

/// Breaks a text in a font whose letters and spaces are all 10 wide.
LineBreakResult breakText(const std::u16string& text, const Limits& limits,
                          Strategy strategy = Strategy::Greedy,
                          Frequency frequency = Frequency::None, bool justified = false) {
    return breakIntoLines(piece(text), strategy, frequency, justified, *measure(text), limits,
                          NO_TAB_STOPS);
}

TEST(LineBreaker, GreedyLinesAreFilledUpToTheLimit) {
    struct Case {
        std::u16string text;
        Limits limits;
        Numbers ends;  // the offset at which each line ends
    };
    const Case cases[] = {
        {u"aaa bbb ccc", {70}, {8, 11}},
        {u"aaa bbb ccc", {69}, {4, 8, 11}},
        {u"aaa   bbb", {30}, {6, 9}},    // spaces at the end of a line need no room
        {u"abcdefgh", {35}, {3, 6, 8}},  // a word that is too long breaks between letters
        {u"a bcdefgh", {35}, {2, 5, 8, 9}},
        {u"x\u0301y", {5}, {2, 3}},  // each line has a letter with its marks, even if too wide
        {u"ab c", {-5}, {1, 3, 4}},  // a negative limit is too narrow for any letter
        {u"aa bb cc dd", {50, UNLIMITED}, {6, 11}},
        {u"aa\nbb", {50}, {5}},  // a line feed does not end a line
        {u"", {50}, {}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(breakText(c.text, c.limits).breakPoints, c.ends);
    }
}

TEST(LineBreaker, ResultTellsWidthAndHeightOfEachLine) {
    const LineBreakResult result = breakText(u"aaa bbb ccc", {70});
    // The space at the end of the first line does not count. The font has a size of 20, which is
    // its ascent; its descent is a quarter of that.
    EXPECT_THAT(result.widths, ElementsAre(70, 30));
    EXPECT_THAT(result.ascents, ElementsAre(-20, -20));
    EXPECT_THAT(result.descents, ElementsAre(5, 5));
    EXPECT_THAT(result.flags, ElementsAre(0, 0));
}

TEST(LineBreaker, TabsMoveToTheNextStop) {
    constexpr int TAB = 0x20000000;  // the flag of a line with a tab
    const std::vector<float> stops = {15, 45};
    struct Case {
        std::u16string text;
        size_t stopCount;  // how many of `stops` are set
        float tabWidth;    // further stops are at the multiples of this width
        Numbers ends;
        std::vector<float> widths;
        Numbers flags;
    };
    const Case cases[] = {
        // In the first four cases, the last letter begins at a stop, and is 10 wide.
        {u"a\tb", 0, 40, {3}, {40 + 10}, {TAB}},
        {u"\tb", 2, 40, {2}, {15 + 10}, {TAB}},
        {u"aaaa\tb", 2, 40, {6}, {45 + 10}, {TAB}},
        {u"aaaa\t\tb", 2, 40, {7}, {80 + 10}, {TAB}},
        {u"a\tb", 0, 0, {3}, {20}, {TAB}},  // without stops, a tab has no width
        {u"aa aaa\taaaa b", 0, 40, {7, 13}, {80, 60}, {TAB, 0}},
        {u"aaaaaaaa a\ta", 0, 40, {9, 12}, {80, 50}, {0, TAB}},  // stops count from the line start
    };
    for (const Case& c : cases) {
        for (const Strategy strategy : {Strategy::Greedy, Strategy::Balanced}) {
            const LineBreakResult result = breakIntoLines(
                piece(c.text), strategy, Frequency::None, /*justified=*/false, *measure(c.text),
                Limits{100}, TabStops(stops.data(), c.stopCount, c.tabWidth));
            EXPECT_EQ(result.breakPoints, c.ends);
            EXPECT_EQ(result.widths, c.widths);
            EXPECT_EQ(result.flags, c.flags);
        }
    }
}

TEST(LineBreaker, OptimalLinesLeaveLittleEmptySpace) {
    struct Case {
        std::u16string text;
        Limits limits;
        Numbers greedy, highQuality, balanced;  // the offsets at which the lines end
    };
    const Case cases[] = {
        // Greedy lines leave "cc" alone on a line.
        {u"aaa bb cc ddddd", {60}, {7, 10, 15}, {4, 10, 15}, {4, 10, 15}},
        // The last line may be short, unless the lines are balanced.
        {u"aa bb cc dd", {80}, {9, 11}, {9, 11}, {6, 11}},
        // A line without a limit takes the rest of the text.
        {u"aa bb cc dd", {50, UNLIMITED}, {6, 11}, {6, 11}, {6, 11}},
        // Each line has its own limit.
        {u"aa bb cc dd ee", {50, 20, 60}, {6, 9, 14}, {6, 9, 14}, {6, 9, 14}},
        // A word that is too long breaks between letters; a line has at least one.
        {u"aa bbbbbbbb", {40}, {3, 7, 11}, {3, 7, 11}, {3, 7, 11}},
        {u"aa a", {5}, {1, 3, 4}, {1, 3, 4}, {1, 3, 4}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(breakText(c.text, c.limits, Strategy::Greedy).breakPoints, c.greedy);
        EXPECT_EQ(breakText(c.text, c.limits, Strategy::HighQuality).breakPoints, c.highQuality);
        EXPECT_EQ(breakText(c.text, c.limits, Strategy::Balanced).breakPoints, c.balanced);
    }
}

TEST(LineBreaker, JustifiedLinesMayShrinkTheirSpaces) {
    const auto findEnds = [](float limit, bool justified) {
        return breakText(u"aaa b b b dd", {limit}, Strategy::HighQuality, Frequency::None,
                         justified)
            .breakPoints;
    };
    // "aaa b b b" is 90 wide. Each of its three spaces can shrink by a third, which leaves 80.
    EXPECT_EQ(findEnds(85, /*justified=*/true), (Numbers{10, 12}));
    EXPECT_EQ(findEnds(85, /*justified=*/false), (Numbers{8, 12}));
    EXPECT_EQ(findEnds(79, /*justified=*/true), (Numbers{8, 12}));
}

TEST(LineBreaker, WordsBreakAtHyphensIfHyphenationIsOn) {
    struct Case {
        std::u16string text;
        float limit;
        Frequency frequency;
        Numbers ends;
        std::vector<float> widths;
        Numbers flags;  // the EndHyphenEdit of each line: 2 is a hyphen, 3 an Armenian one
    };
    const Case cases[] = {
        // A soft hyphen, which is visible only where a line ends.
        {u"co\u00ADop", 35, Frequency::None, {4, 5}, {30, 10}, {0, 0}},
        {u"co\u00ADop", 35, Frequency::Full, {3, 5}, {30, 20}, {2, 0}},
        // A hyphen in the text.
        {u"a-bcd", 35, Frequency::None, {3, 5}, {30, 20}, {0, 0}},
        {u"a-bcd", 35, Frequency::Full, {2, 5}, {20, 30}, {0, 0}},
        // U+1002D is a letter. Only its last digits are those of the hyphen U+002D.
        {u"a\U0001002Dbcd", 35, Frequency::Full, {4, 6}, {30, 20}, {0, 0}},
        // A word that the dictionary breaks.
        {u"hyphenation", 85, Frequency::None, {8, 11}, {80, 30}, {0, 0}},
        {u"Hyphenation.", 85, Frequency::Full, {6, 12}, {70, 60}, {2, 0}},
        // Soft hyphens in Armenian, and in Tamil, which shows none.
        {u"\u0561\u00AD\u0561\u0561\u0561", 35, Frequency::Full, {2, 5}, {20, 30}, {3, 0}},
        {u"\u0BB0\u00AD\u0BB0\u0BB0\u0BB0", 35, Frequency::Full, {2, 5}, {10, 30}, {0, 0}},
    };
    for (const Case& c : cases) {
        const LineBreakResult result = breakText(c.text, {c.limit}, Strategy::Greedy, c.frequency);
        EXPECT_EQ(result.breakPoints, c.ends);
        EXPECT_EQ(result.widths, c.widths);
        EXPECT_EQ(result.flags, c.flags);
    }
}

TEST(LineBreaker, BrokenLigatureIsMeasuredAgain) {
    // "ffi" is one glyph, 10 wide. The break leaves "of-" and "fice", where "fi" is one glyph.
    const LineBreakResult result = breakText(u"office", {35}, Strategy::Greedy, Frequency::Full);
    EXPECT_THAT(result.breakPoints, ElementsAre(2, 6));
    EXPECT_THAT(result.widths, ElementsAre(30, 30));
}

TEST(LineBreaker, OptimalLinesHyphenateToSaveMuchEmptySpace) {
    const std::u16string text = u"a hyphenation aaaa bbbbbbbbb";
    const LineBreakResult whole = breakText(text, {110}, Strategy::HighQuality);
    EXPECT_THAT(whole.breakPoints, ElementsAre(2, 14, 19, 28));
    // "hyphen-" moves up to the first line, whose width is then 90 of 110.
    const LineBreakResult parted = breakText(text, {110}, Strategy::HighQuality, Frequency::Normal);
    EXPECT_THAT(parted.breakPoints, ElementsAre(8, 19, 28));
    EXPECT_THAT(parted.widths, ElementsAre(90, 100, 90));
    EXPECT_THAT(parted.flags, ElementsAre(2, 0, 0));  // EndHyphenEdit::INSERT_HYPHEN
}

TEST(LineBreaker, OptimalLastLineAvoidsRestOfBrokenWord) {
    // "hy-" would fit into the first line, whose flag would then be 2.
    EXPECT_THAT(breakText(u"aaaa hyphenation", {110}, Strategy::HighQuality, Frequency::Full).flags,
                ElementsAre(0, 0));
}

TEST(LineBreaker, AddressesBreakAtReadablePlaces) {
    struct Case {
        std::u16string text;
        float limit;
        Numbers ends;
    };
    const Case cases[] = {
        {u"http://ab-cd.org/ef", 70, {7, 12, 19}},  // after "//", before the dot
        {u"http://ab-cd.org/ef", 80, {7, 12, 19}},
        {u"see http://ab.cd", 120, {4, 16}},      // rather between words than in an address
        {u"me@example.com, you", 120, {10, 19}},  // before the dot
        {u"x://a?b=c&d", 30, {2, 5, 8, 11}},      // after ":", before "?", after "="
    };
    for (const Case& c : cases) {
        EXPECT_EQ(breakText(c.text, {c.limit}, Strategy::Greedy, Frequency::Full).breakPoints,
                  c.ends);
    }
}

TEST(LineBreaker, LinesNeverBreakInsideReplacements) {
    const std::u16string text = u"ab cd ef";
    MeasuredTextBuilder builder;
    builder.addStyleRun(0, 1, makePaint(), /*rtl=*/false);
    builder.addReplacementRun(1, 7, /*width=*/80, /*localeListId=*/0);  // an image, for example
    builder.addStyleRun(7, 8, makePaint(), /*rtl=*/false);
    const auto measured =
        builder.build(piece(text), /*hyphenation=*/true, /*layout=*/false, /*hint=*/nullptr);
    EXPECT_THAT(measured->widths, ElementsAre(10, 80, 0, 0, 0, 0, 0, 10));
    for (const Strategy strategy : {Strategy::Greedy, Strategy::HighQuality}) {
        const LineBreakResult result =
            breakIntoLines(piece(text), strategy, Frequency::Full, /*justified=*/false, *measured,
                           Limits{20}, NO_TAB_STOPS);
        EXPECT_THAT(result.breakPoints, ElementsAre(1, 7, 8));
        EXPECT_THAT(result.widths, ElementsAre(10, 80, 10));
        EXPECT_THAT(result.ascents, ElementsAre(-20, 0, -20));
    }
}

TEST(LineBreaker, LinesAreAsTallAsTheFontsTheyUse) {
    const std::u16string text = u"a b\n";
    MinikinPaint large = makePaint();
    large.size = 40;
    MeasuredTextBuilder builder;
    builder.addStyleRun(0, 2, makePaint(), /*rtl=*/false);
    builder.addStyleRun(2, 3, MinikinPaint(large), /*rtl=*/false);
    large.size = 100;  // for the line feed, which is invisible and makes no line taller
    builder.addStyleRun(3, 4, std::move(large), /*rtl=*/false);
    const auto measured =
        builder.build(piece(text), /*hyphenation=*/false, /*layout=*/false, /*hint=*/nullptr);
    const LineBreakResult result =
        breakIntoLines(piece(text), Strategy::Greedy, Frequency::None, /*justified=*/false,
                       *measured, Limits{10}, NO_TAB_STOPS);
    EXPECT_THAT(result.ascents, ElementsAre(-20, -40));
    EXPECT_THAT(result.descents, ElementsAre(5, 10));
}

TEST(LineBreaker, TextFitsIntoItsOwnWidth) {
    const std::u16string text = u"The quick brown fox jumps over the lazy dog, again and again.";
    // The sum of such widths depends on the order in which they are added.
    const auto fractionalWidth = std::make_shared<FontCollection>(std::vector{
        makeFamily({Font::Builder(std::make_shared<FixedWidthFont>(DEJAVU + "DejaVuSans.ttf", 7.1f))
                        .build()})});
    const float width = Layout::measureText(piece(text), Range(0, text.size()), Bidi::LTR,
                                            makePaint(fractionalWidth), StartHyphenEdit::NO_EDIT,
                                            EndHyphenEdit::NO_EDIT, /*advances=*/nullptr);
    MeasuredTextBuilder builder;
    builder.addStyleRun(0, static_cast<int>(text.size()), makePaint(fractionalWidth),
                        /*rtl=*/false);
    const auto measured =
        builder.build(piece(text), /*hyphenation=*/false, /*layout=*/false, /*hint=*/nullptr);
    EXPECT_EQ(breakIntoLines(piece(text), Strategy::Greedy, Frequency::None, /*justified=*/false,
                             *measured, Limits{width}, NO_TAB_STOPS)
                  .breakPoints.size(),
              1u);
}

TEST(LineBreaker, TextWithoutRunsIsOneLine) {
    const std::u16string text = u"ab cd";
    const auto measured = MeasuredTextBuilder().build(piece(text), /*hyphenation=*/true,
                                                      /*layout=*/true, /*hint=*/nullptr);
    const LineBreakResult result =
        breakIntoLines(piece(text), Strategy::Greedy, Frequency::None, /*justified=*/false,
                       *measured, Limits{0}, NO_TAB_STOPS);
    EXPECT_THAT(result.breakPoints, ElementsAre(5));
    EXPECT_THAT(result.widths, ElementsAre(0));
}

TEST(LineBreaker, AcceptsRunsThatDoNotMatchTheText) {
    const std::u16string text = u"ab cd";
    // These runs leave the text, overlap, and end before their start.
    MeasuredTextBuilder builder;
    builder.addStyleRun(-3, 4, makePaint(), /*rtl=*/false);
    builder.addStyleRun(2, 99, makePaint(), /*rtl=*/true);
    builder.addReplacementRun(50, 40, /*width=*/7, /*localeListId=*/0);
    const auto measured =
        builder.build(piece(text), /*hyphenation=*/true, /*layout=*/false, /*hint=*/nullptr);
    EXPECT_THAT(measured->widths, ElementsAre(10, 10, 10, 10, 10));
    for (const Strategy strategy : {Strategy::Greedy, Strategy::Balanced}) {
        for (const std::u16string& other : {std::u16string(u"a"), std::u16string(u"ab cd ef gh")}) {
            const LineBreakResult result =
                breakIntoLines(piece(other), strategy, Frequency::Full,
                               /*justified=*/true, *measured, Limits{5}, NO_TAB_STOPS);
            EXPECT_EQ(result.breakPoints.back(), static_cast<int>(other.size()));
        }
    }
}

TEST(LineBreaker, LinesAreNeverEmptyIfAnotherTextWasMeasured) {
    // At offset 2, the measured text has a hyphenation point, but this text has the end of a word.
    for (const float limit : {0.0f, 5.0f, 15.0f}) {
        const Numbers ends = breakIntoLines(piece(u"a bcd"), Strategy::Balanced, Frequency::Full,
                                            /*justified=*/false, *measure(u"a-bcd"),
                                            Limits{limit, 5, 100}, NO_TAB_STOPS)
                                 .breakPoints;
        EXPECT_EQ(std::adjacent_find(ends.begin(), ends.end()), ends.end()) << limit;
    }
}

TEST(LineBreaker, AcceptsReplacementsBeyondTheText) {
    const std::u16string text(4000, u'a');
    MeasuredTextBuilder builder;
    builder.addReplacementRun(0, 1, /*width=*/10, /*localeListId=*/0);
    builder.addReplacementRun(1, 3000, /*width=*/10, /*localeListId=*/0);
    builder.addReplacementRun(3000, 4000, /*width=*/10, /*localeListId=*/0);
    const auto measured =
        builder.build(piece(text), /*hyphenation=*/false, /*layout=*/false, /*hint=*/nullptr);
    EXPECT_THAT(breakIntoLines(piece(u"aaa"), Strategy::Greedy, Frequency::None,
                               /*justified=*/false, *measured, Limits{15}, NO_TAB_STOPS)
                    .breakPoints,
                ElementsAre(1, 3));
}

}  // namespace
}  // namespace minikin
