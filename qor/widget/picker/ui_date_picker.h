#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "qor/widget/picker/ui_multi_picker.h"

namespace KIVO::QOR {

/// Wheels for year, month and day, which always show a valid date between two limits. At first that
/// is today. Months count from 1.
class UIDatePicker : public UIMultiPicker {
    QOR_TYPE(UIDatePicker, UIMultiPicker)

public:
    /// The wheels that show, from the first column on.
    enum DateOrder : int { DMY, MDY, YMD, YDM, DM, MD, YM, MY, Y, M, D };
    /// In a position, beside the column: the wheel is hidden.
    static constexpr int POSITION_HIDDEN = 8;

    using Formatter = UIPicker::Formatter;

    UIDatePicker();

    std::string GetClassName() const override { return "UIDatePicker"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // The date. -----------------------------------------------------------------------------------

    /// Takes the nearest date that exists and lies between the limits.
    void UpdateDate(int year, int month, int day);
    int GetYear() const { return date_.year; }
    int GetMonth() const { return date_.month; }
    int GetDayOfMonth() const { return date_.day; }
    /// Seconds since the epoch, read in local time. At first 5 November 2007 and the end of 2037.
    void SetMinDate(long seconds);
    void SetMaxDate(long seconds);
    long GetMinDate() const { return minSeconds_; }
    long GetMaxDate() const { return maxSeconds_; }
    static int GetDaysCount(int year, int month);

    /// A wheel that is pulled along by another reports first, so a date may be told twice.
    std::function<void(UIDatePicker*, int year, int month, int day)> onDateChanged_;
    void NotifyChange(int year, int month, int day);

    // The wheels. ---------------------------------------------------------------------------------

    /// What is no DateOrder is logged and ignored. Year, month and day stay fixed as they were.
    void SetDateOrder(int order);
    int GetDateOrder() const { return order_; }
    int GetYearPosition() const;
    int GetMonthPosition() const;
    int GetDayPosition() const;
    /// Null for what is no position.
    UIPicker* GetPicker(int position) const;
    /// Disables the wheel. The position of a hidden one is ignored.
    void SetPickerFixed(bool fixed, int position);
    bool IsPickerFixed(int position) const;

    /// For year and day.
    void SetNumFormatter(Formatter formatter);
    /// Without one the months have the short names of the global locale.
    void SetMonthFormatter(Formatter formatter);
    /// Sets the size of the normal and the selected rows. The getter returns that of the normal
    /// ones.
    void SetTextSize(uint32_t size);
    uint32_t GetTextSize() const { return GetNormalTextSize(); }
    void SetSelectedNormalTextMarginRatio(float ratio) override;
    /// Without a change the wheels are not asked, and the flag is returned.
    bool SetWrapSelectorWheel(bool wrap) override;

private:
    enum Role { YEAR, MONTH, DAY };

    /// What a wheel is given.
    struct Setting {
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

    /// Leaves `date` alone for seconds that the calendar cannot tell.
    static void ReadLocalDate(long seconds, Date& date);

    void OnValueChangedListener(UIPicker* wheel, size_t oldValue, size_t newValue) override;
    UIPicker& WheelOf(Role role) const;
    void UpdateDisplayedValues();
    bool IsNewDate(const Date& date) const { return date != date_; }
    void VerifyData(Date& date) const;
    /// Shows and stores the date, and reports it once if it is new.
    void UpdatePickers(Date date, WheelSetter setter = &UIPicker::SetFollowingValue);
    Setting SettingFor(Role role, const Date& date) const;
    /// Each step looks at everything anew: a bound may change `date` through the wheel's listener,
    /// and that one may set limits and order.
    void UpdateWheel(Role role, const Date& date,
                     WheelSetter setter = &UIPicker::SetFollowingValue);

    Date min_{2007, 11, 5};
    Date max_{2037, 12, 31};
    Date date_ = min_;
    long minSeconds_ = 0;
    long maxSeconds_ = 0;
    int order_ = YMD;
    bool updating_ = false;                   // in UpdatePickers: the wheels are not listened to
    std::vector<std::u16string> monthNames_;  // by month; the first is empty
    Formatter numFormatter_;
    Formatter monthFormatter_;
};

}  // namespace KIVO::QOR
