#include "qor/text/label/text_layout.h"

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

/// Returns a layout that is built and placed in a box, `cells` wide and 200 pixels high.
TextLayout Placed(const std::wstring& text, const QORPaint& paint, float cells, bool rtl = false) {
    TextLayout layout(text, paint, Cells(cells), rtl, /*includeFontPadding=*/true);
    layout.CollectParaInfo(text, paint, Cells(cells), 200);
    return layout;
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
        {L"abc\U0001F600de", QORPaint::TRUNCATE_START, 3.5f, L"…de"},
        {L"ab\U0001F600cde", QORPaint::TRUNCATE_END, 3.5f, L"ab…"},
    };
    for (const auto& [text, mode, cells, shown] : cases) {
        QORPaint paint = MakeCellPaint();
        paint.SetTruncationMode(mode);
        const TextLayout layout = Placed(text, paint, cells);
        EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(shown));
        EXPECT_EQ(layout.GetDisplayWidth(), paint.MeasureText(shown, false));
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

    // The last visible line shows nothing from behind its line feed.
    EXPECT_THAT(TextsOf(Placed(L"a\nb\nc\nd", paint, 9).GetTextInfo()), ElementsAre(L"a\n", L"b…"));
    EXPECT_THAT(TextsOf(Placed(L"a\n\nc", paint, 9).GetTextInfo()), ElementsAre(L"a\n", L"…"));
}

TEST(TextLayout, TabCountsAsSpaceAndFinalLineFeedOpensALine) {
    const TextLayout layout = Placed(L"a\tb\n", MakeMultilineCellPaint(), 1.5f);
    EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(L"a\t", L"b\n", L""));
    EXPECT_EQ(layout.Measure(0, 99), Cells(3));
}

TEST(TextLayout, EmptyTextIsOneLineHigh) {
    const QORPaint paint;
    const TextLayout layout(L"", paint, 0, /*rtl=*/false, /*includeFontPadding=*/true);
    EXPECT_EQ(layout.GetHeight(), FontHeight(paint));
    EXPECT_EQ(layout.GetWidth(), 0);
    EXPECT_EQ(layout.GetMaxLineCount(), 0u);
    EXPECT_EQ(layout.GetCursorCoordsByPosition(0, paint, 9, 9).x, 0);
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
    EXPECT_EQ(layout.GetCharWidthAt(0), paint.MeasureText(u"\U0001F600", false));
    EXPECT_EQ(layout.GetLineBreakOffset(0), 3);
    EXPECT_FALSE(layout.NeedUpdate(L"\U0001F600a", paint, 99, /*rtl=*/false));
}

TEST(TextLayout, NeedsUpdateOnlyIfItsLinesMayChange) {
    const QORPaint single = MakeCellPaint();
    const QORPaint multiple = MakeMultilineCellPaint();
    TextLayout layout(L"aa bb", single, Cells(9), /*rtl=*/false, /*includeFontPadding=*/false);
    EXPECT_EQ(layout.GetDisplayBaseLine(), -single.GetFontMetrics().ascent);
    EXPECT_FALSE(layout.NeedUpdate(L"aa bb", single, 1, /*rtl=*/false));
    EXPECT_TRUE(layout.NeedUpdate(L"aa bc", single, Cells(9), /*rtl=*/false));
    EXPECT_TRUE(layout.NeedUpdate(L"aa bb", single, Cells(9), /*rtl=*/true));

    layout.Build(L"aa bb", multiple, Cells(9), /*rtl=*/false, /*includeFontPadding=*/false);
    EXPECT_FALSE(layout.NeedUpdate(L"aa bb", multiple, Cells(5), /*rtl=*/false));
    layout.Build(L"aa bb", multiple, Cells(4), /*rtl=*/false, /*includeFontPadding=*/false);
    EXPECT_EQ(layout.GetLineCount(), 2u);
    EXPECT_EQ(layout.GetDisplayBaseLine(), -single.GetFontMetrics().top);
    EXPECT_TRUE(layout.NeedUpdate(L"aa bb", multiple, Cells(4.5f), /*rtl=*/false));
}

