package kivo.qor.components.listcomponent;

import kivo.qor.components.ListComponent;

/** Makes a list come to rest on an item: see ListComponent.setStickHelper. */
public abstract class StickHelper extends ListAttachment {
    StickHelper(long handle) {
        super(handle, StickHelperCleaner::nativeRelease);
    }

    /** Aligns the list at once. Null unbinds. */
    @Override
    public native void nativeBoundToListContainer(long handle, ListComponent list);

    static final class StickHelperCleaner {
        /** From any thread: the helper ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
