#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <vector>

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// The base of all plane shapes. A copy of a shape keeps the kind and the id.
struct QorShape {
    enum Kind : int64_t {
        POINT = 0,
        SEGMENT = 1,
        RECTANGLE = 2,
        TRIANGLE = 3,
        CIRCLE = 4,
        POLYGON = 5,
        UNKNOWN = 99,
    };
    static constexpr int64_t NO_ID = std::numeric_limits<int64_t>::min();

    int64_t kind = UNKNOWN;
    int64_t id = NO_ID;  // for the caller, and not used here

    QorShape() = default;
    QorShape(int64_t kind, int64_t id) : kind(kind), id(id) {}
    virtual ~QorShape() = default;
    QorShape(const QorShape&) = default;
    QorShape& operator=(const QorShape&) = default;
};

/// A point, also used as a vector.
struct QorVec2 : QorShape, Vector2<float> {
    QorVec2() : QorVec2(0, 0) {}
    QorVec2(float x, float y) : QorShape(POINT, NO_ID), Vector2<float>(x, y) {}
};

/// Despite its name, a segment: from p1 to p2, both included.
struct QorLine : QorShape {
    QorVec2 p1;
    QorVec2 p2;

    QorLine() : QorLine(QorVec2(), QorVec2()) {}
    QorLine(const QorVec2& p1, const QorVec2& p2) : QorShape(SEGMENT, NO_ID), p1(p1), p2(p2) {}

    /// Returns the distance from `p` to the nearest point of the segment.
    float GetdistancePointLine(const QorVec2& p) const;
};

/// A rectangle with horizontal and vertical sides. The constructors take any two opposite corners.
struct QorRect : QorShape {
    QorVec2 max;
    QorVec2 min;

    QorRect() : QorRect(0, 0, 0, 0) {}
    QorRect(const QorVec2& a, const QorVec2& b, long id = NO_ID)
        : QorRect(a.x, b.x, a.y, b.y, id) {}
    /// Makes the bounding box of a segment.
    explicit QorRect(const QorLine& line, long id = NO_ID) : QorRect(line.p1, line.p2, id) {}
    /// Takes both x coordinates first, then both y coordinates.
    QorRect(float x1, float x2, float y1, float y2, long id = NO_ID);
};

struct QorTriangle : QorShape {
    QorVec2 a;
    QorVec2 b;
    QorVec2 c;

    QorTriangle(const QorVec2& a, const QorVec2& b, const QorVec2& c)
        : QorShape(TRIANGLE, NO_ID), a(a), b(b), c(c) {}
};

struct QorCircle : QorShape {
    QorVec2 center;
    float radius;

    QorCircle(const QorVec2& center, float radius)
        : QorShape(CIRCLE, NO_ID), center(center), radius(radius) {}
};

/// A convex polygon. Its vertices run counter-clockwise if the y axis points up. A polygon with
/// fewer than `minVertexCount` vertices collides with nothing.
struct QorPolygon : QorShape {
    size_t minVertexCount;
    std::vector<QorVec2> vertices;
    QorRect boundingBox;  // has to be set again after a change of the vertices

    explicit QorPolygon(const std::vector<QorVec2>& vertices, size_t minVertexCount = 3);

    /// Returns the edges from each vertex to the next, and from the last to the first.
    std::vector<QorLine> GetEdges() const;
    /// Returns whether two edges that share no vertex meet. The polygon need not be convex here.
    bool JudgeifSelfIntersect() const;
};

}  // namespace KIVO::QOR
