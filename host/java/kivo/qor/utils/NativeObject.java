package kivo.qor.utils;

import java.lang.ref.Cleaner;
import java.lang.ref.Reference;
import java.util.function.BiConsumer;
import java.util.function.LongConsumer;
import java.util.function.ToLongFunction;

/**
 * The base of all classes with an object of the engine behind them. The engine's object is released
 * when the Java object is garbage. The first NativeObject loads the engine, unless it is loaded
 * already.
 */
public abstract class NativeObject {
    static {
        NativeLibraries.loadOnce();
    }

    // Where a native gets the handle of another object, the engine usually does not keep that object alive. So a field
    // of the class has to, for as long as the engine uses it.

    private static final Cleaner CLEANER = Cleaner.create();

    /** Called for each new object that has a `release`. A test can store the Cleanable, and run the `release` early. */
    static BiConsumer<NativeObject, Cleaner.Cleanable> releaseObserver = (object, release) -> {};

    /** The address of the native object. 0 if it could not be made, and after `releaseNow`. */
    protected long handle;

    /** Runs the `release` of the constructor, once. Null if there is none, or no native object. */
    private Cleaner.Cleanable cleanable;
    /** Set while `releaseNow` frees the native object. */
    private boolean isReleasing;

    /**
     * `release` is the native that frees the handle, on a thread of its own. Null for an object that belongs to the
     * engine.
     */
    protected NativeObject(long handle, LongConsumer release) {
        this(self -> handle, release);
    }

    /**
     * For a native object that is made from its Java object: `create` gets this object before the fields of its
     * subclasses are set.
     */
    protected NativeObject(ToLongFunction<NativeObject> create, LongConsumer release) {
        long made = create.applyAsLong(this);
        handle = made;
        if (made != 0 && release != null) {
            cleanable = CLEANER.register(this, () -> release.accept(made));
            releaseObserver.accept(this, cleanable);
            NativeHeap.limitGarbage();  // may start a garbage collection
        }
    }

    /**
     * Runs the `release` of the constructor now, before this object is collected. Later calls do not run it again. Only
     * for an object with a `release`.
     *
     * <p>Returns false if `release` is running already and has led to this call. The caller then has to free the native
     * object.
     */
    protected final synchronized boolean releaseNow() {
        if (isReleasing) {
            return false;
        }
        isReleasing = true;
        cleanable.clean();
        isReleasing = false;
        handle = 0;  // a new native object may get the address, and a second release would free that one
        return true;
    }

    /**
     * Returns the address of the native object. It is valid as long as this object is reachable. Returns 0 if the
     * native object could not be made, or if the application has released it.
     */
    public final long getHandle() {
        return handle;
    }

    /** {@return the handle of this object; 0 for null} */
    protected static long handleOf(NativeObject object) {
        return object == null ? 0 : object.handle;
    }

    /**
     * Call it after a static native, which gets only handles. Until then, neither this object nor those in `used` are
     * released. A native that is not static keeps its own object alive.
     */
    protected final void keepAlive(NativeObject... used) {
        Reference.reachabilityFence(used);
        Reference.reachabilityFence(this);
    }

    /** Returns the result of a static native, and does the same as `keepAlive`. */
    protected final <T> T kept(T result, NativeObject... used) {
        keepAlive(used);
        return result;
    }
}
