package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;

import java.util.concurrent.atomic.AtomicReference;
import kivo.qor.components.Component;
import kivo.qor.components.ScaleInfo;
import kivo.qor.components.ScrollView;
import org.junit.Test;

public class HandTest {
    @Test
    public void theWheelScrollsAfterAKeyWithCtrl() {
        Hand hand = new Hand(100, 100, 1);
        AtomicReference<ScrollView> page = new AtomicReference<>();
        hand.screen.show(() -> {
            Component picture = new Component();
            picture.setMinHeight(1000);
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
