// How a text is edited and selected, by the application and by the user: with taps, drags, long
// presses and keys.
#include <chrono>

#include "qor/editing/char_input_filter.h"
#include "qor/editing/char_set_key_event_listeners.h"
#include "qor/editing/length_filter.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/text/rich/interactive_styles.h"
#include "qor/text/rich/rich_text.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/mouse_wheel.h"
#include "testing/text_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using Ends = std::pair<int, int>;  // the start and the end of a selection

// The values are single bits, so a test can combine them, as in ALT | CTRL. Such a combination is
// an int and no longer a Modifier, which is why Key and Press take the modifiers as an int.
enum Modifier { NO_MODIFIER = 0, SHIFT = 1, CTRL = 2, ALT = 4 };

// One emoji that takes two UTF-16 units, a surrogate pair. The tests use it to check that limits,
// deletions and offsets never split a pair. As a zero-terminated array it can be added to a
// std::u16string or passed as one, and it then counts as two units.
constexpr char16_t FACE[] = u"\U0001F600";

/// The three numbers with which a change of the text is reported.
using ChangeNumbers = std::array<int, 3>;

// Stands in for the editor of a text and keeps only the latest report, since each call overwrites
// `reported`. Changes made while a test prepares its text are therefore forgotten once the edit
// under test is reported. If nothing is reported, the numbers stay {0, 0, 0}.
struct RecordingEditor : UITextFieldHelper {
    void OnEditingTextChange(int start, int before, int after) override {
        reported = {start, before, after};
    }
    /// The start of the change, the number of old units, and the number of new units there.
    ChangeNumbers reported{};
};

// Counts how often the text is measured and otherwise measures as usual. A test compares the count
// before and after an action to prove that the action caused no new measuring.
struct CountingText : UIText {
    using UIText::UIText;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++measured;
        UIText::OnMeasureContent(widthSpec, heightSpec);
    }
    int measured = 0;
};

/// Texts that can be edited. A letter is 10 pixels wide, a line is 20 pixels high, and 1 vp is 3
/// pixels. The last input was a touch, so a component takes the focus only if it is focusable in
/// touch mode.
class TextEditing : public TextFixture {
protected:
    // The usual frame of a field: room for ten letters in one line. A text of up to ten letters
    // fits without scrolling, so offset n lies at x = 10 * n if the text is aligned to the left.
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
        // The order matters. The text is added empty and becomes editable before it gets its
        // source, which leaves the cursor at offset 0 even after the first focus: one press of
        // DPAD_RIGHT then leads to offset 1. A text that has its letters before it becomes
        // editable gets its cursor at the end with the first focus, as
        // KeysStartAtCursorBeforeFirstSelection shows.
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

    // Like AddField, but the text also has the focus, so keys sent to the root reach it.
    // EXPECT_TRUE is used because the function returns a value, and a fatal ASSERT_ macro works
    // only in functions that return void. The second Draw lets the cursor appear before the test
    // goes on.
    UIText& AddFocused(const std::u16string& source, const RectT<int>& frame = LINE,
                       bool multiple = SINGLE_LINE) {
        UIText& text = AddField(source, frame, multiple);
        EXPECT_TRUE(text.RequestFocus());
        Draw();
        return text;
    }

    // Keeps the order in which the text reports the two ends, so a selection that was extended
    // backwards gives a first number greater than the second, such as Ends(9, 4). A mere cursor
    // gives the same number twice.
    static Ends SelectionOf(UIText& text) {
        return {text.GetSelectionStart(), text.GetSelectionEnd()};
    }
    static UITextBubbleController& Controller() { return *UITextBubbleController::GetInstance(); }

    // Makes the event of a key that goes down. The character is what the key would type, and 0
    // stands for a key that types nothing. The release is made from the same event by changing its
    // action, as Press and Hold do.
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
        // Both events go through the root, so the component that has the focus at that moment
        // receives them. If the first event moves the focus, the release reaches another component
        // than the press did.
        KeyEvent event = Key(code, modifiers, character);
        root_.DispatchKeyEvent(event);
        event.action = KeyEvent::KEY_UP;
        root_.DispatchKeyEvent(event);
    }

    /// Holds a key down for ten frames, and releases it.
    void Hold(int code, int character = 0) {
        // The key goes down once with a duration of 0, and then repeats with 50, 100 and so on up
        // to 450. Only the duration distinguishes a repetition from a new press, so it must grow
        // between the events. The frame drawn after each event lets layout and focus changes take
        // effect while the key is held.
        KeyEvent event = Key(code, NO_MODIFIER, character);
        for (int i = 0; i < 10; ++i) {
            root_.DispatchKeyEvent(event);
            event.keyDownDuration += 50;
            Draw();
        }
        event.action = KeyEvent::KEY_UP;
        root_.DispatchKeyEvent(event);
    }

    // Each unit is a key press of its own, and the code is KeyCode::A for all of them because the
    // character decides what is typed. An emoji therefore arrives as two presses, one for each
    // half of its surrogate pair.
    void Type(std::u16string_view units) {
        for (const char16_t unit : units) {
            Press(KeyCode::A, NO_MODIFIER, unit);
        }
    }

    /// Puts a finger down until that is a long press. The finger stays down.
    void LongPress(UIText& text, TouchPlayer::Point point) {
        // A failed ASSERT_TRUE leaves only this helper, and the calling test goes on. The Draw at
        // the end makes visible what the long press has started, such as a selection or the shadow
        // of dragged text, before the finger moves.
        touch_.Down(point);
        Advance(600ms);
        ASSERT_TRUE(text.IsLongPressActive());
        Draw();
    }

    /// Puts a finger down, and moves it by `step` in each frame. The finger stays down.
    void Drag(TouchPlayer::Point from, TouchPlayer::Point step, int steps) {
        // Time passes before each move, so the moves have a speed and a release can start a fling.
        // The finger ends at `from` plus `steps` times `step`: Drag({50, 55}, {0, -10}, 10) ends
        // at y = 55 - 100 = -45, which is outside the window.
        touch_.Down(from);
        for (int i = 0; i < steps; ++i) {
            Advance(FRAME);
            touch_.Move(from += step);
        }
    }

    /// Sends moves without a distance, until the dragged text has caught up with the finger.
    void HoldStill(TouchPlayer::Point finger) {
        // No time is advanced between these moves. What changes is only how often the text hears
        // of the same position.
        for (int i = 0; i < 40; ++i) {
            touch_.Move(finger);
        }
    }

    TouchPlayer touch_{Window()};
};

// Edits. -----------------------------------------------------------------------------------------

TEST_F(TextEditing, EachEditIsReportedToObserversAndEditor) {
    // Each case begins with "abcdef" and the cursor at its end.
    const struct {
        // Shown by SCOPED_TRACE when a check fails, since the cases share one loop and a line
        // number alone would not tell them apart.
        const char* name;
        std::function<void(UIText&)> edit;
        std::u16string result;
        int cursor;
        /// What the observers get: the start, the old length, and the number of added units, or
        /// minus that of deleted ones. After Replace, the last number is the length of the range
        /// minus that of the new text. If the caller has passed a start or a count beyond the text,
        /// they get that number.
        ChangeNumbers observed;
        // The editor hears what really changed, while the observers may hear what was asked for.
        // For the insertion at 9, the editor gets the start 6, where the text was added. For the
        // deletion of INT_MAX units from offset 4, it gets {4, 2, 0}, because only "ef" was there
        // to delete.
        ChangeNumbers reported;  // to the editor: see RecordingEditor
    } cases[] = {
        {.name = "appended",
         .edit = [](UIText& t) { t.Append(u"XY"); },
         .result = u"abcdefXY",
         .cursor = 8,
         .observed = {6, 6, 2},
         .reported = {6, 0, 2}},
        {.name = "inserted behind the end",
         .edit = [](UIText& t) { t.Insert(u"XY", 9); },
         .result = u"abcdefXY",
         .cursor = 8,
         .observed = {9, 6, 2},
         .reported = {6, 0, 2}},
        {.name = "inserted over a backward selection",
         .edit =
             [](UIText& t) {
                 // The selection runs from 4 back to 1. Insert ignores its offset 0 as long as
                 // something is selected, and puts the "X" in place of "bcd". The observers still
                 // hear the offset that was passed.
                 t.SetSelectText(4, 1);
                 t.Insert(u"X", 0);
             },
         .result = u"aXef",
         .cursor = 2,
         .observed = {0, 6, 1},
         .reported = {1, 3, 1}},
        {.name = "inserted over the selection",
         .edit =
             [](UIText& t) {
                 // With AT_CURSOR no offset is passed, so the observers get the start of the
                 // selection, 1. Otherwise the result is that of the backward selection.
                 t.SetSelectText(1, 4);
                 t.Insert(u"X", UIText::AT_CURSOR);
             },
         .result = u"aXef",
         .cursor = 2,
         .observed = {1, 6, 1},
         .reported = {1, 3, 1}},
        {.name = "cut",
         .edit =
             [](UIText& t) {
                 // Cut hands the selected text to this callback. What is copied does not matter in
                 // this case, so the callback is empty.
                 t.SetOnCopyFunctionCallback([](auto&) {});
                 t.SetSelectText(1, 4);
                 t.Cut();
             },
         .result = u"aef",
         .cursor = 1,
         .observed = {1, 6, -3},
         .reported = {1, 3, 0}},
        {.name = "deleted backwards",
         .edit = [](UIText& t) { t.Delete(2, /*backward=*/true, 3); },
         .result = u"adef",
         .cursor = 1,
         .observed = {3, 6, -2},
         .reported = {1, 2, 0}},
        {.name = "deleted to the end",
         .edit = [](UIText& t) { t.Delete(INT_MAX, /*backward=*/false, 4); },
         .result = u"abcd",
         .cursor = 4,
         .observed = {4, 6, -INT_MAX},
         .reported = {4, 2, 0}},
        {.name = "deleted at the cursor",
         .edit = [](UIText& t) { t.Delete(1, /*backward=*/true, UIText::AT_CURSOR); },
         .result = u"abcde",
         .cursor = 5,
         .observed = {6, 6, -1},
         .reported = {5, 1, 0}},
        {.name = "range deleted",
         .edit = [](UIText& t) { t.DeleteText(4, 2); },
         .result = u"abef",
         .cursor = 2,
         .observed = {4, 6, -2},
         .reported = {2, 2, 0}},
        {.name = "range replaced",
         .edit = [](UIText& t) { t.Replace(u"X", 1, 4); },
         .result = u"aXef",
         .cursor = 2,
         .observed = {1, 6, 2},
         .reported = {1, 3, 1}},
        {.name = "inserted for a backward range",
         .edit = [](UIText& t) { t.Replace(u"X", 5, 2); },
         .result = u"abXcdef",
         .cursor = 3,
         .observed = {2, 6, -1},
         .reported = {2, 0, 1}},
        {.name = "deleted after an empty selection",
         .edit =
             [](UIText& t) {
                 // The second call replaces the selection of "abc" by a cursor at 2. Delete must
                 // not remember the old selection: it takes the one unit before offset 2, which is
                 // the "b".
                 t.SetSelectText(0, 3);
                 t.SetSelectText(2, 2);
                 t.Delete(1, /*backward=*/true, 2);
             },
         .result = u"acdef",
         .cursor = 1,
         .observed = {2, 6, -1},
         .reported = {1, 1, 0}},
    };
    // Plain and rich text must behave alike, so every case runs with both, on a fresh text each
    // time.
    for (const bool rich : {false, true}) {
        for (const auto& test : cases) {
            SCOPED_TRACE(testing::Message() << test.name << ", rich " << rich);
            UIText& text = MakeText(u"abcdef");
            // The text receives the editor as a raw pointer, and the test never deletes it. The
            // pointer is kept here to read the report after the edit, while the text still exists.
            auto* editor = new RecordingEditor();
            text.SetEditor(editor);
            text.SetEditable(true);
            if (rich) {
                text.SetRichText(&Make<RichText>(u"abcdef"));
            }
            ChangeNumbers observed{};
            // Registered after the text is prepared, so that `observed` holds only what the edit
            // itself causes. The first argument, the text, is ignored because the test compares
            // the text afterwards.
            text.AddTextObserver(std::make_shared<UIText::TextObserver>(
                UIText::TextObserver{[&](auto&, int start, int before, int count) {
                    observed = {start, before, count};
                }}));

            test.edit(text);

            EXPECT_EQ(text.GetDisplayText(), test.result);
            // An edit changes a rich text in place. It must not turn it into a plain one, which
            // would lose its styles.
            EXPECT_EQ(text.IsRichText(), rich);
            EXPECT_EQ(SelectionOf(text), Ends(test.cursor, test.cursor));
            // Two examples for Replace: the range from 1 to 4 gives way to one letter, so the last
            // number is 3 - 1 = 2. The range from 5 to 2 counts as an empty one at offset 2, so
            // nothing is deleted and the number is 0 - 1 = -1.
            EXPECT_EQ(observed, test.observed);
            EXPECT_EQ(editor->reported, test.reported);
        }
    }
}

TEST_F(TextEditing, CharacterLimitShortensInsertedText) {
    UIText& text = AddFocused(u"abcd");
    text.SetMaxCharacters(5);
    // There is room for one unit. Half a surrogate pair would not be a character, so nothing is
    // added at all.
    text.Append(FACE);  // two units, for which there is no room
    EXPECT_EQ(text.GetText(), u"abcd");

    text.Append(u"XYZ");  // only the "X" fits
    // The "X" has filled the text up to its limit of five, so the "W" finds no room, although it
    // would go to the start.
    text.Insert(u"W", 0);
    EXPECT_EQ(text.GetText(), u"abcdX");

    // The selected "bc" makes room for two new letters.
    text.SetSelectText(1, 3);
    // As long as "bc" is selected, the new text goes there and not to offset 0. Three of the five
    // units remain, so only "12" of "123" gets in.
    text.Insert(u"123", 0);
    EXPECT_EQ(text.GetText(), u"a12dX");

    // Replaces the "a" by four letters, which makes "long12dX" with eight units. The next steps
    // need a text beyond the limit, and Insert or Append could not produce one.
    text.Replace(u"long", 0, 1);  // ignores the limit
    text.SetSelectText(0, 1);
    // The text is still too long, so there is no room for "!". But the selection is deleted.
    text.Insert(u"!", 0);
    EXPECT_EQ(text.GetText(), u"ong12dX");
}

