// Lets components and layouts use the same code for both axes.
#pragma once

#include <cstdint>

#include "base/numbers.h"
#include "qor/element/ui_gravity.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;

/// The margins or paddings of one axis: left and right, or top and bottom.
struct AxisSides {
    int before = 0;
    int after = 0;

    int Sum() const { return SaturatingAdd(before, after); }
};

/// The horizontal or the vertical axis. Its functions return those sizes, margins and positions of
/// a component that are on this axis: `X_AXIS.MeasuredSize(child)` is the width of the child.
class LayoutAxis {
public:
    constexpr explicit LayoutAxis(bool vertical) : vertical_(vertical) {}
    constexpr bool operator==(const LayoutAxis&) const = default;

    constexpr bool IsVertical() const { return vertical_; }
    /// Returns the other axis.
    constexpr LayoutAxis Cross() const { return LayoutAxis(!vertical_); }

    /// Returns the argument for this axis.
    template <typename T>
    constexpr T Of(T horizontal, T vertical) const {
        return vertical_ ? vertical : horizontal;
    }
    template <typename T>
    T Of(const Vector2<T>& both) const {
        return Of(both.x, both.y);
    }
    /// The reverse of `Of`: returns x and y for a value along this axis and one across it.
    template <typename T>
    Vector2<T> Join(T along, T across) const {
        return {Of(along, across), Of(across, along)};
    }
    int Length(const RectT<int>& rect) const { return Of(rect.width, rect.height); }

    /// Returns the size in the layout configuration, which the caller may change: pixels,
    /// MATCH_PARENT or MATCH_CONTENT.
    int& ConfiguredSize(const UIComponent& component) const;
    /// Returns 0 for a layout configuration without margins.
    AxisSides Margins(const UIComponent& component) const;
    AxisSides Padding(const UIComponent& component) const;
    int MeasuredSize(const UIComponent& component) const;
    /// Returns the measured size plus the margins.
    int MeasuredSizeWithMargins(const UIComponent& component) const;
    int ContentSize(const UIComponent& component) const;
    int SuggestedMinimum(const UIComponent& component) const;
    /// Returns the measured size of a container whose content needs `size` pixels, with its
    /// MEASURED_STATE bits. `childState` has the combined bits of its children, for both axes.
    uint32_t ResolveSizeAndState(int size, uint32_t spec, uint32_t childState) const;

    /// Where an absolute gravity, without START and END, places a component on this axis. NEAR is
    /// the left or the top. A gravity that fills the axis counts as NEAR too.
    enum class Side { NEAR, CENTER, FAR };
    Side SideOf(uint64_t gravity) const {
        // The vertical flags are the horizontal ones, shifted. FILL has the bits of the others.
        const uint64_t flags = Of(gravity, gravity >> UIGravity::VERTICAL_SHIFT);
        switch (flags & GRAVITY_HORIZONTAL_FILL) {
            case GRAVITY_RIGHT:
                return Side::FAR;
            case GRAVITY_HORIZONTAL_CENTER:
                return Side::CENTER;
            default:
                return Side::NEAR;
        }
    }
    /// Returns the position at which something of this size begins if an absolute gravity places it
    /// in `available` pixels.
    int Place(uint64_t gravity, int size, int available, const AxisSides& margins = {}) const {
        const int64_t free = int64_t{available} - size;
        switch (SideOf(gravity)) {
            case Side::FAR:
                return SaturatedInt(free - margins.after);
            case Side::CENTER:
                // Margins shift the middle by their whole difference, not by half of it. Callers
                // may rely on that.
                return SaturatedInt(free / 2 + margins.before - margins.after);
            default:
                return margins.before;
        }
    }

private:
    bool vertical_;
};

inline constexpr LayoutAxis X_AXIS{false};
inline constexpr LayoutAxis Y_AXIS{true};

inline constexpr uint64_t DEFAULT_GRAVITY = GRAVITY_START | GRAVITY_TOP;

/// Returns the gravity, and adds START or TOP if it has no flag for that axis.
constexpr uint64_t CompleteGravity(uint64_t gravity) {
    return gravity | ((gravity & GRAVITY_HORIZONTAL_MASK) == 0 ? GRAVITY_START : 0) |
           ((gravity & GRAVITY_VERTICAL_MASK) == 0 ? GRAVITY_TOP : 0);
}

}  // namespace KIVO::QOR
