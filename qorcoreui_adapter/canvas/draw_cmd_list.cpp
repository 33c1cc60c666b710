#include "qorcoreui_adapter/canvas/draw_cmd_list.h"

#include <algorithm>
#include <utility>

#include "base/prefetch.h"
#include "qorcoreui_adapter/canvas/op_item.h"

namespace KIVO::QOR {

DrawCmdList::~DrawCmdList() {
    ClearOpItems();
}

void DrawCmdList::AddOpItem(OpItem* item) {
    if (item == nullptr) {
        return;
    }
    std::lock_guard<std::recursive_mutex> lock(mutex_);
    if (shared_) {
        ClearOpItems();
    }
    items_.push_back(item);
}

std::vector<OpItem*> DrawCmdList::GetOpItems() const {
    std::lock_guard<std::recursive_mutex> lock(mutex_);
    return {items_.begin(), items_.end()};
}

bool DrawCmdList::KeepsWithin(const SkRect& area) const {
    return std::ranges::all_of(items_, [&](const OpItem* item) { return item->KeepsWithin(area); });
}

void DrawCmdList::ClearOpItems() {
    ForEachOpItem([](OpItem& item) { item.RemoveOwner(); });
    items_.clear();
    shared_ = false;
}

void DrawCmdList::SwapOpItems(DrawCmdList& other) {
    std::swap(items_, other.items_);
    std::swap(shared_, other.shared_);
}

void DrawCmdList::ShareOpItems(DrawCmdList& other) {
    if (&other == this) {
        return;
    }
    ForEachOpItem([&other](OpItem& item) {
        item.AddOwner();
        other.AddOpItem(&item);
    });
    shared_ = true;
}

void DrawCmdList::PrefetchList() const {
    Prefetch(items_.data());
}

void DrawCmdList::PrefetchFirstItems() const {
    for (size_t i = 0; i < LOOK_AHEAD; ++i) {
        PrefetchItem(i);
    }
}

void DrawCmdList::PrefetchItem(size_t index) const {
    constexpr size_t USUAL_SIZE = sizeof(OpItem) + sizeof(Brush) + sizeof(Rect);
    if (index < items_.size()) {
        Prefetch(items_[index], USUAL_SIZE);
    }
}

}  // namespace KIVO::QOR
