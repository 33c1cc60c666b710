// Text fields as the items of a list. The list keeps the field with the focus, even if the field is
// scrolled out of view.
#include <algorithm>
#include <map>
#include <memory>
#include <random>
#include <ranges>

#include "gtest/gtest.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/layout/grid/ui_lane_info_helper.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/list_items.h"
#include "testing/mouse_wheel.h"
#include "testing/text_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

/// Provides a component for each id, usually a text field. Like many hosts, it reuses the field
/// that is passed to GetComponent for another item.
struct Fields : UIBaseItemProvider {
    size_t GetCount() const override { return ids.size(); }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return ids[position]; }
    UIComponent* GetComponent(size_t position, UIComponent* old, UIComponentContainer*) override {
        UIComponent* field = old != nullptr ? old : makeComponent(ids[position]);
        idsOfFields[field] = ids[position];
        return field;
    }

    std::vector<int> ids;
    std::map<const UIComponent*, int> idsOfFields;  // the item that each field shows
    std::function<UIComponent*(int id)> makeComponent;
};

/// Gives each item of a grid one lane.
struct EvenLanes : UILaneInfoHelper {
    int GetLaneSize(int) override { return 1; }
};

/// 400 text fields, each 40 pixels high, in a list of 200 x 200 pixels. The list is a
/// UIListContainer, or a UIListComponent with one of three layouts.
class ListFieldTest : public TextFixture {
protected:
    enum Kind { LINEAR, GRID, STAGGERED, CONTAINER };
    static constexpr Kind KINDS[] = {LINEAR, GRID, STAGGERED, CONTAINER};
    static constexpr int COUNT = 400;
    static constexpr int SHRUNK_HEIGHT = 80;

    ListFieldTest() { Window().SetTouchMode(true); }

    std::unique_ptr<UIText> MakeField() {
        QORPaint& paint = Make<QORPaint>(Testing::MakeBoxPaint());
        paint.SetTextSize(20);
        auto field = std::make_unique<UIText>(&paint);
        field->SetEditable(true);
        return field;
    }

    /// Shows a list of this kind, in place of the last one.
    void Show(Kind kind) {
        if (scroller_ != nullptr) {
            root_.RemoveComponent(scroller_);
        }
        kind_ = kind;
        scroller_ = kind == CONTAINER ? &MakeListContainer() : &MakeListComponent(kind);
        Place(root_, *scroller_, {0, 0, 200, 200});
        Rest();
    }
    /// Returns a UIListContainer, with its data in `fields_`.
    UIComponentContainer& MakeListContainer() {
        auto& list = Make<UIListContainer>();
        list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        fields_ = &Make<Fields>();
        fields_->ids.resize(COUNT);
        std::ranges::generate(fields_->ids, [id = 0]() mutable { return id++; });
        fields_->makeComponent = [this](int) {
            // The list does not own the field, so the fixture keeps the pointer.
            UIText& field = *Make<std::unique_ptr<UIText>>(MakeField());
            field.SetWidth(MATCH_PARENT);
            field.SetHeight(40);
            return &field;
        };
        list.SetProvider(fields_);
        return list;
    }
    /// Returns a UIListComponent, with its data in `provider_`.
    UIComponentContainer& MakeListComponent(Kind kind) {
        provider_ = &Make<VectorProvider>();
        provider_->itemSize = 40;
        provider_->SetHasUniqueIdentifier(true);
        provider_->makeView = [this](int) { return MakeField(); };
        provider_->Fill(COUNT);
        auto& list = Make<UIListComponent>();
        list.SetListCachedPool(&Make<HoldingPool>());
        UIListLayoutManager* manager = nullptr;
        if (kind == GRID) {
            auto& grid = Make<UIListGridLayoutManager>();
            grid.SetLaneInfoHelper(&Make<EvenLanes>());
            manager = &grid;
        } else if (kind == STAGGERED) {
            manager = &Make<UIListStaggeredGridLayoutManager>();
        } else {
            manager = &Make<UIListLinearLayoutManager>();
        }
        list.SetListLayoutManager(manager);
        if (kind != LINEAR) {
            manager->SetLaneCount(2);
        }
        list.SetProvider(provider_);
        return list;
    }

