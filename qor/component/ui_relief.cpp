/*
 * Turns an outline, an altitude and a translation into layers of the owning component: a pair that
 * clips it and one that draws its shadow. The setters of clip, depth and shadow store a value and
 * try to update these layers at once. While the contour callback runs, and for the shadow also
 * outside a window or without a size, they only set updatePending_. RebuildOutLine makes up for
 * that: it lets the callback set the outline, compares the result with the values last shown, and
 * updates clip and shadow if something differs or waits.
 */
#include "qor/component/ui_relief.h"

#include <algorithm>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/ui_component_container.h"
#include "qor/element/shadow_element.h"
#include "qor/layer/ui_clip_begin_layer.h"
#include "qor/layer/ui_restore_layer.h"
#include "qor/layer/ui_shadow_layer.h"

namespace KIVO::QOR {

namespace {

constexpr int OPAQUE = 255;
constexpr int TRANSPARENT_CONTOUR_TYPE = 0;
constexpr int LAST_CONTOUR_TYPE = 4;

// NaN fails both comparisons, so it counts as out of range.
bool IsFraction(float value) {
    return value >= 0 && value <= 1;
}

// Drops the fraction: 0.5 gives 127.5, and so 127. The values of a shadow element come here
// without a check by IsFraction, so the clamp is needed: 1.2 gives 306, which the cast alone would
// wrap to 50.
uint8_t ToAlphaByte(float fraction) {
    return static_cast<uint8_t>(std::clamp(TruncToInt(fraction * OPAQUE), 0, OPAQUE));
}

}  // namespace

// The outline. ------------------------------------------------------------------------------------

// UIComponent::SetElementBounds calls RebuildOutLine, and so the contour callback.

void UIRelief::SetOnContourRefreshCallBack(UIComponent::Callback callback) {
    contourRefreshCallback_ = std::move(callback);
    owner_.SetElementBounds();
}

void UIRelief::UpdateOutLineFromElement(Element* element) {
    if (element != nullptr) {
        element->GetOutLine(outline_);
    }
}

void UIRelief::SetDefaultContour(int type) {
    if (type < TRANSPARENT_CONTOUR_TYPE || type > LAST_CONTOUR_TYPE) {
        LogWarn("Invalid Contour Type: %d", type);
        return;
    }
    outline_.SetAlpha(type == TRANSPARENT_CONTOUR_TYPE ? 0 : OPAQUE);
}

void UIRelief::InvalidateOutline() {
    owner_.SetElementBounds();
    owner_.Invalidate();
}

void UIRelief::RebuildOutLine() {
    if (callbackRunning_) {
        return;  // the callback has changed the background; the outer call does the rest
    }
    if (contourRefreshCallback_) {
        CallContourCallback();
    }
    // Read after the callback, so that changes it makes to the component or the shadow element
    // count in this comparison and not only in the next.
    const Inputs inputs{owner_.GetWidth(), owner_.GetHeight(), owner_.GetDensity(),
                        GetElementEffect()};
    // Without a callback, clip and shadow stay as they were set.
    const bool changed =
        contourRefreshCallback_ && (inputs != shownInputs_ || !outline_.HasShapeOf(shownOutline_));
    // Returns before the shown values are stored. A change made outside a window thus still counts
    // as a difference when this runs again inside one.
    if (!owner_.IsAttachedToWindow() || !(changed || updatePending_)) {
        return;
    }
    // Cleared before the updates, not after: UpdateShadow sets it again if the component has no
    // size yet.
    updatePending_ = false;
    shownInputs_ = inputs;
    shownOutline_.Set(outline_);
    owner_.SwitchDefaultFocusBorder();  // the corners of the border follow the outline
    UpdateClip();
    if (owner_.IsShadowShowReady()) {  // the shadow was turned on
        UpdateShadow();
    }
}

void UIRelief::CallContourCallback() {
    callbackRunning_ = true;
    // Nothing of the last outline may remain. If the callback sets none, for example because the
    // background is now null, the outline stays empty and UpdateClip removes the clip.
    outline_.SetEmpty();
    outline_.SetAlpha(OPAQUE);
    CallIfSet(contourRefreshCallback_, &owner_);
    callbackRunning_ = false;
}

void UIRelief::SetClipToOutLine(bool clip) {
    clipToOutline_ = clip;
    UpdateClip();
}

void UIRelief::UpdateClip() {
    if (callbackRunning_) {
        updatePending_ = true;  // the outline is not complete yet
        return;
    }
    // Both layers come and go together, because the second ends the clip that the first begins.
    if (clipToOutline_ && !outline_.IsEmpty()) {
        owner_.GetOrCreateLayer<UIRestoreLayer>(UIComponent::LAYER_SLOT_CLIP_END);
        owner_.GetOrCreateLayer<UIClipBeginLayer>(UIComponent::LAYER_SLOT_CLIP_START)
            .SetClipBegin(outline_);
    } else {
        owner_.RemoveFromLayerGroup(UIComponent::LAYER_SLOT_CLIP_START);
        owner_.RemoveFromLayerGroup(UIComponent::LAYER_SLOT_CLIP_END);
    }
}

void UIRelief::SetCornerRadius(float radius) {
    if (radius < 0) {
        LogError("radius is invalid.");
        return;
    }
    cornerRadius_ = radius;  // for the contour callback, which sets the outline
    SetClipToOutLine(true);
    // Runs the callback, which can now read the new radius. The call before it could only clip to
    // the old outline.
    owner_.SetElementBounds();
}

void UIRelief::SetCornerRadii(const float* radii, int count) {
    if (radii == nullptr || count != UIComponent::CORNER_RADII_COUNT) {
        return;
    }
    std::copy_n(radii, count, cornerRadii_.begin());
    SetClipToOutLine(true);
    owner_.SetElementBounds();
}

// Depth and shadow. -------------------------------------------------------------------------------

void UIRelief::SetTranslationZ(float z) {
    translationZ_ = z;
    // UpdateShadow applies the depth too, but not while it has to wait for a window or a size. The
    // order among the siblings must not wait for that.
    ApplyDepth();
    ShowShadow();
}

void UIRelief::SetAltitude(float altitude) {
    altitude_ = altitude;
    ApplyDepth();
    ShowShadow();
}

void UIRelief::ApplyDepth() {
    const int depth = TruncToInt(altitude_ + translationZ_);
    // The depth is stored even without a parent, so that it counts in the next one. Fractions are
    // cut from the sum: going from 5 to 5.4 leaves the depth at 5, and nothing is sorted.
    if (std::exchange(owner_.GetLayerGroup().zOrder, depth) == depth) {
        return;
    }
    if (owner_.GetParent() != nullptr) {
        owner_.GetParent()->SortChildInDirectionZ();
    }
    if (owner_.IsAddedToScene()) {
        owner_.GetLayerGroup().Invalidate();  // there may be no shadow that requests the frame
    }
}

void UIRelief::SetShadowColor(const Colors::RgbColor& color) {
    shadowColor_ = color;
    UpdateShadow();
}

void UIRelief::SetShadowStyle(Element* element) {
    if (element == nullptr) {
        return;
    }
    // An element of another type leaves an earlier shadow element in place.
    if (element->GetType() == Element::TYPE_SHADOW) {
        shadowElement_ = element;
    }
    ShowShadow();
}

void UIRelief::SetShadowEffectParams(float elevation, float ambientAlpha, float spotAlpha,
                                     float offsetY) {
    if (elevation < 0) {
        LogError("elevation cannot be negative.");
        return;
    }
    if (!IsFraction(ambientAlpha) || !IsFraction(spotAlpha)) {
        LogError("The value range of Alpha is not [0, 1].");
        return;
    }
    nextShadowEffect_ = {elevation, ambientAlpha, spotAlpha, offsetY};
    ShowShadow();
}

void UIRelief::ShowShadow() {
    // The flag stays on when the depth falls to 0 and the layer is removed. RebuildOutLine
    // therefore keeps updating the shadow.
    owner_.SetShadowShowReady(true);
    UpdateShadow();
}

std::optional<UIRelief::ShadowEffect> UIRelief::GetElementEffect() const {
    const auto* element =
        shadowElement_ ? QorDynamicCast<ShadowElement>(shadowElement_->Unwrap()) : nullptr;
    if (element == nullptr) {
        return std::nullopt;
    }
    return ShadowEffect{element->GetElevation(), element->GetAmbientAlpha(),
                        element->GetSpotAlpha(), element->GetTranslationY()};
}

std::optional<UIRelief::ShadowEffect> UIRelief::TakeShadowEffect() {
    return nextShadowEffect_ ? std::exchange(nextShadowEffect_, std::nullopt) : GetElementEffect();
}

void UIRelief::UpdateShadow() {
    // Must come before TakeShadowEffect. Otherwise an update that shows nothing would use up the
    // values of SetShadowEffectParams.
    if (callbackRunning_ || !owner_.IsAttachedToWindow() || !owner_.HasSize()) {
        updatePending_ = true;
        return;
    }

    // 1. Collect the values of the shadow. Begin with the altitude, and the default alphas of
    // ShadowInfo.
    PlatformCanvas::ShadowInfo shadow;
    shadow.elevation = TruncToInt(altitude_);
    shadow.translationZ = TruncToInt(translationZ_);
    // The vertical offset of the shadow, and whether SetShadowEffectParams has set it. Neither has
    // an effect with Skia.
    shadow.trailingValue = 0;
    // Read before TakeShadowEffect empties nextShadowEffect_.
    shadow.trailingFlag = nextShadowEffect_.has_value();
    shadow.spotColor = shadowColor_.AsBgraInt();
    shadow.lightHeightScale = owner_.GetDensity();
    if (const std::optional<ShadowEffect> effect = TakeShadowEffect()) {
        shadow.elevation = TruncToInt(effect->elevation);
        shadow.ambientAlpha = ToAlphaByte(effect->ambientAlpha);
        shadow.spotAlpha = ToAlphaByte(effect->spotAlpha);
        shadow.trailingValue = effect->offsetY * owner_.GetScaleY();
    }

    // 2. The elevation of the shadow becomes the altitude, so the altitude loses its fraction.
    altitude_ = static_cast<float>(shadow.elevation);
    // The depth may differ from the one that the setter applied. Altitude 5.5 and translation 0.5
    // first give 6. With the altitude cut to 5, the sum is 5.5 and the depth 5.
    ApplyDepth();

    // 3. Show the shadow, or remove it.
    if (shadow.GetZ() > 0) {
        owner_.GetOrCreateLayer<UIShadowLayer>(UIComponent::LAYER_SLOT_SHADOW)
            .SetProperties(outline_, shadow);
    } else {
        owner_.RemoveFromLayerGroup(UIComponent::LAYER_SLOT_SHADOW);
    }
    owner_.SetDirty();
}

}  // namespace KIVO::QOR
