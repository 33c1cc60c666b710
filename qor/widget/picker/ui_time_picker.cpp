#include "qor/widget/picker/ui_time_picker.h"

#include <algorithm>
#include <ctime>
#include <tuple>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/system_clock.h"
#include "base/text_utils.h"
#include "qor/device/barrierfree_records.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

namespace {

constexpr int NOON = 12;
constexpr int LAST_HOUR = 23;
constexpr int LAST_OF_SIXTY = 59;
constexpr size_t AM = 0;
constexpr size_t PM = 1;

/// Returns whether the value is in the range from 0 to `last`. If not, writes to the log.
bool RequireInRange(const char* name, int value, int last) {
    const bool valid = value >= 0 && value <= last;
    if (!valid) {
        LogWarn("%s must be in range [0,%d]!", name, last);
    }
    return valid;
}

std::u16string Digits(int number) {
    return TextUtils::StringToU16(std::to_string(number));
}

/// Puts a 0 before a single digit. A negative number gets it before the sign, as in "0-5": callers
/// may rely on that.
std::u16string TwoDigits(int number) {
    return std::u16string(number >= -9 && number <= 9 ? 1 : 0, u'0').append(Digits(number));
}

}  // namespace

UITimePicker::UITimePicker() : UIMultiPicker(WHEEL_COUNT) {
    SetClassName("UITimePicker");
    ArrangeWheels();

    Wheel(HOUR).SetFormatter(
        [this](size_t hour) { return FormatNumber(ToShownHour(static_cast<int>(hour))); });
    for (const WheelIndex index : {MINUTE, SECOND}) {
        Wheel(index).SetFormatter(
            [this](size_t value) { return FormatNumber(static_cast<int>(value)); });
    }
    Wheel(AM_PM).SetMaxValue(PM);
    Wheel(AM_PM).SetValue(AM);
    Wheel(AM_PM).SetFormatter([this](size_t half) { return half == AM ? amString_ : pmString_; });
    changedWheel_ = nullptr;  // the lines above have changed the AM/PM wheel

    UpdateWheelLimits();
    UpdateAmPm(GetHour());
    const std::time_t now = SystemClock::NowSeconds();
    std::tm time{};
    if (localtime_r(&now, &time) == nullptr) {
        time = {};
    }
    SetHour(time.tm_hour);
    SetMinute(time.tm_min);
    SetSecond(time.tm_sec);
}

// The time. ---------------------------------------------------------------------------------------

void UITimePicker::SetHour(int hour) {
    if (RequireInRange("Hour", hour, LAST_HOUR)) {
        MoveHour(hour, &UIPicker::SetValue);
    }
}

void UITimePicker::MoveHour(int hour, WheelSetter setter) {
    hour = std::clamp(hour, range_.startHour, range_.endHour);
    if (!is24Hour_) {
        UpdateAmPm(hour, setter);
    }
    SetWithoutCarry(HOUR, setter, hour);
    UpdateMinuteAndSecondLimits();
}

void UITimePicker::SetMinute(int minute) {
    if (RequireInRange("Minute", minute, LAST_OF_SIXTY)) {
        SetWithoutCarry(MINUTE, &UIPicker::SetValue, minute);
    }
}

void UITimePicker::SetSecond(int second) {
    if (RequireInRange("Second", second, LAST_OF_SIXTY)) {
        SetWithoutCarry(SECOND, &UIPicker::SetValue, second);
    }
}

void UITimePicker::SetRange(const Ranges& range) {
    const bool valid = RequireInRange("starting hour", range.startHour, LAST_HOUR) &&
                       RequireInRange("ending hour", range.endHour, LAST_HOUR) &&
                       RequireInRange("starting minute", range.startMinute, LAST_OF_SIXTY) &&
                       RequireInRange("ending minute", range.endMinute, LAST_OF_SIXTY) &&
                       RequireInRange("starting second", range.startSecond, LAST_OF_SIXTY) &&
                       RequireInRange("ending second", range.endSecond, LAST_OF_SIXTY);
    if (!valid || std::tie(range.startHour, range.startMinute, range.startSecond) >
                      std::tie(range.endHour, range.endMinute, range.endSecond)) {
        return;
    }
    range_ = range;
    UpdateWheelLimits();
    UpdateAmPm(GetHour());
}

void UITimePicker::SetWithoutCarry(WheelIndex index, WheelSetter setter, int value) {
    wheelWithoutCarry_ = &Wheel(index);
    (Wheel(index).*setter)(value);
    wheelWithoutCarry_ = nullptr;
}

void UITimePicker::UpdateWheelLimits() {
    SetWithoutCarry(HOUR, &UIPicker::SetMinValue, range_.startHour);
    SetWithoutCarry(HOUR, &UIPicker::SetMaxValue, range_.endHour);
    UpdateMinuteAndSecondLimits();
}

