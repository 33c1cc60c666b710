/*
 * Blends the values of two states and keeps each effect listed with the component that it changes.
 * The constructor enters the effect in the component's `animated` list before it shows the first
 * values, and Remove takes it out again. That list holds plain pointers, so an effect must leave
 * it before it dies.
 */
#include "qor/component/animation_effect.h"

#include <cmath>
#include <utility>

#include "base/numbers.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

namespace {

float Mix(float from, float to, float share) {
    return from + (to - from) * share;
}

/// Always rounds halves up, unlike std::round below 0. So components that move in parallel keep
/// their distances.
int Mix(int from, int to, float share) {
    // Converts before subtracting, so that ends far apart do not overflow an int.
    const double offset = static_cast<double>(to) - from;
    // From -3 to 0 with a share of 0.5, this gives floor(-1.5 + 0.5) = -1, where std::round would
    // give -2.
    return TruncToInt(std::floor(from + offset * share + 0.5));
}

template <typename T>
Vector2<T> Mix(const Vector2<T>& from, const Vector2<T>& to, float share) {
    return {Mix(from.x, to.x, share), Mix(from.y, to.y, share)};
}

}  // namespace

AnimationEffect::Values AnimationEffect::Values::Between(const Values& from, const Values& to,
                                                         float share) {
    return {Mix(from.alpha, to.alpha, share), Mix(from.scale, to.scale, share),
            Mix(from.offset, to.offset, share), Mix(from.rotation, to.rotation, share)};
}

AnimationEffect::AnimationEffect(UIComponent& component, const Values& values)
    : component_(&component) {
    component.effects_.Edit().animated.push_back(this);
    Show(values);
}

void AnimationEffect::Show(const Values& values) {
    values_ = values;
    // The factors are 1 or 0, so StopMoving can pass the stored values through here again without
    // changing the remaining offset.
    values_.offset = {values.offset.x * offsetFactor_.x, values.offset.y * offsetFactor_.y};
    if (component_) {
        component_->ShowAnimationEffects();
    }
}

void AnimationEffect::StopMoving(bool x, bool y) {
    offsetFactor_ = {x ? 0 : offsetFactor_.x, y ? 0 : offsetFactor_.y};
    Show(values_);
}

void AnimationEffect::RemoveAll(UIComponent& component) {
    component.RemoveAnimationEffects();
}

void AnimationEffect::Remove() {
    // Empties `component_` first, so a second call, such as the destructor's after an explicit
    // Remove, does nothing.
    if (const SharedDataPointer<UIComponent> component = std::exchange(component_, {})) {
        std::erase(component->effects_.Edit().animated, this);
        component->ShowAnimationEffects();
    }
}

}  // namespace KIVO::QOR
