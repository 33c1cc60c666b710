#include "base/destroy_notificator.h"

#include <functional>
#include <memory>
#include <optional>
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

TEST(DestroyNotificator, CallsEachRemainingListenerOnce) {
    std::vector<const Target*> calls;
    Listener listener([&](const Target* target) { calls.push_back(target); });
    Listener removed([](const Target*) { FAIL(); });
    Target notified;  // calls its listeners before it is destroyed
    std::optional<Target> destroyed(std::in_place);
    Target* const destroyedAddress = &*destroyed;
    // The listener is added twice to the destroyed target, and still called once.
    for (Target* target : {&notified, destroyedAddress, destroyedAddress}) {
        Listener shortLived([](const Target*) { FAIL(); });  // destroyed before the target
        target->notificator.AddDestroyListener(&shortLived);
        target->notificator.AddDestroyListener(&listener);
        target->notificator.AddDestroyListener(&removed);
        target->notificator.RemoveDestroyListener(&removed);
    }
    notified.notificator.NotifyDestroyed();
    notified.notificator.NotifyDestroyed();
    destroyed.reset();
    EXPECT_THAT(calls, testing::ElementsAre(&notified, destroyedAddress));
}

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
    EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace KIVO::QOR
