package kivo.qor.components;

import kivo.qor.utils.NativeObject;

/**
 * Measures and places the children of a container. An application chooses one only for a {@link ListComponent}, with
 * `setListLayoutManager`. The layouts, such as {@link DirectionalLayout}, have their own.
 */
public abstract class LayoutManager extends NativeObject {
    /** For a subclass: `handle` is that of the engine's object. */
    protected LayoutManager(long handle) {
        super(handle, LayoutManagerCleaner::nativeRelease);
    }

    // Natives. ------------------------------------------------------------------------------------

    native void nativeSetOrientation(long handle, int orientation);
    native int nativeGetOrientation(long handle);

    static final class LayoutManagerCleaner {
        /** Can be called from any thread. The manager is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
