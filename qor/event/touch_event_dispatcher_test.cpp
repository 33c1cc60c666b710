#include "qor/event/touch_event_dispatcher.h"

#include <climits>
#include <map>
#include <set>
#include <string>

#include "qor/event/scene_event_manager.h"
#include "testing/host_owned.h"
#include "testing/root_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

using Lines = std::vector<std::string>;

/// The root contains `panel`, and `panel` contains `left` and `right`. These three log each event:
/// - "left? down 0": on the way down the tree, `left` is asked whether it forwards the event.
/// - "left down 0": on the way up, `left` gets the event.
///
/// A line ends with the ids of the pointers. If there are several, a star marks the one that went
/// down or up; "+down" and "+up" mean that others are down too. A cancel has all pointers of the
/// event, also those on other components. All components forward and consume the events, except for
/// those in `refusing`.
///
/// `touch.Down(ON_LEFT, 4)` puts the finger 4 on `left`. Without a number, it is the finger 0.
class TouchDispatchTest : public RootFixture {
protected:
    inline static const TouchPlayer::Point ON_LEFT{20, 20};
    inline static const TouchPlayer::Point ON_RIGHT{70, 20};
    inline static const TouchPlayer::Point ON_PANEL{20, 70};

    TouchDispatchTest() : RootFixture(100, 100) {
        Place(panel, *left, {0, 0, 40, 40});
        Listen(panel, "panel");
        Listen(*left, "left");
        Listen(right, "right");
        panel.SetTouchEventSplitable(true);
        Draw();
    }

    /// Logs the events of the component.
    void Listen(UIComponent& component, const std::string& name) {
        component.SetOnTouchForwardCallback([this, name](auto*, const TouchEvent& event, auto...) {
            return RecordTouch(name + "?", event);
        });
        component.SetOnTouchCallback([this, name](auto*, const TouchEvent& event, auto...) {
            return RecordTouch(name, event);
        });
    }

    bool RecordTouch(const std::string& receiver, const TouchEvent& event) {
        static const char* const ACTIONS[] = {"none",  "down", "up",    "move",
                                              "+down", "+up",  "cancel"};
        std::string line = receiver + " " + ACTIONS[static_cast<int>(event.action)];
        const bool mark = event.pointerCount > 1 && (IsDown(event.action) || IsUp(event.action));
        for (const TouchPointer& pointer : event.GetPointers()) {
            line += " " + std::to_string(pointer.id);
            line += mark && &pointer == event.GetChangedPointer() ? "*" : "";
        }
        log.push_back(line);
        if (const auto found = once.find(line); found != once.end()) {
            once.extract(found).mapped()();
        }
        return !refusing.contains(receiver);
    }

    /// Puts `left` into `panel` and `panel` into the root, wherever a test has moved them.
    void RestoreTree() {
        if (left->GetParent() != nullptr) {
            left->GetParent()->RemoveComponent(left.get());
        }
        panel.RemoveUnboundedComponent(left.get());  // for the test that has unbound it
        root_.RemoveComponent(&panel);
        panel.AddComponent(left.get());
        root_.AddComponent(&panel);
        Draw();
    }

    Lines TakeEvents() { return std::exchange(log, {}); }
    /// Returns only the lines of the way up.
    Lines TakeTouches() {
        std::erase_if(log, [](const std::string& line) { return line.find('?') != line.npos; });
        return TakeEvents();
    }

    uint32_t TrackedPointers() {
        return Scene().GetEventManager()->GetTouchEventDispatcher().GetTrackedPointers();
    }

    Lines log;
    /// With "left?", `left` does not forward events. With "left", it does not consume them.
    std::set<std::string> refusing;
    std::map<std::string, std::function<void()>> once;  // called when the line is logged next
    UIComponentContainer& panel = Add<UIComponentContainer>(root_, {10, 10, 90, 90});
    HostOwned<UIComponent> left = MakeHostOwned<UIComponent>();
    UIComponent& right = Add(panel, {50, 0, 40, 40});
    TouchPlayer touch{Window()};
};

