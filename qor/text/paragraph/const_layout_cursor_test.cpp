#include <cstdint>
#include <utility>

#include "qor/text/paragraph/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using Direction = CursorMoveDirection;
using Offsets = std::vector<uint32_t>;

/// Each glyph is 10 pixels wide. The second argument of LayOut is the width of the layout.
class CursorTest : public LayoutFixture {
protected:
    CursorTest() { paint_.SetTextAlignment(ALIGN_START); }

    /// Moves the cursor from `from` until a step leads nowhere. Returns all offsets at which it
    /// stops.
    Offsets Walk(uint32_t from, Direction direction) const {
        Offsets stops;
        do {
            stops.push_back(from);
            from = layout_.GetOffsetByMoveDirection(from, direction);
        } while (from != stops.back() && stops.size() < 50);
        return stops;
    }

    uint32_t Length() const { return static_cast<uint32_t>(text_.size()); }
};

TEST_F(CursorTest, CursorFollowsTheDirectionOfEachRun) {
    LayOut(u"a" ALEF BET GIMEL u"b", 100);
    // The Hebrew letters run from 40 back to 10, so offset 2, behind the first of them, is at 30.
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 30, 20, 40, 50));
    EXPECT_FALSE(layout_.IsRtlChar(0));
    EXPECT_TRUE(layout_.IsRtlChar(3));
    EXPECT_FALSE(layout_.IsRtlChar(5));

    LayOut(ALEF u"abc" BET, 100);
    // The line starts at the right, and "abc" runs from 60 to 90.
    EXPECT_THAT(CursorXs(), ElementsAre(100, 90, 70, 80, 60, 50));

    // The Hebrew text runs from 70 back to 10. In it, "12" runs from 30 to 50.
    LayOut(u"a" ALEF u" 12 " BET u"b", 100);
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 60, 50, 40, 30, 20, 70, 80));
}

TEST_F(CursorTest, CursorCanStandInTheMiddleOfALigature) {
    // "fi" is one glyph, from 10 to 20.
    LayOut(u"afi", 100);
    EXPECT_THAT(CursorXs(), ElementsAre(0, 10, 15, 20));
    EXPECT_EQ(layout_.GetCursorXPosByOffset(99), 20);
}

TEST_F(CursorTest, StepsAndClicksStopOnlyBetweenClusters) {
    const std::u16string highSurrogate(1, 0xD83D);
    const std::u16string lowSurrogate(1, 0xDE00);
    // Each text has the offsets at which the cursor can stop.
    for (const auto& [text, stops] : std::vector<std::pair<std::u16string, Offsets>>{
             {u"ax\u0301b", {0, 1, 3, 4}},
             {u"a" SMILEY SMILEY, {0, 1, 3, 5}},
             {u"a" + highSurrogate + u"b" + lowSurrogate, {0, 1, 2, 3, 4}},
             {u"a" + highSurrogate, {0, 1, 2}},
             {u"aaa bbb", {0, 1, 2, 3, 4, 5, 6, 7}},
             {u"a\n\nb\n", {0, 1, 2, 3, 4, 5}},
             {u"aaaa" SMILEY u"bb", {0, 1, 2, 3, 4, 6, 7, 8}},
             // In runs against the line's direction.
             {u"a" ALEF u"\u05B8b", {0, 1, 3, 4}},
             {u"a" ALEF SMILEY BET u"\u05B8", {0, 1, 2, 4, 6}},
             {ALEF u"a" SMILEY u"x\u0301" BET, {0, 1, 2, 4, 6, 7}},
             {u"a" ALEF u"12" BET, {0, 1, 2, 3, 4, 5}},
             {ALEF u"12" BET u"a", {0, 1, 2, 3, 4, 5}},
             // A direction mark has no width, so the cursor steps over it.
             {u"a\u200F" ALEF BET, {0, 2, 3, 4}},
             {ALEF u"\u200Eab", {0, 2, 3, 4}},
         }) {
        for (const bool multipleLine : {true, false}) {
            SCOPED_TRACE(testing::PrintToString(stops));
            paint_.SetMultipleLine(multipleLine);
            LayOut(text, 55);
            EXPECT_EQ(Walk(0, Direction::AFTER), stops);
            EXPECT_EQ(Walk(Length(), Direction::BEFORE), Offsets(stops.rbegin(), stops.rend()));
            for (float x = -5; x < 65; x += 2.5f) {
                EXPECT_THAT(stops, testing::Contains(layout_.GetCursorOffsetByXPos(0, x))) << x;
            }
        }
    }
}

