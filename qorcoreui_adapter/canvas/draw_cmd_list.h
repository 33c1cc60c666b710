#pragma once

#include <cstddef>
#include <mutex>
#include <vector>

#include "base/small_vector.h"
#include "include/core/SkRRect.h"

namespace KIVO::QOR {

class OpItem;

/// A recording: one item for each canvas call, in their order. Several lists may own the same item,
/// which is deleted when the last of them lets go of it.
///
/// AddOpItem() and GetOpItems() may be called on any thread. All other functions take no lock: call
/// them only while no other thread uses the list, or the other list that they take.
class DrawCmdList {
public:
    DrawCmdList() = default;
    virtual ~DrawCmdList();
    DrawCmdList(const DrawCmdList&) = delete;
    DrawCmdList& operator=(const DrawCmdList&) = delete;

    /// Adds the item and takes ownership of it. Null is ignored.
    void AddOpItem(OpItem* item);
    /// Returns the items, which the list keeps owning. They are valid until the list is cleared or
    /// swapped.
    std::vector<OpItem*> GetOpItems() const;
    bool IsEmpty() const { return items_.empty(); }
    /// Returns true if all items surely draw nothing outside `area`, and leave matrix and clip as
    /// they are: see OpItem::KeepsWithin(). The list can then be played without a save and a clip.
    bool KeepsWithin(const SkRect& area) const;
    /// Returns a shape that the recording surely fills with opaque pixels, if the layer itself is
    /// opaque. Looks no further than the first item that may change the matrix or the clip. Empty
    /// if none is found.
    SkRRect GetFilledShape() const;
    /// Returns a shape that the first clip of the recording surely lets through. Empty if none is
    /// known, or if an earlier item may change the matrix.
    SkRRect GetClipShape() const;
    /// Calls `visit(OpItem&)` for each item, in order. Use it to play the list.
    template <typename Visit>
    void ForEachOpItem(const Visit& visit) const {
        for (OpItem* item : items_) {
            visit(*item);
        }
    }
    void ClearOpItems();
    void SwapOpItems(DrawCmdList& other);
    /// Adds the items to `other` too. This list keeps them, and can share them again. The next item
    /// that is added to this list begins a new recording, and replaces them. Does nothing if
    /// `other` is this list.
    void ShareOpItems(DrawCmdList& other);

private:
    /// Returns the first OpItem::GetSolidShape() of an item of this OpItem::Type, or an empty
    /// shape. Looks no further than the first item that may change the matrix or the clip.
    SkRRect FindSolidShape(int type) const;

    SmallVector<OpItem*, 2> items_;  // most layers draw one or two things
    bool isComplete_ = false;        // set when the items are shared
    /// Recursive, in case the destructor of an item that AddOpItem deletes uses the list.
    mutable std::recursive_mutex mutex_;
};

}  // namespace KIVO::QOR
