#pragma once

#include <memory>
#include <vector>

#include "qor/element/state_element.h"

namespace KIVO::QOR {

/// Shows an element, usually a frame animation, after the component's state has changed from one
/// mask to another: a transition. Shows nothing after a change that has no transition. Applies no
/// tint.
class AnimatedStateElement : public StateElement {
    QOR_TYPE(AnimatedStateElement, StateElement)

public:
    class AnimatedStateSharedProps : public StateElementSharedProps {
    public:
        void AddStateTransition(const UIComponentStateMask& from, const UIComponentStateMask& to,
                                Element* animation);
        /// Returns the index of the first transition that matches, which is also the index of its
        /// child. Returns NO_INDEX if none matches.
        size_t FindTransition(UIComponentState from, UIComponentState to) const;

    protected:
        void CopyFrom(const ElementContainerSharedProps& from) override;
        void OnChildErased(size_t index) override;

    private:
        struct Transition {
            UIComponentStateMask from;
            UIComponentStateMask to;
        };

        std::vector<Transition> transitions_;
    };

    AnimatedStateElement();

    /// Adds the element to show after a change from a state that matches `from` to one that matches
    /// `to`. A FrameAnimationElement is also started.
    void AddStateTransition(const UIComponentStateMask& from, const UIComponentStateMask& to,
                            Element* animation);
    void UpdateState(UIComponentState state) override;

protected:
    std::unique_ptr<ElementContainerSharedProps> CreateSharedProps() const override;

private:
    AnimatedStateSharedProps* GetAnimatedProps() const {
        return static_cast<AnimatedStateSharedProps*>(GetSharedProps());
    }

    UIComponentState lastState_ = 0;
};

}  // namespace KIVO::QOR
