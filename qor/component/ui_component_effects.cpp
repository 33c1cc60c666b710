// Transforms and fade edges.

#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "qor/component/ui_component_container.h"
#include "qor/layer/ui_fade_layer.h"

namespace KIVO::QOR {

namespace {

/// Returns half of `size`, in whole pixels.
float Middle(int size) {
    // The division drops an odd pixel, so a size of 101 gives 50, not 50.5.
    const int half = size / 2;
    return static_cast<float>(half);
}

}  // namespace

// Transforms. -------------------------------------------------------------------------------------

// SetContentPosition may have moved the component away from its translated place. A new translation
// brings it back, but only on its own axis.

void UIComponent::SetTranslationX(float x) {
    // NaN is ignored, so it can't get into the translation and from there into the position.
    // Because a nearly equal value is ignored too, setting the same translation again does not
    // bring a moved component back.
    if (!std::isnan(x) && !NearlyEqual(x, translation_.x)) {
        translation_.x = x;
        // The y of the current position is passed on as it is, so a move by SetContentPosition
        // survives on that axis.
        SetUnanimatedPosition({GetTranslatedPosition().x, position_.y});
    }
}

void UIComponent::SetTranslationY(float y) {
    if (!std::isnan(y) && !NearlyEqual(y, translation_.y)) {
        translation_.y = y;
        SetUnanimatedPosition({position_.x, GetTranslatedPosition().y});
    }
}

void UIComponent::SetScaleX(float scale) {
    if (!NearlyEqual(scale, scale_.x)) {
        scale_.x = scale;
        ShowScale();
    }
}

void UIComponent::SetScaleY(float scale) {
    if (!NearlyEqual(scale, scale_.y)) {
        scale_.y = scale;
        ShowScale();
    }
}

void UIComponent::SetOptionalScale(float x, float y) {
    effects_.Edit().optionalScale = {x, y};
    ShowScale();
}

// The three factors are stored apart and multiplied only here, so each can change without losing
// the others. With a set scale of 2, an optional scale of 0.5 and an animated scale of 1.5, the
// layers get 1.5.
void UIComponent::ShowScale() {
    // A list sets the optional scale of its items, by their distance from its centre.
    const Vector2<float>& optional = effects_->optionalScale;
    const Vector2<float>& animated = effects_->sum.scale;
    layerGroup_.SetScaleX(scale_.x * optional.x * animated.x);
    layerGroup_.SetScaleY(scale_.y * optional.y * animated.y);
    SetDirty();
}

void UIComponent::SetRotation(float degrees) {
    if (!std::isnan(degrees) && !NearlyEqual(degrees, rotation_)) {
        rotation_ = degrees;
        ShowRotation();
    }
}

void UIComponent::ShowRotation() {
    // rotation_ holds only the angle that was set. The angle of the effects is added for the
    // layers alone, so 30 degrees with an effect of 15 show as 45.
    layerGroup_.SetRotation(rotation_ + effects_->sum.rotation);
    SetDirty();
}

void UIComponent::SetPivotX(float x) {
    pivot_.x = x;
    // From now on, UpdatePivot keeps this x instead of the middle, until ResetPivot is called.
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
    UpdatePivot();
}

void UIComponent::UpdatePivot() {
    // Each axis is decided on its own. If only x was set, to 10, a layer group of 100 by 40 gets
    // the pivot (10, 20).
    pivot_ = {pivotXSet_ ? pivot_.x : Middle(layerGroup_.GetWidth()),
              pivotYSet_ ? pivot_.y : Middle(layerGroup_.GetHeight())};
    layerGroup_.SetPivotX(pivot_.x);
    layerGroup_.SetPivotY(pivot_.y);
}

void UIComponent::SetAlpha(float alpha) {
    // Limits alpha to the range 0 to 1. NaN fails the comparison and so becomes 0.
    alpha_ = alpha > 0 ? std::min(alpha, 1.0f) : 0;
    layerGroup_.SetAlpha(alpha_ * effects_->sum.alpha);
    SetDirty();
}

// Animation effects, and the matrix. --------------------------------------------------------------

void UIComponent::ShowAnimationEffects() {
    // Alpha and scale are multiplied, offset and rotation are added. Two effects with alpha 0.5
    // each leave a quarter of the alpha.
    AnimationEffect::Values sum;
    for (const AnimationEffect* effect : effects_->animated) {
        const AnimationEffect::Values& values = effect->values_;
        sum.alpha *= values.alpha;
        sum.scale = {sum.scale.x * values.scale.x, sum.scale.y * values.scale.y};
        sum.offset += values.offset;
        sum.rotation += values.rotation;
    }
    // The new sum must be stored before the calls below, because SetAlpha, ShowScale and
    // ShowRotation read it from effects_.
    const AnimationEffect::Values old = std::exchange(effects_.Edit().sum, sum);
    if (sum.alpha != old.alpha) {
        SetAlpha(alpha_);  // multiplies the unchanged alpha by the new one of the effects
    }
    if (sum.scale != old.scale) {
        ShowScale();
    }
    if (sum.rotation != old.rotation) {
        ShowRotation();
    }
    ShowPosition();
}

void UIComponent::EndAnimationOffset(bool x, bool y) {
    for (AnimationEffect* effect : effects_->animated) {
        effect->StopMoving(x, y);
    }
}

void UIComponent::RemoveAnimationEffects() {
    // Remove has to take the effect out of this list, or the loop would not end. Reading the last
    // entry afresh each time keeps no iterator across that change.
    while (!effects_->animated.empty()) {
        effects_->animated.back()->Remove();
    }
}

void UIComponent::GetMatrix(SkMatrix& matrix) const {
    matrix = layerGroup_.GetGeometory().absMatrix;
}

bool UIComponent::HasIdentityMatrix() const {
    return layerGroup_.GetGeometory().absMatrix.isIdentity();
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
    UIFadeLayer& layer = GetOrCreateLayer<UIFadeLayer>(LAYER_SLOT_FADE);
    layer.SetRect(GetContentRect());
    // The colour may have been set while there was no layer, when it was only stored in fade_.
    layer.SetFadeEffectColor(fade_->color);
    SetFadeEdges();
}

void UIComponent::SetFadeEffectBoundaryWidth(int width) {
    // The width is kept even without a fade layer, and is used once the effect is enabled.
    fade_.Edit().width = width;
    SetFadeEdges();
}

void UIComponent::SetFadeEffectColor(const Colors::RgbColor& color) {
    fade_.Edit().color = color;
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
        // GetFadeLengths never returns more than a positive width, so the result stays within 0 to
        // 1: a length of 15 with a width of 60 gives 0.25. A width of 0 gives only lengths of 0,
        // which are not divided.
        return length > 0 ? static_cast<float>(length) / static_cast<float>(fade_->width) : 0;
    };
    const Sides lengths = GetFadeLengths();
    return {strength(lengths.left), strength(lengths.top), strength(lengths.right),
            strength(lengths.bottom)};
}

Sides UIComponent::GetFadeLengths() const {
    // An edge fades as far as content is hidden beyond it, up to the boundary width.
    const auto fade = [this](int64_t hiddenLength) {
        // Taking the maximum last turns a negative width into 0 as well. With a width of 60,
        // hidden lengths of 200, 25 and -10 give 60, 25 and 0.
        return std::max(std::min(SaturatedInt(hiddenLength), fade_->width), 0);
    };
    const int x = ComputeHorizontalScrollOffset();
    const int y = ComputeVerticalScrollOffset();
    // The 64-bit start keeps the subtraction from overflowing an int. With content 1000 wide, an
    // offset of 300 and 500 visible, 200 are hidden on the right.
    return {fade(x), fade(y), fade(int64_t{GetScrollContentWidth()} - x - GetContentWidth()),
            fade(int64_t{GetScrollContentHeight()} - y - GetContentHeight())};
}

}  // namespace KIVO::QOR
