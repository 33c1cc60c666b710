#pragma once

#include <cstdint>
#include <optional>

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// The functions that a Scroller calls on the component that it scrolls.
class ScrollerOwner {
public:
    /// The times of a fade, in milliseconds. The scroller replaces values below 1 by these
    /// defaults.
    struct Fading {
        int delay = 500;
        int duration = 300;
    };

    virtual ~ScrollerOwner() = default;

    virtual void ScrollTo(const Vector2<int>& position) = 0;
    virtual void OnScrollerFinished() = 0;

    /// Returns how far a position lies beyond the border of the content, along the axis on which
    /// the content scrolls. Returns 0 inside the border.
    virtual int GetOverBorderVal(const Vector2<int>& position) const = 0;
    /// Returns whether the last ScrollTo has reached a border at which the scroll has to end.
    virtual bool IsBorderReached() const = 0;

    virtual bool HasScrollBar() const = 0;
    /// Returns nothing if the scroll bars do not fade.
    virtual std::optional<Fading> GetScrollbarFading() const = 0;
    virtual void ApplyScrollbarAlpha(uint8_t alpha) = 0;
};

}  // namespace KIVO::QOR
