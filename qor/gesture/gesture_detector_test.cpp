#include "testing/capture_log.h"
#include "testing/gesture_fixture.h"

namespace KIVO::QOR {
namespace {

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

/// Two boxes under one finger. In each test, the inner box is cancelled or disabled, or leaves the
/// window. The listeners of its tap and its long press then get no more than a cancel.
class UntouchableOwnerTest : public GestureFixture {
protected:
    UntouchableOwnerTest() {
        AddTap(outer_);
        AddTap(inner_);
        AddLongPress(inner_);
    }

    void PutFingerDown() {
        touch.Down({1, 1});
        TakeEvents();
    }
    Lines HoldFinger() { return TakeEventsAfter(LongPressGestureRecognizer::LONG_PRESS_TIME); }
    Lines LiftFinger() {
        touch.Up();
        return TakeEvents();
    }

    Box& outer_ = AddBox("outer");
    Box& inner_ = AddBox("inner");
    const Lines outerTap_ = {"outer tap up 1,1", "outer tap"};
};

TEST_F(UntouchableOwnerTest, BoxOutsideWindowLeavesFingerToOuterBox) {
    PutFingerDown();
    inner_.isInWindow = false;
    EXPECT_EQ(TakeEvents(), Lines());
    EXPECT_EQ(HoldFinger(), Lines{"inner tap cancel"});
    EXPECT_EQ(LiftFinger(), outerTap_);
}

TEST_F(UntouchableOwnerTest, CancelledBoxLeavesFingerToOuterBox) {
    PutFingerDown();
    inner_.detector.CancelGestures();
    EXPECT_EQ(TakeEvents(), Lines{"inner tap cancel"});
    EXPECT_EQ(HoldFinger(), Lines());
    EXPECT_EQ(LiftFinger(), outerTap_);
}

// A disabled box still wins the finger with its long press, but its listeners are not called.

TEST_F(UntouchableOwnerTest, BoxDisabledAfterDownStillWinsFinger) {
    PutFingerDown();
    inner_.detector.MuteGestures();  // as a component does when it is disabled
    EXPECT_EQ(TakeEvents(), Lines{"inner tap cancel"});
    EXPECT_EQ(HoldFinger(), Lines{"outer tap cancel"});
    EXPECT_EQ(LiftFinger(), Lines());
}

TEST_F(UntouchableOwnerTest, BoxDisabledBeforeDownStillWinsFinger) {
    inner_.enabled = false;
    PutFingerDown();
    EXPECT_EQ(HoldFinger(), Lines{"outer tap cancel"});
    EXPECT_EQ(LiftFinger(), Lines());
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
