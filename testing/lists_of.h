// A list of each kind, UIListComponent and UIListContainer. The constructor takes the components of
// the rows, which stay with the caller.
#pragma once

#include <cstddef>
#include <deque>
#include <utility>
#include <vector>

#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_component_pool.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_base_item_provider.h"
#include "qor/widget/data/ui_list_container.h"

namespace KIVO::QOR {

class ListComponentOf : public UIListComponent {
public:
    template <typename... Rows>
    explicit ListComponentOf(Rows&... rows) : provider_{{&rows...}} {
        SetListCachedPool(&pool_);
        SetListLayoutManager(&manager_);
        SetProvider(&provider_);
    }

private:
    struct Provider : UIProvider {
        explicit Provider(const std::vector<UIComponent*>& rows) {
            for (UIComponent* row : rows) {
                owners.emplace_back(*row);
            }
        }

        int GetItemCount() override { return static_cast<int>(owners.size()); }
        // Each row has a type of its own, so that the list asks for the owner of that row.
        int GetItemViewType(int position) override { return position; }
        UIComponentOwner* OnCreateComponentOwner(UIComponentContainer&, int type) override {
            return &owners[type];
        }
        void OnBindComponentOwner(UIComponentOwner&, int) override {}

        std::deque<UIComponentOwner> owners;
    };

    UIListComponentPool pool_;
    UIListLinearLayoutManager manager_;
    Provider provider_;
};

class ListContainerOf : public UIListContainer {
public:
    template <typename... Rows>
    explicit ListContainerOf(Rows&... rows) : provider_{{&rows...}} {
        SetLayoutManager(&manager_);
        SetProvider(&provider_);
    }
    ~ListContainerOf() override {
        SetProvider(nullptr);  // removes the rows while the provider still exists
    }

private:
    struct Provider : UIBaseItemProvider {
        explicit Provider(std::vector<UIComponent*> rows) : rows(std::move(rows)) {}

        size_t GetCount() const override { return rows.size(); }
        void* GetItem(size_t) const override { return nullptr; }
        size_t GetItemId(size_t position) const override { return position; }
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            return rows[position];
        }

        std::vector<UIComponent*> rows;
    };

    UIDirectionalLayoutManager manager_;
    Provider provider_;
};

}  // namespace KIVO::QOR
