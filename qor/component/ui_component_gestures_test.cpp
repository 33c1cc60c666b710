/*
 * Plays touches on a small component tree and checks which callbacks the components call, and in
 * which order. Callbacks add short words to a shared record through `EventRecorder` and `Note`,
 * and `TakeEvents` returns the words added since its last call, joined by commas, so a test can
 * also call it to discard what it does not check. Nearly everything happens on `box_`, on a child
 * of it, or on components placed beside it in `root_`. A test sets listeners and flags, moves
 * fingers with `touch_`, then compares the record and the component's state. `Draw` applies a
 * changed layout; tests that leave it out on purpose check behaviour between two frames.
 */
#include "qor/component/drag_jni_listener.h"
#include "qor/gesture/gesture_detector.h"
#include "qor/gesture/gesture_recognizer.h"
#include "qor/layout/ui_directional_layout.h"
#include "testing/capture_log.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using DragMode = UIComponent::DragMode;

// Keeps the order in which the detector holds its recognizers. Callers compare with `ElementsAre`,
// so that order is part of what they check.
std::vector<GestureType> GesturesOf(const UIComponent& component) {
    std::vector<GestureType> types;
    for (const auto& recognizer : component.GetGestureDetector()->GetRecognizers()) {
        types.push_back(recognizer->GetGestureType());
    }
    return types;
}

class ComponentGesturesTest : public InputFixture {
protected:
    /// Records the drags of its drag mode, and accepts only those that move down.
    struct Scrolling : UIComponentContainer {
        // These handlers serve the drag mode set by `SetDragMode`. Drags of a listener set by
        // `SetOnDragCallback` do not come here, which is why the tests with `DragListener` expect
        // no "scroll" words.
        void HandleScrollDown(const DragInfo&) override { Note("scroll down"); }
        void HandleScrollStart(const DragInfo&) override { Note("scroll start"); }
        void HandleScrollUpdate(const DragInfo&) override { Note("scroll update"); }
        void HandleScrollEnd(const DragInfo&) override { Note("scroll end"); }
        void HandleScrollCancel(const DragInfo&) override { Note("scroll cancel"); }
        // This is also the answer that a callback set by `SetCanAcceptScrollCallback` receives as
        // its last argument and may overrule.
        bool ShouldAcceptCurrentGesture(DragDirection direction) const override {
            return direction == DragDirection::DOWN;
        }
    };

    // Members are initialized before this body runs, so `box_` is already in the tree when the
    // first frame is drawn.
    ComponentGesturesTest() { Draw(); }

    // The "tap" callback shares its place with the click callback: a later
    // `SetOnClickCallback(nullptr)` removes it and leaves "down", "up" and "cancel" working.
    static void RecordTaps(UIComponent& component) {
        component.SetClickable(true);
        component.SetOnTapCallbacks(EventRecorder("tap"), EventRecorder("down"),
                                    EventRecorder("up"), EventRecorder("cancel"));
    }
    // The recorders are matched to the listener's fields by position, so their order must follow
    // the declaration of `DragJniListener`. Tests that need other behaviour take this value and
    // replace single fields by name.
    static DragJniListener DragListener() {
        return {EventRecorder("down"), EventRecorder("start"),  EventRecorder("update"),
                EventRecorder("end"),  EventRecorder("cancel"), EventRecorder("ask")};
    }
    /// Moves a finger by two steps.
    void Swipe(TouchPlayer::Point from, TouchPlayer::Point step) {
        // With a step of 20 pixels the first move already exceeds the touch slop and starts the
        // drag. The second move gives one update, and lifting the finger gives another before the
        // end. A completed swipe therefore records "down, ask, start, update, update, end".
        touch_.Down(from);
        touch_.Move(from + step);
        touch_.Move(from + step + step);
        touch_.Up();
    }

    // Covers the corner from (0, 0) to (100, 100). Tests that need components outside it place
    // them at 100 or beyond. The host keeps the component alive while it is out of the tree, so
    // tests may remove it and add it elsewhere.
    HostOwned<Scrolling>& box_ = AddHostOwned<Scrolling>({0, 0, 100, 100});
};

TEST_F(ComponentGesturesTest, RecognizersFollowFlagsAndCallbacks) {
    // A second call for the same gesture replaces its recognizer.
    box_->SetClickable(true);
    box_->SetClickable(true);
    box_->SetOnDoubleClickCallback(EventRecorder("double"));
    box_->SetOnLongClickCallback(EventRecorder("long"));
    // The drag mode and the drag listener have separate recognizers. The vertical one expected
    // below is left from `SetDragMode`, the horizontal one from `SetOnDragCallback`; each later
    // call replaces just the recognizer of its own kind.
    box_->SetDragMode(DragMode::BOTH);
    box_->SetDragMode(DragMode::VERTICAL);
    box_->SetOnDragCallback(DragMode::BOTH, DragListener());
    box_->SetOnDragCallback(DragMode::HORIZONTAL, DragListener());
    box_->SetScalable(true);  // sets only a flag
    box_->SetOnLongClickCallback(nullptr);
    // The component goes on recognizing long presses after their callback was removed.
    EXPECT_THAT(GesturesOf(*box_),
                ElementsAre(GestureType::TAP, GestureType::DOUBLE_TAP, GestureType::LONG_PRESS,
                            GestureType::VERTICAL_DRAG, GestureType::HORIZONTAL_DRAG));

    // Clearing a flag, an empty drag listener and an unknown drag mode remove the recognizers.
    box_->SetClickable(false);
    box_->SetDoubleClickable(false);
    box_->SetLongClickable(false);
    box_->SetOnDragCallback(DragMode::BOTH, {});
    // 4 is not a known mode. The call logs this and still takes away the vertical recognizer of
    // the earlier mode, as the empty list below shows.
    EXPECT_THAT(CaptureLog([&] { box_->SetDragMode(DragMode{4}); }),
                HasSubstr("DragMode is illegal:4"));
    EXPECT_THAT(GesturesOf(*box_), IsEmpty());
}

