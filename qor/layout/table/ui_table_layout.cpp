#include "qor/layout/table/ui_table_layout.h"

namespace KIVO::QOR {

void UITableLayout::OnChildVisibilityChanged(UIComponent* child, unsigned changedBits,
                                             unsigned /*visibility*/) {
    if ((changedBits & HIDDEN) != 0) {  // an INVISIBLE child takes as much space as a visible one
        InvalidateFor(child);
    }
}

void UITableLayout::InvalidateFor(const UIComponent* child) {
    UITableLayoutManager* manager = FindManager();
    if (child != nullptr && manager != nullptr) {
        manager->Invalidate();
    }
}

}  // namespace KIVO::QOR
