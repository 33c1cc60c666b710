#include "qorcoreui_adapter/text/text.h"

#include <algorithm>

#include "gmock/gmock.h"
#include "include/core/SkTextBlob.h"
#include "include/effects/SkGradientShader.h"
#include "include/utils/SkNoDrawCanvas.h"
#include "platform/font/font_manager.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/op_item.h"
#include "qorcoreui_adapter/canvas/skia_canvas.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "testing/box_paint.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

/// Keeps the glyphs and rectangles that are drawn on it.
class RecordingCanvas : public SkNoDrawCanvas {
public:
    struct Glyph {
        SkGlyphID id;
        SkMatrix matrix;
        SkFont font;
    };

    RecordingCanvas() : SkNoDrawCanvas(1000, 1000) {}

    std::vector<Glyph> glyphs;
    int blobs = 0;
    std::vector<SkRect> rects;

protected:
    void onDrawTextBlob(const SkTextBlob* blob, SkScalar x, SkScalar y, const SkPaint&) override {
        ++blobs;
        SkTextBlob::Iter runs(*blob);
        SkTextBlob::Iter::ExperimentalRun run;
        while (runs.experimentalNext(&run)) {
            for (int i = 0; i < run.count; ++i) {
                SkMatrix matrix = getTotalMatrix();
                matrix.preTranslate(x + run.positions[i].fX, y + run.positions[i].fY);
                glyphs.push_back({run.glyphs[i], matrix, run.font});
            }
        }
    }
    void onDrawRect(const SkRect& rect, const SkPaint&) override { rects.push_back(rect); }
};

using Testing::MakeBoxPaint;  // each A is a box of 40 x 70 pixels, with an advance of 50 pixels

void Draw(SkCanvas* canvas, const QORPaint& paint, const std::u16string& text, float x, float y) {
    Text::DrawText(canvas, /*holder=*/nullptr, paint,
                   reinterpret_cast<const uint16_t*>(text.data()), text.size(), x, y,
                   /*decoration=*/nullptr);
}

QORPathSkia MakeLine(float x1, float y1, float x2, float y2) {
    return QORPathSkia(SkPath::Line({x1, y1}, {x2, y2}));
}

TEST(Text, EachFontRunDrawsUnderlineOfWholeText) {
    RecordingCanvas canvas;
    QORPaint paint;
    paint.SetUnderline(true);

    Draw(&canvas, paint, u"Text\U0001F600", /*x=*/10, /*y=*/50);

    EXPECT_EQ(canvas.blobs, 2);  // the emoji has its own font
    EXPECT_EQ(canvas.glyphs.size(), 5u);
    ASSERT_EQ(canvas.rects.size(), 2u);
    EXPECT_EQ(canvas.rects[0], canvas.rects[1]);
    EXPECT_EQ(canvas.rects[0].left(), 10);
    EXPECT_NEAR(canvas.rects[0].width(), paint.MeasureText(u"Text\U0001F600", /*rtl=*/false),
                0.001f);
}

TEST(Text, FakeBoldAndItalicEndWithTheirFontRun) {
    const std::unique_ptr<Font> font(
        FontManager::CreateFont("Noto Sans", /*weight=*/700, /*italic=*/1));
    QORPaint paint;
    paint.SetFont(font.get());
    paint.SetSkewX(-0.5f);
    RecordingCanvas canvas;

    Draw(&canvas, paint, u"\U0001F600a", 0, 0);

    ASSERT_EQ(canvas.glyphs.size(), 2u);
    // The emoji font has neither bold nor italic glyphs. Fake italic adds a skew of -0.25.
    EXPECT_TRUE(canvas.glyphs[0].font.isEmbolden());
    EXPECT_EQ(canvas.glyphs[0].font.getSkewX(), -0.75f);
    // Noto Sans has bold and italic glyphs, so only the paint's own skew is left.
    EXPECT_FALSE(canvas.glyphs[1].font.isEmbolden());
    EXPECT_EQ(canvas.glyphs[1].font.getSkewX(), -0.5f);
}

TEST(Text, UnderlineHasDefaultsIfFontDefinesNone) {
    QORPaint paint = MakeBoxPaint();
    paint.SetTextSize(24);
    paint.SetUnderline(true);
    RecordingCanvas canvas;
    Draw(&canvas, paint, u"A", /*x=*/0, /*y=*/50);
    ASSERT_EQ(canvas.rects.size(), 1u);
    EXPECT_NEAR(canvas.rects[0].top(), 52, 0.001f);         // 24 / 12 below the baseline
    EXPECT_NEAR(canvas.rects[0].height(), 1.333f, 0.001f);  // 24 / 18
}

