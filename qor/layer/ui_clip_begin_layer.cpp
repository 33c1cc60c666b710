#include "qor/layer/ui_clip_begin_layer.h"

#include "qor/element/ui_outline.h"
#include "qorcoreui_adapter/paint/qor_path.h"

namespace KIVO::QOR {

UIClipBeginLayer::UIClipBeginLayer() {
    SetClipEnable(false);  // only the outline clips, and not the rectangle of this layer
}

void UIClipBeginLayer::SetClipBegin(const UIOutLine& outline) {
    // An empty outline is neither a rectangle nor a path, so the last boundary stays.
    if (RectT<int> rect; outline.GetRect(rect)) {
        const float radius = outline.GetRadius();
        boundary_ = std::make_shared<RoundRectBoundary>(rect.ToRect(), radius, radius);
    } else if (outline.GetKind() == UIOutLine::PATH) {
        boundary_ = std::make_shared<PathBoundary>(outline.GetPath());
    }
    if (boundary_ != nullptr) {
        UpdateTask();
    }
}

}  // namespace KIVO::QOR
