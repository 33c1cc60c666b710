/*
 * Checks SkiaCanvas by drawing and then reading pixels back. SkiaCanvasTest gives each of its
 * tests a fresh bitmap of 20 x 20 pixels, and the canvas paints straight into its memory. Drawings
 * pile up there unless a test clears or repaints the bitmap between its cases. One group of tests
 * covers missing canvases, images, points and counts, where nothing may be drawn. Another shrinks
 * bitmaps and shapes, and compares how dark the pixels become with the area that ought to be
 * covered.
 */
#include "qorcoreui_adapter/canvas/skia_canvas.h"

#include <string>

#include "gmock/gmock.h"
#include "include/private/SkShadowFlags.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/paint/qor_shader.h"
#include "testing/raster.h"

namespace KIVO::QOR {

namespace {

constexpr SkColor NOTHING = SK_ColorTRANSPARENT;

/// A canvas over 20 x 20 transparent pixels.
class SkiaCanvasTest : public testing::Test {
protected:
    SkiaCanvasTest() {
        pixels_.allocN32Pixels(20, 20);
        pixels_.eraseColor(NOTHING);
        canvas_.Reset(QORSkiaTexture(pixels_));
        red_.SetColor(SK_ColorRED);
    }

    SkColor At(int x, int y) const { return pixels_.getColor(x, y); }
    // Returns raw premultiplied words. They equal an SkColor only where N32 means BGRA, and in
    // general only for opaque or fully transparent pixels: half-transparent red is stored as
    // 0x80800000, not as 0x80FF0000.
    std::vector<uint32_t> Pixels() const {
        return {pixels_.getAddr32(0, 0), pixels_.getAddr32(0, 0) + 20 * 20};
    }

    SkBitmap pixels_;
    SkiaCanvas canvas_;
    QORPaint red_;
};

StrongPtr<Media::PixelMap> NewPixelMap(
    int width, int height, SkColor color,
    Media::AlphaType alphaType = Media::AlphaType::PREMULTIPLIED) {
    StrongPtr<Media::PixelMap> pixelMap(
        Media::PixelMap::Create({width, height, Media::PixelFormat::BGRA_8888, alphaType})
            .release());
    // Writes SkColor values as BGRA pixels, without premultiplying them and without regard to
    // padding at the end of a row. So `color` should be opaque or fully transparent.
    std::fill_n(reinterpret_cast<SkColor*>(pixelMap->GetPixels()), width * height, color);
    return pixelMap;
}

}  // namespace

TEST(SkiaCanvas, DoesNothingWithoutCanvas) {
    const QORPathSkia path(SkPath::Rect(SkRect::MakeWH(5, 5)));
    const PlatformBitmap bitmap(NewPixelMap(4, 4, SK_ColorRED).Get());
    SkiaCanvas canvas;
    canvas.Initialize(0);
    canvas.DrawPath(path, QORPaint());
    canvas.DrawBitmapCircleShape(&bitmap, {0, 0, 4, 4}, 2, 2, 2);
    canvas.DrawTexture(0, 0, QORSkiaTexture(), QORPaint());
    canvas.ClipRRect({0, 0, 5, 5}, {});
    // The zeros show that no SkCanvas answered, since a fresh one has a save count of 1.
    EXPECT_EQ(canvas.Save(), 0);
    EXPECT_EQ(canvas.SaveLayer({0, 0, 5, 5}, QORPaint()), 0);
    EXPECT_EQ(canvas.GetSaveCount(), 0);
    // Without a canvas, GetMatrix must leave its argument alone. The test starts from a matrix
    // other than the identity, so that a reset to the identity would be noticed.
    SkMatrix matrix = SkMatrix::Scale(2, 2);
    canvas.GetMatrix(matrix);
    EXPECT_EQ(matrix, SkMatrix::Scale(2, 2));
    EXPECT_TRUE(canvas.GetLocalClipBounds().isEmpty());
    EXPECT_FALSE(canvas.QuickReject(50, 50, 60, 60));
}

TEST(SkiaCanvas, OnlyStaticDrawShadowLogsMissingCanvas) {
    const QORPathSkia path(SkPath::Rect(SkRect::MakeWH(5, 5)));
    SkiaCanvas canvas;
    // The member function returns before it reaches the static one, so nothing is logged. The
    // static one gets its canvas from the caller, and reports null.
    testing::internal::CaptureStdout();
    canvas.DrawShadow(path, {});
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");

    testing::internal::CaptureStdout();
    SkiaCanvas::DrawShadow(nullptr, path, {});
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("SkiaCanvas::DrawShadow, canvas is null.\n"));
}

TEST(SkiaCanvas, DoesNothingOnTextureWithoutPixels) {
    SkBitmap withoutPixels;  // like that of a texture for which there was no memory
    // Sets the dimensions but allocates nothing. At 4 bytes a pixel, 30000 x 30000 pixels would
    // take 3.6 GB.
    withoutPixels.setInfo(SkImageInfo::MakeN32Premul(30000, 30000));
    SkiaCanvas canvas;
    canvas.Reset(QORSkiaTexture(withoutPixels));
    canvas.DrawPaint(QORPaint());
    EXPECT_EQ(canvas.Save(), 0);
}

