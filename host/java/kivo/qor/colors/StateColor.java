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
     * first match wins. If there is none, a text has the default colour, which at first is `colors[0]`, and an element
     * keeps its own colours.
     */
    public StateColor(int[][] states, int[] colors) {
        super(nativeCreate(states, colors), StateColorCleaner::nativeRelease);
        CallbackHelper.add(handle, this);  // so that a style can return this object
    }

    /** Adds a colour for these states, after the others. */
    public void addState(int[] states, int color) {
        nativeAddState(handle, states, color);
        keepAlive();
    }

    /** Sets the colour of a text for whose states there is no other. */
    public void setDefaultColor(int color) {
        nativeSetDefaultColor(handle, color);
        keepAlive();
    }

    /** Returns the colour for a component with these states, or `fallback` if none fits. */
    public int getColor(int[] states, int fallback) {
        return kept(nativeGetColorOfState(handle, states, fallback));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreate(int[][] states, int[] colors);
    static native void nativeAddState(long handle, int[] states, int color);
    static native int nativeGetColorOfState(long handle, int[] states, int fallback);
    static native void nativeSetDefaultColor(long handle, int color);

    static final class StateColorCleaner {
        static native void nativeRelease(long handle);
    }
}
