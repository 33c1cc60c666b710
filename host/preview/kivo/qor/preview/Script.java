package kivo.qor.preview;

import static kivo.qor.preview.Kit.dp;

import java.util.concurrent.TimeUnit;
import java.util.concurrent.locks.LockSupport;
import java.util.function.BooleanSupplier;
import java.util.function.Supplier;
import kivo.qor.components.Component;
import kivo.qor.desktop.Key;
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
abstract class Script {
    /** A pixel of the screen. */
    record Spot(int x, int y) {
        /** That many dp further. */
        Spot plus(float dx, float dy) {
            return new Spot(x + dp(dx), y + dp(dy));
        }
    }

    static final int FRAME_MS = 16;

    private static final int TOLERANCE = 6;
    private static final int DRAG_STEPS = 12;
    /** The engine takes the speed of a finger from that many of its last places, however old. */
    private static final int VELOCITY_SAMPLES = 20;
    private static final long PATIENCE_NS = TimeUnit.SECONDS.toNanos(20);

    protected final Screen screen;
    private Spot finger;

    Script(Screen screen) {
        this.screen = screen;
    }

    /** Lets the time pass, frame by frame. */
    abstract void tick(int milliseconds);

    /** Presses the key and lets it go. */
    abstract void key(Key key);

    /** ARGB, as it is now. */
    abstract int pixel(Spot spot);

    protected abstract void touch(int action, Spot spot);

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

    // Input. Each step takes a frame. -------------------------------------------------------------

    void press(Spot spot) {
        step(Screen.DOWN, spot);
    }

    /** In a straight line, with the finger down. */
    void moveTo(Spot end) {
        Spot start = finger;
        for (int i = 1; i <= DRAG_STEPS; ++i) {
            step(Screen.MOVE, new Spot(start.x + (end.x - start.x) * i / DRAG_STEPS,
                    start.y + (end.y - start.y) * i / DRAG_STEPS));
        }
    }

    void release() {
        step(Screen.UP, finger);
    }

    void tap(Spot spot) {
        press(spot);
        release();
    }

    void tap(Component component) {
        tap(center(component));
    }

    /** Comes to rest before it lets go. */
    void drag(Spot from, Spot to) {
        press(from);
        moveTo(to);
        for (int i = 0; i < VELOCITY_SAMPLES; ++i) {
            step(Screen.MOVE, to);
        }
        release();
    }

    /** Lets go on the move. */
    void fling(Spot from, Spot to) {
        press(from);
        moveTo(to);
        release();
    }

    void type(String text) {
        text.chars().forEach(typed -> key(Key.of((char) typed)));
    }

    private void step(int action, Spot spot) {
        finger = spot;
        touch(action, spot);
        tick(FRAME_MS);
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
            if (System.nanoTime() - start > PATIENCE_NS) {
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

    /** Of two colours, in the channel where it is largest. */
    static int difference(int first, int second) {
        int largest = 0;
        for (int shift = 0; shift < 32; shift += 8) {
            largest = Math.max(largest, Math.abs((first >> shift & 0xFF) - (second >> shift & 0xFF)));
        }
        return largest;
    }
}