TEST_F(SkiaCanvasTest, UnknownClipOpIntersectsRegionsButSubtractsRectsAndPaths) {
    const auto unknown = static_cast<PlatformCanvas::ClipOp>(5);  // ClipOp names only 0 and 1
    const Rect left(0, 0, 10, 20);
    const QORPathSkia path(SkPath::Rect(left.ToSkRect()));
    const struct {
        std::function<void()> clip;
        bool isLeftDrawn;
    } cases[] = {
        {[&] { canvas_.ClipRegion(left, unknown); }, true},
        {[&] { canvas_.ClipRect(left, unknown); }, false},
        {[&] { canvas_.ClipPath(path, unknown, /*antiAlias=*/true); }, false},
    };
    for (const auto& [clip, isLeftDrawn] : cases) {
        canvas_.Clear();
        // Save and Restore keep the clip of one case from narrowing the next. The clip covers the
        // columns 0 to 9, so intersecting leaves the left half to paint, and subtracting leaves
        // the right half.
        canvas_.Save();
        clip();
        canvas_.DrawPaint(red_);
        canvas_.Restore();
        EXPECT_EQ(At(5, 5), isLeftDrawn ? SK_ColorRED : NOTHING);
        EXPECT_EQ(At(15, 5), isLeftDrawn ? NOTHING : SK_ColorRED);
    }
}

TEST_F(SkiaCanvasTest, ClipRegionTruncatesToWholePixels) {
    // The region reaches from 0.9 to 11.4, which is truncated to 0 and 11.
    canvas_.ClipRegion({0.9f, 0.9f, 10.5f, 10.5f}, PlatformCanvas::INTERSECT);
    EXPECT_EQ(canvas_.GetDeviceClipBounds(), SkIRect::MakeWH(11, 11));
}

TEST_F(SkiaCanvasTest, QuickRejectTakesEdgesNotSize) {
    canvas_.ClipRect({12, 12, 5, 5});
    // The clip begins at 12. An area from 5 with a size of 10 would reach into it.
    EXPECT_TRUE(canvas_.QuickReject(5, 5, 10, 10));
    // Here the edges reach 14, past the beginning of the clip, so the area may be visible. Null is
    // not rejected either.
    EXPECT_FALSE(canvas_.QuickReject(5, 5, 14, 14));
    EXPECT_FALSE(canvas_.QuickReject(nullptr));
}

TEST_F(SkiaCanvasTest, DrawLinesIgnoresIncompleteLine) {
    red_.SetAntiAlias(false);
    const float points[] = {0, 5.5f, 20, 5.5f, 0};  // a line, and one number too many
    // 5 / 2 = 2 points, which make one line. The fifth number is not read as half of a third
    // point.
    canvas_.DrawLines(points, /*count=*/5, /*length=*/5, red_);
    EXPECT_EQ(At(10, 5), SK_ColorRED);
}

TEST_F(SkiaCanvasTest, LinesAndPointsWithInvalidCountAreNotDrawn) {
    red_.SetAntiAlias(false);
    const float points[] = {0, 5.5f, 20, 5.5f, 0};
    canvas_.DrawLines(points, /*count=*/6, /*length=*/5, red_);
    canvas_.DrawLines(points, /*count=*/-4, /*length=*/5, red_);
    canvas_.DrawPoints(/*count=*/-1, points, red_);
    EXPECT_THAT(Pixels(), testing::Each(NOTHING));
}

TEST_F(SkiaCanvasTest, ShapesWithoutSizeAreNotDrawn) {
    const PlatformBitmap bitmap(NewPixelMap(4, 4, SK_ColorRED).Get());
    const Rect part(1, 1, 2, 2);
    // NaN slips through a comparison such as `width <= 0`, which is false for it, so it is tested
    // beside zero.
    for (const float size : {NAN, 0.0f}) {
        const Rect rect(0, 0, size, 20);
        canvas_.DrawRect(rect, red_);
        canvas_.DrawOval(rect, red_);
        canvas_.DrawRoundRect(rect, red_, 2, 2);
        canvas_.DrawArc(rect, /*startAngle=*/0, /*sweepAngle=*/270, /*useCenter=*/true, red_);
        canvas_.DrawCircle(10, 10, size, red_);
        canvas_.DrawBitmapRect(&bitmap, rect, red_);
        canvas_.DrawBitmapNine(&bitmap, part, rect, red_);
        canvas_.DrawBitmapCircleShape(&bitmap, part, 10, 10, size);
        canvas_.DrawBitmapRoundRectShape(&bitmap, part, rect, 2, 2);
    }
    canvas_.DrawPath(QORPathSkia(), red_);
    canvas_.DrawShadow(QORPathSkia(), {});
    EXPECT_THAT(Pixels(), testing::Each(NOTHING));
    // The drawings with a circle or a round rectangle as shape save the canvas to set a clip. A
    // missing restore would leave the count above 1.
    EXPECT_EQ(canvas_.GetSaveCount(), 1) << "every save is restored";
}

