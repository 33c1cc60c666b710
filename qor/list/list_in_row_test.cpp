// A list in a row of another list. Each of the two is a UIListComponent or a UIListContainer.
#include <functional>
#include <map>
#include <numeric>
#include <set>

#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "testing/input_fixture.h"
#include "testing/list_items.h"
#include "testing/lists_of.h"

namespace KIVO::QOR {
namespace {

/// Stands for the position of a field if no field has the focus.
constexpr int NONE = -1;

struct Field : UIComponent {
    Field() { SetFocusableInTouchMode(true); }
    bool isCurrentViewEditable() override { return true; }
};

/// A list of 10 text fields, which are 20 pixels long. Only the first `focusableCount` can take the
/// focus.
struct FieldList {
    virtual ~FieldList() = default;
    /// The virtual children of both kinds of lists are the fields that have components now.
    virtual UIComponentContainer& GetList() = 0;
    virtual int PositionOf(UIComponent& field) const = 0;
    virtual void Remove(int position) = 0;
    /// Keeps only the first `count` items, and reports a change of all the data.
    virtual void Reload(int count) = 0;
    virtual void SetAxis(LayoutAxis axis) = 0;

    int focusableCount = 1000;  // all
};

struct FieldListComponent : FieldList {
    FieldListComponent() {
        provider.makeView = [](int) { return std::make_unique<Field>(); };
        provider.onBind = [this](ItemOwner& owner, int position) {
            owner.view->SetFocusable(position < focusableCount ? UIComponent::FOCUSABLE : 0u);
        };
        provider.Fill(10);
        list.SetListCachedPool(&pool);
        list.SetListLayoutManager(&manager);
        list.SetProvider(&provider);
    }
    UIComponentContainer& GetList() override { return list; }
    int PositionOf(UIComponent& field) const override {
        return list.GetChildProviderPosition(&field);
    }
    void Remove(int position) override { provider.Remove(position); }
    void Reload(int count) override {
        provider.items.resize(count);
        provider.NotifyDataChanged();
    }
    void SetAxis(LayoutAxis axis) override {
        provider.axis = axis;
        manager.SetLayoutOrientation(
            axis.Of<int>(UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL));
    }

    VectorProvider provider;
    HoldingPool pool;
    UIListLinearLayoutManager manager;
    UIListComponent list;
};

struct FieldListContainer : FieldList {
    struct Provider : UIBaseItemProvider {
        explicit Provider(const int& focusableCount) : focusableCount(focusableCount) {}

        size_t GetCount() const override { return ids.size(); }
        void* GetItem(size_t) const override { return nullptr; }
        size_t GetItemId(size_t position) const override { return ids.at(position); }
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            Field& field = fields[ids.at(position)];
            field.SetWidth(axis.Of(20, 100));
            field.SetHeight(axis.Of(100, 20));
            const bool takesFocus = static_cast<int>(position) < focusableCount;
            field.SetFocusable(takesFocus ? UIComponent::FOCUSABLE : 0u);
            return &field;
        }

        const int& focusableCount;
        LayoutAxis axis = Y_AXIS;
        std::vector<int> ids{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
        std::map<int, Field> fields;
    };

    FieldListContainer() {
        list.SetLayoutManager(&manager);
        list.SetProvider(&provider);
    }
    ~FieldListContainer() override { list.SetProvider(nullptr); }
    UIComponentContainer& GetList() override { return list; }
    int PositionOf(UIComponent& field) const override {
        return static_cast<int>(list.GetItemPos(&field));
    }
    void Remove(int position) override {
        provider.ids.erase(provider.ids.begin() + position);
        provider.NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, position, 1);
    }
    void Reload(int count) override {
        provider.ids.resize(count);
        provider.NotifyObservers(&UIDataSetObserver::OnChanged);
    }
    void SetAxis(LayoutAxis axis) override {
        provider.axis = axis;
        list.SetOrientation(axis.Of<int>(UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL));
    }

