#pragma once

#include <functional>
#include <utility>

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// A container for the content of a whole screen. It fills its parent, and reports when a finger
/// starts to drag on it.
class UIRootContainerView : public UIComponentContainer {
    QOR_TYPE(UIRootContainerView, UIComponentContainer)

public:
    UIRootContainerView();

    void SetOnSlideCallback(std::function<void(UIRootContainerView*)> callback) {
        slideCallback_ = std::move(callback);
    }
    /// Sets the directions in which drags are reported. `mode` is the number of a DragMode, by
    /// default NONE. Other numbers are ignored.
    void SetSlideRecognizerMode(int mode);
    int GetSlideRecognizerMode() const { return static_cast<int>(GetDragMode()); }

    void HandleScrollStart(const DragInfo& info) override;

private:
    std::function<void(UIRootContainerView*)> slideCallback_;
};

}  // namespace KIVO::QOR
