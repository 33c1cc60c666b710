package kivo.qor.utils;

import java.lang.ref.Reference;
import java.lang.ref.ReferenceQueue;
import java.lang.ref.WeakReference;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;

/** Finds the host object of a native one, on any thread. The engine asks it before every callback. */
public final class CallbackHelper {
    private static final Map<Long, Link> LINKS = new ConcurrentHashMap<>();
    private static final ReferenceQueue<Object> COLLECTED = new ReferenceQueue<>();

    private static final class Link extends WeakReference<Object> {
        final long nativePointer;

        Link(long nativePointer, Object object) {
            super(object, COLLECTED);
            this.nativePointer = nativePointer;
        }
    }

    private CallbackHelper() {}

    /** Called by every host object that the engine may have to find. Does not keep it alive. */
    public static void add(long nativePointer, Object object) {
        for (Reference<?> collected = COLLECTED.poll(); collected != null; collected = COLLECTED.poll()) {
            // Only its own entry: the engine may have given the address to another object since.
            LINKS.remove(((Link) collected).nativePointer, collected);
        }
        if (nativePointer != 0) {  // which the engine asks for in place of null
            LINKS.put(nativePointer, new Link(nativePointer, object));
        }
    }

    /** The host object, or null when there is none any more. */
    public static Object find(long nativePointer) {
        Link link = LINKS.get(nativePointer);
        return link == null ? null : link.get();
    }

    /**
     * The engine calls this after every callback. What it found lived by the reference that it got,
     * and there is nothing else to let go of.
     */
    public static void releaseLink() {}

    /** The native object is gone. */
    public static void removeFromNative(long nativePointer) {
        LINKS.remove(nativePointer);
    }
}
