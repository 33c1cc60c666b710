#include "qor/widget/data/item_cache.h"

#include "gmock/gmock.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {
namespace {

/// Has items at the positions 3, 4 and 7.
class ItemCacheTest : public testing::Test {
protected:
    ItemCacheTest() {
        cache_.Put({7, &at7_});
        cache_.Put({3, &at3_});
        cache_.Put({4, &at4_});
    }

    UIComponent at3_;
    UIComponent at4_;
    UIComponent at7_;
    ItemCache cache_;
};

TEST_F(ItemCacheTest, ShiftMovesItemsBehindInsertedOnes) {
    cache_.Shift({.start = 4, .removed = 0, .inserted = 2});  // before the item at 4
    EXPECT_EQ(cache_.Find(3), &at3_);
    EXPECT_EQ(cache_.Find(4), nullptr);
    EXPECT_EQ(cache_.Find(4 + 2), &at4_);
    EXPECT_EQ(cache_.Find(7 + 2), &at7_);
}

TEST_F(ItemCacheTest, TakeOutRemovesOnlyItemsInRange) {
    EXPECT_EQ(cache_.TakeOut(/*from=*/4, /*to=*/7)->component, &at4_);
    EXPECT_FALSE(cache_.TakeOut(/*from=*/4, /*to=*/7));
}

TEST_F(ItemCacheTest, ForgetKeepsItemWithoutItsComponent) {
    cache_.Forget(&at3_);
    EXPECT_EQ(cache_.Find(3), nullptr);
    EXPECT_EQ(cache_.LowerBound(4), 1u);  // the item at 3 still comes before that at 4
}

}  // namespace
}  // namespace KIVO::QOR
