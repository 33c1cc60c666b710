#pragma once

#include <memory>
#include <optional>

#include "include/core/SkCanvas.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/paint/draw_with_shadow.h"

namespace KIVO::QOR {

/// Draws with Skia. The only implementation of PlatformCanvas.
class SkiaCanvas : public PlatformCanvas {
public:
    SkiaCanvas() = default;
    /// The caller keeps owning `canvas`.
    explicit SkiaCanvas(SkCanvas* canvas) : canvas_(canvas) {}
    explicit SkiaCanvas(std::shared_ptr<SkCanvas> canvas);

    /// Draws on `canvas` from now on. The caller keeps owning it. Null leaves nothing to draw on.
    void SetCanvas(SkCanvas* canvas);
    /// Returns null if there is nothing to draw on.
    SkCanvas* GetSkCanvas() const { return canvas_; }

    /// Only logs an error if `canvas` is null.
    static void DrawShadow(SkCanvas* canvas, const QORPath& path, const ShadowInfo& info);

    void DrawRect(const Rect& rect, const Brush& paint) override;
    void DrawCircle(float cx, float cy, float radius, const Brush& paint) override;
    void DrawOval(const Rect& oval, const Brush& paint) override;
    void DrawRegion(const SkRegion& region, const Brush& paint) override;
    void DrawRoundRect(const Rect& rect, const Brush& paint, float rx, float ry) override;
    void DrawText(const QORPaint& paint, const std::string& utf8, float x, float y) override;
    void DrawText(const QORPaint& paint, const std::u16string& text, float x, float y,
                  std::shared_ptr<Decoration> decoration) override;
    void DrawText(const QORPaint& paint, const std::wstring& text, float x, float y,
                  std::shared_ptr<Decoration> decoration) override;
    void DrawText(const QORPaint& paint, const uint16_t* text, size_t length, float x, float y,
                  std::shared_ptr<Decoration> decoration) override;
    void DrawTextOnPath(const QORPaint& paint, const std::u16string& text, const QORPath& path,
                        float hOffset, float vOffset) override;
    void DrawTextBlob(const Brush& paint, sk_sp<SkTextBlob> blob, float x, float y) override;
    void DrawArc(const Rect& oval, float startAngle, float sweepAngle, bool useCenter,
                 const Brush& paint) override;
    void DrawLines(const float* points, int count, int length, const Brush& paint) override;
    void DrawLine(const QORPoint& from, const QORPoint& to, const Brush& paint) override;
    void DrawDeformedPixelMap(const PlatformBitmap* bitmap, const PixelMapDrawInfo& info,
                              const Brush& paint) override;
    void DrawBitmap(const PlatformBitmap* bitmap, float x, float y, const Brush& paint) override;
    void DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& destination,
                        const Brush& paint) override;
    void DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& source, const Rect& destination,
                        const Brush& paint) override;
    void DrawBitmapCircleShape(const PlatformBitmap* bitmap, const Rect& source, float cx, float cy,
                               float radius) override;
    void DrawBitmapRoundRectShape(const PlatformBitmap* bitmap, const Rect& source,
                                  const Rect& destination, float rx, float ry) override;
    void DrawBitmapNine(const PlatformBitmap* bitmap, const Rect& center, const Rect& destination,
                        const Brush& paint) override;
    void DrawBitmapLattice(const PlatformBitmap* bitmap, const Lattice& lattice,
                           const Rect& destination, const Brush& paint) override;
    void DrawPolylineShadow(const std::vector<QORPoint>& points, const QORPoint& start,
                            const QORPoint& end, const QORPaint& paint) override;
    void DrawPath(const QORPath& path, const Brush& paint) override;
    void ClipRect(const Rect& rect) override;
    void ClipRRect(const Rect& rect, const Border& border) override;
    void ClipRegion(const Rect& rect, ClipOp op) override;
    int Save() override;
    int SaveLayer(const Rect& bounds, const Brush& paint) override;
    int SaveLayerAlpha(const Rect& bounds, int alpha) override;
    void Restore() override;
    void SetMatrix(const SkMatrix& matrix) override;
    void ResetMatrix() override;
    void Concat(const SkMatrix& matrix) override;
    void GetMatrix(SkMatrix& matrix) const override;
    void Translate(float dx, float dy) override;
    void Initialize(unsigned long canvas) override;
    void Release() override;
    int GetSaveCount() const override;
    void RestoreToCount(int count) override;
    void ReadPixels(Media::PixelMap* pixelMap, int sourceX, int sourceY) override;
    void Scale(float sx, float sy) override;
    void Rotate(float degrees) override;
    void Rotate(float degrees, float px, float py) override;
    void ClipPath(const QORPath& path, ClipOp op, bool antiAlias) override;
    void ClipRect(const Rect& rect, ClipOp op) override;
    void DrawTexture(float x, float y, const QORTexture& texture, const Brush& paint) override;
    void DrawTextureRect(const Rect& source, const Rect& destination, const QORTexture& texture,
                         const Brush& paint) override;
    void DrawTextureWithImage(float x, float y, const QORTexture& texture,
                              const Brush& paint) override;
    void DrawPoint(float x, float y, const Brush& paint) override;
    void DrawPoints(int count, const float* points, const Brush& paint) override;
    void DrawPaint(const Brush& paint) override;
    void DrawColor(uint32_t argb, SkBlendMode mode) override;
    void Skew(float sx, float sy) override;
    void DrawVertices(SkVertices::VertexMode mode, const float* positions, const float* texCoords,
                      const int* colors, const uint16_t* indices, int positionCount, int indexCount,
                      const Brush& paint) override;
    void Clear() override;
    void Reset(const QORTexture& texture) override;
    SkRect GetLocalClipBounds() const override;
    SkIRect GetDeviceClipBounds() const override;
    bool QuickReject(float left, float top, float right, float bottom) const override;
    bool QuickReject(const QORPath* path) const override;
    void DrawPicture(sk_sp<SkPicture> picture) override;
    void DrawShadow(const QORPath& path, const ShadowInfo& info) override;

