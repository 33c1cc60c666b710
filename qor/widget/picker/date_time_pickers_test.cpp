#include <cstdio>
#include <ctime>
#include <map>
#include <string>

#include "base/system_clock.h"
#include "base/text_utils.h"
#include "qor/accessibility/accessibility_client.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/scene_event_manager.h"
#include "qor/event/unified_event.h"
#include "qor/layout/table/ui_table_layout.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qor/widget/picker/ui_time_picker.h"
#include "testing/capture_log.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"
#include "testing/mouse_wheel.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Time = UITimePicker;

long NoonOf(int year, int month, int day) {
    std::tm time{};
    time.tm_year = year - 1900;
    time.tm_mon = month - 1;
    time.tm_mday = day;
    time.tm_hour = 12;
    time.tm_isdst = -1;
    return std::mktime(&time);
}

std::string Join(const char* format, int first, int second, int third) {
    char text[40];
    std::snprintf(text, sizeof text, format, first, second, third);
    return text;
}

/// Returns the container of a picker's wheels.
UIComponentContainer& RowOf(UIMultiPicker& picker) {
    return static_cast<UIComponentContainer&>(*picker.GetChildAt(0));
}

std::string GetSelectedText(const UIPicker& wheel) {
    return TextUtils::U16ToString(wheel.GetScrollSelectorValue(wheel.GetValue()), "?");
}

/// A date picker and a time picker, created on 15 June 2021 at 12:07:09. The current wheel of a
/// picker is the one that the up and down keys turn. The operated wheel is the one that was used
/// last, and can have colours of its own.
class DateTimePickers : public InputFixture {
protected:
    DateTimePickers() {
        constexpr int SECONDS_AFTER_NOON = 7 * 60 + 9;
        SystemClock::Set(
            SystemClock::TimePoint(std::chrono::seconds(NoonOf(2021, 6, 15) + SECONDS_AFTER_NOON)));
        date_ = &Add<UIDatePicker>(root_, {0, 0, 180, 100});
        time_ = &Add<Time>(root_, {0, 100, 180, 100});
        date_->onDateChanged_ = [](UIDatePicker*, int year, int month, int day) {
            Note(Join("%d-%d-%d", year, month, day));
        };
        time_->onTimeChanged_ = [](Time*, int hour, int minute, int second) {
            Note(Join("%d:%02d:%02d", hour, minute, second));
        };
        date_->SetSelectorWheelItemNum(3);
        time_->SetSelectorWheelItemNum(3);
    }

    /// Returns the texts of the selected rows, from left to right.
    std::string GetSelectedTexts(UIMultiPicker& picker) {
        Draw();
        std::map<int, std::string> texts;  // by the left edge of the wheel
        RowOf(picker).ForEachChild([&](UIComponent& wheel) {
            if (wheel.GetVisibility() == UIComponent::VISIBLE) {
                texts[wheel.GetLeft()] = GetSelectedText(static_cast<UIPicker&>(wheel));
            }
        });
        std::string all;
        for (const auto& [left, text] : texts) {
            all.append(all.empty() ? "" : " ").append(text);
        }
        return all;
    }

    /// Sets the time, and drops the events.
    void SetTime(int hour, int minute, int second) {
        time_->SetHour(hour);
        time_->SetMinute(minute);
        time_->SetSecond(second);
        TakeEvents();
    }

    /// Presses and releases a key. Returns whether the picker has consumed it.
    static bool Press(UIComponent& picker, int code) {
        const bool consumed = picker.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, code));
        EXPECT_EQ(picker.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, code)), consumed);
        return consumed;
    }

    void RunTwelveFrames() {
        for (int frame = 0; frame < 12; ++frame) {
            Advance(std::chrono::milliseconds(100));
            Draw();
        }
    }

    // The columns of the date picker in its default order, YMD.
    static constexpr int YEAR = 0;
    static constexpr int MONTH = 1;
    static constexpr int DAY = 2;

    UIPicker& DateWheel(int column) { return *date_->GetPicker(column); }
    /// Returns the values of the three columns.
    std::string GetDateOfWheels() {
        const auto valueOf = [this](int column) {
            return static_cast<int>(DateWheel(column).GetValue());
        };
        return Join("%d-%d-%d", valueOf(0), valueOf(1), valueOf(2));
    }

    /// Drags a wheel by three quarters of a row, so that it scrolls on to the next value.
    void Flick(UIPicker& wheel) {
        const int rowHeight = wheel.GetHeight() / 3;
        wheel.HandleScrollStart({});
        wheel.HandleScrollUpdate(DragUpdate({0, -rowHeight * 3 / 4}));
        wheel.HandleScrollEnd({});
        Tick(std::chrono::milliseconds(20));
        FinishDrawing();
    }

    const Colors::RgbColor red_ = Colors::RgbColor::FromArgbInt(SK_ColorRED);
    const Colors::RgbColor blue_ = Colors::RgbColor::FromArgbInt(SK_ColorBLUE);
    UIDatePicker* date_;
    Time* time_;
};

TEST_F(DateTimePickers, FixedOrDisabledWheelKeepsTextColour) {
    // The wheel of the day begins at x = 120. Only coloured text has pixels with different red and
    // blue.
    const auto isDayColored = [&] {
        Draw();
        for (int y = 0; y < 100; ++y) {
            for (int x = 120; x < 180; ++x) {
                const SkColor pixel = received.At(x, y);
                if (SkColorGetR(pixel) != SkColorGetB(pixel)) {
                    return true;
                }
            }
        }
        return false;
    };
    date_->SetSelectedTextColor(red_);
    EXPECT_TRUE(isDayColored());
    date_->SetPickerFixed(true, date_->GetDayPosition());
    EXPECT_TRUE(isDayColored());
    date_->SetSelectorWheelItemNum(1);  // creates new rows
    EXPECT_TRUE(isDayColored());
    date_->SetEnabled(false);
    EXPECT_TRUE(isDayColored());
}

