#include "qor/text/host/simple_text_layout.h"

#include <array>

#include "gmock/gmock.h"
#include "qor/text/lines/test_cells.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "testing/box_paint.h"
#include "testing/capture_log.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using namespace Testing;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using Runs = std::vector<std::array<int, 3>>;  // start, length, level

constexpr Layout::Box BOX = {10, 20, 510, 320};  // 500 wide, 300 high
constexpr int WHOLE_LINE = Directions::WHOLE_LINE;
constexpr uint8_t BIDI_RTL = 1;
/// In a width of 4.5 cells, the lines are "aaa\t", "bb \n" and "c". They begin at the offsets 0, 4
/// and 8.
constexpr wchar_t THREE_LINES[] = L"aaa\tbb \nc";
constexpr int LINE_SPACING = 10;

QORPaint MakeSpacedPaint() {
    QORPaint paint = MakeMultilineCellPaint();
    paint.SetLineHeightOffset(LINE_SPACING);
    return paint;
}

Layout::Box BoxOf(float cells) {
    return {0, 0, static_cast<int>(Cells(cells)), 300};
}

Runs RunsOf(const Directions& directions) {
    Runs runs;
    for (size_t i = 0; i < directions.GetRunCount(); ++i) {
        runs.push_back(
            {directions.GetRunStart(i), directions.GetRunLength(i), directions.GetRunLevel(i)});
    }
    return runs;
}

TEST(SimpleTextLayout, MeasuresEachLine) {
    const QORPaint paint = MakeSpacedPaint();
    const SimpleTextLayout layout(THREE_LINES, paint, BOX, Cells(4.5f));
    const QORPaint::FontMetrics font = paint.GetFontMetrics();
    const float step = FontHeight(paint) + LINE_SPACING;

    EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(L"aaa\t", L"bb \n", L"c"));
    EXPECT_EQ(layout.GetHeight(), static_cast<int>(3 * step - LINE_SPACING));
    EXPECT_EQ(layout.GetWidth(), static_cast<int>(Cells(4.5f)));
    EXPECT_EQ(layout.GetTop(1), static_cast<int>(step));
    EXPECT_EQ(layout.GetBottom(0), layout.GetTop(1));
    EXPECT_EQ(layout.GetBaseline(1), static_cast<int>(step - font.top));
    EXPECT_EQ(layout.GetDescent(1), font.descent + LINE_SPACING);
    EXPECT_EQ(layout.GetDescent(2), font.descent);
    EXPECT_EQ(layout.GetLimitWidth(1), Cells(3));  // with the space at the end
    EXPECT_EQ(layout.GetTextWidth(1), Cells(2));
    EXPECT_EQ(layout.GetLineEnd(1), Cells(2));
    EXPECT_EQ(layout.CalculateTextWidth(L"a\nb\tb\ncc", paint), Cells(3));
}

TEST(SimpleTextLayout, FindsLineOfCharacter) {
    const SimpleTextLayout layout(THREE_LINES, MakeSpacedPaint(), BOX, Cells(4.5f));
    EXPECT_EQ(layout.GetLineIndexByCharIndex(3), 0);
    EXPECT_EQ(layout.GetLineIndexByCharIndex(4), 1);
    EXPECT_EQ(layout.GetLineIndexByCharIndex(9), -1);  // beyond the text
}

TEST(SimpleTextLayout, FindsLineAtHeight) {
    const SimpleTextLayout layout(THREE_LINES, MakeSpacedPaint(), BOX, Cells(4.5f));
    EXPECT_EQ(layout.GetLineIndexByCoordinate(-1), 0);
    EXPECT_EQ(layout.GetLineIndexByCoordinate(layout.GetTop(1)), 1);
    EXPECT_EQ(layout.GetLineIndexByCoordinate(9999), 2);
}

TEST(SimpleTextLayout, FindsCharacterInLine) {
    const SimpleTextLayout layout(THREE_LINES, MakeSpacedPaint(), BOX, Cells(4.5f));
    EXPECT_EQ(layout.GetCharIndexByCoordinate(/*line=*/1, Cells(1.9f)), 5);  // the second "b"
    EXPECT_EQ(layout.GetCharIndexByCoordinate(/*line=*/0, 9999), 5);  // the line's end plus 1
}

