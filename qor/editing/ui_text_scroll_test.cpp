// When a text scrolls to its cursor, and when it keeps its scroll position.
#include <chrono>
#include <functional>
#include <memory>
#include <utility>

#include "gtest/gtest.h"
#include "qor/editing/text_editing_fixture.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

/// A text of 20 lines, of which three fit. It is scrolled by 49 pixels, so that a line is cut off.
/// The parameter tells whether it is a field or a label.
class ScrolledText : public TextEditing, public testing::WithParamInterface<bool> {
protected:
    // The member initializer of text_ has already run when this body starts, so the text exists
    // here. What the field and the label share is set first; only the field becomes editable as
    // well.
    ScrolledText() {
        text_.SetMultipleLine(true, /*updateConversion=*/true);
        text_.SetScrollable(true);
        text_.SetTextSelectable(true);
        const bool isField = GetParam();
        if (isField) {
            text_.SetEditable(true);
        }
        // ScrollTo clamps to the scroll range, which comes from the layout, so the text is laid
        // out first. 20 lines of 20 pixels in a box of 60 give a range of 340, and 49 lies within
        // it. It hides two lines and 9 pixels of the third.
        Draw();
        text_.ScrollTo(0, 49);
    }

    // Letters are 10 pixels wide, so 10 fit into a line of 100 and 200 letters make 20 lines.
    UIText& text_ = AddText(RepeatA(200), {0, 0, 100, 60});
};

// Runs every TEST_P of the class twice: with false for a label, and with true for a field.
INSTANTIATE_TEST_SUITE_P(FieldsAndLabels, ScrolledText, testing::Bool());

// Lays out twice with nothing changed that affects the lines. The scroll range is the same each
// time, so neither pass has a reason to clamp the position or to go back to the cursor.
TEST_P(ScrolledText, LayoutKeepsScrollPosition) {
    text_.RequestLayout();
    Draw();
    EXPECT_EQ(text_.GetScrollY(), 49);

    // Moves the component without resizing it, so the text box still shows three lines.
    text_.SetPosition({0, 20});
    text_.RequestLayout();
    Draw();
    EXPECT_EQ(text_.GetScrollY(), 49);
}

TEST_P(ScrolledText, EndOfDragKeepsScrollPosition) {
    Draw();
    // Five steps of -9 take the finger from y = 55 to y = 10, where it is then held.
    Drag({50, 55}, {0, -9}, 5);
    HoldStill({50, 10});
    // The reference for both checks below, read while the finger is still down. A value of 85,
    // which is 49 plus four steps of 9, would leave the remainder of 5 that the test needs.
    const int held = text_.GetScrollY();
    // The top line has lost 5 of its 20 pixels, and the finger lies on it. Lifting the finger must
    // not scroll that line into view.
    ASSERT_EQ(held % 20, 5);
    touch_.Up();
    EXPECT_EQ(text_.GetScrollY(), held);
    // A label may move on by itself, but no text moves back to its cursor.
    for (int frame = 0; frame < 100; ++frame) {
        Tick();
    }
    EXPECT_GE(text_.GetScrollY(), held);
}

TEST_P(ScrolledText, NewTextBeginsAtItsTop) {
    // One letter less makes this a different text, but it still has 20 lines and the same range of
    // 340. A position of 49 would still be valid, so the 0 below can't come from clamping.
    text_.SetText(RepeatA(199));
    Draw();
    EXPECT_EQ(text_.GetScrollY(), 0);
}

// Applies settings that the text already has. The cursor stays at offset 0 on the first line,
// which a scroll position of 100 puts out of view, so a setter that asks for a scroll to the
// cursor would bring the position back to 0.
TEST_F(TextEditing, UnchangedSettingsDoNotScrollToCursor) {
    UIText& text = AddFocused(RepeatA(200), {0, 0, 100, 60}, MULTIPLE_LINES);
    text.SetSelectText(0, 0);
    Draw();
    const auto setSameHint = [&] { text.SetHint(text.GetHint()); };
    const auto setSameLines = [&] { text.SetMultipleLine(true, /*updateConversion=*/true); };
    for (const auto& setAgain :
         std::initializer_list<std::function<void()>>{setSameHint, setSameLines}) {
        // Each setter starts from the same position, with a draw before it, so that the second
        // draw shows only what the setter has caused.
        text.ScrollTo(0, 100);
        Draw();
        setAgain();
        Draw();
        EXPECT_EQ(text.GetScrollY(), 100);
    }
}

