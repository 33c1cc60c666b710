/*
 * Holds what animators share: guarded setters, callback slots and the notification of stops. The
 * setters consult running_ and paused_, which are changed by derived classes and not here. A
 * derived class must clear both before it calls NotifyStopped, because the held object is released
 * only if the animator is idle after the callbacks.
 */
#include "qoranimation/animator.h"

#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qoranimation/interpolator_factory.h"

namespace KIVO::QOR {

// The interpolator is created from interpolatorType_, so that field must stay declared before
// interpolator_.
Animator::Animator()
    : DestroyNotificator(this),
      interpolatorType_(InterpolatorFactory::LINEAR),
      interpolator_(InterpolatorFactory::CreateInterpolate(interpolatorType_)) {}

Animator::~Animator() {
    self_.Clear();  // links to the animator are null when the listeners are called
    NotifyDestroyed();
}

bool Animator::CanConfigure(const char* setter) const {
    if (IsIdle()) {
        return true;
    }
    LogDebug("Animator::%s fail: animator is running or pausing", setter);
    return false;
}

void Animator::SetDuration(long ms) {
    // The state is checked first, so a call at the wrong time is logged even if its value is
    // invalid too. An invalid value in the idle state is dropped without a log.
    if (CanConfigure("SetDuration") && ms >= 0) {
        duration_ = ms;
    }
}

void Animator::SetDelay(long ms) {
    if (CanConfigure("SetDelay") && ms >= 0) {
        delay_ = ms;
    }
}

void Animator::SetRepeatCount(int count) {
    // FOREVER is -1, so -1 and 0 pass while -2 is ignored.
    if (CanConfigure("SetRepeatCount") && count >= FOREVER) {
        repeatCount_ = count;
    }
}

void Animator::SetRepeatMode(int mode) {
    if (CanConfigure("SetRepeatMode") && (mode == RESTART || mode == REVERSE)) {
        repeatMode_ = mode;
    }
}

void Animator::SetInterpolatorType(int type) {
    if (!CanConfigure("SetInterpolatorType")) {
        return;
    }
    // An unknown type gives null, and then neither the type nor the interpolator changes.
    if (const auto interpolator = InterpolatorFactory::CreateInterpolate(type)) {
        interpolatorType_ = type;
        interpolator_ = interpolator;
    }
}

void Animator::SetInterpolator(const std::shared_ptr<Interpolator>& interpolator) {
    if (CanConfigure("SetInterpolator") && interpolator != nullptr) {
        interpolator_ = interpolator;
    }
}

void Animator::SetCallback(const char* setter, Callback& slot, const Callback& callback) {
    // Unlike the duration, for example, a callback can be changed while the animator is paused.
    if (running_) {
        LogError("%s: animator is running, can't set callback", setter);
        return;
    }
    slot = callback;
}

void Animator::SetStartCallback(const Callback& callback) {
    SetCallback("SetStartCallback", startCallback_, callback);
}

void Animator::SetStopCallback(const Callback& callback) {
    SetCallback("SetStopCallback", stopCallback_, callback);
}

void Animator::SetCancelCallback(const Callback& callback) {
    SetCallback("SetCancelCallback", cancelCallback_, callback);
}

void Animator::SetEndCallback(const Callback& callback) {
    SetCallback("SetEndCallback", endCallback_, callback);
}

void Animator::SetPauseCallback(const Callback& callback) {
    SetCallback("SetPauseCallback", pauseCallback_, callback);
}

void Animator::SetResumeCallback(const Callback& callback) {
    SetCallback("SetResumeCallback", resumeCallback_, callback);
}

void Animator::SetRepeatCallback(const Callback& callback) {
    SetCallback("SetRepeatCallback", repeatCallback_, callback);
}

Animator::StopListener Animator::AddStopListener(Callback listener) {
    // Expired links are removed only here. Until the next listener is added, the list may hold
    // some, which Call skips.
    std::erase_if(stopListeners_, [](const auto& link) { return link.expired(); });
    auto added = std::make_shared<const Callback>(std::move(listener));
    // The list gets a weak link, so the caller's pointer alone decides how long the listener
    // lives.
    stopListeners_.push_back(added);
    return added;
}

void Animator::HoldWhilePlaying(std::shared_ptr<void> object) {
    // In the idle state no stop is due that would release the object.
    if (!IsIdle()) {
        held_ = std::move(object);
    }
}

void Animator::NotifyStopped() {
    // Copied before the stop callback, which may add listeners for a later stop.
    const StopListeners listeners = stopListeners_;
    CallIfSet(stopCallback_);
    Call(listeners);
    if (IsIdle()) {  // no callback has started the animator again
        // After a restart the object stays held, since a callback may have passed it in for the
        // new run.
        held_ = nullptr;
    }
}

void Animator::NotifyStartRefused() {
    Call(StopListeners(stopListeners_));  // a copy, because a listener may add others
}

void Animator::Call(const StopListeners& listeners) {
    for (const std::weak_ptr<const Callback>& link : listeners) {
        // The lock keeps a listener alive during its own call, even if it drops its pointer. A
        // listener that an earlier one has removed is skipped.
        if (const StopListener listener = link.lock()) {
            CallIfSet(*listener);
        }
    }
}

}  // namespace KIVO::QOR
