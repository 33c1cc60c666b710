#include "qor/component/input_state.h"

namespace KIVO::QOR {

const InputState& UIComponent::GetInputState() const {
    static const InputState* const DEFAULTS = new InputState();  // also while the process ends
    return input_ != nullptr ? *input_ : *DEFAULTS;
}

InputState& UIComponent::EditInputState() {
    if (input_ == nullptr) {
        input_ = std::make_shared<InputState>();
    }
    return *input_;
}

}  // namespace KIVO::QOR
