// Selecting, selectable labels and the clipboard.
#include <functional>

#include "gmock/gmock.h"
#include "qor/editing/text_editing_fixture.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

// Letters are 10 wide, so without auto-select the tap at x = 21 would leave the cursor near offset
// 2. The first tap selects all 18 letters instead, and only the second one places the cursor.
TEST_F(TextEditing, AutoSelectLetsFirstTapSelectAll) {
    UIText& text = AddField(RepeatA(18), {0, 0, 200, 20});
    text.SetAutoSelectEnabled(true);
    touch_.Tap({21, 10});
    EXPECT_EQ(SelectionOf(text), Ends(0, 18));
    Draw();

    // Letter 9 begins at 90. Now the tap only moves the cursor.
    touch_.Tap({91, 5});
    EXPECT_EQ(SelectionOf(text), Ends(9, 9));
}

TEST_F(TextEditing, SelectionColorChangesAtOnce) {
    UIText& text = AddFocused(RepeatA(6));
    EXPECT_FALSE(text.HasOverlaps());
    text.SetSelectText(1, 4, Rgb(SK_ColorGREEN));
    EXPECT_TRUE(text.HasOverlaps());  // the letters lie over the highlight
    const RectT<int> highlight = GetInkBounds(SK_ColorGREEN);
    // If no highlight were drawn in either colour, the comparison below would pass with two empty
    // rectangles.
    ASSERT_GT(highlight.width, 0);

    text.SetSelectionColor(Rgb(SK_ColorRED));
    EXPECT_EQ(GetInkBounds(SK_ColorRED), highlight);

    text.ClearFocus();
    EXPECT_EQ(GetInkBounds(SK_ColorRED), RectT<int>());
    EXPECT_FALSE(text.HasOverlaps());
}

TEST_F(TextEditing, UnselectableLabelLosesSelection) {
    UIText& label = AddText(RepeatA(4));
    label.SetTextSelectable(true);
    Draw();
    label.RequestFocus();
    label.SelectAllText();
    ASSERT_TRUE(label.IsTextSelected());

    label.SetTextSelectable(false);

    EXPECT_FALSE(label.IsTextSelected());
    EXPECT_FALSE(label.IsFocusable());
}

