#pragma once

#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui/scene/scene_manager.h"
#include "testing/output_fixture.h"

namespace KIVO::QOR {

/// A window that shows a tree of layers, without components.
class WindowFixture : public OutputFixture {
protected:
    explicit WindowFixture(int width = SIZE, int height = SIZE) : OutputFixture(width, height) {
        manager_.SetRenderTarget(&Output());
        SetRoot(root_);
        root_.SetRect({0, 0, width, height});
        root_.AddToScene();
    }

    ~WindowFixture() override { StopFrames(); }

    /// Replaces the tree that the next frames show.
    void SetRoot(UILayerGroup& root) {
        shownRoot_ = &root;
        manager_.SetRootLayer(&root);
    }

    UILayerGroup root_;
    UILayerGroup* shownRoot_ = nullptr;
    SceneManager manager_;

private:
    void UpdateScene() override { shownRoot_->Update(); }
    void SyncScene() override { manager_.Sync(); }
    void ProcessScene() override { manager_.Process(); }
};

}  // namespace KIVO::QOR
