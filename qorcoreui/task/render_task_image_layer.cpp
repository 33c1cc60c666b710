#include "qorcoreui/task/render_task_image_layer.h"

#include "base/logger.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"

namespace KIVO::QOR {

namespace {

/// Returns where an image of `length` starts in an area of `areaLength`: at the start or the end of
/// the area, or else centred.
float Align(int64_t length, int64_t areaLength, bool atStart, bool atEnd) {
    if (atStart) {
        return 0;
    }
    return static_cast<float>(atEnd ? areaLength - length : (areaLength - length) / 2);
}

/// Returns where a part of a picture lies if the whole picture fills `content`.
Rect PlacePart(const Rect& content, const SizeT<int>& picture, const RectT<int>& part) {
    const SkMatrix place = SkMatrix::RectToRect(
        RectT<int>(0, 0, picture.width, picture.height).ToRect().ToSkRect(), content.ToSkRect());
    return Rect::FromSkRect(place.mapRect(part.ToRect().ToSkRect()));
}

Brush MakeSmoothBrush() {
    Brush brush;
    brush.SetFilterQuality(Brush::LINEAR);
    return brush;
}

}  // namespace

std::unique_ptr<RenderTaskImageLayer> RenderTaskImageLayer::Create() {
    return std::make_unique<RenderTaskImageLayer>();
}

void RenderTaskImageLayer::SetImage(const PlatformBitmap* image) {
    image_ = image;
    SetDirty();
}

void RenderTaskImageLayer::SetPart(const SizeT<int>& pictureSize, const RectT<int>& part) {
    pictureSize_ = pictureSize;
    part_ = part;
    SetDirty();
}

void RenderTaskImageLayer::SetClipDirection(int directions) {
    placementRules_.clipDirection = directions;
    SetDirty();
}

void RenderTaskImageLayer::SetClipGravity(int gravity) {
    placementRules_.clipGravity = gravity;
    SetDirty();
}

void RenderTaskImageLayer::SetScaleMode(int mode) {
    placementRules_.scaleMode = mode;
    SetDirty();
}

void RenderTaskImageLayer::SetLayoutRtlFlag(bool rtl) {
    placementRules_.layoutRtl = rtl;
    SetDirty();
}

void RenderTaskImageLayer::SetCornerRadii(const Border& border) {
    border_ = border;
    SetDirty();
}

RenderTaskImageLayer::Place RenderTaskImageLayer::PlacementRules::GetPlace(
    const SizeT<int>& picture) const {
    const Rect whole = RectT<int>(0, 0, picture.width, picture.height).ToRect();
    const Rect areaRect = RectT<int>(0, 0, area.width, area.height).ToRect();
    if (scaleMode != ScaleModeCalculater::NONE) {
        const ScaleModeCalculater scaled(whole, areaRect, scaleMode, layoutRtl);
        return {ScaleModeCalculater::AtWholeUnit(scaled.GetContentRect()),
                ScaleModeCalculater::AtWholeUnit(scaled.GetClipRect())};
    }
    // The picture keeps its size. The clip gravity aligns it in the directions of `clipDirection`;
    // in the others it is centred.
    const int horizontal = clipDirection & HORIZONTAL_GRAVITY
                               ? clipGravity & (ImageGravity::LEFT | ImageGravity::RIGHT)
                               : 0;
    const int vertical = clipDirection & VERTICAL_GRAVITY
                             ? clipGravity & (ImageGravity::TOP | ImageGravity::BOTTOM)
                             : 0;
    Rect content = whole;
    content.x = Align(picture.width, area.width, horizontal == ImageGravity::LEFT,
                      horizontal == ImageGravity::RIGHT);
    content.y = Align(picture.height, area.height, vertical == ImageGravity::TOP,
                      vertical == ImageGravity::BOTTOM);
    return {content, IntersectRect(content, areaRect)};
}

void RenderTaskImageLayer::OnRender(CanvasHolder& holder) {
    if (image_ == nullptr) {
        LogDebug("RenderTaskImageLayerAccelerate::OnRender() Image is Null");
        return;
    }
    const bool hadPixels = image_->GetSkImage() != nullptr;
    const SizeT<int> picture = part_.IsEmpty() ? image_->GetSize() : pictureSize_;
    const bool isScaled = placementRules_.scaleMode != ScaleModeCalculater::NONE;
    if (picture.width == 0 || picture.height == 0 || (isScaled && (width_ == 0 || height_ == 0))) {
        return;
    }
    PlacementRules rules = placementRules_;
    rules.area = {width_, height_};
    const Place place = rules.GetPlace(picture);
    const bool hasLostPixels = hadPixels && image_->GetSkImage() == nullptr;  // on another thread
    if (hasLostPixels) {
        LogError("RenderTaskImageLayerAccelerate::RenderImageHVClipped() No bitmap found");
        return;
    }
    DrawImage(holder, part_.IsEmpty() ? place.content : PlacePart(place.content, picture, part_),
              place);
}

void RenderTaskImageLayer::DrawImage(CanvasHolder& holder, const Rect& imageRect,
                                     const Place& place) const {
    // The scene clips the layer too, but always to an upright rectangle. This clip turns with the
    // layer.
    const bool sticksOut = IsClipped() && !place.clip.ToSkRect().contains(imageRect.ToSkRect());
    const bool needsClip = sticksOut || border_.HasRadiusValue();
    if (!needsClip) {
        holder.DrawBitmapRect(image_, imageRect, MakeSmoothBrush());
        return;
    }
    // The corners are those of what shows. Without a scale mode and a clip, that is the whole
    // image, even outside the area.
    const bool showsWhole = placementRules_.scaleMode == ScaleModeCalculater::NONE && !IsClipped();
    holder.Save();
    holder.ClipRRect(showsWhole ? place.content : place.clip, border_);
    holder.DrawBitmapRect(image_, imageRect, MakeSmoothBrush());
    holder.Restore();
}

}  // namespace KIVO::QOR