TEST_F(TextEditing, CursorIsBehindFilteredText) {
    CharInputFilter& digits = Make<CharInputFilter>(u"[0-9]");
    LengthFilter& five = Make<LengthFilter>(5);
    UIText& text = MakeText(u"1234");
    auto* editor = new RecordingEditor();
    text.SetEditor(editor);
    text.SetEditable(true);
    // The order decides the result. The filters see the whole text with the replacement in it,
    // "1a7b8234". The digits are kept first, giving "178234", and then five units of that,
    // "17823". If the length were cut first, "1a7b8" would shrink to "178".
    text.AddInputFilter(&digits);
    text.AddInputFilter(&five);

    // The filters keep the digits 7 and 8, and cut the text off after five characters. So the
    // editor hears that the whole text was replaced.
    text.Replace(u"a7b8", 1, 1);
    EXPECT_EQ(text.GetText(), u"17823");
    // The replacement had four units, but only two of them passed the filters. The cursor is
    // behind those two: 1 + 2 = 3.
    EXPECT_EQ(SelectionOf(text), Ends(3, 3));
    EXPECT_EQ(editor->reported, (ChangeNumbers{0, 4, 5}));
}

TEST_F(TextEditing, LabelAcceptsOnlyAppend) {
    UIText& label = AddText(u"ab");
    // The label is not editable, so the calls that edit at a position do nothing. Append still
    // works, because it is how an application extends a text that the user can't edit.
    label.Insert(u"X", 0);
    label.Delete(1, /*backward=*/false, 0);
    label.DeleteText(0, 1);
    label.Replace(u"X", 0, 1);
    label.Append(u"c");
    EXPECT_EQ(label.GetText(), u"abc");
    // Without any selection made before, the cursor counts as being at the end of "abc", so the
    // two units before it are "bc". In the next line, nine units are asked for from offset 1, and
    // the two that exist are returned.
    EXPECT_EQ(label.GetTextBeforeCursor(2), u"bc");
    EXPECT_EQ(label.GetTextAfterCursor(/*count=*/9, /*cursor=*/1), u"bc");
}

TEST_F(TextEditing, SelectionIsClampedToShortenedText) {
    RichText& rich = Make<RichText>(u"abcdef");
    UIText& text = AddFocused(u"");
    text.SetRichText(&rich);
    std::u16string copied;
    text.SetOnCopyFunctionCallback([&](const std::u16string& part) { copied = part; });
    text.SetSelectText(2, 6);
    // Shortens the rich text directly, without telling the UIText through one of its own methods.
    // The text still remembers a selection from 2 to 6, although only three units are left. Cut
    // must limit the end to 3 before it reads or deletes.
    rich.Delete(3, 6);

    text.Cut();

    // Of the selection, the "c" was left.
    EXPECT_EQ(copied, u"c");
    // Cut works on the same RichText object that the test holds, so the deletion is visible here
    // as well.
    EXPECT_EQ(rich.GetText(), u"ab");
}

TEST_F(TextEditing, HandlesAreFreeAfterObserverDestroysText) {
    // The test owns this text through a pointer that can be reset, unlike the texts made with
    // AddText. That lets an observer destroy the text in the middle of a change.
    auto text = MakeHostOwned<UIText>();
    text->SetEditable(true);
    Place(root_, *text, LINE);
    Draw();
    text->RequestFocus();
    text->AddTextObserver(std::make_shared<UIText::TextObserver>(
        UIText::TextObserver{[&](auto&&...) { text.reset(); }}));

    // The key press changes the text, the change calls the observer, and the observer destroys the
    // text while the call is still running. The code that sent the notification must not touch the
    // text afterwards. The release of the key then arrives when the text is gone.
    Type(u"A");
    EXPECT_EQ(text, nullptr);
    Draw();
    // The controller of the handles is shared by all texts and outlives them. It must have let go
    // of the destroyed text, or the next frame would use it.
    EXPECT_TRUE(Controller().IsInvalid());
}

TEST_F(TextEditing, TypingIntoFullTextChangesNothing) {
    UIText& text = AddFocused(u"abcd");
    text.AddInputFilter(&Make<LengthFilter>(4));
    text.SetSelectText(1, 1);
    // The text already has as many units as the filter allows. A typed letter is refused as a
    // whole, instead of being inserted and pushing the "d" out at the end, and the cursor does not
    // move.
    Type(u"X");
    EXPECT_EQ(text.GetText(), u"abcd");
    EXPECT_EQ(SelectionOf(text), Ends(1, 1));
}

TEST_F(TextEditing, SingleLineKeepsLineBreaksButShowsSpaces) {
    UIText& text = AddFocused(u"AB");
    text.SetSelectText(1, 1);
    text.Insert(u"one\r\ntwo\n", UIText::AT_CURSOR);
    // The text keeps its line breaks, but shows spaces and invisible characters in their place.
    EXPECT_EQ(text.GetText(), u"Aone\r\ntwo\nB");
    // A "\r\n" becomes an invisible character and a space, and a lone "\n" becomes a space. Each
    // unit is replaced by exactly one unit, so both strings have the same length, and an offset
    // means the same place in the stored and in the shown text.
    EXPECT_EQ(text.GetDisplayText(), u"Aone\uFEFF two B");
}

TEST_F(TextEditing, RefusedInputDoesNotDeleteSelection) {
    UIText& text = AddFocused(u"123");
    text.AddInputFilter(&Make<CharInputFilter>(u"[0-9]"));
    text.SelectAllText();
    // The filter leaves nothing of the "A". If the selection were deleted before the filter is
    // asked, the text would be empty now. That the "4" then replaces everything shows that "123"
    // is still selected.
    Type(u"A");
    EXPECT_EQ(text.GetText(), u"123");
    Type(u"4");
    EXPECT_EQ(text.GetText(), u"4");
}

// Cursor, taps and geometry. ---------------------------------------------------------------------

TEST_F(TextEditing, TapPlacesBlinkingCursor) {
    // The cursor gets a colour that nothing else in the window has, so the pixels of that colour
    // are exactly the cursor.
    ShapeElement& bar = Make<ShapeElement>();
    bar.SetColor(Rgb(SK_ColorRED));
    CountingText& text = AddField<CountingText>(RepeatA(6), {20, 30, 150, 40});
    // The padding is 10 on the left, and 5 above and below. In the height of 40, the line is
    // centred between 35 and 65, so it begins at 35 + (30 - 20) / 2 = 40.
    text.SetPadding(10, 5, 0, 5);
    text.SetTextCursorElement(&bar);
    int keyboards = 0;
    Window().SetStartInputMethodCallback([&] { ++keyboards; });
    Draw();

    // The text begins at 20 + 10, so letter 3 begins at 60.
    touch_.Tap({61, 50});
    EXPECT_EQ(SelectionOf(text), Ends(3, 3));
    EXPECT_EQ(keyboards, 1);
    // The cursor is 2 vp wide, which are 6 pixels, and sticks out of its line by half of that. The
    // line is 20 pixels high and begins at 40.
    const RectT<int> cursor(57, 37, 6, 26);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), cursor);

    // Blinking does not measure the text again.
    const int measured = text.measured;
    // Half a blink: the cursor is hidden for this time, and shown again after the same time.
    Tick(500ms);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), RectT<int>());
    Tick(500ms);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), cursor);
    EXPECT_EQ(text.measured, measured);

    // A cursor that moves while the blinking hides it shows at once.
    Tick(500ms);
    // The third half blink has hidden the cursor. The key moves it from offset 3 to 4, so its left
    // side goes from 57 to 67, and it must not wait for the next blink to appear.
    Press(KeyCode::DPAD_RIGHT);
    EXPECT_EQ(GetInkBounds(SK_ColorRED).x, 67);  // one letter further
}

TEST_F(TextEditing, CursorBlinksAgainWhenScrolledIntoView) {
    UIText& text = AddFocused(RepeatA(40));
    text.SetSelectText(0, 0);
    // The text is 400 pixels wide and the field 100. With a scroll position of 100, the cursor at
    // x = 0 lies to the left of what is shown.
    text.ScrollTo(100, 0);
    Draw();
    // The cursor is out of view, at the start of the text.
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);

    text.ScrollTo(0, 0);
    Draw();
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1);
    // The cursor must not merely reappear. Blinking stopped while it was out of view, so it has to
    // start again, which shows when the cursor vanishes after half a blink.
    Tick(500ms);  // half a blink
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);
}

TEST_F(TextEditing, CursorShowsInFieldFocusedBeforeFirstLayout) {
    for (const auto alignment :
         {UIText::ALIGN_LEFT, UIText::ALIGN_HORIZONTAL_CENTER, UIText::ALIGN_RIGHT}) {
        for (const RectT<int>& frame : {LINE, RectT<int>(30, 40, 100, 60)}) {
            UIText& text = AddText(RepeatA(3), frame);
            text.SetTextAlignment(alignment);
            text.SetEditable(true);
            // The text gets the focus before it has been laid out, so there are no positions yet
            // at which a cursor could be placed. The Draw that follows has to do it, for each
            // alignment and also for a field that is not at the corner of the window.
            text.RequestFocus();
            Draw();
            EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1) << alignment << " " << frame.x;
        }
    }
}

TEST_F(TextEditing, CursorShowsAgainWhenTextGetsShorter) {
    UIText& text = AddFocused(u"", {0, 0, 100, 60}, MULTIPLE_LINES);
    text.SetTextAlignment(UIText::ALIGN_BOTTOM);
    // The text can't scroll to its cursor now. Six lines take 120 pixels, of which 60 fit. Since
    // the text is aligned to the bottom, the first line, which has the cursor, lies above the
    // visible part.
    text.SetScrollable(false);
    text.SetText(u"A\nA\nA\nA\nA\nA");
    text.SetSelectText(0, 0);
    Draw();
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);  // only the last lines fit

    // With one line, the cursor is inside the field again. The new text alone has to bring it
    // back, since neither the focus nor the selection is set again.
    text.SetText(u"A");
    Draw();
    EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1);
}