private:
    /// Calls `draw(const SkPaint&)` for the paint's shadow, if it has one, and then for the drawing
    /// itself. `kind` is PICTURE for images and vertices: Skia can only blur them as a finished
    /// picture. Does nothing without a canvas.
    template <typename Call>
    void Draw(const Brush& paint, const Call& draw, ShadowOf kind = ShadowOf::SHAPE) {
        if (canvas_ != nullptr) {
            const std::optional<Brush> renewed = RenewShader(paint);
            DrawWithShadow(*canvas_, renewed ? *renewed : paint, draw, kind);
        }
    }
    /// Returns an image with the pixels that the memory of `image` holds now: a host may have drawn
    /// into that memory. Call this for each image before drawing it.
    sk_sp<SkImage> RenewImage(sk_sp<SkImage> image, const Brush& paint) const;
    /// Returns the bitmap's image after RenewImage, or null if it has none.
    sk_sp<SkImage> GetRenewedImage(const PlatformBitmap* bitmap, const Brush& paint) const;
    /// Returns the factor by which an image is scaled in the output if its part `source` is drawn
    /// into `destination`: the larger of those for width and height. Returns 1 for a canvas without
    /// pixels, such as that of a PDF page, which stores images in their own size.
    float GetScale(const Rect& source, const Rect& destination) const;
    /// Returns a copy of the paint whose shader draws its image after RenewImage. Returns nothing
    /// if the paint can be used as it is.
    std::optional<Brush> RenewShader(const Brush& paint) const;
    void DrawImage(const sk_sp<SkImage>& image, float x, float y, const Brush& paint);
    void DrawImage(const sk_sp<SkImage>& image, const SkRect& source, const SkRect& destination,
                   const Brush& paint);
    void DrawSkVertices(const sk_sp<SkVertices>& vertices, const Brush& paint);
    /// Returns an image of the texture's pixels, or null if it has none.
    sk_sp<SkImage> MakeImage(const QORTexture& texture) const;

    SkCanvas* canvas_ = nullptr;
    std::shared_ptr<SkCanvas> ownedCanvas_;  // null if somebody else owns `canvas_`
};

}  // namespace KIVO::QOR
