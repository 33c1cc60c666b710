// Tests the linear, grid and staggered layout managers with random changes of their lists.
#include <array>
#include <climits>
#include <numeric>
#include <optional>

#include "gtest/gtest.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "testing/lane_pattern.h"
#include "testing/list_random_fixture.h"

namespace KIVO::QOR {
namespace {

// Linear, Grid and Staggered adapt the test to one kind of layout manager each. They are created
// when the list already has its manager. SetLaneCount is called for each new lane count.
// ExpectPlaces checks where the shown children lie in the list, which has 100 x 100 pixels.

struct Linear {
    using Manager = UIListLinearLayoutManager;

    Linear(Manager& /*manager*/, VectorProvider& /*provider*/) {}
    void SetLaneCount(int /*count*/) {}

    /// Expects that each child begins where the previous one ends, and that the children fill the
    /// list if there are enough items.
    void ExpectPlaces(const Manager& manager, const std::vector<ItemOwner*>& shown) const {
        const LayoutAxis axis(manager.CanScrollVertically());
        const bool reversed =
            manager.GetReverseLayoutChild() != (!axis.IsVertical() && manager.IsLayoutRTL());
        // Measured from the side of the first item.
        const auto startOf = [&](const ItemOwner* owner) {
            const int start = axis.Of(owner->view->GetLeft(), owner->view->GetTop());
            return reversed ? 100 - start - owner->item.size : start;
        };
        const int start = startOf(shown.front());
        int end = start;
        for (const ItemOwner* owner : shown) {
            EXPECT_EQ(startOf(owner), end);
            end += owner->item.size;
        }
        if (std::ssize(shown) < manager.GetItemCount()) {
            EXPECT_LE(start, 0);
            EXPECT_GE(end, 100);
        } else if (end - start < 100) {
            EXPECT_EQ(manager.GetLoadFromEnd() ? 100 - end : start, 0);
        }
    }
};

/// The lane size of an item follows from its id, so the item keeps it when it moves. The caches of
/// the lane helper are enabled for odd lane counts.
struct Grid : UILaneInfoHelper {
    using Manager = UIListGridLayoutManager;

    Grid(Manager& manager, VectorProvider& provider) : grid(manager), items(provider.items) {
        grid.SetLaneInfoHelper(this);
    }
    void SetLaneCount(int count) {
        grid.SetLaneCount(count);
        SetLaneIndexCacheEnabled(count % 2 == 1);
        SetLaneGroupIndexCacheEnabled(count % 2 == 1);
    }
    int GetLaneSize(int position) override {
        return std::min(std::array{1, 2, 1, 1, 3}[items.at(position).id % 5], grid.GetLaneCount());
    }

    /// Expects that each item has the lane that a helper without caches computes, that the items of
    /// a line have the same start and length, and that each line begins where the previous one
    /// ends. The lines fill the list if there are enough items.
    void ExpectPlaces(const Manager& manager, const std::vector<ItemOwner*>& shown) {
        const LayoutAxis axis(manager.CanScrollVertically());
        const bool reversed =
            manager.GetReverseLayoutChild() != (!axis.IsVertical() && manager.IsLayoutRTL());
        LanePattern uncached(std::vector<int>(items.size()));
        std::ranges::generate(uncached.sizes, [&, i = 0]() mutable { return GetLaneSize(i++); });
        std::optional<std::pair<int, int>> line;  // start and end of the previous item's line
        for (const ItemOwner* owner : shown) {
            const Area area = AreaOf(*owner->view);
            const int length = axis.Of(area.width, area.height);
            const int start =
                reversed ? 100 - axis.Of(area.x, area.y) - length : axis.Of(area.x, area.y);
            const int lane = uncached.GetLaneIndex(owner->GetLayoutPosition(), grid.GetLaneCount());
            EXPECT_EQ(Manager::GetLayoutConfig(owner->view.get())->GetLaneIndex(), lane);
            EXPECT_GE(length, owner->item.size);
            if (!line) {
                EXPECT_TRUE(start <= 0 || shown.size() == items.size());
            } else if (lane == 0) {
                EXPECT_EQ(start, line->second);
            } else {
                EXPECT_EQ(std::pair(start, start + length), *line);
            }
            line = {start, start + length};
        }
        EXPECT_TRUE(line->second >= 100 || shown.size() == items.size());
    }

    Manager& grid;
    const std::vector<ListItem>& items;
};

/// Every seventh item spans all lanes.
struct Staggered {
    using Manager = UIListStaggeredGridLayoutManager;

    Staggered(Manager& manager, VectorProvider& provider) : grid(manager) {
        provider.onBind = [&manager](ItemOwner& owner, int) {
            manager.VerifyLayoutConfig(*owner.view);
            manager.SetFullLane(owner.view.get(), owner.item.id % 7 == 3);
        };
    }
    void SetLaneCount(int count) { grid.SetLaneCount(count); }

    /// Expects that each child lies in its lane, and begins behind the previous child there. In a
    /// reversed list too, the children are sorted from the start to the end.
    void ExpectPlaces(const Manager& manager, const std::vector<ItemOwner*>& shown) const {
        const LayoutAxis axis(manager.CanScrollVertically());
        const int count = manager.GetLaneCount();
        // From right to left, the pixels that the lanes leave over lie at the left.
        const int firstLaneStart = axis.IsVertical() && manager.IsLayoutRTL() ? 100 % count : 0;
        std::vector<int> ends(count, INT_MIN);
        for (const ItemOwner* owner : shown) {
            const Area area = AreaOf(*owner->view);
            const auto& config = *Manager::GetLayoutConfig(owner->view.get());
            const int first = config.GetLaneIndex();
            const bool full = config.IsFullLane();
            ASSERT_GE(first, 0);
            EXPECT_EQ(axis.Of(area.y, area.x), full ? 0 : firstLaneStart + first * (100 / count));
            EXPECT_EQ(axis.Of(area.height, area.width), full ? 100 : 100 / count);
            for (int lane = first; lane < (full ? count : first + 1); ++lane) {
                EXPECT_GE(axis.Of(area.x, area.y), ends[lane]) << owner->Name();
                ends[lane] = axis.Of(area.x, area.y) + owner->item.size;
            }
        }
    }

