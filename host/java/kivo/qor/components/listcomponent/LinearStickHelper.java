package kivo.qor.components.listcomponent;

/**
 * After scrolling, moves the nearest item exactly to the start, the centre or the end of the list. Set it with
 * `ListComponent.setStickHelper`. A fling moves the list by whole items, by default at most ten.
 */
public class LinearStickHelper extends StickHelper {
    /** The item stands at the top, or in a horizontal list at the side where reading begins. */
    public static final int STICK_START = 1;
    /** The item stands in the centre. */
    public static final int STICK_CENTER = 2;
    /** The item stands at the bottom, or in a horizontal list at the side where reading ends. */
    public static final int STICK_END = 3;

    /** Creates a helper that brings items to the centre. */
    public LinearStickHelper() {
        this(nativeGetHandle());
    }

    LinearStickHelper(long handle) {
        super(handle);
    }

    /**
     * Sets where items come to rest: one of the STICK constants, by default STICK_CENTER. Give the helper to a list
     * that already has its size. Otherwise its first and last item can't reach the centre. After a change of the size,
     * set the list's helper to null and then to this one again.
     */
    public void setStickType(int type) {
        nativeSetStickType(handle, type);
    }

    /** {@return where items come to rest: one of the STICK constants} */
    public int getStickType() {
        return nativeGetStickType(handle);
    }

    /** Sets by how many items one fling moves the list at most; 10 by default. */
    public void setMaxItemsPerFling(int count) {
        nativeSetMaxPositionOffsetForFling(handle, count);
    }

    /** {@return by how many items one fling moves the list at most} */
    public int getMaxItemsPerFling() {
        return nativeGetMaxPositionOffsetForFling(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetStickType(long handle, int type);
    native int nativeGetStickType(long handle);
    native void nativeSetMaxPositionOffsetForFling(long handle, int count);
    native int nativeGetMaxPositionOffsetForFling(long handle);
}
