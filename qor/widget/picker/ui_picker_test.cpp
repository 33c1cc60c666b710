#include "qor/widget/picker/ui_picker.h"

#include <algorithm>
#include <tuple>

#include "base/text_utils.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/rotation_event.h"
#include "qor/event/unified_non_touch_scroller.h"
#include "qor/label/ui_text.h"
#include "qor/text/ui_text_layer.h"
#include "testing/capture_log.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"
#include "testing/mouse_wheel.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;

/// Counts how often it is measured or laid out.
struct CountedPicker : UIPicker {
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++passes;
        UIPicker::OnMeasureContent(widthSpec, heightSpec);
    }
    void OnLayout(const RectT<int>& rect) override {
        ++passes;
        UIPicker::OnLayout(rect);
    }
    int passes = 0;
};

/// Has a picker of 100 by 200, with five visible rows of 40. Row(0) and Row(6) are the hidden ones
/// at the ends. While the picker is at rest, Row(1) is at the top, and Row(3) shows the value. The
/// values are 0 to 9, and the picker starts at 1. A tap above or below the middle row makes a step.
/// Changes of the value are recorded as "old>new".
class PickerTest : public InputFixture {
protected:
    static constexpr int ROW_HEIGHT = 40;

    PickerTest() {
        picker_.onValueChanged_ = [](UIPicker*, size_t from, size_t to) {
            Note(std::to_string(from).append(">").append(std::to_string(to)));
        };
        Draw();
    }

    UIText& Row(size_t index) { return static_cast<UIText&>(*picker_.GetChildAt(index)); }
    /// Returns the texts of all rows, with a | after each.
    std::string Rows() {
        std::string rows;
        for (size_t i = 0; i < picker_.GetSelectorWheelItemNum() + 2; ++i) {
            rows.append(TextUtils::U16ToString(Row(i).GetText(), "?")).append("|");
        }
        return rows;
    }
    void RunUntilIdle(std::chrono::milliseconds frame = 50ms) {
        for (int i = 0; i < 200 && IsFrameRequested(); ++i) {
            Tick(frame);
            FinishDrawing();
        }
        EXPECT_FALSE(IsFrameRequested());
    }
    int SignedValue() const { return static_cast<int>(picker_.GetValue()); }
    bool Press(int key) {
        return picker_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
    }
    /// Drags the rows up, and lifts the finger while it moves up with `velocity`. Without one, the
    /// picker then scrolls to the nearest row: to the old value after less than half a row (20).
    void Drag(int distance, int velocity = 0) {
        picker_.HandleScrollStart({});
        picker_.HandleScrollUpdate(DragUpdate({0, -distance}));
        picker_.HandleScrollEnd(DragEnd({0, -velocity}));
    }
    /// Turns the crown forwards, so that the rows move up by `distance`.
    void TurnCrown(float distance) {
        const float step = UnifiedNonTouchScroller::VP_PER_STEP * picker_.GetRotationSensitivity();
        picker_.UIComponent::DispatchRotationEvent(
            RotationEvent(-distance / step, SourceDevice::ROTATION, L"", 0, 0));
        Draw();
    }
    /// Returns how far the rows have moved up since the picker was at rest with the value `start`.
    int GetDistanceFrom(int start) {
        return (SignedValue() - start) * ROW_HEIGHT - Row(1).GetTop();
    }
    /// Sets the value, waits until the picker is at rest, and drops the recorded events.
    void StartAt(size_t value) {
        picker_.SetValue(value);
        RunUntilIdle();
        TakeEvents();
    }
    ShapeElement& Shape(SkColor color) {
        ShapeElement& shape = Make<ShapeElement>();
        shape.SetColor(Colors::RgbColor::FromArgbInt(color));
        return shape;
    }

    CountedPicker& picker_ = Add<CountedPicker>(root_, {0, 0, 100, 200});
};

TEST_F(PickerTest, RowsShowNumbersFormattedNumbersOrStrings) {
    EXPECT_EQ(Rows(), " | |0|1|2|3|4|");
    EXPECT_TRUE(picker_.SetWrapSelectorWheel(true));
    EXPECT_EQ(Rows(), "8|9|0|1|2|3|4|");

    picker_.SetSelectorWheelItemNum(3);
    picker_.SetSelectorWheelItemNum(-1);  // does nothing
    picker_.SetFormatter([](size_t value) { return std::u16string(value, u'x'); });
    // The rows show 9, 0, 1, 2 and 3 as so many letters.
    EXPECT_EQ(Rows(), "xxxxxxxxx||x|xx|xxx|");

    picker_.SetMinValue(1);
    // The value 1 shows the text with the index 1. Values without a text show nothing.
    picker_.SetDisplayedValues({u"none", u"a", u"b"});
    EXPECT_EQ(Rows(), " | |a|b| |");
}

TEST_F(PickerTest, SelectedRowIsPaleWhenDisabledButNotWhenFixed) {
    const Colors::RgbColor black = Colors::RgbPalette::Black();
    const auto getSelectedColor = [&] {
        return Row(picker_.GetMiddleSelectorItemIndex()).GetTextColor();
    };
    picker_.SetFixed(true);
    EXPECT_EQ(getSelectedColor(), black);

    picker_.SetEnabled(false);
    EXPECT_LT(getSelectedColor().GetAlpha(), black.GetAlpha());
    picker_.SetSelectorWheelItemNum(3);  // creates new rows
    EXPECT_LT(getSelectedColor().GetAlpha(), black.GetAlpha());

    picker_.SetEnabled(true);
    EXPECT_EQ(getSelectedColor(), black);
}

