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

/// A copy of a tree of layers that can be drawn while the layers change again. Used on the render
/// thread; once it is drawn no more, any thread may destroy it.
class SceneGraph {
public:
    SceneGraph() = default;
    ~SceneGraph();
    SceneGraph(const SceneGraph&) = delete;
    SceneGraph& operator=(const SceneGraph&) = delete;

    /// Takes over what changed since the last call, and reports to the manager what has to be
    /// repainted. The UI thread waits meanwhile.
    void Sync(const UILayer& layer, const SceneManager& manager);
    /// Forgets the layers, and reports where they were.
    void Clear(const SceneManager& manager);
    /// All that the scene draws on, in coordinates of the window.
    RectT<int> GetCoverage() const;
    /// Returns whether nothing below the scene shows through it in `dirty`. Here and in Process,
    /// `dirty` is in pixels of the output.
    bool HidesAllBelow(const RectT<int>& dirty);
    /// Draws what touches `dirty`.
    void Process(PlatformCanvas& canvas, const RectT<int>& dirty);

private:
    /// Shared by all scenes. It is never destroyed: the render thread may outlive static objects.
    static ObjectPool<SceneNode>& sceneNodeCache_;

    /// Below `parent`, unless that is null: before its child `before`, or at the end.
    SceneNode& CreateSubTree(const UILayer& layer, const SceneManager& manager, SceneNode* parent,
                             SceneNode* before);
    /// False when there is nothing to play.
    bool ListNodes(const SkIRect& dirty);
    void SyncNode(const UILayer& layer, SceneNode& node, const SceneManager& manager);
    /// Without a manager nothing is repainted.
    static void DeleteSubTree(SceneNode* node, const SceneManager* manager);

    SceneNode* root_ = nullptr;
    PlayList playList_;      // kept for its memory
    CanvasHolder recorder_;  // for all nodes in turn: a new one costs as much as a small drawing
};

}  // namespace KIVO::QOR