TEST(SimpleTextLayout, FindsPlaceOfCharacter) {
    const QORPaint paint = MakeSpacedPaint();
    const SimpleTextLayout layout(THREE_LINES, paint, BOX, Cells(4.5f));
    EXPECT_FLOAT_EQ(layout.GetCoordinateForVertical(5),  // the baseline of line 1
                    FontHeight(paint) + LINE_SPACING - paint.GetFontMetrics().top);
    EXPECT_EQ(layout.GetCoordinateInMainDir(6), Cells(2));  // after "bb"
    EXPECT_EQ(layout.GetCoordinateInMainDir(10), 0);        // beyond the text
}

TEST(SimpleTextLayout, LineAfterTheLastIsValidButEmpty) {
    const SimpleTextLayout layout(THREE_LINES, MakeSpacedPaint(), BOX, Cells(4.5f));
    EXPECT_EQ(layout.GetBeginCharIndex(3), 9);
    EXPECT_EQ(layout.GetTextWidth(3), -1);
    EXPECT_EQ(layout.GetLineStart(3), -1);
    EXPECT_EQ(layout.GetBeginCharIndex(4), -1);
    EXPECT_EQ(layout.GetAscent(4), 0);
}

TEST(SimpleTextLayout, CarriageReturnBeforeLineFeedHasNoWidth) {
    QORPaint paint = MakeMultilineCellPaint();
    paint.SetFont(nullptr);  // the default font has a glyph for the carriage return
    const SimpleTextLayout layout(L"aa\r\nb", paint, BOX, 500);
    EXPECT_EQ(layout.GetLimitWidth(0), paint.MeasureText(u"aa", /*rtl=*/false));
    EXPECT_EQ(layout.GetEndCharIndex(0), 4);
}

TEST(SimpleTextLayout, EmptyTextDisplaysNoLineButLineZeroIsValid) {
    const SimpleTextLayout layout(L"", MakeMultilineCellPaint(), BOX, 100);
    EXPECT_EQ(layout.GetLineCount(), 0u);
    EXPECT_EQ(layout.GetHeight(), 0);
    EXPECT_EQ(layout.GetWidth(), 0);
    EXPECT_TRUE(layout.IsValidLineNum(0));
    EXPECT_EQ(layout.GetBaseline(0), -1);
    EXPECT_THAT(CaptureLog([&] { layout.GetLineDirections(0); }),
                HasSubstr("RichTextLayoutEx::GetLineDirections Error: Out of range"));
}

TEST(SimpleTextLayout, SingleLineIsShortenedToTheBox) {
    QORPaint paint = MakeCellPaint();
    paint.SetTruncationMode(QORPaint::TRUNCATE_START);
    // The width at which lines are broken does not matter for a single line.
    const SimpleTextLayout layout(L"hello world", paint, BoxOf(5.5f), /*width=*/1);
    EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(L"…orld"));
    EXPECT_EQ(layout.GetLineEnd(0), Cells(5));
}

TEST(SimpleTextLayout, LastOfSeveralLinesIsShortenedOnlyAtItsEnd) {
    QORPaint paint = MakeMultilineCellPaint();
    paint.SetTruncationMode(QORPaint::TRUNCATE_START);
    paint.SetMaxLines(2);
    const std::wstring text = L"aaaa bb cccc dddd";
    EXPECT_THAT(TextsOf(SimpleTextLayout(text, paint, BoxOf(5.5f), Cells(5.5f)).GetTextInfo()),
                ElementsAre(L"aaaa ", L"bb "));

    paint.SetTruncationMode(QORPaint::TRUNCATE_END);
    const SimpleTextLayout cut(text, paint, BoxOf(5.5f), Cells(5.5f));
    EXPECT_THAT(TextsOf(cut.GetTextInfo()), ElementsAre(L"aaaa ", L"bb c…"));
    EXPECT_EQ(cut.GetHeight(), static_cast<int>(2 * FontHeight(paint)));
    EXPECT_EQ(cut.GetLineIndexByCharIndex(15), 1);  // a hidden letter counts to the last line
}