TEST_F(DateTimePickers, DisabledWheelCountsAsFixedUntilFreed) {
    const int year = date_->GetYearPosition();
    const int day = date_->GetDayPosition();
    date_->SetPickerFixed(true, year);
    date_->SetEnabled(false);
    EXPECT_TRUE(date_->IsPickerFixed(year) && date_->IsPickerFixed(day));
    date_->SetPickerFixed(false, day);  // also enables the wheel
    EXPECT_FALSE(date_->IsPickerFixed(day));

    // In another order, the year, the month and the day stay fixed, disabled or free.
    date_->SetDateOrder(UIDatePicker::DMY);
    EXPECT_TRUE(date_->IsPickerFixed(date_->GetYearPosition()));
    EXPECT_TRUE(date_->IsPickerFixed(date_->GetMonthPosition()));
    EXPECT_FALSE(date_->IsPickerFixed(date_->GetDayPosition()));

    // Enabling the picker does not free the year.
    date_->SetEnabled(true);
    EXPECT_TRUE(date_->IsPickerFixed(date_->GetYearPosition()));
    EXPECT_FALSE(date_->IsPickerFixed(date_->GetMonthPosition()));
}

TEST_F(DateTimePickers, AllDateOrdersShowTodayAndKeepYearFixed) {
    date_->SetPickerFixed(true, date_->GetYearPosition());
    int order = 0;
    // The texts for the orders from DMY (0) to D (10).
    for (const char* shown : {"15 Jun 2021", "Jun 15 2021", "2021 Jun 15", "2021 15 Jun", "15 Jun",
                              "Jun 15", "2021 Jun", "Jun 2021", "2021", "Jun", "15"}) {
        date_->SetDateOrder(order++);
        // Does nothing, because this is the position of a hidden wheel.
        date_->SetPickerFixed(false, 2 | UIDatePicker::POSITION_HIDDEN);
        EXPECT_EQ(GetSelectedTexts(*date_), shown);
        EXPECT_TRUE(date_->IsPickerFixed(date_->GetYearPosition())) << shown;
        EXPECT_FALSE(date_->IsPickerFixed(date_->GetMonthPosition())) << shown;
        EXPECT_FALSE(date_->IsPickerFixed(date_->GetDayPosition())) << shown;
    }
    EXPECT_THAT(CaptureLog([&] { date_->SetDateOrder(11); }),
                HasSubstr("one of the defined values"));
    EXPECT_EQ(date_->GetDateOrder(), UIDatePicker::D);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(DateTimePickers, FormattersFollowDateOrder) {
    date_->SetNumFormatter([](size_t value) { return value > 31 ? u"year" : u"day"; });
    date_->SetMonthFormatter([](size_t month) {
        EXPECT_LE(month, 12u);  // not the year or day that the wheel has shown before
        return u"month";
    });
    date_->SetDateOrder(UIDatePicker::MDY);
    EXPECT_EQ(GetSelectedTexts(*date_), "month day year");
    date_->SetMonthFormatter(nullptr);
    EXPECT_EQ(GetSelectedTexts(*date_), "Jun day year");
}

TEST_F(DateTimePickers, InvalidDateIsCorrectedAndReportedOnce) {
    // By default, the dates from 5 November 2007 to 31 December 2037 are allowed.
    const struct {
        int year, month, day;
        const char* reported;
    } cases[] = {
        {2021, 6, 15, ""},          {2020, 2, 31, "2020-2-29"},  {2021, 2, 29, "2021-2-28"},
        {2021, 13, 0, "2021-12-1"}, {2021, -4, 9, "2021-1-9"},   {2040, 1, 1, "2037-12-31"},
        {1999, 12, 9, "2007-11-5"}, {2007, 3, 31, "2007-11-30"},
    };
    date_->SetWrapSelectorWheel(true);
    for (const auto& each : cases) {
        date_->UpdateDate(each.year, each.month, each.day);
        EXPECT_EQ(TakeEvents(), each.reported);
        EXPECT_EQ(DateWheel(DAY).GetValue(), static_cast<size_t>(date_->GetDayOfMonth()));
    }
}

TEST_F(DateTimePickers, LimitsMoveMonthAndKeepDayIfPossible) {
    date_->SetWrapSelectorWheel(true);
    date_->UpdateDate(2021, 1, 31);
    date_->SetMinDate(NoonOf(2021, 2, 10));
    EXPECT_EQ(TakeEvents(), "2021-1-31, 2021-2-28");

    date_->SetMaxDate(NoonOf(2021, 2, 20));
    date_->UpdateDate(2021, 1, 25);  // February is both the first month and the last
    EXPECT_EQ(TakeEvents(), "2021-2-20");
}

TEST_F(DateTimePickers, CenturyIsLeapYearOnlyIfDivisibleBy400) {
    EXPECT_EQ(UIDatePicker::GetDaysCount(1900, 2), 28);
    EXPECT_EQ(UIDatePicker::GetDaysCount(2000, 2), 29);
}

TEST_F(DateTimePickers, TurnedWheelCorrectsOtherWheels) {
    date_->SetWrapSelectorWheel(true);
    date_->UpdateDate(2021, 1, 31);
    TakeEvents();

    // February has no day 31. The listener is called for each wheel that has changed.
    DateWheel(MONTH).SetValue(2);
    EXPECT_EQ(TakeEvents(), "2021-2-28, 2021-2-28");

    // The limits allow November and December in 2007, but only January to March in 2008.
    date_->SetMaxDate(NoonOf(2008, 3, 2));
    date_->UpdateDate(2007, 11, 20);
    DateWheel(YEAR).SetValue(2008);
    EXPECT_EQ(GetSelectedTexts(*date_), "2008 Mar 2");
    // 2 March 2007 is before the first allowed date, 5 November 2007.
    DateWheel(YEAR).SetValue(2007);
    EXPECT_EQ(GetSelectedTexts(*date_), "2007 Nov 5");
    EXPECT_THAT(TakeEvents(), testing::EndsWith("2007-11-5"));
}

TEST_F(DateTimePickers, MonthsWrapOnceEnoughAreAllowed) {
    // In 2026 only November and December are allowed, and in 2027 all months.
    date_->SetMinDate(NoonOf(2026, 11, 18));
    date_->UpdateDate(2026, 12, 24);
    date_->SetWrapSelectorWheel(true);
    EXPECT_FALSE(DateWheel(MONTH).GetWrapSelectorWheel());
    date_->UpdateDate(2027, 12, 24);
    EXPECT_TRUE(DateWheel(MONTH).GetWrapSelectorWheel());
}

TEST_F(DateTimePickers, MinutesWrapOnceEnoughAreAllowed) {
    // The hour 8 has only the minutes 57 to 59, and the hour 9 has all.
    time_->SetRange({8, 57, 0, 23, 59, 59});
    SetTime(8, 58, 0);
    time_->SetWrapSelectorWheel(true);
    EXPECT_FALSE(time_->GetPicker(Time::MINUTE).GetWrapSelectorWheel());
    time_->SetHour(9);
    EXPECT_TRUE(time_->GetPicker(Time::MINUTE).GetWrapSelectorWheel());
}

TEST_F(DateTimePickers, ListenerCanChangeDateAndOrder) {
    date_->UpdateDate(2021, 1, 31);
    date_->onDateChanged_ = [](UIDatePicker* picker, auto...) {
        picker->onDateChanged_ = nullptr;
        picker->UpdateDate(2007, 11, 10);
        picker->SetDateOrder(UIDatePicker::DMY);
    };
    DateWheel(MONTH).SetValue(2);
    EXPECT_EQ(GetSelectedTexts(*date_), "10 Nov 2007");
    // Now the day is in column 0, and the year in column 2.
    EXPECT_EQ(DateWheel(0).GetMinValue(), 5u);  // the first allowed date is 5 November 2007
    EXPECT_EQ(DateWheel(2).GetMinValue(), 2007u);
}

TEST_F(DateTimePickers, KeysAndTapsChooseTheOperatedWheel) {
    ShapeElement& plain = Make<ShapeElement>();
    auto operated = std::make_unique<ShapeElement>();
    date_->SetOperatedTextColor(red_);
    date_->SetOperatedTextBackground(operated.get());
    date_->SetPickerFixed(true, MONTH);  // so keys lead from the year to the day
    Draw();
    EXPECT_NE(DateWheel(YEAR).GetSelectedTextColor(), red_);  // no wheel has been operated yet

    EXPECT_FALSE(Press(*date_, KeyCode::DPAD_LEFT));
    EXPECT_TRUE(Press(*date_, KeyCode::TAB));
    date_->SetSelectedTextBackground(&plain);
    EXPECT_EQ(DateWheel(DAY).GetSelectedTextColor(), red_);
    EXPECT_EQ(DateWheel(DAY).GetSelectedTextBackground(), operated.get());
    EXPECT_EQ(DateWheel(YEAR).GetSelectedTextColor(), date_->GetSelectedTextColor());
    EXPECT_EQ(DateWheel(YEAR).GetSelectedTextBackground(), &plain);

    EXPECT_TRUE(Press(*date_, KeyCode::DPAD_DOWN));
    RunTwelveFrames();
    EXPECT_EQ(TakeEvents(), "2021-6-16");

    // Without its own background, the operated wheel has the background of all selected rows.
    operated.reset();
    EXPECT_EQ(DateWheel(DAY).GetSelectedTextBackground(), &plain);
    touch_.Tap({30, 50});  // the year
    EXPECT_EQ(DateWheel(YEAR).GetSelectedTextColor(), red_);
    EXPECT_EQ(DateWheel(YEAR).GetSelectedTextBackground(), &plain);
    EXPECT_EQ(DateWheel(DAY).GetSelectedTextBackground(), &plain);
}

TEST_F(DateTimePickers, OutsideTouchModeTabMovesFocusBothWays) {
    Window().SetTouchMode(false);
    time_->Set24Hour(false);
    Draw();
    TakeEvents();
    ASSERT_TRUE(DateWheel(DAY).RequestFocus());
    EXPECT_TRUE(Press(*date_, KeyCode::DPAD_DOWN));
    RunTwelveFrames();
    EXPECT_EQ(TakeEvents(), "2021-6-16");

    for (UIMultiPicker* picker : std::initializer_list<UIMultiPicker*>{date_, time_}) {
        UIComponentContainer& row = RowOf(*picker);
        const auto pressTab = [&](bool shift) {
            KeyEvent event = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB);
            event.shift = shift;
            return picker->DispatchKeyEvent(event);
        };
        ASSERT_TRUE(row.GetChildAt(1)->RequestFocus());
        EXPECT_TRUE(pressTab(/*shift=*/true));
        EXPECT_TRUE(row.GetChildAt(0)->IsFocused());
        EXPECT_FALSE(pressTab(/*shift=*/true)) << "Shift+Tab leaves the picker";
        EXPECT_TRUE(pressTab(/*shift=*/false));
        EXPECT_TRUE(row.GetChildAt(1)->IsFocused());
    }
}