TEST_F(SkiaCanvasTest, ArcsWithHugeAnglesTerminate) {
    red_.SetStyle(SkPaint::kStroke_Style);
    red_.SetStrokeWidth(4);
    // DrawArc first reduces the angles: a start of 360 * 2^30 becomes 0, and a sweep beyond ten
    // turns becomes 3600 plus its remainder by 360, with the same sign. The stroke is 4 wide
    // around the left edge of the oval at x = 2, so pixel (2, 10) is red once the arc has passed
    // half a turn.
    const struct {
        float start;
        float sweep;
        SkColor leftmostPixel;
    } cases[] = {
        // Huge angles still draw an arc. Angles that are not finite draw nothing.
        {0, 3e38f, SK_ColorRED},
        {0, -1e12f, SK_ColorRED},
        {360.0f * (1 << 30), 359.5f, SK_ColorRED},
        {0, INFINITY, NOTHING},
        {0, NAN, NOTHING},
        {INFINITY, 359.5f, NOTHING},
    };
    for (const auto& [start, sweep, leftmostPixel] : cases) {
        canvas_.Clear();
        canvas_.DrawArc({2, 2, 16, 16}, start, sweep, /*useCenter=*/true, red_);
        EXPECT_EQ(At(2, 10), leftmostPixel) << start << ", " << sweep;
    }
}

TEST_F(SkiaCanvasTest, InvalidVerticesAreNotDrawn) {
    const float triangle[] = {0, 0, 20, 0, 0, 20};
    const uint16_t indices[] = {0, 1, 2, 0, 1, 65535};  // there is no vertex 65535
    struct Vertices {
        int mode = SkVertices::kTriangles_VertexMode;
        int positionCount = 6;  // of floats, two for each vertex
        const uint16_t* indices = nullptr;
        int indexCount = 0;
    };
    // Fields that a call leaves out keep the values of a plain triangle, so each call names just
    // what differs. Pixel (3, 3) lies well inside the triangle, where x + y is less than 20.
    const auto isDrawn = [&](const Vertices& vertices) {
        canvas_.Clear();
        canvas_.DrawVertices(static_cast<SkVertices::VertexMode>(vertices.mode), triangle,
                             /*texCoords=*/nullptr, /*colors=*/nullptr, vertices.indices,
                             vertices.positionCount, vertices.indexCount, red_);
        return At(3, 3) == SK_ColorRED;
    };
    EXPECT_TRUE(isDrawn({.indices = indices, .indexCount = 3}));
    // Without indices, DrawVertices sets their count to 0, and the vertices are taken in order.
    // The stated count of 3 must not make it read from null.
    EXPECT_TRUE(isDrawn({.indices = nullptr, .indexCount = 3}));
    // The sixth index is 65535, but the triangle has only the vertices 0 to 2.
    EXPECT_FALSE(isDrawn({.indices = indices, .indexCount = 6}));
    EXPECT_FALSE(isDrawn({.indices = indices, .indexCount = -3}));
    EXPECT_FALSE(isDrawn({.positionCount = -6}));
    EXPECT_FALSE(isDrawn({.mode = SkVertices::kLast_VertexMode + 1}));
}

TEST_F(SkiaCanvasTest, MeshStretchesImageOverItsCells) {
    // The left half of the image is green, the right half blue.
    const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(100, 50, SK_ColorBLUE);
    SkColor* row = reinterpret_cast<SkColor*>(pixelMap->GetPixels());
    for (int y = 0; y < 50; ++y, row += 100) {
        std::fill_n(row, 50, SK_ColorGREEN);
    }
    const PlatformBitmap bitmap(pixelMap.Get());
    // Two cells side by side, the left one three times as wide as the right one. Their corners are
    // three vertices at the top, then three at the bottom.
    const float vertices[] = {0, 0, 15, 0, 20, 0, 0, 20, 15, 20, 20, 20};
    // The columns get the texture coordinates 0, 50 and 100. At x = 13.5, the left cell shows 13.5
    // / 15 * 50 = 45, which is green. An even stretch over all 20 pixels would show 67.5 there,
    // which is blue.
    canvas_.DrawDeformedPixelMap(&bitmap, {2, 1, /*colors=*/nullptr, vertices}, QORPaint());
    EXPECT_EQ(At(1, 1), SK_ColorGREEN);
    EXPECT_EQ(At(13, 18), SK_ColorGREEN);
    EXPECT_EQ(At(17, 1), SK_ColorBLUE);
    EXPECT_EQ(At(19, 18), SK_ColorBLUE);
}

