package kivo.qor.transition;

import java.util.ArrayList;
import java.util.List;

/**
 * Combines several transitions, for example a slide with a rotation. Set the duration and the curve of each one: those
 * of the group have no effect.
 */
public class TransitionGroup extends Transition {
    /** All transitions play at the same time; the default. */
    public static final int TOGETHER = 0;
    /** The transitions play one after the other. */
    public static final int IN_SEQUENCE = 1;

    private final List<Transition> members = new ArrayList<>(); // kept alive: the engine holds only their addresses

    /** Creates an empty group. */
    public TransitionGroup() {
        super(nativeGetTransitionHandle());
    }

    /** Adds a transition. */
    public void addTransition(Transition member) {
        members.add(member);
        nativeAddTransition(handle, handleOf(member));
        keepAlive();
    }

    /** Removes a transition. */
    public void removeTransition(Transition member) {
        nativeRemoveTransition(handle, handleOf(member));
        keepAlive(member);
        members.remove(member);
    }

    /** Sets whether the transitions play TOGETHER or IN_SEQUENCE. */
    public void setOrdering(int ordering) {
        nativeSetTransitionSequence(handle, ordering);
        keepAlive();
    }

    /**
     * Sets whether the component with this id stays out of the transitions that the group has now. Its children take
     * part.
     */
    public void setExcluded(int id, boolean excluded) {
        nativePrecludeElement(handle, id, excluded);
        keepAlive();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTransitionHandle();
    static native void nativeSetTransitionSequence(long handle, int ordering);
    static native void nativeAddTransition(long handle, long transition);
    static native void nativeRemoveTransition(long handle, long transition);
    static native void nativePrecludeElement(long handle, int targetId, boolean preclude);
}