TEST_F(ComponentGesturesTest, ScaleRecognizerFollowsCallbacks) {
    // One of the three callbacks is enough to create the recognizer. It goes away when all three
    // are null.
    box_->SetOnScaleCallback(EventRecorder("first"), nullptr, nullptr);
    box_->SetOnScaleCallback(EventRecorder("second"), nullptr, nullptr);
    EXPECT_THAT(GesturesOf(*box_), ElementsAre(GestureType::SCALE));
    box_->SetOnScaleCallback(nullptr, nullptr, nullptr);
    EXPECT_THAT(GesturesOf(*box_), IsEmpty());
    EXPECT_FALSE(box_->IsScalable());
}

// Checks the rule that decides whether a component stays clickable without a listener.
// Clickability that came with a listener goes when the listener is gone and `DropUnneededClicks`
// is called. Clickability asked for through the flag stays, whether the flag was set before or
// after the listener.
TEST_F(ComponentGesturesTest, DropUnneededClicksFollowsListenerAndFlag) {
    // Pointers to members let the same sequences run for clicks, double clicks and long clicks,
    // which must all follow the same rule.
    struct ClickKind {
        void (UIComponent::*setCallback)(UIComponent::Callback);
        void (UIComponent::*setClickable)(bool);
        bool (UIComponent::*isClickable)() const;
    };
    const ClickKind kinds[] = {
        {&UIComponent::SetOnClickCallback, &UIComponent::SetClickable, &UIComponent::IsClickable},
        {&UIComponent::SetOnDoubleClickCallback, &UIComponent::SetDoubleClickable,
         &UIComponent::IsDoubleClickable},
        {&UIComponent::SetOnLongClickCallback, &UIComponent::SetLongClickable,
         &UIComponent::IsLongClickable},
    };
    // `STOP_LISTENING` stands for two calls in the loop below: it removes the callback and then
    // calls `DropUnneededClicks`.
    enum Step { LISTEN, STOP_LISTENING, SET_FLAG, CLEAR_FLAG };
    // For example, listening and stopping ends unclickable, but with `SET_FLAG` anywhere in
    // between or around it ends clickable. `CLEAR_FLAG` wins over a present listener, and
    // listening again afterwards makes the component clickable once more.
    const struct {
        std::vector<Step> steps;
        bool isClickableThen;
    } cases[] = {
        {{LISTEN}, true},
        {{LISTEN, STOP_LISTENING}, false},
        {{LISTEN, LISTEN, STOP_LISTENING}, false},
        {{SET_FLAG, LISTEN, STOP_LISTENING}, true},
        {{LISTEN, SET_FLAG, STOP_LISTENING}, true},
        {{LISTEN, STOP_LISTENING, SET_FLAG}, true},
        {{LISTEN, CLEAR_FLAG}, false},
        {{LISTEN, CLEAR_FLAG, STOP_LISTENING, LISTEN}, true},
        {{SET_FLAG, LISTEN, CLEAR_FLAG}, false},
        {{SET_FLAG, STOP_LISTENING, LISTEN, CLEAR_FLAG, STOP_LISTENING}, false},
    };
    for (const auto& [steps, isClickableThen] : cases) {
        for (const ClickKind& kind : kinds) {
            // `kind` must be a reference into `kinds`, because the subtraction turns its address
            // into the index 0, 1 or 2 for the failure message.
            SCOPED_TRACE(testing::PrintToString(steps) + " " + std::to_string(&kind - kinds));
            // A fresh component for each sequence and kind, so that no flag or listener is carried
            // over.
            UIComponent component;
            for (const Step step : steps) {
                if (step == LISTEN) {
                    (component.*kind.setCallback)(EventRecorder("click"));
                } else if (step == STOP_LISTENING) {
                    const bool wasClickable = (component.*kind.isClickable)();
                    (component.*kind.setCallback)(nullptr);
                    // Removing the callback alone must change nothing. The component stops being
                    // clickable in the separate call that follows.
                    EXPECT_EQ((component.*kind.isClickable)(), wasClickable);
                    EXPECT_FALSE(component.DropUnneededClicks(/*evenIfFocused=*/false));
                } else {
                    (component.*kind.setClickable)(step == SET_FLAG);
                }
            }
            EXPECT_EQ((component.*kind.isClickable)(), isClickableThen);
            // The recognizer has to come and go together with the flag, so a component that is no
            // longer clickable leaves touches to others.
            EXPECT_EQ(GesturesOf(component).size(), isClickableThen ? 1 : 0);
        }
    }
}

TEST_F(ComponentGesturesTest, DroppedClicksGoToParent) {
    UIComponent& item = Add(*box_, {0, 0, 50, 50});
    Draw();
    box_->SetOnClickCallback(EventRecorder("row"));
    box_->SetOnLongClickCallback(EventRecorder("long row"));
    item.SetOnClickCallback(EventRecorder("click"));
    item.SetOnDoubleClickCallback(EventRecorder("double"));
    item.SetOnLongClickCallback(EventRecorder("long"));
    item.SetOnDoubleClickCallback(nullptr);
    // Takes away the double click, which has lost its listener, and keeps the click and the long
    // click. Two quick taps then count as two clicks.
    item.DropUnneededClicks(/*evenIfFocused=*/false);
    touch_.Tap({10, 10});
    touch_.Tap({10, 10});
    EXPECT_EQ(TakeEvents(), "click, click");  // and no double click

    item.SetOnLongClickCallback(nullptr);
    item.SetOnClickCallback(nullptr);
    // Now no click listener is left on the item, so it gives up its recognizers and the same spot
    // belongs to the listeners of `box_`.
    item.DropUnneededClicks(/*evenIfFocused=*/false);
    touch_.Tap({10, 10});
    touch_.Down({10, 10});
    Advance(1s);  // longer than a long press takes
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "row, long row");
}

