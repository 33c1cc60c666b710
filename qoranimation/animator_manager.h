#pragma once

#include <list>
#include <memory>
#include <unordered_map>

#include "qoranimation/value_animator.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

/// Advances all value animators at each frame. UI thread only.
///
/// ValueAnimator::Start adds the animator and calls Init, which registers a vsync callback. The
/// callback calls Process at each frame until the last animator has stopped. A paused animator
/// stays in the list, so frames are requested during a pause too.
class AnimatorManager {
public:
    static AnimatorManager& GetInstance();

    /// Adds an entry for the animator, which advances it once in each frame. ValueAnimator adds
    /// itself once for each run. A second entry would let it run at double speed: callers may rely
    /// on that. Null is ignored.
    void AddAnimator(ValueAnimator* animator);
    /// Removes one entry of the animator. Null is ignored.
    void RemoveAnimator(ValueAnimator* animator);
    void RemoveAllEntriesOf(ValueAnimator* animator);

    /// Despite its name, is called at each start of an animator. Requests the next frame, and
    /// registers for all further ones if the manager has not done so yet.
    void Init();
    void RequestFrame() const;
    /// Requests the next frame. Then advances each animator that was in the list when the call
    /// began. `deltaNs` is the time since the previous frame; 0 and less advance nothing.
    void Process(long long deltaNs) const;

    size_t GetActivatedAnimatorCount() const { return animators_.size(); }

private:
    AnimatorManager() = default;

    void StopFramesWhenEmpty();

    using Entries = std::list<ValueAnimator*>;

    Entries animators_;  // in the order of their starts
    /// The entries of each animator in `animators_`, so that removing one takes no search: a layout
    /// transition stops thousands of animators in one frame.
    std::unordered_multimap<ValueAnimator*, Entries::iterator> entriesByAnimator_;
    QORUIDirector* director_ = nullptr;
    std::shared_ptr<VsyncCallback> vsyncCallback_;  // null while there is no animator
};

}  // namespace KIVO::QOR
