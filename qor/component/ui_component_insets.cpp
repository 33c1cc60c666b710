#include "base/fire.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void UIComponent::OnComputeInternalInsets(InternalInsetsInfo& info) {
    if (!*computeInternalInsetsCallback_) {
        return;
    }
    Fire(*computeInternalInsetsCallback_, info);
    info = *internalInsets_;
}

}  // namespace KIVO::QOR
