// Lists of both kinds whose only row is a given component.
#pragma once

#include <cstddef>

#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_component_pool.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_base_item_provider.h"
#include "qor/widget/data/ui_list_container.h"

namespace KIVO::QOR {

class OneRowListComponent : public UIListComponent {
public:
    explicit OneRowListComponent(UIComponent& row) : provider_(row) {
        SetListCachedPool(&pool_);
        SetListLayoutManager(&manager_);
        SetProvider(&provider_);
    }

private:
    struct Provider : UIProvider {
        explicit Provider(UIComponent& row) : owner(row) {}

        int GetItemCount() override { return 1; }
        UIComponentOwner* OnCreateComponentOwner(UIComponentContainer&, int) override {
            return &owner;
        }
        void OnBindComponentOwner(UIComponentOwner&, int) override {}

        UIComponentOwner owner;
    };

    UIListComponentPool pool_;
    UIListLinearLayoutManager manager_;
    Provider provider_;
};

class OneRowListContainer : public UIListContainer {
public:
    explicit OneRowListContainer(UIComponent& row) : provider_(row) {
        SetLayoutManager(&manager_);
        SetProvider(&provider_);
    }
    ~OneRowListContainer() override { SetProvider(nullptr); }

private:
    struct Provider : UIBaseItemProvider {
        explicit Provider(UIComponent& row) : row(row) {}

        size_t GetCount() const override { return 1; }
        void* GetItem(size_t) const override { return nullptr; }
        size_t GetItemId(size_t position) const override { return position; }
        UIComponent* GetComponent(size_t, UIComponent*, UIComponentContainer*) override {
            return &row;
        }

        UIComponent& row;
    };

    UIDirectionalLayoutManager manager_;
    Provider provider_;
};

}  // namespace KIVO::QOR
