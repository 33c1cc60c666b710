#include "qor/event/multimodal_subscriptions.h"

#include <future>
#include <string>
#include <thread>
#include <utility>

#include "qor/event/scene_event_manager.h"
#include "testing/capture_log.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

/// Logs each call with the kind of the records, + for subscribing or - for unsubscribing, and the
/// number of records.
struct Platform : IMultiEventCallback {
    bool SubscribeVoiceEvents(const std::vector<VoiceSubscribeEvent>& records,
                              bool subscribe) override {
        return Log("voice", subscribe, records.size());
    }
    bool SubscribeGestureEvents(const std::vector<GestureSubscribeEvent>& records,
                                bool subscribe) override {
        return Log("gesture", subscribe, records.size());
    }
    bool Log(const std::string& kind, bool subscribe, size_t count) {
        calls += kind + (subscribe ? "+" : "-") + std::to_string(count) + " ";
        return true;
    }
    std::string TakeCalls() { return std::exchange(calls, {}); }

    std::string calls;
};

class MultimodalTest : public RootFixture {
protected:
    static constexpr int SPECIAL_WORDS = 7;  // a Speech::action; all subscribers get the event

    static std::shared_ptr<MultimodalEvent> Event(int type, int speechAction = 0) {
        const auto event = std::make_shared<MultimodalEvent>();
        event->type = type;
        event->speech.action = speechAction;
        return event;
    }

    /// Subscribes a component for voice commands. When it gets one, it adds its name to
    /// `calledComponents_` and returns `handles`.
    void SubscribeComponent(MultimodalSubscriptions& subscriptions, char name, bool handles) {
        UIComponent& component = Make<UIComponent>();
        component.SetOnVoiceEventCallback([=, this](UIComponent*, const MultimodalEvent&) {
            EXPECT_TRUE(Director().IsUIThread());
            calledComponents_ += name;
            return handles;
        });
        subscriptions.SubscribeVoiceEvents(component, {});
    }

    /// Sends special words without waiting for the UI thread, which gets them with its next tasks.
    static void SpeakOnOtherThread(MultimodalSubscriptions& subscriptions) {
        std::thread([&] {
            EXPECT_FALSE(subscriptions.NotifyVoiceEvent(
                Event(MultimodalEvent::SPEECH, SPECIAL_WORDS), /*timeout=*/0ms));
        }).join();
    }

    void Connect() { Scene().GetEventManager()->SetSubscribeCallback(platform_); }

    const std::shared_ptr<Platform> platform_ = std::make_shared<Platform>();
    std::string calledComponents_;
};

TEST_F(MultimodalTest, PlatformGetsAllSubscriptionsAndRemovedOnes) {
    UIComponent& first = Add(root_, {0, 0, 5, 5});
    UIComponent& second = Add(root_, {0, 0, 5, 5});
    first.SubscribeVoiceEvents();  // does nothing: no record has been created
    first.CreateVoiceEvents("open", /*scene=*/3, /*flag=*/false);
    first.SubscribeVoiceEvents();
    first.SubscribeVoiceEvents();
    first.CreateGestureEvent(/*kind=*/1, /*flag=*/false, /*value=*/0);
    first.SubscribeGestureEvents();
    Connect();
    EXPECT_EQ(platform_->TakeCalls(), "voice+2 gesture+1 ");

    // Each subscription reports all records that the scene has. An unsubscription reports only
    // those that are removed.
    second.CreateVoiceEvents("close", /*scene=*/3, /*flag=*/false);
    second.SubscribeVoiceEvents();
    first.UnsubscribeVoiceEvents();
    first.UnsubscribeGestureEvents();
    second.SubscribeVoiceEvents();
    EXPECT_EQ(platform_->TakeCalls(), "voice+3 voice-2 gesture-1 voice+2 ");
}

TEST_F(MultimodalTest, SubscriptionsFollowComponentOutOfSceneAndBack) {
    Connect();
    auto component = std::make_unique<UIComponent>();
    component->CreateVoiceEvents("open", /*scene=*/3, /*flag=*/false);
    component->CreateGestureEvent(/*kind=*/1, /*flag=*/false, /*value=*/0);

    root_.AddComponent(component.get());
    root_.RemoveComponent(component.get());
    EXPECT_EQ(platform_->TakeCalls(), "voice+1 gesture+1 voice-1 gesture-1 ");

    root_.AddComponent(component.get());
    component.reset();                                 // also removes the component from the scene
    root_.RemoveComponent(&Add(root_, {0, 0, 5, 5}));  // has no subscriptions
    EXPECT_EQ(platform_->TakeCalls(), "voice+1 gesture+1 voice-1 gesture-1 ");
}

