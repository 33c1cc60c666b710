#include <algorithm>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "gmock/gmock.h"
#include "qor/editing/focus_walk.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/stick/ui_linear_stick_helper.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Rectangle = RectT<int>;

/// An item with two buttons side by side. They begin 5 pixels below the top of the item.
struct ItemWithButtons : ItemView {
    static constexpr int FIRST_ID = 7;

    ItemWithButtons() {
        SetPadding(5, 5, 0, 0);
        for (int i = 0; i < 2; ++i) {
            buttons[i].SetId(FIRST_ID + i);
            buttons[i].SetFocusable(FOCUSABLE);
            buttons[i].SetPosition({i * 40, 0});
            buttons[i].SetWidth(30);
            buttons[i].SetHeight(10);
            AddComponent(&buttons[i]);
        }
    }

    UIComponent buttons[2];
};

/// An item that is a text field.
struct FieldItem : ItemView {
    bool isCurrentViewEditable() override { return true; }
};

/// Chooses `chosen` before the list searches for the next focus. Records the side of each search
/// that has found nothing. With `hidesFocusables`, the list names no component that can take the
/// focus.
struct WatchedManager : UIListLinearLayoutManager {
    UIComponent* OnInterceptFindFocus(UIComponent*, int) override { return chosen; }
    UIComponent* OnFindFocusFailed(UIComponent* focused, int side,
                                   const std::shared_ptr<UICachePolicy>& cachePolicy,
                                   const std::shared_ptr<UIState>& state) override {
        failures.push_back(side);
        return UIListLinearLayoutManager::OnFindFocusFailed(focused, side, cachePolicy, state);
    }
    bool OnGetFocusableList(UIListComponent* list, std::vector<UIComponent*>& views) override {
        views.push_back(list);  // must have no effect
        return hidesFocusables;
    }

    UIComponent* chosen = nullptr;
    bool hidesFocusables = false;
    std::vector<int> failures;
};

/// A list of 100 x 100 pixels, for keys. An item has 20 pixels by default, so the items 0 to 4 are
/// in view at first.
class ListFocus : public ListFixtureWith<WatchedManager> {
protected:
    using enum UIComponent::FocusSide;

    ListFocus() {
        Window().SetTouchMode(false);
        provider_.onBind = [](ItemOwner& owner, int) {
            // Only items of type 0 can have the focus.
            owner.view->SetFocusable(owner.item.type == 0 ? UIComponent::FOCUSABLE : 0u);
        };
    }

    static void MakeFocusable(ItemOwner& owner, int /*position*/) {
        owner.view->SetFocusable(UIComponent::FOCUSABLE);
    }
    /// Makes the items of type 1 text fields. All items can have the focus.
    void UseFieldsAsType1() {
        provider_.makeView = [](int type) {
            return type == 1 ? std::make_unique<FieldItem>() : std::make_unique<ItemView>();
        };
        provider_.onBind = MakeFocusable;
    }
    void UseButtons() {
        provider_.makeView = [](int) { return std::make_unique<ItemWithButtons>(); };
    }
    /// Sets whether the provider has stable ids. Only a provider without a list can change that, so
    /// the list gets another one until the test calls Show.
    void SetHasIds(bool hasIds) {
        list_.SetProvider(&Make<VectorProvider>());
        provider_.SetHasUniqueIdentifier(hasIds);
    }
    UIComponent& Button(int64_t id, int index) {
        return static_cast<ItemWithButtons&>(View(id)).buttons[index];
    }

    /// Shows ten new items, and scrolls to the first.
    void Refill(bool animated) {
        list_.SetItemAnimation(nullptr);
        provider_.Fill(10);
        provider_.NotifyDataChanged();
        list_.ScrollToPosition(0);
        Draw();
        list_.SetItemAnimation(animated ? &animation_ : nullptr);
    }
    void Focus(UIComponent& component) {
        EXPECT_TRUE(component.RequestFocus());
        RunUntilIdle();
        manager_.failures.clear();
    }
    /// Sends the key without drawing a frame.
    void SendKey(int32_t key) { root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key)); }
    void Press(int32_t key) {
        SendKey(key);
        RunUntilIdle();
    }
    /// Returns the item with the focus and its place, such as "3@40", or "none". The id is followed
    /// by a ' for each change of the item: "3'@40".
    std::string Focused() const {
        const UIComponent* child = list_.GetFocusedChild();
        return child != nullptr ? Describe({&OwnerOf(*child)}, provider_.axis) : "none";
    }
};

TEST_F(ListFocus, ArrowsScrollFocusedItemFullyIntoView) {
    Show(12);
    for (const bool horizontal : {false, true}) {
        if (horizontal) {
            MakeHorizontal();
            provider_.NotifyDataChanged();
            Draw();
        }
        Focus(View(0));
        for (int i = 1; i < 12; ++i) {
            Press(horizontal ? KeyCode::DPAD_RIGHT : KeyCode::DPAD_DOWN);
            // The list scrolls only until the whole item is in view.
            ASSERT_EQ(Focused(), std::to_string(i) + "@" + std::to_string(std::min(i * 20, 80)));
        }
        for (int i = 10; i >= 0; --i) {
            Press(horizontal ? KeyCode::DPAD_LEFT : KeyCode::DPAD_UP);
            // At the end, the list was scrolled by 12 * 20 - 100 = 140.
            ASSERT_EQ(Focused(),
                      std::to_string(i) + "@" + std::to_string(std::max(i * 20 - 140, 0)));
        }
    }
}

TEST_F(ListFocus, ChildCountStaysWhenTabFindsNoFocusableItem) {
    provider_.onBind = [](ItemOwner& owner, int) { owner.view->SetFocusable(0); };
    Add(root_, {0, 0, 20, 20}).SetFocusable(UIComponent::FOCUSABLE);  // Tab leads here
    Show(10000);
    const int count = list_.GetChildCount();

    for (int i = 0; i < 4; ++i) {
        Press(KeyCode::TAB);
        EXPECT_EQ(list_.GetChildCount(), count) << i;
    }
}