TEST(TextLayout, LinesAreAlignedUnlessTheyScroll) {
    QORPaint paint = MakeMultilineCellPaint();
    paint.SetPosition({3, 4});
    paint.SetTextAlignment(QORPaint::ALIGN_HORIZONTAL_CENTER | QORPaint::ALIGN_BOTTOM);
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
        const Vector2<float> top = layout.GetCursorCoordsByPosition(position, paint, 0, 0);
        EXPECT_EQ(top.x, Cells(position < 3 ? position : position - 3));
        EXPECT_EQ(top.y, position < 3 ? 0 : height);
        EXPECT_EQ(layout.FindCursorPosition(paint, top.x + 2, top.y), position);
    }
    EXPECT_EQ(layout.FindCursorPosition(paint, 999, -5), 2u);
    EXPECT_EQ(layout.FindCursorPosition(paint, 999, 999), 6u);

    const TextLayout mirrored = Placed(L"abc", paint, 9, /*rtl=*/true);
    for (uint32_t position = 0; position <= 3; ++position) {
        EXPECT_EQ(mirrored.GetCursorCoordsByPosition(position, paint, 0, 0).x, Cells(3 - position));
        EXPECT_EQ(mirrored.FindCursorPosition(paint, Cells(3 - position), 0), position);
    }
}

TEST(TextLayout, PointFindsACursorOnTheSameLine) {
    const QORPaint paint = MakeMultilineCellPaint();
    for (const bool rtl : {false, true}) {
        for (const wchar_t* text : {L"aaaa bb cc", L"abcdefgh", L"ab\ncde\nf"}) {
            const TextLayout layout = Placed(text, paint, 5.5f, rtl);
            for (uint32_t position = 0; position <= std::wcslen(text); ++position) {
                const Vector2<float> top = layout.GetCursorCoordsByPosition(position, paint, 0, 0);
                EXPECT_EQ(layout.FindCursorPosition(paint, top.x, top.y), position) << text << rtl;
                for (const float beside : {-999, 999}) {
                    const uint32_t end = layout.FindCursorPosition(paint, beside, top.y);
                    EXPECT_EQ(layout.GetCursorCoordsByPosition(end, paint, 0, 0).y, top.y)
                        << text << rtl << position << beside;
                }
            }
        }
    }
    // Behind a line that ends with an emoji, the cursor stays before both units of it.
    const TextLayout pair = Placed(L"abc\U0001F600defgh", paint, 5.5f);
    ASSERT_EQ(pair.GetLineBreakOffset(0), 5);
    EXPECT_EQ(pair.FindCursorPosition(paint, 999, 0), 3u);

    const TextLayout mirrored = Placed(L"a\U0001F600bc", paint, 9, /*rtl=*/true);
    for (const uint32_t position : {0, 1, 3, 4, 5}) {
        const float x = mirrored.GetCursorCoordsByPosition(position, paint, 0, 0).x;
        EXPECT_EQ(mirrored.FindCursorPosition(paint, x, 0), position);
    }
}

TEST(TextLayout, ScrollOffsetBringsTheCursorJustIntoView) {
    QORPaint paint = MakeBoxPaint();
    TextLayout layout(L"AAAA", paint, 120, /*rtl=*/false, /*includeFontPadding=*/true);  // 200 wide
    layout.CollectParaInfo(L"AAAA", paint, 120, 100);
    // The arguments are the x and the width of the cursor, and the width of the view.
    EXPECT_EQ(layout.CalculateHorizontalScrollForCursor(150, 2, 201), 0);
    EXPECT_EQ(layout.CalculateHorizontalScrollForCursor(100, 2, 120), 0);
    EXPECT_EQ(layout.CalculateHorizontalScrollForCursor(150, 2, 120), 32);
    EXPECT_EQ(layout.CalculateVerticalScrollForCursor(30, 20, 40), 10);

    // The text now reaches from -150 to 50.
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
        EXPECT_EQ(host.At(25, baseline - 5), SK_ColorRED);
        EXPECT_EQ(host.At(9, baseline - 5) == SK_ColorBLUE, line == 1);
        EXPECT_NE(host.At(19, baseline - 5), SK_ColorBLUE);
        EXPECT_EQ(host.At(29, baseline - 5) == SK_ColorBLUE, line == 0);
    }

    layout.SetSelectText(0, 1, {}, &layer);
    EXPECT_EQ(layer.GetTextInfo().GetLine(1).decoration, nullptr);
    TextLayout mirrored(L"AAAAAA", paint, 35, /*rtl=*/true, /*includeFontPadding=*/true);
    mirrored.PrepareToDraw(&layer);
    mirrored.SetSelectText(0, 1, {}, &layer);
    EXPECT_EQ(layer.GetTextInfo().GetLine(0).decoration->x, 20);
}

}  // namespace
}  // namespace KIVO::QOR
