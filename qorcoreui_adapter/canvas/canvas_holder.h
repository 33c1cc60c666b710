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

/// The canvas that the whole engine draws on. A holder works in one of three modes: it draws on a
/// Skia canvas, draws into a texture, or records each call into a DrawCmdList, to be played later.
///
/// While it records, it also makes some calls on a query canvas, which has no pixels: those that
/// save, restore, or change matrix or clip. So it can answer GetMatrix(), QuickReject() and the
/// like.
///
/// Only one thread at a time may use a holder. Paths that are passed by pointer must not be null.
class CanvasHolder {
public:
    /// Records. The holder makes a list of its own for the first item, unless SetDrawCmdList() was
    /// called before.
    CanvasHolder();
    /// Draws into the pixels of the texture. The holder shares them, so the texture may be
    /// destroyed first.
    explicit CanvasHolder(const QORTexture& texture);
    /// Draws on a canvas that the caller owns.
    explicit CanvasHolder(SkCanvas* canvas);
    /// Draws on a canvas that may be destroyed before the holder. Its owner sets `isOpen` to false
    /// first; every call then does nothing.
    CanvasHolder(SkCanvas* canvas, std::shared_ptr<const std::atomic<bool>> isOpen);
    virtual ~CanvasHolder();
    CanvasHolder(const CanvasHolder&) = delete;
    CanvasHolder& operator=(const CanvasHolder&) = delete;

    /// Needed by a SharedDataPointer to the holder, which is null once the holder is destroyed.
    const SelfReference<CanvasHolder>& GetSelfReference() const { return self_; }

    /// Records into `list` from now on. The caller owns the list, and must keep it as long as the
    /// holder records into it.
    void SetDrawCmdList(DrawCmdList& list);
    /// Like SetDrawCmdList, and resets matrix, clip and save count. Cheaper than a new holder.
    void StartRecording(DrawCmdList& list);
    /// Call before destroying a list passed to SetDrawCmdList. Does nothing if the holder records
    /// elsewhere.
    void ReleaseDrawCmdList(const DrawCmdList& list);
    /// Logs an error and returns null if there is no list yet.
    DrawCmdList* GetDrawCmdList() const;
    /// Deletes what was recorded.
    void Clear() const;
    /// Adds the item to the list and takes ownership of it. Only logs an error if it is null.
    void CheckAndAddOp(OpItem* item);
    /// Returns the canvas that the holder draws on; while it records, the query canvas. Null in
    /// texture mode.
    SkCanvas* GetSkiaCanvas() const;
    /// Draws into the texture from now on. Does nothing if the holder was made for a canvas.
    void SetTexture(const QORTexture& texture);

    void DrawRect(const Rect& rect, const Brush& paint);
    void DrawCircle(float cx, float cy, float radius, const Brush& paint);
    void DrawOval(const Rect& oval, const Brush& paint);
    void DrawRegion(const SkRegion& region, const Brush& paint);
    void DrawRoundRect(const Rect& rect, float rx, float ry, const Brush& paint);
    /// `decoration` may be null.
    void DrawText(const QORPaint& paint, const std::u16string& text, float x, float y,
                  std::shared_ptr<Decoration> decoration);
    void DrawText(const QORPaint& paint, const std::wstring& text, float x, float y,
                  std::shared_ptr<Decoration> decoration);
    void DrawText(const QORPaint& paint, const TextPart& part, float x, float y);
    void DrawTextOnPath(const QORPaint& paint, const std::u16string& text, const QORPath* path,
                        float hOffset, float vOffset);
    /// Records the call in every mode, and never draws at once. So call it only for a holder that
    /// records, as Text::DrawText() does.
    void DrawTextBlob(sk_sp<SkTextBlob> blob, float x, float y, const Brush& paint);
    void DrawArc(const Rect& oval, const QORArc& arc, const Brush& paint);
    /// Draws a line for every four of the first `count` floats. Draws nothing if `length`, the size
    /// of the array, is less.
    void DrawLines(const float* points, int count, int length, const Brush& paint);
    void DrawLine(const QORPoint& from, const QORPoint& to, const Brush& paint);
    /// `colorLength` and `vertexLength` are the sizes of the two arrays of `info`, in colours and
    /// in floats. Draws nothing if they are too small for the mesh.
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
    /// Draws the image that QORSkiaTexture::SetSkImage has made of the texture: later drawing into
    /// the texture does not show. Draws nothing if there is no such image.
    void DrawChangelessTexture(float x, float y, const QORTexture& texture);
    void DrawPoint(float x, float y, const Brush& paint);
    void DrawPaint(const Brush& paint);
    void DrawColor(uint32_t argb, SkBlendMode mode);
    /// Takes ownership of the arrays, which were made with `new[]`.
    void DrawVertices(SkVertices::VertexMode mode, float* positions, float* texCoords, int* colors,
                      uint16_t* indices, int positionCount, int indexCount, const Brush& paint);
    /// Takes ownership of the array, which was made with `new[]`.
    void DrawPoints(int count, float* points, const Brush& paint);
    /// Makes everything within the clip transparent.
    void ClearDraw();
    void DrawPicture(sk_sp<SkPicture> picture);
    void DrawShadow(const QORPath* path, const PlatformCanvas::ShadowInfo& info);
    /// Draws the element in the size of its bounds. Does nothing if the holder does not record, or
    /// if the element is null or draws nothing.
    void DrawElement(IElement* element);

