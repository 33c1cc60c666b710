#pragma once

#include <algorithm>
#include <cstdint>

#include "qor/element/element.h"

namespace KIVO::QOR {

/// Gathers the bounds of an element's parts. Empty bounds count, unset ones do not.
class BoundsUnion {
public:
    /// The margins widen every part but the first.
    void Add(const Element* part, int rightMargin = 0, int bottomMargin = 0) {
        const RectT<int> bounds =
            part != nullptr ? part->GetBounds() : Element::DEFAULT_BOUNDS_RECT;
        if (bounds == Element::DEFAULT_BOUNDS_RECT) {
            return;
        }
        left_ = std::min(left_, bounds.x);
        top_ = std::min(top_, bounds.y);
        right_ = std::max(right_, int64_t{bounds.x} + bounds.width + (any_ ? rightMargin : 0));
        bottom_ = std::max(bottom_, int64_t{bounds.y} + bounds.height + (any_ ? bottomMargin : 0));
        any_ = true;
    }

    /// Unset when no part has bounds.
    RectT<int> Get() const {
        if (!any_) {
            return Element::DEFAULT_BOUNDS_RECT;
        }
        return {left_, top_, SaturatedInt(right_ - left_), SaturatedInt(bottom_ - top_)};
    }

private:
    bool any_ = false;
    int left_ = INT32_MAX;
    int top_ = INT32_MAX;
    int64_t right_ = INT64_MIN;
    int64_t bottom_ = INT64_MIN;
};

}  // namespace KIVO::QOR
