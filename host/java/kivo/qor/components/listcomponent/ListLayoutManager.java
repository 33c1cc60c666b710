package kivo.qor.components.listcomponent;

import kivo.qor.components.LayoutManager;

/**
 * Places the items of a list. Take {@link ListLinearLayoutManager} for a column or a row, {@link
 * ListGridLayoutManager} for a grid, {@link ListStaggeredGridLayoutManager} for columns with items of different
 * heights.
 *
 * <p>When a list gets a manager, it resets three settings of the manager: the lane count, the
 * reversed order, and whether the list begins at its end. What `setLaneCount` and `setBeginsAtEnd`
 * have set is then restored; what only a method with `native` in its name has set is lost. An
 * `orientation` in the style of the list replaces that of the manager.
 */
public abstract class ListLayoutManager extends LayoutManager {
    /** The list scrolls sideways. */
    public static final int HORIZONTAL = 0;
    /** The list scrolls up and down. */
    public static final int VERTICAL = 1;

    /** Takes over a native layout manager. */
    protected ListLayoutManager(long handle) {
        super(handle);
    }

    /** Called by the list's setter, because the native list has reset some settings. Applications need not call it. */
    public void restoreSettings() {}

    /**
     * Sets whether the next items are made and filled before they scroll into view, between two frames. On by default.
     */
    public native void nativeSetPrefetchWorkerEnabled(long handle, boolean enabled);
    /** {@return what {@link #nativeSetPrefetchWorkerEnabled} sets} */
    public native boolean nativeIsPrefetchWorkerEnabled(long handle);
    /** {@return whether the list scrolls sideways} */
    public native boolean nativeCanScrollHorizontally(long handle);
    /** {@return whether the list scrolls up and down} */
    public native boolean nativeCanScrollVertically(long handle);
    /** {@return whether `smoothScrollToPosition` or a stick helper is moving the list} */
    public native boolean nativeIsSmoothScrolling(long handle);
}
