#include <random>
#include <type_traits>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/system_clock.h"
#include "base/text_utils.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/label/ui_text.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qor/widget/picker/ui_time_picker.h"
#include "testing/input_fixture.h"
#include "testing/mouse_wheel.h"

namespace KIVO::QOR {
namespace {

using std::to_string;
using Time = UITimePicker;

/// Uses a picker at random. When it has come to rest, it has to look like a new picker with the
/// same settings and the same value.
class PickersRandomTest : public InputFixture {
protected:
    struct Settings {
        Vector2<int> size{200, 200};
        int padding = 0;
        int direction = LAYOUT_DIRECTION_LTR;
        size_t rows = 5;
        bool wraps = false;
        // For a time picker.
        Time::Ranges range;
        bool is24Hour = true;
        Time::AmPmOrder amPm = Time::START;
        // For a date picker.
        int order = UIDatePicker::YMD;
    };

    PickersRandomTest() {
        SetGlobalLogLevel(Logger::FATAL);
        // A day in February 2020.
        SystemClock::Set(SystemClock::TimePoint(std::chrono::hours(24 * 366 * 50)));
    }
    ~PickersRandomTest() override { SetGlobalLogLevel(Logger::INFO); }

    int RandomBelow(int limit) { return static_cast<int>(random_() % limit); }

    /// Sets all settings except for `wraps`. That is set only once, and has to survive the changes
    /// of the others.
    void Apply(UIMultiPicker& picker) const {
        picker.SetWidth(settings_.size.x);
        picker.SetHeight(settings_.size.y);
        picker.SetPadding(settings_.padding, 0, 2 * settings_.padding, settings_.padding);
        picker.SetLayoutDirection(settings_.direction);
        picker.SetSelectorWheelItemNum(settings_.rows);
        if (auto* time = QorDynamicCast<Time>(&picker)) {
            time->SetRange(settings_.range);
            time->Set24Hour(settings_.is24Hour);
            time->SetAmPmOrder(settings_.amPm);
        } else {
            static_cast<UIDatePicker&>(picker).SetDateOrder(settings_.order);
        }
    }

    /// Returns the limits, the value and the place of each visible wheel, and the texts and places
    /// of its rows.
    static std::string Describe(UIMultiPicker& picker) {
        std::string look;
        static_cast<UIComponentContainer&>(*picker.GetChildAt(0)).ForEachChild([&](auto& child) {
            auto& wheel = static_cast<UIPicker&>(child);
            if (wheel.GetVisibility() != UIComponent::VISIBLE) {
                return;
            }
            const Vector2<int> place = wheel.GetLocationOnScreen();
            for (const size_t each : {wheel.GetMinValue(), wheel.GetValue(), wheel.GetMaxValue(),
                                      size_t(place.x), size_t(place.y), size_t(wheel.GetWidth())}) {
                look.append(to_string(each)).append(" ");
            }
            wheel.ForEachChild([&](UIComponent& row) {
                look.append(TextUtils::U16ToString(static_cast<UIText&>(row).GetText(), "?"))
                    .append("@")
                    .append(to_string(row.GetTop()))
                    .append("|");
            });
            look.append("\n");
        });
        return look;
    }

    /// Returns how a new picker looks that has the same settings and the same value as `used`.
    std::string DescribeNewPicker(UIMultiPicker& used) {
        std::unique_ptr<UIMultiPicker> fresh;
        if (const auto* time = QorDynamicCast<Time>(&used)) {
            auto copy = std::make_unique<Time>();
            copy->SetWrapSelectorWheel(settings_.wraps);
            copy->SetHour(time->GetHour());
            copy->SetMinute(time->GetMinute());
            copy->SetSecond(time->GetSecond());
            fresh = std::move(copy);
        } else {
            auto& date = static_cast<UIDatePicker&>(used);
            auto copy = std::make_unique<UIDatePicker>();
            copy->SetWrapSelectorWheel(settings_.wraps);
            copy->UpdateDate(date.GetYear(), date.GetMonth(), date.GetDayOfMonth());
            fresh = std::move(copy);
        }
        Apply(*fresh);
        root_.AddComponent(fresh.get());
        Draw();
        std::string look = Describe(*fresh);
        root_.RemoveComponent(fresh.get());
        return look;
    }

    void MoveFinger() {
        if (!std::exchange(fingerIsDown_, true)) {
            finger_ = {10.0f + RandomBelow(180), 20.0f + RandomBelow(160)};
            touch_.Down(finger_);
        }
        const int speed = RandomBelow(2) == 0 ? 20 : 100;  // slowly or fast, up or down
        for (int i = 0; i < 3; ++i) {
            Advance(std::chrono::milliseconds(10));
            finger_ = finger_ + Vector2<float>(0, RandomBelow(speed) - speed / 2);
            touch_.Move(finger_);
        }
    }
    void LiftFinger() {
        if (std::exchange(fingerIsDown_, false)) {
            RandomBelow(5) == 0 ? touch_.Cancel() : touch_.Up();
        }
    }
    void PressRandomKey(UIComponent& picker) {
        const int keys[] = {KeyCode::DPAD_LEFT, KeyCode::DPAD_RIGHT, KeyCode::DPAD_UP,
                            KeyCode::DPAD_DOWN, KeyCode::TAB};
        const int key = keys[RandomBelow(std::size(keys))];
        picker.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        picker.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, key));
    }
    void TurnMouseWheel() {
        const Vector2<float> point(RandomBelow(200), RandomBelow(200));
        root_.DispatchMouseEvent(WheelAt(point, static_cast<float>(RandomBelow(7) - 3)));
    }