TEST_F(TextEditing, CursorReturnsWhenAllowedAgain) {
    UIText& text = AddFocused(RepeatA(3));
    // Pairs of a step that hides the cursor and one that shows it. They run one after another on
    // the same text, so each second step must restore the state completely for the next pair. In
    // the last pair a selection hides the cursor, and collapsing it brings the cursor back.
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
    // Draws first, so that a layout or an animation that is still pending has its chance to show
    // the cursor by mistake before its opacity is read.
    const auto isCursorVisible = [&] {
        Draw();
        return text.GetCursorLayer()->GetAlpha() == 1;
    };
    const auto focusWindow = [&] { text.OnWindowFocusChanged(true); };
    // The focus has to go to another text first, because a request by a text that already has it
    // would change nothing.
    const auto focusTextAgain = [&] {
        EXPECT_TRUE(other.RequestFocus());
        EXPECT_TRUE(text.RequestFocus());
    };
    for (const auto& showCursor :
         std::initializer_list<std::function<void()>>{focusWindow, focusTextAgain}) {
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

TEST_F(TextEditing, TapBehindConvertedTextMovesCursorToEnd) {
    UIText& text = AddFocused(u"stra\u00DFe", {0, 0, 150, 20});  // 6 letters, but 7 in capitals
    text.SetTextConversion(UIText::ConversionType::UPPER_CASE);
    Draw();
    touch_.Tap({140, 10});
    EXPECT_EQ(SelectionOf(text), Ends(6, 6));

    // A long press that is moved behind the text selects up to its end.
    LongPress(text, {5, 10});
    touch_.Move({140, 10});
    touch_.Up();
    EXPECT_EQ(SelectionOf(text), Ends(0, 6));
}

TEST_F(TextEditing, BoundingRectIncludesAdditivePadding) {
    struct Boxed : UIText {
        using UIText::UIText;
        // A subclass can add space beside the ordinary padding. Here the letters begin at 30 + 5 =
        // 35, and GetBoundingRect must count both parts.
        int GetAdditivePaddingLeft() const override { return 30; }
    };
    Boxed& text = AddText<Boxed>(RepeatA(3), {0, 0, 150, 20});
    text.SetPadding(5, 0, 0, 0);
    // Measured from the drawn pixels, so the expected value does not depend on the code that
    // computes the bounds. The text lies at the left side of the window, so its own coordinates
    // and those of the window agree.
    const RectT<int> ink = GetInkBounds();
    Rect bounds;
    text.GetBoundingRect(/*line=*/0, bounds);
    EXPECT_EQ(bounds.x, ink.x);
}

TEST_F(TextEditing, AutoSelectLetsFirstTapSelectAll) {
    UIText& text = AddField(RepeatA(18), {0, 0, 200, 20});
    text.SetAutoSelectEnabled(true);
    // The field does not have the focus yet. This tap gives it the focus, and automatic selection
    // selects all 18 letters instead of placing the cursor at letter 2.
    touch_.Tap({21, 10});
    EXPECT_EQ(SelectionOf(text), Ends(0, 18));
    Draw();

    // Letter 9 begins at 90. Now the tap only moves the cursor.
    touch_.Tap({91, 5});
    EXPECT_EQ(SelectionOf(text), Ends(9, 9));
}

TEST_F(TextEditing, OffsetsAndPointsMapBothWays) {
    const struct {
        std::u16string source;
        bool multiple;
        // A text that runs from right to left begins at the right side, so it scrolls with
        // negative numbers. The content is 120 - 15 - 5 = 100 pixels wide, which is ten letters.
        Vector2<int> scroll;
    } cases[] = {
        {RepeatA(30), false, {70, 0}},
        {std::u16string(30, u'\u05D0'), false, {-70, 0}},
        {RepeatA(60), true, {0, 20}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        UIText& text = AddText(test.source, {20, 30, 120, 60});
        text.SetMultipleLine(test.multiple, /*updateConversion=*/true);
        text.SetPadding(15, 10, 5, 10);
        text.SetScrollable(true);
        Draw();
        text.ScrollTo(test.scroll.x, test.scroll.y);
        // A scroll position beyond the range would be limited. The assertion makes sure that the
        // text is really scrolled as the case says, since the later checks would otherwise test
        // another situation.
        ASSERT_EQ(Vector2<int>(text.GetScrollX(), text.GetScrollY()), test.scroll);

        // Offset 12 is in view. If there are several lines, of ten letters each, it is in line 1.
        // The text lies at (20, 30), and its coordinates begin there.
        const Vector2<int> point =
            text.GetAbsoluteCursorCoordsByPosition(12) - Vector2<int>(20, 30);
        // The point is the upper end of the cursor, on the border of its line. Five pixels further
        // down it is clearly inside that line.
        const Vector2<float> local(point.x, point.y + 5);
        // A rectangle without width, but as high as a line: the cursor fits completely between the
        // paddings. In the first case its x is 15 + 120 - 70 = 65.
        EXPECT_TRUE(text.GetContentRect().Contains({point.x, point.y, 0, 20}));
        EXPECT_EQ(text.GetOffsetByCoordinates(local.x, local.y), 12u);
        EXPECT_TRUE(text.IsClickOnText(local));
        EXPECT_EQ(text.GetLineAtMotionY(local.y), test.multiple ? 1u : 0u);
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(12));
        EXPECT_TRUE(text.IsTargetCursorOffsetOutOfRange(text.Length()));
        // The end of the text is out of view in each case. FindNearestCursor turns it into an
        // offset that can be seen.
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(text.FindNearestCursor(text.Length())));
    }
}

TEST_F(TextEditing, SelectionRectangleSurroundsTheHighlight) {
    UIText& text = AddFocused(RepeatA(25), {20, 30, 110, 70}, MULTIPLE_LINES);
    text.SetPadding(10, 10, 0, 0);
    // A line has room for ten letters. The first line begins at (30, 40).
    text.SetSelectText(5, 2, Rgb(SK_ColorGREEN));
    Draw();
    Controller().HandleEnded();  // hides the bubbles, which lie over the highlight
    const RectT<int> highlight = GetInkBounds(SK_ColorGREEN);
    RectT<int> rect;
    text.GetSelectionRect(rect);
    EXPECT_EQ(rect, RectT<int>(50, 40, 30, 20));
    EXPECT_EQ(rect, highlight);

    // This selection covers a part of two lines, so the rectangle is as wide as both together.
    text.SetSelectText(12, 22);
    text.GetSelectionRect(rect);
    EXPECT_EQ(rect, RectT<int>(30, 60, 100, 40));
}

TEST_F(TextEditing, SelectionColorChangesAtOnce) {
    UIText& text = AddFocused(RepeatA(6));
    EXPECT_FALSE(text.HasOverlaps());
    text.SetSelectText(1, 4, Rgb(SK_ColorGREEN));
    EXPECT_TRUE(text.HasOverlaps());  // the letters lie over the highlight
    const RectT<int> highlight = GetInkBounds(SK_ColorGREEN);
    ASSERT_GT(highlight.width, 0);

    // The selection is not set again. The highlight must take the new colour by itself, and keep
    // its size and place.
    text.SetSelectionColor(Rgb(SK_ColorRED));
    EXPECT_EQ(GetInkBounds(SK_ColorRED), highlight);

    // The selection ends with the focus, so the highlight disappears, and with it the reason for
    // overlapping drawing.
    text.ClearFocus();
    EXPECT_EQ(GetInkBounds(SK_ColorRED), RectT<int>());
    EXPECT_FALSE(text.HasOverlaps());
}

TEST_F(TextEditing, LinksAndTouchStylesRespondInScrolledText) {
    ClickRichStyle& link = Make<ClickRichStyle>();
    TouchRichStyle& spot = Make<TouchRichStyle>();
    RichText& rich = Make<RichText>(RepeatA(30));
    // Both styles lie on the same letters. The end is exclusive, so 11 to 13 are two letters.
    rich.SetRichStyle(&link, 11, 13);
    rich.SetRichStyle(&spot, 11, 13);
    int clicks = 0;
    int touches = 0;
    link.SetOnClickCallback([&](auto) { ++clicks; });
    spot.SetOnTouchCallback([&](auto, auto&) {
        ++touches;
        // The touch style does not claim the touch. The link on the same letters can therefore
        // still react to the tap, and the test expects both to be called.
        return false;
    });
    UIText& text = AddText(u"", {10, 0, 150, 20});
    text.SetRichText(&rich);
    text.SetPadding(30, 0, 0, 0);
    text.SetScrollable(true);
    Draw();
    text.ScrollTo(100, 0);

    // The link lies on letters 11 and 12. Scrolled by 100, they are between 50 and 70.
    touch_.Tap({130, 10});
    EXPECT_EQ(text.GetScrollX(), 100) << "the drag that lost to the tap does nothing";
    EXPECT_EQ(clicks + touches, 0);

    touch_.Tap({60, 10});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(touches, 2);  // the finger goes down and up
}

TEST_F(TextEditing, RowIsClickableAgainWhenTextLosesLink) {
    ClickRichStyle& link = Make<ClickRichStyle>();
    std::string opened;
    link.SetOnClickCallback([&](auto) { opened = "link"; });
    RichText& linked = Make<RichText>(RepeatA(9));
    linked.SetRichStyle(&link, 0, 9);
    RichText& plain = Make<RichText>(RepeatA(9));
    // The row surrounds the text and has a click callback of its own. The text fills it
    // completely, so a tap reaches the row only if the text lets it through.
    auto& row = Add<UIComponentContainer>(root_, {0, 0, 200, 20});
    row.SetOnClickCallback([&](UIComponent*) { opened = "row"; });
    UIText& text = Make<UIText>();
    Place(row, text, {0, 0, 200, 20});
    const std::function<void()> removeLink[] = {
        [&] { text.SetText(u"AAA"); },
        [&] { text.SetRichText(&plain); },
    };
    for (const auto& remove : removeLink) {
        for (const bool isClickable : {false, true}) {
            // Set anew in each round, because the link makes the text react to taps by itself.
            // When the link goes, the text must return to what was set here, and not stay
            // clickable or lose a setting of the application.
            text.SetClickable(isClickable);
            text.SetRichText(&linked);
            Draw();
            touch_.Tap({10, 10});
            // Reads what was opened and empties it in one step, so the next tap starts from
            // nothing. An empty string then means that nobody reacted.
            EXPECT_EQ(std::exchange(opened, {}), "link");

            remove();
            Draw();
            touch_.Tap({10, 10});
            // A text that is clickable without links keeps the tap from the row.
            EXPECT_EQ(std::exchange(opened, {}), isClickable ? "" : "row");
        }
    }
}

TEST_F(TextEditing, TapsAndKeysStayOnTheirWrappedLine) {
    const std::u16string source = RepeatA(4) + u" " + RepeatA(8);
    UIText& field = AddFocused(source, {0, 0, 100, 40}, MULTIPLE_LINES);
    // The first line breaks at the space, which is offset 4. The second line begins at offset 5.
    touch_.Tap({80, 10});
    EXPECT_EQ(SelectionOf(field), Ends(4, 4));
    Press(KeyCode::MOVE_HOME);
    Press(KeyCode::MOVE_END);
    EXPECT_EQ(SelectionOf(field), Ends(4, 4));
    // The cursor keeps its column: column 4 of the second line is offset 5 + 4 = 9. Going back up
    // with Shift leaves the start of the selection at 9 and moves its end to 4.
    Press(KeyCode::DPAD_DOWN);
    EXPECT_EQ(SelectionOf(field), Ends(9, 9));
    Press(KeyCode::DPAD_UP, SHIFT);
    EXPECT_EQ(SelectionOf(field), Ends(9, 4));
}

TEST_F(TextEditing, TapBehindLineMissesLinkOnNextLine) {
    const std::u16string source = RepeatA(4) + u" " + RepeatA(8);
    ClickRichStyle& link = Make<ClickRichStyle>();
    RichText& rich = Make<RichText>(source);
    rich.SetRichStyle(&link, 5, 13);
    int clicks = 0;
    link.SetOnClickCallback([&](auto) { ++clicks; });
    UIText& label = AddText(u"", {0, 100, 100, 40});
    label.SetMultipleLine(true, /*updateConversion=*/true);
    label.SetRichText(&rich);
    Draw();
    // Behind the first line, and then on the link, which fills the second line.
    touch_.Tap({70, 110});
    EXPECT_EQ(clicks, 0);
    touch_.Tap({70, 130});
    EXPECT_EQ(clicks, 1);
}

TEST_F(TextEditing, TapFindsLetterInScaledOrRotatedText) {
    // Letter 7 begins at 90. The text is scaled and rotated about its centre, which is (95, 30),
    // and its group is scaled about (0, 0).
    const struct {
        float scale, rotation, groupScale;
        // Worked out from the start of letter 7, which is 5 pixels to the left of the centre.
        // Scaled by 2 it is at 95 - 10 = 85. Turned by 90 degrees it is at (95, 25), and by 180
        // degrees at (100, 30), where the letters run to the left. In a group scaled by 2, all
        // coordinates double.
        TouchPlayer::Point besideLetter7;  // just to the right of where letter 7 begins
    } cases[] = {{1, 0, 1, {92, 30}},
                 {2, 0, 1, {89, 30}},
                 {1, 90, 1, {95, 27}},
                 {1, 180, 1, {98, 30}},
                 {1, 0, 2, {184, 60}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        UIComponentContainer& group = Add<UIComponentContainer>(root_, {0, 0, 200, 200});
        group.SetPivotX(0);
        group.SetPivotY(0);
        group.SetScaleX(c.groupScale);
        group.SetScaleY(c.groupScale);
        UIText& text = AddField(RepeatA(12), {20, 20, 150, 20});
        // AddField puts the text into the root. It is moved into the group, so that the scale of
        // its parent has to be undone as well when a touch is mapped to a letter.
        root_.RemoveComponent(&text);
        group.AddComponent(&text);
        // The pivot is the centre of the text, which is 150 by 20 pixels. Scale and rotation leave
        // that point where it is.
        text.SetPivotX(75);
        text.SetPivotY(10);
        text.SetScaleX(c.scale);
        text.SetScaleY(c.scale);
        text.SetRotation(c.rotation);
        Draw();
        Draw();
        touch_.Tap(c.besideLetter7);
        EXPECT_EQ(SelectionOf(text), Ends(7, 7));

        // A long press finds the selection there too. It is dropped where it was, so it stays.
        text.SetSelectText(5, 9);
        Draw();
        // Letter 7 is inside the selection from 5 to 9, so the long press picks up the selected
        // text. If the point were mapped wrongly, it could miss the selection and select another
        // part, or all of the text.
        LongPress(text, c.besideLetter7);
        touch_.Up();
        EXPECT_EQ(SelectionOf(text), Ends(5, 9));
        root_.RemoveComponent(&group);
    }
}

// Drags. -----------------------------------------------------------------------------------------

TEST_F(TextEditing, DragScrollsFieldAndKeepsCursorInView) {
    UIText& text = AddFocused(RepeatA(100), {0, 0, 100, 60}, MULTIPLE_LINES);
    // The text is at its top, and can't scroll sideways.
    EXPECT_FALSE(text.ShouldAcceptCurrentGesture(DragDirection::DOWN));
    EXPECT_FALSE(text.ShouldAcceptCurrentGesture(DragDirection::LEFT));
    // A hundred letters are ten lines, which is 200 pixels, so the field of 60 pixels can scroll
    // by up to 140.
    Drag({50, 55}, {0, -10}, 10);
    touch_.Up();
    const int scrolled = text.GetScrollY();
    EXPECT_GT(scrolled, 40);
    // The cursor was at offset 0, which has been scrolled out of view. It must move along, to an
    // offset that can be seen.
    EXPECT_GT(text.GetSelectionStart(), 0);
    EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(text.GetCursorPosition()));
    Tick();
    Tick();
    EXPECT_NEAR(text.GetScrollY(), scrolled, 20) << "an editable text is not flung";
}

TEST_F(TextEditing, FlingScrollsInReadingDirection) {
    for (const int sign : {1, -1}) {  // -1 for a text that runs right to left
        SCOPED_TRACE(sign);
        UIText& text = AddText(std::u16string(200, sign > 0 ? u'A' : u'\u05D0'), {0, 0, 200, 20});
        text.SetScrollable(true);
        Draw();
        // The finger runs against the reading direction: from 190 to 10 for a text from left to
        // right, and from 10 to 190 for the other. Either way it shows later parts of the text.
        Drag({100 + 90.0f * sign, 10}, {-30.0f * sign, 0}, 6);
        touch_.Up();
        // The scroll position is negative for a text from right to left. Multiplied by the sign,
        // both cases can be compared in the same way.
        const int released = text.GetScrollX() * sign;
        EXPECT_GT(released, 0);
        for (int frame = 0; frame < 10; ++frame) {
            Tick();
        }
        // The text goes on moving after the finger has left. This label is not editable. An
        // editable field stops at once, as DragScrollsFieldAndKeepsCursorInView checks.
        EXPECT_GT(text.GetScrollX() * sign, released + 20);
    }
}

TEST_F(TextEditing, ScrollPositionStaysUntilTextChanges) {
    for (const bool editable : {false, true}) {
        SCOPED_TRACE(editable);
        UIText& text = AddText(RepeatA(200), {0, 0, 100, 60});
        text.SetMultipleLine(true, /*updateConversion=*/true);
        text.SetScrollable(true);
        text.SetTextSelectable(true);
        if (editable) {
            text.SetEditable(true);
        }
        Draw();
        // Not a multiple of the line height of 20, so the first visible line is cut off. Code that
        // aligns the text to whole lines would change this number.
        text.ScrollTo(0, 49);

        // A layout keeps the scroll position.
        text.RequestLayout();
        Draw();
        EXPECT_EQ(text.GetScrollY(), 49);

        // The end of a drag keeps the position too, although a line is cut off.
        Drag({50, 55}, {0, -9}, 5);
        HoldStill({50, 10});
        const int held = text.GetScrollY();
        // A remainder of 5 means that the upper line has lost 5 pixels. Without a cut line, the
        // check after the release would pass even if the text moved to the nearest line.
        ASSERT_EQ(held % 20, 5) << "the finger lies on a line that is cut off";
        touch_.Up();
        EXPECT_EQ(text.GetScrollY(), held);
        // Enough frames for a movement after the release to come to rest. It may only go further
        // in the direction of the drag, never back.
        for (int frame = 0; frame < 100; ++frame) {
            Tick();
        }
        const int scrolled = text.GetScrollY();
        EXPECT_GE(scrolled, held);

        // A move of the component keeps the scroll position.
        text.SetPosition({0, 20});
        text.RequestLayout();
        Draw();
        EXPECT_EQ(text.GetScrollY(), scrolled);

        // A new text begins at its top.
        text.SetText(RepeatA(199));
        Draw();
        EXPECT_EQ(text.GetScrollY(), 0);
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, UnchangedSettingsDoNotScrollToCursor) {
    UIText& text = AddFocused(RepeatA(200), {0, 0, 100, 60}, MULTIPLE_LINES);
    text.SetSelectText(0, 0);
    Draw();
    // Passes the value that the text already has. Nothing changes, so there is no reason to bring
    // the cursor into view, although it is at the top and the user has scrolled away from it.
    const auto setSameHint = [&] { text.SetHint(text.GetHint()); };
    const auto setSameLines = [&] { text.SetMultipleLine(true, /*updateConversion=*/true); };
    for (const auto& setAgain :
         std::initializer_list<std::function<void()>>{setSameHint, setSameLines}) {
        text.ScrollTo(0, 100);
        Draw();
        setAgain();
        Draw();
        EXPECT_EQ(text.GetScrollY(), 100);
    }
}

TEST_F(TextEditing, CursorHiddenDuringScrollReappearsAtItsOffset) {
    UIText& text = AddFocused(RepeatA(40), {0, 0, 100, 60}, MULTIPLE_LINES);
    text.SetSelectText(15, 15);
    const int y = text.GetCursorLayer()->GetY();
    // The scroll happens while the cursor is hidden, so no position is updated for a visible
    // cursor. When it is shown again, its place must be computed from the current scroll position,
    // and not taken from before. No frame is drawn in between.
    text.SetCursorVisible(false);
    text.ScrollTo(0, 10);
    text.SetCursorVisible(true);
    EXPECT_EQ(text.GetCursorLayer()->GetY(), y - 10);
}

TEST_F(TextEditing, TouchThatGivesFocusDoesNotScroll) {
    std::u16string lines = RepeatA(4);
    for (int line = 1; line < 20; ++line) {
        lines += u"\nAAAA";
    }
    for (const bool editable : {false, true}) {
        SCOPED_TRACE(editable);
        UIText& text = AddText(lines, {0, 0, 100, 60});
        text.SetMultipleLine(true, /*updateConversion=*/true);
        if (editable) {
            text.SetEditable(true);
        } else {
            text.SetTextSelectable(true);
        }
        Draw();
        // The text has 20 lines, 400 pixels in all, and the view shows three of them. Position 200
        // is in the middle, so an unwanted scroll could be noticed in both directions.
        text.ScrollTo(0, 200);
        Draw();

        // Line n begins at offset 5 * n.
        LongPress(text, {15, 30});
        touch_.Up();
        EXPECT_EQ(SelectionOf(text), Ends(55, 59));  // line 11, at (200 + 30) / 20

        text.ScrollTo(0, 100);
        text.ClearFocus();
        Draw();
        EXPECT_EQ(text.GetScrollY(), 100);

        touch_.Tap({21, 30});
        Draw();
        EXPECT_EQ(text.GetScrollY(), 100);
        // Line 6, at (100 + 30) / 20. In a label, a tap does not move the cursor.
        EXPECT_EQ(text.GetSelectionStart(), editable ? 32 : 59);
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, SelectionStaysInViewWhenFieldShrinks) {
    UIText& text = AddFocused(RepeatA(60), {0, 0, 100, 120}, MULTIPLE_LINES);
    // Both ends lie in the last of the six lines. The full height of 120 shows all of them, so
    // nothing is scrolled until the field shrinks to two lines.
    for (const int start : {58, 52}) {  // a cursor, and a selection
        text.SetHeight(120);
        text.SetSelectText(start, 58);
        Draw();
        ASSERT_EQ(text.GetScrollY(), 0);
        text.SetHeight(40);
        Draw();
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(58));
    }
}

TEST_F(TextEditing, SlowDragMovesTextAsFarAsFinger) {
    UIText& label = AddText(RepeatA(400), {0, 0, 100, 100});
    label.SetMultipleLine(true, /*updateConversion=*/true);
    label.SetScrollable(true);
    Draw();
    label.ScrollTo(0, 200);
    // Each move is less than a pixel. The fractions have to be kept and added up: 50 moves of 0.4
    // are 20 pixels. If each move were rounded by itself, the text would stand still.
    for (const float step : {0.4f, -0.4f}) {
        const float sign = step > 0 ? 1 : -1;
        // The finger is at y = 60 when it is to move down, and at 40 when it is to move up. The
        // drag that leads there covers 40 pixels in the same direction.
        TouchPlayer::Point finger(50, 50 + 10 * sign);
        // Starts the drag first, so that the distance before its recognition does not count.
        Drag(finger - TouchPlayer::Point(0, 40 * sign), {0, 5 * sign}, 8);
        // Lets the text catch up before the position is taken as the starting point, so that a
        // rest of the first drag is not counted with the slow one.
        HoldStill(finger);
        const int start = label.GetScrollY();
        for (int i = 0; i < 50; ++i) {
            Advance(FRAME);
            touch_.Move(finger += {0, step});
        }
        EXPECT_NEAR(start - label.GetScrollY(), 50 * step, 1);
        touch_.Up();
        // Waits until nothing moves any more. A movement left over from this round would disturb
        // the next one.
        RunUntilIdle();
    }
}

TEST_F(TextEditing, SelectingDragDoesNotFling) {
    UIText& label = AddText(RepeatA(400), {0, 0, 100, 100});
    label.SetMultipleLine(true, /*updateConversion=*/true);
    label.SetTextSelectable(true);
    Draw();
    label.ScrollTo(0, 100);
    // After the long press, moves extend the selection. They do not drag the text, although they
    // are as fast as a drag that would end in a fling.
    LongPress(label, {50, 90});
    TouchPlayer::Point finger(50, 90);
    for (int i = 0; i < 6; ++i) {
        Advance(FRAME);
        touch_.Move(finger += {0, -10});
    }
    const int scrolled = label.GetScrollY();
    // The release comes right after quick moves. Whatever position was reached has to stay, since
    // the speed belongs to the selection and not to scrolling.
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
    // Leaves 100 pixels to the end. The fast drag covers a part of this way, and the fling has to
    // do the rest.
    label.ScrollTo(0, end - 100);
    Drag({50, 95}, {0, -30}, 3);
    touch_.Up();
    // Tick must report that there is still something to do. If the fling stopped too early, the
    // assertion would end the test instead of letting the loop run forever.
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
    Drag({180, 110}, {0, 10}, 6);  // downwards, but a single line only scrolls sideways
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
    // After a drag, the cursor is where the finger left the field. The offset is computed
    // afterwards, with the scroll position that the drag has produced.
    EXPECT_EQ(text.GetCursorPosition(), text.GetOffsetByCoordinates(40, 10));
}

TEST_F(TextEditing, HintReturnsToStartAfterDrag) {
    for (const char16_t letter : {u'A', u'\u05D0'}) {
        UIText& text = AddField(u"");
        text.SetHint(std::u16string(30, letter));
        // The first round begins without the focus and the drag gives it to the field. In the
        // second round the field has it already. The hint must behave alike.
        for (const bool focused : {false, true}) {
            Draw();
            const float step = letter == u'A' ? -10 : 10;
            // The finger passes the middle of the field: from 90 to 10 for a hint from left to
            // right, and from 10 to 90 for the other.
            Drag({50 - 4 * step, 10}, {step, 0}, 8);
            // The hint is 300 pixels wide and can be looked at by dragging. Only the release takes
            // it back to its start, where the cursor of the empty field is.
            EXPECT_NE(text.GetScrollX(), 0);
            touch_.Up();
            EXPECT_EQ(text.GetScrollX(), 0) << focused;
            EXPECT_TRUE(text.IsFocused());
        }
        root_.RemoveComponent(&text);
    }
}

// Long presses. ----------------------------------------------------------------------------------

TEST_F(TextEditing, WordsEndAtSpacesAndLineFeeds) {
    // At the space behind a word, that word is selected. Where there is no word, the space before
    // `index` is selected.
    const struct {
        // The comma in the last case does not end a word, so "a,b" is selected as a whole. The
        // line feed does end one, so the "x" before it is left out.
        std::u16string source;
        uint32_t index;
        // An empty range means that only the cursor is placed. For " a" at 0 there is nothing
        // before the index, and for "a\\n" at 2 the index is on the empty last line, where the
        // line feed must not be selected.
        Ends word;
    } cases[] = {
        {u"hello world", 2, {0, 5}}, {u"hello world", 5, {0, 5}}, {u"hello world", 8, {6, 11}},
        {u"a  b", 2, {1, 2}},        {u" a", 0, {0, 0}},          {u"a\n", 2, {2, 2}},
        {u"x\na,b", 3, {2, 5}},
    };
    for (const auto& test : cases) {
        UIText& text = MakeText(test.source);
        text.FindWordByIndex(test.index);
        EXPECT_EQ(SelectionOf(text), test.word) << &test - cases;
    }
}

TEST_F(TextEditing, LongPressSelectsWordAndMovingExtendsSelection) {
    UIText& label = AddText(u"AAAA\nAAAA\nAAAA");
    label.SetMultipleLine(true, /*updateConversion=*/true);
    label.SetTextSelectable(true);
    Draw();
    // Line n begins at offset 5 * n.
    LongPress(label, {15, 30});
    EXPECT_TRUE(label.IsFocused());
    EXPECT_EQ(SelectionOf(label), Ends(5, 9));
    touch_.Move({20, 50});
    EXPECT_EQ(SelectionOf(label), Ends(5, 12));
    // Now the finger is before the word, at offset 1. The end returns from 12 to 9, the end of the
    // word, so the word of the long press stays selected whichever way the finger goes.
    touch_.Move({10, 10});
    touch_.Up();
    EXPECT_EQ(SelectionOf(label), Ends(1, 9));
}

TEST_F(TextEditing, UnselectableLabelLosesSelection) {
    UIText& label = AddText(RepeatA(4));
    label.SetTextSelectable(true);
    Draw();
    label.RequestFocus();
    label.SelectAllText();
    ASSERT_TRUE(label.IsTextSelected());

    // What the label was given by being selectable goes again: the selection, and the ability to
    // take the focus. Otherwise a highlight would remain that the user has no way to end.
    label.SetTextSelectable(false);

    EXPECT_FALSE(label.IsTextSelected());
    EXPECT_FALSE(label.IsFocusable());
}

TEST_F(TextEditing, LongPressOnlyFocusesPlainLabel) {
    UIText& label = AddText(RepeatA(4));
    // This label reacts to a long press and can take the focus, but it is neither selectable nor
    // editable. The long press must give it the focus and nothing more, even if the finger then
    // moves over its letters.
    label.SetLongClickable(true);
    label.SetFocusable(UIComponent::FOCUSABLE);
    label.SetFocusableInTouchMode(true);
    Draw();
    LongPress(label, {5, 5});
    EXPECT_TRUE(label.IsFocused());
    touch_.Move({35, 5});
    touch_.Up();
    label.SetEditable(false);  // must not create a cursor
    EXPECT_FALSE(label.IsTextSelected());
    EXPECT_EQ(label.GetCursorLayer(), nullptr);
}

TEST_F(TextEditing, LongPressBesideTextMovesCursorToEnd) {
    UIText& text = AddFocused(u"AA AA");
    // The text ends at 50, and the press is at 90. No word lies there, so nothing is selected and
    // the cursor goes to the end.
    LongPress(text, {90, 10});
    touch_.Up();
    EXPECT_EQ(SelectionOf(text), Ends(5, 5));
}

TEST_F(TextEditing, LongPressInPasswordSelectsAll) {
    UIText& text = AddFocused(u"AA AA");
    text.SetTextInputType(UIText::INPUT_CLASS_PASSWORD);
    Draw();
    // In an ordinary text, the same press would select the first word, from 0 to 2. In a password
    // the place of the space stays hidden, because everything is selected.
    LongPress(text, {5, 10});
    EXPECT_EQ(SelectionOf(text), Ends(0, 5));
}

TEST_F(TextEditing, LongPressBesideTextShowsKeyboard) {
    int keyboards = 0;
    Window().SetStartInputMethodCallback([&] { ++keyboards; });
    // An empty field, one with a single line, and one with more lines than its 60 pixels can show.
    // In each of them, the point at x = 90 has no letter.
    for (const std::u16string source : {u"", u"AA", u"AA\n\n\n\n\n\n\n\n\nAA"}) {
        UIText& text = AddField(source, {0, 0, 100, 60}, MULTIPLE_LINES);
        LongPress(text, {90, 10});
        touch_.Up();
        // The keyboard is asked for exactly once for each press. Exchanging the count also resets
        // it for the next field.
        EXPECT_EQ(std::exchange(keyboards, 0), 1);
        Type(u"B");
        // The typed letter comes last, so the press has moved the cursor to the end of the whole
        // text, even where the pressed line is not the last one.
        EXPECT_EQ(text.GetText(), source + u"B");
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, SelectableLabelTakesFocusWithoutWarning) {
    UIText& label = AddText(u"AA", LINE);
    label.SetTextSelectable(true);
    Draw();
    // Collects what is logged while the steps run: taking the focus, a tap, a selection and losing
    // the focus. These are the ordinary uses of a selectable label, so none of them deserves a
    // warning.
    const std::string log = CaptureLog([&] {
        label.RequestFocus();
        Draw();
        touch_.Tap({5, 5});
        label.SetSelectText(0, 1);
        Draw();
        label.ClearFocus();
    });
    EXPECT_THAT(log, testing::Not(testing::AnyOf(testing::HasSubstr("[WARN]"),
                                                 testing::HasSubstr("[ERROR]"))));
}

TEST_F(TextEditing, SelectionDraggedBeyondEdgeGrowsSlowly) {
    for (const bool lines : {false, true}) {  // by letters in a single line, or by lines of ten
        SCOPED_TRACE(lines);
        std::u16string source = RepeatA(500);
        if (lines) {
            // Puts a line feed behind every ten letters, so each line takes 11 units. The result
            // is divided by 11 below to count lines.
            for (size_t i = 10; i < source.size(); i += 11) {
                source[i] = u'\n';
            }
        }
        // The short word at the start is what the long press selects. Without it, the first word
        // would be so long that the selection would begin far beyond the visible part.
        UIText& text = AddField(u"AA " + source, {0, 0, 100, 60}, lines);
        LongPress(text, {15, 10});
        // Below the field for the lines, and to the right of it for the single line. The field
        // itself is 100 by 60 pixels.
        const TouchPlayer::Point beyond =
            lines ? TouchPlayer::Point{50, 150} : TouchPlayer::Point{190, 10};
        touch_.Move(beyond);
        HoldStill(beyond);
        const int start = SelectionOf(text).second;
        // The first move beyond the edge selects no more than about what can be seen. It must not
        // jump to the end of the text, where the finger would point if the text were not cut off.
        EXPECT_LE(start, lines ? 45 : 12);  // about what the field shows

        for (int frame = 0; frame < 60; ++frame) {  // a second
            Advance(FRAME);
            Draw();
            touch_.Move(beyond);
            touch_.Move(beyond);  // more moves must not make it grow faster
        }
        // In that second, the selection grows by some 10 lines of 11 units, or 25 letters.
        const int steps = (SelectionOf(text).second - start) / (lines ? 11 : 1);
        EXPECT_GT(steps, 5);
        EXPECT_LT(steps, 40);
        touch_.Up();
        root_.RemoveComponent(&text);
    }
}

// Dragging the selected text. --------------------------------------------------------------------

TEST_F(TextEditing, DraggedTextFollowsFingerDespiteRootLayout) {
    // The padding and the layout manager place the children of the root. The shadow of the dragged
    // text belongs to the root too, and must follow the finger instead of being put into the
    // column like the fields.
    root_.SetPadding(15, 10, 0, 0);
    root_.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
    UIText& source = AddFocused(RepeatA(8), {0, 0, 150, 20});
    UIText& target = AddField(RepeatA(9), {0, 0, 150, 20});
    Draw();
    source.SelectAllText();
    Draw();

    // Moves the selected text by 20 pixels to the right and 20 down. The root has a padding of 15
    // and 10.
    LongPress(source, {15 + 25, 20});
    touch_.Move({15 + 45, 40});
    Draw();
    Draw();
    ASSERT_NE(root_.GetDragShadow(), nullptr);
    // The selected text began at (15, 10), and the finger has moved by (20, 20). The two frames
    // drawn before give the layout a chance to move the shadow away.
    EXPECT_EQ(root_.GetDragShadow()->GetLocationOnScreen(), Vector2<int>(15 + 20, 10 + 20));
    EXPECT_EQ(target.GetLocationOnScreen(), Vector2<int>(15, 30));

    touch_.Up();  // over the target, although the frames of the bubbles are above it there
    EXPECT_EQ(target.GetText(), RepeatA(17));
    // The text was inserted at the left side of its shadow, 20 pixels into the target: at offset 2.
    EXPECT_EQ(SelectionOf(target), Ends(10, 10));
}

TEST_F(TextEditing, DraggedSelectionIsCopiedIntoAnotherField) {
    UIText& target = AddField(u"AA", {0, 150, 200, 20});
    UIText& source = AddFocused(RepeatA(20) + FACE + RepeatA(3), {0, 0, 200, 40}, MULTIPLE_LINES);
    // The selection has 20 + 2 + 3 = 25 units, since the emoji counts twice, and it covers two
    // lines.
    source.SelectAllText();
    Draw();
    // The finger moves 10 pixels to the right, and so does the shadow. Its left side decides where
    // the text is inserted: behind the first A.
    LongPress(source, {125, 10});
    touch_.Move({135, 160});
    ASSERT_NE(root_.GetDragShadow(), nullptr);
    EXPECT_EQ(root_.GetDragShadow()->GetLeft(), 10);
    touch_.Up();

    EXPECT_EQ(target.GetText(), u"A" + source.GetText() + u"A");
    // The text went in behind the first letter, so the cursor is at 1 + 25 = 26. An emoji counted
    // as one unit would give 25.
    EXPECT_EQ(SelectionOf(target), Ends(26, 26));  // behind the inserted text
    EXPECT_TRUE(target.IsFocused());
    // Dropping copies the text. The source keeps all of its units, and only its selection ends,
    // because the focus goes to the target.
    EXPECT_EQ(source.Length(), 25u);
    EXPECT_FALSE(source.IsTextSelected());
}

TEST_F(TextEditing, DroppedLinesAreJoinedInSingleLineField) {
    for (const bool multipleLine : {false, true}) {
        UIText& target = AddField(u"", {0, 150, 200, 40}, multipleLine);
        UIText& source = AddFocused(u"AAA\r\nA\n", {0, 0, 200, 40}, MULTIPLE_LINES);
        source.SelectAllText();
        Draw();
        LongPress(source, {15, 10});
        touch_.Move({15, 160});
        touch_.Up();
        // A single line takes the same text with its lines joined: the "\r\n" becomes one space,
        // and the line feed at the end is dropped. Unlike an insertion by the application, the
        // dropped text is changed itself and not only shown differently.
        const std::u16string expected = multipleLine ? source.GetText() : u"AAA A";
        EXPECT_EQ(target.GetText(), expected);
        root_.RemoveComponent(&source);
        root_.RemoveComponent(&target);
    }
}

TEST_F(TextEditing, DragListenerOfFieldPreventsDrop) {
    UIText& target = AddField(u"AA", {0, 150, 200, 20});
    UIText& source = AddFocused(RepeatA(3), {0, 0, 200, 20});
    const auto dropSourceOnTarget = [&] {
        // Each drop may have moved the focus to the target and ended the selection, so both are
        // restored before the next drag.
        source.RequestFocus();
        source.SelectAllText();
        Draw();
        LongPress(source, {15, 10});
        ASSERT_NE(root_.GetDragShadow(), nullptr);
        touch_.Move({15, 160});
        touch_.Up();
    };

    // A listener of the root does not prevent it.
    root_.SetOnDragEventCallback([](auto&&...) { return true; });
    dropSourceOnTarget();
    EXPECT_EQ(target.GetText(), RepeatA(2 + 3));

    // The same callback on the target itself means that the application handles the drop, so the
    // field must not insert anything on its own.
    target.SetOnDragEventCallback([](auto&&...) { return true; });
    dropSourceOnTarget();
    EXPECT_EQ(target.GetText(), RepeatA(2 + 3));  // as before
}

TEST_F(TextEditing, SelectionDroppedOnItselfChangesNothing) {
    UIText& text = AddFocused(RepeatA(30), {0, 0, 200, 20});
    // The selection runs backwards. After the drop it has the same extent, but its smaller offset
    // comes first.
    text.SetSelectText(30, 0);
    Draw();
    LongPress(text, {100, 10});
    ASSERT_NE(root_.GetDragShadow(), nullptr);
    // The finger goes up without having moved, so the text is dropped where it was picked up.
    // Inserting it there would double it.
    touch_.Up();
    EXPECT_EQ(text.GetText(), RepeatA(30));
    EXPECT_EQ(SelectionOf(text), Ends(0, 30));
}

TEST_F(TextEditing, TremblingFingerLeavesSelectedTextUnchanged) {
    const std::u16string source = u"AAA AAAAA AAA";
    // The long press is at 66. Each movement ends inside the letters 4 to 8, between 40 and 90.
    for (const bool label : {false, true}) {
        // One selection is just the word under the finger, and the other is the whole text of 13
        // units.
        for (const Ends& selected : {Ends(4, 9), Ends(0, 13)}) {
            // The movements end at x = 67, 42 and 89, so the last two come close to the edges of
            // the word without leaving it.
            for (const TouchPlayer::Point tremble : {TouchPlayer::Point{1, 0}, {-24, 3}, {23, 0}}) {
                SCOPED_TRACE(testing::Message() << label << selected.first << tremble.x);
                UIText& text = AddField(source, {0, 0, 200, 20});
                // AddField makes every text editable, and this takes it back for the label. A
                // label may let its text be dragged too, but it can't accept a drop.
                text.SetEditable(!label);
                text.RequestFocus();
                text.SetSelectText(selected.first, selected.second);
                Draw();
                LongPress(text, {66, 10});
                touch_.Move(TouchPlayer::Point{66, 10} + tremble);
                Draw();
                touch_.Up();
                Draw();
                EXPECT_EQ(text.GetText(), source);
                EXPECT_EQ(SelectionOf(text), selected);
                root_.RemoveComponent(&text);
            }
        }
    }
}

TEST_F(TextEditing, DraggedWordIsCopiedWithinItsText) {
    UIText& text = AddFocused(u"AA BBB AA", {0, 0, 200, 20});
    text.SetSelectText(3, 6);
    Draw();
    // Drags the word to the right, back to its place, and to the start of the text.
    LongPress(text, {45, 10});
    touch_.Move({101, 10});
    touch_.Move({45, 10});
    // The finger has moved by 1 - 45 = -44, so the left side of the word, which began at 30, is at
    // -14. That is before the text, and counts as its start.
    touch_.Move({1, 10});
    touch_.Up();
    // A copy of "BBB" is at the start, and the original is still in its place. The earlier moves
    // must leave nothing behind, since only the release inserts.
    EXPECT_EQ(text.GetText(), u"BBBAA BBB AA");
    EXPECT_EQ(SelectionOf(text), Ends(3, 3));
}

TEST_F(TextEditing, DraggingTextOutDoesNotScroll) {
    std::u16string longText;
    for (int line = 0; line < 50; ++line) {
        longText += u"AAA AAAA AAA\n";
    }
    // The second word of line 30, and the whole text. Each line has 13 units.
    constexpr int WORD = 30 * 13 + 4;
    for (const Ends& dragged : {Ends(WORD, WORD + 4), Ends(0, static_cast<int>(longText.size()))}) {
        SCOPED_TRACE(dragged.first);
        // The field is five and a half lines high.
        UIText& source = AddFocused(longText, {0, 0, 200, 110}, MULTIPLE_LINES);
        UIText& target = AddField(u"", {0, 150, 200, 50}, MULTIPLE_LINES);
        source.SetSelectText(dragged.first, dragged.second);
        source.ScrollTo(0, 595);  // line 30 begins at 600, so it lies under the finger
        Draw();

        LongPress(source, {65, 10});
        // Moves in small steps from the field to the one below it. On the way, the finger passes
        // the lower edge at 110, where a finger that extends a selection would make the text
        // scroll.
        for (float y = 10; y <= 160; y += 3) {
            touch_.Move({65, y});
        }
        Draw();
        ASSERT_NE(root_.GetDragShadow(), nullptr);
        EXPECT_TRUE(root_.GetDragShadow()->GetRect().Contains({65, 160, 0, 0}));
        touch_.Up();
        EXPECT_EQ(target.GetText(), longText.substr(dragged.first, dragged.second - dragged.first));
        // Checked before and after a frame, because a scroll could happen at once with the drop or
        // only in the layout that follows it.
        EXPECT_EQ(source.GetScrollY(), 595);
        Draw();
        EXPECT_EQ(source.GetScrollY(), 595);
        EXPECT_FALSE(source.IsTextSelected());
        root_.RemoveComponent(&source);
        root_.RemoveComponent(&target);
    }
}

TEST_F(TextEditing, DragPastEdgeAndBackInsertsWordOnce) {
    std::u16string longText;
    for (int line = 0; line < 30; ++line) {
        longText += u"AAA AAAA AAA\n";
    }
    UIText& text = AddFocused(longText, {0, 0, 200, 100}, MULTIPLE_LINES);
    text.SetSelectText(4, 8);
    Draw();
    LongPress(text, {65, 10});
    touch_.Move({65, 130});  // below the text
    // A second of waiting with the finger below the field. If it were taken for a finger that
    // extends the selection, the text would scroll and the selection would grow during this time.
    for (int i = 0; i < 60; ++i) {
        Tick();
    }
    EXPECT_EQ(SelectionOf(text), Ends(4, 8));
    EXPECT_EQ(text.GetScrollY(), 0);

    // Back over the field, the drag is still the same one. Leaving and returning must not insert
    // the word a second time or end the drag.
    touch_.Move({65, 50});
    for (int i = 0; i < 60; ++i) {
        Tick();
    }
    touch_.Up();
    // The dragged word has four letters.
    EXPECT_EQ(text.GetText().size(), longText.size() + 4);
    // Adds exactly one letter. If the word were still selected, the letter would replace its four
    // letters and the text would get shorter.
    Type(u"N");  // the text can still be edited
    EXPECT_EQ(text.GetText().size(), longText.size() + 5);
}

// The clipboard. ---------------------------------------------------------------------------------

TEST_F(TextEditing, CutWithoutClipboardListenerKeepsText) {
    UIText& text = AddFocused(RepeatA(6), {0, 0, 200, 20});
    bool hasListener = false;
    // The second function tells whether anybody takes the copied text. The test can change its
    // answer through `hasListener` without setting the callbacks again.
    text.SetOnCopyFunctionCallback([](const std::u16string&) {}, [&] { return hasListener; });
    text.SetSelectText(1, 3);
    // Without a listener, the text would be lost if Cut deleted it. Copy would normally put the
    // cursor behind the copied part, so the unchanged selection shows that neither call did
    // anything.
    text.Cut();
    text.Copy();
    EXPECT_EQ(text.GetText(), RepeatA(6));
    EXPECT_EQ(SelectionOf(text), Ends(1, 3));

    hasListener = true;
    text.Cut();
    EXPECT_EQ(text.GetText(), RepeatA(4));
}

TEST_F(TextEditing, ShortcutsAndMenuUseHostClipboard) {
    UIText& text = AddFocused(u"abcdef");
    std::u16string clipboard;
    // The text has no clipboard of its own. Copying gives a part to the host, and pasting asks the
    // host, which inserts what it has at the cursor.
    text.SetOnCopyFunctionCallback([&](const std::u16string& part) { clipboard = part; });
    text.SetOnPasteFunctionCallback([&] { text.Insert(clipboard, UIText::AT_CURSOR); });

    // Copying "bc" puts the cursor behind it. The copy is pasted there.
    text.SetSelectText(3, 1);
    Press(KeyCode::C, CTRL);
    Press(KeyCode::V, CTRL);
    EXPECT_EQ(text.GetText(), u"abcbcdef");

    // The first two letters of "abcbcdef" are cut, which leaves "cbcdef". The comparison joins the
    // clipboard and the text with a bar, so that one check covers both.
    text.SetSelectText(0, 2);
    Press(KeyCode::X, CTRL);
    EXPECT_EQ(clipboard + u'|' + text.GetText(), u"ab|cbcdef");

    Press(KeyCode::A, CTRL);
    EXPECT_TRUE(text.OnTextMenuItemClick(UIText::MENU_CUT));
    EXPECT_EQ(text.GetText(), u"");
    // The item is known, so the call returns true, but it must not overwrite the clipboard with an
    // empty text. The paste that follows proves it by bringing the whole text back.
    EXPECT_TRUE(text.OnTextMenuItemClick(UIText::MENU_COPY));  // nothing is selected
    EXPECT_TRUE(text.OnTextMenuItemClick(UIText::MENU_PASTE_PLAIN));
    EXPECT_EQ(text.GetText(), u"cbcdef");
    EXPECT_FALSE(text.OnTextMenuItemClick(UIText::MENU_PASTE_PLAIN + 1));  // there is no such item
}

TEST_F(TextEditing, PasswordCannotBeCopiedCutOrDragged) {
    const std::function<void(UIText&)> ways[] = {
        [](UIText& text) { text.SetTextConversion(UIText::ConversionType::PASSWORD); },
        [](UIText& text) {
            // The second way marks the text as a password only through its input type and leaves
            // the conversion alone. Both must protect the text equally.
            text.SetTextInputType(UIText::INPUT_CLASS_TEXT | UIText::INPUT_VARIATION_TEXT_PASSWORD);
        },
    };
    for (const auto& makePassword : ways) {
        UIText& text = AddFocused(RepeatA(6), {0, 0, 200, 20});
        makePassword(text);
        int copies = 0;
        text.SetOnCopyFunctionCallback([&](const std::u16string&) { ++copies; });
        text.SetSelectText(0, 6);
        Draw();

        Press(KeyCode::C, CTRL);
        Press(KeyCode::X, CTRL);
        text.OnTextMenuItemClick(UIText::MENU_COPY);
        text.OnTextMenuItemClick(UIText::MENU_CUT);
        EXPECT_EQ(copies, 0);
        EXPECT_EQ(text.GetText(), RepeatA(6));
        // A refused cut or copy changes nothing, not even the selection.
        EXPECT_EQ(SelectionOf(text), Ends(0, 6));

        LongPress(text, {30, 10});
        // Dragging would be another way to copy the password into a readable field, so no shadow
        // may appear.
        EXPECT_EQ(root_.GetDragShadow(), nullptr);
        touch_.Up();
        root_.RemoveComponent(&text);
    }
}

// Focus and state. -------------------------------------------------------------------------------

TEST_F(TextEditing, LosingFocusEndsSelectionCursorAndHandles) {
    const std::function<void(UIText&)> ways[] = {
        [](UIText& text) { text.ClearFocus(); },
        [](UIText& text) { text.SetEnabled(false); },
        [](UIText& text) { text.SetVisibility(UIText::INVISIBLE); },
        [](UIText& text) { text.GetParent()->SetVisibility(UIText::INVISIBLE); },
    };
    // In the last case the parent is hidden and is not shown again. It therefore has to stay the
    // last one, as later cases would add their texts to a hidden parent.
    for (const auto& lose : ways) {
        SCOPED_TRACE(&lose - ways);
        UIText& text = AddFocused(RepeatA(6));
        text.SetSelectText(1, 1);  // the cursor must not return to this place
        text.SetSelectText(2, 4);
        ASSERT_TRUE(Controller().IsBubbleShowing());

        lose(text);

        EXPECT_FALSE(text.IsFocused());
        Draw();
        // The selection from 2 to 4 collapses to its end. A frame has been drawn before, so a
        // later change by the layout would be noticed too.
        EXPECT_EQ(SelectionOf(text), Ends(4, 4));
        EXPECT_FALSE(text.IsTextSelected());
        EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);
        // A handle that belongs to no parent is not drawn. The handles are shared, so they must be
        // taken away from a text that has lost the focus.
        EXPECT_EQ(Controller().GetTargetBubble(Bubble::LEFT)->GetParent(), nullptr);
    }
}

TEST_F(TextEditing, DisablingStopsInputOnlyOfFocusedText) {
    int stops = 0;
    // These functions are stored in an object that all tests share. The destructor of the fixture
    // empties it, so the references to the local counter do not outlive the test for long.
    auto& inputMethod = *UIInputMethodWrapper::GetInstance()->GetCallback();
    inputMethod.isAvailable = [] { return true; };
    inputMethod.stopInput = [&](int) { return ++stops; };
    UIText& other = AddField(u"", {0, 50, 100, 20});
    UIText& text = AddFocused(u"");

    // The other field does not have the focus, so the running input belongs to `text`. Stopping it
    // here would close the keyboard while the user is typing elsewhere.
    other.SetEnabled(false);
    EXPECT_EQ(stops, 0);
    text.SetEnabled(false);
    EXPECT_EQ(stops, 1);
}

TEST_F(TextEditing, SelectionChangeTakesHandlesBackFromOtherWindow) {
    UIText& other = AddField(RepeatA(6), {0, 50, 100, 20});
    UIText& text = AddFocused(RepeatA(6));
    Controller().SetFocusedText(&other);  // as if `other` had the focus in another window
    // The selection of `text` changes, so it must claim the handles again. The key moves its
    // cursor from 0 to 1, and the other text stays as it was.
    Press(KeyCode::DPAD_RIGHT);
    EXPECT_TRUE(Controller().IsCurrentComponentMatch(&text));
    EXPECT_EQ(text.GetCursorPosition(), 1u);
    EXPECT_EQ(other.GetCursorPosition(), 0u);
}

TEST_F(TextEditing, ElementSharedByHandlesMayBeDestroyed) {
    UIText& text = AddFocused(RepeatA(6));
    // The test owns the element, and the handles only refer to it. Both handles use the same one,
    // so each has to give it up separately.
    auto knob = std::make_unique<ShapeElement>();
    text.SetSelectionLeftBubbleElement(knob.get());
    text.SetSelectionRightBubbleElement(knob.get());
    text.SetSelectionLeftBubbleElement(nullptr);
    // Removing the element from the left handle must not remove it from the right one, or end the
    // watching for its destruction.
    EXPECT_EQ(Controller().GetBubbleElement(Bubble::RIGHT), knob.get());
    // The right handle still refers to the element when it is destroyed. It must notice that and
    // return to its default, instead of keeping a dead pointer.
    knob.reset();
    EXPECT_EQ(text.GetSelectionRightBubbleElement(),
              Controller().GetDefaultBubbleElement(Bubble::RIGHT));
}

TEST_F(TextEditing, MarqueeRunsWhileFocusedOrSelected) {
    // Because of the gap, GetInkBounds changes when the text moves.
    UIText& label = AddText(u"A" + std::u16string(40, u' ') + RepeatA(20), {0, 0, 100, 20});
    label.SetEllipsize(QORPaint::MARQUEE);
    label.SetFocusableInTouchMode(true);
    // Watches for up to three seconds and stops as soon as the drawn area differs. A waiting time
    // before the marquee starts is thus allowed, as long as it is shorter than that.
    const auto isMoving = [&] {
        const RectT<int> before = GetInkBounds();
        for (int frame = 0; frame < 30; ++frame) {
            Tick(100ms);
            if (GetInkBounds() != before) {
                return true;
            }
        }
        return false;
    };
    EXPECT_FALSE(isMoving());
    label.SetSelected(true);
    EXPECT_TRUE(isMoving());
    // Each reason to run is taken away before the next is tried, so the test shows that either one
    // is enough, and that the text stops without them.
    label.SetSelected(false);
    EXPECT_FALSE(isMoving());
    label.RequestFocus();
    EXPECT_TRUE(isMoving());
    label.ClearFocus();
    EXPECT_FALSE(isMoving());
}

// Scrolling to the cursor. -----------------------------------------------------------------------

TEST_F(TextEditing, TypingKeepsCursorInView) {
    for (const bool multiple : {false, true}) {
        SCOPED_TRACE(multiple);
        UIText& text = AddFocused(u"", {0, 0, 100, 40}, multiple);
        Type(RepeatA(45));
        Draw();
        // A single line of 45 letters is 450 pixels wide and scrolls sideways. With several lines
        // it takes five of them, 100 pixels in a field of 40, and scrolls down. The other number
        // is 0, so the sum fits both.
        EXPECT_GT(text.GetScrollX() + text.GetScrollY(), 0);
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(45));
        EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1);
        Tick(500ms);
        EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);
    }
}

