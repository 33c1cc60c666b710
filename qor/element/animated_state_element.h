#pragma once

#include <memory>
#include <vector>

#include "qor/element/state_element.h"

namespace KIVO::QOR {

/// Plays a frame animation when the component's state goes from one mask to another, and shows
/// nothing after a change for which it has none. It applies no tint.
class AnimatedStateElement : public StateElement {
    QOR_TYPE(AnimatedStateElement, StateElement)

public:
    class AnimatedStateSharedProps : public StateElementSharedProps {
    public:
        void AddStateTransition(const UIComponentStateMask& from, const UIComponentStateMask& to,
                                Element* animation);
        /// The index of the first that matches, and so of its child; else NO_INDEX.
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

    /// An element that is no frame animation is shown, not started.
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
