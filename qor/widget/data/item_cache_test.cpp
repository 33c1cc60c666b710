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
    cache.Shift({4, 0, 2});  // 2 new items at position 4
    EXPECT_EQ(cache.Find(4), nullptr);
    EXPECT_EQ(cache.Find(6), &b);
    EXPECT_EQ(cache.Find(9), &c);
    EXPECT_EQ(cache.TakeOut(4, 9)->component, &b);
    EXPECT_FALSE(cache.TakeOut(4, 9));
    cache.Forget(&a);
    EXPECT_EQ(cache.LowerBound(9), 1u) << "the item stays without its component";
}

}  // namespace
}  // namespace KIVO::QOR