    /// Draws frames for a second. RunUntilIdle would never return: the cursor blinks.
    void Rest() {
        for (int frame = 0; frame < 60; ++frame) {
            Draw();
        }
    }

    /// Taps the field at that height, and types an A. From then on, `field_` is that field.
    void TapAndType(float y) {
        touch_.Tap({20, y});
        Rest();
        field_ = QorDynamicCast<UIText>(root_.FindFocus());
        ASSERT_NE(field_, nullptr);
        Type('A');
    }
    void Type(char letter) {
        KeyEvent key = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::A);
        key.character = letter;
        root_.DispatchKeyEvent(key);
        Rest();
    }
    /// Turns the mouse wheel: towards the end of the list if `turn` is negative. A turn by 1
    /// scrolls by at least two items.
    void Wheel(float turn) {
        root_.DispatchMouseEvent(WheelAt({100, 100}, turn));
        Rest();
    }

    /// Lowers the list from 200 pixels to SHRUNK_HEIGHT, by `step` pixels in each frame, as when a
    /// keyboard slides in.
    void ShrinkList(int step) {
        for (int height = 200; height > SHRUNK_HEIGHT;) {
            height = std::max(height - step, SHRUNK_HEIGHT);
            scroller_->SetHeight(height);
            Draw();
        }
    }

    // The data. -----------------------------------------------------------------------------------

    /// Returns the position of the item that `field` shows.
    int GetItemPosition(const UIComponent& field) const {
        if (kind_ == CONTAINER) {
            return static_cast<int>(static_cast<UIListContainer*>(scroller_)->GetItemPos(&field));
        }
        return UIListComponent::GetChildComponentOwnerIn(&field)->GetPosition();
    }
    int GetItemPosition() const { return GetItemPosition(*field_); }
    void MoveToEnd(int position) {
        if (kind_ == CONTAINER) {
            std::ranges::rotate(fields_->ids.begin() + position,
                                fields_->ids.begin() + position + 1, fields_->ids.end());
            fields_->NotifyObservers(&UIDataSetObserver::OnChanged);
        } else {
            provider_->Move(position, GetCount() - 1);
        }
    }
    void Insert(int position) {
        if (kind_ == CONTAINER) {
            fields_->ids.insert(fields_->ids.begin() + position, nextId_++);
            fields_->NotifyObservers(&UIDataSetObserver::OnItemRangeInserted, position,
                                     /*count=*/1);
        } else {
            provider_->Insert(position);
        }
    }
    void Remove(int position) {
        if (kind_ == CONTAINER) {
            fields_->ids.erase(fields_->ids.begin() + position);
            fields_->NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, position, /*count=*/1);
        } else {
            provider_->Remove(position);
        }
    }
    /// Reports that all data has changed.
    void Reload() {
        if (kind_ == CONTAINER) {
            fields_->NotifyObservers(&UIDataSetObserver::OnChanged);
        } else {
            provider_->NotifyDataChanged();
        }
    }
    /// Inserts new items before the first, and reloads.
    void InsertFirstAndReload(int count) {
        for (int i = 0; i < count; ++i) {
            const int id = nextId_++;
            if (kind_ == CONTAINER) {
                fields_->ids.insert(fields_->ids.begin(), id);
            } else {
                provider_->items.insert(provider_->items.begin(), ListItem{id, 40});
            }
        }
        Reload();
    }
    /// Removes the first items, and reloads.
    void RemoveFirstAndReload(int count) {
        if (kind_ == CONTAINER) {
            fields_->ids.erase(fields_->ids.begin(), fields_->ids.begin() + count);
        } else {
            provider_->items.erase(provider_->items.begin(), provider_->items.begin() + count);
        }
        Reload();
    }
    /// Lets a UIListComponent animate changes of the data. Does nothing for a UIListContainer.
    void Animate() {
        if (kind_ != CONTAINER) {
            static_cast<UIListComponent*>(scroller_)->SetItemAnimation(
                &Make<UIDefaultItemAnimation>());
        }
    }

    int GetIdAt(int position) const {
        return kind_ == CONTAINER ? fields_->ids.at(position)
                                  : static_cast<int>(provider_->items.at(position).id);
    }
    int GetIdOf(const UIComponent& field) const {
        return kind_ == CONTAINER
                   ? fields_->idsOfFields.at(&field)
                   : static_cast<int>(
                         ItemOwner::Of(*UIListComponent::GetChildComponentOwnerIn(&field)).item.id);
    }
    int GetCount() const {
        return static_cast<int>(kind_ == CONTAINER ? fields_->ids.size() : provider_->items.size());
    }
    /// Expects that each field in view shows the item at its position, and that none overlap.
    void ExpectFieldsMatchData() const {
        std::vector<RectT<int>> rects;
        for (size_t i = 0; i < scroller_->GetChildCount(); ++i) {
            const UIComponent& field = *scroller_->GetChildAt(i);
            const RectT<int> rect = field.GetRect();
            if (!rect.Overlaps({0, 0, scroller_->GetWidth(), scroller_->GetHeight()})) {
                continue;
            }
            EXPECT_EQ(GetIdOf(field), GetIdAt(GetItemPosition(field)));
            EXPECT_TRUE(std::ranges::none_of(
                rects, [&](const RectT<int>& other) { return other.Overlaps(rect); }));
            rects.push_back(rect);
        }
    }

    bool IsCursorInView() {
        const int top = field_->GetAbsoluteCursorCoordsByPosition(field_->GetCursorPosition()).y;
        constexpr int LINE_HEIGHT = 20;
        return top >= 0 && top + LINE_HEIGHT <= scroller_->GetHeight();
    }
    /// Types another letter. Expects that the same field gets it and is in view then.
    void ExpectTypingContinues() {
        EXPECT_TRUE(field_->IsFocused());
        Type('B');
        EXPECT_EQ(field_->GetText(), u"AB");
        EXPECT_TRUE(IsCursorInView());
        field_->DeleteText(1, 2);  // the B, so that the next call expects the same text
    }

    TouchPlayer touch_{Window()};
    int nextId_ = 1000;
    Kind kind_ = LINEAR;
    VectorProvider* provider_ = nullptr;  // the data of a UIListComponent
    Fields* fields_ = nullptr;            // the data of a UIListContainer
    UIComponentContainer* scroller_ = nullptr;
    UIText* field_ = nullptr;
};

