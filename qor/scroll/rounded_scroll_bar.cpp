#include "qor/scroll/rounded_scroll_bar.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"

namespace KIVO::QOR {
namespace {

constexpr float HALF_TURN = 180;
/// The least sweep of the thumb, in degrees for each pixel of the bar's length.
constexpr float MIN_SWEEP_PER_PIXEL = 0.0005f;

}  // namespace

const Colors::RgbColor RoundedScrollBar::BAR_CLR(0, 255, 255);
const Colors::RgbColor RoundedScrollBar::BACK_STROKE_CLR(136, 136, 136);
const Colors::RgbColor RoundedScrollBar::PROGRESS_CLR(0, 0, 0, 0);
const Colors::RgbColor RoundedScrollBar::BACK_CLR(0, 0, 0, 0);

RoundedScrollBar::RoundedScrollBar(float startAngle, float sweepAngle)
    : startAngle_(startAngle), sweepAngle_(sweepAngle) {
    const auto makeArc = [this](ShapeElement& shape, const auto& fill, const auto& stroke) {
        shape.SetShape(ShapeElement::ARC);
        shape.SetColor(fill);
        shape.SetShaderType(ShapeElement::RADIAL_GRADIENT);
        shape.SetStroke(strokeWidth_, stroke);
        shape.SetArcData({startAngle_, sweepAngle_, /*useCenter=*/false});
        shape.SetStrokeCapEnabled(true);
    };
    roundRect_ = true;
    makeArc(track_.shape, BACK_CLR, BACK_STROKE_CLR);
    makeArc(thumb_.shape, PROGRESS_CLR, BAR_CLR);
}

void RoundedScrollBar::Paint(ShapeElement& shape, const Colors::RgbColor& color) {
    if (shape.GetStrokeColor() != color || shape.GetStrokeWidth() != strokeWidth_) {
        shape.SetStroke(strokeWidth_, color);
    }
}

void RoundedScrollBar::SetScrollRoundRect(bool round) {
    if (round != roundRect_) {
        roundRect_ = round;
        thumb_.shape.SetStrokeCapEnabled(round);
        track_.shape.SetStrokeCapEnabled(round);
    }
}

void RoundedScrollBar::SetScrollBarStrokeWidth(float width) {
    if (!NearlyEqual(static_cast<float>(strokeWidth_), width)) {
        strokeWidth_ = TruncToInt(width);
        ApplyAlpha(alpha_);  // paints both strokes with the new width
    }
}

void RoundedScrollBar::SetStartAngle(float degrees) {
    if (!NearlyEqual(degrees, startAngle_)) {
        startAngle_ = degrees;  // the thumb follows at the next SetParameters
        track_.shape.SetArcData(
            {degrees, track_.shape.GetArcData().sweepAngle, /*useCenter=*/false});
    }
}

void RoundedScrollBar::SetSweepAngle(float degrees) {
    if (!NearlyEqual(degrees, sweepAngle_)) {
        sweepAngle_ = degrees;  // the thumb follows at the next SetParameters
        track_.shape.SetArcData(
            {track_.shape.GetArcData().startAngle, degrees, /*useCenter=*/false});
    }
}

void RoundedScrollBar::SetArcData(ShapeElement& shape, float start, float sweep) {
    const QORArc& arc = shape.GetArcData();
    if (arc.startAngle != start || arc.sweepAngle != sweep) {
        shape.SetArcData({start, sweep, arc.useCenter});
    }
    // The ends become round again, even after SetScrollRoundRect(false).
    shape.SetStrokeCapEnabled(true);
    shape.SetStrokeCap(SkPaint::kRound_Cap);
}

void RoundedScrollBar::PlaceArcs(bool vertical, int range, int offset, bool rtl) {
    for (Piece* piece : {&track_, &thumb_}) {
        piece->layer.SetRect(GetRect());
        piece->layer.SetPivotX(GetWidth() / 2);
        piece->layer.SetPivotY(GetHeight() / 2);
    }
    const float trackStart = rtl ? HALF_TURN - startAngle_ : startAngle_;
    const float trackSweep = rtl ? -sweepAngle_ : sweepAngle_;
    SetArcData(track_.shape, trackStart, trackSweep);

    // The thumb takes the same part of the track as the view of the content. Only the horizontal
    // bar truncates this to whole degrees.
    const int length = vertical ? GetHeight() : GetWidth();
    const bool fitsIntoView = range == 0 || range < length;
    float thumbSweep = fitsIntoView ? trackSweep : length * trackSweep / range;
    if (!vertical) {
        thumbSweep = std::trunc(thumbSweep);
    }
    // The thumb lies at the start of the track for the first part of the content, and at the end of
    // the track for the last part.
    const float progress =
        range != length ? offset / static_cast<float>(int64_t{range} - length) : 0;
    const float lastThumbStart = trackStart + trackSweep - thumbSweep;
    float thumbStart = lastThumbStart * progress + (1 - progress) * trackStart;
    // The offset of horizontal content always counts from the left. So mirror the thumb back.
    if (rtl && !vertical) {
        thumbStart = HALF_TURN - thumbStart - thumbSweep;
    }
    // Even in very long content the thumb stays visible.
    const float minSweep = length * MIN_SWEEP_PER_PIXEL;
    SetArcData(thumb_.shape, thumbStart,
               thumbSweep > 0 ? std::max(thumbSweep, minSweep) : std::min(thumbSweep, -minSweep));
}

void HorizontalRoundedScrollBar::SetParameters(const RectT<int>& rect, int range, int offset,
                                               int extent, bool rtl) {
    UIScrollBar::SetParameters(rect, range, offset, extent, rtl);
    PlaceArcs(/*vertical=*/false, range, offset, rtl);
}

void VerticalRoundedScrollBar::SetParameters(const RectT<int>& rect, int range, int offset,
                                             int extent, bool rtl) {
    UIScrollBar::SetParameters(rect, range, offset, extent, rtl);
    PlaceArcs(/*vertical=*/true, range, offset, rtl);
}

}  // namespace KIVO::QOR
