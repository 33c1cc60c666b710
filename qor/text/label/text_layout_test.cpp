#include "qor/text/label/text_layout.h"

#include <cwchar>

#include "gmock/gmock.h"
#include "qor/text/lines/test_cells.h"
#include "qor/text/ui_text_layer.h"
#include "testing/box_paint.h"
#include "testing/capture_log.h"
#include "testing/window_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace Testing;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

/// Returns a layout that is built and placed in a box, `cells` wide and 200 pixels high. With
/// MakeCellPaint, each letter is one cell wide.
TextLayout Placed(const std::wstring& text, const QORPaint& paint, float cells, bool rtl = false) {
    TextLayout layout(text, paint, Cells(cells), rtl, /*includeFontPadding=*/true);
    layout.CollectParaInfo(text, paint, Cells(cells), 200);
    return layout;
}

/// Returns the top of the cursor in a layout that has lines. The size of the box is not used then.
Vector2<float> CursorAt(const TextLayout& layout, uint32_t position, const QORPaint& paint) {
    return layout.GetCursorCoordsByPosition(position, paint, /*width=*/0, /*height=*/0);
}

TEST(TextLayout, SingleLineIsShortenedAsThePaintSays) {
    const struct {
        const wchar_t* text;
        uint32_t mode;
        float cells;
        const wchar_t* shown;
    } cases[] = {
        {L"hello world", QORPaint::TRUNCATE_END, 8.5f, L"hello w…"},
        {L"hello world", QORPaint::TRUNCATE_END, 7.5f, L"hello…"},  // without the space
        {L"hello world", QORPaint::TRUNCATE_START, 7.5f, L"…world"},
        {L"hello world", QORPaint::TRUNCATE_MIDDLE, 8.5f, L"hell…rld"},
        {L"hello world", QORPaint::TRUNCATE_END, 1.5f, L"hello world"},  // no room for a letter
        {L"hello world", QORPaint::TRUNCATE_END, 11.5f, L"hello world"},
        {L"hello world", QORPaint::TRUNCATE_NONE, 5, L"hello world"},
        {L"hello world", QORPaint::MARQUEE, 5, L"hello world"},
        // An emoji is shown or hidden as a whole.
        {L"abc\U0001F600de", QORPaint::TRUNCATE_START, 3.5f, L"…de"},
        {L"ab\U0001F600cde", QORPaint::TRUNCATE_END, 3.5f, L"ab…"},
    };
    for (const auto& [text, mode, cells, shown] : cases) {
        QORPaint paint = MakeCellPaint();
        paint.SetTruncationMode(mode);
        const TextLayout layout = Placed(text, paint, cells);
        EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(shown));
        EXPECT_EQ(layout.GetDisplayWidth(), paint.MeasureText(shown, /*rtl=*/false));
    }
}

TEST(TextLayout, LinesBeyondTheMaximumAreMeasuredButNotShown) {
    QORPaint paint = MakeMultilineCellPaint();
    paint.SetMaxLines(2);
    paint.SetTruncationMode(QORPaint::TRUNCATE_END);
    paint.SetLineHeightCoefficient(1.5f);
    paint.SetLineHeightOffset(3);
    const TextLayout layout = Placed(L"aaaa bb cccc dddd", paint, 5.5f);
    const float height = FontHeight(paint);
    const float spacing = height / 2 + 3;

    EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(L"aaaa ", L"bb c…"));
    EXPECT_EQ(layout.GetLineCount(), 2u);
    EXPECT_EQ(layout.GetMaxLineCount(), 4u);
    EXPECT_EQ(layout.GetWidth(), Cells(5.5f));
    EXPECT_FLOAT_EQ(layout.GetHeight(), 2 * height + spacing);
    EXPECT_FLOAT_EQ(layout.GetMaxHeight(), 4 * height + 3 * spacing);
    EXPECT_EQ(layout.GetLineBaseline(1),
              static_cast<int>(height + spacing + layout.GetDisplayBaseLine()));
    EXPECT_EQ(layout.GetLineBaseline(2), -1);
}

TEST(TextLayout, LastVisibleLineShowsNothingBehindItsLineFeed) {
    QORPaint paint = MakeMultilineCellPaint();
    paint.SetMaxLines(2);
    paint.SetTruncationMode(QORPaint::TRUNCATE_END);
    EXPECT_THAT(TextsOf(Placed(L"a\nb\nc\nd", paint, 9).GetTextInfo()), ElementsAre(L"a\n", L"b…"));
    EXPECT_THAT(TextsOf(Placed(L"a\n\nc", paint, 9).GetTextInfo()), ElementsAre(L"a\n", L"…"));
}

