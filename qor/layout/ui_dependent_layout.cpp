#include "qor/layout/ui_dependent_layout.h"

namespace KIVO::QOR {

void UIDependentLayout::RequestLayout() {
    if (UIDependentLayoutManager* manager = FindManager()) {
        manager->SetDirtyHierarchy();
    }
    if (GetLayoutManager() != nullptr) {
        UIComponentContainer::RequestLayout();
    }
}

}  // namespace KIVO::QOR
