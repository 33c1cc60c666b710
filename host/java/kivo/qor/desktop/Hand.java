package kivo.qor.desktop;

import kivo.qor.components.Component;
import kivo.qor.vsync.VsyncSchedulerNativeAdapter;

/**
 * Tests an application without a window. It has a finger, a keyboard and the clock. Time passes only while one of
 * its methods runs, so the same steps always lead to the same picture. Places are pixels of the screen.
 *
 * <pre>
 * Hand hand = new Hand(Screen.WIDTH, Screen.HEIGHT, 1);
 * hand.screen.show(Laps::new);
 * hand.rest();
 * hand.tap(540, 250);
 * hand.rest();
 * hand.screen.save(Path.of("laps.png"));
 * System.exit(0);
 * </pre>
 *
 * <p>Animations, delays of `postTask`, `Clock`, `TickTimer` and new pickers follow the hand's clock, which begins in
 * 1970. That is too early for a new `DatePicker`, which shows 5 November 2007: call `updateDate`.
 * `System.currentTimeMillis()` does not follow the hand's clock: for a time that does, call
 * `new TickTimer().getBase()` on the UI thread. Other threads live in real time too, see `rest`.
 *
 * <p>Do not use the hand on the UI thread. To read or change a component, call
 * {@code hand.screen.ask(() -> label.getText())}. For a second finger or a cancelled touch, call `hand.screen.touch`.
 * There can be only one hand or screen in a process.
 */
public class Hand {
    /** The time between two frames, and between two steps of the finger, in milliseconds. */
    public static final int FRAME_MS = 16;
    /** A touch that lasts this long is a long press, in milliseconds. */
    public static final int LONG_PRESS_MS = 600;

    private static final int STEPS_PER_MOVE = 12;
    /** The engine computes the speed of a finger from its last 20 positions. */
    private static final int STEPS_BEFORE_LIFT = 20;
    /**
     * How long nothing has to move until the screen is at rest. This is longer than the 300 ms for which a click can
     * wait, in case a second one makes it a double click.
     */
    private static final int IDLE_MS = 350;
    /** The time between two frames while nothing moves. */
    private static final int IDLE_FRAME_MS = 50;
    private static final int MAX_WAIT_MS = 20_000;
    /** After this time without a move, a real screen reports a resting finger again and again. */
    private static final int HOLD_DELAY_MS = 50;
    private static final long START_TIME_NS = 1_000_000_000;  // since 1970

    /** The screen that the hand uses. */
    public final Screen screen;

    /**
     * The token of the frame that the engine has asked for, or 0. Only for the UI thread. Static, because the screen
     * of a hand is made before the hand.
     */
    private static long requestedFrame;
    /** The hand's clock, in nanoseconds since 1970. Only for the UI thread. */
    private long time = START_TIME_NS;
    /** The fingers that rest after a move, and for how long they have. Null for none. Only for the UI thread. */
    private float[] restingFingers;
    private int restingMs;

    // Where the finger is, or was lifted.
    private float x;
    private float y;

    /** Makes a screen of this size in pixels. Pictures of it are `scale` times as large: 0.5 halves their lengths. */
    public Hand(int screenWidth, int screenHeight, float scale) {
        this(createScreen(screenWidth, screenHeight, scale));
        stall(0);  // stops the clocks: from now on, time passes only in the methods of this class
    }

    /** Uses a screen that there is already. For a subclass that lets the time pass in its own way. */
    protected Hand(Screen screen) {
        this.screen = screen;
    }

    /** Makes a screen that draws a frame only when `frame` is called. */
    private static Screen createScreen(int screenWidth, int screenHeight, float scale) {
        VsyncSchedulerNativeAdapter.setDisplay(token -> requestedFrame = token);
        return new Screen(screenWidth, screenHeight, scale);
    }

    // Time. ---------------------------------------------------------------------------------------

    /**
     * Lets this much time pass, with a frame every 16 milliseconds. A finger that has moved and now rests is reported
     * again and again, as by a real screen.
     */
    public void tick(int milliseconds) {
        int[] remainingMs = {milliseconds};
        screen.repeat(() -> {
            int frameMs = Math.min(remainingMs[0], FRAME_MS);
            frame(frameMs);
            reportRestingFingers(frameMs);
            remainingMs[0] -= frameMs;
            return remainingMs[0] > 0;
        });
    }

    /**
     * Reports the fingers again if they have moved and now rest, as a real screen and `ScreenWindow` do. Without it, a
     * text cursor would follow its handle for only a second. `milliseconds` is the time since the last call.
     */
    private void reportRestingFingers(int milliseconds) {
        float[] fingers = screen.movedFingers;
        restingMs = fingers == restingFingers ? restingMs + milliseconds : 0;
        if (fingers != null && restingMs >= HOLD_DELAY_MS) {
            screen.touch(Screen.MOVE, /*index=*/0, fingers);
        }
        restingFingers = screen.movedFingers;  // what has been reported again still rests
    }

    /** Lets this much time pass without a frame, like a slow machine. */
    public void stall(int milliseconds) {
        screen.repeat(() -> {
            advanceClocks(milliseconds);
            return false;  // ends `repeat`, which now also runs the tasks that have become due
        });
    }

    private void advanceClocks(int milliseconds) {
        time += milliseconds * 1_000_000L;
        nativeSetClocks(time);
    }

    /**
     * Lets this much time pass and then makes a frame. Returns false if the engine has asked for none. Unlike the
     * other methods, call this one on the UI thread.
     */
    public boolean frame(int milliseconds) {
        if (milliseconds == 0) {
            time++;  // each frame has to be later than the one before
        }
        advanceClocks(milliseconds);
        long token = requestedFrame;
        requestedFrame = 0;
        if (token != 0) {
            VsyncSchedulerNativeAdapter.tick(token, time);
        }
        return token != 0;
    }

