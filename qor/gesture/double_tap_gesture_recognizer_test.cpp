#include <chrono>

#include "gtest/gtest.h"
#include "testing/gesture_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

/// Box `a` recognizes taps and double taps. It has already had one tap, which is pending until a
/// second one can no longer follow. Box `b`, beside it, recognizes taps only.
class DoubleTapTest : public GestureFixture {
protected:
    DoubleTapTest() {
        AddTap(AddBox("b", {200, 0, 100, 100}));
        touch.Tap({1, 1});
        EXPECT_EQ(TakeEvents(), Lines{"a tap down 1,1"});
    }

    void ExpectTapOnBWorks() {
        touch.Tap({200, 0});
        EXPECT_EQ(TakeEvents(), (Lines{"b tap down 0,0", "b tap up 0,0", "b tap"}));
    }

    Box& box = AddBox("a", {0, 0, 100, 100});
    std::shared_ptr<DoubleTapGestureRecognizer> doubleTap = AddDoubleTap(box);
    std::shared_ptr<TapGestureRecognizer> tap = AddTap(box);
};

TEST_F(DoubleTapTest, SecondDownMakesDoubleTapAndThirdStartsAnew) {
    Advance(299ms);  // 1 ms before the time for a second tap ends
    touch.Down({50, 50});
    EXPECT_EQ(TakeEvents(), (Lines{"a double tap", "a tap cancel"}));
    touch.Up();
    touch.Tap({2, 2});
    EXPECT_EQ(TakeEvents(), Lines{"a tap down 2,2"});
    EXPECT_EQ(TakeEventsAfter(300ms), (Lines{"a tap up 2,2", "a tap"}));
}

TEST_F(DoubleTapTest, DownElsewhereTriggersPendingTap) {
    // The box may not take touches away from inner components. The pending tap wins all the same,
    // because its touch is over.
    box.mayIntercept = false;
    touch.Tap({200, 0});
    EXPECT_EQ(TakeEvents(),
              (Lines{"a tap up 1,1", "a tap", "b tap down 0,0", "b tap up 0,0", "b tap"}));
    touch.Tap({2, 2});
    EXPECT_EQ(TakeEvents(), Lines{"a tap down 2,2"});
}

TEST_F(DoubleTapTest, DoubleTapNeedsTheSamePointerId) {
    touch.Tap({2, 2}, /*id=*/3);
    EXPECT_EQ(TakeEvents(), (Lines{"a tap up 1,1", "a tap", "a tap down 2,2"}));
    touch.Tap({2, 2}, /*id=*/3);
    EXPECT_EQ(TakeEvents(), (Lines{"a double tap", "a tap cancel"}));
}

TEST_F(DoubleTapTest, SwipesHoldsAndDistantTapsMakeNoDoubleTap) {
    TakeEventsAfter(300ms);  // ends the pending tap
    box.rect = {0, 0, 200, 200};
    // Each case has a first touch that cannot begin a double tap: it moves by more than 8 pixels,
    // rests as long as for a long press, or is more than 100 pixels from the tap that follows.
    const struct {
        const char* first;
        TouchPlayer::Point from, to;
        std::chrono::milliseconds held;
        Lines tapEvents;
    } cases[] = {
        {"a swipe", {1, 1}, {1, 10}, 0ms, {"a tap down 1,1", "a tap cancel"}},
        {"a hold", {1, 1}, {1, 1}, 500ms, {"a tap down 1,1", "a tap up 1,1", "a tap"}},
        {"a far tap", {1, 102}, {1, 102}, 0ms, {"a tap down 1,102", "a tap up 1,102", "a tap"}},
    };
    for (const auto& [first, from, to, held, tapEvents] : cases) {
        SCOPED_TRACE(first);
        touch.Down(from);
        Advance(held);
        touch.Move(to);
        touch.Up();
        touch.Tap({1, 1});
        Lines expected = tapEvents;
        expected.emplace_back("a tap down 1,1");
        EXPECT_EQ(TakeEvents(), expected);
        EXPECT_EQ(TakeEventsAfter(300ms), (Lines{"a tap up 1,1", "a tap"}));
    }
}

TEST_F(DoubleTapTest, TremblingFingerMakesDoubleTap) {
    TakeEventsAfter(300ms);  // ends the pending tap
    touch.Down({10, 10});
    // The path of 30 pixels is too long for a single tap, but the finger stays where it is.
    for (int i = 0; i < 30; ++i) {
        touch.Move({i % 2 == 0 ? 11.0f : 10.0f, 10});
    }
    touch.Up();
    touch.Down({10, 10});
    EXPECT_EQ(TakeEvents(), (Lines{"a tap down 10,10", "a tap cancel", "a double tap"}));
}

TEST_F(DoubleTapTest, RemovedDoubleTapTriggersPendingTap) {
    box.detector.RemoveGestureRecognizer(doubleTap);
    EXPECT_EQ(TakeEvents(), (Lines{"a tap up 1,1", "a tap"}));
    ExpectTapOnBWorks();
}

TEST_F(DoubleTapTest, DoubleTapRemovedDuringUpLeavesTap) {
    TakeEventsAfter(300ms);  // ends the pending tap
    AddLongPress(box);       // must not win in place of the tap
    // The up cancels the drag, whose listener then removes the double tap.
    AddDrag<HorzVertDragGestureRecognizer>(box)->onCancel = [this](auto&) {
        box.detector.RemoveGestureRecognizer(doubleTap);
    };
    touch.Tap({1, 1});
    EXPECT_EQ(TakeEvents(), (Lines{"a drag down 1,1", "a tap down 1,1", "a tap up 1,1", "a tap"}));
}

TEST_F(DoubleTapTest, RemovedPendingTapIsCancelled) {
    box.detector.RemoveGestureRecognizer(tap);
    EXPECT_EQ(TakeEvents(), Lines{"a tap cancel"});
    touch.Tap({1, 1});  // the double tap has still been waiting for it
    EXPECT_EQ(TakeEvents(), Lines{"a double tap"});
}

TEST_F(DoubleTapTest, DestroyedOwnerReleasesItsRecognizers) {
    Release(box);
    RunTasks();
    EXPECT_EQ(doubleTap.use_count() + tap.use_count(), 2);  // only this test still holds them
    ExpectTapOnBWorks();
}

TEST_F(DoubleTapTest, InnermostDoubleTapUnderBothTapsWins) {
    TakeEventsAfter(300ms);  // ends the pending tap
    AddDoubleTap(AddBox("inner", {0, 0, 10, 10}));
    const struct {
        TouchPlayer::Point first, second;
        const char* winner;
    } cases[] = {
        {{1, 1}, {1, 1}, "inner double tap"},
        {{1, 1}, {50, 1}, "a double tap"},
        {{50, 1}, {1, 1}, "a double tap"},
        {{1, 1}, {1, 1}, "inner double tap"},
    };
    for (const auto& [first, second, winner] : cases) {
        touch.Tap(first);
        EXPECT_EQ(TakeEvents().size(), 1u);  // "a tap down"
        touch.Tap(second);
        EXPECT_EQ(TakeEvents(), (Lines{winner, "a tap cancel"}));
    }
}

}  // namespace
}  // namespace KIVO::QOR