TEST_F(ListFocus, FocusRequestedOutsideListWinsAfterItemChange) {
    Show(12);
    for (const bool animated : {false, true}) {
        for (const bool isRemoved : {false, true}) {  // if false, item 0 only changes
            SCOPED_TRACE(testing::Message() << "animated " << animated << ", goes " << isRemoved);
            Refill(animated);
            Focus(View(provider_.items[0].id));
            UIComponent field;
            field.SetFocusable(UIComponent::FOCUSABLE);
            field.SetWidth(20);
            field.SetHeight(20);

            isRemoved ? provider_.Remove(0) : provider_.Change(0);
            root_.AddComponent(&field);
            field.RequestFocus();
            RunUntilIdle();
            EXPECT_TRUE(field.IsFocused()) << Focused();
            root_.RemoveComponent(&field);
        }
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(ListFocus, ItemFocusedDuringBindScrollsIntoView) {
    provider_.itemSize = 40;
    bool requestsFocus = false;
    provider_.onBind = [&](ItemOwner& owner, int position) {
        owner.view->SetFocusable(UIComponent::FOCUSABLE);
        if (requestsFocus && position == 12) {
            owner.view->RequestFocus();
        }
    };
    provider_.Fill(30);
    for (const char* when : {"at first", "later"}) {
        SCOPED_TRACE(when);
        requestsFocus = true;
        list_.SetProvider(&provider_);
        manager_.ScrollToPositionWithOffset(10, 0);
        RunUntilIdle();
        // An item of 40 pixels that scrolls in from below ends with the list.
        EXPECT_EQ(Focused(), "12@60");

        requestsFocus = false;
        View(11).RequestFocus();
        list_.ScrollToPosition(0);
        RunUntilIdle();
    }
}

TEST_F(ListFocus, FocusedItemScrollsIntoViewWhenListReturns) {
    provider_.itemSize = 40;
    Show(30);
    for (const bool isRequestedFirst : {true, false}) {  // before the list returns
        manager_.ScrollToPositionWithOffset(10, 0);
        Draw();
        root_.RemoveComponent(&list_);
        Draw();
        UIComponent& item = View(12);
        if (isRequestedFirst) {
            item.RequestFocus();
        }
        root_.AddComponent(&list_);
        if (!isRequestedFirst) {
            item.RequestFocus();
        }
        RunUntilIdle();
        // Item 12 was at 80, so only half of it was in view.
        EXPECT_EQ(Focused(), "12@60") << isRequestedFirst;
    }
}

TEST_F(ListFocus, ItemFocusedWhileJumpIsPendingEndsInView) {
    provider_.itemSize = 40;
    Show(30);
    manager_.ScrollToPositionWithOffset(10, 0);
    Draw();
    list_.ScrollToPosition(13);
    View(11).RequestFocus();
    RunUntilIdle();
    // The jump puts item 13 at the bottom, and item 11 at -20. From there the list scrolls back.
    EXPECT_EQ(Focused(), "11@0");
}

TEST_F(ListFocus, NewScrollReplacesScrollToFocusedItem) {
    provider_.itemSize = 40;
    Show(30);
    // Before each scroll, item 11 is at 10. Each case has a place that the list shows after the
    // scroll. The fling leads to the end of the list.
    const std::pair<std::function<void()>, const char*> scrolls[] = {
        {[&] { list_.ScrollToPosition(13); }, "13@60"},
        {[&] { manager_.ScrollToPositionWithOffset(12, 75); }, "12@75"},
        {[&] { list_.SmoothScrollToPosition(20); }, "20@60"},
        {[&] { list_.SmoothScrollBy(0, 200); }, "16@10"},
        {[&] { list_.ScrollBy(0, 30); }, "12@20"},
        {[&] { list_.Fling(0, 2000); }, "28@20"},
    };
    for (const auto& [scroll, place] : scrolls) {
        manager_.ScrollToPositionWithOffset(11, 10);
        RunUntilIdle();
        // A layout is pending, so the list would scroll to the focused item after that.
        list_.RequestLayout();
        View(11).RequestFocus();
        scroll();
        RunUntilIdle();
        EXPECT_THAT(ShownItems(), HasSubstr(place));
        list_.ClearFocus();
    }
}

TEST_F(ListFocus, ListStaysWhenFocusedItemRequestsFocusAgain) {
    provider_.itemSize = 40;
    provider_.onBind = [](ItemOwner& owner, int position) {
        owner.view->SetFocusable(UIComponent::FOCUSABLE);
        if (position == 11) {
            owner.view->RequestFocus();
        }
    };
    const std::function<void()> changes[] = {[&] { provider_.NotifyDataChanged(); },
                                             [&] { provider_.Change(11); },
                                             [&] { provider_.Change(0, 30); }};
    for (const bool hasIds : {false, true}) {
        SetHasIds(hasIds);
        list_.SetItemAnimation(&animation_);
        Show(30);
        for (const auto& change : changes) {
            // Item 11 is partly out of view, at the top or at the bottom.
            for (const int offset : {-20, 70}) {
                manager_.ScrollToPositionWithOffset(11, 0);
                RunUntilIdle();
                View(11).RequestFocus();
                RunUntilIdle();
                list_.ScrollBy(0, -offset);
                RunUntilIdle();

                change();
                RunUntilIdle();
                EXPECT_EQ(View(11).GetTop(), offset) << hasIds << &change - changes;
            }
        }
    }
}

TEST_F(ListFocus, HeldArrowKeepsFocusInView) {
    Show(100);
    // With a layout before each key, it is as if the items changed with the focus.
    for (const bool isLaidOut : {false, true}) {
        list_.ScrollToPosition(0);
        Draw();
        Focus(View(0));
        for (int i = 1; i <= 50; ++i) {
            if (isLaidOut) {
                list_.RequestLayout();
            }
            // A held key comes again before the list has scrolled to the item.
            SendKey(KeyCode::DPAD_DOWN);
            for (int frame = 0; frame < 2; ++frame) {
                Tick(std::chrono::milliseconds(16));
            }
            ASSERT_EQ(OwnerOf(*list_.GetFocusedChild()).item.id, i);
            // At least a part of the item is in view.
            EXPECT_LT(list_.GetFocusedChild()->GetTop(), 100) << i << isLaidOut;
        }
    }
}

TEST_F(ListFocus, EachArrowWithinFrameMovesFocus) {
    Show(12);
    Focus(View(0));
    for (const auto& [key, step] : {std::pair{KeyCode::DPAD_DOWN, 1}, {KeyCode::DPAD_UP, -1}}) {
        const int first = step > 0 ? 0 : 11;
        for (int i = 1; i < 12; ++i) {  // no frame is drawn between the keys
            SendKey(key);
            ASSERT_THAT(Focused(), testing::StartsWith(std::to_string(first + step * i) + "@"));
        }
        const std::string last = Focused();
        SendKey(key);
        EXPECT_EQ(Focused(), last) << "there is nothing beyond";
    }
    RunUntilIdle();
    EXPECT_EQ(Focused(), "0@0");
}

TEST_F(ListFocus, ArrowsMoveFocusThroughButtonsInItems) {
    UseButtons();
    Show(12);
    Focus(Button(3, 1));
    for (int i = 4; i < 12; ++i) {
        Press(KeyCode::DPAD_DOWN);
        ASSERT_TRUE(Button(i, 1).IsFocused()) << Focused();
    }
    // The list scrolls only until the button is in view. It ends 15 pixels below the top of its
    // item.
    EXPECT_EQ(Focused(), "11@85");
}

TEST_F(ListFocus, ArrowReachesButtonInNextItemDespiteLayout) {
    UseButtons();  // the items themselves can have the focus too
    Show(12);
    Focus(Button(3, 1));
    for (const auto& [key, step] : {std::pair{KeyCode::DPAD_DOWN, 1}, {KeyCode::DPAD_UP, -1}}) {
        for (int i = step > 0 ? 4 : 10; i >= 0 && i < 12; i += step) {
            SendKey(key);
            // Either the list is laid out while it scrolls, or all items are bound again.
            i % 2 == 0 ? list_.RequestLayout() : provider_.NotifyItemRangeChanged(0, 12);
            RunUntilIdle();
            ASSERT_TRUE(Button(i, 1).IsFocused()) << i << " " << Focused();
        }
    }
}

TEST_F(ListFocus, ArrowScrollsToNextItemWhileListIsResized) {
    UILinearStickHelper helper;
    provider_.itemSize = MATCH_PARENT;  // each item fills the list
    const auto resize = [this](int size) {
        list_.SetWidth(size);
        list_.SetHeight(size);
    };
    for (const auto& [key, snaps] : {std::pair{KeyCode::DPAD_DOWN, false},
                                     {KeyCode::DPAD_DOWN, true},
                                     {KeyCode::DPAD_RIGHT, false},
                                     {KeyCode::DPAD_LEFT, true}}) {
        list_.SetLayoutDirection(key == KeyCode::DPAD_LEFT ? LAYOUT_DIRECTION_RTL
                                                           : LAYOUT_DIRECTION_LTR);
        if (key != KeyCode::DPAD_DOWN) {
            MakeHorizontal();
        }
        helper.BoundToListContainer(snaps ? &list_ : nullptr);
        for (const int frames : {0, 1, 2, 4, 8}) {  // before the size changes
            for (const int size : {60, 90, 140}) {
                SCOPED_TRACE(testing::Message() << key << snaps << frames << " " << size);
                resize(100);
                Show(10);
                Focus(View(0));

                SendKey(key);
                for (int i = 0; i < frames; ++i) {
                    Tick();
                }
                resize(size);
                RunUntilIdle();
                EXPECT_EQ(Focused(), "1@0") << ShownItems();
            }
        }
    }
}

TEST_F(ListFocus, ScrollToFocusedItemStaysSmoothWhileSizesChange) {
    UILinearStickHelper helper;
    provider_.itemSize = 30;
    for (const bool snaps : {false, true}) {
        helper.BoundToListContainer(snaps ? &list_ : nullptr);
        for (const bool listGrows : {false, true}) {
            SCOPED_TRACE(testing::Message() << snaps << listGrows);
            list_.SetHeight(listGrows ? 62 : 100);
            Show(20);
            Focus(View(2));
            SendKey(KeyCode::DPAD_DOWN);
            for (int frame = 0; frame < 90; ++frame) {
                // Either the list grows in the first frames, or the item changes in every frame.
                const int top = View(3).GetTop();
                listGrows ? list_.SetHeight(62 + 3 * std::min(frame, 12))
                          : View(3).SetHeight(30 + frame % 2);
                Tick(std::chrono::milliseconds(16));
                // The item moves by 12 pixels at most, and never jumps.
                EXPECT_NEAR(View(3).GetTop(), top, 12) << frame;
            }
            EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::IDLE);
        }
    }
}

/// Three items with four buttons each. An item is four times as long as the list, and its buttons
/// are 90 pixels apart.
class ListOfTallItems : public ListFocus {
protected:
    ListOfTallItems() {
        provider_.itemSize = 400;
        provider_.makeView = [this](int) {
            auto item = std::make_unique<ItemView>();
            auto& group = Add<UIComponentContainer>(*item, {0, 20, 100, 380});
            for (int i = 0; i < 4; ++i) {
                Add(group, {0, i * 90, 50, 30}).SetFocusable(UIComponent::FOCUSABLE);
            }
            return item;
        };
        Show(3);
    }

    /// Returns one of the 12 buttons, which are counted through all items.
    UIComponent& ButtonAt(int index) {
        auto& group = *static_cast<UIComponentContainer&>(View(index / 4)).GetChildAt(0);
        return *static_cast<UIComponentContainer&>(group).GetChildAt(index % 4);
    }
    void ExpectFocusInView(int index) {
        SCOPED_TRACE(index);
        EXPECT_TRUE(ButtonAt(index).IsFocused());
        EXPECT_TRUE(list_.GetRectOnScreen().Contains(ButtonAt(index).GetRectOnScreen()));
    }
};

TEST_F(ListOfTallItems, ButtonThatRequestsFocusScrollsIntoView) {
    for (const int index : {3, 0, 2, 1}) {
        Focus(ButtonAt(index));
        ExpectFocusInView(index);
    }
}

TEST_F(ListOfTallItems, TabAndDownBringEachButtonIntoView) {
    for (const int32_t key : {KeyCode::TAB, KeyCode::DPAD_DOWN}) {
        list_.ScrollToPosition(0);
        RunUntilIdle();
        Focus(ButtonAt(0));
        for (int index = 1; index < 12; ++index) {
            Press(key);
            ExpectFocusInView(index);
        }
    }
}

TEST_F(ListOfTallItems, UpBringsEachButtonIntoViewDespiteLayouts) {
    list_.ScrollToPosition(2);
    RunUntilIdle();
    Focus(ButtonAt(11));
    for (int index = 10; index >= 0; --index) {
        SendKey(KeyCode::DPAD_UP);
        list_.RequestLayout();  // as when a field loses the focus
        root_.TraverseHierarchy();
        RunUntilIdle();
        ExpectFocusInView(index);
    }
}

TEST_F(ListFocus, ArrowReachesNextItemDuringItemAnimation) {
    const std::function<void(int)> changes[] = {
        [this](int position) { provider_.Change(position); },
        [this](int position) { provider_.Remove(position); },
        [this](int position) { provider_.Move(position, 0); },
        [this](int position) { provider_.Insert(position); },
    };
    UIDefaultItemAnimation animation;
    list_.SetItemAnimation(&animation);
    for (const auto& change : changes) {
        for (const int offsetFromFocus : {0, 1, 2}) {  // of the changed item
            SCOPED_TRACE("change " + std::to_string(&change - changes) + " of " +
                         std::to_string(offsetFromFocus));
            Show(30);
            list_.ScrollToPosition(0);
            RunUntilIdle();
            Focus(View(0));
            for (int i = 0; i < 8; ++i) {
                // 1. Change an item, and play a part of the animation.
                const int position = OwnerOf(*list_.GetFocusedChild()).GetPosition();
                change(position + offsetFromFocus);
                AdvanceAnimators(i % 2 == 0 ? 150 : 100);
                // 2. The key leads to the item that now follows the focused one.
                const UIComponent& before = *list_.GetFocusedChild();
                ASSERT_FALSE(list_.GetChildManager()->IsHidden(before));
                const int64_t next = provider_.items[OwnerOf(before).GetPosition() + 1].id;
                SendKey(KeyCode::DPAD_DOWN);
                EXPECT_EQ(list_.GetFocusedChild(), &View(next));
                // 3. The focus stays on a shown item in view.
                AdvanceAnimators(100);
                const UIComponent& after = *list_.GetFocusedChild();
                EXPECT_FALSE(list_.GetChildManager()->IsHidden(after));
                EXPECT_TRUE(RectT<int>(0, 0, 100, 100).Overlaps(after.GetRect())) << Focused();
            }
            RunUntilIdle();
            EXPECT_TRUE(RectT<int>(0, 0, 100, 100).Contains(list_.GetFocusedChild()->GetRect()))
                << Focused();
        }
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(ListFocus, ArrowOnlyScrollsWhenNextItemIsUnfocusable) {
    provider_.Fill(12);
    for (int i = 5; i < 12; ++i) {
        provider_.items[i].type = 1;  // can't have the focus
    }
    Show();
    // A component below the list, which must not get the focus yet.
    UIComponent& outside = Add(root_, {0, 150, 100, 20});
    outside.SetClickable(true);
    Draw();
    Focus(View(4));

    Press(KeyCode::DPAD_DOWN);
    // Item 4 was at 80. The key has only scrolled the list, by two items.
    EXPECT_EQ(Focused(), "4@40");
}

TEST_F(ListFocus, ArrowLeavesListAfterLastItem) {
    Show(5);
    UIComponent& below = Add(root_, {0, 150, 100, 20});
    below.SetClickable(true);
    Add(root_, {150, 0, 20, 100}).SetClickable(true);  // beside the list
    Draw();
    Focus(View(4));
    Press(KeyCode::DPAD_DOWN);
    EXPECT_TRUE(below.IsFocused());
}

TEST_F(ListFocus, KeysDoNotScrollDisabledList) {
    Show(30);
    list_.SetFocusable(UIComponent::FOCUSABLE);
    list_.ScrollToPosition(10);
    Draw();
    const int scrolled = list_.GetScrollY();
    for (UIComponent* focused : {static_cast<UIComponent*>(&list_), &View(9)}) {
        list_.SetEnabled(true);
        Focus(*focused);
        list_.SetEnabled(false);
        for (const int32_t key : {KeyCode::TAB, KeyCode::DPAD_DOWN, KeyCode::DPAD_UP}) {
            Press(key);
            EXPECT_TRUE(focused->IsFocused()) << key << ": " << Focused();
            EXPECT_EQ(list_.GetScrollY(), scrolled) << key;
        }
    }
}

TEST_F(ListFocus, KeysPassCollapsedList) {
    Show(10);
    UIComponent& below = Add(root_, {0, 150, 100, 20});
    below.SetClickable(true);
    Draw();
    Focus(below);
    list_.SetHeight(0);
    Draw();
    for (const int32_t key : {KeyCode::TAB, KeyCode::DPAD_UP}) {
        Press(key);
        EXPECT_TRUE(below.IsFocused()) << key << ": " << Focused();
    }
}

TEST_F(ListFocus, KeysLeaveListThatCollapsesWithFocus) {
    Show(10);
    list_.SetFocusable(UIComponent::FOCUSABLE);
    UIComponent& below = Add(root_, {0, 150, 100, 20});
    below.SetClickable(true);
    for (const int32_t key : {KeyCode::TAB, KeyCode::DPAD_DOWN}) {
        list_.SetHeight(100);
        Draw();
        Focus(list_);
        list_.SetHeight(0);
        Draw();
        Press(key);
        EXPECT_TRUE(below.IsFocused()) << key << ": " << Focused();
    }
}

TEST_F(ListFocus, ArrowLeavesListSideways) {
    Show(5);
    Add(root_, {0, 150, 100, 20}).SetClickable(true);  // below the list
    UIComponent& beside = Add(root_, {150, 0, 20, 100});
    beside.SetClickable(true);
    Draw();
    Focus(View(2));
    Press(KeyCode::DPAD_RIGHT);
    EXPECT_TRUE(beside.IsFocused());
}

TEST_F(ListFocus, ArrowsLeaveListAtBothEndsDespiteClippedItem) {
    provider_.itemSize = 30;  // item 3 is only partly in view
    Show(6);
    UIComponent& below = Add(root_, {0, 150, 100, 20});
    below.SetClickable(true);
    Draw();
    Focus(View(0));

    EXPECT_EQ(list_.FindFocusableComponent(&View(0), FOCUS_UP), nullptr);
    for (int i = 0; i < 6; ++i) {  // through all 6 items
        Press(KeyCode::DPAD_DOWN);
    }
    EXPECT_TRUE(below.IsFocused()) << Focused();
}

TEST_F(ListFocus, FindingTabTargetLaysOutNoItems) {
    Show(10);
    EXPECT_EQ(list_.FindFocusableComponent(&View(3), FOCUS_NEXT), &View(4));
    // Only a key that moves the focus lays out the next item. Nothing has the focus here.
    EXPECT_EQ(list_.FindFocusableComponent(&View(4), FOCUS_NEXT), nullptr);
    EXPECT_EQ(list_.FindFocusableComponent(&View(0), FOCUS_PREVIOUS), nullptr);
    EXPECT_EQ(list_.GetChildCount(), 5u);
}

TEST_F(ListFocus, FindNextEditableSkipsButtonsToFieldOutOfView) {
    struct Row : ItemWithButtons {
        struct Field : UIComponent {
            bool isCurrentViewEditable() override { return true; }
        };
        Row() {
            field.SetFocusable(FOCUSABLE);
            Place(*this, field, {80, 0, 10, 10});
            BringChildToRear(&field);  // the buttons follow it in the order of Tab
        }
        Field field;
    };
    provider_.makeView = [](int) { return std::make_unique<Row>(); };
    Show(12);
    const auto field = [&](int64_t id) -> UIComponent& {
        return static_cast<Row&>(View(id)).field;
    };
    Focus(field(4));
    UIComponent* next = FindNextEditable(field(4), FOCUS_NEXT);
    ASSERT_NE(next, nullptr);
    EXPECT_EQ(next, &field(5));
}

TEST_F(ListFocus, ManagerAndApplicationOverrideFocusSearch) {
    Show(10);
    // The application chooses by id. The choice of the manager goes before that.
    View(3).SetId(33);
    list_.SetUserNextFocus(FOCUS_DOWN, 33);
    EXPECT_EQ(list_.FindFocusableComponent(&View(0), FOCUS_DOWN), &View(3));
    manager_.chosen = &View(2);
    EXPECT_EQ(list_.FindFocusableComponent(&View(0), FOCUS_DOWN), &View(2));
    EXPECT_EQ(list_.FindFocusableComponent(nullptr, FOCUS_DOWN), nullptr);
}

TEST_F(ListFocus, ManagerMayHideAllFocusableComponents) {
    Show(10);
    std::vector<UIComponent*> focusables;
    manager_.hidesFocusables = true;
    list_.GetFocusableList(focusables, /*current=*/nullptr);
    EXPECT_THAT(focusables, IsEmpty());
}

TEST_F(ListFocus, FocusSearchLaysOutNothingInSuppressedList) {
    Show(10);
    list_.SetSuppressLayout(true);
    EXPECT_EQ(list_.FindFocusableComponent(&View(4), FOCUS_DOWN), nullptr);
    EXPECT_EQ(list_.GetChildCount(), 5u);
}

TEST_F(ListFocus, FocusedItemScrollsIntoViewWithItsInsets) {
    Show(50);
    list_.ScrollBy(0, 10);  // half of item 5 is in view now
    *UIListLayoutConfig::Of(&View(5))->GetDecorInsets() = {.bottom = 3};
    Focus(View(5));
    // The item ends 3 pixels before the end of the list, which its inset fills.
    EXPECT_EQ(Focused(), "5@77");
}

TEST_F(ListFocus, FocusedItemStaysClippedDuringSmoothScroll) {
    Show(50);
    list_.ScrollBy(0, 23);  // item 1 begins at -3 now
    Focus(View(5));
    // While the list scrolls to a position, it does not scroll to the focus.
    list_.SmoothScrollToPosition(3);
    Focus(View(1));
    EXPECT_EQ(Focused(), "1@-3");
}

TEST_F(ListFocus, FocusedItemInViewStopsScrollToAnotherItem) {
    Show(500);
    list_.ScrollBy(0, 10);
    ASSERT_TRUE(View(5).RequestFocus());  // the list will scroll to item 5
    ASSERT_TRUE(View(2).RequestFocus());
    RunUntilIdle();
    // The list has not scrolled to item 5.
    EXPECT_EQ(Focused(), "2@30");
}

TEST_F(ListFocus, FocusedItemInViewStopsFling) {
    Show(500);
    Focus(View(2));
    for (const bool touchMode : {false, true}) {
        Window().SetTouchMode(touchMode);
        list_.Fling(0, 2000);
        Draw();
        Draw();
        UIComponent* inView = list_.GetChildAt(2);
        inView->SetFocusableInTouchMode(true);
        ASSERT_TRUE(inView->RequestFocus());
        RunUntilIdle();
        EXPECT_TRUE(inView->IsFocused());
        EXPECT_TRUE(list_.GetContentRect().Contains(inView->GetRect())) << Focused();
    }
}

TEST_F(ListFocus, FlingGoesOnWhenRemovedItemPassesFocusOn) {
    Show(500);
    Focus(View(2));
    list_.Fling(0, 2000);
    provider_.Remove(2);
    RunUntilIdle();
    EXPECT_GT(list_.GetScrollY(), 200);
}

TEST_F(ListFocus, KeyStopsFlingAndKeepsFocusInView) {
    struct : UILinearStickHelper {
        bool OnFling(int, int) override { return false; }  // aligns the list only after the fling
    } helper;
    Show(500);
    for (const bool snaps : {false, true}) {
        helper.BoundToListContainer(snaps ? &list_ : nullptr);
        for (const int velocity : {3000, -3000}) {
            for (const int32_t key : {KeyCode::DPAD_DOWN, KeyCode::DPAD_UP, KeyCode::TAB}) {
                SCOPED_TRACE(testing::Message() << snaps << " " << velocity << " " << key);
                list_.ScrollToPosition(250);
                RunUntilIdle();
                Focus(*list_.GetChildAt(2));
                list_.Fling(0, velocity);
                for (int frame = 0; frame < 5; ++frame) {
                    Tick();
                }
                for (int i = 0; i < 2; ++i) {
                    Press(key);
                    ASSERT_NE(list_.GetFocusedChild(), nullptr) << ShownItems();
                    EXPECT_TRUE(list_.GetContentRect().Contains(list_.GetFocusedChild()->GetRect()))
                        << Focused();
                    if (snaps) {
                        // An item is centred, from 40 to 60.
                        EXPECT_THAT(ShownItems(), HasSubstr("@40"));
                    }
                }
            }
        }
    }
}

TEST_F(ListFocus, ArrowKeepsFocusInViewDespiteSmoothScroll) {
    Show(100);
    // How many frames are drawn before the key. After 1000, the scroll has ended.
    for (const int frames : {1, 5, 1000}) {
        list_.ScrollToPosition(0);
        RunUntilIdle();
        list_.SmoothScrollToPosition(60);
        for (int i = 0; i < frames && Tick(); ++i) {
        }
        Press(KeyCode::DPAD_DOWN);
        const UIComponent* item = list_.GetFocusedChild();
        ASSERT_NE(item, nullptr) << frames;
        EXPECT_TRUE(Rectangle(0, 0, 100, 100).Contains(item->GetRect())) << frames;
        root_.FindFocus()->ClearFocus();
    }
}

TEST_F(ListFocus, KeyShowsFocusedItemInOuterScrollView) {
    // Put the list into a scroll view that shows only 60 pixels of it.
    root_.RemoveComponent(&list_);
    auto& view = Add<UIScrollView>(root_, {0, 0, 100, 60});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 100, 300});
    Place(page, list_, {0, 40, 100, 100});
    Show(100);
    // What the list does before each key.
    const std::function<void()> moves[] = {
        [] {},
        [this] { list_.ScrollBy(0, 70); },
        [this] { list_.Fling(0, 1000), Tick(); },
        [this] { list_.Fling(0, -3000), Tick(), Tick(); },
    };
    for (const auto& move : moves) {
        for (const int32_t key : {KeyCode::DPAD_DOWN, KeyCode::DPAD_UP, KeyCode::TAB}) {
            SCOPED_TRACE(testing::Message() << &move - moves << " " << key);
            list_.ScrollToPosition(50);
            RunUntilIdle();
            Focus(*list_.GetChildAt(2));
            for (int i = 0; i < 5; ++i) {
                move();
                Press(key);
                ASSERT_NE(list_.GetFocusedChild(), nullptr);
                const int top = list_.GetFocusedChild()->GetLocationOnScreen().y;
                // The outer view shows 60 pixels, and an item has 20.
                EXPECT_TRUE(top >= 0 && top <= 40) << top << " " << Focused();
            }
        }
    }
    page.RemoveComponent(&list_);
}

TEST_F(ListFocus, OuterListIgnoresScrollPositionOfInnerList) {
    Show(50);
    list_.ScrollBy(0, 200);  // the items 10 to 14 are in view
    UIListComponent inner;
    inner.SetWidth(100);
    inner.SetHeight(20);
    QorDynamicCast<UIComponentContainer>(&View(12))->AddComponent(&inner);
    Draw();
    inner.ScrollTo(0, 150);

    list_.RequestChildOnScreen(&View(12), /*focused=*/&inner);
    RunUntilIdle();
    EXPECT_EQ(list_.GetScrollY(), 200);  // the inner list is in view already
}

TEST_F(ListFocus, CardInScrolledStripKeepsFocusWhenStripChanges) {
    // An item that is itself a list, with a row of cards.
    struct Strip : UIListComponent {
        Strip() {
            cards.axis = X_AXIS;
            cards.onBind = [](ItemOwner& card, int) { card.view->SetFocusable(FOCUSABLE); };
            cards.Fill(20);
            manager.SetLayoutOrientation(UILayoutManager::HORIZONTAL);
            SetListCachedPool(&pool);
            SetListLayoutManager(&manager);
            SetProvider(&cards);
        }
        VectorProvider cards;
        HoldingPool pool;
        UIListLinearLayoutManager manager;
    };
    provider_.makeView = [](int) { return std::make_unique<Strip>(); };
    provider_.onBind = nullptr;  // a bind changes nothing in the strip
    UIDefaultItemAnimation animation;
    for (const bool animated : {false, true}) {
        list_.SetItemAnimation(animated ? &animation : nullptr);
        Show(3);
        auto& strip = static_cast<Strip&>(View(0));
        strip.ScrollBy(140, 0);  // the cards 7 to 11 are in view
        RunUntilIdle();
        UIComponent* card = strip.FindComponentOwnerForProviderPosition(8)->GetItemView();
        Focus(*card);

        provider_.Change(0);
        RunUntilIdle();
        EXPECT_EQ(root_.FindFocus(), card) << animated;
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(ListFocus, ArrowLeadsFromScrolledViewToNextItem) {
    // Item 1 is a scroll view. Its button has the focus, and is far below its top.
    provider_.itemSize = 40;
    Show(5);
    auto& item = *QorDynamicCast<UIComponentContainer>(&View(1));
    auto& view = Add<UIScrollView>(item, {0, 0, 100, 40});
    auto& page = Add<UIComponentContainer>(view, {0, 0, 100, 400});
    UIComponent& button = Add(page, {0, 300, 20, 20});
    button.SetFocusable(UIComponent::FOCUSABLE);
    Draw();
    Focus(button);
    ASSERT_GT(view.GetScrollY(), 200);

    Press(KeyCode::DPAD_DOWN);
    // Item 2 was at 80, and has scrolled into view.
    EXPECT_EQ(Focused(), "2@60");
    item.RemoveComponent(&view);
}

TEST_F(ListFocus, ArrowIntoScrolledViewFocusesNearestVisibleButton) {
    // Item 1 is a scroll view with a column of buttons. It shows two of them between the items 0
    // and 2.
    UIScrollView* view = nullptr;
    std::vector<UIComponent*> buttons;
    provider_.makeView = [&](int) {
        auto item = std::make_unique<ItemView>();
        if (provider_.created == 2) {  // the second item
            view = &Add<UIScrollView>(*item, {0, 0, 100, 40});
            auto& column = Add<UIComponentContainer>(*view, {0, 0, 100, 120});
            for (int i = 0; i < 6; ++i) {
                buttons.push_back(&Add(column, {0, i * 20, 100, 20}));
                buttons.back()->SetFocusable(UIComponent::FOCUSABLE);
            }
        }
        return item;
    };
    provider_.onBind = [](ItemOwner& owner, int position) {
        owner.view->SetFocusable(position == 1 ? 0u : UIComponent::FOCUSABLE);
    };
    provider_.itemSize = 40;
    provider_.Fill(3);
    provider_.items[0].size = provider_.items[2].size = 20;
    Show();

    // The first and the last button that show, at least in part, at each scroll position.
    const struct {
        int scroll;
        int first;
        int last;
    } cases[] = {{0, 0, 1}, {13, 0, 2}, {20, 1, 2}, {33, 1, 3}};
    for (const auto& [scroll, first, last] : cases) {
        SCOPED_TRACE(scroll);
        for (const bool down : {true, false}) {
            view->ScrollTo(0, scroll);
            RunUntilIdle();
            Focus(View(down ? 0 : 2));
            Press(down ? KeyCode::DPAD_DOWN : KeyCode::DPAD_UP);
            EXPECT_TRUE(buttons[down ? first : last]->IsFocused()) << down;
        }
    }
}

TEST_F(ListFocus, ListConvertsRectanglesOfDescendants) {
    UseButtons();
    Show(5);
    Rectangle rect{0, 0, 80, 10};
    // The item begins at (0, 40), and the button at (40, 0) behind the padding of 5.
    list_.OffsetDescendantRectToCoords(&Button(2, 1), &rect);
    EXPECT_EQ(rect, Rectangle(5 + 40, 40 + 5, 80, 10));
    list_.OffsetRectIntoDescendantCoords(&Button(2, 1), &rect);
    EXPECT_EQ(rect, Rectangle(0, 0, 80, 10));

    // The item cuts the rectangle off at its right edge.
    list_.OffsetRectBetweenParentAndChild(&Button(2, 1), &rect, /*childToParent=*/true,
                                          /*clipToBounds=*/true);
    EXPECT_EQ(rect, Rectangle(45, 45, 100 - 45, 10));

    EXPECT_THAT(CaptureLog([&] { list_.OffsetDescendantRectToCoords(&root_, &rect); }),
                HasSubstr("The parameter must be a descendant of ListComponent"));
}

TEST_F(ListFocus, ListTellsOnWhichSideComponentsLie) {
    UseButtons();
    Show(5);
    // Returns the first letter of each side of `focused` on which the list finds `next`. The list
    // takes FOCUS_NEXT and FOCUS_PREVIOUS the other way around.
    const auto sides = [this](UIComponent* focused, UIComponent* next) {
        std::string text;
        for (int side = FOCUS_LEFT; side <= FOCUS_IN; ++side) {
            text += list_.IsPreferredNextFocus(focused, next, side) ? "LURDNPI"[side] : '-';
        }
        return text;
    };
    EXPECT_EQ(sides(&Button(1, 0), &Button(1, 1)), "--R--P-");
    EXPECT_EQ(sides(&Button(1, 1), &Button(2, 0)), "L--D-P-");
    EXPECT_EQ(sides(&View(2), &View(1)), "-U--N--");
    EXPECT_EQ(sides(&View(2), &list_), "-------");
    EXPECT_EQ(sides(nullptr, &View(1)), "LURDNPI");
}

/// Item 2 has the focus while the data of a list without ids change.
class ListFocusWithoutIds : public ListFocus {
protected:
    struct DataChange {
        const char* what;
        std::function<void()> run;
        const char* focused;
        const char* focusedAfterDialog;  // if a dialog is open during the change
    };
    const DataChange changes_[8] = {
        {"insertion", [&] { provider_.Insert(1); }, "2@40", "2@40"},
        {"change", [&] { provider_.Change(2); }, "2'@40", "2'@40"},
        {"removal", [&] { provider_.Remove(2); }, "3@40", "3@40"},
        {"removal with those before it", [&] { provider_.Remove(0, 3); }, "3@0", "3@0"},
        {"removal of the rest", [&] { provider_.Remove(2, 8); }, "1@20", "1@20"},
        {"move of the first", [&] { provider_.Move(0, 9); }, "2@20", "2@20"},
        {"move", [&] { provider_.Move(2, 9); }, "2@80", "2@80"},
        // The list can't find the item again, and the first one gets the focus. After a dialog, the
        // focus returns to the same position.
        {"new data", [&] { provider_.NotifyDataChanged(); }, "0@0", "2@40"},
    };
};

TEST_F(ListFocusWithoutIds, FocusStaysInListWhenDataChange) {
    Show(10);
    for (const bool animated : {false, true}) {
        for (const DataChange& change : changes_) {
            SCOPED_TRACE(testing::Message() << change.what << (animated ? ", animated" : ""));
            Refill(animated);
            Focus(View(2));
            change.run();
            RunUntilIdle();
            EXPECT_EQ(Focused(), change.focused);
        }
    }
}

TEST_F(ListFocusWithoutIds, FocusReturnsToListWhenDataHaveChangedUnderDialog) {
    Show(10);
    for (const bool animated : {false, true}) {
        for (const DataChange& change : changes_) {
            SCOPED_TRACE(testing::Message() << change.what << (animated ? ", animated" : ""));
            Refill(animated);
            Focus(View(2));
            list_.SetFocusBlocked(true);  // as under a dialog
            change.run();
            RunUntilIdle();
            list_.SetFocusBlocked(false);
            RunUntilIdle();
            EXPECT_EQ(Focused(), change.focusedAfterDialog);
        }
    }
}

TEST_F(ListFocus, FocusFollowsItemIdToAnotherComponent) {
    provider_.SetHasUniqueIdentifier(true);
    provider_.onBind = MakeFocusable;
    Show(10);
    Focus(View(2));
    std::swap(provider_.items[2], provider_.items[4]);
    provider_.items[4].type = 1;  // needs another component
    provider_.NotifyDataChanged();
    RunUntilIdle();
    EXPECT_EQ(Focused(), "2@80");
}

TEST_F(ListFocus, FocusReturnsByPositionAfterDialogWithoutIds) {
    UseFieldsAsType1();
    // In both cases, the provider reports a change of all the data. With NONE, the items stay.
    enum Change { NONE, REMOVAL };
    const struct {
        bool isField;
        Change change;
        const char* focused;  // "-" if nothing in the window has the focus
    } cases[] = {{false, NONE, "2@40"},
                 {true, NONE, "-"},  // the next letter could fall into another text
                 {false, REMOVAL, "3@40"},
                 {true, REMOVAL, "-"}};
    for (const auto& [isField, change, focused] : cases) {
        for (const bool isDialogOpen : {true, false}) {  // when the data change
            SCOPED_TRACE(testing::Message() << isField << change << isDialogOpen);
            list_.SetProvider(&Make<VectorProvider>());
            provider_.Fill(10);
            provider_.items[2].type = isField ? 1 : 0;
            list_.SetProvider(&provider_);
            Show();
            Focus(View(2));

            // Open a dialog, and close it either before or after the data change.
            list_.SetFocusBlocked(true);
            Draw();
            list_.SetFocusBlocked(isDialogOpen);
            if (change == REMOVAL) {
                provider_.items.erase(provider_.items.begin() + 2);
            }
            provider_.NotifyDataChanged();
            Draw();
            list_.SetFocusBlocked(false);
            RunUntilIdle();
            EXPECT_EQ(root_.FindFocus() != nullptr ? Focused() : "-", focused);
        }
    }
}

TEST_F(ListFocus, RemovalOfFocusedItemReadsIdsOnce) {
    struct CountingProvider : VectorProvider {
        int64_t GetItemId(int position) override {
            ++idReads;
            return VectorProvider::GetItemId(position);
        }
        int idReads = 0;
    };
    auto& provider = Make<CountingProvider>();
    provider.SetHasUniqueIdentifier(true);
    provider.onBind = provider_.onBind;
    provider.Fill(1000);
    list_.SetProvider(&provider);
    Draw();
    Focus(View(2));
    for (int removalsLeft = 3; removalsLeft > 0; --removalsLeft) {
        provider.idReads = 0;
        provider.items.erase(provider.items.begin() + 2);
        provider.NotifyDataChanged();
        RunUntilIdle();
        // Once for each of the 1000 items, and again for those in view.
        EXPECT_LT(provider.idReads, 1100);
        EXPECT_EQ(OwnerOf(*list_.GetFocusedChild()).item.id, provider.items[2].id);
    }
}

TEST_F(ListFocus, ArrowsStartAtRemovedFieldWhenNeighbourChanges) {
    UseFieldsAsType1();
    // The text field at position `field` has the focus and is removed. Then the item at position
    // `neighbour` changes or is removed too, or all items change.
    enum Event { CHANGE, REMOVAL, CHANGE_OF_ALL };
    const struct {
        int field, neighbour;
        int32_t key;
        int next, nextAfterRemoval;  // the ids of the items to which the key leads
    } cases[] = {{0, 0, KeyCode::DPAD_DOWN, 1, 2},
                 {2, 1, KeyCode::DPAD_DOWN, 3, 3},
                 {2, 1, KeyCode::DPAD_UP, 1, 0}};
    UIDefaultItemAnimation animation;
    for (const bool animated : {false, true}) {
        for (const auto& [field, neighbour, key, next, nextAfterRemoval] : cases) {
            for (const Event event : {CHANGE, REMOVAL, CHANGE_OF_ALL}) {
                SCOPED_TRACE(testing::Message() << field << event << " " << key << animated);
                list_.SetItemAnimation(animated ? &animation : nullptr);
                provider_.Fill(10);
                provider_.items[field].type = 1;
                Show();
                Focus(View(field));
                provider_.Remove(field);
                RunUntilIdle();
                // A change comes twice: the second one must not lose the gap either.
                for (int times = event == REMOVAL ? 1 : 2; times > 0; --times) {
                    event == CHANGE    ? provider_.Change(neighbour)
                    : event == REMOVAL ? provider_.Remove(neighbour)
                                       : provider_.NotifyDataChanged();
                    RunUntilIdle();
                }
                EXPECT_EQ(root_.FindFocus(), nullptr);

                Press(key);
                const UIComponent* child = list_.GetFocusedChild();
                EXPECT_EQ(child != nullptr ? OwnerOf(*child).item.id : -1,
                          event == REMOVAL ? nextAfterRemoval : next);
            }
        }
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(ListFocus, ListStaysWhenNewDataLackFocusedItem) {
    for (const bool hasIds : {false, true}) {
        SetHasIds(hasIds);
        Show(30);
        list_.ScrollBy(0, 50);
        RunUntilIdle();
        Focus(View(6));
        provider_.items[6] = {100, 40};  // id and size
        provider_.NotifyDataChanged();
        Draw();
        // The list is still scrolled by 50 pixels.
        EXPECT_EQ(View(5).GetTop(), 5 * 20 - 50) << hasIds;
    }
}

TEST_F(ListFocus, ListTakesFocusWhenNoItemInheritsFocus) {
    const struct {
        const char* what;
        std::function<void()> change;
        const char* shown;
        const char* afterDown;  // the item that has the focus after the Down key
    } cases[] = {
        {"new data without ids", [&] { provider_.NotifyDataChanged(); },
         "6@-10 7@10 8@30 9@50 10@70 11@90", "7@10"},
        {"removal and a jump to the top", [&] { provider_.Remove(9), list_.ScrollToPosition(0); },
         "0@0 1@20 2@40 3@60 4@80", "0@0"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Show(30);
        list_.ScrollToPosition(0);
        Draw();
        list_.ScrollBy(0, 130);
        Focus(View(9));
        c.change();
        RunUntilIdle();
        // The list itself has the focus, so that Enter clicks no item that the user has not chosen.
        EXPECT_TRUE(list_.IsFocused());
        EXPECT_EQ(ShownItems(), c.shown);
        Press(KeyCode::DPAD_DOWN);
        EXPECT_EQ(Focused(), c.afterDown);
    }
}

TEST_F(ListFocus, FocusMovesOnlyIfNewDataLackFocusedItem) {
    provider_.SetHasUniqueIdentifier(true);
    auto& items = provider_.items;
    const struct {
        const char* what;
        std::function<void()> change;
        const char* focused;
    } cases[] = {
        {"removal", [&] { items.erase(items.begin() + 12); }, "13@40"},
        {"removal of the rest", [&] { items.resize(12); }, "11@80"},
        // The list follows the item, which is the last now.
        {"move out of view", [&] { std::swap(items[12], items[29]); }, "12@80"},
        {"move out of view, and removal of another",
         [&] { std::swap(items[12], items[29]), items.erase(items.begin() + 25); }, "12@80"},
    };
    UIDefaultItemAnimation animation;
    for (const bool animated : {false, true}) {
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << c.what << (animated ? ", animated" : ""));
            list_.SetItemAnimation(animated ? &animation : nullptr);
            Show(30);
            list_.ScrollBy(0, 200);  // the items 10 to 14 are in view
            Focus(View(12));
            c.change();
            provider_.NotifyDataChanged();
            RunUntilIdle();
            EXPECT_EQ(Focused(), c.focused) << ShownItems();
        }
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(ListFocus, ReplacingItemInheritsFocusExceptFromTextField) {
    provider_.SetHasUniqueIdentifier(true);
    UseFieldsAsType1();
    for (const bool isField : {false, true}) {
        provider_.Fill(30);
        provider_.items[12].type = isField ? 1 : 0;
        Show();
        list_.ScrollBy(0, 200);  // item 12 is at 40 now
        Focus(View(12));
        const auto replaceBy = [&](int64_t id) {
            provider_.items[12].id = id;
            provider_.Change(12);
            RunUntilIdle();
        };
        replaceBy(100);
        EXPECT_EQ(Focused(), isField ? "none" : "100'@40");

        replaceBy(12);  // the old item comes back
        Focus(View(12));
        provider_.Change(12);
        RunUntilIdle();
        // Three changes, so three marks.
        EXPECT_EQ(Focused(), "12'''@40");

        replaceBy(101);
        Press(KeyCode::TAB);
        // The focus of a text field was not inherited, so Tab leads to the item in its place. From
        // the item that has the focus, Tab leads to the next.
        EXPECT_EQ(Focused(), isField ? "101''''@40" : "13@60");
    }
}

TEST_F(ListFocus, ButtonRecreatedDuringBindGetsFocusBack) {
    // Each bind replaces the button of the item.
    struct Row : ItemView {
        std::unique_ptr<UIComponent> button;
    };
    provider_.SetHasUniqueIdentifier(true);
    provider_.makeView = [](int) { return std::make_unique<Row>(); };
    provider_.onBind = [](ItemOwner& owner, int) {
        Row& row = static_cast<Row&>(*owner.view);
        row.button = std::make_unique<UIComponent>();
        row.button->SetFocusable(UIComponent::FOCUSABLE);
        Place(row, *row.button, {0, 0, 10, 10});
    };
    Show(10);
    Focus(*static_cast<Row&>(View(2)).button);
    for (const auto& change : {std::function<void()>([&] { provider_.Change(2); }),
                               {[&] { provider_.NotifyDataChanged(); }}}) {
        change();
        RunUntilIdle();
        EXPECT_TRUE(static_cast<Row&>(View(2)).button->IsFocused()) << Focused();
    }
}

TEST_F(ListFocus, RecycledComponentDropsFocusRequestOfRemovedItem) {
    UseButtons();
    Show(3);
    UIComponent& button = Button(1, 0);
    provider_.Remove(1);
    RunUntilIdle();

    button.RequestFocus();
    provider_.Insert(2);
    RunUntilIdle();
    // The component of the removed item now shows the new one.
    ASSERT_EQ(button.GetParent()->GetParent(), &list_);
    EXPECT_EQ(Focused(), "none");
}

TEST_F(ListFocus, SameButtonGetsFocusBackWhenItemChanges) {
    UseButtons();
    list_.SetItemAnimation(&animation_);
    Show(10);
    Focus(Button(2, 1));
    provider_.Change(2);
    Draw();
    EXPECT_EQ(Focused(), "2'@40");
    EXPECT_TRUE(Button(2, 1).IsFocused());
    EXPECT_EQ(manager_.GetFocusedChild(), &View(2));
}

TEST_F(ListFocus, MatchingButtonWithoutIdGetsFocusAfterChange) {
    provider_.makeView = [](int) {
        auto item = std::make_unique<ItemWithButtons>();
        for (UIComponent& button : item->buttons) {
            button.SetId(-1);
        }
        return item;
    };
    const struct {
        const char* what;
        std::function<void()> change;
        int64_t item;
    } cases[] = {{"change", [&] { provider_.Change(2); }, 2},
                 {"removal", [&] { provider_.Remove(2); }, 3},
                 {"removal of the rest", [&] { provider_.Remove(2, 8); }, 1}};
    provider_.onBind = nullptr;  // the items themselves can't have the focus
    Show(10);
    for (const bool animated : {false, true}) {
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << c.what << (animated ? ", animated" : ""));
            Refill(animated);
            Focus(Button(2, 1));
            c.change();
            Draw();
            EXPECT_TRUE(Button(c.item, 1).IsFocused()) << Focused();
        }
    }
}

TEST_F(ListFocus, TextFieldDoesNotPassFocusToAnotherItem) {
    provider_.makeView = [](int) { return std::make_unique<FieldItem>(); };
    const struct {
        const char* what;
        std::function<void()> change;
        const char* focused;
        const char* focusedWithIds;
    } cases[] = {
        {"insertion", [&] { provider_.Insert(1); }, "2@40", "2@40"},
        {"change", [&] { provider_.Change(2); }, "2'@40", "2'@40"},
        {"removal", [&] { provider_.Remove(2); }, "none", "none"},
        {"removal of all", [&] { provider_.Remove(0, 10), provider_.Insert(0, 5); }, "none",
         "none"},
        {"new data without it",
         [&] { provider_.items.erase(provider_.items.begin() + 2), provider_.NotifyDataChanged(); },
         "none", "none"},
        {"new data", [&] { provider_.NotifyDataChanged(); }, "none", "2@40"},
    };
    for (const bool hasIds : {false, true}) {
        SetHasIds(hasIds);
        Show(10);
        for (const bool animated : {false, true}) {
            for (const auto& c : cases) {
                SCOPED_TRACE(testing::Message() << c.what << (animated ? ", animated" : "")
                                                << (hasIds ? ", with ids" : ""));
                Refill(animated);
                Focus(View(2));
                c.change();
                RunUntilIdle();
                EXPECT_EQ(Focused(), hasIds ? c.focusedWithIds : c.focused);
                // The next pass does not pass the focus on either.
                provider_.NotifyItemChanged(0);
                RunUntilIdle();
                EXPECT_EQ(Focused(), hasIds ? c.focusedWithIds : c.focused);
            }
        }
    }
}

TEST_F(ListFocus, ItemFocusedDuringLayoutKeepsFocus) {
    struct Field : ItemView {
        bool isCurrentViewEditable() override { return editable; }
        bool editable = true;
    };
    bool makesFields = true;  // whether new items are text fields
    provider_.makeView = [&](int) {
        auto field = std::make_unique<Field>();
        field->editable = makesFields;
        return field;
    };
    int64_t wanted = -1;  // id of the item that requests the focus when it is bound
    provider_.onBind = [&](ItemOwner& owner, int) {
        owner.view->SetFocusable(UIComponent::FOCUSABLE);
        owner.view->SetEnabled(true);
        if (owner.item.id == wanted) {
            owner.view->RequestFocus();
        }
    };
    constexpr int64_t NEW = 30;  // id of the first new item, since the others are 0 to 29
    const auto insertSilently = [&](int position) {
        provider_.items.insert(provider_.items.begin() + position, {NEW, 20});
        provider_.NotifyDataChanged();
    };
    const struct {
        const char* what;
        std::function<void()> change;
        int64_t wanted;
    } cases[] = {
        {"removal, and a jump", [&] { provider_.Remove(1), list_.ScrollToPosition(20); }, 21},
        {"removal, and a new one", [&] { provider_.Remove(1), provider_.Insert(1); }, NEW},
        {"new data", [&] { insertSilently(0); }, NEW},
        {"new data in its place", [&] { insertSilently(1); }, NEW},
        {"new data, and a jump", [&] { insertSilently(20), list_.ScrollToPosition(20); }, NEW},
    };
    for (const bool isField : {true, false}) {
        makesFields = isField;
        for (const bool hasIds : {false, true}) {
            SetHasIds(hasIds);
            for (const bool isLost : {false, true}) {  // whether item 1 has lost the focus
                for (const auto& c : cases) {
                    SCOPED_TRACE(testing::Message() << c.what << isField << hasIds << isLost);
                    wanted = -1;
                    Show(30);
                    Focus(View(1));
                    View(1).SetEnabled(!isLost);
                    RunUntilIdle();

                    wanted = c.wanted;
                    c.change();
                    RunUntilIdle();
                    EXPECT_TRUE(View(wanted).IsFocused()) << Focused() << " in " << ShownItems();
                }
            }
        }
    }
}

TEST_F(ListFocus, FieldOutsideListFocusedDuringLayoutKeepsFocus) {
    UIComponent field;
    field.SetFocusable(UIComponent::FOCUSABLE);
    Place(root_, field, {0, 0, 20, 20});
    bool requestsFocus = false;
    provider_.onBind = [&](ItemOwner& owner, int) {
        owner.view->SetFocusable(UIComponent::FOCUSABLE);
        owner.view->SetEnabled(true);
        if (requestsFocus) {
            field.RequestFocus();
        }
    };
    for (const bool isLost : {false, true}) {  // whether item 1 has lost the focus
        requestsFocus = false;
        Show(10);
        Focus(View(1));
        View(1).SetEnabled(!isLost);
        RunUntilIdle();

        requestsFocus = true;
        provider_.Remove(1);
        RunUntilIdle();
        EXPECT_TRUE(field.IsFocused()) << Focused() << isLost;
    }
}

TEST_F(ListFocus, LetterTypedBeforeNextFrameReachesFocusedItem) {
    provider_.makeView = [](int) { return std::make_unique<FieldItem>(); };
    int64_t wanted = -1;         // id of the item that requests the focus when it is bound
    std::vector<int64_t> typed;  // ids of the items that have got the letter
    provider_.onBind = [&](ItemOwner& owner, int) {
        owner.view->SetFocusable(UIComponent::FOCUSABLE);
        owner.view->SetOnKeyCallback([&](UIComponent*, const KeyEvent& key) {
            const bool isLetter = key.character != 0;
            if (isLetter) {
                typed.push_back(owner.item.id);
            }
            return isLetter;
        });
        if (owner.item.id == wanted) {
            owner.view->RequestFocus();
        }
    };
    constexpr int NO_KEY = -1;
    // After the change and the key, the letter goes to the item with the id `item`.
    const struct {
        std::function<void()> change;
        int key;
        int64_t item;
    } cases[] = {{[&] { provider_.Remove(2); }, KeyCode::TAB, 3},
                 {[&] { provider_.Remove(2); }, KeyCode::DPAD_DOWN, 3},
                 {[&] { wanted = 30, provider_.Insert(0), list_.ScrollToPosition(0); }, NO_KEY, 30},
                 {[&] { wanted = 20, list_.ScrollToPosition(20); }, NO_KEY, 20}};
    for (const auto& [change, key, item] : cases) {
        for (const bool hadFocus : {true, false}) {
            SCOPED_TRACE(testing::Message() << key << " " << item << hadFocus);
            wanted = -1;
            Show(30);
            Focus(View(1));
            if (!hadFocus && key == NO_KEY) {
                View(1).ClearFocus();
            }

            change();
            if (key != NO_KEY) {
                SendKey(key);
            }
            KeyEvent letter = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::X);
            letter.character = 'x';
            root_.DispatchKeyEvent(letter);
            EXPECT_THAT(std::exchange(typed, {}), ElementsAre(item)) << Focused();
        }
    }
}

/// Records which items are clicked. Enter must not click an item that the user has not seen at its
/// present place.
class ListOfClickableItems : public ListFocus {
protected:
    /// An item that can become a text field. Another item may get its component later.
    struct Row : ItemView {
        bool isCurrentViewEditable() override { return editable; }
        bool editable = false;
    };

    ListOfClickableItems() {
        provider_.makeView = [](int) { return std::make_unique<Row>(); };
        provider_.onBind = [this](ItemOwner& owner, int) {
            owner.view->SetOnClickCallback(
                [&](UIComponent*) { clicked_.push_back(owner.item.id); });
            owner.view->SetFocusable(UIComponent::FOCUSABLE);
        };
    }
    void PressAndRelease(int32_t code) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, code));
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, code));
    }

    std::vector<int64_t> clicked_;  // the ids
};

