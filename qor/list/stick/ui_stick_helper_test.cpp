#include <algorithm>
#include <array>
#include <climits>
#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <tuple>

#include "gmock/gmock.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/gesture/gesture_info.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/list/scroll/ui_decelerate_smooth_scroller.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/stick/ui_pager_stick_helper.h"
#include "testing/capture_log.h"
#include "testing/lane_pattern.h"
#include "testing/list_fixture.h"
#include "testing/mouse_wheel.h"

namespace KIVO::QOR {
namespace {

using std::chrono::milliseconds;
using testing::HasSubstr;
using ScrollState = UIComponent::ScrollState;

/// Predicts that a fling covers as many pixels as its velocity.
struct ExactHelper : UILinearStickHelper {
    void CalculateScrollDistance(int x, int y, Vector2<int>* out) override { *out = {x, y}; }
};

/// Unless a test sets other sizes, the list is 100 pixels long and its items 20. So at first item 2
/// is in the centre, and begins at 40. ShownItems tells where each item begins: "2@40".
class StickTest : public ListFixture {
protected:
    Vector2<int> Along(int value) const { return provider_.axis.Join(value, 0); }

    /// Lets keys move the focus from item to item.
    void UseKeys() {
        Window().SetTouchMode(false);
        provider_.onBind = [](ItemOwner& owner, int) {
            owner.view->SetFocusable(UIComponent::FOCUSABLE);
        };
    }

    /// Moves the finger by steps of one pixel, each after `pause`, and does not lift it. A positive
    /// offset scrolls towards the right or the bottom.
    void Drag(int offset, milliseconds pause = {}) {
        drag_.startPoint = {500, 500};
        list_.HandleScrollDown(drag_);
        list_.HandleScrollStart(drag_);
        for (int step = 1; step <= std::abs(offset); ++step) {
            Advance(pause);
            drag_.updatePoint = provider_.axis.Join<double>(500 + (offset > 0 ? -step : step), 500);
            list_.HandleScrollUpdate(drag_);
        }
    }
    void Release() { list_.HandleScrollEnd(drag_); }
    /// Does not advance the clock during the drag, so that no fling follows.
    void DragAndSettle(int offset) {
        Drag(offset);
        Release();
        Settle();
    }
    void FlingAndSettle(int velocity) {
        list_.Fling(Along(velocity).x, Along(velocity).y);
        Settle();
    }
    void Settle() {
        RunUntilIdle();
        EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
    }

    /// Returns the id of the item that begins at `start` pixels along the list; -1 for none.
    int64_t ItemAt(int start) const {
        for (const ItemOwner* owner : OwnersIn(list_)) {
            if (provider_.axis.Of(owner->view->GetLeft(), owner->view->GetTop()) == start) {
                return owner->item.id;
            }
        }
        return -1;
    }
    /// Returns where a centred item of 20 pixels begins in a list of this length.
    static int CentredStart(int listLength) { return (listLength - 20) / 2; }
    /// Returns the id of the item at the centre of a list of 100 pixels; -1 for none.
    int64_t CentredItem() const { return ItemAt((100 - provider_.itemSize) / 2); }