TEST_F(TextEditing, CursorStaysBesideLastLetterOfLongLine) {
    for (const std::u16string letter : {u"A", u"\u05d0"}) {
        UIText& text = AddFocused(u"", {0, 0, 100, 40}, SINGLE_LINE);
        int firstDistance = 0;
        for (int length = 1; length <= 45; ++length) {
            // One letter at a time, up to 45, so the line passes the width of the field on the
            // way. For the other script it grows to the left.
            text.Insert(letter, UIText::AT_CURSOR);
            Draw();
            const int end = text.GetCursorPositionByOffset(length).x;
            // The distance between the drawn cursor and the end of the text must stay the same
            // when the text starts to scroll. If only one of the two followed the scroll position,
            // it would jump.
            const int distance = text.GetCursorLayer()->GetX() - end;
            if (length == 1) {
                firstDistance = distance;
            }
            ASSERT_EQ(distance, firstDistance) << length << " at " << end;
        }
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, SelectionEndMovedPastStartScrollsIntoView) {
    UIText& text = AddFocused(RepeatA(100), {0, 0, 100, 40}, SINGLE_LINE);
    // The end of the selection moves past its start, to either end of the text.
    for (const auto& [end, past] : {std::pair{40, 100}, {60, 0}}) {
        text.SetSelectText(50, end);
        Draw();
        text.SetSelectText(50, past);
        // No frame is drawn after the change, so the text must have scrolled at once. It has to
        // follow the end that moved, and not the start.
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(past)) << past;
    }
}