    Manager& grid;
};

using Kinds = testing::Types<Linear, Grid, Staggered>;

template <typename Kind>
class ListLayoutRandomTest : public ListRandomFixture<typename Kind::Manager> {
protected:
    using Fixture = ListRandomFixture<typename Kind::Manager>;
    using Fixture::AnyPosition;
    using Fixture::Count;
    using Fixture::RandomBetween;

    int AnyDistance() {
        // One in 20 distances is as long as possible.
        return RandomBetween(0, 19) > 0 ? RandomBetween(-150, 150)
                                        : std::array{-INT_MAX, INT_MAX}[RandomBetween(0, 1)];
    }

    /// Shows 60 items. The bits of the seed choose the settings of the list.
    void Begin(unsigned seed) {
        this->SetUpFromSeed(seed);
        this->list_.SetItemAnimation((seed & 4) != 0 ? &this->animation_ : nullptr);
        this->manager_.SetLoadFromEnd((seed & 8) != 0);
        kind_.SetLaneCount(3);
        this->ShowItems(/*count=*/60, /*leastSize=*/5);
    }

    void ChangeData() {
        VectorProvider& provider = this->provider_;
        // Half of the changes are near the first item in view.
        const int firstShown =
            this->manager_.GetLayoutPosition(this->manager_.GetShownChildOfIndex(0));
        const int position =
            RandomBetween(0, 1) == 0
                ? AnyPosition()
                : std::clamp(firstShown + RandomBetween(-2, 5), 0, std::max(Count() - 1, 0));
        const int maxCount = std::min(Count() - position, 8);
        // An empty list can only get new items.
        switch (Count() == 0 ? 0 : RandomBetween(0, 3)) {
            case 0:
                provider.itemSize = RandomBetween(5, 45);
                return provider.Insert(position, RandomBetween(1, 8));
            case 1:
                // One in 40 removals empties the list.
                return RandomBetween(0, 39) > 0
                           ? provider.Remove(position, RandomBetween(1, maxCount))
                           : provider.Remove(0, Count());
            case 2:
                return provider.Move(position, AnyPosition());
            default:
                provider.items[position].size = RandomBetween(5, 45);
                return provider.Change(position, RandomBetween(1, maxCount));
        }
    }

    void Act() {
        switch (RandomBetween(0, 9)) {
            case 0:
                return this->list_.ScrollToPosition(AnyPosition());
            case 1:
                return this->manager_.ScrollToPositionWithOffset(AnyPosition(), AnyDistance());
            case 2:
                return kind_.SetLaneCount(RandomBetween(1, 5));
            case 3:
                return this->animation_.EndAnimations();
            case 4:
            case 5:
            case 6:
                return ChangeData();
            default:
                return this->list_.ScrollBy(AnyDistance(), AnyDistance());
        }
    }

    /// Expects that the shown items have consecutive positions, and that each has its data and its
    /// place.
    void ExpectItemsInPlace() {
        const std::vector<ItemOwner*> shown = this->OwnersIn(this->list_);
        std::vector<int> positions;
        for (const ItemOwner* owner : shown) {
            positions.push_back(owner->GetLayoutPosition());
        }
        if (positions.empty()) {
            return;
        }
        std::ranges::sort(positions);
        std::vector<int> consecutive(positions.size());
        std::iota(consecutive.begin(), consecutive.end(), positions.front());
        EXPECT_EQ(positions, consecutive);
        this->ExpectRightData();
        kind_.ExpectPlaces(this->manager_, shown);
    }

    void ExpectFullyVisible(int position) {
        UIComponent* item = this->manager_.FindChildViewByPosition(position);
        ASSERT_NE(item, nullptr) << position;
        const int start = this->provider_.axis.Of(item->GetLeft(), item->GetTop());
        const int end = this->provider_.axis.Of(item->GetRight(), item->GetBottom());
        EXPECT_TRUE(start >= 0 && end <= 100) << position;
    }

    Kind kind_{this->manager_, this->provider_};
};

TYPED_TEST_SUITE(ListLayoutRandomTest, Kinds);

TYPED_TEST(ListLayoutRandomTest, RandomChangesLeaveItemsInPlace) {
    for (unsigned seed = 0; seed < 32; ++seed) {
        this->Begin(seed);
        for (int frame = 0; frame < 100; ++frame) {
            for (int acts = this->RandomBetween(1, 3); acts > 0; --acts) {
                this->Act();
            }
            // In one of four frames, the list also jumps to an item, which then has to be in view.
            const int target =
                this->RandomBetween(0, 3) == 0 && this->Count() > 0 ? this->AnyPosition() : -1;
            if (target >= 0) {
                this->list_.ScrollToPosition(target);
            }

            this->Window().DoTraverseHierarchy();  // runs the layout pass
            this->ExpectItemsInPlace();
            if (target >= 0) {
                this->ExpectFullyVisible(target);
            }
            ASSERT_FALSE(this->HasFailure())
                << "seed " << seed << ", frame " << frame << ": " << this->ShownItems();
        }
        EXPECT_EQ(this->ShownItems().empty(), this->Count() == 0) << "seed " << seed;
        this->animation_.EndAnimations();
        this->ExpectAtRest();
    }
}

}  // namespace
}  // namespace KIVO::QOR