TEST_F(ListFieldTest, TypingScrollsBackToFieldAfterWheel) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        Wheel(-10);  // leaves items on both sides of the view
        TapAndType(90);
        // Scroll away from the field to both sides, near and far.
        for (const float turn : {-10.0f, 9.0f, -30.0f, 30.0f}) {
            SCOPED_TRACE(turn);
            Wheel(turn);
            EXPECT_FALSE(IsCursorInView());
            ExpectTypingContinues();
        }
    }
}

TEST_F(ListFieldTest, TypingStopsScrollToAnotherItem) {
    for (const bool isCentral : {false, true}) {
        // The list is at item 200, and scrolls to items near and far on both sides.
        for (const size_t target : {0, 190, 195, 205, 399}) {
            SCOPED_TRACE(testing::Message() << target << (isCentral ? ", central" : ""));
            Show(CONTAINER);
            auto& list = static_cast<UIListContainer&>(*scroller_);
            list.SetCentralScrollMode(isCentral);
            list.ScrollToItem(200);
            Rest();
            TapAndType(90);
            list.ScrollToItem(target);
            for (int frame = 0; frame < 60 && IsCursorInView(); ++frame) {
                Draw();
            }
            ASSERT_FALSE(IsCursorInView());
            Type('B');
            EXPECT_TRUE(IsCursorInView());
            if (isCentral) {
                EXPECT_EQ(field_->GetTop(), 80);  // in the middle: (200 - 40) / 2
            }
        }
    }
}

