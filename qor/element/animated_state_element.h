#pragma once

#include <memory>
#include <vector>

#include "qor/element/state_element.h"

namespace KIVO::QOR {

/// Shows an element, usually a frame animation, after certain changes of the component's state: the
/// transitions. After any other change it shows nothing. Applies no tint.
class AnimatedStateElement : public StateElement {
    QOR_TYPE(AnimatedStateElement, StateElement)

public:
    class AnimatedStateSharedProps : public StateElementSharedProps {
    public:
        void AddStateTransition(const UIComponentStateMask& from, const UIComponentStateMask& to,
                                Element* animation);
        /// Returns the index of the first transition that matches, or NO_INDEX. The child with the
        /// same index is the element to show.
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