TEST(Text, UnderlineFollowsFontAndLinesHaveMinimumThickness) {
    const std::unique_ptr<Font> font(
        FontManager::CreateFont("Noto Sans", /*weight=*/400, /*italic=*/0));
    for (const int size : {100, 12}) {
        SCOPED_TRACE(size);
        QORPaint paint;
        paint.SetFont(font.get());
        paint.SetTextSize(size);
        paint.SetUnderline(true);
        paint.SetStrikeThrough(true);
        RecordingCanvas canvas;
        Draw(&canvas, paint, u"Text", /*x=*/0, /*y=*/0);

        ASSERT_EQ(canvas.rects.size(), 2u);
        const SkRect& strikeThrough = canvas.rects[0];
        const SkRect& underline = canvas.rects[1];
        // The baseline is at 0. No line is less than 1 pixel high, as it would be with size 12.
        EXPECT_NEAR(strikeThrough.top(), -0.313492f * size, 0.001f);  // as in all fonts
        EXPECT_NEAR(strikeThrough.height(), std::max(size / 18.0f, 1.0f), 0.001f);
        EXPECT_NEAR(underline.top(), 0.1f * size, 0.001f);  // defined by Noto Sans
        EXPECT_NEAR(underline.height(), std::max(0.05f * size, 1.0f), 0.001f);
    }
}

TEST(Text, PaintSetsDirectionAndHyphenOfText) {
    QORPaint paint;
    RecordingCanvas ltr;
    Draw(&ltr, paint, u"a!", 0, 0);

    paint.SetBidiFlags(1);      // right to left
    paint.SetEndHyphenEdit(2);  // adds a hyphen
    RecordingCanvas rtl;
    Draw(&rtl, paint, u"a!", 0, 0);

    ASSERT_EQ(rtl.glyphs.size(), 3u);  // from left to right: the hyphen, "!" and "a"
    EXPECT_EQ(rtl.glyphs.back().id, ltr.glyphs.front().id);
}

TEST(Text, RecordingHolderReceivesSameTextAsCanvas) {
    QORPaint paint = MakeBoxPaint();
    paint.SetUnderline(true);
    const auto decoration = std::make_shared<Decoration>();
    *decoration = {5, 5, 100, 90, Colors::RgbColor(0x00FF00FFu)};  // green
    const uint16_t text[] = {'A'};

    // Draw the text into a holder, and play the recording.
    CanvasHolder holder;
    Text::DrawText(/*canvas=*/nullptr, &holder, paint, text, /*length=*/1, /*x=*/10, /*y=*/80,
                   decoration);
    Testing::Raster recorded(120, 120);
    SkiaCanvas canvas(&recorded.GetCanvas());
    for (const OpItem* item : holder.GetDrawCmdList()->GetOpItems()) {
        item->Processing(canvas);
    }
    // Draw the same text onto a canvas.
    Testing::Raster direct(120, 120);
    Text::DrawText(&direct.GetCanvas(), /*holder=*/nullptr, paint, text, /*length=*/1, /*x=*/10,
                   /*y=*/80, decoration);

    for (const SkIPoint& at : {SkIPoint{7, 7}, {30, 50}, {55, 50}, {30, 82}, {110, 110}}) {
        EXPECT_EQ(recorded.At(at.x(), at.y()), direct.At(at.x(), at.y()));
    }
    EXPECT_EQ(direct.At(7, 7), SK_ColorGREEN);    // the decoration
    EXPECT_EQ(direct.At(30, 50), SK_ColorBLACK);  // the letter
    EXPECT_EQ(direct.At(55, 50), SK_ColorGREEN);  // beside the letter
}

TEST(Text, NullTextIsLoggedOnlyWithCanvas) {
    RecordingCanvas canvas;
    const auto drawNullText = [](SkCanvas* target) {
        Text::DrawText(target, /*holder=*/nullptr, QORPaint(), /*text=*/nullptr, /*length=*/3,
                       /*x=*/0, /*y=*/0, /*decoration=*/nullptr);
    };
    testing::internal::CaptureStdout();
    drawNullText(nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");

    testing::internal::CaptureStdout();
    drawNullText(&canvas);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("Can not draw null text."));
}

