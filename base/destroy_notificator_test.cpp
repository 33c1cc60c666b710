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
    explicit Listener(std::function<void(const Target*)> told) : told(std::move(told)) {}
    void OnDestroy(const Target* target) override { told(target); }
    std::function<void(const Target*)> told;
};

TEST(DestroyNotificator, TellsThoseWhoStillListenOnce) {
    std::vector<const Target*> ended;
    Listener listener([&](const Target* target) { ended.push_back(target); });
    Listener removed([](const Target*) { FAIL(); });
    Target early;
    std::optional<Target> late(std::in_place);
    Target* const lateAddress = &*late;
    for (Target* target : {&early, lateAddress, lateAddress}) {
        Listener gone([](const Target*) { FAIL(); });
        target->notificator.AddDestroyListener(&gone);
        target->notificator.AddDestroyListener(&listener);
        target->notificator.AddDestroyListener(&removed);
        target->notificator.RemoveDestroyListener(&removed);
    }
    early.notificator.NotifyDestroyed();
    early.notificator.NotifyDestroyed();
    late.reset();
    EXPECT_THAT(ended, testing::ElementsAre(&early, lateAddress));
}

TEST(DestroyNotificator, AListenerMayDestroyAnother) {
    int told = 0;
    std::unique_ptr<Listener> listeners[2];
    {
        Target target;
        for (const int i : {0, 1}) {
            listeners[i] = std::make_unique<Listener>([&, i](const Target*) {
                ++told;
                listeners[1 - i].reset();
            });
            target.notificator.AddDestroyListener(listeners[i].get());
        }
    }
    EXPECT_EQ(told, 1);
}

}  // namespace
}  // namespace KIVO::QOR
