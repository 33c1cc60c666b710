/*
 * Simulated touches drag a shadow component across a small window, and the log of events shows
 * what the drag does. The fixture builds a source and two targets. A press of 500 ms makes the
 * source call `StartDragAndDrop`, which puts the shadow into the root and sends the started
 * events; moves then cause entered and exited events, and lifting the finger a drop and the ended
 * events. The tests share one event log, which `TakeEvents` returns and empties, so each check
 * covers just what has happened since the last one. Components and shadows are also removed,
 * hidden or destroyed halfway, and the drag must still end in a known state.
 */
#include <chrono>

#include "qor/animation/ui_component_transition.h"
#include "qor/component/drag_event.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/layout/ui_adaptive_box_layout.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "testing/capture_log.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;

/// A long press on `source_` starts a drag of `shadow_`. The two other components, `a_` and `b_`,
/// record the drag events that they get.
class DragAndDropTest : public InputFixture {
protected:
    // A point on each component. That of the source is 10 to the right of its corner, and 15 down.
    inline static const TouchPlayer::Point ON_SOURCE{20, 25};
    // `a_` lies directly above `b_`, so both points have x = 120 and a drag from one to the other
    // crosses their border at y = 100.
    inline static const TouchPlayer::Point ON_A{120, 20};
    inline static const TouchPlayer::Point ON_B{120, 150};

    // The members below are already initialized when this body runs, so the components are in the
    // root before they get callbacks and are drawn.
    DragAndDropTest() {
        shadow_->SetWidth(40);
        shadow_->SetHeight(40);
        Paint(*shadow_, SK_ColorBLUE);
        provider_.AddDragShadow(shadow_.get());
        // The started events are sent before `StartDragAndDrop` returns. That is why "press" comes
        // after them in the expected logs.
        source_->SetOnLongClickCallback([this](UIComponent* pressed) {
            pressed->StartDragAndDrop(provider_);
            Note("press");
        });
        RecordDrags(*a_, "a");
        RecordDrags(b_, "b");
        Draw();
    }

    /// Records each drag event of the component, except for the locations.
    static void RecordDrags(UIComponent& component, std::string name) {
        // The name is captured by value, as the callback outlives this call. The result `true`
        // makes the component respond to the drag and take a drop.
        component.SetOnDragEventCallback([name](UIComponent*, int action, float, float) {
            // The index is the DragEvent::Action.
            static const char* const NAMES[] = {"",       "started", "",       "entered",
                                                "exited", "ended",   "dropped"};
            if (action != DragEvent::LOCATION) {
                Note(name + " " + NAMES[action]);
            }
            return true;
        });
    }
    // Leaves the finger down on the source, with the drag running. The started events stay in the
    // log, so a test that doesn't want them calls `TakeEvents` next.
    void StartDrag() {
        touch_.Down(ON_SOURCE);
        Advance(500ms);  // the time of a long press
        Draw();
    }
    /// Drags the shadow over `a_`, and checks the events.
    void DragToA() {
        // The check also empties the log. Whatever a test reads after this helper has happened
        // after `a_` was entered.
        StartDrag();
        touch_.Move(ON_A);
        EXPECT_EQ(TakeEvents(), "a started, b started, press, a entered");
    }
    /// Tries to start a drag from `component`, which must fail. Returns the log.
    std::string LogOfFailedStart(UIComponent& component) {
        // The log is captured just around the call, so a message found in it comes from this
        // start.
        return CaptureLog([&] { EXPECT_FALSE(component.StartDragAndDrop(provider_)); });
    }
    // Checks states and leaves the event log alone. It dereferences `shadow_`, so a test that has
    // destroyed the shadow can't call it.
    void ExpectNoDrag() {
        EXPECT_FALSE(root_.IsDragging());
        EXPECT_FALSE(b_.IsDragResponded() || b_.IsDragEntered());
        EXPECT_EQ(shadow_->GetParent(), nullptr);
        EXPECT_TRUE(shadow_->IsDropTarget());  // again: a dragged shadow is none
    }

    // The order of these declarations is the order of the children in the root, and thus that of
    // the events: `source_`, `a_`, `b_`. The host-owned components can be released by a test with
    // `reset()`; they are destroyed when the tasks run.
    HostOwned<UIComponent>& source_ = AddHostOwned({10, 10, 40, 40});
    HostOwned<UIComponent>& a_ = AddHostOwned({100, 0, 100, 100});
    UIComponentContainer& b_ = Add<UIComponentContainer>(root_, {100, 100, 100, 100});
    HostOwned<UIComponent>& shadow_ = Make<HostOwned<UIComponent>>(new UIComponent);
    DragFeedbackProvider provider_;
};

