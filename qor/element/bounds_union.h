#pragma once

#include <algorithm>
#include <cstdint>

#include "qor/element/element.h"

namespace KIVO::QOR {

/// Computes the smallest rectangle that contains the bounds of several elements. Empty bounds
/// count, unset ones do not.
class BoundsUnion {
public:
    /// Adds the bounds of an element, which may be null. The margins enlarge them, except for the
    /// first element that has bounds: hosts rely on that exception.
    void Add(const Element* element, int rightMargin = 0, int bottomMargin = 0) {
        const RectT<int> bounds =
            element != nullptr ? element->GetBounds() : Element::DEFAULT_BOUNDS_RECT;
        if (bounds == Element::DEFAULT_BOUNDS_RECT) {
            return;
        }
        left_ = std::min(left_, bounds.x);
        top_ = std::min(top_, bounds.y);
        right_ =
            std::max(right_, int64_t{bounds.x} + bounds.width + (hasBounds_ ? rightMargin : 0));
        bottom_ =
            std::max(bottom_, int64_t{bounds.y} + bounds.height + (hasBounds_ ? bottomMargin : 0));
        hasBounds_ = true;
    }

    /// Returns DEFAULT_BOUNDS_RECT if no element has bounds.
    RectT<int> Get() const {
        if (!hasBounds_) {
            return Element::DEFAULT_BOUNDS_RECT;
        }
        return {left_, top_, SaturatedInt(right_ - left_), SaturatedInt(bottom_ - top_)};
    }

private:
    bool hasBounds_ = false;
    int left_ = INT32_MAX;
    int top_ = INT32_MAX;
    int64_t right_ = INT64_MIN;
    int64_t bottom_ = INT64_MIN;
};

}  // namespace KIVO::QOR
