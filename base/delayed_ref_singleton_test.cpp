#include "base/delayed_ref_singleton.h"

#include <thread>
#include <vector>

#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

constexpr int THREADS = 4;
std::atomic<int> g_asking{0};

/// Is not finished before all threads have set out to ask for it.
struct Slow {
    Slow() {
        while (g_asking < THREADS) {
            std::this_thread::yield();
        }
    }
};

TEST(DelayedRefSingleton, ThreadsThatAskAtOnceGetOneObject) {
    std::vector<Slow*> answers(THREADS);
    std::vector<std::jthread> threads;
    for (Slow*& answer : answers) {
        threads.emplace_back([&answer] {
            ++g_asking;
            answer = DelayedRefSingleton<Slow>::GetInstance();
        });
    }
    threads.clear();
    EXPECT_THAT(answers, testing::Each(DelayedRefSingleton<Slow>::GetInstance()));
}

}  // namespace
}  // namespace KIVO::QOR
