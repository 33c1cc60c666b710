package kivo.qor.utils;

import java.lang.ref.Reference;
import java.lang.ref.ReferenceQueue;
import java.lang.ref.WeakReference;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;

/**
 * Finds the Java object that belongs to a native one, on any thread. The engine uses it before each callback;
 * applications need not.
 */
public final class CallbackHelper {
    private static final Map<Long, Link> LINKS = new ConcurrentHashMap<>();
    private static final ReferenceQueue<Object> COLLECTED = new ReferenceQueue<>();

    private static final class Link extends WeakReference<Object> {
        final long handle;

        Link(long handle, Object object) {
            super(object, COLLECTED);
            this.handle = handle;
        }
    }

    private CallbackHelper() {}

    /** Registers a Java object under its native handle. Does not keep the object alive. */
    public static void add(long handle, Object object) {
        for (Reference<?> collected = COLLECTED.poll(); collected != null; collected = COLLECTED.poll()) {
            // The address may belong to another object by now, whose link has to stay.
            LINKS.remove(((Link) collected).handle, collected);
        }
        if (handle != 0) {  // the engine passes 0 for null, and find(0) has to return null
            LINKS.put(handle, new Link(handle, object));
        }
    }

    /** {@return the Java object of this handle, or null if there is none any more} */
    public static Object find(long handle) {
        Link link = LINKS.get(handle);
        return link == null ? null : link.get();
    }

    /** Called by the engine when it no longer uses the objects from `find`. Does nothing. */
    public static void releaseLink() {}

    /** Called by the engine when the native object is gone. */
    public static void removeFromNative(long handle) {
        LINKS.remove(handle);
    }
}