TEST_F(TextEditing, SelectableLabelTakesFocusWithoutWarning) {
    UIText& label = AddText(u"AA", LINE);
    label.SetTextSelectable(true);
    Draw();
    // The capture spans gaining the focus, a tap, a selection set by code and losing the focus, so
    // a warning from a later redraw counts too.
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

TEST_F(TextEditing, TapEndsSelectionInLabel) {
    UIText& label = AddText(u"AAAA AAAA", LINE);
    label.SetTextSelectable(true);
    Draw();
    label.RequestFocus();
    Press(KeyCode::A, CTRL);
    EXPECT_EQ(SelectionOf(label), Ends(0, 9));
    Draw();
    // HandleTapUp calls PlaceCursor for a label only if it is selectable and has a selection, as
    // here. That call ends the selection.
    touch_.Tap({85, 10});
    EXPECT_FALSE(label.IsTextSelected());
    EXPECT_FALSE(label.GetCursorRect().IsEmpty());  // scrollers around the label can show it
}

// This label is clickable but not selectable. HandleTapUp therefore does not reach PlaceCursor,
// and the selection that code has set outlives the tap.
TEST_F(TextEditing, TapKeepsSelectionSetByHost) {
    UIText& label = AddText(u"AAAA AAAA", LINE);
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
    // Both taps hit the same point and differ only in what they meet: the first finds nothing
    // selected and selects all 9 characters, the second ends that selection.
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
    LongPress(label, {45, 30});
    touch_.Up();
    ASSERT_TRUE(label.IsTextSelected());

    // The tap only ends the selection.
    touch_.Tap({15, 70});
    Draw();
    EXPECT_FALSE(label.IsTextSelected());
    // Bringing a cursor into view would move the text, so the offset must still be exactly 600.
    EXPECT_EQ(label.GetScrollY(), 600);
}

TEST_F(TextEditing, LabelTakesNoInputAfterItWasSelectable) {
    UIText& label = AddText(RepeatA(30), LINE);
    const auto select = [&](bool on) { label.SetTextSelectable(on); };
    const auto editThenSelect = [&](bool on) {
        label.SetEditable(on);
        select(on);
    };
    const auto selectThenEdit = [&](bool on) {
        select(on);
        label.SetEditable(on);
    };
    // Whichever of the two setters runs last, none of the four flags may stay on. The label is
    // reused, so each round also starts from what the one before has left. The element type is
    // spelled out because the three lambdas have different types.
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
    // The host asks for clicks while the label is selectable. Turning that off may take back only
    // what selecting itself had switched on.
    label.SetClickable(true);
    label.SetLongClickable(true);
    label.SetTextSelectable(false);
    EXPECT_TRUE(label.IsClickable() && label.IsLongClickable());
}

TEST_F(TextEditing, UnselectableFieldCanBeEdited) {
    UIText& field = AddField(u"A");
    field.SetTextSelectable(false);
    Draw();
    // The only letter ends at 10, so a tap at 50 puts the cursor behind it. A cursor left at 0
    // would give BA.
    touch_.Tap({50, 10});
    Type(u"B");
    EXPECT_EQ(field.GetText(), u"AB");

    field.SetText(u"");
    EXPECT_EQ(field.GetSelectionEnd(), 0);  // the cursor does not stay beyond the text
}

// The clipboard. ----------------------------------------------------------------------------------

TEST_F(TextEditing, CutWithoutClipboardListenerKeepsText) {
    UIText& text = AddFocused(RepeatA(6), {0, 0, 200, 20});
    bool hasListener = false;
    // The second callback reads hasListener by reference, so the change further down takes effect
    // without setting the callbacks again.
    text.SetOnCopyFunctionCallback([](const std::u16string&) {}, [&] { return hasListener; });
    text.SetSelectText(1, 3);
    text.Cut();
    text.Copy();
    EXPECT_EQ(text.GetText(), RepeatA(6));
    // A copy that goes through moves the cursor behind the copied part, as the next test shows.
    // The unchanged ends thus prove that Copy did nothing either.
    EXPECT_EQ(SelectionOf(text), Ends(1, 3));

    hasListener = true;
    text.Cut();
    EXPECT_EQ(text.GetText(), RepeatA(4));
}

TEST_F(TextEditing, ShortcutsUseHostClipboard) {
    UIText& text = AddFocused(u"abcdef");
    std::u16string clipboard;
    text.SetOnCopyFunctionCallback([&](const std::u16string& part) { clipboard = part; });
    text.SetOnPasteFunctionCallback([&] { text.Insert(clipboard, UIText::AT_CURSOR); });

    // Copying "bc" puts the cursor behind it. The copy is pasted there.
    text.SetSelectText(3, 1);
    // The ends are given in reverse, 3 before 1, and still mean letters 1 and 2. The cursor lands
    // at 3, so the paste gives abc, bc, def.
    Press(KeyCode::C, CTRL);
    Press(KeyCode::V, CTRL);
    EXPECT_EQ(text.GetText(), u"abcbcdef");

    text.SetSelectText(0, 2);
    Press(KeyCode::X, CTRL);
    EXPECT_EQ(clipboard, u"ab");
    EXPECT_EQ(text.GetText(), u"cbcdef");

    Press(KeyCode::A, CTRL);
    EXPECT_EQ(SelectionOf(text), Ends(0, 6));
}

TEST_F(TextEditing, MenuUsesHostClipboard) {
    UIText& text = AddFocused(u"abc");
    std::u16string clipboard;
    text.SetOnCopyFunctionCallback([&](const std::u16string& part) { clipboard = part; });
    text.SetOnPasteFunctionCallback([&] { text.Insert(clipboard, UIText::AT_CURSOR); });

    text.SelectAllText();
    EXPECT_TRUE(text.OnTextMenuItemClick(UIText::MENU_CUT));
    EXPECT_EQ(text.GetText(), u"");
    // The result says that the item is known, not that it did something. This copy must leave the
    // clipboard alone, or the paste below could not bring abc back.
    EXPECT_TRUE(text.OnTextMenuItemClick(UIText::MENU_COPY));  // nothing is selected
    EXPECT_TRUE(text.OnTextMenuItemClick(UIText::MENU_PASTE_PLAIN));
    EXPECT_EQ(text.GetText(), u"abc");
    EXPECT_FALSE(text.OnTextMenuItemClick(UIText::MENU_PASTE_PLAIN + 1));  // there is no such item
}

TEST_F(TextEditing, PasswordCannotBeCopiedCutOrDragged) {
    const std::function<void(UIText&)> ways[] = {
        [](UIText& text) { text.SetTextConversion(UIText::ConversionType::PASSWORD); },
        [](UIText& text) {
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
        EXPECT_EQ(SelectionOf(text), Ends(0, 6));

        // The text is focused and selected, so it is the password check in HandleLongPressStart
        // that has to stop the drag. The shadow is looked for before the finger is lifted, since
        // lifting it ends a drag.
        LongPress(text, {30, 10});
        EXPECT_EQ(root_.GetDragShadow(), nullptr);
        touch_.Up();
        // The next round uses the same rectangle, and the callback of this field refers to copies,
        // which ends with the round.
        root_.RemoveComponent(&text);
    }
}

}  // namespace
}  // namespace KIVO::QOR
