#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/canvas/skia_canvas.h"

namespace KIVO::QOR {

class DrawCmdList;
class IElement;
class OpItem;
struct TextPart;

/// What the whole engine draws into. A holder either draws at once, onto a canvas or into a
/// texture, or records each call into a draw-command list, to be played later.
///
/// Used by one thread at a time. Paths that are passed by pointer must not be null.
class CanvasHolder {
public:
    /// Records. The list is made with the first item and belongs to the holder, unless
    /// SetDrawCmdList gave it one before.
    CanvasHolder();
    /// Draws into the texture, with which it shares the pixels.
    explicit CanvasHolder(const QORTexture& texture);
    /// Draws onto a canvas that stays with the caller.
    explicit CanvasHolder(SkCanvas* canvas);
    /// Draws onto a canvas that may be destroyed before the holder: once `isOpen` reads false,
    /// every call does nothing.
    CanvasHolder(SkCanvas* canvas, std::shared_ptr<const std::atomic<bool>> isOpen);
    virtual ~CanvasHolder();
    CanvasHolder(const CanvasHolder&) = delete;
    CanvasHolder& operator=(const CanvasHolder&) = delete;

    const SelfReference<CanvasHolder>& GetSelfReference() const { return self_; }

    /// Records into `list` from now on, which stays with the caller and must be there for as long
    /// as the holder records into it.
    void SetDrawCmdList(DrawCmdList& list);
    /// Like SetDrawCmdList, and resets matrix, clip and save count. Cheaper than a new holder.
    void StartRecording(DrawCmdList& list);
    /// Call before destroying a list passed to SetDrawCmdList. Does nothing if the holder records
    /// elsewhere.
    void ReleaseDrawCmdList(const DrawCmdList& list);
    /// Null, with a log line, when there is none.
    DrawCmdList* GetDrawCmdList() const;
    /// Deletes what was recorded.
    void Clear() const;
    /// Takes over the item.
    void CheckAndAddOp(OpItem* item);
    /// The canvas drawn on, or the one that answers queries while recording; null for a texture.
    SkCanvas* GetSkiaCanvas() const;
    /// Draws into the texture from now on. Does nothing for a holder made over a canvas.
    void SetTexture(const QORTexture& texture);