TEST_F(CursorTest, StepCrossesTheWholeEllipsis) {
    paint_.SetMaxLines(1);
    paint_.SetTruncationMode(QORPaint::TRUNCATE_MIDDLE);
    for (const std::u16string& text : {std::u16string(8, u'a'), std::u16string(8, ALEF[0])}) {
        // The line shows two letters, the ellipsis in place of four, and two letters.
        LayOut(text, 50);
        EXPECT_THAT(Walk(0, Direction::AFTER), ElementsAre(0, 1, 2, 6, 7, 8));
        EXPECT_THAT(Walk(8, Direction::BEFORE), ElementsAre(8, 7, 6, 2, 1, 0));
    }
}

TEST_F(CursorTest, LeftAndRightFollowTheDirectionOfTheLine) {
    // The first line has the offsets 0 to 2, and the second, from right to left, 3 to 5.
    LayOut(u"ab\n" ALEF BET, 100);
    EXPECT_EQ(layout_.GetOffsetByMoveDirection(1, Direction::LEFT), 0u);
    EXPECT_EQ(layout_.GetOffsetByMoveDirection(1, Direction::RIGHT), 2u);
    EXPECT_EQ(layout_.GetOffsetByMoveDirection(4, Direction::LEFT), 5u);
    EXPECT_EQ(layout_.GetOffsetByMoveDirection(4, Direction::RIGHT), 3u);
    EXPECT_EQ(layout_.GetOffsetByMoveDirection(4, static_cast<Direction>(6)), 0u);  // unknown
}

TEST_F(CursorTest, UpAndDownKeepTheXAndReachTheEnds) {
    // Each step keeps the x of the offset from which it starts. So behind the short line in the
    // middle, the cursor goes on at the x where that line ends.
    LayOut(u"abcd\nx\nabcd", 100);
    EXPECT_THAT(Walk(3, Direction::DOWN), ElementsAre(3, 6, 8, 11));
    EXPECT_THAT(Walk(10, Direction::UP), ElementsAre(10, 6, 1, 0));
}

TEST_F(CursorTest, ClickBehindAWrappedLineStaysOnThatLine) {
    struct Case {
        std::u16string text;
        Offsets ends;  // for each line, the offset that a click behind it finds
    };
    for (const Case& c : {Case{u"aaa bbb ccc", {3, 7, 11}},
                          {u"aaaaaaaaaaaa", {4, 9, 12}},
                          {u"aaaa" SMILEY u"bbb\nc", {4, 9, 11}},
                          {ALEF ALEF ALEF u" " BET BET BET, {3, 7}},
                          {u"aa " ALEF BET GIMEL GIMEL u" a", {2, 7, 9}}}) {
        SCOPED_TRACE(testing::PrintToString(c.ends));
        LayOut(c.text, 50);
        ASSERT_EQ(layout_.GetLineCount(), c.ends.size());
        const bool rtl = layout_.IsLineMainDirectionRTL(0);
        Offsets ends;
        for (uint32_t line = 0; line < layout_.GetLineCount(); ++line) {
            ends.push_back(layout_.GetCursorOffsetByXPos(line, rtl ? -1000.0f : 1000.0f));
            EXPECT_EQ(layout_.GetLineIndexByCharIndex(ends.back()), line);
        }
        EXPECT_EQ(ends, c.ends);
    }
}

TEST_F(CursorTest, UpAndDownStayBeforeTheEndOfAWrappedLine) {
    // The lines start at the offsets 0, 4 and 9.
    LayOut(u"aaa bbbb ccc", 50);
    EXPECT_THAT(Walk(12, Direction::UP), ElementsAre(12, 7, 3, 0));
    EXPECT_THAT(Walk(3, Direction::DOWN), ElementsAre(3, 7, 12));
}

TEST_F(CursorTest, ClickFindsTheNearestCursorPlace) {
    // The lines are "aaa ", "bbb", and two Hebrew letters from x = 50 back to 30.
    LayOut(u"aaa bbb\n" ALEF BET, 50);
    const float second = layout_.GetLineStartY(1);
    struct Case {
        float x;
        float y;
        uint32_t offset;
    };
    for (const Case& c : {Case{14, -100, 1},
                          {15, 1, 2},
                          {14, second, 1},  // the edge still belongs to the first line
                          {14, second + 1, 5},
                          {-3e9f, second + 1, 4},
                          {3e9f, second + 1, 7},
                          {41, 1000, 9},
                          {0, 1000, 10}}) {
        EXPECT_EQ(layout_.GetCursorOffsetByCoords(c.x, c.y), c.offset) << c.x << ", " << c.y;
    }
    EXPECT_EQ(layout_.GetCursorCoordsByOffset(4), Vector2<float>(0, second));
    EXPECT_EQ(layout_.GetLineIndexByCharIndex(7), 1u);
    EXPECT_EQ(layout_.GetLineIndexByCharIndex(99), 2u);
    EXPECT_EQ(layout_.GetCursorOffsetByXPos(3, 20), 0u);  // there is no line 3
}

}  // namespace
}  // namespace KIVO::QOR