TEST_F(DragAndDropTest, LongPressDragsShadowToAnotherComponent) {
    std::vector<Vector2<float>> locations;
    // The root gets the location of each move, although `a_` and `b_` return true for theirs and
    // the root itself refuses by returning false.
    root_.SetOnDragEventCallback([&](UIComponent*, int action, float x, float y) {
        if (action == DragEvent::LOCATION) {
            locations.emplace_back(x, y);
        }
        return false;
    });
    DragToA();
    // `b_` has responded without being touched by the drag: returning true for the started event
    // is enough.
    EXPECT_TRUE(a_->IsDragEntered() && b_.IsDragResponded());
    Draw();
    // The finger holds the shadow where it has pressed the source: 10 to the right, and 15 down.
    EXPECT_EQ(shadow_->GetLocationOnScreen(), Vector2(120 - 10, 20 - 15));
    // With its corner at (110, 5) and a size of 40 x 40, the shadow covers x = 110 to 150 and y =
    // 5 to 45, so (115, 10) is inside it.
    EXPECT_EQ(received.At(115, 10), SK_ColorBLUE);
    EXPECT_EQ(received.At(20, 20), SK_ColorWHITE);  // the shadow has left the source

    touch_.Move({121.7f, 21});  // onto the shadow, which is no drop target
    touch_.Move(ON_B);
    EXPECT_FALSE(a_->IsDragEntered());
    touch_.Up();
    // The move onto the shadow adds no event here: `a_` stays entered until the finger reaches
    // `b_`. The drop goes to `b_` alone, but both components get the end.
    EXPECT_EQ(TakeEvents(), "a exited, b entered, b dropped, a ended, b ended");
    // The fraction of 121.7 is cut.
    EXPECT_THAT(locations, testing::ElementsAre(ON_A, Vector2(121.f, 21.f), ON_B));
    ExpectNoDrag();
    Draw();
    // The last frame with the shadow showed it over `a_`. This pixel turns white only if the place
    // that it has left is painted again.
    EXPECT_EQ(received.At(115, 10), SK_ColorWHITE);
}

TEST_F(DragAndDropTest, DragContinuesAfterItsLongClickListenerIsRemoved) {
    // Replaces the callback of the fixture, so no "press" is noted in this test. The new callback
    // removes itself while it runs, before it starts the drag.
    source_->SetOnLongClickCallback([this](UIComponent* pressed) {
        pressed->SetOnLongClickCallback(nullptr);
        // Nothing listens for long clicks now, but the component takes them until the press ends.
        pressed->DropUnneededClicks(/*evenIfFocused=*/false);
        EXPECT_TRUE(pressed->StartDragAndDrop(provider_));
    });
    StartDrag();
    touch_.Move(ON_B);
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "a started, b started, b entered, b dropped, a ended, b ended");
    // The component gives up long clicks once the press is over.
    EXPECT_FALSE(source_->IsLongClickable());
}

TEST_F(DragAndDropTest, DropGoesToAncestorsUntilConsumed) {
    // Both new components cover x = 100 to 150 and y = 100 to 150 on the screen, since their
    // positions are relative to the parent. The point (120, 120) therefore hits three nested
    // components.
    auto& refusing = Add<UIComponentContainer>(b_, {0, 0, 50, 50});
    Add(refusing, {0, 0, 50, 50});  // has no callback
    // Returns false for the started event too, and is offered the drop all the same. Its parent
    // `b_` gets the drop next and consumes it.
    refusing.SetOnDragEventCallback([](UIComponent*, int action, float, float) {
        if (action == DragEvent::DROPPED) {
            Note("refused");
        }
        return false;
    });
    StartDrag();
    TakeEvents();
    touch_.Move({120, 120});  // onto the innermost of the three
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "b entered, refused, b dropped, a ended, b ended");
}

