package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import java.util.function.Supplier;
import kivo.multimodalinput.event.TouchEvent.Finger;
import kivo.qor.components.Button;
import kivo.qor.components.Component;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.ScaleInfo;
import kivo.qor.components.ScrollView;
import org.junit.BeforeClass;
import org.junit.Test;

public class ScreenTest {
    /** Width and height of the screen. */
    private static final int SIZE = 200;
    /** Two fingers, one in each half of the screen: x, y and id of each. */
    private static final float[] FINGERS = {50, 20, 0, 60, 120, 1};

    private static Screen screen;

    /**
     * What the listeners have recorded. Some of them return the result of `events.add`: it is always true, which means
     * that the listener has used the event.
     */
    private final List<String> events = new ArrayList<>();

    @BeforeClass
    public static void open() {
        screen = new Screen(SIZE, SIZE, /*scale=*/1);
    }

    /** Shows the component that `maker` returns, and waits until it is laid out. */
    private static void show(Supplier<Component> maker) {
        Component content = screen.ask(maker);
        screen.show(() -> content);
        while (screen.ask(content::getHeight) == 0) {
            Thread.yield();
        }
    }

    /** Returns a button that fills half of the screen, and records its name when it is clicked. */
    private Button makeButton(String name) {
        Button button = new Button();
        button.setSize(SIZE, SIZE / 2);
        button.setClickedListener(self -> events.add(name));
        return button;
    }

    /** Returns the events since the last call. */
    private List<String> takeEvents() {
        return screen.ask(() -> {
            List<String> taken = List.copyOf(events);
            events.clear();
            return taken;
        });
    }

    @Test
    public void touchListenerGetsTheFingersAndTheirPlaces() {
        List<List<Finger>> fingersOfEvents = new ArrayList<>();
        show(() -> {
            Button area = new Button();
            area.setTouchListener((self, event, visibleLeft, visibleTop, action, mask) -> {
                fingersOfEvents.add(event.getFingers());
                Finger changed = event.getChangedFinger();
                return events.add(action + " by " + (changed == null ? "none" : changed.id()));
            });
            return area;
        });
        screen.touch(Screen.DOWN, 3.5f, 4);
        screen.touch(Screen.FURTHER_DOWN, /*index=*/1, FINGERS);
        screen.touch(Screen.CANCEL, /*index=*/0, FINGERS);

        // The actions are DOWN, FURTHER_DOWN and CANCEL.
        assertEquals(List.of("1 by 0", "4 by 1", "6 by none"), takeEvents());
        Finger second = new Finger(1, 60, 120);
        assertEquals(List.of(List.of(new Finger(0, 3.5f, 4)), List.of(new Finger(0, 50, 20), second),
                List.of(new Finger(0, 50, 20), second)), fingersOfEvents);
    }

    @Test(timeout = 10_000)
    public void askWorksOnTheUiThread() {
        assertEquals("answer", screen.ask(() -> screen.ask(() -> "answer")));
    }

    @Test
    public void twoFingersClickTwoButtonsWithTouchSplit() {
        show(() -> {
            DirectionalLayout pad = new DirectionalLayout();
            pad.setTouchSplit(true);
            pad.addComponent(makeButton("1"));
            pad.addComponent(makeButton("2"));
            return pad;
        });
        screen.touch(Screen.DOWN, 50, 20);
        screen.touch(Screen.FURTHER_DOWN, /*index=*/1, FINGERS);
        screen.touch(Screen.FURTHER_UP, /*index=*/0, FINGERS);
        screen.touch(Screen.UP, /*index=*/0, new float[] {60, 120, 1});

        assertEquals(List.of("1", "2"), takeEvents());
    }

    /** Shows a component without a listener, in a parent that records "parent" when it is clicked. */
    private Component showInClickableParent() {
        Component child = screen.ask(Component::new);
        show(() -> {
            DirectionalLayout parent = new DirectionalLayout();
            parent.setClickedListener(self -> events.add("parent"));
            child.setSize(SIZE, SIZE);
            parent.addComponent(child);
            return parent;
        });
        return child;
    }

    /** Sets this listener after a moment without any, which must not end a press. */
    private void replaceListener(Component component, Component.ClickedListener listener) {
        screen.ask(() -> {
            component.setClickedListener(null);
            component.setClickedListener(listener);
            return null;
        });
    }

    @Test
    public void parentIsClickedIfItsChildHasNoListenerWhenPressed() {
        Component child = showInClickableParent();
        screen.touch(Screen.DOWN, 50, 20);
        replaceListener(child, self -> events.add("child"));
        screen.touch(Screen.UP, 50, 20);
        assertEquals(List.of("parent"), takeEvents());
    }

    @Test
    public void clickCallsTheListenerThatIsSetWhenTheFingerLeaves() {
        Component child = showInClickableParent();
        replaceListener(child, self -> events.add("first"));
        screen.touch(Screen.DOWN, 50, 20);
        replaceListener(child, self -> events.add("second"));
        screen.touch(Screen.UP, 50, 20);
        assertEquals(List.of("second"), takeEvents());

        // Without a listener, the click is lost: the parent does not get it either.
        screen.touch(Screen.DOWN, 50, 20);
        replaceListener(child, null);
        screen.touch(Screen.UP, 50, 20);
        assertEquals(List.of(), takeEvents());

        // Now the child has no listener even when the finger comes down, so the parent is clicked.
        screen.touch(Screen.DOWN, 50, 20);
        screen.touch(Screen.UP, 50, 20);
        assertEquals(List.of("parent"), takeEvents());
    }

