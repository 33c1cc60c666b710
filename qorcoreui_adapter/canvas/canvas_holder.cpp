/*
 * Carries out drawing calls in one of three ways, chosen by `mode_`: it records them as items in a
 * DrawCmdList, draws them on a texture, or draws them on a given SkCanvas. While recording,
 * drawings only become items, but saves and changes of matrix or clip also go to a query canvas
 * without pixels, which answers questions about the present matrix and clip. The templates Draw,
 * Change and SaveWith make this choice for most calls; text and drawings that take over arrays
 * make it themselves. StartRecording must come before each new recording, to bring the query
 * canvas and `saveCount_` back to their initial state.
 */
#include "qorcoreui_adapter/canvas/canvas_holder.h"

#include <algorithm>
#include <atomic>
#include <utility>

#include "base/logger.h"
#include "base/text_utils.h"
#include "include/core/SkBitmap.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/i_element.h"
#include "qorcoreui_adapter/canvas/op_items.h"
#include "qorcoreui_adapter/text/text.h"

namespace KIVO::QOR {

namespace {

/// A canvas of GetQueryCanvas() that no holder uses now. It is never destroyed, because a holder
/// that ends with its thread, or with the process, still has to give its canvas back.
std::atomic<SkCanvas*> g_spareCanvas{nullptr};

/// Returns a canvas that keeps matrix, clip and saves, but has no pixels. Nothing may be drawn on
/// it. Making one takes longer than recording a small drawing, so the last one is kept for the next
/// holder.
std::shared_ptr<SkCanvas> GetQueryCanvas() {
    // The exchange takes the canvas out in one step, so two threads cannot get the same one. A
    // second holder finds null and makes its own.
    SkCanvas* canvas = g_spareCanvas.exchange(nullptr);
    if (canvas == nullptr) {
        // Holders that record without a clip return this size as their clip bounds.
        constexpr int SIZE = 32766;
        // Only the size is set and no pixels are allocated. At 4 bytes each, they would take about
        // 4 GB.
        SkBitmap bitmap;
        bitmap.setInfo(SkImageInfo::Make(SIZE, SIZE, kRGBA_8888_SkColorType, kOpaque_SkAlphaType));
        canvas = new SkCanvas(bitmap);
    }
    canvas->save();  // the holder's changes are undone when it gives the canvas back
    return std::shared_ptr<SkCanvas>(canvas, [](SkCanvas* used) {
        // Also undoes the save made above, as a canvas without saves has the count 1.
        used->restoreToCount(1);
        // One spare is kept at most. If two holders give their canvases back in turn, the second
        // canvas takes the place of the first, which is deleted.
        delete g_spareCanvas.exchange(used);
    });
}

/// Returns whether the arrays are large enough for the mesh.
bool HoldsMesh(const PlatformCanvas::PixelMapDrawInfo& info, int colorLength, int vertexLength) {
    // The sums below are made in 64 bits, so large counts do not overflow an int.
    const int64_t count = info.CountVertices();
    if (count == 0 || info.vertices == nullptr || info.vertexOffset < 0 || info.colorOffset < 0) {
        return false;
    }
    // A vertex takes two floats but one colour. With 9 vertices, a vertex offset of 4 and a colour
    // offset of 0, the arrays need 4 + 18 = 22 floats and 9 colours. Colours may be missing
    // altogether, and then their length does not matter.
    return info.vertexOffset + 2 * count <= vertexLength &&
           (info.colors == nullptr || info.colorOffset + count <= colorLength);
}

}  // namespace

CanvasHolder::CanvasHolder() : mode_(Mode::RECORDING), canvas_(GetQueryCanvas()) {}

CanvasHolder::CanvasHolder(const QORTexture& texture) : mode_(Mode::TEXTURE) {
    canvas_.Reset(texture);
}

CanvasHolder::CanvasHolder(SkCanvas* canvas) : CanvasHolder(canvas, /*isOpen=*/nullptr) {}

// `isOpen` tells whether `canvas` may still be used. If it is null, the canvas counts as open for
// the whole life of the holder, so it must outlive the holder's last call.
CanvasHolder::CanvasHolder(SkCanvas* canvas, std::shared_ptr<const std::atomic<bool>> isOpen)
    : mode_(Mode::DIRECT), isOpen_(std::move(isOpen)), canvas_(canvas) {}

CanvasHolder::~CanvasHolder() = default;

// Reads the flag again at each call, so fetch the canvas here each time instead of keeping the
// reference. The owner has to clear the flag before it destroys the canvas.
SkiaCanvas& CanvasHolder::GetCanvas() const {
    if (isOpen_ != nullptr && !*isOpen_) {
        canvas_.Release();  // its owner may have destroyed it; all calls now do nothing
    }
    return canvas_;
}

// Needs an Item whose constructor and static Call take the same arguments in the same order.
// Outside a recording, no item is allocated. The query canvas is left alone, as drawings change
// neither matrix nor clip.
template <typename Item, typename... Arguments>
void CanvasHolder::Draw(const Arguments&... arguments) {
    if (mode_ == Mode::RECORDING) {
        CheckAndAddOp(new Item(arguments...));
    } else {
        Item::Call(GetCanvas(), arguments...);
    }
}

// Unlike Draw, this also applies the call to the query canvas while recording. Otherwise GetMatrix
// and the clip bounds would miss the changes made earlier in the same recording.
template <typename Item, typename... Arguments>
void CanvasHolder::Change(const Arguments&... arguments) {
    Item::Call(GetCanvas(), arguments...);
    if (mode_ == Mode::RECORDING) {
        CheckAndAddOp(new Item(arguments...));
    }
}

template <typename Item, typename... Arguments>
int CanvasHolder::SaveWith(const Arguments&... arguments) {
    if (mode_ != Mode::RECORDING) {
        return Item::Call(GetCanvas(), arguments...);
    }
    CheckAndAddOp(new Item(arguments...));
    canvas_.Save();  // also for a layer, as the query canvas has no pixels
    // Returns the count from before the save, which is what RestoreToCount takes to undo it. In a
    // new recording, two saves return 0 and 1. RestoreToCount(1) then undoes the second, and
    // RestoreToCount(0) undoes both.
    return saveCount_++;
}

// The list. --------------------------------------------------------------------------------------

void CanvasHolder::SetDrawCmdList(DrawCmdList& list) {
    // Destroys the holder's own list together with the items recorded there. The new list stays
    // the caller's, so ReleaseDrawCmdList must be called before that list is destroyed.
    ownList_.reset();
    drawCmdList_ = &list;
}

void CanvasHolder::StartRecording(DrawCmdList& list) {
    SetDrawCmdList(list);
    if (mode_ == Mode::RECORDING) {
        // Undoes the saves, the matrix and the clip of the last recording. The new save keeps the
        // canvas as it was made.
        canvas_.RestoreToCount(1);
        canvas_.Save();
        // The count leaves out the save made just above. Restore() stops at 0 and so never takes
        // that one away.
        saveCount_ = 0;
    }
}

void CanvasHolder::ReleaseDrawCmdList(const DrawCmdList& list) {
    // The holder may have moved on to another list by now, which it must keep.
    if (drawCmdList_ == &list) {
        drawCmdList_ = nullptr;
    }
}

// Does not create a list, unlike CheckAndAddOp. Before a list is set or a first item is added,
// this logs an error and returns null.
DrawCmdList* CanvasHolder::GetDrawCmdList() const {
    if (drawCmdList_ == nullptr) {
        LogError("CanvasHolder: drawCmdList_ is null");
    }
    return drawCmdList_;
}

void CanvasHolder::Clear() const {
    if (DrawCmdList* list = GetDrawCmdList()) {
        list->ClearOpItems();
    }
}

// Takes over `item`: it goes to the list, or is deleted if the canvas has been closed. The caller
// must not use it afterwards.
void CanvasHolder::CheckAndAddOp(OpItem* item) {
    if (item == nullptr) {
        LogError("CanvasHolder: opItem is null");
        return;
    }
    if (isOpen_ != nullptr && !*isOpen_) {
        delete item;
        return;
    }
    // Calls may come before any list has been set. Their items go to a list of the holder's own,
    // which lasts until SetDrawCmdList replaces it.
    if (drawCmdList_ == nullptr) {
        ownList_ = std::make_unique<DrawCmdList>();
        drawCmdList_ = ownList_.get();
    }
    drawCmdList_->AddOpItem(item);
}

// Returns null for a texture. While recording, this is the query canvas: good for reading matrix
// and clip, but not for drawing.
SkCanvas* CanvasHolder::GetSkiaCanvas() const {
    return mode_ != Mode::TEXTURE ? GetCanvas().GetSkCanvas() : nullptr;
}

void CanvasHolder::SetTexture(const QORTexture& texture) {
    // A holder for a given canvas stays with it and ignores the texture. A recording holder
    // changes over, and its later calls draw at once instead of adding items.
    if (mode_ != Mode::DIRECT) {
        canvas_.Reset(texture);
        mode_ = Mode::TEXTURE;
    }
}

// Drawing. ---------------------------------------------------------------------------------------

void CanvasHolder::DrawRect(const Rect& rect, const Brush& paint) {
    Draw<RectOpItem>(rect, paint);
}

void CanvasHolder::DrawCircle(float cx, float cy, float radius, const Brush& paint) {
    Draw<CircleOpItem>(cx, cy, radius, paint);
}

void CanvasHolder::DrawOval(const Rect& oval, const Brush& paint) {
    Draw<OvalOpItem>(oval, paint);
}

void CanvasHolder::DrawRegion(const SkRegion& region, const Brush& paint) {
    Draw<RegionOpItem>(region, paint);
}

void CanvasHolder::DrawRoundRect(const Rect& rect, float rx, float ry, const Brush& paint) {
    Draw<RoundRectOpItem>(rect, paint, rx, ry);
}

void CanvasHolder::DrawArc(const Rect& oval, const QORArc& arc, const Brush& paint) {
    Draw<ArcOpItem>(oval, arc.startAngle, arc.sweepAngle, arc.useCenter, paint);
}

void CanvasHolder::DrawLine(const QORPoint& from, const QORPoint& to, const Brush& paint) {
    Draw<LineOpItem>(from, to, paint);
}

void CanvasHolder::DrawLines(const float* points, int count, int length, const Brush& paint) {
    if (points == nullptr) {
        LogError("CanvasHolder: points array is null");
    } else if (mode_ == Mode::RECORDING) {
        CheckAndAddOp(new LinesOpItem(points, count, length, paint));
    } else {
        GetCanvas().DrawLines(points, count, length, paint);
    }
}

void CanvasHolder::DrawPoint(float x, float y, const Brush& paint) {
    Draw<PointOpItem>(x, y, paint);
}

void CanvasHolder::DrawPoints(int count, float* points, const Brush& paint) {
    // Takes over `points` in each mode, so the array must come from new[]. While recording it
    // moves on into the item; otherwise it is freed on return, after the canvas has drawn it.
    std::unique_ptr<float[]> owned(points);
    if (mode_ == Mode::RECORDING) {
        CheckAndAddOp(new PointsOpItem(count, std::move(owned), paint));
    } else {
        GetCanvas().DrawPoints(count, points, paint);
    }
}

void CanvasHolder::DrawPath(const QORPath* path, const Brush& paint) {
    // `path` must not be null, here as in DrawShadow, DrawTextOnPath and ClipPath, which
    // dereference it too.
    Draw<PathOpItem>(*path, paint);
}

void CanvasHolder::DrawPaint(const Brush& paint) {
    Draw<PaintOpItem>(paint);
}

void CanvasHolder::DrawColor(uint32_t argb, SkBlendMode mode) {
    Draw<ColorOpItem>(argb, mode);
}

void CanvasHolder::ClearDraw() {
    Draw<ClearOpItem>();
}

void CanvasHolder::DrawVertices(SkVertices::VertexMode mode, float* positions, float* texCoords,
                                int* colors, uint16_t* indices, int positionCount, int indexCount,
                                const Brush& paint) {
    // Made in each mode, because the item takes over the four arrays, which must come from new[].
    // When drawing at once, it frees them at the end of this method; when recording, it goes to
    // the list with them.
    auto item = std::make_unique<DrawVerticesOpItem>(
        mode, std::unique_ptr<float[]>(positions), std::unique_ptr<float[]>(texCoords),
        std::unique_ptr<int[]>(colors), std::unique_ptr<uint16_t[]>(indices), positionCount,
        indexCount, paint);
    if (mode_ == Mode::RECORDING) {
        CheckAndAddOp(item.release());
    } else {
        item->Processing(GetCanvas());
    }
}

void CanvasHolder::DrawPolylineShadow(const std::vector<QORPoint>& points, const QORPoint& start,
                                      const QORPoint& end, const QORPaint& paint) {
    Draw<PolylineShadowOpItem>(points, start, end, paint);
}

void CanvasHolder::DrawShadow(const QORPath* path, const PlatformCanvas::ShadowInfo& info) {
    Draw<ShadowOpItem>(*path, info);
}

void CanvasHolder::DrawPicture(sk_sp<SkPicture> picture) {
    Draw<PictureOpItem>(picture);
}

void CanvasHolder::DrawElement(IElement* element) {
    // Elements are drawn only into a recording. The other modes skip them without a message.
    if (mode_ != Mode::RECORDING || element == nullptr) {
        return;
    }
    const std::shared_ptr<IElementRenderPlugin> plugin = element->CreateElementRenderPlugin();
    if (plugin != nullptr) {
        const RectT<int> bounds = element->GetBounds();
        // The plugin gets this holder, so what it draws here is recorded in the same list. It is
        // told only the size: the position in `bounds` is not applied here.
        plugin->DrawElement(*this, element, bounds.width, bounds.height);
    }
}

// Text. ------------------------------------------------------------------------------------------

void CanvasHolder::DrawText(const QORPaint& paint, const std::u16string& text, float x, float y,
                            std::shared_ptr<Decoration> decoration) {
    if (mode_ == Mode::TEXTURE) {
        // Unlike Text::DrawText, this leaves out a line feed at the end, and the decoration of an
        // empty text. Callers may rely on this.
        canvas_.DrawText(paint, text, x, y, std::move(decoration));
        return;
    }
    // Both types have 16 bits. The length passed on counts these units, so a character outside the
    // basic plane counts as two.
    const auto* units = reinterpret_cast<const uint16_t*>(text.data());
    if (mode_ == Mode::RECORDING) {
        // Text::DrawText gets either a holder to record into or a canvas to draw on, and null for
        // the other. When recording, it comes back to this holder, for example through
        // DrawTextBlob.
        Text::DrawText(/*canvas=*/nullptr, this, paint, units, text.size(), x, y, decoration);
    } else {
        Text::DrawText(GetCanvas().GetSkCanvas(), /*holder=*/nullptr, paint, units, text.size(), x,
                       y, decoration);
    }
}

void CanvasHolder::DrawText(const QORPaint& paint, const std::wstring& text, float x, float y,
                            std::shared_ptr<Decoration> decoration) {
    DrawText(paint, TextUtils::WstringToU16(text), x, y, std::move(decoration));
}

void CanvasHolder::DrawText(const QORPaint& paint, const TextPart& part, float x, float y) {
    // Here a texture is handled like a given canvas, without the special case that whole strings
    // have.
    if (mode_ == Mode::RECORDING) {
        Text::DrawText(/*canvas=*/nullptr, this, paint, part, x, y);
    } else {
        Text::DrawText(GetCanvas().GetSkCanvas(), /*holder=*/nullptr, paint, part, x, y);
    }
}

void CanvasHolder::DrawTextOnPath(const QORPaint& paint, const std::u16string& text,
                                  const QORPath* path, float hOffset, float vOffset) {
    Draw<PathTextOpItem>(paint, text, *path, hOffset, vOffset);
}

void CanvasHolder::DrawTextBlob(sk_sp<SkTextBlob> blob, float x, float y, const Brush& paint) {
    // Any holder records this: Text::DrawText calls it only for one that records.
    CheckAndAddOp(new TextBlobOpItem(paint, std::move(blob), x, y));
}

// Images. ----------------------------------------------------------------------------------------

void CanvasHolder::DrawBitmap(const PlatformBitmap* bitmap, float x, float y, const Brush& paint) {
    Draw<BitmapOpItem>(bitmap, x, y, paint);
}

void CanvasHolder::DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& destination,
                                  const Brush& paint) {
    Draw<BitmapRectOpItem>(bitmap, destination, paint);
}

