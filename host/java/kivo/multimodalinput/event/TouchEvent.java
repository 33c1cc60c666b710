package kivo.multimodalinput.event;

import java.util.List;

/** The fingers on the screen when a touch begins, changes or ends. */
public interface TouchEvent extends MultimodalEvent {
    /**
     * A finger on the screen. Subtract `Component.getLocationOnScreen` from its place to get the place in a
     * component that is neither rotated nor scaled.
     *
     * @param id the number that the finger keeps until it is lifted
     * @param x its distance from the left edge of the screen, in pixels
     * @param y its distance from the upper edge of the screen, in pixels
     */
    record Finger(int id, float x, float y) {}

    // The actions that a touch listener gets.

    /** The first finger is put down. */
    int DOWN = 1;
    /** The last finger is lifted. */
    int UP = 2;
    /** One or several fingers move. */
    int MOVE = 3;
    /** A further finger is put down. */
    int FURTHER_DOWN = 4;
    /** A finger is lifted while others stay. */
    int FURTHER_UP = 5;
    /** The touch ends without a result: the component is removed, or another one, such as a parent, takes it over. */
    int CANCEL = 6;

    /**
     * Returns all fingers that are down, also those outside the component, and the one that was just lifted. The
     * list may be empty for CANCEL, for example when the component has been hidden.
     */
    default List<Finger> getFingers() {
        return List.of();
    }

    /** Returns the finger that was just put down or lifted; null for a move and for CANCEL. */
    default Finger getChangedFinger() {
        return null;
    }
}
