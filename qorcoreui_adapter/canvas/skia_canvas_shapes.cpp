#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <utility>

#include "base/logger.h"
#include "base/text_utils.h"
#include "include/core/SkColorFilter.h"
#include "include/effects/SkGradientShader.h"
#include "qorcoreui_adapter/canvas/seams.h"
#include "qorcoreui_adapter/canvas/shadow_corners.h"
#include "qorcoreui_adapter/canvas/skia_canvas.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/text/text.h"

namespace KIVO::QOR {

namespace {

SkPoint ToSkPoint(const QORPoint& point) {
    return {point.x, point.y};
}

/// `coordinates` holds pairs of x and y.
const SkPoint* AsSkPoints(const float* coordinates) {
    return reinterpret_cast<const SkPoint*>(coordinates);
}

/// Returns whether Skia can draw the vertices safely. Skia itself does not check them.
bool AreVerticesValid(SkVertices::VertexMode mode, const float* positions, int vertexCount,
                      const uint16_t* indices, int indexCount) {
    if (mode < 0 || mode > SkVertices::kLast_VertexMode || positions == nullptr ||
        vertexCount <= 0 || indexCount < 0) {
        return false;
    }
    return std::all_of(indices, indices + indexCount,
                       [vertexCount](uint16_t index) { return index < vertexCount; });
}

/// Moves the paint's alpha into its shader, which must not be null. Skia ignores the alpha in some
/// drawings, such as vertices with a shader but without colours.
SkPaint MoveAlphaToShader(SkPaint paint) {
    if (paint.getAlpha() < SK_AlphaOPAQUE) {
        const SkColor alpha = SkColorSetA(SK_ColorBLACK, paint.getAlpha());
        paint.setShader(paint.getShader()->makeWithColorFilter(
            SkColorFilters::Blend(alpha, SkBlendMode::kDstIn)));
        paint.setAlpha(SK_AlphaOPAQUE);
    }
    return paint;
}

/// Returns a sweep that ends at the same angle, but makes only some ten turns if there are more.
/// Skia adds every turn to a path, and would use up the memory for a huge sweep.
float LimitTurns(float sweepAngle) {
    constexpr float MAX_SWEEP = 10 * 360;
    if (std::fabs(sweepAngle) <= MAX_SWEEP) {
        return sweepAngle;
    }
    return std::copysign(MAX_SWEEP, sweepAngle) + std::fmod(sweepAngle, 360.0f);
}

}  // namespace

// Shapes. ----------------------------------------------------------------------------------------

// `Draw` calls its function for the shadow of the paint, if it has one, and then for the shape.
// `CloseSeams` keeps the background from showing through between shapes that touch.

void SkiaCanvas::DrawRect(const Rect& rect, const Brush& paint) {
    Draw(paint, [&](const SkPaint& skPaint) {
        canvas_->drawRect(CloseSeams(rect.ToSkRect(), *canvas_, skPaint), skPaint);
    });
}

void SkiaCanvas::DrawCircle(float cx, float cy, float radius, const Brush& paint) {
    Draw(paint, [&](const SkPaint& skPaint) { canvas_->drawCircle(cx, cy, radius, skPaint); });
}

void SkiaCanvas::DrawOval(const Rect& oval, const Brush& paint) {
    Draw(paint, [&](const SkPaint& skPaint) { canvas_->drawOval(oval.ToSkRect(), skPaint); });
}

void SkiaCanvas::DrawRegion(const SkRegion& region, const Brush& paint) {
    Draw(paint, [&](const SkPaint& skPaint) { canvas_->drawRegion(region, skPaint); });
}

void SkiaCanvas::DrawRoundRect(const Rect& rect, const Brush& paint, float rx, float ry) {
    const SkRRect rounded = SkRRect::MakeRectXY(rect.ToSkRect(), rx, ry);
    Draw(paint, [&](const SkPaint& skPaint) {
        canvas_->drawRRect(CloseSeams(rounded, *canvas_, skPaint), skPaint);
    });
}

void SkiaCanvas::DrawArc(const Rect& oval, float startAngle, float sweepAngle, bool useCenter,
                         const Brush& paint) {
    if (!std::isfinite(startAngle) || !std::isfinite(sweepAngle)) {
        return;
    }
    // At a large start angle Skia never finds the end of an almost full arc.
    const float start = std::fmod(startAngle, 360.0f);
    const float sweep = LimitTurns(sweepAngle);
    Draw(paint, [&](const SkPaint& skPaint) {
        canvas_->drawArc(oval.ToSkRect(), start, sweep, useCenter, skPaint);
    });
}

void SkiaCanvas::DrawPath(const QORPath& path, const Brush& paint) {
    const SkPath& skPath = QORPathSkia::Of(path);
    Draw(paint, [&](const SkPaint& skPaint) {
        canvas_->drawPath(CloseSeams(skPath, *canvas_, skPaint), skPaint);
    });
}

void SkiaCanvas::DrawLine(const QORPoint& from, const QORPoint& to, const Brush& paint) {
    Draw(paint, [&](const SkPaint& skPaint) {
        canvas_->drawLine(ToSkPoint(from), ToSkPoint(to), skPaint);
    });
}

void SkiaCanvas::DrawLines(const float* points, int count, int length, const Brush& paint) {
    if (points == nullptr || count > length || count <= 0) {
        return;
    }
    const int pointCount = count / 2;  // each point has an x and a y
    Draw(paint, [&](const SkPaint& skPaint) {
        canvas_->drawPoints(SkCanvas::kLines_PointMode, pointCount, AsSkPoints(points), skPaint);
    });
}

void SkiaCanvas::DrawPoint(float x, float y, const Brush& paint) {
    Draw(paint, [&](const SkPaint& skPaint) { canvas_->drawPoint(x, y, skPaint); });
}

void SkiaCanvas::DrawPoints(int count, const float* points, const Brush& paint) {
    if (points == nullptr || count <= 0) {
        return;
    }
    Draw(paint, [&](const SkPaint& skPaint) {
        canvas_->drawPoints(SkCanvas::kPoints_PointMode, count, AsSkPoints(points), skPaint);
    });
}

void SkiaCanvas::DrawPaint(const Brush& paint) {
    Draw(paint, [&](const SkPaint& skPaint) { canvas_->drawPaint(skPaint); });
}

void SkiaCanvas::DrawColor(uint32_t argb, SkBlendMode mode) {
    if (canvas_ != nullptr) {
        canvas_->drawColor(argb, mode);
    }
}

void SkiaCanvas::Clear() {
    DrawColor(SK_ColorTRANSPARENT, SkBlendMode::kSrc);
}

void SkiaCanvas::DrawPicture(sk_sp<SkPicture> picture) {
    if (canvas_ != nullptr && picture != nullptr) {
        picture->playback(canvas_);
    }
}

void SkiaCanvas::DrawPolylineShadow(const std::vector<QORPoint>& points, const QORPoint& start,
                                    const QORPoint& end, const QORPaint& paint) {
    if (points.empty()) {
        return;
    }
    std::array<SkColor, 2> colors{paint.GetColor(), paint.GetColor()};
    const std::vector<int64_t>& gradientColors = paint.GetGradientShaderColors();
    for (size_t i = 0; i < std::min(colors.size(), gradientColors.size()); ++i) {
        colors[i] = static_cast<SkColor>(gradientColors[i]);
    }
    const SkPoint gradientEnds[] = {ToSkPoint(start), ToSkPoint(end)};
    Brush gradient(paint);
    gradient.SetShader(SkGradientShader::MakeLinear(
        gradientEnds, colors.data(), /*positions=*/nullptr, /*count=*/2, SkTileMode::kClamp));

    std::vector<SkPoint> cornerPoints;
    std::transform(points.begin(), points.end(), std::back_inserter(cornerPoints), ToSkPoint);
    const SkPath polygon = SkPath::Polygon(
        cornerPoints.data(), static_cast<int>(cornerPoints.size()), /*isClosed=*/true);
    Draw(gradient, [&](const SkPaint& skPaint) { canvas_->drawPath(polygon, skPaint); });
}

void SkiaCanvas::DrawVertices(SkVertices::VertexMode mode, const float* positions,
                              const float* texCoords, const int* colors, const uint16_t* indices,
                              int positionCount, int indexCount, const Brush& paint) {
    const int vertexCount = positionCount / 2;
    if (indices == nullptr) {
        indexCount = 0;
    }
    if (!AreVerticesValid(mode, positions, vertexCount, indices, indexCount)) {
        return;
    }
    DrawSkVertices(
        SkVertices::MakeCopy(mode, vertexCount, AsSkPoints(positions), AsSkPoints(texCoords),
                             reinterpret_cast<const SkColor*>(colors), indexCount, indices),
        paint);
}

void SkiaCanvas::DrawSkVertices(const sk_sp<SkVertices>& vertices, const Brush& paint) {
    Draw(
        paint,
        [&](const SkPaint& skPaint) {
            if (skPaint.getShader() == nullptr) {
                // kDst keeps the colours of the vertices. kModulate would multiply them by the
                // paint's colour, which is black unless set.
                canvas_->drawVertices(vertices, SkBlendMode::kDst, skPaint);
            } else {
                canvas_->drawVertices(vertices, SkBlendMode::kModulate, MoveAlphaToShader(skPaint));
            }
        },
        ShadowOf::PICTURE);
}

void SkiaCanvas::DrawShadow(const QORPath& path, const ShadowInfo& info) {
    if (canvas_ != nullptr) {
        DrawShadow(canvas_, path, info);
    }
}

void SkiaCanvas::DrawShadow(SkCanvas* canvas, const QORPath& path, const ShadowInfo& info) {
    if (canvas == nullptr) {
        LogError("SkiaCanvas::DrawShadow, canvas is null.");
        return;
    }
    // Most shadows can be put together from cached pictures. That is many times as fast.
    thread_local ShadowCorners shadowCorners;
    const bool isDrawn = shadowCorners.Draw(*canvas, QORPathSkia::Of(path), info);
    if (!isDrawn) {
        ShadowCorners::DrawWithSkia(*canvas, QORPathSkia::Of(path), info);
    }
}

// Text. ------------------------------------------------------------------------------------------

void SkiaCanvas::DrawText(const QORPaint& paint, const std::string& utf8, float x, float y) {
    DrawText(paint, TextUtils::StringToU16(utf8), x, y, /*decoration=*/nullptr);
}

void SkiaCanvas::DrawText(const QORPaint& paint, const std::wstring& text, float x, float y,
                          std::shared_ptr<Decoration> decoration) {
    DrawText(paint, TextUtils::WstringToU16(text), x, y, std::move(decoration));
}

void SkiaCanvas::DrawText(const QORPaint& paint, const std::u16string& text, float x, float y,
                          std::shared_ptr<Decoration> decoration) {
    if (text.empty()) {
        return;
    }
    // A line feed at the end is not drawn.
    const size_t length = text.back() == u'\n' ? text.size() - 1 : text.size();
    DrawText(paint, reinterpret_cast<const uint16_t*>(text.data()), length, x, y,
             std::move(decoration));
}

void SkiaCanvas::DrawText(const QORPaint& paint, const uint16_t* text, size_t length, float x,
                          float y, std::shared_ptr<Decoration> decoration) {
    if (canvas_ != nullptr) {
        Text::DrawText(canvas_, /*holder=*/nullptr, paint, text, length, x, y, decoration);
    }
}

void SkiaCanvas::DrawTextOnPath(const QORPaint& paint, const std::u16string& text,
                                const QORPath& path, float hOffset, float vOffset) {
    if (canvas_ != nullptr) {
        Text::DrawTextOnPath(*canvas_, paint, text, path, hOffset, vOffset);
    }
}

void SkiaCanvas::DrawTextBlob(const Brush& paint, sk_sp<SkTextBlob> blob, float x, float y) {
    if (blob == nullptr) {
        return;
    }
    Draw(paint, [&](const SkPaint& skPaint) { canvas_->drawTextBlob(blob, x, y, skPaint); });
}

}  // namespace KIVO::QOR
