// Long presses on a text.
#include <cstdint>
#include <utility>

#include "gtest/gtest.h"
#include "qor/editing/text_editing_fixture.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {
namespace {

TEST_F(TextEditing, WordsEndAtSpacesAndLineFeeds) {
    // At the space behind a word, that word is selected. Where there is no word, the space before
    // `index` is selected, or nothing if there is no space.
    const struct {
        std::u16string source;
        uint32_t index;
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
    touch_.Move({10, 10});
    touch_.Up();
    EXPECT_EQ(SelectionOf(label), Ends(1, 9));
}

TEST_F(TextEditing, LongPressOnlyFocusesPlainLabel) {
    UIText& label = AddText(RepeatA(4));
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
    LongPress(text, {90, 10});
    touch_.Up();
    EXPECT_EQ(SelectionOf(text), Ends(5, 5));
}

TEST_F(TextEditing, LongPressInPasswordSelectsAll) {
    UIText& text = AddFocused(u"AA AA");
    text.SetTextInputType(UIText::INPUT_CLASS_PASSWORD);
    Draw();
    LongPress(text, {5, 10});
    EXPECT_EQ(SelectionOf(text), Ends(0, 5));
}

TEST_F(TextEditing, LongPressBesideTextShowsKeyboard) {
    int keyboards = 0;
    Window().SetStartInputMethodCallback([&] { ++keyboards; });
    for (const std::u16string source : {u"", u"AA", u"AA\n\n\n\n\n\n\n\n\nAA"}) {
        UIText& text = AddField(source, {0, 0, 100, 60}, MULTIPLE_LINES);
        LongPress(text, {90, 10});
        touch_.Up();
        EXPECT_EQ(std::exchange(keyboards, 0), 1);
        Type(u"B");
        EXPECT_EQ(text.GetText(), source + u"B");
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, SelectionDraggedBeyondEdgeGrowsSlowly) {
    // The selection grows by letters in a single line, or else by lines of ten letters.
    for (const bool multiple : {false, true}) {
        SCOPED_TRACE(multiple);
        std::u16string source = RepeatA(500);
        if (multiple) {
            for (size_t i = 10; i < source.size(); i += 11) {
                source[i] = u'\n';
            }
        }
        UIText& text = AddField(u"AA " + source, {0, 0, 100, 60}, multiple);
        LongPress(text, {15, 10});
        const TouchPlayer::Point beyond =
            multiple ? TouchPlayer::Point{50, 150} : TouchPlayer::Point{190, 10};
        touch_.Move(beyond);
        HoldStill(beyond);
        const int start = SelectionOf(text).second;
        EXPECT_LE(start, multiple ? 45 : 12);  // about what the field shows

        for (int frame = 0; frame < 60; ++frame) {  // a second
            Advance(FRAME);
            Draw();
            touch_.Move(beyond);
            touch_.Move(beyond);  // more moves must not make it grow faster
        }
        // In that second, the selection grows by some 10 lines of 11 units, or 25 letters.
        const int steps = (SelectionOf(text).second - start) / (multiple ? 11 : 1);
        EXPECT_GT(steps, 5);
        EXPECT_LT(steps, 40);
        touch_.Up();
        root_.RemoveComponent(&text);
    }
}

}  // namespace
}  // namespace KIVO::QOR
