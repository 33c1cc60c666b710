/*
 * Runs a table of canvas calls in three ways and expects identical pixels: straight onto a canvas,
 * into a bitmap wrapped as a texture, and recorded as items that are played back later. The direct
 * result is the reference for the other two. No colours are checked, only that the modes agree and
 * that the tile does not stay empty, so an error common to all modes goes unnoticed. Each entry
 * gets a fresh holder and tile, which keeps clips, matrices and layers from leaking into the next
 * one. The recording gets its own short-lived materials, so items have to keep alive whatever they
 * need.
 */
#include "include/core/SkPictureRecorder.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/i_element.h"
#include "qorcoreui_adapter/canvas/op_item.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/text/decoration.h"

namespace KIVO::QOR {

namespace {

constexpr int TILE = 48;
constexpr int IMAGE = 16;

/// Red, with a blue middle and a transparent corner.
SkBitmap Picture() {
    // Blue covers the pixels 5 to 10 on both axes, which leaves a red frame of 5 pixels. The
    // nine-patch and the lattice below cut along these lines.
    SkBitmap picture;
    // The bytes go into the pixel map as they are, so this format has to stay the same as the one
    // given to PixelMap::Create.
    picture.allocPixels(
        SkImageInfo::Make(IMAGE, IMAGE, kBGRA_8888_SkColorType, kPremul_SkAlphaType));
    picture.eraseColor(SK_ColorRED);
    picture.erase(SK_ColorBLUE, SkIRect::MakeXYWH(5, 5, 6, 6));
    picture.erase(SK_ColorTRANSPARENT, SkIRect::MakeXYWH(0, 0, 3, 3));
    return picture;
}

/// What the scene draws with.
struct Materials {
    Materials() {
        const SkBitmap picture = Picture();
        StrongPtr<Media::PixelMap> pixelMap(
            Media::PixelMap::Create(
                {IMAGE, IMAGE, Media::PixelFormat::BGRA_8888, Media::AlphaType::PREMULTIPLIED})
                .release());
        pixelMap->WritePixels(static_cast<const uint8_t*>(picture.getPixels()),
                              picture.computeByteSize());
        bitmap.SetPixelMap(pixelMap.Get());
        texture = QORSkiaTexture(picture);
        texture.SetSkImage();

        paint.SetColor(0xFF2060A0);
        stroke.SetColor(0xFFA06020);
        stroke.GetSkPaint().setStroke(true);
        stroke.GetSkPaint().setStrokeWidth(3);
        shadowed.SetBlurDrawLooper({3, 4, 5, 0xFF00A000});

        path.GetSkiaPathRef() = SkPath::Polygon({{4, 4}, {44, 20}, {10, 40}}, true);
        // The control point pulls the line up to y = 15 in the middle, halfway between the ends at
        // 30 and the control point at 0. Text along it is therefore turned differently for each
        // glyph.
        curve.GetSkiaPathRef().moveTo(2, 30).quadTo(24, 0, 46, 30);

        SkPictureRecorder recorder;
        // The recorder is local, but the finished picture is reference counted and lives on in
        // skPicture.
        recorder.beginRecording(TILE, TILE)->drawCircle(24, 24, 15, paint.GetSkPaint());
        skPicture = recorder.finishRecordingAsPicture();
    }

