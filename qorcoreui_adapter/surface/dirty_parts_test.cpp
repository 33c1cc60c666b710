/*
 * Checks how DirtyParts joins rectangles: first on a small worked case, then on random input
 * against three rules, namely few parts, nothing lost and no overlap.
 */
#include "qorcoreui_adapter/surface/dirty_parts.h"

#include <algorithm>
#include <random>
#include <vector>

#include "gmock/gmock.h"

namespace KIVO::QOR {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

TEST(DirtyParts, JoinsOnlyWhatIsNear) {
    const RectT<int> clock{0, 0, 200, 50};
    const RectT<int> progressBar{0, 2000, 1000, 50};
    DirtyParts parts;
    parts.Add(clock);
    // Joining the two would draw 1000 * 2050 - 10000 - 50000 = 1990000 pixels in vain, far above
    // the limit of 32768.
    parts.Add(progressBar);
    parts.Add({0, 0, 0, 3000});  // empty
    EXPECT_THAT(parts.GetRects(), ElementsAre(clock, progressBar));

    // Here the join wastes only 300 * 50 - 10000 - 3600 = 1400 pixels.
    parts.Add({210, 10, 90, 40});  // beside the clock
    EXPECT_THAT(parts.GetRects(), UnorderedElementsAre(RectT<int>{0, 0, 300, 50}, progressBar));

    // Joined with the first part, it reaches down to y = 2010 and so overlaps the bar, which a
    // second join then takes in.
    parts.Add({100, 0, 10, 2010});  // crosses both
    EXPECT_THAT(parts.GetRects(), ElementsAre(RectT<int>{0, 0, 1000, 2050}));
}

TEST(DirtyParts, HoldsAllThatWasAddedInFewSeparateRectangles) {
    // The fixed seed gives the same rectangles in every run.
    std::mt19937 random(1);
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    for (int round = 0; round < 200; ++round) {
        DirtyParts parts;
        std::vector<RectT<int>> added;
        for (int i = 0; i < 30; ++i) {
            added.push_back({below(4000), below(4000), 1 + below(300), 1 + below(300)});
            parts.Add(added.back());
        }
        const std::span<const RectT<int>> rects = parts.GetRects();
        EXPECT_LE(rects.size(), 8u);
        for (const RectT<int>& rect : added) {
            EXPECT_TRUE(std::ranges::any_of(
                rects, [&](const RectT<int>& part) { return part.Contains(rect); }));
        }
        for (const RectT<int>& one : rects) {
            EXPECT_EQ(std::ranges::count_if(
                          rects, [&](const RectT<int>& other) { return other.Overlaps(one); }),
                      1)
                << "only itself";
        }
    }
}

}  // namespace KIVO::QOR