TEST_F(DragAndDropTest, TargetHandlesDropUnlessItsListenerTakesIt) {
    struct Field : UIComponent {
        // Notes when the component's own handling of a drop runs, as opposed to its listener.
        void HandleShadowComponentDrop(const LongPressInfo&) override { Note("handled"); }
    };
    auto& field = Add<Field>(b_, {0, 0, 50, 50});
    // The root is recorded so that its ended event, the first one after the drop, marks where the
    // drop is over. If "handled" came between "listener" and "root ended", the first expectation
    // below would fail.
    RecordDrags(root_, "root");
    for (const bool takesDrop : {false, true}) {
        field.SetOnDragEventCallback([&](UIComponent*, int action, float, float) {
            if (action != DragEvent::DROPPED) {
                return false;
            }
            Note("listener");
            return takesDrop;
        });
        StartDrag();
        touch_.Move({120, 120});  // onto the field
        TakeEvents();
        touch_.Up();
        // If the listener refuses the drop, b takes it, and the field handles it all the same.
        EXPECT_THAT(TakeEvents(), testing::StartsWith(takesDrop ? "listener, root ended"
                                                                : "listener, b dropped, handled"));
    }
}

TEST_F(DragAndDropTest, RootIsNotEnteredAfterDropOnRoot) {
    RecordDrags(root_, "root");
    StartDrag();
    // No child of the root lies at (20, 150): the source ends at y = 50, and the other two begin
    // at x = 100. So the root itself is the target.
    touch_.Move({20, 150});
    EXPECT_TRUE(root_.IsDragEntered());
    touch_.Up();
    // The three events must follow each other directly. Started events come before them, and the
    // ended events of `a_` and `b_` after them, hence the search for a part of the log.
    EXPECT_THAT(TakeEvents(), HasSubstr("root entered, root dropped, root ended"));
    EXPECT_FALSE(root_.IsDragEntered());
}

