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

constexpr size_t BLOCK_SIZE = 41;  // no multiple of the alignment

TEST(MemAllocater, BlocksAreAlignedAndDistinct) {
    MemAllocater& pool = MemAllocater::GetInstance();
    constexpr size_t COUNT = 65;  // the pool allocates 64 blocks at a time
    std::set<void*> blocks;
    for (size_t i = 0; i < COUNT; ++i) {
        void* block = pool.Alloc(BLOCK_SIZE);
        EXPECT_EQ(reinterpret_cast<uintptr_t>(block) % 16, 0u);
        memset(block, 0xAB, BLOCK_SIZE);
        blocks.insert(block);
    }
    EXPECT_EQ(blocks.size(), COUNT);
    for (void* block : blocks) {
        pool.Free(block);
    }
}

TEST(MemAllocater, FreedBlockIsReusedOnlyForItsSize) {
    MemAllocater& pool = MemAllocater::GetInstance();
    void* freed = pool.Alloc(BLOCK_SIZE);
    pool.Free(freed);
    void* otherSize = pool.Alloc(BLOCK_SIZE + 1);
    EXPECT_NE(otherSize, freed);
    EXPECT_EQ(pool.Alloc(BLOCK_SIZE), freed);
    pool.Free(otherSize);
    pool.Free(freed);
}

TEST(MemAllocater, FreeIgnoresNull) {
    MemAllocater::GetInstance().Free(nullptr);
}

TEST(MemAllocater, ThreadsGetDifferentBlocks) {
    const auto use = [](int mark) {
        MemAllocater& pool = MemAllocater::GetInstance();
        for (int i = 0; i < 100'000; ++i) {
            auto* block = static_cast<int*>(pool.Alloc(sizeof(int)));
            *block = mark;
            // Gives the other thread time to overwrite the mark, if it has got the same block.
            pool.Free(pool.Alloc(sizeof(int)));
            ASSERT_EQ(*block, mark);
            pool.Free(block);
        }
    };
    const std::jthread other(use, 1);
    use(2);
}

TEST(MemAllocater, AllocReturnsNullForImpossibleSizes) {
    MemAllocater& pool = MemAllocater::GetInstance();
    EXPECT_EQ(pool.Alloc(std::numeric_limits<size_t>::max()), nullptr);
    // The pool allocates 64 blocks at a time. The sum of their sizes would overflow.
    EXPECT_EQ(pool.Alloc(std::numeric_limits<size_t>::max() / 64), nullptr);
}

template <size_t SIZE>
struct Object : MemObject {
    char bytes[SIZE];
};

TEST(MemObject, ReusesFreedBlocksOfSameSizeOnly) {
    auto small = std::make_unique<Object<23>>();
    auto large = std::make_unique<Object<230>>();
    void* const smallBlock = small.get();
    void* const largeBlock = large.get();
    large.reset();
    small.reset();

    large = std::make_unique<Object<230>>();
    small = std::make_unique<Object<23>>();
    EXPECT_EQ(small.get(), smallBlock);
    EXPECT_EQ(large.get(), largeBlock);
    EXPECT_NE(std::make_unique<Object<23>>().get(), smallBlock);  // `small` still uses that block
}

TEST(MemObject, EndingThreadsReturnTheirBlocks) {
    std::set<void*> used;
    for (int i = 0; i < 10; ++i) {
        std::thread([&used] {
            // Created before the thread has spare blocks, and so destroyed after these have been
            // returned to the pool.
            thread_local const auto freedLast = std::make_unique<Object<57>>();
            used.insert(freedLast.get());
            used.insert(std::make_unique<Object<57>>().get());
        }).join();
    }
    EXPECT_EQ(used.size(), 2u);  // all threads used the same two blocks
}

}  // namespace
}  // namespace KIVO::QOR
