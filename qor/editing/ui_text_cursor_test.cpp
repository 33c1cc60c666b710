// When and where the cursor of a text shows.
#include <chrono>
#include <cstdint>
#include <functional>
#include <utility>

#include "gtest/gtest.h"
#include "qor/editing/text_editing_fixture.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

// Checks the cursor through what a user would see, either as red pixels in the drawn window or as
// the alpha and position of the cursor's layer. A tick of 500 ms is half a blink, so one tick
// turns a blinking cursor off and a second turns it on again. Most tests draw before they look, so
// that pending layout is done. The subclass of the text counts its measurements, which lets a test
// prove that blinking costs no new layout.
struct CountingText : UIText {
    using UIText::UIText;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++measured;
        UIText::OnMeasureContent(widthSpec, heightSpec);
    }
    int measured = 0;
};

/// A field with a red cursor, which a tap has placed before letter 3.
class TappedField : public TextEditing {
protected:
    /// The cursor is 2 vp wide, which are 6 pixels, and sticks out of its line by half of that. The
    /// line is 20 pixels high and begins at 40.
    inline static const RectT<int> CURSOR{57, 37, 6, 26};

    // Letters are 10 pixels wide, so the cursor before letter 3 is centred on 30 + 3 * 10 = 60 and
    // begins at 60 - 3 = 57. Its top is 40 - 3 = 37 and its height 20 + 6 = 26.
    TappedField() {
        ShapeElement& bar = Make<ShapeElement>();
        bar.SetColor(Rgb(SK_ColorRED));
        text_.SetPadding(10, 5, 0, 5);
        text_.SetTextCursorElement(&bar);
        Window().SetStartInputMethodCallback([this] { ++keyboards_; });
        // The tap needs a finished layout to find the letter under it.
        Draw();
        // At 61 the tap is one pixel past the start of letter 3 and nine before letter 4, so the
        // nearest gap is clear.
        touch_.Tap({61, 50});  // the text begins at 20 + 10, so letter 3 begins at 60
    }

    // Six letters take 60 of the 140 pixels left beside the padding, so the text does not scroll
    // and the expected places hold.
    CountingText& text_ = AddField<CountingText>(RepeatA(6), {20, 30, 150, 40});
    int keyboards_ = 0;
};

TEST_F(TappedField, ShowsCursorAndKeyboard) {
    EXPECT_EQ(SelectionOf(text_), Ends(3, 3));
    EXPECT_EQ(GetInkBounds(SK_ColorRED), CURSOR);
    EXPECT_EQ(keyboards_, 1);
}

TEST_F(TappedField, BlinksWithoutMeasuringTextAgain) {
    EXPECT_EQ(GetInkBounds(SK_ColorRED), CURSOR);
    // Read after the first look at the window, so that only measurements caused by the two ticks
    // would count.
    const int measured = text_.measured;
    Tick(500ms);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), RectT<int>());
    Tick(500ms);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), CURSOR);
    EXPECT_EQ(text_.measured, measured);
}

TEST_F(TappedField, ShowsMovedCursorAtOnceWhileBlinkingHidesIt) {
    Draw();
    Tick(500ms);
    // Makes sure that the blink is in its dark half; otherwise the check after the key would prove
    // nothing.
    ASSERT_EQ(GetInkBounds(SK_ColorRED), RectT<int>());
    Press(KeyCode::DPAD_RIGHT);
    // No time passes after the key, so it is the move that shows the cursor, at 57 + 10 = 67, and
    // not the next blink.
    EXPECT_EQ(GetInkBounds(SK_ColorRED).x, CURSOR.x + 10);  // one letter further
}

TEST_F(TextEditing, CursorBlinksAgainWhenScrolledIntoView) {
    UIText& text = AddFocused(RepeatA(40));
    text.SetSelectText(0, 0);
    // Moves the first ten letters, and the cursor before them, out on the left.
    text.ScrollTo(100, 0);
    Draw();
    // The cursor is out of view, at the start of the text.
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);

    text.ScrollTo(0, 0);
    Draw();
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1);
    Tick(500ms);  // half a blink
    // Going dark after half a blink shows that the timer runs again and that the cursor was not
    // merely drawn once.
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);
}

