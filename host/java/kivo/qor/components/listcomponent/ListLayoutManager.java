package kivo.qor.components.listcomponent;

import kivo.qor.components.LayoutManager;

/**
 * Places the items of a list. What its methods have set stays when it is given to a list. What natives have set of
 * lanes, reverse layout and loading from the end is lost then.
 */
public abstract class ListLayoutManager extends LayoutManager {
    public static final int HORIZONTAL = 0;
    public static final int VERTICAL = 1;

    protected ListLayoutManager(long handle) {
        super(handle);
    }

    /** For the list's setter, after the engine has gone back to one lane and to the list's start. */
    public void restoreSettings() {}

    public native void nativeSetPrefetchWorkerEnabled(long handle, boolean enabled);
    public native boolean nativeIsPrefetchWorkerEnabled(long handle);
    public native boolean nativeCanScrollHorizontally(long handle);
    public native boolean nativeCanScrollVertically(long handle);
    public native boolean nativeIsSmoothScrolling(long handle);
}
