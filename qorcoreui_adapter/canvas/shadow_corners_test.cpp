/*
 * Checks that shadows drawn from cached corner pictures look like those that Skia computes as a
 * whole. Paint prepares a bitmap, lets a callback draw the shadow and covers it with a white
 * caster, so both ways go through the same steps and their bitmaps can be compared. The first test
 * keeps one ShadowCorners for its whole table of shapes, so the cache carries over from case to
 * case. The second turns the caster, expects Draw to refuse it, and checks what SkiaCanvas draws
 * instead.
 */
#include "qorcoreui_adapter/canvas/shadow_corners.h"

#include "gtest/gtest.h"
#include "include/core/SkBitmap.h"
#include "include/core/SkCanvas.h"
#include "include/core/SkPath.h"
#include "qorcoreui_adapter/canvas/skia_canvas.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "testing/raster.h"

namespace KIVO::QOR {
namespace {

using Testing::GetLargestDifference;

// The case "card beyond the edges" relies on this size: its caster begins at x = -30 and spans y =
// 420 to 620, so the canvas cuts it off at the left and at 500.
constexpr int WIDTH = 1080;
constexpr int HEIGHT = 500;

/// Draws a caster over its shadow, on a light background.
template <typename DrawShadow>
SkBitmap Paint(const SkMatrix& matrix, const SkPath& caster, const DrawShadow& drawShadow) {
    SkBitmap pixels;
    pixels.allocN32Pixels(WIDTH, HEIGHT);
    SkCanvas canvas(pixels);
    // The channels are 244, 234 and 242, close to the background of 235 for which ToPixel corrects
    // its rounding. On a dark background the pictures could differ more from Skia's shadow.
    canvas.clear(0xFFF4EAF2);
    canvas.setMatrix(matrix);
    // The caster below is drawn with the same matrix, so the callback has to leave it unchanged.
    // ShadowCorners::Draw resets it for its pictures, but restores it on return.
    drawShadow(canvas);
    SkPaint white;
    white.setColor(SK_ColorWHITE);
    white.setAntiAlias(true);
    canvas.drawPath(caster, white);
    return pixels;
}

ShadowCorners::ShadowInfo MakeInfo(int elevation) {
    ShadowCorners::ShadowInfo info;
    info.elevation = elevation;
    info.translationZ = 0;
    // The colour needs no alpha of its own: DrawWithSkia replaces it with ambientAlpha or
    // spotAlpha, multiplied by the opacity.
    info.spotColor = info.ambientColor = 0x362A7A;
    return info;
}

SkBitmap PaintWithSkia(const SkMatrix& matrix, const SkPath& caster,
                       const ShadowCorners::ShadowInfo& info) {
    return Paint(matrix, caster,
                 [&](SkCanvas& canvas) { ShadowCorners::DrawWithSkia(canvas, caster, info); });
}

/// ShadowCorners draws a shadow from cached pictures of its corners.
TEST(ShadowCorners, DrawTheSameShadowAsSkia) {
    const SkRRect card = SkRRect::MakeRectXY(SkRect::MakeWH(400, 200), 42, 42);
    SkRRect leaf;
    // Clockwise from the upper left corner: one sharp, two elliptical and one circular, so a
    // mix-up of corners or of width and height would show.
    const SkVector radii[] = {{0, 0}, {60, 30}, {10, 10}, {35, 70}};
    leaf.setRectRadii(SkRect::MakeWH(300, 250), radii);
    // The radius is half the height, so there is no left or right edge and the corners' pictures
    // meet in the middle. In the case "pill" that is y = 100 + 65.5 = 165.5, which RemoveOverlaps
    // rounds to 166.
    const SkRRect pill = SkRRect::MakeRectXY(SkRect::MakeWH(600, 131), 65.5f, 65.5f);
    SkRRect halfPill;
    // Only the right side is fully round. But RemoveOverlaps uses one height for both upper
    // corners and one for both lower ones, so the left side has no edge either.
    const SkVector rightRadii[] = {{0, 0}, {60, 60}, {60, 60}, {10, 10}};
    halfPill.setRectRadii(SkRect::MakeWH(300, 120), rightRadii);
    const struct {
        const char* name;
        SkRRect caster;
        SkMatrix matrix;
        int elevation;
        int tolerance = 1;  // the largest difference in a colour channel
    } cases[] = {
        {"card", card, SkMatrix::Translate(48, 100), 12},
        {"card under the light", card, SkMatrix::Translate(340, 30), 12},
        {"card beyond the edges", card, SkMatrix::Translate(-30, 420), 30},
        {"scaled card", card, SkMatrix::Scale(1.5f, 0.8f).postTranslate(90, 90), 20},
        {"high card", card, SkMatrix::Translate(300, 120), 30},
        {"sharp rectangle", SkRRect::MakeRect(SkRect::MakeWH(200, 120)),
         SkMatrix::Translate(70, 80), 8},
        {"unequal corners", leaf, SkMatrix::Translate(640, 110), 15},
        // Skia's shadow has a hole below its caster. A pixel whose centre lies on the rim of the
        // hole may come out either way, and shows a little through the caster's soft edge.
        {"card between the pixels", card, SkMatrix::Translate(600.4f, 200.7f), 12,
         /*tolerance=*/2},
        {"pill", pill, SkMatrix::Translate(90, 100), 12},
        {"low pill", pill, SkMatrix::Translate(300, 180), 2},
        {"high pill", pill, SkMatrix::Translate(60, 150), 60},
        {"scaled pill", pill, SkMatrix::Scale(0.8f, 1.5f).postTranslate(90, 90), 20},
        {"upright pill", SkRRect::MakeRectXY(SkRect::MakeWH(91, 320), 45.5f, 45.5f),
         SkMatrix::Translate(700, 60), 12},
        {"half a pill", halfPill, SkMatrix::Translate(400, 100), 12},
        {"small disc", SkRRect::MakeOval(SkRect::MakeWH(40, 40)), SkMatrix::Translate(100, 100), 9},
        {"flat oval", SkRRect::MakeOval(SkRect::MakeWH(400, 40)), SkMatrix::Translate(390, 300),
         10},
        {"small rectangle", SkRRect::MakeRect(SkRect::MakeWH(9, 5)), SkMatrix::Translate(700, 100),
         15},
    };
    // Shared on purpose: if PictureKey lacked something that a picture depends on, a case could
    // get the picture of an earlier one and fail.
    ShadowCorners corners;
    for (const auto& [name, caster, matrix, elevation, tolerance] : cases) {
        const SkPath path = caster.isOval() ? SkPath::Oval(caster.rect()) : SkPath::RRect(caster);
        const ShadowCorners::ShadowInfo info = MakeInfo(elevation);
        const SkBitmap drawnBySkia = PaintWithSkia(matrix, path, info);
        // The second drawing finds the pictures of the first in the cache.
        for (const char* pictures : {"new", "kept"}) {
            const SkBitmap drawnFromPictures = Paint(matrix, path, [&](SkCanvas& canvas) {
                EXPECT_TRUE(corners.Draw(canvas, path, info)) << name;
            });
            EXPECT_LE(GetLargestDifference(drawnFromPictures, drawnBySkia), tolerance)
                << name << ", " << pictures;
        }
    }
}

/// For a turned caster there are no pictures, so SkiaCanvas has Skia compute the shadow.
TEST(ShadowCorners, LeaveTurnedCasterToSkia) {
    const SkPath card = SkPath::RRect(SkRRect::MakeRectXY(SkRect::MakeWH(400, 200), 42, 42));
    const SkMatrix matrix = SkMatrix::RotateDeg(20).postTranslate(300, 100);
    const ShadowCorners::ShadowInfo info = MakeInfo(/*elevation=*/12);
    const SkBitmap drawnBySkiaCanvas = Paint(matrix, card, [&](SkCanvas& canvas) {
        // Draw gives up before it touches the canvas, so the shadow is painted only once, by the
        // next call.
        EXPECT_FALSE(ShadowCorners().Draw(canvas, card, info));
        SkiaCanvas::DrawShadow(&canvas, QORPathSkia(card), info);
    });
    EXPECT_LE(GetLargestDifference(drawnBySkiaCanvas, PaintWithSkia(matrix, card, info)), 1);
}

}  // namespace
}  // namespace KIVO::QOR
