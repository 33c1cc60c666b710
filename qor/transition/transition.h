#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/transition/slide_type.h"
#include "qor/transition/transition_switch.h"

namespace KIVO::QOR {

class Interpolator;
class ViewPropertyAnimator;

/// Decides how the components move in a switch from an old component tree to a new one, and is the
/// base of the effects. This class only moves them: a component of both trees goes from its old
/// place to its new one, the others come in from the left or leave to the right.
///
/// Components of the two trees match if they have the same id. Of several components of a tree with
/// the same id, or without any, only the last one moves. Two visible components with the same
/// transition symbol are a shared element: the old one moves above both trees, and the new one is
/// invisible until the end.
///
/// A transition stores nothing about a switch. Any number of switches can use it at the same time,
/// and it may be destroyed while they play.
class Transition {
public:
    using HandleType = Transition;  // the host's handles point to this base class
    using EndListener = TransitionSwitch::EndListener;

    Transition() = default;
    virtual ~Transition() = default;
    Transition(const Transition&) = delete;
    Transition& operator=(const Transition&) = delete;

    const SelfReference<Transition>& GetSelfReference() const { return self_; }

    // Settings. -----------------------------------------------------------------------------------

    // A switch uses the settings that are present when it begins to play. Only the end listener can
    // still be replaced then.

    /// Sets the duration in milliseconds; the default is 500. Fractions are cut off.
    void SetDuration(float ms) { duration_ = ms; }
    float GetDuration() const { return duration_; }
    /// Returns 0: nothing sets a delay.
    float GetStartDelay() const { return startDelay_; }
    /// Sets a type of InterpolatorFactory, in place of a former interpolator. Ignores -1.
    void SetTransitionCurveType(int type);
    /// Sets an interpolator, in place of a former type. Ignores null.
    void SetInterpolator(const std::shared_ptr<Interpolator>& interpolator);
    /// A precluded component stays out of the transition. Its children do not.
    virtual void PrecludeElement(int id, bool preclude);
    /// Despite its name, returns the index of the id among the precluded ones, or -1.
    int IsPrecludeElement(int id) const;
    /// Despite its name, replaces the listener. The new one is called after each switch, and may
    /// begin the next.
    virtual void AddTransitionEndListener(std::function<void()> listener);

    // For the switch. -----------------------------------------------------------------------------

    // `treeSwitch` is the switch, with the saved components of both trees. None of these functions
    // may call a listener, which could end the switch.

    /// Returns whether components are matched and moved. If not, both trees stay where they are.
    virtual bool MovesComponents() const { return true; }
    /// Returns the animator that the switch `treeSwitch` plays. The switch owns it.
    virtual Animator& CreateAnimators(TransitionSwitch& treeSwitch) const;
    /// Appends the listeners that are called at the end of the switch.
    virtual void ListEndListeners(std::vector<EndListener>& listeners) const;
    /// Logs a component that was saved. Each effect has a text of its own.
    virtual void LogSaved(const TransitionSwitch::SavedComponent& saved, bool isStart,
                          bool isShared) const;
    virtual void LogEnd(TransitionSwitch& treeSwitch) const;

    /// Returns whether `transition` is this one or, in a group, one of its members at any depth.
    virtual bool Contains(const Transition* transition) const { return transition == this; }

protected:
    using SavedComponent = TransitionSwitch::SavedComponent;
    using Movement = TransitionSwitch::Movement;

    explicit Transition(SlideType type) : slideType_(type) {}

    /// Adds an effect to the movement of a component: with `animator`, or by changing `arrival`,
    /// which is how the component looks when it arrives.
    virtual void Animate(const Movement& /*movement*/, const Endpoints& /*positions*/,
                         ViewPropertyAnimator& /*animator*/,
                         AnimationEffect::Values& /*arrival*/) const {}
    /// Makes the component's animator, with duration and delay, and appends it to `all`. Returns
    /// null for a component that is destroyed or precluded.
    ViewPropertyAnimator* AddAnimator(TransitionSwitch& treeSwitch, const SavedComponent& saved,
                                      std::vector<Animator*>& all) const;
    /// Returns a set, for CreateAnimators, that plays `all` and then calls the end listener.
    Animator& PlayTogether(TransitionSwitch& treeSwitch, const std::vector<Animator*>& all) const {
        return treeSwitch.AddSet(all, endListener_);
    }
    /// Has the animator change the effect from `from` to `to`.
    static void AnimateEffect(const std::shared_ptr<AnimationEffect>& effect,
                              const AnimationEffect::Values& from,
                              const AnimationEffect::Values& to, ViewPropertyAnimator& animator);
    /// Logs whether an animator was made for the component with that id.
    virtual void LogCreation(int id, bool made) const;

private:
    static constexpr int NO_CURVE_TYPE = -1;

    SelfReference<Transition> self_{this};
    float duration_ = 500;
    float startDelay_ = 0;
    int curveType_ = NO_CURVE_TYPE;
    std::shared_ptr<Interpolator> interpolator_;
    SlideType slideType_ = SlideType::FROM_LEFT;
    std::vector<int> precludedIds_;
    EndListener endListener_ = std::make_shared<std::function<void()>>();
};

}  // namespace KIVO::QOR
