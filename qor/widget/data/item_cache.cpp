/*
 * Keeps two lists of entries: one sorted by position without duplicates, which binary search
 * relies on, and one unordered for kept items. Entries move between them by component, not by
 * position. Positions change only in bulk, after which ids can be read again for the new
 * positions.
 */
#include "qor/widget/data/item_cache.h"

#include <algorithm>

namespace KIVO::QOR {

size_t ItemCache::LowerBound(size_t position) const {
    return std::ranges::lower_bound(items_, position, {}, &Position2Component::position) -
           items_.begin();
}

// Null has two meanings here: no entry at this position, or an entry whose component was
// destroyed.
UIComponent* ItemCache::Find(size_t position) const {
    const size_t index = LowerBound(position);
    return index < items_.size() && items_[index].position == position ? items_[index].component
                                                                       : nullptr;
}

void ItemCache::Put(const Position2Component& item) {
    const size_t index = LowerBound(item.position);
    if (index < items_.size() && items_[index].position == item.position) {
        items_[index] = item;
    } else {
        items_.insert(items_.begin() + static_cast<ptrdiff_t>(index), item);
    }
}

// Takes one item per call, so a caller empties a range by repeating the call. With items at 3, 4
// and 7, the range 4 to 7 yields 4, then nothing, as 7 is excluded.
std::optional<ItemCache::Position2Component> ItemCache::TakeOut(size_t from, size_t to) {
    const size_t index = LowerBound(from);
    if (index >= items_.size() || items_[index].position >= to) {
        return std::nullopt;
    }
    const Position2Component item = items_[index];
    items_.erase(items_.begin() + static_cast<ptrdiff_t>(index));
    return item;
}

void ItemCache::Remove(const UIComponent& component) {
    std::erase_if(items_, [&](const auto& item) { return item.component == &component; });
}

void ItemCache::Forget(const UIComponent* component) {
    for (Position2Component& item : items_) {
        if (item.component == component) {
            item.component = nullptr;  // the item itself stays in the window
        }
    }
    std::erase_if(kept_, [=](const auto& item) { return item.component == component; });
}

void ItemCache::Shift(const ItemShift& shift) {
    for (auto* items : {&items_, &kept_}) {
        // Nothing is sorted again, so the new positions must keep the old order: 3, 4, 7 become 3,
        // 6, 9 when two items are inserted at 4.
        for (Position2Component& item : *items) {
            item.position = shift.GetNewPosition(item.position);
        }
    }
}

void ItemCache::Keep(const Position2Component& item) {
    for (auto* items : {&items_, &kept_}) {
        // Clearing both lists first leaves one entry per component. The component must not be
        // null, or the window would lose its entries without one. `item` must not refer into
        // either list, as erasing moves the elements.
        std::erase_if(*items, [&](const auto& old) { return old.component == item.component; });
    }
    kept_.push_back(item);
}

std::optional<ItemCache::Position2Component> ItemCache::TakeKept(
    const std::function<bool(const Position2Component&)>& test) {
    const auto found = std::ranges::find_if(kept_, test);
    if (found == kept_.end()) {
        return std::nullopt;
    }
    const Position2Component item = *found;
    kept_.erase(found);
    return item;
}

const ItemCache::Position2Component* ItemCache::FindEntry(const UIComponent* component) const {
    for (const auto* items : {&items_, &kept_}) {
        const auto found = std::ranges::find(*items, component, &Position2Component::component);
        // Entries of destroyed components hold null too, so a search for null would otherwise
        // match one of them.
        if (component != nullptr && found != items->end()) {
            return &*found;
        }
    }
    return nullptr;
}

void ItemCache::UpdateIds(const std::function<size_t(size_t position)>& getId) {
    for (auto* items : {&items_, &kept_}) {
        for (Position2Component& item : *items) {
            item.id = getId(item.position);
        }
    }
}

}  // namespace KIVO::QOR
