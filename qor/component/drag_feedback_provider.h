#pragma once

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;

using QORIntPoint = Vector2<int>;

/// Holds the shadow of a drag and drop: the component that follows the finger. The engine uses the
/// one that `DelayedRefSingleton<DragFeedbackProvider>::GetInstance()` returns.
class DragFeedbackProvider {
public:
    /// Despite its name, replaces the shadow. Null removes it. The caller keeps owning the shadow,
    /// and may destroy it at any time.
    void AddDragShadow(UIComponent* shadow);
    /// Returns the shadow, or null.
    UIComponent* GetView() const { return shadow_.Get(); }
    /// Moves the shadow to `touch`. Sets its width and height to half of `size`: callers may rely
    /// on that.
    void OnProvideShadowMetrics(const QORIntPoint& size, const QORIntPoint& touch);

private:
    SharedDataPointer<UIComponent> shadow_;
};

}  // namespace KIVO::QOR
