#include "qor/element/ui_gravity.h"

#include <algorithm>

namespace KIVO::QOR::UIGravity {
namespace {

/// A range on one axis.
struct Span {
    int64_t start;
    int64_t size;
};

/// Places a span of the given size in `container`, by the lowest four bits of `axisBits`. `adjust`
/// moves it away from the side to which it is pulled.
Span Place(uint64_t axisBits, int64_t size, Span container, int64_t adjust) {
    const bool pullsBefore = (axisBits & AXIS_PULL_BEFORE) != 0;
    const bool pullsAfter = (axisBits & AXIS_PULL_AFTER) != 0;
    const int64_t containerEnd = container.start + container.size;
    Span span{container.start + adjust, size};
    if (pullsBefore && pullsAfter) {
        return {span.start, container.size};
    }
    if (pullsAfter) {
        span.start = containerEnd - size - adjust;
    } else if (!pullsBefore) {
        span.start += (container.size - size) / 2;
    }
    if ((axisBits & AXIS_CLIP) == 0) {
        return span;
    }
    // Clip the sides to which the span is not pulled. A span that is pulled to the end keeps its
    // size, so it reaches beyond that end if its start is clipped. Callers may rely on that.
    if (!pullsBefore) {
        span.start = std::max(span.start, container.start);
    }
    if (!pullsAfter) {
        span.size = std::min(size, containerEnd - span.start);
    }
    return span;
}

}  // namespace

uint64_t GetAbsoluteGravity(uint64_t gravity, int layoutDirection) {
    const bool rtl = layoutDirection == LAYOUT_DIRECTION_RTL;
    uint64_t absolute = gravity;
    if ((gravity & GRAVITY_START) == GRAVITY_START) {
        absolute = (absolute & ~GRAVITY_START) | (rtl ? GRAVITY_RIGHT : GRAVITY_LEFT);
    }
    if ((gravity & GRAVITY_END) == GRAVITY_END) {
        absolute = (absolute & ~GRAVITY_END) | (rtl ? GRAVITY_LEFT : GRAVITY_RIGHT);
    }
    return absolute & ~GRAVITY_RELATIVE;
}

void Apply(uint64_t gravity, int width, int height, const RectT<int>& container, int xAdjust,
           int yAdjust, RectT<int>& out) {
    ApplyX(gravity, width, container, xAdjust, out);
    ApplyY(gravity, height, container, yAdjust, out);
}

void ApplyX(uint64_t gravity, int width, const RectT<int>& container, int xAdjust,
            RectT<int>& out) {
    const Span span = Place(gravity, width, {container.x, container.width}, xAdjust);
    out.x = SaturatedInt(span.start);
    out.width = SaturatedInt(span.size);
}

void ApplyY(uint64_t gravity, int height, const RectT<int>& container, int yAdjust,
            RectT<int>& out) {
    const Span span =
        Place(gravity >> VERTICAL_SHIFT, height, {container.y, container.height}, yAdjust);
    out.y = SaturatedInt(span.start);
    out.height = SaturatedInt(span.size);
}

}  // namespace KIVO::QOR::UIGravity
