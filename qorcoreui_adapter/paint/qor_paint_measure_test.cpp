/*
 * Tests how a paint measures text, with a real font of fixed letter width. The fixture measures
 * one letter first, and the tests express most expected widths as multiples of it, so they do not
 * depend on the exact size of the font. Tests for refused input run the call inside CaptureLog,
 * and so check the returned value and the logged message together. Texts with the accent U+0301
 * show how units without a width of their own are treated.
 */
#include <memory>

#include "gmock/gmock.h"
#include "platform/font/font_manager.h"
#include "platform/minikin/GraphemeBreak.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using minikin::GraphemeBreak;

constexpr bool LTR = false;  // for the parameter `rtl`

/// Provides a paint with a font in which all letters have the same width.
class QORPaintMeasure : public testing::Test {
protected:
    QORPaintMeasure() {
        // The font object is destroyed when the constructor ends, while the tests go on measuring
        // with `paint_`. They therefore depend on SetFont not holding on to this pointer.
        const std::unique_ptr<Font> font(
            FontManager::CreateFont("DejaVu Sans Mono", /*weight=*/400, /*italic=*/0));
        paint_.SetFont(font.get());
        letterWidth_ = paint_.MeasureText(u"a", LTR);
    }

    QORPaint paint_;
    float letterWidth_;
};

TEST_F(QORPaintMeasure, MeasureTextReturnsWidthOfRange) {
    // Without this, a font that failed to load could give widths of 0, and the comparisons below
    // would hold without proving anything.
    EXPECT_GT(letterWidth_, 5);
    EXPECT_FLOAT_EQ(paint_.MeasureText(u"abcd", LTR), 4 * letterWidth_);
    EXPECT_FLOAT_EQ(paint_.MeasureText(std::wstring(L"abcd"), LTR), 4 * letterWidth_);
    EXPECT_FLOAT_EQ(paint_.MeasureText(u"abcd", /*start=*/1, /*end=*/3, LTR), 2 * letterWidth_);
    EXPECT_EQ(paint_.MeasureText(u"abcd", /*start=*/3, /*end=*/3, LTR), 0);
    EXPECT_EQ(paint_.MeasureText(u"", LTR), 0);
}

TEST_F(QORPaintMeasure, FindsOffsetForAdvance) {
    // The advance leads from offset 1 to a place between 2 and 3, which is nearer to 2.
    EXPECT_EQ(
        paint_.MeasureOffsetForAdvance(u"abcd", /*start=*/1, /*end=*/4, LTR, 1.2f * letterWidth_),
        2);
}

// Offset 1 would lie between the letter and its accent, so the next place for a cursor is 2.
TEST_F(QORPaintMeasure, CursorGoesPastLetterAndItsAccentAtOnce) {
    EXPECT_EQ(paint_.MeasureOffsetForCursor(u"a\u0301b", /*start=*/0, /*end=*/3, LTR, /*offset=*/0,
                                            GraphemeBreak::AFTER),
              2);
}

TEST_F(QORPaintMeasure, MeasureTextRefusesInvalidRange) {
    // The start lies after the end, the end lies after the text, and an empty range lies outside
    // the text. The last would give 0 if emptiness were tested before the bounds.
    const unsigned badRanges[][2] = {{4, 3}, {0, 5}, {5, 5}};
    for (const auto& [start, end] : badRanges) {
        // The names from the structured binding are copied explicitly, since before C++20 a lambda
        // cannot capture them directly.
        EXPECT_EQ(CaptureLog([&, start = start, end = end] {
                      EXPECT_EQ(paint_.MeasureText(u"abcd", start, end, LTR), -1);
                  }),
                  "[ERROR][QOR](Output)(60)Index out of bounds.\n");
    }
}

TEST_F(QORPaintMeasure, MeasureOffsetForAdvanceRefusesInvalidRange) {
    EXPECT_EQ(CaptureLog([&] {
                  EXPECT_EQ(paint_.MeasureOffsetForAdvance(u"ab", /*start=*/0, /*end=*/3, LTR,
                                                           /*advance=*/1),
                            -1);
              }),
              "[ERROR][QOR](Output)(60)MeasureOffsetForAdvance Index out of bounds.\n");
}

