#pragma once

#include <climits>
#include <memory>

namespace KIVO::QOR {

class Interpolator;
class UIListComponent;

/// What a UISmoothScroller requests from its list: a scroll over time, or a jump to an item. The
/// hooks of the scroller set it. After each hook, the scroller calls RunIfNecessary.
class SmoothAction {
public:
    /// Stands for a duration that the list computes from the distance.
    static constexpr int UNDEFINED_DURATION = INT_MIN;

    /// `duration` is in milliseconds. A null interpolator stands for that of the list. The action
    /// requests nothing until it is updated.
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

    /// Requests a jump to the item. If the same hook also requests a scroll, only the jump is run.
    void JumpTo(int position) { jumpToPosition_ = position; }
    /// Despite its name, returns whether a jump is requested.
    bool IsJumpTarget() const { return jumpToPosition_ >= 0; }

    /// Despite its name, only writes a duration below 1 to the log.
    void Validate() const;
    /// Runs the jump, if one is requested. Otherwise starts the scroll, if it has been updated
    /// since the last call.
    void RunIfNecessary(UIListComponent* list);

private:
    int dx_;
    int dy_;
    int duration_;
    int jumpToPosition_ = -1;
    std::shared_ptr<Interpolator> interpolator_;
    bool changed_ = false;        // set from an update until the next RunIfNecessary
    int consecutiveUpdates_ = 0;  // how many RunIfNecessary in a row found an update; logged
};

}  // namespace KIVO::QOR
