#pragma once

#include <cstddef>
#include <cstdint>

#include "qor/component/layout_axis.h"
#include "qor/component/ui_layout_manager.h"

namespace KIVO::QOR {

/// Places the children one after another: in a column, or in a row that follows the layout
/// direction.
///
/// - Major axis: the axis along which the children follow each other. A size on it is called a
///   length. The children share the free length by their weights.
/// - Minor axis: the other one. A size on it is called a breadth. Each child is placed by its
///   alignment.
class UIDirectionalLayoutManager : public UILayoutManager {
    QOR_TYPE(UIDirectionalLayoutManager, UILayoutManager)

public:
    // UIDirectionalLayout calls these setters, and then requests a layout.

    /// Sets the number by which the weights are divided: a child with the weight 1 gets 1 / `sum`
    /// of the free length. 0, or any smaller value, stands for the sum of the children's weights.
    void SetWeightSum(float sum) { weightSum_ = sum > 0 ? sum : 0; }
    float GetWeightSum() const { return weightSum_; }
    /// If enabled, and the length is not given exactly, each child counts with the length of the
    /// longest one, and the children with a weight get that length.
    void SetMeasureWithLargestChildEnabled(bool enabled) { measureWithLargestChild_ = enabled; }
    bool GetMeasureWithLargestChildEnabled() const { return measureWithLargestChild_; }
    /// Sets whether a row aligns the baselines of its children: see UIDirectionalLayout.
    void SetLayoutBaselined(bool baselined) { baselined_ = baselined; }
    bool IsLayoutBaselined() const { return baselined_; }

    /// Sets where the children as a whole are placed on the major axis, and the alignment of the
    /// children that have none. If `gravity` leaves out an axis, START or TOP is added. Requests a
    /// layout.
    void SetGravity(uint64_t gravity);
    uint64_t GetGravity() const { return gravity_; }

    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;
    /// Once the measured children fill the viewport, asks the callback of SetViewPortFilledCallback
    /// after each child whether to stop. So a data container does not have to create all its items.
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// A `last` below `first` means all children.
    void OnLayout(const RectT<int>& rect, size_t first, size_t last) override;
    using UILayoutManager::OnLayout;

    bool IsVerticalScrollable() const override { return IsVertical(); }
    bool IsHorizontalScrollable() const override { return !IsVertical(); }
    /// Returns the length that was last measured, with 0 as the breadth.
    Vector2<int> GetRequestedContentSize() const override;
    size_t CalcProbablyIndex(const Vector2<int>& offset, const Vector2<int>& size) const override;

    /// Lets a derived class make the layout longer, by the returned length for each child. OnLayout
    /// leaves no gaps between the children, so this space is free at their right or lower end.
    virtual int GetNextLocationOffset(UIComponent* /*child*/) { return 0; }
    /// Measures a child for the first time in a pass. The item of a data container gets no limit on
    /// an axis where its size is MATCH_CONTENT.
    virtual void MeasureChildBeforeLayout(UIComponent* child, uint32_t widthSpec, int widthUsed,
                                          uint32_t heightSpec, int heightUsed);

private:
    struct MeasureProps;
    struct MeasureResults;
    struct Baselines;

    LayoutAxis GetMajorAxis() const { return LayoutAxis(IsVertical()); }
    /// Returns whether SetMeasureWithLargestChildEnabled has an effect in this pass.
    bool UsesLargestChild(const MeasureProps& input) const;

    // The steps of OnMeasure, in their order.

    /// Measures the children with the sizes that they ask for, and adds up their lengths.
    void CalculateLayoutSize(const MeasureProps& input, MeasureResults& results);
    /// Does the work of CalculateLayoutSize for one child.
    void AddChildLength(UIComponent& child, const MeasureProps& input, MeasureResults& results);
    /// Divides `remaining` pixels among the children with a weight, and measures these again.
    void RecalculateLayoutSize(const MeasureProps& input, MeasureResults& results, int remaining);
    /// Gives the first `count` children, if they match the parent, the breadth of the container.
    void ForceUniformBreadth(const MeasureProps& input, size_t count);

    /// Returns the alignment of the child, or else the gravity of the layout. It is absolute: LEFT
    /// and RIGHT replace START and END.
    uint64_t ExtractGravity(const UIComponent& child) const;
    /// Calls `place` for each child in the range that is not hidden, with the position that it has
    /// before baselines are aligned. Returns false if the manager has lost its container.
    template <typename Placer>
    bool PlaceInOrder(const RectT<int>& rect, size_t first, size_t last, const Placer& place);
    int GetBaselineShift(const UIComponent& child, int baseline, const Baselines& baselines) const;

    int totalLength_ = 0;  // of the children as last measured, with their margins
    float weightSum_ = 0;
    bool measureWithLargestChild_ = false;
    uint64_t gravity_ = DEFAULT_GRAVITY;
    bool baselined_ = true;
};

}  // namespace KIVO::QOR