TEST_F(ListFieldTest, ArrowUpLeavesListPastUnfocusableItem) {
    UIComponent& above = Add(root_, {0, 0, 200, 20});
    above.SetFocusable(UIComponent::FOCUSABLE);
    Window().SetTouchMode(false);
    for (const Kind kind : {LINEAR, CONTAINER}) {
        Show(kind);
        scroller_->SetPosition({0, 50});
        // The second item gets the focus. Only a part of the first fits beside it.
        scroller_->SetHeight(60);
        scroller_->GetChildAt(0)->SetFocusable(0);
        Rest();
        ASSERT_TRUE(scroller_->GetChildAt(1)->RequestFocus());
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_UP));
        Rest();
        EXPECT_TRUE(above.IsFocused()) << kind;
    }
}

TEST_F(ListFieldTest, EnterAndTabFocusNextFieldAfterWheel) {
    for (const Kind kind : KINDS) {
        for (const int32_t key : {KeyCode::ENTER, KeyCode::TAB}) {
            for (const float turn : {-30.0f, 30.0f, -200.0f}) {  // the last leads to the end
                SCOPED_TRACE(testing::Message() << kind << ", " << key << ", " << turn);
                Show(kind);
                Wheel(-60);  // leaves items on both sides of the view
                touch_.Tap({20, 90});
                Rest();
                ASSERT_NE(root_.FindFocus(), nullptr);
                const int position = GetItemPosition(*root_.FindFocus());
                Wheel(turn);
                root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
                Rest();
                const UIComponent* focused = root_.FindFocus();
                ASSERT_NE(focused, nullptr);
                EXPECT_EQ(GetItemPosition(*focused), position + 1);
                EXPECT_GE(focused->GetTop(), 0);
                EXPECT_LE(focused->GetBottom(), 200);
            }
        }
    }
}

TEST_F(ListFieldTest, FocusedFieldFollowsMovedItem) {
    for (const Kind kind : KINDS) {
        for (const bool animated : {false, true}) {
            SCOPED_TRACE(testing::Message() << kind << (animated ? ", animated" : ""));
            Show(kind);
            TapAndType(90);
            if (animated) {
                Animate();
            }
            MoveToEnd(GetItemPosition());
            Rest();
            ExpectTypingContinues();
            EXPECT_EQ(GetItemPosition(), COUNT - 1);
        }
    }
}

TEST_F(ListFieldTest, NewItemDoesNotPushFieldOutOfView) {
    Window().SetTouchMode(false);  // the user types on a keyboard
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        TapAndType(190);  // the last field in view
        Insert(1);
        Rest();
        EXPECT_TRUE(field_->IsFocused());
        EXPECT_TRUE(IsCursorInView());
    }
}

TEST_F(ListFieldTest, NewItemDoesNotPushFieldOfCutItemOutOfView) {
    Window().SetTouchMode(false);
    Show(CONTAINER);
    fields_->makeComponent = [this](int) {
        UIText& field = *Make<std::unique_ptr<UIText>>(MakeField());
        auto& item = Make<UIDirectionalLayout>();
        item.AddComponent(&field, MATCH_PARENT, 40);
        item.SetWidth(MATCH_PARENT);
        item.SetHeight(70);  // 30 pixels below the field stay free
        return &item;
    };
    Insert(4);
    Rest();
    TapAndType(190);
    scroller_->SetHeight(180);  // cuts the free space
    Rest();
    Insert(1);
    Rest();
    EXPECT_TRUE(IsCursorInView());
}

TEST_F(ListFieldTest, FocusedFieldStaysWithItemAfterReload) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        TapAndType(90);
        const int position = GetItemPosition();
        InsertFirstAndReload(30);
        Rest();
        ExpectTypingContinues();
        EXPECT_EQ(GetItemPosition(), position + 30);
        RemoveFirstAndReload(30);
        Rest();
        ExpectTypingContinues();
        EXPECT_EQ(GetItemPosition(), position);
    }
}

