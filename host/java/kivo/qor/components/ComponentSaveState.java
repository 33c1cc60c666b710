package kivo.qor.components;

import kivo.qor.utils.NativeObject;

/** Named values that a component saves, and restores itself from. Only a checkbox does so. */
final class ComponentSaveState extends NativeObject {
    /** Creates an empty set of values. */
    ComponentSaveState() {
        super(nativeGetMapHandle(), SaveStateMapCleaner::nativeMapRelease);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetMapHandle();
    static native void nativeMarshalling(long handle, Object parcel);
    /**
     * Despite its name, restores nothing, since a parcel keeps nothing on the desktop. Only prints an
     * error if the parcel does not begin as it should.
     */
    static native void nativeUnMarshalling(long handle, Object parcel);

    static final class SaveStateMapCleaner {
        static native void nativeMapRelease(long handle);
    }
}