// A listener may be removed and replaced while a finger is down, for example when content is bound
// again. The press must survive this, so the drop waits for its end and is void if a new listener
// has arrived by then.
TEST_F(ComponentGesturesTest, DropUnneededClicksTakesEffectWhenPressEnds) {
    UIComponent& item = Add(*box_, {0, 0, 50, 50});
    item.SetOnClickCallback(EventRecorder("first"));
    Draw();
    box_->SetOnClickCallback(EventRecorder("row"));
    // The round without a replacement has to be last, because it leaves the item unclickable.
    for (const bool isReplaced : {true, false}) {
        touch_.Down({10, 10});
        item.SetOnClickCallback(nullptr);
        // False although the item is still pressed: a drop that waits for the end of the press is
        // not reported as refused. True is what a spared focused component returns.
        EXPECT_FALSE(item.DropUnneededClicks(/*evenIfFocused=*/false));
        if (isReplaced) {
            item.SetOnClickCallback(EventRecorder("second"));
        }
        touch_.Up();
        // In the second round the parent's "row" is missing too. The press began on the item, and
        // its click is not passed on to the parent when the item's listener goes.
        EXPECT_EQ(TakeEvents(), isReplaced ? "second" : "");
        EXPECT_EQ(item.IsClickable(), isReplaced);
    }
}

TEST_F(ComponentGesturesTest, DropUnneededClicksSparesFocusedComponentUnlessToldOtherwise) {
    UIComponent& item = Add(*box_, {0, 0, 50, 50});
    item.SetOnClickCallback(EventRecorder("click"));
    Draw();
    EXPECT_TRUE(item.RequestFocus());
    item.SetOnClickCallback(nullptr);
    // True tells the caller that the component was spared because it has the focus, and that its
    // clicks are still to be dropped.
    EXPECT_TRUE(item.DropUnneededClicks(/*evenIfFocused=*/false));
    EXPECT_TRUE(item.IsFocused());
    // Dropping the clicks also costs the component its focus, as the next check shows. This is why
    // the caller has to ask for it explicitly.
    EXPECT_FALSE(item.DropUnneededClicks(/*evenIfFocused=*/true));
    EXPECT_FALSE(item.IsFocused() || item.IsClickable());
}

TEST_F(ComponentGesturesTest, PinchContinuesWithNewCallbacks) {
    // The fingers start 20 pixels apart. Moving the second one to x = 80 doubles this to 40
    // pixels, which is enough to start the pinch; that move records "start" and no update.
    const auto startPinch = [&] {
        touch_.Down({40, 50});
        touch_.Down({60, 50}, /*id=*/1);
        touch_.Move({80, 50}, /*id=*/1);
    };
    box_->SetOnScaleCallback(EventRecorder("start"), EventRecorder("first"), EventRecorder("end"));
    startPinch();
    touch_.Move({85, 50}, /*id=*/1);
    // Replacing the callbacks in the middle of a pinch must not restart it: the next move reaches
    // "second" without another "start".
    box_->SetOnScaleCallback(EventRecorder("start"), EventRecorder("second"), EventRecorder("end"));
    touch_.Move({90, 50}, /*id=*/1);
    touch_.Up(/*id=*/1);
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "start, first, second, end");

    startPinch();
    // Removing all callbacks during the pinch silences the rest of it. Neither the move nor the
    // lifted fingers record anything.
    box_->SetOnScaleCallback(nullptr, nullptr, nullptr);
    touch_.Move({90, 50}, /*id=*/1);
    touch_.Up(/*id=*/1);
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "start");
}

TEST_F(ComponentGesturesTest, TapPressesClicksAndTakesFocus) {
    RecordTaps(*box_);
    box_->SetFocusableInTouchMode(true);
    touch_.Down({10, 10});
    EXPECT_TRUE(box_->IsPressed());
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "down, up, tap");
    EXPECT_FALSE(box_->IsPressed());
    EXPECT_TRUE(box_->IsFocused());

    box_->SetOnClickCallback(nullptr);  // removes the callback that records "tap"
    // Moving 20 pixels is too far for a tap, so this press ends with "cancel". The tap after it
    // ends with "up", and "tap" is missing because its callback is gone.
    Swipe({10, 10}, {0, 20});
    touch_.Tap({10, 10});
    EXPECT_EQ(TakeEvents(), "down, cancel, down, up");
    EXPECT_FALSE(box_->IsPressed());
}

TEST_F(ComponentGesturesTest, TouchPressesOnlyInnermostComponent) {
    UIComponent& inner = Add(*box_, {0, 0, 50, 50});
    Draw();
    inner.SetOnClickCallback(EventRecorder("inner"));
    box_->SetOnClickCallback(EventRecorder("outer"));
    // The second round shows that the first touch has left no pressed state behind that would
    // change who gets the next one.
    for (int round = 0; round < 2; round++) {
        touch_.Down({10, 10});
        EXPECT_TRUE(inner.IsPressed());
        EXPECT_FALSE(box_->IsPressed());
        touch_.Up();
        EXPECT_EQ(TakeEvents(), "inner");
    }
}

TEST_F(ComponentGesturesTest, DisabledComponentConsumesTouchesWithoutCallbacks) {
    RecordTaps(*box_);
    box_->SetOnDragCallback(DragMode::BOTH, DragListener());
    box_->SetOnComponentStateChangedCallback(
        [](UIComponent*, uint32_t state) { Note(state & STATE_DISABLED ? "off" : "on"); });
    box_->SetEnabled(false);
    // Disabling twice must report the change once, hence the single "off" below.
    box_->SetEnabled(false);
    // The disabled component still takes the touch, so that it does not fall through to whatever
    // lies behind.
    EXPECT_TRUE(touch_.Down({10, 10}));
    EXPECT_FALSE(box_->IsPressed());
    touch_.Up();
    Swipe({10, 10}, {0, 20});
    EXPECT_EQ(TakeEvents(), "off");
}

TEST_F(ComponentGesturesTest, RotatedComponentIsDraggedAlongItsOwnAxes) {
    box_->SetOnDragCallback(DragMode::HORIZONTAL, DragListener());
    const auto expectDrag = [&] {
        Draw();
        // The component is turned, so a horizontal swipe runs along its vertical axis.
        Swipe({50, 50}, {20, 0});
        EXPECT_EQ(TakeEvents(), "down, cancel");
        Swipe({50, 50}, {0, 20});
        EXPECT_EQ(TakeEvents(), "down, ask, start, update, update, end");
    };
    {
        // The effect turns the component just for the length of this block. It has to be over
        // before `SetRotation` below, since two quarter turns would add up to a half turn and make
        // the horizontal axis horizontal again.
        const AnimationEffect turned(*box_, {.rotation = 90});
        expectDrag();
    }
    box_->SetRotation(90);
    expectDrag();
}

