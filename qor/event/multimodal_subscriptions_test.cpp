#include "qor/event/multimodal_subscriptions.h"

#include <future>
#include <string>

#include "qor/event/scene_event_manager.h"
#include "testing/capture_log.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

/// Notes each call: its kind, + or -, and the number of records.
struct Platform : IMultiEventCallback {
    bool SubscribeVoiceEvents(const std::vector<VoiceSubscribeEvent>& records, bool on) override {
        return Note("voice", on, records.size());
    }
    bool SubscribeGestureEvents(const std::vector<GestureSubscribeEvent>& records,
                                bool on) override {
        return Note("gesture", on, records.size());
    }
    bool Note(const std::string& kind, bool on, size_t count) {
        calls += kind + (on ? "+" : "-") + std::to_string(count) + " ";
        return true;
    }
    std::string Take() { return std::exchange(calls, {}); }

    std::string calls;
};

class MultimodalTest : public RootFixture {
protected:
    static std::shared_ptr<MultimodalEvent> Event(int type, int matchKind = 0) {
        const auto event = std::make_shared<MultimodalEvent>();
        event->type = type;
        event->speech.action = matchKind;
        return event;
    }

    /// Listens for words in `subscriptions`, and notes its name when it hears them.
    void AddHearer(MultimodalSubscriptions& subscriptions, char name, bool answer) {
        UIComponent& component = Make<UIComponent>();
        component.SetOnVoiceEventCallback([=, this](UIComponent*, const MultimodalEvent&) {
            EXPECT_TRUE(Director().IsUIThread());
            heard_ += name;
            return answer;
        });
        subscriptions.SubscribeVoiceEvents(component, {});
    }

    void Connect() { Scene().GetEventManager()->SetSubscribeCallback(platform_); }

    const std::shared_ptr<Platform> platform_ = std::make_shared<Platform>();
    std::string heard_;
};

TEST_F(MultimodalTest, ThePlatformLearnsOfAllSubscriptionsAndOfThoseThatEnd) {
    UIComponent& first = Add(root_, {0, 0, 5, 5});
    UIComponent& second = Add(root_, {0, 0, 5, 5});
    first.SubscribeVoiceEvents();  // nothing is created yet
    first.CreateVoiceEvents("open", 3, false);
    first.SubscribeVoiceEvents();
    first.SubscribeVoiceEvents();
    first.CreateGestureEvent(1, false, 0);
    first.SubscribeGestureEvents();
    Connect();
    EXPECT_EQ(platform_->Take(), "voice+2 gesture+1 ");
    second.CreateVoiceEvents("close", 3, false);
    second.SubscribeVoiceEvents();
    first.UnsubscribeVoiceEvents();
    first.UnsubscribeGestureEvents();
    second.SubscribeVoiceEvents();
    EXPECT_EQ(platform_->Take(), "voice+3 voice-2 gesture-1 voice+2 ");
}

TEST_F(MultimodalTest, SubscriptionsLeaveAndReturnWithTheirComponent) {
    Connect();
    auto component = std::make_unique<UIComponent>();
    component->CreateVoiceEvents("open", 3, false);
    component->CreateGestureEvent(1, false, 0);
    root_.AddComponent(component.get());
    root_.RemoveComponent(component.get());
    EXPECT_EQ(platform_->Take(), "voice+1 gesture+1 voice-1 gesture-1 ");
    root_.AddComponent(component.get());
    component.reset();
    root_.RemoveComponent(&Add(root_, {0, 0, 5, 5}));
    EXPECT_EQ(platform_->Take(), "voice+1 gesture+1 voice-1 gesture-1 ");
}

TEST_F(MultimodalTest, ASceneTakes512VoiceRecords) {
    MultimodalSubscriptions subscriptions;
    CaptureLog([&] {
        for (int count = 0; count < 512; count++) {
            subscriptions.SubscribeVoiceEvents(root_, {});
        }
    });
    subscriptions.SetSubscribeCallback(platform_);
    EXPECT_NE(
        CaptureLog([&] { subscriptions.SubscribeVoiceEvents(root_, {}); }).find("count over max"),
        std::string::npos);
    EXPECT_EQ(platform_->Take(), "voice+512 ");
}

TEST_F(MultimodalTest, SpecialWordsReachAllOnTheUiThreadAndOtherWordsNobody) {
    MultimodalSubscriptions subscriptions;
    AddHearer(subscriptions, 'a', true);
    AddHearer(subscriptions, 'b', false);
    for (const int matchKind : {5, 6, 8, 9}) {
        auto answer = std::async(std::launch::async, [&] {
            return subscriptions.NotifyVoiceEvent(Event(MultimodalEvent::SPEECH, matchKind), 1h);
        });
        while (answer.wait_for(0s) != std::future_status::ready) {
            RunTasks();
            std::this_thread::yield();
        }
        const bool special = matchKind == 6 || matchKind == 8;
        EXPECT_EQ(answer.get(), special);
        EXPECT_EQ(std::exchange(heard_, {}), special ? "ab" : "");
    }
}

TEST_F(MultimodalTest, ABusyUiThreadMeansNoAnswerAndTheSceneMayEndMeanwhile) {
    auto subscriptions = std::make_unique<MultimodalSubscriptions>();
    AddHearer(*subscriptions, 'a', true);
    const auto speak = [&] {
        EXPECT_FALSE(subscriptions->NotifyVoiceEvent(Event(MultimodalEvent::SPEECH, 7), 0ms));
    };
    EXPECT_NE(CaptureLog([&] { std::thread(speak).join(); }).find("NotifyVoiceEvent timeout"),
              std::string::npos);
    RunTasks();
    EXPECT_EQ(heard_, "a");
    std::thread(speak).join();
    subscriptions->NotifyGestureEvent(Event(MultimodalEvent::SENSOR));
    subscriptions.reset();
    RunTasks();
    EXPECT_EQ(heard_, "a");
}

TEST_F(MultimodalTest, AnEventGoesToTheCallbackOfItsType) {
    root_.SetOnGestureEventCallback([](UIComponent*, const MultimodalEvent&) { return true; });
    for (const int type : {0, 1, 2, 3, 4}) {
        EXPECT_EQ(root_.CallMultiModalEvents(Event(type)), type == 2 || type == 3) << type;
    }
}

TEST_F(MultimodalTest, BadgesComeInPairsAndSynonymsAtLeastOne) {
    const auto refused = [](auto call) {
        return CaptureLog(call).find("[ERROR]") != std::string::npos;
    };
    EXPECT_TRUE(refused([&] { root_.SetVoiceEventsBadges({"a", "b", "c"}, {"1", "2"}); }));
    EXPECT_TRUE(refused([&] { root_.SetVoiceEventsBadges({}, {}); }));
    EXPECT_FALSE(refused([&] { root_.SetVoiceEventsBadges({"a"}, {"1"}); }));
    EXPECT_TRUE(refused([&] { root_.SetVoiceEventsSynonyms({}); }));
}

}  // namespace
}  // namespace KIVO::QOR
