#include "base/call_if_set.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void UIComponent::OnComputeInternalInsets(InternalInsetsInfo& info) {
    if (!*computeInternalInsetsCallback_) {
        return;
    }
    // The callback can't change `info`. It answers by calling SetInternalInsets. CallIfSet lets it
    // replace itself.
    CallIfSet(*computeInternalInsetsCallback_, info);
    info = *internalInsets_;
}

}  // namespace KIVO::QOR
