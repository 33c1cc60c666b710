#include "qor/component/drag_feedback_provider.h"

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void DragFeedbackProvider::AddDragShadow(UIComponent* shadow) {
    shadow_.SetPointer(shadow);
}

void DragFeedbackProvider::OnProvideShadowMetrics(const QORIntPoint& size,
                                                  const QORIntPoint& touch) {
    // Each step calls out, and may end the shadow.
    if (shadow_) {
        shadow_->SetPosition(touch);
    }
    if (shadow_) {
        shadow_->SetWidth(size.x / 2);
    }
    if (shadow_) {
        shadow_->SetHeight(size.y / 2);
    }
}

}  // namespace KIVO::QOR
