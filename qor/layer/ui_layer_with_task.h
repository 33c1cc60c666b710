#pragma once

#include <memory>
#include <utility>

#include "qorcoreui/layer/ui_layer.h"

namespace KIVO::QOR {

/// A layer that draws with a render task of one kind. The layer keeps the properties: it has a task
/// only while it is in the scene, and a new one each time it comes back.
template <typename Task>
class UILayerWithTask : public UILayer {
protected:
    void BeforeAddToScene() override {
        if (renderTask_ != nullptr) {
            return;
        }
        auto task = std::make_unique<Task>();
        task->SetWidth(GetWidth());
        task->SetHeight(GetHeight());
        FillTask(*task);
        renderTask_ = std::move(task);
    }

    /// Gives the task all that the layer keeps.
    virtual void FillTask(Task& /*task*/) {}

    /// Null outside the scene.
    Task* GetTask() const { return static_cast<Task*>(renderTask_.get()); }

    /// After a property was stored: a layer in the scene is drawn anew.
    void UpdateTask() {
        if (Task* task = GetTask()) {
            FillTask(*task);
            Invalidate();
        }
    }

    /// The setter of most properties.
    template <typename T>
    void Change(T& property, const T& value) {
        if (!(property == value)) {
            property = value;
            UpdateTask();
        }
    }
};

}  // namespace KIVO::QOR
