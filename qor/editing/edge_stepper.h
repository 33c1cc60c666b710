#pragma once

#include <functional>
#include <optional>

#include "qorcoreui/timer/vsync_timer.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIText;

/// Extends a selection step by step while the finger is beyond the edge of the text, whether it
/// moves or rests there.
class EdgeStepper {
public:
    using Reach = std::function<void(const Vector2<double>&)>;

    // Time between two steps: by lines, or by letters in a single-line text.
    static constexpr int LINE_MS = 100;
    static constexpr int LETTER_MS = 40;

    /// Calls `reach` with the point, in the text's own coordinates. If that lies beyond an edge to
    /// which the text can scroll, calls `reach` with the edge instead, and then at each interval
    /// with a point one step further out.
    void Follow(UIText& text, const Vector2<double>& point, Reach reach);
    void Stop();

private:
    std::optional<VsyncTimer> timer_;  // from the first edge on
    Vector2<double> step_;
    Vector2<double> edge_;
    Reach reach_;
};

}  // namespace KIVO::QOR
