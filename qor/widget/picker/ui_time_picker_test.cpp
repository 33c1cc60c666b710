/*
 * Checks the time picker through its public methods, its wheels and key events. A test brings the
 * picker to a known time, changes a wheel or a setting, and compares the texts of the wheels or
 * the calls noted since. Two ways of changing a wheel are kept apart throughout: SetValue on a
 * wheel from GetPicker acts like a turn by the user and carries into the larger wheels, while
 * SetHour, SetMinute and SetSecond of the picker do not.
 */
#include "gmock/gmock.h"
#include "qor/accessibility/accessibility_client.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/key_codes.h"
#include "qor/event/scene_event_manager.h"
#include "qor/event/unified_event.h"
#include "qor/widget/picker/pickers_fixture.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Time = UITimePicker;
using TimePickerTest = PickersFixture;

TEST_F(TimePickerTest, MinutesWrapOnceEnoughAreAllowed) {
    // The hour 8 has only the minutes 57 to 59, and the hour 9 has all.
    time_->SetRange({8, 57, 0, 23, 59, 59});
    SetTime(8, 58, 0);
    // Wrapping is asked for once, and the wish has to outlive limits that do not allow it. Three
    // minutes are too few to go round. At the hour 9, the same wish takes effect without another
    // call.
    time_->SetWrapSelectorWheel(true);
    EXPECT_FALSE(time_->GetPicker(Time::MINUTE).GetWrapSelectorWheel());
    time_->SetHour(9);
    EXPECT_TRUE(time_->GetPicker(Time::MINUTE).GetWrapSelectorWheel());
}

// The place of a wheel is judged by its x alone, so the test need not know which wheel stands
// where. In all 16 combinations of direction, AM/PM order and mode, x has to grow with each Tab
// and shrink with each Shift+Tab.
TEST_F(TimePickerTest, TabVisitsTimeWheelsFromLeftToRight) {
    Window().SetTouchMode(false);
    // The date picker would add stops of its own to the way round.
    date_->SetVisibility(UIComponent::HIDDEN);
    UIComponent& after = Add(root_, {190, 0, 10, 10});
    after.SetFocusable(UIComponent::FOCUSABLE);
    // Presses Tab, and returns the component that has the focus then.
    const auto pressTab = [&](bool shift) {
        KeyEvent event = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB);
        // The shift state is in the event and also in a static flag. The flag outlives the event,
        // so it is cleared after the key. Otherwise later keys would count as pressed with Shift.
        event.shift = UnifiedEvent::isShiftPressed_ = shift;
        root_.DispatchKeyEvent(event);
        UnifiedEvent::isShiftPressed_ = false;
        LetWheelsSettle();
        return root_.FindFocus();
    };
    // From `after`, Tab goes round the window: through the wheels from left to right, and back to
    // `after`. Shift+Tab goes the other way round.
    const auto expectToGoRound = [&](int wheelCount, bool shift) {
        // Both values lie beyond the wheels: -1 is left of the window, and 200 is the right end of
        // `after`. So the first wheel passes the comparison whichever way the round goes.
        int lastX = shift ? 200 : -1;
        for (int wheel = 0; wheel < wheelCount; ++wheel) {
            const int x = pressTab(shift)->GetRectOnScreen().x;
            EXPECT_TRUE(shift ? x < lastX : x > lastX) << wheel;
            lastX = x;
        }
        // After one press for each wheel, the next one has to lead back. A wheel that is left out
        // or visited twice fails here or in the comparison above.
        EXPECT_EQ(pressTab(shift), &after);
    };
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        for (const int order : {Time::START, Time::END, Time::LEFT, Time::RIGHT}) {
            for (const bool is24Hour : {true, false}) {
                SCOPED_TRACE(testing::Message() << direction << order << is24Hour);
                root_.SetLayoutDirection(direction);
                time_->SetAmPmOrder(static_cast<Time::AmPmOrder>(order));
                time_->Set24Hour(is24Hour);
                LetWheelsSettle();
                ASSERT_TRUE(after.RequestFocus());
                // The round with Tab ends on `after`, so the one with Shift+Tab can start there
                // without another request for the focus.
                for (const bool shift : {false, true}) {
                    expectToGoRound(/*wheelCount=*/is24Hour ? 3 : 4, shift);
                }
            }
        }
    }
}

