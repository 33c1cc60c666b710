/*
 * Checks what a key does once it enters the component tree at the root: it may reach a callback,
 * tap, run an edit command, zoom, or move the focus. The fixture builds the tree, and Down and Up
 * send events into it through Send. Callbacks add names to a log, and TakeEvents returns what was
 * logged since its last call, so a test sees the order of the calls and also which ones are
 * missing. The held modifiers live in static fields besides the event, so they last from one event
 * to the next and have to be cleared after each test.
 */
#include <tuple>

#include "qor/component/ui_component_tree_observer.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/unified_event.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

// Bits that combine with `|`: CTRL | ALT is 5.
enum Modifiers { NONE = 0, CTRL = 1, SHIFT = 2, ALT = 4 };

/// Two clickable components side by side. `first_` has the focus.
class KeysTest : public InputFixture {
protected:
    // The default initializers of the members run before this body, so the whole tree exists when
    // it is drawn.
    KeysTest() {
        first_->SetClickable(true);
        second_.SetClickable(true);
        Draw();
        first_->RequestFocus();
    }
    // The modifier fields are static and outlive the fixture. Left set, they would look like held
    // keys to the next test.
    ~KeysTest() override { SetModifiers(NONE); }

    static void SetModifiers(int modifiers) {
        UnifiedEvent::isCtrlPressed_ = modifiers & CTRL;
        UnifiedEvent::isShiftPressed_ = modifiers & SHIFT;
        UnifiedEvent::isAltPressed_ = modifiers & ALT;
    }
    /// Sends a key event to the root, like the window.
    bool Send(int32_t action, int32_t key, int modifiers) {
        // The static fields and the event get the same mask before the dispatch, so a handler sees
        // the same keys held whichever it reads.
        SetModifiers(modifiers);
        KeyEvent event = KeyEvent::obtain(action, key);
        event.ctrl = modifiers & CTRL;
        event.shift = modifiers & SHIFT;
        event.alt = modifiers & ALT;
        return root_.DispatchKeyEvent(event);
    }
    bool Down(int32_t key, int modifiers = NONE) {
        return Send(KeyEvent::KEY_DOWN, key, modifiers);
    }
    // With the default NONE, Up(key) after Down(key, CTRL) stands for a modifier that was released
    // before its key.
    bool Up(int32_t key, int modifiers = NONE) { return Send(KeyEvent::KEY_UP, key, modifiers); }

    /// Records each phase of a zoom of `first_`, with its ratio.
    void RecordZoom() {
        // The returned callback outlives this call, so it copies `phase`. std::to_string prints
        // six decimals, hence "0.950000" in the expected logs.
        const auto recordAs = [this](std::string phase) {
            return [this, phase](UIComponent*, const ScaleInfo& info) {
                Note(phase + " " + std::to_string(info.scale));
                // Each phase overwrites the last one, so a test reads the geometry of the latest
                // call.
                lastZoom_ = info;
            };
        };
        first_->SetOnScaleCallback(recordAs("start"), recordAs("update"), recordAs("end"));
    }
    /// Records each phase of a zoom of `second_`.
    void RecordSecondZoom() {
        // Logs no ratio and leaves `lastZoom_` alone, so that field describes zooms of `first_`.
        second_.SetOnScaleCallback(EventRecorder("second start"), EventRecorder("second update"),
                                   EventRecorder("second end"));
    }

    HostOwned<UIComponent>& first_ = AddHostOwned({0, 0, 80, 60});
    // Has to be declared before `second_`, whose initializer adds to it. It starts at x = 100,
    // right of `first_`, which ends at 80, so the left and right keys move the focus between the
    // two components.
    UIComponentContainer& group_ = Add<UIComponentContainer>(root_, {100, 0, 100, 100});
    UIComponent& second_ = Add(group_, {0, 0, 80, 60});
    ScaleInfo lastZoom_;
};

