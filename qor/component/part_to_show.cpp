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
    : inner_(&component),
      part_(part),
      around_(part),
      isKeyMovingFocus_(GetFocusCause(component) == FocusCause::KEY) {}

void PartToShow::LeaveContainer() {
    if (!viewport_.IsEmpty()) {
        const RectT<int> scrolledViewport = Moved(viewport_, GetMoveDistance());
        const Vector2<int> intoViewport = -Vector2<int>(scrolledViewport.x, scrolledViewport.y);
        around_ = Moved(Cut(around_, scrolledViewport), intoViewport);
        part_ = Moved(Cut(part_, scrolledViewport), intoViewport);
    }
    const Vector2<int> intoContainer(container_->GetContentLeft(), container_->GetContentTop());
    around_ = Moved(around_, intoContainer);
    part_ = Moved(part_, intoContainer);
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
    // Show all of the surroundings if they fit, and otherwise only the part.
    const bool surroundingsFit = axis.Length(around_) <= axis.Length(viewport_);
    const RectT<int>& part = surroundingsFit ? around_ : part_;
    const int64_t partStart = axis.Of(part.x, part.y);
    const int64_t partEnd = partStart + axis.Length(part);
    const int64_t viewStart = axis.Of(viewport_.x, viewport_.y);
    const int64_t viewEnd = viewStart + axis.Length(viewport_);
    // These scrolls align the starts or the ends of the part and the viewport.
    const int64_t toStart = partStart - viewStart;
    const int64_t toEnd = partEnd - viewEnd;
    const bool isTooLarge = axis.Length(part) > axis.Length(viewport_);
    // A key that moves the focus shows a large part from where it is read, unless the part fills
    // the viewport already.
    if (isTooLarge && isKeyMovingFocus_) {
        const bool fillsViewport = partStart <= viewStart && partEnd >= viewEnd;
        const bool isReadFromRight = axis == X_AXIS && container_->IsLayoutRtl();
        return fillsViewport ? 0 : SaturatedInt(isReadFromRight ? toEnd : toStart);
    }
    // Otherwise, it is enough to show some of a large part.
    const bool isPartlyInView = partStart < viewEnd && partEnd > viewStart;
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

bool IsScrolledAway(UIComponent& component) {
    for (PartToShow part(component); part.GoToParent();) {
        if (!part.IsInView()) {
            return true;
        }
    }
    return false;
}

}  // namespace KIVO::QOR
