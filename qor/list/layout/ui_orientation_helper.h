#pragma once

#include <cstdint>
#include <optional>

#include "base/shared_data_pointer.h"
#include "qor/component/layout_axis.h"

namespace KIVO::QOR {

class UIListLayoutManager;

/// Tells where a list and its children begin and end along one axis, so that a layout manager uses
/// the same code for vertical and horizontal lists. The start is the left or the top, also from
/// right to left.
///
/// Unless a function says otherwise, it returns 0 if the manager no longer exists, or if the child
/// is not an item of a list.
class UIOrientationHelper {
public:
    UIOrientationHelper(UIListLayoutManager* manager, LayoutAxis axis);

    UIListLayoutManager* GetListLayoutManager() const { return manager_.Get(); }
    LayoutAxis GetAxis() const { return axis_; }

    // The list. -----------------------------------------------------------------------------------
    //
    // Its size comes from the manager's measure specs.

    /// Returns the mode of the measure spec along the axis.
    uint32_t GetCurrentMode() const;
    /// Returns the mode of the measure spec across the axis.
    uint32_t GetAnotherMode() const;
    int GetStartAfterPadding() const;
    int GetEndAfterPadding() const;
    int GetEndPadding() const;
    /// Returns the coordinate at which the list ends: its length, with its paddings.
    int GetEnd() const;
    /// Returns the length of the list between its paddings.
    int GetTotalSpace() const;

    /// Called at the end of each layout pass, except for a pre-layout. Remembers the total space.
    void OnListLayoutComplete() { lastTotalSpace_ = GetTotalSpace(); }
    /// Returns by how many pixels the total space has grown since the last pass; 0 before the
    /// first.
    int GetTotalSpaceChange() const;

    // A child. ------------------------------------------------------------------------------------
    //
    // Here, "adorned" edges and sizes include the child's adornment insets and also its margins,
    // unlike in UIListLayoutManager.

    int GetAdornedStart(const UIComponent* child) const;
    int GetAdornedEnd(const UIComponent* child) const;
    /// Returns how many pixels of the child, without insets and margins, lie outside the paddings
    /// once the list has scrolled by `scroll`. If the focus is in the child, only the focused
    /// component counts. An empty component counts as 1 pixel. Needs the manager.
    int GetHiddenLength(UIComponent* child, int scroll = 0) const;
    /// Returns how far the child has to move, after the list has become shorter, so that as much of
    /// it is visible as before: 0 or a negative distance. The child's start does not move beyond
    /// the padding.
    int GetMoveToStayVisible(const UIComponent* child) const;
    // The adorned edges of any component. They need neither an item nor a manager.
    int GetOuterStart(const UIComponent& child) const;
    int GetOuterEnd(const UIComponent& child) const;
    /// Returns the measured size along the axis.
    int GetAdornedMeasurement(const UIComponent* child) const;
    /// Returns the measured size across the axis.
    int GetAnotherAdornedMeasurement(const UIComponent* child) const;
    // The edges of the child's bounding box, which includes the insets, but not the margins.
    int GetTransformedStartWithAdornment(const UIComponent* child) const;
    int GetTransformedEndWithAdornment(const UIComponent* child) const;

    // Moving children. ----------------------------------------------------------------------------

    void OffsetChildrenView(int delta) const;
    /// Moves the child also if the manager no longer exists.
    void OffsetChildView(UIComponent* child, int delta) const;

private:
    /// Returns whether the child is an item of a list. False if the manager no longer exists.
    bool IsItem(const UIComponent* child) const;
    int GetMeasurementAlong(LayoutAxis axis, const UIComponent* child) const;
    RectT<int> GetBoundingBox(const UIComponent* child) const;

    SharedDataPointer<UIListLayoutManager> manager_;
    LayoutAxis axis_;
    std::optional<int> lastTotalSpace_;  // unset before the first layout pass
};

}  // namespace KIVO::QOR
