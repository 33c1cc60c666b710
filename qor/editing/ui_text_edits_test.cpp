// Edits of a text: what they change and report, and what limits and filters let through.
#include <array>
#include <climits>
#include <functional>
#include <memory>

#include "gtest/gtest.h"
#include "qor/editing/char_input_filter.h"
#include "qor/editing/length_filter.h"
#include "qor/editing/text_editing_fixture.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/text/rich/rich_text.h"
#include "testing/host_owned.h"

namespace KIVO::QOR {
namespace {

/// The three numbers with which a change of the text is reported.
using ChangeNumbers = std::array<int, 3>;

struct RecordingEditor : UITextFieldHelper {
    void OnEditingTextChange(int start, int before, int after) override {
        reported = {start, before, after};
    }
    /// The start of the change, the number of old units, and the number of new units there.
    ChangeNumbers reported{};
};

TEST_F(TextEditing, EachEditIsReportedToObserversAndEditor) {
    // Each case begins with "abcdef" and the cursor at its end.
    const struct {
        const char* name;
        std::function<void(UIText&)> edit;
        std::u16string result;
        int cursor;
        /// What the observers get: the start, the old length of the text, and the number of added
        /// units, or minus that of deleted ones.
        ChangeNumbers observed;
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
         .observed = {9, 6, 2},  // the start that the caller has passed
         .reported = {6, 0, 2}},
        {.name = "inserted over a backward selection",
         .edit =
             [](UIText& t) {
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
         .observed = {4, 6, -INT_MAX},  // the count that the caller has passed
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
         .observed = {1, 6, 3 - 1},  // Replace subtracts the added units from the deleted ones
         .reported = {1, 3, 1}},
        {.name = "inserted for a backward range",
         .edit = [](UIText& t) { t.Replace(u"X", 5, 2); },
         .result = u"abXcdef",
         .cursor = 3,
         .observed = {2, 6, 0 - 1},
         .reported = {2, 0, 1}},
        {.name = "deleted after an empty selection",
         .edit =
             [](UIText& t) {
                 t.SetSelectText(0, 3);
                 t.SetSelectText(2, 2);
                 t.Delete(1, /*backward=*/true, 2);
             },
         .result = u"acdef",
         .cursor = 1,
         .observed = {2, 6, -1},
         .reported = {1, 1, 0}},
    };
    for (const bool rich : {false, true}) {
        for (const auto& test : cases) {
            SCOPED_TRACE(testing::Message() << test.name << ", rich " << rich);
            UIText& text = MakeText(u"abcdef");
            auto* editor = new RecordingEditor();
            text.SetEditor(editor);
            text.SetEditable(true);
            if (rich) {
                text.SetRichText(&Make<RichText>(u"abcdef"));
            }
            ChangeNumbers observed{};
            text.AddTextObserver(std::make_shared<UIText::TextObserver>(
                UIText::TextObserver{[&](auto&, int start, int before, int count) {
                    observed = {start, before, count};
                }}));

            test.edit(text);

            EXPECT_EQ(text.GetDisplayText(), test.result);
            EXPECT_EQ(text.IsRichText(), rich);
            EXPECT_EQ(SelectionOf(text), Ends(test.cursor, test.cursor));
            EXPECT_EQ(observed, test.observed);
            EXPECT_EQ(editor->reported, test.reported);
        }
    }
}

TEST_F(TextEditing, AddedTextIsCutToCharacterLimit) {
    UIText& text = AddFocused(u"abcd");
    text.SetMaxCharacters(5);
    text.Append(FACE);  // two units, for which there is no room
    EXPECT_EQ(text.GetText(), u"abcd");

    text.Append(u"XYZ");  // only the "X" fits
    text.Insert(u"W", 0);
    EXPECT_EQ(text.GetText(), u"abcdX");
}

TEST_F(TextEditing, SelectionMakesRoomForInsertedText) {
    UIText& text = AddFocused(u"abcde");
    text.SetMaxCharacters(5);
    text.SetSelectText(1, 3);
    text.Insert(u"123", 0);  // replaces "bc", so two letters fit
    EXPECT_EQ(text.GetText(), u"a12de");
}

TEST_F(TextEditing, InsertDeletesSelectionOfTooLongText) {
    UIText& text = AddFocused(u"abcde");
    text.SetMaxCharacters(5);
    text.Replace(u"long", 0, 1);  // ignores the limit
    EXPECT_EQ(text.GetText(), u"longbcde");

    text.SetSelectText(0, 1);
    text.Insert(u"!", 0);  // has no room, even without the selected "l"
    EXPECT_EQ(text.GetText(), u"ongbcde");
}

TEST_F(TextEditing, CursorIsBehindFilteredText) {
    CharInputFilter& digits = Make<CharInputFilter>(u"[0-9]");
    LengthFilter& five = Make<LengthFilter>(5);
    UIText& text = MakeText(u"1234");
    auto* editor = new RecordingEditor();
    text.SetEditor(editor);
    text.SetEditable(true);
    text.AddInputFilter(&digits);
    text.AddInputFilter(&five);

    // The filters keep the digits 7 and 8, and cut the text off after five characters. So the
    // editor hears that the whole text was replaced.
    text.Replace(u"a7b8", 1, 1);
    EXPECT_EQ(text.GetText(), u"17823");
    EXPECT_EQ(SelectionOf(text), Ends(3, 3));
    EXPECT_EQ(editor->reported, (ChangeNumbers{0, 4, 5}));
}

TEST_F(TextEditing, LabelAcceptsOnlyAppend) {
    UIText& label = AddText(u"ab");
    label.Insert(u"X", 0);
    label.Delete(1, /*backward=*/false, 0);
    label.DeleteText(0, 1);
    label.Replace(u"X", 0, 1);
    label.Append(u"c");
    EXPECT_EQ(label.GetText(), u"abc");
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
    rich.Delete(3, 6);

    text.Cut();

    // Of the selection, the "c" was left.
    EXPECT_EQ(copied, u"c");
    EXPECT_EQ(rich.GetText(), u"ab");
}

TEST_F(TextEditing, BubblesAreFreeAfterObserverDestroysText) {
    auto text = MakeHostOwned<UIText>();
    text->SetEditable(true);
    Place(root_, *text, LINE);
    Draw();
    text->RequestFocus();
    text->AddTextObserver(std::make_shared<UIText::TextObserver>(
        UIText::TextObserver{[&](auto&&...) { text.reset(); }}));

    Type(u"A");
    EXPECT_EQ(text, nullptr);
    Draw();
    EXPECT_TRUE(Controller().IsInvalid());  // no text has the bubbles
}

TEST_F(TextEditing, TypingIntoFullTextChangesNothing) {
    UIText& text = AddFocused(u"abcd");
    text.AddInputFilter(&Make<LengthFilter>(4));
    text.SetSelectText(1, 1);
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
    EXPECT_EQ(text.GetDisplayText(), u"Aone\uFEFF two B");
}

TEST_F(TextEditing, RefusedInputDoesNotDeleteSelection) {
    UIText& text = AddFocused(u"123");
    text.AddInputFilter(&Make<CharInputFilter>(u"[0-9]"));
    text.SelectAllText();
    Type(u"A");
    EXPECT_EQ(text.GetText(), u"123");
    Type(u"4");
    EXPECT_EQ(text.GetText(), u"4");
}

}  // namespace
}  // namespace KIVO::QOR
