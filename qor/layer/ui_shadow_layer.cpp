/*
 * Stores a path and shadow parameters, passes them to the render task and computes the window area
 * that the shadow covers. SetProperties fills both fields, then UpdateTask reaches FillTask if a
 * task exists; otherwise they wait until the layer enters the scene. GetDirtyRect reads the same
 * fields and needs no task.
 */
#include "qor/layer/ui_shadow_layer.h"

#include "base/logger.h"
#include "base/numbers.h"
#include "include/utils/SkShadowUtils.h"
#include "qor/element/ui_outline.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"

namespace KIVO::QOR {

namespace {

using ShadowInfo = PlatformCanvas::ShadowInfo;

}  // namespace

UIShadowLayer::UIShadowLayer() {
    SetClipEnable(false);  // the shadow reaches out of the layer's rectangle
}

void UIShadowLayer::SetProperties(const UIOutLine& outline, const ShadowInfo& shadow) {
    shadow_ = shadow;
    if (!outline.IsEmpty()) {
        path_ = outline.GetPath();
    } else {
        path_.reset(QORPath::CreateQORPath());
        path_->AddRect(RectT<int>(0, 0, GetWidth(), GetHeight()).ToRect(),
                       QORPath::Direction::CLOCKWISE);
    }
    UpdateTask();
}

void UIShadowLayer::FillTask(RenderTaskShadowLayer& task) {
    // The path is null if the layer enters the scene before SetProperties is called.
    if (path_ != nullptr) {
        task.SetProperties(path_, shadow_);
    }
}

RectT<int> UIShadowLayer::GetDirtyRect() const {
    if (shadow_.translationZ == 0 && shadow_.elevation <= 0) {
        LogError("UIShadowLayer::GetDirtyRect translationZ is zero!");
        return UILayer::GetDirtyRect();
    }
    if (path_ == nullptr || path_->IsEmpty()) {
        LogError("UIShadowLayer::GetDirtyRect path is empty");
        return UILayer::GetDirtyRect();
    }
    // The light is placed in pixels of the output, whose scale may differ from that of the window.
    const SkMatrix& toWindow = GetGeometory().absMatrix;
    const ScaleRenderBuffer& scale = ScaleRenderBuffer::GetInstance();
    // The right-hand matrix applies first: with scale 2 and window offset 10, x = 5 becomes 15,
    // then 30.
    const SkMatrix toOutput = SkMatrix::Scale(scale.scaleX, scale.scaleY) * toWindow;

    SkRect local;
    if (!SkShadowUtils::GetLocalBounds(toOutput, QORPathSkia::Of(*path_), {0, 0, shadow_.GetZ()},
                                       shadow_.GetLight(), ShadowInfo::LIGHT_RADIUS, shadow_.flags,
                                       &local)) {
        return UILayer::GetDirtyRect();
    }
    // The bounds are in the path's own coordinates, so toWindow maps them without the output
    // scale. Edges 10.2 and 20.5 round outwards to 10 and 21.
    const SkIRect bounds = toWindow.mapRect(local).roundOut();
    // The difference of two int edges can overflow an int, hence the 64-bit sizes.
    return {bounds.x(), bounds.y(), SaturatedInt(bounds.width64()),
            SaturatedInt(bounds.height64())};
}

}  // namespace KIVO::QOR
