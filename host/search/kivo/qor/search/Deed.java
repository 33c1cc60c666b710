package kivo.qor.search;

import java.util.List;

/**
 * Something that happens to a part, as plain data. What its use leaves open, such as where a finger
 * goes down or which row is removed, follows from the lot.
 *
 * @param pause the frames after it, or one of the two below; of what happens meanwhile, the frames before it
 */
record Deed(Use use, int part, int lot, int pause, List<Deed> meanwhile) {
    /** Until nothing moves. */
    static final int REST = -1;
    /** Until nothing is seen to move. */
    static final int STILL = -2;

    enum Use {
        TAP, LONG_PRESS, DRAG, FLING, CARRY, TYPE, KEY, WHEEL, CROWN,
        // The application's calls. GO scrolls to a place, and PUSH by a distance. AGAIN sets what is
        // set already, and ASIDE changes what is of no account.
        FOCUS, STATE, SIZE, GO, PUSH, DATA, AGAIN, ASIDE,
        // For a while, another page is shown, the window has another size, or only the focus is
        // elsewhere. Then: all is shown from the start, the same with other data, and the screen is built
        // anew. The last has it drawn anew.
        LEAVE, RESIZE, BLUR, START, RENEW, REBUILD, REPAINT;

        boolean isCall() {
            return compareTo(FOCUS) >= 0;
        }

        boolean isForAll() {
            return compareTo(ASIDE) >= 0;
        }

        /** Whether a part stays as it has been set. */
        boolean lasts() {
            return this == STATE || this == SIZE;
        }
    }

    Deed as(Use otherUse) {
        return new Deed(otherUse, part, lot, pause, meanwhile);
    }

    Deed then(int otherPause) {
        return new Deed(use, part, lot, otherPause, meanwhile);
    }

    Deed amid(List<Deed> others) {
        return new Deed(use, part, lot, pause, others);
    }
}