TEST_F(ListOfClickableItems, EnterClicksNewItemOnlyAfterDrawing) {
    Show(50);
    Focus(View(0));
    // Forty keys within a frame lead to an item that was never drawn.
    for (int i = 0; i < 40; ++i) {
        PressAndRelease(KeyCode::DPAD_DOWN);
    }
    PressAndRelease(KeyCode::ENTER);
    EXPECT_THAT(clicked_, IsEmpty()) << Focused();

    RunUntilIdle();
    PressAndRelease(KeyCode::ENTER);
    EXPECT_THAT(clicked_, ElementsAre(40)) << Focused();
}

TEST_F(ListOfClickableItems, EnterDoesNotClickMovedItemBeforeDrawing) {
    for (const bool isField : {false, true}) {
        Show(10);
        static_cast<Row&>(View(1)).editable = isField;
        Focus(View(1));
        // Tab leads to an item that the new data have moved.
        provider_.items.erase(provider_.items.begin(), provider_.items.begin() + 2);
        provider_.NotifyDataChanged();
        PressAndRelease(KeyCode::TAB);
        PressAndRelease(KeyCode::ENTER);
        EXPECT_THAT(clicked_, IsEmpty()) << Focused();
        RunUntilIdle();
    }
}

TEST_F(ListFocus, TabStartsFromGapOfRemovedTextField) {
    // A text field, and a button beside it.
    struct Row : ItemView {
        struct Field : UIComponent {
            bool isCurrentViewEditable() override { return true; }
        };
        Row() {
            for (UIComponent* part : {static_cast<UIComponent*>(&name), &save}) {
                Place(*this, *part, {static_cast<int>(GetChildCount()) * 30, 0, 20, 10});
                part->SetFocusable(FOCUSABLE);
            }
        }
        Field name;
        UIComponent save;
    };
    provider_.makeView = [](int) { return std::make_unique<Row>(); };
    provider_.onBind = nullptr;
    const auto row = [&](int64_t id) -> Row& { return static_cast<Row&>(View(id)); };
    // If the position of the removed item is not reported, a change of all the data is.
    for (const auto& [isPositionReported, hasIds] :
         {std::pair(true, false), {false, false}, {false, true}}) {
        SetHasIds(hasIds);
        for (const int removed : {0, 2, 3}) {
            SCOPED_TRACE(testing::Message()
                         << removed << (isPositionReported ? ", reported" : "") << hasIds);
            Show(10);
            Focus(row(removed).name);
            if (isPositionReported) {
                provider_.Remove(removed);
            } else {
                provider_.items.erase(provider_.items.begin() + removed);
                provider_.NotifyDataChanged();
            }
            RunUntilIdle();
            EXPECT_FALSE(root_.HasFocus()) << Focused();

            Press(KeyCode::TAB);
            EXPECT_TRUE(row(removed + 1).name.IsFocused()) << Focused();
        }
    }
}