TEST_F(DateTimePickers, KeyRefusedByCurrentWheelTurnsNoOther) {
    date_->UpdateDate(2021, 12, 15);
    for (int column : {YEAR, MONTH}) {
        DateWheel(column).SetFocusableInTouchMode(true);
    }
    Draw();
    ASSERT_TRUE(DateWheel(YEAR).RequestFocus());
    Press(*date_, KeyCode::DPAD_RIGHT);  // to the month, where December is the last value
    EXPECT_FALSE(Press(*date_, KeyCode::DPAD_DOWN));
    RunTwelveFrames();
    EXPECT_EQ(GetSelectedTexts(*date_), "2021 Dec 15");
    EXPECT_TRUE(DateWheel(MONTH).IsFocused());
}

TEST_F(DateTimePickers, InTouchModeKeysTurnFocusedWheel) {
    time_->SetAmPmOrder(Time::RIGHT);
    for (UIMultiPicker* picker : std::initializer_list<UIMultiPicker*>{date_, time_}) {
        UIComponentContainer& row = RowOf(*picker);
        const auto wheel = [&](int index) -> UIPicker& {
            return static_cast<UIPicker&>(*row.GetChildAt(index));
        };
        row.ForEachChild([](UIComponent& each) { each.SetFocusableInTouchMode(true); });
        Draw();
        ASSERT_TRUE(wheel(0).RequestFocus());
        for (const int index : {1, 2}) {
            EXPECT_TRUE(Press(*picker, KeyCode::TAB));
            EXPECT_TRUE(wheel(index).IsFocused());
        }
        ASSERT_TRUE(wheel(0).RequestFocus());
        const size_t value = wheel(0).GetValue();
        EXPECT_TRUE(Press(*picker, KeyCode::DPAD_DOWN));
        RunTwelveFrames();
        EXPECT_EQ(wheel(0).GetValue(), value + 1);
    }
}