    DragInfo drag_;
};

// All helpers. ------------------------------------------------------------------------------------

struct Kind {
    const char* name;
    HostOwned<UIStickHelper> (*make)();
    int fastFlingItems;  // the number of items by which a fast fling moves the list
};
template <typename Helper>
HostOwned<UIStickHelper> New() {
    return MakeHostOwned<Helper>();
}
constexpr Kind LINEAR{"Linear", New<UILinearStickHelper>, 10};
constexpr Kind PAGER{"Pager", New<UIPagerStickHelper>, 1};
constexpr Kind DECELERATE{"Decelerate", New<UIDecelerateStickHelper>, 10};

class EveryStickTest : public StickTest, public testing::WithParamInterface<Kind> {
protected:
    HostOwned<UIStickHelper> helper_ = GetParam().make();
};
INSTANTIATE_TEST_SUITE_P(, EveryStickTest, testing::Values(LINEAR, PAGER, DECELERATE),
                         [](const auto& test) { return test.param.name; });

TEST_P(EveryStickTest, BindingAlignsNearestItemOnce) {
    Show(50);
    list_.ScrollBy(0, 33);  // now the centre of the list lies in item 4
    helper_->BoundToListContainer(&list_);
    Settle();
    EXPECT_EQ(CentredItem(), 4);

    // Binding the same list again aligns nothing.
    list_.ScrollBy(0, 5);
    helper_->BoundToListContainer(&list_);
    Settle();
    EXPECT_EQ(ItemAt(35), 4);
}

TEST_P(EveryStickTest, SlowDragEndsOnNearestItem) {
    Show(50);
    helper_->BoundToListContainer(&list_);
    ASSERT_EQ(CentredItem(), 2);
    DragAndSettle(29);
    EXPECT_EQ(CentredItem(), 3);
    DragAndSettle(31);
    EXPECT_EQ(CentredItem(), 5);
    DragAndSettle(-10);  // items 4 and 5 are equally near: the first of them is aligned
    EXPECT_EQ(CentredItem(), 4);
}

TEST_P(EveryStickTest, FlingEndsOnItemInEveryLayout) {
    provider_.Fill(100);
    helper_->BoundToListContainer(&list_);
    for (const bool horizontal : {false, true}) {
        for (const auto& [reversed, rtl] :
             {std::pair{false, false}, {true, false}, {false, true}, {true, true}}) {
            SCOPED_TRACE(testing::Message() << horizontal << reversed << rtl);
            list_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
            const bool backwards = reversed != (horizontal && rtl);
            if (horizontal) {
                MakeHorizontal();
            }
            manager_.SetReverseLayoutChild(reversed);
            Show();
            provider_.NotifyDataChanged();
            // A centred item of 20 pixels begins at 40.
            manager_.ScrollToPositionWithOffset(50, 40);
            Settle();
            ASSERT_EQ(CentredItem(), 50);

            // If an item were exactly at the centre, the pager would fling to that item itself. So
            // each fling begins a little further.
            Drag(3);
            FlingAndSettle(7000);
            EXPECT_EQ(CentredItem(), 50 + GetParam().fastFlingItems * (backwards ? -1 : 1));
            Drag(-3);
            FlingAndSettle(-7000);
            EXPECT_EQ(CentredItem(), 50);
        }
    }
}

TEST_P(EveryStickTest, GridRestsOnRow) {
    UIListGridLayoutManager grid;
    struct : UILaneInfoHelper {
        int GetLaneSize(int) override { return 1; }
    } lanes;
    list_.SetListLayoutManager(&grid);
    grid.SetLaneInfoHelper(&lanes);
    grid.SetLaneCount(3);
    Show(300);
    helper_->BoundToListContainer(&list_);

    // The centre of the list comes to 50 + 129, near that of row 8. Item 24 is the first in it.
    DragAndSettle(129);
    EXPECT_EQ(CentredItem(), 24) << ShownItems();

    for (const int velocity : {7000, -7000}) {
        const int64_t from = CentredItem();
        Drag(velocity > 0 ? 3 : -3);
        FlingAndSettle(velocity);
        ASSERT_NE(CentredItem(), -1) << ShownItems();
        EXPECT_GT((CentredItem() - from) * velocity, 0) << ShownItems();
    }
}

TEST_P(EveryStickTest, FlingByFingerEndsOnItem) {
    Show(50);
    helper_->BoundToListContainer(&list_);
    touch_.Down({50, 95});
    for (const float y : {72, 49, 26, 3}) {
        Advance(milliseconds(10));
        touch_.Move({50, y});
    }
    const int positionAtRelease =
        manager_.GetLayoutPosition(helper_->FindStickComponent(&manager_));
    touch_.Up();
    EXPECT_TRUE(manager_.IsSmoothScrolling());
    const int start = list_.GetScrollY();
    Tick();
    EXPECT_GT(list_.GetScrollY(), start + 5) << "the list halts when the finger lets go";
    Settle();
    // If the item nearest to the centre lies ahead, the pager only flings to that one.
    EXPECT_GE(CentredItem(), positionAtRelease + GetParam().fastFlingItems - 1);
}

TEST_P(EveryStickTest, FlingToNextPageBeginsNoFasterThanItGoesOn) {
    provider_.itemSize = 100;  // as long as the list, so the next item is not laid out yet
    Show(10);
    helper_->BoundToListContainer(&list_);
    for (int velocity = 300; velocity <= 1500; velocity += 300) {
        const int start = list_.GetScrollY();
        list_.Fling(0, velocity);
        Tick();
        const int afterFirstStep = list_.GetScrollY();
        Tick();
        EXPECT_LE(afterFirstStep - start, list_.GetScrollY() - afterFirstStep + 4) << velocity;
        Settle();
    }
}

TEST_P(EveryStickTest, FlingEndsOnSameItemIfListenerInsertsOthersBeforeIt) {
    Show(50);
    helper_->BoundToListContainer(&list_);
    const auto getItemAfterFling = [this](int inserted) {
        list_.ScrollToPosition(0);
        Settle();
        Drag(3);
        list_.SetOnScrollChangeCallback([this, inserted](auto&&...) {
            list_.SetOnScrollChangeCallback(nullptr);
            provider_.Insert(0, inserted);
        });
        FlingAndSettle(400);
        return CentredItem();
    };
    const int64_t item = getItemAfterFling(0);
    EXPECT_EQ(getItemAfterFling(3), item) << ShownItems();
}

TEST_P(EveryStickTest, ListenerReplacesFlingByAnother) {
    Show(100);
    helper_->BoundToListContainer(&list_);
    list_.ScrollToPosition(50);
    Settle();
    const int64_t item = CentredItem();
    Drag(3);
    list_.SetOnScrollStateCallback([this](UIComponent*, ScrollState state) {
        if (state == ScrollState::SETTLING) {
            list_.SetOnScrollStateCallback(nullptr);
            list_.Fling(0, -2000);
        }
    });
    FlingAndSettle(7000);
    EXPECT_NE(CentredItem(), -1) << ShownItems();
    EXPECT_LE(CentredItem(), item);
}

TEST_P(EveryStickTest, ListenerFlingsOnWhenDraggedListComesToRest) {
    Show(100);
    helper_->BoundToListContainer(&list_);
    ASSERT_EQ(CentredItem(), 2);
    list_.SetOnScrollStateCallback([this](UIComponent*, ScrollState state) {
        if (state == ScrollState::IDLE) {
            list_.SetOnScrollStateCallback(nullptr);
            list_.Fling(0, 7000);
        }
    });
    DragAndSettle(3);
    EXPECT_EQ(CentredItem(), 2 + GetParam().fastFlingItems) << ShownItems();
}

TEST_P(EveryStickTest, ListenerThatRemovesAllItemsOfFlungListLeavesItIdle) {
    Show(50);
    helper_->BoundToListContainer(&list_);
    Drag(3);
    list_.SetOnScrollStateCallback([this](UIComponent*, ScrollState state) {
        if (state == ScrollState::SETTLING) {
            provider_.Remove(0, 50);
        }
    });
    FlingAndSettle(400);
    EXPECT_FALSE(manager_.IsSmoothScrolling());
}

TEST_P(EveryStickTest, FlingToItemInPlaceLeavesListIdle) {
    Show(50);
    helper_->BoundToListContainer(&list_);
    for (const bool isDragged : {false, true}) {
        Drag(isDragged ? 20 : 0);  // the next item is in the centre then
        FlingAndSettle(60);
        EXPECT_FALSE(manager_.IsSmoothScrolling());
        EXPECT_NE(CentredItem(), -1);
    }
}

TEST_P(EveryStickTest, JumpDuringDragLeavesListIdle) {
    Show(50);
    helper_->BoundToListContainer(&list_);
    Drag(7);
    list_.ScrollToPosition(30);
    Settle();
    EXPECT_EQ(CentredItem(), 30);
}

TEST_P(EveryStickTest, AlignedItemStaysAlignedWhenSizesChange) {
    provider_.Fill(50);
    helper_->BoundToListContainer(&list_);
    const auto setItemSize = [&](int size) {
        provider_.itemSize = size;
        for (ListItem& item : provider_.items) {
            item.size = size;
        }
        provider_.NotifyDataChanged();
        Draw();
    };
    for (const auto& [horizontal, rtl] : {std::pair{false, false}, {true, false}, {true, true}}) {
        SCOPED_TRACE(testing::Message() << horizontal << rtl);
        list_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        if (horizontal) {
            MakeHorizontal();
        }
        Show();
        setItemSize(20);
        list_.ScrollToPosition(25);
        Settle();
        const int64_t item = CentredItem();
        ASSERT_NE(item, -1) << ShownItems();
        for (const int size : {60, 20, 170, 100}) {
            horizontal ? list_.SetWidth(size) : list_.SetHeight(size);
            Draw();
            EXPECT_EQ(ItemAt(CentredStart(size)), item) << size << ": " << ShownItems();
        }
        setItemSize(36);
        EXPECT_EQ(CentredItem(), item) << ShownItems();
        EXPECT_LT(RunUntilIdle(), 100) << "the alignment asks for too many frames";
    }
}

TEST_P(EveryStickTest, AlignedItemStaysAlignedAfterInvalidJump) {
    Show(50);
    helper_->BoundToListContainer(&list_);
    list_.ScrollToPosition(25);
    Settle();
    for (const int position : {-2, 500}) {
        list_.ScrollToPosition(position);
        Settle();
        for (const int height : {70, 100}) {
            list_.SetHeight(height);
            Settle();
            EXPECT_EQ(ItemAt(CentredStart(height)), 25) << position << ": " << ShownItems();
        }
    }
}

TEST_P(EveryStickTest, AlignedItemStaysAlignedWhenListReturnsResized) {
    Show(50);
    list_.ScrollBy(0, 400);
    helper_->BoundToListContainer(&list_);
    Settle();
    ASSERT_EQ(CentredItem(), 22);
    for (const int height : {70, 100}) {
        root_.RemoveComponent(&list_);
        list_.SetHeight(height);
        Tick();
        root_.AddComponent(&list_);
        Settle();
        EXPECT_EQ(ItemAt(CentredStart(height)), 22) << ShownItems();
    }
}

TEST_P(EveryStickTest, StaggeredGridAlignsItemAfterJumpsAndLayouts) {
    UIListStaggeredGridLayoutManager staggered;
    list_.SetListLayoutManager(&staggered);
    staggered.SetLaneCount(2);
    provider_.Fill(200);
    for (ListItem& item : provider_.items) {
        item.size = 20 + 10 * static_cast<int>(item.id % 3);
    }
    Show();
    helper_->BoundToListContainer(&list_);
    for (const int position : {100, 101, 103, 30}) {
        list_.ScrollToPosition(position);
        for (const int height : {100, 70, 100}) {
            list_.SetHeight(height);
            Settle();
            const UIComponent& item = View(position);
            EXPECT_EQ(item.GetTop() + item.GetHeight() / 2, height / 2) << position << ShownItems();
        }
    }
}

TEST_F(StickTest, ItemStoppedByListEndIsAlignedWhenListShrinks) {
    provider_.itemSize = 30;
    Show(20);
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_START);
    helper.BoundToListContainer(&list_);
    FlingAndSettle(7000);
    FlingAndSettle(7000);
    // At its end, the list shows the last three items, 90 of its 100 pixels. So item 17 can't reach
    // the start.
    ASSERT_EQ(ItemAt(10), 17) << ShownItems();
    list_.SetHeight(70);
    Settle();
    EXPECT_EQ(ItemAt(0), 17) << ShownItems();
}

TEST_F(StickTest, ItemAtEdgeStaysThereWhenListIsResized) {
    Show(50);
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    for (const bool reversed : {false, true}) {
        manager_.SetReverseLayoutChild(reversed);
        for (const StickType type : {STICK_TYPE_START, STICK_TYPE_END}) {
            SCOPED_TRACE(testing::Message() << reversed << type);
            helper.SetStickType(type);
            list_.ScrollToPosition(25);
            for (const int height : {100, 70, 100}) {
                list_.SetHeight(height);
                Settle();
                EXPECT_EQ(ItemAt(type == STICK_TYPE_START ? 0 : height - 20), 25) << ShownItems();
            }
        }
    }
}

TEST_F(StickTest, AlignedItemStaysAlignedThroughAnimatedChanges) {
    UIDefaultItemAnimation animation;
    Show(60);
    list_.SetItemAnimation(&animation);
    UIPagerStickHelper helper;
    helper.BoundToListContainer(&list_);
    for (const auto& [item, place] : {std::pair{30, 40}, {1, 20}}) {  // 1 can't reach the centre
        SCOPED_TRACE(item);
        list_.ScrollToPosition(item);
        Settle();
        provider_.Change(item);
        Settle();
        for (const int height : {100, 70, 100}) {
            list_.SetHeight(height);
            list_.RequestLayout();
            Settle();
            EXPECT_EQ(View(item).GetTop(), std::min(place, CentredStart(height))) << ShownItems();
        }
    }
    list_.SetItemAnimation(nullptr);
}

TEST_F(StickTest, AlignedGridRowStaysWhileOtherRowHasFocus) {
    UIListGridLayoutManager grid;
    LanePattern lanes;
    UIDefaultItemAnimation animation;
    UseKeys();
    list_.SetListLayoutManager(&grid);
    grid.SetLaneInfoHelper(&lanes);
    grid.SetLaneCount(3);
    provider_.Fill(60);
    for (ListItem& item : provider_.items) {
        item.size = 12 + 7 * static_cast<int>(item.id % 4);
    }
    Show();
    list_.SetItemAnimation(&animation);
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_START);
    helper.BoundToListContainer(&list_);
    list_.ScrollToPosition(9);
    Settle();
    // The row of item 9 is aligned at the start. Item 12 is in a later row.
    ASSERT_TRUE(View(12).RequestFocus());
    for (int i = 0; i < 3; ++i) {
        provider_.Insert(10);
        Settle();
        EXPECT_EQ(View(9).GetTop(), 0) << ShownItems();
    }
    list_.SetItemAnimation(nullptr);
    list_.SetListLayoutManager(&manager_);
}