TEST_F(ListFocus, TabStartsFromGapWhenFocusListenerChangesList) {
    provider_.makeView = [](int) { return std::make_unique<FieldItem>(); };
    for (const bool animated : {false, true}) {
        for (const auto& change : {std::function<void()>([&] { provider_.Insert(0); }),
                                   {[&] { provider_.Remove(0); }},
                                   {[&] { provider_.NotifyDataChanged(); }}}) {
            Refill(animated);
            Show();
            Focus(View(2));
            View(2).SetOnFocusChangedCallback([&](UIComponent* field, bool) {
                field->SetOnFocusChangedCallback(nullptr);  // only the first call changes the list
                change();
            });

            provider_.Remove(2);
            RunUntilIdle();
            EXPECT_FALSE(root_.HasFocus()) << Focused();
            Press(KeyCode::TAB);
            EXPECT_TRUE(View(3).IsFocused()) << Focused() << animated;
        }
    }
    list_.SetItemAnimation(nullptr);
}

/// Each item has a text field between two buttons. Each bind switches the field and the second
/// button off for a moment. While `saving_` is set, they stay off.
class ListFocusWhileSaving : public ListFocus {
protected:
    struct Row : ItemView {
        struct Field : UIComponent {
            bool isCurrentViewEditable() override { return true; }
        };
        Row() {
            for (UIComponent* part : {&remove, static_cast<UIComponent*>(&name), &save}) {
                Place(*this, *part, {static_cast<int>(GetChildCount()) * 30, 0, 20, 10});
                part->SetFocusableInTouchMode(true);
            }
        }
        UIComponent remove;
        Field name;
        UIComponent save;
    };

