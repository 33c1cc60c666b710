package kivo.qor.components.listcomponent;

/**
 * Places the items of a list in a grid. Call `setLaneCount` for the number of columns. All items of a row are as high
 * as the highest. In a grid that scrolls sideways, lanes are rows.
 */
public class ListGridLayoutManager extends ListLinearLayoutManager {
    /** Gives each item one lane, and finds that lane without asking for the lanes of all earlier items. */
    private static final class SingleLanes extends LaneInfoHelper {
        @Override
        public int getLaneIndex(int position, int laneCount) {
            return position % laneCount;
        }
    }

    /**
     * The lanes of the items. Never null: a native grid without a helper ignores its lane count. Kept alive here: the
     * engine does not do so.
     */
    private LaneInfoHelper laneInfoHelper = new SingleLanes();
    /**
     * What `setLaneCount` has set, or 0, which the native grid ignores. A list that gets the
     * grid replaces the native count: `restoreSettings` then sets this one again.
     */
    private int laneCount;

    /** Creates a grid that scrolls vertically, with one column. */
    public ListGridLayoutManager() {
        super(nativeGetHandle());
        nativeSetLaneInfoHelper(handle, laneInfoHelper.getHandle());
    }

    /** Sets which items extend over several columns. By default each takes one. Null changes nothing. */
    public void setLaneInfoHelper(LaneInfoHelper helper) {
        nativeSetLaneInfoHelper(handle, handleOf(helper));
        if (helper != null) {
            laneInfoHelper = helper;
        }
    }

    /** {@return the helper that says over how many columns each item extends} */
    public LaneInfoHelper getLaneInfoHelper() {
        return laneInfoHelper;
    }

    /**
     * Sets the number of columns, or rows in a grid that scrolls sideways. By default the style of the list decides, or
     * else there is one. A count below 1 is ignored.
     */
    public void setLaneCount(int count) {
        laneCount = count >= 1 ? count : laneCount;
        nativeSetLaneCount(handle, count);
    }

    /** {@return the number of columns, or rows in a grid that scrolls sideways} */
    public int getLaneCount() {
        return Math.max(nativeGetLaneCount(handle), 1);  // a new native grid returns 0, but has one lane
    }

    /**
     * Sets whether the scroll bar counts groups, the rows of a grid that scrolls up and down. By default it counts
     * items. Groups are steadier if some items extend over several lanes.
     */
    public void setGroupScrollbarEnabled(boolean enabled) {
        nativeSetReckonScrollbarInfoWithLanes(handle, enabled);
    }

    /** {@return whether the scroll bar counts groups} */
    public boolean isGroupScrollbarEnabled() {
        return nativeIsReckonScrollbarInfoWithLanes(handle);
    }

    @Override
    public final void restoreSettings() {
        super.restoreSettings();
        nativeSetLaneCount(handle, laneCount);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetLaneInfoHelper(long handle, long helper);
    native long nativeGetLaneInfoHelper(long handle);
    native void nativeSetLaneCount(long handle, int count);
    native int nativeGetLaneCount(long handle);
    @Override native void nativeSetLoadFromEnd(long handle, boolean fromEnd);
    native void nativeSetReckonScrollbarInfoWithLanes(long handle, boolean withLanes);
    native boolean nativeIsReckonScrollbarInfoWithLanes(long handle);
}
