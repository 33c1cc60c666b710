#pragma once

#include <functional>

#include "qor/element/frame_animation_element.h"

namespace KIVO::QOR {

/// A frame animation that repeats its frames a given number of times, and then keeps the last one.
/// Only with IsOneShot does it end there, and call the end callback.
///
/// It has no type id of its own, so QorDynamicCast only recognizes it as a FrameAnimationElement.
class ImageAnimationElement : public FrameAnimationElement {
public:
    /// Sets how often the frames play again after the first time. A negative count repeats them
    /// forever.
    void SetLoopedCount(int count) { loopedCount_ = count; }
    int GetLoopedCount() const { return loopedCount_; }
    /// Returns whether the animation was started and has not ended, also while it is hidden.
    bool IsAnimationRunning() const { return wantRunning_; }
    /// Despite its name, replaces the end callback. An empty function is ignored.
    void AddEndCallbacks(std::function<void()> callback);

    /// Sets the mirror flag of the animation and of every frame.
    void SetAutoMirrored(bool value);
    bool GetAutoMirrored() const { return GetElementProps()->GetAutoMirror(); }

protected:
    void NextFrame() override;
    bool EndsByItself() const override { return IsOneShot() && loopedCount_ >= 0; }

private:
    bool HasLoopsLeft() const { return loopedCount_ < 0 || loopsDone_ < loopedCount_; }

    int loopedCount_ = 0;
    int64_t loopsDone_ = 0;  // the loops played after the first time
    std::function<void()> endCallback_;
};

}  // namespace KIVO::QOR
