#pragma once

#include <functional>
#include <utility>

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// The root of a screen's content. It fills its parent, and tells when a slide starts on it.
class UIRootContainerView : public UIComponentContainer {
    QOR_TYPE(UIRootContainerView, UIComponentContainer)

public:
    UIRootContainerView();

    void SetOnSlideCallback(std::function<void(UIRootContainerView*)> callback) {
        slideCallback_ = std::move(callback);
    }
    /// The number of a DragMode, NONE at first. Others are ignored.
    void SetSlideRecognizerMode(int mode);
    int GetSlideRecognizerMode() const { return static_cast<int>(GetDragMode()); }

    void HandleScrollStart(const DragInfo& info) override;

private:
    std::function<void(UIRootContainerView*)> slideCallback_;
};

}  // namespace KIVO::QOR