TEST_F(StickTest, ListAtItsStartIsAlignedWhenFirstItemMovesAway) {
    provider_.itemSize = 29;
    UseKeys();
    Show(25);
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_END);
    helper.BoundToListContainer(&list_);
    Settle();
    View(0).RequestFocus();
    provider_.Move(0, 6);
    Settle();
    EXPECT_NE(ItemAt(100 - 29), -1) << ShownItems();  // some item ends at the end of the list
}

TEST_P(EveryStickTest, JumpAlignsItsItem) {
    provider_.itemSize = 40;
    helper_->BoundToListContainer(&list_);
    list_.ScrollToPosition(7);
    Show(50);
    EXPECT_EQ(CentredItem(), 7) << ShownItems();
    for (const int position : {20, 21, 23, 22, 5}) {
        list_.ScrollToPosition(position);
        Draw();
        EXPECT_EQ(CentredItem(), position) << ShownItems();
    }
}

TEST_P(EveryStickTest, SmoothScrollAlignsItsItem) {
    for (const int size : {20, 40, 50, 80, 100}) {
        provider_.itemSize = size;
        Show(50);
        helper_->BoundToListContainer(&list_);
        list_.ScrollToPosition(7);
        Settle();
        ASSERT_EQ(CentredItem(), 7) << ShownItems();
        for (const int position : {8, 7, 9, 30, 29, 5}) {
            list_.SmoothScrollToPosition(position);
            Settle();
            EXPECT_EQ(CentredItem(), position) << size << ": " << ShownItems();
        }
    }
}

TEST_P(EveryStickTest, SlowWheelStepsAddUpUnlessJumpIntervenes) {
    provider_.itemSize = 40;
    Show(50);
    helper_->BoundToListContainer(&list_);
    // A quarter of a notch is less than half an item, so the list snaps back. The next step goes on
    // from where this one had led.
    const auto turnWheel = [&] {
        list_.GetSceneRoot()->DispatchMouseEvent(WheelAt({50, 50}, -0.25f));
        for (int frame = 0; frame < 25; ++frame) {
            Tick(milliseconds(16));
            FinishDrawing();
        }
    };
    // Turns the wheel twice. Returns by how many items the second turn moves the list.
    const auto turnTwice = [&](bool jumpsBetween) {
        list_.ScrollToPosition(20);
        Settle();
        Advance(std::chrono::seconds(1));
        turnWheel();
        if (jumpsBetween) {
            list_.ScrollToPosition(30);
            Settle();
        }
        const int64_t from = CentredItem();
        turnWheel();
        return CentredItem() - from;
    };
    EXPECT_EQ(turnTwice(/*jumpsBetween=*/false), 1);
    EXPECT_EQ(turnTwice(/*jumpsBetween=*/true), 0);
}

TEST_P(EveryStickTest, FlingRightAfterJumpContinuesFromThere) {
    Show(60);
    helper_->BoundToListContainer(&list_);
    list_.ScrollToPosition(30);
    FlingAndSettle(7000);
    EXPECT_GE(CentredItem(), 30) << ShownItems();
}

TEST_P(EveryStickTest, ChangedDataIsShownAsWithoutHelper) {
    VectorProvider other;
    other.Fill(50);
    const std::function<void()> changes[] = {
        [&] { provider_.Move(22, 40); },
        [&] { provider_.Move(22, 0); },
        [&] { provider_.Remove(22); },
        [&] { provider_.Insert(23); },
        [&] { list_.SetProvider(&other); },
        [&] {
            const auto items = std::exchange(provider_.items, {});
            provider_.NotifyDataChanged();
            Draw();
            provider_.items = items;
            provider_.NotifyDataChanged();
        },
    };
    for (const auto& change : changes) {
        SCOPED_TRACE(&change - changes);
        const auto getItemsAfterChange = [&](UIListComponent* listOfHelper) {
            helper_->BoundToListContainer(nullptr);
            Show(50);
            list_.ScrollBy(0, 400);
            helper_->BoundToListContainer(listOfHelper);
            Settle();
            EXPECT_EQ(CentredItem(), 22);
            change();
            Settle();
            return ShownItems();
        };
        const std::string shownWithoutHelper = getItemsAfterChange(nullptr);
        EXPECT_EQ(getItemsAfterChange(&list_), shownWithoutHelper);
    }
}

TEST_P(EveryStickTest, NextItemTakesPlaceOfRemovedAlignedItem) {
    UIDefaultItemAnimation animation;
    list_.SetItemAnimation(&animation);
    provider_.Fill(50);
    provider_.items[23].size = 40;
    Show();
    list_.ScrollBy(0, 400);
    helper_->BoundToListContainer(&list_);
    Settle();
    ASSERT_EQ(CentredItem(), 22);
    provider_.Remove(22);
    Draw();
    // Item 23 has 40 pixels, so it begins at 30. It slides there from 60.
    EXPECT_EQ(ItemAt(30), 23) << ShownItems();
    EXPECT_EQ(View(23).GetContentPosition().y, 60);
    Settle();
    EXPECT_EQ(ItemAt(30), 23) << ShownItems();
    ExpectAtRest();
    list_.SetItemAnimation(nullptr);
}

TEST_P(EveryStickTest, FocusStaysInViewWhenListShrinks) {
    Show(50);
    list_.ScrollBy(0, 400);
    helper_->BoundToListContainer(&list_);
    Settle();
    UIComponent& card = View(24);
    card.SetFocusable(UIComponent::FOCUSABLE);
    card.SetFocusableInTouchMode(true);
    card.RequestFocus();
    for (const int height : {60, 20}) {
        list_.SetHeight(height);
        Settle();
        EXPECT_TRUE(card.HasFocus());
        EXPECT_EQ(ItemAt(CentredStart(height)), 24) << ShownItems();
    }
}

TEST_F(StickTest, FocusStaysInViewWhenItemsAreInsertedOrListShrinks) {
    provider_.itemSize = 30;
    UseKeys();
    UIListStaggeredGridLayoutManager staggered;
    staggered.SetLaneCount(1);
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_START);
    helper.BoundToListContainer(&list_);
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"an inserted item", [&] { provider_.Insert(21); }},
        {"two inserted items", [&] { provider_.Insert(21, 2); }},
        {"nine inserted items", [&] { provider_.Insert(21, 9); }},
        {"smaller list", [&] { list_.SetHeight(70); }},
    };
    for (UIListLayoutManager* manager :
         std::initializer_list<UIListLayoutManager*>{&manager_, &staggered}) {
        list_.SetListLayoutManager(manager);
        for (const auto& [name, change] : changes) {
            SCOPED_TRACE(testing::Message()
                         << name << (manager == &staggered ? ", staggered" : ""));
            list_.SetHeight(100);
            Show(40);
            list_.ScrollToPosition(20);
            Settle();
            ASSERT_TRUE(View(22).RequestFocus());
            change();
            Settle();
            ASSERT_TRUE(View(22).IsFocused()) << ShownItems();
            EXPECT_TRUE(list_.GetContentRect().Contains(View(22).GetRect())) << ShownItems();
            EXPECT_NE(ItemAt(0), -1) << ShownItems();
        }
    }
    list_.SetListLayoutManager(&manager_);
}

