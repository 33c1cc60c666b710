/*
 * Holds array-based drawing calls until they are played. The constructors copy or take over the
 * arrays, and Processing() lends them to the canvas. Each item has its own paint, so a fade that
 * ApplyLayerAlpha() sets through GetPaint() reaches the replayed call.
 */
#include "qorcoreui_adapter/canvas/op_items.h"

#include <algorithm>
#include <utility>

namespace KIVO::QOR {

LinesOpItem::LinesOpItem(const float* points, int count, int length, const Brush& paint)
    : OpItem(count <= length ? DRAW_WITH_PAINT : INVALID), paint_(paint) {
    if (GetType() != INVALID) {
        // A negative count passes the check against the length. Raised to 0, it gives an empty
        // range instead of an end before the start.
        points_.assign(points, points + std::max(count, 0));
    }
}

void LinesOpItem::Processing(PlatformCanvas& canvas) const {
    // Counts the copied floats, not the caller's array: count 8 of length 12 replays as 8 and 8,
    // two lines.
    const int count = static_cast<int>(points_.size());  // of floats, four for each line
    canvas.DrawLines(points_.data(), count, count, paint_);
}

PointsOpItem::PointsOpItem(int count, std::unique_ptr<float[]> points, const Brush& paint)
    : OpItem(DRAW_WITH_PAINT), count_(count), points_(std::move(points)), paint_(paint) {}

void PointsOpItem::Processing(PlatformCanvas& canvas) const {
    canvas.DrawPoints(count_, points_.get(), paint_);
}

DrawVerticesOpItem::DrawVerticesOpItem(SkVertices::VertexMode mode,
                                       std::unique_ptr<float[]> positions,
                                       std::unique_ptr<float[]> texCoords,
                                       std::unique_ptr<int[]> colors,
                                       std::unique_ptr<uint16_t[]> indices, int positionCount,
                                       int indexCount, const Brush& paint)
    : OpItem(DRAW_WITH_PAINT),
      mode_(mode),
      positions_(std::move(positions)),
      texCoords_(std::move(texCoords)),
      colors_(std::move(colors)),
      indices_(std::move(indices)),
      positionCount_(positionCount),
      indexCount_(indexCount),
      paint_(paint) {}

// The item keeps its arrays, so it can be played repeatedly. An array that was null at recording
// is passed as null.
void DrawVerticesOpItem::Processing(PlatformCanvas& canvas) const {
    canvas.DrawVertices(mode_, positions_.get(), texCoords_.get(), colors_.get(), indices_.get(),
                        positionCount_, indexCount_, paint_);
}

}  // namespace KIVO::QOR
