package kivo.qor.components.listcomponent;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/** Tells a grid how many lanes each item spans. Here it is one for all. */
public class LaneInfoHelper extends NativeObject {
    public LaneInfoHelper() {
        super(self -> ((LaneInfoHelper) self).nativeGetHandle(), LaneInfoHelperCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
    }

    /** From 1 to the grid's lane count. */
    public int getLaneCountAt(int position) {
        return 1;
    }

    /**
     * Returns the item's first lane. By default this asks for the lanes of every earlier item. For a long grid, call
     * `nativeSetLaneIndexCacheEnabled`, or override this method.
     */
    public int getLaneIndex(int position, int laneCount) {
        return nativeGetLaneIndex(handle, position, laneCount);
    }

    public void setLaneIndexCacheEnabled(boolean enabled) {
        nativeSetLaneIndexCacheEnabled(handle, enabled);
    }

    public native long nativeGetHandle();

    /** By packing the earlier items, whatever getLaneIndex says. */
    public native int nativeGetLaneIndex(long handle, int position, int laneCount);
    /** The line of the grid in which the item stands. */
    public native int nativeGetLaneGroupIndex(long handle, int position, int laneCount);
    public native void nativeSetLaneIndexCacheEnabled(long handle, boolean enabled);
    public native boolean nativeIsLaneIndexCacheEnabled(long handle);
    public native void nativeSetLaneGroupIndexCacheEnabled(long handle, boolean enabled);
    public native boolean nativeIsLaneGroupIndexCacheEnabled(long handle);

    static final class LaneInfoHelperCleaner {
        /** From any thread: the helper ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
