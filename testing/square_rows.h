#pragma once

#include <map>

#include "qor/component/ui_component.h"
#include "qor/widget/data/ui_base_item_provider.h"

namespace KIVO::QOR {

/// Provides 100 plain components of 40 x 40 pixels to a list container or a similar component.
/// Creates each when it is first asked for.
struct SquareRows : UIBaseItemProvider {
    size_t GetCount() const override { return 100; }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return position; }
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
        rows[position].SetWidth(40);
        rows[position].SetHeight(40);
        return &rows[position];
    }

    std::map<size_t, UIComponent> rows;
};

}  // namespace KIVO::QOR
