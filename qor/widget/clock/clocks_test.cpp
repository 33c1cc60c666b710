#include <cstdlib>
#include <memory>
#include <tuple>

#include "base/system_clock.h"
#include "qor/device/barrierfree_records.h"
#include "qor/widget/clock/ui_clock.h"
#include "qor/widget/clock/ui_tick_timer.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

/// Each test begins at 13:00 on Monday, 30 December 2024. This day belongs to the first week of
/// 2025. The time zone of the machine is +0530.
class ClocksTest : public InputFixture {
protected:
    ClocksTest() {
        if (const char* zone = getenv("TZ")) {
            originalTimeZone_ = zone;
        }
        // TZ holds what has to be added to the local time to get UTC, so +0530 is written as -5:30.
        setenv("TZ", "XXX-5:30", /*overwrite=*/1);
        SystemClock::Set(std::chrono::sys_days(2024y / 12 / 30) + 7h + 30min);  // in UTC
    }
    ~ClocksTest() override {
        originalTimeZone_ ? setenv("TZ", originalTimeZone_->c_str(), 1) : unsetenv("TZ");
        tzset();
    }

    /// Moves the system's clock forward. Returns whether the next frame has drawn anything.
    bool Pass(std::chrono::milliseconds time) {
        const int oldCount = received.count;
        SystemClock::Set(SystemClock::Now() + time);
        Tick();
        FinishDrawing();
        return received.count != oldCount;
    }

    std::optional<std::string> originalTimeZone_;
};

