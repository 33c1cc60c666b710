#include "qorcoreui/scene/object_pool.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(ObjectPool, KeepsPreallocatedObjectsBeyondTheLimit) {
    static int alive;
    struct Counted {
        Counted() { ++alive; }
        ~Counted() { --alive; }
    };
    {
        constexpr int LIMIT = 3;
        constexpr int PREALLOCATED = 2;
        ObjectPool<Counted> pool(LIMIT, PREALLOCATED);
        std::vector<Counted*> taken;
        for (int i = 0; i < 6; ++i) {
            taken.push_back(pool.GetObject());
        }
        EXPECT_EQ(alive, 6);
        // The preallocated objects were taken first, and are returned last. Of the other four, the
        // limit lets the pool keep three.
        for (size_t i = taken.size(); i > 0; --i) {
            pool.ReleaseObject(taken[i - 1]);
        }
        EXPECT_EQ(alive, LIMIT + PREALLOCATED);
        EXPECT_EQ(pool.GetFreeCount(), static_cast<size_t>(LIMIT + PREALLOCATED));
    }
    EXPECT_EQ(alive, 0);
}

}  // namespace
}  // namespace KIVO::QOR
