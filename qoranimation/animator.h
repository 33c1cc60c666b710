#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "base/destroy_notificator.h"
#include "base/shared_data_pointer.h"
#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// Base of all animations: their timing, their curve and who is told of what happens. It is idle,
/// running or paused. Everything here belongs to the UI thread, and every callback may start or
/// stop any animator.
class Animator : public DestroyNotificator<Animator> {
public:
    using HandleType = Animator;

    static constexpr int FOREVER = -1;
    enum RepeatMode : int {
        RESTART = 1,
        REVERSE = 2,  // every second iteration runs backwards
    };
    using Callback = std::function<void()>;

    Animator();
    virtual ~Animator();

    const SelfReference<Animator>& GetSelfReference() const { return self_; }

    /// Does nothing while running. A paused animator is cancelled first.
    virtual void Start() = 0;
    /// Leaves everything as it is at the moment.
    virtual void Stop() = 0;
    /// Goes back to the start value and stops.
    virtual void Cancel() = 0;
    /// Goes on to the end value and stops.
    virtual void End() = 0;
    virtual void Pause() = 0;
    virtual void Resume() = 0;

    virtual bool IsPaused() const { return paused_; }
    virtual bool IsRunning() const { return running_; }

    // The timing and the curve can only change while the animator is idle, and only to a value that
    // makes sense. Everything else is ignored.

    /// The length of one iteration, in milliseconds. 0 ends the animation with its first step.
    virtual void SetDuration(long ms);
    virtual long GetDuration() const { return duration_; }
    /// From the start to the first value, in milliseconds.
    virtual void SetDelay(long ms);
    virtual long GetDelay() const { return delay_; }
    /// How often the animation runs after the first time, or FOREVER.
    virtual void SetRepeatCount(int count);
    virtual int GetRepeatCount() const { return repeatCount_; }
    virtual void SetRepeatMode(int mode);

    /// Takes a new interpolator of this type, see InterpolatorFactory.
    virtual void SetInterpolatorType(int type);
    virtual int GetInterpolatorType() const { return interpolatorType_; }
    /// The type stays what it was.
    virtual void SetInterpolator(const std::shared_ptr<Interpolator>& interpolator);
    virtual std::shared_ptr<Interpolator> GetInterpolator() const { return interpolator_; }

    // An empty function removes a callback, and none can be changed while the animator runs.
    // However it comes to its end, the order is: stop, the stop listeners, then cancel or end.

    virtual void SetStartCallback(const Callback& callback);
    virtual void SetStopCallback(const Callback& callback);
    virtual void SetCancelCallback(const Callback& callback);
    virtual void SetEndCallback(const Callback& callback);
    virtual void SetPauseCallback(const Callback& callback);
    virtual void SetResumeCallback(const Callback& callback);
    virtual void SetRepeatCallback(const Callback& callback);

    /// The listener is called after every stop and every refused start, until the returned pointer
    /// is destroyed.
    using StopListener = std::shared_ptr<const Callback>;
    [[nodiscard]] StopListener AddStopListener(Callback listener);

    /// Keeps the object alive until the animator is idle; not at all when it is idle already.
    void HoldWhilePlaying(std::shared_ptr<void> object);

protected:
    /// Calls the stop callback and then the listeners, as every animator must when it stops. A
    /// listener that one of these brought in waits for a later stop.
    void NotifyStopped();
    /// Calls the listeners alone.
    void NotifyRefused();

    bool IsIdle() const { return !running_ && !paused_; }
    /// Whether `setter` may change the timing or the curve. Logs when not.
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
    std::shared_ptr<void> held_;
    SelfReference<Animator> self_{this};
};

}  // namespace KIVO::QOR
