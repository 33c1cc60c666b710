#include <algorithm>
#include <tuple>

#include "platform/minikin/LocaleList.h"
#include "qor/text/paragraph/layout_fixture.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/image_rich_style.h"
#include "qor/text/rich/paragraph_styles.h"
#include "qor/text/rich/text_form_rich_style.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using BidiStrategy = BidiAnalyzer::BidiStrategy;
using Pixels = std::vector<uint32_t>;

/// Lays out text whose glyphs are 10 pixels wide. Lines() returns the lines with a bar between
/// them, and a dot for each hidden unit. CursorXs() returns the x of the cursor at each offset.
class ConstLayoutTest : public LayoutFixture {
protected:
    ConstLayoutTest() { layout_.SetFallbackFontMetricsEnabled(false); }

    const QORPaint::FontMetrics font_ = paint_.GetFontMetrics();
};

TEST_F(ConstLayoutTest, TextIsSplitAtLineFeedsAndWrapped) {
    // A line of 70 pixels holds seven letters.
    for (const auto& [text, lines] : std::vector<std::pair<std::u16string, std::u16string>>{
             {u"", u""},
             {u"abc\n", u"abc|"},
             {u"\n\na", u"||a"},
             {u"a\r\n\r\nb", u"a||b"},
             {u"aaa bbb ccc\ndd", u"aaa bbb |ccc|dd"},
             {u"aaaaaaaaaa", u"aaaaaaa|aaa"},
         }) {
        LayOut(text, 70);
        EXPECT_EQ(Lines(), lines);
    }
}

TEST_F(ConstLayoutTest, WidthsAndIndicesCanIncludeTrailingSpaces) {
    // The lines are empty, "aaa bb  " and "cc".
    LayOut(u"\naaa bb  cc", 60);
    EXPECT_EQ(layout_.GetWidth(/*trailing=*/false), 60);
    EXPECT_EQ(layout_.GetWidth(/*trailing=*/true), 80);
    EXPECT_EQ(layout_.GetWidthOfLongestParagraph(), 100);
    // The first line is empty, so its last index is 0 - 1.
    EXPECT_EQ(layout_.GetLineLastCharIndex(0, /*trailing=*/true), 0xFFFFFFFF);
    EXPECT_EQ(layout_.GetLineFirstCharIndex(1), 1u);
    EXPECT_EQ(layout_.GetLineLastCharIndex(1, /*trailing=*/false), 6u);
    EXPECT_EQ(layout_.GetLineLastCharIndex(1, /*trailing=*/true), 8u);
    EXPECT_EQ(layout_.GetLineBounds(1),
              Rect(0, layout_.GetLineHeight(0), 80, layout_.GetLineHeight(1)));
}

TEST_F(ConstLayoutTest, MissingLineHasNoBoundsAndTheMetricsOfTheFont) {
    LayOut(u"a\nb\nc", 60);
    constexpr uint32_t MISSING = 3;
    EXPECT_EQ(layout_.GetLineBounds(MISSING), Rect());
    EXPECT_EQ(layout_.GetLineLastCharIndex(MISSING, /*trailing=*/true), 0u);
    EXPECT_EQ(layout_.GetLineHeightMetrics(MISSING).top, font_.top);
}

TEST_F(ConstLayoutTest, CarriageReturnBeforeLineFeedBelongsToTheBreak) {
    // The lines are "a" and "b\rc". The second one starts at offset 3.
    LayOut(u"a\r\nb\rc", 100);
    EXPECT_EQ(layout_.GetLineWidth(0, /*indent=*/false, /*trailing=*/true), 10);
    // The last two lie behind the "\r" in the line, whose width does not matter.
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 10, 0, 10, testing::_, testing::_));
    EXPECT_EQ(layout_.GetOffsetByMoveDirection(1, CursorMoveDirection::AFTER), 3u);
    EXPECT_EQ(layout_.GetOffsetByMoveDirection(3, CursorMoveDirection::BEFORE), 1u);
    EXPECT_EQ(layout_.GetCursorOffsetByXPos(0, 50), 1u);
}

