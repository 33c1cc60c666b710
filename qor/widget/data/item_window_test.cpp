/*
 * Drives an ItemWindow by itself and checks which positions it asks for, with no components or
 * layout. Load plays the part of the container: it runs one whole load and returns the positions
 * in the order of the requests. The tests choose an origin item, load, and compare these positions
 * and the state of the window. Without a move between two loads, the second one keeps the origin
 * item of the first.
 */
#include "qor/widget/data/item_window.h"

#include <numeric>
#include <vector>

#include "gmock/gmock.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;

constexpr size_t NONE = ItemWindow::NONE;

/// Loads the items for a viewport in which this number of items fits. Returns the positions that
/// the window has asked for.
std::vector<size_t> Load(ItemWindow& window, size_t itemsInViewport) {
    std::vector<size_t> positions;
    window.BeginLoad();
    for (size_t n = 0;; ++n) {
        const size_t position = window.RequestPosition(n);
        // The data and the fill items may run out first: with 3 items and room for 5, n = 3 gets
        // NONE, and CountFilled is never called.
        if (position == NONE) {
            break;
        }
        positions.push_back(position);
        // With room for 3 and 2 extra items on each side, the window takes 2 + 1 + 2 = 5 calls,
        // after n = 2 to 6. So 7 items are loaded.
        if (n + 1 >= itemsInViewport && window.CountFilled()) {
            break;
        }
    }
    window.EndLoad();
    return positions;
}

TEST(ItemWindow, EarlierItemsFillTheViewportAtTheEndOfTheData) {
    ItemWindow window;
    window.SetCount(10);
    // No load has found the last possible origin item yet, so 8 is not limited to 6.
    ASSERT_TRUE(window.MoveTo(8));
    // After the items 8 and 9, the data end. So the fill items 7 and 6 follow.
    EXPECT_THAT(Load(window, /*itemsInViewport=*/4), ElementsAre(8, 9, 7, 6));
    EXPECT_EQ(window.GetBase(), 6u);
    EXPECT_TRUE(window.IsAtEnd());
    EXPECT_FALSE(window.MoveTo(9)) << "the window is at the end already";
}

TEST(ItemWindow, ReleaseFillItemsKeepsVisibleItems) {
    ItemWindow window;
    window.SetCount(10);
    window.MoveTo(8);
    Load(window, /*itemsInViewport=*/4);  // with the fill items 7 and 6
    window.SetLaidOut();
    // Without the fill items, the window would begin at 8. Item 7 is still visible, so the base
    // stops there.
    EXPECT_TRUE(window.ReleaseFillItems(/*firstVisible=*/7));
    EXPECT_EQ(window.GetBase(), 7u);
}

TEST(ItemWindow, WideningAddsItemsUntilTheNextMove) {
    ItemWindow window;
    window.SetCount(100);
    window.MoveTo(50);
    EXPECT_THAT(Load(window, /*itemsInViewport=*/2), ElementsAre(50, 51));
    window.Widen(2, /*atEnd=*/true);
    EXPECT_THAT(Load(window, /*itemsInViewport=*/2), ElementsAre(50, 51, 52, 53));
    // Adds to the first widening, so 52 and 53 stay. The base becomes 49, but not the origin item.
    window.Widen(1, /*atEnd=*/false);
    EXPECT_THAT(Load(window, /*itemsInViewport=*/2), ElementsAre(49, 50, 51, 52, 53));
    EXPECT_EQ(window.GetOriginItem(), 50u);
    window.MoveTo(51);
    EXPECT_THAT(Load(window, /*itemsInViewport=*/2), ElementsAre(51, 52));
}

TEST(ItemWindow, WindowCanBeWidenedToADistantItem) {
    ItemWindow window;
    window.SetCount(100);
    for (const size_t position : {46, 55}) {
        // In the second round, the origin item is 50 already. MoveTo would do nothing then, and
        // the widening to 46 would remain.
        window.ReloadAt(50);
        Load(window, /*itemsInViewport=*/2);
        EXPECT_FALSE(window.WidenTo(51)) << "the viewport has this item";
        EXPECT_TRUE(window.WidenTo(position));
        const std::vector<size_t> loaded = Load(window, /*itemsInViewport=*/2);
        EXPECT_EQ(loaded.front(), std::min<size_t>(position, 50));
        EXPECT_EQ(loaded.back(), std::max<size_t>(position, 51));
        EXPECT_EQ(window.GetOriginItem(), 50u);
        EXPECT_EQ(window.GetWidening(), 0u);
    }
}

TEST(ItemWindow, WindowWithAllItemsIsAtBothEnds) {
    ItemWindow window;
    window.SetCount(3);
    window.ReloadAt(0);
    EXPECT_THAT(Load(window, /*itemsInViewport=*/5), ElementsAre(0, 1, 2));
    EXPECT_TRUE(window.IsAtStart() && window.IsAtEnd());
}

TEST(ItemWindow, NegativeCountStandsForNoItems) {
    ItemWindow window;
    window.SetCount(3);
    window.ReloadAt(0);
    Load(window, /*itemsInViewport=*/5);
    window.SetCount(static_cast<size_t>(-1));
    EXPECT_THAT(Load(window, /*itemsInViewport=*/5), ElementsAre());
}

TEST(ItemWindow, ExtraItemsAreLoadedOnBothSidesOfTheViewport) {
    ItemWindow window;
    window.SetCount(100);
    // Has to come before the move, which applies it.
    window.SetExtraItems(2);
    window.MoveTo(50);
    // 2 extra items, 3 from the origin item on, and 2 extra items.
    EXPECT_THAT(Load(window, /*itemsInViewport=*/3), ElementsAre(48, 49, 50, 51, 52, 53, 54));
    EXPECT_EQ(window.GetOriginItem(), 50u);
    EXPECT_EQ(window.GetViewportEnd(), 53u);
}

TEST(ItemWindow, FewerExtraItemsAreLoadedNearTheStart) {
    ItemWindow window;
    window.SetCount(100);
    window.SetExtraItems(2);
    window.MoveTo(1);
    EXPECT_EQ(window.GetBase(), 0u);
    EXPECT_EQ(window.GetOriginItem(), 1u);
}

TEST(ItemWindow, SecondLoadBeforeSetLaidOutLoadsTheSameItems) {
    ItemWindow window;
    window.SetCount(10);
    window.MoveTo(9);
    // The first load ends with the base at 7. The second one still has to begin at 9 and ask for
    // 9, 8, 7.
    EXPECT_EQ(Load(window, /*itemsInViewport=*/3), Load(window, /*itemsInViewport=*/3));
}

TEST(ItemWindow, WindowIsLoadedUntilItsNextMove) {
    ItemWindow window;
    window.SetCount(10);
    window.MoveTo(9);
    Load(window, /*itemsInViewport=*/3);
    EXPECT_TRUE(window.IsLoaded());
    window.MoveTo(2);
    EXPECT_FALSE(window.IsLoaded());
}

}  // namespace
}  // namespace KIVO::QOR
