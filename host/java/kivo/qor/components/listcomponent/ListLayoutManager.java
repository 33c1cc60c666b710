package kivo.qor.components.listcomponent;

import kivo.qor.components.LayoutManager;

/**
 * Places the items of a list. It takes its orientation and its lanes from the list on which it is
 * set: configure it afterwards.
 */
public abstract class ListLayoutManager extends LayoutManager {
    public static final int HORIZONTAL = 0;
    public static final int VERTICAL = 1;

    protected ListLayoutManager(long handle) {
        super(handle);
    }

    public native void nativeSetPrefetchWorkerEnabled(long handle, boolean enabled);
    public native boolean nativeIsPrefetchWorkerEnabled(long handle);
    public native boolean nativeCanScrollHorizontally(long handle);
    public native boolean nativeCanScrollVertically(long handle);
    public native boolean nativeIsSmoothScrolling(long handle);
}
