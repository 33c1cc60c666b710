/*
 * Attaches a Skia canvas and handles its state: saving and restoring, transforming, clipping,
 * asking for the clip, and reading pixels back. The methods forward to `canvas_`, which may be
 * null. Without it, changes have no effect and queries return 0, false or an empty rectangle.
 * `ownedCanvas_` keeps that same canvas alive if this object shares in owning it, so whatever
 * attaches a canvas has to update both. Rounded clips, and paths that intersect with soft edges,
 * go through CloseSeams first.
 */
#include "qorcoreui_adapter/canvas/skia_canvas.h"

#include <new>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "include/core/SkBitmap.h"
#include "include/core/SkGraphics.h"
#include "include/core/SkRRect.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/canvas/seams.h"
#include "qorcoreui_adapter/canvas/solid_shape.h"
#include "qorcoreui_adapter/image/qor_bitmap_skia.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

namespace KIVO::QOR {

namespace {

/// Lets Skia use all instructions of this processor. Otherwise it draws pictures and plain areas up
/// to twice as slowly. It has to know them before the first thread draws.
[[maybe_unused]] const bool g_knowsProcessor = (SkGraphics::Init(), true);

SkClipOp ToSkClipOp(PlatformCanvas::ClipOp op) {
    return op == PlatformCanvas::INTERSECT ? SkClipOp::kIntersect : SkClipOp::kDifference;
}

/// Returns the paint that CloseSeams needs for a clip: opaque, with soft edges. CloseSeams moves
/// the edges of a shape a little, so that no background shows between shapes that touch. How far
/// depends on the paint.
SkPaint MakeClipPaint() {
    SkPaint paint;
    paint.setAntiAlias(true);
    return paint;
}

}  // namespace

// `canvas_` has to be declared before `ownedCanvas_` in the class, because members are initialized
// in that order. The other way round, the move would empty `canvas` before get() reads it.
SkiaCanvas::SkiaCanvas(std::shared_ptr<SkCanvas> canvas)
    : canvas_(canvas.get()), ownedCanvas_(std::move(canvas)) {}

// Must not be given a canvas that only this object owns: reset() would destroy it before `canvas_`
// takes the pointer.
void SkiaCanvas::SetCanvas(SkCanvas* canvas) {
    ownedCanvas_.reset();
    canvas_ = canvas;
}

// Takes the address of an SkCanvas as a number; 0 leaves nothing to draw on. The caller keeps
// owning the canvas.
void SkiaCanvas::Initialize(unsigned long canvas) {
    SetCanvas(reinterpret_cast<SkCanvas*>(canvas));
}

void SkiaCanvas::Release() {
    SetCanvas(nullptr);
}

// Draws into the texture's own pixels from now on. The matrix, clip and saved states of the
// previous canvas do not carry over.
void SkiaCanvas::Reset(const QORTexture& texture) {
    const SkBitmap bitmap = QORSkiaTexture::Of(texture).GetSkBitmap();
    // Skia does not check whether the bitmap has pixels.
    ownedCanvas_.reset(bitmap.getPixels() != nullptr ? new (std::nothrow) SkCanvas(bitmap)
                                                     : nullptr);
    // Null if the texture has no pixels or there was no memory for the canvas. This line must
    // follow reset(), which may have destroyed the canvas that `canvas_` still points to.
    canvas_ = ownedCanvas_.get();
}

// Returns the count before saving, which RestoreToCount takes to undo this save and all later
// ones. A new SkCanvas starts at 1, so 0 means that there is no canvas.
int SkiaCanvas::Save() {
    return canvas_ != nullptr ? canvas_->save() : 0;
}

int SkiaCanvas::SaveLayer(const Rect& bounds, const Brush& paint) {
    // Skia takes the bounds as a hint for the size of the layer, not as a clip. The paint is
    // applied when the layer is restored.
    return canvas_ != nullptr ? canvas_->saveLayer(bounds.ToSkRect(), &paint.GetSkPaint()) : 0;
}

int SkiaCanvas::SaveLayerAlpha(const Rect& bounds, int alpha) {
    if (canvas_ == nullptr) {
        return 0;
    }
    const SkRect skBounds = bounds.ToSkRect();
    // Keeps the low eight bits instead of clamping: 256 becomes 0, which is fully transparent, and
    // -1 becomes 255.
    return canvas_->saveLayerAlpha(&skBounds, alpha & 0xFF);
}

void SkiaCanvas::Restore() {
    if (canvas_ != nullptr) {
        canvas_->restore();
    }
}

void SkiaCanvas::RestoreToCount(int count) {
    if (canvas_ != nullptr) {
        // Skia treats a count below 1 as 1, so the 0 that Save returns without a canvas would undo
        // all saved states here.
        canvas_->restoreToCount(count);
    }
}

int SkiaCanvas::GetSaveCount() const {
    return canvas_ != nullptr ? canvas_->getSaveCount() : 0;
}

// Replaces the whole matrix, including what the owner of the canvas had set before. Concat builds
// on it instead.
void SkiaCanvas::SetMatrix(const SkMatrix& matrix) {
    if (canvas_ != nullptr) {
        canvas_->setMatrix(matrix);
    }
}

void SkiaCanvas::ResetMatrix() {
    SetMatrix(SkMatrix::I());
}

void SkiaCanvas::Concat(const SkMatrix& matrix) {
    if (canvas_ != nullptr) {
        canvas_->concat(matrix);
    }
}

// Leaves `matrix` as it is if there is no canvas, so the caller should give it a value first.
void SkiaCanvas::GetMatrix(SkMatrix& matrix) const {
    if (canvas_ != nullptr) {
        matrix = canvas_->getTotalMatrix();
    }
}

void SkiaCanvas::Translate(float dx, float dy) {
    if (canvas_ != nullptr) {
        canvas_->translate(dx, dy);
    }
}

void SkiaCanvas::Scale(float sx, float sy) {
    if (canvas_ != nullptr) {
        canvas_->scale(sx, sy);
    }
}

void SkiaCanvas::Rotate(float degrees) {
    Rotate(degrees, 0, 0);
}

void SkiaCanvas::Rotate(float degrees, float px, float py) {
    if (canvas_ != nullptr) {
        canvas_->rotate(degrees, px, py);
    }
}

// The arguments are factors, not degrees: with sx = 0.5 and sy = 0, the point (0, 10) moves to (5,
// 10).
void SkiaCanvas::Skew(float sx, float sy) {
    if (canvas_ != nullptr) {
        canvas_->skew(sx, sy);
    }
}

void SkiaCanvas::ClipRect(const Rect& rect) {
    ClipRect(rect, INTERSECT);
}

void SkiaCanvas::ClipRect(const Rect& rect, ClipOp op) {
    if (canvas_ != nullptr) {
        canvas_->clipRect(rect.ToSkRect(), ToSkClipOp(op), /*doAntiAlias=*/false);
    }
}

void SkiaCanvas::ClipRRect(const Rect& rect, const Border& border) {
    if (canvas_ != nullptr) {
        const SkRRect rounded = SolidShape::OfClipRRect(rect, border);
        canvas_->clipRRect(CloseSeams(rounded, *canvas_, MakeClipPaint()), /*doAntiAlias=*/true);
    }
}

// Skia takes a region in pixels of the canvas and does not apply the matrix to it, unlike the
// other clips here.
void SkiaCanvas::ClipRegion(const Rect& rect, ClipOp op) {
    if (canvas_ == nullptr) {
        return;
    }
    // Truncates the sums, not the width and height: x = 10.6 and width = 20.6 give a right side of
    // 31, not 10 + 20 = 30.
    const SkRegion region(SkIRect::MakeLTRB(TruncToInt(rect.x), TruncToInt(rect.y),
                                            TruncToInt(rect.x + rect.width),
                                            TruncToInt(rect.y + rect.height)));
    // An unknown number intersects here. ToSkClipOp would take it for a difference.
    canvas_->clipRegion(region, op == DIFFERENCE ? SkClipOp::kDifference : SkClipOp::kIntersect);
}

void SkiaCanvas::ClipPath(const QORPath& path, ClipOp op, bool antiAlias) {
    if (canvas_ == nullptr) {
        return;
    }
    const SkPath& skPath = QORPathSkia::Of(path);
    // MakeClipPaint describes soft edges, so it does not fit a clip with hard ones. A difference
    // also keeps its path exactly.
    const bool closesSeams = antiAlias && op == INTERSECT;
    canvas_->clipPath(closesSeams ? CloseSeams(skPath, *canvas_, MakeClipPaint()) : skPath,
                      ToSkClipOp(op), antiAlias);
}

SkRect SkiaCanvas::GetLocalClipBounds() const {
    return canvas_ != nullptr ? canvas_->getLocalClipBounds() : SkRect::MakeEmpty();
}

SkIRect SkiaCanvas::GetDeviceClipBounds() const {
    return canvas_ != nullptr ? canvas_->getDeviceClipBounds() : SkIRect::MakeEmpty();
}

// True means that nothing in the area can show. False promises nothing, and is also the answer
// without a canvas.
bool SkiaCanvas::QuickReject(float left, float top, float right, float bottom) const {
    return canvas_ != nullptr && canvas_->quickReject(SkRect::MakeLTRB(left, top, right, bottom));
}

bool SkiaCanvas::QuickReject(const QORPath* path) const {
    return canvas_ != nullptr && path != nullptr && canvas_->quickReject(QORPathSkia::Of(*path));
}

// Copies pixels from (sourceX, sourceY) of the canvas, regardless of matrix and clip, and converts
// them to the format of the pixel map. If Skia cannot read there, the pixel map keeps its content.
void SkiaCanvas::ReadPixels(Media::PixelMap* pixelMap, int sourceX, int sourceY) {
    if (canvas_ == nullptr) {
        return;
    }
    if (pixelMap == nullptr || pixelMap->GetPixels() == nullptr) {
        LogError("ReadPixels bitmapInfo is null");
        return;
    }
    SkColorType colorType;
    SkAlphaType alphaType;
    QORBitmapSkia::MakeSkBitmapInfo(*pixelMap, colorType, alphaType);
    // Both early returns come before this call, so each BeginWriting is followed by its
    // EndWriting.
    pixelMap->BeginWriting();
    canvas_->readPixels(
        SkImageInfo::Make(pixelMap->GetWidth(), pixelMap->GetHeight(), colorType, alphaType),
        pixelMap->GetPixels(), pixelMap->GetRowBytes(), sourceX, sourceY);
    pixelMap->EndWriting();
}

}  // namespace KIVO::QOR