TEST_F(MultimodalTest, SceneAccepts512VoiceRecords) {
    MultimodalSubscriptions subscriptions;
    CaptureLog([&] {  // keeps 512 lines out of the output of the test
        for (int count = 0; count < 512; count++) {
            subscriptions.SubscribeVoiceEvents(root_, {});
        }
    });
    subscriptions.SetSubscribeCallback(platform_);
    EXPECT_NE(
        CaptureLog([&] { subscriptions.SubscribeVoiceEvents(root_, {}); }).find("count over max"),
        std::string::npos);
    EXPECT_EQ(platform_->TakeCalls(), "voice+512 ");
}

TEST_F(MultimodalTest, SpecialWordsReachAllSubscribersOnUiThread) {
    MultimodalSubscriptions subscriptions;
    SubscribeComponent(subscriptions, 'a', /*handles=*/true);
    SubscribeComponent(subscriptions, 'b', /*handles=*/false);
    // The actions 6 to 8 stand for special words. With other actions, a subscription has to match
    // the words. None does, because the records of the desktop are placeholders.
    for (const int action : {5, 6, 8, 9}) {
        auto handled = std::async(std::launch::async, [&] {
            return subscriptions.NotifyVoiceEvent(Event(MultimodalEvent::SPEECH, action),
                                                  /*timeout=*/1h);
        });
        while (handled.wait_for(0s) != std::future_status::ready) {
            RunTasks();
            std::this_thread::yield();
        }
        const bool special = action == 6 || action == 8;
        EXPECT_EQ(handled.get(), special);
        EXPECT_EQ(std::exchange(calledComponents_, {}), special ? "ab" : "");
    }
}

TEST_F(MultimodalTest, VoiceEventTimesOutWhileUiThreadIsBusy) {
    MultimodalSubscriptions subscriptions;
    SubscribeComponent(subscriptions, 'a', /*handles=*/true);
    const std::string log = CaptureLog([&] { SpeakOnOtherThread(subscriptions); });
    EXPECT_NE(log.find("NotifyVoiceEvent timeout"), std::string::npos);
    RunTasks();
    EXPECT_EQ(calledComponents_, "a");  // gets the event late
}

TEST_F(MultimodalTest, PendingEventsAreDroppedWithTheirScene) {
    auto subscriptions = std::make_unique<MultimodalSubscriptions>();
    SubscribeComponent(*subscriptions, 'a', /*handles=*/true);
    SpeakOnOtherThread(*subscriptions);
    subscriptions->NotifyGestureEvent(Event(MultimodalEvent::SENSOR));
    subscriptions.reset();
    RunTasks();
    EXPECT_EQ(calledComponents_, "");
}

TEST_F(MultimodalTest, GestureCallbackGetsOnlyGestureEvents) {
    root_.SetOnGestureEventCallback([](UIComponent*, const MultimodalEvent&) { return true; });
    for (const int type : {0, 1, 2, 3, 4}) {
        const bool isGesture =
            type == MultimodalEvent::COMPUTER_VISION || type == MultimodalEvent::SENSOR;
        EXPECT_EQ(root_.CallMultiModalEvents(Event(type)), isGesture) << type;
    }
}

TEST_F(MultimodalTest, UnpairedBadgesAndEmptySynonymsLogError) {
    const auto logsError = [](auto call) {
        return CaptureLog(call).find("[ERROR]") != std::string::npos;
    };
    EXPECT_TRUE(logsError([&] { root_.SetVoiceEventsBadges({"a", "b", "c"}, {"1", "2"}); }));
    EXPECT_TRUE(logsError([&] { root_.SetVoiceEventsBadges({}, {}); }));
    EXPECT_FALSE(logsError([&] { root_.SetVoiceEventsBadges({"a"}, {"1"}); }));
    EXPECT_TRUE(logsError([&] { root_.SetVoiceEventsSynonyms({}); }));
}

}  // namespace
}  // namespace KIVO::QOR
