/*
 * Checks which component gets a mouse event, and how a wheel or crown step turns into a scroll, a
 * drag or a zoom. The tests share one small tree: a group with two overlapping children, laid out
 * before the test body runs. Events enter at the root, and callbacks note a word or an offset in
 * one common list. TakeEvents returns that list joined by commas and empties it, so a single text
 * shows both who was called and in which order. Scrolls and zooms end after a pause, so those
 * tests use Advance to move the time on.
 */
#include <chrono>

#include "qor/component/drag_jni_listener.h"
#include "qor/event/mouse_event.h"
#include "qor/event/rotation_event.h"
#include "qor/event/unified_event.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using enum MouseAction;

class MouseTest : public InputFixture {
protected:
    /// Records how wheel and crown scroll this container. They scroll it only after a call of
    /// SetupUnifiedNonTouchScroller.
    struct ScrollRecorder : UIComponentContainer {
        // Answering true accepts the scroll, so the steps that follow arrive as updates and are
        // noted too.
        bool OnNonTouchScrollStart(const MultimodalEventImpl&) override {
            Note("start");
            return true;
        }
        bool OnNonTouchScrollUpdate(const MultimodalEventImpl&, float dx, float dy) override {
            Note(ToText(dx, dy));
            return true;
        }
        bool OnNonTouchScrollEnd() override {
            Note("end");
            return true;
        }
    };

    // The members below are initialized before this body runs, so the drawing already covers the
    // group and both children.
    MouseTest() { Draw(); }
    // The Ctrl flag is static and would outlive the test. Left set, it would turn the wheel steps
    // of later tests into zooms.
    ~MouseTest() override { UnifiedEvent::isCtrlPressed_ = false; }

    // Drops the fractions, so that the expected texts hold whole pixels: -128.0 and 0.0 become
    // "-128 0".
    static std::string ToText(double dx, double dy) {
        return std::to_string(TruncToInt(dx)) + " " + std::to_string(TruncToInt(dy));
    }

    static MouseEvent MakeEvent(MouseAction action, float x, float y) {
        MouseEvent event;
        event.sourceDevice = SourceDevice::MOUSE;
        event.action = action;
        event.position = {x, y};
        return event;
    }
    bool Send(MouseAction action, float x, float y) {
        return root_.DispatchMouseEvent(MakeEvent(action, x, y));
    }
    /// Turns the wheel over both children. 1 scrolls 64 pixels.
    bool Wheel(float scrollY, float scrollX = 0) {
        MouseEvent event = MakeEvent(MOVE, 40, 40);
        event.scrollX = scrollX;
        event.scrollY = scrollY;
        return root_.DispatchMouseEvent(event);
    }
    /// Turns the crown. 1 scrolls 64 pixels on both axes, since the crown has none of its own.
    bool TurnCrown(float value) { return root_.DispatchRotationEvent(MakeTurn(value)); }
    // Kept apart from TurnCrown, because the density test needs the event without dispatching it.
    static RotationEvent MakeTurn(float value) {
        return RotationEvent(value, SourceDevice::ROTATION, /*deviceId=*/{}, /*inputDeviceId=*/0,
                             /*occurredTime=*/0);
    }

    // The name is captured by value, since the callback outlives this call. The callback answers
    // false, so noting an event doesn't consume it, and whether the hover stops at a component
    // depends on other things, such as its being clickable.
    static void RecordHover(UIComponent& component, std::string name) {
        component.SetOnHoverCallback([name](UIComponent*, const MouseEvent& event) {
            Note(name + (event.action == HOVER_ENTER  ? " enter"
                         : event.action == HOVER_MOVE ? " move"
                                                      : " exit"));
            return false;
        });
    }
    /// Records the hover of the group and its children. Only the upper child is clickable, so only
    /// that takes the hover. The lower one gets its events, but leaves them to the container.
    void RecordHovers() {
        upper_.SetClickable(true);
        RecordHover(upper_, "upper");
        RecordHover(lower_, "lower");
        RecordHover(*group_, "group");
    }
    // std::to_string writes six decimals, which is why the expected scales look like "1.032000".
    static void RecordZoom(UIComponent& component) {
        const auto recordPhase = [](std::string phase) {
            return [phase](UIComponent*, const ScaleInfo& info) {
                Note(phase + " " + std::to_string(info.scale));
            };
        };
        component.SetOnScaleCallback(recordPhase("start"), recordPhase("update"),
                                     recordPhase("end"));
    }

