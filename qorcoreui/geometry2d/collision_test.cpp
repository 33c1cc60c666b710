/*
 * Checks the collision functions and the geometry behind them on small shapes whose answers can be
 * worked out by hand. A table of segment pairs feeds two tests: one compares the contact points,
 * the other the plain yes or no answer in both argument orders. The remaining tests build their
 * shapes in place or share the constants below, which nothing modifies, so the tests do not depend
 * on their order. Many cases sit just on either side of a limit, or overlap a bounding box without
 * meeting the shape in it.
 */
#include "qorcoreui/geometry2d/collision.h"

#include <vector>

#include "gtest/gtest.h"

namespace KIVO::QOR {

// GoogleTest finds this through argument-dependent lookup, so it has to stay in the namespace of
// QorVec2. In the unnamed namespace below, it would not be found.
void PrintTo(const QorVec2& p, std::ostream* out) {
    *out << "(" << p.x << ", " << p.y << ")";
}

namespace {

const QorPolygon SQUARE({{0, 0}, {1, 0}, {1, 1}, {0, 1}});
// A point is inside or on the border if |x| + |y| <= 4. The bounding box reaches from -4 to 4 on
// both axes, so (3, 3) is in the box but outside the diamond.
const QorPolygon DIAMOND({{0, -4}, {4, 0}, {0, 4}, {-4, 0}});
// The long edge lies on x + y = 4.
const QorTriangle TRIANGLE({0, 0}, {4, 0}, {0, 4});
const QorRect RECT(0, 2, 0, 1);  // 2 wide, 1 high

struct SegmentPair {
    const char* name;
    QorLine a;
    QorLine b;
    // The number of points is also the expected return value, and their order is the order in
    // which Collision returns them.
    std::vector<QorVec2> contacts;  // one point, or the two ends of an overlap
};

const SegmentPair SEGMENT_PAIRS[] = {
    {"crossing", {{0, 0}, {2, 2}}, {{0, 2}, {2, 0}}, {{1, 1}}},
    {"crossing off centre", {{0, 0}, {4, 2}}, {{1, 5}, {1, -5}}, {{1, 0.5f}}},
    // This result is exact only because the segments are first moved to (0, 0).
    {"crossing far away",
     {{100000, 100000}, {100004, 100002}},
     {{100001, 100005}, {100001, 99995}},
     {{100001, 100000.5f}}},
    {"overlapping", {{0, 0}, {2, 0}}, {{1, 0}, {3, 0}}, {{1, 0}, {2, 0}}},
    {"a inside b", {{1, 0}, {2, 0}}, {{3, 0}, {0, 0}}, {{1, 0}, {2, 0}}},
    {"end to end", {{0, 0}, {1, 0}}, {{1, 0}, {2, 0}}, {{1, 0}}},
    {"b ends on a", {{0, 0}, {2, 0}}, {{1, 0}, {1, 3}}, {{1, 0}}},
    {"a ends on b", {{1, 3}, {1, 0}}, {{0, 0}, {2, 0}}, {{1, 0}}},
    {"only the boxes meet", {{0, 0}, {4, 4}}, {{3, 0}, {4, 1}}, {}},
    {"apart on one line", {{0, 0}, {0, 1}}, {{0, 2}, {0, 3}}, {}},
};

TEST(Collision, SegmentsReturnTheirContactPoints) {
    for (const auto& [name, a, b, contacts] : SEGMENT_PAIRS) {
        QorVec2 contact1;
        QorVec2 contact2;
        ASSERT_EQ(Collision(a, b, contact1, contact2), static_cast<int>(contacts.size())) << name;
        // A miss writes no contact, so contact1 still has its default value.
        EXPECT_EQ(contact1, contacts.empty() ? QorVec2() : contacts[0]) << name;
        // For a single contact, contact2 is not checked: the pair "end to end" sets it too,
        // although the result is 1.
        if (contacts.size() == 2) {
            EXPECT_EQ(contact2, contacts[1]) << name;
        }
    }
}

TEST(Collision, SegmentsMeetIfTheyHaveContactPoints) {
    for (const auto& [name, a, b, contacts] : SEGMENT_PAIRS) {
        EXPECT_EQ(Collision(a, b), !contacts.empty()) << name;
        // The swapped call matters because the function derives its fourth area from the other
        // three, so the order decides which endpoint gets the derived one.
        EXPECT_EQ(Collision(b, a), !contacts.empty()) << name;
    }
}

TEST(Collision, ContactPointKeepsTheIdOfItsEndpoint) {
    QorLine a({0, 0}, {1, 0});
    a.p2.id = 7;
    QorVec2 contact1;
    QorVec2 contact2;
    // The second segment ends on the first, so the endpoint itself is returned, with its id. A
    // calculated crossing point would have NO_ID.
    ASSERT_EQ(Collision(QorLine({1, -1}, {1, 1}), a, contact1, contact2), 1);
    EXPECT_EQ(contact1.id, 7);
}

TEST(Collision, ParallelLinesMeetAtTheNearestEndpoint) {
    QorVec2 out;
    GetIntersectionCoordinate({0, 0}, {4, 0}, {5, 1}, {9, 1}, out);
    // (4, 0) and (5, 1) are both 1.41 away from the other segment. NearestEndpoint keeps the first
    // of equal candidates, and those of the first segment come first.
    EXPECT_EQ(out, QorVec2(4, 0));
}

TEST(Collision, PointsMeetWithinHalfAUnit) {
    EXPECT_TRUE(Collision(QorVec2(0, 0), QorVec2(0.49f, 0)));
    EXPECT_FALSE(Collision(QorVec2(0, 0), QorVec2(0.5f, 0)));
}

TEST(Collision, SegmentMeetsPointsWithinHalfAUnit) {
    const QorLine line({0, 0}, {4, 0});
    EXPECT_TRUE(Collision(line, QorVec2(2, 0.49f)));
    EXPECT_FALSE(Collision(line, QorVec2(2, 0.5f)));
    // The line through the segment is only 0.4 away, but the point lies beyond p2, so the distance
    // to p2 counts.
    EXPECT_FALSE(Collision(line, QorVec2(4.4f, 0.4f))) << "0.57 from the end";
}

TEST(Collision, SegmentDistanceUsesTheNearestPoint) {
    const QorLine line({1, 1}, {5, 4});
    // From the nearest point of the segment to each point, it is 3 units along one axis and 4 along
    // the other. So the distance is 5.
    EXPECT_FLOAT_EQ(line.GetdistancePointLine({-2, -3}), 5);
    EXPECT_FLOAT_EQ(line.GetdistancePointLine({8, 8}), 5);
    // Here t is 12.5 / 25 = 0.5, so the nearest point is (3, 2.5), within the segment. The two
    // points above lie beyond its ends.
    EXPECT_FLOAT_EQ(line.GetdistancePointLine({0, 6.5f}), 5);
    // A segment without length needs its own branch, because t would be 0 / 0.
    EXPECT_FLOAT_EQ(QorLine({1, 1}, {1, 1}).GetdistancePointLine({4, 5}), 5);
}

TEST(Collision, DirectionReturnsTheSideOfThePoint) {
    const QorLine line({0, 0}, {1, 0});
    EXPECT_EQ(CollisionDirection(line, {0, 1}), 1);
    EXPECT_EQ(CollisionDirection(line, {0, -1}), -1);
    // The point is beyond the end of the segment, but the side refers to the whole line.
    EXPECT_EQ(CollisionDirection(QorVec2(2, 0), line), 0);
}

TEST(Collision, TriangleAreaReturnsTwiceTheArea) {
    EXPECT_EQ(TriangleArea({0, 0}, {4, 0}, {0, 3}), 12);
}

TEST(Collision, PolygonMeetsPointsInside) {
    EXPECT_TRUE(Collision(SQUARE, QorVec2(0.75f, 0.25f)));
    EXPECT_TRUE(Collision(SQUARE, QorVec2(0.25f, 0.75f)));
    EXPECT_TRUE(Collision(SQUARE, QorVec2(0.5f, 0)));  // on the first edge
    EXPECT_TRUE(Collision(SQUARE, QorVec2(0, 0.5f)));  // on the last edge
    // This point is on the line of the last edge, but beyond its end.
    EXPECT_FALSE(Collision(SQUARE, QorVec2(0, 2)));
    // |x| + |y| is 3.8 here, and 4.2 for the two points below, which are still within the bounding
    // box.
    EXPECT_TRUE(Collision(DIAMOND, QorVec2(-1.9f, -1.9f)));
    EXPECT_FALSE(Collision(DIAMOND, QorVec2(-2.1f, -2.1f)));
    EXPECT_FALSE(Collision(DIAMOND, QorVec2(2.1f, 2.1f)));
}

TEST(Collision, SegmentMustMeetThePolygonAndNotOnlyItsBox) {
    // x + y is at least 6 on this segment and 5 all along the next one, so neither reaches the
    // edge at 4.
    EXPECT_FALSE(Collision(DIAMOND, QorLine({3, 3}, {5, 5}))) << "it ends within the box only";
    EXPECT_FALSE(Collision(DIAMOND, QorLine({1, 4}, {4, 1}))) << "it passes a corner of the box";
    EXPECT_TRUE(Collision(DIAMOND, QorLine({-1, 0}, {1, 0}))) << "it lies inside";
    EXPECT_TRUE(Collision(DIAMOND, QorLine({-9, 1}, {9, 1})));
    EXPECT_TRUE(Collision(DIAMOND, QorLine({0, 0}, {9, 1})));
}

TEST(Collision, TouchingAPolygonCountsDespiteRounding) {
    // The segment ends at the last vertex.
    EXPECT_TRUE(Collision(QorPolygon({{1, 3}, {0, 1}, {6, 4}, {7, 5}}), QorLine({7, 7}, {7, 5})));
    const QorPolygon inner({{4, 0}, {6, 5}, {4, 4}});  // its first vertex lies on the border
    // (4, 0) is on the edge from (2, 0) to (7, 0). That edge does not start or end at the first
    // vertex, so testing (4, 0) as a point would not count it.
    EXPECT_TRUE(Collision(QorPolygon({{7, 6}, {1, 6}, {2, 0}, {7, 0}}), inner));
}

TEST(Collision, PolygonWithTooFewVerticesMeetsNothing) {
    const QorPolygon line({{0, 0}, {4, 0}});
    EXPECT_FALSE(Collision(line, QorVec2(1, 0)));
    EXPECT_FALSE(Collision(line, QorLine({1, -1}, {1, 1})));
    EXPECT_FALSE(Collision(line, QorCircle({1, 0}, 2)));
    EXPECT_FALSE(Collision(line, DIAMOND));
    // A minimum of 0 does not rule out the empty polygon. Its bounding box stays at the point (0,
    // 0), inside the diamond, so the box must not decide the result.
    EXPECT_FALSE(Collision(DIAMOND, QorPolygon({}, /*minVertexCount=*/0)));
}

TEST(Collision, RectangleMeetsShapesThatTouchOrOverlap) {
    // QorRect takes the range of x, then the range of y.
    EXPECT_TRUE(Collision(RECT, QorRect(2, 3, 0, 1)));
    EXPECT_FALSE(Collision(RECT, QorRect(2.1f, 3, 0, 1)));

    EXPECT_TRUE(Collision(RECT, QorLine({-1, 0.5f}, {3, 0.5f})));
    // The boxes overlap, but the segment is already at y = 1.75 where x = 0, above the corner (0,
    // 1).
    EXPECT_FALSE(Collision(RECT, QorLine({-1, 0.5f}, {1, 3})));
    EXPECT_FALSE(Collision(RECT, QorLine({3, 0}, {3, 1})));

    EXPECT_TRUE(Collision(RECT, QorCircle({3, 0.5f}, 1)));
    EXPECT_TRUE(Collision(RECT, QorCircle({1, 0.5f}, 0.1f)));
    EXPECT_FALSE(Collision(RECT, QorCircle({3, 2}, 1.4f)));  // the corner is 1.41 away
}

TEST(Collision, CirclesMeetWhenTouching) {
    // The centres are 5 apart.
    EXPECT_TRUE(Collision(QorCircle({0, 0}, 2), QorCircle({3, 4}, 3)));
    EXPECT_FALSE(Collision(QorCircle({0, 0}, 2), QorCircle({3, 4}, 2.9f)));
}

TEST(Collision, TriangleMeetsShapesThatTouchOrOverlap) {
    EXPECT_TRUE(Collision(TRIANGLE, QorVec2(2, 2)));
    EXPECT_FALSE(Collision(TRIANGLE, QorVec2(2, 2.1f)));
    EXPECT_FALSE(Collision(QorTriangle({0, 0}, {2, 2}, {4, 4}), QorVec2(1, 1)))
        << "a triangle without area";
    EXPECT_TRUE(Collision(TRIANGLE, QorTriangle({1, 1}, {2, 1}, {1, 2}))) << "it lies inside";
    EXPECT_TRUE(Collision(QorTriangle({1, 1}, {2, 1}, {1, 2}), TRIANGLE));
    EXPECT_TRUE(Collision(TRIANGLE, QorCircle({1, 1}, 0.1f)));
    // The rectangle contains the vertex (4, 0). The next one overlaps only the bounding box, as
    // its nearest corner has x + y = 6.
    EXPECT_TRUE(Collision(TRIANGLE, QorRect(3, 5, -1, 1)));
    EXPECT_FALSE(Collision(TRIANGLE, QorRect(3, 5, 3, 5)));
}

// The header names this exception and lets callers rely on it, so a full overlap test would change
// the contract.
TEST(Collision, TriangleMissesRectangleInside) {
    // Only the edges of the triangle can meet a rectangle.
    EXPECT_FALSE(Collision(TRIANGLE, QorRect(0.5f, 1, 0.5f, 1)));
}

TEST(Collision, PolygonMeetsShapesThatTouchOrOverlap) {
    EXPECT_TRUE(Collision(DIAMOND, SQUARE));
    EXPECT_TRUE(Collision(SQUARE, DIAMOND));
    EXPECT_TRUE(Collision(DIAMOND, TRIANGLE));
    // The rectangle lies wholly inside, as its farthest corner (2, 1) has a sum of 3. Only the
    // reverse case, a polygon inside a rectangle, does not count.
    EXPECT_TRUE(Collision(DIAMOND, RECT));
    EXPECT_FALSE(Collision(DIAMOND, QorRect(3, 5, 3, 5)));
    EXPECT_TRUE(Collision(DIAMOND, QorCircle({0, 0}, 0.1f)));
    // The nearest edge is 2.83 away from (4, 4).
    EXPECT_TRUE(Collision(DIAMOND, QorCircle({4, 4}, 3)));
    EXPECT_FALSE(Collision(DIAMOND, QorCircle({4, 4}, 2.8f)));
}

TEST(QorPolygon, DetectsCrossingEdges) {
    EXPECT_FALSE(QorPolygon({{0, 0}, {1, 1}, {1, 0}}).JudgeifSelfIntersect());
    EXPECT_FALSE(SQUARE.JudgeifSelfIntersect());
    // The first and third edges cross at (0.5, 0.5).
    EXPECT_TRUE(QorPolygon({{0, 0}, {1, 1}, {1, 0}, {0, 1}}).JudgeifSelfIntersect());
    // Two edges on one vertical line, apart.
    const QorPolygon notched({{0, 0}, {0, 1}, {-1, 1.5f}, {0, 2}, {0, 3}, {-5, 3}, {-5, 0}});
    // All areas between those two edges are 0, so only the check of the bounding boxes keeps them
    // apart.
    EXPECT_FALSE(notched.JudgeifSelfIntersect());
}

}  // namespace
}  // namespace KIVO::QOR
