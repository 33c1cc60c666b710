#include "qor/layout/table/ui_table_layout.h"

namespace KIVO::QOR {

void UITableLayout::OnChildVisibilityChanged(UIComponent* child, unsigned changedBits,
                                             unsigned /*visibility*/) {
    if ((changedBits & HIDDEN) != 0) {  // an INVISIBLE child takes as much space as a visible one
        InvalidateCells(child);
    }
}

void UITableLayout::InvalidateCells(const UIComponent* changedChild) {
    UITableLayoutManager* manager = FindManager();
    if (changedChild != nullptr && manager != nullptr) {
        manager->Invalidate();
    }
}

}  // namespace KIVO::QOR