TEST_F(ComponentGesturesTest, DragPointsAreUprightInRotatedComponent) {
    auto& frame = Add<UIComponentContainer>(root_, {100, 100, 100, 100});
    auto& card = Add<UIComponent>(frame, {0, 30, 100, 40});  // both have the same centre
    Vector2<double> down;
    DragJniListener listener = DragListener();
    // Replaces the recorder for "down", as this test compares points and not words.
    listener.onDown = [&](auto*, const DragInfo& info) { down = info.downPoint; };
    card.SetOnDragCallback(DragMode::BOTH, listener);
    // Touches the screen at `finger`. The listener has to get `point`. Without a rotation, the
    // point (10, 10) of the card lies at (110, 140) on the screen. A rotation by 90 degrees about
    // the centre (150, 150) moves it to (160, 110).
    const auto expectDown = [&](TouchPlayer::Point finger, Vector2<double> point) {
        Draw();
        touch_.Down(finger);
        touch_.Up();
        EXPECT_NEAR(down.x, point.x, 0.01);
        EXPECT_NEAR(down.y, point.y, 0.01);
    };
    expectDown({110, 140}, {10, 10});
    frame.SetRotation(90);
    expectDown({160, 110}, {10, 10});
    frame.SetRotation(0);
    card.SetRotation(90);
    expectDown({160, 110}, {10, 10});
    card.SetScaleX(-1);  // the points are not mirrored
    expectDown({160, 110}, {10, 10});
    // Also ends the mirroring. The finger's place follows from scaling about the centre: the
    // turned point lies 10 right of and 40 above (150, 150), and 1.2 times that is 12 and 48,
    // which gives (162, 102).
    card.SetScaleX(1.2f);
    card.SetScaleY(1.2f);
    expectDown({162, 102}, {12, 12});  // the point (10, 10), scaled to pixels of the screen
}

TEST_F(ComponentGesturesTest, ComponentMovedByListenerFollowsFingerInScaledParent) {
    auto& board = Add<UIComponentContainer>(root_, {0, 0, 200, 200});
    auto& card = Add<UIComponent>(board, {80, 80, 40, 40});
    Vector2<double> down;
    DragJniListener listener = DragListener();
    listener.onDown = [&](auto*, const DragInfo& info) { down = info.downPoint; };
    listener.onUpdate = [&](auto*, const DragInfo& info) {
        // The points are relative to the card, which follows the finger. The difference from the
        // down point is thus what the card still lacks, and it is added to the translation already
        // reached.
        const Vector2<double> offset = info.updatePoint - down;
        card.SetTranslationX(card.GetTranslationX() + static_cast<float>(offset.x));
        card.SetTranslationY(card.GetTranslationY() + static_cast<float>(offset.y));
    };
    card.SetOnDragCallback(DragMode::BOTH, listener);
    for (const float scale : {0.5f, 2.0f, 3.0f}) {
        card.SetTranslationX(0);
        card.SetTranslationY(0);
        board.SetScaleX(scale);
        board.SetScaleY(scale);
        Draw();
        // Taken after the scaling and the frame, because scaling the board moves the card's corner
        // on the screen.
        const Vector2<int> start = card.GetLocationOnScreen();
        // The centre of both the board and the card, so the finger hits the card at every scale.
        touch_.Down({100, 100});
        // Twenty steps of 2 pixels right and 1 down move the finger by (40, 20). The check allows
        // 3 pixels of difference.
        for (float i = 1; i <= 20; ++i) {
            touch_.Move({100 + 2 * i, 100 + i});
            Draw();
        }
        touch_.Up();
        const Vector2<int> offset = card.GetLocationOnScreen() - start;
        // The card has moved as far as the finger.
        EXPECT_NEAR(offset.x, 40, 3) << scale;
        EXPECT_NEAR(offset.y, 20, 3) << scale;
    }
}

TEST_F(ComponentGesturesTest, PressEndsAfterComponentIsDisabledOrUnclickable) {
    const std::function<void()> changes[] = {[&] { box_->SetEnabled(false); },
                                             [&] { box_->SetClickable(false); }};
    for (const auto& change : changes) {
        for (const float offset : {0.0f, 60.0f}) {  // the finger rests, or moves too far for a tap
            // Undoes the change of the previous round. Setting the listener makes the component
            // clickable again after `SetClickable(false)`.
            box_->SetEnabled(true);
            box_->SetOnClickCallback(EventRecorder("click"));
            touch_.Down({10, 10});
            ASSERT_TRUE(box_->IsPressed());
            change();
            touch_.Move({10 + offset, 10});
            touch_.Up();
            EXPECT_FALSE(box_->IsPressed()) << offset;
            EXPECT_EQ(TakeEvents(), "");
        }
    }
}

TEST_F(ComponentGesturesTest, DisabledHiddenOrRemovedComponentGetsNoClick) {
    auto& form = Add<UIComponentContainer>(root_, {100, 100, 100, 100});
    auto& button = AddHostOwned({0, 0, 50, 50});
    // The button starts outside the tree, since each round below adds it to the form and takes it
    // out again. The host's ownership keeps it alive in between.
    root_.RemoveComponent(button.get());
    RecordTaps(*button);
    button->SetOnLongClickCallback(EventRecorder("long"));
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"disabled", [&] { button->SetEnabled(false); }},
        {"hidden", [&] { button->SetVisibility(UIComponent::HIDDEN); }},
        {"removed", [&] { form.RemoveComponent(button.get()); }},
        {"in a disabled form", [&] { form.SetEnabled(false); }},
        {"in a hidden form", [&] { form.SetVisibility(UIComponent::INVISIBLE); }},
        {"removed with its form", [&] { root_.RemoveComponent(&form); }},
    };
    for (const auto& [name, change] : changes) {
        for (const auto delay : {0ms, 600ms}) {  // a tap and a long press
            form.SetVisibility(UIComponent::VISIBLE);
            button->SetVisibility(UIComponent::VISIBLE);
            form.AddComponent(button.get());
            root_.AddComponent(&form);
            // Has to come after the button was added. Nothing else enables the button again after
            // the "disabled" change, so enabling the form must reach its children, or the press
            // below would fail.
            form.SetEnabled(true);
            Draw();
            // The form begins at (100, 100), so this is the point (10, 10) of the button.
            touch_.Down({110, 110});
            ASSERT_TRUE(button->IsPressed()) << name;
            change();
            Advance(delay);
            touch_.Up();
            // Whatever the change was, the press ends with "cancel": no "up", no "tap" and, after
            // 600 ms, no "long".
            EXPECT_EQ(TakeEvents(), "down, cancel") << name;
            EXPECT_FALSE(button->IsPressed()) << name;
            form.RemoveComponent(button.get());
            root_.RemoveComponent(&form);
        }
    }
}