void CanvasHolder::DrawBitmapRect(const PlatformBitmap* bitmap, const Rect& source,
                                  const Rect& destination, const Brush& paint) {
    Draw<BitmapRectShapeOpItem>(bitmap, source, destination, paint);
}

void CanvasHolder::DrawBitmapCircleShape(const PlatformBitmap* bitmap, const Rect& source, float cx,
                                         float cy, float radius) {
    Draw<BitmapCircleShapeOpItem>(bitmap, source, cx, cy, radius);
}

void CanvasHolder::DrawBitmapRoundRectShape(const PlatformBitmap* bitmap, const Rect& source,
                                            const Rect& destination, float rx, float ry) {
    Draw<BitmapRoundRectShapeOpItem>(bitmap, source, destination, rx, ry);
}

void CanvasHolder::DrawBitmapNine(const PlatformBitmap* bitmap, const Rect& center,
                                  const Rect& destination, const Brush& paint) {
    Draw<BitmapNineOpItem>(bitmap, center, destination, paint);
}

void CanvasHolder::DrawBitmapLattice(const PlatformBitmap* bitmap,
                                     const PlatformCanvas::Lattice& lattice,
                                     const Rect& destination, const Brush& paint) {
    Draw<BitmapLatticeOpItem>(bitmap, lattice, destination, paint);
}