    /** Returns a listener that records each new scale. */
    private static Component.ScaledListener recordScales(List<Double> scales) {
        return new Component.ScaledListener() {
            @Override
            public void onScaleStart(Component self, ScaleInfo info) {}

            @Override
            public void onScaleUpdate(Component self, ScaleInfo info) {
                scales.add(info.scale());
            }

            @Override
            public void onScaleEnd(Component self, ScaleInfo info) {}
        };
    }

    @Test
    public void wheelWithCtrlZoomsIfThePageHasAScaledListener() {
        ScrollView page = screen.ask(ScrollView::new);
        List<Double> scales = new ArrayList<>();
        show(() -> {
            Component picture = new Component();
            picture.setMinHeight(10 * SIZE);
            page.addComponent(picture);
            return page;
        });

        // Without a ScaledListener, the wheel scrolls even while Ctrl is down.
        screen.key(Key.MODIFIER.withCtrl(), /*down=*/true);
        screen.wheel(50, 50, /*stepsRight=*/0, /*stepsDown=*/1);
        int scrolled = screen.ask(() -> page.getScrollY());
        // A step scrolls by 64 vp, and each screen has 3 pixels per vp.
        assertEquals(64 * 3, scrolled, /*delta=*/1);

        // With a ScaledListener, each step up enlarges by 5 percent, and each step down shrinks by as much.
        screen.ask(() -> {
            page.setScaledListener(recordScales(scales));
            return null;
        });
        screen.wheel(50, 50, /*stepsRight=*/0, /*stepsDown=*/-1);
        screen.wheel(50, 50, /*stepsRight=*/0, /*stepsDown=*/40);

        // Without Ctrl, the wheel scrolls again.
        screen.key(Key.MODIFIER, /*down=*/false);
        screen.wheel(50, 50, /*stepsRight=*/0, /*stepsDown=*/1);
        assertEquals(2 * scrolled, screen.ask(() -> page.getScrollY()), /*delta=*/1);

        assertEquals(1.05, scales.get(0), 0.001);
        assertEquals(Math.pow(1.05, 1 - 40), scales.get(scales.size() - 1), 0.001);
    }

    @Test
    public void disabledComponentWithTheFocusGetsNoKeys() {
        Component item = screen.ask(Component::new);
        show(() -> {
            item.setTouchFocusable(true);
            // Returns false, so that the edit listener gets the key too.
            item.setKeyEventListener((self, event) -> !events.add("key"));
            item.setRotationEventListener((self, event) -> events.add("turn"));
            item.setEditEventListener(new Component.EditEventListener() {
                @Override
                public boolean onDelete() {
                    return events.add("delete");
                }
            });
            return item;
        });
        for (boolean enabled : new boolean[] {true, false}) {
            assertTrue(screen.ask(() -> {
                item.requestFocus();
                item.setEnabled(enabled);
                return item.isFocused();
            }));
            screen.key(Key.BACKSPACE, /*down=*/true);
            screen.turnCrown(1);
            screen.key(Key.BACKSPACE, /*down=*/false);
            assertEquals(enabled ? List.of("key", "delete", "turn", "key") : List.of(), takeEvents());
        }
    }

    @Test
    public void keyPressedAgainBeforeItsReleaseCountsAsHeld() {
        Button button = screen.ask(() -> makeButton("click"));
        show(() -> {
            button.setKeyEventListener((self, event) -> events.add(
                    (event.isKeyDown() ? "down" : "up") + (event.getKeyDownDuration() > 0 ? " held" : "")));
            return button;
        });
        screen.ask(button::requestFocus);
        for (boolean down : new boolean[] {true, true, false, true}) {
            screen.key(Key.ENTER, down);
        }
        screen.cancel(Key.ENTER);
        assertEquals(List.of("down", "down held", "up held", "down", "up held"), takeEvents());
    }

    /** Focuses a button with an edit listener, which uses only Ctrl+V. */
    private void showButtonThatPastes() {
        Button button = screen.ask(() -> makeButton("click"));
        show(() -> {
            button.setTouchFocusable(true);
            button.setEditEventListener(new Component.EditEventListener() {
                @Override
                public boolean onPaste() {
                    return events.add("pasted");
                }
            });
            return button;
        });
        screen.ask(button::requestFocus);
    }

    /**
     * Presses Ctrl with this letter, then again as if it were held, and releases it. Each press brings a menu shortcut
     * along, which runs if no component uses the key.
     */
    private void holdWithCtrl(char letter) {
        Key key = Key.of(letter).withCtrl();
        screen.press(key, () -> events.add("first shortcut"));
        screen.press(key, () -> events.add("second shortcut"));
        screen.key(key, /*down=*/false);
    }

    @Test
    public void menuShortcutIsSkippedIfTheEditListenerUsesTheKey() {
        showButtonThatPastes();
        holdWithCtrl('v');
        assertEquals(List.of("pasted"), takeEvents());
    }

    @Test
    public void menuShortcutRunsOnceIfTheEditListenerLeavesTheKey() {
        showButtonThatPastes();
        // Edit listeners are called for Ctrl+C too, but only when the key is released. The first shortcut waits for
        // that.
        holdWithCtrl('c');
        assertEquals(List.of("first shortcut"), takeEvents());
    }

    @Test
    public void menuShortcutRunsAtEachPressOfAKeyThatIsNotForEditing() {
        showButtonThatPastes();
        holdWithCtrl('n');
        assertEquals(List.of("first shortcut", "second shortcut"), takeEvents());
    }
}
