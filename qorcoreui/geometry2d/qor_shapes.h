#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <vector>

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// What all plane shapes carry besides their coordinates. A copied point keeps both.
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
    int64_t id = NO_ID;  // the caller's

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

/// The segment from p1 to p2, both included.
struct QorLine : QorShape {
    QorVec2 p1;
    QorVec2 p2;

    QorLine() : QorLine(QorVec2(), QorVec2()) {}
    QorLine(const QorVec2& p1, const QorVec2& p2) : QorShape(SEGMENT, NO_ID), p1(p1), p2(p2) {}

    /// The distance to the nearest point of the segment.
    float GetdistancePointLine(const QorVec2& p) const;
};

/// An upright rectangle. Its corners are given in any order.
struct QorRect : QorShape {
    QorVec2 max;
    QorVec2 min;

    QorRect() : QorRect(0, 0, 0, 0) {}
    QorRect(const QorVec2& a, const QorVec2& b, long id = NO_ID)
        : QorRect(a.x, b.x, a.y, b.y, id) {}
    /// The box of a segment.
    explicit QorRect(const QorLine& line, long id = NO_ID) : QorRect(line.p1, line.p2, id) {}
    /// Mind the order: both x first.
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

/// A convex polygon whose vertices turn counter-clockwise where the y axis points up. With fewer
/// vertices than its minimum it collides with nothing.
struct QorPolygon : QorShape {
    size_t minVertexCount;
    std::vector<QorVec2> vertices;
    QorRect boundingBox;  // of the vertices; keep it so when they change

    explicit QorPolygon(const std::vector<QorVec2>& vertices, size_t minVertexCount = 3);

    /// From vertex to vertex, the last one closing to the first.
    std::vector<QorLine> GetEdges() const;
    /// Whether two edges that share no vertex meet. Here the polygon need not be convex.
    bool JudgeifSelfIntersect() const;
};

}  // namespace KIVO::QOR