    Provider provider{focusableCount};
    UIDirectionalLayoutManager manager;
    UIListContainer list;
};

struct Direction {
    LayoutAxis axis;
    bool isRtl = false;
    int32_t keyBack, keyForward;   // to the previous and to the next field
    bool hasButtonBefore = false;  // before the list
};

struct Removal {
    int scroll;                // how far the list is scrolled first, in pixels
    int focused;               // the position of the field that has the focus
    std::vector<int> removed;  // the positions at which fields are removed, in this order
    int before, after;         // where the keys back and forward lead then; NONE: out of the list
};

/// The first parameter tells whether the outer list is a UIListContainer, the second whether the
/// inner one is. The inner list is 100 pixels long, and shows five of its fields.
class ListInRow : public InputFixture, public testing::WithParamInterface<std::pair<bool, bool>> {
protected:
    void Show(LayoutAxis axis = Y_AXIS) {
        const auto [outerIsContainer, innerIsContainer] = GetParam();
        fieldList_ = innerIsContainer ? &Make<FieldListContainer>()
                                      : static_cast<FieldList*>(&Make<FieldListComponent>());
        fieldList_->SetAxis(axis);
        UIComponentContainer& list = fieldList_->GetList();
        const UIMarginLayoutConfig config(100, 100);
        list.SetLayoutConfig(&config);
        const RectT<int> frame(0, 0, 200, 200);
        const UIMarginLayoutConfig rowConfig(100, 20);
        nextRow_.SetLayoutConfig(&rowConfig);
        nextRow_.SetFocusable(0);
        outerList_ = outerIsContainer ? &Add<ListContainerOf>(root_, frame, list, nextRow_)
                                      : static_cast<UIComponentContainer*>(
                                            &Add<ListComponentOf>(root_, frame, list, nextRow_));
        RunUntilIdle();
    }

    /// Returns the position of the field that has the focus afterwards, or NONE.
    int Press(int32_t key) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        RunUntilIdle();
        UIComponent* focused = root_.FindFocus();
        return focused != nullptr ? fieldList_->PositionOf(*focused) : NONE;
    }

    /// Removes fields, and expects the key back or forward to lead to the field beside the gap.
    void ExpectKeyAfterRemoval(const Direction& direction, const Removal& removal, bool isKeyBack,
                               bool inOneTask) {
        const auto& [axis, isRtl, keyBack, keyForward, hasButtonBefore] = direction;
        // 1. Show the list, with or without a button before it.
        root_.SetLayoutDirection(isRtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        Show(axis);
        Window().SetTouchMode(false);
        UIComponent& beforeList = Add(root_, {hasButtonBefore ? 200 : 0, 0, 10, 10});
        beforeList.SetFocusable(hasButtonBefore ? UIComponent::FOCUSABLE : 0u);

        // 2. Scroll, and give the focus to a field.
        UIComponentContainer& list = fieldList_->GetList();
        list.ScrollBy(axis.Of(list.IsLayoutRtl() ? -removal.scroll : removal.scroll, 0),
                      axis.Of(0, removal.scroll));
        RunUntilIdle();
        UIComponent* field = nullptr;
        list.ForEachVirtualChild([&](UIComponent& each) {
            field = fieldList_->PositionOf(each) == removal.focused ? &each : field;
        });
        ASSERT_NE(field, nullptr);
        EXPECT_TRUE(field->RequestFocus());
        RunUntilIdle();

        // 3. Remove that field, and maybe others.
        for (const int position : removal.removed) {
            fieldList_->Remove(position);
            if (!inOneTask) {
                RunUntilIdle();
            }
        }
        RunUntilIdle();
        list.RequestLayout();  // must not lose the gap, from which the key starts
        RunUntilIdle();

        // 4. Press the key. Without a button before the list, the key back stays in the list.
        int next = isKeyBack ? removal.before : removal.after;
        if (next == NONE && !hasButtonBefore) {
            next = 0;
        }
        EXPECT_EQ(Press(isKeyBack ? keyBack : keyForward), next);
        root_.RemoveComponent(&beforeList);
        root_.RemoveComponent(outerList_);
    }

    FieldList* fieldList_ = nullptr;
    UIComponent& nextRow_ = Make<UIComponent>();  // the row after the inner list
    UIComponentContainer* outerList_ = nullptr;
};

INSTANTIATE_TEST_SUITE_P(All, ListInRow,
                         testing::Values(std::pair(false, false), std::pair(false, true),
                                         std::pair(true, false), std::pair(true, true)));

TEST_P(ListInRow, TypingEndsWhenItemIsRemoved) {
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"removed", [this] { fieldList_->Remove(1); }},
        {"missing in the new data", [this] { fieldList_->Reload(1); }},
    };
    for (const auto& [name, change] : changes) {
        for (const bool touch : {true, false}) {
            SCOPED_TRACE(testing::Message() << name << (touch ? ", touched" : ""));
            Show();
            Window().SetTouchMode(touch);
            UIComponent* field = fieldList_->GetList().GetVirtualChildAt(1);
            EXPECT_TRUE(field->RequestFocus());
            RunUntilIdle();

            change();
            outerList_->RequestLayout();
            RunUntilIdle();

            UIComponent* focused = root_.FindFocus();
            EXPECT_FALSE(focused != nullptr && focused->isCurrentViewEditable());
            root_.RemoveComponent(outerList_);
        }
    }
}

