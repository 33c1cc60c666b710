package kivo.qor.search;

import java.io.Serializable;
import java.util.List;

/**
 * An action of the user or a call of the application, as plain data. Most are done to a {@link Part} of the screen: a
 * control, or a holder, which has rows with controls.
 *
 * @param part      the id of the part that it is done to, or FOCUSED
 * @param seed      decides the details, such as where a finger goes down or which row is removed
 * @param pause     how many frames pass afterwards, or REST or STILL
 * @param interruptions calls of the application while this deed is under way
 */
record Deed(Kind kind, int part, int seed, int pause, List<Interruption> interruptions) implements Serializable {
    /** A pause until the engine has nothing more to do. */
    static final int REST = -1;
    /** A pause until the picture no longer changes. The engine may still have something to do. */
    static final int STILL = -2;
    /** The frame of an interruption that is made right after the deed, in the same task. */
    static final int SAME_TASK = -1;
    /** The id that stands for the part with the focus, or the last one that had it. */
    static final int FOCUSED = -1;

    /** A call of the application during another deed: `frame` frames after that has begun, or SAME_TASK. */
    record Interruption(int frame, Deed deed) implements Serializable {}

    /** `isCall` and `concernsWholeScreen` rely on the order of the three groups. */
    enum Kind {
        // Actions of the user.
        TAP, LONG_PRESS, DRAG, FLING,
        /** Drags after a long press. */
        CARRY,
        TYPE,
        /** Presses a key up to four times. */
        KEY,
        /**
         * Like KEY, but presses Tab first if nothing has the focus. An arrow would search from the upper left corner of
         * the screen, also in a mirrored or turned play.
         */
        KEY_FROM_FOCUS,
        WHEEL, CROWN,
        /** Presses one key, and checks what it does. */
        PRESS,
        /** Presses a key that moves the focus, while the application has disabled the page. */
        PRESS_WHILE_DISABLED,
        /** Collects all that Tab and Shift+Tab reach. */
        WALK,

        // Calls of the application for one part.
        FOCUS,
        /** Enables, disables, shows or hides a part. */
        STATE,
        SIZE,
        /** Scrolls to a row, a page or a pixel, or opens or closes a drawer. */
        GO,
        /** Scrolls by a distance. */
        PUSH,
        /** Inserts, removes, moves or replaces rows of a holder. */
        CHANGE_ROWS,
        /** Inserts or removes a row of a list that lets the others glide to their new places. */
        GLIDE,
        /** Binds rows again. Before that, it may change the state of a control, or have it ask for the focus. */
        REBIND_ROWS,
        /**
         * Enables a control if the seed is odd, and disables it if the seed is even. For a holder, this is the control
         * in its rows that had the focus last.
         */
        ENABLE,
        /** Like GO, but without an animation, and only to a page, a row or a drawer. RESUME uses it on a new screen. */
        TURN,
        /** Makes a call that changes nothing, such as one that sets a property to its present value. */
        AGAIN,

        // Calls of the application for the whole screen.
        /** Changes something that must not matter to the page, such as a text in the bar above it. */
        ASIDE,
        /** Hides, removes, replaces or covers the page for a while. Then the application restores the focus. */
        LEAVE,
        /** Like LEAVE or RESIZE, but the engine restores the focus. The application may ask for it too. */
        LEAVE_FOCUS_TO_ENGINE,
        /** Opens a dialog over the page, or over the topmost dialog. */
        OPEN,
        /** Closes the topmost dialog. */
        CLOSE,
        /** Gives the window another width for a while. Then the application restores the focus. */
        RESIZE,
        /** Moves the focus away and back like LEAVE, but the page stays. */
        BLUR,
        /** Shows the data of all parts again, from the start. */
        START,
        /** Like START, but with other data. */
        RENEW,
        /** Builds a new screen from the same data. */
        REBUILD,
        /** Like REBUILD, but each part then shows the same page, row or drawer as before. */
        RESUME,
        /** Draws the whole screen again. */
        REPAINT,
        /** Makes any call, see `Misuse`. Only a `Misuser` does that. */
        MISUSE;

        /** Returns whether this is a call of the application, and not an action of the user. */
        boolean isCall() {
            return compareTo(FOCUS) >= 0;
        }

        /** Returns whether the call concerns the whole screen, and not only one part. */
        boolean concernsWholeScreen() {
            return compareTo(ASIDE) >= 0;
        }

        /** Returns whether the call sets a property, which a new screen has to be given again. */
        boolean isSetting() {
            return this == STATE || this == SIZE || this == ENABLE;
        }
    }

    Deed withKind(Kind otherKind) {
        return new Deed(otherKind, part, seed, pause, interruptions);
    }

    Deed withPart(int otherPart) {
        return new Deed(kind, otherPart, seed, pause, interruptions);
    }

    Deed withPause(int otherPause) {
        return new Deed(kind, part, seed, otherPause, interruptions);
    }

    Deed withInterruptions(List<Interruption> interruptions) {
        return new Deed(kind, part, seed, pause, interruptions);
    }
}
