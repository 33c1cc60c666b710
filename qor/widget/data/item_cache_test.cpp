#include "qor/widget/data/item_cache.h"

#include "gmock/gmock.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {
namespace {

TEST(ItemCache, ItemsMoveWhenOthersAreInsertedBeforeThem) {
    UIComponent a, b, c;
    ItemCache cache;
    cache.Put({7, &c});  // at position 7
    cache.Put({3, &a});
    cache.Put({4, &b});
    cache.Shift({.start = 4, .removed = 0, .inserted = 2});
    EXPECT_EQ(cache.Find(4), nullptr);
    EXPECT_EQ(cache.Find(6), &b);
    EXPECT_EQ(cache.Find(9), &c);

    // Of the items at 3, 6 and 9, only the second is in the range from 4 up to, and without, 9.
    EXPECT_EQ(cache.TakeOut(4, 9)->component, &b);
    EXPECT_FALSE(cache.TakeOut(4, 9));

    cache.Forget(&a);
    EXPECT_EQ(cache.LowerBound(9), 1u) << "the item stays without its component";
}

}  // namespace
}  // namespace KIVO::QOR