TEST_F(PickerTest, FontsReachOnlyPresentRows) {
    const Font defaultFont = *Row(0).GetFont();
    const Font normal = Font::ResolveDefault(nullptr).WithStyle({300, minikin::FontStyle::Slant()});
    const Font selected = normal.WithStyle({900, minikin::FontStyle::Slant()});
    picker_.SetNormalTextFont(&normal);
    picker_.SetSelectedTextFont(&selected);

    picker_.SetSelectorWheelItemNum(3);  // creates new rows, with a hidden one at each end
    for (size_t row = 0; row < 5; ++row) {
        EXPECT_TRUE(Row(row).GetFont()->Equal(&defaultFont)) << row;
    }
}

TEST_F(PickerTest, RowsFillTheWidthUnlessTheyHaveElements) {
    picker_.SetFormatter([](size_t) { return u"J"; });
    Draw();
    EXPECT_EQ(Row(3).GetTextLayer()->GetWidth(), 100);

    ShapeElement& icon = Shape(SK_ColorRED);
    icon.SetBounds({0, 0, 10, 10});
    picker_.SetElementsFormatter([&](size_t) { return &icon; }, nullptr);
    Draw();
    EXPECT_LT(Row(3).GetWidth(), 50);  // a narrow letter and the icon of 10
}

TEST_F(PickerTest, ValuesAreClampedOrWrappedIntoTheRange) {
    picker_.SetValue(20);  // becomes 9, and so does 21
    picker_.SetValue(21);
    EXPECT_EQ(TakeEvents(), "1>9");

    picker_.SetMinValue(2);
    picker_.SetWrapSelectorWheel(true);
    // The range has 8 values, from 2 to 9.
    for (const auto& [given, stored] : {std::pair{10, 2u}, {1, 9u}, {16, 8u}, {-5, 3u}, {34, 2u}}) {
        picker_.SetValue(given);
        EXPECT_EQ(picker_.GetValue(), stored) << given;
    }
}

TEST_F(PickerTest, RefusedWrappingStaysOffInLongerRange) {
    // As many values as rows are too few to wrap.
    picker_.SetMinValue(2);
    picker_.SetMaxValue(6);
    EXPECT_FALSE(picker_.SetWrapSelectorWheel(true));

    picker_.SetMaxValue(60);
    EXPECT_FALSE(picker_.GetWrapSelectorWheel());
}

TEST_F(PickerTest, NegativeValuesAreShownAndClamped) {
    picker_.SetMinValue(-5);
    picker_.SetMaxValue(5);
    EXPECT_EQ(Rows(), "-2|-1|0|1|2|3|4|");
    for (const auto& [given, stored] : {std::pair{-3, -3}, {-9, -5}, {9, 5}, {-1, -1}}) {
        picker_.SetValue(given);
        EXPECT_EQ(SignedValue(), stored) << given;
    }
}

TEST_F(PickerTest, KeysLeadFromNegativeToPositiveValues) {
    picker_.SetMinValue(-5);
    picker_.SetValue(-1);
    Press(KeyCode::DPAD_DOWN);
    Press(KeyCode::DPAD_DOWN);
    RunUntilIdle();
    EXPECT_EQ(SignedValue(), 1);
}

TEST_F(PickerTest, WrappingPickerFollowsRangeAcrossZero) {
    picker_.SetMinValue(-5);
    picker_.SetMaxValue(5);
    picker_.SetWrapSelectorWheel(true);
    picker_.SetValue(-5);
    EXPECT_EQ(Rows(), "3|4|5|-5|-4|-3|-2|");

    // A value outside a new range becomes the nearer end of it.
    picker_.SetMinValue(0);
    EXPECT_EQ(SignedValue(), 0);
    picker_.SetMinValue(-9);
    picker_.SetMaxValue(-2);
    EXPECT_EQ(SignedValue(), -2);
}

TEST_F(PickerTest, WidthFitsNegativeNumbers) {
    picker_.SetMinValue(-2000);
    picker_.SetMaxValue(5);
    const int width = picker_.GetPickerWidth();

    picker_.SetMaxValue(-2000);  // now the only value
    EXPECT_GE(width, picker_.GetPickerWidth());
    EXPECT_GT(picker_.GetPickerWidth(), 0);
}

TEST_F(PickerTest, ValueBelowTheRangeBecomesItsMinimum) {
    picker_.SetValue(-1);
    EXPECT_EQ(picker_.GetValue(), 0u);
}

