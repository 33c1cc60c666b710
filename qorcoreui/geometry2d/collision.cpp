#include "qorcoreui/geometry2d/collision.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/numbers.h"
#include "qorcoreui/geometry2d/vector_math.h"

namespace KIVO::QOR {
namespace {

/// A point meets another point, or a segment, if it is less than this far away.
constexpr float POINT_REACH = 0.5f;

std::array<QorLine, 4> EdgesOf(const QorRect& r) {
    const QorVec2 upperLeft(r.min.x, r.max.y);
    const QorVec2 lowerRight(r.max.x, r.min.y);
    return {QorLine(r.min, lowerRight), QorLine(lowerRight, r.max), QorLine(r.max, upperLeft),
            QorLine(upperLeft, r.min)};
}

std::array<QorLine, 3> EdgesOf(const QorTriangle& t) {
    return {QorLine(t.a, t.b), QorLine(t.a, t.c), QorLine(t.b, t.c)};
}

std::vector<QorLine> EdgesOf(const QorPolygon& polygon) {
    return polygon.GetEdges();
}

template <typename Shape, typename Other>
bool AnyEdgeMeets(const Shape& shape, const Other& other) {
    const auto edges = EdgesOf(shape);
    return std::any_of(edges.begin(), edges.end(),
                       [&other](const QorLine& edge) { return Collision(edge, other); });
}

QorRect BoxOf(const QorTriangle& t) {
    const auto [left, right] = std::minmax({t.a.x, t.b.x, t.c.x});
    const auto [bottom, top] = std::minmax({t.a.y, t.b.y, t.c.y});
    return {left, right, bottom, top};
}

bool HasEnoughVertices(const QorPolygon& polygon) {
    return !polygon.vertices.empty() && polygon.vertices.size() >= polygon.minVertexCount;
}

/// The part of a segment that is left after clipping. Positions on the segment go from 0, at p1, to
/// 1, at p2.
struct Span {
    float enter = 0;
    float leave = 1;

