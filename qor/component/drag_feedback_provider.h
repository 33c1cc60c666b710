#pragma once

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;

using QORIntPoint = Vector2<int>;

/// Names the shadow of a drag and drop: the component that follows the finger. The one of the
/// process is a DelayedRefSingleton.
class DragFeedbackProvider {
public:
    /// May be null. It stays with the caller, and may end at any time.
    void AddDragShadow(UIComponent* shadow);
    UIComponent* GetView() const { return shadow_.Get(); }
    /// Moves the shadow to `touch`, and gives it half of `size`.
    void OnProvideShadowMetrics(const QORIntPoint& size, const QORIntPoint& touch);

private:
    SharedDataPointer<UIComponent> shadow_;
};

}  // namespace KIVO::QOR
