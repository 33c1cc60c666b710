#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// The state of a component, as a set of bits. The component passes it to its elements and colours.
using UIComponentState = uint32_t;

inline constexpr UIComponentState STATE_FOCUS_BORDER_ENABLED = 0x1;
inline constexpr UIComponentState STATE_FOCUSED = 0x2;
inline constexpr UIComponentState STATE_SELECTED = 0x4;
/// The focus was requested before the component was attached to a window.
inline constexpr UIComponentState STATE_FOCUS_PENDING = 0x8;
inline constexpr UIComponentState STATE_WINDOW_FOCUSED = 0x10;
inline constexpr UIComponentState STATE_DISABLED = 0x20;
inline constexpr UIComponentState STATE_CHECKED = 0x40;
inline constexpr UIComponentState STATE_DRAG_ENTERED = 0x80;
/// The component has returned true when a drag-and-drop started.
inline constexpr UIComponentState STATE_DRAG_RESPONDED = 0x100;
/// The shadow is turned on, and is updated together with the outline.
inline constexpr UIComponentState STATE_SHADOW_SHOW_READY = 0x200;
inline constexpr UIComponentState STATE_SOUND_ENABLED = 0x400;
/// The last measuring has set a size.
inline constexpr UIComponentState STATE_MEASURED_DIMENSION_SET = 0x800;
/// A layout was requested, and has not begun yet.
inline constexpr UIComponentState STATE_FORCE_LAYOUT = 0x1000;
/// The component was measured, so the next layout has to lay out its content.
inline constexpr UIComponentState STATE_LAYOUT_REQUIRED = 0x2000;
inline constexpr UIComponentState STATE_PRESSED = 0x4000;
inline constexpr UIComponentState STATE_HOVERED = 0x10000000;

/// Matches some of the states. In a list of masks, the first match wins: put special masks before
/// general ones.
struct UIComponentStateMask {
    static const UIComponentStateMask ANY_STATE;

    uint32_t required = 0;  // bits that must all be set
    uint32_t excluded = 0;  // bits that must all be clear

    constexpr bool Matches(UIComponentState state) const {
        return (state & required) == required && (state & excluded) == 0;
    }
    /// Returns whether the mask requires or excludes one of these bits.
    constexpr bool DependsOn(UIComponentState bits) const {
        return ((required | excluded) & bits) != 0;
    }

    bool operator==(const UIComponentStateMask&) const = default;
};

inline constexpr UIComponentStateMask UIComponentStateMask::ANY_STATE{0, 0};

}  // namespace KIVO::QOR