TEST_F(DragAndDropTest, StartFailsWithoutLongPress) {
    // The source is in the root and has a shadow to offer, so the absent long press is all that
    // can stop this start.
    EXPECT_THAT(LogOfFailedStart(*source_), HasSubstr("Component not ready for Drag&Drop."));
    ExpectNoDrag();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(DragAndDropTest, StartFailsWithoutRoot) {
    UIComponent outside;
    // Brings the component into the state of a long press without a touch, so that the start gets
    // as far as the check of the root.
    outside.HandleLongPress();
    EXPECT_THAT(LogOfFailedStart(outside), HasSubstr("root is null."));
    ExpectNoDrag();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(DragAndDropTest, StartFailsWithoutShadow) {
    shadow_.reset();
    // `reset()` alone doesn't destroy the shadow yet; that happens in a task. The provider was
    // given this shadow and must report null afterwards.
    RunTasks();
    a_->HandleLongPress();
    EXPECT_THAT(LogOfFailedStart(*a_), HasSubstr("shadowComponent is null."));
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(DragAndDropTest, SecondStartRemovesFirstShadow) {
    DragToA();
    UIComponent& second = Make<UIComponent>();
    provider_.AddDragShadow(&second);
    // The long press is still active, so the source may start again. This ends the first drag with
    // ended events, without an exit or a drop.
    EXPECT_TRUE(source_->StartDragAndDrop(provider_));
    EXPECT_EQ(shadow_->GetParent(), nullptr);
    EXPECT_EQ(second.GetParent(), &root_);
    // The new drag has entered nothing yet. A move by one pixel within `a_` is enough for a second
    // "a entered".
    touch_.Move({121, 20});
    touch_.Up();
    EXPECT_EQ(TakeEvents(),
              "a ended, b ended, a started, b started, a entered, a dropped, a ended, b ended");
    EXPECT_EQ(second.GetParent(), nullptr);
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, DragEndsWithoutDropWhenSourceIsDisabled) {
    DragToA();
    source_->SetEnabled(false);
    RunTasks();
    // The finger is lifted before the events are read, so that a drop caused by it would show up
    // in the log.
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "a ended, b ended");
    EXPECT_FALSE(source_->IsLongPressActive());
    ExpectNoDrag();

    // Once the source is enabled again, it can start another drag.
    source_->SetEnabled(true);
    Draw();
    // This helper also checks that the start sends a full set of events again, with nothing left
    // over from the drag that was broken off.
    DragToA();
    touch_.Up();
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, DragEndsWithoutDropWhenSourceIsDestroyed) {
    DragToA();
    source_.reset();
    // Destroys the source while the finger is still down. The later `Up` has no source any more
    // and must add nothing to the log.
    RunTasks();
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "a ended, b ended");
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, DragContinuesWhenSourceIsHidden) {
    for (const unsigned visibility : {UIComponent::INVISIBLE, UIComponent::HIDDEN}) {
        SCOPED_TRACE(visibility);
        // Hides the source from inside its own long click, just after the start. The press must
        // survive this, as the drag depends on it.
        source_->SetOnLongClickCallback([&](UIComponent* pressed) {
            EXPECT_TRUE(pressed->StartDragAndDrop(provider_));
            pressed->SetVisibility(visibility);
        });
        RecordDrags(*source_, "source");
        StartDrag();
        EXPECT_EQ(TakeEvents(), "source started, a started, b started");
        touch_.Move(ON_A);
        // The point (150, 50) is on `a_`. Lifting this finger must not drop the shadow there, so
        // the log below has a single drop, that on `b_`.
        touch_.Down({150, 50}, /*id=*/1);  // another finger
        touch_.Up(/*id=*/1);
        touch_.Move(ON_B);
        Draw();
        EXPECT_EQ(received.At(115, 140), SK_ColorBLUE);  // the shadow has its corner at (110, 135)
        EXPECT_TRUE(source_->IsLongPressActive());
        touch_.Up();
        EXPECT_EQ(TakeEvents(),
                  "a entered, a exited, b entered, b dropped, source ended, a ended, b ended");
        EXPECT_FALSE(source_->IsLongPressActive());
        ExpectNoDrag();
        // The next round presses the source again, which needs it to be visible.
        source_->SetVisibility(UIComponent::VISIBLE);
        Draw();
    }
}

TEST_F(DragAndDropTest, CancelledTouchDropsNothing) {
    DragToA();
    // Unlike `Up`, this sends no drop, although the finger is over `a_`, which would take it.
    touch_.Cancel();
    EXPECT_EQ(TakeEvents(), "a ended, b ended");
    EXPECT_FALSE(source_->IsLongPressActive());
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, DragOfRemovedSourceContinuesUntilItsDestruction) {
    // An empty container for the case "moved". It comes after `b_` among the children of the root,
    // so a source inside it gets its end last.
    auto& column = Add<UIComponentContainer>(root_, {0, 100, 100, 100});
    RecordDrags(*source_, "source");
    struct Case {
        const char* name;
        std::function<void()> change;  // after the removal from the root, and before the drop
        const char* events;
    };
    // Components outside the root get the end first.
    const Case cases[] = {
        {"removed", [&] {}, "b dropped, source ended, a ended, b ended"},
        {"moved", [&] { column.AddComponent(source_.get()); },
         "b dropped, a ended, b ended, source ended"},
        {"destroyed", [&] { source_.reset(), RunTasks(); }, "a ended, b ended"},  // without a drop
    };
    for (const auto& [name, change, events] : cases) {
        SCOPED_TRACE(name);
        StartDrag();
        TakeEvents();
        // The source leaves the root while it is pressed. The finger still has to steer the
        // shadow, which the moves below check.
        root_.RemoveComponent(source_.get());
        touch_.Move(ON_A);
        Draw();
        EXPECT_EQ(received.At(115, 10), SK_ColorBLUE);  // the shadow is still shown
        touch_.Move(ON_B);
        EXPECT_EQ(TakeEvents(), "a entered, a exited, b entered");
        change();
        touch_.Up();
        EXPECT_EQ(TakeEvents(), events);
        ExpectNoDrag();
        // The source is null only after the last case, which destroys it. The other cases put it
        // back as the first child, for the next round.
        if (source_ != nullptr) {
            EXPECT_FALSE(source_->IsLongPressActive());
            column.RemoveComponent(source_.get());
            root_.AddComponent(source_.get(), /*index=*/0);
            Draw();
        }
    }
}

TEST_F(DragAndDropTest, ContainerStaysEnteredWhileFingerIsOverItsChild) {
    Add(b_, {0, 0, 50, 100});
    // `inner` covers x = 150 to 200 and its child y = 100 to 150. So (170, 120) hits the child and
    // (170, 170) hits `inner` itself, which makes no difference to the events.
    auto& inner = Add<UIComponentContainer>(b_, {50, 0, 50, 100});
    Add(inner, {0, 0, 50, 50});
    RecordDrags(inner, "inner");
    StartDrag();
    TakeEvents();
    // On the left, b has a child without a callback. On the right, it has `inner`, whose own child
    // fills the upper half.
    const std::pair<TouchPlayer::Point, const char*> moves[] = {
        {{120, 120}, "b entered"},
        {{125, 120}, ""},
        {{170, 120}, "inner entered"},
        {{170, 170}, ""},
        {{120, 120}, "inner exited"},
        {{170, 120}, "inner entered"},
        {{150, 50}, "inner exited, b exited, a entered"},
        {{170, 120}, "a exited, b entered, inner entered"},
    };
    // Entering `inner` doesn't exit `b_`, and going back to the left part doesn't enter `b_`
    // again. Exits run from the inside out: moving to `a_` gives "inner exited, b exited". Entries
    // run from the outside in: coming back gives "b entered, inner entered".
    for (const auto& [point, events] : moves) {
        touch_.Move(point);
        EXPECT_EQ(TakeEvents(), events) << point.x << "," << point.y;
    }
    EXPECT_TRUE(b_.IsDragEntered() && inner.IsDragEntered());
    touch_.Up();
    // `ExpectNoDrag` looks at `b_` but not at `inner`, so this state is checked here.
    EXPECT_FALSE(inner.IsDragEntered());
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, ComponentThatMovesUnderRestingFingerIsEntered) {
    DragToA();
    // The finger rests at (120, 20). After the swap that point belongs to `b_`, and `a_` lies at
    // the lower left.
    a_->SetPosition({0, 100});
    b_.SetPosition({100, 0});
    // No touch event arrives here: drawing the frame is what finds the new component under the
    // finger.
    Draw();
    EXPECT_EQ(TakeEvents(), "a exited, b entered");
    // A further frame without a change must not enter `b_` again. The next log would otherwise
    // begin with "b entered".
    Draw();
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "b dropped, a ended, b ended");
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, RemovedComponentsGetTheEnd) {
    auto& row = Add<UIComponentContainer>(root_, {0, 100, 100, 100});
    auto& inRow = Add(row, {0, 0, 50, 50});
    // The name "row" in the log stands for the child. The container `row` has no callback.
    RecordDrags(inRow, "row");
    StartDrag();
    touch_.Move(ON_A);
    EXPECT_EQ(TakeEvents(), "a started, b started, row started, press, a entered");
    root_.RemoveComponent(a_.get());
    root_.RemoveComponent(&row);
    // The finger is where `a_` was, and the root has no callback, so nothing records a drop.
    touch_.Up();
    // The components that have left the root come first.
    EXPECT_EQ(TakeEvents(), "a ended, row ended, b ended");
    // `a_` was entered when it left the root and got no exit. The end has to clear its states even
    // so.
    EXPECT_FALSE(a_->IsDragEntered() || a_->IsDragResponded() || inRow.IsDragResponded());
    EXPECT_FALSE(row.IsDragResponded());
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, RefusingComponentIsNotEnteredAfterDrag) {
    b_.SetOnDragEventCallback([](auto&&...) { return false; });
    StartDrag();
    touch_.Move(ON_B);
    // Being entered doesn't depend on the answer to the started event, so this state also has to
    // be cleared for components that refuse.
    EXPECT_TRUE(b_.IsDragEntered());
    touch_.Up();
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, SourceIsKnownUntilDragEnds) {
    // The row contains the source, like an item that a list must not recycle before the drag ends.
    auto& row = Add<UIComponentContainer>(root_, {0, 0, 50, 50});
    root_.RemoveComponent(source_.get());
    // The row begins at (0, 0), so the source keeps its place on the screen and `ON_SOURCE` still
    // hits it.
    row.AddComponent(source_.get());
    Draw();
    EXPECT_FALSE(b_.IsDragSource(row));
    StartDrag();
    // An ancestor of the pressed component counts as the source too. `b_` merely answers the
    // question and has no part in the press.
    EXPECT_TRUE(b_.IsDragSource(row) && b_.IsDragSource(*source_));
    EXPECT_FALSE(b_.IsDragSource(b_));
    // The function runs after the last ended event, so at that point it is no longer needed to
    // keep the source.
    b_.CallWhenDragEnds(EventRecorder("free"));
    TakeEvents();
    touch_.Up();
    EXPECT_THAT(TakeEvents(), testing::EndsWith("b ended, free"));
    EXPECT_FALSE(b_.IsDragSource(row));
}

