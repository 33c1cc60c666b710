package kivo.qor.preview;

import static kivo.qor.preview.Kit.dp;

import java.util.concurrent.TimeUnit;
import java.util.concurrent.locks.LockSupport;
import java.util.function.BooleanSupplier;
import java.util.function.Supplier;
import kivo.qor.components.Component;
import kivo.qor.desktop.Hand;
import kivo.qor.desktop.Screen;

/**
 * A finger, a keyboard and an eye on a page. It does not run on the UI thread: it reaches components
 * through `ask` and `expect`.
 *
 * <pre>
 * script.tap(button);
 * script.tick(300);
 * script.expectPixel("the lamp is on", script.in(lamp, 4, 4), AMBER);
 * </pre>
 */
abstract class Script extends Hand {
    /** A pixel of the screen. */
    record Spot(int x, int y) {
        /** That many dp further. */
        Spot plus(float dx, float dy) {
            return new Spot(x + dp(dx), y + dp(dy));
        }
    }

    private static final int TOLERANCE = 6;
    private static final long TIMEOUT_NS = TimeUnit.SECONDS.toNanos(20);

    /** In a window, where time passes by itself. */
    Script(Screen screen) {
        super(screen);
    }

    /** Without a display. */
    Script(float scale) {
        super(Screen.WIDTH, Screen.HEIGHT, scale);
    }

    /** ARGB, as it is now. */
    abstract int pixel(Spot spot);

    // Places. -------------------------------------------------------------------------------------

    /** In dp from the screen's corner. */
    Spot at(float x, float y) {
        return new Spot(dp(x), dp(y));
    }

    /** In dp from the corner of the component, where it is now. */
    Spot in(Component component, float x, float y) {
        int[] corner = ask(component::getLocationOnScreen);
        return new Spot(corner[0], corner[1]).plus(x, y);
    }

    Spot center(Component component) {
        Spot corner = in(component, 0, 0);
        return ask(() -> new Spot(
                corner.x + component.getWidth() / 2, corner.y + component.getHeight() / 2));
    }

    // Input. --------------------------------------------------------------------------------------

    void press(Spot spot) {
        press(spot.x, spot.y);
    }

    void moveTo(Spot end) {
        moveTo(end.x, end.y);
    }

    void tap(Spot spot) {
        tap(spot.x, spot.y);
    }

    void drag(Spot from, Spot to) {
        drag(from.x, from.y, to.x, to.y);
    }

    void fling(Spot from, Spot to) {
        fling(from.x, from.y, to.x, to.y);
    }

    // What is to be seen. -------------------------------------------------------------------------

    /** The UI thread's answer. */
    <T> T ask(Supplier<T> question) {
        return screen.ask(question);
    }

    /** The fact is asked on the UI thread. */
    void expect(String what, BooleanSupplier fact) {
        await(0, () -> ask(fact::getAsBoolean), () -> what);
    }

    /** Lets frames pass until the fact holds. */
    void tickUntil(String what, BooleanSupplier fact) {
        await(FRAME_MS, () -> ask(fact::getAsBoolean), () -> what);
    }

    void expectPixel(String what, Spot spot, int color) {
        awaitPixel(0, what, spot, color);
    }

    /** Lets frames pass until the pixel has the colour. */
    void tickUntilPixel(String what, Spot spot, int color) {
        awaitPixel(FRAME_MS, what, spot, color);
    }

    /** That the pixel has any colour but this one. */
    void expectOtherPixel(String what, Spot spot, int color) {
        await(0, () -> !isNear(pixel(spot), color),
                () -> String.format("%s: %08X at %s", what, color, spot));
    }

    void awaitPixel(int stepMs, String what, Spot spot, int color) {
        await(stepMs, () -> isNear(pixel(spot), color),
                () -> String.format("%s: %08X at %s, not %08X", what, pixel(spot), spot, color));
    }

    private void await(int stepMs, BooleanSupplier holds, Supplier<String> failure) {
        long start = System.nanoTime();
        while (!holds.getAsBoolean()) {
            if (System.nanoTime() - start > TIMEOUT_NS) {
                throw new AssertionError("Expected that " + failure.get());
            }
            pause();
            tick(stepMs);
        }
    }

    /** Gives other threads their turn: timers, decoding, the X server. */
    void pause() {
        LockSupport.parkNanos(2_000_000);
    }

    private static boolean isNear(int first, int second) {
        return difference(first, second) <= TOLERANCE;
    }

    /** Returns by how much two colours differ, in the channel where that is most. */
    static int difference(int first, int second) {
        int largest = 0;
        for (int shift = 0; shift < 32; shift += 8) {
            largest = Math.max(largest, Math.abs((first >> shift & 0xFF) - (second >> shift & 0xFF)));
        }
        return largest;
    }
}
