package kivo.qor.components.listcomponent;

/** Puts the items of a list into one column or one row. */
public class ListLinearLayoutManager extends ListLayoutManager {
    private boolean beginsAtEnd;

    public ListLinearLayoutManager() {
        this(nativeGetHandle());
    }

    protected ListLinearLayoutManager(long handle) {
        super(handle);
    }

    public void setOrientation(int orientation) {
        nativeSetLayoutOrientation(handle, orientation);
    }

    /** Whether the list begins by showing its last item, as a chat does. A grid always begins at its start. */
    public void setBeginsAtEnd(boolean atEnd) {
        beginsAtEnd = atEnd;
        nativeSetLoadFromEnd(handle, atEnd);
    }

    @Override
    public void restoreSettings() {
        nativeSetLoadFromEnd(handle, beginsAtEnd);
    }

    /** Jumps there: the item begins `offset` pixels behind the list's start padding. */
    public void scrollToPositionWithOffset(int position, int offset) {
        nativeScrollToPositionWithOffset(handle, position, offset);
    }

    public int findFirstVisiblePosition() {
        return nativeFindFirstVisibleChildViewPosition(handle);
    }

    public int findLastVisiblePosition() {
        return nativeFindLastVisibleChildViewPosition(handle);
    }

    public static native long nativeGetHandle();

    /** Other values than HORIZONTAL and VERTICAL are ignored. */
    public native void nativeSetLayoutOrientation(long handle, int orientation);
    public native int nativeGetLayoutOrientation(long handle);
    /** The list begins by showing its last item. */
    public native void nativeSetLoadFromEnd(long handle, boolean fromEnd);
    public native boolean nativeGetLoadFromEnd(long handle);
    /** The first item lies at the end. */
    public native void nativeSetReverseLayoutChild(long handle, boolean reverse);
    public native boolean nativeGetReverseLayoutChild(long handle);

    // The finders return -1 when there is no such item.
    public native int nativeFindFirstVisibleChildViewPosition(long handle);
    public native int nativeFindFirstCompletelyVisibleChildViewPosition(long handle);
    public native int nativeFindLastVisibleChildViewPosition(long handle);
    public native int nativeFindLastCompletelyVisibleChildViewPosition(long handle);
    /** The item begins `offset` pixels behind the start padding. */
    public native void nativeScrollToPositionWithOffset(long handle, int position, int offset);

    /** The scroll bar goes by estimated pixels, or else by items. */
    public native void nativeSetSmoothScrollbarEnabled(long handle, boolean enabled);
    public native boolean nativeIsSmoothScrollbarEnabled(long handle);
    /** For a list inside an item that is prefetched. */
    public native void nativeSetInitialPrefetchItemCount(long handle, int count);
    public native int nativeGetInitialPrefetchItemCount(long handle);

    /** Central scaling: its two bounds, and the factor of the squared distance from the middle. */
    public native void nativeSetMaxScale(long handle, float scale);
    public native float nativeGetMaxScale(long handle);
    public native void nativeSetMinScale(long handle, float scale);
    public native float nativeGetMinScale(long handle);
    public native void nativeSetInterpolator(long handle, float factor);
    public native float nativeGetInterpolator(long handle);
}
