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
    /** Width and height of the components that the functions below make and draw. */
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
        component.arrange(0, 0, SIZE, SIZE);
        return component;
    }

    /** Draws the upper left SIZE x SIZE pixels of a component. */
    static Pixels draw(Component component) {
        Pixels pixels = new Pixels(SIZE, SIZE);
        component.drawInto(pixels.canvas);
        return pixels;
    }

    /** Draws an element as the background of a new component. */
    static Pixels draw(Element element) {
        return draw(componentWith(element));
    }

    /** Draws an element, and returns the colour in its middle. */
    static int centerColorOf(Element element) {
        return draw(element).at(SIZE / 2, SIZE / 2);
    }

    /** Returns a picture that has this colour everywhere. */
    static PixelMap pixelMap(int width, int height, int color) {
        PixelMap pixelMap = new PixelMap(width, height);
        int[] colors = new int[width * height];
        Arrays.fill(colors, color);
        pixelMap.setPixels(colors);
        return pixelMap;
    }
}