TEST_F(ListFieldTest, FocusedFieldStaysWithItemAfterRandomChanges) {
    // Plays each kind of list without item animations, and then with them.
    for (unsigned seed = 0; seed < 8; ++seed) {
        std::mt19937 random(seed);
        const auto below = [&random](int end) { return static_cast<int>(random() % end); };
        Show(KINDS[seed % 4]);
        if (seed >= 4) {
            Animate();
        }
        TapAndType(90);
        const int id = GetIdOf(*field_);
        const std::pair<const char*, std::function<void()>> actions[] = {
            {"scroll", [&] { Wheel(static_cast<float>(below(60) - 30)); }},
            {"move", [&] { MoveToEnd(below(GetCount())); }},
            {"remove",
             [&] {
                 const int position = below(GetCount());
                 if (GetIdAt(position) != id) {  // the item of the field stays
                     Remove(position);
                 }
             }},
            {"insert", [&] { InsertFirstAndReload(1 + below(20)); }},
            {"resize", [&] { scroller_->SetHeight(60 + below(140)); }},
            {"draw", [&] { Draw(); }},
            {"type",
             [&] {
                 Rest();
                 ExpectTypingContinues();
                 EXPECT_EQ(GetIdOf(*field_), id);
                 ExpectFieldsMatchData();
             }},
        };
        std::string steps;
        for (int step = 0; step < 60 && !HasFailure(); ++step) {
            const auto& [name, act] = actions[below(std::size(actions))];
            steps.append(" ").append(name);
            SCOPED_TRACE(testing::Message() << "seed " << seed << ", steps" << steps);
            act();
            EXPECT_TRUE(field_->IsFocused());
        }
    }
}

TEST_F(ListFieldTest, FieldOfRemovedItemLosesFocus) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        TapAndType(90);
        const int position = GetItemPosition();
        Wheel(-30);
        ASSERT_TRUE(field_->IsFocused());
        Remove(position);
        Rest();
        EXPECT_FALSE(field_->IsFocused());
        Type('B');
        EXPECT_EQ(field_->GetText(), u"A");
    }
}

TEST_F(ListFieldTest, FocusedFieldOutOfViewIsNotDrawn) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        TapAndType(90);
        Paint(*field_, SK_ColorRED);
        field_->SetScaleY(2);  // like a shadow, it now reaches beyond its frame
        const auto isDrawn = [this] {
            Draw();
            return std::ranges::any_of(std::views::iota(0, 200),
                                       [this](int y) { return received.At(90, y) == SK_ColorRED; });
        };
        EXPECT_TRUE(isDrawn());
        Wheel(-30);
        EXPECT_FALSE(isDrawn());
        InsertFirstAndReload(30);
        Rest();
        EXPECT_FALSE(isDrawn());
        EXPECT_TRUE(field_->IsFocused());
    }
}

TEST_F(ListFieldTest, OnlyFocusedFieldIsKeptOutOfView) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        TapAndType(90);
        Wheel(-20);
        // The count includes the field, which is out of view.
        const size_t count = scroller_->GetChildCount();
        // The field that is now where the user has tapped before.
        UIComponent* next = scroller_->GetTopVisibleChild(20, 90);
        ASSERT_NE(next, field_);
        ASSERT_TRUE(next->RequestFocus());
        Wheel(-30);  // scrolls before the list is laid out with the new focus
        EXPECT_TRUE(next->IsFocused());
        // The list has kept `next` in place of the field.
        EXPECT_EQ(scroller_->GetChildCount(), count);
    }
}

TEST_F(ListFieldTest, TypingScrollsBackInNestedLists) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        root_.RemoveComponent(scroller_);
        scroller_->SetWidth(MATCH_PARENT);
        scroller_->SetHeight(150);
        auto& outer = Make<UIListContainer>();
        outer.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        auto& items = Make<Fields>();
        items.ids.resize(50);
        items.makeComponent = [this, inner = scroller_](int) {
            UIComponent& tile = Make<UIComponent>();
            tile.SetWidth(MATCH_PARENT);
            tile.SetHeight(60);
            // The list with the fields is the first item of the outer list. All others are tiles.
            return inner->GetParent() == nullptr ? inner : &tile;
        };
        outer.SetProvider(&items);
        Place(root_, outer, {0, 0, 200, 200});
        Rest();
        TapAndType(60);
        // Scroll the field out of its list, and then that list out of the outer one.
        scroller_->ScrollBy(0, 1000);
        Rest();
        outer.ScrollBy(0, 1500);
        Rest();
        ExpectTypingContinues();
        outer.SetProvider(nullptr);
        root_.RemoveComponent(&outer);
    }
}