TEST_F(DateTimePickers, TabVisitsTimeWheelsFromLeftToRight) {
    Window().SetTouchMode(false);
    date_->SetVisibility(UIComponent::HIDDEN);
    UIComponent& after = Add(root_, {190, 0, 10, 10});
    after.SetFocusable(UIComponent::FOCUSABLE);
    // Presses Tab, and returns the component that has the focus then.
    const auto pressTab = [&](bool shift) {
        KeyEvent event = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB);
        event.shift = UnifiedEvent::isShiftPressed_ = shift;
        root_.DispatchKeyEvent(event);
        UnifiedEvent::isShiftPressed_ = false;
        RunTwelveFrames();
        return root_.FindFocus();
    };
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        for (const int order : {Time::START, Time::END, Time::LEFT, Time::RIGHT}) {
            for (const bool is24Hour : {true, false}) {
                SCOPED_TRACE(testing::Message() << direction << order << is24Hour);
                root_.SetLayoutDirection(direction);
                time_->SetAmPmOrder(static_cast<Time::AmPmOrder>(order));
                time_->Set24Hour(is24Hour);
                RunTwelveFrames();
                ASSERT_TRUE(after.RequestFocus());
                // From `after`, Tab goes round the window: through the wheels, and back to `after`.
                // Shift+Tab goes the other way round.
                for (const bool shift : {false, true}) {
                    int lastX = shift ? 200 : -1;
                    for (int wheel = 0; wheel < (is24Hour ? 3 : 4); ++wheel) {
                        const int x = pressTab(shift)->GetRectOnScreen().x;
                        EXPECT_TRUE(shift ? x < lastX : x > lastX) << wheel;
                        lastX = x;
                    }
                    EXPECT_EQ(pressTab(shift), &after);
                }
            }
        }
    }
}

TEST_F(DateTimePickers, CrownTurnsNearestUsableWheel) {
    const KeyEvent crown = KeyEvent::obtain(0, 0);  // any event that is not from a mouse
    date_->SetOnPlaySoundCallback([] { Note("tick"); });
    date_->SetPickerFixed(true, YEAR);  // so the crown turns the month
    Draw();
    EXPECT_TRUE(date_->OnNonTouchScrollStart(crown));
    EXPECT_TRUE(date_->OnNonTouchScrollUpdate(crown, 0, -50));  // a row and a half
    EXPECT_EQ(TakeEvents(), "2021-7-15, tick");
    Draw();

    // Another wheel is chosen while the crown turns the month.
    EXPECT_TRUE(date_->OnNonTouchScrollUpdate(crown, 0, -15));
    Press(*date_, KeyCode::DPAD_RIGHT);
    EXPECT_TRUE(date_->OnNonTouchScrollEnd());
    RunTwelveFrames();
    EXPECT_EQ(DateWheel(MONTH).GetChildAt(1)->GetTop(), 0)
        << "the month comes to rest, although the day is the current wheel now";

    date_->SetEnabled(false);
    EXPECT_FALSE(date_->OnNonTouchScrollStart(crown));
}

