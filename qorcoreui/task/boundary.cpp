#include "qorcoreui/task/boundary.h"

#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_path.h"

namespace KIVO::QOR {

// Each ClipBoundary saves the canvas, and its caller restores it.

bool RectBoundary::ClipBoundary(CanvasHolder& holder) {
    holder.Save();
    holder.ClipRect(rect_, PlatformCanvas::INTERSECT);
    return true;
}

bool CircleBoundary::ClipBoundary(CanvasHolder& holder) {
    holder.Save();
    const std::unique_ptr<QORPath> path(QORPath::CreateQORPath());
    path->AddCircle({cx_, cy_}, radius_, QORPath::Direction::COUNTER_CLOCKWISE);
    holder.ClipPath(path.get(), PlatformCanvas::INTERSECT);
    return true;
}

bool RoundRectBoundary::ClipBoundary(CanvasHolder& holder) {
    holder.Save();
    const BorderRadius corner{rx_, ry_};
    holder.ClipRRect(rect_, {corner, corner, corner, corner});
    return true;
}

bool PathBoundary::ClipBoundary(CanvasHolder& holder) {
    if (path_ == nullptr) {
        return false;
    }
    holder.Save();
    holder.ClipPath(path_.get(), PlatformCanvas::INTERSECT);
    return true;
}

}  // namespace KIVO::QOR