TEST_F(ComponentGesturesTest, DragContinuesWhenComponentChangesParent) {
    auto& other = Add<UIComponentContainer>(root_, {100, 0, 100, 100});
    DragJniListener listener = DragListener();
    // The component leaves the tree for a moment in the middle of its own callback. The drag must
    // neither end nor start again because of this.
    listener.onStart = [&](UIComponent* dragged, const DragInfo&) {
        Note("start");
        root_.RemoveComponent(dragged);
        other.AddComponent(dragged);
    };
    box_->SetOnDragCallback(DragMode::BOTH, listener);
    Swipe({50, 50}, {20, 0});
    EXPECT_EQ(TakeEvents(), "down, ask, start, update, update, end");
}

TEST_F(ComponentGesturesTest, DragContinuesWhenComponentIsHidden) {
    auto& form = Add<UIComponentContainer>(root_, {100, 0, 100, 100});
    UIComponent& card = Add(form, {0, 0, 100, 100});
    Draw();
    // Hiding the card itself and hiding its parent must have the same effect. The cast gives both
    // list elements the same pointer type.
    for (UIComponent* hidden : {&card, static_cast<UIComponent*>(&form)}) {
        DragJniListener listener = DragListener();
        // This callback replaces the recorder and notes nothing, so "start" is missing from the
        // expected events.
        listener.onStart = [hidden](auto*, const DragInfo&) {
            hidden->SetVisibility(UIComponent::INVISIBLE);
        };
        card.SetOnDragCallback(DragMode::BOTH, listener);
        Swipe({150, 50}, {20, 0});
        EXPECT_EQ(TakeEvents(), "down, ask, update, update, end");
        hidden->SetVisibility(UIComponent::VISIBLE);
    }
}

TEST_F(ComponentGesturesTest, DragPointsFollowPresentPositionBetweenFrames) {
    // A fast finger sends several events in each frame. Points are relative to the component's
    // present position, not to that of the last frame.
    UIComponent& card = Add(*box_, {10, 10, 40, 40});
    Draw();
    Vector2<double> downPoint;
    DragJniListener listener = DragListener();
    listener.onDown = [&](UIComponent*, const DragInfo& info) { downPoint = info.downPoint; };
    // The card moves on the screen both when it is translated itself and when its parent is. The
    // points have to take either into account at once.
    for (UIComponent* follower : {&card, static_cast<UIComponent*>(&*box_)}) {
        listener.onUpdate = [&, follower](UIComponent*, const DragInfo& info) {
            // The down point is x = 10 in the card. At x = 40 the point is 30, so the translation
            // becomes 20. At x = 50 the card begins at 30, the point is 20 and the translation
            // becomes 30. Measured from the last frame, the point would be 40 and the card would
            // jump to 50.
            const Vector2<double> offset = info.updatePoint - downPoint;
            follower->SetTranslationX(follower->GetTranslationX() + static_cast<float>(offset.x));
        };
        card.SetOnDragCallback(DragMode::BOTH, listener);
        touch_.Down({20, 20});
        touch_.Move({29, 20});  // further than the touch slop of 8, so the drag starts
        for (float x = 40; x <= 100; x += 10) {
            touch_.Move({x, 20});
            EXPECT_EQ(follower->GetTranslationX(), x - 20);
        }
        touch_.Up();
        follower->SetTranslationX(0);
    }
}

TEST_F(ComponentGesturesTest, TapFindsComponentThatHasMovedSinceLastFrame) {
    UIComponent& card = Add(*box_, {10, 10, 40, 40});
    Draw();
    card.SetOnDragCallback(DragMode::BOTH, DragListener());
    card.SetOnClickCallback(EventRecorder("click"));
    card.SetTranslationX(40);
    // The card lies between 50 and 90 now, although no frame was drawn.
    touch_.Tap({85, 20});
    // The drag recognizer gets the down as well. It gives up when the finger is lifted without
    // having moved, and the click follows.
    EXPECT_EQ(TakeEvents(), "down, cancel, click");
}

/// A column of two cards, each 20 pixels high. `card_` is the upper one. It is red and has the
/// focus.
class ReorderedChildTest : public ComponentGesturesTest {
protected:
    ReorderedChildTest() {
        column_.SetOrientation(UILayoutManager::VERTICAL);
        for (UIComponent* each : {&card_, &other_}) {
            each->SetFocusableInTouchMode(true);
        }
        Paint(card_, SK_ColorRED);
        card_.RequestFocus();
        Draw();
        // Set after the card has received the focus and joined the window, so the setup itself
        // leaves no words in the record. Any "focus" or "unbound" seen later comes from the
        // reordering.
        card_.SetOnFocusChangedCallback(EventRecorder("focus"));
        card_.AddBindStateCallbacks(EventRecorder("bound"), EventRecorder("unbound"));
        card_.SetOnTouchCallback([](auto*, const TouchEvent& event, auto...) {
            Note(event.action == TouchAction::FIRST_DOWN ? "touch"
                 : event.action == TouchAction::MOVE     ? "move"
                                                         : "lift");
            // Although this callback returns true, the gestures still receive the touch: the tests
            // expect clicks and drags after these words.
            return true;
        });
    }