    bool IsEmpty() const { return enter > leave; }
};

/// Clips a segment to the range from `min` to `max` on one axis. On that axis, the segment leads
/// from `start` to `start + delta`. Returns false if nothing is left.
bool ClipAxis(Span& span, float start, float delta, float min, float max) {
    if (std::fabs(delta) < EPSILON) {
        return start >= min && start <= max;
    }
    const float toMax = (max - start) / delta;
    const float toMin = (min - start) / delta;
    span.enter = std::max(span.enter, std::min(toMax, toMin));
    span.leave = std::min(span.leave, std::max(toMax, toMin));
    return !span.IsEmpty();
}

/// Clips the segment `l` to the inner side of a polygon's edge, which is the left one: the vertices
/// run counter-clockwise. Returns false if nothing is left.
bool ClipEdge(Span& span, const QorLine& l, const QorLine& edge) {
    const Vector2<float> along = edge.p2 - edge.p1;
    // Not divided by its length: rounding could make a segment miss a polygon that it only touches.
    const Vector2<float> outward(along.y, -along.x);
    const float depth = Dot(outward, edge.p1 - l.p1);  // how far inside the edge `l` starts
    const float rise = Dot(outward, l.p2 - l.p1);      // how far outward `l` leads
    if (std::fabs(rise) <= EPSILON * Length(along)) {
        return !(depth < 0);  // true for NaN, which the comparisons below do not clip either
    }
    if (rise < 0 && span.enter * rise > depth) {
        span.enter = depth / rise;
    }
    if (rise > 0 && span.leave * rise > depth) {
        span.leave = depth / rise;
    }
    return !span.IsEmpty();
}

/// The part of the plane between two rays from the first vertex of a polygon.
struct Wedge {
    size_t low;   // the last vertex whose ray has the wedge on its left; 0 if there is none
    size_t high;  // the vertex after it; the number of vertices if there is none
};

/// Finds the wedge of `p` by bisection: the rays to the vertices of a convex polygon are in
/// counter-clockwise order.
Wedge FindWedge(const std::vector<QorVec2>& vertices, const QorVec2& p) {
    Wedge wedge{0, vertices.size()};
    do {
        const size_t middle = (wedge.low + wedge.high) / 2;
        const bool isLeftOfRay = CollisionDirection(QorLine(vertices[0], vertices[middle]), p) > 0;
        (isLeftOfRay ? wedge.low : wedge.high) = middle;
    } while (wedge.low + 1 < wedge.high);
    return wedge;
}

}  // namespace

bool Collision(const QorVec2& a, const QorVec2& b) {
    return Dot(a - b, a - b) < POINT_REACH * POINT_REACH;
}

bool Collision(const QorLine& l, const QorVec2& p) {
    return l.GetdistancePointLine(p) < POINT_REACH;
}

bool Collision(const QorLine& l, const QorRect& r) {
    Span span;
    return ClipAxis(span, l.p1.x, l.p2.x - l.p1.x, r.min.x, r.max.x) &&
           ClipAxis(span, l.p1.y, l.p2.y - l.p1.y, r.min.y, r.max.y);
}

bool Collision(const QorLine& l, const QorTriangle& t) {
    return AnyEdgeMeets(t, l);
}

bool Collision(const QorRect& r, const QorVec2& p) {
    return p.x >= r.min.x && p.x <= r.max.x && p.y >= r.min.y && p.y <= r.max.y;
}

bool Collision(const QorRect& a, const QorRect& b) {
    return !(b.min.x > a.max.x || a.min.x > b.max.x || b.min.y > a.max.y || a.min.y > b.max.y);
}

bool Collision(const QorRect& r, const QorPolygon& polygon) {
    return Collision(r, polygon.boundingBox) && AnyEdgeMeets(r, polygon);
}

bool Collision(const QorTriangle& t, const QorVec2& p) {
    const Vector2<float> e1 = t.b - t.a;
    const Vector2<float> e2 = t.c - t.a;
    const Vector2<float> w = p - t.a;
    const float divisor = Dot(e2, e2) * Dot(e1, e1) - Dot(e1, e2) * Dot(e1, e2);
    if (std::fabs(divisor) < EPSILON) {
        return false;
    }
    // The solution of p = t.a + u * e1 + v * e2.
    const float u = (Dot(e2, e2) * Dot(w, e1) - Dot(e1, e2) * Dot(w, e2)) / divisor;
    const float v = (Dot(e1, e1) * Dot(w, e2) - Dot(e1, e2) * Dot(w, e1)) / divisor;
    return u >= 0 && v >= 0 && u + v <= 1;
}

bool Collision(const QorTriangle& t, const QorRect& r) {
    return AnyEdgeMeets(t, r);
}

bool Collision(const QorTriangle& a, const QorTriangle& b) {
    return AnyEdgeMeets(a, b) || Collision(b, a.a) || Collision(a, b.a);
}

bool Collision(const QorTriangle& t, const QorPolygon& polygon) {
    return Collision(BoxOf(t), polygon.boundingBox) && AnyEdgeMeets(t, polygon);
}

bool Collision(const QorCircle& c, const QorVec2& p) {
    return Dot(p - c.center, p - c.center) <= c.radius * c.radius;
}

bool Collision(const QorCircle& c, const QorLine& l) {
    return l.GetdistancePointLine(c.center) <= c.radius;
}

bool Collision(const QorCircle& c, const QorRect& r) {
    return Collision(r, c.center) || AnyEdgeMeets(r, c);
}

bool Collision(const QorCircle& c, const QorTriangle& t) {
    return Collision(t, c.center) || AnyEdgeMeets(t, c);
}

bool Collision(const QorCircle& a, const QorCircle& b) {
    const float reach = a.radius + b.radius;
    return Dot(a.center - b.center, a.center - b.center) <= reach * reach;
}

bool Collision(const QorCircle& c, const QorPolygon& polygon) {
    return HasEnoughVertices(polygon) && (Collision(polygon, c.center) || AnyEdgeMeets(polygon, c));
}

bool Collision(const QorPolygon& polygon, const QorVec2& p) {
    if (!HasEnoughVertices(polygon) || !Collision(polygon.boundingBox, p)) {
        return false;
    }
    const std::vector<QorVec2>& v = polygon.vertices;
    const auto [low, high] = FindWedge(v, p);
    if (high == v.size()) {
        return false;
    }
    // The rays to the second and to the last vertex are edges. A point on them counts as inside.
    const QorLine ray(v[0], v[high]);
    const bool isEdge = high == 1 || high == v.size() - 1;
    if (isEdge && CollisionDirection(ray, p) == 0 && Collision(MakeAABB(ray), p)) {
        return true;
    }
    return CollisionDirection(QorLine(v[low], v[high]), p) > 0;  // this is an edge too
}

bool Collision(const QorPolygon& polygon, const QorLine& l) {
    if (!HasEnoughVertices(polygon) || !Collision(MakeAABB(l), polygon.boundingBox)) {
        return false;
    }
    Span span;
    const std::vector<QorLine> edges = polygon.GetEdges();
    return std::all_of(edges.begin(), edges.end(),
                       [&](const QorLine& edge) { return ClipEdge(span, l, edge); });
}

bool Collision(const QorPolygon& a, const QorPolygon& b) {
    if (!HasEnoughVertices(a) || !HasEnoughVertices(b) ||
        !Collision(a.boundingBox, b.boundingBox)) {
        return false;
    }
    return AnyEdgeMeets(a, b) || Collision(a, b.vertices[0]) || Collision(b, a.vertices[0]);
}

}  // namespace KIVO::QOR
