#pragma once

#include "qor/scroll/ui_scroll_bar.h"

namespace KIVO::QOR {

/// The scroll bar of a round screen: the track is an arc along the edge of the bar's rectangle, and
/// the thumb a shorter one on it. Angles are degrees, clockwise from the positive x axis.
class RoundedScrollBar : public UIScrollBar {
public:
    // The initial colours. Each arc is drawn as a stroke. It also has a fill colour, which does not
    // show.
    static const Colors::RgbColor BAR_CLR;          ///< The stroke of the thumb.
    static const Colors::RgbColor PROGRESS_CLR;     ///< The fill of the same thumb.
    static const Colors::RgbColor BACK_STROKE_CLR;  ///< The stroke of the track.
    static const Colors::RgbColor BACK_CLR;         ///< The fill of the same track.

    RoundedScrollBar(float startAngle, float sweepAngle);

    /// Sets whether the arcs have round ends. The next SetParameters makes them round in any case.
    void SetScrollRoundRect(bool round) override;
    /// An arc cannot be dragged.
    bool IsHitScrollBar(int /*x*/, int /*y*/) const override { return false; }

    void SetScrollBarStrokeWidth(float width);
    /// Moves the track. The thumb follows at the next SetParameters.
    void SetStartAngle(float degrees);
    void SetSweepAngle(float degrees);

protected:
    void Paint(ShapeElement& shape, const Colors::RgbColor& color) override;
    /// Places both arcs in the bar's rectangle, mirrored if `rtl` is true. The content has the
    /// length `range`, and the view begins at `offset`.
    void PlaceArcs(bool vertical, int range, int offset, bool rtl);

private:
    static void SetArcData(ShapeElement& shape, float start, float sweep);

    int strokeWidth_ = 10;
    float startAngle_;
    float sweepAngle_;
};

/// A bar along the lower edge.
class HorizontalRoundedScrollBar : public RoundedScrollBar {
public:
    HorizontalRoundedScrollBar() : RoundedScrollBar(145, -110) {}

    void SetParameters(const RectT<int>& rect, int range, int offset, int extent,
                       bool rtl) override;
};

/// A bar along the right edge, or along the left edge in a right-to-left layout.
class VerticalRoundedScrollBar : public RoundedScrollBar {
public:
    VerticalRoundedScrollBar() : RoundedScrollBar(-55, 110) {}

    void SetParameters(const RectT<int>& rect, int range, int offset, int extent,
                       bool rtl) override;
};

}  // namespace KIVO::QOR
