package kivo.qor.search;

import java.util.List;

/**
 * Something that happens to a part, as plain data. What its use leaves open, such as where a finger
 * goes down or which row is removed, follows from the lot.
 *
 * @param pause the frames after it, or REST; of what happens meanwhile, the frames before it
 */
record Deed(Use use, int part, int lot, int pause, List<Deed> meanwhile) {
    /** Until nothing moves. */
    static final int REST = -1;

    enum Use {
        TAP, LONG_PRESS, DRAG, FLING, CARRY, TYPE, KEY, WHEEL, CROWN,
        // The application's calls. GO scrolls to a place, and PUSH by a distance. AGAIN sets what is
        // set already, and ASIDE changes what is of no account.
        FOCUS, STATE, SIZE, GO, PUSH, DATA, AGAIN, ASIDE;

        boolean isCall() {
            return compareTo(FOCUS) >= 0;
        }
    }

    Deed then(int otherPause) {
        return new Deed(use, part, lot, otherPause, meanwhile);
    }

    Deed amid(List<Deed> others) {
        return new Deed(use, part, lot, pause, others);
    }
}
