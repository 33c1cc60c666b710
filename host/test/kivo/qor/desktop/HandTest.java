package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotEquals;

import java.awt.image.BufferedImage;
import java.util.ArrayList;
import java.util.List;
import java.util.function.Consumer;
import kivo.qor.components.Component;
import kivo.qor.components.Component.InnerDragEventListener;
import kivo.qor.components.Component.ScaledListener;
import kivo.qor.components.DatePicker;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.PageSlider;
import kivo.qor.components.PageSliderProvider;
import kivo.qor.components.Picker;
import kivo.qor.components.ScaleInfo;
import kivo.qor.components.ScrollView;
import kivo.qor.components.StackLayout;
import kivo.qor.components.TextField;
import kivo.qor.components.TimePicker;
import kivo.qor.components.element.ShapeElement;
import org.junit.Test;

/**
 * Tests what components do with the input of a Hand: a finger, keys, the wheel and a clock of its own. The screen has
 * 300 x 300 pixels.
 */
public class HandTest {
    private static final int PICKER_HEIGHT = 100;
    private static final int RED = 0xFFFF0000;
    private static final int BLUE = 0xFF0000FF;
    private static final int TEAL = 0xFF008080;

    private static final Hand hand = new Hand(300, 3 * PICKER_HEIGHT, /*scale=*/1);

    /** Runs a task on the UI thread and waits for it. */
    private static void onUiThread(Runnable task) {
        hand.screen.ask(() -> {
            task.run();
            return null;
        });
    }

    private record Pickers(Picker number, DatePicker date, TimePicker time) {
        /** Returns what the date and the time pickers have, such as "6 July, 6:07". */
        String dateAndTime() {
            return date.getDayOfMonth() + (date.getMonth() == 7 ? " July, " : " June, ")
                    + time.getHour() + ":0" + time.getMinute();
        }
    }

    /** Shows 6, 6 June and 6:06, and taps the next value on the middle wheel of each picker. */
    private static Pickers tapNextValues() {
        Pickers pickers = hand.screen.ask(() -> new Pickers(new Picker(), new DatePicker(), new TimePicker()));
        hand.screen.show(() -> {
            DirectionalLayout form = new DirectionalLayout();
            for (Component picker : List.of(pickers.number, pickers.date, pickers.time)) {
                picker.setSize(Component.MATCH_PARENT, PICKER_HEIGHT);
                form.addComponent(picker);
            }
            pickers.number.setValue(6);
            pickers.date.updateDate(2020, 6, 6);
            pickers.time.setTime(6, 6, 6);
            return form;
        });
        hand.rest();
        for (int bottom = PICKER_HEIGHT; bottom <= 3 * PICKER_HEIGHT; bottom += PICKER_HEIGHT) {
            hand.tap(150, bottom - 5);
        }
        hand.tick(50);  // the wheels begin to turn
        return pickers;
    }

    @Test
    public void tappedValueIsTakenWhenThePickerIsRead() {
        Pickers pickers = tapNextValues();
        assertEquals("7, 6 July, 6:07",
                hand.screen.ask(() -> pickers.number.getValue() + ", " + pickers.dateAndTime()));
    }

    @Test
    public void tappedValueIsTakenWhenThePickerIsDisabled() {
        Pickers pickers = tapNextValues();
        onUiThread(() -> {
            int[] value = {0};  // `getValue` would take the tapped value itself
            pickers.number.setValueChangedListener((picker, from, to) -> value[0] = to);
            List.of(pickers.number, pickers.date, pickers.time).forEach(picker -> picker.setEnabled(false));
            assertEquals(7, value[0]);
            assertEquals("6 July, 6:07", pickers.dateAndTime());
        });
    }

    /** Returns the colour that the screen shows there. */
    private static int colorAt(int x, int y) {
        BufferedImage picture = hand.screen.newPicture();
        hand.screen.finishDrawing();
        hand.screen.read(picture);
        return picture.getRGB(x, y);
    }

    /** Shows a page with a vertical scroll bar, and content that is teal and twice as high as the screen. */
    private static ScrollView showTealPage() {
        ScrollView page = hand.screen.ask(ScrollView::new);
        hand.screen.show(() -> {
            Component content = new Component();
            content.setMinHeight(600);
            content.setBackground(new ShapeElement(TEAL));
            page.addComponent(content, new StackLayout.LayoutConfig(Component.MATCH_PARENT, 600));
            page.setAxisYScrollBarEnabled(true);
            return page;
        });
        hand.rest();
        return page;
    }

