#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui/task/render_task_clip_begin_layer.h"
#include "qorcoreui/task/render_task_color_layer.h"
#include "qorcoreui/task/render_task_restore_layer.h"
#include "qorcoreui/task/render_task_shadow_layer.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/op_item.h"

namespace KIVO::QOR::Testing {

/// A layer that draws with a render task of the given kind. `prepare` is called with each new task.
template <typename Task>
class TaskLayer : public UILayer {
public:
    explicit TaskLayer(const RectT<int>& rect, std::function<void(Task&)> prepare = nullptr)
        : prepare_(std::move(prepare)) {
        SetRect(rect);
    }

    /// Call this only while the layer is in the scene: it has no task before and after.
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
        if (renderTask_ != nullptr) {
            GetTask().SetColor(color);
            Invalidate();
        }
    }

private:
    Colors::RgbColor color_;
};

/// A layer that shows nothing, and stores the clip bounds of the canvas on which it is drawn.
class ClipRecordingLayer : public UILayer {
public:
    explicit ClipRecordingLayer(const RectT<int>& rect) { SetRect(rect); }

    SkIRect lastClipBounds = SkIRect::MakeEmpty();

private:
    struct Item : OpItem {
        explicit Item(SkIRect& clipBounds) : OpItem(DRAW), clipBounds(clipBounds) {}
        void Processing(PlatformCanvas& canvas) const override {
            clipBounds = canvas.GetDeviceClipBounds();
        }
        SkIRect& clipBounds;
    };
    struct Task : RenderTask {
        explicit Task(SkIRect& clipBounds) : clipBounds(clipBounds) {}
        void OnRender(CanvasHolder& holder) override { holder.CheckAndAddOp(new Item(clipBounds)); }
        SkIRect& clipBounds;
    };

    void BeforeAddToScene() override { renderTask_ = std::make_unique<Task>(lastClipBounds); }
};

/// Records a rectangle into `list`, as a component does.
inline void RecordRect(DrawCmdList& list, const Rect& rect, SkColor color) {
    CanvasHolder holder;
    holder.SetDrawCmdList(list);
    QORPaint paint;
    paint.SetColor(color);
    holder.DrawRect(rect, paint);
}

/// A square that casts a shadow around it.
class ShadowLayer : public TaskLayer<RenderTaskShadowLayer> {
public:
    static constexpr int REACH = 20;  // how far the shadow spreads at most, in pixels

    explicit ShadowLayer(const RectT<int>& rect)
        : TaskLayer(rect, [rect](RenderTaskShadowLayer& task) {
              const std::unique_ptr<QORPath> path(QORPath::CreateQORPath());
              path->AddRect(RectT<int>(0, 0, rect.width, rect.height).ToRect(),
                            QORPath::Direction::CLOCKWISE);
              PlatformCanvas::ShadowInfo info;
              info.elevation = 20;
              info.translationZ = 10;
              info.ambientAlpha = 255;
              info.spotAlpha = 0;
              task.SetProperties(path, info);
          }) {
        SetClipEnable(false);
    }
    RectT<int> GetDirtyRect() const override {
        const RectT<int> rect = TaskLayer::GetDirtyRect();
        return {rect.x - REACH, rect.y - REACH, rect.width + 2 * REACH, rect.height + 2 * REACH};
    }
};

/// Clips the layers that follow in its group, up to the next RestoreLayer.
class ClipBeginLayer : public TaskLayer<RenderTaskClipBeginLayer> {
public:
    ClipBeginLayer(const RectT<int>& rect, std::shared_ptr<Boundary> boundary)
        : TaskLayer(rect, [boundary](auto& task) { task.SetBoundary(boundary); }) {
        SetClipEnable(false);
    }
};
using RestoreLayer = TaskLayer<RenderTaskRestoreLayer>;

/// Appends a new layer to `group` and adds it to the scene. The group will delete it.
template <typename Layer, typename... Arguments>
Layer& Add(UILayerGroup& group, Arguments&&... arguments) {
    auto* layer = new Layer(std::forward<Arguments>(arguments)...);
    group.AddChild(*layer);
    layer->AddToScene();
    return *layer;
}

}  // namespace KIVO::QOR::Testing
