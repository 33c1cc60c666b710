#pragma once

#include "qorcoreui/geometry2d/qor_shapes.h"

// Contact of plane shapes. Touching counts, unless a line here says otherwise. All functions are
// pure and work in single precision.

namespace KIVO::QOR {

/// Despite its name, returns twice the area: positive where a, b, c turn counter-clockwise with the
/// y axis up, else negative.
float TriangleArea(const QorVec2& a, const QorVec2& b, const QorVec2& c);

/// Despite its name, returns the side of the segment's line that `p` lies on: 1 left (with the y
/// axis up), -1 right, 0 on it.
int CollisionDirection(const QorLine& l, const QorVec2& p);
int CollisionDirection(const QorVec2& p, const QorLine& l);

QorRect MakeAABB(const QorLine& l);

/// The endpoint of segments ab and cd that lies closest to the other segment.
QorVec2 NearestEndpoint(const QorVec2& a, const QorVec2& b, const QorVec2& c, const QorVec2& d);

/// Moves four points so that the overlap of the boxes of a1a2 and b1b2 has its centre at 0. `mean`
/// receives where that centre was.
void NormalizeCoordinateByMean(QorVec2& a1, QorVec2& a2, QorVec2& b1, QorVec2& b2, QorVec2& mean);

/// Where the lines a1a2 and b1b2 meet; the nearest endpoint for parallel ones.
void GetIntersectionCoordinate(const QorVec2& a1, const QorVec2& a2, const QorVec2& b1,
                               const QorVec2& b2, QorVec2& out);

/// How two segments of one line overlap: 0 not, 1 in the point o1, 2 from o1 to o2.
int JudegIntersectPromiseCollinear(const QorLine& l1, const QorLine& l2, QorVec2& o1, QorVec2& o2);

/// How two segments meet: 0 not, 1 in the point o1, 2 along one line from o1 to o2.
int Collision(const QorLine& a, const QorLine& b, QorVec2& o1, QorVec2& o2);

/// Whether two points are less than half a unit apart.
bool Collision(const QorVec2& a, const QorVec2& b);
/// Whether the point is less than half a unit away from the segment.
bool Collision(const QorLine& l, const QorVec2& p);
bool Collision(const QorLine& a, const QorLine& b);
bool Collision(const QorLine& l, const QorRect& r);
/// Whether the segment meets an edge: one that lies inside does not.
bool Collision(const QorLine& l, const QorTriangle& t);
bool Collision(const QorRect& r, const QorVec2& p);
bool Collision(const QorRect& a, const QorRect& b);
/// Whether a side of the rectangle meets the polygon: a polygon inside the rectangle does not.
bool Collision(const QorRect& r, const QorPolygon& polygon);
bool Collision(const QorTriangle& t, const QorVec2& p);
/// Whether an edge of the triangle meets the rectangle: a rectangle inside the triangle does not.
bool Collision(const QorTriangle& t, const QorRect& r);
bool Collision(const QorTriangle& a, const QorTriangle& b);
/// Whether an edge of the triangle meets the polygon: a polygon inside the triangle does not.
bool Collision(const QorTriangle& t, const QorPolygon& polygon);
bool Collision(const QorCircle& c, const QorVec2& p);
bool Collision(const QorCircle& c, const QorLine& l);
bool Collision(const QorCircle& c, const QorRect& r);
bool Collision(const QorCircle& c, const QorTriangle& t);
bool Collision(const QorCircle& a, const QorCircle& b);
bool Collision(const QorCircle& c, const QorPolygon& polygon);
/// A point on the polygon's border collides only on the two edges at the first vertex.
bool Collision(const QorPolygon& polygon, const QorVec2& p);
bool Collision(const QorPolygon& polygon, const QorLine& l);
bool Collision(const QorPolygon& a, const QorPolygon& b);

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