    /// Moves the card to the other place, `newTop`, while a finger presses it.
    void PressAndMoveCard(const std::function<void()>& move, int newTop) {
        const int oldTop = card_.GetTop();
        // Halfway down a card of 20 pixels. The finger stays here, so after the move it rests on
        // the other card's place.
        touch_.Down(TouchPlayer::Point(150, oldTop + 10));
        move();
        Draw();
        EXPECT_EQ(card_.GetTop(), newTop);
        // Compares the drawn pixels too, as the right `GetTop` does not prove that the card was
        // painted in its new place.
        EXPECT_EQ(received.At(150, newTop + 10), SK_ColorRED);
        EXPECT_EQ(received.At(150, oldTop + 10), SK_ColorWHITE);
        EXPECT_TRUE(card_.IsPressed() && card_.IsFocused());
        EXPECT_EQ(root_.FindFocus(), &card_);
        // The finger is lifted over the other card, but the press belongs to `card_`, which must
        // still get the lift and the click.
        touch_.Up();
        // The card has kept the focus and has not left the window: no "focus" and no "unbound".
        EXPECT_EQ(TakeEvents(), "touch, lift, click");
    }

    std::vector<UIComponent*> OrderOfFocus() {
        std::vector<UIComponent*> order;
        column_.GetFocusableList(order, nullptr);
        return order;
    }

    // `column_` must be declared before the two cards, because their initializers add them to it.
    // The order of the cards makes `card_` the first child and so the upper one.
    UIDirectionalLayout& column_ = Add<UIDirectionalLayout>(root_, {100, 0, 100, 100});
    UIComponent& card_ = Add(column_, {0, 0, 100, 20});
    UIComponent& other_ = Add(column_, {0, 0, 100, 20});
};

TEST_F(ReorderedChildTest, KeepsPressFocusAndWindow) {
    card_.SetOnClickCallback(EventRecorder("click"));
    // In front means last among the children. In this vertical column that is the lower place, at
    // 20, and the last one in the order of focus.
    PressAndMoveCard([&] { column_.BringChildToFront(&card_); }, /*newTop=*/20);
    EXPECT_EQ(column_.GetChildAt(1), &card_);
    EXPECT_THAT(OrderOfFocus(), ElementsAre(&other_, &card_));

    PressAndMoveCard([&] { column_.BringChildToRear(&card_); }, /*newTop=*/0);
    EXPECT_EQ(column_.GetChildAt(0), &card_);
    EXPECT_THAT(OrderOfFocus(), ElementsAre(&card_, &other_));
}

TEST_F(ReorderedChildTest, KeepsDrag) {
    card_.SetOnClickCallback(EventRecorder("click"));
    card_.SetOnDragCallback(DragMode::BOTH, DragListener());
    // Each time, moves the card to the other place and back while a finger drags it.
    const std::function<void()> moves[] = {
        [&] { column_.BringChildToFront(&card_), column_.BringChildToFront(&other_); },
        [&] { column_.BringChildToRear(&other_), column_.BringChildToRear(&card_); },
    };
    for (const auto& move : moves) {
        touch_.Down({150, 10});
        touch_.Move({170, 20});
        move();
        touch_.Move({171, 20});
        touch_.Up();
        // The words from the touch callback come before those of the gesture for the same event.
        // Lifting the finger gives a last "update" before "end".
        EXPECT_EQ(TakeEvents(), "touch, down, move, ask, start, move, update, lift, update, end");
    }
}

TEST_F(ComponentGesturesTest, DraggedComponentDoesNotJumpToSecondFinger) {
    UIComponent& card = Add(*box_, {0, 0, 60, 60});
    Draw();
    Vector2<double> downPoint;
    DragJniListener listener = DragListener();
    listener.onDown = [&](UIComponent*, const DragInfo& info) { downPoint = info.downPoint; };
    listener.onUpdate = [&](UIComponent*, const DragInfo& info) {
        const Vector2<double> offset = info.updatePoint - downPoint;
        card.SetTranslationX(card.GetTranslationX() + static_cast<float>(offset.x));
    };
    card.SetOnDragCallback(DragMode::BOTH, listener);
    touch_.Down({10, 10});
    touch_.Move({19, 10});  // further than the touch slop of 8, so the drag starts
    touch_.Move({30, 10});
    // The card has moved by 20 and now covers x from 20 to 80, so the second finger lands on it
    // too.
    touch_.Down({50, 50}, /*id=*/1);
    touch_.Move({55, 50}, /*id=*/1);
    // The first finger has moved by 20 pixels, and the second by 5.
    EXPECT_EQ(card.GetTranslationX(), 25);
    touch_.Up(/*id=*/1);
    touch_.Move({31, 10});
    // Lifting the second finger keeps the 25 pixels reached so far. The first finger then adds its
    // own single pixel.
    EXPECT_EQ(card.GetTranslationX(), 26);
}

TEST_F(ComponentGesturesTest, DragContinuesOnlyWithListenerForSameDirection) {
    DragJniListener listener = DragListener();
    box_->SetOnDragCallback(DragMode::HORIZONTAL, listener);
    touch_.Down({10, 10});
    touch_.Move({30, 10});
    touch_.Move({40, 10});
    TakeEvents();
    // The new listener has the same direction, so it takes over the running drag and gets the next
    // move without a new "start".
    listener.onUpdate = EventRecorder("next");
    box_->SetOnDragCallback(DragMode::HORIZONTAL, listener);
    touch_.Move({50, 10});
    EXPECT_EQ(TakeEvents(), "next");
    // A listener for another direction does not take over. The move to x = 60 records no "next",
    // and the old drag is closed with a single "end".
    box_->SetOnDragCallback(DragMode::VERTICAL, listener);
    touch_.Move({60, 10});
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "end");
}

