#include "qor/text/paragraph/const_layout_renderer.h"

#include <cmath>

#include "include/core/SkShader.h"
#include "platform/minikin/LocaleList.h"
#include "qor/text/paragraph/layout_fixture.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/image_rich_style.h"
#include "qor/text/rich/interactive_styles.h"
#include "qor/text/rich/paragraph_styles.h"
#include "qor/text/rich/text_form_rich_style.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/op_item.h"
#include "testing/box_paint.h"
#include "testing/capture_log.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Testing::Raster;

constexpr int WIDTH = 300;
constexpr int HEIGHT = 200;

class RendererTest : public LayoutFixture {
protected:
    RendererTest() {
        UseFont("DejaVu Sans");
        paint_.SetFontFeatureSettings("kern=0,liga=0");
        paint_.SetTextAlignment(ALIGN_START);
        paint_.SetTextSize(36);
    }

    void UseFont(const char* family) {
        const std::unique_ptr<Font> font(
            FontManager::CreateFont(family, /*weight=*/400, /*italic=*/0));
        paint_.SetFont(font.get());
    }

    // The size of a box, and the distance from its left edge to that of the next.
    static constexpr int BOX_WIDTH = 16;
    static constexpr int BOX_HEIGHT = 28;
    static constexpr int BOX_ADVANCE = 20;

    /// Makes each A a box that stands on the baseline.
    void UseBoxes() {
        paint_.SetFont(&Testing::MakeBoxPaint().GetFont());
        paint_.SetTextSize(40);
    }

    ILayoutRenderPlugin& Renderer() { return *layout_.CreateLayoutRenderPlugin(); }

    /// Calls `record(holder)` and plays the recording onto the raster. Returns the number of its
    /// items.
    template <typename Record>
    size_t Play(Record record) {
        DrawCmdList list;
        CanvasHolder holder;
        holder.SetDrawCmdList(list);
        record(holder);
        raster_->clear(SK_ColorTRANSPARENT);
        SkiaCanvas canvas(&raster_.GetCanvas());
        list.ForEachOpItem([&](OpItem& item) { item.Processing(canvas); });
        return list.GetOpItems().size();
    }

    /// Draws the text as a layer does. Returns the number of items that this takes.
    size_t Draw(const Rect& area = {0, 0, WIDTH, HEIGHT}) {
        return Play([&](CanvasHolder& holder) { Renderer().OnRender(holder, area); });
    }

    /// Returns the alpha of each pixel, which does not depend on the colours.
    std::vector<unsigned> Coverage() const {
        std::vector<unsigned> alphas;
        for (int y = 0; y < HEIGHT; ++y) {
            for (int x = 0; x < WIDTH; ++x) {
                alphas.push_back(SkColorGetA(raster_.At(x, y)));
            }
        }
        return alphas;
    }

    /// Returns the bounds of all pixels that have exactly this colour.
    SkIRect Find(SkColor color) const {
        SkIRect bounds = SkIRect::MakeEmpty();
        for (int y = 0; y < HEIGHT; ++y) {
            for (int x = 0; x < WIDTH; ++x) {
                if (raster_.At(x, y) == color) {
                    bounds.join(SkIRect::MakeXYWH(x, y, 1, 1));
                }
            }
        }
        return bounds;
    }

    /// Expects that all pixels of this colour have these bounds, give or take a pixel.
    void ExpectAt(SkColor color, float left, float top, float right, float bottom) const {
        SCOPED_TRACE(testing::Message() << "colour " << std::hex << color);
        const SkIRect found = Find(color);
        EXPECT_NEAR(found.left(), left, 1);
        EXPECT_NEAR(found.top(), top, 1);
        EXPECT_NEAR(found.right(), right, 1);
        EXPECT_NEAR(found.bottom(), bottom, 1);
    }

    float X(uint32_t offset) const { return layout_.GetCursorXPosByOffset(offset); }
    float Baseline() const { return layout_.GetLineBaseLine(0); }

    /// Returns the left edge of the letter at `offset`, computed from the cursor. `runIndex` is the
    /// index of the letter's run.
    float GetLeft(const LineInfo& line, size_t runIndex, uint32_t offset, float letterWidth) const {
        const TextRunInfo& run = line.runs[runIndex];
        const bool startsPhrase = run.IsRtl() != line.isRtl && offset == run.start &&
                                  (runIndex == 0 || line.runs[runIndex - 1].IsRtl() == line.isRtl);
        if (!startsPhrase) {
            return run.IsRtl() ? X(offset) - letterWidth : X(offset);
        }
        // In a line from left to right, the cursor before ALEF BET stands at the left of both
        // letters, but ALEF at the right.
        float phraseWidth = 0;
        for (size_t i = runIndex; i < line.runs.size() && line.runs[i].IsRtl() == run.IsRtl();
             ++i) {
            phraseWidth += line.runs[i].width;
        }
        return line.isRtl ? X(offset) - phraseWidth : X(offset) + phraseWidth - letterWidth;
    }