TEST_F(SkiaCanvasTest, BitmapWithoutImageDrawsNothing) {
    const PlatformBitmap empty;
    const float vertices[] = {0, 0, 20, 0, 0, 20, 20, 20};
    const Rect rect(0, 0, 20, 20);
    // The paint has a shadow, so that drawing the shadow also has to cope with the missing image.
    red_.SetBlurDrawLooper({.dx = 1, .dy = 1, .radius = 2, .color = SK_ColorBLACK});
    for (const PlatformBitmap* bitmap : {&empty, static_cast<const PlatformBitmap*>(nullptr)}) {
        canvas_.DrawBitmap(bitmap, 0, 0, red_);
        canvas_.DrawBitmapRect(bitmap, rect, red_);
        canvas_.DrawBitmapRect(bitmap, rect, rect, red_);
        canvas_.DrawBitmapCircleShape(bitmap, rect, 10, 10, 10);
        canvas_.DrawBitmapRoundRectShape(bitmap, rect, rect, 2, 2);
        canvas_.DrawBitmapNine(bitmap, rect, rect, red_);
        canvas_.DrawBitmapLattice(bitmap, {}, rect, red_);
        canvas_.DrawDeformedPixelMap(bitmap, {1, 1, /*colors=*/nullptr, vertices}, red_);
    }
    canvas_.DrawTexture(0, 0, QORSkiaTexture(), red_);
    // This texture has pixels, but no image before a call of SetSkImage.
    canvas_.DrawTextureWithImage(0, 0, QORSkiaTexture(pixels_), red_);
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(At(i, i), NOTHING);
    }
}

TEST_F(SkiaCanvasTest, LatticeMayLackBoundsTypesAndColours) {
    const PlatformBitmap bitmap(NewPixelMap(10, 10, SK_ColorBLUE).Get());
    // One division on each axis makes four cells, counted row by row: the pixels (2, 2), (12, 2),
    // (2, 12) and (12, 12) lie in the cells 0 to 3.
    const int32_t division = 5;
    // The first three cells show a colour, nothing, and a colour that is missing. The fourth has no
    // type, so it shows the image.
    const uint8_t types[] = {2, 1, 2};
    const uint32_t color = SK_ColorGREEN;
    const PlatformCanvas::Lattice lattice{
        .xDivisions = &division,
        .xCount = 1,
        .yDivisions = &division,
        .yCount = 1,
        .rectTypes = types,
        .rectTypeCount = 3,
        .left = 4,
        .top = 0,
        .right = 4,  // like `left`, so the bounds have no area
        .bottom = 10,
        .colors = &color,
        .colorCount = 1,
    };
    canvas_.DrawBitmapLattice(&bitmap, lattice, {0, 0, 20, 20}, QORPaint());
    EXPECT_EQ(At(2, 2), SK_ColorGREEN);
    EXPECT_EQ(At(12, 2), NOTHING);
    EXPECT_EQ(At(2, 12), NOTHING) << "a fixed colour that is missing";
    EXPECT_EQ(At(12, 12), SK_ColorBLUE);
}

TEST_F(SkiaCanvasTest, PolylineShadowReplacesMissingColoursByPaintColour) {
    // The gradient runs from blue at x = 5 to its missing second colour at x = 15.
    red_.SetGradientShaderColors({static_cast<int64_t>(SK_ColorBLUE)});
    canvas_.DrawPolylineShadow({{0, 0}, {20, 0}, {20, 20}, {0, 20}}, {5, 0}, {15, 0}, red_);
    // Both pixels lie beyond the ends of the gradient, where kClamp repeats the end colours
    // unmixed.
    EXPECT_EQ(At(1, 1), SK_ColorBLUE);
    EXPECT_EQ(At(18, 1), SK_ColorRED);
}

TEST_F(SkiaCanvasTest, PolylineShadowWithoutPointsDrawsNothing) {
    canvas_.DrawPolylineShadow(/*points=*/{}, {0, 0}, {9, 9}, red_);
    EXPECT_THAT(Pixels(), testing::Each(NOTHING));
}

TEST_F(SkiaCanvasTest, ImageShadowFollowsItsOpaquePixels) {
    // A bar of 4 pixels in a transparent picture of 16.
    const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(16, 16, NOTHING);
    std::fill_n(reinterpret_cast<SkColor*>(pixelMap->GetPixels()) + 16 * 2, 16 * 4, SK_ColorRED);
    const PlatformBitmap bitmap(pixelMap.Get());
    QORPaint paint;
    paint.SetBlurDrawLooper({.dy = 8, .radius = 1, .color = SK_ColorBLACK});
    canvas_.DrawBitmap(&bitmap, 0, 0, paint);
    // The bar covers the rows 2 to 5, so its shadow covers the rows 10 to 13.
    EXPECT_EQ(At(8, 4), SK_ColorRED);
    EXPECT_GT(SkColorGetA(At(8, 12)), 150);
    EXPECT_GT(SkColorGetA(At(8, 9)), 0) << "blurred beyond its edge";
    EXPECT_EQ(At(8, 18), NOTHING);
}