TEST_F(DateTimePickers, MouseTurnsOnlyWheelUnderPointer) {
    date_->UpdateDate(2021, 11, 15);
    Draw();
    TakeEvents();
    // The pointer is over the months, of which December is the last.
    for (const char* reported : {"2021-12-15", ""}) {
        root_.DispatchMouseEvent(WheelAt({90, 50}, -3));
        RunTwelveFrames();
        EXPECT_EQ(TakeEvents(), reported);
    }
}

TEST_F(DateTimePickers, LinesCrossAllWheelsWhenFirstIsHidden) {
    ShapeElement& line = Make<ShapeElement>();
    line.SetColor(red_);
    time_->SetDisplayedLinesElements(&line, &line);
    Draw();

    // The selected rows get another height while the first wheel is hidden.
    time_->GetPicker(Time::HOUR).SetVisibility(UIComponent::HIDDEN);
    time_->SetSelectorWheelItemNum(1);
    time_->SetSelectorWheelItemNum(3);
    time_->SetSelectorWheelItemNum(static_cast<size_t>(-2));  // does nothing
    time_->SetSelectedNormalTextMarginRatio(0);
    time_->SetHeight(90);
    Draw();

    // The lines are at the height of the selected minute, from the left edge to the right one. The
    // picker begins at y = 100.
    for (const bool top : {true, false}) {
        const int y = 100 + time_->GetPicker(Time::MINUTE).GetLinePosition(/*lineHeight=*/0, top).y;
        EXPECT_EQ(received.At(1, y), SK_ColorRED);
        EXPECT_EQ(received.At(178, y), SK_ColorRED);
    }
    EXPECT_EQ(time_->GetSelectorWheelItemNum(), 3u);
}

TEST_F(DateTimePickers, WrappedSizeFitsVisibleWheels) {
    date_->SetDateOrder(UIDatePicker::YM);
    date_->SetWidth(MATCH_CONTENT);
    date_->SetHeight(MATCH_CONTENT);
    date_->SetPadding(1, 2, 3, 4);
    Draw();
    const int wheelsWidth = DateWheel(YEAR).GetPickerWidth() + DateWheel(MONTH).GetPickerWidth();
    EXPECT_EQ(date_->GetWidth(), wheelsWidth + 1 + 3);
    EXPECT_EQ(date_->GetHeight(), DateWheel(YEAR).GetPickerHeight() + 2 + 4);
}

TEST_F(DateTimePickers, SelectedRowIsCentredAtAnyHeight) {
    constexpr int TOP_PADDING = 10;
    constexpr int PADDING = 40;  // at the top and the bottom together
    UIPicker& single = Add<UIPicker>(root_, {0, 0, 180, 100});
    single.SetSelectorWheelItemNum(3);
    const std::pair<UIComponent*, std::vector<const UIPicker*>> pickers[] = {
        {date_, {&DateWheel(YEAR), &DateWheel(MONTH), &DateWheel(DAY)}},
        {time_, {&time_->GetPicker(Time::HOUR), &time_->GetPicker(Time::SECOND)}},
        {&single, {&single}}};
    for (const auto& [picker, wheels] : pickers) {
        const auto expectInTheMiddle = [&](int height) {
            Draw();
            EXPECT_EQ(picker->GetBottom() - picker->GetTop(), height);
            for (const UIPicker* wheel : wheels) {
                const UIComponent& row = *wheel->GetChildAt(wheel->GetMiddleSelectorItemIndex());
                EXPECT_NEAR(row.GetLocationOnScreen().y + (row.GetBottom() - row.GetTop()) / 2,
                            picker->GetLocationOnScreen().y + TOP_PADDING + (height - PADDING) / 2,
                            2);
            }
        };
        picker->SetPadding(0, TOP_PADDING, 0, PADDING - TOP_PADDING);

        // A table gives the picker more height than it wants.
        root_.RemoveComponent(picker);
        auto& table = Add<UITableLayout>(root_, {0, 0, 180, 300});
        UITableLayoutConfig cell(180);
        cell.rowSpec = Table::Spec::SpecFn(Table::UNDEFINED, 1, Table::Alignment::FILL, 1);
        table.AddComponent(picker, &cell);
        expectInTheMiddle(300);

        // A column that wraps its children gives it the height that it wants.
        table.RemoveComponent(picker);
        auto& column = Add<UIDirectionalLayout>(root_, {0, 0, 180, MATCH_CONTENT});
        UIDirectionalLayoutConfig filling(180, MATCH_PARENT);
        column.AddComponent(picker, &filling);
        expectInTheMiddle(wheels[0]->GetPickerHeight() + PADDING);
    }
}

TEST_F(DateTimePickers, NewTimePickerShowsPresentTime) {
    EXPECT_EQ(GetSelectedTexts(*time_), "12 07 09");
}

TEST_F(DateTimePickers, TurnedSecondCarriesAndSettersDoNot) {
    SetTime(10, 59, 59);
    time_->GetPicker(Time::SECOND).SetValue(0);
    EXPECT_EQ(TakeEvents(), "11:00:00, 11:00:00, 11:00:00") << "a call for each wheel";

    time_->SetMinute(59);
    time_->SetSecond(59);
    EXPECT_EQ(TakeEvents(), "11:59:00, 11:59:59");
}

TEST_F(DateTimePickers, HourFollowsTurnedMinuteBothWays) {
    for (const bool wrap : {false, true}) {
        time_->SetWrapSelectorWheel(wrap);
        SetTime(0, 0, 0);
        time_->GetPicker(Time::MINUTE).SetValue(59);
        EXPECT_EQ(GetSelectedTexts(*time_), "23 59 00");
        time_->GetPicker(Time::MINUTE).SetValue(0);
        EXPECT_EQ(GetSelectedTexts(*time_), "00 00 00");
    }
}

