package kivo.multimodalinput.event;

import java.util.List;

/** The host's own object, which the engine hands to listeners unread. */
public interface TouchEvent extends MultimodalEvent {
    /** In pixels of the screen, as `Component.getLocationOnScreen` counts them. */
    record Finger(int id, float x, float y) {}

    // The actions with which a touch ends.
    int UP = 2;
    int CANCEL = 6;

    /**
     * All that are down, also outside the component, and the one that was just lifted. A `CANCEL`
     * has none when no finger has moved for it, as when the component is hidden.
     */
    default List<Finger> getFingers() {
        return List.of();
    }

    /** The one that has come down or gone up; null for none. */
    default Finger getChangedFinger() {
        return null;
    }
}
