#pragma once

#include <climits>
#include <memory>

namespace KIVO::QOR {

class Interpolator;
class UIListComponent;

/// What a smooth scroller wants of its list next: a scroll over time, or a jump to an item. It is
/// carried out once, after the hook that changed it.
class SmoothAction {
public:
    /// In place of milliseconds: the list works out a duration from the distance.
    static constexpr int UNDEFINED_DURATION = INT_MIN;

    /// Null stands for the list's interpolator. A new action does not count as changed.
    SmoothAction(int dx, int dy, int duration, std::shared_ptr<Interpolator> interpolator);

    void Update(int dx, int dy, int duration, std::shared_ptr<Interpolator> interpolator);
    void SetDx(int dx) { Update(dx, dy_, duration_, interpolator_); }
    void SetDy(int dy) { Update(dx_, dy, duration_, interpolator_); }
    void SetDuration(int duration) { Update(dx_, dy_, duration, interpolator_); }
    void SetInterpolator(std::shared_ptr<Interpolator> interpolator) {
        Update(dx_, dy_, duration_, std::move(interpolator));
    }
    int GetDx() const { return dx_; }
    int GetDy() const { return dy_; }
    int GetDuration() const { return duration_; }
    const std::shared_ptr<Interpolator>& GetInterpolator() const { return interpolator_; }

    /// A jump takes the place of a scroll that is asked for in the same step.
    void JumpTo(int position) { jumpToPosition_ = position; }
    bool IsJumpTarget() const { return jumpToPosition_ >= 0; }

    /// Despite its name, only writes a duration below 1 to the log.
    void Validate() const;
    /// Jumps, or starts the scroll if it was changed since the last run.
    void RunIfNecessary(UIListComponent* list);

private:
    int dx_;
    int dy_;
    int duration_;
    int jumpToPosition_ = -1;
    std::shared_ptr<Interpolator> interpolator_;
    bool changed_ = false;
    int consecutiveUpdates_ = 0;
};

}  // namespace KIVO::QOR
