#include "qor/list/layout/focus_direction.h"

#include "qor/list/layout/ui_list_layout_manager.h"

namespace KIVO::QOR {

int GetOrientationFromFocusDirection(const UIListLayoutManager& manager, int direction) {
    constexpr int START = UIListLayoutManager::LayoutState::LAYOUT_START;
    constexpr int END = UIListLayoutManager::LayoutState::LAYOUT_END;
    const bool vertical = manager.GetLayoutOrientation() == UILayoutManager::VERTICAL;
    const bool mirrored = !vertical && manager.GetLayoutDirection() == LAYOUT_DIRECTION_RTL;
    switch (direction) {
        case UIComponent::FOCUS_LEFT:
            return vertical ? NO_SIDE : START;
        case UIComponent::FOCUS_RIGHT:
            return vertical ? NO_SIDE : END;
        case UIComponent::FOCUS_UP:
            return vertical ? START : NO_SIDE;
        case UIComponent::FOCUS_DOWN:
            return vertical ? END : NO_SIDE;
        // The list passes only arrows, also for Tab. For others, NEXT leads to where reading
        // begins, and PREVIOUS to where it ends.
        case UIComponent::FOCUS_NEXT:
            return mirrored ? END : START;
        case UIComponent::FOCUS_PREVIOUS:
            return mirrored ? START : END;
        default:
            return NO_SIDE;
    }
}

}  // namespace KIVO::QOR