TEST(SimpleTextLayout, DrawsAlignedTextAndMovedHighlight) {
    QORPaint paint = MakeBoxPaint();
    paint.SetTextAlignment(QORPaint::ALIGN_RIGHT | QORPaint::ALIGN_VERTICAL_CENTER);
    const SimpleTextLayout layout(L"AA", paint, BOX, 500);
    // Each A is drawn as a box 40 wide, and takes 50. The text ends at the right edge, 500.
    EXPECT_EQ(layout.GetLineStart(0), 400);
    const int baseline = layout.GetBaseline(0);
    EXPECT_NEAR(baseline, 150 - FontHeight(paint) / 2 - paint.GetFontMetrics().top, 1);

    Raster raster(500, 300);
    CanvasHolder canvas(&raster.GetCanvas());
    QORPathSkia path;
    path.SetSkiaPath(SkPath::Rect(SkRect::MakeWH(9, 9)));
    layout.DrawHighlight(&canvas, &path, paint, /*dy=*/50);
    layout.DrawText(&canvas);
    EXPECT_EQ(raster.At(4, 54), SK_ColorBLACK);                    // in the highlight
    EXPECT_EQ(raster.At(425, baseline - 2), SK_ColorBLACK);        // in the first box
    EXPECT_EQ(raster.At(425, baseline + 3), SK_ColorTRANSPARENT);  // below it
    EXPECT_EQ(raster.At(375, baseline - 2), SK_ColorTRANSPARENT);  // to its left
    EXPECT_THAT(CaptureLog([&] { layout.DrawHighlight(&canvas, /*path=*/nullptr, paint, 0); }),
                HasSubstr("SimpleTextLayout:DrawHighlight highlightPath is NULL"));
}

TEST(SimpleTextLayout, LineOfTwoDirectionsHasSeveralRuns) {
    const SimpleTextLayout mixed(L"ab\nc אב d", MakeMultilineCellPaint(), BOX, 500);
    EXPECT_TRUE(mixed.IsLayoutRtl());  // despite its name: the text has two directions
    EXPECT_EQ(RunsOf(mixed.GetLineDirections(0)), (Runs{{0, WHOLE_LINE, 0}}));
    // The last run ends with the text, not with the line feed that was added to it.
    EXPECT_EQ(RunsOf(mixed.GetLineDirections(1)), (Runs{{0, 2, 0}, {2, 2, 1}, {4, 2, 0}}));
}

TEST(SimpleTextLayout, SpacesAtLineEndGetDirectionOfParagraph) {
    QORPaint paint = MakeMultilineCellPaint();
    paint.SetBidiFlags(BIDI_RTL);
    EXPECT_EQ(RunsOf(SimpleTextLayout(L"ab  ", paint, BOX, 500).GetLineDirections(0)),
              (Runs{{0, 2, 0}, {2, 2, 1}}));
}

TEST(SimpleTextLayout, HebrewLineHasOneRunFromRightToLeft) {
    QORPaint paint = MakeMultilineCellPaint();
    paint.SetBidiFlags(BIDI_RTL);
    const SimpleTextLayout hebrew(L"אב\nגדה", paint, BOX, 500);
    EXPECT_FALSE(hebrew.IsLayoutRtl());  // the text has only one direction
    EXPECT_EQ(RunsOf(hebrew.GetLineDirections(1)), (Runs{{0, WHOLE_LINE, 1}}));
    EXPECT_NEAR(hebrew.GetCoordinateInMainDir(0), paint.MeasureText(u"אב", /*rtl=*/true), 1);
}

