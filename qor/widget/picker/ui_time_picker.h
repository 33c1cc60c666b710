#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "qor/widget/picker/ui_multi_picker.h"

namespace KIVO::QOR {

/// Wheels for hour, minute and second, and one for AM or PM in 12-hour mode. At first they show the
/// local time. A wheel that is turned from 59 to 0, or back, carries into the next larger one.
class UITimePicker : public UIMultiPicker {
    QOR_TYPE(UITimePicker, UIMultiPicker)

public:
    /// The indexes of the wheels, however they are arranged.
    enum WheelIndex : int { HOUR, MINUTE, SECOND, AM_PM, WHEEL_COUNT };
    /// Where AM or PM stands. The first two follow the layout direction.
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

    // The time. What lies outside a day is logged and ignored. ------------------------------------

    /// From 0 to 23 in either mode. None of the three carries.
    void SetHour(int hour);
    void SetMinute(int minute);
    void SetSecond(int second);
    int GetHour() const { return ValueOf(HOUR); }
    int GetMinute() const { return ValueOf(MINUTE); }
    int GetSecond() const { return ValueOf(SECOND); }
    /// A range that starts after its end is ignored.
    void SetRange(const Ranges& range);
    const Ranges& GetRange() const { return range_; }

    /// Called for each wheel that changes, so one change may be told several times.
    std::function<void(UITimePicker*, int hour, int minute, int second)> onTimeChanged_;
    /// In place of two digits, from the next time that a wheel writes its rows.
    std::function<std::u16string(int)> numberFormatter_;
    std::u16string FormatNumber(int number) const;

    // AM and PM. ----------------------------------------------------------------------------------

    /// On at first.
    void Set24Hour(bool on);
    bool Is24Hour() const { return is24Hour_; }
    void SetAmPmStrings(std::u16string am, std::u16string pm);
    void SetAmString(std::u16string am) { SetAmPmStrings(std::move(am), pmString_); }
    void SetPmString(std::u16string pm) { SetAmPmStrings(amString_, std::move(pm)); }
    const std::u16string& GetAmString() const { return amString_; }
    const std::u16string& GetPmString() const { return pmString_; }
    /// The one that holds; it follows the hour only in 12-hour mode.
    const std::u16string& GetAmPm() const { return isAm_ ? amString_ : pmString_; }
    void SetAmPmOrder(AmPmOrder order);
    AmPmOrder GetAmPmOrder() const { return amPmOrder_; }
    bool IsAmPmOrderRelative() const { return amPmOrder_ < LEFT; }
    bool CanPlaceAmPmToLeft() const;
    /// Among the children of the row, whose first is on the right from right to left.
    int GetAmPmIndex() const { return CanPlaceAmPmToLeft() != IsLayoutRtl() ? 0 : AM_PM; }
    void OnRtlPropertiesChanged(int direction) override;
    /// The wheels from left to right, as the time is read.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;

    // The operated wheel. Until there is one, the wheel that comes first has its look. ------------

    void SetSelectedTextColor(const Colors::RgbColor& color) override;
    void SetOperatedTextColor(const Colors::RgbColor& color) override;
    void SetSelectedTextBackground(Element* element) override;
    void SetOperatedTextBackground(Element* element) override;

    // Accessibility. ------------------------------------------------------------------------------

    /// The wheel of which events speak first; none for that of the seconds.
    void SetChangedPickerIndex(const UIPicker* wheel);
    /// The wheels add no texts of their own.
    bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;

private:
    int ValueOf(WheelIndex index) const { return static_cast<int>(Wheel(index).GetValue()); }
    /// As the mode shows it.
    int ToShownHour(int hour) const;

    void OnValueChangedListener(UIPicker* wheel, size_t oldValue, size_t newValue) override;
    void OnWheelChosenByKey(const KeyEvent& event) override { PlaySoundByEvent(event); }
    bool IsReachable(const UIPicker& wheel) const override;
    /// A time is read from left to right everywhere.
    bool IsReadToTheRight() const override { return true; }

    void SetWithoutCarry(WheelIndex index, WheelSetter setter, int value);
    void MoveHour(int hour, WheelSetter setter);
    void AdjustRange();
    void AdjustMinutes();
    /// Lets AM or PM follow this hour, which the wheel may not show yet.
    void UpdateAmPm(int hour, WheelSetter setter = &UIPicker::SetFollowingValue);
    void Carry(WheelIndex into, size_t oldValue, size_t newValue);
    void SetAm(bool am);
    /// Puts the wheels into the row anew.
    void ReplaceLayout();
    void DefaultHighlightedIfNeed();
    std::u16string GetChangedString() const;

    Ranges range_;
    std::u16string amString_ = u"AM";
    std::u16string pmString_ = u"PM";
    AmPmOrder amPmOrder_ = START;
    bool is24Hour_ = true;
    bool isAm_ = true;
    bool switchingMode_ = false;
    bool placedRtl_ = false;  // the direction for which the wheels stand in the row
    const UIPicker* changedWheel_ = nullptr;
    const UIPicker* wheelWithoutCarry_ = nullptr;  // for its next change alone
};

}  // namespace KIVO::QOR