TEST_F(ConstLayoutTest, LineBreakStrategyDecidesWhereLinesEnd) {
    // `first` has the lines of a text in 60 pixels, and `second` those of another text in 80.
    for (const auto& [strategy, first, second] :
         std::vector<std::tuple<LineBreakStrategy, std::u16string, std::u16string>>{
             {LineBreakStrategy::GREEDY, u"aaa bb |cc |ddddd", u"aa bb cc |dd"},
             {LineBreakStrategy::HIGH_QUALITY, u"aaa |bb cc |ddddd", u"aa bb cc |dd"},
             {LineBreakStrategy::BALANCED, u"aaa |bb cc |ddddd", u"aa bb |cc dd"},
         }) {
        layout_.SetLineBreakStrategy(strategy);
        LayOut(u"aaa bb cc ddddd", 60);
        EXPECT_EQ(Lines(), first);
        LayOut(u"aa bb cc dd", 80);
        EXPECT_EQ(Lines(), second);
    }
}

TEST_F(ConstLayoutTest, HyphenCountsOnlyWhileItsWordIsDivided) {
    paint_.SetLocaleListId(minikin::registerLocaleList("en-US"));
    layout_.SetHyphenationStrategy(HyphenationStrategy::FULL);
    // A line of 75 pixels holds seven letters, or six and a hyphen.
    LayOut(u"hyphenation", 75);
    EXPECT_EQ(Lines(), u"hyphena|tion") << "greedy lines are not hyphenated";

    layout_.SetLineBreakStrategy(LineBreakStrategy::HIGH_QUALITY);
    LayOut(u"hyphenation", 75);
    EXPECT_EQ(Lines(), u"hyphen|ation");
    EXPECT_EQ(layout_.GetLineWidth(0, /*indent=*/false, /*trailing=*/true), 70);

    // In a wider line, the word is whole again.
    layout_.SetWidthLimit(200);
    layout_.DoLayout(/*measureParagraphs=*/false, /*makeLines=*/true);
    EXPECT_EQ(layout_.GetWidth(/*trailing=*/true), 110);
}

TEST_F(ConstLayoutTest, LetterThatLosesItsNeighbourIsMeasuredAgain) {
    // The first V is narrower before an A than before the ellipsis.
    const auto widthOfFirstV = [this] { return CursorXs()[2] - CursorXs()[1]; };
    LayOut(u"AVAVAV", 100);
    ASSERT_LT(widthOfFirstV(), 9);

    paint_.SetTruncationMode(QORPaint::TRUNCATE_END);
    paint_.SetMaxLines(1);
    LayOut(u"AVAVAV", 35);
    EXPECT_EQ(Lines(), u"AV…...");
    EXPECT_FLOAT_EQ(widthOfFirstV(), 10);
}

TEST_F(ConstLayoutTest, LinesArePlacedByAlignmentDirectionAndIndent) {
    struct Case {
        uint32_t flags;
        float ltr;  // start x of a left-to-right line
        float rtl;  // start x of a right-to-left line, which is its right edge
    };
    for (const Case& c :
         {Case{QORPaint::ALIGN_LEFT, 10, 30},
          {QORPaint::ALIGN_HORIZONTAL_CENTER | QORPaint::ALIGN_VERTICAL_CENTER, 40, 60},
          {QORPaint::ALIGN_RIGHT, 70, 90},
          {ALIGN_START, 10, 90},
          {ALIGN_START | QORPaint::ALIGN_VERTICAL_CENTER, 10, 90},
          // An unknown combination counts as ALIGN_START.
          {QORPaint::ALIGN_LEFT | QORPaint::ALIGN_HORIZONTAL_CENTER, 10, 90},
          {ALIGN_END, 70, 30}}) {
        SCOPED_TRACE(c.flags);
        paint_.SetTextAlignment(c.flags);
        // Both lines are 30 wide, and get an indent of 10 on the side where they start.
        LayOut(u"abc\n" ALEF BET GIMEL, 100);
        AddStyle<IndentRichStyle>(0, 7, Pixels{10});
        EXPECT_EQ(layout_.GetLineStartX(0, /*indent=*/false), c.ltr);
        EXPECT_EQ(layout_.GetLineLeftX(0, /*extras=*/true), c.ltr - 10);
        EXPECT_EQ(layout_.GetLineRightX(0, /*extras=*/true), c.ltr + 30);
        EXPECT_EQ(layout_.GetLineStartX(1, /*indent=*/false), c.rtl);
        EXPECT_EQ(layout_.GetLineLeftX(1, /*extras=*/true), c.rtl - 30);
        EXPECT_EQ(layout_.GetLineRightX(1, /*extras=*/true), c.rtl + 10);
    }
}

