package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;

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

    private List<String> getEvents() {
        return screen.ask(() -> List.copyOf(events));
    }

    @Test
    public void touchListenerGetsTheFingersAndTheirPlaces() {
        List<List<Finger>> fingersOfEvents = new ArrayList<>();
        show(() -> {
            Button area = new Button();
            area.setTouchListener((self, event, clipX, clipY, action, mask) -> {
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
        assertEquals(List.of("1 by 0", "4 by 1", "6 by none"), getEvents());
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

        assertEquals(List.of("1", "2"), getEvents());
    }

    @Test
    public void clickGoesToTheParentOnceTheListenerIsRemoved() {
        Component button = screen.ask(Component::new);
        show(() -> {
            DirectionalLayout pad = new DirectionalLayout();
            pad.setClickedListener(self -> events.add("pad"));
            button.setSize(SIZE, SIZE);
            pad.addComponent(button);
            return pad;
        });
        // The button's listener changes during each of these presses:
        //   1. from none to "first": the pad is clicked, because the button had no listener when the press began
        //   2. from "first" to "second": "second" is called
        //   3. from "second" to none: nothing is called
        for (String name : new String[] {"first", "second", null}) {
            screen.touch(Screen.DOWN, 50, 20);
            screen.ask(() -> {
                button.setClickedListener(null);
                if (name != null) {
                    button.setClickedListener(self -> events.add(name));
                }
                return null;
            });
            screen.touch(Screen.UP, 50, 20);
        }
        // Without a listener all the time, the pad is clicked again.
        screen.touch(Screen.DOWN, 50, 20);
        screen.touch(Screen.UP, 50, 20);
        assertEquals(List.of("pad", "second", "pad"), getEvents());
    }

    @Test
    public void wheelWithCtrlZoomsByFivePercentPerStep() {
        ScrollView page = screen.ask(ScrollView::new);
        List<Double> scales = new ArrayList<>();
        show(() -> {
            Component picture = new Component();
            picture.setMinHeight(10 * SIZE);
            page.addComponent(picture);
            return page;
        });

        screen.key(Key.MODIFIER.withCtrl(), /*down=*/true);
        screen.wheel(50, 50, /*stepsRight=*/0, /*stepsDown=*/1);  // scrolls: nothing has a ScaledListener yet
        int scrolled = screen.ask(() -> page.getScrollY());
        // A step scrolls by 64 vp, and each screen has 3 pixels per vp.
        assertEquals(64 * 3, scrolled, /*delta=*/1);

        screen.ask(() -> {
            page.setScaledListener(new Component.ScaledListener() {
                @Override
                public void onScaleStart(Component self, ScaleInfo info) {}

                @Override
                public void onScaleUpdate(Component self, ScaleInfo info) {
                    scales.add(info.scale());
                }

                @Override
                public void onScaleEnd(Component self, ScaleInfo info) {}
            });
            return null;
        });
        screen.wheel(50, 50, /*stepsRight=*/0, /*stepsDown=*/-1);
        screen.wheel(50, 50, /*stepsRight=*/0, /*stepsDown=*/40);
        screen.key(Key.MODIFIER, /*down=*/false);
        screen.wheel(50, 50, /*stepsRight=*/0, /*stepsDown=*/1);

        assertEquals("a step after Ctrl scrolls as ever", 2 * scrolled,
                screen.ask(() -> page.getScrollY()), /*delta=*/1);
        assertEquals(1.05, scales.get(0), 0.001);
        // One step in and 40 out.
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
            assertEquals(true, screen.ask(() -> {
                item.requestFocus();
                item.setEnabled(enabled);
                return item.isFocused();
            }));
            screen.key(Key.BACKSPACE, /*down=*/true);
            screen.turnCrown(1);
            screen.key(Key.BACKSPACE, /*down=*/false);
            // These come from the first round. The disabled component adds nothing in the second.
            assertEquals(List.of("key", "delete", "turn", "key"), getEvents());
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
        assertEquals(List.of("down", "down held", "up held", "down", "up held"), getEvents());
    }

    @Test
    public void menuShortcutRunsUnlessTheEditListenerUsesIt() {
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
        // Each key is pressed twice with a menu shortcut, and then released. The edit listener gets Ctrl+V and Ctrl+C
        // only when the key is released. So their shortcuts wait for that, and run once at most. The shortcut of
        // Ctrl+N runs at every press.
        for (char letter : "vcn".toCharArray()) {
            Key key = Key.of(letter).withCtrl();
            screen.press(key, () -> events.add("menu " + letter));
            screen.press(key, () -> events.add("held " + letter));
            screen.key(key, /*down=*/false);
        }
        assertEquals(List.of("pasted", "menu c", "menu n", "held n"), getEvents());
    }
}