    /// Expects the same pixels as if each letter were drawn alone, beside its cursor.
    void ExpectInkBetweenTheCursors() {
        Raster expected(WIDTH, HEIGHT);
        CanvasHolder holder(&expected.GetCanvas());
        for (uint32_t index = 0; index < layout_.GetLineCount(); ++index) {
            const LineInfo& line = layout_.GetLineInfos()[index];
            for (size_t run = 0; run < line.runs.size(); ++run) {
                for (uint32_t offset = line.runs[run].start; offset < line.runs[run].end;
                     ++offset) {
                    std::u16string letter = layout_.GetDisplayText().substr(offset, 1);
                    if (offset + 1 == line.end && line.endHyphenEdit != 0) {
                        letter += u'\u2010';
                    }
                    const float left =
                        GetLeft(line, run, offset, paint_.MeasureText(letter, /*rtl=*/false));
                    holder.DrawText(paint_, letter, left, layout_.GetLineBaseLine(index),
                                    /*decoration=*/nullptr);
                }
            }
        }
        Draw();
        ASSERT_FALSE(Find(SK_ColorBLACK).isEmpty());
        int different = 0;
        for (int y = 0; y < HEIGHT; ++y) {
            for (int x = 0; x < WIDTH; ++x) {
                different += raster_.At(x, y) != expected.At(x, y);
            }
        }
        EXPECT_EQ(different, 0);
    }

    Raster raster_{WIDTH, HEIGHT};
};

TEST_F(RendererTest, LettersStandBetweenTheirCursors) {
    paint_.SetTextSize(24);
    for (const std::u16string text : {
             u"one two three seven eight nine ten eleven twelve\n\nzero",
             ALEF BET u" " GIMEL ALEF u" " BET BET u" " ALEF GIMEL
                 GIMEL u" " ALEF BET u" " GIMEL ALEF u" " BET BET u" " ALEF GIMEL GIMEL u" " BET,
             u"one " ALEF BET GIMEL u" two\n" ALEF u" one two " BET GIMEL,
             u"a\tb\t\tc\n" ALEF u"\t" BET,
         }) {
        for (const uint32_t alignment :
             {ALIGN_START, ALIGN_END, uint32_t{QORPaint::ALIGN_HORIZONTAL_CENTER}}) {
            for (const auto justify : {JustifyStrategy::NONE, JustifyStrategy::INTER_WORD}) {
                SCOPED_TRACE(testing::Message() << text.size() << " units, alignment " << alignment
                                                << ", justify " << static_cast<int>(justify));
                paint_.SetTextAlignment(alignment);
                layout_.SetJustifyStrategy(justify);
                LayOut(text, 250);
                ExpectInkBetweenTheCursors();
                // Compare again with indents, and with a style on a part of the text.
                AddStyle<IndentRichStyle>(0, 1, std::vector<uint32_t>{30, 10});
                AddStyle<ForegroundColorRichStyle>(1, 5, SK_ColorBLACK);
                ExpectInkBetweenTheCursors();
            }
        }
    }
}

TEST_F(RendererTest, EllipsisHyphenAndWordSpacingAreDrawnAsMeasured) {
    // An ellipsis at each place, in both directions.
    paint_.SetMaxLines(1);
    for (const uint32_t mode :
         {QORPaint::TRUNCATE_START, QORPaint::TRUNCATE_MIDDLE, QORPaint::TRUNCATE_END}) {
        paint_.SetTruncationMode(mode);
        for (const std::u16string& text :
             {std::u16string(u"one two three seven"), std::u16string(30, ALEF[0])}) {
            LayOut(text, 200);
            ASSERT_NE(Lines().find(u'…'), std::u16string::npos);
            ExpectInkBetweenTheCursors();
        }
    }
    // A hyphen at the end of a line, and wider spaces.
    paint_.SetMaxLines(9);
    paint_.SetWordSpacing(9);
    paint_.SetLocaleListId(minikin::registerLocaleList("en-US"));
    layout_.SetLineBreakStrategy(LineBreakStrategy::HIGH_QUALITY);
    layout_.SetHyphenationStrategy(HyphenationStrategy::FULL);
    LayOut(u"hyphenation a b", 200);
    ASSERT_NE(layout_.GetLineInfos()[0].endHyphenEdit, 0);
    ExpectInkBetweenTheCursors();
}

