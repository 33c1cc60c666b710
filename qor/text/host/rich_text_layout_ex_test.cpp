#include "qor/text/host/rich_text_layout_ex.h"

#include <deque>
#include <tuple>

#include "gmock/gmock.h"
#include "qor/text/lines/test_cells.h"
#include "qor/text/rich/paragraph_styles.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/rich/text_form_rich_style.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/box_paint.h"
#include "testing/capture_log.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using namespace Testing;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

constexpr uint8_t BIDI_RTL = 1;

/// A rich text is laid out in pieces: the parts of a line that have one text form and one
/// direction. In the font of most tests, all characters of a size are equally wide. A cell is that
/// width in the size 20.
class RichTextLayoutExTest : public testing::Test {
protected:
    static constexpr Layout::Box BOX = {0, 0, 400, 300};

    /// Appends text in the font of `paint_`. `marks` can make it a superscript or subscript.
    void Add(const char16_t* text, int size, uint32_t marks = 0, TextForm form = {}) {
        form.SetFont(&paint_.GetFont());
        form.SetTextSize(size);
        form.SetSuperscript((marks & TextForm::SUPERSCRIPT) != 0);
        form.SetSubscript((marks & TextForm::SUBSCRIPT) != 0);
        text_.Append(text, &styles_.emplace_back(form));
    }
    RichTextLayoutEx LayOut(float width = 400) { return {&text_, paint_, BOX, width}; }
    /// Lays out three lines, 5 pixels apart: "ab" in size 20 with "cd  " in 40, "e" in 40 with "f"
    /// in 20, and "g" in 20 with a line height of 100.
    RichTextLayoutEx LayOutThreeLines() {
        TextForm high;
        high.SetLineHeight(100);
        Add(u"ab", 20);
        Add(u"cd  e", 40);
        Add(u"f\n", 20);
        Add(u"g", 20, /*marks=*/0, high);
        paint_.SetLineHeightOffset(5);
        return LayOut(Cells(7));
    }
    static QORPaint::FontMetrics FontOf(int size) {
        return MakeMultilineCellPaint(size).GetFontMetrics();
    }
    static float HeightOf(int size) { return FontOf(size).bottom - FontOf(size).top; }
    static float WidthOf(const char16_t* text, int size) {
        return MakeMultilineCellPaint(size).MeasureText(text, /*rtl=*/false);
    }

    QORPaint paint_ = MakeMultilineCellPaint();
    std::deque<TextFormRichStyle> styles_;
    RichText text_;
};

TEST_F(RichTextLayoutExTest, LineIsAsHighAsItsLargestPiece) {
    const RichTextLayoutEx layout = LayOutThreeLines();
    EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(L"ab", L"cd  ", L"e", L"f\n", L"g"));
    const float step = HeightOf(40) + 5;
    EXPECT_EQ(layout.GetHeight(), static_cast<int>(2 * step + 100));
    EXPECT_EQ(layout.GetWidth(), 400);  // that of the box
    EXPECT_EQ(layout.GetBaseline(1), static_cast<int>(step - FontOf(40).top));
    EXPECT_EQ(layout.GetAscent(1), FontOf(40).ascent);
    EXPECT_EQ(layout.GetDescent(1), FontOf(40).descent + 5);
    EXPECT_EQ(layout.GetBottom(0), layout.GetTop(1));
    // The "g" at offset 9 stands in the middle of its high line.
    EXPECT_FLOAT_EQ(layout.GetCoordinateForVertical(9),
                    2 * step + (100 - HeightOf(20)) / 2 - FontOf(20).top);
    EXPECT_EQ(layout.GetLineIndexByCoordinate(layout.GetTop(2)), 2);
    EXPECT_EQ(layout.GetLineIndexByCoordinate(layout.GetHeight() + 1), -1);
}