TEST_F(ComponentGesturesTest, DisablingDraggedComponentEndsDragWithoutVelocity) {
    DragJniListener listener = DragListener();
    listener.onEnd = [](UIComponent*, const DragInfo& info) {
        Note(info.velocity == Velocity() ? "rests" : "flies");
    };
    box_->SetOnDragCallback(DragMode::BOTH, listener);
    // The case that disables the component must be last, because nothing enables it again.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"flies", [&] { touch_.Up(); }},
        {"rests", [&] { touch_.Cancel(); }},
        {"rests", [&] { box_->SetEnabled(false), touch_.Up(); }},
    };
    for (const auto& [expected, end] : ends) {
        touch_.Down({10, 10});
        touch_.Move({30, 10});
        // Gives the last move a duration, so that the drag has a velocity when the finger is
        // lifted at once.
        Advance(10ms);
        touch_.Move({50, 10});
        TakeEvents();
        end();
        // Other events such as a last update may come before, so just the final word is compared.
        EXPECT_THAT(TakeEvents(), testing::EndsWith(expected));
    }
}

TEST_F(ComponentGesturesTest, ParentGetsDragWhenChildIsDisabledAfterDown) {
    // Each mode has a step that it can recognize. The loops below combine every mode of the strip
    // with every mode of the box, and the step is chosen for the box, which is the one that has to
    // start.
    const std::pair<DragMode, TouchPlayer::Point> drags[] = {
        {DragMode::HORIZONTAL, {20, 0}}, {DragMode::VERTICAL, {0, 20}}, {DragMode::BOTH, {20, 0}}};
    UIComponent& strip = Add(*box_, {0, 0, 100, 100});
    Draw();
    for (const auto& [stripMode, unused] : drags) {
        for (const auto& [boxMode, step] : drags) {
            SCOPED_TRACE(testing::Message() << int(stripMode) << " in " << int(boxMode));
            strip.SetEnabled(true);
            strip.SetOnDragCallback(stripMode, DragListener());
            DragJniListener listener;
            listener.onDown = EventRecorder("box");
            listener.onStart = EventRecorder("box starts");
            box_->SetOnDragCallback(boxMode, listener);
            touch_.Down({40, 40});
            strip.SetEnabled(false);
            // Discards the words from the down, which may come from the strip and the box alike.
            // What follows must come from the box alone.
            TakeEvents();
            touch_.Move(TouchPlayer::Point(40, 40) + step);
            touch_.Move(TouchPlayer::Point(40, 40) + step + step);
            touch_.Up();
            // The listener of the box has no callbacks for updates and the end, so a complete drag
            // leaves one word. A word from the strip's recorders would show that the disabled
            // strip still took part.
            EXPECT_EQ(TakeEvents(), "box starts");
        }
    }
}

TEST_F(ComponentGesturesTest, PerformLongClickDoesNotActivateLongPress) {
    box_->SetOnLongClickCallback(
        [](UIComponent* pressed) { Note(pressed->IsLongPressActive() ? "active" : "clicked"); });
    // The simulated long click calls the listener without a finger, so there is no press that
    // could later end an active state.
    EXPECT_TRUE(box_->PerformLongClick());
    EXPECT_FALSE(box_->IsLongPressActive());
    EXPECT_EQ(TakeEvents(), "clicked");
}

TEST_F(ComponentGesturesTest, LongPressIsActiveUntilEnd) {
    box_->SetLongClickable(true);
    box_->SetOnLongPressCallbacks(EventRecorder("press"), EventRecorder("start"),
                                  EventRecorder("motion"), EventRecorder("end"),
                                  EventRecorder("up"));
    touch_.Down({10, 10});
    Advance(500ms);
    // Moving 50 pixels does not end a long press that is already active; it is reported as
    // "motion".
    touch_.Move({60, 10});
    EXPECT_TRUE(box_->IsLongPressActive());
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "press, start, motion, end, up");
    EXPECT_FALSE(box_->IsLongPressActive());
}

TEST_F(ComponentGesturesTest, ClickListenerMayRemoveItself) {
    // The text is longer than the strings that common standard libraries store inside the object
    // itself. Its characters are therefore in memory of their own, and reading them after the
    // callback was destroyed would be likely to fail.
    box_->SetOnClickCallback([&, text = std::string(40, 'c')](UIComponent*) {
        box_->SetClickable(false);
        box_->SetOnClickCallback(nullptr);
        // The callback was removed, but what it has captured must still exist.
        Note(text.substr(39));
    });
    touch_.Tap({10, 10});
    touch_.Tap({10, 10});
    EXPECT_EQ(TakeEvents(), "c");
}

TEST_F(ComponentGesturesTest, LongClickListenerMayMakeComponentUnclickable) {
    box_->SetOnClickCallback(EventRecorder("click"));
    box_->SetOnLongClickCallback([&](UIComponent*) {
        // Both flags are cleared while the long press is being reported. Lifting the finger must
        // still reset the pressed and the active state, although no click follows.
        box_->SetClickable(false);
        box_->SetLongClickable(false);
        Note("long");
    });
    touch_.Down({10, 10});
    Advance(500ms);
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "long");
    EXPECT_FALSE(box_->IsPressed());
    EXPECT_FALSE(box_->IsLongPressActive());
}

TEST_F(ComponentGesturesTest, TapCallbacksMayDestroyComponent) {
    // Each round destroys the component in a different callback. The code that calls it must not
    // touch the component afterwards.
    for (const std::string phase : {"down", "up", "tap", "state"}) {
        auto& component = AddHostOwned({100, 100, 50, 50});
        Draw();
        const auto destroyIfIn = [&](std::string ownPhase) {
            // `ownPhase` is copied because it is a parameter of the outer lambda, which has
            // returned by the time the callback runs. The generic parameters let one lambda fit
            // callbacks of different signatures.
            return [&, ownPhase](const auto&...) {
                if (ownPhase == phase) {
                    component.reset();
                }
            };
        };
        component->SetClickable(true);
        component->SetOnTapCallbacks(destroyIfIn("tap"), destroyIfIn("down"), destroyIfIn("up"),
                                     nullptr);
        component->SetOnComponentStateChangedCallback(destroyIfIn("state"));
        touch_.Tap({110, 110});
        // Also proves that the callback of this phase was called, since nothing else resets the
        // pointer.
        EXPECT_EQ(component, nullptr);
    }
}

