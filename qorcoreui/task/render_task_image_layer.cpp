#include "qorcoreui/task/render_task_image_layer.h"

#include "base/logger.h"
#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"

namespace KIVO::QOR {

namespace {

/// Where an image of `length` starts in an area of `room`: at its start, its end, or centred.
float Place(int64_t length, int64_t room, bool atStart, bool atEnd) {
    if (atStart) {
        return 0;
    }
    return static_cast<float>(atEnd ? room - length : (room - length) / 2);
}

Brush MakeSmoothBrush() {
    Brush brush;
    brush.SetFilterQuality(Brush::LINEAR);
    return brush;
}

/// Calls `draw` with the corners of `shown` cut off, where the border has any radius.
template <typename Draw>
void DrawRounded(CanvasHolder& holder, const Rect& shown, const Border& border, const Draw& draw) {
    if (!border.HasRadiusValue()) {
        draw();
        return;
    }
    holder.Save();
    holder.ClipRRect(shown, border);
    draw();
    holder.Restore();
}

}  // namespace

std::unique_ptr<RenderTaskImageLayer> RenderTaskImageLayer::Create() {
    return std::make_unique<RenderTaskImageLayer>();
}

void RenderTaskImageLayer::SetImage(const PlatformBitmap* image) {
    image_ = image;
    SetDirty();
}

void RenderTaskImageLayer::SetClipDirection(int directions) {
    clipDirection_ = directions;
    SetDirty();
}

void RenderTaskImageLayer::SetClipGravity(int gravity) {
    clipGravity_ = gravity;
    SetDirty();
}

void RenderTaskImageLayer::SetScaleMode(int mode) {
    scaleMode_ = mode;
    SetDirty();
}

void RenderTaskImageLayer::SetLayoutRtlFlag(bool rtl) {
    layoutRtl_ = rtl;
    SetDirty();
}

void RenderTaskImageLayer::SetBorder(const Border& border) {
    border_ = border;
    SetDirty();
}

void RenderTaskImageLayer::OnRender(CanvasHolder& holder) {
    if (image_ == nullptr) {
        LogDebug("RenderTaskImageLayerAccelerate::OnRender() Image is Null");
        return;
    }
    if (scaleMode_ == ScaleModeCalculater::NONE) {
        DrawInOwnSize(holder);
    } else {
        DrawScaled(holder);
    }
}

void RenderTaskImageLayer::DrawInOwnSize(CanvasHolder& holder) {
    const bool hadPixels = image_->GetSkImage() != nullptr;
    const auto [width, height] = image_->GetSize();
    if (width == 0 || height == 0) {
        return;
    }
    const int horizontal =
        clipDirection_ & CLIP_HORIZONTAL ? clipGravity_ & (GRAVITY_LEFT | GRAVITY_RIGHT) : 0;
    const int vertical =
        clipDirection_ & CLIP_VERTICAL ? clipGravity_ & (GRAVITY_TOP | GRAVITY_BOTTOM) : 0;
    const float x = Place(width, width_, horizontal == GRAVITY_LEFT, horizontal == GRAVITY_RIGHT);
    const float y = Place(height, height_, vertical == GRAVITY_TOP, vertical == GRAVITY_BOTTOM);
    Rect shown(x, y, static_cast<float>(width), static_cast<float>(height));
    if (clip_) {
        shown = IntersectRect(shown, GetArea());
    }
    if (hadPixels && image_->GetSkImage() == nullptr) {  // another thread took them meanwhile
        LogError("RenderTaskImageLayerAccelerate::RenderImageHVClipped() No bitmap found");
        return;
    }
    DrawRounded(holder, shown, border_,
                [&] { holder.DrawBitmap(image_, x, y, MakeSmoothBrush()); });
}

void RenderTaskImageLayer::DrawScaled(CanvasHolder& holder) {
    if (width_ == 0 || height_ == 0) {
        return;
    }
    const auto [width, height] = image_->GetSize();
    const Rect source(0, 0, static_cast<float>(width), static_cast<float>(height));
    const ScaleModeCalculater scaled(source, GetArea(), scaleMode_, layoutRtl_);
    const Rect content = ScaleModeCalculater::AtWholeUnit(scaled.GetContentRect());
    DrawRounded(holder, ScaleModeCalculater::AtWholeUnit(scaled.GetClipRect()), border_,
                [&] { holder.DrawBitmapRect(image_, content, MakeSmoothBrush()); });
}

}  // namespace KIVO::QOR
