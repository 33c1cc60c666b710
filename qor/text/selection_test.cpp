#include "qor/text/selection.h"

#include <utility>

#include "qor/text/paragraph/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using Range = std::pair<int, int>;

class SelectionTest : public LayoutFixture {
protected:
    SelectionTest() {
        selection_.SetSelectionCallback([this] { ++calls_; });
    }

    /// Sets the selection, and starts counting the calls of the callback anew.
    void Select(int start, int end) {
        selection_.SetSelection(start, static_cast<uint32_t>(end));
        calls_ = 0;
    }
    Range Selected() const {
        return {selection_.GetSelectionStart(), selection_.GetSelectionEnd()};
    }

    using Operation = bool (Selection::*)(const Selection::LayoutPointer&);

    /// Expects that the operation leads from one selection to the other, and that it reports a
    /// change only if there is one.
    void ExpectStep(Range from, Operation operation, Range to) {
        SCOPED_TRACE(testing::PrintToString(from) + " to " + testing::PrintToString(to));
        Select(from.first, from.second);
        EXPECT_EQ((selection_.*operation)(shared_), from != to);
        EXPECT_EQ(Selected(), to);
        EXPECT_EQ(calls_, from != to ? 1 : 0);
    }

    /// Lays out three lines: [0, 4), [4, 8) and, from right to left, [9, 12). Each letter is 10
    /// wide. The smiley takes the offsets 5 and 6.
    void LayOutThreeLines() { LayOut(u"aaa b" SMILEY u"b\n" ALEF BET GIMEL, 35); }

    bool MoveDown() { return selection_.MoveDown(shared_, static_cast<uint32_t>(text_.size())); }
    bool ExtendDown() {
        return selection_.ExtendDown(shared_, static_cast<uint32_t>(text_.size()));
    }

    const Selection::LayoutPointer shared_{&layout_, [](ConstLayout*) {}};
    Selection selection_;
    int calls_ = 0;
};

TEST_F(SelectionTest, CursorMovesByWholeCharacters) {
    LayOutThreeLines();
    ExpectStep({5, 5}, &Selection::MoveRight, {7, 7});
    ExpectStep({4, 4}, &Selection::MoveLeft, {3, 3});
    ExpectStep({0, 0}, &Selection::MoveLeft, {0, 0});
    ExpectStep({10, 10}, &Selection::MoveLeft, {11, 11});
}

TEST_F(SelectionTest, SelectionBecomesACursorAtOneOfItsSides) {
    LayOutThreeLines();
    ExpectStep({3, 1}, &Selection::MoveRight, {3, 3});
    ExpectStep({3, 1}, &Selection::MoveLeft, {1, 1});
    ExpectStep({9, 11}, &Selection::MoveLeft, {11, 11});
    // If its ends are on different lines, the direction of the start's line says which is left.
    ExpectStep({5, 1}, &Selection::MoveLeft, {1, 1});
    ExpectStep({10, 1}, &Selection::MoveLeft, {10, 10});
    ExpectStep({10, 1}, &Selection::MoveRight, {1, 1});
}

TEST_F(SelectionTest, ExtendingMovesOnlyTheEnd) {
    LayOutThreeLines();
    ExpectStep({8, 7}, &Selection::ExtendLeft, {8, 5});
    ExpectStep({2, 3}, &Selection::ExtendRight, {2, 4});
    ExpectStep({2, 0}, &Selection::ExtendLeft, {2, 0});
}

TEST_F(SelectionTest, UpKeepsTheColumnOrLeadsToTheStart) {
    LayOutThreeLines();
    ExpectStep({1, 5}, &Selection::MoveUp, {1, 1});
    ExpectStep({8, 7}, &Selection::ExtendUp, {8, 2});
    // From the first line, up leads to the start of the text.
    ExpectStep({2, 2}, &Selection::MoveUp, {0, 0});
    ExpectStep({8, 2}, &Selection::ExtendUp, {8, 0});
    ExpectStep({2, 0}, &Selection::MoveUp, {2, 0});  // its end is there already
    // From a line of the other direction, up leads to the start of the line above.
    ExpectStep({11, 11}, &Selection::MoveUp, {4, 4});
}

TEST_F(SelectionTest, EdgesAreThoseOfTheLineWithTheEnd) {
    LayOutThreeLines();
    ExpectStep({0, 5}, &Selection::MoveToLeftEdge, {4, 4});
    ExpectStep({0, 5}, &Selection::MoveToRightEdge, {8, 8});
    ExpectStep({0, 10}, &Selection::ExtendToLeftEdge, {0, 12});
    ExpectStep({0, 10}, &Selection::ExtendToRightEdge, {0, 9});
}

