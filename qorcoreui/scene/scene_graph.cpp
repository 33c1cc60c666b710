#include "qorcoreui/scene/scene_graph.h"

#include <utility>

#include "base/logger.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

namespace KIVO::QOR {

namespace {

constexpr size_t CACHE_LIMIT = 512;
constexpr int PREALLOCATED_NODES = 256;

/// Calls `visit` for all children of the layer that are not removed.
template <typename Visitor>
void ForEachChildNotRemoved(const UILayer& layer, const Visitor& visit) {
    if (!layer.IsGroup()) {
        return;
    }
    const auto& group = static_cast<const UILayerGroup&>(layer);
    for (size_t i = 0; i < group.GetChildrenCount(); ++i) {
        const UILayer& child = *group.GetChildByIndex(i);
        if (!child.IsRemoved()) {
            visit(child);
        }
    }
}

}  // namespace

// Never destroyed, because the render thread may outlive static objects.
ObjectPool<SceneNode>& SceneGraph::sceneNodeCache_ =
    *new ObjectPool<SceneNode>(CACHE_LIMIT, PREALLOCATED_NODES);

SceneGraph::~SceneGraph() {
    DeleteSubTree(root_, /*manager=*/nullptr);
}

void SceneGraph::Sync(const UILayer& layer, const SceneManager& manager) {
    if (root_ != nullptr && root_->IsCopyOf(layer) && !layer.IsRemoved()) {
        SyncNode(layer, *root_, manager);
        return;
    }
    Clear(manager);
    if (!layer.IsRemoved()) {
        root_ = &CreateSubTree(layer, manager, /*parent=*/nullptr, /*before=*/nullptr);
    }
}

void SceneGraph::Clear(const SceneManager& manager) {
    DeleteSubTree(std::exchange(root_, nullptr), &manager);
}

RectT<int> SceneGraph::GetCoverage() const {
    return root_ != nullptr ? root_->GetCoverage() : RectT<int>();
}

SceneNode& SceneGraph::CreateSubTree(const UILayer& layer, const SceneManager& manager,
                                     SceneNode* parent, SceneNode* before) {
    SceneNode& node = *sceneNodeCache_.GetObject();
    if (parent != nullptr) {
        parent->AddChild(node, before);
    }
    node.Update(layer, manager, recorder_);
    ForEachChildNotRemoved(layer, [&](const UILayer& child) {
        CreateSubTree(child, manager, &node, /*before=*/nullptr);
    });
    node.UpdateCoverage();
    return node;
}

void SceneGraph::SyncNode(const UILayer& layer, SceneNode& node, const SceneManager& manager) {
    if (!node.IsCopyOf(layer)) {
        LogError("SceneGraph::SyncNode, layer tree error!!");
        return;
    }
    if (layer.IsClean()) {
        return;  // nothing has changed in the layer or below it
    }
    if (layer.IsDirty()) {  // the layer itself has changed
        node.Update(layer, manager, recorder_);
    }
    SyncChildren(layer, node, manager);
    node.UpdateCoverage();
}

void SceneGraph::SyncChildren(const UILayer& layer, SceneNode& node, const SceneManager& manager) {
    SceneNode* next = node.FirstChild();  // the first node that was not matched with its layer yet
    const auto deleteNext = [&] {
        SceneNode* removed = next;
        next = next->NextSibling();
        DeleteSubTree(removed, &manager);
    };
    ForEachChildNotRemoved(layer, [&](const UILayer& child) {
        // Unless the layer was added since the last Sync, it has a node further on. The nodes
        // before that one belong to layers that were removed, or moved to another place: a move
        // removes a layer and adds it again, so all others keep their order.
        while (next != nullptr && !child.IsAdded() && !next->IsCopyOf(child)) {
            deleteNext();
        }
        if (next != nullptr && next->IsCopyOf(child)) {
            SyncNode(child, *next, manager);
            next = next->NextSibling();
        } else {
            CreateSubTree(child, manager, &node, next);
        }
    });
    while (next != nullptr) {
        deleteNext();
    }
}

void SceneGraph::DeleteSubTree(SceneNode* node, const SceneManager* manager) {
    if (node == nullptr) {
        return;
    }
    while (SceneNode* child = node->FirstChild()) {
        DeleteSubTree(child, manager);
    }
    if (manager != nullptr) {
        node->MergeDirtyWhenDelete(*manager);
    }
    node->Reset();
    if (!node->RemoveFromTree()) {
        LogError("SceneGraph::DeleteSubTree fail");
        return;
    }
    sceneNodeCache_.ReleaseObject(node);
}

bool SceneGraph::FillPlayList(const SkIRect& dirty) {
    if (root_ == nullptr || dirty.isEmpty()) {
        return false;
    }
    playList_.Begin(dirty);
    root_->OnProcess(playList_, {dirty.x(), dirty.y(), dirty.width(), dirty.height()});
    return true;
}

bool SceneGraph::HidesAllBelow(const RectT<int>& dirty) {
    return FillPlayList(SkIRect::MakeXYWH(dirty.x, dirty.y, dirty.width, dirty.height)) &&
           playList_.HidesAllBelow();
}

void SceneGraph::Process(PlatformCanvas& canvas, const RectT<int>& dirty) {
    SkIRect visible = SkIRect::MakeXYWH(dirty.x, dirty.y, dirty.width, dirty.height);
    if (visible.intersect(canvas.GetDeviceClipBounds()) && FillPlayList(visible)) {
        playList_.Play(canvas);
    }
}

}  // namespace KIVO::QOR