void UITimePicker::UpdateMinuteAndSecondLimits() {
    // Each new limit may change the time, so the time is read again for the next limit.
    const auto atStartHour = [this] { return GetHour() == range_.startHour; };
    const auto atEndHour = [this] { return GetHour() == range_.endHour; };
    const auto atStartMinute = [&] { return atStartHour() && GetMinute() == range_.startMinute; };
    const auto atEndMinute = [&] { return atEndHour() && GetMinute() == range_.endMinute; };
    constexpr auto MIN = &UIPicker::SetMinValue;
    constexpr auto MAX = &UIPicker::SetMaxValue;
    SetWithoutCarry(MINUTE, MIN, atStartHour() ? range_.startMinute : 0);
    SetWithoutCarry(MINUTE, MAX, atEndHour() ? range_.endMinute : LAST_OF_SIXTY);
    SetWithoutCarry(SECOND, MIN, atStartMinute() ? range_.startSecond : 0);
    SetWithoutCarry(SECOND, MAX, atEndMinute() ? range_.endSecond : LAST_OF_SIXTY);
}

void UITimePicker::Carry(WheelIndex into, size_t oldValue, size_t newValue) {
    UIPicker& wheel = Wheel(into);
    const bool forward = oldValue == LAST_OF_SIXTY && newValue == 0;
    const bool backward = oldValue == 0 && newValue == LAST_OF_SIXTY;
    if (!forward && !backward) {
        return;
    }
    const int last = into == HOUR ? LAST_HOUR : LAST_OF_SIXTY;
    const bool atEnd = ValueOf(into) == (forward ? last : 0);
    if (atEnd && into == MINUTE) {
        // The hour will change too, and may allow minutes that the present hour does not.
        wheel.SetMinValue(0);
        wheel.SetMaxValue(LAST_OF_SIXTY);
    }
    if (forward) {
        wheel.SetFollowingValue(atEnd ? wheel.GetMinValue() : wheel.GetValue() + 1);
    } else {
        wheel.SetFollowingValue(atEnd ? wheel.GetMaxValue() : wheel.GetValue() - 1);
    }
}

void UITimePicker::OnValueChangedListener(UIPicker* wheel, size_t oldValue, size_t newValue) {
    const bool carries = std::exchange(wheelWithoutCarry_, nullptr) != wheel;

    // 1. Update the other wheels.
    if (wheel == &Wheel(AM_PM)) {
        SetAm(newValue == AM);
    } else if (wheel == &Wheel(HOUR)) {
        if (!is24Hour_ && !switchingMode_) {  // Set24Hour updates AM and PM itself
            isAm_ = newValue < NOON;
            Wheel(AM_PM).SetFollowingValue(isAm_ ? AM : PM);
        }
    } else if (carries) {
        Carry(wheel == &Wheel(MINUTE) ? HOUR : MINUTE, oldValue, newValue);
    }
    if (wheel != &Wheel(AM_PM)) {
        UpdateWheelLimits();  // the limits of the other wheels may depend on the new value
    }

    // 2. Tell the listener, and then the accessibility service.
    CallIfSet(onTimeChanged_, this, GetHour(), GetMinute(), GetSecond());
    if (wheel != &Wheel(SECOND)) {
        SetChangedPickerIndex(wheel);
        if (IsAddedToScene()) {
            SendBarrierfreeEvent(BarrierfreeEvent::VALUE_CHANGED, /*force=*/false);
        }
    }
}

std::u16string UITimePicker::FormatNumber(int number) const {
    return numberFormatter_ ? CallIfSet(numberFormatter_, number) : TwoDigits(number);
}

// AM and PM. --------------------------------------------------------------------------------------

int UITimePicker::ToShownHour(int hour) const {
    return is24Hour_ ? hour : (hour + NOON - 1) % NOON + 1;
}

void UITimePicker::Set24Hour(bool on) {
    if (on == is24Hour_) {
        return;
    }
    const int hour = GetHour();
    switchingMode_ = true;
    is24Hour_ = on;
    UpdateWheelLimits();    // callers of GetPicker may have changed the limits
    SetHour(hour);          // in 12-hour mode also shows and sets the AM/PM wheel
    UpdateAmPm(GetHour());  // in 24-hour mode hides the AM/PM wheel
    Wheel(HOUR).RecalculateValues();
    switchingMode_ = false;
    operated_ = nullptr;
    DefaultHighlightedIfNeed();
}

void UITimePicker::SetAm(bool am) {
    if (!is24Hour_ && am != isAm_) {
        MoveHour(GetHour() + (am ? -NOON : NOON), &UIPicker::SetFollowingValue);
    }
}

void UITimePicker::UpdateAmPm(int hour, WheelSetter setter) {
    UIPicker& wheel = Wheel(AM_PM);
    wheel.SetVisibility(is24Hour_ ? HIDDEN : VISIBLE);
    if (!is24Hour_) {
        isAm_ = hour < NOON;
        // The wheel is fixed if the range lies in one half of the day.
        wheel.SetPermission(
            {.enabled = IsEnabled(), .fixed = range_.startHour >= NOON || range_.endHour < NOON});
        (wheel.*setter)(isAm_ ? AM : PM);
    }
}

