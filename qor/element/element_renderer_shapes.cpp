#include <algorithm>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/element/element_renderer.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/paint/qor_shader.h"

namespace KIVO::QOR {

namespace {

constexpr int TILE_CLAMP = static_cast<int>(SkTileMode::kClamp);

// Gradients. --------------------------------------------------------------------------------------

std::vector<QORPoint> GetPointsForLinearShader(ShapeElement::Orientation orientation,
                                               const Rect& rect) {
    // Where each orientation starts, as fractions of the rectangle. It ends opposite.
    static constexpr QORPoint STARTS[] = {{0.5f, 0}, {1, 0}, {1, 0.5f}, {1, 1},
                                          {0.5f, 1}, {0, 1}, {0, 0.5f}, {0, 0}};
    const auto index = static_cast<size_t>(orientation);
    const QORPoint start = STARTS[index < std::size(STARTS) ? index : 0];
    return {{rect.x + rect.width * start.x, rect.y + rect.height * start.y},
            {rect.x + rect.width * (1 - start.x), rect.y + rect.height * (1 - start.y)}};
}

sk_sp<SkShader> GetShapeElementShader(const ShapeElement::Coloring& coloring,
                                      ShapeElement::Orientation orientation,
                                      std::vector<uint32_t> colors, const Rect& rect,
                                      float strokeWidth) {
    // The centre is a fraction of the whole element with its stroke. It is measured from the origin
    // of the canvas, wherever the element is. Hosts rely on that.
    const QORPoint center{(rect.width + strokeWidth) * coloring.center.x,
                          (rect.height + strokeWidth) * coloring.center.y};
    if (coloring.shader == ShapeElement::SWEEP_GRADIENT) {
        return QORSweepGradientShader(/*matrix=*/nullptr, center.x, center.y, std::move(colors),
                                      coloring.stops, TILE_CLAMP)
            .GetSkShader();
    }
    if (coloring.shader == ShapeElement::RADIAL_GRADIENT) {
        const bool isFraction = coloring.radiusType == ShapeElement::RADIUS_FRACTION;
        const float radius = coloring.radius * (isFraction ? std::min(rect.width, rect.height) : 1);
        return QORRadialGradientShader(/*matrix=*/nullptr, center, radius, coloring.stops,
                                       std::move(colors), TILE_CLAMP)
            .GetSkShader();
    }
    return QORLinearGradientShader(/*matrix=*/nullptr, GetPointsForLinearShader(orientation, rect),
                                   coloring.stops, std::move(colors), TILE_CLAMP)
        .GetSkShader();
}

// Geometries. -------------------------------------------------------------------------------------

void DrawRectangle(CanvasHolder& canvas, const ShapeElement& shape, const Brush& paint,
                   const Rect& rect) {
    if (shape.HasCornerRadii()) {
        QORPathSkia path;
        path.AddRoundRect(rect, shape.GetCornerRadiiResolved().data(),
                          ShapeElement::CORNER_RADII_COUNT, QORPath::Direction::CLOCKWISE);
        canvas.DrawPath(&path, paint);
    } else if (const float radius = shape.GetCornerRadius(); !NearlyEqual(radius, 0)) {
        canvas.DrawRoundRect(rect, radius, radius, paint);
    } else {
        canvas.DrawRect(rect, paint);
    }
}

/// Draws a horizontal line from edge to edge of the element. It is always half the element's height
/// below the origin of the canvas, wherever the element is. Hosts rely on that.
void DrawLine(CanvasHolder& canvas, const Brush& paint, const Rect& rect, float strokeWidth) {
    const float y = (rect.height + strokeWidth) / 2;
    canvas.DrawLine({rect.x - strokeWidth / 2, y}, {rect.Right() + strokeWidth / 2, y}, paint);
}

void DrawPath(CanvasHolder& canvas, const ShapeElement& shape, Brush paint) {
    const std::unique_ptr<QORPath> path = shape.GetPath();
    if (path == nullptr) {
        LogError("DrawPath: path nullptr");
        return;
    }
    paint.SetStyle(shape.GetPathPaintStyle());
    const RectT<int>& clipRect = shape.GetPathClipRect();
    if (clipRect.width == 0 || clipRect.height == 0) {  // no clip is set
        canvas.DrawPath(path.get(), paint);
        return;
    }
    QORPathSkia clip;
    clip.AddRect(clipRect.ToRect(), QORPath::Direction::CLOCKWISE);
    canvas.Save();
    canvas.ClipPath(&clip, shape.GetPathClipOp());
    canvas.DrawPath(path.get(), paint);
    canvas.Restore();
}

void DrawRing(CanvasHolder& canvas, const ShapeElement& shape, const Brush& paint, const Rect& rect,
              float strokeWidth) {
    // Without a radius or a thickness of its own, the ring gets a fraction of the element's size.
    const float shorterSide = std::min(rect.width, rect.height) + strokeWidth;
    const float holeRadius = shape.GetRingRadius() >= 1
                                 ? static_cast<float>(shape.GetRingRadius())
                                 : shorterSide / shape.GetRingRadiusProportion();
    const float thickness = shape.GetRingThickness() != 0
                                ? static_cast<float>(shape.GetRingThickness())
                                : rect.width / shape.GetRingThicknessProportion();
    const auto circle = [&](float radius) {
        return Rect(rect.x + rect.width / 2 - radius, rect.y + rect.height / 2 - radius, 2 * radius,
                    2 * radius);
    };
    QORPathSkia path;
    path.AddOval(circle(holeRadius + thickness), QORPath::Direction::CLOCKWISE);
    path.AddOval(circle(holeRadius), QORPath::Direction::COUNTER_CLOCKWISE);
    canvas.DrawPath(&path, paint);
}

void DrawShape(CanvasHolder& canvas, const ShapeElement& shape, const Brush& paint,
               const Rect& rect) {
    const auto strokeWidth = static_cast<float>(shape.GetStrokeWidth());
    switch (shape.GetShape()) {
        case ShapeElement::RECTANGLE:
            return DrawRectangle(canvas, shape, paint, rect);
        case ShapeElement::OVAL:
            return canvas.DrawOval(rect, paint);
        case ShapeElement::LINE:
            return DrawLine(canvas, paint, rect, strokeWidth);
        case ShapeElement::ARC:
            return canvas.DrawArc(rect, shape.GetArcData(), paint);
        case ShapeElement::PATH:
            return DrawPath(canvas, shape, paint);
        case ShapeElement::RING:
            return DrawRing(canvas, shape, paint, rect, strokeWidth);
        default:
            LogWarn("Unsupported element type");
    }
}

/// Returns false for a line, and for an arc that is no sector: these have no inside.
bool HasFill(const ShapeElement& shape) {
    return shape.GetShape() != ShapeElement::LINE &&
           (shape.GetShape() != ShapeElement::ARC || shape.IsSectorEnabled());
}

}  // namespace

void ElementRenderer::DrawShapeElement(CanvasHolder& canvas, const ShapeElement& shape,
                                       const Area& area) const {
    const auto strokeWidth = static_cast<float>(shape.GetStrokeWidth());
    const Rect rect = InsideStroke(GetElementRect(shape, area).ToRect(), strokeWidth);

    // Set the width and the dashes before the fill: the fill of a path may also draw a stroke.
    QORPaint paint;
    paint.SetStrokeWidth(strokeWidth);
    ApplyColorFilter(shape, paint);
    if (const QORDashPath& dash = shape.GetDashPath(); !dash.intervals.empty()) {
        paint.SetDashPathEffectIntervals(dash.intervals.data(),
                                         static_cast<int>(dash.intervals.size()));
        paint.SetDashPathEffectPhase(dash.phase);
    }

    if (HasFill(shape)) {
        SetShapePaint(shape, shape.GetFill(), shape.GetOrientationResolved(), rect, paint);
        DrawShape(canvas, shape, paint, rect);
    }
    if (strokeWidth > 0) {
        SetShapePaint(shape, shape.GetStroke(), shape.GetStrokeOrientationResolved(), rect, paint);
        paint.SetStyle(SkPaint::kStroke_Style);
        if (shape.IsStrokeCapEnabled()) {
            paint.SetStrokeCap(shape.GetStrokeCap());
        }
        DrawShape(canvas, shape, paint, rect);
    }
}

void ElementRenderer::SetShapePaint(const ShapeElement& shape,
                                    const ShapeElement::Coloring& coloring,
                                    ShapeElement::Orientation orientation, const Rect& rect,
                                    QORPaint& paint) {
    sk_sp<SkShader> gradient;
    if (coloring.colors.size() > 1) {
        std::vector<uint32_t> colors;
        colors.reserve(coloring.colors.size());
        for (const Colors::RgbColor& color : coloring.colors) {
            colors.push_back(WithAlpha(color, shape.GetAlpha()));
        }
        gradient = GetShapeElementShader(coloring, orientation, std::move(colors), rect,
                                         static_cast<float>(shape.GetStrokeWidth()));
    }
    if (gradient != nullptr) {
        // Of the paint's own colour, a gradient uses only the alpha, so begin with an opaque one.
        paint.SetColor(SK_ColorBLACK);
    } else {
        // There is only one colour, or the gradient has a negative radius and can't be created.
        // Such a gradient shows its last colour, as if the radius were 0.
        paint.SetColor(coloring.colors.back().AsArgbInt());
    }
    paint.SetShader(std::move(gradient));
    // ApplyAlpha replaces the alpha of a single colour. It fades a gradient a second time, because
    // the colours of the gradient have the element's alpha already. Hosts rely on both.
    ApplyAlpha(shape, paint);
}

}  // namespace KIVO::QOR
