#include "qorcoreui_adapter/surface/dirty_parts.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <limits>

namespace KIVO::QOR {

namespace {

/// For each rectangle, the scene is searched for what shows in it, and what several of them show is
/// drawn several times.
constexpr size_t MAX_RECTS = 8;
/// Drawing so many pixels takes about as long as searching the scene for one more rectangle.
constexpr int64_t PIXELS_PER_RECT = 32 * 1024;

int64_t AreaOf(const RectT<int>& rect) {
    return int64_t{rect.width} * rect.height;
}

/// Returns how many pixels are drawn in vain if the two are joined. For rectangles that overlap,
/// returns 0.
int64_t GapBetween(const RectT<int>& a, const RectT<int>& b) {
    return a.Overlaps(b) ? 0 : AreaOf(a.JoinRect(b)) - AreaOf(a) - AreaOf(b);
}

}  // namespace

void DirtyParts::Add(const RectT<int>& rect) {
    const auto containsRect = [&](const RectT<int>& other) { return other.Contains(rect); };
    if (rect.IsEmpty() || std::ranges::any_of(rects_, containsRect)) {
        return;
    }
    rects_.push_back(rect);
    while (JoinNearest()) {
    }
}

bool DirtyParts::JoinNearest() {
    int64_t smallestGap = std::numeric_limits<int64_t>::max();
    size_t first = 0;
    size_t second = 0;
    for (size_t i = 1; i < rects_.size(); ++i) {
        for (size_t j = 0; j < i; ++j) {
            const int64_t gap = GapBetween(rects_[i], rects_[j]);
            if (gap < smallestGap) {
                smallestGap = gap;
                first = j;
                second = i;
            }
        }
    }
    if (smallestGap >= PIXELS_PER_RECT && rects_.size() <= MAX_RECTS) {
        return false;
    }
    rects_[first] = rects_[first].JoinRect(rects_[second]);
    rects_.erase(rects_.begin() + static_cast<std::ptrdiff_t>(second));
    return true;
}

}  // namespace KIVO::QOR
