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
    touch.Up();
    EXPECT_EQ(TakeEvents(), (Lines{"a tap down 10,20", "a tap up 10,20", "a tap"}));
    ExpectPressStarts();
}

TEST_F(LongPressTest, MoveOrSecondFingerPreventsPress) {
    const std::function<void()> spoilers[] = {
        [&] {
            touch.Move({119, 120});  // 9 pixels, beyond the slop
        },
        [&] {
            touch.Tap({110, 110}, /*id=*/1);
        },
    };
    for (const auto& spoil : spoilers) {
        touch.Down({110, 120});
        spoil();
        EXPECT_EQ(TakeEventsAfter(600ms), Lines{});
        touch.Up();
    }
    ExpectPressStarts();
}

TEST_F(LongPressTest, PressFailsIfOwnerMovedAwayOrMayNotIntercept) {
    const std::function<void()> spoilers[] = {
        [&] { box.rect.x = 500; },
        [&] { box.mayIntercept = false; },
    };
    for (const auto& spoil : spoilers) {
        touch.Down({110, 120});
        spoil();
        Advance(500ms);
        box.rect.x = 100;
        box.mayIntercept = true;
        touch.Up();
        EXPECT_EQ(TakeEvents(), (Lines{"a tap down 10,20", "a tap up 10,20", "a tap"}));
    }
}

TEST_F(LongPressTest, InnerPressWinsUnlessOuterHasHigherPriority) {
    AddLongPress(AddBox("inner"));
    // In the second round, the outer box has the higher priority.
    for (const char* winner : {"inner press", "a press"}) {
        touch.Down({110, 120});
        EXPECT_EQ(TakeEventsAfter(500ms).front(), winner);
        touch.Up();
        box.priority = 1;
    }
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