    ListFocusWhileSaving() {
        provider_.makeView = [](int) { return std::make_unique<Row>(); };
        provider_.onBind = [this](ItemOwner& owner, int) {
            switchParts_(static_cast<Row&>(*owner.view), false);
            switchParts_(static_cast<Row&>(*owner.view), !saving_);
        };
    }

    Row& RowOf(int64_t id) const { return static_cast<Row&>(View(id)); }
    void ChangeItem(int position) {
        provider_.Change(position);
        RunUntilIdle();
    }

    bool saving_ = false;
    std::function<void(Row&, bool on)> switchParts_ = [](Row& row, bool on) {
        row.name.SetEnabled(on);
        row.save.SetEnabled(on);
    };
};

TEST_F(ListFocusWhileSaving, PartDisabledDuringBindDoesNotPassFocusOn) {
    const std::pair<const char*, std::function<void(Row&, bool on)>> cases[] = {
        {"disabled", switchParts_},
        {"hidden",
         [](Row& row, bool on) {
             row.name.SetVisibility(on ? UIComponent::VISIBLE : UIComponent::INVISIBLE);
             row.save.SetVisibility(on ? UIComponent::VISIBLE : UIComponent::INVISIBLE);
         }},
        {"disabled with its item", [](Row& row, bool on) { row.SetEnabled(on); }},
        {"disabled with the list", [&](Row&, bool on) { list_.SetEnabled(on); }},
    };
    UIDefaultItemAnimation animation;  // shows a changed item in another component
    for (const auto& [what, switchParts] : cases) {
        switchParts_ = switchParts;
        Show(10);
        for (const auto& [touch, animated] :
             {std::pair{false, false}, {true, false}, {false, true}}) {
            list_.SetItemAnimation(animated ? &animation : nullptr);
            for (const bool isField : {false, true}) {
                SCOPED_TRACE(testing::Message()
                             << what << (isField ? ", typing" : "") << (touch ? ", touched" : "")
                             << (animated ? ", animated" : ""));
                const auto focused = [&]() -> UIComponent& {
                    return isField ? static_cast<UIComponent&>(RowOf(1).name) : RowOf(1).save;
                };
                Window().SetTouchMode(touch);
                Focus(focused());

                ChangeItem(1);
                EXPECT_TRUE(focused().IsFocused()) << "it was off only for a moment";
                for (const bool off : {true, false}) {
                    saving_ = off;
                    ChangeItem(1);
                    // A disabled part keeps the focus, unless another component shows its item now.
                    EXPECT_TRUE(focused().IsFocused() || !root_.HasFocus()) << Focused();
                }

                // Tab leads on from the part that had the focus.
                Window().SetTouchMode(false);
                Press(KeyCode::TAB);
                EXPECT_TRUE(isField ? RowOf(1).save.IsFocused() : RowOf(2).remove.IsFocused())
                    << Focused();
            }
        }
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(ListFocusWhileSaving, FieldDisabledWhileOutOfViewKeepsFocus) {
    Show(10);
    Focus(RowOf(1).name);
    list_.ScrollBy(0, 60);

    saving_ = true;
    ChangeItem(1);
    list_.ScrollBy(0, -60);  // item 1 may be bound only now
    RunUntilIdle();
    ChangeItem(3);
    EXPECT_TRUE(RowOf(1).name.IsFocused()) << Focused();
}

TEST_F(ListFocusWhileSaving, TabStartsAtFieldThatAnotherComponentShows) {
    Show(10);
    Focus(RowOf(1).name);

    // The item gets another type, and so another component. Its field does not get the focus back.
    saving_ = true;
    provider_.items[1].type = 1;
    ChangeItem(1);
    EXPECT_FALSE(root_.HasFocus()) << Focused();

    saving_ = false;
    ChangeItem(1);
    Press(KeyCode::TAB);
    EXPECT_TRUE(RowOf(1).save.IsFocused()) << Focused();
}

TEST_F(ListFocusWhileSaving, NoItemInheritsFocusOfRemovedField) {
    Show(10);
    Focus(RowOf(1).name);
    provider_.Remove(1);
    RunUntilIdle();
    ChangeItem(0);
    EXPECT_FALSE(root_.HasFocus()) << Focused();
}

TEST_F(ListFocusWhileSaving, SameButtonOfNextItemInheritsFocus) {
    Show(10);
    Focus(RowOf(1).save);
    saving_ = true;
    ChangeItem(1);
    EXPECT_TRUE(RowOf(1).save.IsFocused()) << Focused();

    // The focus moves on, so that the user sees where the next key starts.
    saving_ = false;
    provider_.Change(2);
    provider_.Remove(1);
    RunUntilIdle();
    EXPECT_TRUE(RowOf(2).save.IsFocused()) << Focused();
}

TEST_F(ListFocus, ListTakesFocusWhenFocusedItemScrollsAway) {
    Show(50);
    // After the scroll, Down and Tab lead to the first item of which more than half shows, and Up
    // to the last.
    const struct {
        const char* what;
        std::function<void()> scroll;
        int32_t key;
        const char* focused;
    } cases[] = {{"step", [&] { list_.ScrollBy(0, 50); }, KeyCode::DPAD_DOWN, "3@10"},
                 {"step", [&] { list_.ScrollBy(0, 50); }, KeyCode::DPAD_UP, "6@70"},
                 {"step", [&] { list_.ScrollBy(0, 50); }, KeyCode::TAB, "3@10"},
                 {"jump", [&] { list_.ScrollToPosition(20); }, KeyCode::DPAD_DOWN, "16@0"}};
    for (const auto& c : cases) {
        for (const bool hasLostFocus : {false, true}) {  // item 0, before the scroll
            SCOPED_TRACE(testing::Message() << c.what << (hasLostFocus ? ", lost before" : ""));
            list_.ScrollToPosition(0);
            RunUntilIdle();
            Focus(View(0));
            UIComponent& item = View(0);
            item.SetVisibility(hasLostFocus ? UIComponent::INVISIBLE : UIComponent::VISIBLE);
            RunUntilIdle();

            c.scroll();
            RunUntilIdle();
            item.SetVisibility(UIComponent::VISIBLE);  // for the next case
            EXPECT_TRUE(list_.IsFocused());
            Press(c.key);
            EXPECT_EQ(Focused(), c.focused);
        }
    }
}

TEST_F(ListFocus, ArrowFromListSkipsMostlyHiddenItems) {
    Show(50);
    // The first and the last item of which more than half shows, at each scroll position.
    const struct {
        int scroll;
        int first;
        int last;
    } cases[] = {{0, 0, 4}, {7, 0, 4}, {13, 1, 5}};
    for (const auto& [scroll, first, last] : cases) {
        for (const bool down : {true, false}) {
            list_.ScrollToPosition(0);
            list_.ScrollBy(0, scroll);
            Focus(list_);
            Press(down ? KeyCode::DPAD_DOWN : KeyCode::DPAD_UP);
            EXPECT_TRUE(View(down ? first : last).IsFocused()) << scroll << " " << Focused();
        }
    }
}

TEST_F(ListFocus, TabPassesTextsBesideItemThatFillsView) {
    provider_.itemSize = 100;
    for (const bool reversed : {false, true}) {
        manager_.SetReverseLayoutChild(reversed);
        provider_.Fill(13);
        for (ListItem& item : provider_.items) {
            item.type = item.id % 6 == 0 ? 0 : 1;  // only the items 0, 6 and 12 take the focus
        }
        for (const auto& [side, next] : {std::pair(FOCUS_NEXT, 12), {FOCUS_PREVIOUS, 0}}) {
            SCOPED_TRACE(testing::Message() << next << (reversed ? ", reversed" : ""));
            Show();
            list_.ScrollToPosition(6);
            Draw();
            Focus(View(6));
            UIComponent* const found = list_.FindFocusableComponent(&View(6), side);
            EXPECT_EQ(found, &View(next));
        }
    }
}

TEST_F(ListFocus, TabFromDisabledItemReachesItemOutOfView) {
    Show(12);
    Add(root_, {0, 150, 100, 20}).SetClickable(true);  // follows the list in the order of Tab
    Draw();
    Focus(View(4));
    View(4).SetEnabled(false);
    Press(KeyCode::TAB);
    EXPECT_EQ(Focused(), "5@80");
}

TEST_F(ListFocus, FocusedItemStaysInViewWhenListShrinks) {
    const struct {
        bool fromEnd;
        int focused;
        const char* shown;
    } cases[] = {{false, 0, "0@20 1@40"},
                 {false, 3, "2@20 3@40"},
                 {true, 29, "28@20 29@40"},
                 {true, 26, "26@20 27@40"}};
    for (const auto& [fromEnd, focused, shown] : cases) {
        manager_.SetLoadFromEnd(fromEnd);
        list_.SetPadding(0, 0, 0, 0);
        list_.SetHeight(100);
        Show(30);
        Focus(View(focused));
        // Leaves 60 - 20 = 40 pixels, which is room for two items.
        list_.SetPadding(0, 20, 0, 0);
        list_.SetHeight(60);
        Draw();
        EXPECT_EQ(ShownItems(), shown);
    }
}

TEST_F(ListFocus, EmptyListHoldsFocusUntilItemsAreInserted) {
    UIDefaultItemAnimation animation;
    for (const bool animated : {false, true}) {
        SCOPED_TRACE(animated ? "animated" : "at once");
        Refill(/*animated=*/false);
        Show();
        list_.SetItemAnimation(animated ? &animation : nullptr);
        Focus(View(1));

        provider_.Remove(0, 10);
        RunUntilIdle();
        EXPECT_TRUE(manager_.IsFocused());  // the list itself has the focus

        provider_.Insert(0, 2);
        RunUntilIdle();
        // New items have ids from 10 on.
        EXPECT_EQ(Focused(), "10@0");
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(ListFocus, ItemUnderDialogGetsFocusBackAfterChange) {
    const struct {
        const char* what;
        std::function<void()> change;
        const char* focused;
    } cases[] = {{"none", [] {}, "2@40"},
                 {"changed", [&] { provider_.Change(2); }, "2'@40"},
                 {"removed", [&] { provider_.Remove(2); }, "3@40"},
                 {"another inserted", [&] { provider_.Insert(0); }, "2@40"},
                 {"moved", [&] { provider_.Move(2, 0); }, "2@0"},
                 {"all changed", [&] { provider_.NotifyDataChanged(); }, "2@40"}};
    provider_.SetHasUniqueIdentifier(true);
    UIComponent& ok = Add(root_, {0, 150, 100, 20});
    ok.SetFocusable(UIComponent::FOCUSABLE);
    for (const bool isAnimated : {false, true}) {
        for (const auto& c : cases) {
            for (const bool inOneTask : {false, true}) {
                for (const bool isRequestedUnderDialog : {false, true}) {
                    SCOPED_TRACE(testing::Message()
                                 << c.what << (isAnimated ? ", animated" : "")
                                 << (inOneTask ? ", in one task" : "")
                                 << (isRequestedUnderDialog ? ", asked under the dialog" : ""));
                    Refill(/*animated=*/false);
                    Show(10);
                    list_.SetItemAnimation(isAnimated ? &animation_ : nullptr);

                    // 1. Item 2 has the focus when the dialog opens, or requests it after that.
                    Focus(View(isRequestedUnderDialog ? 4 : 2));
                    list_.SetFocusBlocked(true);
                    RunUntilIdle();
                    EXPECT_TRUE(!isRequestedUnderDialog || View(2).RequestFocus());
                    Focus(ok);
                    // 2. The data change while the button of the dialog has the focus.
                    c.change();
                    if (!inOneTask) {
                        RunUntilIdle();
                    }
                    EXPECT_TRUE(ok.IsFocused());
                    // 3. The dialog closes.
                    list_.SetFocusBlocked(false);
                    ok.SetVisibility(UIComponent::HIDDEN);
                    RunUntilIdle();
                    EXPECT_EQ(Focused(), c.focused);
                    ok.SetVisibility(UIComponent::VISIBLE);
                }
            }
        }
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(ListFocus, FocusRequestDuringBindWaitsUntilDialogCloses) {
    bool requestsFocus = false;
    provider_.onBind = [&](ItemOwner& owner, int position) {
        owner.view->SetFocusable(UIComponent::FOCUSABLE);
        if (requestsFocus && position == 2) {
            owner.view->RequestFocus();
        }
    };
    UIComponent& ok = Add(root_, {0, 150, 100, 20});
    ok.SetFocusable(UIComponent::FOCUSABLE);
    for (const bool isAnimated : {false, true}) {
        requestsFocus = false;
        Refill(/*animated=*/false);
        Show(10);
        list_.SetItemAnimation(isAnimated ? &animation_ : nullptr);
        list_.SetFocusBlocked(true);  // as under a dialog
        Focus(ok);

        requestsFocus = true;
        provider_.Change(2);
        RunUntilIdle();
        EXPECT_TRUE(ok.IsFocused());
        EXPECT_EQ(Focused(), "none");

        list_.SetFocusBlocked(false);
        RunUntilIdle();
        EXPECT_EQ(Focused(), "2'@40");
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(ListFocus, ListKeepsFocusWhenItemInViewChanges) {
    Show(50);
    list_.ScrollToPosition(20);
    RunUntilIdle();
    Focus(View(20));
    list_.ScrollToPosition(0);  // the list takes the focus of item 20
    RunUntilIdle();
    provider_.Change(0);
    RunUntilIdle();
    EXPECT_TRUE(list_.IsFocused()) << Focused();
}

TEST_F(ListFocus, ComponentOutsideListKeepsFocusRequestedDuringLayout) {
    Show(10);
    UIComponent& outside = Add(root_, {0, 150, 100, 20});
    outside.SetClickable(true);
    Draw();
    Focus(View(2));

    provider_.onBind = [&](ItemOwner&, int) { outside.RequestFocus(); };
    provider_.Remove(2);
    Draw();
    EXPECT_TRUE(outside.IsFocused());
}

TEST_F(ListFocus, WithoutSavingFocusNoItemInheritsFocus) {
    Show(10);
    list_.SetSaveFocusAfterListLayout(false);
    list_.SetItemAnimation(&animation_);
    Focus(View(1));

    provider_.Remove(1);
    Draw();
    // The focus stays in the list. Item 1 is a hidden child while it disappears, and the manager
    // finds only shown ones.
    EXPECT_TRUE(manager_.HasFocus());
    EXPECT_EQ(manager_.GetFocusedChild(), nullptr);
    EXPECT_EQ(manager_.FindContainingChildView(&View(1)), nullptr);
    EXPECT_EQ(manager_.FindContainingChildView(&View(0)), &View(0));
}

}  // namespace
}  // namespace KIVO::QOR
