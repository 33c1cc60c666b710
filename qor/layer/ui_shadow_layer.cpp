#include "qor/layer/ui_shadow_layer.h"

#include <algorithm>

#include "base/logger.h"
#include "base/numbers.h"
#include "include/utils/SkShadowUtils.h"
#include "qor/element/ui_outline.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"

namespace KIVO::QOR {

namespace {

using ShadowInfo = PlatformCanvas::ShadowInfo;

constexpr float MAX_SPOT_SCALE = 1.95f;
constexpr float MAX_SPOT_RATIO = 0.95f;
constexpr float MAX_AMBIENT_BLUR = 150;

}  // namespace

UIShadowLayer::UIShadowLayer() {
    SetClipEnable(false);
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
    return shadow_.translationZ > 0 ? EstimateTranslatedBounds() : GetDrawnBounds();
}

RectT<int> UIShadowLayer::GetDrawnBounds() const {
    // The light hangs over the output, which may be larger than the window.
    const SkMatrix& toWindow = GetGeometory().absMatrix;
    const ScaleRenderBuffer& scale = ScaleRenderBuffer::GetInstance();
    const SkMatrix toOutput = SkMatrix::Scale(scale.scaleX, scale.scaleY) * toWindow;

    SkRect local;
    if (!SkShadowUtils::GetLocalBounds(toOutput, QORPathSkia::Of(*path_), {0, 0, shadow_.GetZ()},
                                       shadow_.GetLight(), ShadowInfo::LIGHT_RADIUS, shadow_.flags,
                                       &local)) {
        return UILayer::GetDirtyRect();
    }
    const SkIRect bounds = toWindow.mapRect(local).roundOut();
    return {bounds.x(), bounds.y(), SaturatedInt(bounds.width64()),
            SaturatedInt(bounds.height64())};
}

RectT<int> UIShadowLayer::EstimateTranslatedBounds() const {
    const SkRect caster = GetGeometory().absMatrix.mapRect(QORPathSkia::Of(*path_).getBounds());
    const auto translation = static_cast<float>(shadow_.translationZ);
    const float z = shadow_.GetZ();

    // The spot shadow is the caster enlarged, moved away from the light, and blurred.
    const SkPoint3 light = shadow_.GetLight();
    const float scale = std::clamp(light.fZ / translation, 1.0f, MAX_SPOT_SCALE);
    const float ratio = std::clamp(z / translation, 0.0f, MAX_SPOT_RATIO);
    const float spotBlur = ShadowInfo::LIGHT_RADIUS * ratio;
    const SkRect spot = SkRect::MakeLTRB(caster.left() * scale, caster.top() * scale,
                                         caster.right() * scale, caster.bottom() * scale)
                            .makeOffset(-light.fX * ratio, -light.fY * ratio)
                            .makeOutset(spotBlur, spotBlur);

    const float ambientBlur = std::min(MAX_AMBIENT_BLUR, z / 2);
    SkRect all = caster.makeOutset(ambientBlur, ambientBlur);
    all.join(spot);
    all.outset(1, 1);
    return {TruncToInt(all.x()), TruncToInt(all.y()), TruncToInt(all.width()),
            TruncToInt(all.height())};
}

}  // namespace KIVO::QOR
