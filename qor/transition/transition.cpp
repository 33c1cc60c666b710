#include "qor/transition/transition.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/animation/view_property_animator.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "Transition:";
constexpr char POSITION_TAG[] = "Transition_";

}  // namespace

// Settings. ---------------------------------------------------------------------------------------

void Transition::SetTransitionCurveType(int type) {
    if (type != NO_CURVE_TYPE) {
        curveType_ = type;
        interpolator_ = nullptr;
    }
}

void Transition::SetInterpolator(const std::shared_ptr<Interpolator>& interpolator) {
    if (interpolator != nullptr) {
        curveType_ = NO_CURVE_TYPE;
        interpolator_ = interpolator;
    }
}

void Transition::PrecludeElement(int id, bool preclude) {
    if (id < 0) {  // is still stored: -1 precludes all components without an id
        LogError("%s targetId is invalid", TAG);
    }
    if (!preclude) {
        std::erase(precludedIds_, id);
    } else if (IsPrecludeElement(id) < 0) {  // the id is not in the list yet
        precludedIds_.push_back(id);
    }
}

int Transition::IsPrecludeElement(int id) const {
    const auto found = std::ranges::find(precludedIds_, id);
    return found != precludedIds_.end() ? static_cast<int>(found - precludedIds_.begin()) : -1;
}

void Transition::AddTransitionEndListener(std::function<void()> listener) {
    // A switch that plays already shares the pointer, so it calls the new listener.
    *endListener_ = std::move(listener);
}

// The switch from one component tree to another. --------------------------------------------------

void Transition::ListEndListeners(std::vector<EndListener>& listeners) const {
    listeners.push_back(endListener_);
}

Animator& Transition::CreateAnimators(TransitionSwitch& treeSwitch) const {
    // The missing start or end of components that only one of the trees has.
    const Endpoints slide = CalcPos(slideType_, treeSwitch.GetDistance());
    std::vector<Animator*> all;
    for (const Movement& movement : treeSwitch.GetMovements()) {
        // 1. Create the animator with its curve.
        ViewPropertyAnimator* const animator = AddAnimator(treeSwitch, *movement.moved, all);
        if (animator == nullptr) {
            continue;
        }
        if (curveType_ != NO_CURVE_TYPE) {
            animator->SetInterpolatorType(curveType_);
        } else if (interpolator_ != nullptr) {
            animator->SetInterpolator(interpolator_);
        }
        // 2. Find the positions between which the component moves.
        const Endpoints positions{movement.start.value_or(slide.start),
                                  movement.end.value_or(slide.end)};
        LogInfo("%s: move id=%d, startX=%d, startY=%d, endX=%d, endY=%d", POSITION_TAG,
                movement.moved->id, positions.start.x, positions.start.y, positions.end.x,
                positions.end.y);
        // 3. Get or create the effect that moves the component. A shared element has it already. If
        // several members of a TransitionGroup move the component, they share the effect, and the
        // last of them wins.
        std::shared_ptr<AnimationEffect>& effect = movement.moved->moveEffect;
        UIComponent& component = *movement.moved->component;
        if (effect == nullptr) {
            effect = std::make_shared<AnimationEffect>(component, AnimationEffect::Values());
        }
        // 4. Let the animator change the effect. Before that, Animate lets a derived transition
        // change `arrival`.
        const Vector2<int> placeWithoutEffect =
            component.GetContentPosition() - effect->GetValues().offset;
        const AnimationEffect::Values from{.scale = movement.startZoom,
                                           .offset = positions.start - placeWithoutEffect};
        AnimationEffect::Values arrival{.scale = movement.endZoom,
                                        .offset = positions.end - placeWithoutEffect};
        Animate(movement, positions, *animator, arrival);
        AnimateEffect(effect, from, arrival, *animator);
    }
    return PlayTogether(treeSwitch, all);
}

ViewPropertyAnimator* Transition::AddAnimator(TransitionSwitch& treeSwitch,
                                              const SavedComponent& saved,
                                              std::vector<Animator*>& all) const {
    if (IsPrecludeElement(saved.id) >= 0) {
        return nullptr;
    }
    LogCreation(saved.id, saved.component.Get() != nullptr);
    if (!saved.component) {
        return nullptr;
    }
    ViewPropertyAnimator& animator = treeSwitch.AddAnimator(saved);
    animator.SetDuration(TruncToInt(duration_));
    animator.SetDelay(TruncToInt(startDelay_));
    LogInfo("running animations: %d", static_cast<int>(all.size()));
    all.push_back(&animator);
    return &animator;
}

void Transition::AnimateEffect(const std::shared_ptr<AnimationEffect>& effect,
                               const AnimationEffect::Values& from,
                               const AnimationEffect::Values& to, ViewPropertyAnimator& animator) {
    animator.SetStartCallback([effect, from] { effect->Show(from); });
    animator.SetUpdateCallback([effect, from, to](float share) {
        effect->Show(AnimationEffect::Values::Between(from, to, share));
    });
}

// The log. ----------------------------------------------------------------------------------------

void Transition::LogSaved(const SavedComponent& saved, bool isStart, bool isShared) const {
    const auto [x, y] = saved.position;
    if (isShared) {
        LogInfo("%s shared view id :%d ", TAG, saved.id);
    } else if (saved.component->GetTransitionSymbol().empty()) {
        LogInfo("%s no symbol view id :%d ", TAG, saved.id);
    } else {
        LogInfo("%s no shared view id :%d ", TAG, saved.id);
    }
    if (isStart) {
        LogInfo("%s: save startPos_ properties, id is :%d, startX=%d, startY=%d", POSITION_TAG,
                saved.id, x, y);
    } else {
        LogInfo("%s: save endPos_ properties, id is :%d, endX=%d, endY=%d", POSITION_TAG, saved.id,
                x, y);
    }
}

void Transition::LogCreation(int id, bool made) const {
    if (made) {
        LogInfo("%s create animator on view: %d", TAG, id);
    } else {
        LogError("fail to create animator , view is empty");
        LogError("%s fail to create animator on view: %d", TAG, id);
    }
}

void Transition::LogEnd(TransitionSwitch& /*treeSwitch*/) const {
    LogInfo("entering OnTransitionEnd");
}

}  // namespace KIVO::QOR