TEST_F(RendererTest, WordOfTheOtherDirectionEndsWithinItsLine) {
    LayOut(u"a " ALEF BET u"   " GIMEL GIMEL, paint_.MeasureText(u"a " ALEF BET, /*rtl=*/false));
    ASSERT_EQ(layout_.GetLineCount(), 2u);
    ExpectInkBetweenTheCursors();
    EXPECT_LE(Find(SK_ColorBLACK).right(), layout_.GetLineRightX(0, /*extras=*/false));
}

TEST_F(RendererTest, SqueezedLineIsDrawnSqueezed) {
    layout_.SetLineBreakStrategy(LineBreakStrategy::HIGH_QUALITY);
    layout_.SetJustifyStrategy(JustifyStrategy::INTER_WORD);
    // The line is 7 pixels too narrow for the six single letters, so their spaces shrink.
    LayOut(u"o o o o o o oooooooo", paint_.MeasureText(u"o o o o o o", /*rtl=*/false) - 7);
    ASSERT_LT(layout_.GetLineInfos()[0].justifySpacing, 0);
    ExpectInkBetweenTheCursors();
}

TEST_F(RendererTest, TextIsAlignedInTheArea) {
    UseBoxes();
    LayOut(u"A", WIDTH);
    paint_.SetTextAlignment(QORPaint::ALIGN_BOTTOM);
    paint_.SetPosition({0, -10});
    Draw();
    EXPECT_NEAR(Find(SK_ColorBLACK).bottom(), HEIGHT - 10 - layout_.GetHeight() + Baseline(), 1);
}

TEST_F(RendererTest, LinesOutsideTheAreaAreSkipped) {
    UseBoxes();
    LayOut(u"A\nA\nA\nA", WIDTH);
    // The area begins with the second line, and reaches one pixel into the third. Only these two
    // are drawn.
    EXPECT_EQ(Draw({0, layout_.GetLineStartY(1), WIDTH, layout_.GetLineHeight(1) + 1}), 2u);
    EXPECT_NEAR(Find(SK_ColorBLACK).top(), layout_.GetLineBaseLine(1) - BOX_HEIGHT, 1);
}

TEST_F(RendererTest, RecordingGetsEveryLineUnlessClipped) {
    UseBoxes();
    std::u16string text;
    for (int line = 0; line < 1000; ++line) {
        text += u"A\n";
    }
    auto& renderer = static_cast<ConstLayoutRenderer&>(Renderer());
    for (const uint32_t alignment :
         {QORPaint::ALIGN_LEFT, QORPaint::ALIGN_VERTICAL_CENTER, QORPaint::ALIGN_BOTTOM}) {
        SCOPED_TRACE(alignment);
        paint_.SetTextAlignment(alignment);
        LayOut(text, WIDTH);
        EXPECT_EQ(Play([&](CanvasHolder& holder) { renderer.DrawInClip(holder); }), 1000u);
        EXPECT_NEAR(Find(SK_ColorBLACK).top(), Baseline() - BOX_HEIGHT, 1);
    }
    const auto drawClipped = [&](CanvasHolder& holder) {
        holder.ClipRect({0, 0, WIDTH, HEIGHT}, PlatformCanvas::ClipOp::INTERSECT);
        renderer.DrawInClip(holder);
    };
    // With a clip, only the lines near it are recorded. The alignment is still ALIGN_BOTTOM, so the
    // last lines stand at the bottom of the clip.
    EXPECT_LT(Play(drawClipped), 10u);
    EXPECT_GT(Find(SK_ColorBLACK).bottom(), HEIGHT - 40);
}

TEST_F(RendererTest, WideRightToLeftLineShowsItsStart) {
    UseBoxes();
    layout_.SetBidiStrategy(BidiAnalyzer::BidiStrategy::RTL);
    LayOut(u"AAAAAAAAAA", 200);
    Draw();
    const int right = Find(SK_ColorBLACK).right();
    // The line is 200 wide, and the view 120: the fraction of its width does not count.
    Draw({0, 0, 120.9f, HEIGHT});
    EXPECT_EQ(Find(SK_ColorBLACK).right(), right - 80);

    AddStyle<LineBackgroundRichStyle>(0, 1, SK_ColorYELLOW);
    AddStyle<BackgroundColorRichStyle>(5, 7, SK_ColorRED);
    Draw({0, 0, 120, HEIGHT});
    EXPECT_EQ(Find(SK_ColorYELLOW).right(), 120);
    EXPECT_EQ(Find(SK_ColorRED).right(), X(7) - 80);
}

