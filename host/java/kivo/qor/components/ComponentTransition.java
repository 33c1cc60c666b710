package kivo.qor.components;

import java.util.HashMap;
import java.util.Map;
import kivo.qor.animation.AnimatorProperty;
import kivo.qor.utils.NativeObject;

/**
 * Animates the children of a container: new ones grow (APPEARING), removed ones shrink (DISAPPEARING), and
 * the others glide to their new places. They glide as long as one of CHANGE_APPEARING, CHANGE_DISAPPEARING
 * and CHANGING is enabled; these three share one duration. Each animation takes 300 milliseconds by default.
 * Pass the transition to `ComponentContainer.setComponentTransition`. To replace one page by another, see {@link
 * kivo.qor.transition.TransitionScheduler}.
 *
 * <p>Only a ListContainer tells the three apart. There the others glide after items were added if
 * CHANGE_APPEARING is enabled, and after items were removed if CHANGE_DISAPPEARING is.
 *
 * <p>After a child was removed, the others wait for the time that it takes to shrink, and then glide. Call
 * `setDuration(DISAPPEARING, 0)` to let them glide at once, for example when the child moves to another
 * container. A container with the height MATCH_CONTENT shrinks at once and cuts off children that still
 * glide: call its `setMinHeight`.
 */
public class ComponentTransition extends NativeObject {
    /** New children grow. Enabled by default. */
    public static final int APPEARING = 0;
    /** Removed children shrink. Enabled by default. */
    public static final int DISAPPEARING = 1;
    /** Lets the others glide after any change, like the next two types. Enabled by default. */
    public static final int CHANGE_APPEARING = 2;
    /** Like CHANGE_APPEARING. Enabled by default. */
    public static final int CHANGE_DISAPPEARING = 3;
    /** Like CHANGE_APPEARING, but not enabled by default. */
    public static final int CHANGING = 4;

    /** Kept alive here: the engine holds only their addresses. */
    private final Map<Integer, AnimatorProperty> animators = new HashMap<>();

    /** Creates a transition for one container. */
    public ComponentTransition() {
        super(nativeGetComponentTransitionHandle(), ComponentTransitionCleaner::nativeRelease);
    }

    /** Sets whether the animations of this type are played. */
    public void setEnabled(int type, boolean enabled) {
        if (enabled) {
            nativeEnableTransition(handle, type);
        } else {
            nativeDisableTransition(handle, type);
        }
        keepAlive();
    }

    /** {@return whether the animations of this type are played} */
    public boolean isEnabled(int type) {
        return kept(nativeIsTransitionEnabled(handle, type));
    }

    /**
     * Sets how long the animations of this type take, in milliseconds. By default 300. CHANGE_APPEARING also sets
     * the duration of APPEARING, and CHANGE_DISAPPEARING that of DISAPPEARING.
     */
    public void setDuration(int type, int duration) {
        nativeSetDuration(handle, type, duration);
        keepAlive();
    }

    /**
     * Replaces the built-in animation of APPEARING, DISAPPEARING or CHANGING. Each child gets a copy of the
     * animator. Null brings the built-in one back.
     */
    public void setAnimator(int type, AnimatorProperty animator) {
        nativeSetViewPropertyAnimator(handle, type, animator);
        keepAlive();
        animators.put(type, animator);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetComponentTransitionHandle();
    static native void nativeEnableTransition(long handle, int type);
    static native void nativeDisableTransition(long handle, int type);
    static native boolean nativeIsTransitionEnabled(long handle, int type);
    static native void nativeSetDuration(long handle, int type, int duration);
    static native void nativeSetViewPropertyAnimator(long handle, int type, AnimatorProperty animator);

    static final class ComponentTransitionCleaner {
        /** Can be called from any thread. The transition is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
