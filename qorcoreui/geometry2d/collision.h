#pragma once

#include "qorcoreui/geometry2d/qor_shapes.h"

// Tells whether and where plane shapes meet. Shapes are filled, and shapes that only touch meet
// too. A few functions have exceptions, which their comments name: callers may rely on these. All
// functions calculate in single precision.
//
// A polygon has to be convex, with its vertices in counter-clockwise order if the y axis points up.

namespace KIVO::QOR {

/// Despite its name, returns twice the area. If the y axis points up, the result is positive for a,
/// b and c in counter-clockwise order, and negative for clockwise order.
float TriangleArea(const QorVec2& a, const QorVec2& b, const QorVec2& c);

/// Despite its name, returns on which side of a line the point lies, seen from l.p1 towards l.p2
/// with the y axis pointing up: 1 for left, -1 for right, 0 for a point on the line.
int CollisionDirection(const QorLine& l, const QorVec2& p);
int CollisionDirection(const QorVec2& p, const QorLine& l);

/// Returns the bounding box of the segment.
QorRect MakeAABB(const QorLine& l);

/// Returns that endpoint of the segments ab and cd which lies closest to the other segment.
QorVec2 NearestEndpoint(const QorVec2& a, const QorVec2& b, const QorVec2& c, const QorVec2& d);

/// Moves the segments a1a2 and b1b2 so that the overlap of their bounding boxes has its centre at
/// (0, 0). Sets `mean` to the former centre.
void NormalizeCoordinateByMean(QorVec2& a1, QorVec2& a2, QorVec2& b1, QorVec2& b2, QorVec2& mean);

/// Sets `out` to the point where the lines through a1a2 and b1b2 meet. For parallel lines, sets it
/// to the result of NearestEndpoint.
void GetIntersectionCoordinate(const QorVec2& a1, const QorVec2& a2, const QorVec2& b1,
                               const QorVec2& b2, QorVec2& out);

/// Returns the same as the next function, Collision, but only for segments that lie on one line.
/// The caller has to know that they do.
int JudegIntersectPromiseCollinear(const QorLine& l1, const QorLine& l2, QorVec2& contact1,
                                   QorVec2& contact2);

/// Returns 0 if the segments do not meet, 1 if they meet in the point `contact1`, and 2 if they lie
/// on the same line and overlap from `contact1` to `contact2`.
int Collision(const QorLine& a, const QorLine& b, QorVec2& contact1, QorVec2& contact2);

/// Returns whether two points are less than half a unit apart.
bool Collision(const QorVec2& a, const QorVec2& b);
/// Returns whether the point is less than half a unit away from the segment.
bool Collision(const QorLine& l, const QorVec2& p);
bool Collision(const QorLine& a, const QorLine& b);
bool Collision(const QorLine& l, const QorRect& r);
/// Returns whether the segment meets an edge of the triangle. A segment inside it does not count.
bool Collision(const QorLine& l, const QorTriangle& t);
bool Collision(const QorRect& r, const QorVec2& p);
bool Collision(const QorRect& a, const QorRect& b);
/// Returns whether a side of the rectangle meets the polygon. A polygon inside it does not count.
bool Collision(const QorRect& r, const QorPolygon& polygon);
bool Collision(const QorTriangle& t, const QorVec2& p);
/// Returns whether an edge of the triangle meets the rectangle. A rectangle inside the triangle
/// does not count.
bool Collision(const QorTriangle& t, const QorRect& r);
bool Collision(const QorTriangle& a, const QorTriangle& b);
/// Returns whether an edge of the triangle meets the polygon. A polygon inside the triangle does
/// not count.
bool Collision(const QorTriangle& t, const QorPolygon& polygon);
bool Collision(const QorCircle& c, const QorVec2& p);
bool Collision(const QorCircle& c, const QorLine& l);
bool Collision(const QorCircle& c, const QorRect& r);
bool Collision(const QorCircle& c, const QorTriangle& t);
bool Collision(const QorCircle& a, const QorCircle& b);
bool Collision(const QorCircle& c, const QorPolygon& polygon);
/// Returns whether the point lies inside the polygon, or on one of the two edges at its first
/// vertex. A point on another edge does not count.
bool Collision(const QorPolygon& polygon, const QorVec2& p);
bool Collision(const QorPolygon& polygon, const QorLine& l);
bool Collision(const QorPolygon& a, const QorPolygon& b);

// The functions below take the same shapes as those above, in the opposite order.

inline bool Collision(const QorVec2& p, const QorLine& l) {
    return Collision(l, p);
}
inline bool Collision(const QorVec2& p, const QorRect& r) {
    return Collision(r, p);
}
inline bool Collision(const QorVec2& p, const QorTriangle& t) {
    return Collision(t, p);
}
inline bool Collision(const QorVec2& p, const QorCircle& c) {
    return Collision(c, p);
}
inline bool Collision(const QorVec2& p, const QorPolygon& g) {
    return Collision(g, p);
}
inline bool Collision(const QorLine& l, const QorCircle& c) {
    return Collision(c, l);
}
inline bool Collision(const QorLine& l, const QorPolygon& g) {
    return Collision(g, l);
}
inline bool Collision(const QorRect& r, const QorLine& l) {
    return Collision(l, r);
}
inline bool Collision(const QorRect& r, const QorTriangle& t) {
    return Collision(t, r);
}
inline bool Collision(const QorRect& r, const QorCircle& c) {
    return Collision(c, r);
}
inline bool Collision(const QorTriangle& t, const QorLine& l) {
    return Collision(l, t);
}
inline bool Collision(const QorTriangle& t, const QorCircle& c) {
    return Collision(c, t);
}
inline bool Collision(const QorPolygon& g, const QorRect& r) {
    return Collision(r, g);
}
inline bool Collision(const QorPolygon& g, const QorTriangle& t) {
    return Collision(t, g);
}
inline bool Collision(const QorPolygon& g, const QorCircle& c) {
    return Collision(c, g);
}

}  // namespace KIVO::QOR
