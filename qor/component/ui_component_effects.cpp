// Transforms, the outline with its clip and its shadow, and fade edges.

#include <algorithm>
#include <cmath>

#include "base/fire.h"
#include "base/logger.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_component_container.h"
#include "qor/element/shadow_element.h"
#include "qor/layer/ui_clip_begin_layer.h"
#include "qor/layer/ui_fade_layer.h"
#include "qor/layer/ui_restore_layer.h"
#include "qor/layer/ui_shadow_layer.h"

namespace KIVO::QOR {

namespace {

constexpr int OPAQUE = 255;
constexpr int TRANSPARENT_CONTOUR_TYPE = 0;
constexpr int LAST_CONTOUR_TYPE = 4;

bool IsFraction(float value) {
    return value >= 0 && value <= 1;
}

uint8_t ToAlphaByte(float fraction) {
    return static_cast<uint8_t>(std::clamp(TruncToInt(fraction * OPAQUE), 0, OPAQUE));
}

/// A whole pixel.
float Middle(int size) {
    const int half = size / 2;
    return static_cast<float>(half);
}

}  // namespace

// Transforms. -------------------------------------------------------------------------------------

void UIComponent::SetTranslationX(float x) {
    if (!NearlyEqual(x, translation_.x)) {
        translation_.x = x;
        SetContentPosition(Translated({GetLeft(), GetTop()}).x, position_.y);
    }
}

void UIComponent::SetTranslationY(float y) {
    if (!NearlyEqual(y, translation_.y)) {
        translation_.y = y;
        SetContentPosition(position_.x, Translated({GetLeft(), GetTop()}).y);
    }
}

void UIComponent::SetScaleX(float scale) {
    if (!NearlyEqual(scale, scale_.x)) {
        scale_.x = scale;
        layerGroup_.SetScaleX(scale);
        SetDirty();
    }
}

void UIComponent::SetScaleY(float scale) {
    if (!NearlyEqual(scale, scale_.y)) {
        scale_.y = scale;
        layerGroup_.SetScaleY(scale);
        SetDirty();
    }
}

void UIComponent::SetOptionalScale(float x, float y) {
    layerGroup_.SetScaleX(x * scale_.x);
    layerGroup_.SetScaleY(y * scale_.y);
    SetDirty();
}

void UIComponent::SetRotation(float degrees) {
    if (!std::isnan(degrees) && !NearlyEqual(degrees, rotation_)) {
        rotation_ = degrees;
        layerGroup_.SetRotation(degrees);
        SetDirty();
    }
}

void UIComponent::SetPivotX(float x) {
    pivot_.x = x;
    pivotXSet_ = true;
    layerGroup_.SetPivotX(x);
}

void UIComponent::SetPivotY(float y) {
    pivot_.y = y;
    pivotYSet_ = true;
    layerGroup_.SetPivotY(y);
}

void UIComponent::ResetPivot() {
    pivotXSet_ = false;
    pivotYSet_ = false;
    CenterFreePivot();
}

void UIComponent::UpdatePivot() {
    if (!addedToScene_) {
        LogDebug("Error %s not in scene", "UpdatePivot");
        return;
    }
    CenterFreePivot();
}

void UIComponent::CenterFreePivot() {
    pivot_ = {pivotXSet_ ? pivot_.x : Middle(GetWidth()),
              pivotYSet_ ? pivot_.y : Middle(GetHeight())};
    layerGroup_.SetPivotX(pivot_.x);
    layerGroup_.SetPivotY(pivot_.y);
}

void UIComponent::SetAlpha(float alpha) {
    layerGroup_.SetAlpha(alpha);
    SetDirty();
}

void UIComponent::GetMatrix(SkMatrix& matrix) const {
    matrix = layerGroup_.GetGeometory().absMatrix;
}

bool UIComponent::HasIdentityMatrix() const {
    return layerGroup_.GetGeometory().absMatrix.isIdentity();
}

// The outline. ------------------------------------------------------------------------------------

void UIComponent::SetOnContourRefreshCallBack(Callback callback) {
    contourRefreshCallback_ = std::move(callback);
    RebuildOutLine();
}

void UIComponent::UpdateOutLineFromElement(Element* element) {
    if (element != nullptr) {
        element->GetOutLine(outline_);
    }
}

void UIComponent::SetDefaultContour(int type) {
    if (type < TRANSPARENT_CONTOUR_TYPE || type > LAST_CONTOUR_TYPE) {
        LogWarn("Invalid Contour Type: %d", type);
        return;
    }
    outline_.SetAlpha(type == TRANSPARENT_CONTOUR_TYPE ? 0 : OPAQUE);
}

void UIComponent::RebuildOutLine() {
    if (!contourRefreshCallback_) {
        return;
    }
    outline_.SetEmpty();
    outline_.SetAlpha(OPAQUE);
    Fire(contourRefreshCallback_, this);
    if (!addedToScene_) {
        return;
    }
    if (clipToOutline_) {
        StartClipToOutLine();
    }
    if (IsShadowShowReady()) {
        UpdateShadow();
    }
}

void UIComponent::InvalidateOutline() {
    RebuildOutLine();
    Invalidate();
}

void UIComponent::SetClipToOutLine(bool clip) {
    clipToOutline_ = clip;
    if (!clip) {
        StopClipToOutLine();
    } else if (addedToScene_) {
        StartClipToOutLine();
    }
}

void UIComponent::StartClipToOutLine() {
    ProvideLayer<UIRestoreLayer>(LAYER_SLOT_CLIP_END);
    ProvideLayer<UIClipBeginLayer>(LAYER_SLOT_CLIP_START).SetClipBegin(outline_);
}

void UIComponent::StopClipToOutLine() {
    RemoveFromLayerGroup(LAYER_SLOT_CLIP_START);
    RemoveFromLayerGroup(LAYER_SLOT_CLIP_END);
}

void UIComponent::SetCornerRadius(float radius) {
    if (radius < 0) {
        LogError("radius is invalid.");
        return;
    }
    cornerRadius_ = radius;
    SetClipToOutLine(true);
    RebuildOutLine();
}

void UIComponent::SetCornerRadii(const float* radii, int count) {
    if (radii == nullptr || count != CORNER_RADII_COUNT) {
        return;
    }
    std::copy_n(radii, CORNER_RADII_COUNT, cornerRadii_.begin());
    SetClipToOutLine(true);
    RebuildOutLine();
}

// The shadow. -------------------------------------------------------------------------------------

void UIComponent::SetTranslationZ(float z) {
    translationZ_ = z;
    ShowShadow();
}

void UIComponent::SetAltitude(float altitude) {
    altitude_ = altitude;
    ShowShadow();
}

void UIComponent::SetShadowColor(const Colors::RgbColor& color) {
    shadowColor_ = color;
    UpdateShadow();
}

void UIComponent::SetShadowStyle(Element* element) {
    if (element == nullptr) {
        return;
    }
    if (element->GetType() == Element::TYPE_SHADOW) {
        shadowStyle_ = element;
    }
    ShowShadow();
}

void UIComponent::SetShadowEffectParams(float elevation, float ambientAlpha, float spotAlpha,
                                        float offsetY) {
    if (elevation < 0) {
        LogError("elevation cannot be negative.");
        return;
    }
    if (!IsFraction(ambientAlpha) || !IsFraction(spotAlpha)) {
        LogError("The value range of Alpha is not [0, 1].");
        return;
    }
    shadowEffect_ = {elevation, ambientAlpha, spotAlpha, offsetY};
    ShowShadow();
}

void UIComponent::ShowShadow() {
    SetShadowShowReady(true);
    if (addedToScene_) {
        UpdateShadow();
    }
}

std::optional<UIComponent::ShadowEffect> UIComponent::GetShadowStyleEffect() const {
    const auto* style =
        shadowStyle_ ? QorDynamicCast<ShadowElement>(shadowStyle_->Unwrap()) : nullptr;
    if (style == nullptr) {
        return std::nullopt;
    }
    return ShadowEffect{style->GetElevation(), style->GetAmbientAlpha(), style->GetSpotAlpha(),
                        style->GetTranslationY()};
}

void UIComponent::UpdateShadow() {
    PlatformCanvas::ShadowInfo shadow;
    shadow.elevation = TruncToInt(altitude_);
    shadow.translationZ = TruncToInt(translationZ_);
    shadow.trailingValue = 0;
    shadow.trailingFlag = shadowEffect_.has_value();
    shadow.spotColor = shadowColor_.AsBgraInt();
    shadow.lightHeightScale = GetDensity();
    if (const std::optional<ShadowEffect> effect =
            shadowEffect_ ? std::exchange(shadowEffect_, std::nullopt) : GetShadowStyleEffect()) {
        shadow.elevation = TruncToInt(effect->elevation);
        shadow.ambientAlpha = ToAlphaByte(effect->ambientAlpha);
        shadow.spotAlpha = ToAlphaByte(effect->spotAlpha);
        shadow.trailingValue = effect->offsetY * scale_.y;
    }
    altitude_ = static_cast<float>(shadow.elevation);

    ProvideLayer<UIShadowLayer>(LAYER_SLOT_SHADOW).SetProperties(outline_, shadow);
    layerGroup_.zOrder = TruncToInt(altitude_ + translationZ_);
    SetDirty();
    if (parent_ != nullptr) {
        parent_->SortChildInDirectionZ();
    }
}

// Fade edges. -------------------------------------------------------------------------------------

void UIComponent::SetBoundaryFadeEffectEnabled(bool enabled) {
    if (!enabled) {
        RemoveFromLayerGroup(LAYER_SLOT_FADE);
        return;
    }
    if (IsBoundaryFadeEffectEnabled()) {
        return;
    }
    UIFadeLayer& layer = ProvideLayer<UIFadeLayer>(LAYER_SLOT_FADE);
    layer.SetRect(GetContentRect());
    layer.SetFadeEffectColor(fadeColor_);
    SetFadeEdges();
}

void UIComponent::SetFadeEffectBoundaryWidth(int width) {
    fadeBoundaryWidth_ = width;
    SetFadeEdges();
}

void UIComponent::SetFadeEffectColor(const Colors::RgbColor& color) {
    fadeColor_ = color;
    if (auto* layer = GetSlotLayer<UIFadeLayer>(LAYER_SLOT_FADE)) {
        layer->SetFadeEffectColor(color);
        SetDirty();
    }
}

void UIComponent::SetFadeEdges() {
    if (auto* layer = GetSlotLayer<UIFadeLayer>(LAYER_SLOT_FADE)) {
        const Sides lengths = GetFadeLengths();
        layer->SetFadeEdges({lengths.left, lengths.top, lengths.right, lengths.bottom});
        SetDirty();
    }
}

std::array<float, 4> UIComponent::GetFadeEffectStrength() const {
    const auto strength = [this](int length) {
        return length > 0 ? static_cast<float>(length) / static_cast<float>(fadeBoundaryWidth_) : 0;
    };
    const Sides lengths = GetFadeLengths();
    return {strength(lengths.left), strength(lengths.top), strength(lengths.right),
            strength(lengths.bottom)};
}

Sides UIComponent::GetFadeLengths() const {
    const auto fade = [this](int64_t outOfSight) {
        return std::max(std::min(SaturatedInt(outOfSight), fadeBoundaryWidth_), 0);
    };
    return {fade(GetScrollX()), fade(GetScrollY()),
            fade(int64_t{GetScrollContentWidth()} - GetScrollX() - GetContentWidth()),
            fade(int64_t{GetScrollContentHeight()} - GetScrollY() - GetContentHeight())};
}

}  // namespace KIVO::QOR
