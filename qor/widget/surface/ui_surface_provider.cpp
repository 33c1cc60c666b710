/*
 * Keeps a transparent layer as large as the component and passes layout, size and position changes
 * on to callbacks. The layer gets its size from OnWidthChanged and OnHeightChanged, while
 * OnSizeChanged serves the callbacks alone.
 */
#include "qor/widget/surface/ui_surface_provider.h"

#include <vector>

#include "base/call_if_set.h"
#include "base/logger.h"

namespace KIVO::QOR {

UISurfaceProvider::UISurfaceProvider() {
    SetClassName("UISurfaceProvider");
    AddLayer(hole_);
}

void UISurfaceProvider::AfterLayout() {
    // Without a callback the flag stays false, so a callback that is set later still gets the next
    // layout.
    if (firstLayoutReported_ || !afterLayoutCallback_) {
        return;
    }
    // Set before the call, so that a layout within the callback does not report again, and an
    // OnRemoveFromWindow within it keeps its effect.
    firstLayoutReported_ = true;
    CallIfSet(afterLayoutCallback_);
}

void UISurfaceProvider::OnSizeChanged(int newWidth, int newHeight, int oldWidth, int oldHeight) {
    if (newWidth != oldWidth) {
        CallIfSet(widthCallback_, newWidth);
    }
    if (newHeight != oldHeight) {
        CallIfSet(heightCallback_, newHeight);
    }
}

void UISurfaceProvider::OnAbsPositionChange() {
    const Vector2<int> location = GetLocationOnScreen();
    CallIfSet(positionCallback_, location.x, location.y);
    if (!absPositionCallback_) {
        return;
    }
    // If the component is rotated, its upper left corner is not that of its bounds, `location`.
    std::vector<Vector2<int>> corners;
    GetAbsPoints(corners);
    if (corners.size() < 4) {
        LogError("UISurfaceProvider OnAbsPositionChange failed to get position");
        return;
    }
    CallIfSet(absPositionCallback_, corners[0].x, corners[0].y);
}

void UISurfaceProvider::OnWidthChanged(int width) {
    UIComponent::OnWidthChanged(width);
    hole_.SetWidth(width);
}

void UISurfaceProvider::OnHeightChanged(int height) {
    UIComponent::OnHeightChanged(height);
    hole_.SetHeight(height);
}

}  // namespace KIVO::QOR