TEST_F(DateTimePickers, TurnedMinuteLeadsFromLastHourOfRangeToFirst) {
    SetTime(0, 0, 0);
    time_->SetWrapSelectorWheel(true);
    time_->SetRange({9, 59, 0, 23, 59, 59});
    EXPECT_EQ(GetSelectedTexts(*time_), "09 59 00");  // the first time of the range

    SetTime(23, 59, 0);
    time_->GetPicker(Time::MINUTE).SetValue(0);
    EXPECT_EQ(time_->GetHour(), 9);
}

TEST_F(DateTimePickers, ValuesSetDuringScrollRemain) {
    Draw();
    time_->Set24Hour(false);
    // While each wheel scrolls to its next value, its present value plus `change` is set. A change
    // of 0 does not end the scroll. Any other value ends it, and stays.
    const struct {
        int change;
        const char* time;
        const char* date;
    } cases[] = {{0, "PM 11 21 31", "2022-7-16"}, {2, "PM 12 22 32", "2023-8-17"}};
    for (const auto& [change, time, date] : cases) {
        SetTime(10, 20, 30);
        date_->UpdateDate(2021, 6, 15);
        RunTwelveFrames();
        for (const auto index : {Time::HOUR, Time::MINUTE, Time::SECOND, Time::AM_PM}) {
            Flick(time_->GetPicker(index));
        }
        SetTime(10 + change, 20 + change, 30 + change);
        for (int column = 0; column < 3; ++column) {
            Flick(DateWheel(column));
        }
        date_->UpdateDate(2021 + change, 6 + change, 15 + change);
        RunTwelveFrames();
        EXPECT_EQ(GetSelectedTexts(*time_), time);
        EXPECT_EQ(GetDateOfWheels(), date);
    }
}

TEST_F(DateTimePickers, OnlyNewDateOrderEndsScrollOfDay) {
    date_->UpdateDate(2023, 8, 17);
    Draw();
    Flick(DateWheel(DAY));
    DateWheel(MONTH).SetValue(9);  // another wheel
    date_->SetDateOrder(date_->GetDateOrder());
    RunTwelveFrames();
    EXPECT_EQ(GetDateOfWheels(), "2023-9-18");

    Flick(DateWheel(DAY));
    date_->SetDateOrder(UIDatePicker::YDM);
    RunTwelveFrames();
    EXPECT_EQ(GetDateOfWheels(), "2023-18-9");  // year, day and month
}

TEST_F(DateTimePickers, SettingPresentHourModeKeepsCurrentWheel) {
    time_->Set24Hour(false);
    SetTime(12, 22, 32);
    Draw();
    time_->SetOperatedTextColor(red_);  // makes the leftmost wheel, AM or PM, the current one
    Press(*time_, KeyCode::DPAD_RIGHT);
    time_->Set24Hour(false);
    Press(*time_, KeyCode::DPAD_DOWN);
    RunTwelveFrames();
    EXPECT_EQ(GetSelectedTexts(*time_), "PM 01 22 32");
}

