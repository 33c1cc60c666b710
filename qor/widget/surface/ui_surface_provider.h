#pragma once

#include <functional>
#include <utility>

#include "qor/component/ui_component.h"
#include "qor/layer/ui_transparent_layer.h"

namespace KIVO::QOR {

/// A transparent hole for a surface that the host draws itself. Callbacks report the position and
/// the size of the hole.
class UISurfaceProvider : public UIComponent {
    QOR_TYPE(UISurfaceProvider, UIComponent)

public:
    using SizeCallback = std::function<void(int size)>;
    using PositionCallback = std::function<void(int x, int y)>;

    UISurfaceProvider();

    // The size callbacks report changes. So the first layout in a scene does not call them.
    void SetOnSetWidthCallback(SizeCallback callback) { widthCallback_ = std::move(callback); }
    void SetOnSetHeightCallback(SizeCallback callback) { heightCallback_ = std::move(callback); }
    /// The callback gets the position on the screen when that has changed.
    void SetOnSetPositionCallback(PositionCallback callback) {
        positionCallback_ = std::move(callback);
    }
    /// Like SetOnSetPositionCallback, but for a rotated component the callback gets the position of
    /// its upper left corner, not that of its bounds.
    void SetOnSetAbsPosition(PositionCallback callback) {
        absPositionCallback_ = std::move(callback);
    }
    /// Despite its name, sets a callback that is called only once, after the next layout.
    /// OnRemoveFromWindow lets it be called once more.
    void SetAfterLayoutCallback(std::function<void()> callback) {
        afterLayoutCallback_ = std::move(callback);
    }
    /// Called by the host. The next layout then calls the callback of SetAfterLayoutCallback again.
    void OnRemoveFromWindow() { firstLayoutReported_ = false; }

    void AfterLayout() override;
    void OnSizeChanged(int newWidth, int newHeight, int oldWidth, int oldHeight) override;
    void OnAbsPositionChange() override;
    void OnWidthChanged(int width) override;
    void OnHeightChanged(int height) override;

private:
    SizeCallback widthCallback_;
    SizeCallback heightCallback_;
    PositionCallback positionCallback_;
    PositionCallback absPositionCallback_;
    std::function<void()> afterLayoutCallback_;
    bool firstLayoutReported_ = false;
    UITransparentLayer hole_;
};

}  // namespace KIVO::QOR