TEST_F(StickTest, NextItemTakesPlaceOfRemovedFocusedItem) {
    provider_.itemSize = 25;
    UseKeys();
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_START);
    helper.BoundToListContainer(&list_);
    // First the aligned item has the focus, and then its neighbour, while a finger drags the list.
    for (const auto& [focus, drag] : {std::pair{20, 0}, {21, 10}}) {
        SCOPED_TRACE(focus);
        Show(40);
        list_.ScrollToPosition(20);
        Settle();
        ASSERT_TRUE(View(focus).RequestFocus());
        Drag(drag);
        const int place = View(focus).GetTop();
        provider_.Remove(focus);
        Draw();
        EXPECT_EQ(View(focus + 1).GetTop(), place) << ShownItems();
        Release();
        Settle();
    }
}

TEST_P(EveryStickTest, QuickKeysKeepFocusInView) {
    provider_.itemSize = 45;
    UseKeys();
    helper_->BoundToListContainer(&list_);
    Show(20);
    Settle();
    for (int pause = 16; pause < 500; pause += 16) {
        list_.ScrollToPosition(0);
        Settle();
        ASSERT_TRUE(View(0).RequestFocus());
        Settle();
        // Three steps down and one up lead from item 0 to item 2.
        for (const auto side : {UIComponent::FOCUS_DOWN, UIComponent::FOCUS_DOWN,
                                UIComponent::FOCUS_DOWN, UIComponent::FOCUS_UP}) {
            root_.FindFocus()->FindRequestNextFocus(side);
            for (int time = 0; time < pause; time += 16) {
                Tick(milliseconds(16));
            }
        }
        Settle();
        EXPECT_TRUE(View(2).IsFocused());
        EXPECT_TRUE(list_.GetContentRect().Contains(View(2).GetRect())) << pause << ShownItems();
    }
}

TEST_F(StickTest, DragEndsOnNearestItemEvenIfThatHidesFocus) {
    provider_.itemSize = 40;
    UseKeys();
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_START);
    helper.BoundToListContainer(&list_);
    list_.SetHeight(155);
    Show(40);
    list_.ScrollToPosition(20);
    Settle();
    ASSERT_TRUE(View(22).RequestFocus());
    DragAndSettle(-25);
    EXPECT_EQ(ItemAt(0), 19) << ShownItems();  // item 22 now ends at 160, beyond the list
}

TEST_F(StickTest, TypingKeepsListAlignedUnlessThatHidesCursor) {
    struct Field : ItemView {
        Field() { SetFocusable(FOCUSABLE); }
        RectT<int> GetCursorRect() override { return IsFocused() ? cursor : RectT<int>(); }
        bool TakeCursorMove() override { return std::exchange(isTyped, false); }
        RectT<int> cursor{5, 2, 1, 10};
        bool isTyped = false;
    };
    provider_.makeView = [](int) { return std::make_unique<Field>(); };
    const struct {
        const char* name;
        int itemSize;
        int focusedItem;
        int cursorY;                    // in the focused item
        int scroll;                     // before the letter is typed
        int height;                     // of the list, right after the letter
        std::optional<int> alignedTop;  // where the focused item is aligned; unset if it is not
    } cases[] = {
        {"field fits", 40, 1, 2, 50, 100, 30},
        {"alignment would hide the cursor", 300, 0, 280, 0, 100, {}},
        {"keyboard opens and shrinks the list", 80, 1, 2, 50, 60, {}},
    };
    UILinearStickHelper helper;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        provider_.itemSize = c.itemSize;
        Show(9);
        helper.BoundToListContainer(&list_);
        Settle();
        auto& field = static_cast<Field&>(View(c.focusedItem));
        field.cursor.y = c.cursorY;
        ASSERT_TRUE(field.RequestFocus());
        Settle();
        list_.ScrollBy(0, c.scroll);
        Draw();
        field.isTyped = true;
        Draw();
        list_.SetHeight(c.height);
        Settle();
        if (c.alignedTop) {
            EXPECT_EQ(ItemAt(*c.alignedTop), c.focusedItem);
        }
        const int cursor = field.GetTop() + field.cursor.y;
        EXPECT_TRUE(cursor >= 0 && cursor + 10 <= c.height) << cursor;
        helper.BoundToListContainer(nullptr);
    }
}

TEST_F(StickTest, DraggedStaggeredGridStaysWhenFocusIsPushedOut) {
    UIListStaggeredGridLayoutManager staggered;
    staggered.SetLaneCount(1);
    list_.SetListLayoutManager(&staggered);
    UseKeys();
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_START);
    helper.BoundToListContainer(&list_);
    Show(40);
    list_.ScrollToPosition(20);
    Settle();
    ASSERT_TRUE(View(23).RequestFocus());
    Drag(5);
    provider_.Insert(21, 3);
    Draw();
    EXPECT_EQ(View(20).GetTop(), -5) << ShownItems();
    Release();
    Settle();
    list_.SetListLayoutManager(&manager_);
}

TEST_P(EveryStickTest, LayoutMovesNothingDuringDrag) {
    Show(50);
    list_.ScrollToPosition(25);
    Draw();
    helper_->BoundToListContainer(&list_);
    Settle();
    for (const int offset : {7, -7}) {
        Drag(offset);
        const std::string shown = ShownItems();
        list_.SetHeight(offset > 0 ? 90 : 100);
        Draw();
        // All but the last item: that may not fit into the smaller list.
        EXPECT_THAT(ShownItems(), testing::StartsWith(shown.substr(0, shown.rfind(' '))));
        Release();
        Settle();
        EXPECT_NE(ItemAt(CentredStart(list_.GetHeight())), -1) << offset << ": " << ShownItems();
    }
}

TEST_P(EveryStickTest, TapDelaysAlignmentThatHasNotStarted) {
    Show(50);
    helper_->BoundToListContainer(&list_);
    Drag(29);
    Release();
    list_.HandleScrollDown(drag_);
    list_.HandleScrollCancel(drag_);
    Settle();
    EXPECT_EQ(CentredItem(), 3) << ShownItems();
}

TEST_P(EveryStickTest, RandomGesturesAndChangesEndOnItem) {
    provider_.recordsCalls = false;
    Show(400);
    manager_.ScrollToPositionWithOffset(200, 0);
    Draw();
    helper_->BoundToListContainer(&list_);
    std::mt19937 random(7);
    // Returns a number from -most to most.
    const auto within = [&](int most) {
        return static_cast<int>(random() % (2 * most + 1)) - most;
    };
    for (int round = 0; round < 40; ++round) {
        for (int gesture = 0; gesture < 3; ++gesture) {
            // `| 1` makes the offset odd, so it is never 0.
            Drag(within(15) | 1, milliseconds(random() % 3 * 7));
            random() % 2 == 0 ? Release() : void(list_.Fling(0, within(30) * 200 + 100));
            for (int frames = random() % 6; frames > 0; --frames) {
                Tick(milliseconds(1 + random() % 60));
            }
            if (random() % 3 == 0) {
                const int position = manager_.FindFirstVisibleChildViewPosition() + within(6);
                random() % 2 == 0 ? provider_.Insert(position) : provider_.Remove(position);
            }
        }
        Settle();
        ASSERT_NE(CentredItem(), -1) << round << ": " << ShownItems();
    }
}

TEST_P(EveryStickTest, AlignmentStoppedByFocusStartsAgain) {
    Show(50);
    manager_.ScrollToPositionWithOffset(20, 0);
    Draw();
    helper_->BoundToListContainer(&list_);
    Settle();
    Drag(7);
    Release();
    Tick(milliseconds(16));
    ASSERT_EQ(CentredItem(), -1);
    // Does what the list does when an item in view gets the focus: this stops the alignment.
    for (const ItemOwner* owner : OwnersIn(list_)) {
        const RectT<int> rect = owner->view->GetRect();
        if (list_.GetContentRect().Contains(rect)) {
            manager_.RequestChildViewOnScreen(&list_, owner->view.get(),
                                              {0, 0, rect.width, rect.height},
                                              /*immediate=*/false, /*keepFocusedVisible=*/false);
        }
    }
    Settle();
    EXPECT_NE(CentredItem(), -1);
}

