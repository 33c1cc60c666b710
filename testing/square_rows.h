#pragma once

#include <map>

#include "qor/component/ui_component.h"
#include "qor/widget/data/ui_base_item_provider.h"

namespace KIVO::QOR {

/// Provides plain square components to a list container or a similar component. Creates each when
/// it is first asked for.
struct SquareRows : UIBaseItemProvider {
    explicit SquareRows(size_t count = 100, int side = 40) : count(count), side(side) {}

    size_t GetCount() const override { return count; }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return position; }
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
        items[position].SetWidth(side);
        items[position].SetHeight(side);
        return &items[position];
    }

    const size_t count;
    const int side;  // in pixels
    std::map<size_t, UIComponent> items;
};

}  // namespace KIVO::QOR
