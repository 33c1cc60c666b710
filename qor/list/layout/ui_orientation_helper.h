#pragma once

#include <cstdint>
#include <optional>

#include "base/shared_data_pointer.h"
#include "qor/component/layout_axis.h"

namespace KIVO::QOR {

class UIListLayoutManager;

/// A list layout manager and its children as seen along one axis, so that filling and scrolling
/// are written once for both. The start is the left or the top, whatever the layout direction.
///
/// Everything returns 0 once the manager is gone, and for a child that is no item of a list.
class UIOrientationHelper {
public:
    UIOrientationHelper(UIListLayoutManager* manager, LayoutAxis axis);

    UIListLayoutManager* GetListLayoutManager() const { return manager_.Get(); }
    LayoutAxis GetAxis() const { return axis_; }

    // The list, by the specs of its manager. ------------------------------------------------------

    /// The mode of the spec along the axis, and across it.
    uint32_t GetCurrentMode() const;
    uint32_t GetAnotherMode() const;
    int GetStartAfterPadding() const;
    int GetEndAfterPadding() const;
    int GetEndPadding() const;
    int GetEnd() const;
    /// What lies between the paddings.
    int GetTotalSpace() const;

    /// Notes the total space; for the end of a real layout.
    void OnListLayoutComplete() { lastTotalSpace_ = GetTotalSpace(); }
    /// By how much it has grown since; 0 before the first.
    int GetTotalSpaceChange() const;

    // A child, with its adornment insets and its margins. -----------------------------------------

    int GetAdornedStart(const UIComponent* child) const;
    int GetAdornedEnd(const UIComponent* child) const;
    /// Returns how many pixels of the child lie beyond the paddings after a scroll by `scroll`. If
    /// it has the focus, only the focused part counts. An empty child outside counts as 1.
    int GetHiddenLength(UIComponent* child, int scroll = 0) const;
    /// After the list has shrunk: the move, 0 or negative, that keeps as much of the child in view
    /// as before. It never pushes the child's start past the padding.
    int GetPushByEnd(const UIComponent* child) const;
    /// The two edges for any component, and without a manager.
    int GetOuterStart(const UIComponent& child) const;
    int GetOuterEnd(const UIComponent& child) const;
    /// The measured size along the axis, and across it.
    int GetAdornedMeasurement(const UIComponent* child) const;
    int GetAnotherAdornedMeasurement(const UIComponent* child) const;
    // The edges of its bounding box, which has no margins.
    int GetTransformedStartWithAdornment(const UIComponent* child) const;
    int GetTransformedEndWithAdornment(const UIComponent* child) const;

    // Moving children. ----------------------------------------------------------------------------

    void OffsetChildrenView(int delta) const;
    /// Needs no manager.
    void OffsetChildView(UIComponent* child, int delta) const;

private:
    bool IsItem(const UIComponent* child) const;
    int MeasurementAlong(LayoutAxis axis, const UIComponent* child) const;
    RectT<int> BoundingBox(const UIComponent* child) const;

    SharedDataPointer<UIListLayoutManager> manager_;
    LayoutAxis axis_;
    std::optional<int> lastTotalSpace_;
};

}  // namespace KIVO::QOR