TEST_F(TimePickerTest, NewTimePickerShowsPresentTime) {
    EXPECT_EQ(GetSelectedTexts(*time_), "12 07 09");  // the fixture has set the clock to this time
}

TEST_F(TimePickerTest, TurnedSecondCarriesAndSettersDoNot) {
    SetTime(10, 59, 59);
    // The second goes from 59 to 0 and takes the minute from 59 to 0, which takes the hour from 10
    // to 11. A wheel makes its own call only after the wheels that depend on it have changed. So
    // all three calls give the final time, and none gives 10:00:00.
    time_->GetPicker(Time::SECOND).SetValue(0);
    EXPECT_EQ(TakeEvents(), "11:00:00, 11:00:00, 11:00:00") << "a call for each wheel";

    // A turn from 0 to 59 would be a step back, to the hour 10. Through the setter the hour stays
    // 11, and in the next line the minute stays 59 instead of becoming 58.
    time_->SetMinute(59);
    time_->SetSecond(59);
    EXPECT_EQ(TakeEvents(), "11:59:00, 11:59:59");
}

TEST_F(TimePickerTest, HourFollowsTurnedMinuteBothWays) {
    for (const bool wrap : {false, true}) {
        time_->SetWrapSelectorWheel(wrap);
        SetTime(0, 0, 0);
        // From 0 to 59 counts as one minute back, so 0:00 becomes 23:59, across the start of the
        // day. This has to work even if the wheels themselves do not wrap.
        time_->GetPicker(Time::MINUTE).SetValue(59);
        EXPECT_EQ(GetSelectedTexts(*time_), "23 59 00");
        time_->GetPicker(Time::MINUTE).SetValue(0);
        EXPECT_EQ(GetSelectedTexts(*time_), "00 00 00");
    }
}

TEST_F(TimePickerTest, TurnedMinuteLeadsFromLastHourOfRangeToFirst) {
    SetTime(0, 0, 0);
    time_->SetWrapSelectorWheel(true);
    time_->SetRange({9, 59, 0, 23, 59, 59});
    EXPECT_EQ(GetSelectedTexts(*time_), "09 59 00");  // the first time of the range

    SetTime(23, 59, 0);
    // After 23, the hour goes on with 9, the first one allowed, and not with 0. Only the hour is
    // compared, since the hour 9 has no minute 0 in this range, just the minute 59.
    time_->GetPicker(Time::MINUTE).SetValue(0);
    EXPECT_EQ(time_->GetHour(), 9);
}

TEST_F(TimePickerTest, SettingPresentHourModeKeepsCurrentWheel) {
    time_->Set24Hour(false);
    SetTime(12, 22, 32);
    Draw();
    time_->SetOperatedTextColor(red_);  // makes the leftmost wheel, AM or PM, the current one
    Press(*time_, KeyCode::DPAD_RIGHT);
    // The mode is the 12-hour one already. If this call made AM/PM the current wheel again, the
    // next key would turn that. It has to turn the hour instead, from 12 to 1, while PM stays.
    time_->Set24Hour(false);
    Press(*time_, KeyCode::DPAD_DOWN);
    LetWheelsSettle();
    EXPECT_EQ(GetSelectedTexts(*time_), "PM 01 22 32");
}

