/*
 * Answers questions about a list and its children along one axis by picking the matching
 * horizontal or vertical value of the layout manager. The choice is made by `axis_`, either
 * through `Of`, which takes the horizontal value first, or by a branch on `IsVertical`. The edges
 * of the list build on each other: the end less its padding, less the start padding, is the total
 * space. `OnListLayoutComplete` stores that space after a pass, and `GetMoveToStayVisible` relies
 * on the stored value to notice that the list has become shorter.
 */
#include "qor/list/layout/ui_orientation_helper.h"

#include <algorithm>

#include "base/numbers.h"
#include "qor/component/part_to_show.h"
#include "qor/component/ui_component_container.h"
#include "qor/list/layout/ui_list_layout_manager.h"

namespace KIVO::QOR {
namespace {

/// Returns the area of the focused component in the child, or that of the child if the focus is
/// elsewhere. The area is in the coordinates of the list.
RectT<int> GetFocusedArea(UIComponent& child) {
    UIComponent* focused = child.FindFocus();
    // The parent of the child is taken to be the list. Without a parent there is nothing to
    // convert the focused area to, so the child's own rectangle is used.
    UIComponentContainer* list = child.GetParent();
    if (focused == nullptr || list == nullptr) {
        return child.GetRect();
    }
    PartToShow focusedPart(*focused);
    focusedPart.GoUpTo(*list);
    return focusedPart.GetPart();
}

}  // namespace

UIOrientationHelper::UIOrientationHelper(UIListLayoutManager* manager, LayoutAxis axis)
    : manager_(manager), axis_(axis) {}

// The list. ---------------------------------------------------------------------------------------

uint32_t UIOrientationHelper::GetCurrentMode() const {
    return manager_ ? axis_.Of(manager_->GetWidthMode(), manager_->GetHeightMode()) : 0;
}

uint32_t UIOrientationHelper::GetAnotherMode() const {
    // The arguments are swapped compared with `GetCurrentMode`, so a vertical axis yields the
    // width mode.
    return manager_ ? axis_.Of(manager_->GetHeightMode(), manager_->GetWidthMode()) : 0;
}

int UIOrientationHelper::GetStartAfterPadding() const {
    if (!manager_) {
        return 0;
    }
    return axis_.IsVertical() ? manager_->GetPaddingTop() : manager_->GetPaddingLeft();
}

int UIOrientationHelper::GetEndAfterPadding() const {
    return SaturatingSubtract(GetEnd(), GetEndPadding());
}

int UIOrientationHelper::GetEndPadding() const {
    if (!manager_) {
        return 0;
    }
    return axis_.IsVertical() ? manager_->GetPaddingBottom() : manager_->GetPaddingRight();
}

int UIOrientationHelper::GetEnd() const {
    return manager_ ? axis_.Of(manager_->GetWidth(), manager_->GetHeight()) : 0;
}

int UIOrientationHelper::GetTotalSpace() const {
    // Negative if the paddings need more than the length: with a length of 100 and paddings of 60
    // each, the result is 40 - 60 = -20.
    return SaturatingSubtract(GetEndAfterPadding(), GetStartAfterPadding());
}

int UIOrientationHelper::GetTotalSpaceChange() const {
    // Without this check, a missing manager would give a total space of 0 and look like a list
    // that has lost its whole length.
    if (!manager_ || !lastTotalSpace_) {
        return 0;
    }
    return SaturatingSubtract(GetTotalSpace(), *lastTotalSpace_);
}

// A child. ----------------------------------------------------------------------------------------

int UIOrientationHelper::GetAdornedStart(const UIComponent* child) const {
    return IsItem(child) ? GetOuterStart(*child) : 0;
}

int UIOrientationHelper::GetAdornedEnd(const UIComponent* child) const {
    return IsItem(child) ? GetOuterEnd(*child) : 0;
}

int UIOrientationHelper::GetHiddenLength(UIComponent* child, int scroll) const {
    const RectT<int> area = GetFocusedArea(*child);
    // Scrolling forward moves the content towards the start, so `scroll` is subtracted. The 64-bit
    // type keeps extreme scroll values from overflowing.
    const int64_t start = int64_t{axis_.Of(area.x, area.y)} - scroll;
    const int64_t end = start + axis_.Length(area);
    // Adds up what sticks out at both ends. With paddings at 0 and 100, an area from 80 to 130 has
    // 30 pixels outside. One from 150 to 170 gives 70, which the limit below cuts to its length of
    // 20.
    const int64_t outside = std::max<int64_t>(0, GetStartAfterPadding() - start) +
                            std::max<int64_t>(0, end - GetEndAfterPadding());
    // No more than the whole area can be hidden. An empty area that lies outside counts as 1 pixel.
    return static_cast<int>(std::min<int64_t>(outside, std::max(1, axis_.Length(area))));
}

// Compares the part cut off at the end before and after the change, and moves the child by the
// difference. Say the list end went from 1000 to 700 and the child spans 650 to 1050, with a
// measurement of 400. Then 50 pixels were hidden and 350 are now, so it moves by -300. If it had
// only 200 pixels of space to the start, it would move by -200.
int UIOrientationHelper::GetMoveToStayVisible(const UIComponent* child) const {
    const int change = GetTotalSpaceChange();
    if (change >= 0) {  // the list has not become shorter
        return 0;
    }
    const int64_t start = GetAdornedStart(child);
    const int64_t oldEnd = GetAdornedEnd(child);
    // The end edge still comes from the last layout, while the measurement may be newer. Adding it
    // to the start tells where the child would end now.
    const int64_t newEnd = start + GetAdornedMeasurement(child);
    const int64_t listEnd = GetEndAfterPadding();
    // `change` is negative here, so subtracting it gives the larger, earlier end.
    const int64_t oldListEnd = listEnd - change;
    const int64_t previouslyHidden = std::max<int64_t>(0, oldEnd - oldListEnd);
    const int64_t hiddenNow = newEnd - listEnd;
    const int64_t newlyHidden = hiddenNow - previouslyHidden;
    const int64_t spaceToStart = start - GetStartAfterPadding();
    // The inner minimum keeps the start from passing the padding. The outer maximum prevents a
    // move towards the end, for example when the child already starts before the padding.
    return SaturatedInt(-std::max<int64_t>(0, std::min(spaceToStart, newlyHidden)));
}

// Relies only on static functions of the manager and on the child's margins, which is why it works
// without `manager_`. `GetAdornedStart` adds the item check.
int UIOrientationHelper::GetOuterStart(const UIComponent& child) const {
    const int edge = axis_.IsVertical() ? UIListLayoutManager::GetAdornedTop(&child)
                                        : UIListLayoutManager::GetAdornedLeft(&child);
    return SaturatingSubtract(edge, axis_.Margins(child).before);
}

int UIOrientationHelper::GetOuterEnd(const UIComponent& child) const {
    const int edge = axis_.IsVertical() ? UIListLayoutManager::GetAdornedBottom(&child)
                                        : UIListLayoutManager::GetAdornedRight(&child);
    return SaturatingAdd(edge, axis_.Margins(child).after);
}

int UIOrientationHelper::GetAdornedMeasurement(const UIComponent* child) const {
    return GetMeasurementAlong(axis_, child);
}

int UIOrientationHelper::GetAnotherAdornedMeasurement(const UIComponent* child) const {
    return GetMeasurementAlong(axis_.Cross(), child);
}

int UIOrientationHelper::GetTransformedStartWithAdornment(const UIComponent* child) const {
    const RectT<int> box = GetBoundingBox(child);
    return axis_.Of(box.x, box.y);
}

int UIOrientationHelper::GetTransformedEndWithAdornment(const UIComponent* child) const {
    const RectT<int> box = GetBoundingBox(child);
    return axis_.Of(box.Right(), box.Bottom());
}

bool UIOrientationHelper::IsItem(const UIComponent* child) const {
    return manager_ && UIListLayoutManager::GetLayoutConfig(child) != nullptr;
}

// Takes the axis as a parameter so that the same code serves both the list's own axis and the one
// across it.
int UIOrientationHelper::GetMeasurementAlong(LayoutAxis axis, const UIComponent* child) const {
    if (!IsItem(child)) {
        return 0;
    }
    const int size = axis.IsVertical() ? UIListLayoutManager::GetAdornedMeasuredHeight(child)
                                       : UIListLayoutManager::GetAdornedMeasuredWidth(child);
    return SaturatingAdd(size, axis.Margins(*child).Sum());
}

RectT<int> UIOrientationHelper::GetBoundingBox(const UIComponent* child) const {
    RectT<int> box;
    if (manager_) {
        UIListLayoutManager::GetTransformedBoundingBox(child, /*withAdornments=*/true, &box);
    }
    return box;
}

// Moving children. --------------------------------------------------------------------------------

void UIOrientationHelper::OffsetChildrenView(int delta) const {
    if (!manager_) {
        return;
    }
    if (axis_.IsVertical()) {
        manager_->OffsetChildrenVertical(delta);
    } else {
        manager_->OffsetChildrenHorizontal(delta);
    }
}

void UIOrientationHelper::OffsetChildView(UIComponent* child, int delta) const {
    if (child == nullptr) {
        return;
    }
    // The zero keeps the coordinate across the axis unchanged. `SetPosition` gets a whole
    // position, so the offset is added to the current left and top.
    const Vector2<int> offset = axis_.Join(delta, 0);
    child->SetPosition(
        {SaturatingAdd(child->GetLeft(), offset.x), SaturatingAdd(child->GetTop(), offset.y)});
}

}  // namespace KIVO::QOR