TEST_F(SkiaCanvasTest, FinalLineFeedIsNotDrawn) {
    red_.SetTextSize(8);
    // The underline is as long as the text, so it reveals whether a line feed or a space was
    // counted, though neither has a visible glyph.
    red_.SetUnderline(true);
    const auto drawn = [&](const auto&... arguments) {
        canvas_.Clear();
        canvas_.DrawText(red_, arguments...);
        return Pixels();
    };
    const std::vector<uint32_t> plain = drawn(std::u16string(u"\u00e9"), 1, 12, nullptr);
    // Without this, the comparisons below would also pass if no text were drawn at all.
    EXPECT_THAT(plain, testing::Contains(testing::Ne(NOTHING)));
    EXPECT_EQ(drawn(std::u16string(u"\u00e9\n"), 1, 12, nullptr), plain);
    EXPECT_EQ(drawn(std::wstring(L"\u00e9\n"), 1, 12, nullptr), plain);
    EXPECT_EQ(drawn(std::string("\u00e9\n"), 1, 12), plain);
    EXPECT_NE(drawn(std::u16string(u"\u00e9 \n"), 1, 12, nullptr), plain) << "a longer underline";
}

TEST(SkiaCanvas, PathCastsShadowAwayFromLight) {
    // The path floats 200 + 400 = 600 above the canvas. The light is 11 * LIGHT_HEIGHT = 6600 above
    // (LIGHT_X, LIGHT_Y) = (540, 0). So the shadow is 6600 / (6600 - 600) = 1.1 times as large as
    // the path, and 1.1 times as far from (540, 0): it reaches from (100, 220) to (540, 660).
    const QORPathSkia path(SkPath::Rect(SkRect::MakeLTRB(140, 200, 540, 600)));
    PlatformCanvas::ShadowInfo info;
    info.elevation = 200;
    info.translationZ = 400;
    info.lightHeightScale = 11;
    // Leaves only the spot shadow, so the measured alpha comes from a single light.
    info.ambientAlpha = 0;
    info.spotAlpha = 128;
    info.spotColor = 0xFF0000FF;  // spotAlpha replaces the alpha of this colour
    // Without this flag, Skia may leave out the part of the shadow that an opaque path would hide,
    // and the pixel measured in the middle lies under the path.
    info.flags = SkShadowFlags::kTransparentOccluder_ShadowFlag;
    Testing::Raster raster(700, 800);
    SkiaCanvas(&raster.GetCanvas()).DrawShadow(path, info);

    // This is the centre of the shadow, at (100 + 540) / 2 and (220 + 660) / 2, far from its soft
    // edges.
    EXPECT_EQ(raster.At(320, 440) & 0xFFFFFF, 0x0000FFu);
    EXPECT_NEAR(SkColorGetA(raster.At(320, 440)), 128, 3);
    // The light is wide, so the edges are soft: of the alpha 128, Skia leaves 45 there, as
    // measured.
    for (const auto& [x, y] : {std::pair(100, 440), {540, 440}, {320, 220}, {320, 660}}) {
        EXPECT_NEAR(SkColorGetA(raster.At(x, y)), 45, 3) << "the edge at " << x << ", " << y;
    }
}

TEST_F(SkiaCanvasTest, ReadPixelsFillsPixelMap) {
    canvas_.DrawRect({10, 10, 5, 5}, red_);
    const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(4, 4, NOTHING);
    canvas_.ReadPixels(pixelMap.Get(), /*sourceX=*/9, /*sourceY=*/9);
    const SkColor* pixels = reinterpret_cast<const SkColor*>(pixelMap->GetPixels());
    // A source that is off by one pixel fails here or in the next check: read from (10, 10), this
    // pixel would be red, and read from (8, 8), pixel 5 would be empty.
    EXPECT_EQ(pixels[0], NOTHING);
    EXPECT_EQ(pixels[5], SK_ColorRED);  // column 1 of row 1: (10, 10) on the canvas
}

TEST_F(SkiaCanvasTest, ReadPixelsLogsMissingPixelMap) {
    testing::internal::CaptureStdout();
    canvas_.ReadPixels(nullptr, 0, 0);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("ReadPixels bitmapInfo is null\n"));
}

/// Two ways to draw a bitmap of 8 x 8 pixels into a rectangle: as an image, and as a shader.
using DrawBitmapInto = void (*)(SkiaCanvas&, const PlatformBitmap&, const Rect&, Brush);
// The lambdas capture nothing, so they convert to plain function pointers in a constant. The paint
// comes by value, as the second way gives it a shader that lives only during that call.
constexpr DrawBitmapInto WAYS_TO_DRAW[] = {
    [](SkiaCanvas& canvas, const PlatformBitmap& bitmap, const Rect& place, Brush paint) {
        canvas.DrawBitmapRect(&bitmap, place, paint);
    },
    [](SkiaCanvas& canvas, const PlatformBitmap& bitmap, const Rect& place, Brush paint) {
        const SkMatrix matrix = SkMatrix::RectToRect(SkRect::MakeWH(8, 8), place.ToSkRect());
        const QORBitmapGradientShader shader(&matrix, &bitmap, /*tileModeX=*/0,
                                             /*tileModeY=*/0);
        paint.SetShader(&shader);
        canvas.DrawRect(place, paint);
    },
};

