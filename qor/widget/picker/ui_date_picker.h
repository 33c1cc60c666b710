#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "qor/widget/picker/ui_multi_picker.h"

namespace KIVO::QOR {

/// Selects a date with a wheel each for year, month and day. The date always exists and lies
/// between two limits. At first it is today's. Months count from 1.
///
/// - Column: the index of a wheel in the row. The date order decides which wheel shows the year.
/// - Position: a column, to which POSITION_HIDDEN is added if the wheel is hidden.
///
/// When the application changes the date or the limits, UpdatePickers sets the range and the value
/// of each wheel. When the user turns a wheel, OnValueChangedListener does so for the wheels that
/// depend on it. The days depend on the month and the year. The months depend on the year, because
/// the limits may allow only some months of the first and the last one.
class UIDatePicker : public UIMultiPicker {
    QOR_TYPE(UIDatePicker, UIMultiPicker)

public:
    /// The visible wheels, from the first column on: Y for year, M for month and D for day.
    enum DateOrder : int { DMY, MDY, YMD, YDM, DM, MD, YM, MY, Y, M, D };
    /// This bit is set in the position of a hidden wheel.
    static constexpr int POSITION_HIDDEN = 8;

    using Formatter = UIPicker::Formatter;

    UIDatePicker();

    std::string GetClassName() const override { return "UIDatePicker"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // The date. -----------------------------------------------------------------------------------

    /// Sets the date. If it does not exist, or is outside the limits, sets a valid one near it.
    void UpdateDate(int year, int month, int day);
    int GetYear() const { return date_.year; }
    int GetMonth() const { return date_.month; }
    int GetDayOfMonth() const { return date_.day; }
    /// Sets a limit in seconds since the epoch. Only its date in local time counts. The defaults
    /// are 5 November 2007 and 31 December 2037; callers may rely on them.
    void SetMinDate(long seconds);
    void SetMaxDate(long seconds);
    long GetMinDate() const { return minSeconds_; }
    long GetMaxDate() const { return maxSeconds_; }
    /// Returns the number of days in the month.
    static int GetDaysCount(int year, int month);

    /// Called when the date has changed. If a turned wheel changes another one, this is called for
    /// both of them, and may get the same date twice.
    std::function<void(UIDatePicker*, int year, int month, int day)> onDateChanged_;
    /// Calls onDateChanged_.
    void NotifyChange(int year, int month, int day);

    // The wheels. ---------------------------------------------------------------------------------

    /// Sets a DateOrder. For any other number, only writes to the log. If the year, the month or
    /// the day is fixed, it stays so in its new column.
    void SetDateOrder(int order);
    int GetDateOrder() const { return order_; }
    int GetYearPosition() const;
    int GetMonthPosition() const;
    int GetDayPosition() const;
    /// Returns null if there is no such position.
    UIPicker* GetPicker(int position) const;
    /// Fixes the wheel, so that the user can't turn it, or frees it. Does nothing for the position
    /// of a hidden wheel.
    void SetPickerFixed(bool fixed, int position);
    /// Returns whether the wheel is fixed or disabled. False if there is no such position.
    bool IsPickerFixed(int position) const;

    /// Sets the formatter for the year and the day.
    void SetNumFormatter(Formatter formatter);
    /// Sets the formatter for the month. Without one, the wheel shows the short names of the months
    /// in the global locale.
    void SetMonthFormatter(Formatter formatter);
    /// Sets the text size of both the normal and the selected rows. The getter returns that of the
    /// normal ones.
    void SetTextSize(uint32_t size);
    uint32_t GetTextSize() const { return GetNormalTextSize(); }
    void SetSelectedNormalTextMarginRatio(float ratio) override;
    /// Like UIMultiPicker::SetWrapSelectorWheel, but if `wrap` is already the setting, only returns
    /// `wrap`.
    bool SetWrapSelectorWheel(bool wrap) override;

private:
    enum Role { YEAR, MONTH, DAY };

    /// The range and the value of a wheel.
    struct RangeAndValue {
        int min;
        int max;
        int value;
    };
    struct Date {
        int year;
        int month;
        int day;

        auto operator<=>(const Date&) const = default;
    };

    /// Converts seconds since the epoch to a date in local time. Keeps `date` if that fails.
    static void ReadLocalDate(long seconds, Date& date);

    void OnValueChangedListener(UIPicker* wheel, size_t oldValue, size_t newValue) override;
    UIPicker& WheelOf(Role role) const;
    /// Gives each wheel its formatter. Without one for the months, their wheel gets monthNames_.
    void UpdateDisplayedValues();
    bool IsNewDate(const Date& date) const { return date != date_; }
    /// Moves the date between the limits.
    void MoveIntoRange(Date& date) const;
    /// Makes `date` valid, shows it on the wheels, and stores it. Calls onDateChanged_ once if it
    /// is a new date. `setter` decides whether a running scroll of a wheel ends (SetValue) or goes
    /// on (SetFollowingValue).
    void UpdatePickers(Date date, WheelSetter setter = &UIPicker::SetFollowingValue);
    RangeAndValue GetRangeAndValue(Role role, const Date& date) const;
    /// Sets the range of a wheel, and then its value.
    void UpdateWheel(Role role, const Date& date,
                     WheelSetter setter = &UIPicker::SetFollowingValue);

    Date min_{2007, 11, 5};
    Date max_{2037, 12, 31};
    Date date_ = min_;
    long minSeconds_ = 0;
    long maxSeconds_ = 0;
    int order_ = YMD;
    bool updating_ = false;                   // set while UpdatePickers changes the wheels
    std::vector<std::u16string> monthNames_;  // the index is the month, so the first one is empty
    Formatter numFormatter_;
    Formatter monthFormatter_;
};

}  // namespace KIVO::QOR
