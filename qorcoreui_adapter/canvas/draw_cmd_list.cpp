#include "qorcoreui_adapter/canvas/draw_cmd_list.h"

#include <utility>

#include "qorcoreui_adapter/canvas/op_item.h"

namespace KIVO::QOR {

DrawCmdList::~DrawCmdList() {
    ClearOpItems();
}

void DrawCmdList::AddOpItem(OpItem* item) {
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
    for (OpItem* item : items_) {
        item->RemoveOwner();
    }
    items_.clear();
    shared_ = false;
}

void DrawCmdList::SwapOpItems(DrawCmdList& other) {
    items_.swap(other.items_);
    std::swap(shared_, other.shared_);
}

void DrawCmdList::ShareOpItems(DrawCmdList& other) {
    for (OpItem* item : items_) {
        item->AddOwner();
        other.AddOpItem(item);
    }
    shared_ = true;
}

}  // namespace KIVO::QOR