TEST_F(KeysTest, KeyGoesToFocusThenToUnconsumedKeyCallbacksThenMovesFocus) {
    second_.RequestFocus();
    // Must stay out of the log: the key callback of a container around the focused component is
    // not asked.
    group_.SetOnKeyCallback(EventRecorder("not focused"));
    second_.SetOnKeyCallback(EventRecorder("focused"));
    first_->SetOnUnconsumedKeyCallback(EventRecorder("first"));
    second_.SetOnUnconsumedKeyCallback(EventRecorder("second", /*answer=*/false));
    group_.SetOnUnconsumedKeyCallback(EventRecorder("group", /*answer=*/false));
    root_.SetOnUnconsumedKeyCallback(EventRecorder("root", /*answer=*/false));
    EXPECT_TRUE(Down(KeyCode::DPAD_LEFT));
    EXPECT_EQ(TakeEvents(), "focused");

    // An unconsumed key goes to the topmost child first, and to a container after its children.
    second_.SetOnKeyCallback(EventRecorder("focused", /*answer=*/false));
    // The recorder of `first_` answers true by default. That ends the search before the root is
    // asked, and the focus stays.
    EXPECT_TRUE(Down(KeyCode::DPAD_LEFT));
    EXPECT_EQ(TakeEvents(), "focused, second, group, first");
    EXPECT_TRUE(second_.IsFocused());

    // Now every callback answers false, so the key is left to move the focus, which counts as
    // consuming it.
    first_->SetOnUnconsumedKeyCallback(nullptr);
    EXPECT_TRUE(Down(KeyCode::DPAD_LEFT));
    EXPECT_EQ(TakeEvents(), "focused, second, group, root");
    EXPECT_TRUE(first_->IsFocused());
}

TEST_F(KeysTest, FocusMovesOnlyOnKeyDownWithExpectedModifiers) {
    EXPECT_FALSE(Up(KeyCode::TAB));
    EXPECT_FALSE(Down(KeyCode::DPAD_RIGHT, CTRL));
    EXPECT_FALSE(Down(KeyCode::DPAD_RIGHT, SHIFT));
    // TAB works alone or with SHIFT alone. SHIFT | ALT is neither.
    EXPECT_FALSE(Down(KeyCode::TAB, SHIFT | ALT));
    EXPECT_TRUE(first_->IsFocused());
    EXPECT_TRUE(Down(KeyCode::TAB));
    EXPECT_TRUE(second_.IsFocused());
    EXPECT_TRUE(Down(KeyCode::TAB, SHIFT));
    EXPECT_TRUE(first_->IsFocused());
}

TEST_F(KeysTest, EnterAndEscapeMoveFocusInAndOutInSmartWindow) {
    group_.SetFocusable(UIComponent::FOCUSABLE);
    // Lets the group take the focus itself instead of passing it to `second_`.
    group_.SetDescendantFocusability(UIComponentContainer::FOCUS_BEFORE_DESCENDANTS);
    ASSERT_TRUE(group_.RequestFocus());
    EXPECT_FALSE(Down(KeyCode::ENTER));
    Window().SetSmartWindow(true);  // has more keys that move the focus
    EXPECT_TRUE(Down(KeyCode::ENTER));
    EXPECT_TRUE(second_.IsFocused());
    EXPECT_TRUE(Down(KeyCode::ESCAPE));
    EXPECT_TRUE(group_.IsFocused());
}

TEST_F(KeysTest, EnterSpaceAndCenterKeysTap) {
    first_->SetOnTapCallbacks(EventRecorder("tap"), EventRecorder("down"), EventRecorder("up"),
                              /*cancel=*/nullptr);
    for (const int32_t key :
         {KeyCode::DPAD_CENTER, KeyCode::SPACE, KeyCode::ENTER, KeyCode::NUMPAD_ENTER}) {
        // ALT does not keep the key from pressing the component.
        EXPECT_TRUE(Down(key, ALT));
        EXPECT_TRUE(first_->IsPressed());
        EXPECT_TRUE(Up(key));
        // The first key up has ended the press. The second is still consumed, but logs nothing.
        EXPECT_TRUE(Up(key));                // does not tap again
        EXPECT_EQ(TakeEvents(), "tap, up");  // only a finger calls the down callback
    }
}

TEST_F(KeysTest, KeyUpTapsOnlyEnabledClickableComponent) {
    first_->SetOnTapCallbacks(EventRecorder("tap"), EventRecorder("down"), EventRecorder("up"),
                              /*cancel=*/nullptr);
    first_->SetFocusable(UIComponent::FOCUSABLE);  // keeps the focus while it is not clickable
    Down(KeyCode::ENTER);
    first_->SetClickable(false);
    // The two cases differ in the answer: a component that is no longer clickable leaves the key
    // up to others, while a disabled one still consumes it. Both lose the pressed state, and
    // neither calls the tap or the up callback.
    EXPECT_FALSE(Up(KeyCode::ENTER));
    EXPECT_FALSE(first_->IsPressed());
    first_->SetClickable(true);
    Down(KeyCode::ENTER);
    first_->SetEnabled(false);
    EXPECT_TRUE(Up(KeyCode::ENTER));
    EXPECT_FALSE(first_->IsPressed());
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(KeysTest, DisabledComponentConsumesClickKeysWhileClickable) {
    const KeyEvent space = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::SPACE);
    second_.SetEnabled(false);
    // Sent straight to `second_`, because the focus is on `first_` and the root would send the key
    // there.
    EXPECT_TRUE(second_.DispatchKeyEvent(space));
    EXPECT_FALSE(second_.IsPressed());
    second_.SetClickable(false);
    EXPECT_FALSE(second_.DispatchKeyEvent(space));
}