TEST(SimpleTextLayout, HostsExpectSomeCursorsOneCharacterBefore) {
    const QORPaint paint = MakeCellPaint();
    const SimpleTextLayout layout(L"abאבג d", paint, BOX, 500);
    // Where the Hebrew run begins, and at the last character of the line.
    EXPECT_EQ(layout.GetCoordinateInMainDir(2), Cells(1));
    EXPECT_NEAR(layout.GetCoordinateInSecondDir(6), paint.MeasureText(u"abאבג", /*rtl=*/false), 1);
    // These cursors are where they belong.
    EXPECT_NEAR(layout.GetCoordinateInSecondDir(2), paint.MeasureText(u"abאבג", /*rtl=*/false), 1);
    EXPECT_NEAR(layout.GetCoordinateInMainDir(3), paint.MeasureText(u"abבג", /*rtl=*/false), 1);
    EXPECT_NEAR(layout.GetCoordinateInMainDir(6), paint.MeasureText(u"abאבג ", /*rtl=*/false), 1);
}

TEST(SimpleTextLayout, TapsAndCursorsMatchTheDrawnLetters) {
    struct Case {
        uint8_t bidiFlags;
        std::wstring text;
        std::vector<int> lettersFromLeft;  // their offsets in the text
        std::vector<int> cursors;  // for each offset, how many letters stand left of its cursor
    };
    QORPaint paint = MakeCellPaint();
    for (const Case& c : {
             Case{0,
                  L"ab אב 12 גד",
                  {0, 1, 2, 10, 9, 8, 6, 7, 5, 4, 3},
                  {0, 1, 2, 11, 10, 9, 6, 7, 6, 5, 4}},
             {BIDI_RTL, L"ab אב!", {5, 4, 3, 2, 0, 1}, {4, 5, 4, 3, 2, 1}},
         }) {
        paint.SetBidiFlags(c.bidiFlags);
        const SimpleTextLayout layout(c.text, paint, BOX, 500);
        std::vector<float> edges{0};
        for (const int letter : c.lettersFromLeft) {
            const float width = paint.MeasureText(c.text.substr(letter, 1), /*rtl=*/false);
            EXPECT_EQ(layout.GetCharIndexByCoordinate(0, edges.back() + width / 2), letter);
            edges.push_back(edges.back() + width);
        }
        for (size_t i = 0; i < c.cursors.size(); ++i) {
            EXPECT_NEAR(layout.CalcCoordinateH(0, static_cast<int>(i)), edges[c.cursors[i]], 0.1)
                << c.text << i;
        }
    }
}

TEST(SimpleTextLayout, WrappedLineKeepsTheDirectionOfItsParagraph) {
    QORPaint paint = MakeMultilineCellPaint();
    const float width = paint.MeasureText(u"abc אב", /*rtl=*/false) + 1;
    const SimpleTextLayout layout(L"אבגדהו abc אב\nab אב", paint, BOX, width);
    ASSERT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(L"אבגדהו ", L"abc אב\n", L"ab אב"));
    // Offset 7 is the "a" of line 1. That line runs right to left, so "abc" stands to the right of
    // the Hebrew word. Offset 14 is the first letter of line 2, which runs left to right.
    EXPECT_NEAR(layout.CalcCoordinateH(1, 7), paint.MeasureText(u"אב ", /*rtl=*/true), 1);
    EXPECT_EQ(layout.CalcCoordinateH(2, 14), 0);

    // Compare the picture with one of lines that are drawn in the directions of their paragraphs.
    Raster drawn(500, 100);
    CanvasHolder canvas(&drawn.GetCanvas());
    layout.DrawText(&canvas);
    Raster expected(500, 100);
    CanvasHolder expectedCanvas(&expected.GetCanvas());
    for (const TextLine& line : layout.GetTextInfo().GetLines()) {
        paint.SetBidiFlags(line.text.starts_with(L"ab ") ? 0 : BIDI_RTL);
        expectedCanvas.DrawText(paint, line.text, line.x, line.y, /*decoration=*/nullptr);
    }
    int different = 0;
    for (int i = 0; i < 500 * 100; ++i) {
        different += drawn.At(i % 500, i / 500) != expected.At(i % 500, i / 500);
    }
    EXPECT_EQ(different, 0);
}

}  // namespace
}  // namespace KIVO::QOR
