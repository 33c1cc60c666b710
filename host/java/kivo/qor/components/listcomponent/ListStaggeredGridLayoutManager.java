package kivo.qor.components.listcomponent;

/**
 * Places the items of a list in columns that grow separately, for pictures of different heights. Each item goes into
 * the shortest column. `setLaneCount` sets the number of columns. An item's margins are taken off its size, even if the
 * size is fixed. In a list that scrolls sideways, the lanes are rows.
 *
 * <p>For an item as wide as the list, such as a heading, see {@link
 * kivo.qor.components.ListComponent.ListLayoutConfig#fullLane}.
 */
public class ListStaggeredGridLayoutManager extends ListLayoutManager {
    /** Leaves gaps that can appear between items after a jump. */
    public static final int GAP_HANDLING_NONE = 0;
    /** Moves items to other lanes to close such gaps, when the list has come to rest. */
    public static final int GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS = 1;

    /** The count that `setLaneCount` has set, or 0, which the native manager ignores. */
    private int laneCount;

    /** Creates a manager that scrolls vertically, with one column. */
    public ListStaggeredGridLayoutManager() {
        super(nativeGetHandle());
    }

    /**
     * Sets the number of columns, or rows in a list that scrolls sideways. By default the style of the list decides, or
     * else there is one. A count below 1 is ignored.
     */
    public void setLaneCount(int count) {
        laneCount = count >= 1 ? count : laneCount;
        nativeSetLaneCount(handle, count);
    }

    /** {@return the number of columns, or rows in a list that scrolls sideways} */
    public int getLaneCount() {
        return Math.max(nativeGetLaneCount(handle), 1);  // a new native manager returns 0
    }

    /** Sets what happens to gaps: one of the GAP_HANDLING constants. By default items are moved. */
    public void setGapHandling(int handling) {
        nativeSetGapStrategy(handle, handling);
    }

    /** {@return what happens to gaps: one of the GAP_HANDLING constants} */
    public int getGapHandling() {
        return nativeGetGapStrategy(handle);
    }

    @Override
    public final void restoreSettings() {
        super.restoreSettings();
        nativeSetLaneCount(handle, laneCount);
    }

    /**
     * Jumps to this item: it then begins `offset` pixels after the padding at the list's start. The list jumps with its
     * next layout, and only as far as there are items.
     */
    public void scrollToPositionWithOffset(int position, int offset) {
        nativeScrollToPositionWithOffset(handle, position, offset);
    }

    /** {@return for each lane the position of its first item in view, or -1} */
    public int[] findFirstVisiblePositions() {
        return nativeFindFirstShowItemPositions(handle, new int[nativeGetLaneCount(handle)]);
    }

    /** {@return for each lane the position of its last item in view, or -1} */
    public int[] findLastVisiblePositions() {
        return nativeFindLastShowItemPositions(handle, new int[nativeGetLaneCount(handle)]);
    }

    /** {@return for each lane the position of its first item that is wholly in view, or -1} */
    public int[] findFirstFullyVisiblePositions() {
        return nativeFindFirstFullyShowItemPositions(handle, new int[nativeGetLaneCount(handle)]);
    }

    /** {@return for each lane the position of its last item that is wholly in view, or -1} */
    public int[] findLastFullyVisiblePositions() {
        return nativeFindLastFullyShowItemPositions(handle, new int[nativeGetLaneCount(handle)]);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetGapStrategy(long handle, int strategy);
    native int nativeGetGapStrategy(long handle);
    native void nativeSetLaneCount(long handle, int count);
    native int nativeGetLaneCount(long handle);
    @Override native void nativeSetReverseLayoutChild(long handle, boolean reverse);
    @Override native boolean nativeGetReverseLayoutChild(long handle);
    @Override native void nativeSetLayoutOrientation(long handle, int orientation);
    @Override native int nativeGetLayoutOrientation(long handle);
    native void nativeScrollToPositionWithOffset(long handle, int position, int offset);
    native int[] nativeFindFirstShowItemPositions(long handle, int[] positions);
    native int[] nativeFindFirstFullyShowItemPositions(long handle, int[] positions);
    native int[] nativeFindLastShowItemPositions(long handle, int[] positions);
    native int[] nativeFindLastFullyShowItemPositions(long handle, int[] positions);
}
