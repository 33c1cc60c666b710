package kivo.qor.colors;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Colours for different states of a component, for example for a button that is pressed. Colours are ARGB. A text or an
 * element copies the StateColor that it is given, so later changes have no effect there.
 */
public final class StateColor extends NativeObject {
    /**
     * `colors[i]` is shown while the component has all states of `states[i]`. States are the constants of {@link
     * kivo.qor.components.element.StateElement}; a negative one means that the component must not have the state. The
     * first match wins.
     */
    public StateColor(int[][] states, int[] colors) {
        super(nativeCreate(states, colors), StateColorCleaner::nativeRelease);
        CallbackHelper.add(handle, this);  // so that a style can return this object
    }

    /** Creates native colours. If one array is longer, its rest is ignored. The first colour is also the default. */
    public static native long nativeCreate(int[][] states, int[] colors);
    /** Adds a colour for these states. */
    public static native void nativeAddState(long handle, int[] states, int color);
    /** {@return the colour for a component with these states, or `fallback` if none matches} */
    public static native int nativeGetColorOfState(long handle, int[] states, int fallback);
    /** Sets the colour that is shown if no other matches. */
    public static native void nativeSetDefaultColor(long handle, int color);

    static final class StateColorCleaner {
        static native void nativeRelease(long handle);
    }
}