TEST(SkiaCanvas, BitmapCanBeDrawnOntoItsOwnMemory) {
    for (const DrawBitmapInto draw : WAYS_TO_DRAW) {
        const auto pixelMap = NewPixelMap(8, 8, SK_ColorBLUE);
        auto* pixels = reinterpret_cast<SkColor*>(pixelMap->GetPixels());
        std::fill_n(pixels, 8, SK_ColorRED);
        // The texture lies over the pixels of the same pixel map, so the canvas overwrites the
        // bitmap that it is drawing.
        const std::unique_ptr<QORTexture> texture(CreateQORTextureWithPixelMap(pixelMap.Get()));
        SkiaCanvas canvas;
        canvas.Reset(*texture);
        // Row 0 is red. Drawn a row further down, it may not be read again as row 1.
        draw(canvas, PlatformBitmap(pixelMap.Get()), {0, 1, 8, 8}, Brush());
        EXPECT_EQ(pixels[1 * 8], SK_ColorRED);
        // The old row 1 was blue. If the canvas read its own output, the red just drawn into row 1
        // would be taken for the source and turn row 2 red.
        EXPECT_EQ(pixels[2 * 8], SK_ColorBLUE);
    }
}

TEST_F(SkiaCanvasTest, ShrunkBitmapShowsChangedPixels) {
    // For a bitmap drawn as an image, LINEAR takes smaller copies from GetForScale, while MIPMAPS
    // leaves them to Skia, so both need this check.
    for (const int quality : {Brush::LINEAR, Brush::MIPMAPS}) {
        Brush smooth;
        smooth.SetFilterQuality(quality);
        for (const DrawBitmapInto draw : WAYS_TO_DRAW) {
            const auto pixelMap = NewPixelMap(8, 8, SK_ColorBLUE);
            const PlatformBitmap bitmap(pixelMap.Get());
            // Shrinking 8 pixels to 2 gives the first drawing a reason to make smaller copies of
            // the blue pixels. The second may not show them after the pixels have changed.
            draw(canvas_, bitmap, {0, 0, 2, 2}, smooth);
            pixelMap->BeginWriting();
            std::fill_n(reinterpret_cast<SkColor*>(pixelMap->GetPixels()), 8 * 8, SK_ColorRED);
            pixelMap->EndWriting();
            draw(canvas_, bitmap, {0, 0, 2, 2}, smooth);
            EXPECT_EQ(At(1, 1), SK_ColorRED) << quality;
        }
    }
}

TEST_F(SkiaCanvasTest, ThinLineKeepsWeightInShrunkBitmap) {
    const struct {
        const char* name;
        std::function<void(const PlatformBitmap&, const Brush&)> draw;
    } cases[] = {
        {"bitmap",
         [&](const auto& bitmap, const auto& brush) { canvas_.DrawBitmap(&bitmap, 0, 0, brush); }},
        {"bitmap in a rectangle",
         [&](const auto& bitmap, const auto& brush) {
             canvas_.DrawBitmapRect(&bitmap, {0, 0, 32, 32}, brush);
         }},
        {"part of a bitmap",
         [&](const auto& bitmap, const auto& brush) {
             canvas_.DrawBitmapRect(&bitmap, {5, 5, 23, 23}, {0, 0, 23, 23}, brush);
         }},
        {"part of a bitmap in a round rectangle",
         [&](const auto& bitmap, const auto&) {
             canvas_.DrawBitmapRoundRectShape(&bitmap, {5, 5, 23, 23}, {0, 0, 23, 23}, 1, 1);
         }},
    };
    Brush smooth;
    smooth.SetFilterQuality(Brush::LINEAR);
    // The line moves through eight rows because plain linear filtering reads just two neighbouring
    // rows for each target row. At a scale of 0.2, five rows fall on one pixel, and the line would
    // vanish or look too heavy depending on its place.
    for (int line = 12; line < 20; ++line) {
        const auto pixelMap = NewPixelMap(32, 32, SK_ColorWHITE);
        std::fill_n(reinterpret_cast<SkColor*>(pixelMap->GetPixels()) + line * 32, 32,
                    SK_ColorBLACK);
        const PlatformBitmap bitmap(pixelMap.Get());
        for (const float scale : {0.2f, 0.26f, 0.4f, 0.55f}) {
            for (const auto& [name, draw] : cases) {
                canvas_.DrawColor(SK_ColorWHITE, SkBlendMode::kSrc);
                canvas_.Save();
                canvas_.Scale(scale, scale);
                draw(bitmap, smooth);
                canvas_.Restore();
                // The black line is a pixel thick, and `scale` pixels after shrinking.
                float weight = 0;
                // Adds up the darkness of one column, however many rows the line is spread over.
                for (int y = 0; y < 20; ++y) {
                    weight += 1 - SkColorGetR(At(2, y)) / 255.0f;
                }
                // At a scale of 0.4, a weight from 0.28 to 0.52 passes.
                EXPECT_NEAR(weight / scale, 1, 0.3f) << name << ", " << line << ", " << scale;
            }
        }
    }
}

