package kivo.qor.preview;

import static kivo.qor.preview.Kit.vp;

import java.util.concurrent.TimeUnit;
import java.util.concurrent.locks.LockSupport;
import java.util.function.BooleanSupplier;
import java.util.function.Supplier;
import kivo.qor.components.Component;
import kivo.qor.desktop.Hand;
import kivo.qor.desktop.Screen;

/**
 * Uses a page and checks what it shows. A script does not run on the UI thread: it reads and changes components
 * through `ask`, `runOnUiThread` and `expect`. Each check waits up to 20 seconds of real time until it holds, because
 * some timers and the decoding of pictures do not follow the script's clock.
 *
 * <pre>
 * script.tap(button);
 * script.tick(300);
 * script.expectPixel("the lamp is on", script.pixelIn(lamp, 4, 4), AMBER);
 * </pre>
 */
abstract class Script extends Hand {
    /** A pixel of the screen. */
    record Spot(int x, int y) {
        /** Returns the pixel that lies this many vp further right and down. */
        Spot plus(float dx, float dy) {
            return new Spot(x + vp(dx), y + vp(dy));
        }
    }

    /** By how much each channel of a colour may differ. */
    private static final int TOLERANCE = 6;
    private static final long TIMEOUT_NS = TimeUnit.SECONDS.toNanos(20);

    /** Creates a script for the screen of a window, where time passes by itself. */
    Script(Screen screen) {
        super(screen);
    }

    /** Creates a script with a new screen that has no display. Its pictures are `scale` times as large. */
    Script(float scale) {
        super(Screen.WIDTH, Screen.HEIGHT, scale);
    }

    /** Returns the present colour of this pixel, as ARGB. */
    abstract int pixel(Spot spot);

    // Places. -------------------------------------------------------------------------------------

    /** Returns the pixel that lies this far from the upper left corner of the screen, in vp. */
    Spot pixelAt(float x, float y) {
        return new Spot(vp(x), vp(y));
    }

    /** Returns the pixel that lies this far from the present upper left corner of the component, in vp. */
    Spot pixelIn(Component component, float x, float y) {
        int[] corner = ask(component::getLocationOnScreen);
        return new Spot(corner[0], corner[1]).plus(x, y);
    }

    Spot center(Component component) {
        Spot corner = pixelIn(component, 0, 0);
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

    // Checks. -------------------------------------------------------------------------------------

    /** Runs `question` on the UI thread and returns its result. */
    <T> T ask(Supplier<T> question) {
        return screen.ask(question);
    }

    void runOnUiThread(Runnable task) {
        ask(() -> {
            task.run();
            return null;
        });
    }

    /** Checks that `fact` is true on the UI thread. `claim` completes the message "Expected that ...". */
    void expect(String claim, BooleanSupplier fact) {
        await(/*stepMs=*/0, () -> ask(fact::getAsBoolean), () -> claim);
    }

    /** Like `expect`, but lets frames pass until `fact` is true. */
    void tickUntil(String claim, BooleanSupplier fact) {
        await(FRAME_MS, () -> ask(fact::getAsBoolean), () -> claim);
    }

    void expectPixel(String claim, Spot spot, int color) {
        awaitPixel(/*stepMs=*/0, claim, spot, color);
    }

    /** Like `expectPixel`, but lets frames pass until the pixel has the colour. */
    void tickUntilPixel(String claim, Spot spot, int color) {
        awaitPixel(FRAME_MS, claim, spot, color);
    }

    /** Checks that the pixel does not have this colour. */
    void expectOtherPixel(String claim, Spot spot, int color) {
        await(/*stepMs=*/0, () -> !isNear(pixel(spot), color),
                () -> String.format("%s: %08X at %s", claim, color, spot));
    }

    /** Waits until the pixel has the colour. Lets `stepMs` of the script's time pass before each further look. */
    private void awaitPixel(int stepMs, String claim, Spot spot, int color) {
        await(stepMs, () -> isNear(pixel(spot), color),
                () -> String.format("%s: %08X at %s, not %08X", claim, pixel(spot), spot, color));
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

    /** Waits 2 ms of real time for other threads: timers, decoding, the X server. */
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
