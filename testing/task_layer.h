#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui/task/render_task_color_layer.h"

namespace KIVO::QOR::Testing {

/// A layer that draws with a render task of the given kind.
template <typename Task>
class TaskLayer : public UILayer {
public:
    explicit TaskLayer(const RectT<int>& rect, std::function<void(Task&)> prepare = nullptr)
        : prepare_(std::move(prepare)) {
        SetRect(rect);
    }

    /// There is one while the layer is in the scene.
    Task& GetTask() { return static_cast<Task&>(*renderTask_); }

protected:
    void BeforeAddToScene() override {
        if (renderTask_ != nullptr) {
            return;
        }
        auto task = std::make_unique<Task>();
        task->SetWidth(GetWidth());
        task->SetHeight(GetHeight());
        if (prepare_) {
            prepare_(*task);
        }
        renderTask_ = std::move(task);
    }

private:
    std::function<void(Task&)> prepare_;
};

class ColorLayer : public TaskLayer<RenderTaskColorLayer> {
public:
    ColorLayer(const RectT<int>& rect, const Colors::RgbColor& color)
        : TaskLayer(rect, [this](RenderTaskColorLayer& task) { task.SetColor(color_); }),
          color_(color) {}

    void SetColor(const Colors::RgbColor& color) {
        color_ = color;
        GetTask().SetColor(color);
        Invalidate();
    }

private:
    Colors::RgbColor color_;
};

/// A new last child of `group`, in the scene, deleted with the group.
template <typename Layer, typename... Arguments>
Layer& Add(UILayerGroup& group, Arguments&&... arguments) {
    auto* layer = new Layer(std::forward<Arguments>(arguments)...);
    group.AddChild(*layer);
    layer->AddToScene();
    return *layer;
}

}  // namespace KIVO::QOR::Testing
