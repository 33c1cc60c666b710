// Compares the three modes of a CanvasHolder: each operation has to draw the same in all of them.
#include <algorithm>
#include <cmath>
#include <set>
#include <typeindex>

#include "gmock/gmock.h"
#include "include/core/SkPictureRecorder.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/op_item.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/text/decoration.h"

namespace KIVO::QOR {

namespace {

// Probes index pixels from 0 to 47, and CountDifferences reads exactly this many rows and columns,
// so a larger tile needs no other change but a smaller one would put some probes out of range.
constexpr int TILE = 48;   // the width and height of the area that an operation draws into
constexpr int IMAGE = 16;  // the width and height of the image that operations draw

constexpr SkColor NONE = SK_ColorTRANSPARENT;
constexpr SkColor FILL = 0xFF2060A0;
constexpr SkColor STROKE = 0xFFA06020;
constexpr SkColor RED = SK_ColorRED;
constexpr SkColor HALF_RED = 0x80FF0000;
constexpr SkColor GREEN = SK_ColorGREEN;
constexpr SkColor BLUE = SK_ColorBLUE;

/// Returns a red bitmap with a blue middle and a transparent corner.
SkBitmap MakeSourceBitmap() {
    // Both axes split into 5 red, 6 blue and 5 red pixels. The calls below that cut the image at 5
    // and 11 rely on it, since a cut that is off by one pixel then shows another colour.
    SkBitmap source;
    // The format and alpha type must match those of the pixel map in Materials, which receives
    // these bytes unconverted.
    source.allocPixels(
        SkImageInfo::Make(IMAGE, IMAGE, kBGRA_8888_SkColorType, kPremul_SkAlphaType));
    source.eraseColor(SK_ColorRED);
    source.erase(SK_ColorBLUE, SkIRect::MakeXYWH(5, 5, 6, 6));
    source.erase(SK_ColorTRANSPARENT, SkIRect::MakeXYWH(0, 0, 3, 3));
    return source;
}

/// The paints, images and paths that the operations below use.
struct Materials {
    Materials() {
        const SkBitmap source = MakeSourceBitmap();
        StrongPtr<Media::PixelMap> pixelMap(
            Media::PixelMap::Create(
                {IMAGE, IMAGE, Media::PixelFormat::BGRA_8888, Media::AlphaType::PREMULTIPLIED})
                .release());
        // The bitmap was allocated without padding, so this hands over 16 * 16 * 4 = 1024 bytes,
        // just what a 16 by 16 map with four bytes per pixel holds.
        pixelMap->WritePixels(static_cast<const uint8_t*>(source.getPixels()),
                              source.computeByteSize());
        bitmap.SetPixelMap(pixelMap.Get());
        texture = QORSkiaTexture(source);
        texture.SetSkImage();

        paint.SetColor(FILL);
        // Only the alpha matters when an image is drawn with this paint: opaque red turns into
        // HALF_RED, and the black is ignored.
        half.SetColor(0x80000000);
        stroke.SetColor(STROKE);
        stroke.SetStyle(SkPaint::kStroke_Style);
        stroke.SetStrokeWidth(3);
        shadowed.SetColor(FILL);
        // The offset is wide enough to tell the shadow from its shape. A square from 4 to 24 gets
        // a shadow from about x = 20 to 40 and y = 8 to 28, so (30, 20) shows the shadow alone.
        shadowed.SetBlurDrawLooper({.dx = 16, .dy = 4, .radius = 1, .color = GREEN});

        path.GetSkiaPathRef() = SkPath::Polygon({{4, 4}, {44, 20}, {10, 40}}, /*isClosed=*/true);
        downward.GetSkiaPathRef().moveTo(10, 0).lineTo(10, 48);

        SkPictureRecorder recorder;
        recorder.beginRecording(TILE, TILE)->drawCircle(24, 24, 15, paint.GetSkPaint());
        skPicture = recorder.finishRecordingAsPicture();
    }

