// Drag and drop of selected text.
#include "gtest/gtest.h"
#include "qor/editing/text_editing_fixture.h"
#include "qor/layout/ui_directional_layout_manager.h"

namespace KIVO::QOR {
namespace {

TEST_F(TextEditing, DraggedTextFollowsFingerDespiteRootLayout) {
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
    Draw();  // a second frame must not move the shadow
    ASSERT_NE(root_.GetDragShadow(), nullptr);
    EXPECT_EQ(root_.GetDragShadow()->GetLocationOnScreen(), Vector2<int>(15 + 20, 10 + 20));
    EXPECT_EQ(target.GetLocationOnScreen(), Vector2<int>(15, 30));

    touch_.Up();  // over the target; the frames of the bubbles lie on top of it, but take no drop
    EXPECT_EQ(target.GetText(), RepeatA(17));
    // The text was inserted at the left side of its shadow, 20 pixels into the target: at offset 2.
    EXPECT_EQ(SelectionOf(target), Ends(10, 10));
}

TEST_F(TextEditing, DraggedSelectionIsCopiedIntoAnotherField) {
    UIText& target = AddField(u"AA", {0, 150, 200, 20});
    UIText& source = AddFocused(RepeatA(20) + FACE + RepeatA(3), {0, 0, 200, 40}, MULTIPLE_LINES);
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
    EXPECT_EQ(SelectionOf(target), Ends(26, 26));  // behind the inserted text
    EXPECT_TRUE(target.IsFocused());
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

    target.SetOnDragEventCallback([](auto&&...) { return true; });
    dropSourceOnTarget();
    EXPECT_EQ(target.GetText(), RepeatA(2 + 3));  // as before
}

TEST_F(TextEditing, SelectionDroppedOnItselfChangesNothing) {
    UIText& text = AddFocused(RepeatA(30), {0, 0, 200, 20});
    text.SetSelectText(30, 0);  // backwards, as with Shift and Home
    Draw();
    LongPress(text, {100, 10});
    ASSERT_NE(root_.GetDragShadow(), nullptr);
    touch_.Up();
    EXPECT_EQ(text.GetText(), RepeatA(30));
    EXPECT_EQ(SelectionOf(text), Ends(0, 30));
}

TEST_F(TextEditing, TremblingFingerLeavesSelectedTextUnchanged) {
    const std::u16string source = u"AAA AAAAA AAA";
    // The long press is at 66. Each movement ends inside the letters 4 to 8, between 40 and 90.
    for (const bool label : {false, true}) {
        for (const Ends& selected : {Ends(4, 9), Ends(0, 13)}) {
            for (const TouchPlayer::Point tremble : {TouchPlayer::Point{1, 0}, {-24, 3}, {23, 0}}) {
                SCOPED_TRACE(testing::Message() << label << selected.first << tremble.x);
                UIText& text = AddField(source, {0, 0, 200, 20});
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
    touch_.Move({1, 10});
    touch_.Up();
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
        for (float y = 10; y <= 160; y += 3) {
            touch_.Move({65, y});
        }
        Draw();
        ASSERT_NE(root_.GetDragShadow(), nullptr);
        EXPECT_TRUE(root_.GetDragShadow()->GetRect().Contains({65, 160, 0, 0}));
        touch_.Up();
        EXPECT_EQ(target.GetText(), longText.substr(dragged.first, dragged.second - dragged.first));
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
    for (int i = 0; i < 60; ++i) {
        Tick();
    }
    EXPECT_EQ(SelectionOf(text), Ends(4, 8));
    EXPECT_EQ(text.GetScrollY(), 0);

    touch_.Move({65, 50});
    for (int i = 0; i < 60; ++i) {
        Tick();
    }
    touch_.Up();
    // The dragged word has four letters.
    EXPECT_EQ(text.GetText().size(), longText.size() + 4);
    Type(u"N");  // the text can still be edited
    EXPECT_EQ(text.GetText().size(), longText.size() + 5);
}

}  // namespace
}  // namespace KIVO::QOR