    // The order of these members matters: both children are added to the group, so it has to be
    // initialized first. In root coordinates, the lower child covers 10 to 50 and the upper one 30
    // to 70 on both axes.
    HostOwned<ScrollRecorder>& group_ = AddHostOwned<ScrollRecorder>({10, 10, 100, 100});
    // Both children are at (40, 40), only the lower one is at (15, 15), and only the upper one at
    // (65, 65).
    UIComponent& lower_ = Add(*group_, {0, 0, 40, 40});
    UIComponent& upper_ = Add(*group_, {20, 20, 40, 40});
};

// The topmost component is asked first, and an answer of false hands the press to the next one
// below, and at last to the container. At (40, 40) the lower child consumes it, so the group hears
// nothing. At (65, 65) nobody does, so the dispatch returns false. An invisible child is passed
// over.
TEST_F(MouseTest, PressPassesDownUntilConsumed) {
    upper_.SetOnMouseCallback(EventRecorder("upper", /*answer=*/false));
    lower_.SetOnMouseCallback(EventRecorder("lower"));
    group_->SetOnMouseCallback(EventRecorder("group", /*answer=*/false));
    EXPECT_TRUE(Send(PRESS, 40, 40));
    EXPECT_EQ(TakeEvents(), "upper, lower");
    EXPECT_FALSE(Send(PRESS, 65, 65));
    EXPECT_EQ(TakeEvents(), "upper, group");
    upper_.SetVisibility(UIComponent::INVISIBLE);
    Send(PRESS, 40, 40);
    EXPECT_EQ(TakeEvents(), "lower");
}

// No Draw follows the translations, so hit testing must use the current positions and not those of
// the last frame. The upper child first moves to x 70 to 110, then with the group to y 130 to 170,
// which is where (85, 165) lies.
TEST_F(MouseTest, MouseFindsComponentsMovedSinceLastFrame) {
    upper_.SetOnMouseCallback(EventRecorder("upper"));
    lower_.SetOnMouseCallback(EventRecorder("lower"));
    upper_.SetTranslationX(40);  // no longer lies at (40, 40)
    Send(PRESS, 40, 40);
    Wheel(1);
    group_->SetTranslationY(100);
    Send(PRESS, 85, 165);  // where the upper child is now
    EXPECT_EQ(TakeEvents(), "lower, lower, upper");
}

// The press alone is not consumed; the release is, and makes the long click. The upper child
// covers the point but has no callback, so the click reaches the lower one.
TEST_F(MouseTest, ReleasedSecondaryButtonMakesLongClick) {
    lower_.SetOnLongClickCallback(EventRecorder("long"));
    for (const MouseAction action : {PRESS, RELEASE}) {
        MouseEvent event = MakeEvent(action, 40, 40);
        event.actionButton = MouseEvent::SECONDARY_BUTTON;
        EXPECT_EQ(root_.DispatchMouseEvent(event), action == RELEASE);
    }
    EXPECT_EQ(TakeEvents(), "long");
}