TEST_F(TimePickerTest, SecondsCarryIntoHoursWithFewerMinutes) {
    // The second turns from 59 to 0 or back. In the range below, the hour 9 begins at minute 30,
    // and the hour 17 ends at minute 45.
    const struct {
        int hour, minute, second, turned;
        const char* shown;
    } cases[] = {{9, 59, 59, 0, "10 00 00"},  {10, 0, 0, 59, "09 59 59"},
                 {16, 59, 59, 0, "17 00 00"}, {17, 0, 0, 59, "16 59 59"},
                 {9, 30, 59, 0, "09 31 00"},  {17, 20, 0, 59, "17 19 59"}};
    // The hard case is 17:00:00 turned back. It needs the minute 59, which the hour 17 does not
    // have, so the minute must not end up cut to 45 when the hour becomes 16. The last two cases
    // stay within a shortened hour and move only the minute.
    time_->SetRange({9, 30, 0, 17, 45, 0});
    for (const bool wrap : {false, true}) {
        time_->SetWrapSelectorWheel(wrap);
        for (const auto& each : cases) {
            SetTime(each.hour, each.minute, each.second);
            time_->GetPicker(Time::SECOND).SetValue(each.turned);
            EXPECT_EQ(GetSelectedTexts(*time_), each.shown) << wrap;
        }
    }
}

TEST_F(TimePickerTest, TimeReadsFromLeftToRightWhenDirectionIsResolvedLate) {
    SetTime(9, 30, 0);
    // Three rounds cover the change of direction both ways, so an order of the wheels left over
    // from the round before would show.
    for (const bool rtl : {true, false, true}) {
        time_->GetParent()->RemoveComponent(time_);
        root_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        auto& page = Add<UIStackLayout>(root_, {0, 100, 180, 100});
        page.AddComponent(time_);
        time_->GetPaddingLeft();  // resolves the padding before the direction is known
        EXPECT_EQ(GetSelectedTexts(*time_), "09 30 00") << rtl;
    }
}

TEST_F(TimePickerTest, TimeIsClampedIntoRange) {
    time_->SetRange({9, 30, 15, 17, 45, 0});
    // The hour 3 becomes 9. Minute and second then move as well, because the hour 9 begins at
    // minute 30, and that minute at second 15. One minute later, at 9:31, the second 0 is allowed.
    SetTime(3, 0, 0);
    EXPECT_EQ(GetSelectedTexts(*time_), "09 30 15");
    SetTime(9, 31, 0);
    EXPECT_EQ(GetSelectedTexts(*time_), "09 31 00");
    // Each part is cut in turn: the hour to 17, the minute to 45, and the second to 0, the only
    // one that 17:45 has in this range.
    SetTime(20, 59, 59);
    EXPECT_EQ(GetSelectedTexts(*time_), "17 45 00");
}

TEST_F(TimePickerTest, RangeThatEndsBeforeItBeginsIsIgnoredSilently) {
    const Time::Ranges range{9, 30, 15, 17, 45, 0};
    time_->SetRange(range);
    // Each of the six numbers is valid by itself, so there is nothing to warn of. Only the order
    // is wrong, as 18:00:00 comes after 9:00:00.
    EXPECT_EQ(CaptureLog([&] { time_->SetRange({18, 0, 0, 9, 0, 0}); }), "");
    EXPECT_EQ(time_->GetRange(), range);
}

TEST_F(TimePickerTest, InvalidNumbersAreIgnoredAndLogged) {
    const Time::Ranges range{9, 30, 15, 17, 45, 0};
    time_->SetRange(range);
    EXPECT_THAT(CaptureLog([&] {
                    // Two numbers are invalid here, the starting minute -1 and the ending hour 24.
                    // Looking for a substring leaves room for a message about the other one.
                    time_->SetRange({0, -1, 0, 24, 0, 0});
                }),
                HasSubstr("ending hour must be in range [0,23]!"));
    // One invalid number rejects the whole range. Its valid parts, such as the starting hour 0,
    // are not taken over either.
    EXPECT_EQ(time_->GetRange(), range);
    EXPECT_THAT(CaptureLog([&] { time_->SetSecond(60); }),
                HasSubstr("Second must be in range [0,59]!"));
}

