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

    /**
     * A touch listener gets this action when the last finger is lifted. For all actions, see {@link
     * kivo.qor.components.Component.InnerTouchEventListener}.
     */
    int UP = 2;
    /** A touch listener gets this action when the touch ends without a result, as when a parent begins to scroll. */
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
