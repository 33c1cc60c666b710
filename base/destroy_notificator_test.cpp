/*
 * These tests destroy a target and its listeners in different orders and check which listeners are
 * called, and how often. The fixture records the address that each call passes, so a test can
 * compare it after the target is gone.
 */
#include "base/destroy_notificator.h"

#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

struct Target {
    DestroyNotificator<Target> notificator{this};
};

struct Listener : OnDestroyListener<Target> {
    explicit Listener(std::function<void(const Target*)> callback)
        : callback(std::move(callback)) {}
    void OnDestroy(const Target* target) override { callback(target); }
    std::function<void(const Target*)> callback;
};

// The order of the members matters: `target_` is destroyed before `listener_`, and `listener_`
// before `calls_`, so a late call would still find its listener and the vector.
class DestroyNotificatorTest : public testing::Test {
protected:
    std::vector<const Target*> calls_;
    Listener listener_{[this](const Target* target) { calls_.push_back(target); }};
    std::optional<Target> target_{std::in_place};
    // Saved while the target exists, since `target_` is empty when the tests compare. It is only
    // compared, not dereferenced, after the reset.
    const Target* const targetAddress_ = &*target_;
};

TEST_F(DestroyNotificatorTest, CallsListenerAddedTwiceOnlyOnce) {
    target_->notificator.AddDestroyListener(&listener_);
    target_->notificator.AddDestroyListener(&listener_);
    target_.reset();
    EXPECT_THAT(calls_, testing::ElementsAre(targetAddress_));
}

TEST_F(DestroyNotificatorTest, NotifyDestroyedCallsListenersOnlyOnce) {
    target_->notificator.AddDestroyListener(&listener_);
    target_->notificator.NotifyDestroyed();
    EXPECT_THAT(calls_, testing::ElementsAre(targetAddress_));

    // The first call has emptied the set of listeners, so neither this call nor the one in the
    // target's destructor finds any.
    target_->notificator.NotifyDestroyed();
    target_.reset();
    EXPECT_THAT(calls_, testing::ElementsAre(targetAddress_));  // no further call
}

TEST_F(DestroyNotificatorTest, SkipsRemovedAndDestroyedListeners) {
    Listener removed([](const Target*) { FAIL(); });
    {
        // Ends with this block, before the target does. Its base destructor takes it out of the
        // notificator's set, which would otherwise keep a dangling pointer.
        Listener destroyed([](const Target*) { FAIL(); });
        target_->notificator.AddDestroyListener(&destroyed);
        target_->notificator.AddDestroyListener(&listener_);
        target_->notificator.AddDestroyListener(&removed);
    }
    target_->notificator.RemoveDestroyListener(&removed);
    target_.reset();
    EXPECT_THAT(calls_, testing::ElementsAre(targetAddress_));
}

// The set orders listeners by address, so either may be called first. Destroying the other one
// erases it from the set, and NotifyDestroyed reads the set anew for each call, so it finds the
// set empty and stops.
TEST(DestroyNotificator, ListenerCanDestroyOtherListener) {
    int calls = 0;
    std::unique_ptr<Listener> listeners[2];
    {
        Target target;
        for (const int i : {0, 1}) {
            listeners[i] = std::make_unique<Listener>([&, i](const Target*) {
                ++calls;
                listeners[1 - i].reset();
            });
            target.notificator.AddDestroyListener(listeners[i].get());
        }
    }
    EXPECT_EQ(calls, 1);  // the first listener to be called has destroyed the other
}

}  // namespace
}  // namespace KIVO::QOR
