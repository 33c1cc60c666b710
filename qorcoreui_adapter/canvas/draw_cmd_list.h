#pragma once

#include <mutex>
#include <vector>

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

    void AddOpItem(OpItem* item);
    /// The list's own items: not to be used once it is cleared or swapped.
    std::vector<OpItem*> GetOpItems() const;
    /// The same without a copy, for a list that no other thread uses.
    const std::vector<OpItem*>& PeekOpItems() const { return items_; }
    void ClearOpItems();
    void SwapOpItems(DrawCmdList& other);
    /// Adds this list's items to `other`. This list keeps them, to share them again, until it is
    /// cleared or the next item is added: that one begins a new recording.
    void ShareOpItems(DrawCmdList& other);

private:
    std::vector<OpItem*> items_;
    bool shared_ = false;  // the recording is complete
    mutable std::recursive_mutex mutex_;
};

}  // namespace KIVO::QOR
