// Keys that type, edit, and move the cursor or the focus.
#include <utility>
#include <vector>

#include "gmock/gmock.h"
#include "qor/editing/char_set_key_event_listeners.h"
#include "qor/editing/text_editing_fixture.h"

namespace KIVO::QOR {
namespace {

TEST_F(TextEditing, EditEndIsReportedAtPressAndReleaseOfKey) {
    UIText& text = AddFocused(u"");
    int ends = 0;
    text.SetOnEditEndCallback([&] { ++ends; });
    Type(u"abcde");
    // Five letters, each with one report at the press and one at the release, make ten. A listener
    // cannot take the number of reports for the number of letters.
    EXPECT_EQ(ends, 2 * 5);
}

// No Draw is called between the keys, so each key has to work on the text and cursor that the
// previous key left, not on what was last laid out.
TEST_F(TextEditing, KeysTypeAndDeleteBeforeNextFrame) {
    UIText& text = AddFocused(u"");
    Type(u"abcde");
    Press(KeyCode::BACKSPACE);
    EXPECT_EQ(text.GetText(), u"abcd");

    // Deletes the whole emoji, nothing at the end, nothing at the start, and then the "a".
    text.Append(FACE);
    Press(KeyCode::BACKSPACE);
    Press(KeyCode::FORWARD_DELETE);
    Press(KeyCode::MOVE_HOME);
    Press(KeyCode::BACKSPACE);
    Press(KeyCode::FORWARD_DELETE);
    EXPECT_EQ(text.GetText(), u"bcd");
}

TEST_F(TextEditing, TypedLetterReplacesSelectionBeforeNextFrame) {
    UIText& text = AddFocused(u"");
    Type(u"bcd");
    Press(KeyCode::MOVE_HOME);
    // The two steps select "bc", offsets 0 to 2. The typed X takes the place of both letters, and
    // the selection collapses behind it at offset 1, in front of the "d".
    Press(KeyCode::DPAD_RIGHT, SHIFT);
    Press(KeyCode::DPAD_RIGHT, SHIFT);
    Type(u"X");
    EXPECT_EQ(text.GetText(), u"Xd");
    EXPECT_EQ(SelectionOf(text), Ends(1, 1));
}

TEST_F(TextEditing, FirstKeyAfterFirstFocusStartsAtEnd) {
    // Every case starts with the cursor at offset 4 of "abcd", and the X then shows where the key
    // has left it. Backspace gives "abc" and then "abcX". Forward delete finds nothing behind the
    // cursor. Left moves to offset 3, so the X lands before the "d". With Shift, Left selects the
    // "d", which the X replaces.
    const struct {
        int code;
        int modifiers;
        std::u16string result;
    } cases[] = {
        {KeyCode::BACKSPACE, 0, u"abcX"},
        {KeyCode::FORWARD_DELETE, 0, u"abcdX"},
        {KeyCode::DPAD_LEFT, 0, u"abcXd"},
        {KeyCode::DPAD_LEFT, SHIFT, u"abcX"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        // Each case needs a text of its own, because a text gets its first focus just once.
        UIText& text = AddText(u"abcd", LINE);
        text.SetEditable(true);
        Draw();
        // Nothing has set a selection yet. On focus, TextSelection::Update finds an editable text
        // whose selection start is Selection::NONE and sets both ends to the length of the text.
        text.RequestFocus();
        ASSERT_EQ(text.GetCursorPosition(), 4u);  // the first focus puts the cursor at the end
        Press(test.code, test.modifiers);
        Type(u"X");
        EXPECT_EQ(text.GetText(), test.result);
    }
}

// An emoji outside the basic plane takes two UTF-16 units. Deleting one unit would leave half a
// pair, which is no character. The rule has to hold in a password too, where the converted text is
// shown instead of the real one.
TEST_F(TextEditing, KeysDeleteWholeSurrogatePairsInPassword) {
    UIText& text = AddFocused(FACE + RepeatA(1) + FACE);
    text.SetTextConversion(UIText::ConversionType::PASSWORD);
    // Deletes the leading pair, so this relies on AddFocused leaving the cursor at offset 0. The
    // Backspace below needs MOVE_END first to reach the other pair.
    Press(KeyCode::FORWARD_DELETE);
    EXPECT_EQ(text.GetText(), RepeatA(1) + FACE);
    Press(KeyCode::MOVE_END);
    Press(KeyCode::BACKSPACE);
    EXPECT_EQ(text.GetText(), RepeatA(1));
}

TEST_F(TextEditing, KeysDeleteBothHalvesOfLineEnd) {
    // The offsets are a = 0, \r = 1, \n = 2 and b = 3. Backspace from 3 and forward delete from 1
    // both have to remove units 1 and 2 in one press, also in a single-line field, whose text can
    // still contain a line end.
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
    // The limit counts UTF-16 units, not visible characters: "ab" takes two and the emoji two
    // more, so the text is exactly full.
    text.SetMaxCharacters(4);
    text.SetSelectText(2, 2);
    Type(u"😀");
    EXPECT_EQ(text.GetText(), u"ab😀");

    text.SetMaxCharacters(5);  // leaves room for only half of the next pair
    // The text has 4 units and the pair needs 2, which makes 6 against a limit of 5. Filling the
    // one free unit would store a lone half, so the whole pair is dropped.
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
            // Puts the cursor back, so that no case depends on where the one before it ended.
            text.SetSelectText(17, 17);
            // The result has to tell whether the key was used. Otherwise the caller could not pass
            // an unused key on to others.
            EXPECT_EQ(
                text.DispatchKeyEvent(Key(test.code, test.modifiers | (shift ? int{SHIFT} : 0))),
                test.end != 17);
            // With Shift the start stays at 17 as the anchor and the end moves, so Shift+Left
            // gives (17, 16): the ends are not sorted here. Without Shift both ends move together.
            EXPECT_EQ(SelectionOf(text), Ends(shift ? 17 : test.end, test.end));
        }
    }
}

TEST_F(TextEditing, CursorDoesNotMoveIntoHint) {
    UIText& text = AddFocused(u"");
    text.SetHint(RepeatA(5));
    Draw();
    // The hint is displayed, but the text itself has length 0. The tap and the End key could both
    // take an offset from the displayed letters, and any offset above 0 would lie beyond the text.
    touch_.Tap({30, 10});
    Press(KeyCode::MOVE_END, SHIFT);
    EXPECT_EQ(SelectionOf(text), Ends(0, 0));
}

// These keys count as used even when there is nothing to delete, select or copy. Otherwise they
// would go on to other handlers just because the field happens to be empty.
TEST_F(TextEditing, EditingKeysAreConsumedInEmptyField) {
    UIText& field = AddFocused(u"");
    for (const int key : {KeyCode::BACKSPACE, KeyCode::FORWARD_DELETE}) {
        EXPECT_TRUE(field.DispatchKeyEvent(Key(key))) << key;
    }
    for (const int key : {KeyCode::A, KeyCode::C, KeyCode::V, KeyCode::X}) {
        EXPECT_TRUE(field.DispatchKeyEvent(Key(key, CTRL))) << key;
    }
    // The field has no use for Ctrl+Z, so it leaves that key to others.
    EXPECT_FALSE(field.DispatchKeyEvent(Key(KeyCode::Z, CTRL)));
}

TEST_F(TextEditing, EnterStopsInputInOnlyField) {
    int stops = 0;
    UIInputMethodWrapper::GetInstance()->GetCallback()->stopInput = [&](int) { return ++stops; };
    AddFocused(u"");
    // There is no other field to move the focus to, so Enter ends the input instead.
    Press(KeyCode::ENTER, NO_MODIFIER, '\n');
    Press(KeyCode::ENTER, SHIFT, '\n');  // does nothing in a single line
    EXPECT_EQ(stops, 1);
}

TEST_F(TextEditing, EnterFocusesNextFieldOrBreaksLine) {
    int stops = 0;
    UIInputMethodWrapper::GetInstance()->GetCallback()->stopInput = [&](int) { return ++stops; };
    UIText& first = AddFocused(u"");
    AddText(u"A", {0, 30, 100, 20}).SetTextSelectable(true);  // a label, which is passed over
    UIText& note = AddField(u"", {0, 60, 100, 40}, MULTIPLE_LINES);

    Press(KeyCode::ENTER, NO_MODIFIER, '\n');
    EXPECT_TRUE(note.IsFocused());
    EXPECT_EQ(first.GetText(), u"");

    Press(KeyCode::ENTER, NO_MODIFIER, '\n');
    // Exactly one line feed: the Enter that brought the focus here has added none of its own.
    EXPECT_EQ(note.GetText(), u"\n");
    EXPECT_EQ(stops, 0);
}

// With a listener set, plain Enter is an action even in a field of several lines. Shift+Enter
// remains the way to type a line break there. The Enter of the number pad follows the same rule.
TEST_F(TextEditing, ActionListenerReplacesLineBreakExceptWithShift) {
    UIText& note = AddFocused(u"", {0, 60, 100, 40}, MULTIPLE_LINES);
    int actions = 0;
    note.SetOnEditorActionListener([&](int) { return ++actions; });
    Press(KeyCode::NUMPAD_ENTER, NO_MODIFIER, '\n');
    EXPECT_EQ(actions, 1);
    EXPECT_EQ(note.GetText(), u"");

    Press(KeyCode::ENTER, SHIFT, '\n');
    EXPECT_EQ(note.GetText(), u"\n");
}

TEST_F(TextEditing, MultilineFieldIgnoresTabAndCtrlEnter) {
    UIText& note = AddFocused(u"", {0, 60, 100, 40}, MULTIPLE_LINES);
    // The event carries a tab character, yet the field must not type it. Returning false leaves
    // the key free for other uses.
    EXPECT_FALSE(note.DispatchKeyEvent(Key(KeyCode::TAB, NO_MODIFIER, '\t')));
    EXPECT_FALSE(note.DispatchKeyEvent(Key(KeyCode::ENTER, CTRL)));
    // A key that the field reports as unused must not leave it in the pressed state either, since
    // Enter can press a text, as with an uneditable one.
    EXPECT_FALSE(note.IsPressed());
}

TEST_F(TextEditing, ReleasedCenterKeyEndsPressOfField) {
    const struct {
        const char* name;
        bool multiple;
        int modifiers;  // released before the key
    } cases[] = {
        {"several lines", MULTIPLE_LINES, NO_MODIFIER},
        {"single line, with Ctrl", SINGLE_LINE, CTRL},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        UIText& field = AddFocused(u"", LINE, test.multiple);
        root_.DispatchKeyEvent(Key(KeyCode::DPAD_CENTER, test.modifiers));
        EXPECT_TRUE(field.IsPressed());
        // This release carries no modifiers, although the key went down with Ctrl in the second
        // case. If the release were checked for the same modifiers, that field would stay pressed.
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::DPAD_CENTER));
        EXPECT_FALSE(field.IsPressed());
    }
}

