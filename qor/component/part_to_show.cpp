#include "qor/component/part_to_show.h"

#include <algorithm>
#include <cstdint>

#include "qor/component/layout_axis.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_focus.h"

namespace KIVO::QOR {

namespace {

RectT<int> Moved(const RectT<int>& rect, const Vector2<int>& offset) {
    return {SaturatingAdd(rect.x, offset.x), SaturatingAdd(rect.y, offset.y), rect.width,
            rect.height};
}

/// Returns the part of `rect` that is in `viewport`, or the whole `rect` if no part is.
RectT<int> Cut(const RectT<int>& rect, const RectT<int>& viewport) {
    const RectT<int> shown = rect.IntersectRect(viewport);
    return shown.IsEmpty() ? rect : shown;
}

}  // namespace

PartToShow::PartToShow(UIComponent& component)
    : PartToShow(component, {0, 0, component.GetWidth(), component.GetHeight()}) {}

PartToShow::PartToShow(UIComponent& component, const RectT<int>& part)
    : inner_(&component), part_(part), around_(part), byKey_(IsKeyMovingFocus(component)) {}

void PartToShow::LeaveContainer() {
    if (!viewport_.IsEmpty()) {
        const RectT<int> viewport = Moved(viewport_, GetMoveDistance());
        const Vector2<int> toCorner = -Vector2<int>(viewport.x, viewport.y);
        around_ = Moved(Cut(around_, viewport), toCorner);
        part_ = Moved(Cut(part_, viewport), toCorner);
    }
    const Vector2<int> content(container_->GetContentLeft(), container_->GetContentTop());
    around_ = Moved(around_, content);
    part_ = Moved(part_, content);
    inner_ = container_;
}

bool PartToShow::GoToParent() {
    if (container_ != nullptr) {
        LeaveContainer();
    }
    container_ = inner_->GetParent();
    if (container_ == nullptr) {
        return false;
    }
    // Convert to the coordinates of the new container's children.
    const Vector2<int> corner(inner_->GetLeft(), inner_->GetTop());
    around_ = Moved(around_, corner);
    part_ = Moved(part_, corner);
    viewport_ = container_->GetViewport(*inner_);
    return true;
}

bool PartToShow::GoUpTo(const UIComponentContainer& container) {
    while (GoToParent()) {
        if (container_ == &container) {
            return true;
        }
    }
    return false;
}

bool PartToShow::GoUpWithoutScrolling(const UIComponentContainer& container) {
    while (container_ != &container && GoToParent()) {
        if (GetMoveDistance() != Vector2<int>()) {
            return false;
        }
    }
    return true;
}

bool PartToShow::GoToRootWithoutScrolling() {
    while (GoToParent()) {
        if (GetMoveDistance() != Vector2<int>()) {
            return false;
        }
    }
    return true;
}

Vector2<int> PartToShow::GetMoveDistance() const {
    if (viewport_.IsEmpty()) {
        return {};
    }
    return {GetMoveDistanceAlong(X_AXIS), GetMoveDistanceAlong(Y_AXIS)};
}

int PartToShow::GetMoveDistanceAlong(LayoutAxis axis) const {
    const int64_t length = axis.Length(viewport_);
    // Show all of the surroundings if they fit, and otherwise only the part.
    const RectT<int>& part = axis.Length(around_) <= length ? around_ : part_;
    // These scrolls align the starts or the ends of the part and the viewport.
    const int64_t toStart = int64_t{axis.Of(part.x, part.y)} - axis.Of(viewport_.x, viewport_.y);
    const int64_t toEnd = toStart + axis.Length(part) - length;
    const bool isTooLarge = axis.Length(part) > length;
    // A key that moves the focus shows a large part from where it is read, unless the part fills
    // the viewport already.
    if (isTooLarge && byKey_) {
        const bool fillsViewport = toStart <= 0 && toEnd >= 0;
        const bool isReadFromRight = axis == X_AXIS && container_->IsLayoutRtl();
        return fillsViewport ? 0 : SaturatedInt(isReadFromRight ? toEnd : toStart);
    }
    // Otherwise, it is enough to show some of a large part.
    const bool isPartlyInView = toStart < length && toEnd > -length;
    if (isTooLarge && isPartlyInView) {
        return 0;
    }
    // 0 if the part is in view, and otherwise the shorter of the two scrolls.
    const auto [least, most] = std::minmax(toStart, toEnd);
    return SaturatedInt(std::clamp<int64_t>(0, least, most));
}

RectT<int> PartToShow::GetRectShownAfterMove() const {
    return Cut(around_, Moved(viewport_, GetMoveDistance()));
}

bool IsMostlyInView(const RectT<int>& view, const RectT<int>& part) {
    const auto areaOf = [](const RectT<int>& rect) { return int64_t{rect.width} * rect.height; };
    return 2 * areaOf(part.IntersectRect(view)) > areaOf(part);
}

int GetDistanceToNextView(LayoutAxis axis, const RectT<int>& view,
                          const std::vector<RectT<int>>& items, bool towardsEnd) {
    const int length = axis.Length(view);
    int distance = length;
    for (const RectT<int>& item : items) {
        const int start = axis.Of(item.x - view.x, item.y - view.y);
        const int end = start + axis.Length(item);
        // The edges of the item, seen in the direction of the scroll. If the far one lies outside
        // the view, the scroll goes only as far as the near one.
        const int near = towardsEnd ? start : length - end;
        const int far = towardsEnd ? end : length - start;
        if (near > 0 && far > length) {
            distance = std::min(distance, near);
        }
    }
    return towardsEnd ? distance : -distance;
}

}  // namespace KIVO::QOR
