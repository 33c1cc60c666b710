#pragma once

#include "qorcoreui/scene/scene_graph.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class RenderTarget;
class UILayer;

/// Draws one tree of layers into a render target. In each frame, the render thread calls Sync,
/// which copies the changed layers while the UI thread waits. Then it calls Process, which draws
/// the copy while the UI thread may change the layers again.
class SceneManager {
public:
    SceneManager() = default;
    virtual ~SceneManager() = default;

    /// Sets the root of the tree, which the caller owns. Null shows nothing. The next Sync applies
    /// this.
    void SetRootLayer(const UILayer* layer) { rootLayer_ = layer; }
    /// Sets the target, which the caller owns. It may be null. The first frame in a new target
    /// repaints the whole scene.
    void SetRenderTarget(RenderTarget* target);
    RenderTarget* GetRenderTarget() const { return renderTarget_; }

    /// Copies what has changed in the layers since the last call.
    void Sync();
    /// Returns whether the scene is opaque everywhere in the area that the current frame draws.
    bool HidesAllBelow();
    /// Draws the area that has changed since the last frame.
    void Process();

    /// Adds `rect`, in coordinates of the window, to the area that the next frame repaints.
    void MergetDirtyRect(const RectT<int>& rect) const;

private:
    SceneGraph sceneGraph_;
    RenderTarget* renderTarget_ = nullptr;
    const UILayer* rootLayer_ = nullptr;
    bool targetIsNew_ = false;
};

}  // namespace KIVO::QOR
