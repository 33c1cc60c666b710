#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "include/core/SkMatrix.h"
#include "include/core/SkPath.h"
#include "qorcoreui_adapter/geometry/matrix.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// An outline of lines and curves.
class QORPath {
public:
    using HandleType = QORPath;

    enum class FillType : int {
        WINDING = 0,
        EVEN_ODD = 1,
        INVERSE_WINDING = 2,
        INVERSE_EVEN_ODD = 3
    };
    /// Any value but COUNTER_CLOCKWISE counts as clockwise.
    enum class Direction : int { CLOCKWISE = 0, COUNTER_CLOCKWISE = 1 };
    /// Any value but LARGE counts as small.
    enum class ArcSize : int { SMALL = 0, LARGE = 1 };
    /// Whether an added path starts a contour of its own or goes on from the last point.
    enum class AddMode : int { APPEND = 0, EXTEND = 1 };
    using Point = Vector2<float>;

    /// A new empty path, owned by the caller.
    static QORPath* CreateQORPath();
    /// A copy, owned by the caller.
    static QORPath* CloneQORPath(const QORPath& path);

    virtual ~QORPath() = default;

    virtual FillType GetFillType() const = 0;
    /// A value beyond the four is logged and sets WINDING.
    virtual void SetFillType(FillType type) = 0;

    // The verbs. Those that begin with R take points relative to the last one.
    virtual void MoveTo(const Point& point) = 0;
    virtual void RMoveTo(const Point& delta) = 0;
    virtual void LineTo(const Point& point) = 0;
    virtual void RLineTo(const Point& delta) = 0;
    virtual void QuadTo(const Point& control, const Point& end) = 0;
    virtual void RQuadTo(const Point& control, const Point& end) = 0;
    virtual void ConicTo(const Point& control, const Point& end, float weight) = 0;
    virtual void RConicTo(const Point& control, const Point& end, float weight) = 0;
    virtual void CubicTo(const Point& control1, const Point& control2, const Point& end) = 0;
    virtual void RCubicTo(const Point& control1, const Point& control2, const Point& end) = 0;
    /// An arc that touches the lines to `corner` and from there to `end`.
    virtual void ArcTo(const Point& corner, const Point& end, float radius) = 0;
    /// An arc of an ellipse as in SVG; the rotation is in degrees.
    virtual void ArcTo(const Point& radii, float xAxisRotate, ArcSize size, Direction direction,
                       const Point& end) = 0;
    /// Angles are in degrees.
    virtual void ArcTo(const Rect& oval, float startAngle, float sweepAngle, bool forceMoveTo) = 0;
    virtual void Close() = 0;
    /// Empties the path and frees its storage.
    virtual void Reset() = 0;

    virtual void AddPoly(const std::vector<Point>& points, bool close) = 0;
    virtual void AddRect(const Rect& rect, Direction direction) = 0;
    virtual void AddOval(const Rect& oval, Direction direction) = 0;
    virtual void AddCircle(const Point& center, float radius, Direction direction) = 0;
    /// `radii` holds x and y for each corner: `count` must be 8, or nothing is added.
    virtual void AddRoundRect(const Rect& rect, const float* radii, int count,
                              Direction direction) = 0;
    virtual void AddArc(const Rect& oval, float startAngle, float sweepAngle) = 0;
    /// A path may be added to itself.
    virtual void AddPath(const QORPath& path) = 0;

    virtual bool IsEmpty() const = 0;
    /// The box around all points, also those that only bend a curve.
    virtual void ComputeBounds(Rect& bounds) const = 0;
    virtual void Offset(float dx, float dy) = 0;
    /// Empties the path, but keeps its storage for what comes next.
    virtual void Rewind() = 0;
    virtual void Transform(const Matrix3<float>& matrix) = 0;
    /// Into `destination`, or in place for null.
    virtual void Transform(const SkMatrix& matrix, QORPath* destination) = 0;
    virtual void Set(const QORPath& path) = 0;
    virtual void SetLastPoint(float x, float y) = 0;
    virtual bool IsConvex() const = 0;
    virtual bool IsInterpolatable(const QORPath& other) const = 0;
    /// Weight 1 gives this path, 0 the ending. False, with `out` as it was, when their verbs
    /// differ.
    virtual bool Interpolate(const QORPath& ending, float weight, QORPath& out) const = 0;
    virtual bool IsInverseFillType() const = 0;
    virtual void ToggleInverseFillType() = 0;
    /// When it is one, `bounds` receives the oval.
    virtual bool IsOval(Rect& bounds) const = 0;
    virtual bool IsLastContourClosed() const = 0;
    virtual bool IsFinite() const = 0;
    virtual bool IsVolatile() const = 0;
    virtual void SetIsVolatile(bool isVolatile) = 0;
    virtual int CountPoints() const = 0;
    virtual void Swap(QORPath& other) = 0;
    /// The box around the outline itself.
    virtual void ComputeTightBounds(Rect& bounds) const = 0;
    /// False also where finding out would cost too much.
    virtual bool ConservativelyContainsRect(const Rect& rect) const = 0;
    virtual void IncReserve(int extraPoints) = 0;
    virtual void ShrinkToFit() = 0;

    virtual void RMoveTo(float dx, float dy) = 0;
    virtual void RQuadTo(float dx1, float dy1, float dx2, float dy2) = 0;
    virtual void RConicTo(float dx1, float dy1, float dx2, float dy2, float weight) = 0;
    /// `start` is the index of the first point.
    virtual void AddRect(const Rect& rect, Direction direction, unsigned start) = 0;
    virtual void AddOval(const Rect& oval, Direction direction, unsigned start) = 0;
    virtual void AddRoundRect(const Rect& rect, float rx, float ry, Direction direction) = 0;
    virtual void AddPath(const QORPath& path, AddMode mode) = 0;
    virtual void AddPath(const QORPath& path, float dx, float dy, AddMode mode) = 0;
    virtual void AddPath(const QORPath& path, const SkMatrix& matrix, AddMode mode) = 0;
    virtual void ReverseAddPath(const QORPath& path) = 0;
    /// Into `destination`; null is logged and changes nothing.
    virtual void Offset(float dx, float dy, QORPath* destination) = 0;
    /// False when there is none.
    virtual bool GetLastPoint(Point& point) const = 0;
    virtual bool Contains(float x, float y) const = 0;
    virtual bool IsValid() const = 0;
    virtual int CountVerbs() const = 0;
    virtual void UpdateBoundsCache() = 0;
};

}  // namespace KIVO::QOR