    /// Gives the picker a random input, moves it into or out of the window, or changes it.
    void UsePicker(UIMultiPicker& picker) {
        // What is here twice happens more often.
        const std::function<void()> uses[] = {
            [&] { MoveFinger(); },
            [&] { MoveFinger(); },
            [&] { LiftFinger(); },
            [&] { LiftFinger(); },
            [&] { PressRandomKey(picker); },
            [&] { PressRandomKey(picker); },
            [&] { TurnMouseWheel(); },
            [&] {
                picker.GetParent() != nullptr ? root_.RemoveComponent(&picker)
                                              : root_.AddComponent(&picker);
            },
            [&] { ChangePicker(picker); },
            [&] { ChangePicker(picker); },
        };
        uses[RandomBelow(std::size(uses))]();
    }
    /// Changes a random setting or the value.
    void ChangePicker(UIMultiPicker& picker) {
        auto* time = QorDynamicCast<Time>(&picker);
        auto* date = QorDynamicCast<UIDatePicker>(&picker);
        const std::function<void()> changes[] = {
            [&] { picker.SetEnabled(RandomBelow(3) != 0); },
            [&] { picker.RequestLayout(); },
            [&] {
                settings_.size = {100 + RandomBelow(10) * 10, 100 + RandomBelow(10) * 10};
            },
            [&] { settings_.padding = RandomBelow(3) * 5; },
            [&] { settings_.direction ^= 1; },  // from left to right, or from right to left
            [&] { settings_.rows = 1 + 2 * RandomBelow(4); },  // odd, so that one is in the middle
            [&] {
                const int start = RandomBelow(20);
                settings_.range = {start,           RandomBelow(60),
                                   RandomBelow(60), start + RandomBelow(4),
                                   RandomBelow(60), RandomBelow(60)};
                // The range must not end before it begins.
                if (settings_.range.startHour == settings_.range.endHour) {
                    settings_.range.startMinute = settings_.range.startSecond = 0;
                }
            },
            [&] { settings_.range = {}; },
            [&] { settings_.is24Hour = !settings_.is24Hour; },
            [&] { settings_.amPm = static_cast<Time::AmPmOrder>(RandomBelow(4)); },
            [&] { settings_.order = RandomBelow(UIDatePicker::D + 1); },  // D is the last order
            [&] { time != nullptr ? time->SetHour(RandomBelow(24)) : void(); },
            [&] { time != nullptr ? time->SetMinute(RandomBelow(60)) : void(); },
            [&] {
                // Some of these dates do not exist: month and day may also be 0.
                date != nullptr
                    ? date->UpdateDate(2006 + RandomBelow(32), RandomBelow(13), RandomBelow(32))
                    : void();
            },
        };
        changes[RandomBelow(std::size(changes))]();
        Apply(picker);
    }

    /// Lets the picker come to rest, in the window and enabled.
    void BringToRest(UIMultiPicker& picker) {
        LiftFinger();
        picker.SetEnabled(true);
        if (picker.GetParent() == nullptr) {
            root_.AddComponent(&picker);
        }
        Draw();
        Advance(std::chrono::seconds(1));  // a scroll by the mouse wheel ends after a pause
        RunUntilIdle();
        Apply(picker);  // the listener may have changed a setting while Apply was setting it
        RunUntilIdle();
    }

    /// With `listenerChangesPicker`, the picker's listener sometimes changes its settings too.
    template <typename Picker>
    void ExpectSameAsNewPicker(int seed, bool listenerChangesPicker) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        bool listenerMayAct = false;
        Picker picker;
        settings_ = Settings();
        settings_.wraps = RandomBelow(2) == 0;
        picker.SetWrapSelectorWheel(settings_.wraps);
        Apply(picker);
        const auto changeSometimes = [&](auto&&...) {
            if (listenerMayAct && RandomBelow(4) == 0) {
                ChangePicker(picker);
            }
        };
        if constexpr (std::is_same_v<Picker, Time>) {
            picker.onTimeChanged_ = changeSometimes;
        } else {
            picker.onDateChanged_ = changeSometimes;
        }
        root_.AddComponent(&picker);
        Draw();
        listenerMayAct = listenerChangesPicker;
        for (int i = 0; i < 16; ++i) {
            UsePicker(picker);
            for (int frames = RandomBelow(6); frames > 0; --frames) {
                Draw();
            }
        }
        listenerMayAct = false;
        BringToRest(picker);
        const std::string look = Describe(picker);
        root_.RemoveComponent(&picker);
        EXPECT_EQ(look, DescribeNewPicker(picker));
    }

    std::mt19937 random_;
    Settings settings_;
    bool fingerIsDown_ = false;
    Vector2<float> finger_;
};

TEST_F(PickersRandomTest, TimePickerComesToRestLikeNewPicker) {
    for (int seed = 0; seed < 100; ++seed) {
        ExpectSameAsNewPicker<Time>(seed, /*listenerChangesPicker=*/seed % 2 == 1);
    }
}

TEST_F(PickersRandomTest, DatePickerComesToRestLikeNewPicker) {
    for (int seed = 0; seed < 100; ++seed) {
        ExpectSameAsNewPicker<UIDatePicker>(seed, /*listenerChangesPicker=*/seed % 2 == 1);
    }
}

}  // namespace
}  // namespace KIVO::QOR
