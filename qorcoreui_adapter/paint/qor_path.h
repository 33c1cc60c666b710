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

/// A sequence of contours, which consist of lines and curves.
class QORPath {
public:
    using HandleType = QORPath;  // the host's handles point to this base class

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
    /// APPEND adds the contours of another path as new contours. EXTEND connects the first of them
    /// to the last point with a line.
    enum class AddMode : int { APPEND = 0, EXTEND = 1 };
    using Point = Vector2<float>;

    /// Returns a new empty path, owned by the caller.
    static QORPath* CreateQORPath();
    /// Returns a copy of `path`, owned by the caller.
    static QORPath* CloneQORPath(const QORPath& path);

    virtual ~QORPath() = default;

    virtual FillType GetFillType() const = 0;
    /// An unknown value is logged, and sets WINDING.
    virtual void SetFillType(FillType type) = 0;

    // Lines and curves. Functions that begin with R take all points relative to the last point.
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
    /// Adds an arc that rounds the corner between the line from the last point to `corner` and the
    /// line from `corner` to `end`.
    virtual void ArcTo(const Point& corner, const Point& end, float radius) = 0;
    /// Adds an arc of an ellipse, as the command A does in SVG. The rotation is in degrees.
    virtual void ArcTo(const Point& radii, float xAxisRotate, ArcSize size, Direction direction,
                       const Point& end) = 0;
    /// Adds a part of `oval`. The angles are in degrees. A line connects it to the last point, but
    /// with `forceMoveTo` it begins a new contour.
    virtual void ArcTo(const Rect& oval, float startAngle, float sweepAngle, bool forceMoveTo) = 0;
    virtual void Close() = 0;
    /// Empties the path and frees its storage.
    virtual void Reset() = 0;

    virtual void AddPoly(const std::vector<Point>& points, bool close) = 0;
    virtual void AddRect(const Rect& rect, Direction direction) = 0;
    virtual void AddOval(const Rect& oval, Direction direction) = 0;
    virtual void AddCircle(const Point& center, float radius, Direction direction) = 0;
    /// `radii` holds a radius in x and in y for each corner. Adds nothing unless `count` is 8.
    virtual void AddRoundRect(const Rect& rect, const float* radii, int count,
                              Direction direction) = 0;
    virtual void AddArc(const Rect& oval, float startAngle, float sweepAngle) = 0;
    /// A path may be added to itself.
    virtual void AddPath(const QORPath& path) = 0;

    virtual bool IsEmpty() const = 0;
    /// Sets `bounds` to the box around all points. Control points count too, so it may be larger
    /// than the outline.
    virtual void ComputeBounds(Rect& bounds) const = 0;
    virtual void Offset(float dx, float dy) = 0;
    /// Empties the path, but keeps its storage for new points.
    virtual void Rewind() = 0;
    virtual void Transform(const Matrix3<float>& matrix) = 0;
    /// Writes the transformed path to `destination`. Null transforms this path.
    virtual void Transform(const SkMatrix& matrix, QORPath* destination) = 0;
    virtual void Set(const QORPath& path) = 0;
    virtual void SetLastPoint(float x, float y) = 0;
    virtual bool IsConvex() const = 0;
    virtual bool IsInterpolatable(const QORPath& other) const = 0;
    /// Sets `out` to a path between this path (`weight` 1) and `ending` (`weight` 0). Returns false
    /// and leaves `out` as it is if the two do not consist of the same kinds of lines and curves.
    virtual bool Interpolate(const QORPath& ending, float weight, QORPath& out) const = 0;
    virtual bool IsInverseFillType() const = 0;
    virtual void ToggleInverseFillType() = 0;
    /// If the path is an oval, sets `bounds` to its bounds.
    virtual bool IsOval(Rect& bounds) const = 0;
    virtual bool IsLastContourClosed() const = 0;
    virtual bool IsFinite() const = 0;
    /// A hint for Skia: a volatile path changes or is deleted after it is drawn, so a cache for it
    /// would be of no use.
    virtual bool IsVolatile() const = 0;
    virtual void SetIsVolatile(bool isVolatile) = 0;
    virtual int CountPoints() const = 0;
    virtual void Swap(QORPath& other) = 0;
    /// Sets `bounds` to the smallest box around the outline.
    virtual void ComputeTightBounds(Rect& bounds) const = 0;
    /// Returns true if the path surely contains `rect`. May return false although it does, since a
    /// full test would take too long.
    virtual bool ConservativelyContainsRect(const Rect& rect) const = 0;
    virtual void IncReserve(int extraPoints) = 0;
    virtual void ShrinkToFit() = 0;

    // More overloads and queries. They stand apart from those above because callers outside the
    // engine may rely on the order of the virtual functions.

    virtual void RMoveTo(float dx, float dy) = 0;
    virtual void RQuadTo(float dx1, float dy1, float dx2, float dy2) = 0;
    virtual void RConicTo(float dx1, float dy1, float dx2, float dy2, float weight) = 0;
    /// `start` is the index of the point at which the contour begins.
    virtual void AddRect(const Rect& rect, Direction direction, unsigned start) = 0;
    virtual void AddOval(const Rect& oval, Direction direction, unsigned start) = 0;
    virtual void AddRoundRect(const Rect& rect, float rx, float ry, Direction direction) = 0;
    virtual void AddPath(const QORPath& path, AddMode mode) = 0;
    virtual void AddPath(const QORPath& path, float dx, float dy, AddMode mode) = 0;
    virtual void AddPath(const QORPath& path, const SkMatrix& matrix, AddMode mode) = 0;
    virtual void ReverseAddPath(const QORPath& path) = 0;
    /// Writes the moved path to `destination`. Null is logged, and nothing happens.
    virtual void Offset(float dx, float dy, QORPath* destination) = 0;
    /// Returns false if the path has no points.
    virtual bool GetLastPoint(Point& point) const = 0;
    virtual bool Contains(float x, float y) const = 0;
    virtual bool IsValid() const = 0;
    virtual int CountVerbs() const = 0;
    /// Computes the bounds now and not when they are first needed, so that several threads can then
    /// read the path.
    virtual void UpdateBoundsCache() = 0;
};

}  // namespace KIVO::QOR
