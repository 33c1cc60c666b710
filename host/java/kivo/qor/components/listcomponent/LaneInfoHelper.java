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

    /** Returns in which group of a grid with `laneCount` lanes this item stands, from 0. */
    public int getLaneGroupIndex(int position, int laneCount) {
        return nativeGetLaneGroupIndex(handle, position, laneCount);
    }

    /**
     * Sets whether the lane of each item is remembered until the data changes, which makes long grids faster. Off by
     * default. Grids that share a helper then need the same lane count.
     */
    public void setLaneIndexCacheEnabled(boolean enabled) {
        nativeSetLaneIndexCacheEnabled(handle, enabled);
    }

    /** {@return what `setLaneIndexCacheEnabled` sets} */
    public boolean isLaneIndexCacheEnabled() {
        return nativeIsLaneIndexCacheEnabled(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle();
    native int nativeGetLaneIndex(long handle, int position, int laneCount);
    native int nativeGetLaneGroupIndex(long handle, int position, int laneCount);
    native void nativeSetLaneIndexCacheEnabled(long handle, boolean enabled);
    native boolean nativeIsLaneIndexCacheEnabled(long handle);
    native void nativeSetLaneGroupIndexCacheEnabled(long handle, boolean enabled);
    native boolean nativeIsLaneGroupIndexCacheEnabled(long handle);

    static final class LaneInfoHelperCleaner {
        /** Can be called from any thread. The helper is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