TEST_P(EveryStickTest, ItemReachedByQuickKeysIsAligned) {
    provider_.itemSize = 600;
    UseKeys();
    helper_->BoundToListContainer(&list_);
    list_.SetHeight(1080);
    const auto press = [&](int32_t key, int pause) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        for (int passed = 0; passed < pause; passed += 16) {
            Tick(milliseconds(16));
        }
    };
    constexpr int LONG_PAUSE = 2000;
    // Presses down, up and down, with these pauses in milliseconds after the first two keys. Each
    // pause ends at another moment of the scrolls that the keys have started.
    const auto pressKeysFrom = [&](int firstItem, int afterDown, int afterUp) {
        SCOPED_TRACE(testing::Message() << firstItem << " " << afterDown << " " << afterUp);
        Show(9);
        View(0).RequestFocus();
        for (int item = 0; item < firstItem; ++item) {
            press(KeyCode::DPAD_DOWN, LONG_PAUSE);
        }
        press(KeyCode::DPAD_DOWN, afterDown);
        press(KeyCode::DPAD_UP, afterUp);
        press(KeyCode::DPAD_DOWN, LONG_PAUSE);
        EXPECT_EQ(ItemAt((1080 - 600) / 2), firstItem + 1) << ShownItems();
    };
    // The extra space lets the first item reach the centre.
    for (const Vector2<int> extraSpace : {Vector2<int>(), Vector2(0, 540)}) {
        list_.GetListFlinger()->SetOverScrollExtraSpace(extraSpace);
        for (const int firstItem : {0, 1}) {
            for (const int afterDown : {336, 432}) {
                pressKeysFrom(firstItem, afterDown, /*afterUp=*/96);
                pressKeysFrom(firstItem, afterDown, /*afterUp=*/336);
            }
        }
    }
}

TEST_P(EveryStickTest, ListManagerAndHelperMayBeDestroyedInAnyOrder) {
    std::array order = {0, 1, 2};  // list, manager, helper
    do {
        VectorProvider provider;
        provider.Fill(50);
        auto manager = std::make_unique<UIListLinearLayoutManager>();
        auto helper = GetParam().make();
        auto& list = AddHostOwned<UIListComponent>({100, 0, 100, 100});
        list->SetListCachedPool(&pool_);
        list->SetListLayoutManager(manager.get());
        list->SetProvider(&provider);
        Draw();
        helper->BoundToListContainer(list.get());
        list->ScrollBy(0, 3);
        list->Fling(0, 1000);
        ASSERT_TRUE(manager->IsSmoothScrolling());
        for (const int next : order) {
            Tick();
            next == 0 ? list.reset() : next == 1 ? manager.reset() : helper.reset();
            RunTasks();
            if (helper) {
                EXPECT_EQ(helper->GetListComponent(), list.get());
                helper->StickToTargetExistingComponent();
                helper->OnFling(0, 1000);
            } else if (list) {
                EXPECT_EQ(list->GetStickHelper(), nullptr);
                list->ScrollBy(0, 3);
                list->StopScroll();
            }
        }
        RunUntilIdle();
    } while (std::ranges::next_permutation(order).found);
}

TEST_P(EveryStickTest, ListenerMayReleaseHelperThatStartsScroll) {
    Show(50);
    list_.ScrollBy(0, 7);
    list_.SetOnScrollStateCallback([this](UIComponent*, ScrollState) { helper_.reset(); });
    helper_->BoundToListContainer(&list_);
    RunTasks();
    EXPECT_EQ(list_.GetStickHelper(), nullptr);
    list_.SetOnScrollStateCallback(nullptr);
    DragAndSettle(7);
    // The list was scrolled twice by 7 pixels, and is not aligned.
    EXPECT_EQ(ItemAt(-14), 0);
}

TEST_P(EveryStickTest, NullArgumentsAreLoggedAndNothingIsWritten) {
    Show(5);
    Vector2<int> out{7, 7};
    EXPECT_THAT(CaptureLog([&] {
                    helper_->CalculateDistanceToFinalStick(&manager_, /*target=*/nullptr, &out);
                }),
                HasSubstr("layoutManager or targetComponent or outDist is nullptr"));
    EXPECT_EQ(out, Vector2<int>(7, 7));

    EXPECT_THAT(CaptureLog([&] { helper_->CalculateScrollDistance(0, 99, /*outDist=*/nullptr); }),
                HasSubstr("outDist is nullptr"));

    // Without a layout manager:
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(helper_->FindStickComponent(nullptr), nullptr); }),
                HasSubstr("FindStickComponent layoutManager is nullptr"));
    EXPECT_EQ(helper_->FindTargetStickPosition(nullptr, 0, 999), UIStickHelper::NO_TARGET);
    EXPECT_EQ(helper_->CreateScroller(nullptr), nullptr);
    EXPECT_FALSE(helper_->StickFromFling(nullptr, 0, 999));
}

// The base. ---------------------------------------------------------------------------------------

TEST_F(StickTest, BindingReplacesPreviousHelperAndPreviousList) {
    Show(50);
    UILinearStickHelper first;
    UIPagerStickHelper second;
    first.SetStickType(STICK_TYPE_START);
    first.BoundToListContainer(&list_);
    second.BoundToListContainer(&list_);
    EXPECT_EQ(first.GetListComponent(), nullptr);
    // The pager moves the list from item 2 to item 3, and aligns it at the centre.
    Drag(3);
    FlingAndSettle(7000);
    EXPECT_EQ(CentredItem(), 3);

    UIListComponent other;
    second.BoundToListContainer(&other);
    EXPECT_EQ(list_.GetStickHelper(), nullptr);
    EXPECT_EQ(other.GetStickHelper(), &second);
    DragAndSettle(7);
    // The list was dragged by 7 pixels from 40, and is not aligned.
    EXPECT_EQ(ItemAt(33), 3);
    second.BoundToListContainer(nullptr);
    EXPECT_EQ(other.GetStickHelper(), nullptr);
}

TEST_F(StickTest, OnlyFlingAboveMinimumSpeedIsConsumed) {
    Show(50);
    UIPagerStickHelper helper;
    EXPECT_FALSE(helper.OnFling(0, 60));
    helper.BoundToListContainer(&list_);
    // A fling needs a speed of more than 50.
    EXPECT_FALSE(helper.OnFling(30, 50));
    EXPECT_TRUE(helper.OnFling(0, 51));
    EXPECT_TRUE(helper.OnFling(INT_MIN, 0));
}

TEST_F(StickTest, PredictionMovesNothingAndIgnoresEarlierPredictions) {
    Show(50);
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    Vector2<int> first;
    Vector2<int> second;
    helper.CalculateScrollDistance(0, -2000, &first);
    helper.CalculateScrollDistance(0, -2000, &second);
    EXPECT_EQ(first, Vector2<int>(0, -ScrollHelper(false).GetFlingDistanceY(2000)));
    EXPECT_EQ(second, first);
    Settle();
    EXPECT_EQ(list_.GetScrollY(), 0);
}

TEST_F(StickTest, ScrollerDurationsDependOnDensity) {
    // Outside a scene, the density is 3, so an inch has 480 pixels. An inch takes 100 ms.
    UIListComponent dense;
    UIStickHelper::StickScroller scroller(&dense, /*helper=*/nullptr);
    EXPECT_FLOAT_EQ(scroller.CalculateSpeedPerPixel(), 100.0f / 480);
    UIStickHelper::StickScroller withoutList(/*list=*/nullptr, /*helper=*/nullptr);
    EXPECT_EQ(withoutList.CalculateSpeedPerPixel(), 0);

    UIPagerStickHelper::PagerStickScroller pager(&dense, /*helper=*/nullptr);
    EXPECT_EQ(pager.CalculateTimeForScrolling(100), 21);       // 100 * 100 / 480, rounded up
    EXPECT_EQ(pager.CalculateTimeForScrolling(INT_MIN), 100);  // the limit
    EXPECT_EQ(pager.CalculateTimeForDeceleration(5000), 298);  // about three times the limit
}

// With one of these offsets, the scroller finds its target exactly at the stick point after the
// long frame. It must not go on seeking then.
TEST_F(StickTest, TargetFoundInPlaceEndsSeeking) {
    Show(1000);
    ExactHelper helper;
    helper.BoundToListContainer(&list_);
    for (int offset = -3; offset <= 3; ++offset) {
        const int64_t from = CentredItem();
        list_.ScrollBy(0, offset);
        list_.Fling(0, 200);
        Tick();
        Tick(milliseconds(125));  // the long frame
        Settle();
        ASSERT_EQ(CentredItem(), from + 10) << offset;
    }
}

// With one of these offsets, the scroller finds its target exactly at the bottom edge after the
// long frame.
TEST_F(StickTest, PlainSmoothScrollStopsAtTargetFoundInPlace) {
    Show(1000);
    for (int offset = 0; offset < 20; ++offset) {
        manager_.ScrollToPositionWithOffset(0, -offset);
        Draw();
        list_.SmoothScrollToPosition(13);
        Tick();
        Tick(milliseconds(26));  // the long frame
        Settle();
        ASSERT_EQ(ItemAt(80), 13) << offset << ": " << ShownItems();
    }
}

// The linear helper. ------------------------------------------------------------------------------

