#pragma once

#include <memory>
#include <utility>

#include "qorcoreui/layer/ui_layer.h"

namespace KIVO::QOR {

/// The base class of layers that draw with one kind of render task. The task exists only while the
/// layer is in the scene. The layer stores the properties, and FillTask copies them to the task.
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

    /// Copies the stored properties to the task.
    virtual void FillTask(Task& /*task*/) {}

    /// Returns null outside the scene.
    Task* GetTask() const { return static_cast<Task*>(renderTask_.get()); }

    /// Call this after a property has changed. A layer in the scene is then drawn again.
    void UpdateTask() {
        if (Task* task = GetTask()) {
            FillTask(*task);
            Invalidate();
        }
    }

    /// Sets a property. Calls UpdateTask if that changes the value.
    template <typename T>
    void Change(T& property, const T& value) {
        if (!(property == value)) {
            property = value;
            UpdateTask();
        }
    }
};

}  // namespace KIVO::QOR