TEST_F(ClocksTest, ClockUpdatesEverySecondWhileInScene) {
    UIClock& clock = Add<UIClock>(root_, {0, 0, 200, 50});
    Draw();
    EXPECT_EQ(clock.GetText(), u"13:00:00");
    EXPECT_FALSE(Pass(999ms));
    EXPECT_TRUE(Pass(1ms));
    EXPECT_EQ(clock.GetText(), u"13:00:01");

    root_.RemoveComponent(&clock);
    Pass(1s);
    EXPECT_EQ(clock.GetText(), u"13:00:01");
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(ClocksTest, ClockPrefersPatternOfApplicationToThatOfSystem) {
    UIClock clock;
    clock.Set24HourModeEnabled(false);
    EXPECT_EQ(clock.GetText(), u"01:00:00 PM");
    clock.SetSystemFormat12Hour(u"hh");
    EXPECT_EQ(clock.GetText(), u"01");
    clock.SetFormat12Hour(u"ss");
    EXPECT_EQ(clock.GetText(), u"00");
}

TEST_F(ClocksTest, ClockRunsOutsideSceneAfterSetTime) {
    UIClock& clock = Make<UIClock>();
    clock.SetFormat24Hour(u"ss");
    clock.SetTime(30);
    Pass(2s);
    EXPECT_EQ(clock.GetText(), u"32");
}

TEST_F(ClocksTest, GreatestTimeDoesNotOverflow) {
    UIClock& clock = Make<UIClock>();
    clock.SetTime(INT64_MAX);
    Pass(1s);
    EXPECT_EQ(clock.GetTime(), INT64_MAX);
}

TEST_F(ClocksTest, ClockShowsCalendarYearUnlessWeekIsShown) {
    UIClock clock;
    for (const auto& [pattern, text] : {std::pair{u"yyyy/MM/dd", u"2024/12/30"},
                                        {u"dd.MM.yy", u"30.12.24"},
                                        {u"yyyy-ww", u"2025-01"},
                                        // A percent sign is only text.
                                        {u"%G %V yy", u"%G %V 24"}}) {
        clock.SetFormat24Hour(pattern);
        EXPECT_EQ(clock.GetText(), text);
    }
}

TEST_F(ClocksTest, TimeZoneShowsFromNextSecond) {
    UIClock& clock = Add<UIClock>(root_, {0, 0, 200, 50});
    clock.SetFormat24Hour(u"HH:mm");
    // The zone is added to the local time of the machine, which is 13:00. The greatest zone is
    // +1400. A text that begins with a letter stands for no offset.
    for (const auto& [zone, name, text] : {std::tuple{u"+0530", u"+0530", u"18:30"},
                                           {u"9999", u"+1400", u"03:00"},
                                           {u"-800", u"-0800", u"05:00"},
                                           {u"-30", u"-0030", u"12:30"},
                                           {u"GMT+8", u"GMT", u"13:00"}}) {
        clock.SetTimeZone(zone);
        EXPECT_EQ(clock.GetTimeZone(), name);
        EXPECT_NE(clock.GetText(), text);
        Pass(1s);
        EXPECT_EQ(clock.GetText(), text);
    }
}

TEST_F(ClocksTest, TickTimerShowsTimeSinceItsBase) {
    UITickTimer& timer = Add<UITickTimer>(root_, {0, 0, 200, 50});
    EXPECT_EQ(timer.GetText(), u"00:00");
    timer.SetBase(SystemClock::Now() - 65s);
    EXPECT_EQ(timer.GetText(), u"01:05");
}

TEST_F(ClocksTest, CountdownGoesOnBelowZeroUntilStopped) {
    UITickTimer& timer = Add<UITickTimer>(root_, {0, 0, 200, 50});
    timer.SetBase(SystemClock::Now() + 65s);
    timer.SetCountDown(true);
    timer.Start();
    Pass(70s);
    EXPECT_EQ(timer.GetText(), u"-00:05");
    EXPECT_FALSE(Pass(500ms)) << "only whole seconds are shown";

    timer.SetFormat(u"%H:%M:%S");
    timer.Stop();
    Pass(9s);
    EXPECT_EQ(timer.GetText(), u"-00:00:05");
}

TEST_F(ClocksTest, CountdownToEarliestBaseDoesNotOverflow) {
    UITickTimer& timer = Make<UITickTimer>();
    timer.SetCountDown(true);
    timer.SetBase(SystemClock::TimePoint::min());
    EXPECT_EQ(timer.GetText().front(), u'-');
}

TEST_F(ClocksTest, TickTimerShowsZeroNoLongerThanOtherSeconds) {
    UITickTimer& timer = Add<UITickTimer>(root_, {0, 0, 200, 50});
    for (const bool down : {true, false}) {
        timer.SetCountDown(down);
        timer.SetBase(SystemClock::Now() + 2s);
        timer.Start();
        // Each text lasts for a second, and is read every half second. So all but the first and the
        // last appear twice.
        std::vector<std::u16string> shown;
        for (int i = 0; i < 8; i++) {
            Pass(500ms);
            shown.push_back(timer.GetText());
        }
        const std::vector<std::u16string> expected =
            down ? std::vector<std::u16string>{u"00:02", u"00:01",  u"00:01",  u"00:00",
                                               u"00:00", u"-00:01", u"-00:01", u"-00:02"}
                 : std::vector<std::u16string>{u"-00:02", u"-00:01", u"-00:01", u"00:00",
                                               u"00:00",  u"00:01",  u"00:01",  u"00:02"};
        EXPECT_EQ(shown, expected);
        timer.Stop();
    }
}

/// A hidden clock, a hidden tick timer, and a tick timer that is in no scene.
class HiddenClocksTest : public ClocksTest {
protected:
    HiddenClocksTest() {
        timer_.Start();
        timerOutsideScene_.Start();
        Draw();
        clock_.SetVisibility(UIComponent::HIDDEN);
        timer_.SetVisibility(UIComponent::HIDDEN);
        RunUntilIdle();
    }

    UIClock& clock_ = Add<UIClock>(root_, {0, 0, 200, 50});
    UITickTimer& timer_ = Add<UITickTimer>(root_, {0, 50, 200, 50});
    UITickTimer& timerOutsideScene_ = Make<UITickTimer>();
};

TEST_F(HiddenClocksTest, HiddenClocksCatchUpWhenRead) {
    const std::time_t before = clock_.GetTime();
    SystemClock::Set(SystemClock::Now() + 10s);
    EXPECT_EQ(clock_.GetTime(), before + 10);
    SystemClock::Set(SystemClock::Now() + 10s);
    EXPECT_EQ(clock_.ReadText(), u"13:00:20");
    EXPECT_EQ(timer_.ReadText(), u"00:20");
    EXPECT_EQ(timerOutsideScene_.ReadText(), u"00:20");
}

TEST_F(HiddenClocksTest, HiddenClocksStillNotifyListeners) {
    const auto observer = std::make_shared<UIText::TextObserver>();
    observer->onTextChanged_ = EventRecorder("text");
    clock_.AddTextObserver(observer);
    Pass(1s);
    EXPECT_EQ(TakeEvents(), "text");
    clock_.ClearTextObservers();
    for (UITickTimer* each : {&timer_, &timerOutsideScene_}) {
        RunUntilIdle();
        each->SetTickListener(EventRecorder("tick"));
        Pass(1s);
        Pass(1s);
        EXPECT_EQ(TakeEvents(), "tick, tick");
        each->SetTickListener(nullptr);
    }
}

TEST_F(ClocksTest, LocalizationCallbackGetsTimeInPlaceOfText) {
    auto timer = MakeHostOwned<UITickTimer>();
    timer->SetLocalization([](long long time) { Note(std::to_string(time)); });
    timer->SetTickListener([](UITickTimer*) { Note("tick"); });
    timer->SetCountDown(true);
    timer->Start();
    timer->Start();  // does nothing: the timer runs already
    Pass(1500ms);
    timer->SetBarrierfreeDescription(L"late");
    BarrierfreeNodeInfo info;
    timer->InitBarrierfreeNodeInfoImpl(info);
    // From SetCountDown, the first Start, the frame (two events) and InitBarrierfreeNodeInfoImpl,
    // which passes the time without its sign.
    EXPECT_EQ(TakeEvents(), "0, 0, -1500, tick, 1500");
    EXPECT_EQ(timer->GetText(), u"00:00");
    EXPECT_EQ(info.text, L"late");
}

TEST_F(ClocksTest, LocalizationCallbackMayDestroyTickTimer) {
    auto timer = MakeHostOwned<UITickTimer>();
    // Called after the localization callback, when the host has already released the timer.
    timer->SetTickListener([](UITickTimer*) { Note("tick"); });
    timer->Start();
    timer->SetLocalization([&](long long) { timer.reset(); });
    Pass(1ms);
    Pass(1ms);
    EXPECT_FALSE(IsFrameRequested());
}

}  // namespace
}  // namespace KIVO::QOR
