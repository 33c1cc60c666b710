#include "qor/widget/data/item_geometry.h"

#include <algorithm>

namespace KIVO::QOR {

void ItemGeometry::Begin(const ScrollAxes& axes, const Vector2<int>& viewport,
                         const Vector2<int>& requestedSize) {
    axes_ = axes;
    viewport_ = viewport;
    // On an axis that does not scroll, the content is as large as the viewport.
    contentSize_ = viewport + axes.Of(requestedSize - viewport);
    origin_ = min_ = max_ = {};
    reachesStart_ = reachesEnd_ = true;
    places_.clear();
}

void ItemGeometry::Clear() {
    places_.clear();
    contentSize_ = {};
}

void ItemGeometry::Shift(const ItemShift& shift) {
    for (Place& place : places_) {
        place.position = shift.GetNewPosition(place.position);
    }
}

size_t ItemGeometry::IndexOf(size_t position) const {
    const Place* place = Find(position);
    return place != nullptr ? place - places_.data() : NONE;
}

const ItemGeometry::Place* ItemGeometry::Find(size_t position) const {
    const auto found = std::ranges::find(places_, position, &Place::position);
    return position != NONE && found != places_.end() ? &*found : nullptr;
}

bool ItemGeometry::IsInView(const Place& place, const Vector2<int>& scroll) const {
    // An item without length counts as visible at the start of the viewport, so that it grows into
    // the view if it gets a length later.
    const auto overlaps = [](int start, int size, int viewport) {
        return (start >= 0 || start + size > 0) && start < viewport;
    };
    const Vector2<int> start = place.corner - scroll;
    return place.position != NONE && overlaps(start.x, place.size.x, viewport_.x) &&
           overlaps(start.y, place.size.y, viewport_.y);
}

size_t ItemGeometry::FindFirstVisible(const Vector2<int>& scroll) const {
    const auto found =
        std::ranges::find_if(places_, [&](const Place& place) { return IsInView(place, scroll); });
    return found != places_.end() ? found->position : NONE;
}

Vector2<int> ItemGeometry::MirrorCorner(const Vector2<int>& corner, int width) const {
    return {axes_.mirrored ? SaturatingSubtract(viewport_.x, corner.x, width) : corner.x, corner.y};
}

// The range of scroll positions. ------------------------------------------------------------------

void ItemGeometry::SetRange(const Limits& limits) {
    const LayoutAxis axis = axes_.Main();
    reachesStart_ = limits.start.reached;
    reachesEnd_ = limits.end.reached;

    // 1. The range leads from the origin item to the first extra item after the viewport, or with
    // `wholeWindow` over all items in the window.
    const Place* originItem = Find(limits.originItem);
    const Place* afterViewport = Find(limits.viewportEnd);
    origin_ = originItem != nullptr ? axes_.Of(originItem->corner) : Vector2<int>();
    Vector2<int> min = limits.wholeWindow ? Vector2<int>() : origin_;
    Vector2<int> max =
        (limits.wholeWindow || afterViewport == nullptr ? contentSize_ : afterViewport->corner) -
        viewport_;
    max = {std::max(max.x, 0), std::max(max.y, 0)};

    // 2. At an end of the data, the range includes the empty space, or goes on until the item is in
    // the centre.
    const auto extend = [&](const End& end, Vector2<int>& limit, int sign) {
        if (const Place* item = end.reached ? Find(end.centered) : nullptr) {
            limit = item->Center() - GetHalfViewport();
        } else if (end.reached) {
            int& along = axis.IsVertical() ? limit.y : limit.x;
            along = SaturatingAdd(along, int64_t{end.offset} * sign);
        }
    };
    extend(limits.start, min, /*sign=*/-1);
    extend(limits.end, max, /*sign=*/1);
    min = axes_.Of(min);
    max_ = axes_.Of(max);
    // The items from the origin item on may be too short to fill the viewport.
    min_ = {std::min(min.x, max_.x), std::min(min.y, max_.y)};
}

Vector2<int> ItemGeometry::Clamp(const Vector2<int>& scroll) const {
    return {std::clamp(scroll.x, min_.x, max_.x), std::clamp(scroll.y, min_.y, max_.y)};
}

Vector2<int> ItemGeometry::GetDistanceBeyondData(const Vector2<int>& scroll) const {
    const auto zeroIfDataGoOn = [this](int distance) {
        return (distance < 0 ? reachesStart_ : reachesEnd_) ? distance : 0;
    };
    const Vector2<int> beyondRange = axes_.Of(scroll - Clamp(scroll));
    return {zeroIfDataGoOn(beyondRange.x), zeroIfDataGoOn(beyondRange.y)};
}

// Anchors. ----------------------------------------------------------------------------------------

// An anchor is an item that stays where it is on the screen when the items are laid out again.

Vector2<int> ItemGeometry::GetScrollTo(const Place& place, bool centered) const {
    return centered ? place.Center() - GetHalfViewport() : place.corner;
}

std::optional<ItemGeometry::Anchor> ItemGeometry::GetAnchor(size_t position,
                                                            const Vector2<int>& scroll,
                                                            bool centered) const {
    if (const Place* place = Find(position)) {
        return Anchor{position, centered, GetScrollTo(*place, centered) - scroll};
    }
    return std::nullopt;
}

std::optional<Vector2<int>> ItemGeometry::Restore(const Anchor& anchor) const {
    if (const Place* place = Find(anchor.position)) {
        return axes_.Of(GetScrollTo(*place, anchor.centered) - anchor.offset);
    }
    return std::nullopt;
}

}  // namespace KIVO::QOR