    QORPaint paint;
    QORPaint stroke;
    QORPaint shadowed;
    PlatformBitmap bitmap;
    QORSkiaTexture texture;
    QORPathSkia path;
    QORPathSkia curve;
    sk_sp<SkPicture> skPicture;
};

// The receiver of the array becomes its owner, so it must be a new one for every call and cannot
// be shared between the three modes.
template <typename T>
T* NewArray(std::initializer_list<T> values) {
    T* array = new T[values.size()];
    std::copy(values.begin(), values.end(), array);
    return array;
}

struct Operation {
    const char* name;
    // Being a function pointer, this accepts only lambdas that capture nothing, so an operation
    // cannot hold on to materials from an earlier run.
    void (*draw)(CanvasHolder& holder, const Materials& with);
};

// Whatever has no pixels of its own is followed by something that shows its effect.
const Operation OPERATIONS[] = {
    {"rect",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawRect({4, 5, 30, 20}, m.paint);
     }},
    {"circle", [](CanvasHolder& h, const Materials& m) { h.DrawCircle(24, 20, 15, m.stroke); }},
    {"oval",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawOval({4, 5, 40, 20}, m.paint);
     }},
    {"region",
     [](CanvasHolder& h, const Materials& m) {
         SkRegion region(SkIRect::MakeLTRB(5, 5, 30, 30));
         // Cutting out the middle leaves a ring, which needs several rectangles and not just the
         // bounds to be passed on.
         region.op(SkIRect::MakeLTRB(10, 10, 20, 20), SkRegion::kDifference_Op);
         h.DrawRegion(region, m.paint);
     }},
    {"round rect",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawRoundRect({4, 5, 40, 30}, 15, 6, m.paint);
     }},
    {"text",
     [](CanvasHolder& h, const Materials& m) {
         // The lambda gives up its own reference when it returns, long before a recording is
         // played.
         auto decoration = std::make_shared<Decoration>();
         decoration->width = 30;
         decoration->height = 40;
         decoration->color = Colors::RgbPalette::Green();
         QORPaint underlined(m.paint);
         underlined.SetUnderline(true);
         h.DrawText(underlined, std::u16string(u"abc"), 3, 30, decoration);
     }},
    {"wide text",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawText(m.paint, std::wstring(L"\u00e9Q"), 3, 30, nullptr);
     }},
    {"text on a path",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawTextOnPath(m.paint, u"abc", &m.curve, 2, 3);
     }},
    {"arc",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawArc({4, 4, 40, 40}, {30, 200, true}, m.paint);
     }},
    {"lines",
     [](CanvasHolder& h, const Materials& m) {
         // Four numbers make a line, so the ninth has no partner and belongs to none.
         const float points[] = {5, 5, 40, 9, 5, 20, 40, 30, 1};
         h.DrawLines(points, 9, 9, m.stroke);
     }},
    {"line",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawLine({5, 5}, {40, 30}, m.stroke);
     }},
    {"deformed pixel map",
     [](CanvasHolder& h, const Materials& m) {
         // The first three numbers are skipped by the vertex offset. The other twelve are the 3 *
         // 2 corners of a mesh with two cells next to each other.
         const float vertices[] = {0, 0, 0, 5, 5, 25, 15, 44, 5, 5, 40, 25, 30, 40, 44};
         // With an offset of 1, entry 2 tints the second point, (25, 15), and entry 6 the last,
         // (40, 44). The white entries leave the image unchanged. A wrong offset in one mode would
         // move the tints.
         const uint32_t colors[] = {~0u, ~0u, 0xFFFF8080, ~0u, ~0u, ~0u, 0xFF8080FF};
         h.DrawDeformedPixelMap(&m.bitmap, {2, 1, colors, vertices, 3, 1}, 7, 15, m.paint);
     }},
    {"bitmap", [](CanvasHolder& h, const Materials& m) { h.DrawBitmap(&m.bitmap, 5, 7, m.paint); }},
    {"bitmap scaled",
     [](CanvasHolder& h, const Materials& m) {
         // The shared paint is const, so the filter is set on a copy.
         QORPaint smooth(m.paint);
         smooth.SetFilterQuality(1);
         h.DrawBitmapRect(&m.bitmap, {5, 7, 30, 20}, smooth);
     }},
    {"part of a bitmap",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawBitmapRect(&m.bitmap, {4, 4, 8, 8}, {5, 7, 30, 20}, m.paint);
     }},
    {"bitmap in a circle",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawBitmapCircleShape(&m.bitmap, {0, 0, 16, 16}, 24, 24, 18);
     }},
    {"bitmap in a round rect",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawBitmapRoundRectShape(&m.bitmap, {4, 4, 12, 12}, {5, 7, 30, 20}, 8, 5);
     }},
    {"nine-patch",
     [](CanvasHolder& h, const Materials& m) {
         // The corners stay 5 by 5 pixels, and the middle grows from 6 by 6 to 30 by 20, which is
         // the 40 by 30 target without the borders.
         h.DrawBitmapNine(&m.bitmap, {5, 5, 6, 6}, {2, 2, 40, 30}, m.paint);
     }},
    {"lattice",
     [](CanvasHolder& h, const Materials& m) {
         const int32_t divisions[] = {5, 11};
         // Six types for nine cells: the last row has none, and the 9 is not a type that has a
         // meaning of its own. All modes must treat both cases alike.
         const uint8_t types[] = {0, 1, 0, 2, 0, 9};
         const uint32_t colors[] = {0, 0, 0, 0xFF00FF00};
         h.DrawBitmapLattice(&m.bitmap,
                             {divisions, 2, divisions, 2, types, 6, 0, 0, 0, 0, colors, 4},
                             {2, 2, 44, 40}, m.paint);
     }},
    {"polyline shadow",
     [](CanvasHolder& h, const Materials& m) {
         QORPaint gradient(m.paint);
         gradient.SetGradientShaderColors({0xFFFF0000, 0xFF0000FF});
         // The gradient runs diagonally from (5, 5) to (40, 40), so the colour depends on x as
         // well as y.
         h.DrawPolylineShadow({{5, 5}, {40, 10}, {20, 40}}, {5, 5}, {40, 40}, gradient);
     }},
    {"path", [](CanvasHolder& h, const Materials& m) { h.DrawPath(&m.path, m.paint); }},
    {"texture", [](CanvasHolder& h, const Materials& m) { h.DrawTexture(5, 7, m.texture); }},
    {"part of a texture",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawTextureRect({4, 4, 8, 8}, {5, 7, 30, 20}, m.texture, m.paint);
     }},
    {"changeless texture",
     [](CanvasHolder& h, const Materials& m) { h.DrawChangelessTexture(5, 7, m.texture); }},
    {"point", [](CanvasHolder& h, const Materials& m) { h.DrawPoint(20, 20, m.stroke); }},
    {"points",
     [](CanvasHolder& h, const Materials& m) {
         h.DrawPoints(2, NewArray<float>({10, 10, 30, 20}), m.stroke);
     }},
    {"paint", [](CanvasHolder& h, const Materials& m) { h.DrawPaint(m.paint); }},
    {"colour",
     [](CanvasHolder& h, const Materials&) { h.DrawColor(0x80FF0000, SkBlendMode::kSrcOver); }},
    {"vertices",
     [](CanvasHolder& h, const Materials& m) {
         // Eight numbers are four points, and six indices are two triangles that share the edge
         // between the points 1 and 2. As colours, the ints are white, yellow (-256 is
         // 0xFFFFFF00), red (-65536 is 0xFFFF0000) and white.
         h.DrawVertices(SkVertices::kTriangles_VertexMode,
                        NewArray<float>({5, 5, 40, 10, 20, 40, 45, 45}), nullptr,
                        NewArray<int>({-1, -256, -65536, -1}),
                        NewArray<uint16_t>({0, 1, 2, 1, 2, 3}), 8, 6, m.paint);
     }},
    {"clear",
     [](CanvasHolder& h, const Materials& m) {
         // Clearing an empty tile would leave nothing to see, so it is filled first. The clip
         // keeps a filled border around the cleared square.
         h.DrawPaint(m.paint);
         h.ClipRect({5, 5, 20, 20}, PlatformCanvas::INTERSECT);
         h.ClearDraw();
     }},
    {"picture", [](CanvasHolder& h, const Materials& m) { h.DrawPicture(m.skPicture); }},
    {"shadow of a path",
     [](CanvasHolder& h, const Materials& m) {
         PlatformCanvas::ShadowInfo info;
         info.elevation = 5;
         info.translationZ = 5;
         info.spotAlpha = 200;
         h.DrawShadow(&m.path, info);
     }},
    {"shape with a shadow",
     [](CanvasHolder& h, const Materials& m) { h.DrawCircle(20, 20, 10, m.shadowed); }},
    {"image with a shadow",
     [](CanvasHolder& h, const Materials& m) { h.DrawBitmap(&m.bitmap, 10, 10, m.shadowed); }},
    {"save and restore",
     [](CanvasHolder& h, const Materials& m) {
         h.Save();
         h.Translate(20, 20);
         h.Restore();
         h.DrawRect({0, 0, 10, 10}, m.paint);
     }},
    {"restore to count",
     [](CanvasHolder& h, const Materials& m) {
         // This count comes from the first Save, before any translation. Restoring to it drops
         // both shifts, and the rectangle lands in the top left corner.
         const int count = h.Save();
         h.Translate(20, 0);
         h.Save();
         h.Translate(0, 20);
         h.RestoreToCount(count);
         h.DrawRect({0, 0, 10, 10}, m.paint);
     }},
    {"layer",
     [](CanvasHolder& h, const Materials& m) {
         QORPaint half(m.paint);
         half.setAlphaf(0.5f);
         // The two shapes overlap. Inside the layer the stroke covers the fill completely, and the
         // alpha is applied to the result once. Halving each shape by itself would mix them in the
         // overlap.
         h.SaveLayer({0, 0, 30, 30}, half);
         h.DrawRect({5, 5, 20, 20}, m.paint);
         h.DrawRect({10, 10, 20, 20}, m.stroke);
         h.RestoreDirectly();
     }},
    {"layer with alpha",
     [](CanvasHolder& h, const Materials& m) {
         h.SaveLayerAlpha({0, 0, 30, 30}, 0x180);
         h.DrawRect({5, 5, 20, 20}, m.paint);
         h.Restore();
     }},
    {"set matrix",
     [](CanvasHolder& h, const Materials& m) {
         h.Translate(40, 40);
         // The earlier translation is discarded, not combined: the rectangle spans 10 to 30 across
         // and 2.5 to 22.5 down. Added to the shift by 40, it would lie outside the tile.
         h.SetMatrix(SkMatrix::Scale(2, 0.5f));
         h.DrawRect({5, 5, 10, 40}, m.paint);
     }},
    {"reset matrix",
     [](CanvasHolder& h, const Materials& m) {
         h.Scale(2, 3);
         // If the scale survived, the rectangle would start at (10, 15) instead of (5, 5).
         h.ResetMatrix();
         h.DrawRect({5, 5, 10, 20}, m.paint);
     }},
    {"transforms",
     [](CanvasHolder& h, const Materials& m) {
         // The order matters, because each call works in the coordinate system left by those
         // before it. A drawn point is rotated first, then skewed and scaled, and finally moved by
         // (3 + 2, 4 + 1) = (5, 5).
         h.Concat(SkMatrix::Translate(3, 4));
         h.Translate(2, 1);
         h.Scale(1.5f, 1.2f);
         h.Skew(0.1f, 0.2f);
         h.Rotate(20, 10, 10);
         h.DrawRect({5, 5, 15, 12}, m.paint);
     }},
    {"clip to a rect",
     [](CanvasHolder& h, const Materials& m) {
         // The left edge runs through the centres of pixel column 5, where differences in rounding
         // or anti-aliasing between the modes would show.
         h.ClipRect({5.5f, 5, 30, 30}, PlatformCanvas::INTERSECT);
         h.ClipRect({10, 10, 10, 10}, PlatformCanvas::DIFFERENCE);
         h.DrawPaint(m.paint);
     }},
    {"clip to a round rect",
     [](CanvasHolder& h, const Materials& m) {
         // Four different corners, one of them square, so that a mode which swaps or drops radii
         // gives another outline.
         h.ClipRRect({5, 5, 40, 30}, {{10, 5}, {}, {15, 15}, {3, 3}});
         h.DrawPaint(m.paint);
     }},
    {"clip to a region",
     [](CanvasHolder& h, const Materials& m) {
         h.Translate(10, 10);  // regions lie in pixels
         // The fractions make the rounding matter: the right edge is at 0.9 + 30.5 = 31.4.
         h.ClipRegion({0.9f, 0.9f, 30.5f, 30.5f}, PlatformCanvas::INTERSECT);
         h.ClipRegion({10, 10, 10, 10}, PlatformCanvas::DIFFERENCE);
         h.DrawPaint(m.paint);
     }},
    {"clip to a path",
     [](CanvasHolder& h, const Materials& m) {
         h.ClipPath(&m.path, PlatformCanvas::INTERSECT);
         h.DrawPaint(m.paint);
     }},
};

