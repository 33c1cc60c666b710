package kivo.qor.components.listcomponent;

/** Places the items of a list in one column, or in one row that scrolls sideways. */
public class ListLinearLayoutManager extends ListLayoutManager {
    /**
     * What `setBeginsAtEnd` has set, or null if it was not called. A list that gets this manager replaces the native
     * setting by that of its style: `restoreSettings` then sets this one again.
     */
    private Boolean beginsAtEnd;

    /** Creates a manager for a column. */
    public ListLinearLayoutManager() {
        this(nativeGetHandle());
    }

    ListLinearLayoutManager(long handle) {
        super(handle);
    }

    /**
     * Sets whether the list begins by showing its last item, as a chat does. By default the style of the list decides,
     * or else it begins at its start. Call it before the list is shown first. A grid ignores it.
     */
    public void setBeginsAtEnd(boolean atEnd) {
        beginsAtEnd = atEnd;
        nativeSetLoadFromEnd(handle, atEnd);
    }

    /** {@return whether the list begins by showing its last item} */
    public boolean isBeginsAtEnd() {
        return nativeGetLoadFromEnd(handle);
    }

    @Override
    public void restoreSettings() {
        super.restoreSettings();
        if (beginsAtEnd != null) {
            nativeSetLoadFromEnd(handle, beginsAtEnd);
        }
    }

    /**
     * Jumps to this item: it then begins `offset` pixels after the padding at the list's start. The list jumps with its
     * next layout, and only as far as there are items.
     */
    public void scrollToPositionWithOffset(int position, int offset) {
        nativeScrollToPositionWithOffset(handle, position, offset);
    }

    /** {@return the position of the first item that is in view, also if only partly; -1 if there is none} */
    public int findFirstVisiblePosition() {
        return nativeFindFirstVisibleChildViewPosition(handle);
    }

    /** {@return the position of the last item that is in view, also if only partly; -1 if there is none} */
    public int findLastVisiblePosition() {
        return nativeFindLastVisibleChildViewPosition(handle);
    }

    /** {@return the position of the first item that is wholly in view, or -1} */
    public int findFirstFullyVisiblePosition() {
        return nativeFindFirstCompletelyVisibleChildViewPosition(handle);
    }

    /** {@return the position of the last item that is wholly in view, or -1} */
    public int findLastFullyVisiblePosition() {
        return nativeFindLastCompletelyVisibleChildViewPosition(handle);
    }

    /** Sets whether the scroll bar moves by estimated pixels, the default, or by items. */
    public void setSmoothScrollbarEnabled(boolean enabled) {
        nativeSetSmoothScrollbarEnabled(handle, enabled);
    }

    /** {@return whether the scroll bar moves by estimated pixels} */
    public boolean isSmoothScrollbarEnabled() {
        return nativeIsSmoothScrollbarEnabled(handle);
    }

    /**
     * For a list inside an item of another list: sets how many of its items are made before that item scrolls into
     * view; 2 by default.
     */
    public void setInitialPrefetchItemCount(int count) {
        nativeSetInitialPrefetchItemCount(handle, count);
    }

    /** {@return what `setInitialPrefetchItemCount` sets} */
    public int getInitialPrefetchItemCount() {
        return nativeGetInitialPrefetchItemCount(handle);
    }

    /**
     * On a watch, items get smaller and paler away from the middle. Sets their scale and alpha in the middle, by
     * default 1.12; the smallest ones, by default one third; and how much both change at 76 vp from the middle, by
     * default -0.34. The change grows with the square of the distance.
     */
    public void setCentralScaling(float maxScale, float minScale, float change) {
        nativeSetMaxScale(handle, maxScale);
        nativeSetMinScale(handle, minScale);
        nativeSetInterpolator(handle, change);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    @Override native void nativeSetLayoutOrientation(long handle, int orientation);
    @Override native int nativeGetLayoutOrientation(long handle);
    native void nativeSetLoadFromEnd(long handle, boolean fromEnd);
    native boolean nativeGetLoadFromEnd(long handle);
    @Override native void nativeSetReverseLayoutChild(long handle, boolean reverse);
    @Override native boolean nativeGetReverseLayoutChild(long handle);
    native int nativeFindFirstVisibleChildViewPosition(long handle);
    native int nativeFindFirstCompletelyVisibleChildViewPosition(long handle);
    native int nativeFindLastVisibleChildViewPosition(long handle);
    native int nativeFindLastCompletelyVisibleChildViewPosition(long handle);
    native void nativeScrollToPositionWithOffset(long handle, int position, int offset);
    native void nativeSetSmoothScrollbarEnabled(long handle, boolean enabled);
    native boolean nativeIsSmoothScrollbarEnabled(long handle);
    native void nativeSetInitialPrefetchItemCount(long handle, int count);
    native int nativeGetInitialPrefetchItemCount(long handle);
    native void nativeSetMaxScale(long handle, float scale);
    native float nativeGetMaxScale(long handle);
    native void nativeSetMinScale(long handle, float scale);
    native float nativeGetMinScale(long handle);
    /** Despite its name, takes a number. */
    native void nativeSetInterpolator(long handle, float factor);
    native float nativeGetInterpolator(long handle);
}
