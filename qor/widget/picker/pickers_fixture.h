#pragma once

#include <cstdio>
#include <ctime>
#include <map>
#include <string>

#include "base/system_clock.h"
#include "base/text_utils.h"
#include "qor/event/key_event.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qor/widget/picker/ui_time_picker.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {

/// A date picker and a time picker, created on 15 June 2021 at 12:07:09.
class PickersFixture : public InputFixture {
protected:
    PickersFixture() {
        constexpr int SECONDS_AFTER_NOON = 7 * 60 + 9;
        SystemClock::Set(
            SystemClock::TimePoint(std::chrono::seconds(NoonOf(2021, 6, 15) + SECONDS_AFTER_NOON)));
        date_ = &Add<UIDatePicker>(root_, {0, 0, 180, 100});
        time_ = &Add<UITimePicker>(root_, {0, 100, 180, 100});
        date_->onDateChanged_ = [](UIDatePicker*, int year, int month, int day) {
            Note(Format("%d-%d-%d", year, month, day));
        };
        time_->onTimeChanged_ = [](UITimePicker*, int hour, int minute, int second) {
            Note(Format("%d:%02d:%02d", hour, minute, second));
        };
        date_->SetSelectorWheelItemNum(3);
        time_->SetSelectorWheelItemNum(3);
    }

    /// Returns noon of a day, in seconds since 1970.
    static long NoonOf(int year, int month, int day) {
        std::tm time{};
        time.tm_year = year - 1900;
        time.tm_mon = month - 1;
        time.tm_mday = day;
        time.tm_hour = 12;
        time.tm_isdst = -1;
        return std::mktime(&time);
    }

    static std::string Format(const char* format, int first, int second, int third) {
        char text[40];
        std::snprintf(text, sizeof text, format, first, second, third);
        return text;
    }

    /// Returns the container of a picker's wheels.
    static UIComponentContainer& WheelsOf(UIMultiPicker& picker) {
        return static_cast<UIComponentContainer&>(*picker.GetChildAt(0));
    }

    static std::string GetSelectedText(const UIPicker& wheel) {
        return TextUtils::U16ToString(wheel.GetScrollSelectorValue(wheel.GetValue()), "?");
    }

    /// Returns the texts of the selected rows, from left to right.
    std::string GetSelectedTexts(UIMultiPicker& picker) {
        Draw();
        std::map<int, std::string> texts;  // by the left edge of the wheel
        WheelsOf(picker).ForEachChild([&](UIComponent& wheel) {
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

    /// Draws frames for 1.2 seconds. That is long enough for turned wheels to come to rest.
    void LetWheelsSettle() {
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
        return Format("%d-%d-%d", valueOf(0), valueOf(1), valueOf(2));
    }

    /// Drags a wheel by three quarters of a row, so that it scrolls on to the next value.
    void Flick(UIPicker& wheel) {
        const int rowHeight = wheel.GetHeight() / 3;  // three rows are visible
        wheel.HandleScrollStart({});
        wheel.HandleScrollUpdate(DragUpdate({0, -rowHeight * 3 / 4}));
        wheel.HandleScrollEnd({});
        Tick(std::chrono::milliseconds(20));
        FinishDrawing();
    }

    const Colors::RgbColor red_ = Colors::RgbColor::FromArgbInt(SK_ColorRED);
    const Colors::RgbColor blue_ = Colors::RgbColor::FromArgbInt(SK_ColorBLUE);
    UIDatePicker* date_;
    UITimePicker* time_;
};

}  // namespace KIVO::QOR
