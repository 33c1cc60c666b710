#include "base/delayed_ref_singleton.h"

#include <thread>
#include <vector>

#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

constexpr int THREADS = 4;
std::atomic<int> g_startedThreads{0};

/// Its constructor returns only when all threads have started, so that their calls overlap.
struct SlowToCreate {
    SlowToCreate() {
        while (g_startedThreads < THREADS) {
            std::this_thread::yield();
        }
    }
};

TEST(DelayedRefSingleton, ConcurrentFirstCallsReturnSameInstance) {
    std::vector<SlowToCreate*> instances(THREADS);
    std::vector<std::jthread> threads;
    for (SlowToCreate*& instance : instances) {
        threads.emplace_back([&instance] {
            ++g_startedThreads;
            instance = DelayedRefSingleton<SlowToCreate>::GetInstance();
        });
    }
    threads.clear();  // joins them
    EXPECT_THAT(instances, testing::Each(DelayedRefSingleton<SlowToCreate>::GetInstance()));
}

}  // namespace
}  // namespace KIVO::QOR