TEST_F(PickerTest, RowsReturnAfterCancelledDrag) {
    picker_.HandleScrollStart({});
    picker_.HandleScrollUpdate(DragUpdate({0, -15}));
    picker_.HandleScrollCancel({});
    RunUntilIdle();
    EXPECT_EQ(Row(1).GetTop(), 0);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(PickerTest, RowsReturnAfterDragWithoutMovement) {
    Drag(15);
    picker_.HandleScrollStart({});  // stops the rows while they return
    picker_.HandleScrollEnd({});
    RunUntilIdle();
    EXPECT_EQ(Row(1).GetTop(), 0);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(PickerTest, LayoutKeepsDraggedRowsAndDisablingReturnsThem) {
    const MultimodalEventImpl mouseWheel;  // without a device, so its turns are in pixels
    // A finger or the mouse wheel moves the rows, and does not end the movement.
    const std::function<void()> drags[] = {[&] {
                                               touch_.Down({50, 100});
                                               touch_.Move({50, 90});
                                               touch_.Move({50, 70});
                                           },
                                           [&] {
                                               picker_.OnNonTouchScrollStart(mouseWheel);
                                               picker_.OnNonTouchScrollUpdate(mouseWheel, 0, -15);
                                           }};
    StartAt(5);
    for (const auto& drag : drags) {
        drag();
        const int top = Row(1).GetTop();
        EXPECT_LT(top, 0);
        picker_.RequestLayout();
        Draw();
        EXPECT_EQ(Row(1).GetTop(), top);

        picker_.SetEnabled(false);
        RunUntilIdle();
        EXPECT_EQ(Row(1).GetTop(), 0);
        // The movement ends only after the picker was disabled.
        touch_.ForgetFingers();
        picker_.OnNonTouchScrollEnd();
        picker_.SetEnabled(true);
        RunUntilIdle();
        EXPECT_EQ(Row(1).GetTop(), 0);
    }
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(PickerTest, PendingStepIsMadeWhenDisabledFixedOrCommitted) {
    // Each of these starts a scroll to the next value.
    const std::function<void()> turns[] = {[&] { Press(KeyCode::DPAD_DOWN); },
                                           [&] {
                                               touch_.Tap({50, 190});
                                           },
                                           [&] { Drag(25); }};
    const std::function<void()> ends[] = {[&] { picker_.SetEnabled(false); },
                                          [&] { picker_.SetFixed(true); },
                                          [&] { picker_.CommitTargetValue(); }};
    for (const auto& turn : turns) {
        for (const auto& end : ends) {
            StartAt(5);
            turn();
            Tick();
            Tick();
            Tick();
            ASSERT_NE(Row(1).GetTop(), 0);
            EXPECT_EQ(TakeEvents(), "");
            end();
            EXPECT_EQ(TakeEvents(), "5>6");
            RunUntilIdle();
            EXPECT_EQ(TakeEvents(), "");
            EXPECT_EQ(Row(1).GetTop(), 0);
            picker_.SetFixed(false);
            picker_.SetEnabled(true);
        }
    }
}

TEST_F(PickerTest, ListenerMayDisablePickerDuringLongDrag) {
    StartAt(5);
    picker_.onValueChanged_ = [](UIPicker* picker, auto...) { picker->SetEnabled(false); };
    Drag(3 * ROW_HEIGHT);
    RunUntilIdle();
    EXPECT_EQ(picker_.GetValue(), 6);  // disabled after the first of three steps
    EXPECT_EQ(Row(1).GetTop(), 0);
}

TEST_F(PickerTest, DisabledPickerKeepsFocusAndValue) {
    StartAt(5);
    ASSERT_TRUE(picker_.RequestFocus());
    picker_.SetEnabled(false);
    EXPECT_FALSE(Press(KeyCode::DPAD_DOWN));
    TurnCrown(5 * ROW_HEIGHT);
    RunUntilIdle();
    EXPECT_EQ(picker_.GetValue(), 5u);
    picker_.SetEnabled(true);
    EXPECT_TRUE(picker_.IsFocused());
}

TEST_F(PickerTest, EmptyRangeKeepsValueAndHasNoWidth) {
    picker_.SetWrapSelectorWheel(true);
    picker_.SetMinValue(20);  // above the maximum, 9
    picker_.SetValue(5);
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_EQ(picker_.GetPickerWidth(), 0);
    picker_.SetMaxValue(30);
    EXPECT_EQ(TakeEvents(), "1>20");

    // The range is empty again, until its minimum is -3.
    picker_.SetMaxValue(-1);
    EXPECT_EQ(picker_.GetPickerWidth(), 0);
    EXPECT_FALSE(picker_.GetWrapSelectorWheel());
    picker_.SetMinValue(-3);
    EXPECT_GT(picker_.GetPickerWidth(), 0);
}

TEST_F(PickerTest, PlainNumbersAreAsWideAsFormattedNumbers) {
    const std::pair<int, int> ranges[] = {{0, 9},    {0, 59},       {7, 12},
                                          {95, 104}, {188, 1000},   {989, 1203},
                                          {-20, -3}, {-1000, -999}, {-2000, 5}};
    for (const auto& [first, last] : ranges) {
        picker_.SetFormatter(nullptr);
        picker_.SetMinValue(first);
        picker_.SetMaxValue(last);
        const int width = picker_.GetPickerWidth();
        // With a formatter, the picker measures the text of each value.
        picker_.SetFormatter([](size_t value) {
            return TextUtils::StringToU16(std::to_string(static_cast<int>(value)));
        });
        EXPECT_EQ(width, picker_.GetPickerWidth()) << first << " to " << last;
    }
}

TEST_F(PickerTest, GivenWidthFormatsOnlyTheValuesOfTheRows) {
    int formattedValues = 0;
    picker_.SetMaxValue(999);
    picker_.SetFormatter([&](size_t) { return ++formattedValues, u"1"; });
    Draw();
    EXPECT_EQ(formattedValues, 5);  // the rows show 0 to 4, and the first two are empty
}

TEST_F(PickerTest, PreferredSizeIncludesElementsAndPadding) {
    picker_.SetMaxValue(999);
    picker_.SetFormatter([](size_t) { return u"1"; });
    Draw();
    const int textWidth = picker_.GetPickerWidth();
    ShapeElement& icon = Shape(SK_ColorRED);
    icon.SetBounds({2, 4, 10, 56});
    picker_.SetElementsFormatter([&](size_t value) { return value == 999 ? &icon : nullptr; },
                                 [](size_t) { return nullptr; });
    picker_.SetCompoundElementsPadding(3);
    picker_.SetSelectorWheelItemNum(1);
    picker_.SetPadding(1, 2, 3, 4);
    picker_.SetWidth(MATCH_CONTENT);
    picker_.SetHeight(MATCH_CONTENT);
    Draw();
    // The icon is 12 wide with its offset, 3 away from the text, and the padding is 4.
    EXPECT_EQ(picker_.GetWidth(), textWidth + 12 + 3 + 4);
    // The icon is 60 high with its offset, the margin a quarter of that, and the padding is 6.
    EXPECT_EQ(picker_.GetHeight(), 60 + 15 + 6);
    EXPECT_EQ(Row(1).GetTop(), 0);
    picker_.SetValue(999);
    EXPECT_EQ(Row(1).GetAroundElements()[0], &icon);
}

TEST_F(PickerTest, BackgroundAndLinesAreCentredOnSelectedRow) {
    auto background = std::make_unique<ShapeElement>();
    background->SetColor(Colors::RgbColor::FromArgbInt(SK_ColorGREEN));
    background->SetBounds({0, 0, 80, 20});
    picker_.SetSelectedTextBackground(background.get());
    picker_.SetDisplayedLinesElements(&Shape(SK_ColorRED), &Shape(SK_ColorBLUE));
    Draw();
    EXPECT_EQ(Row(3).GetTop(), 80);
    // The lines are 5 thick, around y = 80 and y = 120. The background is 80 wide, from x = 10 on.
    EXPECT_EQ(received.At(2, 78), SK_ColorRED);
    EXPECT_EQ(received.At(2, 83), SK_ColorWHITE);
    EXPECT_EQ(received.At(99, 118), SK_ColorBLUE);
    EXPECT_EQ(received.At(10, 90), SK_ColorGREEN);
    EXPECT_EQ(received.At(9, 90), SK_ColorWHITE);

    background.reset();
    EXPECT_EQ(picker_.GetSelectedTextBackground(), nullptr);
    picker_.SetDisplayedLinesElements(nullptr, nullptr);
    Draw();
    EXPECT_EQ(received.At(2, 78), SK_ColorWHITE);
}

TEST_F(PickerTest, BackgroundWithoutBoundsFillsSelectedRow) {
    picker_.SetSelectedTextBackground(&Shape(SK_ColorGREEN));
    Draw();
    EXPECT_EQ(received.At(0, 80), SK_ColorGREEN);
    EXPECT_EQ(received.At(99, 119), SK_ColorGREEN);
    EXPECT_EQ(received.At(99, 120), SK_ColorWHITE);
}

TEST_F(PickerTest, FadeCoversRowsAtTopAndBottom) {
    Row(1).SetBackground(&Shape(SK_ColorWHITE));  // would hide a fade below the rows
    picker_.SetShaderColor(Colors::RgbPalette::Black());
    Draw();
    // The fade is black at the top and the bottom, and clear in the middle.
    EXPECT_LT(SkColorGetR(received.At(50, 0)), 10u);
    EXPECT_LT(SkColorGetR(received.At(2, 0)), 10u);
    EXPECT_GT(SkColorGetR(received.At(2, 100)), 245u);
    EXPECT_LT(SkColorGetR(received.At(2, 199)), 10u);
}

TEST_F(PickerTest, NegativeMarginRatioIsRefused) {
    picker_.SetSelectedNormalTextMarginRatio(0);
    EXPECT_THAT(CaptureLog([&] { picker_.SetSelectedNormalTextMarginRatio(-1); }),
                HasSubstr("ratio"));
    Draw();
    EXPECT_LT(Row(3).GetHeight(), Row(2).GetHeight());  // the ratio is still 0
}

TEST_F(PickerTest, RemovedLinesAndBackgroundDisappear) {
    picker_.SetSelectedTextBackground(&Shape(SK_ColorGREEN));
    picker_.SetDisplayedLinesElements(&Shape(SK_ColorRED), &Shape(SK_ColorBLUE));
    RunUntilIdle();
    const auto count = [](SkColor color) {
        return std::ranges::count(received.last.pixels, color);
    };
    EXPECT_TRUE(count(SK_ColorGREEN) > 0 && count(SK_ColorRED) > 0 && count(SK_ColorBLUE) > 0);
    picker_.SetDisplayedLinesElements(&Shape(SK_ColorRED), nullptr);
    RunUntilIdle();
    EXPECT_EQ(count(SK_ColorBLUE), 0);
    picker_.SetSelectedTextBackground(nullptr);
    RunUntilIdle();
    EXPECT_EQ(count(SK_ColorGREEN), 0);
}

TEST_F(PickerTest, LinesStayAboveRowsAndFade) {
    picker_.SetDisplayedLinesElements(&Shape(SK_ColorRED), &Shape(SK_ColorBLUE));
    picker_.SetShaderColor(Colors::RgbPalette::Black());
    Draw();
    EXPECT_EQ(received.At(50, 82), SK_ColorRED);
    // Replace the rows. The new ones must not cover the line either.
    picker_.SetSelectorWheelItemNum(3);
    picker_.SetSelectorWheelItemNum(5);
    Row(3).SetBackground(&Shape(SK_ColorGREEN));
    Draw();
    EXPECT_EQ(received.At(50, 82), SK_ColorRED);
}

TEST_F(PickerTest, TapsAndKeysAtMaximumTurnOnlyBack) {
    picker_.SetHeight(199);  // not a multiple of the number of rows
    picker_.SetOnPlaySoundCallback([] { Note("tick"); });
    StartAt(9);
    for (const auto& [y, events] :
         {std::pair{190.f, ""}, {100.f, ""}, {10.f, "9>8, tick"}, {190.f, "8>9, tick"}}) {
        touch_.Tap({50, y});
        RunUntilIdle();
        EXPECT_EQ(TakeEvents(), events) << y;
    }
    EXPECT_FALSE(Press(KeyCode::DPAD_DOWN));
    EXPECT_TRUE(Press(KeyCode::DPAD_UP));
    EXPECT_TRUE(picker_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::DPAD_UP)));
    RunUntilIdle(1000ms);  // frames that come late
    EXPECT_EQ(TakeEvents(), "9>8, tick");
    EXPECT_EQ(Row(1).GetTop(), 0);
}

/// Turns the picker in several ways, and sets a value meanwhile.
class TurnedPickerTest : public PickerTest {
protected:
    /// Starts a turn at 5, and calls `interrupt` while the picker turns. Returns the value at rest.
    size_t TurnFromFive(const std::function<void()>& turn, const std::function<void()>& interrupt) {
        StartAt(5);
        turn();
        Tick(50ms);
        FinishDrawing();
        interrupt();
        Advance(UnifiedNonTouchScroller::END_DELAY);  // ends a turn of the crown
        RunUntilIdle();
        EXPECT_EQ(Row(1).GetTop(), 0);
        return picker_.GetValue();
    }

    /// Ways to turn the picker.
    const std::vector<std::function<void()>> turns_ = {
        [&] { Drag(30); },
        [&] { Drag(10, /*velocity=*/3000); },
        [&] { Press(KeyCode::DPAD_DOWN); },
        [&] {
            touch_.Tap({50, 190});
        },
        [&] { TurnCrown(30); },
    };
};

TEST_F(TurnedPickerTest, NewValueEndsTurnAndRemains) {
    for (const bool wraps : {false, true}) {
        picker_.SetWrapSelectorWheel(wraps);
        for (const auto& turn : turns_) {
            for (const int change : {1, 3}) {
                size_t set = 0;
                const size_t value = TurnFromFive(turn, [&] {
                    set = picker_.GetValue() + change;
                    picker_.SetValue(set);
                });
                // The values are 0 to 9.
                EXPECT_EQ(value, wraps ? set % 10 : std::min<size_t>(set, 9));
            }
        }
    }
}

TEST_F(TurnedPickerTest, PresentValueDoesNotDisturbTurn) {
    for (const bool wraps : {false, true}) {
        picker_.SetWrapSelectorWheel(wraps);
        for (const auto& turn : turns_) {
            const size_t undisturbed = TurnFromFive(turn, [] {});
            EXPECT_NE(undisturbed, 5u);
            EXPECT_EQ(TurnFromFive(turn, [&] { picker_.SetValue(picker_.GetValue()); }),
                      undisturbed);
        }
    }
}

TEST_F(PickerTest, CrownContinuesFromSetValue) {
    StartAt(5);
    TurnCrown(30);  // not yet a row, which is 40 high
    // The next turns count from the new value.
    picker_.SetValue(7);
    TurnCrown(30);
    EXPECT_EQ(picker_.GetValue(), 7u);
    TurnCrown(15);
    EXPECT_EQ(picker_.GetValue(), 8u);
}

TEST_F(PickerTest, ListenerMaySetReportedValueOrAnother) {
    picker_.SetMaxValue(1000);
    const auto flingWith = [&](const std::function<void(size_t)>& listener) {
        picker_.onValueChanged_ = nullptr;
        StartAt(500);
        picker_.onValueChanged_ = [&](UIPicker*, size_t, size_t value) { listener(value); };
        Drag(10, /*velocity=*/3000);
        RunUntilIdle(16ms);
        return picker_.GetValue();
    };
    // A fling ends at the same value if the listener sets what was reported, and ends early if it
    // sets another value.
    const size_t undisturbed = flingWith([](size_t) {});
    EXPECT_GT(undisturbed, 505u);
    EXPECT_EQ(flingWith([&](size_t value) { picker_.SetValue(value); }), undisturbed);
    EXPECT_EQ(flingWith([&](size_t value) {
                  if (value == 503) {
                      picker_.SetValue(7);
                  }
              }),
              7u);
}

TEST_F(PickerTest, QuickKeyPressesAllCount) {
    picker_.SetMaxValue(20);
    StartAt(5);
    const auto press = [&](int key, int times) {
        for (int i = 0; i < times; ++i) {
            EXPECT_TRUE(Press(key)) << i;
            Tick(200ms);
            FinishDrawing();
        }
    };
    press(KeyCode::DPAD_DOWN, 10);
    RunUntilIdle();
    EXPECT_EQ(picker_.GetValue(), 15u);
    press(KeyCode::DPAD_UP, 2);
    press(KeyCode::DPAD_DOWN, 3);
    RunUntilIdle();
    EXPECT_EQ(picker_.GetValue(), 16u);
    press(KeyCode::DPAD_DOWN, 5);  // the last press comes while the picker still scrolls to 20
    RunUntilIdle();
    EXPECT_EQ(picker_.GetValue(), 20u);
    EXPECT_EQ(Row(1).GetTop(), 0);
    EXPECT_FALSE(Press(KeyCode::DPAD_DOWN));
}

TEST_F(PickerTest, PendingStepIsMadeWhenFocusLeaves) {
    auto& button = Add(root_, {100, 0, 100, 10});
    button.SetFocusable(UIComponent::FOCUSABLE);
    picker_.SetOnPlaySoundCallback([] { Note("tick"); });
    const struct {
        size_t from;
        int key;
        const char* events;
        int rowOfOldValue;  // after the step
    } cases[] = {{5, KeyCode::DPAD_DOWN, "5>6, tick", 2},
                 {5, KeyCode::DPAD_UP, "5>4, tick", 4},
                 {8, KeyCode::DPAD_DOWN, "8>9, tick", 2},
                 {1, KeyCode::DPAD_UP, "1>0, tick", 4}};
    for (const auto& [from, key, events, rowOfOldValue] : cases) {
        SCOPED_TRACE(events);
        StartAt(from);
        EXPECT_TRUE(Press(key));
        Tick(50ms);
        FinishDrawing();
        const int topOfOldValue = Row(3).GetTop();
        EXPECT_NE(topOfOldValue, 2 * ROW_HEIGHT);  // the row is not at its place
        EXPECT_TRUE(button.RequestFocus());
        EXPECT_EQ(TakeEvents(), events);
        Draw();
        // The scroll goes on from there.
        EXPECT_NEAR(Row(rowOfOldValue).GetTop(), topOfOldValue, 3);
        RunUntilIdle();
        EXPECT_EQ(TakeEvents(), "");
        EXPECT_EQ(Row(1).GetTop(), 0);
    }
}

TEST_F(PickerTest, HeldArrowTurnsOnlyThePickerWherePressed) {
    auto& button = Add(root_, {100, 0, 100, 10});
    button.SetFocusable(UIComponent::FOCUSABLE);
    auto& next = Add<UIPicker>(root_, {0, 200, 100, 200});
    auto& last = Add(root_, {0, 400, 100, 10});
    last.SetFocusable(UIComponent::FOCUSABLE);
    next.SetMaxValue(20);
    StartAt(7);
    const auto hold = [&](UIComponent& from) {
        EXPECT_TRUE(from.RequestFocus());
        for (int time = 0; time < 5000; time += 100) {
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_DOWN, time));
            Tick(100ms);
            FinishDrawing();
        }
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::DPAD_DOWN));
    };
    // The held key turns the picker to its last value, but does not move the focus on.
    hold(picker_);
    EXPECT_EQ(picker_.GetValue(), 9u);
    EXPECT_TRUE(picker_.IsFocused());
    // From the button, the held key moves the focus past the next picker without turning it.
    hold(button);
    EXPECT_TRUE(last.IsFocused());
    EXPECT_EQ(next.GetValue(), 1u);
}

