#include "qor/gesture/gesture_stage_manager.h"
#include "testing/gesture_fixture.h"
#include "testing/log_of.h"

namespace KIVO::QOR {
namespace {

using GestureDetectorTest = GestureFixture;

TEST_F(GestureDetectorTest, AddingTwiceMovesToTheEndAndRemovingTwiceOnlyLogs) {
    Box& box = AddBox("a");
    const auto tap = AddTap(box);
    const auto scale = AddScale(box);
    EXPECT_NE(LogOf([&] {
                  box.detector.AddGestureRecognizer(tap);
              }).find("AddGestureRecognizer fail, GestureType:GestureType::TAP in a"),
              std::string::npos);
    EXPECT_EQ(box.detector.GetRecognizers(), (GestureDetector::Recognizers{scale, tap}));

    box.detector.RemoveGestureRecognizer(tap);
    EXPECT_FALSE(tap->GetListener()->onTap);
    EXPECT_NE(LogOf([&] {
                  box.detector.RemoveGestureRecognizer(tap);
              }).find("RemoveGestureRecognizer fail"),
              std::string::npos);
    EXPECT_EQ(box.detector.GetRecognizers(), GestureDetector::Recognizers{scale});
}

TEST_F(GestureDetectorTest, ARecognizerOutlivesItsOwner) {
    Box& box = AddBox("a");
    box.priority = 3;
    box.mayIntercept = false;
    const auto scale = AddScale(box);
    Release(box);
    RunTasks();
    EXPECT_EQ(scale->GetPriority(), 0);
    EXPECT_TRUE(scale->TryInterceptTouchBeforeAccept());
    EXPECT_EQ(scale->vp2px(2), 6);
    EXPECT_STREQ(scale->GetDescription(), "GestureType::SCALE in [NULL]");
}

TEST_F(GestureDetectorTest, AClaimDuringTheEnrolmentHasNoEffect) {
    AddTap(AddBox("a"));
    const auto eager = AddTap(AddBox("inner"));
    eager->GetListener()->onDown = [&](auto&) { eager->Resolve(GestureIntention::ACCEPT); };
    touch.Down({1, 1});
    EXPECT_EQ(Heard(), Lines{"a tap down 1,1"});
    EXPECT_FALSE(GestureStageManager::Instance().HasWinner(0));
}

}  // namespace
}  // namespace KIVO::QOR