void CanvasHolder::DrawDeformedPixelMap(const PlatformBitmap* bitmap,
                                        const PlatformCanvas::PixelMapDrawInfo& info,
                                        int colorLength, int vertexLength, const Brush& paint) {
    // A mesh that does not fit its arrays is dropped in each mode, without a message. This is the
    // place to check it, since the item is not given the lengths.
    if (HoldsMesh(info, colorLength, vertexLength)) {
        Draw<DeformedPixelMapOpItem>(bitmap, info, paint);
    }
}

void CanvasHolder::DrawTexture(float x, float y, const QORTexture& texture) {
    DrawTexture(x, y, texture, Brush());
}

void CanvasHolder::DrawTexture(float x, float y, const QORTexture& texture, const Brush& paint) {
    Draw<TextureOpItem>(x, y, texture, paint);
}

void CanvasHolder::DrawTextureRect(const Rect& source, const Rect& destination,
                                   const QORTexture& texture, const Brush& paint) {
    Draw<TextureRectOpItem>(source, destination, texture, paint);
}

void CanvasHolder::DrawChangelessTexture(float x, float y, const QORTexture& texture) {
    Draw<ImageOpItem>(x, y, texture, Brush());
}

// The state. -------------------------------------------------------------------------------------

int CanvasHolder::Save() {
    return SaveWith<SaveOpItem>();
}