TEST_F(TextEditing, TouchThatGivesFocusDoesNotScroll) {
    std::u16string lines = RepeatA(4);
    // Starts at 1 because the first line is already there. The 20 lines are 400 pixels high, so
    // the positions 200 and 100 used below are within the range of 340.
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
        // The x of 21 is nearest to the gap behind the second letter, so the cursor of the field
        // goes to 5 * 6 + 2 = 32. The label has its selection at 59, the end of the word selected
        // before.
        EXPECT_EQ(text.GetScrollY(), 100);
        // Line 6, at (100 + 30) / 20. In a label, a tap does not move the cursor.
        EXPECT_EQ(text.GetSelectionStart(), editable ? 32 : 59);
        // Each round places its text at the same spot, so the old one has to go before the next
        // round touches the screen.
        root_.RemoveComponent(&text);
    }
}

// 60 letters make six lines, which fill the height of 120 exactly. Offset 58 is on the last line,
// from 100 to 120, so at a height of 40 it is visible only if the text has scrolled.
TEST_F(TextEditing, SelectionStaysInViewWhenFieldShrinks) {
    UIText& text = AddFocused(RepeatA(60), {0, 0, 100, 120}, MULTIPLE_LINES);
    for (const int start : {58, 52}) {  // a cursor, and a selection
        // Undoes the shrinking of the round before; otherwise the text would not start unscrolled.
        text.SetHeight(120);
        text.SetSelectText(start, 58);
        Draw();
        ASSERT_EQ(text.GetScrollY(), 0);
        text.SetHeight(40);
        Draw();
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(58));
    }
}

// Scrolling to the cursor. ------------------------------------------------------------------------

TEST_F(TextEditing, TypingKeepsCursorInView) {
    for (const bool multiple : {false, true}) {
        SCOPED_TRACE(multiple);
        UIText& text = AddFocused(u"", {0, 0, 100, 40}, multiple);
        Type(RepeatA(45));
        Draw();
        // A single line scrolls only sideways and several lines only downwards, so the sum is the
        // one offset that applies. 45 letters need 450 pixels of width, or five lines of 20 in a
        // height of 40.
        EXPECT_GT(text.GetScrollX() + text.GetScrollY(), 0);
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(45));
        EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 1);
        // The cursor is opaque right after the edit and gone half a second later, which shows that
        // it still blinks after the scroll.
        Tick(500ms);
        EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);
    }
}

// Checks both writing directions, as a line from right to left scrolls to negative positions. From
// about the tenth letter on, the line no longer fits into 100 pixels and each letter scrolls it.
TEST_F(TextEditing, CursorStaysBesideLastLetterOfLongLine) {
    for (const std::u16string letter : {u"A", u"\u05d0"}) {
        UIText& text = AddFocused(u"", {0, 0, 100, 40}, SINGLE_LINE);
        int firstDistance = 0;
        for (int length = 1; length <= 45; ++length) {
            text.Insert(letter, UIText::AT_CURSOR);
            Draw();
            const int end = text.GetCursorPositionByOffset(length).x;
            const int distance = text.GetCursorLayer()->GetX() - end;
            // The first letter, before any scroll, sets the reference. The test needs no fixed
            // distance, only one that stays the same when the text and the cursor layer move.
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
        // The end may lie before the start. The first round goes from 50..40 to 50..100, and the
        // second from 50..60 to 50..0, so each crosses the start. 100 is the length of the text
        // and still a valid offset; a greater one would count as 0.
        text.SetSelectText(50, end);
        Draw();
        // No draw follows: the selection alone has changed, so the scroll has to happen within the
        // call.
        text.SetSelectText(50, past);
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(past)) << past;
    }
}

