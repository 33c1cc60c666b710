#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "qorcoreui/layer/ui_layer.h"

namespace KIVO::QOR {

/// A layer with children, drawn in their order, or in that of `zOrder` where `sortChildren` is set.
class UILayerGroup : public UILayer {
public:
    UILayerGroup() = default;
    /// Deletes the children that are deleted with their parent, and lets the others go.
    ~UILayerGroup() override;

    bool IsGroup() const override { return true; }

    void AddChild(UILayer& layer) { InsertChild(layer, -1); }
    /// Before the child at `index`, or at the end when there is none. A child of another group is
    /// logged and moved.
    void InsertChild(UILayer& layer, int index);
    /// Despite its name, only removes the child from the group. The caller invalidates the
    /// group. A layer that is no child is ignored.
    void DeleteChild(UILayer& layer);

    /// -1 when the layer is no child.
    int GetChildIndex(const UILayer& layer) const;
    size_t GetChildrenCount() const { return children_.size(); }
    /// Null when there is none.
    UILayer* GetChildByIndex(size_t index) const;
    /// Null when there is none.
    UILayer* GetLastChild() override;

    void SetChildrenDirty() override;
    void SetRenderDirtyRecursive() override;
    void RemoveFromSceneGraph() override;

    /// For the elements that the children show. A state with its top bit set counts as 0.
    void UpdateElementState(uint32_t state);
    /// 0 left to right, 1 right to left.
    void SetElementLayoutDirection(int direction);

    /// For the root: returns whether anything shows the tree. Without it, something may.
    void SetOutputQuery(std::function<bool()> query) { hasOutput_.Edit() = std::move(query); }

    using UILayer::Update;
    /// Once a frame, on the root.
    void Update() { Update(false, nullptr); }
    bool Update(bool force, const RectT<int>* clip) override;

    /// Draws what is visible below the group, with the group's corner at the origin of the canvas,
    /// in the group's own alpha, and without shadows. Neither has to be in a scene. The canvas
    /// keeps its matrix and clip.
    void RenderToCanvas(CanvasHolder* holder);
    void Process(CanvasHolder& holder, const PicturePlace& parent) override;

protected:
    void AfterAddToScene() override;

private:
    /// The elements' listeners may change the children.
    void ForEachElement(const std::function<void(IElement&)>& action);
    void ProcessChildren(CanvasHolder& holder, const PicturePlace& place) const;

    bool HasOutput() const override { return !*hasOutput_ || (*hasOutput_)(); }

    std::vector<UILayer*> children_;
    size_t nextToUpdate_ = 0;  // stays with its child when others come and go during Update
    RarelySet<std::function<bool()>> hasOutput_;
};

}  // namespace KIVO::QOR
