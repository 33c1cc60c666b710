/*
 * Works out where a layer lies in a picture, and sets up the canvas for drawing it. Places are
 * built from the root down: each combines the layer's geometry, clip mode and alpha with those of
 * its parent, and links to the nearest scroller. PrepareCanvas then applies the result.
 */
#include "qorcoreui/layer/picture_place.h"

#include "base/numbers.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

namespace {

/// Returns a rectangle that is larger than any picture.
RectT<int> GetUnlimitedRect() {
    // The edges lie at -536870912 and 536870912, so position plus size still fits into an int.
    constexpr int SIZE = 1 << 30;  // pixels
    return {-SIZE / 2, -SIZE / 2, SIZE, SIZE};
}

}  // namespace

PicturePlace::PicturePlace(const UILayerGroup& root) : clipMode_(root.GetClipMode()) {
    geometry_.width = root.GetWidth();
    geometry_.height = root.GetHeight();
    geometry_.UpdateMatrix(/*parent=*/nullptr);
    clip_ = clipMode_ == UILayer::CLIP_ALWAYS ? geometry_.absRect : GetUnlimitedRect();
}

PicturePlace::PicturePlace(const UILayer& layer, const PicturePlace& parent)
    : geometry_(layer.GetGeometory()),
      clipMode_(layer.ResolveClipMode(parent.clipMode_)),
      clip_(parent.clip_),
      alpha_(layer.GetAlpha() * parent.alpha_),
      scroller_(layer.IsScrolledContent() ? &parent : parent.scroller_) {
    // Has to come before `absRect` is used below, as the copied geometry does not yet include the
    // parent's place.
    geometry_.UpdateMatrix(&parent.geometry_);
    if (clipMode_ == UILayer::CLIP_ALWAYS) {
        clip_ = geometry_.absRect.IntersectRect(parent.clip_);
    }
}

bool PicturePlace::IsUnclippedAndOutOfView() const {
    return clipMode_ == UILayer::CLIP_NEVER && scroller_ != nullptr &&
           !geometry_.absRect.Overlaps(clip_);
}

void PicturePlace::PrepareCanvas(CanvasHolder& holder) const {
    if (clipMode_ != UILayer::CLIP_NEVER) {
        ClipByScrollers(holder);
    }
    // Must follow ClipByScrollers, which leaves the matrix of a scroller on the canvas.
    holder.SetMatrix(GetMatrix());
    if (clipMode_ == UILayer::CLIP_ALWAYS) {
        // Like `clip_`, a region is in pixels of the picture: the matrix does not apply to it.
        holder.ClipRegion(clip_.ToRect(), PlatformCanvas::INTERSECT);
    }
    if (alpha_ < 1) {
        constexpr float OPAQUE = 255;
        // Adding 0.5 rounds to the nearest step: an alpha of 0.5 gives 127.5 + 0.5 = 128.
        holder.SaveLayerAlpha(GetUnlimitedRect().ToRect(), TruncToInt(alpha_ * OPAQUE + 0.5f));
    }
}

void PicturePlace::ClipByScrollers(CanvasHolder& holder) const {
    // Goes from the nearest scroller outwards. Each rectangle is in the scroller's own
    // coordinates, so its matrix is set first.
    for (const PicturePlace* scroller = scroller_; scroller != nullptr;
         scroller = scroller->scroller_) {
        const ObjAbsGeometry& geometry = scroller->geometry_;
        holder.SetMatrix(geometry.absMatrix);
        // Unlike ClipRect, this smooths slanted edges.
        holder.ClipRRect(RectT<int>(0, 0, geometry.width, geometry.height).ToRect(), Border());
    }
}

}  // namespace KIVO::QOR