    @Test
    public void scrollBarThatDoesNotFadeAlwaysShows() {
        ScrollView page = showTealPage();
        assertEquals("at first, it shows only during a scroll", TEAL, colorAt(295, 1));

        onUiThread(() -> page.setScrollbarFadingEnabled(false));
        hand.rest();
        assertNotEquals("the thumb stands out", colorAt(295, 1), colorAt(295, 299));
        assertEquals("it is 10 pixels wide", TEAL, colorAt(289, 1));
    }

    /**
     * Shows a teal page with a scroll bar that does not fade. When the bar is visible, changes it: it becomes blue with
     * a red thumb, is 20 pixels wide, and stands beside the content.
     */
    private static ScrollView showPageWithBlueBar() {
        ScrollView page = showTealPage();
        onUiThread(() -> page.setScrollbarFadingEnabled(false));
        hand.rest();
        onUiThread(() -> {
            page.setScrollbarOverlapEnabled(false);
            page.setScrollbarThickness(20);
            page.setScrollbarColor(RED);
            page.setScrollbarBackgroundColor(BLUE);
            page.setScrollbarRadius(10);
        });
        hand.rest();
        return page;
    }

    @Test
    public void scrollBarWithoutOverlapStandsBesideTheContent() {
        ScrollView page = showPageWithBlueBar();
        assertEquals(300 - 20, (int) hand.screen.ask(() -> page.getComponentAt(0).getWidth()));
        // The content, the bar beside the round corner of its thumb, the thumb, the bar below it.
        assertEquals(List.of(TEAL, BLUE, RED, BLUE),
                List.of(colorAt(278, 1), colorAt(281, 1), colorAt(290, 20), colorAt(290, 200)));
    }

    @Test
    public void scrollBarCanBeAnArc() {
        ScrollView page = showPageWithBlueBar();
        onUiThread(() -> {
            page.setScrollbarOverlapEnabled(true);
            page.setScrollbarArc(-60, 120);
        });
        hand.rest();
        // The bar is an arc around the middle of the right edge. Its thumb reaches the lower half only after a scroll.
        assertEquals(List.of(TEAL, BLUE), List.of(colorAt(290, 20), colorAt(290, 160)));

        onUiThread(() -> page.scrollTo(0, 300));
        hand.rest();
        assertEquals(RED, colorAt(290, 160));
    }

    @Test
    public void scrollBarFadesOutAfterItsDelay() {
        ScrollView page = showTealPage();
        onUiThread(() -> {
            page.setScrollbarColor(RED);
            page.setScrollbarFadingDelay(2000);
            page.setScrollbarFadingDuration(1000);
        });
        hand.rest();

        hand.drag(100, 280, 100, 20);  // shows the bar
        hand.tick(1000);  // the delay of 2000 ms is not over
        assertEquals(RED, colorAt(295, 200));

        hand.tick(1500);  // 2500 ms: the bar fades from 2000 to 3000
        int fading = colorAt(295, 200);
        assertNotEquals(RED, fading);
        assertNotEquals(TEAL, fading);

        hand.tick(1000);  // 3500 ms
        assertEquals("the content without the bar", TEAL, colorAt(295, 200));
    }

    @Test
    public void drawnElementHasTheSizeOfItsBounds() {
        hand.screen.show(() -> {
            ShapeElement box = new ShapeElement(RED);
            box.setBounds(7, 7, 27, 17);
            Component page = new Component();
            page.setDrawTask((self, canvas) -> {
                canvas.translate(100, 50);
                canvas.drawElement(box);
            });
            return page;
        });
        hand.rest();
        // The box is 20 x 10 pixels large. The position of its bounds, (7, 7), has no effect.
        assertEquals(List.of(RED, RED), List.of(colorAt(101, 51), colorAt(118, 58)));
        assertNotEquals(RED, colorAt(122, 51));
        assertNotEquals(RED, colorAt(101, 62));
    }

    /** Shows an area that adds the action of each touch to `actions`. */
    private static void showAreaThatRecords(List<Integer> actions) {
        hand.screen.show(() -> {
            Component area = new Component();
            area.setTouchListener((self, event, left, top, action, fingers) -> actions.add(action));
            return area;
        });
        hand.rest();
    }

