#include <algorithm>
#include <chrono>
#include <functional>
#include <utility>

#include "gmock/gmock.h"
#include "testing/gesture_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using Free = HorzVertDragGestureRecognizer;
using Horizontal = HorizontalDragGestureRecognizer;
using Vertical = VerticalDragGestureRecognizer;

/// The fixture logs lines such as "a drag to 120,100 by 10,0": the box `a`, the dragged point, and
/// how far it has moved since the last line. At the end of a drag, the velocity follows "at".
class DragTest : public GestureFixture {
protected:
    /// Starts a drag to the right with its first move. So the updates report only the moves that
    /// follow.
    void StartDrag() {
        touch.Down({100, 100});
        touch.Move({110, 100});
        TakeEvents();
    }

    /// Moves a finger in equal steps until the drag starts. Expects that this takes `steps` of
    /// them, and that the listener is asked once, for a drag in this direction.
    template <typename Recognizer>
    void ExpectStart(TouchPlayer::Point step, int steps, DragDirection direction) {
        std::vector<DragDirection> askedDirections;
        AddDrag<Recognizer>(box)->onPreAccept = [&](DragDirection each) {
            askedDirections.push_back(each);
            return true;
        };
        TouchPlayer::Point point(100, 100);
        touch.Down(point);
        TakeEvents();
        int stepsTaken = 0;
        for (; stepsTaken < 50 && TakeEvents().empty(); stepsTaken++) {
            touch.Move(point += step);
        }
        EXPECT_EQ(stepsTaken, steps) << step.x << "," << step.y;
        EXPECT_EQ(askedDirections, std::vector{direction}) << step.x << "," << step.y;
        touch.Up();
        box.detector.Dispose();
    }

    Box& box = AddBox("a");
};

// The slop is 8 pixels, or 4 for a component with short slops. For a drag along one axis, only the
// distance on that axis counts.

TEST_F(DragTest, DragAlongAxisStartsAfterOneSlopIfPathIsNearAxis) {
    ExpectStart<Horizontal>({1, 0}, 8, DragDirection::RIGHT);
    ExpectStart<Horizontal>({-2, 1}, 4, DragDirection::LEFT);
    ExpectStart<Vertical>({0, -1}, 8, DragDirection::UP);
    box.shortDragSlop = true;
    ExpectStart<Horizontal>({1, 0}, 4, DragDirection::RIGHT);
}

TEST_F(DragTest, DragAlongAxisStartsAfterThreeSlopsIfPathIsFarFromAxis) {
    ExpectStart<Horizontal>({3, 2}, 8, DragDirection::RIGHT);
    box.shortDragSlop = true;
    ExpectStart<Vertical>({1, 1}, 12, DragDirection::DOWN);
}

TEST_F(DragTest, DragInAnyDirectionStartsAfterPathOfEightPixels) {
    ExpectStart<Free>({-3, -4}, 2, DragDirection::UP);   // a step of 5 pixels
    ExpectStart<Free>({-2, 2}, 3, DragDirection::LEFT);  // of 2.8 pixels
    box.shortDragSlop = true;                            // does not matter here
    ExpectStart<Free>({0, 1}, 8, DragDirection::DOWN);
}

TEST_F(DragTest, UpdatesMakeUpForEarlierMovesPixelByPixel) {
    box.rect = {50, 60, 500, 500};
    AddDrag<Horizontal>(box);
    touch.Down({100, 100});
    touch.Move({103, 101});
    touch.Move({110, 101});
    EXPECT_EQ(TakeEvents(), (Lines{"a drag down 50,40", "a drag start 50,40"}));
    // The finger had moved by (3, 1) before the move that started the drag. Each update makes up
    // for one of these pixels on each axis. The last update comes with the up.
    Advance(300ms);  // so that the earlier moves do not count for the velocity
    touch.Move({120, 101});
    Advance(10ms);
    touch.Move({130, 101});
    touch.Up();
    EXPECT_EQ(TakeEvents(), (Lines{"a drag to 68,41 by 11,1", "a drag to 79,41 by 11,0",
                                   "a drag to 80,41 by 1,0", "a drag end 80,41 at 1000,0"}));
}

TEST_F(DragTest, FlingVelocityIsLimited) {
    AddDrag<Free>(box);
    StartDrag();
    Advance(10ms);
    touch.Move({900, -700});
    touch.Up();
    // The finger is faster, but 8000 pixels per second are the limit on each axis.
    EXPECT_EQ(TakeEvents().back(), "a drag end 900,-700 at 8000,-8000");
}