    QORPaint paint;
    QORPaint half;  // half transparent
    QORPaint stroke;
    QORPaint shadowed;
    PlatformBitmap bitmap;
    QORSkiaTexture texture;
    QORPathSkia path;
    QORPathSkia downward;  // a line from the top to the bottom
    sk_sp<SkPicture> skPicture;
};

/// Returns an array for a function of CanvasHolder that takes ownership of it.
template <typename T>
T* NewArray(std::initializer_list<T> values) {
    // Every run of an operation has to allocate anew, because the holder of the previous run
    // already owns the earlier array. The calls name T explicitly, as a list such as {10, 10}
    // would otherwise give an int array instead of floats.
    T* array = new T[values.size()];
    std::copy(values.begin(), values.end(), array);
    return array;
}

/// The colour that a pixel must have.
struct Probe {
    // The test unpacks these members by position, so their order matters.
    int x;
    int y;
    SkColor color;
};

/// A canvas call. One that draws nothing by itself, such as Translate, comes with others that show
/// its effect.
struct Operation {
    const char* name;
    // A plain function pointer takes only lambdas without captures. Whatever an operation uses
    // must therefore come from its two arguments or be made inside it, which lets the same entry
    // run on any holder and with materials of any lifetime.
    void (*draw)(CanvasHolder& holder, const Materials& materials);
    std::vector<Probe> probes;
};

/// Most probes of an operation lie just inside and just outside of what it draws.
// clang-format off
const Operation OPERATIONS[] = {
    {"rect", [](auto& h, auto& m) { h.DrawRect({4, 5, 30, 20}, m.paint); },
     {{33, 24, FILL}, {34, 24, NONE}, {4, 4, NONE}}},
    {"circle", [](auto& h, auto& m) { h.DrawCircle(24, 20, 15, m.stroke); },
     {{24, 5, STROKE}, {38, 20, STROKE}, {24, 20, NONE}}},
    {"oval", [](auto& h, auto& m) { h.DrawOval({4, 5, 40, 20}, m.paint); },
     {{41, 15, FILL}, {6, 6, NONE}}},
    {"region", [](auto& h, auto& m) {
         SkRegion region(SkIRect::MakeLTRB(5, 5, 30, 30));
         // The hole covers the pixels 10 to 19 in both directions. A mode that kept just the
         // bounds of the region would fill it.
         region.op(SkIRect::MakeLTRB(10, 10, 20, 20), SkRegion::kDifference_Op);
         h.DrawRegion(region, m.paint);
     }, {{29, 29, FILL}, {15, 15, NONE}}},
    {"round rect", [](auto& h, auto& m) { h.DrawRoundRect({4, 5, 40, 38}, 18, 4, m.paint); },
     {{4, 11, FILL}, {8, 5, NONE}}},
    {"text", [](auto& h, auto& m) {
         auto decoration = std::make_shared<Decoration>();
         // The underline is expected to end at x = 30, which is the width itself and not the start
         // of the text plus the width, 3 + 30 = 33. It lies directly above y = 40, the height.
         decoration->width = 30;
         decoration->height = 40;
         decoration->color = Colors::RgbColor::FromArgbInt(GREEN);
         // The materials are const and shared by all operations, so a changed paint has to be a
         // copy.
         QORPaint underlined(m.paint);
         underlined.SetUnderline(true);
         h.DrawText(underlined, std::u16string(u"abc"), 3, 30, decoration);
     }, {{29, 39, GREEN}, {30, 39, NONE}}},
    {"wide text", [](auto& h, auto& m) {
         // The text starts with a full block, which fills its whole cell.
         h.DrawText(m.paint, std::wstring(L"\u2588\u00e9"), 3, 30, /*decoration=*/nullptr);
     }, {{8, 20, FILL}, {8, 42, NONE}, {1, 20, NONE}}},
    {"text on a path", [](auto& h, auto& m) {
         // The path runs down at x = 10, which turns the text by 90 degrees. hOffset moves its
         // start down to y = 12, so (20, 9) stays empty. vOffset of -3 lifts the text off the
         // path, which here means to the right, so the baseline is at x = 13 and the block extends
         // from there over (20, 17).
         h.DrawTextOnPath(m.paint, u"\u2588a", &m.downward, /*hOffset=*/12, /*vOffset=*/-3);
     }, {{20, 17, FILL}, {20, 9, NONE}, {4, 17, NONE}}},
    {"arc", [](auto& h, auto& m) { h.DrawArc({4, 4, 40, 40}, {30, 100, true}, m.paint); },
     {{24, 27, FILL}, {20, 38, FILL}, {38, 25, NONE}, {10, 24, NONE}}},
    {"lines", [](auto& h, auto& m) {
         const float points[] = {5, 5, 40, 5, 5, 20, 40, 20, 1};  // the last number is ignored
         // Eight numbers make two separate lines. The probe at (22, 12) is halfway between the end
         // of the first, (40, 5), and the start of the second, (5, 20), and would be coloured if
         // the points were joined to one polyline.
         h.DrawLines(points, /*count=*/9, /*length=*/9, m.stroke);
     }, {{20, 5, STROKE}, {20, 20, STROKE}, {22, 12, NONE}}},
    {"line", [](auto& h, auto& m) { h.DrawLine({5, 10}, {40, 10}, m.stroke); },
     {{39, 10, STROKE}, {41, 10, NONE}}},
    {"deformed pixel map", [](auto& h, auto& m) {
         // A mesh of 2 by 1 cells has 3 * 2 = 6 points, thus 12 numbers after the 3 that
         // vertexOffset skips. The upper edge dips to (25, 15), which leaves (25, 8) empty.
         const float vertices[] = {0, 0, 0, 5, 5, 25, 15, 44, 5, 5, 40, 25, 30, 40, 44};
         // After the one skipped entry there is a colour for each point. White keeps the image as
         // it is and black darkens it at the two right points, so the probes for pure colours lie
         // in the left cell, whose four corners are white.
         const uint32_t colors[] = {0, ~0u, ~0u, 0xFF000000, ~0u, ~0u, 0xFF000000};
         h.DrawDeformedPixelMap(&m.bitmap,
                                {.meshWidth = 2, .meshHeight = 1,
                                 .colors = colors, .vertices = vertices,
                                 .vertexOffset = 3, .colorOffset = 1},
                                /*colorLength=*/7, /*vertexLength=*/15, m.paint);
     }, {{23, 22, BLUE}, {8, 30, RED}, {25, 8, NONE}}},
    {"bitmap", [](auto& h, auto& m) { h.DrawBitmap(&m.bitmap, 5, 12, m.paint); },
     {{10, 17, BLUE}, {20, 27, RED}, {21, 27, NONE}}},
    {"bitmap scaled", [](auto& h, auto& m) {
         // The width doubles, so pixel 15 has its centre at (15.5 - 5) / 2 = 5.25 in the image.
         // That is a quarter red column 4 and three quarters blue column 5, hence 0x40 red and
         // 0xBF blue. Without the filter it would be plain blue.
         QORPaint smooth(m.paint);
         smooth.SetFilterQuality(Brush::LINEAR);
         h.DrawBitmapRect(&m.bitmap, {5, 7, 32, 16}, smooth);
     // The last pixel lies at the border between red and blue, and is a mix of both.
     }, {{20, 15, BLUE}, {36, 22, RED}, {15, 15, 0xFF4000BF}}},
    {"part of a bitmap", [](auto& h, auto& m) {
         // Eight pixels grow to 32 by 24, that is by 4 and by 3. The one red column and row before
         // the blue middle end at 5 + 4 = 9 and 7 + 3 = 10, which makes (9, 10) the first blue
         // pixel.
         h.DrawBitmapRect(&m.bitmap, {4, 4, 8, 8}, {5, 7, 32, 24}, m.paint);
     }, {{5, 7, RED}, {9, 10, BLUE}, {37, 15, NONE}}},
    {"bitmap in a circle", [](auto& h, auto& m) {
         // The last probe is 14 pixels from the centre on both axes, so about 20 away and outside
         // the radius of 16, though still inside the square around the circle.
         h.DrawBitmapCircleShape(&m.bitmap, {0, 0, 16, 16}, 28, 20, 16);
     }, {{28, 20, BLUE}, {42, 20, RED}, {42, 34, NONE}}},
    {"bitmap in a round rect", [](auto& h, auto& m) {
         // The unequal radii reveal a mix-up of the two. With 18 across and 4 down, (4, 11) lies
         // below the rounding and (8, 5) is cut off; with the radii swapped it would be the other
         // way round.
         h.DrawBitmapRoundRectShape(&m.bitmap, {4, 4, 12, 12}, {4, 5, 40, 38}, 18, 4);
     }, {{4, 11, RED}, {8, 5, NONE}, {12, 12, BLUE}}},
    {"nine-patch", [](auto& h, auto& m) {
         // The borders keep their 5 pixels while the middle stretches. It reaches from 2 + 5 = 7
         // to 42 - 5 = 37 across and to 32 - 5 = 27 down, so (36, 26) is its last pixel.
         h.DrawBitmapNine(&m.bitmap, {5, 5, 6, 6}, {2, 2, 40, 30}, m.paint);
     }, {{7, 7, BLUE}, {36, 26, BLUE}, {37, 26, RED}}},
    {"lattice", [](auto& h, auto& m) {
         // Two cuts on each axis give nine cells, and the types and colours are listed row by row.
         // The outer cells keep their 5 pixels, so the columns change at x = 7 and 41 and the rows
         // at y = 7 and 37.
         const int32_t divisions[] = {5, 11};
         // 0 draws the image, 1 nothing, 2 the colour. Unknown and missing types draw the image.
         const uint8_t types[] = {0, 1, 0, 2, 0, 9};
         // Colours are looked up by the index of the cell, not by counting the coloured cells:
         // cell 3, the left one of the middle row, takes entry 3.
         const uint32_t colors[] = {0, 0, 0, GREEN};
         h.DrawBitmapLattice(&m.bitmap,
                             {.xDivisions = divisions, .xCount = 2,
                              .yDivisions = divisions, .yCount = 2,
                              .rectTypes = types, .rectTypeCount = 6,
                              .colors = colors, .colorCount = 4},
                             {2, 2, 44, 40}, m.paint);
     }, {{20, 4, NONE}, {4, 20, GREEN}, {20, 20, BLUE}, {44, 20, RED}}},
    {"polyline shadow", [](auto& h, auto& m) {
         QORPaint gradient(m.paint);
         gradient.SetGradientShaderColors({RED, BLUE});
         // The gradient runs from x = 12 to 36. The two coloured probes lie beyond its ends, where
         // the colours are unmixed.
         h.DrawPolylineShadow({{2, 5}, {46, 5}, {24, 44}}, {12, 0}, {36, 0}, gradient);
     }, {{8, 7, RED}, {40, 7, BLUE}, {8, 30, NONE}}},
    {"path", [](auto& h, auto& m) { h.DrawPath(&m.path, m.paint); },
     {{15, 20, FILL}, {35, 35, NONE}}},
    {"texture", [](auto& h, auto& m) { h.DrawTexture(5, 12, m.texture); },
     {{10, 17, BLUE}, {20, 27, RED}}},
    {"texture with a paint", [](auto& h, auto& m) { h.DrawTexture(5, 12, m.texture, m.half); },
     {{20, 27, HALF_RED}}},
    {"part of a texture", [](auto& h, auto& m) {
         h.DrawTextureRect({4, 4, 8, 8}, {5, 7, 32, 24}, m.texture, m.half);
     }, {{5, 7, HALF_RED}, {37, 15, NONE}}},
    {"changeless texture", [](auto& h, auto& m) { h.DrawChangelessTexture(5, 12, m.texture); },
     {{10, 17, BLUE}, {20, 27, RED}}},
    {"point", [](auto& h, auto& m) { h.DrawPoint(20, 30, m.stroke); }, {{20, 30, STROKE}}},
    {"points", [](auto& h, auto& m) {
         // The first argument counts points, so the array needs twice as many numbers.
         h.DrawPoints(2, NewArray<float>({10, 10, 30, 20}), m.stroke);
     }, {{10, 10, STROKE}, {30, 20, STROKE}, {20, 15, NONE}}},
    {"paint", [](auto& h, auto& m) { h.DrawPaint(m.paint); }, {{47, 47, FILL}}},
    {"colour", [](auto& h, auto& m) {
         h.DrawRect({0, 0, 20, 20}, m.paint);
         // The mode puts the colour behind what is there. With a lost or default mode the
         // rectangle would vanish under the red.
         h.DrawColor(RED, SkBlendMode::kDstOver);
     }, {{5, 5, FILL}, {30, 30, RED}}},
    {"vertices", [](auto& h, auto& m) {
         // The indices leave out the first vertex, which is white.
         const int white = -1;
         // The value is above the largest int, so putting it into the list below without the cast
         // would be a narrowing error.
         const int green = static_cast<int>(GREEN);
         // positionCount counts numbers, not points: 8 stands for four vertices. The probe at (15,
         // 15) lies in the triangle of the vertices 0, 1 and 2, and would be filled if the indices
         // were ignored.
         h.DrawVertices(SkVertices::kTriangles_VertexMode,
                        NewArray<float>({5, 5, 40, 10, 20, 40, 45, 45}), /*texCoords=*/nullptr,
                        NewArray<int>({white, green, green, green}), NewArray<uint16_t>({1, 2, 3}),
                        /*positionCount=*/8, /*indexCount=*/3, m.paint);
     }, {{35, 30, GREEN}, {15, 15, NONE}}},
    {"vertices with an image", [](auto& h, auto& m) {
         QORPaint textured(m.paint);
         textured.SetShader(m.bitmap.GetSkImage()->makeShader(SkSamplingOptions()));
         // The four points form a diamond, and the texture coordinates pin the corners of the
         // image to them in image pixels. The centre of the tile thus shows the middle of the
         // image, blue.
         h.DrawVertices(SkVertices::kTriangleFan_VertexMode,
                        NewArray<float>({24, 2, 46, 24, 24, 46, 2, 24}),
                        NewArray<float>({0, 0, 16, 0, 16, 16, 0, 16}), /*colors=*/nullptr,
                        /*indices=*/nullptr, /*positionCount=*/8, /*indexCount=*/0, textured);
     }, {{24, 24, BLUE}, {6, 24, RED}, {5, 5, NONE}}},
    {"clear", [](auto& h, auto& m) {
         h.DrawPaint(m.paint);
         // Clearing must respect the clip: only the pixels from 5 to 24 become transparent again.
         h.ClipRect({5, 5, 20, 20}, PlatformCanvas::INTERSECT);
         h.ClearDraw();
     }, {{10, 10, NONE}, {30, 30, FILL}}},
    {"picture", [](auto& h, auto& m) { h.DrawPicture(m.skPicture); },
     {{24, 24, FILL}, {5, 5, NONE}}},
    {"shadow of a path", [](auto& h, auto& m) {
         PlatformCanvas::ShadowInfo info;
         info.elevation = 2;
         info.translationZ = 2;
         info.spotAlpha = 200;
         // The exact look of the shadow is left open. The probe only bounds it, and the general
         // check that something is drawn does the rest.
         h.DrawShadow(&m.path, info);
     }, {{46, 46, NONE}}},
    {"shape with a shadow", [](auto& h, auto& m) { h.DrawRect({4, 4, 20, 20}, m.shadowed); },
     {{10, 10, FILL}, {30, 20, GREEN}, {12, 28, NONE}}},
    {"image with a shadow", [](auto& h, auto& m) { h.DrawBitmap(&m.bitmap, 8, 4, m.shadowed); },
     {{22, 18, RED}, {32, 16, GREEN}}},
    {"save and restore", [](auto& h, auto& m) {
         h.Save();
         h.Translate(20, 20);
         h.Restore();
         h.DrawRect({0, 0, 10, 10}, m.paint);
     }, {{5, 5, FILL}}},
    {"restore to count", [](auto& h, auto& m) {
         h.Save();
         h.Translate(20, 0);
         // The count is taken after the first translation. Restoring to it undoes the second and
         // third one, but keeps the shift by 20 to the right.
         const int count = h.Save();
         h.Translate(0, 10);
         h.Save();
         h.Translate(0, 20);
         h.RestoreToCount(count);
         h.DrawRect({0, 0, 10, 10}, m.paint);
     }, {{25, 5, FILL}}},
    {"layer", [](auto& h, auto& m) {
         h.SaveLayer({0, 0, 30, 20}, m.half);
         // The red hides the blue completely inside the layer before the layer is made half
         // transparent. If the alpha were applied to each call instead, some blue would show
         // through.
         h.DrawColor(BLUE, SkBlendMode::kSrcOver);
         h.DrawColor(RED, SkBlendMode::kSrcOver);
         h.RestoreDirectly();  // draws the same as Restore
     }, {{29, 19, HALF_RED}, {29, 20, NONE}}},
    {"layer with alpha", [](auto& h, auto&) {
         h.SaveLayerAlpha({0, 0, 30, 20}, 0x180);  // only the low byte counts
         h.DrawColor(RED, SkBlendMode::kSrcOver);
         h.Restore();
     }, {{29, 19, HALF_RED}, {29, 20, NONE}}},
    {"set matrix", [](auto& h, auto& m) {
         h.Translate(40, 40);
         // This replaces the translation instead of adding to it. The rectangle ends up from 10 to
         // 30 across and from 3 to 23 down.
         h.SetMatrix(SkMatrix::Scale(2, 0.5f));
         h.DrawRect({5, 6, 10, 40}, m.paint);
     }, {{10, 3, FILL}, {29, 22, FILL}, {29, 23, NONE}}},
    {"reset matrix", [](auto& h, auto& m) {
         h.Scale(2, 3);
         h.ResetMatrix();
         h.DrawRect({5, 5, 10, 20}, m.paint);
     }, {{5, 5, FILL}, {15, 20, NONE}}},
    {"scale, concat and translate", [](auto& h, auto& m) {
         // Later calls act on the coordinates first. The corner (0, 0) moves by (1, 2), then by
         // (3, 0), and is scaled last: x = 2 * 4 = 8 and y = 3 * 2 = 6. The opposite corner gets
         // to (28, 36).
         h.Scale(2, 3);
         h.Concat(SkMatrix::Translate(3, 0));
         h.Translate(1, 2);
         h.DrawRect({0, 0, 10, 10}, m.paint);
     }, {{8, 6, FILL}, {7, 6, NONE}, {27, 35, FILL}, {28, 35, NONE}}},
    {"rotate", [](auto& h, auto& m) {
         // A quarter turn about (30, 10) takes a point a to the right and b below the pivot to b
         // left and a below. The 30 by 5 rectangle becomes 5 wide and 30 high, from (25, 10) to
         // (30, 40).
         h.Rotate(90, 30, 10);
         h.DrawRect({30, 10, 30, 5}, m.paint);
     }, {{25, 39, FILL}, {29, 10, FILL}, {30, 10, NONE}}},
    {"skew", [](auto& h, auto& m) {
         // Each row moves right by its own y, so at y = 25 the rectangle covers about 25 to 35.
         h.Skew(1, 0);
         h.DrawRect({0, 0, 10, 30}, m.paint);
     }, {{30, 25, FILL}, {5, 25, NONE}}},
    {"clip to a rect", [](auto& h, auto& m) {
         // The probes expect hard edges decided by pixel centres: 5.5 is right of the edge at 5.3
         // and pixel 5 is full, 35.5 is right of 35.3 and pixel 35 is empty.
         h.ClipRect({5.3f, 5, 30, 30}, PlatformCanvas::INTERSECT);
         h.ClipRect({10, 10, 10, 10}, PlatformCanvas::DIFFERENCE);
         h.DrawPaint(m.paint);
     }, {{5, 5, FILL}, {35, 5, NONE}, {15, 15, NONE}}},
    {"clip to a round rect", [](auto& h, auto& m) {
         // The radii go clockwise from the top left corner. All four differ, so each probe near a
         // corner notices a wrong order.
         h.ClipRRect({4, 5, 40, 38}, {{18, 4}, {}, {15, 15}, {4, 4}});
         h.DrawPaint(m.paint);
     }, {{4, 11, FILL}, {8, 5, NONE}, {43, 5, FILL}, {41, 40, NONE}, {6, 40, FILL}}},
    {"clip to a region", [](auto& h, auto& m) {
         h.Translate(10, 10);  // has no effect on regions
         // The edges lose their fractions: 0.9 becomes 0, and 0.9 + 30.5 = 31.4 becomes 31, which
         // makes 30 the last pixel inside.
         h.ClipRegion({0.9f, 0.9f, 30.5f, 30.5f}, PlatformCanvas::INTERSECT);
         h.ClipRegion({10, 10, 10, 10}, PlatformCanvas::DIFFERENCE);
         h.DrawPaint(m.paint);
     }, {{0, 0, FILL}, {30, 30, FILL}, {31, 30, NONE}, {15, 15, NONE}}},
    {"clip to a path", [](auto& h, auto& m) {
         h.ClipPath(&m.path, PlatformCanvas::INTERSECT);
         h.DrawPaint(m.paint);
     }, {{15, 20, FILL}, {35, 35, NONE}}},
    {"clip out a path", [](auto& h, auto& m) {
         h.ClipPath(&m.path, PlatformCanvas::DIFFERENCE);
         h.DrawPaint(m.paint);
     }, {{15, 20, NONE}, {35, 35, FILL}}},
};
// clang-format on

SkBitmap NewTile() {
    SkBitmap tile;
    tile.allocN32Pixels(TILE, TILE);
    // Newly allocated pixels have undefined values, and leftovers would count as differences.
    tile.eraseColor(SK_ColorTRANSPARENT);
    return tile;
}

SkBitmap DrawDirectly(const Operation& operation, const Materials& materials) {
    const SkBitmap tile = NewTile();
    SkCanvas canvas(tile);
    // The holder draws through the canvas into the tile. Copies of an SkBitmap share their pixels,
    // so the tile shows the result although it is const here.
    CanvasHolder holder(&canvas);
    operation.draw(holder, materials);
    return tile;
}

SkBitmap DrawIntoTexture(const Operation& operation, const Materials& materials) {
    const SkBitmap tile = NewTile();
    // The braces are needed: with parentheses this line would declare a function.
    CanvasHolder holder{QORSkiaTexture(tile)};
    operation.draw(holder, materials);
    return tile;
}

/// Records the operation and replays it twice. Returns the second result, which is wrong if playing
/// an item changes it.
SkBitmap RecordAndReplay(const Operation& operation) {
    // Without a target the holder records the calls as items.
    CanvasHolder holder;
    operation.draw(holder, Materials());  // the materials are destroyed before the replay
    SkBitmap tile;
    for (int i = 0; i < 2; ++i) {
        tile = NewTile();
        SkCanvas skCanvas(tile);
        SkiaCanvas canvas(&skCanvas);
        for (const OpItem* item : holder.GetDrawCmdList()->GetOpItems()) {
            // The items carry state such as clips and matrices for those after them, so they have
            // to be played in the recorded order.
            item->Processing(canvas);
        }
    }
    return tile;
}

int CountDifferences(const SkBitmap& a, const SkBitmap& b) {
    int count = 0;
    for (int y = 0; y < TILE; ++y) {
        for (int x = 0; x < TILE; ++x) {
            // This compares the stored premultiplied values bit by bit, without the tolerance of
            // IsNear. Both bitmaps must be N32 tiles from NewTile.
            count += *a.getAddr32(x, y) != *b.getAddr32(x, y);
        }
    }
    return count;
}

/// Matches the colour, apart from the rounding of a blend.
MATCHER_P(IsNear, color, "") {
    for (int shift : {0, 8, 16, 24}) {
        // The channels become int before the subtraction, since an unsigned 0x7F - 0x80 would wrap
        // around to a huge number.
        if (std::abs(int(arg >> shift & 0xFF) - int(color >> shift & 0xFF)) > 2) {
            *result_listener << std::hex << arg << " instead of " << color;
            return false;
        }
    }
    return true;
}

}  // namespace

TEST(CanvasOperations, DrawTheSameInAllModes) {
    const Materials materials;
    for (const Operation& operation : OPERATIONS) {
        SCOPED_TRACE(operation.name);
        const SkBitmap direct = DrawDirectly(operation, materials);
        // Three empty tiles would agree as well, so a call that does nothing has to fail here.
        EXPECT_GT(CountDifferences(direct, NewTile()), 0) << "something is drawn";
        for (const auto& [x, y, color] : operation.probes) {
            // getColor undoes the premultiplication, which is why HALF_RED can be written with a
            // full red channel.
            EXPECT_THAT(direct.getColor(x, y), IsNear(color)) << "at " << x << ", " << y;
        }
        EXPECT_EQ(CountDifferences(direct, DrawIntoTexture(operation, materials)), 0);
        EXPECT_EQ(CountDifferences(direct, RecordAndReplay(operation)), 0);
    }
}

TEST(CanvasOperations, CoverAllItemTypes) {
    CanvasHolder holder;
    for (const Operation& operation : OPERATIONS) {
        // All operations go into one list. Clips and matrices pile up in it, which does no harm,
        // as nothing is played.
        operation.draw(holder, Materials());
    }
    std::set<std::type_index> types;
    holder.GetDrawCmdList()->ForEachOpItem([&](const OpItem& item) { types.insert(typeid(item)); });
    // A new item type needs an entry in OPERATIONS and a higher number here. Fewer types mean that
    // some call is no longer covered.
    EXPECT_EQ(types.size(), 46u) << "all types of op_items.h";
}

}  // namespace KIVO::QOR