TEST_F(ConstLayoutTest, AlignmentIgnoresSpacesOnlyWhereALineWraps) {
    // The first and the third line wrap, and count as 40 wide. The others end a paragraph, and
    // count as 50 wide with their space. Lines from right to left start at their right edge.
    struct Case {
        uint32_t alignment;
        std::vector<float> starts;  // start x of each line
    };
    for (const Case& c : {Case{QORPaint::ALIGN_HORIZONTAL_CENTER, {15, 10, 55, 60}},
                          {QORPaint::ALIGN_RIGHT, {30, 20, 70, 70}},
                          {ALIGN_END, {30, 20, 40, 50}}}) {
        SCOPED_TRACE(c.alignment);
        paint_.SetTextAlignment(c.alignment);
        LayOut(u"abcd abcd \n" ALEF BET GIMEL ALEF u" " ALEF BET GIMEL ALEF u" ", 70);
        std::vector<float> starts;
        for (uint32_t line = 0; line < layout_.GetLineCount(); ++line) {
            starts.push_back(layout_.GetLineStartX(line, /*indent=*/false));
        }
        EXPECT_EQ(starts, c.starts);
    }
}

TEST_F(ConstLayoutTest, FinalBlankLineCopiesDirectionAndAlignment) {
    paint_.SetTextAlignment(ALIGN_START);
    LayOut(ALEF u"\n", 100);
    EXPECT_EQ(layout_.GetCursorXPosByOffset(2), 100);
    // An empty text has no line to copy from.
    layout_.SetBidiStrategy(BidiStrategy::FIRST_STRONG_RTL);
    LayOut(u"", 100);
    EXPECT_EQ(layout_.GetCursorXPosByOffset(0), 100);

    // The later style centres the "b", and the blank line after it is centred too.
    LayOut(u"a\nb\n", 100);
    AddStyle<AlignmentRichStyle>(2, 3, QORPaint::ALIGN_RIGHT);
    AddStyle<AlignmentRichStyle>(2, 3, QORPaint::ALIGN_HORIZONTAL_CENTER);
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 45, 55, 50));
}

TEST_F(ConstLayoutTest, StyleOfABlankLineChangesOnlyThatLine) {
    // The blank line at offset 2 moves to the right.
    LayOut(u"a\n\nb\n", 100);
    AddStyle<AlignmentRichStyle>(2, 3, QORPaint::ALIGN_RIGHT);
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 100, 0, 10, 0));
    // A style of the final blank line does not move the line before it.
    LayOut(u"a\n", 100);
    AddStyle<AlignmentRichStyle>(2, 2, QORPaint::ALIGN_RIGHT);
    EXPECT_EQ(layout_.GetCursorXPosByOffset(0), 0);
}

TEST_F(ConstLayoutTest, IndentsAddUpAndNarrowTheirLines) {
    LayOut(u"aa bb cc dd\nee", 70);
    AddStyle<IndentRichStyle>(0, 1, Pixels{10, 20});
    AddStyle<BulletRichStyle>(0, 1, Pixels{5}, 2u);
    AddStyle<IndentRichStyle>(0, 1, Pixels{});
    // The indents are 10 + 5 in the first line, and 20 + 5 in the other lines of the paragraph.
    EXPECT_EQ(Lines(), u"aa bb |cc |dd|ee");
    EXPECT_THAT((Pixels{layout_.GetLineIndent(0), layout_.GetLineIndent(1),
                        layout_.GetLineIndent(2), layout_.GetLineIndent(3)}),
                ElementsAre(15, 25, 25, 0));
    EXPECT_EQ(layout_.GetLineWidth(0, /*indent=*/true, /*trailing=*/false), 65);
    EXPECT_EQ(layout_.GetWidthOfLongestParagraph(), 125);
}

TEST_F(ConstLayoutTest, TabsLeadToTheNextStop) {
    // Without tab stops, there is one every four spaces.
    LayOut(u"\t\ta\tb", 500);
    EXPECT_TRUE(layout_.IsLineContainsTab(0));
    EXPECT_THAT(CursorXs(), ElementsAre(0, 40, 80, 90, 120, 130));
    // Stops at 25 and 70, and then at each multiple of 100.
    AddStyle<TabStopsRichStyle>(0, 5, Pixels{70, 25}, 100u);
    EXPECT_THAT(CursorXs(), ElementsAre(0, 25, 70, 80, 100, 110));
    // Only one stop, at 25: the tabs after it have no width.
    AddStyle<TabStopsRichStyle>(0, 5, Pixels{25}, 0u);
    EXPECT_THAT(CursorXs(), ElementsAre(0, 25, 25, 35, 35, 45));
    EXPECT_EQ(layout_.GetWidthOfLongestParagraph(), 45);
}

