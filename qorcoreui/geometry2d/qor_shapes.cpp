/*
 * Derives the data that rectangles and polygons need for collisions: ordered corners, a bounding
 * box and edges. The box is calculated once, in the constructor, while GetEdges reads the current
 * vertices at each call. The check for self-intersection passes pairs of these edges to Collision.
 */
#include "qorcoreui/geometry2d/qor_shapes.h"

#include <algorithm>

#include "qorcoreui/geometry2d/collision.h"

namespace KIVO::QOR {

// Sorts each pair, so min never exceeds max: x1 = 3 and x2 = 1 give min.x = 1 and max.x = 3.
QorRect::QorRect(float x1, float x2, float y1, float y2, long id)
    : QorShape(RECTANGLE, id),
      max(std::max(x1, x2), std::max(y1, y2)),
      min(std::min(x1, x2), std::min(y1, y2)) {}

QorPolygon::QorPolygon(const std::vector<QorVec2>& vertices, size_t minVertexCount)
    : QorShape(POLYGON, NO_ID), minVertexCount(minVertexCount), vertices(vertices) {
    // Without vertices, minmax_element would return end iterators, which must not be dereferenced.
    if (vertices.empty()) {
        return;
    }
    const auto byX = [](const QorVec2& a, const QorVec2& b) { return a.x < b.x; };
    const auto byY = [](const QorVec2& a, const QorVec2& b) { return a.y < b.y; };
    const auto [left, right] = std::minmax_element(vertices.begin(), vertices.end(), byX);
    const auto [bottom, top] = std::minmax_element(vertices.begin(), vertices.end(), byY);
    boundingBox = QorRect(left->x, right->x, bottom->y, top->y);
}

std::vector<QorLine> QorPolygon::GetEdges() const {
    std::vector<QorLine> edges;
    for (size_t i = 0; i < vertices.size(); i++) {
        edges.emplace_back(vertices[i], vertices[(i + 1) % vertices.size()]);
    }
    return edges;
}

bool QorPolygon::JudgeifSelfIntersect() const {
    const std::vector<QorLine> edges = GetEdges();
    const size_t count = edges.size();
    if (count < minVertexCount || count < 4) {  // any two edges of a triangle share a vertex
        return false;
    }
    for (size_t i = 0; i + 2 < count; i++) {
        // Neighbouring edges always touch at their common vertex, so j skips the one after i. With
        // 4 edges, this leaves the pairs 0-2 and 1-3, since 0-3 share the first vertex.
        for (size_t j = i + 2; j < count; j++) {
            const bool shareFirstVertex = i == 0 && j == count - 1;
            if (!shareFirstVertex && Collision(edges[i], edges[j])) {
                return true;
            }
        }
    }
    return false;
}

}  // namespace KIVO::QOR