TEST_F(DragAndDropTest, DragFromAnotherSourceEndsRunningDrag) {
    UIComponent& other = Add(root_, {10, 60, 40, 40});
    other.SetOnLongClickCallback(
        [&](UIComponent* pressed) { pressed->StartDragAndDrop(provider_); });
    root_.SetTouchEventSplitable(true);  // each finger can press another component
    // The first finger stays down on `a_` from here on, while the second one presses.
    DragToA();

    touch_.Down({20, 75}, /*id=*/1);  // presses the other source
    Advance(500ms);
    // The second drag uses the same provider and so the same shadow. The first drag must end, and
    // give the shadow back, before the second one starts.
    EXPECT_EQ(TakeEvents(), "a ended, b ended, a started, b started");

    touch_.Up();
    EXPECT_EQ(TakeEvents(), "");  // the first finger drags nothing any more
    touch_.Up(/*id=*/1);
    EXPECT_THAT(TakeEvents(), testing::EndsWith("a ended, b ended"));
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, DragStartedDuringDropLeavesNoShadow) {
    UIComponent& second = Make<UIComponent>();
    for (const int moment : {DragEvent::DROPPED, DragEvent::ENDED}) {
        // Gives the first shadow back to the provider, which also lets the condition in the
        // callback hold once more.
        provider_.AddDragShadow(shadow_.get());
        StartDrag();
        b_.SetOnDragEventCallback([&](UIComponent*, int action, float, float) {
            // The drag started here sends events to `b_` as well. Without the second condition,
            // its own end would start yet another drag, and so on.
            if (action == moment && provider_.GetView() != &second) {  // only once in each round
                provider_.AddDragShadow(&second);
                source_->StartDragAndDrop(provider_);
            }
            return true;
        });
        touch_.Move(ON_B);
        touch_.Up();
        // Neither shadow may stay in the root: this line checks the second, and the next one the
        // first.
        EXPECT_EQ(second.GetParent(), nullptr);
        ExpectNoDrag();
    }
}