TEST_F(DragTest, MeasuresAnewWhenListenerRefuses) {
    bool allowed = false;
    AddDrag<Horizontal>(box)->onPreAccept = [&](DragDirection) { return allowed; };
    touch.Down({100, 100});
    touch.Move({107, 100});
    touch.Move({109, 100});
    allowed = true;
    touch.Move({114, 100});
    EXPECT_EQ(TakeEvents(), Lines{"a drag down 100,100"});
    // The refused move at 109 began at 107. The slop of 8 pixels counts from there.
    touch.Move({115, 100});
    EXPECT_EQ(TakeEvents(), Lines{"a drag start 107,100"});
}

TEST_F(DragTest, MovesAlongTheAxesOfARotatedOwner) {
    box.rect = {100, 100, 100, 100};
    box.isOnItsSide = true;
    AddDrag<Horizontal>(box);
    // On the screen the finger moves down. In the box, which is turned, it moves to the right.
    touch.Down({150, 160});
    touch.Move({150, 170});
    touch.Move({150, 175});
    EXPECT_EQ(TakeEvents(),
              (Lines{"a drag down 60,50", "a drag start 60,50", "a drag to 75,50 by 5,0"}));
}

TEST_F(DragTest, RotatedOwnerCompetesByItsAxisOnScreen) {
    // On the screen, both drags are vertical. So the inner one wins.
    AddDrag<Vertical>(box);
    Box& inner = AddBox("inner");
    inner.isOnItsSide = true;
    AddDrag<Horizontal>(inner);
    touch.Down({100, 100});
    TakeEvents();
    touch.Move({100, 110});
    EXPECT_THAT(TakeEvents(), testing::ElementsAre(testing::StartsWith("inner drag start"),
                                                   testing::StartsWith("a drag cancel")));
}

TEST_F(DragTest, SecondFingerCancelsDragBeforeStart) {
    AddDrag<Horizontal>(box);
    touch.Down({100, 100});
    touch.Move({104, 100});
    touch.Down({550, 550}, /*id=*/1);
    EXPECT_EQ(TakeEvents(), (Lines{"a drag down 100,100", "a drag cancel"}));
    touch.Move({150, 100});
    touch.Up(/*id=*/1);
    touch.Move({200, 100});
    touch.Up();
    EXPECT_EQ(TakeEvents(), Lines{});
}

TEST_F(DragTest, DragThatMayNotInterceptLosesToAnotherDrag) {
    AddDrag<Vertical>(box);
    box.mayIntercept = false;  // as if the inner component did not allow it
    box.priority = 1;
    Box& inner = AddBox("inner");
    const std::function<void()> kinds[] = {[&] { AddDrag<Free>(inner); },
                                           [&] { AddDrag<Vertical>(inner); }};
    for (const auto& add : kinds) {
        add();
        touch.Down({100, 100});
        // The outer drag comes first, by its type or by its priority, but is rejected. The inner
        // one starts with the same move, or with the next.
        touch.Move({100, 109});
        touch.Move({100, 110});
        EXPECT_EQ(std::ranges::count(TakeEvents(), "inner drag start 100,100"), 1);
        touch.Up();
        inner.detector.Dispose();
    }
}

TEST_F(DragTest, FollowsNewestFingerWithoutJump) {
    AddDrag<Free>(box);
    AddDoubleTap(box);  // cancels itself at the second down, which must not end the drag
    StartDrag();
    touch.Down({500, 500}, /*id=*/1);
    touch.Move({505, 500}, /*id=*/1);
    EXPECT_EQ(TakeEvents(), Lines{"a drag to 115,100 by 5,0"});
    // The first finger moves the drag only after the second is up, and then without a jump.
    touch.Move({300, 300});
    touch.Up(/*id=*/1);
    TakeEvents();
    touch.Move({300, 302});
    EXPECT_EQ(TakeEvents(), Lines{"a drag to 115,102 by 0,2"});
}

TEST_F(DragTest, IgnoresFingerOfEarlierTouch) {
    AddDrag<Free>(box);
    touch.Tap({100, 100});  // the earlier touch, with the finger 0
    touch.Down({100, 100}, /*id=*/1);
    touch.Move({110, 100}, /*id=*/1);
    // The finger 2 takes the drag over. Then the drag must go back to the finger 1, and not to 0.
    touch.Tap({500, 500}, /*id=*/2);
    touch.Move({113, 100}, /*id=*/1);
    EXPECT_EQ(TakeEvents().back(), "a drag to 113,100 by 3,0");
}

