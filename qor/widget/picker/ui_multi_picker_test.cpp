// What the date picker and the time picker have in common.
#include <memory>
#include <utility>
#include <vector>

#include "gtest/gtest.h"
#include "qor/event/key_codes.h"
#include "qor/layout/table/ui_table_layout.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/picker/pickers_fixture.h"
#include "testing/mouse_wheel.h"

namespace KIVO::QOR {
namespace {

using Time = UITimePicker;
using MultiPickerTest = PickersFixture;

TEST_F(MultiPickerTest, KeysAndTapsChooseTheOperatedWheel) {
    ShapeElement& plain = Make<ShapeElement>();
    auto operated = std::make_unique<ShapeElement>();
    date_->SetOperatedTextColor(red_);
    date_->SetOperatedTextBackground(operated.get());
    date_->SetPickerFixed(true, MONTH);  // so keys lead from the year to the day
    Draw();
    EXPECT_NE(DateWheel(YEAR).GetSelectedTextColor(), red_);  // no wheel has been operated yet

    EXPECT_FALSE(Press(*date_, KeyCode::DPAD_LEFT));  // the year is the leftmost wheel
    EXPECT_TRUE(Press(*date_, KeyCode::TAB));         // to the day
    date_->SetSelectedTextBackground(&plain);
    EXPECT_EQ(DateWheel(DAY).GetSelectedTextColor(), red_);
    EXPECT_EQ(DateWheel(DAY).GetSelectedTextBackground(), operated.get());
    EXPECT_EQ(DateWheel(YEAR).GetSelectedTextColor(), date_->GetSelectedTextColor());
    EXPECT_EQ(DateWheel(YEAR).GetSelectedTextBackground(), &plain);

    EXPECT_TRUE(Press(*date_, KeyCode::DPAD_DOWN));
    LetWheelsSettle();
    EXPECT_EQ(TakeEvents(), "2021-6-16");

    // Without its own background, the operated wheel has the background of all selected rows.
    operated.reset();
    EXPECT_EQ(DateWheel(DAY).GetSelectedTextBackground(), &plain);
    touch_.Tap({30, 50});  // the year
    EXPECT_EQ(DateWheel(YEAR).GetSelectedTextColor(), red_);
    EXPECT_EQ(DateWheel(YEAR).GetSelectedTextBackground(), &plain);
    EXPECT_EQ(DateWheel(DAY).GetSelectedTextBackground(), &plain);
}

TEST_F(MultiPickerTest, OutsideTouchModeTabMovesFocusBothWays) {
    Window().SetTouchMode(false);
    time_->Set24Hour(false);
    Draw();
    TakeEvents();
    ASSERT_TRUE(DateWheel(DAY).RequestFocus());
    EXPECT_TRUE(Press(*date_, KeyCode::DPAD_DOWN));
    LetWheelsSettle();
    EXPECT_EQ(TakeEvents(), "2021-6-16");

    for (UIMultiPicker* picker : std::initializer_list<UIMultiPicker*>{date_, time_}) {
        UIComponentContainer& wheels = WheelsOf(*picker);
        const auto pressTab = [&](bool shift) {
            KeyEvent event = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB);
            event.shift = shift;
            return picker->DispatchKeyEvent(event);
        };
        ASSERT_TRUE(wheels.GetChildAt(1)->RequestFocus());
        EXPECT_TRUE(pressTab(/*shift=*/true));
        EXPECT_TRUE(wheels.GetChildAt(0)->IsFocused());
        EXPECT_FALSE(pressTab(/*shift=*/true)) << "Shift+Tab leaves the picker";
        EXPECT_TRUE(pressTab(/*shift=*/false));
        EXPECT_TRUE(wheels.GetChildAt(1)->IsFocused());
    }
}

TEST_F(MultiPickerTest, KeyRefusedByCurrentWheelTurnsNoOther) {
    date_->UpdateDate(2021, 12, 15);
    for (int column : {YEAR, MONTH}) {
        DateWheel(column).SetFocusableInTouchMode(true);
    }
    Draw();
    ASSERT_TRUE(DateWheel(YEAR).RequestFocus());
    Press(*date_, KeyCode::DPAD_RIGHT);  // to the month, where December is the last value
    EXPECT_FALSE(Press(*date_, KeyCode::DPAD_DOWN));
    LetWheelsSettle();
    EXPECT_EQ(GetSelectedTexts(*date_), "2021 Dec 15");
    EXPECT_TRUE(DateWheel(MONTH).IsFocused());
}

TEST_F(MultiPickerTest, InTouchModeKeysTurnFocusedWheel) {
    time_->SetAmPmOrder(Time::RIGHT);  // the hidden AM/PM wheel is the last child, not the first
    for (UIMultiPicker* picker : std::initializer_list<UIMultiPicker*>{date_, time_}) {
        UIComponentContainer& wheels = WheelsOf(*picker);
        const auto wheel = [&](int index) -> UIPicker& {
            return static_cast<UIPicker&>(*wheels.GetChildAt(index));
        };
        wheels.ForEachChild([](UIComponent& each) { each.SetFocusableInTouchMode(true); });
        Draw();
        ASSERT_TRUE(wheel(0).RequestFocus());
        for (const int index : {1, 2}) {
            EXPECT_TRUE(Press(*picker, KeyCode::TAB));
            EXPECT_TRUE(wheel(index).IsFocused());
        }
        ASSERT_TRUE(wheel(0).RequestFocus());
        const size_t value = wheel(0).GetValue();
        EXPECT_TRUE(Press(*picker, KeyCode::DPAD_DOWN));
        LetWheelsSettle();
        EXPECT_EQ(wheel(0).GetValue(), value + 1);
    }
}

TEST_F(MultiPickerTest, CrownTurnsNearestUsableWheel) {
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
    LetWheelsSettle();
    // Child 0 is the hidden row above the first visible one.
    EXPECT_EQ(DateWheel(MONTH).GetChildAt(1)->GetTop(), 0)
        << "the month comes to rest, although the day is the current wheel now";

    date_->SetEnabled(false);
    EXPECT_FALSE(date_->OnNonTouchScrollStart(crown));
}

TEST_F(MultiPickerTest, MouseTurnsOnlyWheelUnderPointer) {
    date_->UpdateDate(2021, 11, 15);
    Draw();
    TakeEvents();
    // The pointer is over the months, of which December is the last.
    for (const char* reported : {"2021-12-15", ""}) {
        root_.DispatchMouseEvent(WheelAt({90, 50}, -3));
        LetWheelsSettle();
        EXPECT_EQ(TakeEvents(), reported);
    }
}

TEST_F(MultiPickerTest, LinesCrossAllWheelsWhenFirstIsHidden) {
    ShapeElement& line = Make<ShapeElement>();
    line.SetColor(red_);
    time_->SetDisplayedLinesElements(&line, &line);
    Draw();

    // The first wheel decides where the lines are, but a hidden wheel is not measured. So change
    // the height of the rows while it is hidden.
    time_->GetPicker(Time::HOUR).SetVisibility(UIComponent::HIDDEN);
    time_->SetSelectorWheelItemNum(1);  // a new number of rows replaces them all
    time_->SetSelectorWheelItemNum(3);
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
}

TEST_F(MultiPickerTest, NegativeItemNumIsIgnored) {
    time_->SetSelectorWheelItemNum(static_cast<size_t>(-2));
    EXPECT_EQ(time_->GetSelectorWheelItemNum(), 3u);
}

TEST_F(MultiPickerTest, WrappedSizeFitsVisibleWheels) {
    date_->SetDateOrder(UIDatePicker::YM);
    date_->SetWidth(MATCH_CONTENT);
    date_->SetHeight(MATCH_CONTENT);
    date_->SetPadding(1, 2, 3, 4);
    Draw();
    const int wheelsWidth = DateWheel(YEAR).GetPickerWidth() + DateWheel(MONTH).GetPickerWidth();
    EXPECT_EQ(date_->GetWidth(), wheelsWidth + 1 + 3);
    EXPECT_EQ(date_->GetHeight(), DateWheel(YEAR).GetPickerHeight() + 2 + 4);
}

TEST_F(MultiPickerTest, SelectedRowIsCentredAtAnyHeight) {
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

TEST_F(MultiPickerTest, ValuesSetDuringScrollRemain) {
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
        LetWheelsSettle();
        for (const auto index : {Time::HOUR, Time::MINUTE, Time::SECOND, Time::AM_PM}) {
            Flick(time_->GetPicker(index));
        }
        SetTime(10 + change, 20 + change, 30 + change);
        for (int column = 0; column < 3; ++column) {
            Flick(DateWheel(column));
        }
        date_->UpdateDate(2021 + change, 6 + change, 15 + change);
        LetWheelsSettle();
        EXPECT_EQ(GetSelectedTexts(*time_), time);
        EXPECT_EQ(GetDateOfWheels(), date);
    }
}

TEST_F(MultiPickerTest, FocusStaysOnWheelWhenPaddingChanges) {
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

TEST_F(MultiPickerTest, OperatedWheelTakesNewColor) {
    for (UIMultiPicker* picker :
         {static_cast<UIMultiPicker*>(date_), static_cast<UIMultiPicker*>(time_)}) {
        picker->SetOperatedTextColor(red_);
        Draw();
        touch_.Tap({90, picker == date_ ? 50.f : 150.f});  // operates the wheel in the middle
        picker->SetSelectedTextColor(Colors::RgbPalette::Gray());
        picker->SetOperatedTextColor(red_);
        const auto countWheels = [&](const Colors::RgbColor& color) {
            int wheels = 0;
            WheelsOf(*picker).ForEachChild([&](UIComponent& wheel) {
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

TEST_F(MultiPickerTest, ArrowKeysChooseWheelOnTheirSide) {
    // Returns the text of the operated wheel, which is red.
    const auto getOperatedText = [&](UIMultiPicker& picker) {
        std::string text = "none";
        WheelsOf(picker).ForEachChild([&](UIComponent& child) {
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

TEST_F(MultiPickerTest, CallbackCanReleasePicker) {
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
