/*
 * Tests the state of a paint by its getters and by what it draws. The two can differ: a paint
 * stores the parameters of dashes, colour matrix and shadow, but also the effects made from them,
 * and some calls change only one of these. The helpers therefore draw on a small raster and read
 * back pixels, while the tests compare these with the getters. Other tests cover copying, refused
 * input, shadows, the comparisons for text layout, and alignment.
 */
#include "qorcoreui_adapter/paint/qor_paint.h"

#include "gmock/gmock.h"
#include "include/core/SkColorFilter.h"
#include "include/core/SkPathEffect.h"
#include "qorcoreui_adapter/canvas/op_items.h"
#include "qorcoreui_adapter/paint/draw_with_shadow.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

// 4 pixels drawn and 6 left out make a period of 10, which is just the length of the line in
// DrawnLine.
constexpr float DASH[] = {4, 6};
// Each row of 5 numbers makes one channel of the result from red, green, blue, alpha and a
// constant. The first row takes blue and the third takes red.
constexpr float SWAP_RED_AND_BLUE[] = {0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1, 0};

// Goes through DrawWithShadow, which gives the callback the SkPaint to draw with, so that the
// shadow tests see more than the plain shape.
void DrawRect(Testing::Raster& raster, const SkRect& rect, const Brush& paint) {
    DrawWithShadow(raster.GetCanvas(), paint,
                   [&](const SkPaint& skPaint) { raster->drawRect(rect, skPaint); });
}

/// Draws a horizontal line over 10 pixels. Returns "#" for each pixel that is coloured, and "." for
/// each other one.
std::string DrawnLine(const QORPaint& paint) {
    Testing::Raster raster(10, 3);
    // The stroke settings go to a copy, so the paint under test stays as it is. Colour filter and
    // path effect come along with the copy.
    SkPaint stroke = paint.GetSkPaint();
    stroke.setStyle(SkPaint::kStroke_Style);
    stroke.setStrokeWidth(3);
    // Soft edges would leave partly coloured pixels at the ends of dashes, and the test against 0
    // would count them as drawn.
    stroke.setAntiAlias(false);
    raster->drawLine(0, 1.5f, 10, 1.5f, stroke);
    std::string line;
    for (int x = 0; x < 10; ++x) {
        line += raster.At(x, 1) == 0 ? '.' : '#';
    }
    return line;
}

uint32_t DrawnColor(const QORPaint& paint) {
    Testing::Raster raster(3, 3);
    DrawRect(raster, SkRect::MakeWH(3, 3), paint);
    return raster.At(1, 1);
}

// Serves for new paints and for those after Reset. Anti-aliasing is left out because it differs
// between the two: on at first, off after Reset.
void ExpectDefaults(const QORPaint& paint) {
    EXPECT_EQ(paint.GetColor(), 0xFF000000u);
    EXPECT_EQ(paint.GetTextSize(), 24);
    EXPECT_EQ(paint.GetTextAlignment(), QORPaint::ALIGN_LEFT);
    EXPECT_EQ(paint.GetMaxLines(), 2147483647);
    EXPECT_EQ(paint.GetLineHeightCoefficient(), 1);
    EXPECT_EQ(paint.GetScaleX(), 1);
    EXPECT_EQ(paint.GetBidiFlags(), 2);  // minikin::Bidi::DEFAULT_LTR
    EXPECT_EQ(paint.GetBlurDrawLooper(), (QORBlurDrawLooper{0, 0, 0, 0xFFFFFFFF}));
    EXPECT_THAT(paint.GetGradientShaderColors(), testing::ElementsAre(0xFF000000, 0xFF000000));
    EXPECT_EQ(paint.GetFontFeatureSettings(), "");
    EXPECT_FALSE(paint.HasDash());
    EXPECT_FALSE(paint.HasColorMatrix());
    EXPECT_EQ(paint.GetShadow().radius, 0);
}