TEST(Text, TextOnPathFollowsAlignmentAndOffset) {
    // Three boxes of 50 on a path of 200 that runs straight down from (100, 10).
    const QORPathSkia path = MakeLine(100, 10, 100, 210);
    const struct {
        uint32_t alignment;
        float hOffset;
        std::vector<float> starts;  // the y of the upper end of each box
    } cases[] = {
        {QORPaint::ALIGN_LEFT, 0, {10, 60, 110}},
        {QORPaint::ALIGN_HORIZONTAL_CENTER, 0, {35, 85, 135}},
        {QORPaint::ALIGN_RIGHT, 0, {60, 110, 160}},
        {QORPaint::ALIGN_RIGHT, -10, {50, 100, 150}},
        // A box is left out if its middle is not on the path.
        {QORPaint::ALIGN_LEFT, -30, {30, 80}},
        {QORPaint::ALIGN_LEFT, 80, {90, 140}},
        {QORPaint::ALIGN_LEFT, 1000, {}},
    };
    for (const auto& c : cases) {
        QORPaint paint = MakeBoxPaint();
        paint.SetTextAlignment(c.alignment);
        RecordingCanvas canvas;
        Text::DrawTextOnPath(canvas, paint, u"AAA", path, c.hOffset, /*vOffset=*/-5);
        std::vector<float> starts;
        for (const RecordingCanvas::Glyph& glyph : canvas.glyphs) {
            starts.push_back(glyph.matrix.getTranslateY());
            // The vertical offset lifts the text 5 pixels off the path: here, to the right.
            EXPECT_EQ(glyph.matrix.getTranslateX(), 105);
            EXPECT_EQ(glyph.matrix.getSkewY(), 1);  // turned by 90 degrees, like the path
        }
        EXPECT_THAT(starts, testing::Pointwise(testing::FloatNear(0.01f), c.starts));
    }
}

TEST(Text, ShaderIsNotRotatedWithTextOnPath) {
    QORPaint paint = MakeBoxPaint();
    const SkPoint ends[] = {{100, 0}, {200, 0}};
    const SkColor colors[] = {SK_ColorRED, SK_ColorRED, SK_ColorBLUE, SK_ColorBLUE};
    const SkScalar stops[] = {0, 0.5f, 0.5f, 1};
    paint.SetShader(SkGradientShader::MakeLinear(ends, colors, stops, 4, SkTileMode::kClamp)
                        ->makeWithLocalMatrix(SkMatrix::Translate(-100, 0)));
    // The shader's own matrix moves the gradient by 100 pixels, so that it is red left of x = 50
    // and blue right of it. The path runs straight down, so the letter lies on its side and reaches
    // from x = 20 to 90.
    Testing::Raster raster(100, 100);
    Text::DrawTextOnPath(raster.GetCanvas(), paint, u"A", MakeLine(20, 10, 20, 90), /*hOffset=*/0,
                         /*vOffset=*/0);
    EXPECT_EQ(raster.At(30, 30), SK_ColorRED);
    EXPECT_EQ(raster.At(80, 30), SK_ColorBLUE);
}

TEST(Text, GetTextPathFollowsAlignment) {
    // The text has an advance of 100 pixels, which counts for the alignment. Its two boxes, with 10
    // pixels between them, are 90 pixels wide.
    const struct {
        uint32_t alignment;
        SkIRect bounds;
    } cases[] = {
        {QORPaint::ALIGN_LEFT, {200, 30, 290, 100}},
        {QORPaint::ALIGN_HORIZONTAL_CENTER, {150, 30, 240, 100}},
        {QORPaint::ALIGN_RIGHT, {100, 30, 190, 100}},
    };
    for (const auto& c : cases) {
        QORPaint paint = MakeBoxPaint();
        paint.SetTextAlignment(c.alignment);
        QORPathSkia path;
        Text::GetTextPath(paint, u"AA", /*x=*/200, /*y=*/100, &path);
        EXPECT_EQ(path.GetSkiaPath().getBounds().round(), c.bounds);
        EXPECT_TRUE(path.GetSkiaPath().contains(c.bounds.left() + 20, 50));
        EXPECT_FALSE(path.GetSkiaPath().contains(c.bounds.left() + 45, 50));  // between the boxes
    }
}

TEST(Text, GetTextPathKeepsEarlierContentOfPath) {
    QORPathSkia path(SkPath::Rect({0, 0, 10, 10}));
    Text::GetTextPath(MakeBoxPaint(), u"A", /*x=*/200, /*y=*/100, &path);
    // From the top left corner of the earlier rectangle to the bottom right corner of the letter.
    EXPECT_EQ(path.GetSkiaPath().getBounds().round(), SkIRect::MakeLTRB(0, 0, 240, 100));
}

TEST(Text, GetTextPathLogsMissingDestination) {
    testing::internal::CaptureStdout();
    Text::GetTextPath(QORPaint(), u"A", /*x=*/0, /*y=*/0, /*destination=*/nullptr);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("Text: GetTextPath: dstPath is null"));
}

}  // namespace
}  // namespace KIVO::QOR