    // Save, SaveLayer and SaveLayerAlpha return the count before the call, for RestoreToCount. It
    // starts at 0 while recording, else at 1.
    int Save();
    int SaveLayer(const Rect& bounds, const Brush& paint);
    int SaveLayerAlpha(const Rect& bounds, int alpha);
    /// Does nothing if all saves were restored.
    void Restore();
    /// Restores even without a matching Save on this holder: RenderTaskRestoreLayer ends the save
    /// of another task.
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
    /// `border` holds the radii of the corners.
    void ClipRRect(const Rect& rect, const Border& border);
    /// Clips to whole pixels. The matrix has no effect on `rect`.
    void ClipRegion(const Rect& rect, PlatformCanvas::ClipOp op);
    void ClipPath(const QORPath* path, PlatformCanvas::ClipOp op);

    /// Returns the count that a Save would return now. But a holder that was made for a canvas
    /// always returns 0: pass the result of its Save to RestoreToCount instead.
    int GetSaveCount() const;
    void GetMatrix(SkMatrix& matrix) const;
    SkRect GetLocalClipBounds() const;
    SkIRect GetDeviceClipBounds() const;
    /// Returns whether the holder records and has no clip. GetLocalClipBounds and
    /// GetDeviceClipBounds then return the size of the query canvas, which means nothing.
    bool IsRecordingWithoutClip() const;
    bool QuickReject(float left, float top, float right, float bottom) const;
    bool QuickReject(const QORPath* path) const;

private:
    enum class Mode { DIRECT, TEXTURE, RECORDING };

    /// Returns canvas_, which ignores all calls once `isOpen_` is false.
    SkiaCanvas& GetCanvas() const;

    // `Item` is the type of the item that records the call; see op_items.h.

    /// Makes the call, or records it.
    template <typename Item, typename... Arguments>
    void Draw(const Arguments&... arguments);
    /// Makes a call that changes matrix or clip. While recording, makes it on the query canvas and
    /// records it.
    template <typename Item, typename... Arguments>
    void Change(const Arguments&... arguments);
    /// Makes or records a call that saves. Returns the save count before it.
    template <typename Item, typename... Arguments>
    int SaveWith(const Arguments&... arguments);

    SelfReference<CanvasHolder> self_{this};
    Mode mode_;
    std::shared_ptr<const std::atomic<bool>> isOpen_;  // null if the canvas outlives the holder
    mutable SkiaCanvas canvas_;  // the canvas to draw on; while recording, the query canvas
    DrawCmdList* drawCmdList_ = nullptr;
    std::unique_ptr<DrawCmdList> ownList_;  // null while the list belongs to the caller
    int saveCount_ = 0;                     // recorded saves minus recorded restores
};

}  // namespace KIVO::QOR
