#include <memory>

#include "gtest/gtest.h"
#include "qorcoreui_adapter/paint/color_matrix.h"
#include "qorcoreui_adapter/paint/qor_mask_filter.h"
#include "qorcoreui_adapter/paint/qor_path_effect.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using MaskFilter = std::unique_ptr<QORMaskFilterSkia>;
using PathEffect = std::unique_ptr<QORPathEffectSkia>;

/// Draws a red square from (20, 20) to (40, 40).
Testing::Raster DrawSquareThrough(const MaskFilter& filter) {
    Testing::Raster raster(60, 60);
    SkPaint paint;
    paint.setColor(0xFFC00000);
    paint.setMaskFilter(filter->GetSkMaskFilter());
    raster->drawRect(SkRect::MakeXYWH(20, 20, 20, 20), paint);
    return raster;
}

TEST(QORMaskFilter, BlurStyleSelectsBlurredSides) {
    using Blur = QORMaskFilter::Blur;
    struct Case {
        Blur style;
        bool blursInside, blursOutside;
    };
    const Case cases[] = {
        {Blur::NORMAL, true, true},
        {Blur::SOLID, false, true},
        {Blur::OUTER, false, true},
        {Blur::INNER, true, false},
        // Unknown styles count as NORMAL.
        {Blur(7), true, true},
        {Blur(-1), true, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(static_cast<int>(c.style));
        const MaskFilter blur(Render::CreateSkiaBlurMaskFilter(/*radius=*/4, c.style));
        const Testing::Raster raster = DrawSquareThrough(blur);
        // The left edge of the square is at x = 20.
        const int inside = SkColorGetA(raster.At(21, 30));
        EXPECT_EQ(inside > 0 && inside < 255, c.blursInside);
        EXPECT_EQ(SkColorGetA(raster.At(18, 30)) > 0, c.blursOutside);
    }
}

TEST(QORMaskFilter, BlurWithoutRadiusHasNoSkiaFilter) {
    const MaskFilter none(
        Render::CreateSkiaBlurMaskFilter(/*radius=*/0, QORMaskFilter::Blur::NORMAL));
    EXPECT_EQ(none->GetSkMaskFilter(), nullptr);
}

TEST(QORMaskFilter, EmbossLightsEdgesFacingTheLight) {
    const float direction[] = {1, 1, 1};  // from the top left
    const MaskFilter emboss(Render::CreateSkiaEmbossMaskFilter(direction, /*ambient=*/0.6f,
                                                               /*specular=*/6, /*blurRadius=*/2));
    ASSERT_NE(emboss->GetSkMaskFilter(), nullptr);
    const Testing::Raster raster = DrawSquareThrough(emboss);

    // The left edge is clearly lighter than the right one, and the top edge than the bottom one.
    EXPECT_GT(SkColorGetR(raster.At(20, 30)), SkColorGetR(raster.At(39, 30)) + 50);
    EXPECT_GT(SkColorGetR(raster.At(30, 20)), SkColorGetR(raster.At(30, 39)) + 50);
    EXPECT_EQ(raster.At(30, 30), 0xFFC00000);  // the middle keeps its colour
    EXPECT_EQ(raster.At(18, 30), 0u);          // nothing is drawn outside
}

TEST(QORMaskFilter, EmbossWithoutRadiusHasNoSkiaFilter) {
    const float direction[] = {1, 1, 1};
    const MaskFilter none(Render::CreateSkiaEmbossMaskFilter(direction, /*ambient=*/0.4f,
                                                             /*specular=*/6, /*blurRadius=*/0));
    EXPECT_EQ(none->GetSkMaskFilter(), nullptr);
}

TEST(QORMaskFilter, TableReplacesCoverageUntilReset) {
    uint8_t table[256] = {};
    table[255] = 0x80;  // where the shape covers a pixel fully, it colours half of it
    const MaskFilter filter(Render::CreateSkiaTableMaskFilter(table));
    EXPECT_EQ(SkColorGetA(DrawSquareThrough(filter).At(30, 30)), 0x80u);
    filter->Reset();
    EXPECT_EQ(DrawSquareThrough(filter).At(30, 30), 0xFFC00000);
}

/// Returns the outline that `effect` makes of a line from (0, 0) to (40, 0).
SkPath ApplyToLine(const PathEffect& effect) {
    SkPaint paint;
    paint.setPathEffect(effect->GetSkPathEffect());
    paint.setStyle(SkPaint::kStroke_Style);
    paint.setStrokeWidth(2);
    SkPath line;
    line.lineTo(40, 0);
    SkPath outline;
    paint.getFillPath(line, &outline);
    return outline;
}

TEST(QORPathEffect, DashBeginsAtItsPhase) {
    const float intervals[] = {10, 10};
    const PathEffect dash(Render::CreateSkiaDashPathEffect(intervals, /*count=*/2, /*phase=*/5));
    // The line begins in the middle of a dash, which ends at 5.
    EXPECT_TRUE(ApplyToLine(dash).contains(2, 0));
    EXPECT_FALSE(ApplyToLine(dash).contains(10, 0));
}

TEST(QORPathEffect, DashNeedsEvenNumberOfIntervals) {
    const float intervals[] = {10, 10};
    const PathEffect odd(Render::CreateSkiaDashPathEffect(intervals, /*count=*/1, /*phase=*/5));
    ASSERT_NE(odd, nullptr);
    EXPECT_EQ(odd->GetSkPathEffect(), nullptr);
}

TEST(QORPathEffect, StampIsTurnedInSomeStyles) {
    QORPathSkia stamp;  // upright
    stamp.AddRect(Rect(0, 0, 2, 8), QORPath::Direction::CLOCKWISE);
    SkPath down;
    down.lineTo(0, 40);
    using Style = QORPathEffect::Style;
    struct Case {
        Style style;
        bool turnsStamp;
    };
    const Case cases[] = {
        {Style::TRANSLATE, false},
        {Style::ROTATE, true},
        {Style::MORPH, true},
        {Style(5), false},  // an unknown style counts as TRANSLATE
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(static_cast<int>(c.style));
        const PathEffect effect(
            Render::CreateSkia1DPathEffect(stamp, /*advance=*/20, /*phase=*/0, c.style));
        SkPaint paint;
        paint.setPathEffect(effect->GetSkPathEffect());
        SkPath outline;
        paint.getFillPath(down, &outline);
        // The line runs down, so a turned stamp lies on its side.
        EXPECT_EQ(outline.contains(-5, 1), c.turnsStamp);
        EXPECT_EQ(outline.contains(1, 5), !c.turnsStamp);
    }
}

TEST(QORPathEffect, ComposedEffectOutlivesItsParts) {
    const float intervals[] = {10, 10};
    PathEffect dash(Render::CreateSkiaDashPathEffect(intervals, /*count=*/2, /*phase=*/0));
    PathEffect discrete(Render::CreateSkiaDiscretePathEffect(/*segmentLength=*/3, /*deviation=*/4));
    const PathEffect composed(Render::CreateSkiaComposePathEffect(*discrete, *dash));
    const SkRect dashed = ApplyToLine(dash).getBounds();
    discrete.reset();
    dash.reset();

    // The line is jagged, and still has gaps.
    EXPECT_GT(ApplyToLine(composed).getBounds().height(), dashed.height());
    EXPECT_FALSE(ApplyToLine(composed).contains(15, 0));
}

TEST(QORPathEffect, CornerEffectRoundsCorners) {
    const PathEffect corner(Render::CreateSkiaCornerPathEffect(/*radius=*/5));
    SkPaint paint;
    paint.setPathEffect(corner->GetSkPathEffect());
    SkPath rounded;
    paint.getFillPath(SkPath::Rect(SkRect::MakeWH(20, 20)), &rounded);
    EXPECT_FALSE(rounded.contains(0.5f, 0.5f));
    EXPECT_TRUE(rounded.contains(10, 0.5f));
}

TEST(ColorMatrix, SettersNeedInitialize) {
    const std::unique_ptr<ColorMatrix> matrix(ColorMatrix::Create());
    matrix->SetScale(1, 0.5f, 0.5f, 1);
    EXPECT_EQ(matrix->GetMatrix(), nullptr);

    matrix->Initialize();  // the earlier SetScale has had no effect
    float values[20];
    matrix->GetMatrix()->getRowMajor(values);
    EXPECT_EQ(std::count(values, values + 20, 0), 20);

    matrix->SetScale(1, 0.5f, 0.25f, 1);
    matrix->PostTranslate(0, 0, 0, 7);
    matrix->GetMatrix()->getRowMajor(values);
    EXPECT_EQ(values[6], 0.5f);  // the scale of green
    EXPECT_EQ(values[19], 7);    // the translation of alpha
}

}  // namespace
}  // namespace KIVO::QOR