// The upper child lies on top at (40, 40) but has no style callback, so the lower one decides. At
// (65, 65) no component has one, and the root reports the default style, which replaces the style
// set before.
TEST_F(MouseTest, PointerStyleComesFromTopmostComponentWithCallback) {
    constexpr int STYLE = 7;  // any style of the host
    std::pair<UIComponent*, int> last;
    Window().SetUpdateMousePointerStyleCaller([&](UIComponent* component, int style) {
        last = {component, style};
    });
    lower_.SetOnUpdatePointerStyleCallback([](UIComponent*, const MouseEvent&) { return STYLE; });
    Send(HOVER_MOVE, 40, 40);
    EXPECT_EQ(last, std::pair(&lower_, STYLE));
    Send(HOVER_MOVE, 65, 65);
    EXPECT_EQ(last, (std::pair<UIComponent*, int>(&root_, UIComponent::POINTER_STYLE_DEFAULT)));
}

// Where nothing takes the hover, the child and then the group get each event. When the upper child
// takes it, the new target gets its enter and move before the old ones get their exit. A further
// move inside the same child brings only a move.
TEST_F(MouseTest, HoverEntersAndLeavesChildrenAndContainer) {
    RecordHovers();
    EXPECT_FALSE(Send(HOVER_MOVE, 15, 15));
    EXPECT_EQ(TakeEvents(), "lower enter, group enter, lower move, group move");
    EXPECT_TRUE(Send(HOVER_MOVE, 40, 40));
    EXPECT_EQ(TakeEvents(), "upper enter, upper move, lower exit, group exit");
    EXPECT_TRUE(upper_.IsHovered());
    Send(HOVER_MOVE, 41, 41);
    EXPECT_EQ(TakeEvents(), "upper move");
}

// The upper child is disabled while hovered. It must still get its exit, or its callback would be
// left with an enter that has no end. On the next enter it no longer takes the hover, so the event
// goes on to the group as well.
TEST_F(MouseTest, DisabledComponentGetsHoverEventsButIsNotHovered) {
    RecordHovers();
    Send(HOVER_MOVE, 41, 41);
    EXPECT_EQ(TakeEvents(), "upper enter, upper move");
    upper_.SetEnabled(false);
    EXPECT_TRUE(Send(HOVER_EXIT, 41, 41));
    EXPECT_EQ(TakeEvents(), "upper exit");
    EXPECT_FALSE(upper_.IsHovered());
    Send(HOVER_ENTER, 65, 65);
    EXPECT_EQ(TakeEvents(), "upper enter, group enter");
    EXPECT_FALSE(upper_.IsHovered());
}

// The upper child isn't clickable here, so the group gets the enter too. Once the group stops
// forwarding, the child gets an exit, while the group, already entered, gets just a move.
TEST_F(MouseTest, ForwardHoverCallbackCanKeepHoverFromChildren) {
    RecordHover(upper_, "upper");
    RecordHover(*group_, "group");
    Send(HOVER_ENTER, 65, 65);
    EXPECT_EQ(TakeEvents(), "upper enter, group enter");
    group_->SetOnForwardHoverCallback([](UIComponent*, const MouseEvent&) { return false; });
    Send(HOVER_MOVE, 65, 65);
    EXPECT_EQ(TakeEvents(), "upper exit, group move");
}

// Each way of taking a child out must clear its hovered state at once, without waiting for the
// next mouse event. The callback gets no exit for that: the expected text ends with the move.
TEST_F(MouseTest, RemovedChildIsNoLongerHovered) {
    const std::function<void()> removals[] = {
        [&] { group_->RemoveComponent(&upper_); },
        [&] { group_->RemoveComponentInLayout(&upper_); },
        [&] { group_->RemoveComponentAt(1); },
        [&] { group_->RemoveComponents(/*firstIndex=*/1, /*count=*/1); },
        [&] {
            group_->UnboundComponentFromParent(&upper_);
            group_->RemoveUnboundedComponent(&upper_);
        },
        [&] { group_->RemoveRemoveAllComponents(); },
        [&] {
            root_.RemoveComponent(group_.get());
            group_->RemoveComponent(&upper_);
            root_.AddComponent(group_.get());
        },
    };
    RecordHover(upper_, "upper");
    upper_.SetClickable(true);
    for (const auto& remove : removals) {
        Send(HOVER_MOVE, 65, 65);
        EXPECT_TRUE(upper_.IsHovered());
        remove();
        EXPECT_FALSE(upper_.IsHovered());
        // (100, 100) lies in the group but outside both children, so a hover still kept for the
        // removed child would show up here as an exit.
        Send(HOVER_MOVE, 100, 100);
        EXPECT_EQ(TakeEvents(), "upper enter, upper move");
        // The child goes back in behind the lower one, which gives it index 1 again for the
        // removals that go by index.
        group_->AddComponent(&upper_);
        Draw();
    }
}

