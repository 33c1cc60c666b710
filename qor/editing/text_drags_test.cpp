// Drags and the wheel on a text.
#include "gtest/gtest.h"
#include "qor/editing/text_editing_fixture.h"
#include "testing/mouse_wheel.h"

namespace KIVO::QOR {
namespace {

TEST_F(TextEditing, DragScrollsFieldAndKeepsCursorInView) {
    UIText& text = AddFocused(RepeatA(100), {0, 0, 100, 60}, MULTIPLE_LINES);
    Drag({50, 55}, {0, -10}, 10);
    touch_.Up();
    const int scrolled = text.GetScrollY();
    EXPECT_GT(scrolled, 40);
    EXPECT_GT(text.GetSelectionStart(), 0);
    EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(text.GetCursorPosition()));
    Tick();
    Tick();
    EXPECT_NEAR(text.GetScrollY(), scrolled, 20) << "an editable text is not flung";
}

TEST_F(TextEditing, FieldRefusesDragsThatCannotScrollIt) {
    UIText& text = AddField(RepeatA(100), {0, 0, 100, 60}, MULTIPLE_LINES);
    // The text is at its top, and can't scroll sideways.
    EXPECT_TRUE(text.ShouldAcceptCurrentGesture(DragDirection::UP));
    EXPECT_FALSE(text.ShouldAcceptCurrentGesture(DragDirection::DOWN));
    EXPECT_FALSE(text.ShouldAcceptCurrentGesture(DragDirection::LEFT));
}

TEST_F(TextEditing, FlingScrollsInReadingDirection) {
    for (const int sign : {1, -1}) {  // -1 for a text that runs right to left
        SCOPED_TRACE(sign);
        UIText& text = AddText(std::u16string(200, sign > 0 ? u'A' : u'\u05D0'), {0, 0, 200, 20});
        text.SetScrollable(true);
        Draw();
        Drag({100 + 90.0f * sign, 10}, {-30.0f * sign, 0}, 6);
        touch_.Up();
        const int released = text.GetScrollX() * sign;
        EXPECT_GT(released, 0);
        for (int frame = 0; frame < 10; ++frame) {
            Tick();
        }
        EXPECT_GT(text.GetScrollX() * sign, released + 20);
    }
}

TEST_F(TextEditing, SlowDragMovesTextAsFarAsFinger) {
    UIText& label = AddText(RepeatA(400), {0, 0, 100, 100});
    label.SetMultipleLine(true, /*updateConversion=*/true);
    label.SetScrollable(true);
    Draw();
    label.ScrollTo(0, 200);
    for (const float step : {0.4f, -0.4f}) {
        const float sign = step > 0 ? 1 : -1;
        TouchPlayer::Point finger(50, 50 + 10 * sign);
        // Starts the drag first, so that the distance before its recognition does not count.
        Drag(finger - TouchPlayer::Point(0, 40 * sign), {0, 5 * sign}, 8);
        HoldStill(finger);
        const int start = label.GetScrollY();
        for (int i = 0; i < 50; ++i) {
            Advance(FRAME);
            touch_.Move(finger += {0, step});
        }
        EXPECT_NEAR(start - label.GetScrollY(), 50 * step, 1);
        touch_.Up();
        RunUntilIdle();
    }
}

TEST_F(TextEditing, SelectingDragDoesNotFling) {
    UIText& label = AddText(RepeatA(400), {0, 0, 100, 100});
    label.SetMultipleLine(true, /*updateConversion=*/true);
    label.SetTextSelectable(true);
    Draw();
    label.ScrollTo(0, 100);
    LongPress(label, {50, 90});
    TouchPlayer::Point finger(50, 90);
    for (int i = 0; i < 6; ++i) {
        Advance(FRAME);
        touch_.Move(finger += {0, -10});
    }
    const int scrolled = label.GetScrollY();
    touch_.Up();
    RunUntilIdle();
    EXPECT_EQ(label.GetScrollY(), scrolled);
}

TEST_F(TextEditing, WheelScrollsTextAfterFlingReachedEnd) {
    UIText& label = AddText(RepeatA(400), {0, 0, 100, 100});
    label.SetMultipleLine(true, /*updateConversion=*/true);
    label.SetScrollable(true);
    Draw();
    const int end = label.GetScrollRangeRect().bottom;
    label.ScrollTo(0, end - 100);
    Drag({50, 95}, {0, -30}, 3);
    touch_.Up();
    while (label.GetScrollY() < end) {
        ASSERT_TRUE(Tick()) << label.GetScrollY() << " of " << end;
    }
    // One step of the wheel scrolls back, and nothing moves after it.
    root_.DispatchMouseEvent(WheelAt({50, 50}, 1));
    const int scrolled = label.GetScrollY();
    EXPECT_LT(scrolled, end);
    RunUntilIdle();
    EXPECT_EQ(label.GetScrollY(), scrolled);
}

TEST_F(TextEditing, DragGivesFocusOnlyWhenEndingInside) {
    UIText& text = AddField(RepeatA(40), {60, 100, 130, 20});
    // Downwards, where a single line can't scroll. So no drag starts.
    Drag({180, 110}, {0, 10}, 6);
    touch_.Up();
    EXPECT_FALSE(text.IsFocused());

    // Ends to the left of the field, which begins at 60.
    Drag({120, 110}, {-10, 0}, 10);
    touch_.Up();
    EXPECT_FALSE(text.IsFocused());

    // Ends inside the field, at 100 - 60 = 40 from its left side.
    Drag({180, 110}, {-10, 0}, 8);
    touch_.Up();
    EXPECT_TRUE(text.IsFocused());
    EXPECT_EQ(text.GetCursorPosition(), text.GetOffsetByCoordinates(40, 10));
}

TEST_F(TextEditing, HintReturnsToStartAfterDrag) {
    for (const char16_t letter : {u'A', u'\u05D0'}) {
        UIText& text = AddField(u"");
        text.SetHint(std::u16string(30, letter));
        for (const bool focused : {false, true}) {  // the first drag gives the focus
            Draw();
            const float step = letter == u'A' ? -10 : 10;
            Drag({50 - 4 * step, 10}, {step, 0}, 8);
            EXPECT_NE(text.GetScrollX(), 0);
            touch_.Up();
            EXPECT_EQ(text.GetScrollX(), 0) << focused;
            EXPECT_TRUE(text.IsFocused());
        }
        root_.RemoveComponent(&text);
    }
}

}  // namespace
}  // namespace KIVO::QOR
