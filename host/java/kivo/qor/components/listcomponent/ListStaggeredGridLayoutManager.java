package kivo.qor.components.listcomponent;

/**
 * Puts each item of a list into the lane that is shortest. An item's margins are taken off its size,
 * also off a fixed one.
 */
public class ListStaggeredGridLayoutManager extends ListLayoutManager {
    public static final int GAP_HANDLING_NONE = 0;
    public static final int GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS = 1;

    private int laneCount;

    public ListStaggeredGridLayoutManager() {
        super(nativeGetHandle());
    }

    /** A count below 1 is ignored. */
    public void setLaneCount(int count) {
        laneCount = count >= 1 ? count : laneCount;
        nativeSetLaneCount(handle, count);
    }

    @Override
    public final void restoreSettings() {
        nativeSetLaneCount(handle, laneCount);
    }

    /** Returns a position for each lane. */
    public int[] findFirstVisiblePositions() {
        return nativeFindFirstShowItemPositions(handle, new int[nativeGetLaneCount(handle)]);
    }

    public static native long nativeGetHandle();

    public native void nativeSetGapStrategy(long handle, int strategy);
    public native int nativeGetGapStrategy(long handle);
    /** A count below 1 is ignored. */
    public native void nativeSetLaneCount(long handle, int count);
    public native int nativeGetLaneCount(long handle);
    public native void nativeSetReverseLayoutChild(long handle, boolean reverse);
    public native boolean nativeGetReverseLayoutChild(long handle);
    public native void nativeSetLayoutOrientation(long handle, int orientation);
    public native int nativeGetLayoutOrientation(long handle);
    public native void nativeScrollToPositionWithOffset(long handle, int position, int offset);

    /**
     * The finders write a position for each lane that the array has room for, -1 where a lane shows
     * no such item, and return the array.
     */
    public native int[] nativeFindFirstShowItemPositions(long handle, int[] positions);
    public native int[] nativeFindFirstFullyShowItemPositions(long handle, int[] positions);
    public native int[] nativeFindLastShowItemPositions(long handle, int[] positions);
    public native int[] nativeFindLastFullyShowItemPositions(long handle, int[] positions);
}