TEST_F(SelectionTest, SecondMoveDownKeepsTheColumnOfTheFirst) {
    LayOut(u"abcd\nx\nabcd\nx\nabcd", 100);
    Select(3, 3);
    // The column is 3, or the end of a shorter line. The last step leads to the end of the text.
    for (const int expected : {6, 10, 13, 17, 18}) {
        EXPECT_TRUE(MoveDown());
        EXPECT_EQ(Selected(), Range(expected, expected));
    }
    EXPECT_FALSE(MoveDown());
}

TEST_F(SelectionTest, ExtendingDownRemembersNoColumn) {
    LayOut(u"abcd\nx\nabcd", 100);
    Select(3, 3);
    // The second step starts from column 1, where "x" ends.
    for (const int expected : {6, 8}) {
        EXPECT_TRUE(ExtendDown());
        EXPECT_EQ(Selected(), Range(3, expected));
    }
}

TEST_F(SelectionTest, MovesToALineEndStayOnAWrappedLine) {
    struct Case {
        std::u16string text;
        Operation moveToLineEnd;
        /// The last offset on each line. The offset behind a wrapped line is on the next line.
        std::vector<int> ends;
    };
    for (const Case& c :
         {Case{u"aaa bbbb cc", &Selection::MoveToRightEdge, {3, 8, 11}},
          {u"aaaaaaaaaaaa", &Selection::MoveToRightEdge, {4, 9, 12}},
          {ALEF ALEF ALEF u" " BET BET BET BET, &Selection::MoveToLeftEdge, {3, 8}}}) {
        SCOPED_TRACE(testing::PrintToString(c.ends));
        LayOut(c.text, 50);
        Select(1, 1);
        for (size_t line = 0; line < c.ends.size(); ++line) {
            // A second press does not lead to the next line.
            for (int press = 0; press < 2; ++press) {
                (selection_.*c.moveToLineEnd)(shared_);
                EXPECT_EQ(selection_.GetSelectionEnd(), c.ends[line]);
            }
            MoveDown();
        }
        // And back, line by line.
        for (size_t line = c.ends.size(); line-- > 0;) {
            EXPECT_EQ(layout_.GetLineIndexByCharIndex(selection_.GetSelectionEnd()), line);
            selection_.MoveUp(shared_);
        }
    }
}

TEST_F(SelectionTest, MoveUpReachesAShorterWrappedLine) {
    LayOut(u"a bbbb\nx\nabcd", 40);
    // The column to keep is that of offset 13, which lies beyond the end of the first line.
    selection_.SetSelection(3, 3, selection_.GetColor(), /*columnOffset=*/13);
    EXPECT_TRUE(selection_.MoveUp(shared_));
    // The first line ends at offset 2, but a cursor there would be shown on the second line.
    EXPECT_EQ(Selected(), Range(1, 1));
}

TEST_F(SelectionTest, MovesWithoutALayoutReturnFalseExceptToEdges) {
    Select(1, 2);
    EXPECT_FALSE(selection_.MoveLeft(nullptr));
    EXPECT_FALSE(selection_.ExtendDown(nullptr, 5));
    EXPECT_TRUE(selection_.ExtendToLeftEdge(nullptr));
    EXPECT_EQ(Selected(), Range(1, Selection::NONE));
}

TEST_F(SelectionTest, CallbackFollowsSettingButNotClearing) {
    selection_.SetSelectionCallback({});  // ignored: the callback of the fixture stays
    selection_.SelectAll(7, Colors::RgbPalette::Red());
    selection_.SetSelection(0, 7u);
    selection_.ClearSelection();
    EXPECT_EQ(calls_, 2);  // for SelectAll and SetSelection
}

TEST_F(SelectionTest, ColourStaysUntilTheSelectionIsCleared) {
    EXPECT_EQ(selection_.GetColor().AsArgbInt(), 0x330A59F7u);  // the default

    selection_.SelectAll(7, Colors::RgbPalette::Red());
    selection_.SetSelection(0, 7u);
    EXPECT_EQ(selection_.GetColor(), Colors::RgbPalette::Red());

    selection_.ClearSelection();
    EXPECT_EQ(Selected(), Range(Selection::NONE, Selection::NONE));
    EXPECT_EQ(selection_.GetColor(), Colors::RgbPalette::Blue());  // not the default
}

}  // namespace
}  // namespace KIVO::QOR