TEST_F(DateTimePickers, SecondsCarryIntoHoursWithFewerMinutes) {
    // The second turns from 59 to 0 or back. In the range below, the hour 9 begins at minute 30,
    // and the hour 17 ends at minute 45.
    const struct {
        int hour, minute, second, turned;
        const char* shown;
    } cases[] = {{9, 59, 59, 0, "10 00 00"},  {10, 0, 0, 59, "09 59 59"},
                 {16, 59, 59, 0, "17 00 00"}, {17, 0, 0, 59, "16 59 59"},
                 {9, 30, 59, 0, "09 31 00"},  {17, 20, 0, 59, "17 19 59"}};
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

TEST_F(DateTimePickers, FocusStaysOnWheelWhenPaddingChanges) {
    UIPicker& wheel = time_->GetPicker(Time::MINUTE);
    wheel.SetFocusableInTouchMode(true);
    Draw();
    ASSERT_TRUE(wheel.RequestFocus());
    time_->SetPadding(1, 2, 3, 4);
    Draw();
    Paint(*time_, SK_ColorRED).SetPadding(5, 6, 7, 8);  // the padding of a background counts too
    Draw();
    EXPECT_TRUE(wheel.IsFocused());
}

TEST_F(DateTimePickers, WheelsFollowDirectionThatIsResolvedLate) {
    SetTime(9, 30, 0);
    for (const bool rtl : {true, false, true}) {
        time_->GetParent()->RemoveComponent(time_);
        root_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        auto& page = Add<UIStackLayout>(root_, {0, 100, 180, 100});
        page.AddComponent(time_);
        time_->GetPaddingLeft();  // resolves the padding before the direction is known
        EXPECT_EQ(GetSelectedTexts(*time_), "09 30 00") << rtl;
    }
}

TEST_F(DateTimePickers, OperatedWheelTakesNewColor) {
    for (UIMultiPicker* picker :
         {static_cast<UIMultiPicker*>(date_), static_cast<UIMultiPicker*>(time_)}) {
        picker->SetOperatedTextColor(red_);
        Draw();
        touch_.Tap({90, picker == date_ ? 50.f : 150.f});  // operates the wheel in the middle
        picker->SetSelectedTextColor(Colors::RgbPalette::Gray());
        picker->SetOperatedTextColor(red_);
        const auto countWheels = [&](const Colors::RgbColor& color) {
            int wheels = 0;
            RowOf(*picker).ForEachChild([&](UIComponent& wheel) {
                wheels += static_cast<UIPicker&>(wheel).GetSelectedTextColor() == color ? 1 : 0;
            });
            return wheels;
        };
        EXPECT_EQ(countWheels(red_), 1);
        picker->SetOperatedTextColor(blue_);
        EXPECT_EQ(countWheels(red_), 0);
        EXPECT_EQ(countWheels(blue_), 1);
    }
}

TEST_F(DateTimePickers, ArrowKeysChooseWheelOnTheirSide) {
    // Returns the text of the operated wheel, which is red.
    const auto getOperatedText = [&](UIMultiPicker& picker) {
        std::string text = "none";
        RowOf(picker).ForEachChild([&](UIComponent& child) {
            const auto& wheel = static_cast<UIPicker&>(child);
            if (wheel.GetSelectedTextColor() == red_) {
                text = GetSelectedText(wheel);
            }
        });
        return text;
    };
    // Presses the key until it leads no further. Returns the texts of all wheels on the way.
    const auto walk = [&](UIMultiPicker& picker, int key) {
        std::string all = getOperatedText(picker);
        while (Press(picker, key)) {
            all.append(" ").append(getOperatedText(picker));
        }
        return all;
    };
    time_->Set24Hour(false);
    for (UIMultiPicker* picker : std::initializer_list<UIMultiPicker*>{date_, time_}) {
        picker->SetOperatedTextColor(red_);
        for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
            for (const auto order : {Time::START, Time::END, Time::LEFT, Time::RIGHT}) {
                SCOPED_TRACE(testing::Message() << (picker == time_) << direction << order);
                time_->SetAmPmOrder(order);
                picker->SetLayoutDirection(direction);
                const std::string shown = GetSelectedTexts(*picker);
                walk(*picker, KeyCode::DPAD_LEFT);
                EXPECT_EQ(walk(*picker, KeyCode::DPAD_RIGHT), shown);
            }
        }
    }
    date_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    walk(*date_, KeyCode::DPAD_RIGHT);
    EXPECT_EQ(walk(*date_, KeyCode::TAB), "2021 Jun 15") << "in the order of reading";
}

TEST_F(DateTimePickers, TimeIsClampedIntoRange) {
    const Time::Ranges range{9, 30, 15, 17, 45, 0};
    time_->SetRange(range);
    SetTime(3, 0, 0);
    EXPECT_EQ(GetSelectedTexts(*time_), "09 30 15");
    SetTime(9, 31, 0);
    EXPECT_EQ(GetSelectedTexts(*time_), "09 31 00");
    SetTime(20, 59, 59);
    EXPECT_EQ(GetSelectedTexts(*time_), "17 45 00");

    // A range that ends before it begins is ignored without a message. Invalid numbers are
    // reported.
    EXPECT_EQ(CaptureLog([&] { time_->SetRange({18, 0, 0, 9, 0, 0}); }), "");
    EXPECT_THAT(CaptureLog([&] {
                    time_->SetRange({0, -1, 0, 24, 0, 0});
                }),
                HasSubstr("ending hour must be in range [0,23]!"));
    EXPECT_THAT(CaptureLog([&] { time_->SetSecond(60); }),
                HasSubstr("Second must be in range [0,59]!"));
    EXPECT_EQ(time_->GetRange(), range);
}

TEST_F(DateTimePickers, AmPmWheelFollowsAndChangesHour) {
    time_->Set24Hour(false);
    SetTime(0, 7, 9);
    EXPECT_EQ(GetSelectedTexts(*time_), "AM 12 07 09");

    // The AM/PM wheel changes first, and then the hour. Each calls the listener.
    time_->SetHour(13);
    EXPECT_EQ(TakeEvents(), "0:07:09, 13:07:09");
    EXPECT_EQ(GetSelectedTexts(*time_), "PM 01 07 09");
    time_->GetPicker(Time::AM_PM).SetValue(0);  // AM
    EXPECT_EQ(TakeEvents(), "1:07:09, 1:07:09");

    // With a range in the morning, the hour 23 becomes 11, and the wheel for AM and PM is disabled.
    time_->SetRange({0, 0, 0, 11, 59, 59});
    time_->SetHour(23);
    time_->SetAmString(u"early");
    EXPECT_EQ(GetSelectedTexts(*time_), "early 11 07 09");
    EXPECT_FALSE(time_->GetPicker(Time::AM_PM).IsEnabled());
}

TEST_F(DateTimePickers, AmPmPlaceDependsOnOrderAndDirection) {
    time_->Set24Hour(false);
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
    for (const auto& each : cases) {
        time_->SetAmPmOrder(each.order);
        time_->SetLayoutDirection(each.direction);
        EXPECT_EQ(GetSelectedTexts(*time_), each.shown);
        BarrierfreeEvent event;
        time_->DispatchBarrierfreeEventImpl(event);
        EXPECT_THAT(event.text, testing::ElementsAre(each.spoken));
    }
}

