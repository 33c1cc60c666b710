#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "qoranimation/value_animator.h"

namespace KIVO::QOR {

/// Plays other animators: those of a group together, the groups one after the other. Its delay,
/// repeat count and callbacks are those of the whole sequence, which never runs backwards. Duration
/// and interpolator type are -1, and the interpolator is null, until they are set.
///
/// It does not own its members. One that is destroyed leaves its groups.
class AnimatorSet : public Animator {
public:
    AnimatorSet();
    /// Stops first.
    ~AnimatorSet() override;

    /// Appends a group; null entries count as finished. A set that is, or contains, this one is
    /// left out. Only while idle.
    void AddParallelAnimators(const std::vector<Animator*>& animators);
    /// Removes all groups. Only while idle, which it is in its own stop callback.
    void Clear();

    /// Does nothing without a group. A paused set is stopped first; a member that is under way when
    /// its turn comes is cancelled first.
    void Start() override;
    // Stop and End reach the group that is playing. The later groups never play.
    void Stop() override;
    void Cancel() override;
    void End() override;
    /// Holds the delay too. No group starts until Resume.
    void Pause() override;
    void Resume() override;

    // Settings are passed on to the members that there are now.
    void SetDuration(long ms) override;
    void SetInterpolatorType(int type) override;
    void SetInterpolator(const std::shared_ptr<Interpolator>& interpolator) override;

private:
    class AnimatorParallel;
    using Operation = void (Animator::*)();

    /// Starts the next group, and the ones after it for as long as they end at once.
    void Advance();
    /// Advances after `ms`; for 0 when the clock moves next.
    void AdvanceLater(int64_t ms);
    /// Makes the set idle, applies `operation` to the current group, and calls the stop callbacks
    /// and then `callback`.
    void Halt(Operation operation, const Callback& callback);
    /// Pauses or resumes the delay and the current group. Returns false if a callback has started,
    /// stopped, paused or resumed the set meanwhile.
    bool ApplyToCurrentGroup(Operation operation);

    /// Whether it is this set, or a member at any depth.
    bool Contains(const Animator& animator) const;
    template <typename Visitor>
    void ForEachMember(const Visitor& visit) const;

    std::vector<std::shared_ptr<AnimatorParallel>> groups_;
    std::shared_ptr<AnimatorParallel> currentGroup_;  // null while none is under way
    size_t nextGroup_ = 0;
    ValueAnimator delayAnimator_;
    int repeatsLeft_ = 0;
    uint64_t run_ = 0;         // changes with every start and stop
    bool advanceDue_ = false;  // a pause holds the next group back
    bool destroying_ = false;
};

}  // namespace KIVO::QOR
