/*
 * Picks the child to show by the component's state. The shared properties hold one mask per child,
 * in the order of the children, so a position in the mask list is also a child index. AddState and
 * OnChildErased keep both lists in step, and UpdateState passes the position of the first match to
 * Change.
 */
#include "qor/element/state_element.h"

#include <algorithm>

#include "base/logger.h"

namespace KIVO::QOR {

void StateElement::StateElementSharedProps::AddState(const UIComponentStateMask& mask,
                                                     Element* element) {
    // Store the mask only if the child was appended, or later masks would belong to the wrong
    // children.
    if (AppendChild(element)) {
        stateMasks_.push_back(mask);
    }
}

void StateElement::StateElementSharedProps::CopyFrom(const ElementContainerSharedProps& from) {
    ElementContainerSharedProps::CopyFrom(from);
    // `from` may belong to another kind of container, which has no masks to copy.
    if (const auto* states = dynamic_cast<const StateElementSharedProps*>(&from)) {
        stateMasks_ = states->stateMasks_;
    }
}

void StateElement::StateElementSharedProps::OnChildErased(size_t index) {
    if (index >= stateMasks_.size()) {
        LogError("State list and element list mismatch!");
        return;
    }
    stateMasks_.erase(stateMasks_.begin() + static_cast<ptrdiff_t>(index));
}

StateElement::StateElement() : StateElement(std::make_unique<StateElementSharedProps>()) {}

StateElement::StateElement(std::unique_ptr<StateElementSharedProps> props)
    : ElementContainer(std::move(props)) {}

std::unique_ptr<ElementContainer::ElementContainerSharedProps> StateElement::CreateSharedProps()
    const {
    // GetStateProps casts to this type without a check.
    return std::make_unique<StateElementSharedProps>();
}

void StateElement::AddState(const UIComponentStateMask& mask, Element* element) {
    // Null passes, as it stands for showing nothing. Another StateElement is refused, since its
    // IsStateful returns true.
    if (element != nullptr && element->IsStateful()) {
        LogError("Can't add stateful element to StateElement");
        return;
    }
    if (StateElementSharedProps* props = GetStateProps()) {
        props->AddState(mask, element);
    }
}

void StateElement::UpdateState(UIComponentState state) {
    ElementContainer::UpdateState(state);
    if (GetStateProps() == nullptr) {
        return;
    }
    const std::vector<UIComponentStateMask>& masks = GetStateProps()->GetStateMasks();
    // If the masks require STATE_PRESSED and then nothing, pressed and focused (0x4002) gives 0,
    // and focused alone (0x2) gives 1.
    const auto match = std::find_if(masks.begin(), masks.end(),
                                    [state](const auto& mask) { return mask.Matches(state); });
    Change(currentIndex_,
           match == masks.end() ? NO_INDEX : static_cast<size_t>(match - masks.begin()));
}

bool StateElement::HasFocusStateSpecified() const {
    // A mask that excludes STATE_FOCUSED counts too, as gaining the focus can end its match.
    return GetStateProps() != nullptr &&
           std::ranges::any_of(GetStateProps()->GetStateMasks(),
                               [](const auto& mask) { return mask.DependsOn(STATE_FOCUSED); });
}

RectT<int> StateElement::GetBounds() const {
    const RectT<int> childrenBounds = ElementContainer::GetBounds();
    return childrenBounds == DEFAULT_BOUNDS_RECT ? bounds_ : childrenBounds;
}

bool StateElement::OnLayoutDirectionChanged(int direction) {
    return SetLayoutDirectionOfChildren(direction);
}

}  // namespace KIVO::QOR
