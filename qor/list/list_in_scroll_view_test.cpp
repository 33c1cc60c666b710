// A list in a scroll view (the page): which of the two a drag scrolls, and what the list shows
// after a change of the layout direction.
#include <chrono>
#include <tuple>

#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/touch/ui_item_touch_expand_callback.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/input_fixture.h"
#include "testing/lane_pattern.h"
#include "testing/list_items.h"

namespace KIVO::QOR {
namespace {

enum ManagerKind { LINEAR, GRID, STAGGERED };
enum Direction { DOWN, RIGHT, LEFT };  // from one item to the next

/// A list of 100 x 100 pixels in the middle of a page. The content of the page is 1000 pixels long,
/// and 200 of them are visible. The parameters are the layout manager of the list, the direction of
/// its items, and whether they are reversed.
class ListOnAPage : public InputFixture,
                    public testing::WithParamInterface<std::tuple<ManagerKind, Direction, bool>> {
protected:
    ListOnAPage() {
        const auto [kind, direction, reversed] = GetParam();
        if (kind == LINEAR) {
            manager_ = &Make<UIListLinearLayoutManager>();
        } else if (kind == GRID) {
            manager_ = &Make<UIListGridLayoutManager>();
            static_cast<UIListGridLayoutManager*>(manager_)->SetLaneInfoHelper(
                &Make<LanePattern>());
        } else {
            manager_ = &Make<UIListStaggeredGridLayoutManager>();
        }
        manager_->SetLayoutOrientation(axis_.IsVertical() ? UILayoutManager::VERTICAL
                                                          : UILayoutManager::HORIZONTAL);
        manager_->SetReverseLayoutChild(reversed);
        root_.SetLayoutDirection(direction == LEFT ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        list_.SetListCachedPool(&pool_);
        list_.SetListLayoutManager(manager_);
        manager_->SetLaneCount(GetLanes());
        Add(content_, Along(axis_, 950, 50, 100));  // lets the page scroll beyond the list
        provider_.recordsCalls = false;
        provider_.axis = axis_;
    }
    static int GetLanes() { return std::get<0>(GetParam()) == LINEAR ? 1 : 2; }
    static RectT<int> Along(LayoutAxis axis, int start, int length, int thickness) {
        const Vector2<int> corner = axis.Join(start, 0);
        const Vector2<int> size = axis.Join(length, thickness);
        return {corner.x, corner.y, size.x, size.y};
    }
    void Show(int rows) {
        provider_.Fill(rows * GetLanes());
        list_.SetProvider(&provider_);
        RunUntilIdle();
    }
    /// Returns whether the first item lies at the right or at the bottom of the list.
    bool IsMirrored() const {
        const bool isReversed = std::get<2>(GetParam());
        return (!axis_.IsVertical() && root_.IsLayoutRtl()) != isReversed;
    }
    void ScrollPageToMiddle() {
        const Vector2<int> middle = axis_.Join(400, 0);
        page_.ScrollTo(middle.x, middle.y);
        RunUntilIdle();
    }
    // The ways in which a finger moves: to the right or down, and back.
    static constexpr int FORWARD = 1;
    static constexpr int BACK = -1;

    /// Drags the list with a finger. Returns what has scrolled: "page", "list" or "".
    std::string Drag(int way) {
        ScrollPageToMiddle();
        const int pageBefore = axis_.Of(ScrollOf(page_));
        const int listBefore = axis_.Of(ScrollOf(list_));
        touch_.Down(axis_.Join<float>(100, 50));
        for (int i = 1; i <= 8; ++i) {
            Advance(FRAME);
            touch_.Move(axis_.Join<float>(100.0f + 10.0f * i * way, 50));
        }
        std::string moved = axis_.Of(ScrollOf(page_)) != pageBefore ? "page" : "";
        moved += axis_.Of(ScrollOf(list_)) != listBefore ? "list" : "";
        Advance(std::chrono::seconds(1));  // a finger that rests starts no fling
        touch_.Up();
        RunUntilIdle();
        return moved;
    }

    void SwitchListDirection() {
        list_.SetLayoutDirection(list_.IsLayoutRtl() ? LAYOUT_DIRECTION_LTR : LAYOUT_DIRECTION_RTL);
    }
    /// Returns the ids of the items in view, and where they begin.
    std::vector<std::pair<int64_t, int>> GetPlaces() {
        std::vector<std::pair<int64_t, int>> places;
        for (size_t i = 0; i < list_.GetChildCount(); ++i) {
            const UIComponent& child = *list_.GetChildAt(i);
            const auto& owner = ItemOwner::Of(*UIListComponent::GetChildComponentOwnerIn(&child));
            if (child.GetRect().Overlaps({0, 0, 100, 100})) {
                places.emplace_back(owner.item.id, axis_.Of(child.GetLeft(), child.GetTop()));
            }
        }
        std::ranges::sort(places);
        return places;
    }
    /// Scrolls the list to an end: to the left or top end for -1, to the other for 1.
    void ScrollListToEnd(int end) {
        const Vector2<int> far = axis_.Join(end * 1000, 0);
        list_.ScrollBy(far.x, far.y);
        RunUntilIdle();
    }
    /// Pulls the list beyond that end with a finger, which then rests on the screen.
    void PullBeyondEnd(int end) {
        touch_.Down(axis_.Join<float>(100, 50));
        for (int i = 1; i <= 8; ++i) {
            Tick();
            touch_.Move(axis_.Join<float>(100.0f - 10.0f * i * end, 50));
        }
        Tick();
    }

    const LayoutAxis axis_{std::get<1>(GetParam()) == DOWN};
    VectorProvider provider_;
    HoldingPool pool_;
    UIListLayoutManager* manager_ = nullptr;
    UIScrollView& page_ = Add<UIScrollView>(root_, {0, 0, 200, 200});
    UIComponentContainer& content_ = Add<UIComponentContainer>(page_, Along(axis_, 0, 1000, 200));
    UIListComponent& list_ = Add<UIListComponent>(content_, Along(axis_, 450, 100, 100));
};
INSTANTIATE_TEST_SUITE_P(All, ListOnAPage,
                         testing::Combine(testing::Values(LINEAR, GRID, STAGGERED),
                                          testing::Values(DOWN, RIGHT, LEFT), testing::Bool()));

TEST_P(ListOnAPage, ListAtItsEndLeavesDragToPage) {
    Show(3);  // 60 pixels, all in view
    EXPECT_EQ(Drag(BACK), "page");
    EXPECT_EQ(Drag(FORWARD), "page");

    Show(15);  // 300 pixels, of which 100 are in view
    for (const int end : {-1, 1}) {
        ScrollListToEnd(end);
        // The first drag would scroll beyond the end. The second scrolls away from it, and so the
        // third has room to scroll back.
        EXPECT_EQ(Drag(-end), "page") << end;
        EXPECT_EQ(Drag(end), "list") << end;
        EXPECT_EQ(Drag(-end), "list") << end;
    }
}

TEST_P(ListOnAPage, ListWithReboundTakesDragAtItsEnd) {
    Show(3);
    list_.SetReboundEffect(true);
    EXPECT_EQ(Drag(BACK), "list");
    EXPECT_EQ(Drag(FORWARD), "list");
}

TEST_P(ListOnAPage, ListWhoseItemsCannotMoveLeavesDragToPage) {
    struct NoMoves : UIItemTouchExpandBaseCallback {
        NoMoves() : UIItemTouchExpandBaseCallback(/*dragDirections=*/0, /*swipeDirections=*/0) {}
        // Enabled swipes would let the list take drags on both axes.
        bool GetItemViewSwipeEnabled() override { return false; }
        void OnSelectedChanged(UIComponentOwner&, int) override {}
        void OnSwiped(UIComponentOwner&, int) override {}
        UIComponentOwner* ChooseDropTarget(UIComponentOwner&, Candidates&, int, int) override {
            return nullptr;
        }
        bool OnMove(UIListComponent&, UIComponentOwner&, UIComponentOwner&) override {
            return false;
        }
    };
    UIItemTouchExpand& expand = Make<UIItemTouchExpand>(Make<NoMoves>());
    Show(3);
    expand.BoundToListContainer(&list_);
    EXPECT_EQ(Drag(BACK), "page");
    EXPECT_EQ(Drag(FORWARD), "page");
}

TEST_P(ListOnAPage, LayoutsLeavePulledListBeyondItsEnd) {
    Show(15);
    ScrollPageToMiddle();
    list_.SetReboundEffect(true);
    for (const int end : {-1, 1}) {
        SCOPED_TRACE(end);
        ScrollListToEnd(end);
        const auto atRest = GetPlaces();
        PullBeyondEnd(end);
        const auto pulled = GetPlaces();
        EXPECT_NE(pulled, atRest);
        for (int i = 0; i < 3; ++i) {
            list_.RequestLayout();
            Tick();
            EXPECT_EQ(GetPlaces(), pulled);
        }
        touch_.Up();
        RunUntilIdle();
        EXPECT_EQ(GetPlaces(), atRest);
    }
}

TEST_P(ListOnAPage, ListSpringsBackToItsEndDespiteChangeOfDirection) {
    Show(15);
    ScrollPageToMiddle();
    list_.SetReboundEffect(true);
    for (const int end : {-1, 1}) {
        SCOPED_TRACE(end);
        // 1. Record where the items rest at this end, in both layout directions.
        ScrollListToEnd(end);
        const auto atRest = GetPlaces();
        SwitchListDirection();
        RunUntilIdle();
        const auto atRestMirrored = GetPlaces();
        SwitchListDirection();
        RunUntilIdle();

        // 2. Change the direction while the list springs back.
        PullBeyondEnd(end);
        touch_.Up();
        Tick();
        Tick();
        EXPECT_NE(GetPlaces(), atRest);
        SwitchListDirection();
        RunUntilIdle();
        EXPECT_EQ(GetPlaces(), atRestMirrored);

        SwitchListDirection();
        RunUntilIdle();
        EXPECT_EQ(GetPlaces(), atRest);
    }
}

TEST_P(ListOnAPage, ChangeOfLayoutDirectionKeepsFirstRow) {
    provider_.itemSize = 30;
    provider_.onBind = [](ItemOwner& owner, int) {
        auto* config = QorDynamicCast<UIMarginLayoutConfig>(owner.view->GetLayoutConfig());
        config->SetMarginsRelative(2, 0, 10, 0);
    };
    list_.SetPaddingRelative(3, 0, 8, 0);
    Show(30);
    const auto focusLastWholeItem = [&] {
        const RectT<int> inside(8, 0, 84, 100);  // between the paddings, in both layout directions
        for (size_t i = 0; i < list_.GetChildCount(); ++i) {
            if (inside.Contains(list_.GetChildAt(i)->GetRect())) {
                list_.GetChildAt(i)->SetFocusableInTouchMode(true);
                list_.GetChildAt(i)->RequestFocus();
            }
        }
    };
    // Returns how far the first row in view is from the edge at which the list begins, and the
    // number of that row.
    const auto getFirstRow = [&] {
        std::pair<int, int64_t> first(100, -1);
        for (size_t i = 0; i < list_.GetChildCount(); ++i) {
            const UIComponent& child = *list_.GetChildAt(i);
            const RectT<int> frame = child.GetRect();
            const int distance = IsMirrored() ? 100 - axis_.Of(frame.Right(), frame.Bottom())
                                              : axis_.Of(frame.x, frame.y);
            if (distance > -30) {  // a row is 30 pixels long
                const auto* owner = UIListComponent::GetChildComponentOwnerIn(&child);
                first = std::min(first, {distance, owner->GetPosition() / GetLanes()});
            }
        }
        return first;
    };
    for (const bool focused : {false, true}) {
        // The last two scrolls end at the start and at the end of the list.
        for (const int offset : {400, -190, 85, -1000, 2000}) {
            SCOPED_TRACE(testing::Message() << focused << offset);
            const Vector2<int> step = axis_.Join(IsMirrored() ? -offset : offset, 0);
            list_.ScrollBy(step.x, step.y);
            RunUntilIdle();
            if (focused) {
                focusLastWholeItem();
            }
            const auto before = getFirstRow();
            for (int change = 0; change < 2; ++change) {
                root_.SetLayoutDirection(root_.IsLayoutRtl() ? LAYOUT_DIRECTION_LTR
                                                             : LAYOUT_DIRECTION_RTL);
                RunUntilIdle();
                EXPECT_EQ(getFirstRow(), before) << change;
            }
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
