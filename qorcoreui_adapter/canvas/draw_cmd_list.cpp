#include "qorcoreui_adapter/canvas/draw_cmd_list.h"

#include "qorcoreui_adapter/canvas/op_item.h"

namespace KIVO::QOR {

DrawCmdList::~DrawCmdList() {
    ClearOpItems();
}

void DrawCmdList::AddOpItem(OpItem* item) {
    std::lock_guard<std::recursive_mutex> lock(mutex_);
    items_.push_back(item);
}

std::vector<OpItem*> DrawCmdList::GetOpItems() const {
    std::lock_guard<std::recursive_mutex> lock(mutex_);
    return items_;
}

void DrawCmdList::ClearOpItems() {
    for (OpItem* item : items_) {
        delete item;
    }
    items_.clear();
}

void DrawCmdList::SwapOpItems(DrawCmdList& other) {
    items_.swap(other.items_);
}

}  // namespace KIVO::QOR
