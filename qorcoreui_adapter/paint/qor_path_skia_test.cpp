/*
 * Tests the Skia-backed paths, the path measure and the matrix product through their results.
 * Outlines with simple coordinates are compared as SVG text, which also fixes the order and
 * direction of segments. Curves are checked by their tight bounds or by points inside and outside,
 * where exact text would depend on how Skia splits them. Tests of refused arguments capture
 * standard output around the call, compare the whole log line and then look at what the path
 * holds.
 */
#include "qorcoreui_adapter/paint/qor_path_skia.h"

#include <memory>
#include <string>

#include "gtest/gtest.h"
#include "include/utils/SkParsePath.h"
#include "qorcoreui_adapter/paint/qor_path_measure.h"

namespace KIVO::QOR {
namespace {

using Direction = QORPath::Direction;

// Rect takes the upper left corner, the width and the height.
const Rect SQUARE(0, 0, 10, 10);

/// Returns the path as SVG path data. Conics become quadratic curves.
std::string Svg(const QORPath& path) {
    // Absolute encoding writes relative segments with their final coordinates, so the tests see
    // where the offsets led.
    SkString text;
    SkParsePath::ToSVGString(QORPathSkia::Of(path), &text, SkParsePath::PathEncoding::Absolute);
    // The returned std::string copies the characters before `text` is destroyed.
    return text.c_str();
}

// Tight bounds leave out control points that lie off the curve.
Rect BoundsOf(const QORPath& path) {
    Rect bounds;
    path.ComputeTightBounds(bounds);
    return bounds;
}

/// Returns three sides of SQUARE, without the left one.
std::unique_ptr<QORPath> NewOpenSquare() {
    std::unique_ptr<QORPath> path(QORPath::CreateQORPath());
    // The sides follow in the order top, right, bottom, which the lengths in the measure tests
    // rely on.
    path->AddPoly({{0, 0}, {10, 0}, {10, 10}, {0, 10}}, /*close=*/false);
    return path;
}

std::unique_ptr<QORPathMeasure> NewMeasure(const QORPath& path, bool forceClosed) {
    return std::unique_ptr<QORPathMeasure>(QORPathMeasure::CreateQORPathMeasure(path, forceClosed));
}

TEST(QORPath, AddsAbsoluteAndRelativeSegments) {
    QORPathSkia path;
    // The relative move counts from (1, 2) and so begins a second contour at (2, 3). Close returns
    // there, which the text shows as L2 3Z.
    path.MoveTo({1, 2});
    path.RMoveTo(QORPath::Point(1, 1));
    path.LineTo({5, 5});
    path.RLineTo({1, 2});
    path.QuadTo({1, 2}, {3, 4});
    path.RQuadTo(QORPath::Point(1, 2), QORPath::Point(3, 4));
    path.RQuadTo(1, 2, 3, 4);
    path.CubicTo({1, 2}, {3, 4}, {5, 6});
    // The three offsets count from (5, 6), where the curve before ended, so they give (6, 8), (8,
    // 10) and (10, 12).
    path.RCubicTo({1, 2}, {3, 4}, {5, 6});
    path.Close();
    EXPECT_EQ(Svg(path),
              "M1 2M2 3L5 5L6 7Q1 2 3 4Q4 6 6 8Q7 10 9 12C1 2 3 4 5 6C6 8 8 10 10 12L2 3Z");
    EXPECT_EQ(path.CountVerbs(), 10);  // each call above has added one
    EXPECT_TRUE(path.IsLastContourClosed());
}

TEST(QORPath, AddsAbsoluteAndRelativeConics) {
    // Each conic leads around the origin, from one axis to the next.
    QORPathSkia conics;
    conics.MoveTo({10, 0});
    conics.ConicTo({10, 10}, {0, 10}, 0.5f);
    // From (0, 10) the offsets give the control point (-10, 10) and the end (-10, 0). The float
    // overload continues from there to (0, -10).
    conics.RConicTo(QORPath::Point(-10, 0), QORPath::Point(-10, -10), 0.5f);
    conics.RConicTo(0, -10, 10, -10, 0.5f);

    EXPECT_EQ(BoundsOf(conics), Rect(-10, -10, 20, 20));
    QORPath::Point last;
    EXPECT_TRUE(conics.GetLastPoint(last));
    EXPECT_EQ(last, QORPath::Point(0, -10));
}

TEST(QORPath, EmptyPathHasNoLastPoint) {
    QORPath::Point last;
    EXPECT_FALSE(QORPathSkia().GetLastPoint(last));
}

TEST(QORPath, TangentArcRoundsCorner) {
    QORPathSkia tangent;
    tangent.MoveTo({0, 0});
    tangent.ArcTo(/*corner=*/QORPath::Point(10, 0), /*end=*/QORPath::Point(10, 10), /*radius=*/4);
    // The arc has its centre at (6, 4). This point is about 3.6 away from it and so inside the
    // radius of 4, while the next one is about 5.4 away.
    EXPECT_TRUE(tangent.Contains(8, 1.0f));
    EXPECT_FALSE(tangent.Contains(9.8f, 0.2f));  // cut off with the corner
}

TEST(QORPath, EllipseArcFollowsSizeAndDirection) {
    struct Case {
        QORPath::ArcSize size;
        Direction direction;
        Rect bounds;
    };
    using Size = QORPath::ArcSize;
    // The arc leads from (0, 0) to (10, 10) with a radius of 10, around (10, 0) or (0, 10).
    const Case cases[] = {
        {Size::LARGE, Direction::CLOCKWISE, Rect(0, -10, 20, 20)},
        {Size::LARGE, Direction::COUNTER_CLOCKWISE, Rect(-10, 0, 20, 20)},
        {Size::SMALL, Direction::CLOCKWISE, Rect(0, 0, 10, 10)},
        {static_cast<Size>(5), static_cast<Direction>(5), Rect(0, 0, 10, 10)},  // unknown values
    };
    for (const Case& c : cases) {
        QORPathSkia path;
        path.MoveTo({0, 0});
        path.ArcTo(/*radii=*/{10, 10}, /*xAxisRotate=*/0, c.size, c.direction, /*end=*/{10, 10});
        const Rect bounds = BoundsOf(path);
        // Skia computes the arc in floats from radii and end points, so the bounds are compared
        // with a tolerance.
        EXPECT_NEAR(bounds.x, c.bounds.x, 0.01);
        EXPECT_NEAR(bounds.y, c.bounds.y, 0.01);
        EXPECT_NEAR(bounds.width, c.bounds.width, 0.01);
        EXPECT_NEAR(bounds.height, c.bounds.height, 0.01);
    }
}

TEST(QORPath, OvalArcContinuesFromLastPoint) {
    // A line leads from the centre of the circle to the arc, so the path is a quarter of the disc.
    QORPathSkia sector;
    sector.MoveTo({10, 10});
    sector.ArcTo(Rect(0, 0, 20, 20), /*startAngle=*/0, /*sweepAngle=*/90, /*forceMoveTo=*/false);
    // This shows the line from the centre: with the arc and its chord alone, the point would be
    // outside, since 14 + 14 is less than the 30 of the chord from (20, 10) to (10, 20).
    EXPECT_TRUE(sector.Contains(14, 14));
    EXPECT_FALSE(sector.Contains(6, 14));
}

// With such a start angle, Skia alone would never finish an arc that is almost a full turn.
TEST(QORPath, AlmostFullArcAllowsHugeStartAngle) {
    // The product is exact in a float, so it reduces to exactly 0. Neighbouring floats are 32768
    // apart here, so adding 359.5 would change nothing.
    constexpr float START = 360.0f * (1 << 30);  // the same place as 0 degrees
    QORPathSkia expected;
    expected.AddArc(SQUARE, 0, 359.5f);

    QORPathSkia added;
    added.AddArc(SQUARE, START, 359.5f);
    EXPECT_EQ(Svg(added), Svg(expected));

    QORPathSkia continued;
    // With `forceMoveTo` the arc begins its own contour as in AddArc, so both give the same text.
    continued.ArcTo(SQUARE, START, 359.5f, /*forceMoveTo=*/true);
    EXPECT_EQ(Svg(continued), Svg(expected));
}

TEST(QORPath, TogglesInverseFillType) {
    QORPathSkia path;
    path.SetFillType(QORPath::FillType::INVERSE_EVEN_ODD);
    EXPECT_TRUE(path.IsInverseFillType());
    path.ToggleInverseFillType();
    // The toggle changes only the inversion; the even-odd rule stays.
    EXPECT_EQ(path.GetFillType(), QORPath::FillType::EVEN_ODD);
}

TEST(QORPath, UnknownFillTypeIsLoggedAndSetsWinding) {
    QORPathSkia path;
    for (int unknown : {7, 4, -1}) {
        // A new path already has WINDING. Setting another type in each round proves that the
        // unknown value brought it back.
        path.SetFillType(QORPath::FillType::EVEN_ODD);
        // Capturing must begin before the call that logs, and GetCapturedStdout ends it.
        testing::internal::CaptureStdout();
        path.SetFillType(static_cast<QORPath::FillType>(unknown));
        // The fields (Output)(60) are in every line.
        EXPECT_EQ(testing::internal::GetCapturedStdout(),
                  "[ERROR][QOR](Output)(60)SetFillType error\n");
        EXPECT_EQ(path.GetFillType(), QORPath::FillType::WINDING);
    }
}

TEST(QORPath, AddsShapesInGivenDirection) {
    QORPathSkia path;
    path.AddRect(SQUARE, Direction::COUNTER_CLOCKWISE);
    // From (10, 10) clockwise, the next corners are (0, 10), (0, 0) and (10, 0).
    path.AddRect(SQUARE, Direction::CLOCKWISE, /*start=*/2);  // begins at the lower right corner
    EXPECT_EQ(Svg(path), "M0 0L0 10L10 10L10 0L0 0ZM10 10L0 10L0 0L10 0L10 10Z");
}

TEST(QORPath, InnerShapeWithOtherDirectionIsHole) {
    QORPathSkia ring;
    ring.AddCircle({0, 0}, 10, Direction::CLOCKWISE);
    ring.AddOval(Rect(-5, -5, 10, 10), Direction::COUNTER_CLOCKWISE);
    // Under the default winding rule the two directions cancel out at the centre: 1 - 1 = 0. The
    // point (0, 7) lies between the radii 5 and 10, so only the circle counts there.
    EXPECT_FALSE(ring.Contains(0, 0));
    EXPECT_TRUE(ring.Contains(0, 7));
}

TEST(QORPath, AddPolyIgnoresEmptyList) {
    QORPathSkia poly;
    poly.AddPoly({{0, 0}, {10, 0}, {0, 10}}, /*close=*/true);
    poly.AddPoly({}, /*close=*/true);
    EXPECT_EQ(Svg(poly), "M0 0L10 0L0 10L0 0Z");
}

TEST(QORPath, RoundRectNeedsEightRadii) {
    // The first pair holds the x and y radius of the upper left corner. The other corners stay
    // square.
    const float onlyUpperLeft[] = {4, 4, 0, 0, 0, 0, 0, 0};
    QORPathSkia path;
    path.AddRoundRect(SQUARE, onlyUpperLeft, /*count=*/8, Direction::CLOCKWISE);
    EXPECT_FALSE(path.Contains(0.5f, 0.5f));
    EXPECT_TRUE(path.Contains(9.5f, 9.5f));

    // Emptied so that the last check can show that the refused call added nothing.
    path.Reset();
    testing::internal::CaptureStdout();
    path.AddRoundRect(SQUARE, onlyUpperLeft, /*count=*/4, Direction::CLOCKWISE);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)QORPathSkia: invalid arraySize\n");
    EXPECT_TRUE(path.IsEmpty());
}

TEST(QORPath, AddedPathIsAppendedOrExtendsContour) {
    QORPathSkia line;
    line.MoveTo({0, 0});
    line.LineTo({1, 1});
    // Lets `add` extend a copy of the line, and returns the copy as SVG path data.
    const auto added = [&line](const auto& add) {
        // A fresh copy for each case keeps the results independent of one another.
        QORPathSkia path(line.GetSkiaPath());
        add(path);
        return Svg(path);
    };
    using Mode = QORPath::AddMode;
    EXPECT_EQ(added([&](QORPath& p) { p.AddPath(line); }), "M0 0L1 1M0 0L1 1");
    // Extending replaces the move of the added path by a line, here from (1, 1) back to (0, 0).
    EXPECT_EQ(added([&](QORPath& p) { p.AddPath(line, Mode::EXTEND); }), "M0 0L1 1L0 0L1 1");
    EXPECT_EQ(added([&](QORPath& p) { p.AddPath(line, 2, 3, Mode::APPEND); }), "M0 0L1 1M2 3L3 4");
    // The scale applies to the added line only: its end (1, 1) becomes (2, 3).
    EXPECT_EQ(added([&](QORPath& p) { p.AddPath(line, SkMatrix::Scale(2, 3), Mode::EXTEND); }),
              "M0 0L1 1L0 0L2 3");
    EXPECT_EQ(added([&](QORPath& p) { p.ReverseAddPath(line); }), "M0 0L1 1M1 1L0 0");
}

TEST(QORPath, TransformsIntoDestination) {
    const SkPath line = SkPath::Line({1, 2}, {3, 4});
    QORPathSkia path(line);
    QORPathSkia other;
    path.Offset(10, 20, &other);
    EXPECT_EQ(Svg(other), "M11 22L13 24");
    // `other` still holds the result of Offset. The expected text shows that the new result
    // replaces it and is not appended.
    path.Transform(SkMatrix::Scale(2, 3), &other);
    EXPECT_EQ(Svg(other), "M2 6L6 12");
    EXPECT_EQ(path.GetSkiaPath(), line);
}

TEST(QORPath, TransformsInPlaceWithoutDestination) {
    QORPathSkia path(SkPath::Line({1, 2}, {3, 4}));
    path.Transform(SkMatrix::Scale(2, 1), /*destination=*/nullptr);  // doubles x
    EXPECT_EQ(Svg(path), "M2 2L6 4");
    // The rows give x' = y + 5 and y' = x, so (2, 2) becomes (7, 2) and (6, 4) becomes (9, 6).
    path.Transform(Matrix3<float>({0, 1, 5, 1, 0, 0, 0, 0, 1}));  // swaps x and y, moves x by 5
    EXPECT_EQ(Svg(path), "M7 2L9 6");
}

TEST(QORPath, OffsetWithoutDestinationIsOnlyLogged) {
    QORPathSkia path(SkPath::Line({1, 2}, {3, 4}));
    testing::internal::CaptureStdout();
    path.Offset(10, 20, /*destination=*/nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)JNI: pathPtr is nullptr\n");
    EXPECT_EQ(Svg(path), "M1 2L3 4");
}

TEST(QORPath, SwapExchangesContents) {
    QORPathSkia path;
    // A line in an empty path starts at (0, 0), hence the M0 0 in the expected text.
    path.LineTo({7, 2});
    QORPathSkia other;
    other.LineTo({2, 6});
    path.Swap(other);
    EXPECT_EQ(Svg(path), "M0 0L2 6");
    EXPECT_EQ(Svg(other), "M0 0L7 2");
}

TEST(QORPath, InterpolatesOnlyPathsWithSameVerbs) {
    QORPathSkia from;
    from.MoveTo({0, 0});
    from.QuadTo({0, 0}, {0, 0});
    QORPathSkia to;
    to.MoveTo({0, 10});
    to.QuadTo({10, 20}, {30, 0});
    QORPathSkia lines;  // as many points, but other verbs
    lines.MoveTo({0, 10});
    lines.LineTo({10, 20});
    lines.LineTo({30, 0});

    // `out` begins with known contents, so the check after the failed call can show that they were
    // kept.
    QORPathSkia out = lines;
    EXPECT_FALSE(from.Interpolate(lines, 0.5f, out));
    EXPECT_EQ(Svg(out), Svg(lines));

    EXPECT_TRUE(from.Interpolate(to, 0.5f, out));
    const std::string half = Svg(out);
    // Half way, the control point between (0, 0) and (10, 20) is (5, 10), and the end between (0,
    // 0) and (30, 0) is (15, 0).
    EXPECT_NE(half.find("Q5 10 15 0"), std::string::npos) << half;

    // The result may replace the path itself.
    EXPECT_TRUE(from.Interpolate(to, 0.5f, from));
    EXPECT_EQ(Svg(from), half);
}

TEST(QORPath, IsOvalSetsBoundsOnlyForOval) {
    QORPathSkia path;
    path.AddOval(Rect(1, 2, 3, 4), Direction::CLOCKWISE);
    Rect bounds;
    EXPECT_TRUE(path.IsOval(bounds));
    EXPECT_EQ(bounds, Rect(1, 2, 3, 4));
    // Skia regards a path as an oval only while it holds nothing else, so one more line ends that.
    path.LineTo({0, 0});
    // Cleared so that a write by the failing call would show.
    bounds = Rect();
    EXPECT_FALSE(path.IsOval(bounds));
    EXPECT_EQ(bounds, Rect());
}

TEST(QORPath, CloneOutlivesOriginal) {
    std::unique_ptr<QORPath> path = NewOpenSquare();
    const std::unique_ptr<QORPath> clone(QORPath::CloneQORPath(*path));
    // This is the reset of the unique_ptr, which deletes the path, and not QORPath::Reset.
    path.reset();
    EXPECT_EQ(BoundsOf(*clone), SQUARE);
}

TEST(QORPathMeasure, MeasuresCopyOfPath) {
    std::unique_ptr<QORPath> path = NewOpenSquare();
    const std::unique_ptr<QORPathMeasure> open = NewMeasure(*path, /*forceClosed=*/false);
    const std::unique_ptr<QORPathMeasure> closed = NewMeasure(*path, /*forceClosed=*/true);
    // Deletes the path before the first query, so the lengths must come from the copies.
    path.reset();
    EXPECT_EQ(open->GetLength(), 30);    // three sides
    EXPECT_EQ(closed->GetLength(), 40);  // all four sides
}

TEST(QORPathMeasure, GetSegmentAppendsPartOfContour) {
    const std::unique_ptr<QORPathMeasure> closed =
        NewMeasure(*NewOpenSquare(), /*forceClosed=*/true);
    QORPathSkia segment;
    segment.MoveTo({50, 50});
    segment.LineTo({60, 60});
    // From the middle of the third side to the middle of the last.
    EXPECT_TRUE(closed->GetSegment(/*start=*/25, /*stop=*/35, segment, /*startWithMoveTo=*/true));
    EXPECT_EQ(Svg(segment), "M50 50L60 60M5 10L0 10L0 5");
}

TEST(QORPathMeasure, GetSegmentFailsIfStopIsBeforeStart) {
    const std::unique_ptr<QORPathMeasure> open =
        NewMeasure(*NewOpenSquare(), /*forceClosed=*/false);
    QORPathSkia segment;
    // Both lengths lie on the contour, which is 30 long, so the failure comes from their order
    // alone.
    EXPECT_FALSE(open->GetSegment(/*start=*/20, /*stop=*/10, segment, /*startWithMoveTo=*/true));
}

TEST(SkiaConverter, MultipliesFullMatrices) {
    const SkMatrix a = SkMatrix::MakeAll(1, 2, 3, 4, 5, 6, 7, 8, 9);
    const SkMatrix b = SkMatrix::MakeAll(1, 0, 2, 0, 1, 0, 3, 0, 1);
    // The first element is 1 * 1 + 2 * 0 + 3 * 3 = 10. With the factors exchanged it would be 1 *
    // 1 + 0 * 4 + 2 * 7 = 15, so the test also fixes the order.
    EXPECT_EQ(SkiaConverter::MultiplySkMatrix(a, b),
              SkMatrix::MakeAll(10, 2, 5, 22, 5, 14, 34, 8, 23));
}

}  // namespace
}  // namespace KIVO::QOR