TEST_F(PickerTest, TapsOnScaledPickerHitVisibleRows) {
    picker_.SetPivotX(0);
    picker_.SetPivotY(0);
    picker_.SetScaleX(0.5f);
    picker_.SetScaleY(0.5f);
    StartAt(5);
    // The picker looks 50 wide and 100 high.
    for (const auto& [y, events] : {std::pair{90.f, "5>6"}, {50.f, ""}, {5.f, "6>5"}}) {
        touch_.Tap({25, y});
        RunUntilIdle();
        EXPECT_EQ(TakeEvents(), events) << y;
    }
}

TEST_F(PickerTest, EnterKeepsValueAtAnyScale) {
    picker_.SetClickable(true);
    for (const float scale : {0.5f, 1.0f, 2.0f}) {
        picker_.SetScaleX(scale);
        picker_.SetScaleY(scale);
        StartAt(5);
        // Enter taps the middle of the picker, where a tap does not turn the picker.
        picker_.ResolveAsTap(/*up=*/false);
        picker_.ResolveAsTap(/*up=*/true);
        RunUntilIdle();
        EXPECT_EQ(TakeEvents(), "") << scale;
    }
}

TEST_F(PickerTest, ShortDragReturnsWithoutLayout) {
    StartAt(5);
    picker_.onScrollStateChanged_ = [](UIPicker*, int state) { Note(std::to_string(state)); };
    picker_.passes = 0;
    Drag(15);
    EXPECT_EQ(Row(1).GetTop(), -15);
    RunUntilIdle();
    EXPECT_EQ(Row(1).GetTop(), 0);
    EXPECT_EQ(picker_.passes, 0);
    EXPECT_EQ(TakeEvents(), "1, 2");  // SCROLL_DRAGGING, SCROLL_FLINGING
    // The state stays SCROLL_FLINGING at rest, so a key press reports only the new value.
    Press(KeyCode::DPAD_DOWN);
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "5>6");
}

