package kivo.qor.animation;

import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;

/**
 * Plays other animators in rounds, one after the other. Duration and curve are passed on to the
 * members that it has when they are set. `end` leads those that play now to their end values, and
 * later rounds never play.
 */
public class AnimatorGroup extends Animator {
    private final List<Animator> members = new ArrayList<>();

    public AnimatorGroup() {
        super(nativeGetAnimatorSetHandle());
    }

    /** Appends a round in which these play together. */
    public void runParallel(Animator... animators) {
        members.addAll(Arrays.asList(animators));
        nativeAddParallelAnimators(
                handle, Arrays.stream(animators).mapToLong(each -> handleOf(each)).toArray());
    }

    public static native long nativeGetAnimatorSetHandle();
    // The group can't be changed while it runs or is paused.
    public static native void nativeClear(long handle);
    /** Implements {@link #runParallel}. */
    public static native void nativeAddParallelAnimators(long handle, long[] animators);
}
