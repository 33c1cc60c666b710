#pragma once

#include <algorithm>
#include <climits>
#include <cstddef>
#include <cstdint>

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// GetBaseLine returns this for a child without a baseline.
inline constexpr int NO_BASELINE = -1;

inline bool IsHidden(const UIComponent& child) {
    return child.GetVisibility() == UIComponent::HIDDEN;
}

/// Returns whether a spec with this size sets a limit. A UIBaseDataComponent sets none for its
/// items: it offers them a size that no measured size can exceed.
inline bool IsRealLimit(int size) {
    return size < static_cast<int>(MEASURED_SIZE_MASK);
}

inline constexpr int ENDLESS = INT_MAX;

/// Returns the size that a spec offers along the axis, or ENDLESS if it sets no limit.
///
/// Content that scrolls vertically still has to fit into the width. So an UNSPECIFIED width is a
/// limit too, unless it is 0.
inline int GetAvailableSize(LayoutAxis axis, uint32_t spec) {
    const int size = MeasureSpec::GetSize(spec);
    const bool isUnlimited =
        MeasureSpec::GetMode(spec) == MeasureSpec::UNSPECIFIED && (axis.IsVertical() || size == 0);
    return !isUnlimited && IsRealLimit(size) ? size : ENDLESS;
}

/// Lays the child out with its measured size.
inline void PlaceAt(UIComponent& child, const Vector2<int>& origin) {
    child.Layout({origin.x, origin.y, child.GetMeasuredWidth(), child.GetMeasuredHeight()});
}

/// Lets a manager visit the children of its container while it measures or places them. Each call
/// of a child may reach the host, which may give the container another manager. Then the pass ends.
class LayoutPass {
public:
    explicit LayoutPass(const UILayoutManager& manager)
        : manager_(manager), container_(manager.GetComponentContainer()) {}

    /// Returns false if the manager had no container, or no longer has the same one.
    explicit operator bool() const {
        return container_ != nullptr && container_ == manager_.GetComponentContainer();
    }

    /// Visits the virtual children from `first` up to, and without, `last`, except for hidden ones.
    /// `backwards` reverses the order. Returns false if the pass has ended.
    ///
    /// The virtual children of a UIBaseDataComponent are the items in its window and the lines
    /// between them. It may create an item when that is requested, so each child is requested only
    /// when it is its turn. The virtual children of any other container are all its children.
    template <typename Visitor>
    bool ForEachShownChild(const Visitor& visit, size_t first = 0, size_t last = SIZE_MAX,
                           bool backwards = false) const {
        last = *this ? std::min(last, manager_.GetVirtualChildCount()) : 0;
        for (size_t i = first; i < last && *this; ++i) {
            UIComponent* child = manager_.GetVirtualChildAt(backwards ? first + last - 1 - i : i);
            if (child != nullptr && *this && !IsHidden(*child)) {
                visit(*child);
            }
        }
        return static_cast<bool>(*this);
    }

private:
    const UILayoutManager& manager_;
    const UIComponentContainer* const container_;
};

}  // namespace KIVO::QOR
