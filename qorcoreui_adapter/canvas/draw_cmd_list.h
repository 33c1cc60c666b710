#pragma once

#include <mutex>
#include <vector>

namespace KIVO::QOR {

class OpItem;

/// Recorded drawing, in order. The list owns its items.
///
/// Any thread may add and read. Clearing and swapping take no lock: the lists involved are in
/// nobody else's hands then.
class DrawCmdList {
public:
    DrawCmdList() = default;
    virtual ~DrawCmdList();
    DrawCmdList(const DrawCmdList&) = delete;
    DrawCmdList& operator=(const DrawCmdList&) = delete;

    void AddOpItem(OpItem* item);
    /// The list's own items: not to be used once it is cleared or swapped.
    std::vector<OpItem*> GetOpItems() const;
    void ClearOpItems();
    void SwapOpItems(DrawCmdList& other);

private:
    std::vector<OpItem*> items_;
    mutable std::recursive_mutex mutex_;
};

}  // namespace KIVO::QOR
