package kivo.qor.components.element;

import java.util.Arrays;
import kivo.media.image.PixelMap;
import kivo.qor.components.Component;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.TestEngine;
import org.junit.rules.TestRule;
import org.junit.runners.model.Statement;

/** Colours and helpers for the tests of elements. */
final class Elements {
    static final int RED = 0xFFFF0000;
    static final int GREEN = 0xFF00FF00;
    static final int BLUE = 0xFF0000FF;
    static final int SIZE = 20;

    /** Runs each test in one task of the UI thread, so that no element is destroyed during the test. */
    static final TestRule ON_UI_THREAD = (test, description) -> new Statement() {
        @Override
        public void evaluate() throws Exception {
            TestEngine.onUiThread(() -> {
                try {
                    test.evaluate();
                } catch (Throwable failure) {
                    throw new AssertionError(failure);
                }
            });
        }
    };

    private Elements() {}

    /** Returns a component of SIZE x SIZE pixels with this background. */
    static Component componentWith(Element background) {
        Component component = new Component();
        component.setBackground(background);
        component.nativeArrange(component.getHandle(), 0, 0, SIZE, SIZE);
        return component;
    }

    static Pixels draw(Component component) {
        Pixels pixels = new Pixels(SIZE, SIZE);
        component.nativeDraw(component.getHandle(), pixels.canvas());
        return pixels;
    }

    static Pixels draw(Element element) {
        return draw(componentWith(element));
    }

    static int centerColorOf(Element element) {
        return draw(element).at(SIZE / 2, SIZE / 2);
    }

    static PixelMap pixelMap(int width, int height, int color) {
        PixelMap pixelMap = new PixelMap(PixelMap.nativeCreate(width, height));
        int[] colors = new int[width * height];
        Arrays.fill(colors, color);
        PixelMap.nativeWritePixels(pixelMap.getHandle(), colors);
        return pixelMap;
    }
}