TEST_F(SkiaCanvasTest, ShrunkPartOfBitmapShowsNoNeighbouringPixels) {
    // A red cell in the middle of a blue sheet.
    constexpr int SHEET_WIDTH = 101;
    // In a copy of half the size, the left edge of the cell at 33 would fall on 16.5, in the
    // middle of a pixel that mixes red and blue. Such pixels must not show in the drawn cell.
    const auto sheet = NewPixelMap(SHEET_WIDTH, 75, SK_ColorBLUE);
    const Rect cell(33, 25, 35, 25);
    for (int y = 25; y < 50; ++y) {
        std::fill_n(reinterpret_cast<SkColor*>(sheet->GetPixels()) + y * SHEET_WIDTH + 33, 35,
                    SK_ColorRED);
    }
    const PlatformBitmap bitmap(sheet.Get());
    for (const int quality : {Brush::LINEAR, Brush::MIPMAPS}) {
        Brush smooth;
        smooth.SetFilterQuality(quality);
        // The last scale also mirrors the cell.
        for (const float scale : {0.05f, 0.2f, 0.3f, 0.45f, 0.55f, -0.3f}) {
            // On a red canvas, the red cell is invisible, but blue pixels from beside it would
            // show.
            canvas_.DrawColor(SK_ColorRED, SkBlendMode::kSrc);
            canvas_.Save();
            canvas_.Translate(10.3f, 1.6f);
            // The absolute value keeps the mirrored case upright. It is flipped only from left to
            // right, and runs from x = 10.3 to 10.3 - 0.3 * 35 = -0.2.
            canvas_.Scale(scale, std::abs(scale));
            canvas_.DrawBitmapRect(&bitmap, cell, {0, 0, 35, 25}, smooth);
            canvas_.Restore();
            EXPECT_THAT(Pixels(), testing::Each(SK_ColorRED)) << quality << ", " << scale;
        }
    }
}

TEST_F(SkiaCanvasTest, TouchingShapesLeaveNoSeam) {
    // Opaque, because DrawImage closes seams only for images that say they are.
    const PlatformBitmap photo(NewPixelMap(4, 6, SK_ColorBLACK, Media::AlphaType::OPAQUE).Get());
    QORPaint paint;
    const auto drawRect = [&](const Rect& rect) { canvas_.DrawRect(rect, paint); };
    const auto drawClipped = [&](const Rect& rect, const auto& clip) {
        canvas_.Save();
        clip();
        canvas_.DrawRect(rect, paint);
        canvas_.Restore();
    };
    const auto makePath = [](const Rect& rect) {
        return QORPathSkia(SkPath::RRect(rect.ToSkRect(), 1, 1));
    };
    const struct {
        const char* name;
        std::function<void(const Rect&)> draw;
        int alpha = 255;
    } cases[] = {
        {"rectangle", drawRect},
        {"pale rectangle", drawRect, /*alpha=*/128},
        {"round rectangle", [&](const Rect& rect) { canvas_.DrawRoundRect(rect, paint, 1, 1); }},
        {"round path", [&](const Rect& rect) { canvas_.DrawPath(makePath(rect), paint); }},
        {"path",
         [&](const Rect& rect) {
             canvas_.DrawPath(QORPathSkia(SkPath::Rect(rect.ToSkRect())), paint);
         }},
        {"round clip",
         [&](const Rect& rect) {
             drawClipped(rect, [&] { canvas_.ClipRRect(rect, {{1, 1}, {1, 1}, {1, 1}, {1, 1}}); });
         }},
        {"path as clip",
         [&](const Rect& rect) {
             drawClipped(rect, [&] {
                 canvas_.ClipPath(makePath(rect), PlatformCanvas::INTERSECT, /*antiAlias=*/true);
             });
         }},
        {"photo", [&](const Rect& rect) { canvas_.DrawBitmapRect(&photo, rect, paint); }},
        {"photo whose sides lie between units",
         [&](const Rect& rect) {
             canvas_.DrawBitmapRect(&photo, {-0.5f, rect.y, rect.width, rect.height}, paint);
         }},
    };
    for (const auto& [name, draw, alpha] : cases) {
        SCOPED_TRACE(name);
        paint.SetAlpha(alpha);
        for (const float scale : {0.3f, 0.4f, 0.55f, 0.73f, 1.25f, 1.9f}) {
            canvas_.DrawColor(SK_ColorWHITE, SkBlendMode::kSrc);
            canvas_.Save();
            canvas_.Translate(0, 0.2f);  // in the middle of a movement
            canvas_.Scale(scale, scale);
            // Draws black stripes that touch each other between whole pixels.
            for (int y = 0; y < 100; y += 11) {
                // Where two stripes meet in the middle of a pixel, each covers half of it. Without
                // CloseSeams the white would shine through black stripes: 255 * 0.5 * 0.5 is about
                // 64 instead of 0.
                draw({0, static_cast<float>(y), 70, 11});
            }
            canvas_.Restore();
            // Row 0 is left out, since the offset of 0.2 leaves its top uncovered. Column 5 is
            // clear of the round corners, whose radius is at most 1.9 pixels.
            for (int y = 1; y < 19; ++y) {
                EXPECT_NEAR(SkColorGetR(At(5, y)), 255 - alpha, 4) << scale << ", " << y;
            }
        }
    }
}