TEST_F(RendererTest, RightToLeftLineThatFitsTheClipIsNotMoved) {
    UseBoxes();
    layout_.SetBidiStrategy(BidiAnalyzer::BidiStrategy::RTL);
    LayOut(u"AAAAA", WIDTH);
    auto& renderer = static_cast<ConstLayoutRenderer&>(Renderer());
    Play([&](CanvasHolder& holder) { renderer.DrawInClip(holder); });
    const SkIRect whole = Find(SK_ColorBLACK);

    // The line, which is 100 wide, also fits into this clip.
    Play([&](CanvasHolder& holder) {
        holder.ClipRect({0, 0, 250, HEIGHT}, PlatformCanvas::ClipOp::INTERSECT);
        renderer.DrawInClip(holder);
    });
    EXPECT_EQ(Find(SK_ColorBLACK).left(), whole.left());
}

const auto RED = Colors::RgbColor::FromArgbInt(SK_ColorRED);

TEST_F(RendererTest, SelectionLiesBehindItsLetters) {
    LayOut(u"one two", WIDTH);
    // The end of a selection may come before its start.
    Renderer().SetSelection(5, 1, RED);
    Draw();
    ExpectAt(SK_ColorRED, X(1), 0, X(5), layout_.GetHeight());
    EXPECT_LT(Find(SK_ColorBLACK).left(), X(1));
}

TEST_F(RendererTest, SelectedFirstLetterOfAHebrewWordIsItsRightmost) {
    LayOut(u"a" ALEF BET GIMEL u"b", WIDTH);  // shows a GIMEL BET ALEF b
    Renderer().SetSelection(1, 2, RED);
    Draw();
    ExpectAt(SK_ColorRED, X(2), 0, X(4), layout_.GetHeight());
}

TEST_F(RendererTest, EmptySelectionIsNotDrawn) {
    LayOut(u"one two", WIDTH);
    Renderer().SetSelection(1, 5, RED);
    Renderer().SetSelection(2, 2, RED);
    Draw();
    EXPECT_TRUE(Find(SK_ColorRED).isEmpty());
}

/// Shows a text of three boxes. Each test gives the second one a style, which must not change the
/// others.
class CharacterStyleTest : public RendererTest {
protected:
    CharacterStyleTest() {
        UseBoxes();
        LayOut(u"AAA", WIDTH);
        Draw();
        bearing_ = static_cast<float>(Find(SK_ColorBLACK).left());
    }

    /// Makes the second box red. Expects that it is scaled and moved down by `shift`, and that the
    /// others are not.
    void ExpectSecondBox(float scaleX, float scaleY, float shift) {
        AddStyle<ForegroundColorRichStyle>(1, 2, SK_ColorRED);
        Draw();
        const float left = BOX_ADVANCE + bearing_ * scaleX;
        const float bottom = Baseline() + shift;
        ExpectAt(SK_ColorRED, left, bottom - BOX_HEIGHT * scaleY, left + BOX_WIDTH * scaleX,
                 bottom);
        ExpectAt(SK_ColorBLACK, bearing_, Baseline() - BOX_HEIGHT, X(2) + bearing_ + BOX_WIDTH,
                 Baseline());
        EXPECT_NEAR(X(2), BOX_ADVANCE + BOX_ADVANCE * scaleX, 0.1);
    }

    float bearing_ = 0;  // the space before a box, which belongs to its advance
};

TEST_F(CharacterStyleTest, EmptyRangeHasNoEffect) {
    AddStyle<FontSizeRichStyle>(2, 2, 3.0f);
    ExpectSecondBox(/*scaleX=*/1, /*scaleY=*/1, /*shift=*/0);
}

TEST_F(CharacterStyleTest, FontSizeScalesInBothDirections) {
    AddStyle<FontSizeRichStyle>(1, 2, 2.0f);
    ExpectSecondBox(/*scaleX=*/2, /*scaleY=*/2, /*shift=*/0);
}

TEST_F(CharacterStyleTest, HorizontalScaleKeepsHeight) {
    AddStyle<HorizontalScaleRichStyle>(1, 2, 2.0f);
    ExpectSecondBox(/*scaleX=*/2, /*scaleY=*/1, /*shift=*/0);
}