int CanvasHolder::SaveLayer(const Rect& bounds, const Brush& paint) {
    return SaveWith<SaveLayerOpItem>(bounds, paint);
}

int CanvasHolder::SaveLayerAlpha(const Rect& bounds, int alpha) {
    return SaveWith<SaveLayerAlphaOpItem>(bounds, alpha);
}

void CanvasHolder::Restore() {
    if (mode_ != Mode::RECORDING) {
        // Here the canvas keeps its own count of saves, so `saveCount_` is not consulted.
        GetCanvas().Restore();
    } else if (saveCount_ > 0) {
        // Reached only if this recording has an open save. A surplus Restore() is neither recorded
        // nor applied, as it would undo the query canvas's first save.
        canvas_.Restore();
        RestoreDirectly();
    }
}

void CanvasHolder::RestoreDirectly() {
    // While recording, this only adds the item, and leaves the query canvas alone. Restore() has
    // restored that already. Without Restore(), the item ends a save that another render task has
    // recorded, and that was never made on this query canvas.
    Draw<RestoreOpItem>();
    if (mode_ == Mode::RECORDING) {
        --saveCount_;
    }
}

void CanvasHolder::RestoreToCount(int count) {
    if (mode_ != Mode::RECORDING) {
        GetCanvas().RestoreToCount(count);
        return;
    }
    // A negative count is taken as 0. Otherwise the loop would not end, because Restore() does
    // nothing once `saveCount_` is 0. Going from 3 to 1 records two separate restore items.
    while (saveCount_ > std::max(count, 0)) {
        Restore();
    }
}