TEST_F(PickerTest, SecondDragContinuesFromReturningRows) {
    StartAt(5);
    // Only together are the two drags longer than half a row (20).
    Drag(15);
    Drag(15);
    RunUntilIdle(16ms);
    EXPECT_EQ(TakeEvents(), "5>6");
    EXPECT_EQ(Row(1).GetTop(), 0);
}

TEST_F(PickerTest, CancelledTouchKeepsValue) {
    StartAt(5);
    touch_.Down({50, 100});
    touch_.Move({50, 90});
    touch_.Move({50, 70});
    touch_.Cancel();
    RunUntilIdle(16ms);
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_EQ(Row(1).GetTop(), 0);
}

TEST_F(PickerTest, DragsAndTurnsEndAtNearestRow) {
    const MultimodalEventImpl crown(SourceDevice::ROTATION, L"", 0, 0);
    const auto turnAndStop = [&](int distance) {
        picker_.OnNonTouchScrollStart(crown);
        picker_.OnNonTouchScrollUpdate(crown, 0, static_cast<float>(-distance));
        picker_.OnNonTouchScrollEnd();
    };
    const auto drag = [&](int distance) { Drag(distance); };
    picker_.SetMaxValue(1000);
    for (const auto& move :
         {std::function<void(int)>(drag), std::function<void(int)>(turnAndStop)}) {
        // Half a row is 20.
        for (const auto& [distance, value] :
             {std::pair{19, 500u}, {21, 501u}, {39, 501u}, {-19, 500u}, {-21, 499u}}) {
            StartAt(500);
            move(distance);
            RunUntilIdle(16ms);
            EXPECT_EQ(picker_.GetValue(), value) << distance;
            EXPECT_EQ(Row(1).GetTop(), 0);
        }
    }
}

