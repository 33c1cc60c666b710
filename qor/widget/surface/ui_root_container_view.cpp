/*
 * Lays the container out to match its parent, filters drag mode numbers and hands each scroll
 * start to the slide callback.
 */
#include "qor/widget/surface/ui_root_container_view.h"

#include "base/call_if_set.h"

namespace KIVO::QOR {

UIRootContainerView::UIRootContainerView() {
    SetClassName("UIRootContainerView");
    const UILayoutConfig config(MATCH_PARENT, MATCH_PARENT);
    SetLayoutConfig(&config);
}

void UIRootContainerView::SetSlideRecognizerMode(int mode) {
    const auto dragMode = static_cast<DragMode>(mode);
    // The cast itself accepts numbers that match no DragMode, so the range is checked before the
    // mode is set.
    if (dragMode >= DragMode::NONE && dragMode <= DragMode::VERTICAL) {
        SetDragMode(dragMode);
    }
}

void UIRootContainerView::HandleScrollStart(const DragInfo& /*info*/) {
    CallIfSet(slideCallback_, this);
}

}  // namespace KIVO::QOR