void UITimePicker::SetAmPmStrings(std::u16string am, std::u16string pm) {
    amString_ = std::move(am);
    pmString_ = std::move(pm);
    Wheel(AM_PM).RecalculateValues();
}

void UITimePicker::SetAmPmOrder(AmPmOrder order) {
    if (order == amPmOrder_) {
        return;
    }
    amPmOrder_ = order;
    ArrangeWheels();
}

bool UITimePicker::CanPlaceAmPmToLeft() const {
    return amPmOrder_ == LEFT || amPmOrder_ == (IsLayoutRtl() ? END : START);
}

void UITimePicker::OnRtlPropertiesChanged(int direction) {
    UIMultiPicker::OnRtlPropertiesChanged(direction);
    // This function is also called when only a padding was resolved. The wheels have to stay in the
    // row then, or the wheel with the focus would lose it.
    if (IsLayoutDirectionResolved() && IsLayoutRtl() != placedRtl_) {
        ArrangeWheels();
    }
}

void UITimePicker::ArrangeWheels() {
    placedRtl_ = IsLayoutRtl();
    row_.RemoveRemoveAllComponents();
    // The hour is on the left in all languages. In a layout from right to left, the first child is
    // on the right, so the order is reversed.
    for (const WheelIndex index : {HOUR, MINUTE, SECOND}) {
        row_.AddComponent(&Wheel(index), /*index=*/IsLayoutRtl() ? 0 : -1);
    }
    row_.AddComponent(&Wheel(AM_PM), GetAmPmIndex());
    operated_ = nullptr;
    DefaultHighlightedIfNeed();
}

void UITimePicker::GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) {
    const auto oldSize = static_cast<ptrdiff_t>(list.size());
    UIMultiPicker::GetFocusableList(list, current);
    if (placedRtl_) {  // the first child of the row is the rightmost one
        std::reverse(list.begin() + oldSize, list.end());
    }
}

// The operated wheel. -----------------------------------------------------------------------------

// This is the wheel that was used last. It can have its own text colour and background.

void UITimePicker::DefaultHighlightedIfNeed() {
    if (operated_ != nullptr || !hasOperatedTextColor_) {
        return;
    }
    ChooseWheel(!is24Hour_ && CanPlaceAmPmToLeft() ? AM_PM : HOUR);
    operated_ = nullptr;  // this wheel only looks like the operated one
}

void UITimePicker::SetSelectedTextColor(const Colors::RgbColor& color) {
    if (color == GetSelectedTextColor()) {
        return;
    }
    UIMultiPicker::SetSelectedTextColor(color);
    // The operated wheel has got the new colour too. Give it its own colour back. The function does
    // nothing for the wheel in `operated_`, so take it out.
    SetOperatedWheel(std::exchange(operated_, nullptr));
    DefaultHighlightedIfNeed();
}

void UITimePicker::SetOperatedTextColor(const Colors::RgbColor& color) {
    if (hasOperatedTextColor_ && color == GetOperatedTextColor()) {
        return;
    }
    UIMultiPicker::SetOperatedTextColor(color);
    DefaultHighlightedIfNeed();
}

void UITimePicker::SetSelectedTextBackground(Element* element) {
    UIMultiPicker::SetSelectedTextBackground(element);
    DefaultHighlightedIfNeed();
}

void UITimePicker::SetOperatedTextBackground(Element* element) {
    UIMultiPicker::SetOperatedTextBackground(element);
    DefaultHighlightedIfNeed();
}

bool UITimePicker::IsReachableByKey(const UIPicker& wheel) const {
    return wheel.IsEnabled() && wheel.IsShown();
}

// Accessibility. ----------------------------------------------------------------------------------

void UITimePicker::SetChangedPickerIndex(const UIPicker* wheel) {
    if (wheel == nullptr) {
        LogDebug("UITimePicker picker is null ");
        return;
    }
    changedWheel_ = wheel;
}

std::u16string UITimePicker::GetChangedString() const {
    if (changedWheel_ == &Wheel(AM_PM)) {
        return GetAmPm();
    }
    if (changedWheel_ == &Wheel(HOUR)) {
        return Digits(ToShownHour(GetHour()));
    }
    return changedWheel_ == &Wheel(MINUTE) ? TwoDigits(GetMinute()) : std::u16string();
}

bool UITimePicker::DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) {
    FillDispatchBarrierfreeEventImpl(event);
    return false;
}

void UITimePicker::FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) {
    std::u16string time = Digits(ToShownHour(GetHour())) + u':' + TwoDigits(GetMinute());
    if (!is24Hour_) {
        time = amPmOrder_ == START || amPmOrder_ == LEFT ? GetAmPm() + time : time + GetAmPm();
    }
    event.AddText(TextUtils::U16ToWstring(GetChangedString().append(u",").append(time)));
}

}  // namespace KIVO::QOR