TEST_F(DragAndDropTest, ShadowStaysInContainerChosenByListener) {
    for (UIComponentContainer* chosen : {&b_, static_cast<UIComponentContainer*>(&root_)}) {
        for (const int moment : {DragEvent::DROPPED, DragEvent::ENDED}) {
            // While the drop and the end are being sent, the listener may already add the shadow
            // elsewhere, which is refused during the drag itself. The end of the drag must then
            // leave it there.
            b_.SetOnDragEventCallback([&](UIComponent*, int action, float, float) {
                if (action == moment) {
                    // The shadow is still where the finger has dragged it.
                    EXPECT_EQ(shadow_->GetLocationOnScreen(), Vector2(120 - 10, 150 - 15));
                    UILayoutConfig config(30, 30);
                    shadow_->SetLayoutConfig(&config);
                    EXPECT_TRUE(chosen->AddComponent(shadow_.get(), /*index=*/0));
                }
                return true;
            });
            StartDrag();
            touch_.Move(ON_B);
            Draw();
            touch_.Up();
            EXPECT_FALSE(root_.IsDragging());
            ASSERT_EQ(shadow_->GetParent(), chosen);
            // In the case of the root, the parent alone would prove little, as a dragged shadow is
            // a child of the root anyway. The index shows that the listener's call took effect.
            EXPECT_EQ(chosen->GetChildAt(0), shadow_.get());
            EXPECT_TRUE(shadow_->IsDropTarget());
            Draw();
            EXPECT_EQ(shadow_->GetWidth(), 30);
            // Undoes the changes for the next round, which needs a shadow without a parent and of
            // the original size.
            chosen->RemoveComponent(shadow_.get());
            UILayoutConfig config(40, 40);
            shadow_->SetLayoutConfig(&config);
        }
    }
}

TEST_F(DragAndDropTest, ListenerMayAddShadowToContainerWithInnerLayouts) {
    for (UIComponentContainer* place : std::initializer_list<UIComponentContainer*>{
             &Add<UIAdaptiveBoxLayout>(root_, {0, 100, 50, 50}),
             &Add<UISlideDrawer>(root_, {0, 100, 50, 50})}) {
        // These two containers put an added component into a container of their own, so the shadow
        // gets a parent that is not `place`.
        b_.SetOnDragEventCallback([&](UIComponent*, int action, float, float) {
            if (action == DragEvent::DROPPED) {
                EXPECT_TRUE(place->AddComponent(shadow_.get()));
            }
            return true;
        });
        StartDrag();
        touch_.Move(ON_B);
        touch_.Up();
        // Stops the test on null, since the next line dereferences the parent.
        ASSERT_NE(shadow_->GetParent(), nullptr) << place->GetDescription();
        EXPECT_EQ(shadow_->GetParent()->GetParent(), place);  // in a box, or in the content
        // Called on the outer container, which has to find the shadow in its inner one. The next
        // round can't add the shadow while it has a parent.
        place->RemoveComponent(shadow_.get());
    }
}