TEST_F(PickerTest, FlingsEndAtNearestRow) {
    picker_.SetMaxValue(1000);
    for (int velocity = 50; velocity < 4000; velocity += velocity / 5) {
        for (const int side : {1, -1}) {
            StartAt(500);
            Drag(side, side * velocity);
            int distance = 0;
            int maxDistance = 0;
            while (IsFrameRequested()) {
                Draw();
                distance = side * GetDistanceFrom(500);
                maxDistance = std::max(maxDistance, distance);
            }
            EXPECT_LE(maxDistance - distance, ROW_HEIGHT / 2) << side * velocity;  // going back
            EXPECT_EQ(Row(1).GetTop(), 0);
        }
    }
}

TEST_F(PickerTest, WheelNotchMakesSingleStepAtAnyHeight) {
    for (const int height : {75, 150, 200, 1500}) {
        SCOPED_TRACE(height);
        picker_.SetHeight(height);
        StartAt(5);
        for (const auto& [notches, events] :
             {std::pair{-1, "5>6"}, {-1, "6>7"}, {2, "7>6, 6>5"}, {1, "5>4"}}) {
            EXPECT_TRUE(root_.DispatchMouseEvent(WheelAt({50, 10}, notches)));
            Draw();
            EXPECT_EQ(TakeEvents(), events);
        }
        Advance(1s);
        RunUntilIdle();
        EXPECT_EQ(picker_.GetValue(), 4u);
        EXPECT_EQ(Row(1).GetTop(), 0);
    }
}

