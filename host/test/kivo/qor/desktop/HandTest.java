package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotEquals;

import java.awt.image.BufferedImage;
import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.atomic.AtomicReference;
import kivo.qor.components.Component;
import kivo.qor.components.Component.InnerDragEventListener;
import kivo.qor.components.DatePicker;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.Picker;
import kivo.qor.components.ScaleInfo;
import kivo.qor.components.ScrollView;
import kivo.qor.components.TimePicker;
import org.junit.Test;

public class HandTest {
    private static final int WHEEL_HEIGHT = 100;

    private static final Hand hand = new Hand(300, 3 * WHEEL_HEIGHT, 1);

    @Test
    public void aValueThatIsTappedCountsOnceItIsAskedOrDisabled() {
        for (boolean disables : new boolean[] {false, true}) {
            Picker number = hand.screen.ask(Picker::new);
            DatePicker date = hand.screen.ask(DatePicker::new);
            TimePicker time = hand.screen.ask(TimePicker::new);
            List<Component> pickers = List.of(number, date, time);
            hand.screen.show(() -> {
                DirectionalLayout form = new DirectionalLayout();
                for (Component picker : pickers) {
                    picker.setSize(Component.MATCH_PARENT, WHEEL_HEIGHT);
                    form.addComponent(picker);
                }
                number.setValue(6);
                date.updateDate(2020, 6, 6);
                time.setTime(6, 6, 6);
                return form;
            });
            hand.rest();
            for (int i = 0; i < pickers.size(); ++i) {  // each on its middle wheel
                hand.tap(150, (i + 1) * WHEEL_HEIGHT - 5);
            }
            hand.tick(50);
            assertEquals("7, 6 July, 6:07", hand.screen.ask(() -> {
                pickers.forEach(picker -> picker.setEnabled(!disables));
                return (disables ? number.nativeGetValue(number.getHandle()) : number.getValue()) + ", "
                        + date.getDayOfMonth() + (date.getMonth() == 7 ? " July, " : " June, ")
                        + time.getHour() + ":0" + time.getMinute();
            }));
        }
    }

    @Test
    public void whatIsDisabledIsNotZoomedAndTakesNoDrop() {
        List<String> events = new ArrayList<>();
        Component card = hand.screen.ask(Component::new);
        Component zone = hand.screen.ask(Component::new);
        hand.screen.show(() -> {
            DirectionalLayout page = new DirectionalLayout();
            for (Component part : List.of(card, zone)) {
                part.setSize(Component.MATCH_PARENT, 100);
                page.addComponent(part);
            }
            card.setLongClickedListener(self -> card.startDragAndDrop(new Component()));
            zone.setDragAndDropListener((self, action, x, y) ->
                    action == InnerDragEventListener.DROPPED && events.add("drop"));
            zone.setScaledListener(new Component.ScaledListener() {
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
            return page;
        });
        hand.rest();
        for (boolean enabled : new boolean[] {false, true}) {
            hand.screen.ask(() -> {
                zone.setEnabled(enabled);
                assertEquals(enabled, zone.isEnabled());
                return null;
            });
            hand.press(150, 50);
            hand.tick(700);
            hand.moveTo(150, 150);
            hand.release();
            hand.screen.key(Key.of('p').withCtrl(), true);
            hand.wheel(150, 150, 0, 1);
            hand.rest();
            hand.screen.key(Key.of('p'), false);
            assertEquals(enabled ? List.of("drop", "start", "end") : List.of(), events);
        }
    }

    private static int colorAt(int x, int y) {
        hand.rest();
        BufferedImage picture = hand.screen.newPicture();
        hand.screen.finishDrawing();
        hand.screen.read(picture);
        return picture.getRGB(x, y);
    }

    @Test
    public void theFocusedEffectChangesWhileTheComponentHasTheFocus() {
        Component card = hand.screen.ask(Component::new);
        hand.screen.show(() -> {
            card.setFocusable(true);
            card.setSize(Component.MATCH_PARENT, 100);
            DirectionalLayout page = new DirectionalLayout();
            page.addComponent(card);
            return page;
        });
        int bare = colorAt(150, 1);
        hand.key(Key.TAB);
        int border = colorAt(150, 1);
        assertNotEquals(bare, border);
        for (boolean shown : new boolean[] {false, true}) {
            hand.screen.ask(() -> {
                card.setFocusedEffect(shown);
                return null;
            });
            assertEquals(shown ? border : bare, colorAt(150, 1));
        }
    }

    @Test
    public void theWheelScrollsAfterAKeyWithCtrl() {
        AtomicReference<ScrollView> page = new AtomicReference<>();
        hand.screen.show(() -> {
            Component picture = new Component();
            picture.setMinHeight(2000);
            page.set(new ScrollView());
            page.get().addComponent(picture);
            page.get().setScaledListener(new Component.ScaledListener() {
                @Override
                public void onScaleStart(Component self, ScaleInfo info) {}

                @Override
                public void onScaleUpdate(Component self, ScaleInfo info) {}

                @Override
                public void onScaleEnd(Component self, ScaleInfo info) {}
            });
            return page.get();
        });
        hand.rest();
        hand.key(Key.of('c').withCtrl());
        hand.wheel(50, 50, 0, 1);
        hand.rest();
        assertEquals(192, hand.screen.ask(() -> page.get().nativeGetScrollY(page.get().getHandle())), 1);
    }
}