TEST_F(RichTextLayoutExTest, PieceIsMeasuredInItsOwnFont) {
    const RichTextLayoutEx layout = LayOutThreeLines();
    EXPECT_EQ(layout.GetTextWidth(0), Cells(2) + WidthOf(u"cd", 40));
    EXPECT_EQ(layout.GetLimitWidth(0), Cells(2) + WidthOf(u"cd  ", 40));
    EXPECT_EQ(layout.GetCoordinateInMainDir(3), Cells(2) + WidthOf(u"c", 40));
    EXPECT_EQ(layout.GetCharIndexByCoordinate(0, Cells(3.5f)), 2);
    // "ab", "f" and "g" are 4 cells wide together.
    EXPECT_EQ(layout.CalculateTextWidth(&text_), Cells(4) + WidthOf(u"cd  e", 40));
    EXPECT_EQ(layout.CalculateTextWidth(nullptr), -1);
}

TEST_F(RichTextLayoutExTest, InvalidLineIsLogged) {
    const RichTextLayoutEx layout = LayOutThreeLines();
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(layout.GetBeginCharIndex(3), -1); }),
                HasSubstr("IsValidLineNum():invalid lineNum "));
}

TEST_F(RichTextLayoutExTest, SuperscriptsAndSubscriptsAreShiftedAndGetRoom) {
    const float half = -FontOf(20).ascent / 2;
    const float largeHalf = -FontOf(40).ascent / 2;
    const struct {
        int firstSize;
        uint32_t firstKind;
        int secondSize;
        uint32_t secondKind;
        float shift;      // of the second piece, downwards
        float roomAbove;  // by which the line grows
        float roomBelow;
    } cases[] = {
        // The line grows by the shift.
        {20, 0, 20, TextForm::SUPERSCRIPT, -half, half, 0},
        {20, 0, 20, TextForm::SUBSCRIPT, half, 0, half},
        // Large normal text leaves enough room for a superscript.
        {60, 0, 20, TextForm::SUPERSCRIPT, -half, 0, 0},
        // A superscript that is larger than the normal text needs room for the difference too.
        {20, 0, 40, TextForm::SUPERSCRIPT, -largeHalf, largeHalf + HeightOf(40) - HeightOf(20), 0},
        // Pieces of one kind alone are not shifted.
        {20, TextForm::SUPERSCRIPT, 20, TextForm::SUPERSCRIPT, 0, 0, 0},
        {20, TextForm::SUBSCRIPT, 20, TextForm::SUBSCRIPT, 0, 0, 0},
        // Both kinds are shifted when they meet.
        {20, TextForm::SUPERSCRIPT, 20, TextForm::SUBSCRIPT, half, half, half},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        text_.DeleteAll();
        Add(u"x", c.firstSize, c.firstKind);
        Add(u"2", c.secondSize, c.secondKind);
        const RichTextLayoutEx layout = LayOut();
        const QORPaint::FontMetrics font = FontOf(c.firstSize);
        EXPECT_FLOAT_EQ(layout.GetCoordinateForVertical(1), c.roomAbove - font.top + c.shift);
        EXPECT_FLOAT_EQ(layout.GetAscent(0), font.ascent - c.roomAbove);
        EXPECT_FLOAT_EQ(layout.GetDescent(0), font.descent + c.roomBelow);
        EXPECT_NEAR(layout.GetHeight(), HeightOf(c.firstSize) + c.roomAbove + c.roomBelow, 1);
    }
}

TEST_F(RichTextLayoutExTest, TextFormAppliesToWholeLetters) {
    // An "e" with two accents is a single letter, so it keeps the form in which it begins.
    Add(u"e", 20);
    Add(u"\u0301", 30);
    Add(u"\u0302a", 40);
    EXPECT_THAT(TextsOf(LayOut().GetTextInfo()), ElementsAre(L"e\u0301\u0302", L"a"));
}

TEST_F(RichTextLayoutExTest, FirstLineHasItsOwnIndent) {
    Add(u"aa bb cc dd", 20);
    IndentRichStyle indent({30, 5});  // of the first line, and of the others
    text_.SetRichStyle(&indent, 0, 1);
    // Beside its indent, the first line has room for 3 letters, and the others for 5.
    const RichTextLayoutEx layout = LayOut(Cells(5) + 10);
    EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(L"aa ", L"bb cc ", L"dd"));
    EXPECT_EQ(layout.GetLineStart(0), 30);
    EXPECT_EQ(layout.GetLineStart(1), 5);
    EXPECT_EQ(layout.GetLineEnd(2), 5 + Cells(2));
    EXPECT_EQ(layout.GetTextWidth(0), 30 + Cells(2));
}

