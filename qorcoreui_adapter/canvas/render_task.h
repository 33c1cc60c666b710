#pragma once

#include "base/id.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class CanvasHolder;

/// What a layer shows. The scene graph keeps what a task has drawn until the task is dirty again.
class RenderTask {
public:
    virtual ~RenderTask() = default;

    virtual void SetWidth(int width);
    virtual void SetHeight(int height);
    /// Whether the task is also drawn where a tree of layers is drawn without a scene.
    virtual bool NeedRenderToBitmap() const { return true; }
    /// 1 for a task that saves the canvas and clips it for the tasks after it, -1 for one that
    /// restores it again.
    virtual int GetOpenedClips() const { return 0; }

    void Render(CanvasHolder& holder) { OnRender(holder); }

    void SetDirty() { dirty_ = true; }
    void ResetDirty() { dirty_ = false; }
    bool IsDirty() const { return dirty_; }

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    void SetClipFlag(bool clip) { clip_ = clip; }
    /// Whether the recorded items are shared. Another layer may have left its alpha in them, so set
    /// this layer's before each playback.
    bool HasSharedItems() const { return hasSharedItems_; }

    /// What both cover: the origin keeps its fraction, the size loses it.
    static Rect IntersectRect(const Rect& a, const Rect& b);

protected:
    RenderTask() = default;
    RenderTask(const RenderTask&) = delete;
    RenderTask& operator=(const RenderTask&) = delete;

    virtual void OnRender(CanvasHolder& holder) = 0;

    Rect GetArea() const {
        return Rect(0, 0, static_cast<float>(width_), static_cast<float>(height_));
    }

    ID id_;
    bool dirty_ = true;
    int width_ = 0;
    int height_ = 0;
    bool hasSharedItems_ = false;
    bool clip_ = false;
};

}  // namespace KIVO::QOR