TEST_F(ConstLayoutTest, AlignmentIncludesTheWidthOfTabs) {
    paint_.SetTextAlignment(QORPaint::ALIGN_RIGHT);
    LayOut(u"a\tb", 100);
    // The tab leads from 10 to 40, so the line is 50 wide.
    EXPECT_THAT(CursorXs(), ElementsAre(50, 60, 90, 100));
}

TEST_F(ConstLayoutTest, EachPassJustifiesAllButTheLastLine) {
    paint_.SetTextAlignment(QORPaint::ALIGN_RIGHT);
    layout_.SetJustifyStrategy(JustifyStrategy::INTER_WORD);
    LayOut(u"a b c dd e", 70);
    // The first line is "a b c ". Its two inner spaces share the 20 pixels that are left. The last
    // line is only aligned.
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 30, 40, 60, 70, 30, 40, 50, 60, 70));
    // With more room, the text is a single line.
    layout_.SetWidthLimit(100);
    layout_.DoLayout(/*measureParagraphs=*/false, /*makeLines=*/true);
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100));
}

TEST_F(ConstLayoutTest, LastAllowedLineIsSqueezedButNotStretched) {
    paint_.SetMaxLines(1);
    layout_.SetLineBreakStrategy(LineBreakStrategy::HIGH_QUALITY);
    layout_.SetJustifyStrategy(JustifyStrategy::INTER_WORD);
    // The first line is 70 wide.
    for (const auto& [limit, width] : {std::pair(66.0f, 66.0f), {74.0f, 70.0f}}) {
        LayOut(u"a b c d eeeeee", limit);
        ASSERT_EQ(Lines(), u"a b c d |eeeeee");
        EXPECT_NEAR(layout_.GetLineWidth(0, /*indent=*/false, /*trailing=*/false), width, 0.01);
    }
}

TEST_F(ConstLayoutTest, WordSpacingOfThePaintCountsForBreaksAndCursors) {
    paint_.SetWordSpacing(5);
    LayOut(u"a b c", 50);
    // Each space is 15 wide, so the "c" no longer fits into the first line.
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 25, 35, 0, 10));
}

TEST_F(ConstLayoutTest, FontPaddingStrategyDecidesWhichLinesArePadded) {
    ASSERT_LT(font_.top, font_.ascent);
    ASSERT_GT(font_.bottom, font_.descent);
    struct Case {
        FontPaddingStrategy strategy;
        std::string tops;  // one character for each line: p if its top is padded
        std::string bottoms;
    };
    // The text ends with a line feed. The blank line behind that does not count as the last line.
    for (const Case& c : {Case{FontPaddingStrategy::OUTER_LINES, "p---", "--p-"},
                          {FontPaddingStrategy::EVERY_LINE, "pppp", "pppp"},
                          {FontPaddingStrategy::NONE, "----", "----"}}) {
        layout_.SetFontPaddingStrategy(c.strategy);
        LayOut(u"a\n\nb\n", 100);
        float height = 0;
        for (uint32_t line = 0; line < 4; ++line) {
            const QORPaint::FontMetrics metrics = layout_.GetLineHeightMetrics(line);
            EXPECT_EQ(metrics.top, c.tops[line] == 'p' ? font_.top : font_.ascent);
            EXPECT_EQ(metrics.bottom, c.bottoms[line] == 'p' ? font_.bottom : font_.descent);
            EXPECT_EQ(layout_.GetLineBaseLine(line), height - metrics.top);
            height += layout_.GetLineHeight(line);
        }
        EXPECT_EQ(layout_.GetHeight(), height);
        const bool outer = c.strategy == FontPaddingStrategy::OUTER_LINES;
        EXPECT_EQ(layout_.GetTopPadding(), outer ? font_.top - font_.ascent : 0);
        EXPECT_EQ(layout_.GetBottomPadding(), outer ? font_.bottom - font_.descent : 0);
    }
}

TEST_F(ConstLayoutTest, LineSpacingLiesBelowAllButTheLastLine) {
    paint_.SetLineHeightCoefficient(2);
    paint_.SetLineHeightOffset(3);
    layout_.SetFontPaddingStrategy(FontPaddingStrategy::NONE);
    LayOut(u"a\nb", 100);
    const float height = font_.descent - font_.ascent;
    EXPECT_FLOAT_EQ(layout_.GetLineHeight(0), 2 * height + 3 + font_.leading);
    EXPECT_FLOAT_EQ(layout_.GetLineHeight(1), height);
    EXPECT_EQ(layout_.GetDefaultTextLineHeight(), static_cast<uint32_t>(2 * height + 3));
}

