/*
 * Picks the child to show by the old and the new state of the component. AddStateTransition stores
 * a child and its pair of masks at the same index; UpdateState looks the pair up with lastState_
 * and makes that child current. The transitions belong to the shared properties, which copy and
 * erase them along with the children.
 */
#include "qor/element/animated_state_element.h"

#include "base/logger.h"
#include "qor/element/frame_animation_element.h"

namespace KIVO::QOR {

void AnimatedStateElement::AnimatedStateSharedProps::AddStateTransition(
    const UIComponentStateMask& from, const UIComponentStateMask& to, Element* animation) {
    // A refused child must get no transition, or the later ones would point to the wrong children.
    if (AppendChild(animation)) {
        transitions_.push_back({from, to});
    }
}

size_t AnimatedStateElement::AnimatedStateSharedProps::FindTransition(UIComponentState from,
                                                                      UIComponentState to) const {
    // The order of adding decides: a broad pair added early hides a narrower one added later.
    for (size_t index = 0; index < transitions_.size(); index++) {
        if (transitions_[index].from.Matches(from) && transitions_[index].to.Matches(to)) {
            return index;
        }
    }
    return NO_INDEX;
}

void AnimatedStateElement::AnimatedStateSharedProps::CopyFrom(
    const ElementContainerSharedProps& from) {
    StateElementSharedProps::CopyFrom(from);
    if (const auto* animated = dynamic_cast<const AnimatedStateSharedProps*>(&from)) {
        transitions_ = animated->transitions_;
    }
}

void AnimatedStateElement::AnimatedStateSharedProps::OnChildErased(size_t index) {
    const bool isTransition = index < transitions_.size();
    if (isTransition) {
        // The later transitions move down by one, as their children do, so the indices still
        // agree.
        transitions_.erase(transitions_.begin() + static_cast<ptrdiff_t>(index));
    }
    // The base class logs an error for a child without a state mask. One that AddStateTransition
    // has added needs none.
    const bool hasMask = index < GetStateMasks().size();
    if (hasMask || !isTransition) {
        StateElementSharedProps::OnChildErased(index);
    }
}

AnimatedStateElement::AnimatedStateElement()
    : StateElement(std::make_unique<AnimatedStateSharedProps>()) {}

std::unique_ptr<ElementContainer::ElementContainerSharedProps>
AnimatedStateElement::CreateSharedProps() const {
    return std::make_unique<AnimatedStateSharedProps>();
}

void AnimatedStateElement::AddStateTransition(const UIComponentStateMask& from,
                                              const UIComponentStateMask& to, Element* animation) {
    if (AnimatedStateSharedProps* props = GetAnimatedProps()) {
        props->AddStateTransition(from, to, animation);
    }
}

void AnimatedStateElement::UpdateState(UIComponentState state) {
    if (GetAnimatedProps() == nullptr) {
        return;
    }
    // Stopping comes before the lookup, so the old animation ends even if no transition matches.
    if (auto* playing = QorDynamicCast<FrameAnimationElement>(GetChild(currentIndex_))) {
        playing->Stop();
    }
    const size_t index = GetAnimatedProps()->FindTransition(lastState_, state);
    if (index == NO_INDEX) {
        // The state counts even without a match: after A to B without a transition, a change to C
        // is looked up as B to C.
        lastState_ = state;
        Change(currentIndex_, NO_INDEX);  // shows nothing
        return;
    }
    Element* elementToShow = GetChild(index);
    if (elementToShow == nullptr) {
        LogError("AnimatedStateElement: pAniElement is null");
        Change(currentIndex_, index);  // shows nothing
        return;                        // lastState_ stays, so that the next update tries again
    }

    currentIndex_ = index;
    lastState_ = state;
    if (auto* animation = QorDynamicCast<FrameAnimationElement>(elementToShow)) {
        animation->Stop();  // Start does nothing while the animation runs
        animation->Start();
    }
    // The index was assigned directly, so the redraw is requested here, also when the same element
    // plays again.
    Invalidate();
}

}  // namespace KIVO::QOR
