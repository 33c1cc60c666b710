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

    /** Takes over a native layout manager. */
    protected ListLinearLayoutManager(long handle) {
        super(handle);
    }

    /** Sets the direction in which the list scrolls: VERTICAL, the default, or HORIZONTAL. */
    public void setOrientation(int orientation) {
        nativeSetLayoutOrientation(handle, orientation);
    }

    /**
     * Sets whether the list begins by showing its last item, as a chat does. By default the style of the list decides,
     * or else it begins at its start. Call it before the list is shown first. A grid ignores it.
     */
    public void setBeginsAtEnd(boolean atEnd) {
        beginsAtEnd = atEnd;
        nativeSetLoadFromEnd(handle, atEnd);
    }

    @Override
    public void restoreSettings() {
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

    /** Creates the native manager. */
    public static native long nativeGetHandle();

    /** Implements {@link #setOrientation}. Other values than HORIZONTAL and VERTICAL are ignored. */
    public native void nativeSetLayoutOrientation(long handle, int orientation);
    /** {@return what {@link #nativeSetLayoutOrientation} sets} */
    public native int nativeGetLayoutOrientation(long handle);
    /** Implements {@link #setBeginsAtEnd}. */
    public native void nativeSetLoadFromEnd(long handle, boolean fromEnd);
    /** {@return what {@link #nativeSetLoadFromEnd} sets} */
    public native boolean nativeGetLoadFromEnd(long handle);
    /** Sets whether the first item lies at the end, and the others before it. */
    public native void nativeSetReverseLayoutChild(long handle, boolean reverse);
    /** {@return what {@link #nativeSetReverseLayoutChild} sets} */
    public native boolean nativeGetReverseLayoutChild(long handle);

    /** Implements {@link #findFirstVisiblePosition}. */
    public native int nativeFindFirstVisibleChildViewPosition(long handle);
    /** {@return the position of the first item that is wholly in view, or -1} */
    public native int nativeFindFirstCompletelyVisibleChildViewPosition(long handle);
    /** Implements {@link #findLastVisiblePosition}. */
    public native int nativeFindLastVisibleChildViewPosition(long handle);
    /** {@return the position of the last item that is wholly in view, or -1} */
    public native int nativeFindLastCompletelyVisibleChildViewPosition(long handle);
    /** Implements {@link #scrollToPositionWithOffset}. */
    public native void nativeScrollToPositionWithOffset(long handle, int position, int offset);

    /** Sets whether the scroll bar moves by estimated pixels, the default, or by items. */
    public native void nativeSetSmoothScrollbarEnabled(long handle, boolean enabled);
    /** {@return what {@link #nativeSetSmoothScrollbarEnabled} sets} */
    public native boolean nativeIsSmoothScrollbarEnabled(long handle);
    /**
     * For a list inside an item of another list: sets how many of its items are made before that item scrolls into
     * view; 2 by default.
     */
    public native void nativeSetInitialPrefetchItemCount(long handle, int count);
    /** {@return what {@link #nativeSetInitialPrefetchItemCount} sets} */
    public native int nativeGetInitialPrefetchItemCount(long handle);

    /**
     * For watches, where items get smaller and paler away from the middle: sets the scale and the alpha in the middle;
     * 1.12 by default.
     */
    public native void nativeSetMaxScale(long handle, float scale);
    /** {@return what {@link #nativeSetMaxScale} sets} */
    public native float nativeGetMaxScale(long handle);
    /** For watches: sets the smallest scale and alpha; one third by default. */
    public native void nativeSetMinScale(long handle, float scale);
    /** {@return what {@link #nativeSetMinScale} sets} */
    public native float nativeGetMinScale(long handle);
    /**
     * Despite its name, sets a number, for watches: how much scale and alpha change at 76 vp from the middle, by
     * default -0.34. The change grows with the square of the distance.
     */
    public native void nativeSetInterpolator(long handle, float factor);
    /** {@return what {@link #nativeSetInterpolator} sets} */
    public native float nativeGetInterpolator(long handle);
}