// The key goes down while the text is uneditable, where it starts a press, and comes up when the
// text is editable, where Enter has another meaning. The release has to end the press by the state
// in which it began, or the text would stay pressed.
TEST_F(TextEditing, ReleasedKeyEndsPressOfTextMadeEditableMeanwhile) {
    for (const int key : {KeyCode::DPAD_CENTER, KeyCode::ENTER}) {
        SCOPED_TRACE(key);
        UIText& text = AddFocused(u"");
        text.SetEditable(false);
        root_.DispatchKeyEvent(Key(key));
        EXPECT_TRUE(text.IsPressed());
        text.SetEditable(true);
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, key));
        EXPECT_FALSE(text.IsPressed());
    }
}

TEST_F(TextEditing, EnterActsOnKeyDownInItsField) {
    UIText& name = AddFocused(u"");
    UIText& password = AddField(u"", {0, 30, 100, 20});
    int actions = 0;
    password.SetOnEditorActionListener([&](int) { return ++actions; });

    KeyEvent enter = Key(KeyCode::ENTER, NO_MODIFIER, '\n');
    root_.DispatchKeyEvent(enter);  // moves the focus to `password`
    Type(u"A");                     // before Enter is released
    // The release of Enter must not act on the field that has the focus now.
    enter.action = KeyEvent::KEY_UP;
    root_.DispatchKeyEvent(enter);
    // Puts both fields into one string: nothing before the bar, so `name` got no text, and the "A"
    // behind it, so typing went to `password` as soon as Enter went down.
    EXPECT_EQ(name.GetText() + u'|' + password.GetText(), u"|A");
    EXPECT_EQ(actions, 0);

    // A complete new press does reach the listener. This shows that the count of 0 above comes
    // from ignoring the release, not from a listener that is never called.
    Press(KeyCode::ENTER, NO_MODIFIER, '\n');
    EXPECT_EQ(actions, 1);
}

