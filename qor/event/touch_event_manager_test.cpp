/*
 * Plays touches into a window and checks which gestures the components report, and in what order.
 * Listeners append lines to a log, and a test compares that log with the lines it expects and
 * empties it in the same step. The touches enter through the window, so the results depend on the
 * dispatcher and the components as well as on the competition between the recognizers. The derived
 * fixtures add a click that is still pending, a second window, or a watch as the device.
 */
#include "qor/event/touch_event_manager.h"

#include <chrono>
#include <string>

#include "qor/device/device_type.h"
#include "qor/gesture/drag_gesture_recognizer.h"
#include "qor/gesture/gesture_detector.h"
#include "qorcoreui/timer/app_config.h"
#include "testing/host_owned.h"
#include "testing/root_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using Lines = std::vector<std::string>;

/// A panel with two buttons, whose gestures compete for the fingers. A drag starts after 8 pixels.
class CompetitionTest : public RootFixture {
protected:
    // Both points are 10 pixels from the left edge of their button.
    inline static const TouchPlayer::Point ON_LEFT{20, 20};
    inline static const TouchPlayer::Point ON_RIGHT{70, 20};

    explicit CompetitionTest(int deviceType = 0)
        : RootFixture(100, 100, /*density=*/1, deviceType) {
        // `panel` and `right` are attached by their member initializers, which have run by now.
        // `left` has no parent until this line.
        Place(panel, *left, {0, 0, 40, 40});
        left->SetOnClickCallback(Noting("left click"));
        right.SetOnClickCallback(Noting("right click"));
        // Several tests put a second finger on the other button during the same touch, and that
        // button must get it as its own.
        panel.SetTouchEventSplitable(true);
        Draw();
    }
    // The flag is static, and some tests leave it false. Without the reset, that value would leak
    // into the tests that run later.
    ~CompetitionTest() override { AppConfig::isTouchGestureBound_ = true; }

    /// Returns a callback that logs `line`.
    UIComponent::Callback Noting(const char* line) {
        // The callback keeps the bare pointer, so `line` must outlive the component. The string
        // literals passed here do.
        return [this, line](UIComponent*) { log.push_back(line); };
    }

    /// Makes the component draggable. Logs the end of each drag, and its start with the local x.
    void AddDrag(UIComponent& component, const std::string& name) {
        const auto listener = std::make_shared<OnDragListener>();
        // `name` is copied because the listener runs long after AddDrag has returned. The local x
        // tells which point started the drag: a finger at x = 20 on `left`, which begins at x =
        // 10, logs 10.
        listener->onStart = [this, name](const DragInfo& info) {
            log.push_back(name + " start " + std::to_string(TruncToInt(info.startPoint.x)));
        };
        listener->onEnd = [this, name](const DragInfo&) { log.push_back(name + " end"); };
        component.GetGestureDetector()->AddGestureRecognizer(
            std::make_shared<VerticalDragGestureRecognizer>(component.GetGestureOwner(), listener));
    }

    /// Puts a finger down and moves it far enough to start a drag.
    void Drag(TouchPlayer::Point from, int id = 0) {
        touch.Down(from, id);
        // The 10 pixels exceed the slop of 8, and they go down because the recognizer takes
        // vertical drags.
        touch.Move(from + TouchPlayer::Point(0, 10), id);
    }

    // Emptying the log means that the next expectation also catches lines that came too late for
    // this one.
    Lines TakeEvents() { return std::exchange(log, {}); }

    // Declared before the components and players, so that it is destroyed after them and their
    // callbacks cannot outlive it.
    Lines log;
    UIComponentContainer& panel = Add<UIComponentContainer>(root_, {10, 10, 90, 90});
    // Held by an owner instead of a reference, so that a test can release the component by
    // assigning null.
    HostOwned<UIComponent> left = MakeHostOwned<UIComponent>();
    // Positions are relative to the panel, which begins at x = 10. So this button begins at x =
    // 60, and ON_RIGHT is at its local x = 10. The initializer needs `panel`, which must therefore
    // be declared first.
    UIComponent& right = Add(panel, {50, 0, 40, 40});
    TouchPlayer touch{Window()};
};

TEST_F(CompetitionTest, EachDownPressesOnlyTheInnermostComponent) {
    panel.SetOnClickCallback(Noting("panel click"));
    // The second round shows that HandleTouchDown has set allowPressOnTouchDown_ again. If it
    // stayed cleared after the first down, `left` could not be pressed a second time.
    for (int round = 0; round < 2; round++) {
        touch.Down(ON_LEFT);
        EXPECT_TRUE(left->IsPressed());
        EXPECT_FALSE(panel.IsPressed());
        touch.Up();
        EXPECT_EQ(TakeEvents(), Lines{"left click"});
    }
}

