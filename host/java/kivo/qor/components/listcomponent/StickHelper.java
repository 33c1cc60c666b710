package kivo.qor.components.listcomponent;

import kivo.qor.components.ListComponent;

/**
 * Makes a list come to rest only where an item is aligned. Take {@link LinearStickHelper} or {@link
 * PagerStickHelper}, and set it with `ListComponent.setStickHelper`.
 */
public abstract class StickHelper extends ListAttachment {
    StickHelper(long handle) {
        super(handle, StickHelperCleaner::nativeRelease);
    }

    // Natives. ------------------------------------------------------------------------------------

    @Override native void nativeBoundToListContainer(long handle, ListComponent list);

    static final class StickHelperCleaner {
        /** Can be called from any thread. The helper is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