    /**
     * Lets time pass until nothing moves any more. Returns false if something still moves after 20 seconds, for
     * example a blinking cursor or a `Clock`.
     *
     * <p>It does not wait for threads of your own: wait for these first, for example with `Thread.join`, and then call
     * `rest`. Nor does it wait for a picture that is decoded in the background, such as one of `Image.setResource`:
     * call `Thread.sleep` before `rest`. For a task of `postTask` with a delay, call `tick` with that delay first.
     *
     * <p>To pause in the middle of a drag, call `tick`. `rest` does not report the finger again, and without that a
     * text cursor follows its handle for only a second.
     */
    public boolean rest() {
        return rest(MAX_WAIT_MS);
    }

    /**
     * Like `rest()`, but lets at most `longestMs` milliseconds pass. With less than 350 it always returns false, as
     * it takes that long to tell that nothing moves.
     */
    public boolean rest(int longestMs) {
        int[] idleMs = {0};
        int[] remainingMs = {longestMs};
        screen.repeat(() -> {
            int frameMs = idleMs[0] == 0 ? FRAME_MS : IDLE_FRAME_MS;
            idleMs[0] = frame(frameMs) ? 0 : idleMs[0] + frameMs;
            remainingMs[0] -= frameMs;
            return idleMs[0] < IDLE_MS && remainingMs[0] > 0;
        });
        return idleMs[0] >= IDLE_MS;
    }

    // The finger. ---------------------------------------------------------------------------------

    // Each step of the finger takes a frame.

    /** Puts the finger down. */
    public void press(float atX, float atY) {
        step(Screen.DOWN, atX, atY);
    }

    /** Moves the finger to this place in a straight line, in 12 steps. Call `press` first. */
    public void moveTo(float endX, float endY) {
        float startX = x;
        float startY = y;
        for (int i = 1; i <= STEPS_PER_MOVE; ++i) {
            float progress = (float) i / STEPS_PER_MOVE;
            step(Screen.MOVE, startX + (endX - startX) * progress, startY + (endY - startY) * progress);
        }
    }

    /** Lifts the finger. */
    public void release() {
        step(Screen.UP, x, y);
    }

    /** Puts the finger down and lifts it again. */
    public void tap(float atX, float atY) {
        press(atX, atY);
        release();
    }

    /**
     * Taps the middle of the component, wherever that is now. Scroll it into view first. Call `rest` before if it may
     * still move, and after `screen.show`: before the first layout, a component has no place. If the component or a
     * parent is rotated or scaled, call `tap(x, y)` instead: this method can miss it.
     */
    public void tap(Component component) {
        int[] place = screen.ask(() -> {
            int[] corner = component.getLocationOnScreen();
            return new int[] {corner[0], corner[1], component.getWidth(), component.getHeight()};
        });
        tap(place[0] + place[2] / 2f, place[1] + place[3] / 2f);
    }

    /**
     * Leaves the finger on this place for 0.6 seconds. To drag something after a long press, call `press`,
     * `tick(Hand.LONG_PRESS_MS)`, `moveTo` and `release`.
     */
    public void longPress(float atX, float atY) {
        press(atX, atY);
        tick(LONG_PRESS_MS);
        release();
    }

    /** Moves the finger from one place to another, and lets it rest there before it is lifted: nothing is flung. */
    public void drag(float fromX, float fromY, float toX, float toY) {
        press(fromX, fromY);
        moveTo(toX, toY);
        for (int i = 0; i < STEPS_BEFORE_LIFT; ++i) {
            step(Screen.MOVE, toX, toY);
        }
        release();
    }

    /** Moves the finger from one place to another and lifts it while it moves: what it drags glides on. */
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

    /** Reports the finger to the screen. `action` is one of the screen's: DOWN, UP or MOVE. */
    protected void touch(int action, float atX, float atY) {
        screen.touch(action, atX, atY);
    }

    // Keys and wheels. ----------------------------------------------------------------------------

    /** Presses a key and releases it. Ctrl+C is `Key.of('c').withCtrl()`. */
    public void key(Key key) {
        press(key, /*down=*/true);
        tick(FRAME_MS);
        press(key, /*down=*/false);
        tick(FRAME_MS);
        if (key.hasModifiers()) {
            press(Key.MODIFIER, /*down=*/false);  // releases Ctrl, or the wheel would zoom
        }
    }

    /** Reports to the screen that a key is pressed, or released if `down` is false. */
    protected void press(Key key, boolean down) {
        screen.key(key, down);
    }

    /** Presses the key of each character. */
    public void type(String text) {
        text.chars().forEach(typed -> key(Key.of((char) typed)));
    }

    /**
     * Turns the mouse wheel at this place. Positive steps show what lies further right and down. The component that
     * the first step has scrolled gets all further ones, until there is none for 600 milliseconds.
     */
    public void wheel(float atX, float atY, int stepsRight, int stepsDown) {
        screen.wheel(atX, atY, stepsRight, stepsDown);
        tick(FRAME_MS);
    }

    /**
     * Turns the crown, which scrolls the component with the focus. -1 scrolls down as far as one step of the wheel.
     */
    public void turnCrown(float amount) {
        screen.turnCrown(amount);
        tick(FRAME_MS);
    }

    /** Stops all clocks of the engine at this time since 1970, also the one that tells the time of day. */
    private static native void nativeSetClocks(long nanoseconds);
}
