#pragma once

#include <cstddef>
#include <mutex>
#include <vector>

#include "base/small_vector.h"
#include "include/core/SkRRect.h"

namespace KIVO::QOR {

class OpItem;

/// Recorded drawing, in order. The list owns its items, or shares in owning them.
///
/// Any thread may add and read. Clearing, swapping and sharing take no lock: the lists involved are
/// in nobody else's hands then.
class DrawCmdList {
public:
    DrawCmdList() = default;
    virtual ~DrawCmdList();
    DrawCmdList(const DrawCmdList&) = delete;
    DrawCmdList& operator=(const DrawCmdList&) = delete;

    /// Takes over the item. Null is ignored.
    void AddOpItem(OpItem* item);
    /// The list's own items: not to be used once it is cleared or swapped.
    std::vector<OpItem*> GetOpItems() const;
    /// For a list that no other thread uses.
    bool IsEmpty() const { return items_.empty(); }
    /// Whether each item of such a list keeps within `area`: it needs no save and no clip then.
    bool KeepsWithin(const SkRect& area) const;
    /// The solid shape of the first item of this type that has one, up to where such a list changes
    /// the canvas.
    SkRRect GetSolidShape(int type) const;
    /// Calls `visit(OpItem&)` for each item of such a list, in order: the way to play it.
    template <typename Visit>
    void ForEachOpItem(const Visit& visit) const {
        for (OpItem* item : items_) {
            visit(*item);
        }
    }
    void ClearOpItems();
    void SwapOpItems(DrawCmdList& other);
    /// Adds this list's items to `other`. This list keeps them, to share them again, until it is
    /// cleared or the next item is added: that one begins a new recording. A list shared with
    /// itself stays as it is.
    void ShareOpItems(DrawCmdList& other);

private:
    SmallVector<OpItem*, 2> items_;  // most layers draw one or two things
    bool shared_ = false;            // the recording is complete
    mutable std::recursive_mutex mutex_;
};

}  // namespace KIVO::QOR
