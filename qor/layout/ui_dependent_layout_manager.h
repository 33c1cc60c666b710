#pragma once

#include <cstdint>
#include <unordered_map>

#include "qor/component/layout_axis.h"
#include "qor/component/ui_layout_manager.h"
#include "qor/layout/relation_graph.h"

namespace KIVO::QOR {

/// Finds the four edges of each child from its rules, anchors first, and measures it between them.
class UIDependentLayoutManager : public UILayoutManager {
    QOR_TYPE(UIDependentLayoutManager, UILayoutManager)

public:
    static constexpr int NO_ID = -1;

    /// Moves the children as one block. An axis that it leaves out gets START or TOP.
    void SetGravity(uint64_t gravity);
    uint64_t GetGravity() const { return gravity_; }
    /// Each replaces its own part of the gravity; only with a container.
    void SetHorizontalGravity(uint64_t gravity) {
        SetGravityPart(gravity, GRAVITY_HORIZONTAL_MASK);
    }
    void SetVerticalGravity(uint64_t gravity) { SetGravityPart(gravity, GRAVITY_VERTICAL_MASK); }
    /// The id of the child that the gravity does not move.
    void SetIgnoreGravity(int id);
    int GetIgnoreGravity() const { return ignoreGravity_; }

    /// The children are sorted again before they are next measured.
    void SetDirtyHierarchy() { dirtyHierarchy_ = true; }

    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Between the child's edges. Unlike the base it takes the sizes of the layout's content, not
    /// specs; -1 for one that is unknown.
    void MeasureChild(UIComponent& child, uint32_t myWidth, uint32_t myHeight) override;
    void OnLayout(const RectT<int>& rect) override;
    using UILayoutManager::OnLayout;

private:
    class Measuring;

    void SetGravityPart(uint64_t gravity, uint64_t mask);
    void SortChildren();
    /// The edges in its configuration, or their stand-in. Good until the child is next called.
    Sides& GetEdges(const UIComponent& child);
    void MeasureKeepingEdges(UIComponent& child, const Vector2<uint32_t>& specs);

    RelationGraph::Components sortedHorizontal_;
    RelationGraph::Components sortedVertical_;
    RelationGraph graph_;
    int ignoreGravity_ = NO_ID;
    uint64_t gravity_ = DEFAULT_GRAVITY;
    bool dirtyHierarchy_ = false;
    /// For children that have been given a configuration of another kind.
    std::unordered_map<const UIComponent*, Sides> foreignEdges_;
    bool baselineUsed_ = false;  // for good
};

}  // namespace KIVO::QOR
