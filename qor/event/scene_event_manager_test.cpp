#include "qor/event/scene_event_manager.h"

#include <thread>

#include "qor/component/component_tree.h"
#include "qor/event/mouse_event.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/root_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

/// Runs `call` on another thread. Returns its log lines, which do not appear in the output of the
/// test.
std::string CaptureLogOfOtherThread(const std::function<void()>& call) {
    return CaptureLog([&call] { std::thread(call).join(); });
}

/// The tests use `manager`, which they may destroy. The scene of the fixture has another one, with
/// the same root.
class SceneEventManagerTest : public RootFixture {
protected:
    SceneEventManagerTest() {
        root_.SetOnTouchCallback([this](auto*, const TouchEvent& event, auto...) {
            EXPECT_TRUE(root_.CheckThread(/*throwException=*/false));
            touches.push_back(event);
            return true;
        });
        manager->SetUIRoot(&root_);
        Draw();
    }

    std::vector<TouchEvent> touches;
    HostOwned<SceneEventManager> manager = MakeHostOwned<SceneEventManager>();
    TouchPlayer touch{*manager};
};

TEST_F(SceneEventManagerTest, TouchFromOtherThreadReachesUiThreadOnce) {
    manager->InitUIData();
    CaptureLogOfOtherThread([this] { EXPECT_FALSE(touch.Down({3, 4}, /*id=*/2)); });
    EXPECT_TRUE(touches.empty());
    RunTasks();
    ASSERT_EQ(touches.size(), 1u);
    EXPECT_EQ(touches[0].action, TouchAction::FIRST_DOWN);
    EXPECT_EQ(touches[0].pointers[0].id, 2);
    EXPECT_EQ(touches[0].pointers[0].position, Vector2(3.0f, 4.0f));
}

TEST_F(SceneEventManagerTest, TouchFromOtherThreadIsDroppedBeforeInitUIData) {
    EXPECT_NE(CaptureLogOfOtherThread([this] {
                  touch.Tap({3, 4});
              }).find("uiThreadHandler_ is nullptr"),
              std::string::npos);
    manager->InitUIData();
    RunTasks();
    EXPECT_TRUE(touches.empty());
}

TEST_F(SceneEventManagerTest, TouchFromOtherThreadIsDroppedAfterRelease) {
    manager->InitUIData();
    manager = nullptr;  // the UI thread destroys it with its next tasks
    CaptureLogOfOtherThread([this] { touch.Tap({3, 4}); });
    RunTasks();
    EXPECT_TRUE(touches.empty());
}

TEST_F(SceneEventManagerTest, TouchContinuesWhenListenerReleasesManager) {
    touch.Down({3, 4});
    root_.SetOnTouchForwardCallback([this](auto*, const auto&, auto...) {
        manager = nullptr;
        return true;
    });
    EXPECT_TRUE(touch.Up());
    EXPECT_EQ(touches.size(), 2u);
}

TEST_F(SceneEventManagerTest, MoveWithoutDownIsNotConsumed) {
    EXPECT_FALSE(manager->SetTouchEvent(touch.Make(TouchAction::MOVE)));
    EXPECT_TRUE(touches.empty());
}

TEST_F(SceneEventManagerTest, TouchWithoutRootIsNotConsumed) {
    manager->SetUIRoot(nullptr);
    EXPECT_FALSE(touch.Tap({3, 4}));
    EXPECT_TRUE(touches.empty());
}

TEST_F(SceneEventManagerTest, InitUIDataMakesCallingThreadTheUiThread) {
    int exceptions = 0;
    SceneEventManager::SetExceptionCallBack([&] { exceptions++; });
    // At first, the UI thread is the one that has created the manager.
    EXPECT_TRUE(manager->CheckThreadWithException());
    CaptureLogOfOtherThread([this] {
        EXPECT_FALSE(manager->CheckThread());
        manager->InitUIData();
        EXPECT_TRUE(manager->CheckThread());
    });
    EXPECT_EQ(exceptions, 0);

    // The thread of the test is not the UI thread any more.
    EXPECT_FALSE(manager->CheckThreadWithException());
    EXPECT_EQ(exceptions, 1);
    SceneEventManager::SetExceptionCallBack({});
}

TEST_F(SceneEventManagerTest, OnlyUiThreadCanRequestFrame) {
    Tick();
    CaptureLogOfOtherThread([this] { manager->PostRenderEvent(); });
    EXPECT_FALSE(IsFrameRequested());
    manager->PostRenderEvent();
    EXPECT_TRUE(IsFrameRequested());
}

TEST_F(SceneEventManagerTest, DelComponentEndsTouchOnlyForAddedComponent) {
    touch.Down({3, 4});
    EXPECT_TRUE(manager->DelComponent(root_));  // does nothing: SetUIRoot has not added it
    EXPECT_TRUE(touch.Move({4, 4}));

    EXPECT_TRUE(manager->AddComponent(root_));
    EXPECT_TRUE(manager->AddComponent(root_));  // does nothing: one removal is enough
    EXPECT_TRUE(manager->GetComponentTree().ContainsComponent(root_));
    EXPECT_TRUE(manager->DelComponent(root_));
    EXPECT_FALSE(manager->GetComponentTree().ContainsComponent(root_));
    EXPECT_FALSE(touch.Up());
}

TEST_F(SceneEventManagerTest, MousePressMoveAndReleaseBecomeTouch) {
    MouseEvent mouse(SourceDevice::MOUSE, L"mouse", /*inputDeviceId=*/1, /*occurredTime=*/2);
    mouse.position = {3, 4};
    mouse.hostEvent = 77;
    for (const MouseAction action :
         {MouseAction::PRESS, MouseAction::HOVER_ENTER, MouseAction::MOVE, MouseAction::HOVER_EXIT,
          MouseAction::RELEASE}) {
        mouse.action = action;
        manager->SetTouchEvent(mouse.ConvertToTouchEvent());
    }

    // Hovering is left out.
    std::vector<TouchAction> actions;
    for (const TouchEvent& event : touches) {
        actions.push_back(event.action);
        EXPECT_EQ(event.source, SourceDevice::MOUSE);
        EXPECT_EQ(event.hostMouseEvent, 77);
        EXPECT_EQ(event.pointers[0].position, mouse.position);
        EXPECT_EQ(event.time, SteadyClock::NowNs());  // that of the conversion
    }
    EXPECT_EQ(actions,
              (std::vector{TouchAction::FIRST_DOWN, TouchAction::MOVE, TouchAction::LAST_UP}));
}

}  // namespace
}  // namespace KIVO::QOR