TEST_F(CompetitionTest, SecondFingerClicksAnotherButton) {
    touch.Down(ON_LEFT);
    // This down is not a FIRST_DOWN and has another id, so FinishOlderPointers leaves the first
    // finger alone. Its click comes later because it is lifted later.
    touch.Tap(ON_RIGHT, 1);
    touch.Up();
    EXPECT_EQ(TakeEvents(), (Lines{"right click", "left click"}));
}

TEST_F(CompetitionTest, RestingFingerDoesNotBlockOtherFingers) {
    const std::pair<const char*, std::function<void()>> rests[] = {
        {"in a gap",
         [&] {
             touch.Down({20, 70});
         }},
        {"on a button that goes",
         [&] {
             touch.Down(ON_LEFT);
             panel.RemoveComponent(left.get());
         }},
        {"on a button that hides",
         [&] {
             touch.Down(ON_LEFT);
             left->SetVisibility(UIComponent::HIDDEN);
         }},
    };
    for (const auto& [where, rest] : rests) {
        rest();
        touch.Tap(ON_RIGHT, 1);
        EXPECT_EQ(TakeEvents(), Lines{"right click"}) << where;
        // The log is not emptied after this up. A click by the resting finger would show up in the
        // expectation of the next round.
        touch.Up();
        // One of the cases has already taken the button out. Removing it in any case lets the same
        // lines restore the panel after each of them.
        panel.RemoveComponent(left.get());
        panel.AddComponent(left.get());
        left->SetVisibility(UIComponent::VISIBLE);
        Draw();
    }
}

TEST_F(CompetitionTest, RestingFingerDoesNotBlockDrag) {
    AddDrag(right, "right");
    touch.Down({20, 70});  // in a gap
    Drag(ON_RIGHT, 1);
    touch.Up(1);
    EXPECT_EQ(TakeEvents(), (Lines{"right start 10", "right end"}));
}

TEST_F(CompetitionTest, DragCancelsTouchOfChildIfGesturesAreBoundToTouches) {
    // While gestures are bound to touches, a component whose gesture wins the finger also takes the
    // touch away from the components inside it. Otherwise these get the whole touch, but only if
    // they consume its down.
    AddDrag(panel, "panel");
    using enum TouchAction;
    std::vector<TouchAction> actions;
    bool consumes = false;
    // The callback captures by reference, so the loop below can change its answer and collect the
    // actions of each case without setting it again.
    left->SetOnTouchCallback([&](auto*, const TouchEvent& event, auto...) {
        actions.push_back(event.action);
        return consumes;
    });
    const struct {
        bool bound, consumes;
        std::vector<TouchAction> actions;
    } cases[] = {{.bound = true, .consumes = false, .actions = {FIRST_DOWN, MOVE, CANCEL}},
                 {.bound = false, .consumes = true, .actions = {FIRST_DOWN, MOVE, LAST_UP}},
                 {.bound = false, .consumes = false, .actions = {FIRST_DOWN}}};
    for (const auto& each : cases) {
        AppConfig::isTouchGestureBound_ = each.bound;
        consumes = each.consumes;
        Drag(ON_LEFT);
        EXPECT_FALSE(left->IsPressed());
        // The up counts as consumed if the panel has taken over the touch or if `left` consumes
        // it. The panel's drag is expected even when neither is so, because the recognizers get
        // the events separately.
        EXPECT_EQ(touch.Up(), each.bound || each.consumes);
        EXPECT_EQ(TakeEvents(), (Lines{"panel start 10", "panel end"}));
        EXPECT_EQ(std::exchange(actions, {}), each.actions);
    }
}

TEST_F(CompetitionTest, ForcedForwardingKeepsParentFromDragging) {
    AddDrag(panel, "panel");
    touch.Down(ON_LEFT);
    left->RequestForceForwardTouchEvent(true);
    // 8 pixels would be enough for the panel to start a drag, yet the finger is still on the
    // button, so the click can go through.
    touch.Move({20, 28});
    touch.Up();
    EXPECT_EQ(TakeEvents(), Lines{"left click"});
}

