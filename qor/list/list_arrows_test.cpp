// The arrow keys and Tab move the focus through a list with any layout, and out of it at both ends.
#include <chrono>
#include <climits>
#include <functional>
#include <memory>
#include <string>
#include <tuple>

#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/unified_event.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/stick/ui_linear_stick_helper.h"
#include "qor/list/ui_list_component.h"
#include "testing/input_fixture.h"
#include "testing/lane_pattern.h"
#include "testing/list_items.h"

namespace KIVO::QOR {
namespace {

enum ManagerKind { LINEAR, GRID, STAGGERED };
/// Where the next item lies.
enum Direction { DOWN, RIGHT, LEFT };

/// A list of 100 by 100 pixels between two focusable components. Its items are 20 pixels long. A
/// row is the items that lie side by side: one in a linear list, and two in the others.
class ListArrows : public InputFixture,
                   public testing::WithParamInterface<std::tuple<ManagerKind, Direction>> {
protected:
    /// What can have the focus: the item itself, nothing, a button in the item, the item as a text
    /// field, or a text field in the item.
    enum ItemType { FOCUSABLE_ITEM, PLAIN_ITEM, ITEM_WITH_BUTTON, FIELD, ITEM_WITH_FIELD };
    struct Field : ItemView {
        bool isCurrentViewEditable() override { return true; }
    };

    ListArrows() {
        Window().SetTouchMode(false);
        switch (kind_) {
            case LINEAR:
                manager_ = &Make<UIListLinearLayoutManager>();
                break;
            case GRID: {
                auto& grid = Make<UIListGridLayoutManager>();
                grid.SetLaneInfoHelper(&Make<LanePattern>());
                manager_ = &grid;
                break;
            }
            case STAGGERED:
                manager_ = &Make<UIListStaggeredGridLayoutManager>();
                break;
        }
        manager_->SetLayoutOrientation(axis_.IsVertical() ? UILayoutManager::VERTICAL
                                                          : UILayoutManager::HORIZONTAL);
        list_.SetLayoutDirection(direction_ == LEFT ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        list_.SetListCachedPool(&pool_);
        list_.SetListLayoutManager(manager_);
        manager_->SetLaneCount(GetLanes());
        provider_.recordsCalls = false;
        provider_.axis = axis_;
        provider_.makeView = [this](int type) { return MakeItem(type); };
        before_.SetFocusable(UIComponent::FOCUSABLE);
        after_.SetFocusable(UIComponent::FOCUSABLE);
    }

    int GetLanes() const { return kind_ == LINEAR ? 1 : 2; }
    std::unique_ptr<UIComponent> MakeItem(int type) {
        auto item = type == FIELD ? std::make_unique<Field>() : std::make_unique<ItemView>();
        item->SetFocusable(type == FOCUSABLE_ITEM || type == FIELD ? UIComponent::FOCUSABLE : 0u);
        if (type == ITEM_WITH_BUTTON) {
            Add(*item, {5, 5, 10, 10}).SetFocusable(UIComponent::FOCUSABLE);
        } else if (type == ITEM_WITH_FIELD) {
            Add<Field>(*item, {5, 5, 10, 10}).SetFocusable(UIComponent::FOCUSABLE);
        }
        return item;
    }

    void Show(const std::vector<int>& types) {
        provider_.Fill(static_cast<int>(types.size()));
        for (size_t i = 0; i < types.size(); ++i) {
            provider_.items[i].type = types[i];
        }
        list_.SetProvider(&provider_);
        RunUntilIdle();
    }
    /// Shows 60 rows of items of this type, and scrolls to the middle. Five rows are in view then.
    void ShowMiddleOf60Rows(int type) {
        Show(std::vector<int>(60 * GetLanes(), type));
        list_.ScrollToPosition(30 * GetLanes());
        RunUntilIdle();
    }
    void DrawFrames(int count) {
        for (int i = 0; i < count; ++i) {
            Tick(std::chrono::milliseconds(16));
        }
    }
    /// Presses the arrow key that leads to the next or the previous row, and waits until the list
    /// rests. Returns DescribeFocus.
    std::string Press(bool forward) {
        StartPress(forward);
        RunUntilIdle();
        return DescribeFocus();
    }
    void StartPress(bool forward) {
        const int32_t keys[][2] = {{KeyCode::DPAD_UP, KeyCode::DPAD_DOWN},
                                   {KeyCode::DPAD_LEFT, KeyCode::DPAD_RIGHT},
                                   {KeyCode::DPAD_RIGHT, KeyCode::DPAD_LEFT}};
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, keys[direction_][forward]));
    }
    /// Presses Tab. Returns "before", "after" or the id of the item that has the focus then.
    std::string PressTab(bool forward) {
        StartTab(forward);
        RunUntilIdle();
        UIComponent* item = list_.FindContainingChildView(root_.FindFocus());
        return item != nullptr ? std::to_string(IdOf(*item)) : DescribeFocus();
    }
    void StartTab(bool forward) {
        UnifiedEvent::isShiftPressed_ = !forward;
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
        UnifiedEvent::isShiftPressed_ = false;
    }
    /// Returns "before", "after", "none", or the row in which the focused item was at first.
    std::string DescribeFocus() {
        UIComponent* focused = root_.FindFocus();
        if (focused == &before_ || focused == &after_) {
            return focused == &before_ ? "before" : "after";
        }
        UIComponent* item = list_.FindContainingChildView(focused);
        return item != nullptr ? std::to_string(IdOf(*item) / GetLanes()) : "none";
    }
    static int64_t IdOf(const UIComponent& item) {
        return ItemOwner::Of(*UIListComponent::GetChildComponentOwnerIn(&item)).item.id;
    }
    /// Returns the offset that scrolls the list by `length` pixels towards its last item.
    Vector2<int> TowardsEnd(int length) const {
        return axis_.Join(direction_ == LEFT ? -length : length, 0);
    }
    /// Returns whether the whole item with this id is in view.
    bool IsWholeItemInView(int64_t id) {
        for (size_t i = 0; i < list_.GetChildCount(); ++i) {
            const UIComponent& item = *list_.GetChildAt(i);
            if (IdOf(item) == id) {
                return list_.GetContentRect().Contains(item.GetRect());
            }
        }
        return false;
    }

