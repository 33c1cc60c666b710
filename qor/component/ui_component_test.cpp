/*
 * Checks how a component behaves from entering a scene to leaving it, and how its state, focus and
 * visibility change. Where a scene is needed, a box is placed under root_, Draw runs a frame, and
 * the test compares recorded events, getters or a pixel of the received picture. A box attaches to
 * the window only in a frame, so the order of adding, drawing and removing decides which callbacks
 * run. Tests of the pressed or selected state alone use a box outside the scene.
 */
#include "qor/component/ui_component.h"

#include <thread>

#include "qor/component/ui_component_tree_observer.h"
#include "qor/component/ui_relief.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using ComponentTest = RootFixture;
using Events = std::vector<std::string>;

// The Id is -1 until SetId is called. The second check makes sure that the description follows a
// later change of the Id, while the unique ID stays the same.
TEST_F(ComponentTest, DescriptionContainsIds) {
    UIComponent box;
    const std::string start = "[UIComponent ID(" + std::to_string(box.GetUniqueId());
    EXPECT_EQ(box.GetDescription(), start + ") Id(-1)]");
    box.SetId(7);
    EXPECT_EQ(box.GetDescription(), start + ") Id(7)]");
}

TEST_F(ComponentTest, WindowPropertiesAreKnownOnlyInScene) {
    Scene().SetDensity(2);
    Scene().SetDeviceType(5);
    Window().SetTouchMode(true);
    root_.SetWindowOffset({3, 4});
    UIComponent& box = Add(root_, {0, 0, 10, 10});
    EXPECT_EQ(box.GetDensity(), 2);
    EXPECT_EQ(box.GetDeviceType(), 5);
    EXPECT_TRUE(box.IsInTouchMode());
    EXPECT_EQ(box.GetWindowOffset(), Vector2(3, 4));
    EXPECT_TRUE(root_.IsRoot() && !box.IsRoot() && box.IsDescendantOf(&root_));

    // Outside the scene, the component returns the defaults.
    root_.RemoveComponent(&box);
    // The expected defaults differ from the values set above, for example density 3 instead of 2,
    // so a value left over from the scene would be noticed.
    EXPECT_EQ(box.GetDensity(), 3);
    EXPECT_EQ(box.GetDeviceType(), 0);
    EXPECT_FALSE(box.IsInTouchMode());
    EXPECT_EQ(box.GetWindowOffset(), Vector2(0, 0));
    RectT<int> rect;
    EXPECT_FALSE(box.GetWindowVisibleRect(rect));
}

TEST_F(ComponentTest, DestroyedComponentLeavesParentAndCallsListeners) {
    struct Listener : OnDestroyListener<UIComponent> {
        void OnDestroy(const UIComponent*) override { events.push_back("destroyed"); }
        Events events;
    } listener;
    auto box = std::make_unique<UIComponent>();
    Place(root_, *box, {10, 10, 20, 20});
    Paint(*box, SK_ColorRED);
    box->GetDestroyNotificator().AddDestroyListener(&listener);
    box->AddOnComponentDetachedFromWindowCallback(
        [&](UIComponent*) { listener.events.push_back("detached"); });
    // The link does not keep the box alive: it turns null when the box is destroyed.
    const SharedDataPointer<UIComponent> link(box.get());
    // This frame attaches the box to the window, so that its destruction also has to detach it.
    Draw();

    box.reset();
    EXPECT_EQ(listener.events, (Events{"detached", "destroyed"}));
    EXPECT_FALSE(link);
    EXPECT_EQ(root_.GetChildCount(), 0u);
    Draw();
    // The box covered 10 to 30 on both axes, so this pixel was red before. White shows that
    // nothing of the box is drawn any more.
    EXPECT_EQ(received.At(15, 15), SK_ColorWHITE);
}

/// A component that the test shows and removes several times.
class WindowCallbacksTest : public RootFixture {
protected:
    /// Attaches the box to the window and detaches it. Returns the events of the callbacks.
    Events ShowAndRemove() {
        // Adding the box to the tree does not attach it yet. That happens in the frame that Draw
        // runs.
        root_.AddComponent(&box_);
        EXPECT_FALSE(box_.IsAttachedToWindow());
        Draw();
        EXPECT_TRUE(box_.IsAttachedToWindow());
        root_.RemoveComponent(&box_);
        box_.RemoveFromScene();  // does nothing: the box has left already
        // Empties events_ as well, so that the next round starts without the events of this one.
        return std::exchange(events_, {});
    }

