package kivo.qor.components;

/** A column in which at most one radio button is checked. Indexes count all children. */
public class RadioContainer extends DirectionalLayout {
    public static final int NONE = -1;

    public CheckedStateChangedListener mMarkListener;

    public RadioContainer() {
        super(self -> nativeGetRadioContainerHandle());
    }

    /** NONE clears the group. */
    public void mark(int index) {
        nativeRadioContainerSetChecked(handle, index);
    }

    public int getMarkedIndex() {
        return nativeRadioContainerGetCheckedId(handle);
    }

    public void setMarkChangedListener(CheckedStateChangedListener listener) {
        mMarkListener = listener;
        nativeSetRadioContainerCallback(handle, listener);
    }

    public interface CheckedStateChangedListener {
        /** NONE for a cleared group. */
        void onCheckedChanged(RadioContainer container, int index);
    }

    public static native long nativeGetRadioContainerHandle();

    public native void nativeRadioContainerSetChecked(long handle, int index);
    public native void nativeRadioContainerClear(long handle);
    /** An index, whatever the name says. */
    public native int nativeRadioContainerGetCheckedId(long handle);
    public native void nativeSetRadioContainerCallback(
            long handle, CheckedStateChangedListener listener);
}
