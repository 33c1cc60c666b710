#include "testing/capture_log.h"
#include "testing/gesture_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using GestureDetectorTest = GestureFixture;

TEST_F(GestureDetectorTest, RecognizerIsAddedAndRemovedOnlyOnce) {
    Box& box = AddBox("a");
    const auto tap = AddTap(box);
    const auto scale = AddScale(box);
    EXPECT_NE(CaptureLog([&] {
                  box.detector.AddGestureRecognizer(tap);
              }).find("AddGestureRecognizer fail, GestureType:GestureType::TAP in a"),
              std::string::npos);
    EXPECT_EQ(box.detector.GetRecognizers(), (GestureDetector::Recognizers{scale, tap}));

    box.detector.RemoveGestureRecognizer(tap);
    EXPECT_FALSE(tap->GetListener()->onTap);
    EXPECT_NE(CaptureLog([&] {
                  box.detector.RemoveGestureRecognizer(tap);
              }).find("RemoveGestureRecognizer fail"),
              std::string::npos);
    EXPECT_EQ(box.detector.GetRecognizers(), GestureDetector::Recognizers{scale});
}

TEST_F(GestureDetectorTest, RecognizerMayOutliveItsOwner) {
    Box& box = AddBox("a");
    box.priority = 3;
    box.mayIntercept = false;
    const auto scale = AddScale(box);
    Release(box);
    RunTasks();
    EXPECT_EQ(scale->GetPriority(), 0);
    EXPECT_TRUE(scale->TryInterceptTouchBeforeAccept());
    EXPECT_EQ(scale->vp2px(2), 6);  // the density is 3 without an owner
    EXPECT_STREQ(scale->GetDescription(), "GestureType::SCALE in [NULL]");
}

TEST_F(GestureDetectorTest, UntouchableOwnerGetsOnlyCancel) {
    Box& box = AddBox("a");
    AddTap(box);
    Box& inner = AddBox("inner");
    AddTap(inner);
    AddLongPress(inner);
    const Lines outerTap = {"a tap up 1,1", "a tap"};
    // In each case, a finger goes down on both boxes, and then `change` makes the inner box
    // untouchable; in the last case it was disabled before. A box that is gone or whose gestures
    // are cancelled leaves the finger to the outer box. A disabled box still wins the finger with
    // its long press, but its listeners are not called.
    const struct {
        const char* what;
        std::function<void()> change;
        Lines eventsAtChange, eventsAtLongPress, eventsAtUp;
        bool enabledAtDown = true;
    } cases[] = {
        {"gone", [&] { inner.isInWindow = false; }, {}, {"inner tap cancel"}, outerTap},
        {"taken over",
         [&] { inner.detector.CancelGestures(); },
         {"inner tap cancel"},
         {},
         outerTap},
        {"disabled",
         [&] { inner.detector.MuteGestures(); },
         {"inner tap cancel"},
         {"a tap cancel"},
         {}},
        {"disabled before", [] {}, {}, {"a tap cancel"}, {}, /*enabledAtDown=*/false},
    };
    for (const auto& [what, change, eventsAtChange, eventsAtLongPress, eventsAtUp, enabledAtDown] :
         cases) {
        SCOPED_TRACE(what);
        inner.isInWindow = true;
        inner.enabled = enabledAtDown;
        touch.Down({1, 1});
        TakeEvents();
        change();
        EXPECT_EQ(TakeEvents(), eventsAtChange);
        EXPECT_EQ(TakeEventsAfter(500ms), eventsAtLongPress);
        touch.Up();
        EXPECT_EQ(TakeEvents(), eventsAtUp);
    }
}

TEST_F(GestureDetectorTest, FirstDownEndsGesturesOfLostFingers) {
    AddTap(AddBox("a", {0, 0, 100, 100}));
    AddDrag<HorzVertDragGestureRecognizer>(AddBox("b", {200, 0, 100, 100}));
    touch.Down({1, 1});
    touch.ForgetFingers();  // as if the up had been lost
    touch.Down({250, 50}, /*id=*/3);
    touch.Move({250, 70}, /*id=*/3);
    TakeEvents();  // among them the cancel of the tap
    touch.ForgetFingers();
    touch.Down({500, 500}, /*id=*/2);
    // The last place of the finger in b, and its velocity.
    EXPECT_EQ(TakeEvents(), Lines{"b drag end 50,70 at 0,0"});
}

}  // namespace
}  // namespace KIVO::QOR