// Superscripts and subscripts have two thirds of the text size: 26 in place of 40, which is a scale
// of 0.65. The shift keeps the top or the bottom of the letter in place.

TEST_F(CharacterStyleTest, SuperscriptIsSmallerAndHigher) {
    AddStyle<SuperscriptRichStyle>(1, 2);
    ExpectSecondBox(0.65f, 0.65f, std::trunc(paint_.GetFontMetrics().ascent * 0.35f));
}

TEST_F(CharacterStyleTest, SubscriptIsSmallerAndLower) {
    AddStyle<SubscriptRichStyle>(1, 2);
    ExpectSecondBox(0.65f, 0.65f, std::trunc(paint_.GetFontMetrics().descent * 0.35f));
}

TEST_F(CharacterStyleTest, TextFormSetsTextSize) {
    TextForm form;
    form.SetFont(&paint_.GetFont());
    form.SetTextSize(20);  // half the size that UseBoxes sets
    AddStyle<TextFormRichStyle>(1, 2, form);
    ExpectSecondBox(/*scaleX=*/0.5f, /*scaleY=*/0.5f, /*shift=*/0);
}

TEST_F(CharacterStyleTest, FontStyleReplacesFontOfPaint) {
    const Font boxes = paint_.GetFont();
    UseFont("DejaVu Sans");
    LayOut(u"AAA", WIDTH);
    AddStyle<FontRichStyle>(0, 3, boxes);
    ExpectSecondBox(/*scaleX=*/1, /*scaleY=*/1, /*shift=*/0);
}

TEST_F(RendererTest, StyleOnPartOfAPhraseMovesNoLetter) {
    paint_.SetFontFeatureSettings("");
    struct Case {
        std::u16string text;
        uint32_t start;
        uint32_t end;
    };
    const std::vector<Case> cases{
        {u"AVAVAV", 1, 2},     // kerned
        {u"afib", 2, 4},       // a ligature
        {ARABIC_PEACE, 1, 2},  // joined letters, and a ligature
        {ARABIC_PEACE, 2, 3},  // the same word, styled from the middle of the ligature
        {ARABIC_HOUSE, 1, 2},  // joined letters
        {ALEF BET u" one two three " GIMEL, 3, 6},
        {ALEF BET u" one two three " GIMEL, 8, 14},
        {u"one " ALEF BET u" " GIMEL ALEF u" " BET u" two", 4, 6},
        {u"one " ALEF BET u" " GIMEL ALEF u" " BET u" two", 6, 9},
        {u"one two three four five six seven eight", 12, 21},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases.data());
        LayOut(c.text, WIDTH);
        Draw();
        const std::vector<unsigned> plain = Coverage();
        const std::vector<float> cursors = CursorXs();
        AddStyle<ForegroundColorRichStyle>(c.start, c.end, SK_ColorRED);
        Draw();
        EXPECT_EQ(Coverage(), plain);
        EXPECT_THAT(CursorXs(), testing::Pointwise(testing::FloatNear(0.01f), cursors));
        // A ligature has the colour of its first letter. If that lies before the range, nothing is
        // red.
        const bool startsInLigature = c.text == ARABIC_PEACE && c.start == 2;
        EXPECT_EQ(Find(SK_ColorRED).isEmpty(), startsInLigature);
    }
}

TEST_F(RendererTest, FontSizeAppliesToWholeLetters) {
    struct Case {
        std::u16string text;
        std::vector<uint32_t> ends;  // of its letters
    };
    for (const Case& c : {
             Case{u"\u0939\u093F\u0928\u094D\u0926\u0940", {2, 6}},  // Hindi
             Case{u"\U0001F468\u200D\U0001F469\u200D\U0001F467" SMILEY, {8, 10}},
             Case{u"\u0B85\u0BAE\u0BCD\u0BAE\u0BBE", {1, 3, 5}},  // Tamil
             Case{u"e\u0301a", {2, 3}},
         }) {
        uint32_t start = 0;
        for (const uint32_t end : c.ends) {
            const auto drawFromTo = [&](uint32_t from, uint32_t to) {
                LayOut(c.text, WIDTH);
                AddStyle<FontSizeRichStyle>(from, to, 1.5f);
                Draw();
                return Coverage();
            };
            // A style that ends within a letter also applies to the rest of that letter. A style
            // that starts within a letter applies only from the next letter on.
            const std::vector<unsigned> whole = drawFromTo(0, end);
            const std::vector<unsigned> rest =
                drawFromTo(end, static_cast<uint32_t>(c.text.size()));
            for (uint32_t within = start + 1; within < end; ++within) {
                SCOPED_TRACE(testing::Message() << c.text.size() << " units, cut at " << within);
                EXPECT_TRUE(drawFromTo(0, within) == whole);
                EXPECT_TRUE(drawFromTo(within, static_cast<uint32_t>(c.text.size())) == rest);
            }
            start = end;
        }
    }
}