// The callback runs in the middle of the dispatch, so the dispatch must not touch the group or its
// children afterwards without checking that they still exist. The second move finds nothing left
// to take it.
TEST_F(MouseTest, HoverCallbackMayDestroyContainer) {
    upper_.SetOnHoverCallback([&](UIComponent*, const MouseEvent&) {
        group_.reset();
        return false;
    });
    Send(HOVER_MOVE, 40, 40);
    EXPECT_EQ(group_, nullptr);
    EXPECT_FALSE(Send(HOVER_MOVE, 40, 40));
}

TEST_F(MouseTest, WheelScrollsOnlyComponentWithScroller) {
    EXPECT_FALSE(Wheel(1));
    group_->SetupUnifiedNonTouchScroller();
    EXPECT_TRUE(Wheel(1));
    EXPECT_EQ(TakeEvents(), "start, 0 64");
}

// A turn this small must neither start a scroll nor consume the event, whatever its sign.
TEST_F(MouseTest, TinyWheelTurnDoesNotScroll) {
    group_->SetupUnifiedNonTouchScroller();
    EXPECT_FALSE(Wheel(EPSILON, -EPSILON));
    EXPECT_EQ(TakeEvents(), "");
}

// The sensitivity is a factor on the step: 0.5 * 64 = 32 pixels.
TEST_F(MouseTest, RotationSensitivityScalesWheelStep) {
    group_->SetupUnifiedNonTouchScroller();
    group_->SetRotationSensitivity(0.5f);
    Wheel(1);
    EXPECT_EQ(TakeEvents(), "start, 0 32");
}

// Each step restarts the pause. The third one comes 198 ms after the first, yet still belongs to
// the same scroll, since only 99 ms have passed since the second. After a full 100 ms, the next
// step needs a new start.
TEST_F(MouseTest, WheelScrollEndsAfterPause) {
    group_->SetupUnifiedNonTouchScroller();
    Wheel(1);
    // The scroll ends if no step comes for 100 ms.
    Advance(99ms);
    Wheel(0, -2);
    Advance(99ms);
    Wheel(1);
    Advance(100ms);
    Wheel(1);
    EXPECT_EQ(TakeEvents(), "start, 0 64, -128 0, 0 64, end, start, 0 64");
}

// The steps go to the listeners from the inside out, and both answer false, so that scrolling
// still happens. While the steps are locked, the listeners hear them as before, and only the
// scrolling stays with the group. After the pause, the inner container scrolls and consumes the
// step, so the group's listener is no longer reached.
TEST_F(MouseTest, ListenersGetStepsWhileWheelIsLocked) {
    group_->SetupUnifiedNonTouchScroller();
    group_->SetOnMouseCallback(EventRecorder("group", /*answer=*/false));
    group_->SetOnRotationCallback(EventRecorder("group", /*answer=*/false));
    const std::pair<std::function<bool()>, std::string> steps[] = {
        {[&] { return Wheel(1); }, "0 64"}, {[&] { return TurnCrown(1); }, "64 64"}};
    for (const auto& [step, offset] : steps) {
        // The inner container lies exactly over the upper child, so the wheel at (40, 40) hits it.
        // The crown follows the focus instead, which is why it also requests that.
        auto& inner = Add<ScrollRecorder>(*group_, {20, 20, 40, 40});
        inner.SetOnMouseCallback(EventRecorder("inner", /*answer=*/false));
        inner.SetOnRotationCallback(EventRecorder("inner", /*answer=*/false));
        inner.SetFocusable(UIComponent::FOCUSABLE);
        Draw();
        inner.RequestFocus();
        EXPECT_TRUE(step());
        EXPECT_EQ(TakeEvents(), "inner, group, start, " + offset);
        // Until the steps pause, they are locked to the group, which they have scrolled. So the
        // inner container can't scroll yet.
        inner.SetupUnifiedNonTouchScroller();
        EXPECT_TRUE(step());
        EXPECT_EQ(TakeEvents(), "inner, group, " + offset);
        Advance(1s);
        EXPECT_TRUE(step());
        Advance(1s);
        EXPECT_EQ(TakeEvents(), "end, inner, start, " + offset + ", end");
        // The next round needs a new inner container that has no scroller yet.
        group_->RemoveComponent(&inner);
    }
}

