#include "base/mem_allocater.h"

#include <cstdint>
#include <cstring>
#include <limits>
#include <memory>
#include <set>
#include <thread>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(MemAllocater, HandsOutAlignedBlocksOfTheirOwnAndTakesThemBack) {
    MemAllocater& pool = MemAllocater::GetInstance();
    constexpr size_t SIZE = 41;
    std::set<void*> blocks;
    for (int i = 0; i < 65; ++i) {  // one more than a slab holds
        void* block = pool.Alloc(SIZE);
        EXPECT_EQ(reinterpret_cast<uintptr_t>(block) % 16, 0u);
        memset(block, 0xAB, SIZE);
        blocks.insert(block);
    }
    EXPECT_EQ(blocks.size(), 65u);

    void* last = *blocks.begin();
    pool.Free(last);
    void* otherSize = pool.Alloc(SIZE + 1);
    EXPECT_NE(otherSize, last);
    EXPECT_EQ(pool.Alloc(SIZE), last);
    pool.Free(otherSize);
    for (void* block : blocks) {
        pool.Free(block);
    }
    pool.Free(nullptr);
}

TEST(MemAllocater, NeverHandsOneBlockToTwoThreads) {
    const auto use = [](int mark) {
        MemAllocater& pool = MemAllocater::GetInstance();
        for (int i = 0; i < 100'000; ++i) {
            auto* block = static_cast<int*>(pool.Alloc(sizeof(int)));
            *block = mark;
            pool.Free(pool.Alloc(sizeof(int)));
            ASSERT_EQ(*block, mark);
            pool.Free(block);
        }
    };
    const std::jthread other(use, 1);
    use(2);
}

TEST(MemAllocater, AnswersNullForMoreThanThereIs) {
    MemAllocater& pool = MemAllocater::GetInstance();
    EXPECT_EQ(pool.Alloc(std::numeric_limits<size_t>::max()), nullptr);
    EXPECT_EQ(pool.Alloc(std::numeric_limits<size_t>::max() / 64), nullptr);
}

template <size_t SIZE>
struct Object : MemObject {
    char bytes[SIZE];
};

TEST(MemObject, GetsAFreedBlockOfItsOwnSizeOnly) {
    auto small = std::make_unique<Object<23>>();
    auto large = std::make_unique<Object<230>>();
    const std::pair<void*, void*> freed(small.get(), large.get());
    large.reset();
    small.reset();

    large = std::make_unique<Object<230>>();
    small = std::make_unique<Object<23>>();
    EXPECT_EQ(small.get(), freed.first);
    EXPECT_EQ(large.get(), freed.second);
    EXPECT_NE(std::make_unique<Object<23>>().get(), freed.first);
}

TEST(MemObject, ThreadsThatEndTakeNoBlocksWithThem) {
    std::set<void*> used;
    for (int i = 0; i < 10; ++i) {
        std::thread([&used] {
            // Made before the thread's first delete, it ends after what that sets up.
            thread_local const auto late = std::make_unique<Object<57>>();
            used.insert(late.get());
            used.insert(std::make_unique<Object<57>>().get());
        }).join();
    }
    EXPECT_EQ(used.size(), 2u);
}

}  // namespace
}  // namespace KIVO::QOR
