#pragma once

#include <cstdint>

#include "qor/list/layout/ui_orientation_helper.h"

namespace KIVO::QOR {

/// Where a child and its parent begin and end on one axis.
struct UIBoundFlags {
    /// How an edge of the child lies to an edge of the parent. Of a set of these, one must hold for
    /// each pair of edges that the set speaks of.
    enum Relation : uint32_t {
        START_AFTER_PARENT_START = 0x1,
        START_AT_PARENT_START = 0x2,
        START_BEFORE_PARENT_START = 0x4,
        START_AFTER_PARENT_END = 0x10,
        START_AT_PARENT_END = 0x20,
        START_BEFORE_PARENT_END = 0x40,
        END_AFTER_PARENT_START = 0x100,
        END_AT_PARENT_START = 0x200,
        END_BEFORE_PARENT_START = 0x400,
        END_AFTER_PARENT_END = 0x1000,
        END_AT_PARENT_END = 0x2000,
        END_BEFORE_PARENT_END = 0x4000,

        COMPLETELY_INSIDE = START_AFTER_PARENT_START | START_AT_PARENT_START | END_AT_PARENT_END |
                            END_BEFORE_PARENT_END,
        OVERLAPPING = START_BEFORE_PARENT_END | END_AFTER_PARENT_START,
    };

    /// An empty set matches everything.
    bool IsBoundsMatch(uint32_t flags) const;

    int childStart = 0;
    int childEnd = 0;
    int parentStart = 0;
    int parentEnd = 0;
};

/// Tells where the children of a list, with adornment insets and margins, lie to its paddings on
/// one axis. Flags are sets of UIBoundFlags::Relation.
class UIBoundsCheck {
public:
    UIBoundsCheck(UIListLayoutManager* manager, LayoutAxis axis) : helper_(manager, axis) {}

    bool IsViewSatisfyBoundFlags(const UIComponent* child, uint32_t flags) const;
    /// Walks the shown children from one index to the other, without the last, in either direction.
    /// Returns the first that is preferred, or else the last that is acceptable, or null. An empty
    /// set takes no child.
    UIComponent* FindFirstChildViewSatisfyBoundFlags(int fromIndex, int toIndex,
                                                     uint32_t preferredFlags,
                                                     uint32_t acceptableFlags) const;

private:
    UIBoundFlags ParentBounds() const;
    void SetChildBounds(const UIComponent& child, UIBoundFlags& bounds) const;

    UIOrientationHelper helper_;
};

}  // namespace KIVO::QOR