    @Test
    public void restingFingerIsReportedAgainAfterAMove() {
        List<Integer> actions = new ArrayList<>();
        showAreaThatRecords(actions);
        hand.press(10, 10);
        hand.tick(1000);
        assertEquals(List.of(Screen.DOWN), actions);
        hand.moveTo(20, 10);
        int reported = actions.size();
        hand.tick(1000);
        assertNotEquals(reported, actions.size());
        hand.release();
    }

    @Test
    public void movesFromOneArrayAreReportedOnce() {
        List<Integer> actions = new ArrayList<>();
        showAreaThatRecords(actions);
        float[] finger = {10, 10, /*id=*/0};
        hand.screen.touch(Screen.DOWN, /*index=*/0, finger);
        int moves = 10;
        for (int i = 0; i < moves; ++i) {
            ++finger[0];
            hand.screen.touch(Screen.MOVE, /*index=*/0, finger);
            hand.tick(Hand.FRAME_MS);
        }
        assertEquals(1 + moves, actions.size());
        hand.release();
    }

    @Test
    public void fingerTurnsPagesOnlyIfSlidingIsEnabled() {
        PageSlider slider = hand.screen.ask(PageSlider::new);
        hand.screen.show(() -> {
            slider.setProvider(new PageSliderProvider() {
                @Override
                public int getCount() {
                    return 3;
                }

                @Override
                public Component createPage(int position) {
                    return new Component();
                }
            });
            slider.setOrientation(PageSlider.VERTICAL);
            return slider;
        });
        for (boolean enabled : new boolean[] {false, true}) {
            onUiThread(() -> slider.setSlidingEnabled(enabled));
            hand.rest();
            hand.drag(100, 280, 100, 20);  // upwards, to the next page
            hand.rest();
            assertEquals(enabled ? 1 : 0, (int) hand.screen.ask(slider::getCurrentPage));
        }
    }

    @Test
    public void disabledComponentIgnoresDrops() {
        List<String> events = new ArrayList<>();
        Component zone = hand.screen.ask(Component::new);
        hand.screen.show(() -> {
            DirectionalLayout page = new DirectionalLayout();
            Component card = new Component();
            for (Component part : List.of(card, zone)) {
                part.setSize(Component.MATCH_PARENT, 100);
                page.addComponent(part);
            }
            card.setLongClickedListener(self -> self.startDragAndDrop(new Component()));
            zone.setDragAndDropListener((self, action, x, y) ->
                    action == InnerDragEventListener.DROPPED && events.add("drop"));
            return page;
        });
        hand.rest();
        for (boolean enabled : new boolean[] {false, true}) {
            onUiThread(() -> {
                zone.setEnabled(enabled);
                assertEquals(enabled, zone.isEnabled());
            });
            // A long press on the card picks it up, and the finger drops it on the zone.
            hand.press(150, 50);
            hand.tick(700);  // longer than a long press takes
            hand.moveTo(150, 150);
            hand.release();
            hand.rest();

            assertEquals(enabled ? List.of("drop") : List.of(), events);
        }
    }

    /** Returns a listener that passes on the component when a zoom starts, and then the data of each update. */
    private static ScaledListener zoomListener(Consumer<Component> onStart, Consumer<ScaleInfo> onUpdate) {
        return new ScaledListener() {
            @Override
            public void onScaleStart(Component self, ScaleInfo info) {
                onStart.accept(self);
            }

            @Override
            public void onScaleUpdate(Component self, ScaleInfo info) {
                onUpdate.accept(info);
            }

            @Override
            public void onScaleEnd(Component self, ScaleInfo info) {}
        };
    }

    /** Turns the wheel down while Ctrl is pressed. */
    private static void zoomOut(int steps) {
        hand.rest();
        hand.screen.key(Key.MODIFIER.withCtrl(), /*down=*/true);
        hand.wheel(50, 50, /*stepsRight=*/0, steps);
        hand.rest();
        hand.screen.key(Key.MODIFIER, /*down=*/false);
    }

    @Test
    public void disabledComponentIgnoresZooms() {
        List<String> events = new ArrayList<>();
        Component picture = hand.screen.ask(Component::new);
        hand.screen.show(() -> {
            picture.setScaledListener(new ScaledListener() {
                @Override
                public void onScaleStart(Component self, ScaleInfo info) {
                    events.add("start");
                }

                @Override
                public void onScaleUpdate(Component self, ScaleInfo info) {}

                @Override
                public void onScaleEnd(Component self, ScaleInfo info) {
                    events.add("end");
                }
            });
            return picture;
        });
        for (boolean enabled : new boolean[] {false, true}) {
            onUiThread(() -> picture.setEnabled(enabled));
            zoomOut(1);
            assertEquals(enabled ? List.of("start", "end") : List.of(), events);
        }
    }