TEST_F(TextEditing, HeldArrowStaysInItsText) {
    UIText& text = AddFocused(u"AAA");
    UIText& beside = AddField(u"AAA", {110, 0, 80, 20});
    text.SetSelectText(0, 0);
    // Three steps bring the cursor from 0 to 3. Later repeats have nowhere to go in the text, but
    // must still not move the focus to the field beside it.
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
    // The action moves the focus while Enter is down, so the repeats and the release of that same
    // key arrive at the button.
    text.SetOnEditorActionListener([&](int) { return button.RequestFocus(); });
    button.SetFocusableInTouchMode(true);

    Hold(KeyCode::ENTER, '\n');
    EXPECT_TRUE(button.IsFocused());
    EXPECT_EQ(clicks, 0);

    // This press begins on the button itself, so it clicks, and just once however many repeats it
    // has.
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
    WindowSceneManager& dialogWindow = OpenWindow(dialog);
    UIComponent& dialogButton = Add(dialog, {0, 0, 50, 20});
    dialogButton.SetClickable(true);
    dialogButton.SetOnClickCallback([&](UIComponent*) { ++clicks; });
    dialogButton.SetFocusableInTouchMode(true);
    dialogWindow.DoTraverseHierarchy();

    // The press begins on the button of the first window and ends on the button of the dialog.
    // Neither button sees a whole press, so the counter that they share stays at 0.
    KeyEvent enter = Key(KeyCode::ENTER, NO_MODIFIER, '\n');
    root_.DispatchKeyEvent(enter);
    EXPECT_TRUE(dialogButton.RequestFocus());
    // The held key now reaches the dialog.
    enter.keyDownDuration = 50;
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
    // The release of another key must not make the text forget that the arrow is held. Otherwise
    // the next repeat would pass for a new press, which leaves the text once the cursor is at its
    // end.
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::SHIFT_LEFT));
    // Nine repeats, from 50 to 450. The first press and two repeats take the cursor from 0 to 3,
    // so the others arrive while it is at the end.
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
    // The focus changes with each event, yet repeats that no component uses still have to arrive
    // here. The row advances just for Page Down, because && stops before the increment for other
    // keys.
    root_.SetOnUnconsumedKeyCallback([&](UIComponent*, const KeyEvent& event) {
        return event.keyCode == KeyCode::PAGE_DOWN && rows.at(++focusedRow)->RequestFocus();
    });

    KeyEvent key = Key(KeyCode::PAGE_DOWN);
    // The durations 0, 50, 100 and 150 move the focus from row 0 to row 4, the last one. A fifth
    // event would make rows.at throw.
    for (; key.keyDownDuration < 200; key.keyDownDuration += 50) {  // four events
        root_.DispatchKeyEvent(key);
    }
    EXPECT_EQ(focusedRow, 4u);
}