TEST_F(SkiaCanvasTest, TouchingTranslucentGradientsLeaveNoDarkLine) {
    QORPaint paint;
    const QORLinearGradientShader grey(/*matrix=*/nullptr, {{0, 0}, {20, 0}}, /*positions=*/{},
                                       {0x80000000, 0x80000000}, /*tileMode=*/0);
    paint.SetShader(&grey);
    canvas_.DrawColor(SK_ColorWHITE, SkBlendMode::kSrc);
    canvas_.Translate(0, 0.5f);
    // The rectangles touch in the middle of row 10.
    canvas_.DrawRect({0, 0, 20, 10}, paint);
    canvas_.DrawRect({0, 10, 20, 10}, paint);
    // Row 5 is covered once and keeps about 127 of 255. Row 10 is half covered by each rectangle
    // and keeps about 255 * 0.75 * 0.75 = 143. If both were enlarged to the whole row, it would
    // keep only about 64.
    EXPECT_GE(SkColorGetR(At(5, 10)), SkColorGetR(At(5, 5)));
}

/// Shapes at a scale of 0.4, whose edges may lie anywhere between whole pixels.
class ShrunkShapeTest : public SkiaCanvasTest {
protected:
    static constexpr float SCALE = 0.4f;
    static constexpr float POSITIONS[] = {1.0f, 1.2f, 1.4f, 1.6f, 1.8f};

    /// Calls `draw`, which draws a black shape, with the origin at `y`. Returns how many pixels the
    /// shape covers.
    template <typename Draw>
    float GetCoveredPixels(float y, const Draw& draw) {
        canvas_.DrawColor(SK_ColorWHITE, SkBlendMode::kSrc);
        canvas_.Save();
        // The translation comes before the scale, so `y` counts canvas pixels and is not shrunk.
        canvas_.Translate(1, y);
        canvas_.Scale(SCALE, SCALE);
        draw();
        canvas_.Restore();
        float covered = 0;
        for (const uint32_t pixel : Pixels()) {
            // A pixel counts by its darkness, so one that is half covered adds about 0.5. This
            // holds only for black on white, where the order of the channels makes no difference
            // either.
            covered += 1 - SkColorGetR(pixel) / 255.0f;
        }
        return covered;
    }
};

TEST_F(ShrunkShapeTest, ThinLineCoversSameAreaAtAnyPosition) {
    for (const float y : POSITIONS) {
        const float covered = GetCoveredPixels(y, [&] {
            canvas_.DrawRect({0, 0, 40, 5}, QORPaint());
        });
        // The expected area is 40 * 0.4 = 16 pixels by 5 * 0.4 = 2 pixels, so 32. At y = 1.2,
        // edges moved outwards to whole pixels would cover three rows, or 48 pixels.
        EXPECT_NEAR(covered, 40 * SCALE * 5 * SCALE, 0.5f) << y;
    }
}

TEST_F(ShrunkShapeTest, RectRoundedToCircleCoversAsMuchAsCircle) {
    constexpr float RADIUS = 15.5f;
    for (const float y : POSITIONS) {
        // With radii of half its side, the rectangle has no straight edges left that could touch a
        // neighbour, so closing seams must not make it larger. Both shapes cover about 3.14 * 6.2
        // * 6.2 = 121 pixels.
        const float rounded = GetCoveredPixels(y, [&] {
            canvas_.DrawRoundRect({0, 0, 2 * RADIUS, 2 * RADIUS}, QORPaint(), RADIUS, RADIUS);
        });
        const float circle =
            GetCoveredPixels(y, [&] { canvas_.DrawCircle(RADIUS, RADIUS, RADIUS, QORPaint()); });
        EXPECT_NEAR(rounded, circle, 1) << y;
    }
}

TEST_F(SkiaCanvasTest, EdgeStaysSoftAndMovesByFractionsOfPixels) {
    // Row 5 is covered less and less while the upper edge moves from 5 to 5.75.
    int coveredBefore = 256;
    // Quarters are exact in binary, so y takes the values 5, 5.25, 5.5 and 5.75. The initial 256
    // lets the full coverage of 255 pass the first comparison.
    for (float y = 5; y < 6; y += 0.25f) {
        canvas_.DrawColor(SK_ColorWHITE, SkBlendMode::kSrc);
        canvas_.Save();
        canvas_.Translate(0, y);
        canvas_.DrawRect({0, 0, 20, 10}, QORPaint());
        canvas_.Restore();
        const int covered = 255 - SkColorGetR(At(5, 5));
        EXPECT_LT(covered, coveredBefore) << y;
        coveredBefore = covered;
    }
    // At 5.75, the rectangle covers a quarter of row 5. CloseSeams enlarges that to 192 / 255, so
    // that no background shows between shapes that touch.
    EXPECT_LT(coveredBefore, 200);
}

}  // namespace KIVO::QOR
