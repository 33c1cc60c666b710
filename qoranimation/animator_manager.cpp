/*
 * Connects the list of animators to the vsync callbacks of the director. A frame goes from
 * OnVsync, which turns timestamps into time steps, through Process to Forward of each animator.
 * The list and the multimap describe the same entries and must change together. The vsync callback
 * lasts from Init until a removal leaves the list empty, so the next start measures time afresh.
 */
#include "qoranimation/animator_manager.h"

#include <vector>

#include "base/logger.h"

namespace KIVO::QOR {
namespace {

constexpr VsyncCallback::CallbackType TYPE = VsyncCallback::CallbackType::ANIMATION;

/// Passes the time since the previous frame to the manager.
class VsyncCallbackForAnimator : public VsyncCallback {
public:
    explicit VsyncCallbackForAnimator(const AnimatorManager& manager) : manager_(manager) {}

    void OnVsync(long long nanoTimestamp) override {
        // The first frame has no predecessor to measure from. It stores its time and requests
        // another frame itself, because Process is not called: with frames at 1000 and 1016, the
        // first advances nothing and the second advances by 16.
        const bool isFirstFrame = timestamp_ == 0;
        if (isFirstFrame) {
            timestamp_ = nanoTimestamp;
            manager_.RequestFrame();
            LogFalseError("AnimatorManager::Process, deltaNano = 0");
            return;
        }
        manager_.Process(nanoTimestamp - timestamp_);
        // The old timestamp is kept, so that no time is counted twice: after frames at 100 and 90,
        // one at 120 advances by 20 and not by 30.
        if (nanoTimestamp <= timestamp_) {
            LogError(
                "VsyncCallbackForAnimator::OnVsync,nanoTimestamp <= timestamp_, "
                "nanoTimestamp=%lld, timestamp_=%lld",
                nanoTimestamp, timestamp_);
            return;
        }
        timestamp_ = nanoTimestamp;
    }

private:
    const AnimatorManager& manager_;
    long long timestamp_ = 0;  // of the previous frame
};

}  // namespace

AnimatorManager& AnimatorManager::GetInstance() {
    // Never destroyed: the destructors of static animators need it while the process ends.
    static AnimatorManager& instance = *new AnimatorManager();
    return instance;
}

void AnimatorManager::AddAnimator(ValueAnimator* animator) {
    if (animator != nullptr) {
        // A list iterator stays valid while other entries come and go, so the map can store it.
        entriesByAnimator_.emplace(animator, animators_.insert(animators_.end(), animator));
    }
}

void AnimatorManager::RemoveAnimator(ValueAnimator* animator) {
    if (animator == nullptr) {
        return;
    }
    if (const auto found = entriesByAnimator_.find(animator); found != entriesByAnimator_.end()) {
        // The list entry goes first, because erasing the map entry destroys the iterator to it.
        animators_.erase(found->second);
        entriesByAnimator_.erase(found);
    }
    StopFramesWhenEmpty();
}

void AnimatorManager::RemoveAllEntriesOf(ValueAnimator* animator) {
    while (entriesByAnimator_.contains(animator)) {
        RemoveAnimator(animator);
    }
}

void AnimatorManager::StopFramesWhenEmpty() {
    if (!animators_.empty() || vsyncCallback_ == nullptr) {
        return;
    }
    // The director is not null here: Init creates the callback only after it has found one.
    director_->UnRegisterVsyncCallback(TYPE, vsyncCallback_);
    vsyncCallback_ = nullptr;
}

void AnimatorManager::Init() {
    if (director_ == nullptr) {
        director_ = QORUIDirector::InstanceForThread();
    }
    if (director_ == nullptr) {
        LogError("AnimatorManager::Init: InstanceForThread fail");
        return;
    }
    if (vsyncCallback_ == nullptr) {
        vsyncCallback_ = std::make_shared<VsyncCallbackForAnimator>(*this);
        director_->RegisterVsyncCallback(TYPE, vsyncCallback_);
    }
    director_->ScheduleDoFrame(/*force=*/false);
}

void AnimatorManager::RequestFrame() const {
    if (director_ != nullptr) {
        director_->ScheduleDoFrame(/*force=*/false);
    }
}

void AnimatorManager::Process(long long deltaNs) const {
    // Comes before the check, so that frames go on after a step that advances nothing.
    RequestFrame();
    if (deltaNs <= 0) {
        LogError("AnimatorManager::Process, deltaNano = %lld", deltaNs);
        return;
    }
    // Weak links: an animator may destroy others that come after it.
    const std::vector<SharedDataPointer<Animator>> animators(animators_.begin(), animators_.end());
    for (const SharedDataPointer<Animator>& animator : animators) {
        // Null if the animator was destroyed since the copy was made. One that was merely stopped
        // earlier in this loop still gets its Forward call.
        if (animator) {
            static_cast<ValueAnimator*>(animator.Get())->Forward(deltaNs);
        }
    }
}

}  // namespace KIVO::QOR
