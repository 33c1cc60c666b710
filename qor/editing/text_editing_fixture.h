#pragma once

#include <chrono>
#include <string>
#include <string_view>
#include <utility>

#include "qor/editing/ui_input_method_wrapper.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "testing/text_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {

/// Texts that can be edited. A letter is 10 pixels wide, a line is 20 pixels high, and 1 vp is 3
/// pixels. The last input was a touch, so a component takes the focus only if it is focusable in
/// touch mode.
class TextEditing : public TextFixture {
protected:
    using Ends = std::pair<int, int>;  // the start and the end of a selection
    enum Modifier { NO_MODIFIER = 0, SHIFT = 1, CTRL = 2, ALT = 4 };

    static constexpr char16_t FACE[] = u"\U0001F600";
    inline static const RectT<int> LINE{0, 0, 100, 20};
    // Values for the parameter `multiple` of AddField and AddFocused.
    static constexpr bool SINGLE_LINE = false;
    static constexpr bool MULTIPLE_LINES = true;

    TextEditing() { Window().SetTouchMode(true); }
    /// Removes the host functions that the test has given to the input method.
    ~TextEditing() override { *UIInputMethodWrapper::GetInstance()->GetCallback() = {}; }

    /// Adds an editable text. Its cursor is at the start.
    template <typename Text = UIText>
    Text& AddField(const std::u16string& source, const RectT<int>& frame = LINE,
                   bool multiple = SINGLE_LINE) {
        Text& text = AddText<Text>(u"", frame);
        text.SetMultipleLine(multiple, /*updateConversion=*/true);
        text.SetEditable(true);
        text.SetText(source);
        // Small bubbles, which do not cover the text.
        text.SetBubbleSize(2, 2);
        text.SetLeftBubbleSize(2, 2);
        text.SetRightBubbleSize(2, 2);
        Draw();
        return text;
    }

    UIText& AddFocused(const std::u16string& source, const RectT<int>& frame = LINE,
                       bool multiple = SINGLE_LINE) {
        UIText& text = AddField(source, frame, multiple);
        EXPECT_TRUE(text.RequestFocus());
        Draw();
        return text;
    }

    static Ends SelectionOf(UIText& text) {
        return {text.GetSelectionStart(), text.GetSelectionEnd()};
    }
    static UITextBubbleController& Controller() { return *UITextBubbleController::GetInstance(); }

    static KeyEvent Key(int code, int modifiers = NO_MODIFIER, int character = 0) {
        KeyEvent event = KeyEvent::obtain(KeyEvent::KEY_DOWN, code);
        event.shift = (modifiers & SHIFT) != 0;
        event.ctrl = (modifiers & CTRL) != 0;
        event.alt = (modifiers & ALT) != 0;
        event.character = character;
        return event;
    }

    /// Presses and releases a key.
    void Press(int code, int modifiers = NO_MODIFIER, int character = 0) {
        KeyEvent event = Key(code, modifiers, character);
        root_.DispatchKeyEvent(event);
        event.action = KeyEvent::KEY_UP;
        root_.DispatchKeyEvent(event);
    }

    /// Holds a key down for ten frames, and releases it.
    void Hold(int code, int character = 0) {
        KeyEvent event = Key(code, NO_MODIFIER, character);
        for (int i = 0; i < 10; ++i) {
            root_.DispatchKeyEvent(event);
            event.keyDownDuration += 50;  // milliseconds
            Draw();
        }
        event.action = KeyEvent::KEY_UP;
        root_.DispatchKeyEvent(event);
    }

    void Type(std::u16string_view units) {
        for (const char16_t unit : units) {
            Press(KeyCode::A, NO_MODIFIER, unit);
        }
    }

    /// Puts a finger down, and waits until that is a long press. The finger stays down.
    void LongPress(UIText& text, TouchPlayer::Point point) {
        touch_.Down(point);
        Advance(std::chrono::milliseconds(600));
        ASSERT_TRUE(text.IsLongPressActive());
        Draw();
    }

    /// Puts a finger down, and moves it by `step` in each frame. The finger stays down.
    void Drag(TouchPlayer::Point from, TouchPlayer::Point step, int steps) {
        touch_.Down(from);
        for (int i = 0; i < steps; ++i) {
            Advance(FRAME);
            touch_.Move(from += step);
        }
    }

    /// Sends moves without a distance, until the dragged text has caught up with the finger. The
    /// text does not follow before the drag is recognized, and then catches up by one pixel per
    /// move.
    void HoldStill(TouchPlayer::Point finger) {
        for (int i = 0; i < 40; ++i) {
            touch_.Move(finger);
        }
    }

    TouchPlayer touch_{Window()};
};

}  // namespace KIVO::QOR
