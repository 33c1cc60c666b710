#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "qor/widget/picker/ui_multi_picker.h"

namespace KIVO::QOR {

/// Lets the user choose a time. There are wheels for hour, minute and second, and one for AM or PM
/// in 12-hour mode. A new time picker shows the local time.
///
/// The values of the wheels are the time. Each change of a wheel calls OnValueChangedListener. This
/// first changes the wheels that depend on it: when the minutes go from 59 to 0, they carry, and
/// the hour becomes the next one. Then it updates the limits of the wheels, and calls
/// onTimeChanged_.
class UITimePicker : public UIMultiPicker {
    QOR_TYPE(UITimePicker, UIMultiPicker)

public:
    /// The indexes of the wheels. They do not depend on the order on the screen.
    enum WheelIndex : int { HOUR, MINUTE, SECOND, AM_PM, WHEEL_COUNT };
    /// The side of the other wheels on which the AM/PM wheel is. START and END follow the layout
    /// direction.
    enum AmPmOrder : int { START = 0, END = 1, LEFT = 2, RIGHT = 3 };

    /// The first and the last time that can be chosen.
    struct Ranges {
        int startHour = 0;
        int startMinute = 0;
        int startSecond = 0;
        int endHour = 23;
        int endMinute = 59;
        int endSecond = 59;

        bool operator==(const Ranges&) const = default;
    };

    UITimePicker();

    std::string GetClassName() const override { return "UITimePicker"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    UIPicker& GetPicker(WheelIndex index) const { return Wheel(index); }

    // The time. -----------------------------------------------------------------------------------
    //
    // A number that no time has, such as the hour 24, is ignored with a warning in the log.

    /// SetHour, SetMinute and SetSecond bring their value into the range, and never carry. The hour
    /// is 0 to 23, also in 12-hour mode.
    void SetHour(int hour);
    void SetMinute(int minute);
    void SetSecond(int second);
    int GetHour() const { return ValueOf(HOUR); }
    int GetMinute() const { return ValueOf(MINUTE); }
    int GetSecond() const { return ValueOf(SECOND); }
    /// Does nothing if the range starts after its end.
    void SetRange(const Ranges& range);
    const Ranges& GetRange() const { return range_; }

    /// Called for each wheel that has changed. So a new time may lead to several calls.
    std::function<void(UITimePicker*, int hour, int minute, int second)> onTimeChanged_;
    /// Makes the texts of hours, minutes and seconds. Without it, they have two digits. A wheel
    /// shows the texts of a new formatter when it updates its rows the next time.
    std::function<std::u16string(int)> numberFormatter_;
    std::u16string FormatNumber(int number) const;

    // AM and PM. ----------------------------------------------------------------------------------

    /// On by default.
    void Set24Hour(bool on);
    bool Is24Hour() const { return is24Hour_; }
    void SetAmPmStrings(std::u16string am, std::u16string pm);
    void SetAmString(std::u16string am) { SetAmPmStrings(std::move(am), pmString_); }
    void SetPmString(std::u16string pm) { SetAmPmStrings(amString_, std::move(pm)); }
    const std::u16string& GetAmString() const { return amString_; }
    const std::u16string& GetPmString() const { return pmString_; }
    /// Returns the AM or the PM string for the present hour. In 24-hour mode, returns the one that
    /// was valid last.
    const std::u16string& GetAmPm() const { return isAm_ ? amString_ : pmString_; }
    void SetAmPmOrder(AmPmOrder order);
    AmPmOrder GetAmPmOrder() const { return amPmOrder_; }
    bool IsAmPmOrderRelative() const { return amPmOrder_ < LEFT; }
    /// Despite its name, returns whether the AM/PM wheel is on the left of the other wheels.
    bool CanPlaceAmPmToLeft() const;
    /// Returns the index of the AM/PM wheel among the children of the row: 0, or AM_PM for the last
    /// child. In a layout from right to left, the first child is on the right.
    int GetAmPmIndex() const { return CanPlaceAmPmToLeft() != IsLayoutRtl() ? 0 : AM_PM; }
    void OnRtlPropertiesChanged(int direction) override;
    /// Appends the wheels from left to right. A time is read so in all languages.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;

    // The operated wheel. -------------------------------------------------------------------------
    //
    // The operated wheel is the one that was used last. Until then, the leftmost one has its look.

    void SetSelectedTextColor(const Colors::RgbColor& color) override;
    void SetOperatedTextColor(const Colors::RgbColor& color) override;
    void SetSelectedTextBackground(Element* element) override;
    void SetOperatedTextBackground(Element* element) override;

    // Accessibility. ------------------------------------------------------------------------------

    /// Despite its name, takes a wheel. The texts of accessibility events begin with its value,
    /// unless it is the wheel for the seconds.
    void SetChangedPickerIndex(const UIPicker* wheel);
    /// Adds the time to the event. The wheels do not get the event, so they add no texts.
    bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;

private:
    int ValueOf(WheelIndex index) const { return static_cast<int>(Wheel(index).GetValue()); }
    /// Returns the hour as the present mode shows it.
    int ToShownHour(int hour) const;

    void OnValueChangedListener(UIPicker* wheel, size_t oldValue, size_t newValue) override;
    void OnWheelChosenByKey(const KeyEvent& event) override { PlaySoundByEvent(event); }
    /// Unlike the base version, returns false for all wheels while the picker itself is not shown.
    bool IsReachableByKey(const UIPicker& wheel) const override;
    /// A time is read from left to right in all languages.
    bool IsTabLeadingRight() const override { return true; }

    /// Calls a setter of a wheel. If this changes the wheel, it does not carry.
    void SetWithoutCarry(WheelIndex index, WheelSetter setter, int value);
    /// Sets AM or PM in 12-hour mode, then the hour, clamped into the range, and then the limits of
    /// the minutes and seconds. `setter` decides whether running scrolls of the wheels go on.
    void MoveHour(int hour, WheelSetter setter);
    /// Updates the limits of the wheels for hour, minute and second.
    void UpdateWheelLimits();
    /// The limits of both wheels depend on the present time: the range may begin or end within an
    /// hour.
    void UpdateMinuteAndSecondLimits();
    /// Shows or hides the AM/PM wheel as the mode says, and sets it for `hour`. The wheel for the
    /// hour may still have another value.
    void UpdateAmPm(int hour, WheelSetter setter = &UIPicker::SetFollowingValue);
    /// Changes the wheel `into` by one if the next smaller wheel has gone from 59 to 0 or back.
    void Carry(WheelIndex into, size_t oldValue, size_t newValue);
    /// Moves the hour into the given half of the day.
    void SetAm(bool am);
    /// Removes the wheels from the row, and adds them in the order that is right now.
    void ArrangeWheels();
    /// Gives the leftmost wheel the look of the operated one, if no wheel has been operated and an
    /// operated text colour is set.
    void DefaultHighlightedIfNeed();
    /// Returns the value of changedWheel_ as a text. Empty for the seconds, and without a wheel.
    std::u16string GetChangedString() const;

    Ranges range_;
    std::u16string amString_ = u"AM";
    std::u16string pmString_ = u"PM";
    AmPmOrder amPmOrder_ = START;
    bool is24Hour_ = true;
    bool isAm_ = true;
    bool switchingMode_ = false;  // set while Set24Hour runs
    bool placedRtl_ = false;      // whether the wheels were added to the row for right to left
    const UIPicker* changedWheel_ = nullptr;       // see SetChangedPickerIndex
    const UIPicker* wheelWithoutCarry_ = nullptr;  // the next change of this wheel does not carry
};

}  // namespace KIVO::QOR