SkBitmap NewTile() {
    SkBitmap tile;
    // CountDifferences reads pixels as 32-bit values, which this format provides.
    tile.allocN32Pixels(TILE, TILE);
    tile.eraseColor(SK_ColorTRANSPARENT);
    return tile;
}

SkBitmap DrawDirectly(const Operation& operation, const Materials& materials) {
    const SkBitmap tile = NewTile();
    SkCanvas canvas(tile);
    CanvasHolder holder(&canvas);
    operation.draw(holder, materials);
    return tile;
}

SkBitmap DrawIntoTexture(const Operation& operation, const Materials& materials) {
    const SkBitmap tile = NewTile();
    // Parentheses instead of the braces would turn this into a function declaration.
    CanvasHolder holder{QORSkiaTexture(tile)};
    operation.draw(holder, materials);
    return tile;
}

/// The second time, so that items which change while they are played are found.
SkBitmap RecordAndReplay(const Operation& operation) {
    CanvasHolder holder;
    // Every item still has to find its paint, image or path after this statement. One that merely
    // kept a pointer into the materials would read freed memory during the playback.
    operation.draw(holder, Materials());  // gone before the playback
    SkBitmap tile;
    for (int i = 0; i < 2; ++i) {
        tile = NewTile();
        SkCanvas skCanvas(tile);
        SkiaCanvas canvas(&skCanvas);
        // The same items are played both times, each time onto a new tile and canvas, so only a
        // change within the items can make the rounds differ.
        for (const OpItem* item : holder.GetDrawCmdList()->GetOpItems()) {
            item->Processing(canvas);
        }
    }
    return tile;
}

int CountDifferences(const SkBitmap& a, const SkBitmap& b) {
    int count = 0;
    for (int y = 0; y < TILE; ++y) {
        for (int x = 0; x < TILE; ++x) {
            // A single differing bit counts, as the modes are expected to agree exactly and not
            // just closely.
            count += *a.getAddr32(x, y) != *b.getAddr32(x, y);
        }
    }
    return count;
}

}  // namespace

TEST(CanvasScene, EveryOperationDrawsTheSameDirectlyIntoATextureAndReplayed) {
    const Materials materials;
    for (const Operation& operation : OPERATIONS) {
        // Adds the name of the entry to every failure message, since all entries share the same
        // checks.
        SCOPED_TRACE(operation.name);
        const SkBitmap direct = DrawDirectly(operation, materials);
        // An operation that draws nothing would pass the two comparisons below without testing
        // anything.
        EXPECT_GT(CountDifferences(direct, NewTile()), 0) << "nothing drawn";
        EXPECT_EQ(CountDifferences(direct, DrawIntoTexture(operation, materials)), 0);
        EXPECT_EQ(CountDifferences(direct, RecordAndReplay(operation)), 0);
    }
}

}  // namespace KIVO::QOR