    void SetLength(int length) {
        axis_.IsVertical() ? list_.SetHeight(length) : list_.SetWidth(length);
    }

    /// Returns the frame of a component that begins `start` pixels from where the first item would
    /// begin in a list that fills the window. The window is 200 pixels long.
    static RectT<int> FrameAt(Direction direction, int start, int length) {
        const int mirrored = direction == LEFT ? 200 - start - length : start;
        return direction == DOWN ? RectT<int>(0, start, 100, length)
                                 : RectT<int>(mirrored, 0, length, 100);
    }

    const ManagerKind kind_ = std::get<0>(GetParam());
    const Direction direction_ = std::get<1>(GetParam());
    const LayoutAxis axis_{direction_ == DOWN};
    VectorProvider provider_;
    HoldingPool pool_;
    UIListLayoutManager* manager_ = nullptr;
    UIComponent& before_ = Add(root_, FrameAt(direction_, 10, 20));
    UIListComponent& list_ = Add<UIListComponent>(root_, FrameAt(direction_, 50, 100));
    UIComponent& after_ = Add(root_, FrameAt(direction_, 170, 20));
};
INSTANTIATE_TEST_SUITE_P(All, ListArrows,
                         testing::Combine(testing::Values(LINEAR, GRID, STAGGERED),
                                          testing::Values(DOWN, RIGHT, LEFT)));

TEST_P(ListArrows, HeaderAndFooterAppearBeforeFocusLeavesList) {
    const int lanes = GetLanes();
    // The first and the last row can't have the focus.
    std::vector<int> types(12 * lanes, FOCUSABLE_ITEM);
    std::fill_n(types.begin(), lanes, PLAIN_ITEM);
    std::fill_n(types.rbegin(), lanes, PLAIN_ITEM);
    Show(types);
    ASSERT_TRUE(before_.RequestFocus());
    for (const bool forward : {true, false}) {
        for (int i = 1; i < 11; ++i) {
            ASSERT_EQ(Press(forward), std::to_string(forward ? i : 11 - i));
        }

        // The next key only scrolls the last row into view, and the one after it leaves the list.
        const int lastId = forward ? 11 * lanes : 0;
        EXPECT_FALSE(IsWholeItemInView(lastId));
        EXPECT_EQ(Press(forward), std::to_string(forward ? 10 : 1));
        EXPECT_TRUE(IsWholeItemInView(lastId));
        EXPECT_EQ(Press(forward), forward ? "after" : "before");
    }
}

TEST_P(ListArrows, FocusCrossesItemsThatAreNotFocusable) {
    std::vector<int> types(60 * GetLanes(), PLAIN_ITEM);
    types.front() = types.back() = FOCUSABLE_ITEM;
    Show(types);
    ASSERT_TRUE(before_.RequestFocus());
    for (const bool forward : {true, false}) {
        // Some keys only scroll the list. The path tells where the focus is after each key.
        std::string path = Press(forward);
        for (int i = 0; i < 12 && path.find(forward ? "after" : "before") == path.npos; ++i) {
            path.append(" ").append(Press(forward));
        }
        EXPECT_THAT(path, testing::ContainsRegex(forward ? "^0.* 59.* after" : "^59.* 0.* before"));
    }
}

TEST_P(ListArrows, FocusLeavesButtonInChangedItem) {
    const int lanes = GetLanes();
    Show(std::vector<int>(12 * lanes, ITEM_WITH_BUTTON));
    ASSERT_TRUE(before_.RequestFocus());
    for (const bool forward : {true, false}) {
        for (int i = 0; i < 12; ++i) {
            ASSERT_EQ(Press(forward), std::to_string(forward ? i : 11 - i));
            if (i % 2 == 0) {
                root_.FindFocus()->RequestLayout();  // as with a new text
            } else {
                provider_.Change((forward ? i : 11 - i) * lanes);
            }
            RunUntilIdle();
        }
        EXPECT_EQ(Press(forward), forward ? "after" : "before");
    }
}

TEST_P(ListArrows, FocusLeavesItemWithoutSize) {
    Show(std::vector<int>(20, FOCUSABLE_ITEM));
    ASSERT_TRUE(before_.RequestFocus());
    Press(/*forward=*/true);
    ASSERT_EQ(Press(/*forward=*/true), "1");
    UIComponent& item = *root_.FindFocus();
    axis_.IsVertical() ? item.SetHeight(0) : item.SetWidth(0);
    RunUntilIdle();

    Press(/*forward=*/true);

    EXPECT_FALSE(item.IsFocused());
    EXPECT_TRUE(list_.HasFocus());
}

TEST_P(ListArrows, TabVisitsItemsInOrderAndLeavesList) {
    std::vector<int> types(40, FOCUSABLE_ITEM);
    std::fill_n(types.begin() + 5, 10, ITEM_WITH_BUTTON);
    std::fill_n(types.begin() + 15, 20, PLAIN_ITEM);
    for (const bool reversed : {false, true}) {
        SCOPED_TRACE(reversed);
        manager_->SetReverseLayoutChild(reversed);
        Show(types);
        ASSERT_TRUE(before_.RequestFocus());
        for (const bool forward : {true, false}) {
            for (int i = forward ? 0 : 39; i >= 0 && i < 40; i += forward ? 1 : -1) {
                if (types[i] != PLAIN_ITEM) {
                    ASSERT_EQ(PressTab(forward), std::to_string(i));
                    // Of an item with a button, only the button has to be in view.
                    EXPECT_TRUE(types[i] == ITEM_WITH_BUTTON || IsWholeItemInView(i)) << i;
                }
            }
            EXPECT_EQ(PressTab(forward), forward ? "after" : "before");
        }
    }
}

TEST_P(ListArrows, ListEnteredFromBehindShowsFocusAtOnce) {
    const int id = 40 * GetLanes();
    std::vector<int> types(60 * GetLanes(), PLAIN_ITEM);
    types.front() = types[id] = FOCUSABLE_ITEM;
    Show(types);
    ASSERT_TRUE(after_.RequestFocus());

    StartTab(/*forward=*/false);
    DrawFrames(1);

    // The list does not jump to its end and scroll back from there.
    EXPECT_TRUE(IsWholeItemInView(id));
    EXPECT_EQ(DescribeFocus(), "40");
}

TEST_P(ListArrows, FocusMovesToButtonInNewItem) {
    const int lanes = GetLanes();
    // All items are focusable. In every other row, they have a button that gets the focus instead.
    provider_.makeView = [this](int type) {
        std::unique_ptr<UIComponent> item = MakeItem(type);
        item->SetFocusable(UIComponent::FOCUSABLE);
        return item;
    };
    for (const int size : {20, 60, 150}) {
        SCOPED_TRACE(size);
        provider_.itemSize = size;
        std::vector<int> types(20 * lanes);
        for (int i = 0; i < 20 * lanes; ++i) {
            types[i] = i / lanes % 2 == 0 ? FOCUSABLE_ITEM : ITEM_WITH_BUTTON;
        }
        Show(types);
        ASSERT_TRUE(before_.RequestFocus());
        for (const bool forward : {true, false}) {
            for (int i = 0; i < 20; ++i) {
                list_.RequestLayout();  // drops the components of items that are out of view
                RunUntilIdle();
                const int row = forward ? i : 19 - i;
                ASSERT_EQ(Press(forward), std::to_string(row));
                ASSERT_EQ(root_.FindFocus()->GetParent() == &list_, row % 2 == 0) << row;
            }
            EXPECT_EQ(Press(forward), forward ? "after" : "before");
        }
    }
}

TEST_P(ListArrows, FocusedItemStaysVisibleWhenRowsAreInserted) {
    provider_.SetHasUniqueIdentifier(true);
    const int lanes = GetLanes();
    for (const int type : {FOCUSABLE_ITEM, FIELD}) {
        for (const int insertedRows : {1, 3, 30}) {
            SCOPED_TRACE(testing::Message() << type << " " << insertedRows);
            Show(std::vector<int>(20 * lanes, type));
            ASSERT_TRUE(before_.RequestFocus());
            for (int i = 0; i < 5; ++i) {
                ASSERT_EQ(Press(/*forward=*/true), std::to_string(i));
            }
            const int64_t id = IdOf(*root_.FindFocus());

            for (int i = 0; i < insertedRows * lanes; ++i) {  // after the first row
                provider_.items.insert(provider_.items.begin() + lanes, {1000 + i, 20});
            }
            provider_.NotifyDataChanged();
            RunUntilIdle();

            EXPECT_EQ(DescribeFocus(), "4");
            EXPECT_TRUE(IsWholeItemInView(id));
            EXPECT_EQ(Press(/*forward=*/true), "5");
        }
    }
}

TEST_P(ListArrows, LayoutsKeepItemToWhichListScrolls) {
    for (const int type : {FOCUSABLE_ITEM, FIELD, ITEM_WITH_FIELD}) {
        for (const bool forward : {true, false}) {
            for (const bool rowsGrow : {false, true}) {
                SCOPED_TRACE(testing::Message() << type << forward << rowsGrow);
                ShowMiddleOf60Rows(type);
                std::vector<UIComponent*> focusable;
                list_.GetFocusableList(focusable, /*current=*/nullptr);
                ASSERT_TRUE(focusable.front()->RequestFocus());
                for (int i = 0; i < 5; ++i) {
                    Press(forward);  // at last, to the outermost row in view
                }
                StartPress(forward);
                UIComponent& focused = *root_.FindFocus();
                UIComponent& item = *list_.FindContainingChildView(&focused);
                const Vector2<int> place(item.GetLeft(), item.GetTop());
                ASSERT_FALSE(list_.GetContentRect().Overlaps(item.GetRect()));

                list_.RequestLayout();  // as a field does that takes the focus
                for (size_t i = 0; rowsGrow && i < list_.GetChildCount(); ++i) {
                    UIComponent& each = *list_.GetChildAt(i);
                    if (&each != &item) {
                        axis_.IsVertical() ? each.SetHeight(60) : each.SetWidth(60);
                    }
                }
                root_.TraverseHierarchy();

                // The list does not jump, but scrolls on.
                EXPECT_TRUE(rowsGrow || Vector2<int>(item.GetLeft(), item.GetTop()) == place);
                RunUntilIdle();
                EXPECT_EQ(root_.FindFocus(), &focused);
                EXPECT_TRUE(IsWholeItemInView(IdOf(item)));
            }
        }
    }
}

TEST_P(ListArrows, VisibleFieldThatIsLargerAcrossListMovesNothing) {
    ShowMiddleOf60Rows(ITEM_WITH_FIELD);
    const Vector2<int> cut = TowardsEnd(3);  // cuts off the first row, but not its field
    list_.ScrollBy(cut.x, cut.y);
    RunUntilIdle();
    std::vector<UIComponent*> fields;
    list_.GetFocusableList(fields, /*current=*/nullptr);
    UIComponent& field = *fields.front();
    axis_.IsVertical() ? field.SetWidth(150) : field.SetHeight(150);
    RunUntilIdle();
    const UIComponent& item = *list_.FindContainingChildView(&field);
    const RectT<int> place = item.GetRect();
    ASSERT_FALSE(list_.GetContentRect().Contains(place));

    ASSERT_TRUE(field.RequestFocus());
    RunUntilIdle();

    EXPECT_EQ(item.GetRect(), place);
}

TEST_P(ListArrows, ListThatSnapsDoesNotScrollTooFarToField) {
    UILinearStickHelper helper;
    SetLength(90);  // four rows and a half, so an aligned list cuts off the outermost ones
    helper.BoundToListContainer(&list_);
    ShowMiddleOf60Rows(ITEM_WITH_FIELD);
    std::vector<UIComponent*> fields;
    list_.GetFocusableList(fields, /*current=*/nullptr);
    ASSERT_TRUE(fields.front()->RequestFocus());
    for (int presses = 0; presses < 8; ++presses) {
        StartPress(/*forward=*/true);
        int last = INT_MIN;
        UIComponent& focused = *root_.FindFocus();
        for (int frame = 0; frame < 100; ++frame) {
            DrawFrames(1);
            const RectT<int> place = focused.GetRectOnScreen();
            const int start = axis_.Of(direction_ == LEFT ? -place.x : place.x, place.y);
            ASSERT_TRUE(last == INT_MIN || start <= last) << presses << " " << frame;
            last = start;
        }
    }
}

/// A key moves the focus to another row. While the list scrolls there, the data change.
class ListArrowsWhileDataChange : public ListArrows {
protected:
    /// Presses the key, and changes the data after some frames. Expects that the focus stays on the
    /// item to which the key has led, and that this item comes into view.
    void ExpectKeyToReachItem(int type, bool forward, int framesBeforeChange,
                              const std::function<void()>& change) {
        SCOPED_TRACE(testing::Message() << "type " << type << (forward ? ", forward" : ", back")
                                        << ", after frames: " << framesBeforeChange);
        ShowMiddleOf60Rows(type);
        // The focus begins in the first or last of the five visible rows, so that the key scrolls
        // the list.
        const int row = forward ? 4 : 0;
        ASSERT_TRUE(list_.GetChildAt(row * GetLanes())->RequestFocus());
        RunUntilIdle();
        const int focusedRow = static_cast<int>(IdOf(*root_.FindFocus())) / GetLanes();
        const std::string nextRow = std::to_string(focusedRow + (forward ? 1 : -1));
        StartPress(forward);
        DrawFrames(framesBeforeChange);
        ASSERT_EQ(DescribeFocus(), nextRow);
        const int64_t id = IdOf(*root_.FindFocus());

        change();
        provider_.NotifyDataChanged();
        RunUntilIdle();

        EXPECT_EQ(DescribeFocus(), nextRow);
        EXPECT_TRUE(IsWholeItemInView(id));
    }
    /// Does so with both kinds of items, both keys, several moments and each number of rows.
    /// `change` inserts or removes that many rows.
    void ExpectKeysToReachItems(const std::vector<int>& rowCounts,
                                const std::function<void(int type, int rows)>& change) {
        provider_.SetHasUniqueIdentifier(true);
        for (const int type : {FOCUSABLE_ITEM, FIELD}) {
            for (const bool forward : {true, false}) {
                for (const int frames : {0, 1, 3, 6}) {
                    for (const int rows : rowCounts) {
                        SCOPED_TRACE(testing::Message() << "changed rows: " << rows);
                        ExpectKeyToReachItem(type, forward, frames, [&] { change(type, rows); });
                    }
                }
            }
        }
    }
};
INSTANTIATE_TEST_SUITE_P(All, ListArrowsWhileDataChange,
                         testing::Combine(testing::Values(LINEAR, GRID, STAGGERED),
                                          testing::Values(DOWN, RIGHT, LEFT)));

TEST_P(ListArrowsWhileDataChange, KeyReachesItemWhenRowsAreInsertedAtStart) {
    ExpectKeysToReachItems({1, 3, 30}, [this](int type, int rows) {
        for (int i = 0; i < rows * GetLanes(); ++i) {
            provider_.items.insert(provider_.items.begin(), {1000 + i, 20, type});
        }
    });
}

TEST_P(ListArrowsWhileDataChange, KeyReachesItemWhenFirstRowsAreRemoved) {
    ExpectKeysToReachItems({1, 3}, [this](int /*type*/, int rows) {
        const auto first = provider_.items.begin();
        provider_.items.erase(first, first + rows * GetLanes());
    });
}

TEST_P(ListArrows, TabReturnsToTextThatNewDataReplace) {
    // Without unique ids, no text has the focus after new data. Keys go on from where it was, even
    // if the list was only about to scroll there.
    for (const bool forward : {true, false}) {
        for (const int rows : {1, 3}) {
            SCOPED_TRACE(testing::Message() << (forward ? "forward " : "back ") << rows);
            ShowMiddleOf60Rows(FIELD);
            ASSERT_TRUE(list_.GetChildAt((forward ? 4 : 0) * GetLanes())->RequestFocus());
            RunUntilIdle();
            for (int i = 0; i < rows; ++i) {
                StartPress(forward);
            }
            const int64_t id = IdOf(*root_.FindFocus());

            provider_.NotifyDataChanged();
            RunUntilIdle();

            EXPECT_EQ(PressTab(/*forward=*/true), std::to_string(id));
        }
    }
}

TEST_P(ListArrows, FocusSurvivesRowsInsertedAtStart) {
    provider_.SetHasUniqueIdentifier(true);
    Show(std::vector<int>(20 * GetLanes(), FOCUSABLE_ITEM));
    ASSERT_TRUE(before_.RequestFocus());
    for (int i = 0; i < 3; ++i) {
        ASSERT_EQ(Press(/*forward=*/true), std::to_string(i));
    }
    for (int i = 0; i < 12; ++i) {
        for (int lane = 0; lane < GetLanes(); ++lane) {
            provider_.items.insert(provider_.items.begin(), {1000 + i * GetLanes() + lane, 15});
        }
        provider_.NotifyDataChanged();
        RunUntilIdle();
        ASSERT_EQ(DescribeFocus(), "2") << i;
    }
}

TEST_P(ListArrows, ListScrollsAwayFromFocusWhileDataChange) {
    // New data must not bring back a focused item from which the list is scrolled away.
    provider_.SetHasUniqueIdentifier(true);
    for (const int type : {FOCUSABLE_ITEM, ITEM_WITH_BUTTON, FIELD}) {
        for (int row = 0; row < 4; ++row) {
            SCOPED_TRACE(testing::Message() << type << " " << row);
            ShowMiddleOf60Rows(type);
            UIComponent& item = *list_.GetChildAt(row * GetLanes());
            const int64_t id = IdOf(item);
            ASSERT_TRUE(
                (type != ITEM_WITH_BUTTON ? item : *static_cast<ItemView&>(item).GetChildAt(0))
                    .RequestFocus());

            // Between the scrolls, all items change their length.
            for (int i = 0; i < 30; ++i) {
                const Vector2<int> offset = TowardsEnd(15);
                list_.ScrollBy(offset.x, offset.y);
                for (ListItem& each : provider_.items) {
                    each.size = i % 2 == 0 ? 34 : 20;
                }
                provider_.NotifyDataChanged();
                RunUntilIdle();
            }

            EXPECT_FALSE(IsWholeItemInView(id));
        }
    }
}

TEST_P(ListArrows, SmoothScrollAwayFromFocusContinuesWhenDataChange) {
    provider_.SetHasUniqueIdentifier(true);
    for (const int type : {FOCUSABLE_ITEM, FIELD}) {
        for (const int framesBeforeChange : {0, 1, 3, 6}) {
            for (const int row : {0, 2, 4}) {
                SCOPED_TRACE(testing::Message() << type << " " << framesBeforeChange << " " << row);
                ShowMiddleOf60Rows(type);
                UIComponent& item = *list_.GetChildAt(row * GetLanes());
                const int64_t id = IdOf(item);
                ASSERT_TRUE(item.RequestFocus());
                RunUntilIdle();

                // 95 pixels bring even the last visible row partly out of view.
                const Vector2<int> offset = TowardsEnd(95);
                list_.SmoothScrollBy(offset.x, offset.y);
                DrawFrames(framesBeforeChange);
                provider_.items.erase(provider_.items.begin(),
                                      provider_.items.begin() + GetLanes());
                provider_.NotifyDataChanged();
                RunUntilIdle();

                EXPECT_FALSE(IsWholeItemInView(id));
            }
        }
    }
}

TEST_P(ListArrows, SmoothScrollPastFocusReachesPositionWhenDataChange) {
    provider_.SetHasUniqueIdentifier(true);
    const int lanes = GetLanes();
    for (const int type : {FOCUSABLE_ITEM, FIELD}) {
        for (const int framesBeforeChange : {0, 1, 2, 3, 6}) {
            for (const int rowsBack : {1, 2}) {
                SCOPED_TRACE(testing::Message()
                             << type << " " << framesBeforeChange << " " << rowsBack);
                ShowMiddleOf60Rows(type);
                ASSERT_TRUE(list_.GetChildAt(0)->RequestFocus());
                // Scroll the focused row out of view, but for one pixel.
                const Vector2<int> almostOneRow = TowardsEnd(19);
                list_.ScrollBy(almostOneRow.x, almostOneRow.y);
                RunUntilIdle();

                const int target = static_cast<int>(IdOf(*root_.FindFocus())) - rowsBack * lanes;
                list_.SmoothScrollToPosition(target);
                DrawFrames(framesBeforeChange);
                for (int i = 0; i < lanes; ++i) {
                    provider_.items.insert(provider_.items.begin(), {1000 + i, 20, type});
                }
                provider_.NotifyDataChanged();
                RunUntilIdle();

                // The target is a position. After the change, another item is there.
                EXPECT_TRUE(IsWholeItemInView(provider_.items[target].id));
            }
        }
    }
}

TEST_P(ListArrows, FocusSurvivesItemsInsertedBeforeFocusedItem) {
    for (int row = 0; row < 8; ++row) {
        SCOPED_TRACE(row);
        Show(std::vector<int>(20 * GetLanes(), FOCUSABLE_ITEM));
        ASSERT_TRUE(before_.RequestFocus());
        for (int i = 0; i <= row; ++i) {
            Press(/*forward=*/true);
        }
        const int64_t id = IdOf(*root_.FindFocus());

        for (int i = 0; i < 20; ++i) {
            provider_.itemSize = 12 + i % 3 * 5;  // the new items have different lengths
            provider_.Insert(static_cast<int>(
                std::ranges::find(provider_.items, id, &ListItem::id) - provider_.items.begin()));
            RunUntilIdle();
            UIComponent* item = list_.FindContainingChildView(root_.FindFocus());
            ASSERT_NE(item, nullptr) << i;
            ASSERT_EQ(IdOf(*item), id) << i;
        }
    }
}

TEST_P(ListArrows, FocusedItemStaysVisibleWhileListShrinks) {
    for (const bool reversed : {false, true}) {
        manager_->SetReverseLayoutChild(reversed);
        for (const int step : {3, 20, 60}) {
            for (int row = 0; row < 8; ++row) {
                SCOPED_TRACE(testing::Message() << reversed << " " << step << " " << row);
                SetLength(100);
                Show(std::vector<int>(20 * GetLanes(), FOCUSABLE_ITEM));
                // The first item of a reversed list is at its end.
                ASSERT_TRUE((reversed ? after_ : before_).RequestFocus());
                for (int i = 0; i <= row; ++i) {
                    Press(!reversed);
                }
                const std::string focused = DescribeFocus();
                const int64_t id = IdOf(*root_.FindFocus());

                for (int length = 100; length > 40;) {
                    length -= step;
                    SetLength(length);
                    RunUntilIdle();
                    ASSERT_EQ(DescribeFocus(), focused) << length;
                    ASSERT_TRUE(IsWholeItemInView(id)) << length;
                }
            }
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
