/*
 * Advances an image animation, starting again at index 0 while loops are left, and ends a one-shot
 * run at its last frame.
 */
#include "qor/element/image_animation_element.h"

#include "base/call_if_set.h"

namespace KIVO::QOR {

void ImageAnimationElement::AddEndCallbacks(std::function<void()> callback) {
    if (callback) {
        endCallback_ = std::move(callback);  // replaces the one before
    }
}

void ImageAnimationElement::SetAutoMirrored(bool value) {
    SetAutoMirror(value);
    if (const ElementContainerSharedProps* props = GetSharedProps()) {
        props->ForEachChild([value](Element& frame) { frame.SetAutoMirror(value); });
    }
}

void ImageAnimationElement::NextFrame() {
    const size_t count = GetNumberOfFrames();
    if (count == 0) {
        return;
    }
    size_t next = GetFollowingIndex();
    if (next >= count && HasLoopsLeft()) {
        loopsDone_++;
        next = 0;
    }
    PrepareFrames(next);
    const bool ends = IsOneShot() && next + 1 >= count && !HasLoopsLeft();
    SetFrame(next, /*run=*/!ends);  // keeps the last frame if `next` is beyond it
    if (ends) {
        Stop();
        loopsDone_ = 0;
        // Comes last because the callback may release this animation. The run is already stopped
        // and its loop count cleared, so the callback may also start it again.
        CallIfSet(endCallback_);
    }
}

}  // namespace KIVO::QOR
