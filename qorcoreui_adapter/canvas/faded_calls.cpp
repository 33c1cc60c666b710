#include "qorcoreui_adapter/canvas/faded_calls.h"

#include "qorcoreui_adapter/canvas/bounds_canvas.h"

namespace KIVO::QOR::Faded {

namespace {

constexpr float OPAQUE = 255;

int ToByte(float alpha) {
    return TruncToInt(alpha * OPAQUE + 0.5f);
}

}  // namespace

void DrawShadow(PlatformCanvas& canvas, float alpha, const QORPath& path,
                PlatformCanvas::ShadowInfo info) {
    info.opacity *= alpha;
    canvas.Save();
    // An opaque shape hides the shadow below it. A faded shape would let it show, so the shadow is
    // left out there.
    canvas.ClipPath(path, PlatformCanvas::DIFFERENCE, /*antiAlias=*/true);
    canvas.DrawShadow(path, info);
    canvas.Restore();
}

void DrawColor(PlatformCanvas& canvas, float alpha, uint32_t argb, SkBlendMode mode) {
    if (mode == SkBlendMode::kSrc) {
        // kSrc replaces the pixels. Faded, it has to replace only the share `alpha` of each. So
        // this call takes that share of the old colour away, and the one below adds the new colour.
        canvas.DrawColor(SkColorSetA(SK_ColorBLACK, ToByte(alpha)), SkBlendMode::kDstOut);
        mode = SkBlendMode::kPlus;
    }
    const auto colorAlpha = static_cast<float>(SkColorGetA(argb));
    canvas.DrawColor(SkColorSetA(argb, TruncToInt(colorAlpha * alpha + 0.5f)), mode);
}

void Clear(PlatformCanvas& canvas, float alpha) {
    DrawColor(canvas, alpha, SK_ColorTRANSPARENT, SkBlendMode::kSrc);
}

void DrawPicture(PlatformCanvas& canvas, float alpha, const sk_sp<SkPicture>& picture) {
    if (picture == nullptr) {
        return;
    }
    // A picture may draw beyond its own bounds, so measure what it really draws. The layer
    // should not be larger: it costs as much as it has pixels.
    SkMatrix toPixels;
    canvas.GetMatrix(toPixels);
    BoundsCanvas measure;
    measure.setMatrix(toPixels);
    picture->playback(&measure);

    canvas.Save();
    canvas.ResetMatrix();  // the measured bounds are in pixels
    canvas.SaveLayerAlpha(Rect::FromSkRect(SkRect::Make(measure.GetDrawnBounds())), ToByte(alpha));
    canvas.SetMatrix(toPixels);
    canvas.DrawPicture(picture);
    canvas.Restore();
    canvas.Restore();
}

void DrawBitmapCircleShape(PlatformCanvas& canvas, float alpha, const PlatformBitmap* bitmap,
                           const Rect& source, float cx, float cy, float radius) {
    const Rect square(cx - radius, cy - radius, 2 * radius, 2 * radius);
    DrawBitmapRoundRectShape(canvas, alpha, bitmap, source, square, radius, radius);
}

void DrawBitmapRoundRectShape(PlatformCanvas& canvas, float alpha, const PlatformBitmap* bitmap,
                              const Rect& source, const Rect& destination, float rx, float ry) {
    const BorderRadius radius{rx, ry};
    Brush faded;
    faded.setAlphaf(alpha);
    faded.SetFilterQuality(Brush::LINEAR);  // as SkiaCanvas draws these shapes
    canvas.Save();
    canvas.ClipRRect(destination, {radius, radius, radius, radius});
    canvas.DrawBitmapRect(bitmap, source, destination, faded);
    canvas.Restore();
}

}  // namespace KIVO::QOR::Faded
