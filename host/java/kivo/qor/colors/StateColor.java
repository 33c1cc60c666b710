package kivo.qor.colors;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/** ARGB colours chosen by the state of a component. Whoever is given them takes a copy. */
public final class StateColor extends NativeObject {
    /** The first entry wins whose states all hold, and of whose negated states none. */
    public StateColor(int[][] states, int[] colors) {
        super(nativeCreate(states, colors), StateColorCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
    }

    /** As many pairs as both arrays hold. The first colour is also the default. */
    public static native long nativeCreate(int[][] states, int[] colors);
    public static native void nativeAddState(long handle, int[] states, int color);
    /** Negative states are skipped. Without a match it is `fallback`, not the default. */
    public static native int nativeGetColorOfState(long handle, int[] states, int fallback);
    public static native void nativeSetDefaultColor(long handle, int color);

    static final class StateColorCleaner {
        static native void nativeRelease(long handle);
    }
}
