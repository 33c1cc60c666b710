#include "qor/layout/ui_dependent_layout.h"

namespace KIVO::QOR {

void UIDependentLayout::RequestLayout() {
    if (UIDependentLayoutManager* manager = FindManager()) {
        manager->SetDirtyHierarchy();
    }
    if (GetLayoutManager() != nullptr) {  // it may be of another class
        UIComponentContainer::RequestLayout();
    }
}

}  // namespace KIVO::QOR
