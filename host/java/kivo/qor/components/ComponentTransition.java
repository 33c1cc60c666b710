package kivo.qor.components;

import java.util.HashMap;
import java.util.Map;
import kivo.qor.animation.AnimatorProperty;
import kivo.qor.utils.NativeObject;

/** Lets the children of one container grow in, shrink out and glide to their new places. */
public class ComponentTransition extends NativeObject {
    // The types. All but the last are enabled at first.
    public static final int APPEARING = 0;
    public static final int DISAPPEARING = 1;
    public static final int CHANGE_APPEARING = 2;
    public static final int CHANGE_DISAPPEARING = 3;
    public static final int CHANGING = 4;

    private final Map<Integer, AnimatorProperty> animators = new HashMap<>();

    public ComponentTransition() {
        super(nativeGetComponentTransitionHandle(), ComponentTransitionCleaner::nativeRelease);
    }

    /** Milliseconds. */
    public void setDuration(int type, int duration) {
        nativeSetDuration(handle, type, duration);
    }

    /** Its copies replace the built-in animation of the type. Null brings that back. */
    public void setAnimator(int type, AnimatorProperty animator) {
        nativeSetViewPropertyAnimator(handle, type, animator);
        animators.put(type, animator);
    }

    public static native long nativeGetComponentTransitionHandle();
    public static native void nativeEnableTransition(long handle, int type);
    public static native void nativeDisableTransition(long handle, int type);
    public static native boolean nativeIsTransitionEnabled(long handle, int type);
    public static native void nativeSetDuration(long handle, int type, int duration);
    public static native void nativeSetViewPropertyAnimator(
            long handle, int type, AnimatorProperty animator);

    static final class ComponentTransitionCleaner {
        /** From any thread: the transition ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
