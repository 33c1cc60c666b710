#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "qoranimation/value_animator.h"

namespace KIVO::QOR {

/// Plays other animators, its members, in groups: the members of a group together, and the groups
/// one after the other. One pass through all groups is an iteration. Delay, repeat count and
/// callbacks belong to the whole set, which never runs backwards. Until they are set, the duration
/// and the interpolator type are -1, and the interpolator is null.
///
/// After the delay, Start calls Advance, which starts the first group. When all members of a group
/// have stopped, the group calls Advance again, which starts the next group. After the last group,
/// Advance begins another iteration or ends the set.
///
/// The set does not own its members. A member that is destroyed leaves its groups.
class AnimatorSet : public Animator {
public:
    AnimatorSet();
    /// Calls Stop first.
    ~AnimatorSet() override;

    /// Appends a group. Ignored unless the set is idle. Null entries count as finished. A set that
    /// is this one or contains it is left out, with an error in the log.
    void AddParallelAnimators(const std::vector<Animator*>& animators);
    /// Removes all groups. Ignored unless the set is idle, as it already is in its stop callback.
    void Clear();

    /// Does nothing without a group. Stops a paused set first. A member that already plays when its
    /// group starts is cancelled and started again.
    void Start() override;

    // Stop, Cancel and End also stop, cancel or end the members of the current group. The later
    // groups do not play.
    void Stop() override;
    void Cancel() override;
    void End() override;

    /// Pauses the delay and the current group. No group starts until Resume is called.
    void Pause() override;
    void Resume() override;

    // These settings are passed on to the present members, but not to those that are added later.
    void SetDuration(long ms) override;
    void SetInterpolatorType(int type) override;
    void SetInterpolator(const std::shared_ptr<Interpolator>& interpolator) override;

private:
    class AnimatorParallel;  // a group
    using Operation = void (Animator::*)();

    /// Starts the next group. If that ends at once, goes on to the one after it. After the last
    /// group, begins another iteration or ends the set.
    void Advance();
    void BeginNextIteration();
    /// Calls Advance after `ms`. With 0, calls it at the next frame that moves the animators.
    void AdvanceLater(int64_t ms);
    /// Makes the set idle, applies `operation` to the members of the current group, and calls the
    /// stop callbacks and then `callback`.
    void Halt(Operation operation, const Callback& callback);
    /// Pauses or resumes the delay and the current group. Returns false if a callback has started,
    /// stopped, paused or resumed the set meanwhile.
    bool ApplyToCurrentGroup(Operation operation);

    /// Returns whether `animator` is this set, or a member of it at any depth.
    bool Contains(const Animator& animator) const;
    template <typename Visitor>
    void ForEachMember(const Visitor& visit) const;

    std::vector<std::shared_ptr<AnimatorParallel>> groups_;
    std::shared_ptr<AnimatorParallel> currentGroup_;  // null while no group plays
    size_t nextGroup_ = 0;
    ValueAnimator delayAnimator_;
    int repeatsLeft_ = 0;
    /// Changes with every start and stop. If a function finds another number after a callback, the
    /// callback has stopped or restarted the set, and the function returns.
    uint64_t run_ = 0;
    bool advanceDue_ = false;  // set if Advance was called during a pause; Resume calls it again
    bool destroying_ = false;  // set in the destructor, so that no callback starts the set again
};

}  // namespace KIVO::QOR