void CanvasHolder::SetMatrix(const SkMatrix& matrix) {
    Change<Matrix3fOpItem>(matrix);
}

void CanvasHolder::ResetMatrix() {
    Change<ResetMatrixOpItem>();
}

void CanvasHolder::Concat(const SkMatrix& matrix) {
    Change<ConcatOpItem>(matrix);
}

void CanvasHolder::Translate(float dx, float dy) {
    Change<TranslateOpItem>(dx, dy);
}

void CanvasHolder::Scale(float sx, float sy) {
    Change<ScaleOpItem>(sx, sy);
}

void CanvasHolder::Rotate(float degrees, float px, float py) {
    Change<RotateOpItem>(degrees, px, py);
}

void CanvasHolder::Skew(float sx, float sy) {
    Change<SkewOpItem>(sx, sy);
}

void CanvasHolder::ClipRect(const Rect& rect, PlatformCanvas::ClipOp op) {
    // The clip also narrows the query canvas, so GetDeviceClipBounds and QuickReject take it into
    // account from the next call on, and a later Restore() widens it again.
    Change<ClipRectOpItem>(rect, op);
}

void CanvasHolder::ClipRRect(const Rect& rect, const Border& border) {
    Change<ClipRRectOpItem>(rect, border);
}

void CanvasHolder::ClipRegion(const Rect& rect, PlatformCanvas::ClipOp op) {
    Change<ClipRegionOpItem>(rect, op);
}