TEST_P(ListInRow, KeysStartFromGapOfRemovedItem) {
    const Direction directions[] = {
        {.axis = Y_AXIS, .keyBack = KeyCode::DPAD_UP, .keyForward = KeyCode::DPAD_DOWN},
        {.axis = X_AXIS, .keyBack = KeyCode::DPAD_LEFT, .keyForward = KeyCode::DPAD_RIGHT},
        {.axis = X_AXIS,
         .isRtl = true,
         .keyBack = KeyCode::DPAD_RIGHT,
         .keyForward = KeyCode::DPAD_LEFT,
         .hasButtonBefore = true},
    };
    const Removal removals[] = {
        {.scroll = 0, .focused = 2, .removed = {2}, .before = 1, .after = 2},
        {.scroll = 0, .focused = 0, .removed = {0}, .before = NONE, .after = 0},
        {.scroll = 60, .focused = 3, .removed = {3}, .before = 2, .after = 3},
        {.scroll = 0, .focused = 0, .removed = {0, 0}, .before = NONE, .after = 0},
        {.scroll = 0, .focused = 2, .removed = {2, 1}, .before = 0, .after = 1},
        {.scroll = 0, .focused = 2, .removed = {2, 2}, .before = 1, .after = 2},
    };
    for (const Direction& direction : directions) {
        for (const Removal& removal : removals) {
            for (const bool isKeyBack : {true, false}) {
                for (const bool inOneTask : {true, false}) {
                    SCOPED_TRACE(testing::Message()
                                 << direction.axis.IsVertical() << direction.isRtl << " "
                                 << testing::PrintToString(removal.removed)
                                 << (isKeyBack ? ", key back" : ", key forward")
                                 << (inOneTask ? " in one task" : ""));
                    ExpectKeyAfterRemoval(direction, removal, isKeyBack, inOneTask);
                }
            }
        }
    }
}

TEST_P(ListInRow, ArrowsVisitAllItemsBeforeNextRow) {
    Show();
    Window().SetTouchMode(false);
    fieldList_->GetList().SetFocusable(0);  // so that only its items can have the focus
    nextRow_.SetFocusable(UIComponent::FOCUSABLE);
    ASSERT_TRUE(fieldList_->GetList().GetVirtualChildAt(0)->RequestFocus());

    for (int position = 1; position < 10; ++position) {
        ASSERT_EQ(Press(KeyCode::DPAD_DOWN), position);
    }
    Press(KeyCode::DPAD_DOWN);
    EXPECT_TRUE(nextRow_.IsFocused());
    for (int position = 9; position >= 0; --position) {
        ASSERT_EQ(Press(KeyCode::DPAD_UP), position);
    }
}

// The strips are horizontal lists in a vertical one.
TEST_F(InputFixture, ArrowAcrossStripLeadsToNextStrip) {
    // Each strip has two cards with a button each. The button of the second card lies lower than
    // that of the first, but the arrow must not lead there.
    std::vector<UIComponent*> buttons;
    std::vector<ListComponentOf*> strips;
    for (int strip = 0; strip < 2; ++strip) {
        std::vector<UIComponentContainer*> cards;
        for (const int top : {0, 30}) {
            auto& card = Make<UIComponentContainer>();
            cards.push_back(&card);
            const UIMarginLayoutConfig config(60, 50);
            card.SetLayoutConfig(&config);
            buttons.push_back(&Add(card, {0, top, 50, 20}));
            buttons.back()->SetFocusable(UIComponent::FOCUSABLE);
        }
        auto& list = Make<ListComponentOf>(*cards[0], *cards[1]);
        const UIMarginLayoutConfig config(200, 50);
        list.SetLayoutConfig(&config);
        static_cast<UIListLinearLayoutManager*>(list.GetListLayoutManager())
            ->SetLayoutOrientation(UILayoutManager::HORIZONTAL);
        strips.push_back(&list);
    }
    Add<ListComponentOf>(root_, {0, 0, 200, 200}, *strips[0], *strips[1]);
    RunUntilIdle();
    ASSERT_TRUE(buttons[0]->RequestFocus());

    buttons[0]->FindRequestNextFocus(UIComponent::FOCUS_DOWN);

    EXPECT_TRUE(buttons[2]->IsFocused());  // in the first card of the second strip
}