TEST_F(StickTest, StickPointCountsPaddingsAdornmentsAndMargins) {
    struct Header : UIListAdornment {
        void GetItemOffsets(UIAround* around, UIComponent*, UIListComponent*,
                            std::shared_ptr<UIState>) override {
            around->top = 4;
        }
    } header;
    provider_.onBind = [](ItemOwner& owner, int) {
        QorDynamicCast<UIMarginLayoutConfig>(owner.view->GetLayoutConfig())->SetMargins(0, 0, 0, 7);
    };
    list_.AddListAdornment(&header);
    list_.SetPadding(0, 6, 0, 11);
    Show(50);
    list_.ScrollBy(0, 310);
    // An item takes 31 of the 83 pixels from 6 to 89: 4 for the header, 20 for itself, and 7 for
    // its margin. So the list was scrolled by 10 items.
    for (const auto& [type, top, item] : {std::tuple{STICK_TYPE_START, 10, 10},
                                          {STICK_TYPE_CENTER, 36, 11},
                                          {STICK_TYPE_END, 62, 12}}) {
        UILinearStickHelper helper;
        helper.SetStickType(type);
        helper.BoundToListContainer(&list_);
        Settle();
        EXPECT_EQ(ItemAt(top), item) << type << ": " << ShownItems();
        FlingAndSettle(7000);
        EXPECT_EQ(ItemAt(top), item + 10) << type << ": " << ShownItems();
        FlingAndSettle(-7000);
    }
}

TEST_F(StickTest, UnknownStickTypeIsIgnored) {
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_END);
    for (const int unknown : {STICK_TYPE_START - 1, STICK_TYPE_END + 1}) {
        helper.SetStickType(unknown);
        EXPECT_EQ(helper.GetStickType(), STICK_TYPE_END);
    }
}

TEST_F(StickTest, HorizontalStickPointFollowsReadingDirection) {
    MakeHorizontal();
    list_.SetWidth(90);
    for (const bool rtl : {false, true}) {
        list_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        for (const bool reversed : {false, true}) {
            manager_.SetReverseLayoutChild(reversed);
            Show(50);
            manager_.ScrollToPositionWithOffset(20, 7);
            Draw();
            for (const StickType type : {STICK_TYPE_START, STICK_TYPE_END}) {
                UILinearStickHelper helper;
                helper.SetStickType(type);
                helper.BoundToListContainer(&list_);
                Settle();
                const bool atLeft = (type == STICK_TYPE_START) != rtl;
                EXPECT_NE(ItemAt(atLeft ? 0 : 70), -1) << rtl << reversed << type << ShownItems();
                list_.ScrollToPosition(type == STICK_TYPE_START ? 30 : 10);
                Draw();
                EXPECT_NE(ItemAt(atLeft ? 0 : 70), -1) << rtl << reversed << type << ShownItems();
            }
        }
    }
}

TEST_F(StickTest, FlingCoversWholeItemsUpToLimitAndEnds) {
    Show(14);
    list_.ScrollBy(0, 20);
    ExactHelper helper;
    helper.BoundToListContainer(&list_);
    // The velocity across the list does not count.
    const auto target = [&](int offset) {
        return helper.FindTargetStickPosition(&manager_, /*velocityX=*/999, offset);
    };
    // Item 3 is centred. The length of the fling is rounded to whole items of 20 pixels. -1 stands
    // for no target.
    for (const auto& [offset, position] :
         {std::pair{9, -1}, {10, 4}, {149, 10}, {150, 11}, {-30, 1}, {INT_MIN, 0}}) {
        EXPECT_EQ(target(offset), position) << offset;
    }
    for (const auto& [limit, position] : {std::pair{4, 7}, {INT_MAX, 13}, {0, -1}, {INT_MIN, -1}}) {
        helper.SetMaxPositionOffsetForFling(limit);
        EXPECT_EQ(target(INT_MAX), position) << limit;
    }
    // 480 pixels are 24 items.
    EXPECT_EQ(helper.EstimateNextPositionDiffForFling(&manager_, {&manager_, Y_AXIS}, 0, 480), 24);
}

TEST_F(StickTest, SkippedItemIsReplacedByNeighbourInFlingDirection) {
    provider_.Fill(12);
    for (const int position : {0, 3, 6, 11}) {
        provider_.items[position].type = UILinearStickHelper::SKIP_MARK | 1;
    }
    Show();
    list_.ScrollBy(0, 20);
    ExactHelper helper;
    helper.BoundToListContainer(&list_);
    EXPECT_EQ(helper.FindStickComponent(&manager_), nullptr);  // item 3 is skipped, without a fling

    list_.ScrollBy(0, 40);
    // Item 5 is centred now. Items 0, 3, 6 and 11 are skipped, but no item follows item 11.
    for (const auto& [offset, position] : {std::pair{20, 7}, {120, 11}, {-40, 2}, {-100, 1}}) {
        EXPECT_EQ(helper.FindTargetStickPosition(&manager_, 0, offset), position) << offset;
    }
    // Item 6 is centred now, and skipped. The last fling went backwards.
    list_.ScrollBy(0, 20);
    EXPECT_EQ(helper.FindStickComponent(&manager_), &View(5));
    helper.FindTargetStickPosition(&manager_, 0, 20);
    EXPECT_EQ(helper.FindStickComponent(&manager_), &View(7));
}

TEST_F(StickTest, WeakFlingAlignsItemAndEndsDrag) {
    Show(50);
    for (const Kind& kind : {LINEAR, DECELERATE}) {
        const auto helper = kind.make();
        helper->BoundToListContainer(&list_);
        // After a drag by 20, the length of an item, nothing is left to scroll.
        for (const auto& [offset, stateAfterRelease] :
             {std::pair{26, ScrollState::SETTLING}, {20, ScrollState::IDLE}}) {
            const int64_t from = CentredItem();
            // 71 pixels per second: a fling, but by less than an item.
            Drag(offset, milliseconds(14));
            // The fling has no target: it is too weak.
            EXPECT_THAT(CaptureLog([&] { Release(); }), HasSubstr("targetPosition:-1"));
            EXPECT_EQ(list_.GetListScrollState(), stateAfterRelease);
            Settle();
            EXPECT_EQ(CentredItem(), from + 1) << kind.name << offset;
        }
    }
}

TEST_F(StickTest, FirstAndLastItemReachCentre) {
    Show(8);
    for (const Kind& kind : {LINEAR, DECELERATE}) {
        SCOPED_TRACE(kind.name);
        const auto helper = kind.make();
        helper->BoundToListContainer(&list_);
        FlingAndSettle(7000);
        EXPECT_EQ(CentredItem(), 7) << ShownItems();
        DragAndSettle(60);
        EXPECT_EQ(CentredItem(), 7) << ShownItems();
        FlingAndSettle(-7000);
        EXPECT_EQ(CentredItem(), 0) << ShownItems();
        for (const int height : {60, 100}) {
            list_.SetHeight(height);
            EXPECT_LT(RunUntilIdle(), 100) << "the alignment asks for too many frames";
            EXPECT_EQ(ItemAt(CentredStart(height)), 0) << ShownItems();
        }
    }
}

TEST_F(StickTest, PulledListThatIsFlungOutSpringsBackAtOnce) {
    Show(4);
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    for (const int velocity : {60, 300, 7000}) {
        SCOPED_TRACE(velocity);
        Settle();
        Drag(1);
        for (int step = 0; step < 10; ++step) {
            drag_.updatePoint.y -= 20;
            list_.HandleScrollUpdate(drag_);
        }
        const int overscroll = list_.GetOverscroll().y;
        ASSERT_GT(list_.GetListFlinger()->GetOverScrollToUndo().y, 0);
        list_.Fling(0, velocity);
        Tick();
        EXPECT_LT(list_.GetOverscroll().y, overscroll);
    }
}

TEST_F(StickTest, JumpWithOffsetKeepsThatOffset) {
    Show(8);
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    const struct {
        int position, offset;
        const char* shown;
    } jumps[] = {
        {0, 40, "0@40 1@60 2@80"},
        {2, 0, "2@0 3@20 4@40 5@60 6@80"},
        {0, 40, "0@40 1@60 2@80"},
        {5, 0, "5@0 6@20 7@40"},
        {1, -10, "1@-10 2@10 3@30 4@50 5@70 6@90"},
    };
    for (const auto& [position, offset, shown] : jumps) {
        manager_.ScrollToPositionWithOffset(position, offset);
        for (const int height : {100, 90, 100}) {  // layouts do not align the item
            list_.SetHeight(height);
            RunUntilIdle();
        }
        EXPECT_THAT(ShownItems(), HasSubstr(shown)) << position;
    }
}

