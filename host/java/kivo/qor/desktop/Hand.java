package kivo.qor.desktop;

import kivo.qor.components.Component;
import kivo.qor.vsync.VsyncSchedulerNativeAdapter;

/**
 * Uses a screen that nobody sees, to try an application. It has a finger, keys and the clock: time
 * passes only when a method here lets it, so the same steps always lead to the same picture. Places are
 * pixels of the screen. For a second finger or a cancelled touch, use `screen.touch`.
 *
 * <pre>
 * Hand hand = new Hand(Screen.WIDTH, Screen.HEIGHT, 1);
 * hand.screen.show(Laps::new);
 * hand.rest();
 * hand.tap(540, 250);
 * hand.rest();
 * hand.screen.save(Path.of("laps.png"));
 * </pre>
 *
 * <p>Like the screen, it does not run on the UI thread, and reaches components by `screen.ask`.
 */
public class Hand {
    /** Between two frames, and two steps of a finger. */
    public static final int FRAME_MS = 16;

    private static final int STEPS_PER_MOVE = 12;
    /** The engine computes the speed of a finger from its last 20 positions. */
    private static final int STEPS_BEFORE_LIFT = 20;
    private static final int LONG_PRESS_MS = 600;
    /** A click waits 300 ms where a second one would make it a double click. */
    private static final int IDLE_MS = 350;
    private static final int IDLE_STEP_MS = 50;
    private static final int MAX_WAIT_MS = 20_000;
    private static final long START_TIME_NS = 1_000_000_000;

    public final Screen screen;

    // Only the UI thread uses the fields from here on.
    private static long pendingRequest;
    private long time = START_TIME_NS;

    private float x;
    private float y;

    /** With a screen of that many pixels, whose picture is `scale` times as large. */
    public Hand(int screenWidth, int screenHeight, float scale) {
        this(screenWithoutDisplay(screenWidth, screenHeight, scale));
        stall(0);  // from now on the clock is ours
    }

    /** For a subclass that reaches its screen, and lets the time pass, in a way of its own. */
    protected Hand(Screen screen) {
        this.screen = screen;
    }

    private static Screen screenWithoutDisplay(int screenWidth, int screenHeight, float scale) {
        VsyncSchedulerNativeAdapter.setDisplay(token -> pendingRequest = token);
        return new Screen(screenWidth, screenHeight, scale);
    }

    // Time. ---------------------------------------------------------------------------------------

    /** Lets the time pass, frame by frame. */
    public void tick(int milliseconds) {
        int[] remainingMs = {milliseconds};
        screen.repeat(() -> {
            int step = Math.min(remainingMs[0], FRAME_MS);
            frame(step);
            remainingMs[0] -= step;
            return remainingMs[0] > 0;
        });
    }

    /** Lets the time pass without a frame, as on a machine that is slow. */
    public void stall(int milliseconds) {
        screen.repeat(() -> {
            advanceClocks(milliseconds);
            return false;
        });
    }

    private void advanceClocks(int milliseconds) {
        time += milliseconds * 1_000_000L;
        nativeSetClocks(time);
    }

    /** On the UI thread: lets the time pass, then draws a frame. Returns false if the engine has asked for none. */
    public boolean frame(int milliseconds) {
        advanceClocks(milliseconds);
        long token = pendingRequest;
        pendingRequest = 0;
        if (token != 0) {
            VsyncSchedulerNativeAdapter.tick(token, time);
        }
        return token != 0;
    }

    /** Lets frames pass until nothing moves. False when something does for ever, as a cursor that blinks. */
    public boolean rest() {
        return rest(MAX_WAIT_MS);
    }

    /** Like `rest()`, but waits `longestMs` at most. */
    public boolean rest(int longestMs) {
        int[] idleMs = {0};
        int[] remainingMs = {longestMs};
        screen.repeat(() -> {
            int step = idleMs[0] == 0 ? FRAME_MS : IDLE_STEP_MS;
            idleMs[0] = frame(step) ? 0 : idleMs[0] + step;
            remainingMs[0] -= step;
            return idleMs[0] < IDLE_MS && remainingMs[0] > 0;
        });
        return idleMs[0] >= IDLE_MS;
    }

    // The finger. Each step takes a frame. --------------------------------------------------------

    public void press(float atX, float atY) {
        step(Screen.DOWN, atX, atY);
    }

    /** Moves the finger in a straight line. Call `press` first. */
    public void moveTo(float endX, float endY) {
        float startX = x;
        float startY = y;
        for (int i = 1; i <= STEPS_PER_MOVE; ++i) {
            float progress = (float) i / STEPS_PER_MOVE;
            step(Screen.MOVE, startX + (endX - startX) * progress, startY + (endY - startY) * progress);
        }
    }

    public void release() {
        step(Screen.UP, x, y);
    }

    public void tap(float atX, float atY) {
        press(atX, atY);
        release();
    }

    /** Taps the middle of the component, wherever it is now. */
    public void tap(Component component) {
        int[] place = screen.ask(() -> {
            int[] corner = component.getLocationOnScreen();
            return new int[] {corner[0], corner[1], component.getWidth(), component.getHeight()};
        });
        tap(place[0] + place[2] / 2f, place[1] + place[3] / 2f);
    }

    /** To carry something, use `press`, `tick(600)`, `moveTo` and `release`. */
    public void longPress(float atX, float atY) {
        press(atX, atY);
        tick(LONG_PRESS_MS);
        release();
    }

    /** The finger rests before it lifts, so nothing is flung. */
    public void drag(float fromX, float fromY, float toX, float toY) {
        press(fromX, fromY);
        moveTo(toX, toY);
        for (int i = 0; i < STEPS_BEFORE_LIFT; ++i) {
            step(Screen.MOVE, toX, toY);
        }
        release();
    }

    /** The finger lifts while it moves, so what it drags glides on. */
    public void fling(float fromX, float fromY, float toX, float toY) {
        press(fromX, fromY);
        moveTo(toX, toY);
        release();
    }

    private void step(int action, float atX, float atY) {
        x = atX;
        y = atY;
        touch(action, atX, atY);
        tick(FRAME_MS);
    }

    /** One of the screen's actions. */
    protected void touch(int action, float atX, float atY) {
        screen.touch(action, atX, atY);
    }

    // Keys and wheels. ----------------------------------------------------------------------------

    /** Presses the key and lets it go, and then its modifiers. Ctrl+C is `Key.of('c').withCtrl()`. */
    public void key(Key key) {
        press(key, true);
        tick(FRAME_MS);
        press(key, false);
        tick(FRAME_MS);
        if (key.hasModifiers()) {
            press(Key.MODIFIER, false);
        }
    }

    protected void press(Key key, boolean down) {
        screen.key(key, down);
    }

    public void type(String text) {
        text.chars().forEach(typed -> key(Key.of((char) typed)));
    }

    /**
     * Turns the wheel of a mouse at that point. Positive steps show what lies further right and down. What the
     * first step scrolls gets all that follow, until they pause for 600 ms.
     */
    public void wheel(float atX, float atY, int stepsRight, int stepsDown) {
        screen.wheel(atX, atY, stepsRight, stepsDown);
        tick(FRAME_MS);
    }

    public void turnCrown(float amount) {
        screen.turnCrown(amount);
        tick(FRAME_MS);
    }

    /** The engine's clocks stand at this time from now on, that of the day too. */
    private static native void nativeSetClocks(long nanoseconds);
}
