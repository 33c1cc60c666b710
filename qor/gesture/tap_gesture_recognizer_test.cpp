/*
 * Plays touches on a box with a tap recognizer and compares the lines noted by its listener with
 * the expected ones. TakeEvents hands out only the lines since its last call, so a check covers
 * just the steps before it. Boxes named "inner" compete with the first one for the same finger.
 */
#include <functional>
#include <utility>

#include "gtest/gtest.h"
#include "testing/gesture_fixture.h"

namespace KIVO::QOR {
namespace {

class TapTest : public GestureFixture {
protected:
    // Reports use positions relative to the corner at (100, 100), so a down at (110, 120) reads
    // 10,20.
    Box& box = AddBox("a", {100, 100, 50, 50});
    std::shared_ptr<TapGestureRecognizer> tap = AddTap(box);
};

TEST_F(TapTest, ReportsDownAtOnceAndWinsAtUp) {
    touch.Down({110, 120});
    EXPECT_EQ(TakeEvents(), Lines{"a tap down 10,20"});
    touch.Move({118, 120});  // 8 pixels: not beyond the slop
    EXPECT_EQ(TakeEvents(), Lines{});
    touch.Up();
    EXPECT_EQ(TakeEvents(), (Lines{"a tap up 18,20", "a tap"}));
}

TEST_F(TapTest, TapIsCancelledOnceAndNextTapWorks) {
    const std::pair<const char*, std::function<void()>> spoilers[] = {
        {"to and fro",
         [&] {
             // The length of the path counts, which is 10 pixels.
             touch.Move({142, 120});
             touch.Move({147, 120});
             touch.Up();
         }},
        {"onto the right edge",
         [&] {
             // The box covers x from 100 up to but not including 150. The move is only 3 pixels
             // long, so leaving the box is what cancels the tap, not the slop.
             touch.Move({150, 120});
             touch.Up();
         }},
        {"a second finger",
         [&] {
             touch.Tap({110, 110}, /*id=*/1);
             touch.Up();
         }},
        {"the host's cancel", [&] { touch.Cancel(); }},
        {"an abort",
         [&] {
             box.detector.CancelGestures();
             touch.Up();
         }},
        {"it may not intercept",
         [&] {
             box.mayIntercept = false;  // as if an inner component forbade it
             touch.Up();
         }},
        {"a lost up",
         [&] {
             touch.ForgetFingers();
             // This touch is outside the box and adds no lines. The expected cancel belongs to the
             // finger whose up never came.
             touch.Tap({0, 0});
         }},
    };
    for (const auto& [what, spoil] : spoilers) {
        touch.Down({147, 120});
        spoil();
        EXPECT_EQ(TakeEvents(), (Lines{"a tap down 47,20", "a tap cancel"})) << what;
        // Undoes the spoiler that forbids interception, so that the next tap can win.
        box.mayIntercept = true;
        touch.Tap({101, 102});
        EXPECT_EQ(TakeEvents(), (Lines{"a tap down 1,2", "a tap up 1,2", "a tap"})) << what;
    }
}

TEST_F(TapTest, InnerTapWinsUnlessOuterHasHigherPriority) {
    AddTap(AddBox("inner", {100, 100, 10, 10}));
    touch.Tap({100, 100});
    EXPECT_EQ(TakeEvents(), (Lines{"inner tap down 0,0", "a tap down 0,0", "inner tap up 0,0",
                                   "inner tap", "a tap cancel"}));
    box.priority = 1;
    touch.Tap({100, 100});
    EXPECT_EQ(TakeEvents(), (Lines{"a tap down 0,0", "inner tap down 0,0", "a tap up 0,0", "a tap",
                                   "inner tap cancel"}));
}

TEST_F(TapTest, RecognizersWithoutListenersDoNotDelayTap) {
    Box& inner = AddBox("inner");
    inner.detector.AddGestureRecognizer(std::make_shared<TapGestureRecognizer>(&inner, nullptr));
    *AddDoubleTap(inner)->GetListener() = {};
    *AddLongPress(inner)->GetListener() = {};
    inner.detector.AddGestureRecognizer(
        std::make_shared<HorzVertDragGestureRecognizer>(&inner, nullptr));
    touch.Tap({100, 100});
    EXPECT_EQ(TakeEvents(), (Lines{"a tap down 0,0", "a tap up 0,0", "a tap"}));
}

TEST_F(TapTest, ListenerMayRemoveItsRecognizer) {
    // The listener still needs its captured text after the removal.
    tap->GetListener()->onTap = [this, text = std::string(100, 'x')] {
        // The exchange also gives up the test's own reference, so the test does not keep the
        // recognizer alive during its callback.
        box.detector.RemoveGestureRecognizer(std::exchange(tap, nullptr));
        Note(box, text);
    };
    touch.Tap({100, 100});
    EXPECT_EQ(TakeEvents().back(), "a " + std::string(100, 'x'));
    touch.Tap({100, 100});
    EXPECT_EQ(TakeEvents(), Lines{});
}

TEST_F(TapTest, RecognizerRemovedDuringDownIgnoresFinger) {
    // This replaces the onDown that notes a line, so no inner down is expected. It runs before the
    // outer box hears of the down, so the outer recognizer is gone by then and reports nothing.
    AddTap(AddBox("inner"))->GetListener()->onDown = [this](auto&) {
        box.detector.RemoveGestureRecognizer(tap);
    };
    touch.Tap({100, 100});
    EXPECT_EQ(TakeEvents(), (Lines{"inner tap up 100,100", "inner tap"}));
    RunTasks();
    EXPECT_EQ(tap.use_count(), 1);  // only this test still holds it
}

}  // namespace
}  // namespace KIVO::QOR