TEST_F(ComponentGesturesTest, CanAcceptScrollCallbackOverridesComponent) {
    box_->SetDragMode(DragMode::VERTICAL);
    Swipe({50, 50}, {0, 20});
    EXPECT_THAT(TakeEvents(),
                testing::MatchesRegex("scroll down, scroll start(, scroll update)+, scroll end"));
    // `Scrolling` refuses any direction but down, so an upward swipe may touch the component but
    // must not start a scroll.
    Swipe({50, 50}, {0, -20});
    EXPECT_THAT(TakeEvents(), testing::Not(HasSubstr("start")));

    // The callback answers the opposite of the component.
    box_->SetCanAcceptScrollCallback([](UIComponent*, DragDirection, bool own) { return !own; });
    // For an upward swipe the component answers false. The callback turns this into true, and the
    // scroll starts.
    Swipe({50, 50}, {0, -20});
    EXPECT_THAT(TakeEvents(), HasSubstr("start"));
}

TEST_F(ComponentGesturesTest, AcceptAngleReachesPresentAndLaterRecognizers) {
    const auto startsAt38Degrees = [&] {
        // The finger moves 7 pixels to the right for 9 down: 38 degrees from the vertical.
        Swipe({50, 50}, {7, 9});
        return TakeEvents().find("start") != std::string::npos;
    };
    box_->SetClickable(true);  // a competing gesture, or the drag would win at any angle
    // Set before the drag mode, so the angle must be kept for the recognizer created next: 38
    // degrees lie within 60. The later call with 10 must reach the existing recognizer, for which
    // 38 degrees are too many.
    box_->SetDragAcceptAngle(60);
    box_->SetDragMode(DragMode::VERTICAL);
    EXPECT_TRUE(startsAt38Degrees());
    box_->SetDragAcceptAngle(10);
    EXPECT_FALSE(startsAt38Degrees());
}

TEST_F(ComponentGesturesTest, SimulatedGesturesFailWithoutCallbacks) {
    EXPECT_FALSE(box_->PerformLongClick());
    EXPECT_FALSE(box_->IsLongPressActive());
    EXPECT_FALSE(box_->PerformScale());
    EXPECT_FALSE(box_->PerformDrag());
}

TEST_F(ComponentGesturesTest, SimulatedDragStopsAtFirstMissingCallback) {
    // DragMode::NONE stores the callbacks without a recognizer. Only `onCancel` may be missing.
    DragJniListener listener = DragListener();
    listener.onCancel = nullptr;
    box_->SetOnDragCallback(DragMode::NONE, listener);
    EXPECT_TRUE(box_->PerformDrag());
    // The simulated drag has its own order, with "ask" at the end, while a real drag asks before
    // it starts.
    EXPECT_EQ(TakeEvents(), "down, start, update, end, ask");
    listener.onUpdate = nullptr;
    box_->SetOnDragCallback(DragMode::NONE, listener);
    // Still true, although the sequence stops at the missing `onUpdate`: the result does not tell
    // whether all callbacks were called.
    EXPECT_TRUE(box_->PerformDrag());
    EXPECT_EQ(TakeEvents(), "down, start");
}

TEST_F(ComponentGesturesTest, SimulatedPinchStopsAtFirstMissingCallback) {
    box_->SetOnScaleCallback(EventRecorder("start"), nullptr, EventRecorder("end"));
    EXPECT_TRUE(box_->PerformScale());
    // "end" has a callback but is not reached, because the missing update callback stands before
    // it.
    EXPECT_EQ(TakeEvents(), "start");
}

TEST_F(ComponentGesturesTest, SimulatedDoubleClickCallsListener) {
    box_->SetOnDoubleClickCallback(EventRecorder("double"));
    EXPECT_TRUE(box_->PerformDoubleClick());
    EXPECT_EQ(TakeEvents(), "double");
}

TEST_F(ComponentGesturesTest, PrioritiesAreStoredOnlyForKnownGestures) {
    box_->SetGestureResponsePriority(6, 3);  // the greatest type
    EXPECT_EQ(box_->GetGestureResponsePriority(6), 3);
    // The nearest values outside the known types on both sides. They are logged and not stored,
    // and reading them gives 0.
    for (const int type : {7, -1}) {
        EXPECT_THAT(CaptureLog([&] { box_->SetGestureResponsePriority(type, 5); }),
                    HasSubstr("ignore unexpected type"));
        EXPECT_EQ(box_->GetGestureResponsePriority(type), 0);
    }
}

TEST_F(ComponentGesturesTest, VibrationFollowsSystemSetting) {
    const auto vibrate = [&] { box_->PerformVibrationEffect("tick"); };
    EXPECT_THAT(CaptureLog(vibrate), testing::AllOf(HasSubstr("vibrationEffect=tick"),
                                                    testing::Not(HasSubstr("error"))));
    // The setting is asked for when the vibration is requested, so the new answer applies to the
    // next call. The effect's name is then not logged.
    Window().SetHapticFeedbackSettingsCaller([] { return false; });
    EXPECT_THAT(CaptureLog(vibrate),
                testing::AllOf(HasSubstr("setting is not on"), testing::Not(HasSubstr("tick"))));
}

TEST_F(ComponentGesturesTest, DragEndsWhenComponentIsHiddenBeforeUp) {
    box_->SetOnDragCallback(DragMode::BOTH, DragListener());
    touch_.Down({10, 10});
    touch_.Move({50, 50});
    touch_.Move({60, 60});
    // The hidden component gets no up, but its recognizer does. An up ends the drag even if it has
    // the time of the last move.
    const TouchEvent move = touch_.Make(TouchAction::MOVE);
    TouchEvent up = touch_.Make(TouchAction::LAST_UP);
    up.time = move.time;
    Window().SetTouchEvent(move);
    // Leaves just the events that follow the hiding to be compared.
    TakeEvents();
    box_->SetVisibility(UIComponent::INVISIBLE);
    Window().SetTouchEvent(up);
    EXPECT_EQ(TakeEvents(), "update, end");
    EXPECT_FALSE(box_->IsDragged());
}

}  // namespace
}  // namespace KIVO::QOR