TEST(QORPaint, ResetRestoresDefaultsExceptAntiAliasing) {
    QORPaint paint;
    ExpectDefaults(paint);
    EXPECT_TRUE(paint.GetSkPaint().isAntiAlias());

    paint.SetColor(0x12345678);
    paint.SetTextSize(30);
    paint.SetGradientShaderColors({1, 2});
    paint.SetFontFeatureSettings("smcp");
    paint.SetDashPathEffectIntervals(DASH, 2);
    paint.SetQORPaintColorFilter(SWAP_RED_AND_BLUE);
    paint.SetBlurDrawLooper({1, 2, 3, 4});
    paint.Reset();
    ExpectDefaults(paint);
    EXPECT_FALSE(paint.GetSkPaint().isAntiAlias());
    // The getters have only shown that the parameters are gone. The unbroken line shows that the
    // path effect has been removed too.
    EXPECT_EQ(DrawnLine(paint), "##########");
}

/// Sets dashes, a colour matrix and a shadow. Does not return a new paint, because copying that
/// could lose some of its parameters.
void SetEffects(QORPaint& paint) {
    paint.SetColor(0xFFFF0000);
    // The corners must come before the dashes, because each of them replaces the path effect of
    // the other. The radius remains readable although the dashes win.
    paint.SetCornerPathEffectRadius(9);
    paint.SetDashPathEffectPhase(2);
    paint.SetDashPathEffectIntervals(DASH, 2);
    paint.SetQORPaintColorFilter(SWAP_RED_AND_BLUE);
    // The offset of 20 pixels keeps the shadow out of the raster of DrawnColor, which is 3 pixels
    // wide, so the shadow cannot tint the result.
    paint.SetBlurDrawLooper({.dx = 20, .radius = 3, .color = 0xFF00FF00});
}

TEST(QORPaint, CopiesDrawTheSame) {
    QORPaint paint;
    SetEffects(paint);
    paint.SetUnderlineThickness(7);

    const QORPaint copy(paint);
    QORPaint assigned;
    assigned = paint;
    // The copy constructor and the assignment are tested side by side because they keep different
    // parameters, but must draw alike.
    const QORPaint* const copies[] = {&copy, &assigned};
    for (const QORPaint* same : copies) {
        // Dashes of 4 pixels with gaps of 6. The phase leaves out the first 2 pixels.
        EXPECT_EQ(DrawnLine(*same), "##......##");
        EXPECT_EQ(DrawnColor(*same), 0xFF0000FF);  // red has become blue
        // GetShadow is compared with the parameters of the original, since GetBlurDrawLooper of
        // the constructed copy returns an empty shadow.
        EXPECT_EQ(same->GetShadow(), paint.GetBlurDrawLooper());
        EXPECT_TRUE(same->HasColorMatrix());
        EXPECT_EQ(same->GetColorMatrix(), paint.GetColorMatrix());
        EXPECT_EQ(same->GetDashIntervalCount(), 2);
        EXPECT_EQ(same->GetDashPhase(), 2);
        EXPECT_EQ(same->GetUnderlineThickness(), 7);
        EXPECT_EQ(same->GetCornerPathEffectRadius(), 9);
    }
}

// HasDash and GetBlurDrawLooper tell what parameters are stored, not what is drawn: such a copy
// still has its dashes and shadow, as CopiesDrawTheSame shows. Code that needs the real shadow
// must use GetShadow.
TEST(QORPaint, CopyConstructorForgetsParametersOfDashesAndShadow) {
    QORPaint paint;
    SetEffects(paint);
    const QORPaint copy(paint);
    EXPECT_FALSE(copy.HasDash());
    EXPECT_EQ(copy.GetDashIntervals()[0], 0);
    EXPECT_EQ(copy.GetBlurDrawLooper(), QORBlurDrawLooper());
}

