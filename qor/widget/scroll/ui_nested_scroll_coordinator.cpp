/*
 * Turns a scroll position into the height of the header: scrollY_ is the number of pixels taken
 * off fullHeight_. ScrollTo changes both together, and drags, the up key and focus changes go
 * through it. The base ScrollTo is called directly where only the position returns to 0.
 * fullHeight_ has a value only while there is a header, so several methods test it alone.
 */
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "qor/event/mouse_event.h"
#include "qor/event/unified_non_touch_scroller.h"
#include "qor/layout/layout_config_conversion.h"
#include "qor/layout/layout_pass.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"

namespace KIVO::QOR {

UINestedScrollCoordinator::UINestedScrollCoordinator() {
    SetClassName("UINestedScrollCoordinator");
    UpdateDragMode();
}

void UINestedScrollCoordinator::SetOrientation(int orientation) {
    UIDirectionalLayout::SetOrientation(orientation);
    UpdateDragMode();
}

void UINestedScrollCoordinator::UpdateDragMode() {
    const DragMode mode = IsVertical() ? DragMode::VERTICAL : DragMode::HORIZONTAL;
    if (mode != GetDragMode()) {
        SetDragMode(mode);
    }
}

// The header. -------------------------------------------------------------------------------------

void UINestedScrollCoordinator::OnComponentAdded(UIComponent* child) {
    if (header_ != nullptr) {
        return;
    }
    // Later children are ignored while there is a header. After its removal the remaining children
    // are not promoted: the next one added becomes the header.
    header_ = child;
    if (child->IsAttachedToWindow() ||
        UILayoutConfig::IsFixedSize(child->GetLayoutConfig()->height)) {
        fullHeight_ = child->GetHeight();  // otherwise known after the next layout
    }
}

void UINestedScrollCoordinator::OnComponentRemoved(UIComponent* child) {
    if (child != header_) {
        return;
    }
    // Has to come before the resets below, since IsShrunkByScroll reads header_ and fullHeight_.
    if (IsShrunkByScroll()) {
        child->SetHeight(applicationHeight_);  // the child may be added again, here or elsewhere
    }
    header_ = nullptr;
    fullHeight_.reset();
    // The override would return early without a full height. The position must be 0 here, or
    // IsShrunkByScroll would dereference the null header_.
    UIComponent::ScrollTo(0, 0);
}

bool UINestedScrollCoordinator::IsShrunkByScroll() const {
    // Example: a full height of 150 scrolled by 100 gives 50. If the application then sets 180,
    // the values differ and the result is false.
    return scrollY_ != 0 && header_->GetLayoutConfig()->height == *fullHeight_ - scrollY_;
}

void UINestedScrollCoordinator::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    if (header_ != nullptr && IsShrunkByScroll() &&
        header_->GetHeight() < header_->GetMinHeight()) {
        // At 150 of 150, a new minimum of 40 cuts the range to 110, so the header gets 40 pixels.
        // This precedes the base call so that the new height is measured.
        ScrollTo(scrollX_, scrollY_);  // the new minimum height has reduced the range
    }
    UIDirectionalLayout::OnMeasureContent(widthSpec, heightSpec);
}

void UINestedScrollCoordinator::AfterLayout() {
    // A height that the application has set is the new full height.
    if (header_ != nullptr && header_->IsAttachedToWindow() && !IsShrunkByScroll()) {
        // Also runs after a layout at position 0, so fullHeight_ follows a header that is sized by
        // its content.
        fullHeight_ = header_->GetHeight();
        UIComponent::ScrollTo(scrollX_, 0);
    }
    UIDirectionalLayout::AfterLayout();
}

int UINestedScrollCoordinator::ComputeVerticalScrollRange() const {
    // The height of a header with a weight comes from the layout, and not from ScrollTo.
    const bool canShrink = fullHeight_ && !IsHidden(*header_) &&
                           GetConfigOrDefaults<UIDirectionalLayoutConfig>(*header_).weight <= 0;
    // A minimum above the full height, such as 500 against 100, gives 0. A negative range would
    // break the clamp in ScrollTo.
    return canShrink ? std::max(SaturatingSubtract(*fullHeight_, header_->GetMinHeight()), 0) : 0;
}

int UINestedScrollCoordinator::GetScrollContentHeight() const {
    return header_ != nullptr ? header_->GetHeight() : 0;
}

// Scrolling. --------------------------------------------------------------------------------------

