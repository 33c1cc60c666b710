package kivo.qor.utils;

import java.lang.ref.Cleaner;
import java.util.function.BiConsumer;
import java.util.function.LongConsumer;
import java.util.function.ToLongFunction;

/**
 * A host object with a native one behind it, which is released once the host object is gone. The first one
 * loads the engine, unless that has been done.
 *
 * <p>Where a native gets the handle of another object, the engine usually holds only its address. So a host
 * class keeps what it passes on in a field, even if it never reads that: otherwise the object could be
 * collected while it is still in use.
 */
public abstract class NativeObject {
    static {
        NativeLibraries.loadOnce();
    }

    private static final Cleaner CLEANER = Cleaner.create();

    /** Gets each object with its release, which a test may run early. */
    static BiConsumer<NativeObject, Cleaner.Cleanable> releaseObserver = (object, release) -> {};

    /** The native object's address, or 0 when it could not be made. */
    protected final long handle;

    /** Frees the native object, once. Null if there is nothing to free. */
    private Cleaner.Cleanable cleanable;
    /** Set while `releaseNow` frees the native object. */
    private boolean isReleasing;

    /**
     * `release` is the native that frees the handle, on the cleaner's thread; null for an object that
     * stays the engine's.
     */
    protected NativeObject(long handle, LongConsumer release) {
        this(self -> handle, release);
    }

    /**
     * For a native object that is made from its host object. `create` gets this object before the
     * fields of its subclasses are set.
     */
    protected NativeObject(ToLongFunction<NativeObject> create, LongConsumer release) {
        long made = create.applyAsLong(this);
        handle = made;
        if (made != 0 && release != null) {
            cleanable = CLEANER.register(this, () -> release.accept(made));
            releaseObserver.accept(this, cleanable);
            NativeHeap.limitGarbage();
        }
    }

    /**
     * Frees the native object before this one is collected. Further calls do nothing. Returns false if the release
     * itself makes the call, which then has to go on.
     */
    protected final synchronized boolean releaseNow() {
        if (isReleasing) {
            return false;
        }
        isReleasing = true;
        cleanable.clean();
        isReleasing = false;
        return true;
    }

    /** Valid as long as this object is reachable. */
    public final long getHandle() {
        return handle;
    }

    /** 0 for null. */
    protected static long handleOf(NativeObject object) {
        return object == null ? 0 : object.handle;
    }
}