TEST_F(RichTextLayoutExTest, IndentsOfRightToLeftTextLieAtTheRightEdge) {
    Add(u"a\na", 20);
    IndentRichStyle indent({30, 5});  // of the first line, and of the others
    text_.SetRichStyle(&indent, 0, 1);
    paint_.SetBidiFlags(BIDI_RTL);
    paint_.SetTextAlignment(QORPaint::ALIGN_RIGHT);
    const RichTextLayoutEx layout = LayOut();
    EXPECT_EQ(layout.GetEndCharIndex(0), 2);
    EXPECT_FLOAT_EQ(layout.GetLineEnd(0), 400 - 30);  // the box is 400 wide
    EXPECT_FLOAT_EQ(layout.GetLineEnd(1), 400 - 5);
}

TEST_F(RichTextLayoutExTest, PieceKeepsItsFormBesideTextWithoutForm) {
    const QORPaint boxes = MakeBoxPaint();
    TextForm red;
    red.SetFont(&boxes.GetFont());
    red.SetTextSize(100);
    red.SetTextColor(SK_ColorRED);
    TextForm green = red;
    green.SetTextColor(SK_ColorGREEN);
    green.SetBackgroundColor(SK_ColorBLUE);
    paint_.SetPosition({0, 20});
    text_.Append(u"A-A");
    text_.SetRichStyle(&styles_.emplace_back(green), 2, 3);
    text_.SetRichStyle(&styles_.emplace_back(red), 0, 1);
    const RichTextLayoutEx layout = LayOut();
    // The layout has to draw from its own copies.
    text_.DeleteAll();
    styles_.clear();

    Raster raster(400, 300);
    CanvasHolder canvas(&raster.GetCanvas());
    layout.DrawText(&canvas);
    // Each A is a box, which is 50 wide and reaches 70 above the baseline. Only a background
    // reaches higher. The dash has no text form.
    const int baseline = 20 + layout.GetBaseline(0);
    const int x = static_cast<int>(layout.GetCoordinateInMainDir(2));
    EXPECT_EQ(x, static_cast<int>(50 + QORPaint().MeasureText(u"-", /*rtl=*/false)));
    EXPECT_EQ(raster.At(25, baseline - 9), SK_ColorRED);
    EXPECT_EQ(raster.At(25, baseline - 75), SK_ColorTRANSPARENT);
    EXPECT_EQ(raster.At(x + 25, baseline - 9), SK_ColorGREEN);
    EXPECT_EQ(raster.At(x + 25, baseline - 75), SK_ColorBLUE);
}

TEST_F(RichTextLayoutExTest, SplittingTextIntoFormsMovesNoLetter) {
    const auto draw = [this](std::initializer_list<const char16_t*> parts) {
        text_.DeleteAll();
        paint_.SetFont(nullptr);  // the default font kerns
        for (const char16_t* part : parts) {
            Add(part, 40);
        }
        Raster raster(400, 300);
        CanvasHolder canvas(&raster.GetCanvas());
        LayOut().DrawText(&canvas);
        std::vector<int> alphas;
        for (int i = 0; i < 400 * 100; ++i) {
            alphas.push_back(SkColorGetA(raster.At(i % 400, i / 400)));
        }
        return alphas;
    };
    // Where the joint of two letters is drawn twice it is darker, but no wider.
    const auto near = ::testing::Truly([](const std::tuple<int, int>& pair) {
        return std::abs(std::get<0>(pair) - std::get<1>(pair)) < 100;
    });
    struct Case {
        const char16_t* whole;
        std::initializer_list<const char16_t*> parts;
    };
    for (const uint8_t bidiFlags : {uint8_t{0}, BIDI_RTL}) {
        paint_.SetBidiFlags(bidiFlags);
        for (const Case& c : {
                 Case{u"אבג דהו, זחט", {u"אבג ", u"דהו", u", זחט"}},
                 {u"אבג new york דהו", {u"אבג ", u"new", u" york", u" דהו"}},
                 {u"go אבג דהו home", {u"go אבג", u" דהו ", u"home"}},
                 {u"אבג 12 דה", {u"א", u"בג 1", u"2 דה"}},
                 {u"سلام عليكم", {u"س", u"لا", u"م علي", u"كم"}},
                 {u"AVAVA", {u"A", u"VA", u"VA"}},
             }) {
            SCOPED_TRACE(testing::PrintToString(std::u16string(c.whole)) +
                         std::to_string(bidiFlags));
            EXPECT_THAT(draw(c.parts), ::testing::Pointwise(near, draw({c.whole})));
        }
    }
}

