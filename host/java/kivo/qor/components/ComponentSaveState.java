package kivo.qor.components;

import kivo.qor.utils.NativeObject;

/**
 * Named values that components save, and restore themselves from. Only tools use them, with `nativeOnSaveState` and
 * `nativeOnRestoreState` of a component.
 */
public final class ComponentSaveState extends NativeObject {
    /** Creates an empty set of values. */
    public ComponentSaveState() {
        super(nativeGetMapHandle(), SaveStateMapCleaner::nativeMapRelease);
    }

    /** Creates the native values. */
    public static native long nativeGetMapHandle();
    /**
     * Writes the values without their names into a parcel, which is an object with the long field
     * `nativeHandle`.
     */
    public static native void nativeMarshalling(long handle, Object parcel);
    /**
     * Despite its name, restores nothing, since a parcel keeps nothing on the desktop. Only prints an
     * error if the parcel does not begin as it should.
     */
    public static native void nativeUnMarshalling(long handle, Object parcel);

    static final class SaveStateMapCleaner {
        static native void nativeMapRelease(long handle);
    }
}