TEST_F(TimePickerTest, AmPmWheelFollowsAndChangesHour) {
    time_->Set24Hour(false);
    // The hour 0 is shown as 12 with AM, and 13 below as 1 with PM. The calls still give the hour
    // as 0 to 23.
    SetTime(0, 7, 9);
    EXPECT_EQ(GetSelectedTexts(*time_), "AM 12 07 09");

    // A setter changes the AM/PM wheel first, and then the hour. Each calls the listener, so the
    // first call still has the old hour.
    time_->SetHour(13);
    EXPECT_EQ(TakeEvents(), "0:07:09, 13:07:09");
    EXPECT_EQ(GetSelectedTexts(*time_), "PM 01 07 09");

    // When the AM/PM wheel itself is turned, the hour follows before either call.
    time_->GetPicker(Time::AM_PM).SetValue(0);  // AM
    EXPECT_EQ(TakeEvents(), "1:07:09, 1:07:09");
}

TEST_F(TimePickerTest, RangeInTheMorningDisablesAmPmWheel) {
    time_->Set24Hour(false);
    SetTime(1, 7, 9);
    // The range ends before 12, so no time in it is PM. The AM/PM wheel is disabled then, but
    // stays in place and still has to take a new text.
    time_->SetRange({0, 0, 0, 11, 59, 59});
    time_->SetHour(23);  // becomes 11
    time_->SetAmString(u"early");
    EXPECT_EQ(GetSelectedTexts(*time_), "early 11 07 09");
    EXPECT_FALSE(time_->GetPicker(Time::AM_PM).IsEnabled());
}

TEST_F(TimePickerTest, AmPmPlaceDependsOnOrderAndDirection) {
    time_->Set24Hour(false);
    // The hour 15 is 03 on its wheel, but 3 in the spoken text, which also leaves out the seconds.
    SetTime(15, 8, 9);
    const struct {
        Time::AmPmOrder order;
        int direction;
        const char* shown;
        const wchar_t* spoken;  // the changed minute, and then the time
    } cases[] = {
        {Time::START, LAYOUT_DIRECTION_LTR, "PM 03 08 09", L"08,PM3:08"},
        {Time::START, LAYOUT_DIRECTION_RTL, "03 08 09 PM", L"08,PM3:08"},
        {Time::END, LAYOUT_DIRECTION_RTL, "PM 03 08 09", L"08,3:08PM"},
        {Time::END, LAYOUT_DIRECTION_LTR, "03 08 09 PM", L"08,3:08PM"},
        {Time::LEFT, LAYOUT_DIRECTION_LTR, "PM 03 08 09", L"08,PM3:08"},
        {Time::LEFT, LAYOUT_DIRECTION_RTL, "PM 03 08 09", L"08,PM3:08"},
        {Time::RIGHT, LAYOUT_DIRECTION_LTR, "03 08 09 PM", L"08,3:08PM"},
        {Time::RIGHT, LAYOUT_DIRECTION_RTL, "03 08 09 PM", L"08,3:08PM"},
    };
    // The spoken place of PM comes from the order alone. With END from right to left, PM is on the
    // left of the screen, and is still spoken after the time.
    for (const auto& each : cases) {
        time_->SetAmPmOrder(each.order);
        time_->SetLayoutDirection(each.direction);
        EXPECT_EQ(GetSelectedTexts(*time_), each.shown);
        BarrierfreeEvent event;
        time_->DispatchBarrierfreeEventImpl(event);
        EXPECT_THAT(event.text, testing::ElementsAre(each.spoken));
    }
}

