#pragma once

#include <algorithm>
#include <climits>
#include <cstddef>
#include <cstdint>

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// What GetBaseLine returns for a child without one.
inline constexpr int NO_BASELINE = -1;

inline bool IsHidden(const UIComponent& child) {
    return child.GetVisibility() == UIComponent::HIDDEN;
}

/// Returns whether the size of a spec is a limit. Data containers set none: they offer their rows
/// at least the largest size that a child can return.
inline bool IsRealLimit(int size) {
    return size < static_cast<int>(MEASURED_SIZE_MASK);
}

inline constexpr int ENDLESS = INT_MAX;

/// Returns the size that a spec offers along the axis, or ENDLESS if it sets no limit.
///
/// An UNSPECIFIED width is still a limit, unless it is 0: content that scrolls down is laid out in
/// it. An UNSPECIFIED height is none, since it only tells what is left of the first screenful.
inline int GetAvailableSize(LayoutAxis axis, uint32_t spec) {
    const int size = MeasureSpec::GetSize(spec);
    const bool scrolls =
        MeasureSpec::GetMode(spec) == MeasureSpec::UNSPECIFIED && (axis.IsVertical() || size == 0);
    return !scrolls && IsRealLimit(size) ? size : ENDLESS;
}

/// Lays the child out with its measured size.
inline void PlaceAt(UIComponent& child, const Vector2<int>& origin) {
    child.Layout({origin.x, origin.y, child.GetMeasuredWidth(), child.GetMeasuredHeight()});
}

/// One measuring or placing by a manager. Each call of a child may reach the host, and so may take
/// the container away from the manager.
class LayoutPass {
public:
    explicit LayoutPass(const UILayoutManager& manager)
        : manager_(manager), container_(manager.GetComponentContainer()) {}

    /// False when the manager has no container, or has lost it.
    explicit operator bool() const {
        return container_ != nullptr && container_ == manager_.GetComponentContainer();
    }

    /// Visits the virtual children that are not hidden, from `first` up to, and without, `last`, or
    /// those same ones backwards. None is asked for before its turn, since a data container builds
    /// it then. Returns whether the pass goes on.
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
