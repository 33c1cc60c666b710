// Where the focus goes when an item is removed, in both kinds of lists.
#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_list_container.h"
#include "testing/input_fixture.h"
#include "testing/list_items.h"

namespace KIVO::QOR {
namespace {

enum Kind { BUTTON, FIELD };

/// A button or a text field.
struct Part : UIComponent {
    explicit Part(int kind) : kind(kind) { SetFocusable(FOCUSABLE); }
    bool isCurrentViewEditable() override { return kind == FIELD; }

    const int kind;
};

using Kinds = std::vector<Kind>;

/// A list of buttons and text fields. The ids of its items count up from 0.
struct Items {
    virtual ~Items() = default;
    virtual UIComponentContainer& GetList() = 0;
    virtual UIComponent& Get(int id) = 0;
    /// Removes an item. Reports its position if `isPositionReported`, and otherwise a change of all
    /// data.
    virtual void Remove(int position, bool isPositionReported) = 0;
};

struct InListComponent : Items {
    InListComponent(const Kinds& kinds, bool hasIds) {
        provider.makeView = [](int type) { return std::make_unique<Part>(type); };
        provider.SetHasUniqueIdentifier(hasIds);
        provider.Fill(static_cast<int>(kinds.size()));
        for (size_t i = 0; i < kinds.size(); ++i) {
            provider.items[i].type = kinds[i];
        }
        list.SetListCachedPool(&pool);
        list.SetListLayoutManager(&manager);
        list.SetProvider(&provider);
    }
    UIComponentContainer& GetList() override { return list; }
    UIComponent& Get(int id) override {
        const auto found = std::ranges::find(provider.items, id, &ListItem::id);
        const auto position = static_cast<int>(found - provider.items.begin());
        return *list.FindComponentOwnerForProviderPosition(position)->GetItemView();
    }
    void Remove(int position, bool isPositionReported) override {
        if (isPositionReported) {
            provider.Remove(position);
        } else {
            provider.items.erase(provider.items.begin() + position);
            provider.NotifyDataChanged();
        }
    }

    VectorProvider provider;
    HoldingPool pool;
    UIListLinearLayoutManager manager;
    UIListComponent list;
};

struct InListContainer : Items, UIBaseItemProvider {
    InListContainer(const Kinds& kinds, bool hasIds) : hasIds(hasIds) {
        for (const Kind kind : kinds) {
            ids.push_back(ids.size());
            auto part = std::make_unique<Part>(kind);
            part->SetWidth(100);
            part->SetHeight(20);
            parts.push_back(std::move(part));
        }
        list.SetLayoutManager(&manager);
        list.SetProvider(this);
    }
    ~InListContainer() override { list.SetProvider(nullptr); }
    UIComponentContainer& GetList() override { return list; }
    UIComponent& Get(int id) override { return *parts[id]; }
    void Remove(int position, bool isPositionReported) override {
        ids.erase(ids.begin() + position);
        isPositionReported ? NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, position, 1)
                           : NotifyObservers(&UIDataSetObserver::OnChanged);
    }

    size_t GetCount() const override { return ids.size(); }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return hasIds ? ids[position] : position; }
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
        return parts[ids[position]].get();
    }

    const bool hasIds;
    std::vector<size_t> ids;
    std::vector<std::unique_ptr<Part>> parts;
    UIDirectionalLayoutManager manager;
    UIListContainer list;
};

/// A kind of list, and what it learns about a removed item.
struct ListCase {
    const char* name;
    bool isContainer;         // an InListContainer, not an InListComponent
    bool isPositionReported;  // see Items::Remove
    bool hasIds;
};
// A UIListComponent that gets neither the position nor ids is missing: it can't tell which item was
// removed.
constexpr ListCase LIST_CASES[] = {
    {"UIListComponent with position and ids", false, true, true},
    {"UIListComponent with position", false, true, false},
    {"UIListComponent with ids", false, false, true},
    {"UIListContainer with position and ids", true, true, true},
    {"UIListContainer with position", true, true, false},
    {"UIListContainer with ids", true, false, true},
    {"UIListContainer without both", true, false, false},
};

class RemovedItemFocusTest : public InputFixture {
protected:
    RemovedItemFocusTest() { Window().SetTouchMode(false); }

    /// For each list case: shows three items of these kinds, focuses the second one and removes it.
    /// Then calls `check`.
    void RemoveSecondItem(const Kinds& kinds, const std::function<void(Items&)>& check) {
        for (const ListCase& each : LIST_CASES) {
            SCOPED_TRACE(testing::Message() << each.name << " " << testing::PrintToString(kinds));
            const auto items =
                each.isContainer ? std::unique_ptr<Items>(new InListContainer(kinds, each.hasIds))
                                 : std::unique_ptr<Items>(new InListComponent(kinds, each.hasIds));
            Place(root_, items->GetList(), {0, 0, 100, 100});
            RunUntilIdle();
            ASSERT_TRUE(items->Get(1).RequestFocus());

            items->Remove(1, each.isPositionReported);
            RunUntilIdle();

            check(*items);
            root_.RemoveComponent(&items->GetList());
        }
    }
    /// Expects that the item with the id `successor` gets the focus of the removed second item.
    void ExpectFocusMovesTo(int successor, const Kinds& kinds) {
        RemoveSecondItem(kinds,
                         [&](Items& items) { EXPECT_TRUE(items.Get(successor).IsFocused()); });
    }
    /// Expects that no item gets the focus of the removed second item, and that Tab starts from the
    /// gap that the item has left.
    void ExpectFocusLeavesGap(const Kinds& kinds) {
        RemoveSecondItem(kinds, [&](Items& items) {
            EXPECT_FALSE(root_.HasFocus());
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
            EXPECT_TRUE(items.Get(2).IsFocused());
        });
    }
};

TEST_F(RemovedItemFocusTest, RemovedButtonHandsFocusToNextButton) {
    ExpectFocusMovesTo(2, {BUTTON, BUTTON, BUTTON});
    ExpectFocusMovesTo(2, {FIELD, BUTTON, BUTTON});
}

TEST_F(RemovedItemFocusTest, RemovedButtonHandsFocusToPreviousButtonBeforeTextField) {
    ExpectFocusMovesTo(0, {BUTTON, BUTTON, FIELD});
}

// A text field does not take the focus over, and does not hand it on: the user would type on into
// another component.

TEST_F(RemovedItemFocusTest, RemovedButtonDoesNotHandFocusToTextField) {
    ExpectFocusLeavesGap({FIELD, BUTTON, FIELD});
}

TEST_F(RemovedItemFocusTest, RemovedTextFieldDoesNotHandFocusOn) {
    ExpectFocusLeavesGap({BUTTON, FIELD, BUTTON});
    ExpectFocusLeavesGap({BUTTON, FIELD, FIELD});
}

}  // namespace
}  // namespace KIVO::QOR