void CanvasHolder::ClipPath(const QORPath* path, PlatformCanvas::ClipOp op) {
    Change<ClipPathOpItem>(*path, op, /*antiAlias=*/true);
}

// While recording, this is the number of recorded saves still open. It differs from the query
// canvas's own count, which includes the saves that this holder did not record.
int CanvasHolder::GetSaveCount() const {
    return mode_ == Mode::TEXTURE ? canvas_.GetSaveCount() : saveCount_;
}

void CanvasHolder::GetMatrix(SkMatrix& matrix) const {
    // While recording, the result covers only what this recording has changed. The matrix under
    // which the list is drawn later is not part of it.
    GetCanvas().GetMatrix(matrix);
}

SkRect CanvasHolder::GetLocalClipBounds() const {
    return GetCanvas().GetLocalClipBounds();
}

SkIRect CanvasHolder::GetDeviceClipBounds() const {
    return GetCanvas().GetDeviceClipBounds();
}

bool CanvasHolder::IsRecordingWithoutClip() const {
    // Compares the clip with the full size of the query canvas. After a clip to 100 x 100 the
    // sizes differ and the result is false; a clip that covers the whole query canvas still counts
    // as none.
    return mode_ == Mode::RECORDING &&
           canvas_.GetSkCanvas()->getBaseLayerSize() == GetDeviceClipBounds().size();
}

bool CanvasHolder::QuickReject(float left, float top, float right, float bottom) const {
    // While recording, this tests against the clip of the query canvas, not against the one in
    // force when the list is drawn.
    return GetCanvas().QuickReject(left, top, right, bottom);
}

bool CanvasHolder::QuickReject(const QORPath* path) const {
    return GetCanvas().QuickReject(path);
}

}  // namespace KIVO::QOR
