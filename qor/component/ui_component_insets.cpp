#include "base/call_if_set.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void UIComponent::OnComputeInternalInsets(InternalInsetsInfo& info) {
    if (!*computeInternalInsetsCallback_) {
        return;
    }
    // The callback may change the insets with SetInternalInsets.
    CallIfSet(*computeInternalInsetsCallback_, info);
    info = *internalInsets_;
}

}  // namespace KIVO::QOR