    @Test
    public void zoomListenerRemovingItselfDoesNotScrollThePage() {
        List<String> events = new ArrayList<>();
        ScrollView page = hand.screen.ask(ScrollView::new);
        hand.screen.show(() -> {
            Component picture = new Component();
            picture.setWidth(Component.MATCH_PARENT);
            picture.setMinHeight(2000);
            picture.setScaledListener(zoomListener(self -> {
                events.add("start");
                self.setScaledListener(null);
            }, info -> events.add("update")));
            page.addComponent(picture);
            return page;
        });
        zoomOut(1);
        assertEquals(List.of("start"), events);
        assertEquals(0, (int) hand.screen.ask(page::getScrollY));
    }

    @Test
    public void sensitiveComponentZoomsFurtherButNotBelowZero() {
        List<Double> scales = new ArrayList<>();
        hand.screen.show(() -> {
            Component picture = new Component();
            picture.setRotationSensitivity(6);
            picture.setScaledListener(zoomListener(self -> {}, info -> scales.add(info.scale())));
            return picture;
        });
        zoomOut(8);
        assertEquals(1, scales.size());
        // Each of the 8 steps divides the scale by 1.05, and with this sensitivity does so 6 times.
        // Taking away 5 percent of the original size each time would lead below zero.
        assertEquals(Math.pow(1.05, -6 * 8), scales.get(0), 0.001);
    }

    @Test
    public void focusedEffectCanBeSetWhileFocused() {
        Component card = hand.screen.ask(Component::new);
        hand.screen.show(() -> {
            card.setFocusable(true);
            card.setSize(Component.MATCH_PARENT, 100);
            DirectionalLayout page = new DirectionalLayout();
            page.addComponent(card);
            return page;
        });
        hand.rest();
        int withoutBorder = colorAt(150, 1);
        hand.key(Key.TAB);  // gives the card the focus
        hand.rest();
        int withBorder = colorAt(150, 1);
        assertNotEquals(withoutBorder, withBorder);

        for (boolean shown : new boolean[] {false, true}) {
            onUiThread(() -> card.setFocusedEffect(shown));
            hand.rest();
            assertEquals(shown ? withBorder : withoutBorder, colorAt(150, 1));
        }
    }

    @Test
    public void keysWithoutCodeAreDifferentKeys() {
        Key first = Key.of('\u00F6');
        Key second = Key.of('\u00E4');
        assertEquals(first.code(), second.code());
        TextField[] fields = new TextField[2];
        hand.screen.show(() -> {
            DirectionalLayout form = new DirectionalLayout();
            for (int i = 0; i < fields.length; ++i) {
                fields[i] = new TextField();
                fields[i].setSize(300, 100);
                form.addComponent(fields[i]);
            }
            // A letter in the first field moves the focus to the second, as in a form with a field for each digit of a
            // PIN.
            fields[0].addTextObserver((text, start, before, count) -> fields[1].requestFocus());
            return form;
        });
        hand.rest();
        hand.tap(150, 50);
        hand.rest();

        // The second key goes down before the first is released. If both counted as the same key, this would look like
        // a single key that is held, and such a key types nothing after the focus has moved.
        hand.screen.key(first, /*down=*/true);
        hand.screen.key(second, /*down=*/true);
        hand.screen.key(first, /*down=*/false);
        hand.screen.key(second, /*down=*/false);
        assertEquals("\u00F6 \u00E4", hand.screen.ask(() -> fields[0].getText() + " " + fields[1].getText()));
    }

    @Test
    public void wheelScrollsAgainAfterAShortcutWithCtrl() {
        ScrollView page = hand.screen.ask(ScrollView::new);
        hand.screen.show(() -> {
            Component picture = new Component();
            picture.setMinHeight(2000);
            page.addComponent(picture);
            page.setScaledListener(zoomListener(self -> {}, info -> {}));
            return page;
        });
        hand.rest();
        // With Ctrl, the wheel would zoom the page. After the shortcut, Ctrl is up again.
        hand.key(Key.of('c').withCtrl());
        hand.wheel(50, 50, /*stepsRight=*/0, /*stepsDown=*/1);
        hand.rest();
        // One step of the wheel scrolls 192 pixels.
        assertEquals(192, hand.screen.ask(() -> page.getScrollY()), 1);
    }
}