TEST(TextLayout, TabCountsAsSpaceAndFinalLineFeedOpensALine) {
    const TextLayout layout = Placed(L"a\tb\n", MakeMultilineCellPaint(), 1.5f);
    EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(L"a\t", L"b\n", L""));
    EXPECT_EQ(layout.Measure(0, 99), Cells(3));  // "a", the tab and "b"
}

TEST(TextLayout, EmptyTextIsOneLineHigh) {
    const QORPaint paint;
    const TextLayout layout(L"", paint, 0, /*rtl=*/false, /*includeFontPadding=*/true);
    EXPECT_EQ(layout.GetHeight(), FontHeight(paint));
    EXPECT_EQ(layout.GetWidth(), 0);
    EXPECT_EQ(layout.GetMaxLineCount(), 0u);
    EXPECT_EQ(layout.GetCursorCoordsByPosition(0, paint, /*width=*/9, /*height=*/9).x, 0);
}

TEST(TextLayout, QueriesWithoutDrawnLinesAreLogged) {
    const QORPaint paint;
    const TextLayout layout(L"", paint, 0, /*rtl=*/false, /*includeFontPadding=*/true);
    const std::string log = CaptureLog([&] {
        EXPECT_EQ(layout.GetDisplayWidth(), 0);
        EXPECT_EQ(layout.FindCursorPosition(paint, 5, 5), 0u);
        EXPECT_EQ(layout.CalculateHorizontalScrollForCursor(5, 1, 1), 0);
    });
    EXPECT_THAT(log, HasSubstr("GetDisplayWidth: text is empty or has not prepared to draw."));
    EXPECT_THAT(log, HasSubstr("FindCursorPosition: text is empty or has not prepared to draw."));
    EXPECT_THAT(log, HasSubstr("only single line text supports horizontal scrolling."));
}

TEST(TextLayout, EmojiIsMeasuredAsOneLetter) {
    const QORPaint paint = MakeCellPaint();
    const TextLayout layout(L"\U0001F600a", paint, 99, /*rtl=*/false, /*includeFontPadding=*/true);
    EXPECT_EQ(layout.GetCharWidthAt(0), paint.MeasureText(u"\U0001F600", /*rtl=*/false));
    EXPECT_EQ(layout.GetLineBreakOffset(0), 3);  // the emoji takes two UTF-16 units
    EXPECT_FALSE(layout.NeedUpdate(L"\U0001F600a", paint, 99, /*rtl=*/false));
}

TEST(TextLayout, NeedsUpdateOnlyIfItsLinesMayChange) {
    const QORPaint single = MakeCellPaint();
    const QORPaint multiple = MakeMultilineCellPaint();
    TextLayout layout(L"aa bb", single, Cells(9), /*rtl=*/false, /*includeFontPadding=*/false);
    EXPECT_FALSE(layout.NeedUpdate(L"aa bb", single, 1, /*rtl=*/false));
    EXPECT_TRUE(layout.NeedUpdate(L"aa bc", single, Cells(9), /*rtl=*/false));
    EXPECT_TRUE(layout.NeedUpdate(L"aa bb", single, Cells(9), /*rtl=*/true));

    // The text, which is 5 cells wide, stays on one line.
    layout.Build(L"aa bb", multiple, Cells(9), /*rtl=*/false, /*includeFontPadding=*/false);
    EXPECT_FALSE(layout.NeedUpdate(L"aa bb", multiple, Cells(5), /*rtl=*/false));

    // Two lines may always break elsewhere.
    layout.Build(L"aa bb", multiple, Cells(4), /*rtl=*/false, /*includeFontPadding=*/false);
    EXPECT_TRUE(layout.NeedUpdate(L"aa bb", multiple, Cells(4.5f), /*rtl=*/false));
}

TEST(TextLayout, OnlyASingleLineLeavesOutFontPadding) {
    const QORPaint single = MakeCellPaint();
    TextLayout layout(L"aa bb", single, Cells(9), /*rtl=*/false, /*includeFontPadding=*/false);
    EXPECT_EQ(layout.GetDisplayBaseLine(), -single.GetFontMetrics().ascent);

    const QORPaint multiple = MakeMultilineCellPaint();
    layout.Build(L"aa bb", multiple, Cells(4), /*rtl=*/false, /*includeFontPadding=*/false);
    EXPECT_EQ(layout.GetLineCount(), 2u);
    EXPECT_EQ(layout.GetDisplayBaseLine(), -multiple.GetFontMetrics().top);
}

