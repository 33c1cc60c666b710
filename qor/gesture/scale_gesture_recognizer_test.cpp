#include <chrono>

#include "gtest/gtest.h"
#include "testing/gesture_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

class ScaleTest : public GestureFixture {
protected:
    ScaleTest() { AddScale(box); }

    /// Puts fingers down at (100, 100) and at `second`, and moves the second one until the pinch
    /// starts.
    void StartPinch(TouchPlayer::Point second) {
        touch.Down({100, 100});
        touch.Down(second, /*id=*/1);
        touch.Move(second + TouchPlayer::Point(9, 0), /*id=*/1);
        EXPECT_EQ(TakeEvents().size(), 1u);  // "a pinch start"
    }

    Box& box = AddBox("a", {10, 10, 900, 900});
};

TEST_F(ScaleTest, StartsBeyondSlopInWholePixels) {
    touch.Down({100.9f, 100});
    touch.Down({160, 180}, /*id=*/1);
    touch.Move({168.9f, 180}, /*id=*/1);  // 8 whole pixels: not beyond the slop
    EXPECT_EQ(TakeEvents(), Lines{});
    touch.Move({169, 180}, /*id=*/1);
    EXPECT_EQ(TakeEvents(), Lines{"a pinch start 100,100 169,180"});
}

TEST_F(ScaleTest, ReportsRatiosAndRotationSinceSecondDown) {
    const struct {
        TouchPlayer::Point from;
        std::vector<TouchPlayer::Point> path;
        const char* report;
    } cases[] = {
        // The first finger stays at (100, 100). A report has the ratio of the distances, the ratios
        // on both axes, and the turn in degrees. A ratio is 1 if there was no distance at first.
        {{160, 180}, {{220, 260}}, "a pinch 2 axes 2,2 turn 0"},
        {{160, 180}, {{60, 130}}, "a pinch 0.5 axes 0.67,0.38 turn 90"},
        {{200, 100}, {{100, 300}}, "a pinch 2 axes 0,1 turn 90"},
        {{100, 100}, {{200, 100}}, "a pinch 1 axes 1,1 turn 180"},
        {{200, 100}, {{100, 200}, {0, 100}, {100, 0}}, "a pinch 1 axes 0,1 turn 270"},
    };
    for (const auto& [from, path, report] : cases) {
        StartPinch(from);
        for (const TouchPlayer::Point& point : path) {
            touch.Move(point, /*id=*/1);
        }
        EXPECT_EQ(TakeEvents().back(), report);
        touch.Cancel();
        EXPECT_EQ(TakeEvents(), Lines{});
    }
}

TEST_F(ScaleTest, OnlyMovesOfSecondFingerCount) {
    StartPinch({200, 100});
    touch.Down({500, 500}, /*id=*/2);
    TakeEvents();
    // An event that moves the first and the third finger.
    TouchEvent move = touch.Make(TouchAction::MOVE);
    move.pointers[0].position = {9, 100};
    move.pointers[1] = move.pointers[2];
    move.pointerCount = 2;
    manager.CompeteForGesture(move, TouchEventDispatcher());  // a move needs no dispatcher
    touch.Up(/*id=*/2);
    EXPECT_EQ(TakeEvents(), Lines{});
}

TEST_F(ScaleTest, EndsWithVelocities) {
    StartPinch({200, 100});
    Advance(300ms);  // so that the earlier moves do not count for the velocity
    touch.Move({209, 100}, /*id=*/1);
    Advance(10ms);
    touch.Move({229, 100}, /*id=*/1);
    touch.Move({100, 90});
    touch.Up();
    // In the last 10 ms, the first finger has moved by -10 pixels, and the second by 20.
    EXPECT_EQ(TakeEvents().back(), "a pinch end 0,-1000 2000,0");
}

TEST_F(ScaleTest, RemainingFingerCanPinchAgain) {
    StartPinch({200, 100});
    touch.Up();
    TakeEvents();
    // The remaining finger, at (209, 100), is the first one of the next pinch.
    touch.Down({209, 200}, /*id=*/2);
    touch.Move({209, 300}, /*id=*/2);
    touch.Move({209, 400}, /*id=*/2);
    EXPECT_EQ(TakeEvents(), (Lines{"a pinch start 209,100 209,300", "a pinch 3 axes 1,3 turn 0"}));
    touch.Up(/*id=*/2);
    TakeEvents();
    touch.Up(/*id=*/1);
    EXPECT_EQ(TakeEvents(), Lines{});
}

TEST_F(ScaleTest, SecondFingerWithoutPinchLeavesNoStalePoints) {
    touch.Down({500, 500});
    touch.Tap({600, 600}, /*id=*/1);
    touch.Move({400, 400});
    touch.Down({500, 400}, /*id=*/1);
    touch.Move({600, 400}, /*id=*/1);  // starts the pinch
    touch.Move({600, 400}, /*id=*/1);  // reports it
    EXPECT_EQ(TakeEvents(), (Lines{"a pinch start 400,400 600,400", "a pinch 2 axes 2,1 turn 0"}));
}

TEST_F(ScaleTest, TouchWithoutPinchLeavesNoStalePoints) {
    touch.Down({500, 500});
    touch.Tap({600, 600}, /*id=*/1);
    touch.Up();
    StartPinch({200, 100});
    touch.Move({400, 100}, /*id=*/1);
    EXPECT_EQ(TakeEvents(), Lines{"a pinch 3 axes 3,1 turn 0"});
}

TEST_F(ScaleTest, AbortEndsPinchSilently) {
    StartPinch({200, 100});
    box.detector.CancelGestures();
    touch.Move({300, 100}, /*id=*/1);
    touch.Up(/*id=*/1);
    touch.Up();
    EXPECT_EQ(TakeEvents(), Lines{});
    StartPinch({200, 100});
}

TEST_F(ScaleTest, InnerPinchWinsOverOuterPinchAndDrag) {
    AddDrag<HorzVertDragGestureRecognizer>(box);
    AddScale(AddBox("inner"));
    touch.Down({100, 100});
    touch.Down({200, 100}, /*id=*/1);
    touch.Move({250, 100}, /*id=*/1);
    touch.Move({300, 100}, /*id=*/1);
    // The drag reports the position in its box, whose corner is at (10, 10).
    EXPECT_EQ(TakeEvents(),
              (Lines{"a drag down 90,90", "a drag cancel", "inner pinch start 100,100 250,100",
                     "inner pinch 2 axes 2,1 turn 0"}));
}

}  // namespace
}  // namespace KIVO::QOR
