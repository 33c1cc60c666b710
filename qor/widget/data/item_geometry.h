#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "qor/component/layout_axis.h"
#include "qor/widget/data/item_shift.h"

namespace KIVO::QOR {

/// The axes along which a container scrolls.
struct ScrollAxes {
    bool horizontal = false;
    bool vertical = false;
    bool mirrored = false;  // set if x counts from the right side, as when reading right to left

    LayoutAxis Main() const { return LayoutAxis(vertical); }
    bool Has(LayoutAxis axis) const { return axis.Of(horizontal, vertical); }
    /// Returns `vector` with 0 for each axis along which the container does not scroll.
    Vector2<int> Of(const Vector2<int>& vector) const {
        return {horizontal ? vector.x : 0, vertical ? vector.y : 0};
    }
    /// Converts a distance on the screen to one in the reading direction, or back.
    Vector2<int> Mirror(const Vector2<int>& distance) const {
        return {mirrored ? SaturatedInt(-int64_t{distance.x}) : distance.x, distance.y};
    }
};

/// Where the items of a data container and the lines between them were laid out, and the range in
/// which the container can scroll over them.
///
/// - Window: the items that have components now. ItemWindow chooses them.
/// - Origin item: the first item in the viewport when the window was last moved.
/// - Extra items: the items of the window that lay outside the viewport then, on both sides.
///
/// Coordinates count from the start of the window of items, in the reading direction. After each
/// layout, the container calls Begin, Add for each virtual child (an item or a line), and SetRange.
class ItemGeometry {
public:
    /// Stands for no position or no index.
    static constexpr size_t NONE = SIZE_MAX;

    struct Place {
        Vector2<int> corner;
        Vector2<int> size;
        size_t position = NONE;  // NONE for a line or a removed item

        Vector2<int> Half() const { return {size.x / 2, size.y / 2}; }
        Vector2<int> Center() const { return corner + Half(); }
    };

    // Places. -------------------------------------------------------------------------------------

    // There is one place for each virtual child, in the same order.

    /// Removes all places. `requestedSize` is the size that the content of the new layout needs.
    void Begin(const ScrollAxes& axes, const Vector2<int>& viewport,
               const Vector2<int>& requestedSize);
    void Add(const Place& place) { places_.push_back(place); }
    void Clear();
    /// Gives the items the positions that they have after the change. The places stay where they
    /// are, also those of removed items.
    void Shift(const ItemShift& shift);

    bool empty() const { return places_.empty(); }
    size_t size() const { return places_.size(); }
    const Place& operator[](size_t index) const { return places_[index]; }
    const Place& front() const { return places_.front(); }
    const Place& back() const { return places_.back(); }
    /// Returns the index of the item's place, or NONE if the item was not laid out.
    size_t IndexOf(size_t position) const;
    /// Returns the item's place, or null if the item was not laid out.
    const Place* Find(size_t position) const;
    /// Returns the position of the first item in view, or NONE.
    size_t FindFirstVisible(const Vector2<int>& scroll) const;

    const Vector2<int>& GetViewport() const { return viewport_; }
    Vector2<int> GetHalfViewport() const { return {viewport_.x / 2, viewport_.y / 2}; }
    /// Returns the size of all items in the window, including the extra items.
    const Vector2<int>& GetContentSize() const { return contentSize_; }
    /// Converts the corner of a child on the screen to that in the reading direction, or back.
    Vector2<int> MirrorCorner(const Vector2<int>& corner, int width) const;

    // The range of scroll positions. --------------------------------------------------------------

    /// One end of the data.
    struct End {
        bool reached = false;    // whether the window reaches this end
        size_t centered = NONE;  // the position of an item that can be scrolled to the centre
        int offset = 0;          // without `centered`, the empty space beyond the items
    };
    /// What SetRange has to know to compute the range.
    struct Limits {
        size_t originItem = NONE;   // its position; NONE if no extra items lie before it
        size_t viewportEnd = NONE;  // the position of the first extra item after the viewport
        bool wholeWindow = false;   // whether the extra items can be scrolled into view
        End start;
        End end;
    };
    void SetRange(const Limits& limits);
    const Vector2<int>& GetMin() const { return min_; }
    const Vector2<int>& GetMax() const { return max_; }
    /// Returns the scroll position at which the origin item is the first item in view.
    const Vector2<int>& GetOrigin() const { return origin_; }
    /// Returns the nearest scroll position in the range.
    Vector2<int> Clamp(const Vector2<int>& scroll) const;
    /// Returns how many pixels a scroll position lies before the first item of the data (negative)
    /// or after the last. 0 if the window does not reach that end of the data.
    Vector2<int> GetDistanceBeyondData(const Vector2<int>& scroll) const;

    // Anchors. ------------------------------------------------------------------------------------

    /// An item that is to stay where it is on the screen when the window is laid out again.
    struct Anchor {
        size_t position;
        bool centered;
        /// From the corner of the viewport to that of the item. If `centered` is set, from the
        /// centre of the viewport to that of the item.
        Vector2<int> offset;
    };
    /// Returns nothing if the item was not laid out.
    std::optional<Anchor> GetAnchor(size_t position, const Vector2<int>& scroll,
                                    bool centered = false) const;
    /// Returns the scroll position that brings the anchor back to its place on the screen, or
    /// nothing if its item was not laid out.
    std::optional<Vector2<int>> Restore(const Anchor& anchor) const;

private:
    bool IsInView(const Place& place, const Vector2<int>& scroll) const;
    /// Returns the scroll position that brings the place to the corner or the centre of the
    /// viewport.
    Vector2<int> GetScrollTo(const Place& place, bool centered) const;

    ScrollAxes axes_;
    Vector2<int> viewport_;
    Vector2<int> contentSize_;
    Vector2<int> origin_;
    Vector2<int> min_;
    Vector2<int> max_;
    // Whether the window reaches the ends of the data.
    bool reachesStart_ = true;
    bool reachesEnd_ = true;
    std::vector<Place> places_;
};

}  // namespace KIVO::QOR
