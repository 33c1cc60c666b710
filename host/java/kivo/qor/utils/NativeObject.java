package kivo.qor.utils;

import java.lang.ref.Cleaner;
import java.util.function.LongFunction;

/** A host object with a native one behind it, which is released once the host object is gone. */
public abstract class NativeObject {
    private static final Cleaner CLEANER = Cleaner.create();

    /** The native object's address, or 0 when it could not be made. */
    protected final long handle;

    /** `release` makes what frees the native object. It must not know this object. */
    protected NativeObject(long handle, LongFunction<Runnable> release) {
        this.handle = handle;
        if (handle != 0) {
            CLEANER.register(this, release.apply(handle));
        }
    }

    /** Valid as long as this object is reachable. */
    public final long getHandle() {
        return handle;
    }
}