TEST_F(TouchDispatchTest, InnermostComponentKeepsConsumedTouch) {
    EXPECT_TRUE(touch.Down(ON_LEFT));
    EXPECT_EQ(TakeEvents(), (Lines{"panel? down 0", "left? down 0", "left down 0"}));
    refusing = {"left"};  // too late: it has consumed the down
    EXPECT_TRUE(touch.Move(ON_RIGHT));
    EXPECT_TRUE(touch.Up());
    EXPECT_EQ(TakeEvents(), (Lines{"panel? move 0", "left? move 0", "left move 0", "panel? up 0",
                                   "left? up 0", "left up 0"}));
    EXPECT_EQ(TrackedPointers(), 0u);
}

TEST_F(TouchDispatchTest, ComponentThatDeclinesDownGetsNoFurtherEvents) {
    refusing = {"left"};
    EXPECT_TRUE(touch.Tap(ON_LEFT));
    EXPECT_EQ(TakeTouches(), (Lines{"left down 0", "panel down 0", "panel up 0"}));
    refusing = {"left", "panel"};
    EXPECT_FALSE(touch.Tap(ON_LEFT));
    EXPECT_EQ(TakeTouches(), (Lines{"left down 0", "panel down 0"}));
}

TEST_F(TouchDispatchTest, DownHitsTopmostVisibleChild) {
    const auto hit = [this](TouchPlayer::Point point) {
        Draw();
        touch.Tap(point);
        return TakeTouches().front();
    };
    EXPECT_EQ(hit(ON_PANEL), "panel down 0");
    EXPECT_EQ(hit({50.9f, 20}), "left down 0");  // truncated to 50, the edge of `left`
    right.SetTranslationX(-50);                  // now behind `left`
    EXPECT_EQ(hit(ON_LEFT), "left down 0");
    left->SetVisibility(UIComponent::INVISIBLE);
    EXPECT_EQ(hit(ON_LEFT), "right down 0");
    refusing = {"panel?"};
    EXPECT_EQ(hit(ON_LEFT), "panel down 0");
}

TEST_F(TouchDispatchTest, ContainerWithoutChildGesturesKeepsTouch) {
    struct Locked : UIComponentContainer {
        bool IsChildGestureAllowed() const override { return false; }
    };
    Locked& locked = Add<Locked>(root_, {0, 0, 50, 50});
    Listen(locked, "locked");
    Listen(Add(locked, {0, 0, 50, 50}), "child");
    Draw();
    touch.Down(ON_LEFT);
    EXPECT_EQ(TakeEvents(), (Lines{"locked? down 0", "locked down 0"}));
}

TEST_F(TouchDispatchTest, FingersOnTwoChildrenAreSeparateTouches) {
    touch.Down(ON_LEFT, 4);
    TakeEvents();
    touch.Down(ON_RIGHT, 0);
    EXPECT_EQ(TakeEvents(), (Lines{"panel? +down 4 0*", "right? down 0", "right down 0"}));
    touch.Down(ON_RIGHT, 2);
    touch.Move(ON_PANEL, 4);
    EXPECT_EQ(TakeTouches(), (Lines{"right +down 0 2*", "left move 4", "right move 0 2"}));
    for (const int id : {4, 0, 2}) {
        touch.Up(id);
    }
    EXPECT_EQ(TakeTouches(), (Lines{"left up 4", "right +up 0* 2", "right up 2"}));
    EXPECT_EQ(TrackedPointers(), 0u);
}

TEST_F(TouchDispatchTest, FingerBesideChildrenJoinsTouchOfFirstChild) {
    touch.Down(ON_LEFT, 2);
    touch.Down(ON_RIGHT, 1);
    TakeEvents();
    touch.Down(ON_PANEL, 0);
    touch.Move({20, 75}, 0);
    EXPECT_EQ(TakeTouches(), (Lines{"left +down 2 0*", "left move 2 0", "right move 1"}));
    touch.Up(2);
    touch.Up(0);
    touch.Up(1);
    EXPECT_EQ(TakeTouches(), (Lines{"left +up 2* 0", "left up 0", "right up 1"}));
}

