/*
 * Plays the frames of a container with a timer that is set anew for each frame. SetFrame is the
 * centre: starting, showing again and the end of a frame's duration all lead to it. wantRunning_
 * holds the intention to play and outlasts hiding, while running_ tells whether playing has begun
 * and was not stopped or hidden since. The durations form a list beside the children in the shared
 * properties, so both lists have to change together.
 */
#include "qor/element/frame_animation_element.h"

#include <algorithm>

#include "qor/element/pixel_map_element.h"

namespace KIVO::QOR {
namespace {

/// An animation with more frames than this does not advance. Callers may rely on this limit.
constexpr size_t MAX_FRAMES = 999'999;

/// Returns the pixel-map element that the frame is or wraps, or null if there is none.
PixelMapElement* AsPicture(Element* frame) {
    // A wrapper reports the type of the element inside it, so wrapped pictures pass this test too.
    // Unwrap then gets the picture itself.
    if (frame == nullptr || frame->GetType() != Element::TYPE_PIXEL_MAP) {
        return nullptr;
    }
    return QorDynamicCast<PixelMapElement>(const_cast<Element*>(frame->Unwrap()));
}

}  // namespace

void FrameAnimationElement::FrameAnimationSharedProps::AddFrame(Element* frame, int durationMs) {
    // The duration is stored only if the child was accepted. Otherwise all later durations would
    // belong to the wrong frames.
    if (frame != nullptr && AppendChild(frame)) {
        frameDurations_.push_back(durationMs);
    }
}

int FrameAnimationElement::FrameAnimationSharedProps::GetDuration(size_t index) const {
    return index < frameDurations_.size() ? frameDurations_[index] : 0;
}

void FrameAnimationElement::FrameAnimationSharedProps::CopyFrom(
    const ElementContainerSharedProps& from) {
    ElementContainerSharedProps::CopyFrom(from);
    // Properties of another type have no durations, so only the part of the base class is copied
    // from them.
    if (const auto* frames = dynamic_cast<const FrameAnimationSharedProps*>(&from)) {
        oneShot = frames->oneShot;
        frameDurations_ = frames->frameDurations_;
    }
}

void FrameAnimationElement::FrameAnimationSharedProps::OnChildErased(size_t index) {
    if (index < frameDurations_.size()) {
        frameDurations_.erase(frameDurations_.begin() + static_cast<ptrdiff_t>(index));
    }
}

FrameAnimationElement::FrameAnimationElement()
    : ElementContainer(std::make_unique<FrameAnimationSharedProps>()) {
    frameTimer_.SetCallback([this] { OnFrameTimer(); });
    frameTimer_.RunOnlyWhile([this] { return EndsByItself() || CanBeSeen(); });
}

// GetFrameProps casts without a check, so the properties must have this type. The constructor
// passes them to the base class itself, because an override cannot be reached while the base class
// is being constructed.
std::unique_ptr<ElementContainer::ElementContainerSharedProps>
FrameAnimationElement::CreateSharedProps() const {
    return std::make_unique<FrameAnimationSharedProps>();
}

void FrameAnimationElement::OnChildErased(size_t index) {
    ElementContainer::OnChildErased(index);
    // Keeps the index on the same frame: if frame 1 is erased while frame 3 is current, that frame
    // is now number 2. If the current frame itself is erased, the index stays and means the frame
    // after it.
    if (frameIndex_ > index) {
        frameIndex_--;
    }
}

void FrameAnimationElement::AddFrame(Element* frame, int durationMs) {
    if (FrameAnimationSharedProps* props = GetFrameProps()) {
        props->AddFrame(frame, durationMs);
    }
    if (!running_) {
        SetFrame(0, /*run=*/false);
    }
}

size_t FrameAnimationElement::GetNumberOfFrames() const {
    return GetFrameProps() != nullptr ? GetFrameProps()->GetChildCount() : 0;
}

int FrameAnimationElement::GetDuration(size_t index) const {
    return GetFrameProps() != nullptr ? GetFrameProps()->GetDuration(index) : 0;
}

void FrameAnimationElement::SetOneShot(bool oneShot) {
    if (FrameAnimationSharedProps* props = GetFrameProps()) {
        props->oneShot = oneShot;
    }
}

bool FrameAnimationElement::IsOneShot() const {
    return GetFrameProps() != nullptr && GetFrameProps()->oneShot;
}

bool FrameAnimationElement::SetPreDecodeFrames(int count) {
    if (count < 1 || count > MAX_PRE_DECODE_FRAMES) {
        return false;
    }
    preDecodeFrames_ = count;
    return true;
}

void FrameAnimationElement::Start() {
    wantRunning_ = true;
    if (!running_) {
        // A one-shot animation with a single frame has nothing to wait for, so it shows the frame
        // without a timer.
        const bool hasNextFrame = !IsOneShot() || GetNumberOfFrames() > 1;
        SetFrame(0, /*run=*/hasNextFrame);
    }
}

void FrameAnimationElement::Stop() {
    // Cleared before the check, because a hidden animation is not running but would go on when
    // shown again.
    wantRunning_ = false;
    if (!running_) {
        return;
    }
    frameIndex_ = 0;  // for the next SetVisible; until then, the current frame stays visible
    frameTimer_.Stop();
    running_ = false;
}

void FrameAnimationElement::SetFrame(size_t index, bool run) {
    const size_t count = GetNumberOfFrames();
    if (index >= count) {
        return;
    }
    const bool wasVisible = IsVisible();
    // Has to be set before SelectElement. A listener that calls Stop clears it, and the check
    // below then sees that.
    wantRunning_ = run;
    frameIndex_ = index;
    frameTimer_.Stop();
    SelectElement(index);  // calls listeners, which may stop or hide the animation
    const bool wasHidden = wasVisible && !IsVisible();
    // running_ stays as it is, so a one-shot animation that has reached its last frame still
    // counts as running.
    if (!wantRunning_ || wasHidden) {
        return;
    }
    // The duration is looked up with frameIndex_ rather than `index`, since a listener may have
    // changed the current frame. A negative duration becomes 0.
    running_ = true;
    // With an interval of 0, the timer does not start, and the animation halts at this frame.
    frameTimer_.SetInterval(count > MAX_FRAMES ? 0 : std::max(GetDuration(frameIndex_), 0));
    frameTimer_.Start();
}

void FrameAnimationElement::OnFrameTimer() {
    NextFrame();
    Invalidate();  // SetFrame does so only if another frame is shown
}

size_t FrameAnimationElement::GetFollowingIndex() const {
    // If the current frame was destroyed, the next one has got its index.
    return GetCurrent() != nullptr ? frameIndex_ + 1 : frameIndex_;
}

void FrameAnimationElement::NextFrame() {
    const size_t count = GetNumberOfFrames();
    const bool beginsAgain = GetFollowingIndex() >= count && !IsOneShot();
    const size_t next = beginsAgain ? 0 : GetFollowingIndex();
    // Must come before SetFrame, which moves frameIndex_ away from the frame whose pixels are to
    // be freed.
    PrepareFrames(next);
    // Of three frames, the last has next = 2, and 2 + 1 < 3 is false: a one-shot animation shows
    // it and starts no further timer.
    const bool hasNextFrame = !IsOneShot() || next + 1 < count;
    SetFrame(next, /*run=*/hasNextFrame);
}

void FrameAnimationElement::PrepareFrames(size_t next) {
    const size_t count = GetNumberOfFrames();
    // The last condition also covers an animation without frames, so the remainder below never
    // divides by 0.
    if (!disposeMode_ || preDecodeFrames_ < 1 || IsOneShot() || next >= count) {
        return;
    }
    PixelMapElement* current = AsPicture(GetFrame(frameIndex_));
    // Both frames may lead to the same picture. Its pixels are needed again at once, so they are
    // kept.
    if (current != nullptr && current != AsPicture(GetFrame(next))) {
        current->DisposeBitmap();
    }
    // Goes round at the end: with 5 frames, next = 3 and a count of 3, it decodes the frames 4, 0
    // and 1.
    for (int ahead = 1; ahead <= preDecodeFrames_; ahead++) {
        if (PixelMapElement* picture = AsPicture(GetFrame((next + ahead) % count))) {
            picture->DecodeIfNeeded();
        }
    }
}

bool FrameAnimationElement::SetVisible(bool visible, bool restart) {
    const bool changed = ElementContainer::SetVisible(visible, restart);
    if (!visible) {
        // wantRunning_ is left alone, so that the animation can go on when it is shown again.
        frameTimer_.Stop();
        running_ = false;
    } else if (changed || restart) {
        // The last frame may have been destroyed while it was the current one.
        const bool isPastEnd = !IsOneShot() && !running_ && frameIndex_ >= GetNumberOfFrames();
        // If the last of three frames was erased while hidden, the index 2 is beyond the two that
        // are left, and SetFrame would ignore it. A frame that is shown again gets its full
        // duration.
        SetFrame(restart || isPastEnd ? 0 : frameIndex_, wantRunning_);
    }
    return changed;
}

void FrameAnimationElement::UpdateState(UIComponentState state) {
    if (FrameAnimationSharedProps* props = GetFrameProps()) {
        // Frames that are not shown get the state as well, so they have it when their turn comes.
        props->ForEachChild([state](Element& frame) { frame.UpdateState(state); });
    }
}

}  // namespace KIVO::QOR
