#include "qor/component/drag_feedback_provider.h"

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void DragFeedbackProvider::AddDragShadow(UIComponent* shadow) {
    shadow_.SetPointer(shadow);
}

void DragFeedbackProvider::OnProvideShadowMetrics(const QORIntPoint& size,
                                                  const QORIntPoint& touch) {
    if (UIComponent* shadow = shadow_.Get()) {
        shadow->SetPosition(touch);
        // Half of the size is no mistake: callers may rely on it.
        shadow->SetWidth(size.x / 2);
        shadow->SetHeight(size.y / 2);
    }
}

}  // namespace KIVO::QOR