TEST_F(TouchDispatchTest, LaterFingerDoesNotJoinTouchOfRemovedChild) {
    touch.Down(ON_LEFT);
    panel.RemoveComponent(left.get());
    touch.Tap(ON_RIGHT, 1);
    EXPECT_EQ(TakeTouches(),
              (Lines{"left down 0", "left cancel 0 1", "right down 1", "right up 1"}));
}

TEST_F(TouchDispatchTest, ChildrenGetLaterFingersIfFirstIsBesideThem) {
    touch.Down(ON_PANEL);
    touch.Down(ON_RIGHT, 1);
    EXPECT_EQ(TakeTouches(), (Lines{"panel down 0", "right down 1"}));
    touch.Move({20, 75});  // `right` consumes it, so that `panel` does not get it
    touch.Up(1);
    touch.Move({20, 70});
    touch.Up();
    EXPECT_EQ(TakeTouches(), (Lines{"right move 1", "right up 1", "panel move 0", "panel up 0"}));
}

TEST_F(TouchDispatchTest, RemovedComponentGetsCancelWithNextEventOrFrame) {
    enum Next { MOVE, LIFT, FRAME_ONLY };
    auto& other = Add<UIComponentContainer>(root_, {0, 0, 0, 0});
    const std::pair<const char*, std::function<void()>> removals[] = {
        {"removed", [&] { panel.RemoveComponent(left.get()); }},
        {"moved", [&] { panel.RemoveComponent(left.get()), other.AddComponent(left.get()); }},
        {"unbound", [&] { panel.UnboundComponentFromParent(left.get()); }},
        {"removed with its panel", [&] { root_.RemoveComponent(&panel); }},
    };
    for (const auto& [how, remove] : removals) {
        for (const Next next : {MOVE, LIFT, FRAME_ONLY}) {
            touch.Down(ON_LEFT);
            ASSERT_EQ(TakeTouches(), Lines{"left down 0"}) << how;
            remove();
            switch (next) {
                case MOVE:
                    touch.Move(ON_LEFT);
                    break;
                case LIFT:
                    touch.Up();
                    break;
                case FRAME_ONLY:
                    Draw();
                    break;
            }
            const Lines touches = TakeTouches();
            EXPECT_EQ(std::ranges::count(touches, "left cancel 0"), 1) << how;
            EXPECT_EQ(touches.front(), "left cancel 0") << how;
            if (next != LIFT) {  // the up comes only now
                touch.Up();
                EXPECT_EQ(std::ranges::count(TakeTouches(), "left up 0"), 0) << how;
            }
            RestoreTree();
            TakeEvents();
        }
    }
}

TEST_F(TouchDispatchTest, HiddenComponentStillGetsMoveAndUp) {
    for (UIComponent* hidden : std::initializer_list<UIComponent*>{left.get(), &panel, &root_}) {
        for (const unsigned visibility : {UIComponent::INVISIBLE, UIComponent::HIDDEN}) {
            touch.Down(ON_LEFT);
            hidden->SetVisibility(visibility);
            Draw();
            touch.Move(ON_RIGHT);
            touch.Up();
            EXPECT_EQ(TakeTouches(), (Lines{"left down 0", "left move 0", "left up 0"}));
            hidden->SetVisibility(UIComponent::VISIBLE);
            Draw();
        }
    }
}

TEST_F(TouchDispatchTest, WithoutSplittingAllFingersFollowFirst) {
    panel.SetTouchEventSplitable(false);
    touch.Down(ON_LEFT);
    touch.Tap(ON_RIGHT, 1);
    EXPECT_EQ(TakeTouches(), (Lines{"left down 0", "left +down 0 1*", "left +up 0 1*"}));
}

TEST_F(TouchDispatchTest, ListenerGetsCornerOfComponentAndPointerMask) {
    std::vector<std::vector<int>> calls;
    right.SetOnTouchCallback(
        [&](auto*, const TouchEvent& event, int x, int y, int action, int mask) {
            calls.push_back({x, y, action, mask, static_cast<int>(event.pointers[0].position.x)});
            return true;
        });
    touch.Down(ON_RIGHT, 3);
    touch.Move({71, 20}, 3);  // the component has all pointers: the event is not split
    touch.Down(ON_LEFT, 1);
    touch.Move({72, 20}, 3);
    // Each call has the corner of `right`, the action (1 for the first down, 3 for a move), the
    // mask and the x of the first pointer. The mask is 8 for the pointer 3, and 0 if the event was
    // not split.
    EXPECT_EQ(calls, (std::vector<std::vector<int>>{
                         {60, 10, 1, 8, 70}, {60, 10, 3, 0, 71}, {60, 10, 3, 8, 72}}));
}