    UIComponent& box_ = Make<UIComponent>();
    Events events_;
};

TEST_F(WindowCallbacksTest, AttachedCallbackMayRemoveItselfAndNext) {
    box_.AddOnComponentAttachedToWindowCallback([&](UIComponent* self) {
        // Index 0 is removed twice: first this callback itself, then the second one, which has
        // moved down to 0. The second round therefore has nothing to call.
        self->RemoveOnComponentAttachedToWindowCallback(0);
        self->RemoveOnComponentAttachedToWindowCallback(0);
        events_.push_back("first");
    });
    box_.AddOnComponentAttachedToWindowCallback([&](UIComponent*) { events_.push_back("second"); });
    // There are no such callbacks.
    box_.RemoveOnComponentAttachedToWindowCallback(2);
    box_.RemoveOnComponentAttachedToWindowCallback(-1);

    EXPECT_EQ(ShowAndRemove(), (Events{"first", "second"}));  // the next is still called once
    EXPECT_EQ(ShowAndRemove(), Events{});
}

TEST_F(WindowCallbacksTest, DetachedCallbackMayRemoveItself) {
    // Detached callbacks are removed by the key that the Add function returns. The lambda captures
    // the key by reference, because the key gets its value only after the lambda has been created.
    long key = box_.AddOnComponentDetachedFromWindowCallback([&](UIComponent* self) {
        self->RemoveOnComponentDetachedFromWindowCallback(key);
        events_.push_back("gone");
    });
    // An empty callback gets no valid key, and the rounds below show no trace of it.
    EXPECT_EQ(box_.AddOnComponentDetachedFromWindowCallback(nullptr), -1);

    EXPECT_EQ(ShowAndRemove(), Events{"gone"});
    EXPECT_EQ(ShowAndRemove(), Events{});
}

TEST_F(WindowCallbacksTest, TreeObserverIsCalledAfterComponentCallbacks) {
    box_.AddOnComponentAttachedToWindowCallback([&](UIComponent*) { events_.push_back("shown"); });
    box_.AddOnComponentDetachedFromWindowCallback([&](UIComponent*) { events_.push_back("gone"); });
    box_.GetTreeObserver()->AddOnWindowAttachCallback([&] { events_.push_back("+"); },
                                                      [&] { events_.push_back("-"); });
    // The second round shows that callbacks which do not remove themselves stay in place after the
    // box has left the window.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(ShowAndRemove(), (Events{"shown", "+", "gone", "-"}));
    }
}

TEST_F(ComponentTest, HostRemovesOnlyItsOwnCallbacks) {
    Events events;
    const auto note = [&](const char* event) {
        // The event is captured by value, because the parameter of note no longer exists when the
        // callback runs.
        return [&events, event](UIComponent*) { events.push_back(event); };
    };
    UIComponent box;
    Place(root_, box, {0, 0, 10, 10});
    box.AddOnComponentAttachedToWindowCallback(note("widget"));
    // The host adds its callbacks in pairs.
    box.AddBindStateCallbacks(note("+first"), note("-first"));
    box.AddBindStateCallbacks(note("+second"), note("-second"));
    // Position 0 is the first pair, and both of its halves go. The callback of the widget was
    // added separately, so it does not count as a position and has to survive.
    for (const int position : {-1, 2, 0}) {  // -1 and 2 do not exist
        box.RemoveBindStateCallbacks(position);
    }
    Draw();
    root_.RemoveComponent(&box);
    EXPECT_EQ(events, (Events{"widget", "+second", "-second"}));
}

// The box leaves the scene while its attached callbacks are still being called. It already counts
// as attached then, so the detached callback has to run, although its counterpart never did.
TEST_F(ComponentTest, AttachedCallbacksStopWhenComponentIsRemoved) {
    Events events;
    UIComponent box;
    Place(root_, box, {0, 0, 10, 10});
    box.AddOnComponentAttachedToWindowCallback([&](UIComponent*) { root_.RemoveComponent(&box); });
    box.AddBindStateCallbacks([&](UIComponent*) { events.push_back("+"); },
                              [&](UIComponent*) { events.push_back("-"); });
    Draw();
    // The callback for "+" would run after the one that removes the box.
    EXPECT_EQ(events, Events{"-"});
}

