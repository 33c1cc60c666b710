package kivo.qor.components.listcomponent;

/** Rests an item at the start, the centre or the end. A fling moves by whole items. */
public class LinearStickHelper extends StickHelper {
    public static final int STICK_START = 1;
    public static final int STICK_CENTER = 2;
    public static final int STICK_END = 3;

    public LinearStickHelper() {
        this(nativeGetHandle());
    }

    LinearStickHelper(long handle) {
        super(handle);
    }

    /**
     * Sets where items come to rest, at first STICK_CENTER. Give the helper to a list only once the list has its
     * size, or the first and the last item do not reach the centre. After a change of the size, set the list's
     * helper to null and then to this one again.
     */
    public void setStickType(int type) {
        nativeSetStickType(handle, type);
    }

    public static native long nativeGetHandle();

    /** Other values than the three are ignored. */
    public native void nativeSetStickType(long handle, int type);
    public native int nativeGetStickType(long handle);
    /** The most items that one fling moves by. */
    public native void nativeSetMaxPositionOffsetForFling(long handle, int count);
    public native int nativeGetMaxPositionOffsetForFling(long handle);
}
