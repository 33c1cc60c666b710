#include "qor/animation/animator_set.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qoranimation/interpolator_factory.h"

namespace KIVO::QOR {

namespace {

constexpr int NOT_SET = -1;

bool IsRunningOrPaused(const Animator& animator) {
    return animator.IsRunning() || animator.IsPaused();
}

}  // namespace

/// A group of animators that play together. Each time that they play is a round. A round is over
/// when every member has stopped or been destroyed.
class AnimatorSet::AnimatorParallel : public OnDestroyListener<Animator>,
                                      public std::enable_shared_from_this<AnimatorParallel> {
public:
    void Add(Animator* animator) {
        entries_.push_back({animator, /*isNull=*/animator == nullptr, /*pending=*/nullptr});
        if (animator != nullptr) {
            animator->AddDestroyListener(this);
        }
    }

    /// Returns the animators that still exist.
    std::vector<Animator*> GetMembers() const {
        std::vector<Animator*> members;
        members.reserve(entries_.size());
        for (const Entry& entry : entries_) {
            if (entry.animator) {
                members.push_back(entry.animator.Get());
            }
        }
        return members;
    }

    bool HasMember(const Animator* animator) const {
        return std::ranges::any_of(
            entries_, [animator](const Entry& entry) { return entry.animator == animator; });
    }

    /// Starts a round. Returns true if the round is already over. Otherwise calls `set.Advance` at
    /// its end, unless the set calls Abandon before. The set must call Abandon before it is
    /// destroyed.
    bool Start(AnimatorSet& set) {
        std::erase_if(entries_,
                      [](const Entry& entry) { return !entry.isNull && !entry.animator; });
        if (entries_.empty()) {
            LogDebug(
                "AnimatorSet::AnimatorParallel::Start(), there is no animator in the current "
                "round, end directly");
        }
        const uint64_t round = ++round_;
        // A callback of a member may stop the set or start it again, which changes round_.
        for (size_t i = 0; round == round_ && i < entries_.size(); ++i) {
            StartEntry(i, set);
        }
        if (round != round_) {
            return false;  // the set no longer waits for this round
        }
        waitingSet_ = pendingCount_ > 0 ? &set : nullptr;
        return pendingCount_ == 0;
    }

    /// Ends the round for this group: no further member starts, and the set is not advanced.
    /// Members that play are not stopped.
    void Abandon() {
        ++round_;
        waitingSet_ = nullptr;
        pendingCount_ = 0;
        for (Entry& entry : entries_) {
            entry.pending = nullptr;
        }
    }

    void OnDestroy(const Animator* /*animator*/) override {
        if (pendingCount_ == 0) {
            return;
        }
        // If the animator has several entries, only one of them is pending: the start of each entry
        // cancels the one before.
        const auto destroyed = std::ranges::find_if(
            entries_, [](const Entry& entry) { return entry.pending && !entry.animator; });
        if (destroyed != entries_.end()) {
            Finish(destroyed - entries_.begin());
        }
    }

private:
    struct Entry {
        SharedDataPointer<Animator> animator;
        bool isNull;           // was added as null; kept, so that each round logs it
        StopListener pending;  // set while the round waits for the animator to stop
    };

    void StartEntry(size_t index, const AnimatorSet& set) {
        if (entries_[index].isNull) {
            LogDebug("AnimatorSet: There is a null animator in set.");
        }
        Animator* const member = entries_[index].animator.Get();
        if (member == nullptr) {
            return;
        }
        const uint64_t round = round_;
        if (IsRunningOrPaused(*member)) {
            member->Cancel();
        }
        if (round != round_) {
            return;
        }
        entries_[index].pending = member->AddStopListener([link = weak_from_this(), index] {
            if (const std::shared_ptr<AnimatorParallel> group = link.lock()) {
                group->Finish(index);
            }
        });
        ++pendingCount_;
        member->Start();
        if (round != round_) {
            return;
        }
        if (!IsRunningOrPaused(*member)) {
            Finish(index);  // a set without groups does not start, and calls no stop listener
        } else if (set.IsPaused()) {
            member->Pause();  // a callback has paused the set since the round began
        }
    }

    void Finish(size_t index) {
        if (std::exchange(entries_[index].pending, nullptr) == nullptr) {
            return;
        }
        if (--pendingCount_ == 0 && waitingSet_ != nullptr) {
            std::exchange(waitingSet_, nullptr)->Advance();
        }
    }

    std::vector<Entry> entries_;
    uint64_t round_ = 0;  // changes with each Start and Abandon; callbacks may cause both
    size_t pendingCount_ = 0;
    AnimatorSet* waitingSet_ = nullptr;  // null while members are still being started
};

AnimatorSet::AnimatorSet() {
    duration_ = NOT_SET;
    interpolatorType_ = NOT_SET;
    interpolator_ = nullptr;
    delayAnimator_.SetDuration(0);
    delayAnimator_.SetStopCallback([this] {
        if (!IsIdle()) {  // the delay is over, and Halt has not cut it short
            Advance();
        }
    });
}

AnimatorSet::~AnimatorSet() {
    destroying_ = true;
    AnimatorSet::Stop();
    Clear();
}

// The members. ------------------------------------------------------------------------------------

void AnimatorSet::AddParallelAnimators(const std::vector<Animator*>& animators) {
    if (!IsIdle()) {
        LogDebug("AnimatorSet::AddParallelAnimators failed! AnimatorSet has started.");
        return;
    }
    auto group = std::make_shared<AnimatorParallel>();
    for (Animator* animator : animators) {
        const auto* set = dynamic_cast<const AnimatorSet*>(animator);
        if (set != nullptr && set->Contains(*this)) {
            LogError("AnimatorSet::AddParallelAnimators: a set cannot contain itself.");
        } else {
            group->Add(animator);
        }
    }
    groups_.push_back(std::move(group));
}

void AnimatorSet::Clear() {
    if (!IsIdle()) {
        LogDebug("AnimatorSet::Clear failed! Animatorset has started.");
        return;
    }
    groups_.clear();
}

template <typename Visitor>
void AnimatorSet::ForEachMember(const Visitor& visit) const {
    for (const auto& group : groups_) {
        for (Animator* member : group->GetMembers()) {
            visit(*member);
        }
    }
}

bool AnimatorSet::Contains(const Animator& animator) const {
    std::unordered_set<const Animator*> reached{this};
    std::vector<const AnimatorSet*> unvisited{this};
    while (!unvisited.empty()) {
        const AnimatorSet* next = unvisited.back();
        unvisited.pop_back();
        next->ForEachMember([&](const Animator& member) {
            const auto* set = dynamic_cast<const AnimatorSet*>(&member);
            if (reached.insert(&member).second && set != nullptr) {
                unvisited.push_back(set);
            }
        });
    }
    return reached.contains(&animator);
}

void AnimatorSet::SetDuration(long ms) {
    if (CanConfigure("SetDuration") && ms >= 0) {
        duration_ = ms;
        ForEachMember([ms](Animator& member) { member.SetDuration(ms); });
    }
}

void AnimatorSet::SetInterpolatorType(int type) {
    if (!CanConfigure("SetInterpolatorType")) {
        return;
    }
    if (const auto interpolator = InterpolatorFactory::CreateInterpolate(type)) {
        interpolatorType_ = type;
        interpolator_ = interpolator;
        ForEachMember([type](Animator& member) { member.SetInterpolatorType(type); });
    }
}

void AnimatorSet::SetInterpolator(const std::shared_ptr<Interpolator>& interpolator) {
    if (CanConfigure("SetInterpolator") && interpolator != nullptr) {
        interpolator_ = interpolator;
        ForEachMember([this](Animator& member) { member.SetInterpolator(interpolator_); });
    }
}

// Playing. ----------------------------------------------------------------------------------------

void AnimatorSet::Start() {
    if (running_ || destroying_) {
        return;
    }
    if (paused_) {
        Stop();
        if (!IsIdle()) {  // a callback started it again
            return;
        }
    }
    if (groups_.empty()) {
        LogDebug("AnimatorSet::Start fail! No animators in this set.");
        return;
    }
    running_ = true;
    ++run_;
    nextGroup_ = 0;
    repeatsLeft_ = repeatCount_;
    const uint64_t run = run_;
    CallIfSet(startCallback_);
    if (run != run_) {
        return;
    }
    if (delay_ == 0) {
        Advance();
    } else {
        AdvanceLater(delay_);
    }
}

void AnimatorSet::Advance() {
    const uint64_t run = run_;
    bool iterationBeganHere = false;
    // After a group that ends at once, this loop goes on with the next, without a nested Advance.
    while (run == run_) {
        currentGroup_ = nullptr;
        const bool iterationIsOver = nextGroup_ == groups_.size();
        if (iterationIsOver && repeatsLeft_ == 0) {
            Halt(&Animator::End, endCallback_);
            return;
        }
        if (paused_) {
            advanceDue_ = true;  // Resume goes on from here
            return;
        }
        if (!iterationIsOver) {
            iterationBeganHere |= nextGroup_ == 0;
            const std::shared_ptr<AnimatorParallel> group = groups_[nextGroup_++];
            currentGroup_ = group;
            const bool groupHasEnded = group->Start(*this);
            if (!groupHasEnded) {
                return;
            }
        } else if (iterationBeganHere && repeatsLeft_ == FOREVER) {
            // The whole iteration has ended at once. If the next ones do so too, this loop would
            // never end. So the next one waits for a frame.
            AdvanceLater(0);
            return;
        } else {
            BeginNextIteration();
        }
    }
}

void AnimatorSet::BeginNextIteration() {
    nextGroup_ = 0;
    if (repeatsLeft_ != FOREVER) {
        --repeatsLeft_;
    }
    CallIfSet(repeatCallback_);
}

void AnimatorSet::AdvanceLater(int64_t ms) {
    delayAnimator_.SetDelay(ms);
    delayAnimator_.Start();
    if (paused_) {
        delayAnimator_.Pause();
    }
}

void AnimatorSet::Stop() {
    Halt(&Animator::Stop, nullptr);
}

void AnimatorSet::Cancel() {
    Halt(&Animator::Cancel, cancelCallback_);
}

void AnimatorSet::End() {
    Halt(&Animator::End, endCallback_);
}

void AnimatorSet::Halt(Operation operation, const Callback& callback) {
    if (IsIdle()) {
        return;
    }
    running_ = false;
    paused_ = false;
    advanceDue_ = false;
    ++run_;
    delayAnimator_.Stop();

    if (const std::shared_ptr<AnimatorParallel> group = std::exchange(currentGroup_, nullptr)) {
        group->Abandon();
        for (Animator* member : group->GetMembers()) {
            // A callback may have started the set again, and the member with it.
            if (currentGroup_ == nullptr || !currentGroup_->HasMember(member)) {
                (member->*operation)();
            }
        }
    }
    NotifyStopped();
    CallIfSet(callback);
}

void AnimatorSet::Pause() {
    if (!running_) {
        return;
    }
    paused_ = true;
    running_ = false;
    if (ApplyToCurrentGroup(&Animator::Pause)) {
        CallIfSet(pauseCallback_);
    }
}

void AnimatorSet::Resume() {
    if (!paused_) {
        return;
    }
    running_ = true;
    paused_ = false;
    const uint64_t run = run_;
    if (ApplyToCurrentGroup(&Animator::Resume)) {
        CallIfSet(resumeCallback_);
    }
    if (run == run_ && std::exchange(advanceDue_, false)) {
        Advance();
    }
}

bool AnimatorSet::ApplyToCurrentGroup(Operation operation) {
    (delayAnimator_.*operation)();
    if (currentGroup_ == nullptr) {
        return true;
    }
    const uint64_t run = run_;
    const bool paused = paused_;
    for (Animator* member : currentGroup_->GetMembers()) {
        (member->*operation)();
        if (run != run_ || paused_ != paused) {
            return false;
        }
    }
    return true;
}

}  // namespace KIVO::QOR
