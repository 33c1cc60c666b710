#pragma once

#include "qoranimation/animator.h"

namespace KIVO::QOR {

/// Runs from 0 to 1, and passes the interpolated value to its update callback at each frame.
///
/// Start adds the animator to the AnimatorManager, which calls Forward at each frame. Forward finds
/// the present iteration and reports its value with Update. After the last iteration, Forward calls
/// End.
class ValueAnimator : public Animator {
public:
    ~ValueAnimator() override;

    void Start() override;
    void Stop() override;
    void Cancel() override;
    /// The last value that is reported is that at the fraction 1, even if the present iteration
    /// runs backwards: callers may rely on that.
    void End() override;
    /// The elapsed time stands still until Resume.
    void Pause() override;
    void Resume() override;

    /// The callback receives the interpolated values. It can't be changed while the animator runs.
    void SetUpdateCallback(const std::function<void(float)>& callback);

    /// Reports the interpolated value at `fraction`, the elapsed part of an iteration.
    void Update(float fraction);
    /// Called by AnimatorManager at each frame, with the time since the previous one.
    void Forward(long long deltaNs);

private:
    /// Reports the value at `fraction`, stops, and calls `callback`. Does nothing when idle.
    void Finish(float fraction, const Callback& callback);
    /// Calls the repeat callback. Returns false if that has stopped or restarted the animator: the
    /// old run then reports no more values. A paused one still reports the value of this frame.
    bool ReportRepeat();

    int64_t elapsedNs_ = 0;  // since the start, without pauses
    std::function<void(float)> updateCallback_;
    int64_t iteration_ = 0;
    bool finishing_ = false;  // set while the last value is reported
};

}  // namespace KIVO::QOR
