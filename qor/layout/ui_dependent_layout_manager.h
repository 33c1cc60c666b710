#pragma once

#include <cstdint>
#include <unordered_map>

#include "qor/component/layout_axis.h"
#include "qor/component/ui_layout_manager.h"
#include "qor/layout/relation_graph.h"

namespace KIVO::QOR {

/// Measures and places the children of a dependent layout. A rule ties a child to an edge
/// of the layout, or to a sibling, which is then its anchor.
///
/// 1. After a layout request, OnMeasure sorts the children so that the anchors come first.
/// 2. OnMeasure finds the edges of each child from its rules, and measures the child between them.
/// 3. OnLayout places the children at these edges.
class UIDependentLayoutManager : public UILayoutManager {
    QOR_TYPE(UIDependentLayoutManager, UILayoutManager)

public:
    static constexpr int NO_ID = -1;

    /// Sets where the layout shows its children, which move as one block. If `gravity` leaves out
    /// an axis, START or TOP is added.
    void SetGravity(uint64_t gravity);
    uint64_t GetGravity() const { return gravity_; }
    /// Replaces the horizontal part of the gravity. Does nothing without a container.
    void SetHorizontalGravity(uint64_t gravity) {
        SetGravityPart(gravity, GRAVITY_HORIZONTAL_MASK);
    }
    /// Replaces the vertical part of the gravity. Does nothing without a container.
    void SetVerticalGravity(uint64_t gravity) { SetGravityPart(gravity, GRAVITY_VERTICAL_MASK); }

    /// Sets the id of the child that the gravity does not move, or NO_ID.
    void SetIgnoreGravity(int id);
    int GetIgnoreGravity() const { return ignoreGravity_; }

    /// Has the children sorted again before they are next measured.
    void SetDirtyHierarchy() { dirtyHierarchy_ = true; }

    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Measures the child between its edges. Unlike in the base class, the parameters are no specs,
    /// but the size of the layout's content in pixels. An unknown width or height is -1, converted
    /// to the unsigned type of the base class.
    void MeasureChild(UIComponent& child, uint32_t layoutWidth, uint32_t layoutHeight) override;
    void OnLayout(const RectT<int>& rect) override;
    using UILayoutManager::OnLayout;

private:
    class Measuring;

    void SetGravityPart(uint64_t gravity, uint64_t mask);
    void SortChildren();
    /// Returns the edges in the child's configuration, or those in foreignEdges_. The reference is
    /// valid until a function of the child is called.
    Sides& GetEdges(const UIComponent& child);
    /// Measures the child. It keeps its edges even if a callback gives it a new configuration.
    void MeasureKeepingEdges(UIComponent& child, const Vector2<uint32_t>& specs);

    RelationGraph::Components sortedHorizontal_;
    RelationGraph::Components sortedVertical_;
    RelationGraph graph_;
    int ignoreGravity_ = NO_ID;
    uint64_t gravity_ = DEFAULT_GRAVITY;
    bool dirtyHierarchy_ = false;
    /// The edges of children whose configuration is not a UIDependentLayoutConfig.
    std::unordered_map<const UIComponent*, Sides> foreignEdges_;
    /// Set as soon as a child is aligned to a baseline, and never reset. Measuring then also lays
    /// out the texts, which know their baselines only afterwards.
    bool alignsBaselines_ = false;
};

}  // namespace KIVO::QOR
