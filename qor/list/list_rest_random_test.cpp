// A list gets random drags, flings, jumps and changes of its data, also in the middle of each
// other. Then it has to come to rest.
#include <map>
#include <sstream>
#include <type_traits>

#include "gtest/gtest.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/transition/transition_fade.h"
#include "qor/transition/transition_scene.h"
#include "qor/transition/transition_scheduler.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/lane_pattern.h"
#include "testing/list_random_fixture.h"

namespace KIVO::QOR {
namespace {

/// An adornment that records the positions of the items when the list draws it.
struct PositionRecorder : UIListAdornment {
    // Starts afresh on each draw, so items that have left the list since the last one drop out.
    // ForEachChild then stores each child's left and top corner as the adornment sees them, which
    // ExpectAdornmentsAtItems compares with the content positions.
    void OnDraw(CanvasHolder*, UIListComponent* list, std::shared_ptr<UIState>) override {
        corners.clear();
        list->ForEachChild([this](const UIComponent& item) {
            corners[&item] = {item.GetLeft(), item.GetTop()};
        });
    }

    // The key is the component's address and serves only for lookup. It is never dereferenced
    // here.
    std::map<const UIComponent*, Vector2<int>> corners;
};

// Runs the same random actions and checks for each layout manager. The base class depends on
// Manager, so its members are reached through this-> or the using declarations below.
template <typename Manager>
class ListRestTest : public ListRandomFixture<Manager> {
protected:
    using Fixture = ListRandomFixture<Manager>;
    using Fixture::AnyPosition;
    using Fixture::Count;
    using Fixture::RandomBetween;

    static constexpr int LIST_LENGTH = 100;  // in pixels

    // The edges of an item along the list.

    int GetStart(const UIComponent& view) const {
        return this->provider_.axis.Of(view.GetLeft(), view.GetTop());
    }
    int GetEnd(const UIComponent& view) const {
        return this->provider_.axis.Of(view.GetRight(), view.GetBottom());
    }

    /// Shows 30 items. The bits of the seed choose the settings of the list, here and in
    /// SetUpFromSeed.
    void Begin(unsigned seed) {
        // The bits 4 and 8 are read independently of each other: seed 12 turns on both the
        // animation and the rebound effect, seed 3 neither. Any 16 consecutive seeds cover every
        // combination of the lowest four bits.
        this->SetUpFromSeed(seed);
        this->list_.SetItemAnimation((seed & 4) != 0 ? &defaultAnimation_ : nullptr);
        this->list_.SetReboundEffect((seed & 8) != 0);
        // The branch is discarded at compile time for the other managers, so they need no
        // SetLaneInfoHelper.
        if constexpr (std::is_same_v<Manager, UIListGridLayoutManager>) {
            this->manager_.SetLaneInfoHelper(&lanes_);
        }
        // The widest span in lanes_ is 3, so such an item takes up a whole row of the grid.
        if constexpr (!std::is_same_v<Manager, UIListLinearLayoutManager>) {
            this->manager_.SetLaneCount(3);
        }
        this->ShowItems(/*count=*/30, /*leastSize=*/10);
    }

    void ChangeData() {
        VectorProvider& provider = this->provider_;
        const int position = AnyPosition();
        provider.itemSize = RandomBetween(10, 45);
        actionLog_ << " data";
        // An empty list can only get new items.
        switch (Count() == 0 ? 0 : RandomBetween(0, 3)) {
            case 0:
                return provider.Insert(position, RandomBetween(1, 5));
            case 1:
                // The count is capped by what follows the position. With 30 items and position 28,
                // at most 2 can go, and at position 10 the cap is 5.
                return provider.Remove(position, RandomBetween(1, std::min(Count() - position, 5)));
            case 2:
                return provider.Move(position, AnyPosition());
            default:
                // The new size has to be in the data before Change is called for the position.
                provider.items[position].size = provider.itemSize;
                return provider.Change(position);
        }
    }

