#pragma once

#include <cstdint>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

// A gravity tells where something is placed in its container. Each axis has four bits, which are
// named below: AXIS_SPECIFIED and so on. (Image layers have flags of their own: ImageGravity.)
inline constexpr uint64_t GRAVITY_HORIZONTAL_CENTER = 0x1;
inline constexpr uint64_t GRAVITY_LEFT = 0x3;
inline constexpr uint64_t GRAVITY_RIGHT = 0x5;
inline constexpr uint64_t GRAVITY_HORIZONTAL_FILL = 0x7;
inline constexpr uint64_t GRAVITY_HORIZONTAL_CLIP = 0x8;
inline constexpr uint64_t GRAVITY_VERTICAL_CENTER = 0x10;
inline constexpr uint64_t GRAVITY_TOP = 0x30;
inline constexpr uint64_t GRAVITY_BOTTOM = 0x50;
inline constexpr uint64_t GRAVITY_VERTICAL_FILL = 0x70;
inline constexpr uint64_t GRAVITY_VERTICAL_CLIP = 0x80;
inline constexpr uint64_t GRAVITY_CENTER = GRAVITY_HORIZONTAL_CENTER | GRAVITY_VERTICAL_CENTER;
inline constexpr uint64_t GRAVITY_FILL = GRAVITY_HORIZONTAL_FILL | GRAVITY_VERTICAL_FILL;
/// With this flag, left and right stand for the start and the end of the layout direction.
inline constexpr uint64_t GRAVITY_RELATIVE = 0x800000;
inline constexpr uint64_t GRAVITY_START = GRAVITY_RELATIVE | GRAVITY_LEFT;
inline constexpr uint64_t GRAVITY_END = GRAVITY_RELATIVE | GRAVITY_RIGHT;
inline constexpr uint64_t GRAVITY_HORIZONTAL_MASK = GRAVITY_RELATIVE | GRAVITY_HORIZONTAL_FILL;
inline constexpr uint64_t GRAVITY_VERTICAL_MASK = GRAVITY_VERTICAL_FILL;

inline constexpr int LAYOUT_DIRECTION_LTR = 0;
inline constexpr int LAYOUT_DIRECTION_RTL = 1;

namespace UIGravity {

// The four bits of one axis. Those of the vertical axis are VERTICAL_SHIFT bits higher.
inline constexpr uint64_t AXIS_SPECIFIED = 0x1;
inline constexpr uint64_t AXIS_PULL_BEFORE = 0x2;  // to the left or the top
inline constexpr uint64_t AXIS_PULL_AFTER = 0x4;   // to the right or the bottom
/// Cuts off what reaches beyond the container, except at the side to which the box is pulled.
inline constexpr uint64_t AXIS_CLIP = 0x8;
inline constexpr int VERTICAL_SHIFT = 4;

/// Returns the gravity with left and right in place of start and end. Any direction other than
/// LAYOUT_DIRECTION_RTL counts as left to right.
uint64_t GetAbsoluteGravity(uint64_t gravity, int layoutDirection);

/// Places a box of the given size in `container`, and writes its rectangle to `out`. The gravity
/// must be absolute: see GetAbsoluteGravity. A box that is pulled to both sides gets the length of
/// the container. Without a pull, the box is centred.
///
/// `xAdjust` and `yAdjust` move the box away from the side to which it is pulled, or a centred box
/// to the right and down. ApplyX and ApplyY write only their own axis.
void Apply(uint64_t gravity, int width, int height, const RectT<int>& container, int xAdjust,
           int yAdjust, RectT<int>& out);
void ApplyX(uint64_t gravity, int width, const RectT<int>& container, int xAdjust, RectT<int>& out);
void ApplyY(uint64_t gravity, int height, const RectT<int>& container, int yAdjust,
            RectT<int>& out);

}  // namespace UIGravity

}  // namespace KIVO::QOR
