#include "base/ref_base.h"

#include <atomic>
#include <barrier>
#include <chrono>
#include <thread>

#include "gtest/gtest.h"

namespace KIVO {
namespace {

struct Events {
    std::atomic<int> firstStrong{0};
    std::atomic<int> lastStrong{0};
    std::atomic<int> deleted{0};
};

class Counted : public RefBase {
public:
    explicit Counted(Events& events) : events_(events) {}
    Counted(const Counted&) = default;
    Counted(Counted&&) = default;
    ~Counted() override { ++events_.deleted; }
    void OnFirstStrongRef(const void*) override { ++events_.firstStrong; }
    void OnLastStrongRef(const void*) override { ++events_.lastStrong; }

private:
    Events& events_;
};

TEST(RefBase, LastStrongReleaseDeletesObject) {
    Events events;
    auto* object = new Counted(events);
    EXPECT_EQ(object->GetSptrRefCount(), RefCounter::INITIAL_STRONG_COUNT);
    object->DecStrongRef(nullptr);
    EXPECT_EQ(object->GetSptrRefCount(), RefCounter::INITIAL_STRONG_COUNT);

    object->IncStrongRef(nullptr);
    object->IncStrongRef(nullptr);
    EXPECT_EQ(object->GetSptrRefCount(), 2);
    EXPECT_EQ(object->GetWptrRefCount(), 2);
    object->DecStrongRef(nullptr);
    EXPECT_EQ(events.deleted, 0);
    object->DecStrongRef(nullptr);
    EXPECT_EQ(events.deleted, 1);
    EXPECT_EQ(events.firstStrong, 1);
    EXPECT_EQ(events.lastStrong, 1);
}

TEST(RefBase, ExtendedLifetimeLastsUntilLastWeakRelease) {
    Events events;
    auto* object = new Counted(events);
    object->ExtendObjectLifetime();
    object->IncWeakRef(nullptr);
    object->IncStrongRef(nullptr);
    object->DecStrongRef(nullptr);
    EXPECT_EQ(events.lastStrong, 1);
    EXPECT_EQ(events.deleted, 0);
    EXPECT_TRUE(object->AttemptIncStrongRef(nullptr));
    object->DecStrongRef(nullptr);
    object->DecWeakRef(nullptr);
    EXPECT_EQ(events.deleted, 1);
}

TEST(RefBase, IncStrongRefTakesOverReferenceOfAttemptAcquire) {
    Events events;
    auto* object = new Counted(events);
    EXPECT_FALSE(object->AttemptIncStrong(nullptr));
    EXPECT_TRUE(object->AttemptAcquire(nullptr));
    EXPECT_EQ(events.firstStrong, 1);
    EXPECT_TRUE(object->IsAttemptAcquireSet());
    object->IncStrongRef(nullptr);
    EXPECT_FALSE(object->IsAttemptAcquireSet());
    EXPECT_EQ(object->GetSptrRefCount(), 1);
    object->DecStrongRef(nullptr);
    EXPECT_EQ(events.deleted, 1);
}

TEST(RefBase, WeakRefCounterReturnsNullAfterObjectIsDeleted) {
    for (const bool extended : {false, true}) {
        Events events;
        auto* object = new Counted(events);
        if (extended) {
            object->ExtendObjectLifetime();
        }
        WeakRefCounter* weak = object->CreateWeakRef(object);
        EXPECT_EQ(weak->GetRefPtr(), object);
        EXPECT_TRUE(weak->AttemptIncStrongRef(nullptr));
        object->DecStrongRef(nullptr);
        EXPECT_EQ(events.deleted, 1);
        EXPECT_EQ(weak->GetRefPtr(), nullptr);
        EXPECT_FALSE(weak->AttemptIncStrongRef(nullptr));
        // Its first and last holder: deletes `weak`.
        weak->IncWeakRefCount(nullptr);
        weak->DecWeakRefCount(nullptr);
    }
}

TEST(RefBase, CopyStartsNewCountsAndMoveKeepsCounts) {
    Events events;
    auto* object = new Counted(events);
    object->IncStrongRef(nullptr);
    Counted copy(*object);
    EXPECT_EQ(copy.GetSptrRefCount(), RefCounter::INITIAL_STRONG_COUNT);

    auto* moved = new Counted(std::move(*object));
    EXPECT_EQ(moved->GetSptrRefCount(), 1);
    EXPECT_EQ(object->CreateWeakRef(object), nullptr);
    object->DecStrongRef(nullptr);  // does nothing: the counts have moved
    EXPECT_EQ(events.deleted, 0);
    moved->DecStrongRef(nullptr);
    EXPECT_EQ(events.deleted, 1);
    delete object;
}

TEST(RefBase, ConcurrentReleasesDeleteObjectOnce) {
    // In each round, three threads release their references to a new object at the same time. The
    // test ends after 2 seconds, since rounds take longer on a busy machine.
    constexpr int MAX_ROUNDS = 20000;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    int rounds = 0;
    bool isLast = false;
    Events events;
    Counted* object = nullptr;
    WeakRefCounter* weak = nullptr;
    std::barrier round(3, [&]() noexcept {
        isLast = ++rounds == MAX_ROUNDS || std::chrono::steady_clock::now() > end;
        object = new Counted(events);
        object->IncStrongRef(nullptr);
        object->IncStrongRef(nullptr);
        weak = object->CreateWeakRef(object);
        weak->IncWeakRefCount(nullptr);
    });
    auto dropStrong = [&] {
        do {
            round.arrive_and_wait();
            Counted* mine = object;
            mine->DecStrongRef(nullptr);
        } while (!isLast);
    };
    std::thread first(dropStrong);
    std::thread second(dropStrong);
    do {
        round.arrive_and_wait();
        Counted* promoted = object;
        if (weak->AttemptIncStrongRef(nullptr)) {
            promoted->DecStrongRef(nullptr);
        }
        weak->DecWeakRefCount(nullptr);
    } while (!isLast);
    first.join();
    second.join();
    EXPECT_EQ(events.deleted, rounds);
    EXPECT_EQ(events.lastStrong, rounds);
}

}  // namespace
}  // namespace KIVO
