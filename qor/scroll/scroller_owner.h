#pragma once

#include <cstdint>
#include <optional>

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// What a Scroller needs of the thing that it scrolls.
class ScrollerOwner {
public:
    /// In milliseconds. Below 1 the scroller takes these defaults.
    struct Fading {
        int delay = 500;
        int duration = 300;
    };

    virtual ~ScrollerOwner() = default;

    virtual void ScrollTo(const Vector2<int>& position) = 0;
    virtual void OnScrollerFinished() = 0;

    /// How far a position lies beyond the content's border; 0 inside.
    virtual int GetOverBorderVal(const Vector2<int>& position) const = 0;
    /// Whether the last ScrollTo has met a border at which the scroll ends.
    virtual bool IsBorderReached() const = 0;

    virtual bool HasScrollBar() const = 0;
    /// Empty when the scroll bars do not fade.
    virtual std::optional<Fading> GetScrollbarFading() const = 0;
    virtual void ApplyScrollbarAlpha(uint8_t alpha) = 0;
};

}  // namespace KIVO::QOR