TEST_F(RichTextLayoutExTest, PiecesFollowTheDirectionOfTheLayoutPaint) {
    paint_.SetBidiFlags(BIDI_RTL);
    Add(u"I.", 100);
    const RichTextLayoutEx layout = LayOut();

    Raster raster(400, 300);
    CanvasHolder canvas(&raster.GetCanvas());
    layout.DrawText(&canvas);
    // The full stop stands in the left cell. The stem of the I is in the middle of the right one.
    const int cell = static_cast<int>(WidthOf(u"I", 100));
    const int y = layout.GetBaseline(0) - 30;
    EXPECT_EQ(raster.At(cell / 2, y), SK_ColorTRANSPARENT);
    EXPECT_EQ(raster.At(cell + cell / 2, y), SK_ColorBLACK);
}

TEST_F(RichTextLayoutExTest, WrappedLineKeepsTheDirectionOfItsParagraph) {
    Add(u"אבגדהו abc ", 20);
    Add(u"אב", 20);
    const RichTextLayoutEx layout = LayOut(paint_.MeasureText(u"abc אב", /*rtl=*/false) + 1);
    // In the second line, "abc" stands to the right of the Hebrew word. The space between them is
    // listed before that word, because it comes first in the text.
    EXPECT_THAT(TextsOf(layout.GetTextInfo()), ElementsAre(L"אבגדהו ", L" ", L"אב", L"abc"));
    constexpr int OFFSET_OF_ABC = 7;
    EXPECT_NEAR(layout.CalcCoordinateH(1, OFFSET_OF_ABC), paint_.MeasureText(u"אב ", /*rtl=*/true),
                1);
}

TEST_F(RichTextLayoutExTest, CarriageReturnBeforeLineFeedHasNoWidth) {
    paint_.SetFont(nullptr);  // the default font has a glyph for the carriage return
    Add(u"aa\r\nb", 20);
    EXPECT_EQ(LayOut().GetLimitWidth(0), paint_.MeasureText(u"aa", /*rtl=*/false));
    EXPECT_EQ(LayOut().CalculateTextWidth(&text_), paint_.MeasureText(u"aa", /*rtl=*/false));
}

TEST_F(RichTextLayoutExTest, NoLineIsDisplayedWithoutTextOrForms) {
    const RichText plain(u"ab");
    for (const RichText* text : std::initializer_list<const RichText*>{nullptr, &text_, &plain}) {
        const RichTextLayoutEx layout(text, paint_, BOX, 400);
        EXPECT_EQ(layout.GetLineCount(), 0u);
        EXPECT_EQ(layout.GetHeight(), 0);
        EXPECT_EQ(layout.GetWidth(), 0);
        EXPECT_EQ(layout.GetAscent(0), 0);
        EXPECT_EQ(layout.GetTextWidth(0), 0);
        EXPECT_LE(layout.GetCoordinateForVertical(0), 0);  // -1 if there is no offset 0
        EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(layout.GetBottom(0), 0); }),
                    HasSubstr("GetDisplayLineSpacing():invalid index number"));
    }
}

}  // namespace
}  // namespace KIVO::QOR
