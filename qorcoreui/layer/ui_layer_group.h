#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "qorcoreui/layer/ui_layer.h"

namespace KIVO::QOR {

/// A layer with children. They are drawn in their order in the group, or in the order of `zOrder`
/// if `sortChildren` is set.
class UILayerGroup : public UILayer {
public:
    UILayerGroup() = default;
    /// Deletes the children with `deletedWithParent`, and removes the others from the group.
    ~UILayerGroup() override;

    bool IsGroup() const override { return true; }

    void AddChild(UILayer& layer) { InsertChild(layer, /*index=*/-1); }
    /// Inserts the layer before the child at `index`, or at the end if there is no such child. If
    /// the layer is still in another group, logs an error, and removes it from there first.
    void InsertChild(UILayer& layer, int index);
    /// Despite its name, only removes the layer from the group. Does nothing if the layer is no
    /// child. The caller has to invalidate the group.
    void DeleteChild(UILayer& layer);

    /// Returns -1 if the layer is no child.
    int GetChildIndex(const UILayer& layer) const;
    size_t GetChildrenCount() const { return children_.size(); }
    /// Returns null if there is no such child.
    UILayer* GetChildByIndex(size_t index) const;
    /// Returns null if the group is empty.
    UILayer* GetLastChild() override;

    void SetChildrenDirty() override;
    void SetRenderDirtyRecursive() override;
    void RemoveFromSceneGraph() override;

    /// Sets the state of the elements that the children show. A state that is negative as an
    /// int32_t counts as 0.
    void UpdateElementState(uint32_t state);
    /// Sets the direction of the elements that the children show: 0 for left to right, 1 for right
    /// to left.
    void SetElementLayoutDirection(int direction);

    /// Call it on the root. `query` returns whether the tree is shown anywhere. Without a query,
    /// the tree counts as shown.
    void SetOutputQuery(std::function<bool()> query) { hasOutput_.Edit() = std::move(query); }

    using UILayer::Update;
    /// Updates the whole tree. Called on the root, once per frame.
    void Update() { Update(/*force=*/false, /*clip=*/nullptr); }
    bool Update(bool force, const RectT<int>* clip) override;

    /// Draws the visible layers below the group, without shadows. The upper left corner of the
    /// group is at the origin of the canvas; the group's own transform and alpha are ignored. The
    /// layers need not be in the scene. Afterwards the canvas has its former matrix and clip again.
    void RenderToCanvas(CanvasHolder* holder);
    void Process(CanvasHolder& holder, const PicturePlace& parent) override;

    /// The name of the owner in a trace, which says how long its layers take to draw. The owner
    /// sets it only while a trace is written.
    RarelySet<std::string> traceName;

protected:
    void AfterAddToScene() override;

private:
    /// Calls `action` for the elements that the children show. `action` may change the children.
    void ForEachElement(const std::function<void(IElement&)>& action);
    void ProcessChildren(CanvasHolder& holder, const PicturePlace& place) const;

    bool HasOutput() const override { return !*hasOutput_ || (*hasOutput_)(); }

    std::vector<UILayer*> children_;
    /// Index of the child that Update visits next. Adjusted when other children are inserted or
    /// removed during Update.
    size_t nextToUpdate_ = 0;
    RarelySet<std::function<bool()>> hasOutput_;
};

}  // namespace KIVO::QOR
