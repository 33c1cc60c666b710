#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "qoranimation/animator.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {

/// A window, a clock for animators, and a record of their callbacks.
class AnimationFixture : public RootFixture {
protected:
    using Setter = void (Animator::*)(const Animator::Callback&);

    /// Advances the animators by exactly `ms`. The frame before starts a clock that has had no
    /// frame yet: its first frame advances nothing.
    void AdvanceAnimators(int ms) {
        Tick(std::chrono::milliseconds(0));
        Tick(std::chrono::milliseconds(ms));
        FinishDrawing();
    }

    /// Measures and lays out, while the clock stands.
    void LayOut() { Window().DoTraverseHierarchy(); }

    Animator::Callback Note(std::string event) {
        return [events = events_, event] { *events += (events->empty() ? "" : " ") + event; };
    }

    /// Notes each of its callbacks as `prefix` and the callback's name.
    void RecordCallbacks(Animator& animator, const std::string& prefix = "") {
        animator.SetStartCallback(Note(prefix + "start"));
        animator.SetStopCallback(Note(prefix + "stop"));
        animator.SetCancelCallback(Note(prefix + "cancel"));
        animator.SetEndCallback(Note(prefix + "end"));
        animator.SetPauseCallback(Note(prefix + "pause"));
        animator.SetResumeCallback(Note(prefix + "resume"));
        animator.SetRepeatCallback(Note(prefix + "repeat"));
    }

    /// Notes what the callbacks hear, and what a stop listener hears, as "listener".
    void Record(Animator& animator) {
        RecordCallbacks(animator);
        stopListeners_.push_back(animator.AddStopListener(Note("listener")));
    }

    /// Returns what was noted since the last call.
    std::string TakeEvents() { return std::exchange(*events_, {}); }

    static constexpr Setter CALLBACK_SETTERS[] = {
        &Animator::SetStartCallback,  &Animator::SetStopCallback,  &Animator::SetCancelCallback,
        &Animator::SetEndCallback,    &Animator::SetPauseCallback, &Animator::SetResumeCallback,
        &Animator::SetRepeatCallback,
    };

private:
    // Shared: what the fixture has made ends after this member, and may call back then.
    std::shared_ptr<std::string> events_ = std::make_shared<std::string>();
    std::vector<Animator::StopListener> stopListeners_;
};

}  // namespace KIVO::QOR
