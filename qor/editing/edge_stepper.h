#pragma once

#include <functional>
#include <optional>

#include "qorcoreui/timer/vsync_timer.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIText;

/// Moves the cursor or an end of the selection beyond the visible part of a text, step by step,
/// while the finger is beyond the edge of the text. The finger may rest there.
class EdgeStepper {
public:
    /// Moves the cursor or the end of the selection to a point of the text component.
    using MoveTo = std::function<void(const Vector2<double>&)>;

    // Time between two steps: by lines, or by letters in a single-line text.
    static constexpr int LINE_MS = 100;
    static constexpr int LETTER_MS = 40;

    /// Call this when the finger has moved to `point`. Normally calls `moveTo` with `point`. If the
    /// text can scroll and `point` is beyond its edge, calls `moveTo` with the nearest point on the
    /// edge, and then at each interval with a point one step beyond the edge. The text scrolls to
    /// the new cursor each time, so the same point leads on to the next line or letter. This ends
    /// with Stop, or when the finger comes back.
    void Follow(UIText& text, const Vector2<double>& point, MoveTo moveTo);
    void Stop();

private:
    std::optional<VsyncTimer> timer_;  // created when the finger first passes an edge
    Vector2<double> step_;
    Vector2<double> edge_;  // the point on the edge that is nearest to the finger
    MoveTo moveTo_;
};

}  // namespace KIVO::QOR
