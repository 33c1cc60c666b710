package kivo.qor.search;

import java.io.Serializable;
import java.util.List;

/**
 * Something that happens to a part, as plain data. What its use leaves open, such as where a finger
 * goes down or which row is removed, follows from the seed.
 *
 * @param pause how many frames pass afterwards, or REST or STILL
 */
record Deed(Use use, int part, int seed, int pause, List<Interruption> meanwhile) implements Serializable {
    /** Until nothing moves. */
    static final int REST = -1;
    /** Until nothing is seen to move. */
    static final int STILL = -2;
    /** The frame of an interruption that a call of the application makes at once, in its own task. */
    static final int SAME_TASK = -1;
    /** Stands for the part that has the focus, or had it last. */
    static final int FOCUSED = -1;

    /** Another deed, in the given frame after this one. */
    record Interruption(int frame, Deed deed) implements Serializable {}

    enum Use {
        // The user's.
        TAP, LONG_PRESS, DRAG, FLING, CARRY, TYPE, KEY, WHEEL, CROWN,
        /** Presses one key, and checks what it does. */
        PRESS,
        /** Collects all that Tab and Shift+Tab reach. */
        WALK,

        // The application's.
        FOCUS,
        STATE,
        SIZE,
        /** Scrolls to a place. */
        GO,
        /** Scrolls by a distance. */
        PUSH,
        DATA,
        /** Disables, hides or shows a row's control, or has it ask for the focus. */
        ROW,
        /** Enables or disables a control, or the one in a holder that is in use. */
        ENABLE,
        /** Turns to a page, scrolls to a row, or opens a drawer, at once. */
        TURN,
        /** Sets what is set already. */
        AGAIN,
        /** Changes something that should not matter. */
        ASIDE,

        // The whole screen's.
        /** Shows another page for a while. */
        LEAVE,
        /** Like LEAVE, but the focus is left to the engine, or only asked for. */
        AWAY,
        /** Opens a dialog over the page, or over the last one. */
        OPEN,
        /** Closes the topmost dialog. */
        CLOSE,
        /** Gives the window another size for a while. */
        RESIZE,
        /** Takes the focus elsewhere for a while. */
        BLUR,
        /** Shows all parts from their start. */
        START,
        /** Shows all parts from their start, with other data. */
        RENEW,
        /** Builds the screen anew from the same data. */
        REBUILD,
        /** Like REBUILD, and turns each part to the place that it showed. */
        RESUME,
        /** Draws the screen anew. */
        REPAINT;

        boolean isCall() {
            return compareTo(FOCUS) >= 0;
        }

        boolean isForAll() {
            return compareTo(ASIDE) >= 0;
        }

        /** Whether a part stays as it has been set. */
        boolean lasts() {
            return this == STATE || this == SIZE || this == ENABLE;
        }
    }

    Deed as(Use otherUse) {
        return new Deed(otherUse, part, seed, pause, meanwhile);
    }

    Deed to(int otherPart) {
        return new Deed(use, otherPart, seed, pause, meanwhile);
    }

    Deed then(int otherPause) {
        return new Deed(use, part, seed, otherPause, meanwhile);
    }

    Deed amid(List<Interruption> others) {
        return new Deed(use, part, seed, pause, others);
    }
}
