#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "base/destroy_notificator.h"
#include "base/shared_data_pointer.h"
#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// The base of all animators: their timing, their interpolator and their callbacks. An animator is
/// idle, running or paused. UI thread only. Each callback may start or stop any animator.
class Animator : public DestroyNotificator<Animator> {
public:
    using HandleType = Animator;  // the host's handles point to this base class

    static constexpr int FOREVER = -1;  // a repeat count
    enum RepeatMode : int {
        RESTART = 1,
        REVERSE = 2,  // every second iteration runs backwards
    };
    using Callback = std::function<void()>;

    Animator();
    virtual ~Animator();

    const SelfReference<Animator>& GetSelfReference() const { return self_; }

    /// Does nothing while running. A paused animator stops first, and then starts anew.
    virtual void Start() = 0;
    /// Stops at the present value.
    virtual void Stop() = 0;
    /// Goes back to the start value and stops.
    virtual void Cancel() = 0;
    /// Goes to the end value and stops.
    virtual void End() = 0;
    virtual void Pause() = 0;
    virtual void Resume() = 0;

    virtual bool IsPaused() const { return paused_; }
    virtual bool IsRunning() const { return running_; }

    // The timing and the interpolator can be changed only while the animator is idle. Calls at
    // other times and invalid values are ignored.

    /// The length of one iteration, in milliseconds. With 0, the animation ends at its first frame
    /// after the delay.
    virtual void SetDuration(long ms);
    virtual long GetDuration() const { return duration_; }
    /// The time from the start to the first value, in milliseconds.
    virtual void SetDelay(long ms);
    virtual long GetDelay() const { return delay_; }
    /// The number of iterations after the first one, or FOREVER.
    virtual void SetRepeatCount(int count);
    virtual int GetRepeatCount() const { return repeatCount_; }
    virtual void SetRepeatMode(int mode);

    /// Replaces the interpolator by a new one of this InterpolatorFactory::Type.
    virtual void SetInterpolatorType(int type);
    virtual int GetInterpolatorType() const { return interpolatorType_; }
    /// GetInterpolatorType still returns the type that was set before.
    virtual void SetInterpolator(const std::shared_ptr<Interpolator>& interpolator);
    virtual std::shared_ptr<Interpolator> GetInterpolator() const { return interpolator_; }

    // An empty function removes a callback. While the animator runs, callbacks can't be changed.
    // An animator that stops calls the stop callback and then the stop listeners. If Cancel or End
    // has stopped it, the cancel or end callback follows.

    virtual void SetStartCallback(const Callback& callback);
    virtual void SetStopCallback(const Callback& callback);
    virtual void SetCancelCallback(const Callback& callback);
    virtual void SetEndCallback(const Callback& callback);
    virtual void SetPauseCallback(const Callback& callback);
    virtual void SetResumeCallback(const Callback& callback);
    virtual void SetRepeatCallback(const Callback& callback);

    using StopListener = std::shared_ptr<const Callback>;
    /// Adds a listener that is called after each stop. It is also called when a component animator
    /// refuses to start, so that nobody waits in vain for a stop. Destroying the returned pointer
    /// removes the listener.
    [[nodiscard]] StopListener AddStopListener(Callback listener);

    /// Keeps the object alive until the animator stops. Does nothing if the animator is idle.
    void HoldWhilePlaying(std::shared_ptr<void> object);

protected:
    /// Calls the stop callback and then the stop listeners. Each derived class calls this when it
    /// stops. A listener that is added during this call is called only at a later stop.
    void NotifyStopped();
    /// Calls only the stop listeners. A derived class calls this when it refuses to start.
    void NotifyStartRefused();

    bool IsIdle() const { return !running_ && !paused_; }
    /// Returns whether the timing and the interpolator can be changed now. If not, logs that
    /// `setter` has failed.
    bool CanConfigure(const char* setter) const;

    bool paused_ = false;
    bool running_ = false;
    int64_t duration_ = 500;
    int64_t delay_ = 0;
    int repeatCount_ = 0;
    int repeatMode_ = RESTART;
    int interpolatorType_;
    std::shared_ptr<Interpolator> interpolator_;
    Callback startCallback_;
    Callback stopCallback_;
    Callback cancelCallback_;
    Callback endCallback_;
    Callback pauseCallback_;
    Callback resumeCallback_;
    Callback repeatCallback_;

private:
    using StopListeners = std::vector<std::weak_ptr<const Callback>>;

    void SetCallback(const char* setter, Callback& slot, const Callback& callback);
    static void Call(const StopListeners& listeners);

    StopListeners stopListeners_;
    std::shared_ptr<void> held_;  // set by HoldWhilePlaying
    SelfReference<Animator> self_{this};
};

}  // namespace KIVO::QOR