TEST_P(ListInRow, ShiftTabIntoListSkipsUnfocusableLastItems) {
    for (const int focusableCount : {9, 7, 1, 0}) {
        SCOPED_TRACE(focusableCount);
        Show();
        UIComponentContainer& list = fieldList_->GetList();
        fieldList_->focusableCount = focusableCount;
        fieldList_->Reload(10);
        list.SetFocusable(focusableCount == 0 ? UIComponent::FOCUSABLE : 0u);
        Window().SetTouchMode(false);
        // The button follows the list in the order of Tab.
        UIComponent& button = Add(root_, {150, 0, 50, 20});
        button.SetFocusable(UIComponent::FOCUSABLE);
        RunUntilIdle();
        button.RequestFocus();

        button.FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
        RunUntilIdle();

        ASSERT_NE(root_.FindFocus(), nullptr);
        if (focusableCount > 0) {
            EXPECT_EQ(fieldList_->PositionOf(*root_.FindFocus()), focusableCount - 1);
        } else {
            // The list gets the focus itself, and stays at its start.
            EXPECT_TRUE(list.IsFocused());
            EXPECT_EQ(fieldList_->PositionOf(*list.GetVirtualChildAt(0)), 0)
                << "the list has scrolled";
        }
        root_.RemoveComponent(&button);
        root_.RemoveComponent(outerList_);
    }
}

TEST_P(ListInRow, TabSkipsUnfocusableLastItems) {
    Show();
    Window().SetTouchMode(false);
    // Tab must not lead to this button, which follows both rows.
    Add(root_, {150, 0, 50, 20}).SetFocusable(UIComponent::FOCUSABLE);
    nextRow_.SetFocusable(UIComponent::FOCUSABLE);
    fieldList_->GetList().SetFocusable(0);
    fieldList_->focusableCount = 5;
    fieldList_->Reload(10);
    RunUntilIdle();
    ASSERT_TRUE(fieldList_->GetList().GetVirtualChildAt(0)->RequestFocus());

    for (int position = 1; position < 5; ++position) {
        ASSERT_EQ(Press(KeyCode::TAB), position);
    }
    Press(KeyCode::TAB);
    EXPECT_TRUE(nextRow_.IsFocused());
}

TEST_P(ListInRow, ArrowsScrollThroughUnfocusableItems) {
    Show();
    Window().SetTouchMode(false);
    nextRow_.SetFocusable(UIComponent::FOCUSABLE);
    fieldList_->focusableCount = 1;
    fieldList_->Reload(10);
    UIComponentContainer& list = fieldList_->GetList();
    list.SetFocusable(UIComponent::FOCUSABLE);
    RunUntilIdle();
    list.ScrollBy(0, 40);  // the only item that can take the focus is out of view now
    RunUntilIdle();
    ASSERT_TRUE(list.RequestFocus());
    const auto isShown = [&](int position) {
        bool found = false;
        list.ForEachVirtualChild([&](UIComponent& each) {
            found |= fieldList_->PositionOf(each) == position &&
                     RectT<int>(0, 0, 100, 100).Contains(each.GetRect());
        });
        return found;
    };

    // The keys scroll to the last item while the list itself has the focus. Then they leave it.
    for (int presses = 0; presses < 3 && !isShown(9); ++presses) {
        Press(KeyCode::DPAD_DOWN);
        EXPECT_TRUE(list.IsFocused());
    }
    EXPECT_TRUE(isShown(9));
    Press(KeyCode::DPAD_DOWN);
    EXPECT_TRUE(nextRow_.IsFocused());

    // On the way back, they reach the first item, which can take the focus.
    ASSERT_TRUE(list.RequestFocus());
    int position = NONE;
    for (int presses = 0; presses < 4 && position != 0; ++presses) {
        position = Press(KeyCode::DPAD_UP);
    }
    EXPECT_EQ(position, 0);
}