TEST_F(KeysTest, CommandsRunEitherOnKeyDownOrOnKeyUp) {
    first_->SetOnLongClickCallback(EventRecorder("long"));
    first_->SetOnEditCallback(EventRecorder("copy"), EventRecorder("paste"), EventRecorder("cut"),
                              EventRecorder("undo"), EventRecorder("all"), EventRecorder("delete"),
                              EventRecorder("forward"));
    // Keys, and the command that runs when the key goes down or up.
    const struct {
        int32_t key;
        int modifiers;
        // An empty string means that the key is not consumed and runs nothing. The rows also cover
        // extra modifiers: MENU and BACKSPACE accept them, F10 needs SHIFT alone, and the letters
        // need CTRL alone.
        const char *down, *up;
    } cases[] = {
        {KeyCode::MENU, CTRL | ALT, "", "long"},
        {KeyCode::F10, SHIFT, "", "long"},
        {KeyCode::F10, NONE, "", ""},
        {KeyCode::F10, SHIFT | CTRL, "", ""},
        {KeyCode::A, CTRL, "", "all"},
        {KeyCode::C, CTRL, "", "copy"},
        {KeyCode::V, CTRL, "", "paste"},
        {KeyCode::X, CTRL, "", "cut"},
        {KeyCode::Z, CTRL, "", "undo"},
        {KeyCode::Z, CTRL | SHIFT, "", ""},
        {KeyCode::C, NONE, "", ""},
        {KeyCode::BACKSPACE, ALT, "delete", ""},
        {KeyCode::FORWARD_DELETE, NONE, "forward", ""},
    };
    for (const auto& [key, modifiers, down, up] : cases) {
        // `*down` is the first character, which is 0 for an empty string. For C with CTRL, the key
        // down must return false and the key up true.
        EXPECT_EQ(Down(key, modifiers), *down != 0) << key;
        EXPECT_EQ(TakeEvents(), down) << key;
        EXPECT_EQ(Up(key, modifiers), *up != 0) << key;
        EXPECT_EQ(TakeEvents(), up) << key;
    }
}

TEST_F(KeysTest, ModifierMayBeReleasedBeforeItsKey) {
    first_->SetOnLongClickCallback(EventRecorder("long"));
    first_->SetOnEditCallback(EventRecorder("copy"), /*paste=*/{}, /*cut=*/{}, /*undo=*/{},
                              /*selectAll=*/{}, /*erase=*/{}, /*forwardErase=*/{});
    const std::tuple<int32_t, int, std::string> cases[] = {
        {KeyCode::C, CTRL, "copy"}, {KeyCode::F10, SHIFT, "long"}, {KeyCode::C, CTRL | ALT, ""}};
    for (const auto& [key, modifiers, command] : cases) {
        Down(key, modifiers);
        // No modifier is held any more. The command still runs, because the modifiers of the key
        // down count.
        Up(key);
        EXPECT_EQ(TakeEvents(), command);

        // Each key down replaces the remembered modifiers, even one that a callback consumes. So
        // the key alone runs no command.
        first_->SetOnKeyCallback(
            [](UIComponent*, const KeyEvent& each) { return each.IsKeyDown(); });
        Down(key);
        Up(key);
        EXPECT_EQ(TakeEvents(), "");
        // Otherwise the callback would consume the key down of the next case.
        first_->SetOnKeyCallback({});
    }
}

TEST_F(KeysTest, HoldingCtrlAndMinusMakesASinglePinch) {
    RecordZoom();
    EXPECT_FALSE(Down(KeyCode::MINUS));
    EXPECT_FALSE(Up(KeyCode::MINUS));
    EXPECT_FALSE(Down(KeyCode::MINUS, CTRL | SHIFT));
    // The first key down both starts the pinch and updates it, each time with the ratio 0.95.
    Down(KeyCode::MINUS, CTRL);  // zooms by 5%
    // The fingers lie on the diagonal of the component, which is 80 by 60 pixels, and so 100 long.
    const double scaleX = 0.95 * 80 / 100;
    const double scaleY = 0.95 * 60 / 100;
    EXPECT_NEAR(lastZoom_.scaleX, scaleX, 1e-6);
    // The centre is (40, 30), and each finger starts a quarter of the size away from it: 20 across
    // and 15 down. With the scales 0.76 and 0.57, the first finger is at x = 55.2 and the second
    // at y = 21.45.
    EXPECT_NEAR(lastZoom_.firstPoint.x, 40 + 20 * scaleX, 1e-5);
    EXPECT_NEAR(lastZoom_.secondPoint.y, 30 - 15 * scaleY, 1e-5);
    Down(KeyCode::MINUS, CTRL);
    Down(KeyCode::MINUS, CTRL);
    Up(KeyCode::MINUS, CTRL);
    // Each repeated key down multiplies the ratio by 0.95: 0.95, 0.9025, 0.857375. The end reports
    // the last ratio again.
    EXPECT_EQ(TakeEvents(),
              "start 0.950000, update 0.950000, update 0.902500, update 0.857375, end 0.857375");
    EXPECT_NEAR(lastZoom_.scaleY, 0.857375 * 60 / 100, 1e-6);
}