TEST_F(DragAndDropTest, ShadowLeavesRootWithInnerLayouts) {
    for (UIComponentContainer* root : std::initializer_list<UIComponentContainer*>{
             &Make<UIAdaptiveBoxLayout>(), &Make<UISlideDrawer>()}) {
        SCOPED_TRACE(root->GetDescription());
        WindowSceneManager& window = OpenWindow(*root);
        // Lays out the new window first, so that the touch finds the root at its place.
        window.DoTraverseHierarchy();
        root->SetOnLongClickCallback(
            [this](UIComponent* pressed) { pressed->StartDragAndDrop(provider_); });

        // `touch_` plays into the window of the fixture, so this window needs a player of its own.
        TouchPlayer touch(window);
        touch.Down(ON_SOURCE);
        Advance(500ms);
        // The dragged shadow must be a direct child even of such a root, and not land in its inner
        // container.
        ASSERT_EQ(shadow_->GetParent(), root);
        touch.Up();
        EXPECT_EQ(shadow_->GetParent(), nullptr);
    }
}

TEST_F(DragAndDropTest, DroppedShadowLeavesWithoutTransitionOfRoot) {
    UIComponentTransition transition;
    root_.SetComponentTransition(&transition);
    DragToA();
    touch_.Up();
    // Checked directly after the drop, with no time for an animation: the shadow has to be out of
    // the scene at once.
    EXPECT_FALSE(shadow_->IsAddedToScene());

    b_.AddComponent(shadow_.get());
    RunUntilIdle();
    // An alpha or scale left over from a transition of the root would show here, after everything
    // has come to rest.
    EXPECT_EQ(shadow_->GetLayerGroup().GetAlpha(), 1);
    EXPECT_EQ(shadow_->GetLayerGroup().GetScaleX(), 1);
    // The transition is a local object and the root outlives it, so the root must let go of it
    // first.
    root_.SetComponentTransition(nullptr);
}

TEST_F(DragAndDropTest, DraggedShadowCannotBeAddedElsewhere) {
    DragToA();
    // During the drag the shadow is a child of the root. The refused call must not disturb the
    // drag, which ends normally below.
    EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(b_.AddComponent(shadow_.get())); }),
                HasSubstr("already has a parent"));
    touch_.Up();
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, ShadowAndTargetMayBeDestroyedDuringDrag) {
    DragToA();
    a_.reset();
    shadow_.reset();
    RunTasks();
    touch_.Move(ON_B);
    touch_.Up();
    // The destroyed `a_` gets neither an exit nor an end, and the drag goes on to `b_` without
    // anything to show.
    EXPECT_EQ(TakeEvents(), "b entered, b dropped, b ended");
    EXPECT_FALSE(root_.IsDragging());
}

TEST_F(DragAndDropTest, DragEndsOnceWhenDropDestroysSource) {
    DragToA();
    // Set after `a_` was entered, so its first call is the drop. The later ended event runs it
    // again, when `source_` is already null.
    a_->SetOnDragEventCallback([&](UIComponent*, int, float, float) {
        source_.reset();
        return true;
    });
    touch_.Up();
    // Both the loss of the source and the lifted finger end a drag. `b_` must hear of it just
    // once.
    EXPECT_EQ(TakeEvents(), "b ended");
    ExpectNoDrag();
}

TEST_F(DragAndDropTest, ClosingWindowEndsDrag) {
    DragToA();
    Window().SetUIRoot(nullptr);
    // The end is sent as the root leaves the scene, with the finger still down. The `Up` at the
    // end of the test then meets a window without a root.
    root_.RemoveFromScene();
    EXPECT_EQ(TakeEvents(), "a ended, b ended");
    ExpectNoDrag();
    touch_.Up();
}

}  // namespace
}  // namespace KIVO::QOR
