package kivo.qor.components;

/**
 * A column in which at most one RadioButton is on. Names call this button marked, or checked. Arrow keys only move the
 * focus: Enter or the space bar chooses the button with the focus. Indexes count all children, also those that are no
 * radio buttons.
 */
public class RadioContainer extends DirectionalLayout {
    /** The index that stands for no button. */
    public static final int NONE = -1;

    CheckedStateChangedListener mMarkListener;  // read by the engine at every call

    /** Creates a column without buttons. */
    public RadioContainer() {
        super(self -> nativeGetRadioContainerHandle());
    }

    /** Switches on the radio button with this index, and switches off the others. NONE switches off all. */
    public void mark(int index) {
        nativeRadioContainerSetChecked(handle, index);
    }

    /**
     * Returns the index of the button that was checked last, or NONE. It stays the same if you uncheck that
     * button with `setChecked(false)`: to clear the group, call `mark(NONE)`.
     */
    public int getMarkedIndex() {
        return nativeRadioContainerGetCheckedId(handle);
    }

    /**
     * Sets a listener that is called when another radio button is marked, by a tap or by a call,
     * and when `mark(NONE)` has cleared the group. Null removes the listener.
     */
    public void setMarkChangedListener(CheckedStateChangedListener listener) {
        mMarkListener = listener;
        nativeSetRadioContainerCallback(handle, listener);
    }

    /** See {@link #setMarkChangedListener}. */
    public interface CheckedStateChangedListener {
        /** Called with the index of the button that is marked now, or NONE. */
        void onCheckedChanged(RadioContainer container, int index);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetRadioContainerHandle();
    native void nativeRadioContainerSetChecked(long handle, int index);
    native void nativeRadioContainerClear(long handle);
    /** Despite its name, returns an index. */
    native int nativeRadioContainerGetCheckedId(long handle);
    native void nativeSetRadioContainerCallback(long handle, CheckedStateChangedListener listener);
}