TEST_F(ComponentTest, LayoutAfterRemovalDoesNotAttachToWindow) {
    UIComponent box;
    Place(root_, box, {0, 0, 10, 10});
    root_.RemoveComponent(&box);  // before its first layout in the scene
    // A layout attaches a box only while the box is in the scene. This direct call comes too late
    // for that.
    box.Layout({0, 0, 20, 20});
    EXPECT_FALSE(box.IsAttachedToWindow());
}

// A host may drop a component in any of these callbacks, in the middle of a frame. The frame has
// to finish without touching the deleted component, and the next one must not show it.
TEST_F(ComponentTest, ComponentReleasedDuringFrameIsGoneInNext) {
    HostOwned<UIComponent> box;
    // Accepts any arguments, so that one lambda fits callbacks with different parameters. The
    // other lambda does the same for callbacks that must return a bool.
    const auto release = [&](auto&&...) { box.reset(); };
    const auto releaseAndReturnFalse = [&](auto&&...) { return box.reset(), false; };
    CanvasHolder canvas;
    const std::function<void()> installs[] = {
        [&] { box->SetDrawTaskUnderContent(release, &canvas); },
        [&] { box->SetOnEstimateSizeCallback(releaseAndReturnFalse); },
        [&] { box->SetIsLayoutRtlFromContextCallback(releaseAndReturnFalse); },
        [&] { box->SetResolveLayoutConfigCallback(release); },
        [&] { box->SetOnRtlPropertiesChangedCallback(release); },
        [&] { box->AddOnComponentAttachedToWindowCallback(release); },
        [&] { box->SetOnLayoutRefreshCallback(release); },
        [&] {
            // This callback also runs at once, before the frame that the test is about.
            box->GetRelief().SetOnContourRefreshCallBack([&](UIComponent* self) {
                // The box is attached only during the frame, so the call at installation leaves it
                // alive.
                if (self->IsAttachedToWindow()) {
                    box.reset();
                }
            });
        },
    };
    for (const auto& install : installs) {
        for (const bool container : {false, true}) {
            // The difference of the two pointers is the index in installs, so a failure tells
            // which callback it belongs to and whether the box was a container.
            SCOPED_TRACE(testing::Message() << &install - installs << " " << container);
            box.reset(container ? new UIComponentContainer() : new UIComponent());
            Place(root_, *box, {10, 10, 20, 20});
            Paint(*box, SK_ColorRED);
            if (auto* group = QorDynamicCast<UIComponentContainer>(box.get())) {
                // With a child, the container has more to lay out and draw than itself.
                Add(*group, {0, 0, 5, 5});
            }
            install();
            Draw();
            // Also proves that the frame has called the callback: nothing else resets the box.
            EXPECT_EQ(box, nullptr);
            Draw();
            EXPECT_EQ(received.At(15, 15), SK_ColorWHITE);
        }
    }
}

TEST_F(ComponentTest, ClickableComponentIsFocusableByDefault) {
    UIComponent& box = Add(root_, {0, 0, 10, 10});
    Draw();
    EXPECT_FALSE(box.IsFocusable());
    box.SetClickable(true);
    ASSERT_TRUE(box.RequestFocus());
    // SetFlags takes FOCUSABLE away together with CLICKABLE, and then clears the focus, which the
    // box holds at this point.
    box.SetClickable(false);
    EXPECT_FALSE(box.IsFocusable());
    EXPECT_FALSE(box.IsFocused());

    box.SetFocusable(0);  // never focusable, not even while it is clickable
    box.SetClickable(true);
    EXPECT_FALSE(box.IsFocusable());
}

