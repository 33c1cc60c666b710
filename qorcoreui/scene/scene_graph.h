#pragma once

#include "qorcoreui/scene/object_pool.h"
#include "qorcoreui/scene/play_list.h"
#include "qorcoreui/scene/scene_node.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class PlatformCanvas;
class SceneManager;
class UILayer;

/// A copy of a tree of layers, with a SceneNode for each layer. It can be drawn while the UI thread
/// changes the layers again. Sync copies the changes, and Process draws the nodes with a PlayList.
///
/// Used on the render thread. Any thread may destroy it once it is not drawn any more.
class SceneGraph {
public:
    SceneGraph() = default;
    ~SceneGraph();
    SceneGraph(const SceneGraph&) = delete;
    SceneGraph& operator=(const SceneGraph&) = delete;

    /// Copies what has changed in `layer`, the root, and below it since the last call. Reports to
    /// the manager what has to be repainted. The UI thread has to wait meanwhile.
    void Sync(const UILayer& layer, const SceneManager& manager);
    /// Deletes all nodes, and reports to the manager that their area has to be repainted.
    void Clear(const SceneManager& manager);
    /// Returns the area that the scene draws on, in coordinates of the window.
    RectT<int> GetCoverage() const;
    /// Returns whether the scene is opaque everywhere in `dirty`, in pixels of the output.
    bool HidesAllBelow(const RectT<int>& dirty);
    /// Draws the area `dirty`, in pixels of the output.
    void Process(PlatformCanvas& canvas, const RectT<int>& dirty);

private:
    /// Shared by all scenes. It is never destroyed: the render thread may outlive static objects.
    static ObjectPool<SceneNode>& sceneNodeCache_;

    /// Creates nodes for the layer and all layers below it. Inserts the first into `parent`, unless
    /// that is null: before the child `before`, or at the end if `before` is null.
    SceneNode& CreateSubTree(const UILayer& layer, const SceneManager& manager, SceneNode* parent,
                             SceneNode* before);
    /// Fills `playList_` with the nodes that touch `dirty`. Returns false if there can't be any.
    bool FillPlayList(const SkIRect& dirty);
    /// Copies the changes of the layer and of all layers below it to the node and its children.
    void SyncNode(const UILayer& layer, SceneNode& node, const SceneManager& manager);
    /// Makes the children of `node` match those of the layer: creates, synchronizes and deletes
    /// nodes.
    void SyncChildren(const UILayer& layer, SceneNode& node, const SceneManager& manager);
    /// Deletes the node and all nodes below it. Reports their area to the manager, unless that is
    /// null.
    static void DeleteSubTree(SceneNode* node, const SceneManager* manager);

    SceneNode* root_ = nullptr;
    PlayList playList_;  // a member only to use its memory again
    /// Records the drawings of all nodes, one after the other. Creating a recorder for each node
    /// would take as long as a small drawing.
    CanvasHolder recorder_;
};

}  // namespace KIVO::QOR