TEST_F(RendererTest, NumberInAPhraseIsPlacedAsByDrawText) {
    paint_.SetTextSize(20);
    // Compares the layout with a call of DrawText for the whole text.
    for (const std::u16string text : {
             u"one " ALEF BET u" 12 " GIMEL ALEF u" bed",
             u"one " ALEF BET u" 12:30",
             ALEF BET u" one 12 bed " GIMEL u" 3",
         }) {
        SCOPED_TRACE(text.size());
        LayOut(text, WIDTH);
        for (const bool styled : {false, true}) {
            if (styled) {
                AddStyle<ForegroundColorRichStyle>(5, 9, SK_ColorBLACK);
            }
            Draw();
            const std::vector<unsigned> drawn = Coverage();
            raster_->clear(SK_ColorTRANSPARENT);
            CanvasHolder holder(&raster_.GetCanvas());
            const float left = layout_.GetLineLeftX(0, /*extras=*/false);
            holder.DrawText(paint_, text, left, Baseline(), /*decoration=*/nullptr);
            EXPECT_EQ(drawn, Coverage());
        }
    }
}

TEST_F(RendererTest, LettersOfAnotherSizeStillJoinTheirNeighbours) {
    LayOut(ARABIC_HOUSE, WIDTH);
    Draw();
    const std::vector<unsigned> plain = Coverage();
    AddStyle<HorizontalScaleRichStyle>(1, 2, 1.0001f);  // too little to be seen
    // But enough for the letter to be shaped by itself.
    ASSERT_EQ(layout_.GetLineInfos()[0].runs[1].shapedStart, 1u);
    Draw();
    EXPECT_EQ(Coverage(), plain);
}

TEST_F(RendererTest, ShaderDoesNotColourBackgroundsAndSelection) {
    const sk_sp<SkShader> green = SkShaders::Color(SK_ColorGREEN);
    paint_.SetShader(green);
    LayOut(u"one two six", WIDTH);
    AddStyle<LineBackgroundRichStyle>(0, 1, SK_ColorMAGENTA);
    AddStyle<BackgroundColorRichStyle>(0, 2, SK_ColorYELLOW);
    Renderer().SetSelection(4, 6, RED);
    Draw();
    ExpectAt(SK_ColorYELLOW, 0, 0, X(2), layout_.GetHeight());
    ExpectAt(SK_ColorRED, X(4), 0, X(6), layout_.GetHeight());
    EXPECT_FALSE(Find(SK_ColorMAGENTA).isEmpty());
    EXPECT_FALSE(Find(SK_ColorGREEN).isEmpty());
}

TEST_F(RendererTest, BackgroundsAndUnderlinesCoverTheirRanges) {
    LayOut(u"one two six ten", WIDTH);
    AddStyle<BackgroundColorRichStyle>(0, 2, SK_ColorYELLOW);
    AddStyle<UnderlineRichStyle>(4, 6, SK_ColorBLUE);
    AddStyle<UrlRichStyle>(12, 15, u"").SetLinkColor(SK_ColorMAGENTA);
    Draw();
    ExpectAt(SK_ColorYELLOW, 0, 0, X(2), layout_.GetHeight());
    // At a text size of 36, underlines are 2 thick and begin 3 below the baseline.
    ExpectAt(SK_ColorBLUE, X(4), Baseline() + 3, X(6), Baseline() + 5);
    EXPECT_NEAR(Find(SK_ColorMAGENTA).left(), X(12), 1);
    EXPECT_NEAR(Find(SK_ColorMAGENTA).bottom(), Baseline() + 5, 1);
    EXPECT_LT(Find(SK_ColorMAGENTA).top(), Baseline() - 15);  // the letters of the link
}