TEST_F(ConstLayoutTest, FallbackFontsMakeLinesHigherOnlyIfEnabled) {
    // The only font here stands for a fallback font: its glyphs reach 20 above the baseline, which
    // is more than the ascent in the metrics of the paint.
    ASSERT_GT(font_.ascent, -20);
    LayOut(u"a", 100);
    EXPECT_EQ(layout_.GetLineHeightMetrics(0).ascent, font_.ascent);
    layout_.SetFallbackFontMetricsEnabled(true);
    layout_.DoLayout(/*measureParagraphs=*/false, /*makeLines=*/true);
    EXPECT_EQ(layout_.GetLineHeightMetrics(0).ascent, -20);
}

TEST_F(ConstLayoutTest, FontSizeChangesTheHeightOfItsOwnLine) {
    layout_.SetFontPaddingStrategy(FontPaddingStrategy::NONE);
    LayOut(u"aa bb\nc", 35);  // the second line starts at offset 3
    const float plain = layout_.GetLineHeight(0);
    AddStyle<FontSizeRichStyle>(3, 4, 2.0f);
    AddStyle<FontSizeRichStyle>(1, 1, 5.0f);  // an empty range: no letter has this size
    EXPECT_EQ(layout_.GetLineHeight(0), plain);
    EXPECT_NEAR(layout_.GetLineHeight(1), 2 * plain, 1);
}

TEST_F(ConstLayoutTest, StylesSetTheHeightOfTheirOwnLines) {
    layout_.SetFontPaddingStrategy(FontPaddingStrategy::EVERY_LINE);
    LayOut(u"c\n\nd\ne", 35);
    // The first style covers the first two lines, "c" and a blank one. The second covers the "d".
    AddStyle<LineHeightRichStyle>(0, 3, /*scale=*/false, 70.0f);
    TextForm form;
    form.SetTextSize(20);
    form.SetLineHeight(55);
    AddStyle<TextFormRichStyle>(3, 4, form);
    EXPECT_FLOAT_EQ(layout_.GetLineHeight(0), 70);
    EXPECT_FLOAT_EQ(layout_.GetLineHeight(1), 70);
    EXPECT_FLOAT_EQ(layout_.GetLineHeight(2), 55);
}

TEST_F(ConstLayoutTest, LineGrowsByTheBaselineShift) {
    for (const int shift : {-7, 7}) {
        paint_.SetBaselineShift(shift);
        LayOut(u"a", 100);
        EXPECT_EQ(layout_.GetLineHeightMetrics(0).top, font_.top + std::min(shift, 0));
        EXPECT_EQ(layout_.GetLineHeightMetrics(0).bottom, font_.bottom + std::max(shift, 0));
    }
}

TEST_F(ConstLayoutTest, ImageReplacesItsTextAndSetsTheLineHeight) {
    GreenElement element(35, 101);
    // A centred image of 101 pixels reaches 51 above the middle, and 50 below it.
    const float middle = (font_.top + font_.bottom) / 2;
    for (const auto& [alignment, top, bottom] : std::vector<std::tuple<uint8_t, float, float>>{
             {ImageRichStyle::ALIGN_TOP, font_.top, font_.top + 101},
             {ImageRichStyle::ALIGN_CENTER, middle - 51, middle + 50},
             {ImageRichStyle::ALIGN_BASELINE, -101, font_.bottom},
             {ImageRichStyle::ALIGN_BOTTOM, font_.bottom - 101, font_.bottom},
         }) {
        LayOut(u"a[\t]b", 100);
        AddStyle<ImageRichStyle>(1, 4, &element, alignment);
        AddStyle<ForegroundColorRichStyle>(0, 2, SK_ColorRED);  // ends within the image
        EXPECT_EQ(Lines(), u"a\uFFFC..b");
        EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 45, 45, 45, 55));
        EXPECT_FLOAT_EQ(layout_.GetLineHeightMetrics(0).top, top);
        EXPECT_FLOAT_EQ(layout_.GetLineHeightMetrics(0).bottom, bottom);
    }

    // In a narrow line, the image is wrapped like a word.
    layout_.SetWidthLimit(40);
    layout_.DoLayout(/*measureParagraphs=*/false, /*makeLines=*/true);
    EXPECT_EQ(Lines(), u"a|\uFFFC..|b");
}