TEST_F(CompetitionTest, ParentThatInterceptsEndsDragOfChild) {
    AddDrag(*left, "left");
    Drag(ON_LEFT);
    panel.TryInterceptTouch();
    touch.Move({20, 40});
    EXPECT_EQ(TakeEvents(), (Lines{"left start 10", "left end"}));
    // The log is not emptied here, so the last expectation also shows that this up does not end
    // the drag a second time.
    touch.Up();
    Drag({25, 20});  // in the next touch, the child can be dragged again
    EXPECT_EQ(TakeEvents(), Lines{"left start 15"});
}

// Both fingers must end although the event carries one. The ids 0 and 1 are tracked by the
// dispatcher, which gives the mask 1 | 2 = 3, and CancelPointers cancels both whatever the
// actionIndex is.
TEST_F(CompetitionTest, CancelEndsGesturesOfAllPointers) {
    AddDrag(*left, "left");
    AddDrag(right, "right");
    for (const bool bound : {true, false}) {
        for (const int index : {0, 77}) {  // 77 is out of range
            AppConfig::isTouchGestureBound_ = bound;
            Drag(ON_LEFT);
            Drag(ON_RIGHT, 1);
            TouchEvent cancel = touch.Make(TouchAction::CANCEL);
            cancel.actionIndex = index;
            cancel.pointerCount = 1;  // the event has only one of the two fingers
            Window().SetTouchEvent(cancel);
            // The cancel went straight to the window, so the player still believes that its
            // fingers are down. The next round has to begin with a new first down.
            touch.ForgetFingers();
            // The ends come in the order of the ids, since the manager keeps its pointers in a map
            // sorted by id.
            EXPECT_EQ(TakeEvents(),
                      (Lines{"left start 10", "right start 10", "left end", "right end"}));
        }
    }
}

/// The left button takes only double clicks, so a single tap on it clicks the panel. There has been
/// one tap. The click is pending, because a second tap would make a double click.
class PendingClickTest : public CompetitionTest {
protected:
    PendingClickTest() {
        left->SetClickable(false);
        left->SetOnDoubleClickCallback(Noting("left double click"));
        panel.SetOnClickCallback(Noting("panel click"));
        touch.Tap(ON_LEFT);
        EXPECT_EQ(TakeEvents(), Lines{});
    }

    // The down on `right` cannot complete a double click on `left`. FinishOlderPointers settles
    // the old tap before the new pointer gets its down, so the panel's click comes first.
    void ExpectDownElsewhereTriggersClick() {
        touch.Tap(ON_RIGHT);
        EXPECT_EQ(TakeEvents(), (Lines{"panel click", "right click"}));
        EXPECT_FALSE(panel.IsPressed() || right.IsPressed());
    }
};

TEST_F(PendingClickTest, DownElsewhereTriggersClick) {
    ExpectDownElsewhereTriggersClick();
}

// The second tap on `left` must count as a first one again, because the tap in between has used up
// the earlier one.
TEST_F(PendingClickTest, TapElsewhereBetweenTwoTapsPreventsDoubleClick) {
    ExpectDownElsewhereTriggersClick();
    touch.Tap(ON_LEFT);
    EXPECT_EQ(TakeEvents(), Lines{});  // the click is pending again
    ExpectDownElsewhereTriggersClick();
}

// The pending click belongs to the panel, so it must survive the hiding of the button that was
// tapped.
TEST_F(PendingClickTest, DownElsewhereTriggersClickAfterButtonIsHidden) {
    left->SetVisibility(UIComponent::HIDDEN);
    ExpectDownElsewhereTriggersClick();
}

TEST_F(CompetitionTest, RemovedDoubleClickDoesNotDelayClicks) {
    left->SetOnDoubleClickCallback(Noting("left double click"));
    touch.Tap(ON_LEFT);
    // Nothing is left to wait for, so the click must come from this call, without another touch or
    // any time passing.
    left->SetDoubleClickable(false);
    EXPECT_EQ(TakeEvents(), Lines{"left click"});
}

TEST_F(CompetitionTest, ComponentReleasedWithPendingClickDoesNotDelayOthers) {
    left->SetOnDoubleClickCallback(Noting("left double click"));
    touch.Tap(ON_LEFT);
    // The pending click goes with its component: the log must not contain a left click afterwards.
    left = nullptr;
    RunTasks();
    touch.Tap(ON_RIGHT);
    EXPECT_EQ(TakeEvents(), Lines{"right click"});
}