TEST_F(DragTest, DirectionDecidesAmongNestedDrags) {
    AddDrag<Vertical>(box);
    Box& inner = AddBox("inner");
    AddTap(inner);
    AddDrag<Horizontal>(inner);
    touch.Down({100, 100});
    EXPECT_EQ(TakeEvents(),
              (Lines{"a drag down 100,100", "inner drag down 100,100", "inner tap down 100,100"}));
    touch.Move({100, 108});
    EXPECT_EQ(TakeEvents(),
              (Lines{"a drag start 100,100", "inner drag cancel", "inner tap cancel"}));

    touch.Cancel();  // the next touch decides anew
    touch.Down({100, 100});
    TakeEvents();
    touch.Move({108, 100});
    EXPECT_EQ(TakeEvents(),
              (Lines{"inner drag start 100,100", "a drag cancel", "inner tap cancel"}));
}

TEST_F(DragTest, InnerDragWinsUnlessOuterHasHigherPriority) {
    AddDrag<Horizontal>(box);
    AddDrag<Horizontal>(AddBox("inner"));
    // In the second round, the outer box has the higher priority.
    for (const Lines& decision : {Lines{"inner drag start 100,100", "a drag cancel"},
                                  Lines{"a drag start 100,100", "inner drag cancel"}}) {
        touch.Down({100, 100});
        EXPECT_EQ(TakeEvents(), (Lines{"inner drag down 100,100", "a drag down 100,100"}));
        touch.Move({110, 100});
        EXPECT_EQ(TakeEvents(), decision);
        touch.Up();
        TakeEvents();
        box.priority = 1;
    }
}

TEST_F(DragTest, HigherPriorityTakesOverDragAtNextMove) {
    AddDrag<Horizontal>(box);
    AddDrag<Horizontal>(AddBox("inner", {50, 50, 500, 500}));
    StartDrag();
    box.priority = 1;
    touch.Move({120, 100});
    touch.Move({123, 100});
    touch.Up();
    EXPECT_EQ(TakeEvents(), (Lines{"inner drag end 60,50 at 0,0", "a drag down 120,100",
                                   "a drag start 120,100", "a drag to 123,100 by 3,0",
                                   "a drag to 123,100 by 0,0", "a drag end 123,100 at 0,0"}));

    box.priority = 0;
    StartDrag();
    box.priority = 1;
    touch.Up();  // only a move lets another drag take over
    EXPECT_EQ(TakeEvents(), (Lines{"inner drag to 60,50 by 0,0", "inner drag end 60,50 at 0,0"}));
}

TEST_F(DragTest, DragThatIsTakenOverEndsForAllFingers) {
    AddDrag<Horizontal>(box);
    AddDrag<Horizontal>(AddBox("inner"));
    StartDrag();
    touch.Down({200, 200}, /*id=*/1);
    box.priority = 1;
    touch.Move({210, 200}, /*id=*/1);
    EXPECT_EQ(TakeEvents(), (Lines{"inner drag end 110,100 at 0,0", "a drag down 210,200",
                                   "a drag start 210,200"}));
    touch.Up(/*id=*/1);
    touch.Move({150, 100});
    touch.Up();
    EXPECT_EQ(TakeEvents(), Lines{"a drag end 210,200 at 0,0"});
}

TEST_F(DragTest, DestroyedOwnerNoLongerCompetes) {
    AddDrag<Horizontal>(box);
    const std::weak_ptr<GestureRecognizer> link = box.detector.GetRecognizers().front();
    AddDrag<Horizontal>(AddBox("inner"));
    StartDrag();
    Release(box);
    RunTasks();
    EXPECT_TRUE(link.expired());
    touch.Move({112, 100});
    EXPECT_EQ(TakeEvents(), Lines{"inner drag to 112,100 by 2,0"});
}

TEST_F(DragTest, AbortedDragEndsAndNextTouchStartsAnew) {
    AddDrag<Free>(box);
    const std::pair<const char*, std::function<void()>> aborts[] = {
        {"by its detector",
         [&] {
             box.detector.CancelGestures();
             touch.Up();
         }},
        {"by a lost up", [&] { touch.ForgetFingers(); }},
    };
    for (const auto& [what, abort] : aborts) {
        StartDrag();
        abort();
        touch.Tap({300, 300});
        EXPECT_EQ(TakeEvents(),
                  (Lines{"a drag end 110,100 at 0,0", "a drag down 300,300", "a drag cancel"}))
            << what;
    }
}

}  // namespace
}  // namespace KIVO::QOR