TEST_F(ConstLayoutTest, ImageCanReplaceACharacterOfTheLetterBefore) {
    GreenElement element(35, 101);
    // The zero-width space belongs to the "a".
    LayOut(u"a\u200Bb", 100);
    AddStyle<ImageRichStyle>(1, 2, &element);
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 45, 55));
}

TEST_F(ConstLayoutTest, ImageStyleWithoutElementTakesNoRoom) {
    LayOut(u"a[]b", 100);
    AddStyle<ImageRichStyle>(1, 3, /*element=*/nullptr);
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 10, 10, 20));
}

TEST_F(ConstLayoutTest, MakingLinesAgainKeepsTheMeasuredText) {
    LayOut(u"aa bb", 100);
    // The new text counts only when the paragraphs are measured.
    text_ = u"c";
    layout_.SetWidthLimit(30);
    layout_.DoLayout(/*measureParagraphs=*/false, /*makeLines=*/true);
    EXPECT_EQ(Lines(), u"aa |bb");
    layout_.DoLayout(/*measureParagraphs=*/true, /*makeLines=*/false);
    EXPECT_EQ(layout_.GetLineCount(), 0u);
    EXPECT_EQ(layout_.GetWidthOfLongestParagraph(), 10);
}

TEST_F(ConstLayoutTest, NarrowWidthLimitGivesEachLetterItsOwnLine) {
    for (const float width : {0.0f, -3.0f, 1.0f}) {
        LayOut(u"ab", width);
        EXPECT_EQ(Lines(), u"a|b");
    }
}

TEST_F(ConstLayoutTest, InvalidInputLeavesNoLinesAndTheHeightOfOne) {
    // A width limit between 0 and 1 is not valid.
    EXPECT_THAT(CaptureLog([this] { LayOut(u"ab", 0.5f); }),
                HasSubstr("[ConstLayout] Unable to do text layout for input data invalid."));
    EXPECT_EQ(layout_.GetLineCount(), 0u);
    EXPECT_EQ(layout_.GetHeight(), font_.bottom - font_.top);
    layout_.SetFontPaddingStrategy(FontPaddingStrategy::NONE);
    layout_.DoLayout(/*measureParagraphs=*/false, /*makeLines=*/false);
    EXPECT_EQ(layout_.GetHeight(), font_.descent - font_.ascent);
}

TEST_F(ConstLayoutTest, LayoutWithoutInputsReturnsZeros) {
    ConstLayout empty;
    empty.DoLayout(/*measureParagraphs=*/true, /*makeLines=*/true);
    EXPECT_EQ(empty.GetHeight(), 0);
    EXPECT_EQ(empty.GetDefaultTextLineHeight(), 0u);
    EXPECT_EQ(empty.GetLineBaseLine(0), 0);
    EXPECT_EQ(empty.GetCursorOffsetByCoords(5, 5), 0u);
    EXPECT_EQ(empty.GetCursorCoordsByOffset(5), Vector2<float>());
    EXPECT_EQ(empty.GetOffsetByMoveDirection(5, CursorMoveDirection::LEFT), 5u);
}

TEST_F(ConstLayoutTest, RichTextReplacesPlainTextUntilDestroyed) {
    text_ = u"plain";
    auto rich = std::make_unique<RichText>(u"rich");
    layout_.SetRichText(rich.get());
    EXPECT_EQ(*layout_.GetText(), u"rich");
    rich.reset();
    EXPECT_EQ(*layout_.GetText(), u"plain");
}

// Truncation. ------------------------------------------------------------------------------------