    // Moves the finger four times along the list, with a frame after each move, and lets go right
    // after the last frame. No frame follows the release, so the next action can interrupt
    // whatever motion it leaves.
    void DragAndThrow() {
        actionLog_ << " drag";
        Vector2<float> finger(50, 50);
        this->touch_.Down(finger);
        for (int moves = 0; moves < 4; ++moves) {
            finger += this->provider_.axis.template Join<float>(RandomBetween(-30, 30), 0);
            this->touch_.Move(finger);
            this->Tick();
        }
        this->touch_.Up();
    }

    // Changes the data while the list is out of the component tree and lets a frame pass before
    // the list returns, so the list has to catch up once it is back.
    void RemoveAndAddList() {
        actionLog_ << " leave";
        this->root_.RemoveComponent(&this->list_);
        ChangeData();
        this->Tick();
        this->root_.AddComponent(&this->list_);
    }

    void SwitchToOtherPageAndBack() {
        actionLog_ << " switch";
        TransitionScheduler scheduler;
        scheduler.SetTransition(&fade_);
        // The list comes second, so it is the page shown at the end. The cast gives both pointers
        // one type, without which the braced list would not compile.
        for (UIComponentContainer* page :
             {&otherPage_, static_cast<UIComponentContainer*>(&this->list_)}) {
            TransitionScene scene(&this->root_, page);
            scheduler.StartTransition(&scene);
            // With 0 frames, the data change before the transition has had a single frame, and the
            // next transition can begin just as early.
            for (int frames = RandomBetween(0, 12); frames > 0; --frames) {
                this->Tick();
            }
            ChangeData();
        }
    }

    void DoRandomAction() {
        UIListComponent& list = this->list_;
        // Data changes, jumps, smooth scrolls, flings and stops return without a frame, so the
        // following action meets them unfinished. Numbers from 8 up only wait.
        switch (RandomBetween(0, 9)) {
            case 0:
                return ChangeData();
            case 1:
                actionLog_ << " jump";
                return list.ScrollToPosition(AnyPosition());
            case 2:
                actionLog_ << " smooth";
                return list.SmoothScrollToPosition(AnyPosition());
            case 3: {
                actionLog_ << " fling";
                const int speed = RandomBetween(-3000, 3000);
                // The speed is given for both axes, so the fling works whichever way the list
                // runs.
                list.Fling(speed, speed);
                return;
            }
            case 4:
                actionLog_ << " stop";
                return list.StopScroll();
            case 5:
                return RemoveAndAddList();
            case 6:
                return DragAndThrow();
            case 7:
                return SwitchToOtherPageAndBack();
            default:
                actionLog_ << " wait";
                for (int frames = RandomBetween(1, 12); frames > 0; --frames) {
                    this->Tick();
                }
        }
    }

    void DoRandomActions() {
        // Only the actions of the current round stay in the log. Earlier rounds follow from the
        // seed.
        actionLog_.str("");
        for (int actions = RandomBetween(1, 4); actions > 0; --actions) {
            DoRandomAction();
        }
    }

    std::string DescribeItemsInView() const {
        std::vector<ItemOwner*> owners = this->OwnersIn(this->list_);
        // Items that merely touch an edge count as out of view: one from -20 to 0 is dropped, one
        // from -20 to 1 stays. This keeps items held beyond the edges out of the comparison.
        std::erase_if(owners, [this](const ItemOwner* owner) {
            return GetStart(*owner->view) >= LIST_LENGTH || GetEnd(*owner->view) <= 0;
        });
        return this->Describe(owners, this->provider_.axis);
    }

    void ExpectRestWithinTheEnds() {
        this->ExpectRightData();
        this->ExpectAtRest();
        EXPECT_EQ(this->list_.GetListScrollState(), UIComponent::ScrollState::IDLE);
        EXPECT_EQ(this->list_.GetOverscroll(), Vector2<int>());
        // These starting values let an empty list pass: start stays 100 and end 0, so the extent
        // is -100, and 0 owners equal 0 items.
        int start = LIST_LENGTH;
        int end = 0;
        for (const ItemOwner* owner : this->OwnersIn(this->list_)) {
            start = std::min(start, GetStart(*owner->view));
            end = std::max(end, GetEnd(*owner->view));
        }
        // The items fill the list, or there are not enough to fill it.
        const bool hasAll = std::ssize(this->OwnersIn(this->list_)) == Count();
        // Items from -5 to 110 pass. Items from 0 to 80 pass only if the list shows all its items,
        // and items from 10 to 115 fail either way.
        EXPECT_TRUE((start <= 0 && end >= LIST_LENGTH) || (hasAll && end - start < LIST_LENGTH))
            << this->ShownItems();
    }

