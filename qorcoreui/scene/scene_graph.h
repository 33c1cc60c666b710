#pragma once

#include "qorcoreui/scene/object_pool.h"
#include "qorcoreui/scene/scene_node.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class PlatformCanvas;
class SceneManager;
class UILayer;

/// A copy of a tree of layers that can be drawn while the layers change again. Used on the render
/// thread.
class SceneGraph {
public:
    SceneGraph() = default;
    ~SceneGraph();
    SceneGraph(const SceneGraph&) = delete;
    SceneGraph& operator=(const SceneGraph&) = delete;

    /// Takes over what changed since the last call, and reports to the manager what has to be
    /// repainted. The UI thread waits meanwhile.
    void Sync(const UILayer& layer, const SceneManager& manager);
    /// Draws what touches `dirty`, in pixels of the output.
    void Process(PlatformCanvas& canvas, const RectT<int>& dirty);

private:
    /// Shared by all scenes. It is never destroyed: the render thread may outlive static objects.
    static ObjectPool<SceneNode>& sceneNodeCache_;

    static SceneNode& CreateSubTree(const UILayer& layer, const SceneManager& manager);
    static void SyncNode(const UILayer& layer, SceneNode& node, const SceneManager& manager);
    /// Without a manager nothing is repainted.
    static void DeleteSubTree(SceneNode* node, const SceneManager* manager);

    SceneNode* root_ = nullptr;
};

}  // namespace KIVO::QOR