TEST_F(TextEditing, CursorShowsInFieldFocusedBeforeFirstLayout) {
    for (const auto alignment :
         {UIText::ALIGN_LEFT, UIText::ALIGN_HORIZONTAL_CENTER, UIText::ALIGN_RIGHT}) {
        for (const RectT<int>& frame : {LINE, RectT<int>(30, 40, 100, 60)}) {
            UIText& text = AddText(RepeatA(3), frame);
            text.SetTextAlignment(alignment);
            text.SetEditable(true);
            // Focus comes before Draw on purpose: the text has no layout yet from which to place
            // the cursor.
            text.RequestFocus();
            Draw();
            EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1) << alignment << " " << frame.x;
        }
    }
}

TEST_F(TextEditing, CursorShowsAgainWhenTextGetsShorter) {
    UIText& text = AddFocused(u"", {0, 0, 100, 60}, MULTIPLE_LINES);
    text.SetTextAlignment(UIText::ALIGN_BOTTOM);
    // Keeps the text from being scrolled to the cursor, which would bring the first line into
    // view.
    text.SetScrollable(false);
    // Six lines of 20 pixels need 120, but the field has 60, so with the text aligned to the
    // bottom the first line lies above the field.
    text.SetText(u"A\nA\nA\nA\nA\nA");
    text.SetSelectText(0, 0);
    Draw();
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);  // only the last lines fit

    text.SetText(u"A");
    Draw();
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1);
}

TEST_F(TextEditing, CursorReturnsWhenAllowedAgain) {
    UIText& text = AddFocused(RepeatA(3));
    // Each pair takes away one condition for showing the cursor and restores it: the host's wish,
    // editability and the lack of a selection. All pairs share one text, so each must leave the
    // cursor showing for the next.
    const std::pair<std::function<void()>, std::function<void()>> cases[] = {
        {[&] { text.SetCursorVisible(false); }, [&] { text.SetCursorVisible(true); }},
        {[&] { text.SetEditable(false); }, [&] { text.SetEditable(true); }},
        {[&] { text.SetSelectText(0, 2); }, [&] { text.SetSelectText(2, 2); }},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        const auto& [hide, show] = test;
        hide();
        Draw();
        EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);
        show();
        Draw();
        EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1);
    }
}

TEST_F(TextEditing, CursorIsHiddenWhileWindowHasNoFocus) {
    UIText& other = AddField(RepeatA(3), {0, 50, 100, 20});
    UIText& text = AddFocused(RepeatA(3));
    const auto isCursorVisible = [&] {
        Draw();
        return text.GetCursorLayer()->GetAlpha() == 1;
    };
    const auto focusWindow = [&] { text.OnWindowFocusChanged(true); };
    const auto focusTextAgain = [&] {
        // Focus goes to the other field and back, so that the text gains it anew instead of just
        // keeping it.
        EXPECT_TRUE(other.RequestFocus());
        EXPECT_TRUE(text.RequestFocus());
    };
    for (const auto& showCursor :
         std::initializer_list<std::function<void()>>{focusWindow, focusTextAgain}) {
        // On the second pass this also checks that regaining window focus brought the cursor back;
        // the check after the loop does so for the other way.
        EXPECT_TRUE(isCursorVisible());
        text.OnWindowFocusChanged(false);
        EXPECT_FALSE(isCursorVisible());
        // Neither a layout nor the next blink shows the cursor.
        text.SetWidth(text.GetWidth() + 20);
        EXPECT_FALSE(isCursorVisible());
        Tick(500ms);
        EXPECT_FALSE(isCursorVisible());
        showCursor();
    }
    EXPECT_TRUE(isCursorVisible());
}

TEST_F(TextEditing, CursorHiddenDuringScrollReappearsAtItsOffset) {
    UIText& text = AddFocused(RepeatA(40), {0, 0, 100, 60}, MULTIPLE_LINES);
    text.SetSelectText(15, 15);
    // Taken before hiding and scrolling, as the reference for the shift.
    const int y = text.GetCursorLayer()->GetY();
    text.SetCursorVisible(false);
    text.ScrollTo(0, 10);
    text.SetCursorVisible(true);
    // Nothing is drawn in between, so showing the cursor must itself put it in place. Scrolling
    // down by 10 moves the text, and the cursor with it, up by 10.
    EXPECT_EQ(text.GetCursorLayer()->GetY(), y - 10);
}

}  // namespace
}  // namespace KIVO::QOR
