// The functions of qor_shapes.h and collision.h for the sides, distances and contacts of segments.

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "qorcoreui/geometry2d/collision.h"
#include "qorcoreui/geometry2d/vector_math.h"

namespace KIVO::QOR {
namespace {

bool Near(const QorVec2& a, const QorVec2& b) {
    return NearlyEqual(a.x, b.x) && NearlyEqual(a.y, b.y);
}

bool IsInBox(const QorLine& l, const QorVec2& p) {
    return Collision(MakeAABB(l), p);
}

/// Returns the endpoint in which one of two segments touches the other. `sideA1` is the side of b
/// on which a.p1 lies, `sideB1` and `sideB2` are the sides of a on which b.p1 and b.p2 lie.
QorVec2 TouchingPoint(const QorLine& a, const QorLine& b, int sideA1, int sideB1, int sideB2) {
    for (const QorVec2& p : {a.p1, a.p2}) {
        if (Near(p, b.p1) || Near(p, b.p2)) {
            return p;
        }
    }
    if (sideB1 == 0) {
        return b.p1;
    }
    if (sideB2 == 0) {
        return b.p2;
    }
    return sideA1 == 0 ? a.p1 : a.p2;
}

QorVec2 CrossingPoint(const QorLine& a, const QorLine& b) {
    QorVec2 a1 = a.p1;
    QorVec2 a2 = a.p2;
    QorVec2 b1 = b.p1;
    QorVec2 b2 = b.p2;
    QorVec2 mean;
    QorVec2 point;
    NormalizeCoordinateByMean(a1, a2, b1, b2, mean);  // large coordinates would lose precision
    GetIntersectionCoordinate(a1, a2, b1, b2, point);
    point.x += mean.x;
    point.y += mean.y;
    if (IsInBox(a, point) && IsInBox(b, point)) {
        return point;
    }
    return NearestEndpoint(a.p1, a.p2, b.p1, b.p2);  // rounding has moved the point off a segment
}

}  // namespace

float QorLine::GetdistancePointLine(const QorVec2& p) const {
    if (Near(p1, p2)) {
        return Length(p - p1);
    }
    if (Near(p, p1) || Near(p, p2)) {
        return 0;
    }
    const Vector2<float> d = p2 - p1;
    // The position on the line that is nearest to p: 0 at p1, and 1 at p2.
    const float t = Dot(p - p1, d) / Dot(d, d);
    if (t >= 1) {
        return Length(p - p2);
    }
    if (t > 0) {
        return std::fabs(Cross(d, p1 - p)) / Length(d);
    }
    return Length(p - p1);
}

float TriangleArea(const QorVec2& a, const QorVec2& b, const QorVec2& c) {
    return Cross(a - c, b - c);
}

int CollisionDirection(const QorLine& l, const QorVec2& p) {
    const float side = Cross(l.p2 - l.p1, p - l.p2);
    return (side > 0) - (side < 0);
}

int CollisionDirection(const QorVec2& p, const QorLine& l) {
    return CollisionDirection(l, p);
}

QorRect MakeAABB(const QorLine& l) {
    return QorRect(l);
}

QorVec2 NearestEndpoint(const QorVec2& a, const QorVec2& b, const QorVec2& c, const QorVec2& d) {
    const QorLine ab(a, b);
    const QorLine cd(c, d);
    const std::pair<const QorVec2&, float> candidates[] = {
        {a, cd.GetdistancePointLine(a)},
        {b, cd.GetdistancePointLine(b)},
        {c, ab.GetdistancePointLine(c)},
        {d, ab.GetdistancePointLine(d)},
    };
    return std::min_element(std::begin(candidates), std::end(candidates),
                            [](const auto& x, const auto& y) { return x.second < y.second; })
        ->first;
}

void NormalizeCoordinateByMean(QorVec2& a1, QorVec2& a2, QorVec2& b1, QorVec2& b2, QorVec2& mean) {
    const QorRect a(a1, a2);
    const QorRect b(b1, b2);
    mean = QorVec2(0.5f * (std::min(a.max.x, b.max.x) + std::max(a.min.x, b.min.x)),
                   0.5f * (std::min(a.max.y, b.max.y) + std::max(a.min.y, b.min.y)));
    for (QorVec2* point : {&a1, &a2, &b1, &b2}) {
        point->x -= mean.x;
        point->y -= mean.y;
    }
}

void GetIntersectionCoordinate(const QorVec2& a1, const QorVec2& a2, const QorVec2& b1,
                               const QorVec2& b2, QorVec2& out) {
    const Vector2<float> a = a2 - a1;
    const Vector2<float> b = b2 - b1;
    const float crossA = Cross(a1, a2);
    const float crossB = Cross(b1, b2);
    const float divisor = Cross(a, b);
    const float x = (a.x * crossB - b.x * crossA) / divisor;
    const float y = (a.y * crossB - b.y * crossA) / divisor;
    if (!std::isfinite(x) || !std::isfinite(y)) {  // the lines are parallel
        out = NearestEndpoint(a1, a2, b1, b2);
        return;
    }
    // Assigning a new point would also replace the id, which belongs to the caller.
    out.kind = QorShape::POINT;
    out.x = x;
    out.y = y;
}

int JudegIntersectPromiseCollinear(const QorLine& l1, const QorLine& l2, QorVec2& contact1,
                                   QorVec2& contact2) {
    // One segment lies within the other.
    for (const auto& [inner, outer] : {std::pair(l2, l1), std::pair(l1, l2)}) {
        if (IsInBox(outer, inner.p1) && IsInBox(outer, inner.p2)) {
            contact1 = inner.p1;
            contact2 = inner.p2;
            return 2;
        }
    }
    // Or each segment contains one endpoint of the other.
    for (const QorVec2& b : {l2.p1, l2.p2}) {
        for (const QorVec2& a : {l1.p1, l1.p2}) {
            if (IsInBox(l1, b) && IsInBox(l2, a)) {
                contact1 = b;
                contact2 = a;
                return Near(a, b) ? 1 : 2;
            }
        }
    }
    return 0;
}

int Collision(const QorLine& a, const QorLine& b, QorVec2& contact1, QorVec2& contact2) {
    if (!Collision(MakeAABB(a), MakeAABB(b))) {
        return 0;
    }
    const int sideB1 = CollisionDirection(a, b.p1);
    const int sideB2 = CollisionDirection(a, b.p2);
    const int sideA1 = CollisionDirection(b, a.p1);
    const int sideA2 = CollisionDirection(b, a.p2);
    if (sideB1 * sideB2 > 0 || sideA1 * sideA2 > 0) {
        return 0;  // one segment lies wholly on one side of the other
    }
    if (sideB1 == 0 && sideB2 == 0 && sideA1 == 0 && sideA2 == 0) {
        return JudegIntersectPromiseCollinear(a, b, contact1, contact2);
    }
    const bool touching = sideB1 * sideB2 * sideA1 * sideA2 == 0;
    contact1 = touching ? TouchingPoint(a, b, sideA1, sideB1, sideB2) : CrossingPoint(a, b);
    return 1;
}

bool Collision(const QorLine& a, const QorLine& b) {
    // Unlike the function above, this one tolerates a small error where an endpoint lies on the
    // other segment.
    const auto endsOn = [](float area, const QorLine& l, const QorVec2& p) {
        return std::fabs(area) < EPSILON && IsInBox(l, p);
    };
    // Each endpoint forms a triangle with the other segment. The sign of its area tells on which
    // side of that segment the endpoint lies. The fourth area follows from the other three.
    const float areaB2 = TriangleArea(a.p1, a.p2, b.p2);
    const float areaB1 = TriangleArea(a.p1, a.p2, b.p1);
    const float areaA1 = TriangleArea(b.p1, b.p2, a.p1);
    const float areaA2 = areaB1 + areaA1 - areaB2;
    if (endsOn(areaB2, a, b.p2) || endsOn(areaB1, a, b.p1) || endsOn(areaA1, b, a.p1) ||
        endsOn(areaA2, b, a.p2)) {
        return true;
    }
    return areaB1 * areaB2 < 0 && areaA1 * areaA2 < 0;
}

}  // namespace KIVO::QOR
