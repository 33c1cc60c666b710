#pragma once

#include "qorcoreui/scene/scene_graph.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class RenderTarget;
class UILayer;

/// Mirrors one tree of layers and draws it into a render target.
///
/// Sync runs on the render thread while the UI thread waits; from then on Process needs no layer.
class SceneManager {
public:
    SceneManager() = default;
    virtual ~SceneManager() = default;

    /// Stays with the caller. Null shows nothing, from the next Sync on.
    void SetRootLayer(const UILayer* layer) { rootLayer_ = layer; }
    /// Stays with the caller and may be null. Another target gets the whole scene with its first
    /// frame.
    void SetRenderTarget(RenderTarget* target);
    RenderTarget* GetRenderTarget() const { return renderTarget_; }

    /// Takes over what changed in the layers since the last call.
    void Sync();
    /// Returns whether nothing below the scene shows through it in the dirty region of the frame
    /// that has begun.
    bool HidesAllBelow();
    /// Draws the dirty region of that frame.
    void Process();

    /// Has the rectangle of the window repainted with the next frame.
    void MergetDirtyRect(const RectT<int>& rect) const;

private:
    SceneGraph sceneGraph_;
    RenderTarget* renderTarget_ = nullptr;
    const UILayer* rootLayer_ = nullptr;
    bool targetIsNew_ = false;
};

}  // namespace KIVO::QOR
