#pragma once

#include <span>
#include <vector>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// What a frame has to draw again: a few rectangles, instead of the one around all of them. A clock
/// at the top of a window and a progress bar at its bottom then leave out what lies between them.
///
/// The rectangles do not overlap, so each can be drawn by itself: no pixel is drawn twice.
class DirtyParts {
public:
    /// Adds `rect`. Joins rectangles that overlap, and those that are drawn faster as one.
    void Add(const RectT<int>& rect);
    void Clear() { rects_.clear(); }
    std::span<const RectT<int>> GetRects() const { return rects_; }

private:
    /// Joins the two rectangles with the fewest pixels between them, if that saves time or there
    /// are too many rectangles. Returns whether it has.
    bool JoinNearest();

    std::vector<RectT<int>> rects_;
};

}  // namespace KIVO::QOR