TEST_F(ConstLayoutTest, LastAllowedLineIsShortened) {
    struct Case {
        uint32_t mode;
        int maxLines;
        std::u16string text;
        std::u16string lines;
        // The range that the ellipsis replaces. Without an ellipsis, the start can be set too.
        uint32_t start = 0;
        uint32_t count = 0;
    };
    constexpr uint32_t START = QORPaint::TRUNCATE_START;
    constexpr uint32_t MIDDLE = QORPaint::TRUNCATE_MIDDLE;
    constexpr uint32_t END = QORPaint::TRUNCATE_END;
    // A line of 50 pixels holds five characters, with the ellipsis. A dot stands for a hidden unit.
    const std::vector<Case> cases{
        {END, 1, u"abcdeghk", u"abcd…...", 4, 4},
        {START, 1, u"abcdeghk", u"…...eghk", 0, 4},
        {MIDDLE, 1, u"abcdeghk", u"ab…...hk", 2, 4},
        {END, 1, u"abcde", u"abcde"},
        {END, 2, u"aaa bbb ccc\nd", u"aaa |bbb …..", 8, 3},
        {END, 3, u"a\nb\nc c c c\n", u"a|b|c c …..", 8, 3},
        // A letter and its mark go together.
        {MIDDLE, 1, u"abcde\u0301gh", u"ab…...gh", 2, 4},
        {END, 1, u"abcd\u0301egh", u"abcd\u0301…..", 5, 3},
        // The line fits, but more follows.
        {END, 1, u"abc\nd", u"ab…", 2, 1},
        {END, 1, u"abc\r\nd", u"ab…", 2, 1},
        {END, 1, u"\u200F\nd", u"…", 0, 1},
        {END, 1, u"ab" SMILEY u"\nd", u"ab….", 2, 2},
        {END, 1, u"abe\u0301\nd", u"ab….", 2, 2},
        {END, 1, u"abcde\nd", u"abcd…", 4, 1},
        {END, 1, u"abcde\u0301\nd", u"abcd….", 4, 2},
        {END, 2, u"a\nabc\n\nd", u"a|ab…", 4, 1},
        {START, 1, u"abc\nd", u"abc"},
        {START, 1, u"abcde\nd", u"abcde"},
        {MIDDLE, 1, u"abcde\nd", u"abcde", 2},
        {END, 2, u"a\n\nb\nc", u"a|", 2, 0},
        {MIDDLE, 1, u"\r\nb", u""},
        // Modes that do not apply.
        {QORPaint::TRUNCATE_NONE, 1, u"aaa bbb\nc", u"aaa |bbb|c"},
        {QORPaint::TRUNCATE_NONE, 1, u"\nc", u"|c"},
        {QORPaint::MARQUEE, 1, u"aaa bbb", u"aaa |bbb"},
        {MIDDLE, 2, u"aaa bbb ccc", u"aaa |bbb |ccc"},
    };
    for (const auto strategy : {LineBreakStrategy::GREEDY, LineBreakStrategy::HIGH_QUALITY,
                                LineBreakStrategy::BALANCED}) {
        layout_.SetLineBreakStrategy(strategy);
        for (const Case& c : cases) {
            SCOPED_TRACE(testing::Message() << "strategy " << static_cast<int>(strategy)
                                            << ", case " << &c - cases.data());
            paint_.SetTruncationMode(c.mode);
            paint_.SetMaxLines(c.maxLines);
            LayOut(c.text, 50);
            uint32_t start = 99;
            uint32_t count = 99;
            layout_.GetTruncationResult(start, count);
            EXPECT_EQ(Lines(), c.lines);
            EXPECT_EQ(std::pair(start, count), std::pair(c.start, c.count));
            EXPECT_EQ(layout_.GetDisplayText().size(), c.text.size());
            EXPECT_LE(layout_.GetWidth(/*trailing=*/false), 50);
        }
    }
}

TEST_F(ConstLayoutTest, ShortenedLineIsAlignedAndPaddedAsTheLast) {
    paint_.SetMultipleLine(false);
    paint_.SetTruncationMode(QORPaint::TRUNCATE_END);
    paint_.SetTextAlignment(QORPaint::ALIGN_RIGHT);
    LayOut(u"abcdegh\nk", 45);
    EXPECT_EQ(layout_.GetLineStartX(0, /*indent=*/false), 5);  // "abc…" is 40 wide
    EXPECT_EQ(layout_.GetHeight(), font_.bottom - font_.top);
}

TEST_F(ConstLayoutTest, EllipsisOverAWholeRunHasItsOwnWidth) {
    paint_.SetMaxLines(1);
    paint_.SetTruncationMode(QORPaint::TRUNCATE_END);
    LayOut(u"abc ghkl", 50);
    AddStyle<ForegroundColorRichStyle>(4, 8, SK_ColorRED);
    EXPECT_EQ(Lines(), u"abc …...");
    EXPECT_EQ(layout_.GetWidth(/*trailing=*/true), 50);
}

