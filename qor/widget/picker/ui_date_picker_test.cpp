#include "gmock/gmock.h"
#include "qor/widget/picker/pickers_fixture.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using DatePickerTest = PickersFixture;

TEST_F(DatePickerTest, FixedOrDisabledWheelKeepsTextColour) {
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
    EXPECT_TRUE(isDayColored());  // paler, but still red
}

TEST_F(DatePickerTest, DisabledWheelCountsAsFixedUntilFreed) {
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

TEST_F(DatePickerTest, AllDateOrdersShowTodayAndKeepYearFixed) {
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

TEST_F(DatePickerTest, FormattersFollowDateOrder) {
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

TEST_F(DatePickerTest, InvalidDateIsCorrectedAndReportedOnce) {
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

TEST_F(DatePickerTest, LimitsMoveMonthAndKeepDayIfPossible) {
    date_->SetWrapSelectorWheel(true);
    date_->UpdateDate(2021, 1, 31);
    date_->SetMinDate(NoonOf(2021, 2, 10));
    EXPECT_EQ(TakeEvents(), "2021-1-31, 2021-2-28");

    date_->SetMaxDate(NoonOf(2021, 2, 20));
    date_->UpdateDate(2021, 1, 25);  // February is both the first month and the last
    EXPECT_EQ(TakeEvents(), "2021-2-20");
}

TEST_F(DatePickerTest, CenturyIsLeapYearOnlyIfDivisibleBy400) {
    EXPECT_EQ(UIDatePicker::GetDaysCount(1900, 2), 28);
    EXPECT_EQ(UIDatePicker::GetDaysCount(2000, 2), 29);
}

TEST_F(DatePickerTest, TurnedWheelCorrectsOtherWheels) {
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

TEST_F(DatePickerTest, MonthsWrapOnceEnoughAreAllowed) {
    // In 2026 only November and December are allowed, and in 2027 all months.
    date_->SetMinDate(NoonOf(2026, 11, 18));
    date_->UpdateDate(2026, 12, 24);
    date_->SetWrapSelectorWheel(true);
    EXPECT_FALSE(DateWheel(MONTH).GetWrapSelectorWheel());
    date_->UpdateDate(2027, 12, 24);
    EXPECT_TRUE(DateWheel(MONTH).GetWrapSelectorWheel());
}

TEST_F(DatePickerTest, ListenerCanChangeDateAndOrder) {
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

TEST_F(DatePickerTest, OnlyNewDateOrderEndsScrollOfDay) {
    date_->UpdateDate(2023, 8, 17);
    Draw();
    Flick(DateWheel(DAY));
    DateWheel(MONTH).SetValue(9);  // another wheel
    date_->SetDateOrder(date_->GetDateOrder());
    LetWheelsSettle();
    EXPECT_EQ(GetDateOfWheels(), "2023-9-18");

    Flick(DateWheel(DAY));
    date_->SetDateOrder(UIDatePicker::YDM);
    LetWheelsSettle();
    EXPECT_EQ(GetDateOfWheels(), "2023-18-9");  // year, day and month
}

}  // namespace
}  // namespace KIVO::QOR