TEST(TextLayout, LinesAreAlignedUnlessTheyScroll) {
    QORPaint paint = MakeMultilineCellPaint();
    paint.SetPosition({3, 4});
    paint.SetTextAlignment(QORPaint::ALIGN_HORIZONTAL_CENTER | QORPaint::ALIGN_BOTTOM);
    // The box is 10 cells wide and 200 pixels high. So "aa" has 4 cells on each side, and the last
    // line ends at 204.
    TextLayout layout = Placed(L"aa\nbbbb", paint, 10);
    EXPECT_FLOAT_EQ(layout.GetTextInfo().GetLine(0).x, 3 + Cells(4));
    EXPECT_FLOAT_EQ(layout.GetTextInfo().GetLine(1).top, 204 - FontHeight(paint));

    layout.SetScrollable(true);
    layout.CollectParaInfo(L"aa\nbbbb", paint, Cells(10), 200);
    EXPECT_EQ(layout.GetTextInfo().GetLine(0).top, 4);
}

TEST(TextLayout, TooWideLineShowsItsStart) {
    QORPaint paint = MakeCellPaint();
    paint.SetTextAlignment(QORPaint::ALIGN_RIGHT);
    paint.SetTruncationMode(QORPaint::MARQUEE);
    const TextLine latin = Placed(L"abcde", paint, 2).GetTextInfo().GetLine(0);
    EXPECT_EQ(latin.x, 0);
    EXPECT_FLOAT_EQ(latin.rightOverflow, Cells(3));

    const TextLine hebrew = Placed(L"שלום שלום", paint, 2).GetTextInfo().GetLine(0);
    EXPECT_FLOAT_EQ(hebrew.leftOverflow, hebrew.width - Cells(2));
    EXPECT_FLOAT_EQ(hebrew.x, -hebrew.leftOverflow);
}

TEST(TextLayout, CursorIsFoundAtItsOwnCoordinates) {
    const QORPaint paint = MakeMultilineCellPaint();
    const float height = FontHeight(paint);
    const TextLayout layout = Placed(L"ab\ncde", paint, 9);
    // Offset 3 begins the second line.
    for (uint32_t position = 0; position <= 6; ++position) {
        const Vector2<float> top = CursorAt(layout, position, paint);
        EXPECT_EQ(top.x, Cells(position < 3 ? position : position - 3));
        EXPECT_EQ(top.y, position < 3 ? 0 : height);
        // A point two pixels to the right of a cursor still finds it.
        EXPECT_EQ(layout.FindCursorPosition(paint, top.x + 2, top.y), position);
    }
}

TEST(TextLayout, PointOutsideTheTextFindsTheEndOfTheNearestLine) {
    const QORPaint paint = MakeMultilineCellPaint();
    const TextLayout layout = Placed(L"ab\ncde", paint, 9);
    EXPECT_EQ(layout.FindCursorPosition(paint, 999, -5), 2u);
    EXPECT_EQ(layout.FindCursorPosition(paint, 999, 999), 6u);
}

TEST(TextLayout, CursorStartsOnTheRightInAMirroredText) {
    const QORPaint paint = MakeMultilineCellPaint();
    const TextLayout mirrored = Placed(L"abc", paint, 9, /*rtl=*/true);
    for (uint32_t position = 0; position <= 3; ++position) {
        EXPECT_EQ(CursorAt(mirrored, position, paint).x, Cells(3 - position));
        EXPECT_EQ(mirrored.FindCursorPosition(paint, Cells(3 - position), 0), position);
    }
}

TEST(TextLayout, PointFindsACursorOnTheSameLine) {
    const QORPaint paint = MakeMultilineCellPaint();
    for (const bool rtl : {false, true}) {
        for (const wchar_t* text : {L"aaaa bb cc", L"abcdefgh", L"ab\ncde\nf"}) {
            const TextLayout layout = Placed(text, paint, 5.5f, rtl);
            for (uint32_t position = 0; position <= std::wcslen(text); ++position) {
                const Vector2<float> top = CursorAt(layout, position, paint);
                EXPECT_EQ(layout.FindCursorPosition(paint, top.x, top.y), position) << text << rtl;
                // A point far beside the line finds an offset of the same line.
                for (const float beside : {-999, 999}) {
                    const uint32_t end = layout.FindCursorPosition(paint, beside, top.y);
                    EXPECT_EQ(CursorAt(layout, end, paint).y, top.y)
                        << text << rtl << position << beside;
                }
            }
        }
    }
}

