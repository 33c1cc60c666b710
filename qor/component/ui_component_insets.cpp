#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void UIComponent::OnComputeInternalInsets(InternalInsetsInfo& info) {
    const auto callback = *computeInternalInsetsCallback_;  // a copy, because it may replace itself
    if (callback) {
        callback(info);  // calls SetInternalInsets
        info = *internalInsets_;
    }
}

}  // namespace KIVO::QOR
