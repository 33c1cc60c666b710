/*
 * Defines the QORPath that keeps its outline and fill type in a single SkPath, and declares
 * helpers for Skia's matrices. Code that holds a plain QORPath reaches the Skia path through the
 * static Of functions, while code that knows the concrete class can use the getters. Both ways can
 * give direct access to the same member, so a change made through a reference shows in the next
 * call of a path method.
 */
#pragma once

#include "qorcoreui_adapter/paint/qor_path.h"

namespace KIVO::QOR {

/// The only implementation of QORPath.
class QORPathSkia : public QORPath {
public:
    // Starts with an empty outline and Skia's default fill type, WINDING.
    QORPathSkia() = default;
    // Copies are cheap because Skia shares the points between copies until one of them changes.
    explicit QORPathSkia(const SkPath& path) : path_(path) {}

    /// Returns the Skia path inside `path`, which is always a QORPathSkia.
    static const SkPath& Of(const QORPath& path) {
        // The cast is not checked at run time. A second class derived from QORPath would make it
        // undefined behaviour, here and in the overload below.
        return static_cast<const QORPathSkia&>(path).path_;
    }
    // Gives write access, which the methods with an output path need, such as Interpolate and
    // Offset. The reference is valid as long as `path` lives.
    static SkPath& Of(QORPath& path) { return static_cast<QORPathSkia&>(path).path_; }

    // For callers that have a QORPathSkia. GetSkiaPath returns a copy.
    SkPath GetSkiaPath() const { return path_; }
    // Replaces the fill type too, not just the outline.
    void SetSkiaPath(const SkPath& path) { path_ = path; }
    // Changes through this reference act on the path itself. It must not outlive this object.
    SkPath& GetSkiaPathRef() { return path_; }
    const SkPath& GetSkiaPathRef() const { return path_; }

    FillType GetFillType() const override;
    // An unknown type is logged and replaced by WINDING.
    void SetFillType(FillType type) override;
    void MoveTo(const Point& point) override;
    void RMoveTo(const Point& delta) override;
    void LineTo(const Point& point) override;
    void RLineTo(const Point& delta) override;
    void QuadTo(const Point& control, const Point& end) override;
    void RQuadTo(const Point& control, const Point& end) override;
    void ConicTo(const Point& control, const Point& end, float weight) override;
    void RConicTo(const Point& control, const Point& end, float weight) override;
    void CubicTo(const Point& control1, const Point& control2, const Point& end) override;
    void RCubicTo(const Point& control1, const Point& control2, const Point& end) override;
    // Rounds a corner: the arc touches the line from the last point to `corner` and the line from
    // `corner` to `end`.
    void ArcTo(const Point& corner, const Point& end, float radius) override;
    // Draws part of an ellipse from the last point to `end`. `xAxisRotate` turns the ellipse and
    // is in degrees.
    void ArcTo(const Point& radii, float xAxisRotate, ArcSize size, Direction direction,
               const Point& end) override;
    // Angles are in degrees. 0 points to the right and positive sweeps run clockwise on a y axis
    // that points down.
    void ArcTo(const Rect& oval, float startAngle, float sweepAngle, bool forceMoveTo) override;
    void Close() override;
    void Reset() override;
    void AddPoly(const std::vector<Point>& points, bool close) override;
    void AddRect(const Rect& rect, Direction direction) override;
    void AddOval(const Rect& oval, Direction direction) override;
    void AddCircle(const Point& center, float radius, Direction direction) override;
    // `count` must be 8. Otherwise the call is logged and the path stays as it is.
    void AddRoundRect(const Rect& rect, const float* radii, int count,
                      Direction direction) override;
    void AddArc(const Rect& oval, float startAngle, float sweepAngle) override;
    void AddPath(const QORPath& path) override;
    bool IsEmpty() const override;
    void ComputeBounds(Rect& bounds) const override;
    void Offset(float dx, float dy) override;
    void Rewind() override;
    void Transform(const Matrix3<float>& matrix) override;
    // Without a destination it changes this path. With one, it replaces the destination's contents
    // and leaves this path alone.
    void Transform(const SkMatrix& matrix, QORPath* destination) override;
    void Set(const QORPath& path) override;
    void SetLastPoint(float x, float y) override;
    bool IsConvex() const override;
    // True if both paths have the same verbs in the same order and the same conic weights.
    bool IsInterpolatable(const QORPath& other) const override;
    // `out` is changed only on success, and may be this path or `ending`.
    bool Interpolate(const QORPath& ending, float weight, QORPath& out) const override;
    bool IsInverseFillType() const override;
    void ToggleInverseFillType() override;
    bool IsOval(Rect& bounds) const override;
    bool IsLastContourClosed() const override;
    bool IsFinite() const override;
    bool IsVolatile() const override;
    void SetIsVolatile(bool isVolatile) override;
    int CountPoints() const override;
    void Swap(QORPath& other) override;
    void ComputeTightBounds(Rect& bounds) const override;
    bool ConservativelyContainsRect(const Rect& rect) const override;
    void IncReserve(int extraPoints) override;
    void ShrinkToFit() override;
    void RMoveTo(float dx, float dy) override;
    void RQuadTo(float dx1, float dy1, float dx2, float dy2) override;
    void RConicTo(float dx1, float dy1, float dx2, float dy2, float weight) override;
    void AddRect(const Rect& rect, Direction direction, unsigned start) override;
    void AddOval(const Rect& oval, Direction direction, unsigned start) override;
    void AddRoundRect(const Rect& rect, float rx, float ry, Direction direction) override;
    void AddPath(const QORPath& path, AddMode mode) override;
    void AddPath(const QORPath& path, float dx, float dy, AddMode mode) override;
    void AddPath(const QORPath& path, const SkMatrix& matrix, AddMode mode) override;
    void ReverseAddPath(const QORPath& path) override;
    // Needs a destination, whose contents it replaces. This path stays unchanged unless it is the
    // destination itself.
    void Offset(float dx, float dy, QORPath* destination) override;
    bool GetLastPoint(Point& point) const override;
    bool Contains(float x, float y) const override;
    bool IsValid() const override;
    int CountVerbs() const override;
    void UpdateBoundsCache() override;

private:
    // The whole state of the object. Nothing is cached beside it, so the references handed out
    // above cannot make other fields stale.
    SkPath path_;
};

/// Functions for Skia's matrices.
namespace SkiaConverter {
SkMatrix ConvertMatrix3fToSkMatrix(const Matrix3<float>& matrix);
/// Returns the product a x b of the full 3 x 3 matrices.
SkMatrix MultiplySkMatrix(const SkMatrix& a, const SkMatrix& b);
}  // namespace SkiaConverter

}  // namespace KIVO::QOR
