#pragma once

#include <cstddef>
#include <cstdint>

#include "qor/component/layout_axis.h"
#include "qor/component/ui_layout_manager.h"

namespace KIVO::QOR {

/// Puts the children one after another: in a column, or in a row that follows the layout direction.
/// Along that major axis they share the free space by weight; across it, on the minor one, each
/// stands by its alignment. Length is major, breadth is minor.
class UIDirectionalLayoutManager : public UILayoutManager {
    QOR_TYPE(UIDirectionalLayoutManager, UILayoutManager)

public:
    /// The weight that all the free space stands for; 0, also in place of less, for the sum of the
    /// children's. This setter and the next two ask for no layout.
    void SetWeightSum(float sum) { weightSum_ = sum > 0 ? sum : 0; }
    float GetWeightSum() const { return weightSum_; }
    /// Unless the length is given exactly, each child counts as long as the longest, and the
    /// weighted ones become so.
    void SetMeasureWithLargestChildEnabled(bool enabled) { measureWithLargestChild_ = enabled; }
    bool GetMeasureWithLargestChildEnabled() const { return measureWithLargestChild_; }
    /// Whether the children of a row that have a baseline are aligned on it. On at first.
    void SetLayoutBaselined(bool baselined) { baselined_ = baselined; }
    bool IsLayoutBaselined() const { return baselined_; }
    /// Where the run of children stands, and the alignment of those without one. An axis that it
    /// leaves out gets START or TOP.
    void SetGravity(uint64_t gravity);
    uint64_t GetGravity() const { return gravity_; }

    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;
    /// Children behind the stop of the viewport-filled callback are not even asked for.
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// A `last` below `first` means all children.
    void OnLayout(const RectT<int>& rect, size_t first, size_t last) override;
    using UILayoutManager::OnLayout;

    bool IsVerticalScrollable() const override { return IsVertical(); }
    bool IsHorizontalScrollable() const override { return !IsVertical(); }
    /// The length that was last measured, and no breadth.
    Vector2<int> GetRequestedContentSize() const override;
    size_t CalcProbablyIndex(const Vector2<int>& offset, const Vector2<int>& size) const override;

    /// Length to count after the child when measuring.
    virtual int GetNextLocationOffset(UIComponent* /*child*/) { return 0; }
    /// The first measuring of a child. An item of a data container that matches its content is
    /// given no limit.
    virtual void MeasureChildBeforeLayout(UIComponent* child, uint32_t widthSpec, int widthUsed,
                                          uint32_t heightSpec, int heightUsed);

private:
    struct MeasureProps;
    struct MeasureParams;
    /// The most that children of a row reach above their baselines, and below them.
    struct Baselines {
        int maxAscent = -1;
        int maxDescent = -1;
    };

    LayoutAxis GetMajorAxis() const { return LayoutAxis(IsVertical()); }
    bool UsesLargestChild(const MeasureProps& props) const;

    void CalculateLayoutSize(const MeasureProps& props, MeasureParams& params);
    void AddChildLength(UIComponent& child, const MeasureProps& props, MeasureParams& params);
    void RecalculateLayoutSize(const MeasureProps& props, MeasureParams& params, int remaining);
    void ForceUniformBreadth(const MeasureProps& props, size_t count);

    /// Absolute, for both axes.
    uint64_t ExtractGravity(const UIComponent& child) const;
    /// Gives `place` each child that is not hidden, with the origin that it has without baselines.
    template <typename Placer>
    bool WalkRun(const RectT<int>& rect, size_t first, size_t last, const Placer& place);
    int GetBaselineShift(const UIComponent& child, int baseline, const Baselines& baselines) const;

    int totalLength_ = 0;
    float weightSum_ = 0;
    bool measureWithLargestChild_ = false;
    uint64_t gravity_ = DEFAULT_GRAVITY;
    bool baselined_ = true;
};

}  // namespace KIVO::QOR
