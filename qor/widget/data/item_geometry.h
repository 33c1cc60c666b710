#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "qor/component/layout_axis.h"
#include "qor/widget/data/item_window.h"

namespace KIVO::QOR {

/// The axes on which a container scrolls, and whether x then counts from its right side.
struct ScrollAxes {
    bool horizontal = false;
    bool vertical = false;
    bool mirrored = false;

    LayoutAxis Main() const { return LayoutAxis(vertical); }
    bool Has(LayoutAxis axis) const { return axis.Of(horizontal, vertical); }
    /// `vector`, with 0 on the axes that do not scroll.
    Vector2<int> Of(const Vector2<int>& vector) const {
        return {horizontal ? vector.x : 0, vertical ? vector.y : 0};
    }
    /// Converts a distance between screen and reading direction, either way.
    Vector2<int> Mirror(const Vector2<int>& distance) const {
        return {mirrored ? SaturatedInt(-int64_t{distance.x}) : distance.x, distance.y};
    }
};

/// Where the items of a data container and the lines between them were laid out, and how far it
/// scrolls over them. All counts from the start of the window, in the direction of reading.
class ItemGeometry {
public:
    /// In place of a position or an index.
    static constexpr size_t NONE = SIZE_MAX;

    struct Place {
        Vector2<int> corner;
        Vector2<int> size;
        size_t position = NONE;  // NONE for a line

        Vector2<int> Half() const { return {size.x / 2, size.y / 2}; }
        Vector2<int> Center() const { return corner + Half(); }
    };

    // The places, in the order of the virtual children. -------------------------------------------

    /// Begins anew for content that needs `requested`.
    void Begin(const ScrollAxes& axes, const Vector2<int>& viewport, const Vector2<int>& requested);
    void Add(const Place& place) { places_.push_back(place); }
    void Clear();
    /// The places stay where they are; those of removed items have no position any more.
    void Shift(const ItemShift& shift);

    bool empty() const { return places_.empty(); }
    size_t size() const { return places_.size(); }
    const Place& operator[](size_t index) const { return places_[index]; }
    const Place& front() const { return places_.front(); }
    const Place& back() const { return places_.back(); }
    /// NONE for an item that was not laid out.
    size_t IndexOf(size_t position) const;
    /// Null for an item that was not laid out.
    const Place* Find(size_t position) const;
    /// Returns the position of the first item in view, or NONE.
    size_t FindFirstVisible(const Vector2<int>& scroll) const;

    const Vector2<int>& GetViewport() const { return viewport_; }
    Vector2<int> GetHalfViewport() const { return {viewport_.x / 2, viewport_.y / 2}; }
    /// The size of the window's content, extra items included.
    const Vector2<int>& GetContentSize() const { return contentSize_; }
    /// Between the corner of a child of this width on the screen and in the direction of reading.
    Vector2<int> MirrorCorner(const Vector2<int>& corner, int width) const;

    // The range. ----------------------------------------------------------------------------------

    struct End {
        bool reached = false;    // by the window
        size_t centered = NONE;  // the item that comes to the centre there
        int offset = 0;          // empty space, when there is no such item
    };
    struct Limits {
        size_t holder = NONE;       // when items lie before it
        size_t viewportEnd = NONE;  // the first extra item after the viewport
        bool wholeWindow = false;   // extra items can be scrolled to
        End start;
        End end;
    };
    void SetRange(const Limits& limits);
    const Vector2<int>& GetMin() const { return min_; }
    const Vector2<int>& GetMax() const { return max_; }
    /// Where the holder begins.
    const Vector2<int>& GetHolderOrigin() const { return holderOrigin_; }
    Vector2<int> Clamp(const Vector2<int>& scroll) const;

    // Anchors. ------------------------------------------------------------------------------------

    /// An item that stays where it is on the screen while the window is laid out anew: its corner
    /// in the viewport, or its centre from that of the viewport.
    struct Anchor {
        size_t position;
        bool centered;
        Vector2<int> offset;
    };
    std::optional<Anchor> GetAnchor(size_t position, const Vector2<int>& scroll,
                                    bool centered = false) const;
    /// Returns the scroll position that brings the anchor back to its place on the screen.
    std::optional<Vector2<int>> Restore(const Anchor& anchor) const;

private:
    bool IsInView(const Place& place, const Vector2<int>& scroll) const;
    Vector2<int> PointOf(const Place& place, bool centered) const;

    ScrollAxes axes_;
    Vector2<int> viewport_;
    Vector2<int> contentSize_;
    Vector2<int> holderOrigin_;
    Vector2<int> min_;
    Vector2<int> max_;
    std::vector<Place> places_;
};

}  // namespace KIVO::QOR