TEST_F(ComponentTest, DeselectionEndsPress) {
    UIComponent box;
    std::vector<uint32_t> states;
    box.SetOnComponentStateChangedCallback([&](UIComponent*, uint32_t state) {
        states.push_back(state & (STATE_SELECTED | STATE_PRESSED));
    });
    box.SetSelected(true);
    // Selecting again changes nothing, so it must not add a report.
    box.SetSelected(true);
    box.SetPressed(true);
    // The selected bit is cleared before the press ends. Otherwise the report of the ended press
    // would still contain STATE_SELECTED, and the third value would not be 0.
    box.SetSelected(false);
    // The end of the press and the deselection are reported separately, both with the final state.
    EXPECT_EQ(states,
              (std::vector<uint32_t>{STATE_SELECTED, STATE_SELECTED | STATE_PRESSED, 0, 0}));
}

TEST_F(ComponentTest, PressEndsWhenWindowLosesFocus) {
    UIComponent box;
    box.SetPressed(true);
    // Gaining the focus must leave the press alone. Only the loss ends it.
    box.NotifyWindowFocusChange(/*hasFocus=*/true);
    EXPECT_TRUE(box.IsPressed() && box.IsWindowFocused());
    box.NotifyWindowFocusChange(/*hasFocus=*/false);
    EXPECT_FALSE(box.IsPressed() || box.IsWindowFocused());
}

TEST_F(ComponentTest, InvisibleComponentKeepsSpaceAndHiddenTakesNone) {
    // The group is as wide as its content, so its width tells whether the box takes up space: 10 +
    // 20 = 30 with the box, and 0 without it.
    auto& group = Add<UIComponentContainer>(root_, {0, 0, MATCH_CONTENT, MATCH_CONTENT});
    UIComponent& box = Add(group, {10, 10, 20, 20});
    Paint(box, SK_ColorRED);
    const struct {
        unsigned visibility;
        SkColor color;
        int groupWidth;
    } steps[] = {{UIComponent::VISIBLE, SK_ColorRED, 30},
                 {UIComponent::INVISIBLE, SK_ColorWHITE, 30},
                 {UIComponent::HIDDEN, SK_ColorWHITE, 0},
                 {UIComponent::VISIBLE, SK_ColorRED, 30}};
    // The last step starts from HIDDEN, so it also checks that the space comes back, which needs a
    // new layout of the group.
    for (const auto& step : steps) {
        box.SetVisibility(step.visibility);
        Draw();
        EXPECT_EQ(received.At(15, 15), step.color);
        EXPECT_EQ(group.GetWidth(), step.groupWidth);
    }
}

TEST_F(ComponentTest, ChildIsNotifiedOfVisibilityOfParent) {
    auto& group = Add<UIComponentContainer>(root_, {0, 0, 100, 100});
    UIComponent& box = Add(group, {10, 10, 20, 20});
    Draw();

    // Stays -1 if the callback is not called.
    int parentVisibility = -1;
    box.SetOnParentVisibilityChangedCallback(
        [&](UIComponent*, int visibility) { parentVisibility = visibility; });
    group.SetVisibility(UIComponent::INVISIBLE);
    EXPECT_EQ(parentVisibility, int{UIComponent::INVISIBLE});
    // The box itself is still VISIBLE. GetRenderFlag is false because it also asks the parent.
    EXPECT_FALSE(box.GetRenderFlag() || box.AreAncestorsVisible());
}

TEST_F(ComponentTest, RequestsFromAnotherThreadAreDropped) {
    UIComponent& box = Add(root_, {0, 0, 10, 10});
    // Finishes the pending work first. Otherwise a layout or frame that Add has requested would
    // look like the work of the other thread.
    while (Tick()) {
    }
    const std::string log = CaptureLog([&] {
        // The thread is joined inside the capture, so both requests are over before the log and
        // the flags are read.
        std::thread([&] {
            box.RequestLayout();
            box.Invalidate();
        }).join();
    });
    EXPECT_NE(log.find("Attempt to update UI in non-UI thread"), std::string::npos);
    EXPECT_FALSE(box.NeedLayout() || box.IsRedrawRequested() || IsFrameRequested());

    // The same request from the UI thread is accepted and reaches the root, so the check above did
    // not pass merely because requests have no effect.
    box.RequestLayout();
    EXPECT_TRUE(root_.NeedLayout() && IsFrameRequested());
}

}  // namespace
}  // namespace KIVO::QOR