TEST_F(PickerTest, RowsMoveExactlyAsFarAsFinger) {
    picker_.SetMaxValue(1000);
    for (const int side : {1, -1}) {
        for (const int step : {7, 30, 55, 130}) {
            StartAt(500);
            picker_.HandleScrollStart({});
            int offset = 0;
            while (offset < 390) {
                offset += step;
                picker_.HandleScrollUpdate(DragUpdate({0, -side * offset}));
                Draw();
                EXPECT_EQ(GetDistanceFrom(500), side * offset) << step;
            }
            picker_.HandleScrollEnd(DragEnd({}));
        }
    }
}

TEST_F(PickerTest, SlowWheelTurnsAddUp) {
    picker_.SetMaxValue(1000);
    // A turn of more than half a row (20) goes on to the next row, so 8 of them make 8 steps.
    // Shorter turns add up.
    for (const auto& [pixels, notches, value] :
         {std::tuple{30, 8, 508u}, {-30, 8, 492u}, {9, 3, 501u}}) {
        StartAt(500);
        Advance(1s);  // a rest, so that the wheel does not continue the last case
        const float turn = static_cast<float>(-pixels) / (UnifiedNonTouchScroller::VP_PER_STEP *
                                                          picker_.GetRotationSensitivity());
        for (int i = 0; i < notches; ++i) {
            root_.DispatchMouseEvent(WheelAt({50, 100}, turn));
            for (int frame = 0; frame < 20; ++frame) {  // the turn ends, and the rows snap back
                Tick(10ms);
            }
        }
        RunUntilIdle();
        EXPECT_EQ(picker_.GetValue(), value) << pixels;
    }
}

TEST_F(PickerTest, CrownFlingsFurtherAfterLongerTurn) {
    picker_.SetMaxValue(100000);
    const auto turn = [&](int steps) {
        StartAt(5000);
        for (int i = 0; i < steps; ++i) {
            TurnCrown(38);
            Advance(16ms);
        }
        Advance(100ms);
        RunUntilIdle(16ms);
        return SignedValue() - 5000;
    };
    EXPECT_LE(turn(2), 6);  // the turns alone lead to the second row
    EXPECT_GT(turn(16), 4 * turn(2));
}

TEST_F(PickerTest, FingerTurnsPickerFromStartOfDrag) {
    StartAt(5);
    touch_.Down({50, 190});
    // 70 pixels are more than one row, but less than two.
    for (float y = 180; y >= 120; y -= 10) {
        touch_.Move({50, y});
        Draw();
    }
    EXPECT_EQ(TakeEvents(), "5>6");
    touch_.Up();
}