// The crown's step goes to both axes, and the horizontal part must not change its sign in a
// right-to-left layout.
TEST_F(MouseTest, CrownStepIgnoresLayoutDirection) {
    group_->SetupUnifiedNonTouchScroller();
    group_->SetFocusable(UIComponent::FOCUSABLE);
    group_->RequestFocus();
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        group_->SetLayoutDirection(direction);
        Draw();
        TurnCrown(1);
        Advance(1s);
        EXPECT_EQ(TakeEvents(), "start, 64 64, end");
    }
}

// The focus is requested just once, before the group is disabled, and the second round scrolls
// without a new request.
TEST_F(MouseTest, CrownDoesNotScrollDisabledComponent) {
    group_->SetupUnifiedNonTouchScroller();
    group_->SetFocusable(UIComponent::FOCUSABLE);
    group_->RequestFocus();
    for (const bool enabled : {false, true}) {
        group_->SetEnabled(enabled);
        TurnCrown(1);
        Advance(1s);
        EXPECT_EQ(TakeEvents(), enabled ? "start, 64 64, end" : "");
    }
}

// The finger ends the scroll at once. The pause that the wheel step began must then not report a
// second end when it runs out.
TEST_F(MouseTest, FingerDownEndsWheelScroll) {
    group_->SetupUnifiedNonTouchScroller();
    group_->SetDragMode(UIComponent::DragMode::VERTICAL);
    Wheel(1);
    touch_.Down({40, 40});
    EXPECT_EQ(TakeEvents(), "start, 0 64, end");
    Advance(100ms);
    EXPECT_EQ(TakeEvents(), "");
}

// The group gets no SetupUnifiedNonTouchScroller here: setting the drag callback is enough for the
// wheel to scroll it, and that remains so after the mode is set to NONE.
TEST_F(MouseTest, DragListenerGetsAcceptedWheelScrolls) {
    const DragJniListener listener{
        /*onDown=*/EventRecorder("down"),
        /*onStart=*/EventRecorder("drag start"),
        /*onUpdate=*/
        [](UIComponent*, const DragInfo& info) {
            Note("drag " + ToText(info.deltaX, info.deltaY));
        },
        /*onEnd=*/EventRecorder("drag end"),
        /*onCancel=*/nullptr,
        /*onPreAccept=*/
        [](UIComponent*, DragDirection direction) { return direction == DragDirection::UP; }};
    group_->SetOnDragCallback(UIComponent::DragMode::BOTH, listener);
    // The second step goes the opposite way, to show that the listener is asked only at the start:
    // after an accepted -64, the 64 still arrives as a drag.
    const auto scroll = [&](float firstStep) {
        Wheel(firstStep);
        Wheel(-firstStep);
        Advance(100ms);
        return TakeEvents();
    };
    // The listener accepts only a drag that begins upwards. All others scroll the container.
    EXPECT_EQ(scroll(-1), "drag start, drag 0 -64, drag 0 64, drag end");
    EXPECT_EQ(scroll(1), "start, 0 64, 0 -64, end");
    group_->SetOnDragCallback(UIComponent::DragMode::NONE, {});
    EXPECT_EQ(scroll(-1), "start, 0 -64, 0 64, end");
}

