#pragma once

#include "qoranimation/animator.h"

namespace KIVO::QOR {

/// Reports a value that runs from 0 to 1 along the interpolator's curve, once for each frame.
class ValueAnimator : public Animator {
public:
    ~ValueAnimator() override;

    void Start() override;
    void Stop() override;
    void Cancel() override;
    /// The end value is that of a forward run, also in reverse mode.
    void End() override;
    /// The time stands still until Resume.
    void Pause() override;
    void Resume() override;

    /// Receives the interpolated values. Refused while the animator runs.
    void SetUpdateCallback(const std::function<void(float)>& callback);

    /// Reports the value of a share of the time.
    void Update(float fraction);
    /// One step of time. The animator manager calls it.
    void Forward(long long deltaNs);

private:
    /// Reports the value of `fraction`, stops and calls `callback`.
    void Finish(float fraction, const Callback& callback);

    int64_t elapsedNs_ = 0;  // since the start, without pauses
    std::function<void(float)> updateCallback_;
    int64_t iteration_ = 0;
    bool finishing_ = false;  // the last value is being reported
};

}  // namespace KIVO::QOR
