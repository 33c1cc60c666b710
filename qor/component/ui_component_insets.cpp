#include "base/fire.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void UIComponent::OnComputeInternalInsets(InternalInsetsInfo& info) {
    if (!computeInternalInsetsCallback_) {
        return;
    }
    const SharedDataPointer<UIComponent> self(this);
    Fire(computeInternalInsetsCallback_, info);
    if (self) {
        info = internalInsets_;
    }
}

}  // namespace KIVO::QOR