void UINestedScrollCoordinator::ScrollTo(int x, int y) {
    if (!fullHeight_) {
        return;
    }
    y = std::clamp(y, 0, ComputeVerticalScrollRange());
    // Saved only if the present height was not written by a scroll. Otherwise a second scroll
    // would store the shrunken pixels and lose a value such as MATCH_CONTENT.
    if (!IsShrunkByScroll()) {
        applicationHeight_ = header_->GetLayoutConfig()->height;
    }
    header_->SetHeight(y == 0 ? applicationHeight_ : *fullHeight_ - y);
    UIComponent::ScrollTo(x, y);
}

bool UINestedScrollCoordinator::CanConsumeScrolling(int /*axis*/, int delta, int& consumedX,
                                                    int& consumedY) {
    consumedX = consumedY = 0;
    if (!fullHeight_) {
        return false;
    }
    const int range = ComputeVerticalScrollRange();
    // The sum is made in 64 bits because a large delta could overflow an int.
    const int64_t target = int64_t{scrollY_} + delta;
    if ((target < 0 && scrollY_ <= 0) || (target > range && scrollY_ >= range)) {
        return false;
    }
    // With a range of 60, position 50 and delta 40, the target 90 is clamped to 60 and consumedY
    // is 10. At position 60, the same delta has already returned false.
    consumedY = SaturatedInt(std::clamp<int64_t>(target, 0, range) - scrollY_);
    return true;
}

void UINestedScrollCoordinator::HandleScrollStart(const DragInfo& info) {
    lastDragPoint_ = TruncToInt(info.startPoint);
}

void UINestedScrollCoordinator::HandleScrollUpdate(const DragInfo& info) {
    const Vector2<int> point = TruncToInt(info.updatePoint);
    // Old point minus new, so a finger moving up shrinks the header. Truncating the points and not
    // the steps keeps fractions from getting lost: 190, 188.5, 187 gives steps of 2 and 1.
    const Vector2<int> step = std::exchange(lastDragPoint_, point) - point;
    const Vector2<int> target = ScrollOf(*this) + step;
    ScrollTo(target.x, target.y);
}

bool UINestedScrollCoordinator::ShouldAcceptCurrentGesture(DragDirection direction) const {
    return direction == DragDirection::UP     ? scrollY_ < ComputeVerticalScrollRange()
           : direction == DragDirection::DOWN ? scrollY_ > 0
                                              : false;
}

bool UINestedScrollCoordinator::OnMouseEvent(const MouseEvent& event) {
    const auto scrollContent = [&] {
        bool scrolled = false;
        ForEachChild([&](UIComponent& child) {
            // Once one view has scrolled, the others are not asked, so a wheel event moves at most
            // one of them.
            scrolled = scrolled || (child.IsShown() && IsInstanceOf<UINestedScrollView>(&child) &&
                                    UnifiedNonTouchScroller::ScrollByWheel(child, event));
        });
        return scrolled;
    };
    const auto scrollHeader = [&] { return UnifiedNonTouchScroller::ScrollByWheel(*this, event); };
    // The order is the same as when the pointer is over the content. Down, the header shrinks
    // first; back up, it grows last.
    const bool back = event.scrollY > 0;
    return back ? scrollContent() || scrollHeader() : scrollHeader() || scrollContent();
}

// Keys. -------------------------------------------------------------------------------------------

UIComponent* UINestedScrollCoordinator::FindFocusableComponent(UIComponent* focused,
                                                               FocusSide side) {
    if (side != FOCUS_UP || scrollY_ == 0 || GetFocusedChild() == header_) {
        return nullptr;
    }
    GetSceneRoot()->Update();  // a key before this one may have scrolled since the last frame
    if (FindNearestFocusableComponent(focused, side) != nullptr) {
        return nullptr;
    }
    // Nothing above can take the focus, so the hidden part of the header is shown first.
    ScrollTo(scrollX_, 0);
    if (focused->IsFocused() || focused->CanTakeFocus()) {
        return focused;
    }
    // `focused` has lost the focus and can't get it back, for example because it was hidden. The
    // key then leads straight into the header.
    std::vector<UIComponent*> focusable;
    if (auto* header = QorDynamicCast<UIComponentContainer>(header_)) {
        header->GetFocusableList(focusable, /*current=*/nullptr);
    }
    return !focusable.empty() ? focusable.back() : nullptr;
}

void UINestedScrollCoordinator::ScrollByFocusChange() {
    UIComponent* focused =
        header_ != nullptr && header_ == GetFocusedChild() ? header_->FindFocus() : nullptr;
    // A component that is only partly cut off counts as hidden too.
    if (focused != nullptr && !IsInTouchMode() &&
        !header_->GetRectOnScreen().Contains(focused->GetRectOnScreen())) {
        ScrollTo(scrollX_, 0);
    }
}

}  // namespace KIVO::QOR