TEST_F(MouseTest, CtrlWheelZoomsComponentWithScaleCallback) {
    RecordZoom(*group_);
    EXPECT_FALSE(Wheel(1));
    UnifiedEvent::isCtrlPressed_ = true;
    // The steps are 50 ms apart, so they stay one zoom, and their factors multiply: 1.032 * 1.032
    // = 1.065024. The end repeats the last scale, and the shared ratio then returns to 1.
    for (int step = 0; step < 3; step++) {
        Advance(50ms);
        EXPECT_TRUE(Wheel(10));
    }
    Advance(100ms);
    // A turn by 10 counts as 640 vp, and 1000 vp zoom by 5%. So each turn zooms by 3.2%.
    EXPECT_EQ(TakeEvents(), "start 1.032000, update 1.065024, update 1.099105, end 1.099105");
    EXPECT_EQ(UnifiedEvent::GetCurrentScaleRatio(), 1);
}

// Hiding the upper child makes the lower one the target within the pause. The first zoom must end
// with its own scale, and the second starts from 1 rather than from 1.032: 1 - 0.032 = 0.968.
TEST_F(MouseTest, WheelZoomStartsAnewOnAnotherComponent) {
    RecordZoom(lower_);
    RecordZoom(upper_);
    UnifiedEvent::isCtrlPressed_ = true;
    Wheel(10);
    upper_.SetVisibility(UIComponent::INVISIBLE);
    Wheel(-10);
    Advance(100ms);
    EXPECT_EQ(TakeEvents(), "start 1.032000, end 1.032000, start 0.968000, end 0.968000");
}

// The destroyed group can't get an end, so none is noted. But the ratio is shared, and must still
// return to 1, or the next zoom would start from 1.032.
TEST_F(MouseTest, WheelZoomEndsAfterComponentIsDestroyed) {
    RecordZoom(*group_);
    UnifiedEvent::isCtrlPressed_ = true;
    Wheel(10);
    group_.reset();
    Advance(100ms);
    EXPECT_EQ(UnifiedEvent::GetCurrentScaleRatio(), 1);
    EXPECT_EQ(TakeEvents(), "start 1.032000");
}

// Each step is 2 pixels, so the sum passes 5 with the third, at 6. The scroll starts there with
// that step's own 2 pixels; the 4 before are not made up for. The steps inside the dead zone still
// count as consumed. The second round shows that the pause resets the sum.
TEST_F(MouseTest, CrownScrollsAncestorOfFocusBeyondDeadZone) {
    group_->SetupUnifiedNonTouchScroller();
    group_->SetRotationDeadZoneEnabled(true);
    EXPECT_FALSE(TurnCrown(1));  // nothing has the focus
    upper_.SetClickable(true);
    upper_.RequestFocus();
    upper_.SetOnRotationCallback(EventRecorder("upper", /*answer=*/false));
    for (int round = 0; round < 2; round++) {
        for (int step = 0; step < 4; step++) {
            EXPECT_TRUE(TurnCrown(-1.0f / 32));  // 2 pixels; the dead zone ends after 5
        }
        Advance(600ms);
        EXPECT_EQ(TakeEvents(), "upper, upper, upper, start, -2 -2, upper, -2 -2, end");
    }
}

// 0.1 * 64 * 3 = 19.2, and the fraction is cut off towards zero, which gives -19.
TEST_F(MouseTest, CrownStepHasDefaultDensityOutsideScene) {
    // A turn by 1 scrolls by 64 vp. Outside a scene, the density is 3, so that is 192 pixels.
    EXPECT_EQ(UIComponent().GetRotationEventOffsetInPixels(MakeTurn(-0.1f)), -19);
}

}  // namespace
}  // namespace KIVO::QOR
