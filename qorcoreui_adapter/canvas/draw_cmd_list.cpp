#include "qorcoreui_adapter/canvas/draw_cmd_list.h"

#include <algorithm>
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
    if (isComplete_) {
        ClearOpItems();  // this item begins a new recording
    }
    items_.push_back(item);
}

std::vector<OpItem*> DrawCmdList::GetOpItems() const {
    std::lock_guard<std::recursive_mutex> lock(mutex_);
    return {items_.begin(), items_.end()};
}

// The functions below take no lock: they are called only while no other thread uses the list.

bool DrawCmdList::KeepsWithin(const SkRect& area) const {
    return std::ranges::all_of(items_, [&](const OpItem* item) { return item->KeepsWithin(area); });
}

SkRRect DrawCmdList::GetFilledShape() const {
    return FindSolidShape(OpItem::DRAW_WITH_PAINT);
}

SkRRect DrawCmdList::GetClipShape() const {
    return FindSolidShape(OpItem::CLIP);
}

SkRRect DrawCmdList::FindSolidShape(int type) const {
    for (const OpItem* item : items_) {
        if (item->GetType() == type) {
            if (const SkRRect shape = item->GetSolidShape(); !shape.isEmpty()) {
                return shape;
            }
        }
        // The shapes of later items may lie elsewhere or be cut off if this item has changed the
        // matrix or the clip. A restore leaves both as they are, because nothing has changed since
        // the save. An item of the type DRAW may be a translation.
        const bool keepsMatrixAndClip =
            item->GetType() == OpItem::DRAW_WITH_PAINT || item->GetType() == OpItem::SAVE_RESTORE;
        if (!keepsMatrixAndClip) {
            break;
        }
    }
    return SkRRect();
}

void DrawCmdList::ClearOpItems() {
    ForEachOpItem([](OpItem& item) { item.RemoveOwner(); });
    items_.clear();
    isComplete_ = false;
}

void DrawCmdList::SwapOpItems(DrawCmdList& other) {
    std::swap(items_, other.items_);
    std::swap(isComplete_, other.isComplete_);
}

void DrawCmdList::ShareOpItems(DrawCmdList& other) {
    if (&other == this) {
        return;
    }
    ForEachOpItem([&other](OpItem& item) {
        item.AddOwner();
        other.AddOpItem(&item);
    });
    isComplete_ = true;
}

}  // namespace KIVO::QOR
