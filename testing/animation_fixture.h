#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "qoranimation/animator.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {

/// Runs animators in a window with a clock that is moved by hand, and records their callbacks.
class AnimationFixture : public RootFixture {
protected:
    using Setter = void (Animator::*)(const Animator::Callback&);

    /// Advances the animators by exactly `ms`. Ticks twice, since the first frame after they have
    /// started only sets their start time.
    void AdvanceAnimators(int ms) {
        Tick(std::chrono::milliseconds(0));
        Tick(std::chrono::milliseconds(ms));
        FinishDrawing();
    }

    /// Measures and lays out the window. The clock stands still.
    void LayOut() { Window().DoTraverseHierarchy(); }

    /// Returns a callback that records `event`.
    Animator::Callback Note(std::string event) {
        return [events = events_, event] { *events += (events->empty() ? "" : " ") + event; };
    }

    /// Sets callbacks that record their name after `prefix`, such as "start".
    void RecordCallbacks(Animator& animator, const std::string& prefix = "") {
        animator.SetStartCallback(Note(prefix + "start"));
        animator.SetStopCallback(Note(prefix + "stop"));
        animator.SetCancelCallback(Note(prefix + "cancel"));
        animator.SetEndCallback(Note(prefix + "end"));
        animator.SetPauseCallback(Note(prefix + "pause"));
        animator.SetResumeCallback(Note(prefix + "resume"));
        animator.SetRepeatCallback(Note(prefix + "repeat"));
    }

    /// Like RecordCallbacks, but also records the call of a stop listener, as "listener".
    void RecordCallbacksAndListener(Animator& animator) {
        RecordCallbacks(animator);
        stopListeners_.push_back(animator.AddStopListener(Note("listener")));
    }

    /// Returns the events since the last call, separated by spaces.
    std::string TakeEvents() { return std::exchange(*events_, {}); }

    /// For tests that repeat the same with each kind of callback.
    static constexpr Setter CALLBACK_SETTERS[] = {
        &Animator::SetStartCallback,  &Animator::SetStopCallback,  &Animator::SetCancelCallback,
        &Animator::SetEndCallback,    &Animator::SetPauseCallback, &Animator::SetResumeCallback,
        &Animator::SetRepeatCallback,
    };

private:
    // Shared with the callbacks: an animator that Make has created is destroyed after this member,
    // and may still call its callbacks then.
    std::shared_ptr<std::string> events_ = std::make_shared<std::string>();
    std::vector<Animator::StopListener> stopListeners_;
};

}  // namespace KIVO::QOR
