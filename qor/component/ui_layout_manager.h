#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

#include "base/type_id.h"
#include "qor/component/ui_column_system.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

/// Measures and places the children of one container. This plain one leaves each child where its
/// frame is, and makes the container large enough to hold them.
///
/// The container does not own its manager; either may end first. Without a container there is
/// nothing to measure or to place.
class UILayoutManager {
    QOR_ROOT_TYPE(UILayoutManager)

public:
    using HandleType = UILayoutManager;

    enum Orientation : unsigned { HORIZONTAL = 0, VERTICAL = 1 };

    /// How far the focus goes among the items, and how far the window of shown items follows.
    struct FocusDelta {
        int step = 0;
        int windowShift = 0;

        bool operator==(const FocusDelta&) const = default;
    };

    UILayoutManager() = default;
    /// Leaves its container without a manager.
    virtual ~UILayoutManager();
    UILayoutManager(const UILayoutManager&) = delete;
    UILayoutManager& operator=(const UILayoutManager&) = delete;

    // The container. ------------------------------------------------------------------------------

    /// For the container's SetLayoutManager. Verifies the configurations of its children.
    virtual void SetComponentContainer(UIComponentContainer* container);
    UIComponentContainer* GetComponentContainer() const { return container_; }
    /// Gives the child the kind of configuration that this manager works with, made from `config`.
    virtual void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const;
    size_t GetVirtualChildCount() const;
    UIComponent* GetVirtualChildAt(size_t index) const;

    /// One of Orientation; any other value is logged and refused.
    virtual void SetOrientation(unsigned orientation);
    unsigned GetOrientation() const { return orientation_; }
    bool IsVertical() const { return orientation_ == VERTICAL; }
    /// Forgets what was worked out for earlier passes.
    virtual void Invalidate() {}

    // Measuring. The specs are those of the container's content. ----------------------------------

    virtual void OnMeasure(uint32_t widthSpec, uint32_t heightSpec);
    /// MeasureChild for each child that is not hidden.
    void MeasureChildren(uint32_t widthSpec, uint32_t heightSpec);
    /// In the room from the child's own position to the container's edge.
    virtual void MeasureChild(UIComponent& child, uint32_t widthSpec, uint32_t heightSpec);
    /// In the room that its margins and what is used leave. The items of a data container have
    /// all the room along the orientation.
    virtual void MeasureChildWithMargins(UIComponent* child, uint32_t widthSpec, int widthUsed,
                                         uint32_t heightSpec, int heightUsed);
    /// The spec of a child that asks for `childDimension`, a size, MATCH_PARENT or MATCH_CONTENT,
    /// when `padding` pixels of the parent are taken.
    static uint32_t GetChildMeasureSpec(uint32_t parentSpec, int padding, int childDimension);

    int GetSuggestedMinimumWidth() const;
    int GetSuggestedMinimumHeight() const;
    /// The size of the container's content; its paddings are added.
    void SetMeasuredDimension(uint32_t width, uint32_t height);

    // Placing. ------------------------------------------------------------------------------------

    /// The children from `first` up to, and without, `last`.
    virtual void OnLayout(const RectT<int>& rect, size_t first, size_t last);
    virtual void OnLayout(const RectT<int>& rect);

    // For containers that scroll over items. ------------------------------------------------------

    virtual bool IsVerticalScrollable() const { return false; }
    virtual bool IsHorizontalScrollable() const { return false; }
    /// The size that the children need.
    virtual Vector2<int> GetRequestedContentSize() const { return {}; }
    /// Moves an index to one at which the shown items may begin.
    virtual void CalibrateIndex(size_t& /*index*/) const {}
    /// About how many items pass when content of this size scrolls by `offset`.
    virtual size_t CalcProbablyIndex(const Vector2<int>& /*offset*/,
                                     const Vector2<int>& /*size*/) const {
        return 0;
    }
    /// CalcProbablyIndex where `size` holds `lines` lines of `itemsPerLine`; a part of a line
    /// counts whole.
    static long CalcProbablyIndexInternal(float offset, float size, float lines,
                                          float itemsPerLine);
    /// From the item at `index`. No step where there is no item to go to.
    virtual FocusDelta CalcNextFocusDelta(size_t index, UIComponent::FocusSide side);

    /// A manager that measures in a row tells this how many children it has measured, once they
    /// fill the container; it stops when that returns true.
    void SetViewPortFilledCallback(std::function<bool(unsigned long)> callback) {
        viewPortFilled_ = std::move(callback);
    }
    /// The length of that row after its first child.
    int GetFirstItemLength() const { return firstItemLength_; }

    // The column grid. ----------------------------------------------------------------------------

    /// With automatic layout, a root and its tree follow the grid of the window.
    virtual void SetAutoLayout(bool enabled);
    bool GetAutoLayout() const { return autoLayout_; }
    /// A type of UIColumnSystem; -1 at first.
    void SetColumnType(int type);
    int GetColumnType() const { return columnType_; }
    /// Makes the grid for the container's scene, when it is in one.
    void UpdateColumnSystemInfo();
    /// `width`, or what the grid allows when that is less.
    int GetLayoutMaxWidth(int width) const;
    /// After the layout of a root: scales the widths in its tree from the last grid to the present
    /// one. The first call in the process only notes the grid.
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