TEST(QORPaint, AssignmentKeepsParametersOfDashesAndShadow) {
    QORPaint paint;
    SetEffects(paint);
    QORPaint assigned;
    assigned = paint;
    EXPECT_TRUE(assigned.HasDash());
    // The second interval is the gap of DASH.
    EXPECT_EQ(assigned.GetDashIntervals()[1], 6);
    EXPECT_EQ(assigned.GetBlurDrawLooper(), paint.GetBlurDrawLooper());
}

// The later calls replace the colour filter and remove the path effect. A copy that made its
// effects again from older parameters would turn blue and dashed, where green and an unbroken line
// are expected.
TEST(QORPaint, CopiesKeepEffectsThatReplacedColorMatrixAndDashes) {
    QORPaint paint;
    paint.SetColor(0xFFFF0000);
    paint.SetQORPaintColorFilter(SWAP_RED_AND_BLUE);
    paint.SetColorFilter(SkColorFilters::Blend(0xFF00FF00, SkBlendMode::kSrcIn));
    paint.SetDashPathEffectIntervals(DASH, 2);
    paint.SetPathEffect(nullptr);

    const QORPaint copy(paint);
    QORPaint assigned;
    assigned = paint;
    const QORPaint* const copies[] = {&copy, &assigned};
    for (const QORPaint* same : copies) {
        EXPECT_EQ(DrawnColor(*same), 0xFF00FF00);
        EXPECT_EQ(DrawnLine(*same), "##########");
    }
}

TEST(QORPaint, AssignmentFromCopyConstructedPaintKeepsShadow) {
    QORPaint paint;
    paint.SetBlurDrawLooper({1, 2, 3, 4});
    QORPaint assigned;
    // An assignment that set up the shadow anew from GetBlurDrawLooper would lose it here.
    assigned = QORPaint(paint);  // this copy has a shadow, but GetBlurDrawLooper returns none
    EXPECT_EQ(assigned.GetShadow().radius, 3);
}

// The original changes after it has been copied, so data shared between the two would show up in
// the copy. The last check makes sure that new paints are not affected either.
TEST(QORPaint, ChangesDoNotAffectCopies) {
    QORPaint paint;
    paint.SetFontFeatureSettings("smcp");
    const QORPaint copy(paint);
    paint.SetFontFeatureSettings("liga");
    paint.SetGradientShaderColors({1, 2});
    paint.SetQORPaintColorFilter(SWAP_RED_AND_BLUE);
    EXPECT_EQ(copy.GetFontFeatureSettings(), "smcp");
    EXPECT_EQ(copy.GetGradientShaderColors()[0], 0xFF000000);
    EXPECT_EQ(copy.GetColorMatrix()[2], 0);
    EXPECT_EQ(QORPaint().GetFontFeatureSettings(), "");
}

TEST(QORPaint, DashNeedsEvenCountFromTwoToTwenty) {
    // There are 24 values so that even the largest count tried stays inside the array. Refused
    // counts include negative ones, odd ones such as 3, and 22, which is even but too large.
    const std::vector<float> intervals(24, 1);
    for (int count = -2; count <= 24; ++count) {
        QORPaint paint;
        paint.SetDashPathEffectIntervals(intervals.data(), count);
        const bool accepted = count >= 2 && count <= 20 && count % 2 == 0;
        EXPECT_EQ(paint.HasDash(), accepted) << count;
        EXPECT_EQ(paint.GetDashIntervalCount(), accepted ? count : 0) << count;
        EXPECT_EQ(paint.GetSkPaint().getPathEffect() != nullptr, accepted) << count;
    }
}

