package kivo.qor.components.listcomponent;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Tells a grid over how many lanes each item extends. By itself it gives each item one lane: override
 * `getLaneCountAt`.
 *
 * <p>In a grid that scrolls up and down, the lanes are its columns, and each row is a group. In one that scrolls
 * sideways, it is the other way round.
 */
public class LaneInfoHelper extends NativeObject {
    /** Creates a helper. */
    public LaneInfoHelper() {
        super(self -> ((LaneInfoHelper) self).nativeGetHandle(), LaneInfoHelperCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
    }

    /** Returns over how many lanes this item extends, from 1 to the grid's lane count. */
    public int getLaneCountAt(int position) {
        return 1;
    }

    /**
     * Returns the first lane of this item, from 0, in a grid of `laneCount` lanes. By default this asks for the lanes
     * of every earlier item: for a long grid call `setLaneIndexCacheEnabled(true)`, or override this method.
     */
    public int getLaneIndex(int position, int laneCount) {
        return nativeGetLaneIndex(handle, position, laneCount);
    }

    /**
     * Sets whether the lane of each item is remembered until the data changes, which makes long grids faster. Off by
     * default. Grids that share a helper then need the same lane count.
     */
    public void setLaneIndexCacheEnabled(boolean enabled) {
        nativeSetLaneIndexCacheEnabled(handle, enabled);
    }

    /** Creates the native helper. */
    public native long nativeGetHandle();

    /** Returns the first lane of this item from the lanes of the earlier ones, also if `getLaneIndex` is overridden. */
    public native int nativeGetLaneIndex(long handle, int position, int laneCount);
    /** Returns in which group of the grid this item stands, from 0. */
    public native int nativeGetLaneGroupIndex(long handle, int position, int laneCount);
    /** Implements {@link #setLaneIndexCacheEnabled}. */
    public native void nativeSetLaneIndexCacheEnabled(long handle, boolean enabled);
    /** {@return what {@link #setLaneIndexCacheEnabled} sets} */
    public native boolean nativeIsLaneIndexCacheEnabled(long handle);
    /**
     * Sets whether the group of each item is remembered until the data changes. Off by default. It only helps together
     * with `setLaneIndexCacheEnabled`, or with an override of `getLaneIndex`.
     */
    public native void nativeSetLaneGroupIndexCacheEnabled(long handle, boolean enabled);
    /** {@return what {@link #nativeSetLaneGroupIndexCacheEnabled} sets} */
    public native boolean nativeIsLaneGroupIndexCacheEnabled(long handle);

    static final class LaneInfoHelperCleaner {
        /** Can be called from any thread. The helper is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
