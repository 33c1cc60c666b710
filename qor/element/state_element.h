#pragma once

#include <memory>
#include <vector>

#include "qor/element/element_container.h"

namespace KIVO::QOR {

/// Shows the first child whose mask matches the component's state. It switches without a fade.
class StateElement : public ElementContainer {
    QOR_TYPE(StateElement, ElementContainer)

public:
    class StateElementSharedProps : public ElementContainerSharedProps {
    public:
        /// A null element shows nothing in that state.
        void AddState(const UIComponentStateMask& mask, Element* element);
        /// The mask of each child, in their order.
        const std::vector<UIComponentStateMask>& GetStateMasks() const { return stateMasks_; }

    protected:
        void CopyFrom(const ElementContainerSharedProps& from) override;
        void OnChildErased(size_t index) override;

    private:
        std::vector<UIComponentStateMask> stateMasks_;
    };

    StateElement();

    /// A stateful element is logged and refused.
    void AddState(const UIComponentStateMask& mask, Element* element);

    int GetType() const override { return TYPE_STATE; }
    bool IsStateful() const override { return true; }
    void UpdateState(UIComponentState state) override;
    /// By the masks; the tint does not count.
    bool HasFocusStateSpecified() const override;
    /// Its own while no child has any.
    RectT<int> GetBounds() const override;

protected:
    explicit StateElement(std::unique_ptr<StateElementSharedProps> props);

    std::unique_ptr<ElementContainerSharedProps> CreateSharedProps() const override;
    /// Children that are added later do not get the direction.
    bool OnLayoutDirectionChanged(int direction) override;

private:
    StateElementSharedProps* GetStateProps() const {
        return static_cast<StateElementSharedProps*>(GetSharedProps());
    }
};

}  // namespace KIVO::QOR