TEST_F(RendererTest, UnderlineAndStrikeThroughStylesCoverSpacesAndTabs) {
    LayOut(u"  \t  ", WIDTH);
    paint_.SetColor(SK_ColorRED);
    AddStyle<StrikeThroughRichStyle>(1, 4);
    AddStyle<UnderlineRichStyle>(4, 5);
    Draw();
    // At a text size of 36, strike-throughs and underlines are 2 thick. They begin 11.3 above the
    // baseline and 3 below it. An underline without a colour is black.
    ExpectAt(SK_ColorRED, X(1), Baseline() - 11.3f, X(4), Baseline() - 9.3f);
    ExpectAt(SK_ColorBLACK, X(4), Baseline() + 3, X(5), Baseline() + 5);
}

TEST_F(RendererTest, UnderlineFollowsSizeAndShiftOfLettersAndTabs) {
    TextForm form;
    form.SetFont(&paint_.GetFont());
    form.SetSuperscript(true);
    LayOut(u" \t ", WIDTH);
    AddStyle<TextFormRichStyle>(0, 3, form);
    AddStyle<UnderlineRichStyle>(0, 3, SK_ColorBLUE);
    Draw();
    // A superscript is raised by half the ascent of the normal text, and as large: 16. Its
    // underline lies 1.3 to 2.3 below its own baseline.
    const float baseline = Baseline() + std::trunc(paint_.GetFontMetrics().ascent / 2);
    for (const float x : {1.0f, (X(1) + X(2)) / 2}) {
        EXPECT_EQ(SkColorGetB(raster_.At(TruncToInt(x), TruncToInt(baseline + 1.8f))), 255u) << x;
    }
}

TEST_F(RendererTest, TouchingBackgroundsAndUnderlinesAreDrawnAsOne) {
    LayOut(u"oo", WIDTH);
    AddStyle<ForegroundColorRichStyle>(0, 1, SK_ColorRED);
    const size_t letters = Draw();
    AddStyle<UnderlineRichStyle>(0, 2);
    EXPECT_EQ(Draw(), letters + 1);  // one underline for both runs
    AddStyle<BackgroundColorRichStyle>(0, 2, SK_ColorYELLOW);
    Renderer().SetSelection(0, 2, Colors::RgbColor::FromArgbInt(SK_ColorBLUE));
    EXPECT_EQ(Draw(), letters + 3);  // and one background and one selection
}

TEST_F(RendererTest, TextOfTwoDirectionsHasOneBackgroundAndOneUnderline) {
    LayOut(u"a " ALEF BET u" 1 " GIMEL u" b", WIDTH);
    AddStyle<ForegroundColorRichStyle>(3, 4, SK_ColorRED);
    const size_t letters = Draw();
    AddStyle<UnderlineRichStyle>(0, 10);
    AddStyle<BackgroundColorRichStyle>(0, 10, SK_ColorYELLOW);
    EXPECT_EQ(Draw(), letters + 2);
}

TEST_F(RendererTest, UnderlinesOfLettersThatStandApartDoNotJoin) {
    // The second letter of the text stands at the right end of the line.
    LayOut(u"a" ALEF BET GIMEL, WIDTH);
    AddStyle<UnderlineRichStyle>(0, 2, SK_ColorBLUE);
    Draw();
    ExpectAt(SK_ColorBLUE, 0, Baseline() + 3, X(4), Baseline() + 5);
    EXPECT_EQ(raster_.At(TruncToInt(X(3)), Find(SK_ColorBLUE).top()), SK_ColorTRANSPARENT);
}

TEST_F(RendererTest, LineBackgroundLiesBehindTheLineInEitherDirection) {
    for (const std::u16string text : {u"one two ", ALEF BET u" " GIMEL u" "}) {
        LayOut(text, WIDTH);
        AddStyle<LineBackgroundRichStyle>(0, 1, SK_ColorYELLOW);
        AddStyle<BulletRichStyle>(0, 1, std::vector<uint32_t>{30}, SK_ColorRED, 5u);
        Draw();
        ExpectAt(SK_ColorYELLOW, layout_.GetLineLeftX(0, /*extras=*/false), 0,
                 layout_.GetLineRightX(0, /*extras=*/false), layout_.GetHeight());
        EXPECT_TRUE(Find(SK_ColorRED).isEmpty());  // bullets are not drawn
    }
}

TEST_F(RendererTest, ImageStandsBetweenItsCursors) {
    GreenElement element(30, 20);
    for (const std::u16string text : {u"a[]b", ALEF u"[]" BET}) {
        LayOut(text, WIDTH);
        AddStyle<ImageRichStyle>(1, 3, &element, ImageRichStyle::ALIGN_BASELINE);
        Draw();
        ExpectAt(SK_ColorGREEN, std::min(X(1), X(3)), Baseline() - 20, std::max(X(1), X(3)),
                 Baseline());
    }
    styles_.clear();  // destroys the image style
    Draw();
    EXPECT_TRUE(Find(SK_ColorGREEN).isEmpty());
}