TEST_F(KeysTest, ZoomKeysAreNotConsumedWithoutScaleCallback) {
    for (const int32_t key : {KeyCode::MINUS, KeyCode::EQUALS, KeyCode::PLUS}) {
        EXPECT_FALSE(Down(key, CTRL)) << key;
        EXPECT_FALSE(Up(key, CTRL)) << key;
    }
}

TEST_F(KeysTest, ZoomEndsWithItsKeyAfterCtrlIsReleased) {
    RecordZoom();
    // EQUALS comes twice, so the last pass also shows that a new zoom starts from 1 and does not
    // go on from an earlier ratio.
    for (const int32_t key : {KeyCode::EQUALS, KeyCode::PLUS, KeyCode::EQUALS}) {
        Down(key, CTRL);
        EXPECT_TRUE(Up(key));
        EXPECT_EQ(TakeEvents(), "start 1.050000, update 1.050000, end 1.050000");
    }
}

TEST_F(KeysTest, ZoomEndsOnItsComponentAfterFocusHasMoved) {
    RecordZoom();
    RecordSecondZoom();
    Down(KeyCode::EQUALS, CTRL);
    // The key up now goes to `second_`, yet the zoom has to end on `first_`. A misdirected end
    // would be logged as "second end".
    second_.RequestFocus();
    Up(KeyCode::EQUALS, CTRL);
    EXPECT_EQ(TakeEvents(), "start 1.050000, update 1.050000, end 1.050000");
}

TEST_F(KeysTest, HeldZoomKeyStartsAnewOnNewlyFocusedComponent) {
    RecordZoom();
    RecordSecondZoom();
    second_.RequestFocus();
    Down(KeyCode::EQUALS, CTRL);
    first_->RequestFocus();
    // The open zoom ends on `second_` first. The new one reports 1.05 and not 1.1025, so it does
    // not inherit the ratio.
    Down(KeyCode::EQUALS, CTRL);
    EXPECT_EQ(TakeEvents(),
              "second start, second update, second end, start 1.050000, update 1.050000");
    Up(KeyCode::EQUALS, CTRL);
}

TEST_F(KeysTest, ZoomStartsAnewAfterZoomedComponentIsDestroyed) {
    RecordZoom();
    RecordSecondZoom();
    Down(KeyCode::EQUALS, CTRL);
    EXPECT_EQ(TakeEvents(), "start 1.050000, update 1.050000");
    first_.reset();
    RunTasks();  // destroys the component before its zoom ends
    second_.RequestFocus();
    Down(KeyCode::EQUALS, CTRL);
    // A ratio carried over from the destroyed component would give 1.05 * 1.05 = 1.1025.
    EXPECT_EQ(UnifiedEvent::GetCurrentScaleRatio(), 1.05);
    Up(KeyCode::EQUALS, CTRL);
    EXPECT_EQ(TakeEvents(), "second start, second update, second end");
}

TEST_F(KeysTest, KeyRunsOneLayoutEvenIfLayoutsNeverEnd) {
    int layouts = 0;
    root_.GetTreeObserver()->AddOnGlobalLayoutCallback([&] {
        ++layouts;
        second_.RequestLayout();  // each layout leads to the next
    });
    // A layout is pending before the key arrives, so the dispatch has to run it.
    second_.RequestLayout();
    EXPECT_TRUE(Down(KeyCode::DPAD_RIGHT));
    EXPECT_TRUE(second_.IsFocused());
    // A dispatch that ran layouts until none was pending would not return here.
    EXPECT_EQ(layouts, 1);
}

TEST_F(KeysTest, KeyCallbackMayDestroyItsComponentAndReturnFalse) {
    first_->SetOnKeyCallback([&](UIComponent*, const KeyEvent&) {
        // Releases the component while its own callback runs. The answer false then makes the
        // component go on handling the key.
        first_.reset();
        return false;
    });
    // The engine's component still exists during the call. It is clickable, so it consumes Enter.
    EXPECT_TRUE(Down(KeyCode::ENTER));
    EXPECT_EQ(first_, nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
