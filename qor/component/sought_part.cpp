#include "qor/component/sought_part.h"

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

/// Returns the part of `rect` that is in `window`, or the whole `rect` if no part is.
RectT<int> Cut(const RectT<int>& rect, const RectT<int>& window) {
    const RectT<int> shown = rect.IntersectRect(window);
    return shown.IsEmpty() ? rect : shown;
}

}  // namespace

SoughtPart::SoughtPart(UIComponent& component)
    : SoughtPart(component, {0, 0, component.GetWidth(), component.GetHeight()}) {}

SoughtPart::SoughtPart(UIComponent& component, const RectT<int>& part)
    : inner_(&component), part_(part), around_(part), byKey_(IsKeyMovingFocus(component)) {}

bool SoughtPart::GoToParent() {
    // 1. Assume that the present container has scrolled, and convert from the coordinates of its
    //    children to its own. What it does not show is cut off.
    if (container_ != nullptr) {
        if (!window_.IsEmpty()) {
            const RectT<int> window = Moved(window_, GetMoveDistance());
            const Vector2<int> toCorner = -Vector2<int>(window.x, window.y);
            around_ = Moved(Cut(around_, window), toCorner);
            part_ = Moved(Cut(part_, window), toCorner);
        }
        const Vector2<int> content(container_->GetContentLeft(), container_->GetContentTop());
        around_ = Moved(around_, content);
        part_ = Moved(part_, content);
        inner_ = container_;
    }

    // 2. Go to the parent, and convert to the coordinates of its children.
    container_ = inner_->GetParent();
    if (container_ == nullptr) {
        return false;
    }
    const Vector2<int> corner(inner_->GetLeft(), inner_->GetTop());
    around_ = Moved(around_, corner);
    part_ = Moved(part_, corner);
    window_ = container_->GetViewport(*inner_);
    return true;
}

bool SoughtPart::GoUpTo(const UIComponentContainer& container) {
    while (GoToParent()) {
        if (container_ == &container) {
            return true;
        }
    }
    return false;
}

bool SoughtPart::GoUpWithoutScrolling(const UIComponentContainer* container) {
    while (GoToParent()) {
        if (GetMoveDistance() != Vector2<int>()) {
            return false;
        }
        if (container_ == container) {
            break;
        }
    }
    return true;
}

Vector2<int> SoughtPart::GetMoveDistance() const {
    if (window_.IsEmpty()) {
        return {};
    }
    const auto getDistance = [this](LayoutAxis axis) {
        const int64_t length = axis.Length(window_);
        const RectT<int>& part = axis.Length(around_) <= length ? around_ : part_;
        // These scrolls align the starts or the ends of the part and the viewport.
        const int64_t toStart = int64_t{axis.Of(part.x, part.y)} - axis.Of(window_.x, window_.y);
        const int64_t toEnd = toStart + axis.Length(part) - length;
        if (axis.Length(part) > length) {
            const bool fillsViewport = toStart <= 0 && toEnd >= 0;
            if (byKey_ && !fillsViewport) {
                const bool startsAtEnd = !axis.IsVertical() && container_->IsLayoutRtl();
                return SaturatedInt(startsAtEnd ? toEnd : toStart);
            }
            if (toStart < length && toEnd > -length) {
                return 0;  // some of the part is in view
            }
        }
        // 0 if the part is in view, and otherwise the shorter of the two scrolls.
        const auto [least, most] = std::minmax(toStart, toEnd);
        return SaturatedInt(std::clamp<int64_t>(0, least, most));
    };
    return {getDistance(X_AXIS), getDistance(Y_AXIS)};
}

RectT<int> SoughtPart::GetRectShownAfterMove() const {
    return Cut(around_, Moved(window_, GetMoveDistance()));
}

bool IsMostlyInView(const RectT<int>& view, const RectT<int>& part) {
    const auto areaOf = [](const RectT<int>& rect) { return int64_t{rect.width} * rect.height; };
    return 2 * areaOf(part.IntersectRect(view)) > areaOf(part);
}

int GetDistanceToNextView(LayoutAxis axis, const RectT<int>& view,
                          const std::vector<RectT<int>>& items, bool towardsEnd) {
    const int length = axis.Length(view);
    int offset = length;
    for (const RectT<int>& item : items) {
        const int start = axis.Of(item.x - view.x, item.y - view.y);
        const int end = start + axis.Length(item);
        const int near = towardsEnd ? start : length - end;
        const int far = towardsEnd ? end : length - start;
        offset = near > 0 && far > length ? std::min(offset, near) : offset;
    }
    return towardsEnd ? offset : -offset;
}

}  // namespace KIVO::QOR