TEST_F(StickTest, ItemOutOfReachIsGivenUpWithoutExtraSpace) {
    provider_.itemSize = 28;
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    list_.GetListFlinger()->SetOverScrollExtraSpace({});  // as for a list that had no size yet
    Show(20);
    // Item 1 is nearest to the centre, but only an overscroll by 8 pixels could align it.
    DragAndSettle(3);
    EXPECT_EQ(ItemAt(0), 0) << ShownItems();
    DragAndSettle(17);
    EXPECT_EQ(CentredItem(), 2) << ShownItems();
}

TEST_F(StickTest, AlignmentStopsAtEndWithoutExtraSpace) {
    provider_.itemSize = 28;
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    list_.GetListFlinger()->SetOverScrollExtraSpace({});  // as for a list that had no size yet
    Show(20);
    for (const bool horizontal : {false, true}) {
        if (horizontal) {
            MakeHorizontal();
            provider_.NotifyDataChanged();
        }
        for (const int outermost : {0, 19}) {
            SCOPED_TRACE(testing::Message() << horizontal << " " << outermost);
            list_.ScrollToPosition(outermost);
            Settle();
            // From here, the list would have to pass its end to align the nearest item.
            Drag(outermost == 0 ? 3 : -3);
            Release();
            while (Tick(milliseconds(16))) {
                ASSERT_EQ(list_.GetOverscroll(), Vector2<int>());
            }
            EXPECT_EQ(ItemAt(outermost == 0 ? 0 : 72), outermost) << ShownItems();
        }
    }
}

TEST_F(StickTest, InsertedItemsShowBesideCentredOutermostItem) {
    Show(8);
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);

    // The last item is centred, with an empty space behind it. The new item fills a part of that.
    FlingAndSettle(7000);
    provider_.Insert(8);
    Settle();
    EXPECT_EQ(ItemAt(60), 8) << ShownItems();
    EXPECT_EQ(list_.GetOverscroll().y, 20);

    // Before the first item, the new ones, with the ids 9 to 11, fill the whole space.
    FlingAndSettle(-7000);
    provider_.Insert(0, 3);
    Settle();
    EXPECT_EQ(CentredItem(), 0);
    EXPECT_EQ(ItemAt(0), 10) << ShownItems();
    EXPECT_EQ(list_.GetOverscroll().y, 0);
}

TEST_F(StickTest, InsertedItemDoesNotMoveListAtItsEnd) {
    provider_.itemSize = 30;
    UseKeys();
    UIPagerStickHelper helper;
    helper.BoundToListContainer(&list_);
    struct End {
        int item;     // the outermost item
        int nearest;  // the item nearest to the centre when the list is at this end
        int drag;     // a short drag away from this end, in pixels
        int insertion;
        const char* shown;  // after the insertion
    };
    const End ends[] = {{0, 1, 3, 1, "0@0 9@30 1@60 2@90"}, {8, 7, -3, 8, "6@-20 7@10 9@40 8@70"}};
    // Each of these leaves the list at its end.
    const std::pair<const char*, std::function<void(const End&)>> moves[] = {
        {"drag", [&](const End& end) { DragAndSettle(end.drag); }},
        {"jump", [&](const End& end) { list_.ScrollToPosition(end.nearest); }},
        {"resize",
         [&](const End& end) {
             list_.ScrollToPosition(end.nearest);
             for (const int height : {90, 120, 100}) {
                 list_.SetHeight(height);
                 Draw();
             }
         }},
    };
    for (const End& end : ends) {
        for (const auto& [name, move] : moves) {
            SCOPED_TRACE(testing::Message() << name << " at " << end.item);
            Show(9);
            list_.ScrollToPosition(end.item);
            Settle();
            View(end.item).RequestFocus();
            move(end);
            Settle();
            provider_.Insert(end.insertion);
            Settle();
            EXPECT_EQ(ShownItems(), end.shown);

            // Afterwards, a jump still goes where it is told. The item at the end must not have the
            // focus then: the list would keep it in view.
            View(end.item).ClearFocus();
            manager_.ScrollToPositionWithOffset(5, 7);
            Settle();
            EXPECT_EQ(ItemAt(7), provider_.items[5].id) << ShownItems();
        }
    }
}

TEST_F(StickTest, ChangedItemDoesNotMoveListAtItsEnd) {
    provider_.itemSize = 40;
    UIPagerStickHelper helper;
    helper.BoundToListContainer(&list_);
    Show(9);
    for (const auto& [outermost, neighbour, top] : {std::tuple{8, 7, 60}, {0, 1, 0}}) {
        list_.ScrollToPosition(outermost);
        Settle();
        ASSERT_EQ(ItemAt(top), outermost) << ShownItems();
        for (const int changed : {outermost, neighbour}) {
            provider_.Change(changed);
            Settle();
            EXPECT_EQ(ItemAt(top), outermost) << ShownItems();
        }
    }
}

TEST_F(StickTest, NewDataAreShownFromFirstItem) {
    VectorProvider other;
    other.Fill(30);
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    for (const bool isEmptied : {false, true}) {
        Show(20);
        list_.ScrollToPosition(19);
        Settle();
        ASSERT_EQ(CentredItem(), 19) << ShownItems();
        if (isEmptied) {
            const auto items = std::exchange(provider_.items, {});
            provider_.NotifyDataChanged();
            Settle();
            provider_.items = items;
            provider_.NotifyDataChanged();
        } else {
            list_.SetProvider(&other);
        }
        Settle();
        EXPECT_EQ(ItemAt(0), 0) << ShownItems();
        EXPECT_EQ(list_.GetOverscroll(), Vector2<int>());
    }
}

TEST_F(StickTest, OnlyCentringLinearHelperAllowsOverscroll) {
    list_.SetReboundEffect(true);
    Show(8);
    UILinearStickHelper start;
    start.SetStickType(STICK_TYPE_START);
    UIPagerStickHelper pager;
    for (UIStickHelper* helper : std::array<UIStickHelper*, 2>{&start, &pager}) {
        helper->BoundToListContainer(&list_);
        list_.ScrollBy(0, -30);
        EXPECT_EQ(ItemAt(0), 0);
    }
}

TEST_F(StickTest, FlingToItemThatCannotReachStartLeavesListAtItsEnd) {
    list_.SetReboundEffect(true);
    Show(8);
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_START);
    helper.BoundToListContainer(&list_);
    FlingAndSettle(7000);
    EXPECT_EQ(ItemAt(80), 7);
}

TEST_F(StickTest, ScrollAcrossAxisKeepsJumpOfListWithoutSize) {
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    list_.SetHeight(0);
    Draw();
    provider_.Fill(20);
    list_.SetProvider(&provider_);
    list_.ScrollToPosition(10);
    list_.ScrollBy(30, 0);
    list_.SetHeight(100);
    RunUntilIdle();
    EXPECT_EQ(ShownItems(), "8@0 9@20 10@40 11@60 12@80");
}

TEST_F(StickTest, ExtraSpaceIsSetAtBindingAndWithStickType) {
    Show(8);
    const auto extraSpace = [&] { return list_.GetListFlinger()->GetOverScrollExtraSpace(); };
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    list_.SetHeight(60);
    Draw();
    helper.SetStickType(STICK_TYPE_END);
    // Half the height of the list when the helper was bound, 100.
    EXPECT_EQ(extraSpace(), Vector2<int>(0, 50));
    helper.SetStickType(STICK_TYPE_CENTER);
    // Half the present height, 60.
    EXPECT_EQ(extraSpace(), Vector2<int>(0, 30));
}

TEST_F(StickTest, ListWithoutHelperSpringsBackToItsEnd) {
    for (const bool horizontal : {false, true}) {
        SCOPED_TRACE(horizontal);
        if (horizontal) {
            MakeHorizontal();
        }
        Show(8);
        UILinearStickHelper helper;
        helper.BoundToListContainer(&list_);
        Settle();
        helper.BoundToListContainer(nullptr);
        list_.ScrollToPosition(0);
        Settle();

        list_.SetReboundEffect(true);
        DragAndSettle(-30);
        EXPECT_EQ(ItemAt(0), 0) << ShownItems();
    }
}

TEST_F(StickTest, ListBeyondItsEndReturnsWithoutHelper) {
    Show(8);
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list_);
    list_.ScrollToPosition(0);
    Settle();
    EXPECT_EQ(CentredItem(), 0);  // half of the list above it is blank

    helper.BoundToListContainer(nullptr);
    Settle();
    EXPECT_EQ(ItemAt(0), 0) << ShownItems();
}