TEST_F(InputFixture, ArrowsBringEachUnfocusableItemFullyIntoView) {
    for (const bool isReversed : {false, true}) {
        VectorProvider& provider = Make<VectorProvider>();
        provider.Fill(20);
        auto& manager = Make<UIListLinearLayoutManager>();
        auto& list = Add<UIListComponent>(root_, {0, 0, 100, 90});  // four items and a half
        list.SetListCachedPool(&Make<HoldingPool>());
        list.SetListLayoutManager(&manager);
        manager.SetReverseLayoutChild(isReversed);
        list.SetProvider(&provider);
        list.SetFocusable(UIComponent::FOCUSABLE);
        RunUntilIdle();
        ASSERT_TRUE(list.RequestFocus());

        std::set<int> shown;  // the positions of the items that were fully in view at some time
        for (int presses = 0; presses < 10; ++presses) {
            list.ForEachVirtualChild([&](UIComponent& each) {
                if (each.GetTop() >= 0 && each.GetBottom() <= 90) {
                    shown.insert(list.GetChildProviderPosition(&each));
                }
            });
            list.FindRequestNextFocus(isReversed ? UIComponent::FOCUS_UP : UIComponent::FOCUS_DOWN);
            RunUntilIdle();
        }
        EXPECT_EQ(shown.size(), 20u) << isReversed;
        root_.RemoveComponent(&list);
    }
}

TEST_P(ListInRow, ArrowFromUnfocusedListLeadsToNextRow) {
    Show();
    nextRow_.SetFocusable(UIComponent::FOCUSABLE);
    fieldList_->focusableCount = 0;
    fieldList_->Reload(10);
    RunUntilIdle();
    UIComponentContainer& list = fieldList_->GetList();
    EXPECT_EQ(list.FindNextFocus(UIComponent::FOCUS_DOWN), &nextRow_);
    RunUntilIdle();
    EXPECT_EQ(list.GetVirtualChildAt(0)->GetTop(), 0);  // the list has not scrolled
}

TEST_P(ListInRow, ShiftTabLeadsFromFirstItemToListAndOut) {
    Show();
    Window().SetTouchMode(false);
    UIComponent& button = Add(root_, {150, 0, 50, 20});
    button.SetFocusable(UIComponent::FOCUSABLE);
    RunUntilIdle();
    UIComponentContainer& list = fieldList_->GetList();
    list.SetFocusable(UIComponent::FOCUSABLE);
    list.SetDescendantFocusability(UIComponentContainer::FOCUS_BEFORE_DESCENDANTS);
    ASSERT_TRUE(list.GetVirtualChildAt(0)->RequestFocus());
    for (const UIComponent* next : {static_cast<UIComponent*>(&list), &button}) {
        root_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
        RunUntilIdle();
        EXPECT_TRUE(next->IsFocused());
    }
}

TEST_P(ListInRow, ShiftTabIntoListVisitsItemsFromLastToFirst) {
    Show();
    Window().SetTouchMode(false);
    UIComponent& button = Add(root_, {150, 0, 50, 20});
    button.SetFocusable(UIComponent::FOCUSABLE);
    RunUntilIdle();
    button.RequestFocus();
    for (int position = 9; position >= 0; --position) {
        root_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
        RunUntilIdle();
        UIComponent* field = root_.FindFocus();
        ASSERT_EQ(fieldList_->PositionOf(*field), position);
        EXPECT_TRUE(RectT<int>(0, 0, 100, 100).Contains(field->GetRect())) << position;
    }
}

TEST_P(ListInRow, ShiftTabIntoListLeadsToItemChosenByApplication) {
    constexpr int CHOSEN_ID = 7;
    Show();
    Window().SetTouchMode(false);
    fieldList_->GetList().GetVirtualChildAt(0)->SetId(CHOSEN_ID);
    UIComponent& button = Add(root_, {150, 0, 50, 20});
    button.SetFocusable(UIComponent::FOCUSABLE);
    button.SetUserNextFocus(UIComponent::FOCUS_PREVIOUS, CHOSEN_ID);
    RunUntilIdle();
    button.RequestFocus();

    button.FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
    RunUntilIdle();

    EXPECT_EQ(fieldList_->PositionOf(*root_.FindFocus()), 0);  // and not the last item
}

}  // namespace
}  // namespace KIVO::QOR
