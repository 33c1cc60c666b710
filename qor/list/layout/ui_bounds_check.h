#pragma once

#include <cstdint>

#include "qor/list/layout/ui_orientation_helper.h"

namespace KIVO::QOR {

/// Despite its name, holds the edges of a child and of its parent on one axis.
struct UIBoundFlags {
    /// A relation between an edge of the child and an edge of the parent. A set of relations may
    /// contain several for the same pair of edges. It matches if for each pair of edges in it, one
    /// of its relations holds.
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

    /// Returns whether `flags`, a set of relations, match. An empty set matches everything.
    bool IsBoundsMatch(uint32_t flags) const;

    int childStart = 0;
    int childEnd = 0;
    int parentStart = 0;
    int parentEnd = 0;
};

/// Compares the children of a list with the space between the list's paddings on one axis. The
/// edges of a child include its adornment insets and margins. Flags are sets of
/// UIBoundFlags::Relation.
class UIBoundsCheck {
public:
    UIBoundsCheck(UIListLayoutManager* manager, LayoutAxis axis) : helper_(manager, axis) {}

    /// Null counts as a child at 0 without a size.
    bool IsViewSatisfyBoundFlags(const UIComponent* child, uint32_t flags) const;
    /// Searches the shown children from `fromIndex` to the one before `toIndex`, which may be the
    /// lower index. Returns the first child that matches `preferredFlags`. If there is none,
    /// returns the last one that matches `acceptableFlags`, or null. Callers may rely on getting
    /// the last, not the first. Here an empty set matches nothing.
    UIComponent* FindFirstChildViewSatisfyBoundFlags(int fromIndex, int toIndex,
                                                     uint32_t preferredFlags,
                                                     uint32_t acceptableFlags) const;

private:
    UIBoundFlags ParentBounds() const;
    void SetChildBounds(const UIComponent& child, UIBoundFlags& bounds) const;

    UIOrientationHelper helper_;
};

}  // namespace KIVO::QOR
