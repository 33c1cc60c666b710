/*
 * Keeps one date in step with three wheels whose ranges depend on each other. Calls of the
 * application end in UpdatePickers, which corrects the date, sets the wheels while updating_ mutes
 * their listener, and then reports at most once. A turned wheel arrives in OnValueChangedListener,
 * which writes to date_ directly and corrects the dependent wheels, whose own listener calls nest
 * inside it. Both paths go through UpdateWheel. Code names a wheel by its role, and
 * POSITIONS[order_] maps the role to a column.
 */
#include "qor/widget/picker/ui_date_picker.h"

#include <algorithm>
#include <array>
#include <ctime>
#include <iomanip>
#include <sstream>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/system_clock.h"
#include "base/text_utils.h"

namespace KIVO::QOR {

namespace {

constexpr int MONTHS = 12;
constexpr int TM_FIRST_YEAR = 1900;
constexpr int ROLE_COUNT = 3;

// A hidden wheel keeps a column of its own, so each row of POSITIONS uses the columns 0, 1 and 2
// once. The bit turns 1 into 9 and 2 into 10.
constexpr int HIDDEN_1 = 1 | UIDatePicker::POSITION_HIDDEN;
constexpr int HIDDEN_2 = 2 | UIDatePicker::POSITION_HIDDEN;

/// The positions of the wheels for year, month and day, by date order.
constexpr int POSITIONS[][ROLE_COUNT] = {
    {2, 1, 0},                // DMY
    {2, 0, 1},                // MDY
    {0, 1, 2},                // YMD
    {0, 2, 1},                // YDM
    {HIDDEN_2, 1, 0},         // DM
    {HIDDEN_2, 0, 1},         // MD
    {0, 1, HIDDEN_2},         // YM
    {1, 0, HIDDEN_2},         // MY
    {0, HIDDEN_2, HIDDEN_1},  // Y
    {HIDDEN_2, 0, HIDDEN_1},  // M
    {HIDDEN_2, HIDDEN_1, 0},  // D
};

// Runs once per picker, in the constructor, so a later change of the global locale does not reach
// the names.
std::vector<std::u16string> MakeMonthNames() {
    std::vector<std::u16string> names(1);  // the months count from 1
    for (std::tm time{}; time.tm_mon < MONTHS; ++time.tm_mon) {
        std::wostringstream name;
        name << std::put_time(&time, L"%b");
        names.push_back(TextUtils::WstringToU16(name.str()));
    }
    return names;
}

long LocalSeconds(int year, int month, int day, int hour, int minute, int second) {
    std::tm time{};
    time.tm_year = year - TM_FIRST_YEAR;
    time.tm_mon = month - 1;
    time.tm_mday = day;
    time.tm_hour = hour;
    time.tm_min = minute;
    time.tm_sec = second;
    time.tm_isdst = -1;  // mktime finds out whether it is summer time
    return std::mktime(&time);
}

}  // namespace

// The two LocalSeconds calls read min_ and max_, which must therefore stay declared before
// minSeconds_ and maxSeconds_ in the class.
UIDatePicker::UIDatePicker()
    : UIMultiPicker(ROLE_COUNT),
      minSeconds_(LocalSeconds(min_.year, min_.month, min_.day, 0, 0, 0)),
      maxSeconds_(LocalSeconds(max_.year, max_.month, max_.day, 23, 59, 59)),
      monthNames_(MakeMonthNames()) {
    SetClassName("UIDatePicker");
    // The base class creates the wheels but does not put them in the row. POSITIONS relies on
    // wheel i being in column i.
    for (int column = 0; column < GetWheelCount(); ++column) {
        row_.AddComponent(&Wheel(column));
    }
    // If the clock can't be converted, date_ stays at the first allowed date.
    ReadLocalDate(SystemClock::NowSeconds(), date_);
    UpdatePickers(date_);
    UpdateDisplayedValues();
}

// The date. ---------------------------------------------------------------------------------------

void UIDatePicker::ReadLocalDate(long seconds, Date& date) {
    std::tm time{};
    if (localtime_r(&seconds, &time) != nullptr) {
        // tm_year counts from 1900 and tm_mon from 0: 121, 5 and 15 become 15 June 2021. Adding
        // 1900 to a huge tm_year would overflow, hence the saturating sum.
        date = {SaturatingAdd(time.tm_year, TM_FIRST_YEAR), time.tm_mon + 1, time.tm_mday};
    }
}

// 2000 is a leap year and 1900 is not. A month outside 1 to 12 counts as one with 31 days.
int UIDatePicker::GetDaysCount(int year, int month) {
    if (month == 2) {
        return (year % 4 == 0 && year % 100 != 0) || year % 400 == 0 ? 29 : 28;
    }
    return month == 4 || month == 6 || month == 9 || month == 11 ? 30 : 31;
}

// Only the month is clamped here, because the length of the month must be known before the day can
// be. For 2021, 13, 0 the month becomes 12, and UpdatePickers then raises the day to 1.
void UIDatePicker::UpdateDate(int year, int month, int day) {
    UpdatePickers({year, std::clamp(month, 1, MONTHS), day}, &UIPicker::SetValue);
}

void UIDatePicker::SetMinDate(long seconds) {
    minSeconds_ = seconds;
    ReadLocalDate(seconds, min_);
    UpdatePickers(date_);
}

void UIDatePicker::SetMaxDate(long seconds) {
    maxSeconds_ = seconds;
    ReadLocalDate(seconds, max_);
    UpdatePickers(date_);
}

void UIDatePicker::NotifyChange(int year, int month, int day) {
    CallIfSet(onDateChanged_, this, year, month, day);
}

// The result may be a day that does not exist, such as 31 February, so the day must still be cut
// to the length of the month afterwards.
void UIDatePicker::MoveIntoRange(Date& date) const {
    // In the year of a limit, change only the month if that is enough, so that the day stays.
    if (date.year == max_.year) {
        date.month = std::min(date.month, max_.month);
    }
    if (date.year == min_.year) {
        date.month = std::max(date.month, min_.month);
    }
    // Dates compare by year, then month, then day. If the limits are crossed, min_ wins;
    // std::clamp would be undefined then.
    date = std::max(std::min(date, max_), min_);
}

// Takes a copy, because callers pass date_ itself and the old value is needed for the comparison
// at the end.
void UIDatePicker::UpdatePickers(Date date, WheelSetter setter) {
    // The limits come before the length of the month. With 5 November 2007 as the minimum, 31
    // March 2007 moves to November and then to day 30. The other way round, 31 November would
    // remain.
    MoveIntoRange(date);
    date.day = std::clamp(date.day, 1, GetDaysCount(date.year, date.month));

    // Restores the old value instead of false, so that a nested call does not unmute the listener
    // for the outer one.
    const bool wasUpdating = std::exchange(updating_, true);
    for (const Role role : {DAY, MONTH, YEAR}) {
        UpdateWheel(role, date, setter);
    }
    updating_ = wasUpdating;

    // Store the date and unmute the listener before reporting, so that a callback reads the new
    // date and can change it again.
    if (IsNewDate(date)) {
        date_ = date;
        NotifyChange(date.year, date.month, date.day);
    }
}

// A limit narrows the months only in its own year, and the days only in its own month. If the
// minimum is 18 November 2026, November 2026 offers the days 18 to 30, but December 1 to 31.
UIDatePicker::RangeAndValue UIDatePicker::GetRangeAndValue(Role role, const Date& date) const {
    if (role == YEAR) {
        return {min_.year, max_.year, date.year};
    }
    const bool firstYear = date.year == min_.year;
    const bool lastYear = date.year == max_.year;
    if (role == MONTH) {
        return {firstYear ? min_.month : 1, lastYear ? max_.month : MONTHS, date.month};
    }
    return {firstYear && date.month == min_.month ? min_.day : 1,
            lastYear && date.month == max_.month ? max_.day : GetDaysCount(date.year, date.month),
            date.day};
}

// In the listener, `date` refers to date_ itself, so a day corrected by a nested call is seen
// here. A copy would bring the old day back.
void UIDatePicker::UpdateWheel(Role role, const Date& date, WheelSetter setter) {
    // Each of these calls may change the value of the wheel. The listener for that may change
    // `date`, the limits and the order, so get the wheel and its range anew for each call.
    WheelOf(role).SetMaxValue(GetRangeAndValue(role, date).max);
    WheelOf(role).SetMinValue(GetRangeAndValue(role, date).min);
    (WheelOf(role).*setter)(GetRangeAndValue(role, date).value);
}

void UIDatePicker::OnValueChangedListener(UIPicker* wheel, size_t /*oldValue*/, size_t newValue) {
    // UpdatePickers stores and reports the final date itself, so values in between are ignored.
    if (updating_) {
        return;
    }
    // If UpdateWheel changes another wheel, this function is called for that one first. So the day
    // is reported before the month, and the turned wheel last. Callers may rely on this order.
    const int value = static_cast<int>(newValue);
    if (wheel == &WheelOf(YEAR)) {
        date_.year = value;
        // The range of the days depends on the month, so the month must be corrected first. With 2
        // March 2008 as the maximum, turning 20 November 2007 to 2008 gives 2 March.
        MoveIntoRange(date_);
        UpdateWheel(DAY, date_);
        UpdateWheel(MONTH, date_);
    } else if (wheel == &WheelOf(MONTH)) {
        // Turning 31 January 2021 to February lowers the maximum of the day wheel to 28. Its
        // nested call stores and reports 28 February, and the call for the month then reports the
        // same date.
        date_.month = value;
        UpdateWheel(DAY, date_);
    } else {
        date_.day = value;
    }
    NotifyChange(date_.year, date_.month, date_.day);
}

// The wheels. -------------------------------------------------------------------------------------

UIPicker& UIDatePicker::WheelOf(Role role) const {
    return Wheel(POSITIONS[order_][role] & ~POSITION_HIDDEN);
}

// Unlike WheelOf, these getters leave POSITION_HIDDEN in the result: for the order DM, the year is
// at position 10.
int UIDatePicker::GetYearPosition() const {
    return POSITIONS[order_][YEAR];
}

int UIDatePicker::GetMonthPosition() const {
    return POSITIONS[order_][MONTH];
}

int UIDatePicker::GetDayPosition() const {
    return POSITIONS[order_][DAY];
}

void UIDatePicker::SetDateOrder(int order) {
    if (order < DMY || order > D) {
        LogError(
            "please use one of the defined values (DMY, MDY, YMD, YDM, DM, MD, YM, MY, Y, M, D)");
        return;
    }
    // Going on with the same order would end a scroll that is still running.
    if (order == order_) {
        return;
    }
    // The year, the month and the day keep their permissions when they move to other wheels.
    std::array<UIPicker::Permission, ROLE_COUNT> permissions{};
    // Must run before order_ changes. A row of POSITIONS is sorted by role, so the result can be
    // indexed by role below.
    std::ranges::transform(POSITIONS[order_], permissions.begin(),
                           [this](int position) { return GetPicker(position)->GetPermission(); });
    order_ = order;
    for (const Role role : {YEAR, MONTH, DAY}) {
        WheelOf(role).EndTurn();
        WheelOf(role).SetFormatter(nullptr);  // a formatter must not get the values of another role
        const bool hidden = (POSITIONS[order_][role] & POSITION_HIDDEN) != 0;
        WheelOf(role).SetVisibility(hidden ? HIDDEN : VISIBLE);
        WheelOf(role).SetPermission(permissions[role]);
    }
    // Set the ranges and values of the new roles before the formatters return, so that the month
    // formatter gets no year or day.
    UpdatePickers(date_);
    UpdateDisplayedValues();
}

UIPicker* UIDatePicker::GetPicker(int position) const {
    const int column = position & ~POSITION_HIDDEN;
    return column >= 0 && column < GetWheelCount() ? &Wheel(column) : nullptr;
}

// Does not mask the bit as GetPicker does, so the hidden position 10 fails the range check.
void UIDatePicker::SetPickerFixed(bool fixed, int position) {
    if (position >= 0 && position < GetWheelCount()) {
        Wheel(position).SetFixed(fixed);
    }
}

bool UIDatePicker::IsPickerFixed(int position) const {
    const UIPicker* wheel = GetPicker(position);
    return wheel != nullptr && !wheel->IsEnabled();
}

void UIDatePicker::SetNumFormatter(Formatter formatter) {
    numFormatter_ = std::move(formatter);
    UpdateDisplayedValues();
}

void UIDatePicker::SetMonthFormatter(Formatter formatter) {
    monthFormatter_ = std::move(formatter);
    UpdateDisplayedValues();
}

void UIDatePicker::UpdateDisplayedValues() {
    const std::vector<std::u16string> none;
    for (const Role role : {YEAR, MONTH, DAY}) {
        // A wheel may still hold the month names from an earlier order; the empty list removes
        // them.
        WheelOf(role).SetDisplayedValues(role == MONTH && !monthFormatter_ ? monthNames_ : none);
        WheelOf(role).SetFormatter(role == MONTH ? monthFormatter_ : numFormatter_);
    }
}

void UIDatePicker::SetTextSize(uint32_t size) {
    SetNormalTextSize(size);
    SetSelectedTextSize(size);
}

void UIDatePicker::SetSelectedNormalTextMarginRatio(float ratio) {
    if (ratio < 0) {
        LogError("The text margin ratio value must be greater than or equal to 0.0f");
        return;
    }
    UIMultiPicker::SetSelectedNormalTextMarginRatio(ratio);
}

bool UIDatePicker::SetWrapSelectorWheel(bool wrap) {
    return wrap == GetWrapSelectorWheel() ? wrap : UIMultiPicker::SetWrapSelectorWheel(wrap);
}

}  // namespace KIVO::QOR