TEST_F(RendererTest, UnderlineAndStrikeThroughOfPaintCoverSpaces) {
    for (const bool underline : {true, false}) {
        paint_.SetUnderline(underline);
        paint_.SetStrikeThrough(!underline);
        for (const std::u16string text : {u"a b", ALEF u" " BET, u"a " ALEF, u"a\tb"}) {
            for (const bool rich : {false, true}) {
                LayOut(text, WIDTH);
                if (rich) {
                    AddStyle<ForegroundColorRichStyle>(0, 1, SK_ColorRED);
                }
                Draw();
                // Counts the drawn pixels in the middle of the space or tab at offset 1.
                int ink = 0;
                for (int y = 0; y < HEIGHT; ++y) {
                    ink += raster_.At(TruncToInt((X(1) + X(2)) / 2), y) != SK_ColorTRANSPARENT;
                }
                EXPECT_GT(ink, 0) << rich;
            }
        }
    }
}

TEST_F(RendererTest, OnlyTextCastsAShadow) {
    UseBoxes();
    LayOut(u"A", WIDTH);
    AddStyle<BackgroundColorRichStyle>(0, 1, SK_ColorYELLOW);
    Draw();
    const SkIRect box = Find(SK_ColorBLACK);
    paint_.SetBlurDrawLooper({100, 0, 1, 0x800000FF});
    Draw();
    // The shadow lies 100 to the right. (8, 14) is the middle of the box. The shadow has no shadow
    // of its own, nor does the background have one.
    EXPECT_EQ(raster_.At(box.left() + 108, box.top() + 14), 0x800000FF);
    EXPECT_EQ(raster_.At(box.left() + 208, box.top() + 14), SK_ColorTRANSPARENT);
    EXPECT_EQ(raster_.At(box.left() + 108, box.bottom() + 5), SK_ColorTRANSPARENT);
}

TEST_F(RendererTest, ShadowWithoutOffsetGlowsAroundTheLetters) {
    UseBoxes();
    LayOut(u"A", WIDTH);
    Draw();
    const SkIRect box = Find(SK_ColorBLACK);
    paint_.SetBlurDrawLooper({0, 0, 6, SK_ColorBLUE});
    Draw();
    EXPECT_EQ(SkColorGetB(raster_.At(box.right() + 2, box.top() + 14)), 255u);
}

TEST_F(RendererTest, OnlySingleLineMarqueeIsFaded) {
    std::vector<std::pair<float, float>> calls;
    Renderer().SetFadeEffectExecutor(
        [&](float x, float width, QORPaint&) { calls.emplace_back(x, width); });
    UseBoxes();
    LayOut(u"AA", WIDTH);
    Draw();
    paint_.SetTruncationMode(QORPaint::MARQUEE);
    Draw();
    LayOut(u"A\nA", WIDTH);
    EXPECT_THAT(CaptureLog([this] { Draw(); }),
                HasSubstr("MultiLine AutoScroll is NOT Support For Now"));
    // Only the second Draw has called the executor. The text is 40 wide.
    EXPECT_THAT(calls, testing::ElementsAre(std::pair(0.0f, 40.0f)));
}

TEST_F(RendererTest, LayoutThatLosesItsPaintKeepsMeasuresButDrawsNothing) {
    LayOut(u"a\nb", WIDTH);
    ASSERT_GT(Draw(), 0u);
    const Rect bounds = layout_.GetLineBounds(1);
    layout_.SetPaint(nullptr);
    EXPECT_EQ(Draw(), 0u);
    EXPECT_EQ(layout_.GetLineBounds(1), bounds);
    EXPECT_EQ(layout_.GetCursorOffsetByCoords(bounds.width, bounds.y + 1), 3u);
    EXPECT_GT(layout_.GetDefaultTextLineHeight(), 0u);
}

TEST_F(RendererTest, RendererCreatedWithoutPaintNeverDraws) {
    layout_.SetPaint(nullptr);
    EXPECT_THAT(CaptureLog([this] { Renderer(); }),
                HasSubstr("ConstLayoutRenderer:Layout can not be null"));
    layout_.SetPaint(&paint_);
    LayOut(u"a", WIDTH);
    EXPECT_EQ(Draw(), 0u);
}

}  // namespace
}  // namespace KIVO::QOR