TEST_F(TouchDispatchTest, ParentTakesTouchOverFromChild) {
    const std::function<void()> ways[] = {
        [&] { refusing = {"panel?"}; },
        [&] {
            EXPECT_TRUE(panel.TryInterceptTouch());
            left->RequestForceForwardTouchEvent(true);  // too late
        },
    };
    for (const auto& takeOver : ways) {
        touch.Down(ON_LEFT);
        TakeEvents();
        takeOver();
        EXPECT_TRUE(touch.Move(ON_PANEL));
        EXPECT_EQ(TakeEvents(),
                  (Lines{"panel? move 0", "left? cancel 0", "left cancel 0", "panel move 0"}));
        refusing = {};
        touch.Up();
        EXPECT_EQ(TakeEvents(), (Lines{"panel? up 0", "panel up 0"}));
    }
}

TEST_F(TouchDispatchTest, ChildCanKeepParentsFromTakingTouchOver) {
    touch.Down(ON_LEFT);
    left->RequestForceForwardTouchEvent(true);
    refusing = {"panel?"};
    EXPECT_FALSE(panel.TryInterceptTouch());
    EXPECT_FALSE(root_.TryInterceptTouch());
    EXPECT_TRUE(right.TryInterceptTouch());  // is not a parent of `left`
    touch.Move(ON_PANEL);
    left->RequestForceForwardTouchEvent(false);  // the next event lets `panel` take over
    touch.Up();
    EXPECT_EQ(TakeTouches(), (Lines{"left down 0", "left move 0", "left cancel 0", "panel up 0"}));
}

TEST_F(TouchDispatchTest, CancelReachesAllComponentsOfTouch) {
    touch.Down(ON_LEFT);
    touch.Down(ON_RIGHT, 1);
    TakeEvents();
    int phase = 0;
    root_.SetOnTouchForwardCallback(
        [&](auto*, const TouchEvent& event, auto...) { return phase = event.phase, true; });
    const TouchEvent cancel = touch.Make(TouchAction::CANCEL);
    EXPECT_FALSE(Window().SetTouchEvent(cancel));
    // `panel` has not consumed the downs, so that it is only asked.
    EXPECT_EQ(TakeEvents(), (Lines{"panel? cancel 0 1", "left? cancel 0 1", "left cancel 0 1",
                                   "right? cancel 0 1", "right cancel 0 1"}));
    EXPECT_EQ(phase, TouchEvent::PHASE_CANCEL);
    // The touch has ended, so neither another cancel nor a move reaches anybody.
    Window().SetTouchEvent(cancel);
    EXPECT_FALSE(touch.Move(ON_PANEL));
    EXPECT_EQ(TakeEvents(), Lines{});
}

TEST_F(TouchDispatchTest, TouchWithLostUpIsCancelledByNext) {
    touch.Down(ON_LEFT);
    touch.ForgetFingers();
    touch.Tap(ON_RIGHT, 1);
    // The cancel is made from the next event, so it has the pointer of that event, 1, and not 0.
    EXPECT_EQ(TakeTouches(), (Lines{"left down 0", "left cancel 1", "right down 1", "right up 1"}));
}

TEST_F(TouchDispatchTest, RemovedComponentStaysOutOfTouchWhenAddedAgain) {
    touch.Down(ON_LEFT);
    touch.Down(ON_RIGHT, 1);
    panel.RemoveComponent(left.get());
    panel.AddComponent(left.get());
    TakeEvents();
    touch.Move(ON_PANEL);
    touch.Up();
    // No child has the finger 0 any longer, so `panel` gets its up.
    EXPECT_EQ(TakeTouches(), (Lines{"left cancel 0 1", "right move 1", "panel +up 0* 1"}));
}

