package kivo.qor.components.listcomponent;

import kivo.qor.components.LayoutManager;

/**
 * Places the items of a list. Take {@link ListLinearLayoutManager} for a column or a row, {@link
 * ListGridLayoutManager} for a grid, {@link ListStaggeredGridLayoutManager} for columns with items of different
 * heights.
 *
 * <p>When a list gets a manager, an `orientation` in the style of the list replaces that of the manager. A lane count,
 * a reversed order or a begin at the end is replaced only if the application has not set it.
 */
public abstract class ListLayoutManager extends LayoutManager {
    /** The list scrolls sideways. */
    public static final int HORIZONTAL = 0;
    /** The list scrolls up and down. */
    public static final int VERTICAL = 1;

    /** What `setReversed` has set, or null if it was not called. A list that gets this manager replaces it. */
    private Boolean isReversed;

    ListLayoutManager(long handle) {
        super(handle);
    }

    /** Sets the direction in which the list scrolls: VERTICAL, the default, or HORIZONTAL. */
    public void setOrientation(int orientation) {
        nativeSetLayoutOrientation(handle, orientation);
    }

    /** {@return VERTICAL or HORIZONTAL} */
    public int getOrientation() {
        return nativeGetLayoutOrientation(handle);
    }

    /** Sets whether the first item lies at the end, and the others before it. */
    public void setReversed(boolean reversed) {
        isReversed = reversed;
        nativeSetReverseLayoutChild(handle, reversed);
    }

    /** {@return whether the first item lies at the end} */
    public boolean isReversed() {
        return nativeGetReverseLayoutChild(handle);
    }

    /**
     * Sets whether the next items are made and filled before they scroll into view, between two frames. On by default.
     */
    public void setPrefetchEnabled(boolean enabled) {
        nativeSetPrefetchWorkerEnabled(handle, enabled);
    }

    /** {@return whether the next items are made before they scroll into view} */
    public boolean isPrefetchEnabled() {
        return nativeIsPrefetchWorkerEnabled(handle);
    }

    /** {@return whether `smoothScrollToPosition` or a stick helper is moving the list} */
    public boolean isSmoothScrolling() {
        return nativeIsSmoothScrolling(handle);
    }

    /** Called by the list's setter, because the native list has reset some settings. Applications need not call it. */
    public void restoreSettings() {
        if (isReversed != null) {
            nativeSetReverseLayoutChild(handle, isReversed);
        }
    }

    // Natives. ------------------------------------------------------------------------------------

    abstract void nativeSetLayoutOrientation(long handle, int orientation);
    abstract int nativeGetLayoutOrientation(long handle);
    abstract void nativeSetReverseLayoutChild(long handle, boolean reverse);
    abstract boolean nativeGetReverseLayoutChild(long handle);
    native void nativeSetPrefetchWorkerEnabled(long handle, boolean enabled);
    native boolean nativeIsPrefetchWorkerEnabled(long handle);
    native boolean nativeCanScrollHorizontally(long handle);
    native boolean nativeCanScrollVertically(long handle);
    native boolean nativeIsSmoothScrolling(long handle);
}
