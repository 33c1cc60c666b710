package kivo.qor.search;

import java.util.Random;
import kivo.qor.desktop.Hand;

/** Lets time pass while a case is played, frame by frame. A slow machine loses many frames, in an irregular way. */
final class Machine {
    private static final int MAX_LOST_FRAMES = 20;
    /**
     * How long a fling lasts. `Hand.rest` loses no frames, so a slow machine first lets this time
     * pass with `tick`.
     */
    private static final int FRAMES_OF_A_FLING = 150;
    /** How long anything moves after a deed. Then only a cursor still blinks. */
    private static final int LONGEST_UNREST_MS = 4000;
    private static final int MAX_FRAMES = LONGEST_UNREST_MS / Hand.FRAME_MS;
    /**
     * After so many frames without a change, the picture counts as still. This is longer than the time in which a
     * second tap makes a double click. It is also longer than the end of a spring, which no longer moves anything: a
     * list that snaps aligns its rows only after that, up to half a second after it has sprung back.
     */
    private static final int FRAMES_TILL_CALM = 40;

    private final Hand hand;
    private final boolean isSlow;
    private final Random random = new Random(0);
    private int framesToLose;

    Machine(Hand hand, boolean isSlow) {
        this.hand = hand;
        this.isSlow = isSlow;
    }

    /** Lets the time of a frame pass. */
    void tick() {
        if (framesToLose > 0) {
            --framesToLose;
            hand.stall(Hand.FRAME_MS);
        } else {
            hand.tick(Hand.FRAME_MS);
            framesToLose = isSlow ? random.nextInt(MAX_LOST_FRAMES) : 0;
        }
    }

    /** Lets time pass until the engine has nothing more to do. Returns false if that takes too long. */
    boolean rest() {
        int restMs = LONGEST_UNREST_MS;
        if (isSlow) {
            for (int i = 0; i < FRAMES_OF_A_FLING; ++i) {
                tick();
            }
            // Rest no longer than a fast machine: the bubble under a cursor, which gets the taps there, disappears
            // after some time.
            restMs -= FRAMES_OF_A_FLING * Hand.FRAME_MS;
        }
        return hand.rest(restMs);
    }

    /** Lets time pass until the picture no longer changes. */
    void waitUntilStill() {
        int unchangedFrames = 0;
        for (int i = 0; unchangedFrames < FRAMES_TILL_CALM && i < MAX_FRAMES; ++i) {
            hand.screen.hasNewFrame();  // this call makes the next one ignore the frames until now
            tick();
            hand.screen.finishDrawing();
            unchangedFrames = hand.screen.hasNewFrame() ? 0 : unchangedFrames + 1;
        }
    }
}
