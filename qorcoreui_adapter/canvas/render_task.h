#pragma once

#include "base/id.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class CanvasHolder;

/// Draws the content of one layer. The scene graph records the drawing once, and plays the
/// recording in each frame until the task is dirty again.
class RenderTask {
public:
    virtual ~RenderTask() = default;

    virtual void SetWidth(int width);
    virtual void SetHeight(int height);
    /// Returns whether the task also draws when a tree of layers is drawn into a picture, without a
    /// scene graph.
    virtual bool NeedRenderToBitmap() const { return true; }
    /// Returns 1 if the task saves the canvas and clips it for the tasks after it, -1 if the task
    /// restores the canvas, and 0 for all other tasks.
    virtual int GetOpenedClips() const { return 0; }

    void Render(CanvasHolder& holder) { OnRender(holder); }

    void SetDirty() { dirty_ = true; }
    void ResetDirty() { dirty_ = false; }
    bool IsDirty() const { return dirty_; }

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    /// Sets whether an image is cut off at the edges of the task's area. Only RenderTaskImageLayer
    /// reads the flag.
    void SetClipFlag(bool clip) { clip_ = clip; }
    /// Returns whether other layers may play the same recorded items, and leave their alpha in
    /// them. The scene graph then sets this layer's alpha again before each playback.
    bool HasSharedItems() const { return hasSharedItems_; }

    /// Returns the intersection, with its width and height truncated to whole numbers.
    static Rect IntersectRect(const Rect& a, const Rect& b);

protected:
    RenderTask() = default;
    RenderTask(const RenderTask&) = delete;
    RenderTask& operator=(const RenderTask&) = delete;

    virtual void OnRender(CanvasHolder& holder) = 0;

    Rect GetArea() const {
        return Rect(0, 0, static_cast<float>(width_), static_cast<float>(height_));
    }

    ID id_;  // read by no task of the engine, but callers outside may rely on it
    bool dirty_ = true;
    int width_ = 0;
    int height_ = 0;
    bool hasSharedItems_ = false;
    bool clip_ = false;
};

}  // namespace KIVO::QOR