TEST(TextLayout, PointNeverFindsACursorInsideAnEmoji) {
    const QORPaint paint = MakeMultilineCellPaint();
    // The emoji takes the offsets 3 and 4. Offset 5 begins the second line.
    const TextLayout layout = Placed(L"abc\U0001F600defgh", paint, 5.5f);
    ASSERT_EQ(layout.GetLineBreakOffset(0), 5);
    EXPECT_EQ(layout.FindCursorPosition(paint, 999, 0), 3u);

    // The emoji takes the offsets 1 and 2.
    const TextLayout mirrored = Placed(L"a\U0001F600bc", paint, 9, /*rtl=*/true);
    for (const uint32_t position : {0, 1, 3, 4, 5}) {
        const float x = CursorAt(mirrored, position, paint).x;
        EXPECT_EQ(mirrored.FindCursorPosition(paint, x, 0), position);
    }
}

TEST(TextLayout, ScrollOffsetBringsTheCursorJustIntoView) {
    QORPaint paint = MakeBoxPaint();
    TextLayout layout(L"AAAA", paint, 120, /*rtl=*/false, /*includeFontPadding=*/true);
    layout.CollectParaInfo(L"AAAA", paint, 120, 100);
    // The text is 200 wide. The arguments are where the cursor begins, its size, and the size of
    // the view.
    EXPECT_EQ(layout.CalculateHorizontalScrollForCursor(150, 2, 201), 0);
    EXPECT_EQ(layout.CalculateHorizontalScrollForCursor(100, 2, 120), 0);
    EXPECT_EQ(layout.CalculateHorizontalScrollForCursor(150, 2, 120), 32);
    EXPECT_EQ(layout.CalculateVerticalScrollForCursor(30, 20, 40), 10);

    // The text now reaches from -150 to 50. So a view of 120 begins at -70, or at a cursor before
    // that.
    paint.SetPosition({-150, 0});
    layout.CollectParaInfo(L"AAAA", paint, 120, 100);
    EXPECT_EQ(layout.CalculateHorizontalScrollForCursor(0, 2, 120), -70);
    EXPECT_EQ(layout.CalculateHorizontalScrollForCursor(-100, 2, 120), -100);
}

using TextLayoutInLayer = WindowFixture;

TEST_F(TextLayoutInLayer, LinesAndSelectionAppearInTheFrame) {
    QORPaint paint = MakeBoxPaint();
    paint.SetTextSize(20);
    paint.SetColor(SK_ColorRED);
    paint.SetMultipleLine(true);
    UITextLayer layer(&paint);
    layer.SetText(u"AAAAAA");
    layer.SetRect({0, 0, 35, 90});
    root_.AddChild(layer);
    layer.AddToScene();

    TextLayout layout(L"AAAAAA", paint, 35, /*rtl=*/false, /*includeFontPadding=*/true);
    layout.PrepareToDraw(&layer);
    layout.SetSelectText(2, 4, Colors::RgbColor::FromArgbInt(SK_ColorBLUE), &layer);
    Draw();
    // Each A is a box, 8 wide and 10 from the next, so a line has three. The selected ones are the
    // last of the first line and the first of the second. The pixels at 9, 19 and 29 lie between
    // boxes.
    for (const int line : {0, 1}) {
        const int baseline = layout.GetLineBaseline(line);
        EXPECT_EQ(received.At(25, baseline - 5), SK_ColorRED);
        EXPECT_EQ(received.At(9, baseline - 5) == SK_ColorBLUE, line == 1);
        EXPECT_NE(received.At(19, baseline - 5), SK_ColorBLUE);
        EXPECT_EQ(received.At(29, baseline - 5) == SK_ColorBLUE, line == 0);
    }

    // The next selection removes the colour from the second line.
    layout.SetSelectText(0, 1, /*color=*/{}, &layer);
    EXPECT_EQ(layer.GetTextInfo().GetLine(1).decoration, nullptr);

    // From right to left, the first letter of a line is the third box from the left.
    TextLayout mirrored(L"AAAAAA", paint, 35, /*rtl=*/true, /*includeFontPadding=*/true);
    mirrored.PrepareToDraw(&layer);
    mirrored.SetSelectText(0, 1, /*color=*/{}, &layer);
    EXPECT_EQ(layer.GetTextInfo().GetLine(0).decoration->x, 20);
}

}  // namespace
}  // namespace KIVO::QOR
