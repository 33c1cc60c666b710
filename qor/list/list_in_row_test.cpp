// Lists of both kinds in the row of a list of either kind.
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

struct Field : UIComponent {
    Field() { SetFocusableInTouchMode(true); }
    bool isCurrentViewEditable() override { return true; }
};

/// Fields of 20 in a list. The last ones may take no focus.
struct Answers {
    virtual ~Answers() = default;
    virtual UIComponentContainer& GetList() = 0;
    virtual int PositionOf(UIComponent& field) const = 0;
    virtual void Remove(int position) = 0;
    virtual void Reload(int count) = 0;
    virtual void LieAlong(LayoutAxis axis) = 0;

    int focusable = 1000;
};

struct InListComponent : Answers {
    InListComponent() {
        provider.makeView = [](int) { return std::make_unique<Field>(); };
        provider.onBind = [this](ItemOwner& owner, int position) {
            owner.view->SetFocusable(position < focusable ? UIComponent::FOCUSABLE : 0u);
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
    void LieAlong(LayoutAxis axis) override {
        provider.axis = axis;
        manager.SetLayoutOrientation(
            axis.Of<int>(UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL));
    }

    VectorProvider provider;
    HoldingPool pool;
    UIListLinearLayoutManager manager;
    UIListComponent list;
};

struct InListContainer : Answers {
    struct Provider : UIBaseItemProvider {
        explicit Provider(const int& focusable) : focusable(focusable) {}

        size_t GetCount() const override { return ids.size(); }
        void* GetItem(size_t) const override { return nullptr; }
        size_t GetItemId(size_t position) const override { return ids.at(position); }
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            Field& field = fields[ids.at(position)];
            field.SetWidth(axis.Of(20, 100));
            field.SetHeight(axis.Of(100, 20));
            const bool takesFocus = static_cast<int>(position) < focusable;
            field.SetFocusable(takesFocus ? UIComponent::FOCUSABLE : 0u);
            return &field;
        }

        const int& focusable;
        LayoutAxis axis = Y_AXIS;
        std::vector<int> ids{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
        std::map<int, Field> fields;
    };

    InListContainer() {
        list.SetLayoutManager(&manager);
        list.SetProvider(&provider);
    }
    ~InListContainer() override { list.SetProvider(nullptr); }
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
    void LieAlong(LayoutAxis axis) override {
        provider.axis = axis;
        list.SetOrientation(axis.Of<int>(UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL));
    }

    Provider provider{focusable};
    UIDirectionalLayoutManager manager;
    UIListContainer list;
};

/// Whether the outer list is a container, and whether the inner one is.
class ListInRow : public InputFixture, public testing::WithParamInterface<std::pair<bool, bool>> {
protected:
    void Show(LayoutAxis axis = Y_AXIS) {
        const auto [outerIsContainer, innerIsContainer] = GetParam();
        answers_ = innerIsContainer ? &Make<InListContainer>()
                                    : static_cast<Answers*>(&Make<InListComponent>());
        answers_->LieAlong(axis);
        UIComponentContainer& list = answers_->GetList();
        const UIMarginLayoutConfig config(100, 100);
        list.SetLayoutConfig(&config);
        const RectT<int> frame(0, 0, 200, 200);
        const UIMarginLayoutConfig rowConfig(100, 20);
        behind_.SetLayoutConfig(&rowConfig);
        behind_.SetFocusable(0);
        outer_ = outerIsContainer ? &Add<ListContainerOf>(root_, frame, list, behind_)
                                  : static_cast<UIComponentContainer*>(
                                        &Add<ListComponentOf>(root_, frame, list, behind_));
        RunUntilIdle();
    }

    int Press(int32_t key) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        RunUntilIdle();
        UIComponent* focused = root_.FindFocus();
        return focused != nullptr ? answers_->PositionOf(*focused) : -1;
    }

    Answers* answers_ = nullptr;
    UIComponent& behind_ = Make<UIComponent>();  // the next row
    UIComponentContainer* outer_ = nullptr;
};

INSTANTIATE_TEST_SUITE_P(All, ListInRow,
                         testing::Values(std::pair(false, false), std::pair(false, true),
                                         std::pair(true, false), std::pair(true, true)));

TEST_P(ListInRow, WhatIsTypedIntoAnItemThatGoesIsNotForAnother) {
    const std::function<void()> changes[] = {[this] { answers_->Remove(1); },
                                             [this] { answers_->Reload(1); }};
    for (const auto& change : changes) {
        for (const bool touch : {true, false}) {
            SCOPED_TRACE(testing::Message() << &change - changes << (touch ? ", touched" : ""));
            Show();
            Window().SetTouchMode(touch);
            UIComponent* field = answers_->GetList().GetVirtualChildAt(1);
            EXPECT_TRUE(field->RequestFocus());
            RunUntilIdle();
            change();
            outer_->RequestLayout();
            RunUntilIdle();
            UIComponent* focused = root_.FindFocus();
            EXPECT_FALSE(focused != nullptr && focused->isCurrentViewEditable());
            root_.RemoveComponent(outer_);
        }
    }
}

TEST_P(ListInRow, KeysGoOnFromWhereAnItemWasThatWasTypedIntoAndHasGone) {
    struct Way {
        LayoutAxis axis;
        bool isRtl;
        int32_t back, on;
    };
    const Way ways[] = {
        {Y_AXIS, false, KeyCode::DPAD_UP, KeyCode::DPAD_DOWN},
        {X_AXIS, false, KeyCode::DPAD_LEFT, KeyCode::DPAD_RIGHT},
        {X_AXIS, true, KeyCode::DPAD_RIGHT, KeyCode::DPAD_LEFT},
    };
    struct Case {
        int scroll, field;
        std::vector<int> gone;  // one after the other
        int before, after;
    };
    const Case cases[] = {
        {.scroll = 0, .field = 2, .gone = {2}, .before = 1, .after = 2},
        {.scroll = 0, .field = 0, .gone = {0}, .before = -1, .after = 0},
        {.scroll = 60, .field = 3, .gone = {3}, .before = 2, .after = 3},
        {.scroll = 0, .field = 0, .gone = {0, 0}, .before = -1, .after = 0},
        {.scroll = 0, .field = 2, .gone = {2, 1}, .before = 0, .after = 1},
        {.scroll = 0, .field = 2, .gone = {2, 2}, .before = 1, .after = 2},
    };
    for (const auto& [axis, isRtl, back, on] : ways) {
        for (const auto& [scroll, position, gone, before, after] : cases) {
            for (const auto& [key, next] : {std::pair(back, before), std::pair(on, after)}) {
                for (const bool inOneTask : {true, false}) {
                    SCOPED_TRACE(testing::Message() << axis.IsVertical() << isRtl << " "
                                                    << testing::PrintToString(gone) << ", key "
                                                    << key << (inOneTask ? " in one task" : ""));
                    root_.SetLayoutDirection(isRtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
                    Show(axis);
                    Window().SetTouchMode(false);
                    UIComponent& before = Add(root_, {isRtl ? 200 : 0, 0, 10, 10});
                    before.SetFocusable(isRtl ? UIComponent::FOCUSABLE : 0u);
                    UIComponentContainer& list = answers_->GetList();
                    list.ScrollBy(axis.Of(list.IsLayoutRtl() ? -scroll : scroll, 0),
                                  axis.Of(0, scroll));
                    RunUntilIdle();
                    UIComponent* field = nullptr;
                    list.ForEachVirtualChild([&](UIComponent& each) {
                        field = answers_->PositionOf(each) == position ? &each : field;
                    });
                    ASSERT_NE(field, nullptr);
                    EXPECT_TRUE(field->RequestFocus());
                    RunUntilIdle();
                    for (const int each : gone) {
                        answers_->Remove(each);
                        if (!inOneTask) {
                            RunUntilIdle();
                        }
                    }
                    RunUntilIdle();
                    list.RequestLayout();
                    RunUntilIdle();
                    // Where nothing lies before the gap, the key leads to the item behind it.
                    EXPECT_EQ(Press(key), next >= 0 || isRtl ? next : 0);
                    root_.RemoveComponent(&before);
                    root_.RemoveComponent(outer_);
                }
            }
        }
    }
}

TEST_P(ListInRow, ArrowsLeadThroughAllItemsBeforeTheNextRow) {
    Show();
    Window().SetTouchMode(false);
    answers_->GetList().SetFocusable(0);
    behind_.SetFocusable(UIComponent::FOCUSABLE);
    ASSERT_TRUE(answers_->GetList().GetVirtualChildAt(0)->RequestFocus());
    for (int position = 1; position < 10; ++position) {
        ASSERT_EQ(Press(KeyCode::DPAD_DOWN), position);
    }
    Press(KeyCode::DPAD_DOWN);
    EXPECT_TRUE(behind_.IsFocused());
    for (int position = 9; position >= 0; --position) {
        ASSERT_EQ(Press(KeyCode::DPAD_UP), position);
    }
}

class StripsInList : public InputFixture {};

TEST_F(StripsInList, AnArrowAcrossThemLeadsToTheNextStripRatherThanBesideInTheSame) {
    std::vector<UIComponent*> cards;
    std::vector<ListComponentOf*> strips;
    for (int strip = 0; strip < 2; ++strip) {
        for (const int top : {0, 30}) {
            auto& card = Make<UIComponentContainer>();
            const UIMarginLayoutConfig config(60, 50);
            card.SetLayoutConfig(&config);
            cards.push_back(&Add(card, {0, top, 50, 20}));
            cards.back()->SetFocusable(UIComponent::FOCUSABLE);
        }
        auto& list =
            Make<ListComponentOf>(*cards.end()[-2]->GetParent(), *cards.back()->GetParent());
        const UIMarginLayoutConfig config(200, 50);
        list.SetLayoutConfig(&config);
        static_cast<UIListLinearLayoutManager*>(list.GetListLayoutManager())
            ->SetLayoutOrientation(UILayoutManager::HORIZONTAL);
        strips.push_back(&list);
    }
    Add<ListComponentOf>(root_, {0, 0, 200, 200}, *strips[0], *strips[1]);
    RunUntilIdle();
    ASSERT_TRUE(cards[0]->RequestFocus());
    cards[0]->FindRequestNextFocus(UIComponent::FOCUS_DOWN);
    EXPECT_TRUE(cards[2]->IsFocused());
}

TEST_P(ListInRow, ShiftAndTabFromBehindPassTheLastItemsThatTakeNoFocus) {
    for (const int focusable : {9, 7, 1, 0}) {
        SCOPED_TRACE(focusable);
        Show();
        UIComponentContainer& list = answers_->GetList();
        answers_->focusable = focusable;
        answers_->Reload(10);
        list.SetFocusable(focusable == 0 ? UIComponent::FOCUSABLE : 0u);
        Window().SetTouchMode(false);
        UIComponent& button = Add(root_, {150, 0, 50, 20});
        button.SetFocusable(UIComponent::FOCUSABLE);
        RunUntilIdle();
        button.RequestFocus();
        button.FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
        RunUntilIdle();
        ASSERT_NE(root_.FindFocus(), nullptr);
        if (focusable > 0) {
            EXPECT_EQ(answers_->PositionOf(*root_.FindFocus()), focusable - 1);
        } else {
            EXPECT_TRUE(list.IsFocused());
            EXPECT_EQ(answers_->PositionOf(*list.GetVirtualChildAt(0)), 0) << "it is read there";
        }
        root_.RemoveComponent(&button);
        root_.RemoveComponent(outer_);
    }
}

TEST_P(ListInRow, TabPassesTheLastItemsThatTakeNoFocus) {
    Show();
    Window().SetTouchMode(false);
    Add(root_, {150, 0, 50, 20}).SetFocusable(UIComponent::FOCUSABLE);
    behind_.SetFocusable(UIComponent::FOCUSABLE);
    answers_->GetList().SetFocusable(0);
    answers_->focusable = 5;
    answers_->Reload(10);
    RunUntilIdle();
    ASSERT_TRUE(answers_->GetList().GetVirtualChildAt(0)->RequestFocus());
    for (int position = 1; position < 5; ++position) {
        ASSERT_EQ(Press(KeyCode::TAB), position);
    }
    Press(KeyCode::TAB);
    EXPECT_TRUE(behind_.IsFocused());
}

TEST_P(ListInRow, ArrowsShowTheRestOfAListWhereNothingTakesTheFocus) {
    Show();
    Window().SetTouchMode(false);
    behind_.SetFocusable(UIComponent::FOCUSABLE);
    answers_->focusable = 1;
    answers_->Reload(10);
    UIComponentContainer& list = answers_->GetList();
    list.SetFocusable(UIComponent::FOCUSABLE);
    RunUntilIdle();
    list.ScrollBy(0, 40);
    RunUntilIdle();
    ASSERT_TRUE(list.RequestFocus());
    const auto isShown = [&](int position) {
        bool found = false;
        list.ForEachVirtualChild([&](UIComponent& each) {
            found |= answers_->PositionOf(each) == position &&
                     RectT<int>(0, 0, 100, 100).Contains(each.GetRect());
        });
        return found;
    };
    for (int presses = 0; presses < 3 && !isShown(9); ++presses) {
        Press(KeyCode::DPAD_DOWN);
        EXPECT_TRUE(list.IsFocused());
    }
    EXPECT_TRUE(isShown(9));
    Press(KeyCode::DPAD_DOWN);
    EXPECT_TRUE(behind_.IsFocused());
    ASSERT_TRUE(list.RequestFocus());
    int position = -1;
    for (int presses = 0; presses < 4 && position != 0; ++presses) {
        position = Press(KeyCode::DPAD_UP);
    }
    EXPECT_EQ(position, 0);
}

TEST_F(StripsInList, ArrowsShowEachItemWholeWhereNothingTakesTheFocus) {
    for (const bool isReversed : {false, true}) {
        VectorProvider& provider = Make<VectorProvider>();
        provider.Fill(20);
        auto& manager = Make<UIListLinearLayoutManager>();
        auto& list = Add<UIListComponent>(root_, {0, 0, 100, 90});
        list.SetListCachedPool(&Make<HoldingPool>());
        list.SetListLayoutManager(&manager);
        manager.SetReverseLayoutChild(isReversed);
        list.SetProvider(&provider);
        list.SetFocusable(UIComponent::FOCUSABLE);
        RunUntilIdle();
        ASSERT_TRUE(list.RequestFocus());
        std::set<int> shown;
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

TEST_P(ListInRow, ArrowsLeadOnFromAListThatDoesNotHaveTheFocus) {
    Show();
    behind_.SetFocusable(UIComponent::FOCUSABLE);
    answers_->focusable = 0;
    answers_->Reload(10);
    RunUntilIdle();
    UIComponentContainer& list = answers_->GetList();
    EXPECT_EQ(list.FindNextFocus(UIComponent::FOCUS_DOWN), &behind_);
    RunUntilIdle();
    EXPECT_EQ(list.GetVirtualChildAt(0)->GetTop(), 0);
}

TEST_P(ListInRow, ShiftAndTabLeaveAListThatComesBeforeItsItems) {
    Show();
    Window().SetTouchMode(false);
    UIComponent& button = Add(root_, {150, 0, 50, 20});
    button.SetFocusable(UIComponent::FOCUSABLE);
    RunUntilIdle();
    UIComponentContainer& list = answers_->GetList();
    list.SetFocusable(UIComponent::FOCUSABLE);
    list.SetDescendantFocusability(UIComponentContainer::FOCUS_BEFORE_DESCENDANTS);
    ASSERT_TRUE(list.GetVirtualChildAt(0)->RequestFocus());
    for (const UIComponent* next : {static_cast<UIComponent*>(&list), &button}) {
        root_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
        RunUntilIdle();
        EXPECT_TRUE(next->IsFocused());
    }
}

TEST_P(ListInRow, ShiftAndTabFromBehindLeadToTheLastItem) {
    Show();
    Window().SetTouchMode(false);
    UIComponent& button = Add(root_, {150, 0, 50, 20});
    button.SetFocusable(UIComponent::FOCUSABLE);
    RunUntilIdle();
    for (int position = 10; position-- > 0;) {
        UIComponent& from = position == 9 ? button : *root_.FindFocus();
        position == 9 ? button.RequestFocus() : false;
        from.FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
        RunUntilIdle();
        UIComponent* field = root_.FindFocus();
        ASSERT_EQ(answers_->PositionOf(*field), position);
        EXPECT_TRUE(RectT<int>(0, 0, 100, 100).Contains(field->GetRect())) << position;
    }

    root_.FindFocus()->SetId(7);
    button.SetUserNextFocus(UIComponent::FOCUS_PREVIOUS, 7);
    button.RequestFocus();
    button.FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
    RunUntilIdle();
    EXPECT_EQ(answers_->PositionOf(*root_.FindFocus()), 0) << "the application has chosen it";
}

}  // namespace
}  // namespace KIVO::QOR
