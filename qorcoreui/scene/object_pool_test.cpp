#include "qorcoreui/scene/object_pool.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(ObjectPool, KeepsItsFirstObjectsAndAsManyOthersAsItMay) {
    static int alive;
    struct Counted {
        Counted() { ++alive; }
        ~Counted() { --alive; }
    };
    {
        ObjectPool<Counted> pool(3, 2);
        std::vector<Counted*> used;
        for (int i = 0; i < 6; ++i) {
            used.push_back(pool.GetObject());
        }
        EXPECT_EQ(alive, 6);
        // The first two come back last: they stay, beyond the limit.
        for (size_t i = used.size(); i > 0; --i) {
            pool.ReleaseObject(used[i - 1]);
        }
        EXPECT_EQ(alive, 5);
        EXPECT_EQ(pool.GetFreeCount(), 5U);
    }
    EXPECT_EQ(alive, 0);
}

}  // namespace
}  // namespace KIVO::QOR