TEST_F(QORPaintMeasure, MeasureOffsetForCursorRefusesInvalidRange) {
    EXPECT_EQ(CaptureLog([&] {
                  EXPECT_EQ(paint_.MeasureOffsetForCursor(u"ab", /*start=*/2, /*end=*/1, LTR,
                                                          /*offset=*/1, GraphemeBreak::AFTER),
                            -1);
              }),
              "[ERROR][QOR](Output)(60)MeasureOffsetForCursor Index out of bounds.\n");
}

TEST_F(QORPaintMeasure, GetAdvanceWidthsWritesAdvanceOfEachUnit) {
    // The values of -1 show that each entry is really written, including the 0 for the accent.
    float widths[3] = {-1, -1, -1};
    EXPECT_FLOAT_EQ(paint_.GetAdvanceWidths(u"a\u0301b", widths, LTR), 2 * letterWidth_);
    EXPECT_THAT(widths, testing::ElementsAre(letterWidth_, 0, letterWidth_));
}

// BreakText handles an empty text before it asks for widths, so it returns 0 without this message.
TEST_F(QORPaintMeasure, GetAdvanceWidthsRefusesEmptyText) {
    float widths[1];
    EXPECT_EQ(CaptureLog([&] { EXPECT_EQ(paint_.GetAdvanceWidths(u"", widths, LTR), -1); }),
              "[ERROR][QOR](Output)(60)QORPaint : text length is 0\n");
}

TEST_F(QORPaintMeasure, BreakTextCountsFittingUnits) {
    struct Case {
        const char16_t* text;
        float maxLetters;         // the maximum width, in letters
        int forwards, backwards;  // the expected number of units
    };
    // U+0301 is an accent on the letter before it, and has no width.
    const Case cases[] = {
        {u"", 9, 0, 0},
        {u"abcd", 2.5f, 2, 2},
        {u"abcd", 9, 4, 4},
        {u"abcd", 0.5f, 0, 0},
        {u"abcd", -1, 0, 0},
        {u"ba\u0301", 0.5f, 0, 0},
        {u"ba\u0301", 1.5f, 1, 2},
        {u"a\u0301b", 1.5f, 2, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        // The longest text has 4 units, and BreakText fills in a width for each.
        float widths[4];
        // The limits stay at least half a letter away from any possible sum, so rounding cannot
        // change the counts.
        const float width = c.maxLetters * letterWidth_;
        EXPECT_EQ(paint_.BreakText(c.text, /*forwards=*/true, width, widths, LTR), c.forwards);
        EXPECT_EQ(paint_.BreakText(c.text, /*forwards=*/false, width, widths, LTR), c.backwards);
    }
}

TEST_F(QORPaintMeasure, TextBoundsAndMetricsMatchOutline) {
    QORPathSkia outline;
    paint_.GetTextPath(u"gA", /*x=*/0, /*y=*/0, &outline);
    Rect exact;
    outline.ComputeTightBounds(exact);
    // Hinting and soft edges may add up to 2 pixels.
    const RectT<int> bounds = paint_.GetTextBounds(u"gA");
    EXPECT_NEAR(bounds.x, exact.x, 2);
    EXPECT_NEAR(bounds.y, exact.y, 2);
    EXPECT_NEAR(bounds.x + bounds.width, exact.x + exact.width, 2);
    EXPECT_NEAR(bounds.y + bounds.height, exact.y + exact.height, 2);

    const QORPaint::FontMetrics metrics = paint_.GetFontMetrics();
    // Y grows downwards from the baseline, so a smaller ascent lies higher. The letter `A` rises
    // above the baseline and `g` reaches below it, which tests both ends.
    EXPECT_LT(metrics.ascent, exact.y);
    EXPECT_GT(metrics.descent, exact.y + exact.height);
}

TEST_F(QORPaintMeasure, TextWithoutFontsHasNoSize) {
    const Font none;
    paint_.SetFont(&none);
    // The range is valid, so the result is a width of 0 and not the -1 of an error.
    EXPECT_EQ(paint_.MeasureText(u"abcd", LTR), 0);
    EXPECT_EQ(paint_.GetTextBounds(u"abcd"), RectT<int>());
    EXPECT_EQ(paint_.GetFontMetrics().top, 0);
}

}  // namespace
}  // namespace KIVO::QOR