TEST(QORPaint, RejectedDashKeepsPreviousPathEffect) {
    QORPaint paint;
    paint.SetDashPathEffectIntervals(DASH, 2);
    // With accepted dashes, a new phase takes effect at once. It may also be set before the
    // dashes, as SetEffects does.
    paint.SetDashPathEffectPhase(2);
    EXPECT_EQ(DrawnLine(paint), "##......##");

    // Refused intervals clear the stored dash, but not the path effect. HasDash is then false
    // although dashes are still drawn.
    paint.SetDashPathEffectIntervals(nullptr, 2);
    EXPECT_FALSE(paint.HasDash());
    EXPECT_EQ(DrawnLine(paint), "##......##");
    // No stored dash is left to build a new effect from, so the line keeps the old phase of 2.
    paint.SetDashPathEffectPhase(0);
    EXPECT_EQ(DrawnLine(paint), "##......##");
    EXPECT_EQ(paint.GetDashPhase(), 0);  // only for later dashes
}

TEST(QORPaint, CornersAndDashesReplaceEachOther) {
    QORPaint paint;
    paint.SetDashPathEffectIntervals(DASH, 2);
    // The sign of the radius decides: 0 changes nothing, a positive radius replaces the effect,
    // and a negative one removes it.
    paint.SetCornerPathEffectRadius(0);  // keeps the present effect
    EXPECT_EQ(DrawnLine(paint), "####......");

    paint.SetCornerPathEffectRadius(5);
    EXPECT_EQ(DrawnLine(paint), "##########");
    // A straight line has no corners to round, so it looks the same with this effect as with none.
    // Only the pointer tells them apart.
    EXPECT_NE(paint.GetSkPaint().getPathEffect(), nullptr);

    paint.SetCornerPathEffectRadius(-1);  // removes the effect
    EXPECT_EQ(paint.GetSkPaint().getPathEffect(), nullptr);
    EXPECT_EQ(paint.GetCornerPathEffectRadius(), -1);
}

TEST(QORPaint, LastColumnOfColorMatrixRangesTo255) {
    QORPaint paint;
    paint.SetColor(0xFF102030);  // the green channel becomes 0x20 + 100 = 0x84
    // The 100 stands in the last column of the green row. If it were taken as a fraction of 1,
    // green would be limited to 0xFF and not become 0x84.
    const float addGreen[] = {1, 0, 0, 0, 0, 0, 1, 0, 0, 100, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};
    paint.SetQORPaintColorFilter(addGreen);
    EXPECT_EQ(DrawnColor(paint), 0xFF108430u);
}

TEST(QORPaint, NullColorMatrixKeepsColorFilter) {
    QORPaint paint;
    paint.SetColor(0xFFFF0000);
    paint.SetQORPaintColorFilter(SWAP_RED_AND_BLUE);
    // Null clears only the stored matrix, much as refused intervals do with dashes. Red is still
    // drawn as blue.
    paint.SetQORPaintColorFilter(nullptr);
    EXPECT_FALSE(paint.HasColorMatrix());
    EXPECT_EQ(DrawnColor(paint), 0xFF0000FFu);
}

TEST(QORPaint, ShadowIsMovedAndBlurred) {
    Testing::Raster raster(60, 20);
    QORPaint paint;
    paint.SetColor(0xFF0000FF);
    paint.SetBlurDrawLooper({.dx = 30, .radius = 1, .color = 0xFFFF0000});
    const SkRect rect = SkRect::MakeXYWH(5, 5, 10, 10);
    DrawRect(raster, rect, paint);

    // The rectangle covers x from 5 to 15, and its shadow 30 pixels further covers 35 to 45, so
    // they do not overlap.
    EXPECT_EQ(raster.At(10, 10), 0xFF0000FF);  // the middle of the rectangle
    EXPECT_EQ(raster.At(40, 10), 0xFFFF0000);  // the middle of the shadow
    // The left edge of the shadow is at x = 35, and blurred on both sides.
    EXPECT_LT(SkColorGetA(raster.At(35, 10)), 255u);
    EXPECT_GT(SkColorGetA(raster.At(34, 10)), 0u);
}

TEST(QORPaint, BlurRadiusIsConvertedToSigma) {
    EXPECT_FLOAT_EQ(BlurRadiusToSigma(3), 2.23205f);  // 3 / sqrt(3) + 0.5
}