TEST_F(CompetitionTest, LongClickListenerMayMakeComponentUnclickable) {
    left->SetOnLongClickCallback([this](UIComponent* component) {
        component->SetClickable(false);
        component->SetLongClickable(false);
        log.push_back("long click");
    });
    touch.Down(ON_LEFT);
    Advance(500ms);
    // The press must end even though the listener has made the component unclickable while the
    // finger was still down.
    EXPECT_FALSE(left->IsPressed());
    touch.Up();
    EXPECT_EQ(TakeEvents(), Lines{"long click"});
}

TEST_F(CompetitionTest, ClickListenerMayReleaseItsComponent) {
    // The component is released from inside its own click, so the child count is checked only
    // after the tasks have run.
    left->SetOnClickCallback([this](UIComponent*) { left = nullptr; });
    touch.Tap(ON_LEFT);
    RunTasks();
    EXPECT_EQ(panel.GetChildCount(), 1u);  // only `right`
}

/// Has a second window, which the component `other` fills.
class TwoWindowsTest : public CompetitionTest {
protected:
    TwoWindowsTest() {
        other.SetOnClickCallback(Noting("other click"));
        // The base constructor drew before the second window existed, so this window needs a
        // traversal of its own before it gets touches.
        otherWindow.DoTraverseHierarchy();
    }

    UIComponentContainer& otherRoot = Make<UIComponentContainer>();
    WindowSceneManager& otherWindow = OpenWindow(otherRoot);
    UIComponent& other = Add(otherRoot, {0, 0, 100, 100});
    TouchPlayer otherTouch{otherWindow};
};

TEST_F(TwoWindowsTest, FingersClickInBothWindowsAtOnce) {
    touch.Down(ON_LEFT);
    // Both fingers have the same id, so the windows must not share their pointers. The press flag
    // is shared, however, and has to be set again after the first down for `other` to be pressed.
    otherTouch.Down({50, 50});
    EXPECT_TRUE(left->IsPressed() && other.IsPressed());
    touch.Up();
    otherTouch.Up();
    EXPECT_EQ(TakeEvents(), (Lines{"left click", "other click"}));
}

TEST_F(TwoWindowsTest, DragGoesOnWhenDragInOtherWindowEnds) {
    AddDrag(*left, "left");
    AddDrag(other, "other");
    for (const bool cancels : {false, true}) {
        touch.Down(ON_LEFT);
        otherTouch.Down({50, 50});
        // The first move starts the drags and the second continues them, so a start that is
        // reported twice would fail the test.
        for (const float offset : {10.0f, 20.0f}) {
            touch.Move(ON_LEFT + TouchPlayer::Point(0, offset));
            otherTouch.Move({50, 50 + offset});
        }
        EXPECT_EQ(TakeEvents(), (Lines{"left start 10", "other start 50"}));
        cancels ? otherTouch.Cancel() : otherTouch.Up();
        EXPECT_EQ(TakeEvents(), Lines{"other end"});
        touch.Up();
        EXPECT_EQ(TakeEvents(), Lines{"left end"});
    }
}

TEST_F(CompetitionTest, ParentWithHigherPriorityWinsClick) {
    panel.SetOnClickCallback(Noting("panel click"));
    // With equal priorities the inner button would win, as in the first test. The priority applies
    // to taps only.
    panel.SetGestureResponsePriority(static_cast<int>(GestureType::TAP), /*priority=*/1);
    touch.Tap(ON_LEFT);
    EXPECT_EQ(TakeEvents(), Lines{"panel click"});
}

TEST_F(CompetitionTest, RotatedComponentIsDraggedAlongItsOwnAxis) {
    AddDrag(*left, "left");
    left->SetRotation(90);
    Draw();
    // On the screen the finger moves to the left. For the component, which lies on its side, that
    // is a vertical drag.
    touch.Down({30, 20});
    // The button is a square of 40 that turns around {30, 30}. The down at {30, 20} is at its
    // local {10, 20} and this move at {10, 30}, a vertical path of 10. Without the rotation, the
    // start would log 20.
    touch.Move({20, 20});
    EXPECT_EQ(TakeEvents(), Lines{"left start 10"});
}

struct ShortSlopTest : CompetitionTest {
    ShortSlopTest() : CompetitionTest(DeviceType::WATCH) {}
};

TEST_F(ShortSlopTest, WatchStartsDragsAfterHalfTheSlop) {
    AddDrag(panel, "panel");
    touch.Down(ON_LEFT);
    // The move is 4 pixels long, half of the usual 8, and already starts the drag.
    touch.Move({20, 24});
    EXPECT_EQ(TakeEvents(), Lines{"panel start 10"});
}

}  // namespace
}  // namespace KIVO::QOR