TEST_F(ConstLayoutTest, EllipsisHasTheSizeOfTheLetterBesideIt) {
    paint_.SetMaxLines(1);
    for (const uint32_t mode :
         {QORPaint::TRUNCATE_START, QORPaint::TRUNCATE_MIDDLE, QORPaint::TRUNCATE_END}) {
        SCOPED_TRACE(mode);
        paint_.SetTruncationMode(mode);
        // The large letters are hidden, so the ellipsis is small.
        LayOut(u"abcdegh LARGE abcdegh", 60);
        AddStyle<FontSizeRichStyle>(8, 13, 5.0f);
        EXPECT_EQ(layout_.GetWidth(/*trailing=*/true), 60);

        // Each letter is 20 wide, and so is the ellipsis. Two of the seven letters stay.
        LayOut(u"abcdegh", 60);
        AddStyle<FontSizeRichStyle>(0, 7, 2.0f);
        EXPECT_EQ(layout_.GetWidth(/*trailing=*/true), 60);
        uint32_t start = 0;
        uint32_t count = 0;
        layout_.GetTruncationResult(start, count);
        EXPECT_EQ(count, 5u);
    }
}

TEST_F(ConstLayoutTest, WidenedLetterLeavesRoomForTheEllipsis) {
    // Beside the ellipsis, a letter ends its word. There, these letters are up to three times as
    // wide as within a word.
    const std::unique_ptr<Font> font(
        FontManager::CreateFont("DejaVu Sans", /*weight=*/400, /*italic=*/0));
    paint_.SetFont(font.get());
    paint_.SetMaxLines(1);
    for (const uint32_t mode :
         {QORPaint::TRUNCATE_START, QORPaint::TRUNCATE_MIDDLE, QORPaint::TRUNCATE_END}) {
        paint_.SetTruncationMode(mode);
        for (float width = 30; width < 90; ++width) {
            LayOut(ARABIC_HOUSE ARABIC_HOUSE ARABIC_HOUSE ARABIC_HOUSE ARABIC_HOUSE, width);
            // The line fits, but not so many letters are hidden that 30 pixels stay free.
            EXPECT_LE(layout_.GetWidth(/*trailing=*/true), width + 0.1f) << "mode " << mode;
            EXPECT_GT(layout_.GetWidth(/*trailing=*/true), width - 30) << "mode " << mode;
        }
    }
}

TEST_F(ConstLayoutTest, SpaceBetweenEmbeddedRunAndEllipsisStaysThere) {
    layout_.SetBidiStrategy(BidiStrategy::RTL);
    paint_.SetMaxLines(1);
    for (const auto& [mode, text, lines] :
         std::vector<std::tuple<uint32_t, std::u16string, std::u16string>>{
             {QORPaint::TRUNCATE_END, ALEF u" abcd efghk", ALEF u" abcd …...."},
             {QORPaint::TRUNCATE_START, u"efghk abcd " ALEF, u"….... abcd " ALEF},
         }) {
        paint_.SetTruncationMode(mode);
        LayOut(text, 80);
        EXPECT_EQ(Lines(), lines);
        const std::vector<TextRunInfo>& runs = layout_.GetLineInfos()[0].runs;
        const auto embedded = std::ranges::find(runs, false, &TextRunInfo::IsRtl);
        ASSERT_NE(embedded, runs.end());
        // The line starts at the right. Two characters stand there before "abcd", 20 pixels in all.
        EXPECT_EQ(embedded->width, 40);
        EXPECT_EQ(embedded->left, -60);
    }
}

TEST_F(ConstLayoutTest, HiddenTextMakesNoLineHigher) {
    layout_.SetFallbackFontMetricsEnabled(true);
    layout_.SetFontPaddingStrategy(FontPaddingStrategy::NONE);
    paint_.SetMaxLines(1);
    paint_.SetTruncationMode(QORPaint::TRUNCATE_END);
    LayOut(u"abcdegh LARGE", 60);
    const float height = layout_.GetHeight();
    AddStyle<FontSizeRichStyle>(8, 13, 5.0f);
    EXPECT_EQ(layout_.GetHeight(), height);
}

TEST_F(ConstLayoutTest, ShortenedTextShowsWholeAgainWhenWidened) {
    paint_.SetMaxLines(1);
    paint_.SetTruncationMode(QORPaint::TRUNCATE_MIDDLE);
    LayOut(u"abcdeghk", 50);
    layout_.SetWidthLimit(80);
    layout_.DoLayout(/*measureParagraphs=*/false, /*makeLines=*/true);
    EXPECT_EQ(Lines(), u"abcdeghk");
    EXPECT_EQ(layout_.GetWidth(/*trailing=*/true), 80);
}

}  // namespace
}  // namespace KIVO::QOR