TEST(QORPaint, ShadowWithoutRadiusIsNotDrawn) {
    Testing::Raster raster(60, 20);
    QORPaint paint;
    // A visible shadow is set first, so that the test shows a radius of 0 removing it, not merely
    // failing to add one.
    paint.SetBlurDrawLooper({.dx = 30, .radius = 1, .color = 0xFFFF0000});
    paint.SetBlurDrawLooper({.dx = 30, .radius = 0, .color = 0xFFFF0000});
    DrawRect(raster, SkRect::MakeXYWH(5, 5, 10, 10), paint);
    EXPECT_EQ(raster.At(40, 10), 0u);
}

/// A shadow of half the full alpha, 30 pixels to the right of its shape.
constexpr QORBlurDrawLooper PALE_SHADOW{.dx = 30, .radius = 1, .color = 0x80FF0000};

/// Draws a square with a paint that has PALE_SHADOW, and returns the alpha of the shadow.
unsigned GetAlphaOfDrawnShadow(const Brush& paint) {
    Testing::Raster raster(60, 20);
    // The shadow covers x from 30 to 50. At its middle, 10 pixels from both sides, a blur of
    // radius 1 does not lower the alpha, and the square itself ends at 20.
    DrawRect(raster, SkRect::MakeWH(20, 20), paint);
    return SkColorGetA(raster.At(40, 10));
}

TEST(QORPaint, ShadowIgnoresAlphaOfPaint) {
    QORPaint paint;
    paint.SetBlurDrawLooper(PALE_SHADOW);
    // Even with an alpha of 0, where the shape itself is invisible, the shadow keeps its full
    // 0x80.
    for (float alpha : {0.0f, 0.5f, 1.0f}) {
        paint.setAlphaf(alpha);
        EXPECT_EQ(GetAlphaOfDrawnShadow(paint), 0x80u) << alpha;
    }
}

TEST(QORPaint, ShadowFadesWithLayer) {
    QORPaint paint;
    paint.SetBlurDrawLooper(PALE_SHADOW);
    PaintOpItem recorded(paint);
    // The alpha of the layer is set anew for each frame, and does not add up.
    for (int frame = 0; frame < 2; ++frame) {
        // If the second call worked on the result of the first, the alpha would fall to 0x08, far
        // outside the tolerance.
        recorded.ApplyLayerAlpha(0.25f);
        EXPECT_NEAR(GetAlphaOfDrawnShadow(*recorded.GetPaint()), 0x20, 1);  // a quarter of 0x80
    }
}

TEST(QORPaint, AlphaIsClamped) {
    QORPaint paint;
    paint.setAlphaf(1.7f);
    EXPECT_EQ(paint.GetSkPaint().getAlphaf(), 1);
    paint.setAlphaf(-0.2f);
    EXPECT_EQ(paint.GetSkPaint().getAlphaf(), 0);
}