TEST_F(StickTest, ListBeyondItsEndReturnsForNextHelper) {
    Show(8);
    UILinearStickHelper centre;
    centre.BoundToListContainer(&list_);
    list_.ScrollToPosition(0);
    Settle();
    EXPECT_EQ(CentredItem(), 0);

    centre.BoundToListContainer(nullptr);
    UILinearStickHelper start;
    start.SetStickType(STICK_TYPE_START);
    start.BoundToListContainer(&list_);
    Settle();
    EXPECT_EQ(ItemAt(0), 0) << ShownItems();
}

TEST_F(StickTest, ListBeyondItsEndReturnsWhenPagerReplacesHelper) {
    Show(8);
    UILinearStickHelper centre;
    centre.BoundToListContainer(&list_);
    list_.ScrollToPosition(2);
    Settle();
    list_.Fling(0, -1000);  // to item 0, which comes to rest in the centre
    while (list_.GetOverscroll() == Vector2<int>()) {
        ASSERT_TRUE(Tick());
    }
    UIPagerStickHelper pager;
    pager.BoundToListContainer(&list_);
    Settle();
    EXPECT_EQ(ItemAt(0), 0) << ShownItems();
}

// The pager. --------------------------------------------------------------------------------------

TEST_F(StickTest, PagerGoesToNearestPageInFlingDirection) {
    struct Case {
        bool reversed;
        int page, scrolled, forwards, backwards;  // the last two are the expected targets
    };
    provider_.itemSize = 200;
    Show(6);
    UIPagerStickHelper helper;
    // From the centred page, 60 pixels bring its neighbour in, and 20 do not. The velocity of 9000
    // across the list does not count.
    for (const Case& c : {Case{false, 3, 0, 3, 3},
                          {false, 3, 60, 4, 3},
                          {false, 3, -60, 3, 2},
                          {false, 3, 20, 4, 3},
                          {false, 3, -20, 3, 2},
                          {false, 5, 20, -1, 5},
                          {false, 0, -20, 0, -1},
                          {true, 3, 20, 2, 3},
                          {true, 3, -20, 3, 4}}) {
        SCOPED_TRACE(testing::Message() << c.reversed << " " << c.page << " " << c.scrolled);
        manager_.SetReverseLayoutChild(c.reversed);
        manager_.ScrollToPositionWithOffset(c.page, -50);
        Draw();
        list_.ScrollBy(0, c.scrolled);
        EXPECT_EQ(helper.FindTargetStickPosition(&manager_, -9000, 60), c.forwards);
        EXPECT_EQ(helper.FindTargetStickPosition(&manager_, 9000, -60), c.backwards);
    }
}

TEST_F(StickTest, PagerSeeksPageAndIgnoresFlingAtEnd) {
    provider_.itemSize = 200;
    Show(3);
    UIPagerStickHelper helper;
    helper.BoundToListContainer(&list_);
    Settle();
    for (const int page : {1, 2}) {
        Drag(5);
        FlingAndSettle(500);
        EXPECT_EQ(CentredItem(), page) << ShownItems();
    }
    // No page follows, so the list flings by itself.
    Drag(5);
    list_.Fling(0, 500);
    EXPECT_EQ(list_.GetListFlinger()->GetScrollHelper()->GetMode(), ScrollHelper::Mode::FLINGING);
    Settle();
    EXPECT_EQ(CentredItem(), 2) << ShownItems();
}

// The decelerate helper. --------------------------------------------------------------------------

TEST(WatchDecelerateInterpolator, FlingDecaysToEndSpeed) {
    WatchDecelerateInterpolator curve;
    // The speed in pixels per second, the duration in ms, and the distance in pixels. The speed
    // decays by 5.04 per second, and ends at 46.875. So from 600 to there, it takes
    // ln(600 / 46.875) / 5.04 seconds and (600 - 46.875) / 5.04 pixels. Lower speeds count as 50.
    for (const auto& [speed, duration, distance] :
         {std::tuple{600, 506, 109}, {-600, 506, -109}, {-30, 13, 0}}) {
        curve.StartFling(speed);
        EXPECT_EQ(curve.GetDuration(), duration) << speed;
        EXPECT_EQ(curve.GetDistance(), distance) << speed;
    }
}

TEST(WatchDecelerateInterpolator, LandingSlowsDownOverItsDistance) {
    WatchDecelerateInterpolator curve;
    constexpr float SPEED = 187.5f;  // four times the end speed, 46.875
    curve.StartLanding(SPEED, 0);    // counts as a distance of 1
    EXPECT_EQ(curve.GetDuration(), 10);
    curve.StartLanding(SPEED, -100);
    EXPECT_EQ(curve.GetDuration(), 986);  // ln(4) * 100 / (187.5 - 46.875) seconds
    // After half of the time, the speed is halved: (1 - 1 / 2) / (1 - 1 / 4) of the distance.
    EXPECT_FLOAT_EQ(curve.Interpolate(0.5f), 2.0f / 3);
    EXPECT_EQ(curve.Interpolate(-1), 0);
    EXPECT_EQ(curve.Interpolate(2), 1);
}

TEST_F(StickTest, DecelerateFlingSeeksFarItemAndThenSlowsDown) {
    Show(100);
    UIDecelerateStickHelper helper;
    helper.BoundToListContainer(&list_);
    helper.SetMaxPositionOffsetForFling(30);
    const auto scroll = [&] { return list_.GetListFlinger()->GetScrollHelper(); };
    list_.Fling(0, 2000);  // by 228 pixels
    Tick();
    EXPECT_TRUE(helper.IsFindTargetNeeded());
    // While the scroller seeks the item, each of its scrolls goes 12000 pixels: 1.2 times
    // SEEK_DISTANCE. It has 45 percent of the speed: 900 pixels per second.
    EXPECT_NEAR(scroll()->GetDuration(), 12000 / 0.9, 2);
    while (manager_.IsSmoothScrolling() && Tick()) {
    }
    WatchDecelerateInterpolator landing;
    landing.StartLanding(900, scroll()->getScrollDistanceY());
    EXPECT_EQ(scroll()->GetDuration(), landing.GetDuration());
    Settle();
    EXPECT_EQ(CentredItem(), 13);
}

TEST_F(StickTest, DecelerateFlingToLaidOutItemSlowsDownAtOnce) {
    Show(100);
    UIDecelerateStickHelper helper;
    helper.SetMaxPositionOffsetForFling(30);
    helper.BoundToListContainer(&list_);
    FlingAndSettle(2000);  // seeks item 13
    list_.Fling(0, -400);  // by 38 pixels
    Tick();
    EXPECT_FALSE(helper.IsFindTargetNeeded());
    // Two items, 40 pixels, from 60 percent of the speed: 240 pixels per second.
    WatchDecelerateInterpolator landing;
    landing.StartLanding(240, 40);
    EXPECT_EQ(list_.GetListFlinger()->GetScrollHelper()->GetDuration(), landing.GetDuration());
    Settle();
    EXPECT_EQ(CentredItem(), 11);
}

TEST_F(StickTest, DecelerateScrollerIgnoresStepsAwayFromTarget) {
    Show(100);
    const auto scroller = std::make_shared<UIDecelerateSmoothScroller>(&list_, /*helper=*/nullptr);
    scroller->SetTargetPosition(90);
    manager_.StartSmoothScroll(scroller);
    Tick();
    Tick(milliseconds(10));
    // The scroller seeks item 90 with one scroll after the other.
    const auto startOfScroll = [&] {
        return list_.GetListFlinger()->GetScrollHelper()->AxisY().GetStart();
    };
    const int first = startOfScroll();

    scroller->OnAnimation(/*dx=*/0, /*dy=*/-5000);
    EXPECT_EQ(startOfScroll(), first);

    // After this step, the scroller starts the next scroll.
    scroller->OnAnimation(/*dx=*/0, UILinearSmoothScroller::SEEK_DISTANCE);
    EXPECT_GT(startOfScroll(), first);
}

TEST_F(StickTest, DecelerateScrollerWithoutSpeedSeeksLikeLinear) {
    Show(100);
    UIDecelerateStickHelper unflung;  // has seen no fling, so its speed is 0
    for (auto* helper : std::array<UIDecelerateStickHelper*, 2>{&unflung, nullptr}) {
        const auto scroller = std::make_shared<UIDecelerateSmoothScroller>(&list_, helper);
        scroller->SetTargetPosition(90);
        manager_.StartSmoothScroll(scroller);
        Tick();
        // 12000 pixels, of which 160 take 25 ms.
        EXPECT_EQ(list_.GetListFlinger()->GetScrollHelper()->GetDuration(), 1875);
    }
}

}  // namespace
}  // namespace KIVO::QOR
