#include "qor/component/input_state.h"

namespace KIVO::QOR {

const InputState& UIComponent::GetInputState() const {
    // Never deleted: it may be read while the process ends.
    static const InputState* const DEFAULTS = new InputState();
    return input_ != nullptr ? *input_ : *DEFAULTS;
}

InputState& UIComponent::EditInputState() {
    if (input_ == nullptr) {
        input_ = std::make_shared<InputState>();
    }
    return *input_;
}

}  // namespace KIVO::QOR
