package kivo.qor.search;

import java.util.Random;
import kivo.qor.desktop.Hand;

/** Brings the frames while a case is played. On a slow one they are few, and come irregularly. */
final class Machine {
    private static final int MOST_FRAMES_LOST = 20;
    private static final int FRAMES_OF_A_FLING = 150;
    /** By then only a cursor still blinks. */
    private static final int LONGEST_UNREST_MS = 4000;
    private static final int MOST_FRAMES = LONGEST_UNREST_MS / Hand.FRAME_MS;
    /** Longer than between the taps of a double click. */
    private static final int FRAMES_TILL_CALM = 25;

    private final Hand hand;
    private final boolean isSlow;
    private final Random random = new Random(0);
    private int lost;  // frames that will not come

    Machine(Hand hand, boolean isSlow) {
        this.hand = hand;
        this.isSlow = isSlow;
    }

    /** Lets the time of a frame pass. */
    void tick() {
        if (lost > 0) {
            --lost;
            hand.stall(Hand.FRAME_MS);
        } else {
            hand.tick(Hand.FRAME_MS);
            lost = isSlow ? random.nextInt(MOST_FRAMES_LOST) : 0;
        }
    }

    /** Until the engine has nothing more to do. */
    void rest() {
        for (int i = 0; isSlow && i < FRAMES_OF_A_FLING; ++i) {
            tick();
        }
        hand.rest(LONGEST_UNREST_MS);
    }

    /** Until nothing is seen to move. */
    void watch() {
        int still = 0;
        for (int i = 0; still < FRAMES_TILL_CALM && i < MOST_FRAMES; ++i) {
            hand.screen.hasNewFrame();
            tick();
            hand.screen.finishDrawing();
            still = hand.screen.hasNewFrame() ? 0 : still + 1;
        }
    }
}
