// Whatever others change in a staggered grid, its beginning looks as if it had been built anew.
#include <algorithm>
#include <array>
#include <map>
#include <random>

#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

/// Two lanes. Every seventh item spans both.
class StaggeredStart : public ListFixtureWith<UIListStaggeredGridLayoutManager> {
protected:
    StaggeredStart() {
        provider_.onBind = [this](ItemOwner& owner, int) {
            manager_.VerifyLayoutConfig(*owner.view);
            manager_.SetFullLane(owner.view.get(), owner.item.id % 7 == 3);
        };
        provider_.takesNotes = false;
        manager_.SetLaneCount(2);
    }

    int RandomBetween(int least, int most) {
        return std::uniform_int_distribution(least, most)(random_);
    }
    void Begin(unsigned seed) {
        random_.seed(seed);
        list_.SetProvider(&Make<VectorProvider>());
        list_.SetItemAnimation(seed % 2 != 0 ? &animation_ : nullptr);
        provider_.Fill(200);
        for (ListItem& item : provider_.items) {
            item.size = RandomBetween(1, 6) * 8;
        }
        Show();
    }
    void Act() {
        const int first = manager_.GetLayoutPosition(manager_.GetShownChildOfIndex(0));
        const int shown = std::clamp(first, 0, 150);
        const int at = shown + RandomBetween(-shown / 4, 15);
        const int other = shown + RandomBetween(-shown / 4, 15);
        switch (RandomBetween(0, 3)) {
            case 0:
                return list_.ScrollToPosition(std::array{0, 40, 120, 199}[RandomBetween(0, 3)]);
            case 1:
                provider_.itemSize = 8 * (1 + at % 6);
                return provider_.Insert(at, 1 + other % 3);
            case 2:
                return provider_.Remove(at, 1 + other % 3);
            default:
                return provider_.Move(at, other);
        }
    }
    void Rest() {
        RunUntilIdle();
        animation_.EndAnimations();
        RunUntilIdle();
    }
    /// The corners of the items in view, by their positions.
    std::map<int, std::pair<int, int>> Corners() const {
        std::map<int, std::pair<int, int>> corners;
        for (const ItemOwner* owner : OwnersIn(list_)) {
            const RectT<int> rect = owner->view->GetRect();
            if (rect.Overlaps({0, 0, 100, 100})) {
                corners[owner->GetPosition()] = {rect.x, rect.y};
            }
        }
        return corners;
    }

    std::mt19937 random_;
};

TEST_F(StaggeredStart, LooksAsIfItHadBeenBuiltAnew) {
    for (unsigned seed = 2400; seed < 2500; ++seed) {
        Begin(seed);
        for (int left = RandomBetween(2, 7); left > 0; --left) {
            Act();
            if (RandomBetween(0, 2) > 0 || left == 1) {
                Rest();
            }
        }
        for (int i = 0; i < 60; ++i) {
            list_.ScrollBy(0, -100);
        }
        RunUntilIdle();
        const auto corners = Corners();
        list_.SetProvider(&Make<VectorProvider>());
        Show();
        EXPECT_EQ(corners, Corners()) << "seed " << seed;
    }
}

}  // namespace
}  // namespace KIVO::QOR