// Nine letters take 90 pixels, which fit into 100 but not into 60. The text then changes from one
// that is aligned in its box to one that overflows it, and the cursor behind the last letter has
// to end up inside the new width.
TEST_F(TextEditing, NarrowedFieldShowsCursorInEachAlignment) {
    for (const uint32_t alignment :
         {UIText::ALIGN_HORIZONTAL_CENTER | UIText::ALIGN_VERTICAL_CENTER,
          UIText::ALIGN_RIGHT | UIText::ALIGN_VERTICAL_CENTER}) {
        UIText& text = AddFocused(RepeatA(9), {0, 0, 100, 40});
        text.SetTextAlignment(alignment);
        text.SetSelectText(9, 9);
        Draw();
        Place(root_, text, {0, 0, 60, 40});  // narrower than before
        Draw();
        EXPECT_LE(text.GetCursorPositionByOffset(9).x, 60) << alignment;
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, ResizedFieldStaysScrolledAwayFromCursor) {
    for (const bool multiple : {false, true}) {
        UIText& text = AddFocused(u"", {0, 0, 100, 100}, multiple);
        // Either text overflows at every size used below: 11 lines are 220 pixels high, and 40
        // letters are 400 wide. Line breaks keep the number of lines the same at any width.
        Type(multiple ? std::u16string(10, u'\n') : RepeatA(40));
        Draw();
        const auto scroll = [&] { return text.GetScrollX() + text.GetScrollY(); };
        ASSERT_GT(scroll(), 0);

        // Changes first the height alone, then the width alone, then both. The cursor is at the
        // end of the text, so a resize that scrolls to it would give a sum above 0.
        for (const auto& [width, height] : {std::pair{100, 80}, {80, 80}, {90, 100}}) {
            text.ScrollTo(0, 0);
            Place(root_, text, {0, 0, width, height});
            Draw();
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
        for (const bool highlights : {false, true}) {
            SCOPED_TRACE(testing::Message() << focused << highlights);
            UIText& text = AddField(std::u16string(40, u'\n'), {0, 0, 100, 60}, MULTIPLE_LINES);
            if (focused) {
                text.RequestFocus();
            }
            text.SetSelectText(10, 10);
            Draw();
            // Line 10, which has the cursor, begins at 200. The field shows 180 to 240.
            text.ScrollTo(0, 180);
            // Like an observer that highlights words, replaces the new text by a rich text, and
            // restores the cursor.
            bool willHighlight = highlights;
            text.AddTextObserver(std::make_shared<UIText::TextObserver>(
                UIText::TextObserver{[&](const std::u16string& source, auto&&...) {
                    // Cleared before the text is replaced, so that a further call of the observer,
                    // caused by that replacement, does nothing.
                    if (std::exchange(willHighlight, false)) {
                        // Read before SetRichText replaces the text that the cursor belongs to.
                        const int cursor = text.GetSelectionEnd();
                        text.SetRichText(&Make<RichText>(source));
                        text.SetSelectText(cursor, cursor);
                    }
                }}));

            text.Insert(RepeatA(8), UIText::AT_CURSOR);
            // Checked before and after the draw, since the edit itself or the layout that follows
            // could scroll.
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
            label.ScrollTo(0, 200);
            label.SetText(std::u16string(50 + start, u'\n'));  // differs in each round
            label.SetSelectText(start, 50);
            Draw();
            EXPECT_EQ(label.GetScrollY(), top) << focused;
        }
        root_.RemoveComponent(&label);
    }
}

// 30 letters fill three lines of ten exactly, so the spaces follow a line that is already full.
TEST_F(TextEditing, TrailingSpacesKeepLastLineInView) {
    for (const char16_t letter : {u'A', u'\u05D0'}) {
        UIText& text = AddFocused(u"", {0, 0, 100, 40}, MULTIPLE_LINES);
        Type(std::u16string(30, letter) + u"   ");
        Draw();
        EXPECT_EQ(text.GetScrollY(), text.ComputeVerticalScrollRange()) << int{letter};
        // Without this, the check above would also pass for a text that has nothing to scroll.
        EXPECT_GT(text.GetScrollY(), 0);
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextEditing, TypingShowsCursorAtFractionalLineHeights) {
    // With these text sizes, lines end between two pixels.
    for (const int size : {11, 13, 17, 19, 22, 23, 26}) {
        // The first height grows with the text, while the fixed one makes it scroll once the lines
        // exceed 90 pixels.
        for (const int height : {int(MATCH_CONTENT), 90}) {
            for (const uint32_t alignment : {UIText::ALIGN_TOP, UIText::ALIGN_BOTTOM}) {
                SCOPED_TRACE(testing::Message() << size << ", " << height << ", " << alignment);
                UIText& text = AddFocused(u"", {0, 0, 60, height}, MULTIPLE_LINES);
                text.SetTextSize(size);
                text.SetTextAlignment(UIText::ALIGN_LEFT | alignment);
                text.SetLineSpacing(0.3f, 1);
                for (int letter = 0; letter < 25; ++letter) {
                    Type(u"A");
                    Draw();
                    // Checked after every letter, so that each wrap to a new line is covered and
                    // the message names the letter that failed.
                    ASSERT_EQ(text.GetCursorLayer()->GetAlpha(), 1) << letter;
                }
                root_.RemoveComponent(&text);
            }
        }
    }
}

// The line can't fit into the box. CheckTextScroll limits its step to the distance to the top of
// the line: on the first line that is 0, so nothing scrolls down although part of the line is
// hidden.
TEST_F(TextEditing, CursorShowsInFieldLowerThanItsLine) {
    for (const bool multiple : {false, true}) {
        UIText& text = AddFocused(u"", {0, 0, 100, 20}, multiple);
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
                UIText& text = AddText(std::u16string(200, letter), folded);
                text.SetMultipleLine(multiple, /*updateConversion=*/true);
                text.SetScrollable(true);
                if (editable) {
                    text.SetEditable(true);
                } else {
                    text.SetTextSelectable(true);
                }
                // Grows the box from 0 to 98 pixels in steps that mostly cut a line or a letter.
                // Position 0 is the start in both directions: from right to left, the range runs
                // from a negative value up to 0.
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
    // Has to be a reference: the message and the check below work out the index from the address
    // of the element.
    for (const auto& change : changes) {
        for (const bool multiple : {false, true}) {
            SCOPED_TRACE(testing::Message() << &change - changes << ", " << multiple);
            if (&change == &changes[2] && !multiple) {
                continue;  // the line spacing matters only between lines
            }
            // Both texts just fit: 36 letters make four lines, or 80 of 90 pixels, and 8 letters
            // take 80 of 100. The assertion below thus holds until the change makes the text grow.
            UIText& text = AddFocused(RepeatA(multiple ? 36 : 8), {0, 0, 100, 90}, multiple);
            text.SetSelectText(text.Length(), text.Length());
            Draw();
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
    // Without the focus, SetSelectText scrolls by itself, even if the offsets are unchanged, so no
    // draw is needed. Offset 4 is on the first line, 100 pixels above the box, which gives a step
    // of -100.
    text.SetSelectText(4, 4);
    EXPECT_EQ(text.GetScrollY(), 0);
}

TEST_F(TextEditing, LosingFocusDoesNotScrollToCursor) {
    UIText& text = AddField(RepeatA(200), {0, 0, 100, 60}, MULTIPLE_LINES);
    text.SetSelectText(4, 4);
    ASSERT_TRUE(text.RequestFocus());
    Draw();
    for (const int end : {4, 9}) {  // a cursor, and a selection
        // Both ranges are on the first line, which position 100 hides, so a scroll to either end
        // would change the position.
        text.SetSelectText(4, end);
        text.ScrollTo(0, 100);
        text.ClearFocus();
        EXPECT_EQ(text.GetScrollY(), 100);
        // Prepares the next round. Its own scrolling does not matter, as the position was checked
        // before.
        text.RequestFocus();
        Draw();
    }
}

TEST_F(TextEditing, FieldHeightStaysTheSameBeyondMaxLines) {
    UIText& text = AddField(u"A\nA\nA", {0, 0, 100, MATCH_CONTENT}, MULTIPLE_LINES);
    text.GetTextLayer()->SetFontPaddingStrategy(FontPaddingStrategy::OUTER_LINES);
    text.SetLineSpacing(5, 1);
    text.SetMaxLines(3);
    Draw();
    const int height = text.GetHeight();
    // The fourth line exceeds the maximum of three. The height must come out as if the text ended
    // with the third line, including the padding of the outer lines and the line spacing.
    text.SetText(u"A\nA\nA\nA");
    Draw();
    EXPECT_EQ(text.GetHeight(), height);
}

}  // namespace
}  // namespace KIVO::QOR
