#include "qorcoreui_adapter/canvas/draw_cmd_list.h"

#include <cstdint>
#include <utility>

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
    return items_;
}

void DrawCmdList::ClearOpItems() {
    ForEachOpItem([](OpItem& item) { item.RemoveOwner(); });
    items_.clear();
    shared_ = false;
}

void DrawCmdList::SwapOpItems(DrawCmdList& other) {
    items_.swap(other.items_);
    std::swap(shared_, other.shared_);
}

void DrawCmdList::ShareOpItems(DrawCmdList& other) {
    ForEachOpItem([&other](OpItem& item) {
        item.AddOwner();
        other.AddOpItem(&item);
    });
    shared_ = true;
}

void DrawCmdList::Prefetch(size_t index) const {
    if (index >= items_.size()) {
        return;
    }
    constexpr size_t CACHE_LINE = 64;
    constexpr size_t USUAL_SIZE = sizeof(OpItem) + sizeof(QORPaint) + CACHE_LINE;
    const auto address = reinterpret_cast<uintptr_t>(items_[index]);
    for (size_t offset = 0; offset < USUAL_SIZE; offset += CACHE_LINE) {
        __builtin_prefetch(reinterpret_cast<const void*>(address + offset));
    }
}

}  // namespace KIVO::QOR
