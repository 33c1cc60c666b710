// What lets a component or a layout say once what holds for both of its axes.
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

/// The view of components, configurations and rectangles along one axis.
class LayoutAxis {
public:
    constexpr explicit LayoutAxis(bool vertical) : vertical_(vertical) {}
    constexpr bool operator==(const LayoutAxis&) const = default;

    constexpr bool IsVertical() const { return vertical_; }
    /// The other one.
    constexpr LayoutAxis Cross() const { return LayoutAxis(!vertical_); }

    /// This axis's one of two things, such as the specs of width and height.
    template <typename T>
    constexpr T Of(T horizontal, T vertical) const {
        return vertical_ ? vertical : horizontal;
    }
    template <typename T>
    T Of(const Vector2<T>& both) const {
        return Of(both.x, both.y);
    }
    /// The reverse of Of: makes x and y from a value along this axis and one across it.
    template <typename T>
    Vector2<T> Join(T along, T across) const {
        return {Of(along, across), Of(across, along)};
    }
    int Length(const RectT<int>& rect) const { return Of(rect.width, rect.height); }

    /// Pixels, MATCH_PARENT or MATCH_CONTENT. It may be written.
    int& ConfiguredSize(const UIComponent& component) const;
    /// 0 for a configuration that has none.
    AxisSides Margins(const UIComponent& component) const;
    AxisSides Padding(const UIComponent& component) const;
    int MeasuredSize(const UIComponent& component) const;
    /// With the margins.
    int MeasuredExtent(const UIComponent& component) const;
    int ContentSize(const UIComponent& component) const;
    int SuggestedMinimum(const UIComponent& component) const;
    /// The measured word of a container whose content wants `size`. `childState` is the combined
    /// state of its children, for both axes.
    uint32_t ResolveSizeAndState(int size, uint32_t spec, uint32_t childState) const;

    /// Where an absolute gravity puts things on this axis. Filling counts as NEAR.
    enum class Side { NEAR, CENTER, FAR };
    Side SideOf(uint64_t gravity) const {
        switch (Of(gravity, gravity >> UIGravity::VERTICAL_SHIFT) & GRAVITY_HORIZONTAL_FILL) {
            case GRAVITY_RIGHT:
                return Side::FAR;
            case GRAVITY_HORIZONTAL_CENTER:
                return Side::CENTER;
            default:
                return Side::NEAR;
        }
    }
    /// Where `size` begins when an absolute gravity places it in `room`, between two margins.
    int Place(uint64_t gravity, int size, int room, const AxisSides& margins = {}) const {
        const int64_t free = int64_t{room} - size;
        switch (SideOf(gravity)) {
            case Side::FAR:
                return SaturatedInt(free - margins.after);
            case Side::CENTER:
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

/// The gravity with START and TOP for an axis of which it says nothing.
constexpr uint64_t CompleteGravity(uint64_t gravity) {
    return gravity | ((gravity & GRAVITY_HORIZONTAL_MASK) == 0 ? GRAVITY_START : 0) |
           ((gravity & GRAVITY_VERTICAL_MASK) == 0 ? GRAVITY_TOP : 0);
}

}  // namespace KIVO::QOR