TEST_F(TimePickerTest, AccessibilityGetsAllChangesExceptSeconds) {
    // Events are sent only while a service is enabled.
    struct Service : AccessibilitySystemAbilityClient {
        bool IsAccessibilityEnabled() override { return true; }
        bool SendBarrierfreeEvent(const BarrierfreeEvent&, jobject) override { return true; }
        bool SendBarrierfreeEvent(const BarrierfreeEvent&, jobject, jobject) override {
            return true;
        }
    };
    // Fills each event for a changed value and notes its text instead of sending it, so that
    // TakeEvents returns what would be spoken.
    struct Speaker : Time {
        void SendBarrierfreeEventImpl(std::unique_ptr<BarrierfreeEvent>& event) override {
            if (event->type == BarrierfreeEvent::VALUE_CHANGED) {
                DispatchBarrierfreeEventImpl(*event);
                Note(TextUtils::WstringToString(event->text.at(0)));
            }
        }
    };
    // From here on, time_ is this picker, so the helpers of the fixture work on it.
    time_ = &Add<Speaker>(root_, {0, 0, 180, 100});
    SetTime(15, 7, 0);
    AccessibilityClient& client = *AccessibilityClient::GetInstance();
    _jobject context;
    _jobject content;
    client.SetServiceSource([](jobject) { return std::make_shared<Service>(); });
    client.MarkNewFrame();  // makes the client ask the service again
    Scene().GetEventManager()->UpdateRootComponent(&context, &content, root_,
                                                   AccessibilityClient::NORMAL_WINDOW);
    Draw();

    // The text of each event is the value of the changed wheel, and then the time.
    time_->SetSecond(1);
    time_->SetMinute(8);
    time_->SetHour(14);
    time_->Set24Hour(false);
    // The changed second has no entry. The new mode counts as a change of the AM/PM wheel, so its
    // text begins with PM, and the hour 14 becomes 2.
    EXPECT_EQ(TakeEvents(), "08,15:08, 14,14:08, PM,PM2:08");

    // The client is a single instance that outlives this test, while the context and the content
    // are local. So it has to let go of both, and get its usual source back for later tests.
    client.ReleaseAbilityContext(&context);
    client.ReleaseContentComponent(&content);
    client.SetServiceSource(AccessibilitySystemAbilityClient::GetInstance);
}

TEST_F(TimePickerTest, HourIsHighlightedAtFirstIn24HourMode) {
    ShapeElement& plain = Make<ShapeElement>();
    ShapeElement& operated = Make<ShapeElement>();
    time_->SetOperatedTextColor(red_);
    EXPECT_EQ(time_->GetPicker(Time::HOUR).GetSelectedTextColor(), red_);
    time_->SetOperatedTextBackground(&operated);
    // The plain background comes last and must go only to the wheels without the operated look. If
    // it reached the hour too, the first check below would fail.
    time_->SetSelectedTextBackground(&plain);
    EXPECT_EQ(time_->GetPicker(Time::HOUR).GetSelectedTextBackground(), &operated);
    EXPECT_EQ(time_->GetPicker(Time::MINUTE).GetSelectedTextBackground(), &plain);
}

TEST_F(TimePickerTest, AmPmIsHighlightedUntilAnotherWheelIsOperated) {
    time_->SetOperatedTextColor(red_);
    time_->Set24Hour(false);
    // Without the seconds, the minute is the rightmost wheel. So two presses to the right lead
    // there from AM/PM, and the third finds no wheel.
    time_->GetPicker(Time::SECOND).SetVisibility(UIComponent::HIDDEN);
    Draw();
    EXPECT_EQ(time_->GetPicker(Time::AM_PM).GetSelectedTextColor(), red_);
    EXPECT_FALSE(Press(*time_, KeyCode::DPAD_LEFT));
    for (const int index : {Time::HOUR, Time::MINUTE}) {
        EXPECT_TRUE(Press(*time_, KeyCode::DPAD_RIGHT));
        EXPECT_EQ(time_->GetCurrentPickerIndex(), index);
    }
    EXPECT_FALSE(Press(*time_, KeyCode::DPAD_RIGHT));
    // By now the operated look has moved on to the minute. The new colour therefore has to reach
    // AM/PM, which had the other look at first, and to spare the minute.
    time_->SetSelectedTextColor(blue_);
    EXPECT_EQ(time_->GetPicker(Time::MINUTE).GetSelectedTextColor(), red_);
    EXPECT_EQ(time_->GetPicker(Time::AM_PM).GetSelectedTextColor(), blue_);
}

}  // namespace
}  // namespace KIVO::QOR
