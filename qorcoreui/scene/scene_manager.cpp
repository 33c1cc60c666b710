/*
 * Feeds layer changes into the scene graph and plays it into the render target. Sync hands this
 * object to the graph, whose nodes report changed areas through MergetDirtyRect. The target
 * collects these, and Process draws the graph once for each dirty part.
 */
#include "qorcoreui/scene/scene_manager.h"

#include <algorithm>

#include "base/logger.h"
#include "qorcoreui/layer/ui_layer.h"
#include "qorcoreui/scene/render_target.h"

namespace KIVO::QOR {

void SceneManager::SetRenderTarget(RenderTarget* target) {
    if (target != renderTarget_) {
        renderTarget_ = target;
        targetIsNew_ = true;
    }
}

void SceneManager::Sync() {
    if (rootLayer_ == nullptr) {
        LogError("SceneManager::Sync no layer tree");
        sceneGraph_.Clear(*this);
        return;
    }
    sceneGraph_.Sync(*rootLayer_, *this);
    // Before a target has its surface, it ignores dirty rectangles.
    if (targetIsNew_ && renderTarget_ != nullptr && renderTarget_->GetSurfaceWidth() > 0) {
        // Cleared only here, so a target without a surface still gets its full repaint in a later
        // Sync.
        targetIsNew_ = false;
        MergetDirtyRect(sceneGraph_.GetCoverage());
    }
}

bool SceneManager::HidesAllBelow() {
    // False without a target, but true if the target has no dirty parts.
    return renderTarget_ != nullptr &&
           std::ranges::all_of(renderTarget_->GetScreenDirtyParts(), [&](const RectT<int>& part) {
               return sceneGraph_.HidesAllBelow(part);
           });
}

void SceneManager::Process() {
    if (renderTarget_ == nullptr) {
        LogError("SceneManager::Process no RenderTarget");
        return;
    }
    PlatformCanvas* canvas = renderTarget_->GetCanvas();
    if (canvas == nullptr) {
        LogError("SceneManager::Process no canvas");
        return;
    }
    for (const RectT<int>& part : renderTarget_->GetScreenDirtyParts()) {
        sceneGraph_.Process(*canvas, part);
    }
}

void SceneManager::MergetDirtyRect(const RectT<int>& rect) const {
    // Without a target, Sync still updates the graph and the rectangles are dropped; the next
    // target gets the whole coverage.
    if (renderTarget_ != nullptr) {
        renderTarget_->MergeDirty(rect);
    }
}

}  // namespace KIVO::QOR