TEST_F(PickerTest, PickerFollowsSlowFinger) {
    StartAt(3);
    touch_.Down({50, 190});
    // 110 pixels are more than two rows, but less than three.
    for (float y = 190; y > 80; y -= 0.5f) {
        touch_.Move({50, y});
    }
    EXPECT_EQ(TakeEvents(), "3>4, 4>5");
    touch_.Up();
}

TEST_F(PickerTest, FlingStopsAtEndOfRange) {
    // A fling towards the smaller values. The picker starts at 1.
    Drag(-1, /*velocity=*/-6000);
    RunUntilIdle(16ms);
    EXPECT_EQ(TakeEvents(), "1>0");

    // At the first value, such a fling only brings the rows back, without a layout.
    picker_.passes = 0;
    Drag(20, /*velocity=*/-6000);
    RunUntilIdle();
    EXPECT_EQ(Row(1).GetTop(), 0);
    EXPECT_EQ(picker_.passes, 0);

    picker_.ChangeValueByOne(/*increase=*/false, /*direct=*/true);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(PickerTest, TapDuringWrappingFlingMakesStep) {
    StartAt(0);
    picker_.SetWrapSelectorWheel(true);
    Drag(-1, /*velocity=*/-6000);
    Draw();
    Draw();
    EXPECT_THAT(TakeEvents(), testing::StartsWith("0>9"));
    const size_t valueAtTap = picker_.GetValue();
    touch_.Tap({50, 190});
    RunUntilIdle();
    EXPECT_EQ(picker_.GetValue(), (valueAtTap + 1) % 10);
}

TEST_F(PickerTest, RowsReturnAfterPickerShrinksDuringDrag) {
    for (const int offset : {35, -35}) {
        picker_.SetMaxValue(9);
        picker_.SetHeight(200);
        StartAt(5);
        picker_.HandleScrollStart({});
        picker_.HandleScrollUpdate(DragUpdate({0, -offset}));
        picker_.SetMinValue(5);  // no step is possible now
        picker_.SetMaxValue(5);
        picker_.SetHeight(100);
        Draw();
        picker_.HandleScrollEnd({});
        RunUntilIdle();
        EXPECT_EQ(Row(3).GetTop(), 40);  // the rows are 20 high now
        picker_.SetMinValue(0);
    }
}

TEST_F(PickerTest, CrownVibratesMoreStronglyAtEnd) {
    StartAt(7);
    picker_.SetVibrationEffectEnabled(true);
    const MultimodalEventImpl crown(SourceDevice::ROTATION, L"", 0, 0);
    const auto turn = [&] {
        Draw();
        // A little more than the height of a row.
        return CaptureLog([&] { picker_.OnNonTouchScrollUpdate(crown, 0, -45); });
    };
    picker_.OnNonTouchScrollStart(crown);
    // The log names each vibration.
    EXPECT_THAT(turn(), HasSubstr(UIPicker::CROWN_EFFECT_MEDIUM));  // to 8
    EXPECT_THAT(turn(), HasSubstr(UIPicker::CROWN_EFFECT_STRONG));  // to 9, the last value
    EXPECT_FALSE(picker_.OnNonTouchScrollUpdate(crown, 0, -45));
    picker_.OnNonTouchScrollEnd();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "7>8, 8>9");
}

TEST_F(PickerTest, AccessibilityServiceGetsValueAndActions) {
    StartAt(9);
    BarrierfreeNodeInfo info;
    picker_.InitBarrierfreeNodeInfoImpl(info);
    EXPECT_EQ(info.text, L"9");
    EXPECT_THAT(info.actions, testing::ElementsAre(BarrierfreeAction::SCROLL_BACKWARD));
    EXPECT_TRUE(info.childIds.empty());
    StartAt(2);
    BarrierfreeEvent event;
    picker_.InitBarrierfreeEventImpl(event);
    EXPECT_EQ(event.scrollY, 2 * ROW_HEIGHT);
    EXPECT_EQ(event.maxScrollY, 9 * ROW_HEIGHT);
}

TEST_F(PickerTest, FormatterMayReplaceItselfAndRows) {
    picker_.SetFormatter([&](size_t) {
        picker_.SetFormatter(nullptr);
        picker_.SetSelectorWheelItemNum(1);
        return u"old";
    });
    EXPECT_EQ(Rows(), "0|1|2|");
}

TEST_F(PickerTest, ElementMayReplaceRowsWhenPlaced) {
    ShapeElement& icon = Shape(SK_ColorGREEN);
    icon.SetBoundsCallback([&](auto...) { picker_.SetSelectorWheelItemNum(3); });
    picker_.SetElementsFormatter([&](size_t) { return &icon; }, nullptr);
    EXPECT_EQ(Rows(), " |0|1|2|3|");
}

TEST_F(PickerTest, ListenerMayDeleteItsPicker) {
    HostOwned<UIPicker>& mortal = AddHostOwned<UIPicker>({100, 0, 100, 200});
    mortal->SetDisplayedLinesElements(&Shape(SK_ColorRED), nullptr);
    mortal->onValueChanged_ = [&](auto...) { mortal.reset(); };
    Draw();
    touch_.Tap({150, 190});
    RunUntilIdle();
    EXPECT_EQ(mortal, nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
