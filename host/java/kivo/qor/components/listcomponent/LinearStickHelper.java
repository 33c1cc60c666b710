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
     * The centre at first. For the first and the last item to reach that, bind it to a list that has
     * its size. When that has changed, bind it anew: set the list's helper to null, then to this one.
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