TEST_F(DateTimePickers, AccessibilityGetsAllChangesExceptSeconds) {
    // Events are sent only while a service is enabled.
    struct Service : AccessibilitySystemAbilityClient {
        bool IsAccessibilityEnabled() override { return true; }
        bool SendBarrierfreeEvent(const BarrierfreeEvent&, jobject) override { return true; }
        bool SendBarrierfreeEvent(const BarrierfreeEvent&, jobject, jobject) override {
            return true;
        }
    };
    struct Speaker : Time {
        void SendBarrierfreeEventImpl(std::unique_ptr<BarrierfreeEvent>& event) override {
            if (event->type == BarrierfreeEvent::VALUE_CHANGED) {
                DispatchBarrierfreeEventImpl(*event);
                Note(TextUtils::WstringToString(event->text.at(0)));
            }
        }
    };
    time_ = &Add<Speaker>(root_, {0, 0, 180, 100});
    SetTime(15, 7, 0);
    AccessibilityClient& client = *AccessibilityClient::GetInstance();
    _jobject context;
    _jobject content;
    client.SetServiceSource([](jobject) { return std::make_shared<Service>(); });
    client.MarkNewFrame();
    Scene().GetEventManager()->UpdateRootComponent(&context, &content, root_,
                                                   AccessibilityClient::NORMAL_WINDOW);
    Draw();

    // The text of each event is the value of the changed wheel, and then the time.
    time_->SetSecond(1);
    time_->SetMinute(8);
    time_->SetHour(14);
    time_->Set24Hour(false);
    EXPECT_EQ(TakeEvents(), "08,15:08, 14,14:08, PM,PM2:08");

    client.ReleaseAbilityContext(&context);
    client.ReleaseContentComponent(&content);
    client.SetServiceSource(AccessibilitySystemAbilityClient::GetInstance);
}

TEST_F(DateTimePickers, LeftmostTimeWheelIsHighlightedAtFirst) {
    ShapeElement& plain = Make<ShapeElement>();
    ShapeElement& operated = Make<ShapeElement>();
    time_->SetOperatedTextColor(red_);
    EXPECT_EQ(time_->GetPicker(Time::HOUR).GetSelectedTextColor(), red_);
    time_->SetOperatedTextBackground(&operated);
    time_->SetSelectedTextBackground(&plain);
    EXPECT_EQ(time_->GetPicker(Time::HOUR).GetSelectedTextBackground(), &operated);
    EXPECT_EQ(time_->GetPicker(Time::MINUTE).GetSelectedTextBackground(), &plain);

    // In 12-hour mode, the leftmost wheel is the one for AM and PM.
    time_->Set24Hour(false);
    time_->GetPicker(Time::SECOND).SetVisibility(UIComponent::HIDDEN);
    Draw();
    EXPECT_EQ(time_->GetPicker(Time::AM_PM).GetSelectedTextColor(), red_);
    EXPECT_FALSE(Press(*time_, KeyCode::DPAD_LEFT));
    for (const int index : {Time::HOUR, Time::MINUTE}) {
        EXPECT_TRUE(Press(*time_, KeyCode::DPAD_RIGHT));
        EXPECT_EQ(time_->GetCurrentPickerIndex(), index);
    }
    EXPECT_FALSE(Press(*time_, KeyCode::DPAD_RIGHT));
    time_->SetSelectedTextColor(blue_);
    EXPECT_EQ(time_->GetPicker(Time::MINUTE).GetSelectedTextColor(), red_);
    EXPECT_EQ(time_->GetPicker(Time::AM_PM).GetSelectedTextColor(), blue_);
}

TEST_F(DateTimePickers, CallbackCanReleasePicker) {
    // `provoke` gets the picker and a function that releases it. It lets the picker call that
    // function in one of its callbacks.
    const auto releaseIn = [&](auto& picker, auto provoke) {
        provoke(*picker, [&] { picker.reset(); });
        Draw();
        RunTasks();
        EXPECT_EQ(root_.GetChildCount(), 2) << "only date_ and time_ are left";
    };
    const auto formatterOf = [](auto release) {
        return [release](auto) {
            release();
            return u"0";
        };
    };
    const RectT<int> frame(0, 0, 90, 90);

    releaseIn(AddHostOwned<UIDatePicker>(frame), [](UIDatePicker& date, auto release) {
        date.UpdateDate(2020, 2, 29);
        date.onDateChanged_ = [release](auto...) { release(); };
        date.GetPicker(0)->SetValue(2021);
    });
    releaseIn(AddHostOwned<UIDatePicker>(frame), [&](UIDatePicker& date, auto release) {
        date.SetNumFormatter(formatterOf(release));
        date.SetDateOrder(UIDatePicker::DMY);
    });
    releaseIn(AddHostOwned<Time>(frame), [](Time& time, auto release) {
        time.SetMinute(59);
        time.SetSecond(59);
        time.onTimeChanged_ = [release](auto...) { release(); };
        time.GetPicker(Time::SECOND).SetValue(0);
    });
    releaseIn(AddHostOwned<Time>(frame), [&](Time& time, auto release) {
        time.numberFormatter_ = formatterOf(release);
        time.Set24Hour(false);
    });
    releaseIn(AddHostOwned<Time>(frame), [&](Time& time, auto release) {
        time.SetWidth(MATCH_CONTENT);  // measuring calls the formatter
        time.numberFormatter_ = formatterOf(release);
    });
    releaseIn(AddHostOwned<Time>(frame), [&](Time& time, auto release) {
        UIPicker& wheel = time.GetPicker(Time::MINUTE);
        wheel.SetFocusableInTouchMode(true);
        Draw();
        ASSERT_TRUE(wheel.RequestFocus());
        wheel.SetOnFocusChangedCallback([release](auto...) { release(); });
        time.SetAmPmOrder(Time::LEFT);
    });
}

}  // namespace
}  // namespace KIVO::QOR