TEST_F(TouchDispatchTest, ReleasedComponentGetsOnlyCurrentEvent) {
    // The event at which `left` is released, and all touches that are received. Only in the first
    // case does a move follow the release. As `left` is gone by then, `panel` gets that move.
    const std::pair<const char*, Lines> cases[] = {
        {"left? down 0", {"left down 0", "panel move 0", "panel cancel 0"}},
        {"left? move 0", {"left down 0", "left move 0"}},
        {"left? cancel 0", {"left down 0", "left move 0", "left cancel 0"}},
    };
    for (const auto& [releaseAt, touches] : cases) {
        left = MakeHostOwned<UIComponent>();
        Place(panel, *left, {0, 0, 40, 40});
        Listen(*left, "left");
        Draw();
        once[releaseAt] = [this] { left = nullptr; };
        touch.Down(ON_LEFT);
        RunTasks();
        touch.Move(ON_LEFT);
        RunTasks();
        touch.Cancel();
        EXPECT_EQ(left, nullptr) << releaseAt;
        EXPECT_EQ(TakeTouches(), touches) << releaseAt;
    }
}

TEST_F(TouchDispatchTest, ListenerCanRemoveAncestorDuringMove) {
    touch.Down(ON_LEFT);
    touch.Down(ON_RIGHT, 1);
    TakeEvents();
    // The move would reach `right` next.
    once["left move 0"] = [this] { root_.RemoveComponent(&panel); };
    touch.Move(ON_PANEL);
    touch.Up();
    touch.Up(1);
    EXPECT_EQ(TakeTouches(), (Lines{"left move 0", "left cancel 0 1", "right cancel 0 1"}));
}

TEST_F(TouchDispatchTest, TouchBegunByListenerReplacesCurrentTouch) {
    once["left? down 0"] = [this] { TouchPlayer(Window()).Tap(ON_RIGHT); };
    touch.Down(ON_LEFT);
    EXPECT_EQ(TakeTouches(), (Lines{"right down 0", "right up 0"}));
}

TEST_F(TouchDispatchTest, DownAndUpWithInvalidIndexOrIdAreDropped) {
    touch.Down(ON_LEFT);
    TakeEvents();
    const std::pair<int, int> indexesAndIds[] = {{-1, 0}, {10, 0}, {INT_MAX, 0},
                                                 {0, -1}, {0, 10}, {0, 64}};
    for (const TouchAction action : {TouchAction::FIRST_DOWN, TouchAction::OTHER_DOWN,
                                     TouchAction::OTHER_UP, TouchAction::LAST_UP}) {
        for (const auto& [index, id] : indexesAndIds) {
            TouchEvent event = touch.Make(action);
            event.actionIndex = index;
            event.pointers[0].id = id;
            EXPECT_FALSE(Window().SetTouchEvent(event));
        }
    }
    EXPECT_FALSE(Window().SetTouchEvent(touch.Make(TouchAction::IGNORED)));
    EXPECT_EQ(TakeEvents(), Lines{});
    touch.Up();
    EXPECT_EQ(TakeTouches(), Lines{"left up 0"});
}

TEST_F(TouchDispatchTest, InvalidPointerAffectsNeitherMoveNorCancel) {
    touch.Down(ON_LEFT, 1);
    touch.Down(ON_LEFT, 2);
    TakeEvents();
    TouchEvent event = touch.Make(TouchAction::MOVE, 1);
    event.pointers[0].id = 99;
    event.actionIndex = 1000;
    EXPECT_TRUE(Window().SetTouchEvent(event));
    int index = -1;
    root_.SetOnTouchForwardCallback(
        [&](auto*, const TouchEvent& seen, auto...) { return index = seen.actionIndex, true; });
    event.action = TouchAction::CANCEL;
    Window().SetTouchEvent(event);
    EXPECT_EQ(TakeTouches(), (Lines{"left move 2", "left cancel 99 2"}));
    EXPECT_EQ(index, 0);  // in place of 1000, so that listeners can use it
}

}  // namespace
}  // namespace KIVO::QOR
