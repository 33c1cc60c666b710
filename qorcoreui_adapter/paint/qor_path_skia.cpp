/*
 * Carries out path operations on the SkPath inside a QORPathSkia, mostly by unpacking points,
 * rectangles and enums into the matching Skia call. Other paths passed as arguments are unwrapped
 * with Of, so Skia works directly on their contents. Some methods do more than forward: they
 * reduce start angles, replace unknown enum values, refuse arguments that Skia could not handle,
 * or write a result only after success. The matrix helpers at the end turn the adapter's matrices
 * into Skia's and multiply them.
 */
#include "qorcoreui_adapter/paint/qor_path_skia.h"

#include <cmath>

#include "base/logger.h"

namespace KIVO::QOR {

namespace {

/// Removes the full turns from the start angle of an arc. If an arc is almost a full turn, Skia
/// moves its end in small steps until it differs from the start. After some thousand turns a float
/// is too coarse for such steps, and Skia would never stop.
float WithinOneTurn(float degrees) {
    // The sign is kept and the remainder is exact: 810 becomes 90, -450 becomes -90 and 360
    // becomes 0.
    return std::fmod(degrees, 360.0f);
}

SkPathDirection ToSkia(QORPath::Direction direction) {
    // A value outside the enum counts as clockwise.
    return direction == QORPath::Direction::COUNTER_CLOCKWISE ? SkPathDirection::kCCW
                                                              : SkPathDirection::kCW;
}

SkPath::AddPathMode ToSkia(QORPath::AddMode mode) {
    // A value outside the enum counts as APPEND.
    return mode == QORPath::AddMode::EXTEND ? SkPath::kExtend_AddPathMode
                                            : SkPath::kAppend_AddPathMode;
}

}  // namespace

QORPath::FillType QORPathSkia::GetFillType() const {
    // The cast needs FillType and SkPathFillType to use the same numbers, here and in SetFillType.
    return static_cast<FillType>(path_.getFillType());
}

void QORPathSkia::SetFillType(FillType type) {
    // Both ends are checked because the number may be negative. An unknown value such as 4 or -1
    // does not leave the old fill type in place but sets WINDING.
    if (type < FillType::WINDING || type > FillType::INVERSE_EVEN_ODD) {
        LogError("SetFillType error");
        type = FillType::WINDING;
    }
    path_.setFillType(static_cast<SkPathFillType>(type));
}

// The outline. -----------------------------------------------------------------------------------

void QORPathSkia::MoveTo(const Point& point) {
    path_.moveTo(point.x, point.y);
}

void QORPathSkia::RMoveTo(const Point& delta) {
    // Counts from the last point, or from (0, 0) if the path is empty.
    path_.rMoveTo(delta.x, delta.y);
}

void QORPathSkia::RMoveTo(float dx, float dy) {
    path_.rMoveTo(dx, dy);
}

void QORPathSkia::LineTo(const Point& point) {
    // Without an earlier MoveTo, Skia begins the contour at (0, 0). After Close it begins at the
    // start of the closed contour.
    path_.lineTo(point.x, point.y);
}

void QORPathSkia::RLineTo(const Point& delta) {
    path_.rLineTo(delta.x, delta.y);
}

void QORPathSkia::QuadTo(const Point& control, const Point& end) {
    path_.quadTo(control.x, control.y, end.x, end.y);
}

void QORPathSkia::RQuadTo(const Point& control, const Point& end) {
    // Both offsets count from the last point of the path, not from each other. From (3, 4), the
    // offsets (1, 2) and (3, 4) give the control point (4, 6) and the end (6, 8).
    path_.rQuadTo(control.x, control.y, end.x, end.y);
}

void QORPathSkia::RQuadTo(float dx1, float dy1, float dx2, float dy2) {
    path_.rQuadTo(dx1, dy1, dx2, dy2);
}

void QORPathSkia::ConicTo(const Point& control, const Point& end, float weight) {
    // Skia adds a plain line to `end` if the weight is not positive, and a quadratic curve if it
    // is 1.
    path_.conicTo(control.x, control.y, end.x, end.y, weight);
}

void QORPathSkia::RConicTo(const Point& control, const Point& end, float weight) {
    path_.rConicTo(control.x, control.y, end.x, end.y, weight);
}

void QORPathSkia::RConicTo(float dx1, float dy1, float dx2, float dy2, float weight) {
    path_.rConicTo(dx1, dy1, dx2, dy2, weight);
}

void QORPathSkia::CubicTo(const Point& control1, const Point& control2, const Point& end) {
    path_.cubicTo(control1.x, control1.y, control2.x, control2.y, end.x, end.y);
}

void QORPathSkia::RCubicTo(const Point& control1, const Point& control2, const Point& end) {
    path_.rCubicTo(control1.x, control1.y, control2.x, control2.y, end.x, end.y);
}

void QORPathSkia::ArcTo(const Point& corner, const Point& end, float radius) {
    // The path stops where the arc touches the second line, not at `end`. From (0, 0) with corner
    // (10, 0), end (10, 10) and radius 4, it gets a line to (6, 0) and an arc to (10, 4).
    path_.arcTo(corner.x, corner.y, end.x, end.y, radius);
}

void QORPathSkia::ArcTo(const Point& radii, float xAxisRotate, ArcSize size, Direction direction,
                        const Point& end) {
    // An unknown size counts as small. Skia draws a line if a radius is 0, and enlarges radii that
    // are too short to reach `end`.
    path_.arcTo(radii.x, radii.y, xAxisRotate,
                size == ArcSize::LARGE ? SkPath::kLarge_ArcSize : SkPath::kSmall_ArcSize,
                ToSkia(direction), end.x, end.y);
}

void QORPathSkia::ArcTo(const Rect& oval, float startAngle, float sweepAngle, bool forceMoveTo) {
    // Without `forceMoveTo`, a line joins the last point to the start of the arc.
    path_.arcTo(oval.ToSkRect(), WithinOneTurn(startAngle), sweepAngle, forceMoveTo);
}

void QORPathSkia::Close() {
    path_.close();
}

void QORPathSkia::SetLastPoint(float x, float y) {
    // In an empty path this acts like MoveTo.
    path_.setLastPt(x, y);
}

void QORPathSkia::Reset() {
    path_.reset();
}

void QORPathSkia::Rewind() {
    // Clears the outline and the fill type as Reset does, but keeps the memory for the next
    // outline.
    path_.rewind();
}

void QORPathSkia::Set(const QORPath& path) {
    path_ = Of(path);
}

void QORPathSkia::Swap(QORPath& other) {
    // Exchanges the fill types along with the outlines, without copying points.
    path_.swap(Of(other));
}

// Added shapes and paths. ------------------------------------------------------------------------

void QORPathSkia::AddPoly(const std::vector<Point>& points, bool close) {
    // Skia reads an array of SkPoint, so the coordinates are copied into one first.
    std::vector<SkPoint> skPoints;
    skPoints.reserve(points.size());
    for (const Point& point : points) {
        skPoints.push_back(SkPoint::Make(point.x, point.y));
    }
    path_.addPoly(skPoints.data(), static_cast<int>(skPoints.size()), close);
}

void QORPathSkia::AddRect(const Rect& rect, Direction direction) {
    path_.addRect(rect.ToSkRect(), ToSkia(direction));
}

void QORPathSkia::AddRect(const Rect& rect, Direction direction, unsigned start) {
    // Corners count clockwise from the upper left, which is 0, whatever the direction. So 2 is the
    // lower right corner.
    path_.addRect(rect.ToSkRect(), ToSkia(direction), start);
}

void QORPathSkia::AddOval(const Rect& oval, Direction direction) {
    path_.addOval(oval.ToSkRect(), ToSkia(direction));
}

void QORPathSkia::AddOval(const Rect& oval, Direction direction, unsigned start) {
    // Here 0 is the top of the oval, 1 the right, 2 the bottom and 3 the left.
    path_.addOval(oval.ToSkRect(), ToSkia(direction), start);
}

void QORPathSkia::AddCircle(const Point& center, float radius, Direction direction) {
    // Skia adds nothing if the radius is 0 or negative.
    path_.addCircle(center.x, center.y, radius, ToSkia(direction));
}

void QORPathSkia::AddRoundRect(const Rect& rect, const float* radii, int count,
                               Direction direction) {
    // Skia reads eight floats through the pointer, an x and a y radius for each corner from the
    // upper left clockwise. A shorter array would be read beyond its end, so `count` must be the
    // true length.
    if (count != 8) {
        LogError("QORPathSkia: invalid arraySize");
        return;
    }
    path_.addRoundRect(rect.ToSkRect(), radii, ToSkia(direction));
}

void QORPathSkia::AddRoundRect(const Rect& rect, float rx, float ry, Direction direction) {
    path_.addRoundRect(rect.ToSkRect(), rx, ry, ToSkia(direction));
}

void QORPathSkia::AddArc(const Rect& oval, float startAngle, float sweepAngle) {
    // Skia turns a sweep of 360 or more into a whole oval if the start is a multiple of 90
    // degrees. The reduction keeps such multiples: 450 becomes 90.
    path_.addArc(oval.ToSkRect(), WithinOneTurn(startAngle), sweepAngle);
}

void QORPathSkia::AddPath(const QORPath& path) {
    path_.addPath(Of(path));
}

void QORPathSkia::AddPath(const QORPath& path, AddMode mode) {
    path_.addPath(Of(path), ToSkia(mode));
}

void QORPathSkia::AddPath(const QORPath& path, float dx, float dy, AddMode mode) {
    path_.addPath(Of(path), dx, dy, ToSkia(mode));
}

void QORPathSkia::AddPath(const QORPath& path, const SkMatrix& matrix, AddMode mode) {
    // The matrix changes the added points, not those already in this path.
    path_.addPath(Of(path), matrix, ToSkia(mode));
}

void QORPathSkia::ReverseAddPath(const QORPath& path) {
    path_.reverseAddPath(Of(path));
}

// Transformations. -------------------------------------------------------------------------------

void QORPathSkia::Offset(float dx, float dy) {
    path_.offset(dx, dy);
}

void QORPathSkia::Offset(float dx, float dy, QORPath* destination) {
    // Unlike Transform, which works in place without a destination, this overload then changes
    // nothing.
    if (destination == nullptr) {
        LogError("JNI: pathPtr is nullptr");
        return;
    }
    path_.offset(dx, dy, &Of(*destination));
}

void QORPathSkia::Transform(const Matrix3<float>& matrix) {
    path_.transform(SkiaConverter::ConvertMatrix3fToSkMatrix(matrix));
}

void QORPathSkia::Transform(const SkMatrix& matrix, QORPath* destination) {
    path_.transform(matrix, destination != nullptr ? &Of(*destination) : nullptr);
}

bool QORPathSkia::IsInterpolatable(const QORPath& other) const {
    return path_.isInterpolatable(Of(other));
}

// `weight` is the share of this path, not of `ending`: 1 gives this path and 0 gives `ending`. A
// point at x = 0 here and x = 30 in `ending` lands at 22.5 for a weight of 0.25.
bool QORPathSkia::Interpolate(const QORPath& ending, float weight, QORPath& out) const {
    // Skia's interpolate() only compares the numbers of points, so IsInterpolatable is needed too.
    // The result goes to `out` last because `out` may be this path or `ending`.
    SkPath between;
    if (!IsInterpolatable(ending) || !path_.interpolate(Of(ending), weight, &between)) {
        return false;
    }
    Of(out) = between;
    return true;
}

// Queries. ---------------------------------------------------------------------------------------

bool QORPathSkia::IsEmpty() const {
    // A path with a lone MoveTo is not empty, because Skia counts verbs.
    return path_.isEmpty();
}

bool QORPathSkia::IsConvex() const {
    return path_.isConvex();
}

bool QORPathSkia::IsInverseFillType() const {
    return path_.isInverseFillType();
}

void QORPathSkia::ToggleInverseFillType() {
    path_.toggleInverseFillType();
}

bool QORPathSkia::IsOval(Rect& bounds) const {
    SkRect oval;
    // Skia writes to a local rectangle, so `bounds` keeps its value if the path is not an oval.
    if (!path_.isOval(&oval)) {
        return false;
    }
    bounds = Rect::FromSkRect(oval);
    return true;
}

bool QORPathSkia::IsLastContourClosed() const {
    return path_.isLastContourClosed();
}

bool QORPathSkia::IsFinite() const {
    return path_.isFinite();
}

bool QORPathSkia::IsValid() const {
    return path_.isValid();
}

bool QORPathSkia::GetLastPoint(Point& point) const {
    SkPoint last;
    // Fails for an empty path, and then leaves `point` as it was.
    if (!path_.getLastPt(&last)) {
        return false;
    }
    point = Point(last.fX, last.fY);
    return true;
}

bool QORPathSkia::Contains(float x, float y) const {
    return path_.contains(x, y);
}

bool QORPathSkia::ConservativelyContainsRect(const Rect& rect) const {
    // True is certain, but false may also come back for a rectangle that lies inside.
    return path_.conservativelyContainsRect(rect.ToSkRect());
}

void QORPathSkia::ComputeBounds(Rect& bounds) const {
    // These bounds include control points, unlike the tight ones. For a quadratic curve from (0,
    // 0) over (5, 10) to (10, 0) the height is 10 here, but 5 in ComputeTightBounds.
    bounds = Rect::FromSkRect(path_.getBounds());
}

void QORPathSkia::ComputeTightBounds(Rect& bounds) const {
    bounds = Rect::FromSkRect(path_.computeTightBounds());
}

int QORPathSkia::CountPoints() const {
    // Control points count too: a move and a quadratic curve make three points, but two verbs.
    return path_.countPoints();
}

int QORPathSkia::CountVerbs() const {
    return path_.countVerbs();
}

// Hints for Skia. --------------------------------------------------------------------------------

bool QORPathSkia::IsVolatile() const {
    return path_.isVolatile();
}

void QORPathSkia::SetIsVolatile(bool isVolatile) {
    path_.setIsVolatile(isVolatile);
}

void QORPathSkia::IncReserve(int extraPoints) {
    path_.incReserve(extraPoints);
}

void QORPathSkia::ShrinkToFit() {
    // Does nothing: Skia no longer has a public function that releases unused memory of a path.
}

void QORPathSkia::UpdateBoundsCache() {
    // Skia keeps the bounds until the path changes, so a later ComputeBounds need not work them
    // out again.
    path_.updateBoundsCache();
}

// Matrices. --------------------------------------------------------------------------------------

SkMatrix SkiaConverter::ConvertMatrix3fToSkMatrix(const Matrix3<float>& matrix) {
    SkMatrix result;
    // The nine values must be in row order, with the translation in the third and sixth place.
    result.set9(matrix.GetValues().data());
    return result;
}

SkMatrix SkiaConverter::MultiplySkMatrix(const SkMatrix& a, const SkMatrix& b) {
    SkMatrix product;
    // `row` is the index of the first element in a row, so it takes the values 0, 3 and 6. The
    // element at `row + column` joins that row of `a` with a column of `b`. The product therefore
    // maps a point by `b` first and by `a` afterwards.
    for (int row = 0; row < 9; row += 3) {
        for (int column = 0; column < 3; ++column) {
            product.set(row + column, a[row] * b[column] + a[row + 1] * b[3 + column] +
                                          a[row + 2] * b[6 + column]);
        }
    }
    return product;
}

}  // namespace KIVO::QOR
