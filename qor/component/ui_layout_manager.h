#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

#include "base/type_id.h"
#include "qor/component/ui_column_system.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

/// Measures and places the children of one container. OnMeasure measures the children and sets the
/// size of the container; later, OnLayout places the children. This base class leaves each child at
/// its position, and makes the container large enough to hold them all.
///
/// The container does not own its manager: they may be destroyed in any order. A manager without a
/// container measures and places nothing.
class UILayoutManager {
    QOR_ROOT_TYPE(UILayoutManager)

public:
    using HandleType = UILayoutManager;  // the host's handles point to this base class

    enum Orientation : unsigned { HORIZONTAL = 0, VERTICAL = 1 };

    /// How far a key moves the focus, in items. `windowShift` is how far a container can move its
    /// window of items to load the next one. The engine loads that one without a move, but other
    /// callers may rely on the value.
    struct FocusDelta {
        int step = 0;
        int windowShift = 0;

        bool operator==(const FocusDelta&) const = default;
    };

    UILayoutManager() = default;
    /// Removes the manager from its container.
    virtual ~UILayoutManager();
    UILayoutManager(const UILayoutManager&) = delete;
    UILayoutManager& operator=(const UILayoutManager&) = delete;

    // The container. ------------------------------------------------------------------------------

    /// Called by the container when it gets this manager, and with null when it gets another. Calls
    /// VerifyLayoutConfig for each child.
    virtual void SetComponentContainer(UIComponentContainer* container);
    UIComponentContainer* GetComponentContainer() const { return container_; }
    /// Despite its name, gives the child a configuration of the class that this manager needs, with
    /// the values of `config`.
    virtual void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const;
    /// Returns the number of virtual children. These are the components to measure and place: the
    /// children, unless the class of the container replaces them. Does not count those that float
    /// over a root.
    size_t GetVirtualChildCount() const;
    UIComponent* GetVirtualChildAt(size_t index) const;

    /// Takes one of Orientation. Logs and ignores any other value.
    virtual void SetOrientation(unsigned orientation);
    unsigned GetOrientation() const { return orientation_; }
    bool IsVertical() const { return orientation_ == VERTICAL; }
    /// Discards what the manager has cached from earlier layouts.
    virtual void Invalidate() {}

    // Measuring. ----------------------------------------------------------------------------------

    // The specs are those of the container's content, without its paddings.

    virtual void OnMeasure(uint32_t widthSpec, uint32_t heightSpec);
    /// Calls MeasureChild for each child that is not hidden.
    void MeasureChildren(uint32_t widthSpec, uint32_t heightSpec);
    /// Offers the child the space from its position to the right and bottom edges of the container.
    virtual void MeasureChild(UIComponent& child, uint32_t widthSpec, uint32_t heightSpec);
    /// Offers the child what is left of the space after its margins, `widthUsed` and `heightUsed`.
    /// A data container, a UIBaseDataComponent, scrolls: the length that its items have used does
    /// not count.
    virtual void MeasureChildWithMargins(UIComponent* child, uint32_t widthSpec, int widthUsed,
                                         uint32_t heightSpec, int heightUsed);
    /// Returns the spec for a child whose configuration has the size `childDimension`: pixels,
    /// MATCH_PARENT or MATCH_CONTENT. `padding` pixels of the parent are not available. Returns 0
    /// if the mode of `parentSpec` or the size is invalid.
    static uint32_t GetChildMeasureSpec(uint32_t parentSpec, int padding, int childDimension);

    int GetSuggestedMinimumWidth() const;
    int GetSuggestedMinimumHeight() const;
    /// Sets the size of the container's content. The container adds its paddings.
    void SetMeasuredDimension(uint32_t width, uint32_t height);

    // Placing. ------------------------------------------------------------------------------------

    /// Places the children from `first` up to, and without, `last`.
    virtual void OnLayout(const RectT<int>& rect, size_t first, size_t last);
    /// Places all children.
    virtual void OnLayout(const RectT<int>& rect);

    // For containers that scroll over items. ------------------------------------------------------

    virtual bool IsVerticalScrollable() const { return false; }
    virtual bool IsHorizontalScrollable() const { return false; }
    /// Returns the length of all children in the direction of scrolling, and 0 in the other one.
    virtual Vector2<int> GetRequestedContentSize() const { return {}; }
    /// Changes the index to the nearest one at which the visible items can begin.
    virtual void CalibrateIndex(size_t& /*index*/) const {}
    /// Despite its name, returns no index: estimates how many items pass when the content, whose
    /// size is `size`, scrolls by `offset`. A scroll back gives a negative number, cast to size_t.
    virtual size_t CalcProbablyIndex(const Vector2<int>& /*offset*/,
                                     const Vector2<int>& /*size*/) const {
        return 0;
    }
    /// Computes CalcProbablyIndex for one axis, on which the content has `lines` lines. A part of a
    /// line counts as a whole one. Returns 0 if the size is 0.
    static long CalcProbablyIndexInternal(float offset, float size, float lines,
                                          float itemsPerLine);
    /// Returns how far a key for `side` moves the focus from the item at `index`. The step is 0 if
    /// the focus can't move to that side. A step forward may lead beyond the last item.
    virtual FocusDelta CalcNextFocusDelta(size_t index, UIComponent::FocusSide side);

    /// Sets a callback for managers that measure one child after the other. Once the measured
    /// children fill the container, the manager calls it after each child, with the number of
    /// children so far. If it returns true, the manager measures no more of them.
    void SetViewPortFilledCallback(std::function<bool(unsigned long)> callback) {
        viewPortFilled_ = std::move(callback);
    }
    /// Returns the length that the first child that is not hidden takes, with its margins.
    int GetFirstItemLength() const { return firstItemLength_; }

    // The column grid of the window, see UIColumnSystem. ------------------------------------------

    /// Sets whether the widths of a root and the components in it follow the grid.
    virtual void SetAutoLayout(bool enabled);
    bool GetAutoLayout() const { return autoLayout_; }
    /// Takes a column type of UIColumnSystem. It is -1 at first, which has the grid of type 0.
    void SetColumnType(int type);
    int GetColumnType() const { return columnType_; }
    /// Computes the grid for the size of the scene. Does nothing outside a scene.
    void UpdateColumnSystemInfo();
    /// Returns `width`, or the maximum width of the grid if that is less.
    int GetLayoutMaxWidth(int width) const;
    /// Called after each layout of a root with automatic layout. Scales the width of each component
    /// in the root from the last grid to the present one, but only once for each component. The
    /// first call in the process has no last grid, so it only stores the present one.
    void AutoUpdateParam(uint32_t widthSpec, uint32_t heightSpec);

protected:
    int firstItemLength_ = 0;
    UIComponentContainer* container_ = nullptr;
    UIColumnSystem columnSystem_;
    int columnType_ = -1;
    bool autoLayout_ = false;
    unsigned orientation_ = VERTICAL;
    std::function<bool(unsigned long)> viewPortFilled_;
};

}  // namespace KIVO::QOR