    void ExpectLayoutsToMoveNothing() {
        if (std::is_same_v<Manager, UIListStaggeredGridLayoutManager>) {
            // The first layout may still close gaps between the items.
            this->list_.RequestLayout();
            this->RunUntilIdle();
        }
        // The snapshot is taken at rest, so any difference after the next layout comes from that
        // layout alone.
        const std::string before = DescribeItemsInView();
        this->list_.RequestLayout();
        this->RunUntilIdle();
        EXPECT_EQ(DescribeItemsInView(), before);
    }

    void ExpectAdornmentsAtItems() {
        for (const ItemOwner* owner : this->OwnersIn(this->list_)) {
            const UIComponent& view = *owner->view;
            // Each owner needs an entry from the latest draw. A failed assertion leaves only this
            // function, and the test itself stops at its own check of HasFailure.
            ASSERT_TRUE(positionRecorder_.corners.contains(&view)) << owner->Name();
            const Vector2<int> recorded = positionRecorder_.corners[&view];
            const Vector2<int> drawn = view.GetContentPosition();
            EXPECT_TRUE(recorded == drawn)
                << owner->Name() << " shows at " << drawn.x << ", " << drawn.y << ", and not at "
                << recorded.x << ", " << recorded.y;
        }
    }

    UIComponentContainer otherPage_;
    TransitionFade fade_;
    CanvasHolder canvas_;
    PositionRecorder positionRecorder_;
    std::ostringstream actionLog_;              // for the messages of failures
    LanePattern lanes_{{1, 1, 2, 1, 1, 1, 3}};  // how many lanes the items of a grid span
    UIDefaultItemAnimation defaultAnimation_;
};

using Managers = testing::Types<UIListLinearLayoutManager, UIListGridLayoutManager,
                                UIListStaggeredGridLayoutManager>;
// Each test below runs once per manager, with its own fixture object.
TYPED_TEST_SUITE(ListRestTest, Managers);

// One list lives through all 64 seeds, and the rounds of a seed build on each other: each starts
// from the data and scroll position that the last one left.
TYPED_TEST(ListRestTest, ListComesToRestWithinItsEnds) {
    for (unsigned seed = 0; seed < 64; ++seed) {
        this->Begin(seed);
        for (int round = 0; round < 10; ++round) {
            this->DoRandomActions();
            this->RunUntilIdle();
            this->ExpectRestWithinTheEnds();
            this->ExpectLayoutsToMoveNothing();
            // The EXPECT checks above let the test go on. Stopping here at the first bad round
            // keeps the seed, the round and the log matched to the failure.
            ASSERT_FALSE(this->HasFailure())
                << "seed " << seed << ", round " << round << ":" << this->actionLog_.str();
        }
    }
}

TYPED_TEST(ListRestTest, AdornmentsFindItemsWhereTheyAreDrawn) {
    // Without a canvas, the list would not draw its adornments.
    this->list_.SetUnderOverCanvas(/*under=*/&this->canvas_, /*over=*/nullptr);
    // Registered once, before the loop, because the same list serves all seeds.
    this->list_.AddListAdornment(&this->positionRecorder_);
    for (unsigned seed = 0; seed < 16; ++seed) {
        this->Begin(seed);
        for (int round = 0; round < 5; ++round) {
            this->DoRandomActions();
            // The check is handed to the run instead of following it, so that positions are
            // compared while the list still moves and not only at rest.
            this->RunUntilIdle([this] { this->ExpectAdornmentsAtItems(); });
            ASSERT_FALSE(this->HasFailure())
                << "seed " << seed << ", round " << round << ":" << this->actionLog_.str();
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