    void DrawRect(const Rect& rect, const Brush& paint);
    void DrawCircle(float cx, float cy, float radius, const Brush& paint);
    void DrawOval(const Rect& oval, const Brush& paint);
    void DrawRegion(const SkRegion& region, const Brush& paint);
    void DrawRoundRect(const Rect& rect, float rx, float ry, const Brush& paint);
    void DrawText(const QORPaint& paint, const std::u16string& text, float x, float y,
                  std::shared_ptr<Decoration> decoration);
    void DrawText(const QORPaint& paint, const std::wstring& text, float x, float y,
                  std::shared_ptr<Decoration> decoration);
    void DrawText(const QORPaint& paint, const TextPart& part, float x, float y);
    void DrawTextOnPath(const QORPaint& paint, const std::u16string& text, const QORPath* path,
                        float hOffset, float vOffset);
    /// Records in every mode: what the text renderer calls.
    void DrawTextBlob(sk_sp<SkTextBlob> blob, float x, float y, const Brush& paint);
    void DrawArc(const Rect& oval, const QORArc& arc, const Brush& paint);
    /// `count` floats, four a line; nothing when the array's `length` is less.
    void DrawLines(const float* points, int count, int length, const Brush& paint);
    void DrawLine(const QORPoint& from, const QORPoint& to, const Brush& paint);
    /// The lengths are those of the two arrays, in colours and in floats. A mesh that they do not
    /// hold is not drawn.
    void DrawDeformedPixelMap(const PlatformBitmap* bitmap,
                              const PlatformCanvas::PixelMapDrawInfo& info, int colorLength,
                              int vertexLength, const Brush& paint);
    void DrawBitmap(const PlatformBitmap* bitmap, float x, float y, const Brush& paint);
    void DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& destination, const Brush& paint);
    void DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& source, const Rect& destination,
                        const Brush& paint);
    void DrawBitmapCircleShape(const PlatformBitmap* bitmap, const Rect& source, float cx, float cy,
                               float radius);
    void DrawBitmapRoundRectShape(const PlatformBitmap* bitmap, const Rect& source,
                                  const Rect& destination, float rx, float ry);
    void DrawBitmapNine(const PlatformBitmap* bitmap, const Rect& center, const Rect& destination,
                        const Brush& paint);
    void DrawBitmapLattice(const PlatformBitmap* bitmap, const PlatformCanvas::Lattice& lattice,
                           const Rect& destination, const Brush& paint);
    /// Despite its name, draws no shadow: fills the polygon with the paint's two gradient colours,
    /// from `start` to `end`.
    void DrawPolylineShadow(const std::vector<QORPoint>& points, const QORPoint& start,
                            const QORPoint& end, const QORPaint& paint);
    void DrawPath(const QORPath* path, const Brush& paint);
    void DrawTexture(float x, float y, const QORTexture& texture);
    void DrawTexture(float x, float y, const QORTexture& texture, const Brush& paint);
    void DrawTextureRect(const Rect& source, const Rect& destination, const QORTexture& texture,
                         const Brush& paint);
    void DrawChangelessTexture(float x, float y, const QORTexture& texture);
    void DrawPoint(float x, float y, const Brush& paint);
    void DrawPaint(const Brush& paint);
    void DrawColor(uint32_t argb, SkBlendMode mode);
    /// Takes over the arrays, which were made with `new[]`, here and in DrawPoints.
    void DrawVertices(SkVertices::VertexMode mode, float* positions, float* texCoords, int* colors,
                      uint16_t* indices, int positionCount, int indexCount, const Brush& paint);
    void DrawPoints(int count, float* points, const Brush& paint);
    void ClearDraw();
    void DrawPicture(sk_sp<SkPicture> picture);
    void DrawShadow(const QORPath* path, const PlatformCanvas::ShadowInfo& info);
    /// As large as its bounds, and only while recording. Null and an element without a renderer
    /// draw nothing.
    void DrawElement(IElement* element);

    // Save, SaveLayer and SaveLayerAlpha return the count before the call, for RestoreToCount. It
    // starts at 0 while recording, else at 1.
    int Save();
    int SaveLayer(const Rect& bounds, const Brush& paint);
    int SaveLayerAlpha(const Rect& bounds, int alpha);
    /// Does nothing when all saves were restored.
    void Restore();
    /// Restores also what was saved elsewhere.
    void RestoreDirectly();
    void RestoreToCount(int count);
    void SetMatrix(const SkMatrix& matrix);
    void ResetMatrix();
    void Concat(const SkMatrix& matrix);
    void Translate(float dx, float dy);
    void Scale(float sx, float sy);
    void Rotate(float degrees, float px, float py);
    void Skew(float sx, float sy);
    void ClipRect(const Rect& rect, PlatformCanvas::ClipOp op);
    void ClipRRect(const Rect& rect, const Border& border);
    void ClipRegion(const Rect& rect, PlatformCanvas::ClipOp op);
    void ClipPath(const QORPath* path, PlatformCanvas::ClipOp op);

    /// 0 for a holder made over a canvas.
    int GetSaveCount() const;
    void GetMatrix(SkMatrix& matrix) const;
    SkRect GetLocalClipBounds() const;
    SkIRect GetDeviceClipBounds() const;
    /// Returns whether the holder records and nothing has clipped it. The clip bounds above mean
    /// nothing then.
    bool IsRecordingWithoutClip() const;
    bool QuickReject(float left, float top, float right, float bottom) const;
    bool QuickReject(const QORPath* path) const;

private:
    enum class Mode { DIRECT, TEXTURE, RECORDING };

    /// Empty once the canvas has ended that the holder was made over.
    SkiaCanvas& GetCanvas() const;
    /// Makes the call that the item stands for, at once or as a record.
    template <typename Item, typename... Arguments>
    void Draw(const Arguments&... arguments);
    /// Draw for a call that changes the canvas: while recording, the queries follow it.
    template <typename Item, typename... Arguments>
    void Change(const Arguments&... arguments);
    template <typename Item, typename... Arguments>
    int SaveWith(const Arguments&... arguments);

    SelfReference<CanvasHolder> self_{this};
    Mode mode_;
    std::shared_ptr<const std::atomic<bool>> isOpen_;
    mutable SkiaCanvas canvas_;  // drawn on; while recording it only answers queries
    DrawCmdList* drawCmdList_ = nullptr;
    std::unique_ptr<DrawCmdList> ownList_;
    int saveCount_ = 0;  // recorded and not yet restored
};

}  // namespace KIVO::QOR