TEST(QORPaint, ComparisonsFindChangesThatAffectTextLayout) {
    // Names the one comparison that must notice a change. Each setting belongs to a single group,
    // and IsSameTextSpec must notice the changes of all three.
    enum Difference { NONE, PARAGRAPH, TEXT, FONT };
    // Static, because a lambda can become a plain function pointer only if it captures nothing,
    // and a static variable needs no capture.
    static const Font emptyFont;
    const struct {
        const char* name;
        void (*change)(QORPaint&);
        Difference difference;
    } cases[] = {
        {"nothing", [](QORPaint&) {}, NONE},
        {"colour", [](QORPaint& p) { p.SetColor(0); }, NONE},
        {"the same font", [](QORPaint& p) { p.SetFont(&p.GetFont()); }, NONE},
        {"lines", [](QORPaint& p) { p.SetMultipleLine(true); }, PARAGRAPH},
        {"alignment", [](QORPaint& p) { p.SetTextAlignment(QORPaint::ALIGN_RIGHT); }, PARAGRAPH},
        {"size", [](QORPaint& p) { p.SetTextSize(25); }, PARAGRAPH},
        {"line limit", [](QORPaint& p) { p.SetMaxLines(1); }, PARAGRAPH},
        {"position", [](QORPaint& p) { p.SetPosition(Vector2<float>(0, 1)); }, PARAGRAPH},
        {"stroke", [](QORPaint& p) { p.SetStrokeWidth(1); }, TEXT},
        {"line height", [](QORPaint& p) { p.SetLineHeightCoefficient(2); }, TEXT},
        {"line offset", [](QORPaint& p) { p.SetLineHeightOffset(2); }, TEXT},
        {"letter spacing", [](QORPaint& p) { p.SetLetterSpacing(2); }, TEXT},
        {"word spacing", [](QORPaint& p) { p.SetWordSpacing(2); }, TEXT},
        {"baseline", [](QORPaint& p) { p.SetBaselineShift(1); }, FONT},
        {"direction", [](QORPaint& p) { p.SetBidiFlags(1); }, FONT},
        {"variant", [](QORPaint& p) { p.SetFamilyVariant(1); }, FONT},
        {"scale", [](QORPaint& p) { p.SetScaleX(2); }, FONT},
        {"skew", [](QORPaint& p) { p.SetSkewX(1); }, FONT},
        {"locale", [](QORPaint& p) { p.SetLocaleListId(p.GetLocaleListId() + 1); }, FONT},
        {"font", [](QORPaint& p) { p.SetFont(&emptyFont); }, FONT},
        {"bold", [](QORPaint& p) { p.SetFakeBold(true); }, FONT},
        {"features", [](QORPaint& p) { p.SetFontFeatureSettings("smcp"); }, FONT},
    };
    for (const auto& [name, change, difference] : cases) {
        SCOPED_TRACE(name);
        const QORPaint plain;
        QORPaint changed;
        change(changed);
        // For a text size of 25, where the default is 24, only this comparison and IsSameTextSpec
        // may return false. The other two must not react to settings outside their group.
        EXPECT_EQ(changed.IsSameParagraphStyle(plain), difference != PARAGRAPH);
        EXPECT_EQ(changed.IsSameTextStyle(plain), difference != TEXT);
        EXPECT_EQ(changed.IsSameFontForm(plain), difference != FONT);
        EXPECT_EQ(changed.IsSameTextSpec(plain), difference == NONE);
    }
}

TEST(QORPaint, AlignmentDeterminesTextPosition) {
    // The two directions are independent. Where flags of one direction are combined, the centre
    // wins: centre with right gives 90, not 80, and centre with bottom gives 95, not 90.
    const struct {
        uint32_t alignment;
        float x, y;
    } cases[] = {
        {QORPaint::ALIGN_LEFT, 100, 100},
        {QORPaint::ALIGN_HORIZONTAL_CENTER, 90, 100},
        {QORPaint::ALIGN_RIGHT, 80, 100},
        {QORPaint::ALIGN_HORIZONTAL_CENTER | QORPaint::ALIGN_RIGHT, 90, 100},
        {QORPaint::ALIGN_VERTICAL_CENTER, 100, 95},
        {QORPaint::ALIGN_BOTTOM, 100, 90},
        {QORPaint::ALIGN_RIGHT | QORPaint::ALIGN_VERTICAL_CENTER | QORPaint::ALIGN_BOTTOM, 80, 95},
    };
    for (const auto& [alignment, x, y] : cases) {
        QORPaint paint;
        paint.SetTextAlignment(alignment);
        // The text has 20 x 10 pixels and is aligned to (100, 100).
        EXPECT_EQ(paint.MoveByHorizontalAlign(20, 100), x) << alignment;
        EXPECT_EQ(paint.MoveByVerticalAlign(10, 100), y) << alignment;
    }
}

}  // namespace
}  // namespace KIVO::QOR
