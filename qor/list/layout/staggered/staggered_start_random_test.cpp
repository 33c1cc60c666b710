// Tests that a staggered grid, after random scrolls and changes of its data, begins like a new grid
// with the same data.
#include <algorithm>
#include <array>
#include <map>
#include <random>
#include <utility>

#include "gtest/gtest.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

/// A staggered grid with two lanes. Every seventh item spans both.
class StaggeredStart : public ListFixtureWith<UIListStaggeredGridLayoutManager> {
protected:
    StaggeredStart() {
        provider_.onBind = [this](ItemOwner& owner, int) {
            manager_.VerifyLayoutConfig(*owner.view);
            manager_.SetFullLane(owner.view.get(), owner.item.id % 7 == 3);
        };
        provider_.recordsCalls = false;
        manager_.SetLaneCount(2);
    }

    int RandomBetween(int least, int most) {
        return std::uniform_int_distribution(least, most)(random_);
    }
    /// Gives the list another provider, which is empty. The grid then forgets all lanes.
    void ForgetLanes() { list_.SetProvider(&Make<VectorProvider>()); }
    /// Shows 200 items of random lengths. Odd seeds use an item animation.
    void ShowRandomItems(unsigned seed) {
        random_.seed(seed);
        ForgetLanes();
        list_.SetItemAnimation(seed % 2 != 0 ? &animation_ : nullptr);
        provider_.Fill(200);
        for (ListItem& item : provider_.items) {
            item.size = RandomBetween(1, 6) * 8;
        }
        Show();
    }
    /// Jumps to an item, or changes items before and among the visible ones.
    void JumpOrChangeData() {
        const int firstChild = manager_.GetLayoutPosition(manager_.GetShownChildOfIndex(0));
        const int first = std::clamp(firstChild, 0, 150);  // leaves room for the positions below
        const int position = first + RandomBetween(-first / 4, 15);
        const int destination = first + RandomBetween(-first / 4, 15);
        const int count = 1 + destination % 3;
        switch (RandomBetween(0, 3)) {
            case 0:
                return list_.ScrollToPosition(std::array{0, 40, 120, 199}[RandomBetween(0, 3)]);
            case 1:
                provider_.itemSize = 8 * (1 + position % 6);
                return provider_.Insert(position, count);
            case 2:
                return provider_.Remove(position, count);
            default:
                return provider_.Move(position, destination);
        }
    }
    /// Waits until nothing moves.
    void WaitForRest() {
        RunUntilIdle();
        animation_.EndAnimations();
        RunUntilIdle();
    }
    /// Returns the top left corners of the visible items, by position.
    std::map<int, std::pair<int, int>> Corners() const {
        std::map<int, std::pair<int, int>> corners;
        for (const ItemOwner* owner : OwnersIn(list_)) {
            const RectT<int> rect = owner->view->GetRect();
            if (rect.Overlaps({0, 0, 100, 100})) {  // the visible part of the list
                corners[owner->GetPosition()] = {rect.x, rect.y};
            }
        }
        return corners;
    }

    std::mt19937 random_;
};

TEST_F(StaggeredStart, BeginsLikeNewGridWithSameData) {
    for (unsigned seed = 2400; seed < 2500; ++seed) {
        ShowRandomItems(seed);
        for (int remaining = RandomBetween(2, 7); remaining > 0; --remaining) {
            JumpOrChangeData();
            if (RandomBetween(0, 2) > 0 || remaining == 1) {
                WaitForRest();
            }
        }
        // Scroll to the beginning, at most a page at a time.
        for (int i = 0; i < 60; ++i) {
            list_.ScrollBy(0, -100);
        }
        RunUntilIdle();
        const auto corners = Corners();
        ForgetLanes();
        Show();  // the same data, as in a new grid
        EXPECT_EQ(corners, Corners()) << "seed " << seed;
    }
}

}  // namespace
}  // namespace KIVO::QOR
