#include <chrono>
#include <utility>

#include "gtest/gtest.h"
#include "testing/gesture_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

class LongPressTest : public GestureFixture {
protected:
    /// Presses the box at its local point (10, 20). The start of a press reports only this point:
    /// the point of the down and the offset are still 0.
    void ExpectPressStarts() {
        touch.Down({110, 120});
        EXPECT_EQ(TakeEventsAfter(500ms),
                  (Lines{"a press", "a press start 10,20 from 0,0 by 0,0", "a tap cancel"}));
    }
    /// Lifts the finger from the box's local point (10, 20). Without a press, that is a tap.
    void ExpectUpMakesTap() {
        touch.Up();
        EXPECT_EQ(TakeEvents(), (Lines{"a tap down 10,20", "a tap up 10,20", "a tap"}));
    }

    Box& box = AddBox("a", {100, 100, 50, 50});
    std::shared_ptr<TapGestureRecognizer> tap = AddTap(box);
    std::shared_ptr<LongPressGestureRecognizer> press = AddLongPress(box);
};

TEST_F(LongPressTest, StartsAfterHalfASecondAndFollowsFingerAnywhere) {
    ExpectPressStarts();
    touch.Move({300, 110});
    touch.Tap({110, 110}, /*id=*/1);  // another finger changes nothing now
    touch.Up();
    // The offset is the start point minus the present point.
    EXPECT_EQ(TakeEvents(), (Lines{"a press motion 200,10 from 10,20 by -190,10",
                                   "a press end 200,10 from 10,20 by 0,0", "a press up"}));
}

TEST_F(LongPressTest, HoldTimeCanBeSet) {
    press->SetEventTimeInterval(20'000);  // microseconds
    touch.Down({110, 120});
    EXPECT_EQ(TakeEventsAfter(20ms).front(), "a press");
}

TEST_F(LongPressTest, EarlierUpMakesTap) {
    touch.Down({110, 120});
    Advance(499ms);
    ExpectUpMakesTap();
    ExpectPressStarts();
}

TEST_F(LongPressTest, MoveBeyondSlopPreventsPress) {
    touch.Down({110, 120});
    touch.Move({119, 120});  // 9 pixels; the slop is 8
    EXPECT_EQ(TakeEventsAfter(600ms), Lines{});
    touch.Up();
    ExpectPressStarts();
}

TEST_F(LongPressTest, SecondFingerPreventsPress) {
    touch.Down({110, 120});
    touch.Tap({110, 110}, /*id=*/1);
    EXPECT_EQ(TakeEventsAfter(600ms), Lines{});
    touch.Up();
    ExpectPressStarts();
}

TEST_F(LongPressTest, PressFailsIfOwnerHasMovedAway) {
    touch.Down({110, 120});
    box.rect.x = 500;
    Advance(500ms);
    box.rect.x = 100;
    ExpectUpMakesTap();
}

TEST_F(LongPressTest, PressFailsIfOwnerMayNotIntercept) {
    touch.Down({110, 120});
    box.mayIntercept = false;
    Advance(500ms);
    box.mayIntercept = true;
    ExpectUpMakesTap();
}

TEST_F(LongPressTest, InnerPressWinsAtEqualPriority) {
    AddLongPress(AddBox("inner"));
    touch.Down({110, 120});
    EXPECT_EQ(TakeEventsAfter(500ms).front(), "inner press");
}

TEST_F(LongPressTest, OuterPressWinsWithHigherPriority) {
    AddLongPress(AddBox("inner"));
    box.priority = 1;
    touch.Down({110, 120});
    EXPECT_EQ(TakeEventsAfter(500ms).front(), "a press");
}

TEST_F(LongPressTest, LateTimerKeepsOrderOfPresses) {
    AddLongPress(AddBox("middle"));
    Box& inner = AddBox("inner");
    const auto innerPress = AddLongPress(inner);
    const struct {
        bool innerMayWin;
        int innerHoldTime;  // microseconds, or -1 for the usual half second
        const char* winner;
    } cases[] = {
        {true, -1, "inner press"},        // of equal hold times, the innermost wins
        {false, -1, "middle press"},      // the innermost may not win, so the next one does
        {true, 550'000, "middle press"},  // the shorter hold time wins, although both are over
    };
    for (const auto& [innerMayWin, innerHoldTime, winner] : cases) {
        inner.mayIntercept = innerMayWin;
        innerPress->SetEventTimeInterval(innerHoldTime);
        touch.Down({110, 120});
        // The clock jumps past all hold times at once.
        EXPECT_EQ(TakeEventsAfter(600ms).at(0), winner);
        touch.Up();
    }
}

TEST_F(LongPressTest, CancelOrAbortEndsPress) {
    const Lines end = {"a press end 10,20 from 10,20 by 0,0", "a press up"};
    ExpectPressStarts();
    touch.Cancel();
    EXPECT_EQ(TakeEvents(), end);
    ExpectPressStarts();
    box.detector.CancelGestures();
    EXPECT_EQ(TakeEvents(), end);
    touch.Up();
    ExpectPressStarts();
}

TEST_F(LongPressTest, TapRemovedByPressListenerIsCancelledOnce) {
    press->GetListener()->onLongPress = [this] {
        box.detector.RemoveGestureRecognizer(std::exchange(tap, nullptr));
    };
    touch.Down({110, 120});
    EXPECT_EQ(TakeEventsAfter(500ms),
              (Lines{"a tap cancel", "a press start 10,20 from 0,0 by 0,0"}));
}

TEST_F(LongPressTest, ListenerMayReleaseOwner) {
    press->GetListener()->onLongPress = [this] {
        Note(box, "goes");
        Release(box);
    };
    const std::weak_ptr<GestureRecognizer> link = std::exchange(press, nullptr);
    touch.Down({110, 120});
    EXPECT_EQ(TakeEventsAfter(500ms),
              (Lines{"a goes", "a press start 10,20 from 0,0 by 0,0", "a tap cancel"}));
    RunTasks();
    EXPECT_TRUE(link.expired());
    touch.Up();
    EXPECT_EQ(TakeEvents(), Lines{});
}

}  // namespace
}  // namespace KIVO::QOR
