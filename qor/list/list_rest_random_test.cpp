// Fingers, flings, jumps and changes come as they like, also in the middle of each other. Then the
// list is left alone, and has to come to rest.
#include <random>
#include <sstream>
#include <type_traits>

#include "base/logger.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "testing/lane_pattern.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

template <typename Manager>
class ListRestTest : public ListFixtureWith<Manager> {
protected:
    ListRestTest() { SetGlobalLogLevel(Logger::WARN); }
    ~ListRestTest() override { SetGlobalLogLevel(Logger::INFO); }

    int Between(int least, int most) { return least + random_() % (most - least + 1); }
    int Count() const { return static_cast<int>(this->provider_.items.size()); }
    int AnyPosition() { return Between(0, std::max(Count() - 1, 0)); }
    int Along(const UIComponent& view, int side) const {
        return side < 0 ? this->provider_.axis.Of(view.GetLeft(), view.GetTop())
                        : this->provider_.axis.Of(view.GetRight(), view.GetBottom());
    }

    /// The bits of the seed choose the settings.
    void Begin(unsigned seed) {
        random_.seed(seed);
        const bool vertical = (seed & 1) == 0;
        this->manager_.SetLayoutOrientation(vertical ? UILayoutManager::VERTICAL
                                                     : UILayoutManager::HORIZONTAL);
        this->provider_.axis = LayoutAxis(vertical);
        this->manager_.SetReverseLayoutChild((seed & 2) != 0);
        this->list_.SetItemAnimation((seed & 4) != 0 ? &itemAnimation_ : nullptr);
        this->list_.SetReboundEffect((seed & 8) != 0);
        this->list_.SetLayoutDirection((seed & 16) != 0 ? LAYOUT_DIRECTION_RTL
                                                        : LAYOUT_DIRECTION_LTR);
        if constexpr (std::is_same_v<Manager, UIListGridLayoutManager>) {
            this->manager_.SetLaneInfoHelper(&lanes_);
        }
        if constexpr (!std::is_same_v<Manager, UIListLinearLayoutManager>) {
            this->manager_.SetLaneCount(3);
        }
        this->provider_.takesNotes = false;
        this->provider_.Fill(30);
        for (ListItem& item : this->provider_.items) {
            item.size = Between(10, 45);
        }
        this->Show();
    }

    void ChangeData() {
        VectorProvider& provider = this->provider_;
        const int position = AnyPosition();
        provider.itemSize = Between(10, 45);
        story_ << " data";
        switch (Count() == 0 ? 0 : Between(0, 3)) {
            case 0:
                return provider.Insert(position, Between(1, 5));
            case 1:
                return provider.Remove(position, Between(1, std::min(Count() - position, 5)));
            case 2:
                return provider.Move(position, AnyPosition());
            default:
                provider.items[position].size = provider.itemSize;
                return provider.Change(position);
        }
    }

    void DragAndThrow() {
        story_ << " drag";
        Vector2<float> finger(50, 50);
        this->touch_.Down(finger);
        for (int moves = 0; moves < 4; ++moves) {
            finger += this->provider_.axis.template Join<float>(Between(-30, 30), 0);
            this->touch_.Move(finger);
            this->Tick();
        }
        this->touch_.Up();
    }

    void LeaveTheWindowAndReturn() {
        story_ << " leave";
        this->root_.RemoveComponent(&this->list_);
        ChangeData();
        this->Tick();
        this->root_.AddComponent(&this->list_);
    }

    void Act() {
        UIListComponent& list = this->list_;
        switch (Between(0, 8)) {
            case 0:
                return ChangeData();
            case 1:
                story_ << " jump";
                return list.ScrollToPosition(AnyPosition());
            case 2:
                story_ << " smooth";
                return list.SmoothScrollToPosition(AnyPosition());
            case 3: {
                story_ << " fling";
                const int speed = Between(-3000, 3000);
                list.Fling(speed, speed);
                return;
            }
            case 4:
                story_ << " stop";
                return list.StopScroll();
            case 5:
                return LeaveTheWindowAndReturn();
            case 6:
                return DragAndThrow();
            default:
                story_ << " wait";
                for (int frames = Between(1, 12); frames > 0; --frames) {
                    this->Tick();
                }
        }
    }

    std::string InSight() const {
        std::vector<ItemOwner*> owners = this->OwnersIn(this->list_);
        std::erase_if(owners, [this](const ItemOwner* owner) {
            return Along(*owner->view, -1) >= 100 || Along(*owner->view, 1) <= 0;
        });
        return this->Describe(owners, this->provider_.axis);
    }

    void ExpectRestWithinTheEnds() {
        this->ExpectRightData();
        this->ExpectAtRest();
        EXPECT_EQ(this->list_.GetListScrollState(), UIComponent::ScrollState::IDLE);
        EXPECT_EQ(this->list_.GetOverscroll(), Vector2<int>());
        int start = 100;
        int end = 0;
        for (const ItemOwner* owner : this->OwnersIn(this->list_)) {
            start = std::min(start, Along(*owner->view, -1));
            end = std::max(end, Along(*owner->view, 1));
        }
        const bool all = std::ssize(this->OwnersIn(this->list_)) == Count();
        EXPECT_TRUE((start <= 0 && end >= 100) || (all && end - start < 100)) << this->Shown();
    }

    /// A staggered grid may close the gaps between its items in the first of two layouts.
    void ExpectToStayThroughLayouts() {
        if (std::is_same_v<Manager, UIListStaggeredGridLayoutManager>) {
            this->list_.RequestLayout();
            this->Settle();
        }
        const std::string before = InSight();
        this->list_.RequestLayout();
        this->Settle();
        EXPECT_EQ(InSight(), before);
    }

    std::mt19937 random_;
    std::ostringstream story_;
    LanePattern lanes_{{1, 1, 2, 1, 1, 1, 3}};
    UIDefaultItemAnimation itemAnimation_;
};

using Managers = testing::Types<UIListLinearLayoutManager, UIListGridLayoutManager,
                                UIListStaggeredGridLayoutManager>;
TYPED_TEST_SUITE(ListRestTest, Managers);

TYPED_TEST(ListRestTest, WhateverHappensTheListComesToRestWithinItsEnds) {
    for (unsigned seed = 0; seed < 64; ++seed) {
        this->Begin(seed);
        for (int round = 0; round < 10; ++round) {
            this->story_.str("");
            for (int acts = this->Between(1, 4); acts > 0; --acts) {
                this->Act();
            }
            this->Settle();
            this->ExpectRestWithinTheEnds();
            this->ExpectToStayThroughLayouts();
            ASSERT_FALSE(this->HasFailure())
                << "seed " << seed << ", round " << round << ":" << this->story_.str();
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