TEST_F(TextEditing, UneditableTextLeavesTypedKeysToOthers) {
    std::vector<int32_t> unconsumed;
    root_.SetOnUnconsumedKeyCallback([&](UIComponent*, const KeyEvent& event) {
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
    // The second round also selects the whole text, because a selection is what typing or deleting
    // would replace if the keys were wrongly used.
    for (const bool selectable : {false, true}) {
        label.SetTextSelectable(selectable);
        Draw();
        ASSERT_TRUE(label.RequestFocus());
        if (selectable) {
            label.SelectAllText();
        }
        for (const KeyEvent& key :
             {letter, digit, Key(KeyCode::BACKSPACE), Key(KeyCode::FORWARD_DELETE)}) {
            root_.DispatchKeyEvent(key);
        }
        // Checks the order as well as the keys, and empties the list for the next round.
        EXPECT_THAT(std::exchange(unconsumed, {}),
                    testing::ElementsAre(letter.keyCode, digit.keyCode, KeyCode::BACKSPACE,
                                         KeyCode::FORWARD_DELETE));
        EXPECT_EQ(label.GetText(), u"AAA");
    }
}

TEST_F(TextEditing, CharacterSetListenersTypeOnlyTheirSets) {
    using Digits = DigitsKeyEventListener;
    // Each string holds the accepted characters in the order in which the loop below sends them,
    // because it is also compared with the resulting text.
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
        for (const char16_t unit : std::u16string(u"1-+./:pNx# ")) {
            // The key code is the same for each unit, so the character alone has to decide. The
            // listener returns true just for the units of its set; the "x" belongs to none of
            // these sets.
            EXPECT_EQ(listener->OnKeyDown(text, Key(KeyCode::A, NO_MODIFIER, unit)),
                      typed.find(unit) != typed.npos);
        }
        EXPECT_EQ(text.GetText(), typed);
    }
}

}  // namespace
}  // namespace KIVO::QOR
