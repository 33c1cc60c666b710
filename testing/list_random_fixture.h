#pragma once

#include <algorithm>
#include <random>

#include "testing/list_fixture.h"

namespace KIVO::QOR {

/// A list for tests that make random changes. The same seed leads to the same changes.
template <typename Manager>
class ListRandomFixture : public ListFixtureWith<Manager> {
protected:
    int RandomBetween(int least, int most) { return least + random_() % (most - least + 1); }
    int Count() const { return static_cast<int>(this->provider_.items.size()); }
    int AnyPosition() { return RandomBetween(0, std::max(Count() - 1, 0)); }

    /// Seeds the random numbers. Bits 0, 1 and 4 of the seed choose the direction of the list.
    /// Tests use other bits for settings of their own.
    void SetUpFromSeed(unsigned seed) {
        random_.seed(seed);
        const bool vertical = (seed & 1) == 0;
        this->manager_.SetLayoutOrientation(vertical ? UILayoutManager::VERTICAL
                                                     : UILayoutManager::HORIZONTAL);
        this->provider_.axis = LayoutAxis(vertical);
        this->manager_.SetReverseLayoutChild((seed & 2) != 0);
        this->list_.SetLayoutDirection((seed & 16) != 0 ? LAYOUT_DIRECTION_RTL
                                                        : LAYOUT_DIRECTION_LTR);
    }
    /// Shows items of random lengths, from `leastSize` to 45 pixels.
    void ShowItems(int count, int leastSize) {
        this->provider_.recordsCalls = false;
        this->provider_.Fill(count);
        for (ListItem& item : this->provider_.items) {
            item.size = RandomBetween(leastSize, 45);
        }
        this->Show();
    }

    std::mt19937 random_;
};

}  // namespace KIVO::QOR
