package kivo.qor.transition;

import java.util.ArrayList;
import java.util.List;

/** Runs other transitions over the same switch. Its own duration and curve reach none of them. */
public class TransitionGroup extends Transition {
    public static final int TOGETHER = 0;
    public static final int IN_SEQUENCE = 1;

    private final List<Transition> members = new ArrayList<>(); // kept alive: the engine holds only their addresses

    public TransitionGroup() {
        super(nativeGetTransitionHandle());
    }

    public void addTransition(Transition member) {
        members.add(member);
        nativeAddTransition(handle, handleOf(member));
    }

    public static native long nativeGetTransitionHandle();
    public static native void nativeSetTransitionSequence(long handle, int ordering);
    /** Implements {@link #addTransition}. */
    public static native void nativeAddTransition(long handle, long transition);
    public static native void nativeRemoveTransition(long handle, long transition);
    /** A precluded component is not animated; its children are. */
    public static native void nativePrecludeElement(long handle, int targetId, boolean preclude);
}
