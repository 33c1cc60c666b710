#include "base/ref_base.h"

#include <atomic>
#include <barrier>
#include <chrono>
#include <thread>

#include "gtest/gtest.h"

namespace KIVO {
namespace {

/// The id that all references in these tests have. RefBase passes it on and does not use it.
constexpr const void* HOLDER = nullptr;

/// How often the functions of a Counted were called.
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

TEST(RefBase, ReleaseWithoutReferenceDoesNothing) {
    Events events;
    auto* object = new Counted(events);
    EXPECT_EQ(object->GetSptrRefCount(), RefCounter::INITIAL_STRONG_COUNT);
    object->DecStrongRef(HOLDER);
    EXPECT_EQ(object->GetSptrRefCount(), RefCounter::INITIAL_STRONG_COUNT);

    object->IncStrongRef(HOLDER);
    EXPECT_EQ(object->GetSptrRefCount(), 1);
    object->DecStrongRef(HOLDER);
    EXPECT_EQ(events.deleted, 1);
}

TEST(RefBase, LastStrongReleaseDeletesObject) {
    Events events;
    auto* object = new Counted(events);
    object->IncStrongRef(HOLDER);
    object->IncStrongRef(HOLDER);
    EXPECT_EQ(object->GetSptrRefCount(), 2);
    EXPECT_EQ(object->GetWptrRefCount(), 2);  // each strong reference counts as a weak one too
    object->DecStrongRef(HOLDER);
    EXPECT_EQ(events.deleted, 0);
    object->DecStrongRef(HOLDER);
    EXPECT_EQ(events.deleted, 1);
    EXPECT_EQ(events.firstStrong, 1);
    EXPECT_EQ(events.lastStrong, 1);
}

TEST(RefBase, ExtendedLifetimeLastsUntilLastWeakRelease) {
    Events events;
    auto* object = new Counted(events);
    object->ExtendObjectLifetime();
    object->IncWeakRef(HOLDER);
    object->IncStrongRef(HOLDER);
    object->DecStrongRef(HOLDER);
    EXPECT_EQ(events.lastStrong, 1);
    EXPECT_EQ(events.deleted, 0);
    EXPECT_TRUE(object->AttemptIncStrongRef(HOLDER));
    object->DecStrongRef(HOLDER);
    object->DecWeakRef(HOLDER);
    EXPECT_EQ(events.deleted, 1);
}

TEST(RefBase, IncStrongRefTakesOverReferenceOfAttemptAcquire) {
    Events events;
    auto* object = new Counted(events);
    EXPECT_TRUE(object->AttemptAcquire(HOLDER));
    EXPECT_EQ(events.firstStrong, 1);
    EXPECT_TRUE(object->IsAttemptAcquireSet());
    object->IncStrongRef(HOLDER);
    EXPECT_FALSE(object->IsAttemptAcquireSet());
    EXPECT_EQ(object->GetSptrRefCount(), 1);
    object->DecStrongRef(HOLDER);
    EXPECT_EQ(events.deleted, 1);
}

TEST(RefBase, AttemptIncStrongNeedsAnotherStrongReference) {
    Events events;
    auto* object = new Counted(events);
    EXPECT_FALSE(object->AttemptIncStrong(HOLDER));
    object->IncStrongRef(HOLDER);
    EXPECT_TRUE(object->AttemptIncStrong(HOLDER));
    EXPECT_EQ(object->GetSptrRefCount(), 2);
    object->IncStrongRef(HOLDER);  // takes over the reference of AttemptIncStrong
    EXPECT_EQ(object->GetSptrRefCount(), 2);
    object->DecStrongRef(HOLDER);
    object->DecStrongRef(HOLDER);
    EXPECT_EQ(events.deleted, 1);
}

TEST(RefBase, WeakRefCounterReturnsNullAfterObjectIsDeleted) {
    for (const bool extended : {false, true}) {
        Events events;
        auto* object = new Counted(events);
        if (extended) {
            object->ExtendObjectLifetime();
        }
        // It has no holder yet, so it does not extend the lifetime of the object.
        WeakRefCounter* weak = object->CreateWeakRef(object);
        EXPECT_EQ(weak->GetRefPtr(), object);
        EXPECT_TRUE(weak->AttemptIncStrongRef(HOLDER));
        object->DecStrongRef(HOLDER);
        EXPECT_EQ(events.deleted, 1);
        EXPECT_EQ(weak->GetRefPtr(), nullptr);
        EXPECT_FALSE(weak->AttemptIncStrongRef(HOLDER));
        // The release by its only holder deletes `weak`.
        weak->IncWeakRefCount(HOLDER);
        weak->DecWeakRefCount(HOLDER);
    }
}

TEST(RefBase, CopyStartsNewCounts) {
    Events events;
    auto* object = new Counted(events);
    object->IncStrongRef(HOLDER);
    const Counted copy(*object);
    EXPECT_EQ(copy.GetSptrRefCount(), RefCounter::INITIAL_STRONG_COUNT);
    object->DecStrongRef(HOLDER);
}

TEST(RefBase, MoveTakesCountsAlong) {
    Events events;
    auto* object = new Counted(events);
    object->IncStrongRef(HOLDER);
    auto* moved = new Counted(std::move(*object));
    EXPECT_EQ(moved->GetSptrRefCount(), 1);
    EXPECT_EQ(object->CreateWeakRef(object), nullptr);
    object->DecStrongRef(HOLDER);  // does nothing: the counts have moved
    EXPECT_EQ(events.deleted, 0);
    moved->DecStrongRef(HOLDER);
    EXPECT_EQ(events.deleted, 1);
    delete object;
}

TEST(RefBase, ConcurrentReleasesDeleteObjectOnce) {
    // In each round, three threads release their references to a new object at the same time: two
    // have a strong reference, and this one a weak reference. The test ends after 2 seconds at the
    // latest, since rounds take longer on a busy machine.
    constexpr int MAX_ROUNDS = 20000;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    int rounds = 0;
    bool isLast = false;
    Events events;
    Counted* object = nullptr;
    WeakRefCounter* weak = nullptr;
    // Called by one of the threads when all have arrived at the barrier, before they go on.
    const auto beginRound = [&]() noexcept {
        isLast = ++rounds == MAX_ROUNDS || std::chrono::steady_clock::now() > end;
        object = new Counted(events);
        object->IncStrongRef(HOLDER);
        object->IncStrongRef(HOLDER);
        weak = object->CreateWeakRef(object);
        weak->IncWeakRefCount(HOLDER);
    };
    std::barrier barrier(3, beginRound);
    const auto releaseStrong = [&] {
        do {
            barrier.arrive_and_wait();
            object->DecStrongRef(HOLDER);
        } while (!isLast);
    };
    std::thread first(releaseStrong);
    std::thread second(releaseStrong);
    do {
        barrier.arrive_and_wait();
        if (weak->AttemptIncStrongRef(HOLDER)) {
            object->DecStrongRef(HOLDER);
        }
        weak->DecWeakRefCount(HOLDER);
    } while (!isLast);
    first.join();
    second.join();
    EXPECT_EQ(events.deleted, rounds);
    EXPECT_EQ(events.lastStrong, rounds);
}

}  // namespace
}  // namespace KIVO
