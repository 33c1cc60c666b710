#pragma once

#include <list>
#include <memory>
#include <unordered_map>

#include "qoranimation/value_animator.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

/// Drives all running value animators from the frames of the UI thread. It asks for frames as long
/// as there is one, paused or not.
class AnimatorManager {
public:
    static AnimatorManager& GetInstance();

    /// An animator that is added twice runs at double speed. Null is ignored.
    void AddAnimator(ValueAnimator* animator);
    /// Removes one entry of the animator. Null is ignored.
    void RemoveAnimator(ValueAnimator* animator);
    void RemoveAllEntriesOf(ValueAnimator* animator);

    /// Begins to follow the frames.
    void Init();
    /// Advances each animator that is listed when the call begins.
    void Process(long long deltaNs) const;

    size_t GetActivatedAnimatorCount() const { return animators_.size(); }

private:
    AnimatorManager() = default;

    void StopFramesWhenEmpty();

    using Entries = std::list<ValueAnimator*>;

    Entries animators_;  // in the order of their starts
    /// A layout transition stops thousands of animators in one frame: none is searched for.
    std::unordered_multimap<ValueAnimator*, Entries::iterator> places_;
    QORUIDirector* director_ = nullptr;
    std::shared_ptr<VsyncCallback> vsyncCallback_;  // null while there is no animator
};

}  // namespace KIVO::QOR