TEST_F(ListFieldTest, ContainerWithoutIdsTracksFieldByPosition) {
    for (const int remaining : {3, 0}) {
        SCOPED_TRACE(remaining);
        Show(CONTAINER);
        std::ranges::fill(fields_->ids, 0);  // a host without ids returns 0 for each item
        Reload();
        Rest();
        TapAndType(170);
        const auto getPositionOfField = [this] {
            return static_cast<const UIListContainer*>(scroller_)->RemGetPositionForComponent(
                field_, /*container=*/nullptr);
        };
        const size_t position = getPositionOfField();
        Wheel(-30);
        EXPECT_EQ(getPositionOfField(), position);
        fields_->ids.resize(remaining);  // no item is left at the position of the field
        Reload();
        Rest();
        EXPECT_FALSE(field_->IsFocused());
        EXPECT_EQ(field_->GetParent(), nullptr);
    }
}

TEST_F(ListFieldTest, ItemSelectionIsIndependentOfFocus) {
    Show(CONTAINER);
    TapAndType(90);
    ASSERT_TRUE(field_->IsSelected());  // by the tap
    Wheel(-30);
    // The selection moves to another item, but the focus stays.
    static_cast<UIListContainer&>(*scroller_).SetItemChecked(COUNT - 1, /*select=*/true);
    ExpectTypingContinues();
    EXPECT_FALSE(field_->IsSelected());

    // The field is selected again. New data changes neither its selection nor its focus.
    static_cast<UIListContainer&>(*scroller_).SetItemChecked(GetItemPosition(), /*select=*/true);
    InsertFirstAndReload(2);
    Rest();
    EXPECT_TRUE(field_->IsFocused());
    EXPECT_TRUE(field_->IsSelected());
}

TEST_F(ListFieldTest, ShrinkingListKeepsFocusedFieldInView) {
    for (const Kind kind : KINDS) {
        for (const int step : {20, 40, 65, 75, 120}) {
            SCOPED_TRACE(testing::Message() << kind << " by " << step);
            Show(kind);
            TapAndType(170);
            ShrinkList(step);
            Rest();
            EXPECT_TRUE(RectT<int>(0, 0, 200, SHRUNK_HEIGHT).Contains(field_->GetRect()));
        }
        ExpectTypingContinues();
        scroller_->SetHeight(200);
        Rest();
        EXPECT_TRUE(IsCursorInView());
    }
}

TEST_F(ListFieldTest, ShrunkListStillScrollsToAnotherItem) {
    for (const int step : {40, 65, 120}) {
        for (const size_t target : {0, 399}) {
            SCOPED_TRACE(testing::Message() << target << " by " << step);
            Show(CONTAINER);
            auto& list = static_cast<UIListContainer&>(*scroller_);
            list.ScrollToItem(200);
            Rest();
            TapAndType(170);
            ShrinkList(step);
            list.ScrollToItem(target);
            Rest();
            EXPECT_FALSE(IsCursorInView());
        }
    }
}

TEST_F(ListFieldTest, TypingStopsScrollOfOuterView) {
    for (const Kind kind : KINDS) {
        SCOPED_TRACE(kind);
        Show(kind);
        root_.RemoveComponent(scroller_);
        auto& outer = Make<UIScrollView>();
        auto& page = Make<UIDirectionalLayout>();
        page.AddComponent(scroller_, 200, 200);
        page.AddComponent(&Make<UIComponent>(), 200, 2000);
        outer.AddComponent(&page, MATCH_PARENT, MATCH_CONTENT);
        Place(root_, outer, {0, 0, 200, 200});
        Rest();
        TapAndType(90);
        Wheel(-10);
        ASSERT_FALSE(IsCursorInView());
        // The user types while the outer view scrolls away from the field.
        outer.SmoothScrollTo(0, 1500);
        for (int frame = 0; frame < 10; ++frame) {
            Draw();
        }
        ASSERT_GT(outer.GetScrollY(), 0);
        Type('B');
        EXPECT_TRUE(IsCursorInView());
        EXPECT_EQ(outer.GetScrollY(), 0);
        root_.RemoveComponent(&outer);
        scroller_ = nullptr;
    }
}

}  // namespace
}  // namespace KIVO::QOR