TEST_F(TextEditing, NarrowedFieldShowsCursorInEachAlignment) {
    for (const uint32_t alignment :
         {UIText::ALIGN_HORIZONTAL_CENTER | UIText::ALIGN_VERTICAL_CENTER,
          UIText::ALIGN_RIGHT | UIText::ALIGN_VERTICAL_CENTER}) {
        UIText& text = AddFocused(RepeatA(9), {0, 0, 100, 40});
        text.SetTextAlignment(alignment);
        text.SetSelectText(9, 9);
        Draw();
        // Place gives the same text a smaller frame. Its nine letters are 90 pixels wide and
        // fitted into 100, but not into 60, so the text now has to scroll to its end.
        Place(root_, text, {0, 0, 60, 40});  // narrower than before
        Draw();
        EXPECT_LE(text.GetCursorPositionByOffset(9).x, 60) << alignment;
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, ResizedFieldStaysScrolledAwayFromCursor) {
    for (const bool multiple : {false, true}) {
        UIText& text = AddFocused(u"", {0, 0, 100, 100}, multiple);
        // Ten line feeds make eleven lines, which is 220 pixels in a height of 100. Forty letters
        // in one line are 400 pixels in a width of 100. Both scroll while they are typed.
        Type(multiple ? std::u16string(10, u'\n') : RepeatA(40));
        Draw();
        const auto scroll = [&] { return text.GetScrollX() + text.GetScrollY(); };
        ASSERT_GT(scroll(), 0);

        // Only lower, then only narrower, and then wider and higher again. Each size is set with
        // the text scrolled to its start, far from the cursor at its end.
        for (const auto& [width, height] : {std::pair{100, 80}, {80, 80}, {90, 100}}) {
            text.ScrollTo(0, 0);
            Place(root_, text, {0, 0, width, height});
            Draw();
            // The cursor was out of view before the size changed, so it may stay there. This
            // differs from SelectionStaysInViewWhenFieldShrinks, where it could be seen before and
            // must remain visible.
            EXPECT_EQ(scroll(), 0) << width << " x " << height;
        }

        Type(u"A");  // scrolls to the cursor again
        Draw();
        EXPECT_GT(scroll(), 0);
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, EditDoesNotScrollWhileCursorIsInView) {
    for (const bool focused : {true, false}) {
        // With `replaces`, an observer replaces the new text once by a rich text, and restores the
        // cursor, as if it highlighted words.
        for (const bool replaces : {false, true}) {
            SCOPED_TRACE(testing::Message() << focused << replaces);
            UIText& text = AddField(std::u16string(40, u'\n'), {0, 0, 100, 60}, MULTIPLE_LINES);
            if (focused) {
                text.RequestFocus();
            }
            text.SetSelectText(10, 10);
            Draw();
            // Line 10, which has the cursor, begins at 200. The field shows 180 to 240.
            text.ScrollTo(0, 180);
            bool willReplace = replaces;
            text.AddTextObserver(std::make_shared<UIText::TextObserver>(
                UIText::TextObserver{[&](const std::u16string& source, auto&&...) {
                    // Clears the flag before it replaces the text. The replacement may itself
                    // notify the observers, and the observer must not start it a second time.
                    if (std::exchange(willReplace, false)) {
                        // Taken before the replacement, which may move the cursor. The cursor
                        // already stands behind the inserted letters here, at 10 + 8 = 18.
                        const int cursor = text.GetSelectionEnd();
                        text.SetRichText(&Make<RichText>(source));
                        text.SetSelectText(cursor, cursor);
                    }
                }}));

            text.Insert(RepeatA(8), UIText::AT_CURSOR);
            EXPECT_EQ(text.GetScrollY(), 180);
            Draw();
            EXPECT_EQ(text.GetScrollY(), 180);
            EXPECT_EQ(SelectionOf(text), Ends(18, 18));
            root_.RemoveComponent(&text);
        }
    }
}

TEST_F(TextEditing, NewTextShowsStartOfSelection) {
    for (const bool focused : {true, false}) {
        UIText& label = AddText(std::u16string(40, u'\n'), {0, 0, 100, 60});
        label.SetMultipleLine(true, /*updateConversion=*/true);
        label.SetTextSelectable(true);
        Draw();
        if (focused) {
            label.RequestFocus();
        }
        // Line 30 ends at 31 * 20, and is the last that fits into the 60 pixels of the label.
        for (const auto& [start, top] : {std::pair{0, 0}, {30, 31 * 20 - 60}}) {
            // A position that is wrong for both rounds, so the label has to scroll in each of
            // them.
            label.ScrollTo(0, 200);
            label.SetText(std::u16string(50 + start, u'\n'));  // differs in each round
            label.SetSelectText(start, 50);
            Draw();
            EXPECT_EQ(label.GetScrollY(), top) << focused;
        }
        root_.RemoveComponent(&label);
    }
}

TEST_F(TextEditing, TrailingSpacesKeepLastLineInView) {
    for (const char16_t letter : {u'A', u'\u05D0'}) {
        UIText& text = AddFocused(u"", {0, 0, 100, 40}, MULTIPLE_LINES);
        Type(std::u16string(30, letter) + u"   ");
        Draw();
        // The three spaces follow 30 letters, which fill three lines of ten. Spaces at the end of
        // a line need not be drawn inside the width, but the text must still be scrolled down to
        // its very end.
        EXPECT_EQ(text.GetScrollY(), text.ComputeVerticalScrollRange()) << int{letter};
        EXPECT_GT(text.GetScrollY(), 0);
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, TypingShowsCursorAtFractionalLineHeights) {
    // With these text sizes, lines end between two pixels.
    for (const int size : {11, 13, 17, 19, 22, 23, 26}) {
        // One field grows with its text, so nothing should have to scroll, and the other has a
        // fixed height that the lines exceed at some point.
        for (const int height : {int(MATCH_CONTENT), 90}) {
            for (const uint32_t alignment : {UIText::ALIGN_TOP, UIText::ALIGN_BOTTOM}) {
                SCOPED_TRACE(testing::Message() << size << ", " << height << ", " << alignment);
                UIText& text = AddFocused(u"", {0, 0, 60, height}, MULTIPLE_LINES);
                text.SetTextSize(size);
                text.SetTextAlignment(UIText::ALIGN_LEFT | alignment);
                // Adds a fraction of a pixel to each line, so the rounding errors differ from line
                // to line and add up.
                text.SetLineSpacing(0.3f, 1);
                for (int letter = 0; letter < 25; ++letter) {
                    Type(u"A");
                    Draw();
                    // Checked after each letter. A cursor that is a fraction of a pixel outside
                    // the field would count as out of view and be hidden, and that may happen at a
                    // single line only.
                    ASSERT_EQ(text.GetCursorLayer()->GetAlpha(), 1) << letter;
                }
                root_.RemoveComponent(&text);
            }
        }
    }
}

TEST_F(TextEditing, CursorShowsInFieldLowerThanItsLine) {
    for (const bool multiple : {false, true}) {
        UIText& text = AddFocused(u"", {0, 0, 100, 20}, multiple);
        // The line is higher than the field, so the cursor can never be inside it completely. It
        // must be shown if a part of it is visible.
        text.SetTextSize(30);
        for (int letter = 0; letter < 9; ++letter) {  // the last ones are beyond its width
            Type(u"A");
            Draw();
            EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1) << multiple << ", " << letter;
        }
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, UnfoldingTextStartsWithItsFirstLetter) {
    for (const char16_t letter : {u'A', u'\u05D0'}) {
        for (const bool multiple : {false, true}) {
            for (const bool editable : {false, true}) {
                SCOPED_TRACE(testing::Message() << int{letter} << multiple << editable);
                // At first, the text has no height or no width.
                const RectT<int> folded(0, 0, multiple ? 100 : 0, multiple ? 0 : 20);
                // The text has all of its 200 letters before there is room for one. Scrolling to
                // anything in such a small area would leave the text in its middle once it
                // unfolds.
                UIText& text = AddText(std::u16string(200, letter), folded);
                text.SetMultipleLine(multiple, /*updateConversion=*/true);
                text.SetScrollable(true);
                if (editable) {
                    text.SetEditable(true);
                } else {
                    text.SetTextSelectable(true);
                }
                // Grows in steps of 7, which is neither a letter nor a line, so letters and lines
                // are cut off in most steps. The first size is 0 again.
                for (int size = 0; size < 100; size += 7) {
                    if (multiple) {
                        text.SetHeight(size);
                    } else {
                        text.SetWidth(size);
                    }
                    Draw();
                    EXPECT_EQ(text.GetScrollX(), 0) << size;
                    EXPECT_EQ(text.GetScrollY(), 0) << size;
                }
                root_.RemoveComponent(&text);
            }
        }
    }
}

TEST_F(TextEditing, CursorStaysInViewWhenLettersGrow) {
    const std::function<void(UIText&)> changes[] = {
        [](UIText& text) { text.SetTextSize(28); },
        [](UIText& text) { text.SetLetterSpacing(0.5f); },
        [](UIText& text) { text.SetLineSpacing(20, 1); },
    };
    for (const auto& change : changes) {
        for (const bool multiple : {false, true}) {
            SCOPED_TRACE(testing::Message() << &change - changes << ", " << multiple);
            // Compares addresses, which works because `change` refers to the element of the array
            // and is not a copy.
            if (&change == &changes[2] && !multiple) {
                continue;  // the line spacing matters only between lines
            }
            // 36 letters are four lines of 80 pixels in a height of 90, and 8 letters are 80
            // pixels in a width of 100. Both just fit, and each change makes them too large.
            UIText& text = AddFocused(RepeatA(multiple ? 36 : 8), {0, 0, 100, 90}, multiple);
            text.SetSelectText(text.Length(), text.Length());
            Draw();
            // The cursor is in view without scrolling. The change must therefore cause the
            // scrolling, and the text must treat it like an edit that moves the cursor.
            ASSERT_EQ(text.GetScrollX() + text.GetScrollY(), 0);
            change(text);
            Draw();
            EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(text.Length()));
            root_.RemoveComponent(&text);
        }
    }
}

TEST_F(TextEditing, SettingSameCursorAgainScrollsToCursor) {
    UIText& text = AddField(RepeatA(200), {0, 0, 100, 60}, MULTIPLE_LINES);
    text.SetSelectText(4, 4);
    text.ScrollTo(0, 100);
    // The offsets are the same as before, so nothing about the selection changes. Still, the call
    // is a request to show the cursor, and the text scrolls back to its first line at once.
    text.SetSelectText(4, 4);
    EXPECT_EQ(text.GetScrollY(), 0);
}

TEST_F(TextEditing, LosingFocusDoesNotScrollToCursor) {
    UIText& text = AddField(RepeatA(200), {0, 0, 100, 60}, MULTIPLE_LINES);
    text.SetSelectText(4, 4);
    ASSERT_TRUE(text.RequestFocus());
    Draw();
    for (const int end : {4, 9}) {  // a cursor, and a selection
        text.SetSelectText(4, end);
        text.ScrollTo(0, 100);
        // Losing the focus collapses the selection, which changes it in the second round. This
        // must not count as a request to show the cursor.
        text.ClearFocus();
        EXPECT_EQ(text.GetScrollY(), 100);
        text.RequestFocus();
        Draw();
    }
}

TEST_F(TextEditing, FieldHeightStaysTheSameBeyondMaxLines) {
    UIText& text = AddField(u"A\nA\nA", {0, 0, 100, MATCH_CONTENT}, MULTIPLE_LINES);
    // Padding goes only to the outer lines, and the line spacing lies between lines. When a fourth
    // line is added, the third is no longer the last one, and its lower side could be counted
    // differently.
    text.GetTextLayer()->SetFontPaddingStrategy(FontPaddingStrategy::OUTER_LINES);
    text.SetLineSpacing(5, 1);
    text.SetMaxLines(3);
    Draw();
    const int height = text.GetHeight();
    text.SetText(u"A\nA\nA\nA");
    Draw();
    // Only three of the four lines count for the height, so it has to be the same as for a text
    // that has just three.
    EXPECT_EQ(text.GetHeight(), height);
}

// Selectable labels. -----------------------------------------------------------------------------

TEST_F(TextEditing, TapEndsSelectionInLabel) {
    UIText& label = AddText(u"AAAA AAAA", LINE);
    label.SetTextSelectable(true);
    Draw();
    label.RequestFocus();
    // Selecting everything by a key works in a label too, as it does not change the text.
    Press(KeyCode::A, CTRL);
    EXPECT_EQ(SelectionOf(label), Ends(0, 9));
    Draw();
    touch_.Tap({85, 10});
    EXPECT_FALSE(label.IsTextSelected());
    EXPECT_FALSE(label.GetCursorRect().IsEmpty());  // scrollers around the label can show it
}

TEST_F(TextEditing, TapKeepsSelectionSetByHost) {
    UIText& label = AddText(u"AAAA AAAA", LINE);
    // The label is clickable, but not selectable. The selection was made by the application, so a
    // tap of the user has no right to end it, unlike in TapEndsSelectionInLabel.
    label.SetClickable(true);
    label.SetSelectText(0, 4);
    Draw();
    touch_.Tap({85, 10});
    EXPECT_EQ(SelectionOf(label), Ends(0, 4));
}

TEST_F(TextEditing, AutoSelectWorksInLabel) {
    UIText& label = AddText(u"AAAA AAAA", LINE);
    label.SetTextSelectable(true);
    label.SetAutoSelectEnabled(true);
    Draw();
    // The first tap gives the focus and selects everything. The second finds a selection and ends
    // it, so it must not select everything again.
    touch_.Tap({85, 10});
    EXPECT_EQ(SelectionOf(label), Ends(0, 9));
    touch_.Tap({85, 10});
    EXPECT_FALSE(label.IsTextSelected());
}

TEST_F(TextEditing, TapThatEndsSelectionDoesNotScroll) {
    std::u16string longText;
    for (int line = 0; line < 50; ++line) {
        longText += u"AAA AAAA AAA\n";
    }
    UIText& label = AddText(longText, {0, 0, 200, 100});
    label.SetMultipleLine(true, /*updateConversion=*/true);
    label.SetTextSelectable(true);
    Draw();
    label.ScrollTo(0, 600);
    // The point is in line (600 + 30) / 20 = 31, at letter 4, where the second word begins.
    LongPress(label, {45, 30});
    touch_.Up();
    ASSERT_TRUE(label.IsTextSelected());

    // The tap only ends the selection.
    touch_.Tap({15, 70});
    Draw();
    EXPECT_FALSE(label.IsTextSelected());
    EXPECT_EQ(label.GetScrollY(), 600);
}

TEST_F(TextEditing, UnselectableTextRestoresEarlierSettings) {
    UIText& label = AddText(RepeatA(30), LINE);
    const auto select = [&](bool on) { label.SetTextSelectable(on); };
    // Editing and selecting each switch on some of the same settings. Whichever comes first, the
    // second must not take the changed settings for the original ones, or they would stay on at
    // the end.
    const auto editThenSelect = [&](bool on) {
        label.SetEditable(on);
        select(on);
    };
    const auto selectThenEdit = [&](bool on) {
        select(on);
        label.SetEditable(on);
    };
    for (const auto& set :
         std::initializer_list<std::function<void(bool)>>{select, editThenSelect, selectThenEdit}) {
        set(true);
        set(false);
        EXPECT_FALSE(label.IsClickable() || label.IsLongClickable() || label.IsScrollable() ||
                     label.IsFocusable());
    }
}

TEST_F(TextEditing, UnselectableTextKeepsClickSettingsOfHost) {
    UIText& label = AddText(RepeatA(30), LINE);
    label.SetTextSelectable(true);
    // These settings are already on because the label is selectable. Setting them again makes them
    // a wish of the application, which has to survive when the label is no longer selectable.
    label.SetClickable(true);
    label.SetLongClickable(true);
    label.SetTextSelectable(false);
    EXPECT_TRUE(label.IsClickable() && label.IsLongClickable());
}

TEST_F(TextEditing, UnselectableFieldCanBeEdited) {
    UIText& field = AddField(u"A");
    field.SetTextSelectable(false);
    Draw();
    // The tap is behind the one letter, so it gives the focus and puts the cursor at offset 1. A
    // field that does not allow selecting still needs a cursor for typing.
    touch_.Tap({50, 10});
    Type(u"B");
    EXPECT_EQ(field.GetText(), u"AB");

    // The cursor was at offset 2, behind "AB". It must follow the text to its new end, as any
    // later edit would start there.
    field.SetText(u"");
    EXPECT_EQ(field.GetSelectionEnd(), 0);  // the cursor does not stay beyond the text
}

// Keys. ------------------------------------------------------------------------------------------

TEST_F(TextEditing, KeysTypeAndDeleteBeforeNextFrame) {
    UIText& text = AddFocused(u"");
    int batches = 0;
    // Called at the end of each batch of edits. Five typed letters give five presses and five
    // releases.
    text.SetOnEditEndCallback([&] { ++batches; });
    Type(u"abcde");
    EXPECT_EQ(batches, 10);  // each key is a batch when it goes down, and another when it goes up
    Press(KeyCode::BACKSPACE);
    EXPECT_EQ(text.GetText(), u"abcd");

    // Deletes the whole emoji, nothing at the end, nothing at the start, and then the "a".
    text.Append(FACE);
    // No frame is drawn anywhere in this test, so the keys must work on the current text and
    // cursor, and not on the last layout.
    Press(KeyCode::BACKSPACE);
    Press(KeyCode::FORWARD_DELETE);
    Press(KeyCode::MOVE_HOME);
    Press(KeyCode::BACKSPACE);
    Press(KeyCode::FORWARD_DELETE);
    EXPECT_EQ(text.GetText(), u"bcd");

    // A typed letter replaces the selection.
    Press(KeyCode::DPAD_RIGHT, SHIFT);
    Press(KeyCode::DPAD_RIGHT, SHIFT);
    Type(u"X");
    EXPECT_EQ(text.GetText(), u"Xd");
    EXPECT_EQ(SelectionOf(text), Ends(1, 1));
}

TEST_F(TextEditing, KeysStartAtCursorBeforeFirstSelection) {
    const struct {
        int code;
        int modifiers;
        // The typed "X" shows where the cursor was. Backspace takes the "d", and the forward key
        // finds nothing behind the end. The left arrow goes before the "d", and with Shift it
        // selects the "d", which the "X" then replaces.
        std::u16string result;
    } cases[] = {
        {KeyCode::BACKSPACE, 0, u"abcX"},
        {KeyCode::FORWARD_DELETE, 0, u"abcdX"},
        {KeyCode::DPAD_LEFT, 0, u"abcXd"},
        {KeyCode::DPAD_LEFT, SHIFT, u"abcX"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        UIText& text = AddText(u"abcd", LINE);
        text.SetEditable(true);
        Draw();
        text.RequestFocus();
        ASSERT_EQ(text.GetCursorPosition(), 4u);  // the first focus puts the cursor at the end
        Press(test.code, test.modifiers);
        Type(u"X");
        EXPECT_EQ(text.GetText(), test.result);
    }
}

TEST_F(TextEditing, KeysDeleteWholeSurrogatePairsInPassword) {
    UIText& text = AddFocused(FACE + RepeatA(1) + FACE);
    text.SetTextConversion(UIText::ConversionType::PASSWORD);
    // The shown password hides which characters it has, but the key must still look at the stored
    // text and delete both units of the emoji.
    Press(KeyCode::FORWARD_DELETE);
    EXPECT_EQ(text.GetText(), RepeatA(1) + FACE);
    Press(KeyCode::MOVE_END);
    Press(KeyCode::BACKSPACE);
    EXPECT_EQ(text.GetText(), RepeatA(1));
}

TEST_F(TextEditing, KeysDeleteBothHalvesOfLineEnd) {
    for (const bool multiple : {false, true}) {
        for (const int key : {KeyCode::BACKSPACE, KeyCode::FORWARD_DELETE}) {
            UIText& text = AddFocused(u"a\r\nb", LINE, multiple);
            // The cursor is behind the line end, or before it.
            const int cursor = key == KeyCode::BACKSPACE ? 3 : 1;
            text.SetSelectText(cursor, cursor);
            Press(key);
            EXPECT_EQ(text.GetText(), u"ab") << multiple << ", " << key;
            root_.RemoveComponent(&text);
        }
    }
}

TEST_F(TextEditing, TypedSurrogatePairIsInsertedWholeOrIgnored) {
    UIText& text = AddFocused(u"ab");
    text.SetMaxCharacters(4);
    text.SetSelectText(2, 2);
    // The two halves arrive as separate key presses. The first can't be shown alone, so the pair
    // must be put together before it is inserted. It fills the text exactly to its limit of four.
    Type(u"😀");
    EXPECT_EQ(text.GetText(), u"ab😀");

    text.SetMaxCharacters(5);  // leaves room for only half of the next pair
    // Neither half may get in, not even the first one, for which there would be room. Otherwise a
    // broken character would remain in the text.
    Type(u"😀");
    EXPECT_EQ(text.GetText(), u"ab😀");
}

TEST_F(TextEditing, KeysMoveCursorAndExtendSelection) {
    std::u16string lines = RepeatA(4);
    for (int line = 1; line < 7; ++line) {
        lines += u"\nAAAA";
    }
    // Line n begins at offset 5 * n. Each key is pressed with the cursor at offset 17, in the
    // middle of line 3. The field shows two lines.
    UIText& text = AddFocused(lines, {0, 0, 100, 40}, MULTIPLE_LINES);
    const struct {
        int code;
        int modifiers;
        int end;  // 17 if the key is not used
    } cases[] = {
        {KeyCode::DPAD_LEFT, 0, 16},
        {KeyCode::DPAD_RIGHT, 0, 18},
        {KeyCode::DPAD_UP, 0, 12},
        {KeyCode::DPAD_DOWN, 0, 22},
        {KeyCode::PAGE_UP, 0, 7},
        {KeyCode::PAGE_DOWN, 0, 27},
        {KeyCode::MOVE_HOME, 0, 15},
        {KeyCode::MOVE_END, 0, 19},
        {KeyCode::DPAD_LEFT, ALT, 15},
        {KeyCode::DPAD_UP, ALT | CTRL, 0},
        {KeyCode::MOVE_END, ALT, 34},
        {KeyCode::DPAD_DOWN, CTRL, 17},
        {KeyCode::DPAD_RIGHT, ALT | CTRL, 17},
    };
    for (const auto& test : cases) {
        for (const bool shift : {false, true}) {
            SCOPED_TRACE(testing::Message() << "case " << &test - cases << ", shift " << shift);
            // Every case starts from the same offset, whatever the previous key did.
            text.SetSelectText(17, 17);
            EXPECT_EQ(
                text.DispatchKeyEvent(Key(test.code, test.modifiers | (shift ? int{SHIFT} : 0))),
                test.end != 17);
            // With Shift, the start stays at 17 and only the end moves. Without it, both are at
            // the new offset. A key that is not used leaves the cursor at 17 either way, and the
            // event is not consumed.
            EXPECT_EQ(SelectionOf(text), Ends(shift ? 17 : test.end, test.end));
        }
    }
}

TEST_F(TextEditing, CursorDoesNotMoveIntoHint) {
    UIText& text = AddFocused(u"");
    text.SetHint(RepeatA(5));
    Draw();
    // The tap is on the third letter of the hint, but the hint is not part of the text. The only
    // offset in an empty text is 0, for taps and for keys.
    touch_.Tap({30, 10});
    Press(KeyCode::MOVE_END, SHIFT);
    EXPECT_EQ(SelectionOf(text), Ends(0, 0));
}

TEST_F(TextEditing, EditingKeysAreConsumedInEmptyField) {
    UIText& field = AddFocused(u"");
    for (const int key : {KeyCode::BACKSPACE, KeyCode::FORWARD_DELETE}) {
        // There is nothing to delete, copy or cut. The field consumes the keys all the same, so
        // that no component around it takes them for a command of its own.
        EXPECT_TRUE(field.DispatchKeyEvent(Key(key))) << key;
    }
    for (const int key : {KeyCode::A, KeyCode::C, KeyCode::V, KeyCode::X}) {
        EXPECT_TRUE(field.DispatchKeyEvent(Key(key, CTRL))) << key;
    }
    EXPECT_FALSE(field.DispatchKeyEvent(Key(KeyCode::Z, CTRL)));
}

TEST_F(TextEditing, EnterStopsInputFocusesNextFieldOrBreaksLine) {
    int stops = 0;
    // The function is called when the text ends its input, so the counter tells how often Enter
    // had that effect.
    UIInputMethodWrapper::GetInstance()->GetCallback()->stopInput = [&](int) { return ++stops; };
    UIText& first = AddFocused(u"");
    // Without another field, Enter stops the input. Shift+Enter does nothing in a single line.
    Press(KeyCode::ENTER, NO_MODIFIER, '\n');
    Press(KeyCode::ENTER, SHIFT, '\n');
    EXPECT_EQ(stops, 1);

    // The first Enter moves the focus from `first` to `note`, past the label between them.
    AddText(u"A", {0, 30, 100, 20}).SetTextSelectable(true);
    UIText& note = AddField(u"", {0, 60, 100, 40}, MULTIPLE_LINES);
    Press(KeyCode::ENTER, NO_MODIFIER, '\n');
    // The focus is in `note` now, which has several lines. The same key breaks the line there,
    // instead of moving the focus again or stopping the input.
    Press(KeyCode::ENTER, NO_MODIFIER, '\n');
    EXPECT_EQ(first.GetText(), u"");
    EXPECT_EQ(note.GetText(), u"\n");
    EXPECT_EQ(stops, 1);
}

TEST_F(TextEditing, ActionListenerReplacesLineBreakExceptWithShift) {
    UIText& note = AddFocused(u"", {0, 60, 100, 40}, MULTIPLE_LINES);
    int actions = 0;
    // Returns a number other than zero, which tells the field that the action was handled.
    note.SetOnEditorActionListener([&](int) { return ++actions; });
    Press(KeyCode::NUMPAD_ENTER, NO_MODIFIER, '\n');
    EXPECT_EQ(actions, 1);
    EXPECT_EQ(note.GetText(), u"");

    // Shift asks explicitly for a new line, so the listener is not called and the line feed is
    // inserted.
    Press(KeyCode::ENTER, SHIFT, '\n');
    EXPECT_EQ(note.GetText(), u"\n");
}

TEST_F(TextEditing, MultilineFieldIgnoresTabAndCtrlEnter) {
    UIText& note = AddFocused(u"", {0, 60, 100, 40}, MULTIPLE_LINES);
    EXPECT_FALSE(note.DispatchKeyEvent(Key(KeyCode::TAB, NO_MODIFIER, '\t')));
    EXPECT_FALSE(note.DispatchKeyEvent(Key(KeyCode::ENTER, CTRL)));
    // Components react to Enter as to a click, and look pressed while it is held. A field must not
    // do so for the Enter that it leaves to others.
    EXPECT_FALSE(note.IsPressed());
}

TEST_F(TextEditing, EnterActsOnKeyDownInItsField) {
    UIText& name = AddFocused(u"");
    UIText& password = AddField(u"", {0, 30, 100, 20});
    int actions = 0;
    password.SetOnEditorActionListener([&](int) { return ++actions; });

    KeyEvent enter = Key(KeyCode::ENTER, NO_MODIFIER, '\n');
    // Only the press is sent. It already moves the focus, so the rest of the test plays between
    // the press and the release of one and the same key.
    root_.DispatchKeyEvent(enter);  // moves the focus to `password`
    Type(u"A");                     // before Enter is released
    // The release of Enter must not act on the field that has the focus now.
    enter.action = KeyEvent::KEY_UP;
    root_.DispatchKeyEvent(enter);
    // The "A" has gone into the second field. Both fields are compared at once, with a bar between
    // their texts.
    EXPECT_EQ(name.GetText() + u'|' + password.GetText(), u"|A");
    EXPECT_EQ(actions, 0);

    Press(KeyCode::ENTER, NO_MODIFIER, '\n');
    EXPECT_EQ(actions, 1);
}

TEST_F(TextEditing, HeldArrowStaysInItsText) {
    UIText& text = AddFocused(u"AAA");
    UIText& beside = AddField(u"AAA", {110, 0, 80, 20});
    text.SetSelectText(0, 0);
    // Ten events for three letters. The first three reach the end of the text, and the repeated
    // ones after that must not carry the focus into the field beside it.
    Hold(KeyCode::DPAD_RIGHT);
    EXPECT_TRUE(text.IsFocused());
    EXPECT_EQ(SelectionOf(text), Ends(3, 3));

    Press(KeyCode::DPAD_RIGHT);  // a new press leaves the text at its end
    EXPECT_TRUE(beside.IsFocused());
}

TEST_F(TextEditing, HeldEnterDoesNotClickNewlyFocusedButton) {
    UIText& text = AddFocused(u"AAA");
    UIComponent& button = Add(root_, {0, 60, 50, 20});
    int clicks = 0;
    button.SetClickable(true);
    button.SetOnClickCallback([&](UIComponent*) { ++clicks; });
    Draw();
    // The listener gives the focus to the button when Enter goes down. The repetitions and the
    // release of the same key then arrive at the button, which has never seen the press begin.
    text.SetOnEditorActionListener([&](int) { return button.RequestFocus(); });
    button.SetFocusableInTouchMode(true);

    Hold(KeyCode::ENTER, '\n');
    EXPECT_TRUE(button.IsFocused());
    EXPECT_EQ(clicks, 0);

    // This time the button has the focus from the start. Holding the key still gives one click
    // only, and not one for each repetition.
    Hold(KeyCode::ENTER, '\n');
    EXPECT_EQ(clicks, 1);
}

TEST_F(TextEditing, HeldEnterDoesNotClickInNewWindow) {
    int clicks = 0;
    UIComponent& button = Add(root_, {0, 60, 50, 20});
    button.SetClickable(true);
    button.SetOnClickCallback([&](UIComponent*) { ++clicks; });
    button.SetFocusableInTouchMode(true);
    Draw();
    ASSERT_TRUE(button.RequestFocus());

    // A second window with a button.
    UIComponentContainer& dialog = Make<UIComponentContainer>();
    // The second window has its own scene manager and so its own focus. Whatever remembers which
    // key was pressed where must cope with a key that changes windows.
    dialog.CreateWindowSceneManager(WINDOW, WINDOW, /*density=*/1, /*deviceType=*/0, FOCUS_COLOR,
                                    FOCUS_WIDTH);
    dialog.GetWindowSceneManager()->InitUIData();
    dialog.GetWindowSceneManager()->SetUIRoot(&dialog);
    UIComponent& dialogButton = Add(dialog, {0, 0, 50, 20});
    dialogButton.SetClickable(true);
    dialogButton.SetOnClickCallback([&](UIComponent*) { ++clicks; });
    dialogButton.SetFocusableInTouchMode(true);
    // Lays the dialog out, which Draw does for the main window only. The button needs this before
    // it can take the focus.
    dialog.GetWindowSceneManager()->DoTraverseHierarchy();

    KeyEvent enter = Key(KeyCode::ENTER, NO_MODIFIER, '\n');
    root_.DispatchKeyEvent(enter);
    EXPECT_TRUE(dialogButton.RequestFocus());
    // The held key now reaches the dialog.
    enter.keyDownDuration = 50;
    // The dialog gets a repetition and the release, but never the press, because the duration is
    // already 50. The button of the first window gets the press, but not the release. Neither has
    // seen a complete click.
    dialog.DispatchKeyEvent(enter);
    enter.action = KeyEvent::KEY_UP;
    dialog.DispatchKeyEvent(enter);
    EXPECT_EQ(clicks, 0);
}

TEST_F(TextEditing, ReleasingShiftKeepsHeldArrowInText) {
    UIText& text = AddFocused(u"AAA");
    AddField(u"AAA", {110, 0, 80, 20});  // a new press of the arrow would lead here
    text.SetSelectText(0, 0);

    KeyEvent arrow = Key(KeyCode::DPAD_RIGHT);
    root_.DispatchKeyEvent(Key(KeyCode::SHIFT_LEFT));
    root_.DispatchKeyEvent(arrow);
    // Another key is released while the arrow is still down. This must not make the text forget
    // that the arrow is held, or the next repetition would count as a new press at the end of the
    // text.
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::SHIFT_LEFT));
    // Nine repetitions, more than the three letters of the text, so the cursor is at the end for
    // most of them.
    for (arrow.keyDownDuration = 50; arrow.keyDownDuration < 500; arrow.keyDownDuration += 50) {
        root_.DispatchKeyEvent(arrow);
    }
    EXPECT_TRUE(text.IsFocused());
}

TEST_F(TextEditing, HeldKeyReachesUnconsumedKeyListenerRepeatedly) {
    std::vector<UIComponent*> rows;
    for (int i = 0; i < 5; ++i) {
        rows.push_back(&Add(root_, {0, 20 * i, 100, 20}));
        rows.back()->SetFocusableInTouchMode(true);
    }
    Draw();
    rows[0]->RequestFocus();

    // The application moves the focus by itself with each Page Down.
    size_t focusedRow = 0;
    root_.SetOnUnconsumedKeyCallback([&](UIComponent*, const KeyEvent& event) {
        // The row is advanced only for Page Down, since the second operand is not evaluated for
        // another key. The bounds check of at() would catch a fifth event, for which there is no
        // row.
        return event.keyCode == KeyCode::PAGE_DOWN && rows.at(++focusedRow)->RequestFocus();
    });

    KeyEvent key = Key(KeyCode::PAGE_DOWN);
    for (; key.keyDownDuration < 200; key.keyDownDuration += 50) {  // four events
        root_.DispatchKeyEvent(key);
    }
    // One event for each of the durations 0, 50, 100 and 150. The focus changes with each of them,
    // and the repetitions must still get through to the callback instead of being dropped for the
    // newly focused row.
    EXPECT_EQ(focusedRow, 4u);
}

TEST_F(TextEditing, UneditableTextLeavesTypedKeysToOthers) {
    std::vector<int32_t> unconsumed;
    root_.SetOnUnconsumedKeyCallback([&](UIComponent*, const KeyEvent& event) {
        // Notes each key that the label leaves over, in the order of arrival. Returning true marks
        // the key as handled here.
        unconsumed.push_back(event.keyCode);
        return true;
    });
    UIText& label = Add<UIText>(root_, LINE);
    label.SetText(u"AAA");
    label.SetFocusable(UIComponent::FOCUSABLE);
    label.SetFocusableInTouchMode(true);
    KeyEvent letter = Key(KeyCode::A);
    letter.character = 'a';
    constexpr int DIGIT_1 = 2001;  // has no name in KeyCode, since the engine does not use it
    KeyEvent digit = Key(DIGIT_1);
    digit.character = '1';
    for (const bool selectable : {false, true}) {
        label.SetTextSelectable(selectable);
        Draw();
        ASSERT_TRUE(label.RequestFocus());
        if (selectable) {
            // With a selection, the deleting keys and the letters would have something to remove
            // or replace. The label must still leave both to others.
            label.SelectAllText();
        }
        for (const KeyEvent& key :
             {letter, digit, Key(KeyCode::BACKSPACE), Key(KeyCode::FORWARD_DELETE)}) {
            root_.DispatchKeyEvent(key);
        }
        // Takes the list and empties it for the second round. The order is compared as well, so no
        // key may be missing or reported twice.
        EXPECT_THAT(std::exchange(unconsumed, {}),
                    testing::ElementsAre(letter.keyCode, digit.keyCode, KeyCode::BACKSPACE,
                                         KeyCode::FORWARD_DELETE));
        EXPECT_EQ(label.GetText(), u"AAA");
    }
}

TEST_F(TextEditing, CharacterSetListenersTypeOnlyTheirSets) {
    using Digits = DigitsKeyEventListener;
    const std::pair<BaseKeyEventListener*, std::u16string> cases[] = {
        {&Make<NumberKeyEventListener>(), u""},  // the base class, whose set is empty
        {DateKeyEventListener::GetInstance(), u"1-./"},
        {TimeKeyEventListener::GetInstance(), u"1:p"},
        {DateTimeKeyEventListener::GetInstance(), u"1-/:p "},
        {DialerKeyEventListener::GetInstance(), u"1-+./N# "},
        {Digits::GetInstance(Digits::PLAIN), u"1"},
        {Digits::GetInstance(Digits::SIGNED), u"1-+"},
        {Digits::GetInstance(Digits::DECIMAL), u"1."},
        {Digits::GetInstance(Digits::SIGNED_DECIMAL), u"1-+."},
        {Digits::GetInstance(Digits::DigitsStyle{4}), u"1"},  // no such style: counts as PLAIN
    };
    for (const auto& [listener, typed] : cases) {
        UIText& text = MakeText(u"");
        text.SetEditable(true);
        // Tries each character that occurs in one of the sets, and an "x", which is in none. They
        // are sent in the order in which the expected strings list them, so the finished text can
        // be compared with the string directly.
        for (const char16_t unit : std::u16string(u"1-+./:pNx# ")) {
            // The listener is called directly and not through the focus. Its result tells whether
            // it accepted the character, and the comparison of the text afterwards proves that a
            // refused one was not inserted.
            EXPECT_EQ(listener->OnKeyDown(text, Key(KeyCode::A, NO_MODIFIER, unit)),
                      typed.find(unit) != typed.npos);
        }
        EXPECT_EQ(text.GetText(), typed);
    }
}

}  // namespace
}  // namespace KIVO::QOR
