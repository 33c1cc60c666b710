package kivo.qor.animation;

import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;

/**
 * Plays several animators, together or one after the other. A duration or a curve that is set for the group goes to
 * the animators that it has then: call `runParallel` first. `end` brings those that play now to their end values; those
 * that would follow are not played.
 */
public class AnimatorGroup extends Animator {
    /** Kept alive here: the engine holds only their addresses. */
    private final List<Animator> members = new ArrayList<>();

    /** Creates an empty group. */
    public AnimatorGroup() {
        super(nativeGetAnimatorSetHandle());
    }

    /** Adds animators that play together. Those of the next call follow when all of these have ended. */
    public void runParallel(Animator... animators) {
        members.addAll(Arrays.asList(animators));
        nativeAddParallelAnimators(
                handle, Arrays.stream(animators).mapToLong(each -> handleOf(each)).toArray());
        keepAlive();
    }

    /** Removes all animators. Does nothing while the group runs or is paused. */
    public void clear() {
        if (!isRunning() && !isPaused()) {
            nativeClear(handle);
            keepAlive();
            members.clear();
        }
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetAnimatorSetHandle();
    static native void nativeClear(long handle);
    static native void nativeAddParallelAnimators(long handle, long[] animators);
}
