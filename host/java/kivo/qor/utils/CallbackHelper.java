package kivo.qor.utils;

import java.lang.ref.WeakReference;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.List;
import java.util.Map;

/** Finds the host object of a native one. The engine calls it around every callback. */
public final class CallbackHelper {
    private static final Map<Long, WeakReference<Object>> OBJECTS = new HashMap<>();
    /** What the engine works with at the moment, so that it is not collected during a callback. */
    private static final ThreadLocal<List<Object>> LINKS = ThreadLocal.withInitial(ArrayList::new);

    private CallbackHelper() {}

    /** Called by every host object that the engine may have to find. */
    public static void add(long nativePointer, Object object) {
        synchronized (OBJECTS) {
            OBJECTS.put(nativePointer, new WeakReference<>(object));
        }
    }

    /** The host object, or null when there is none any more. It lives until {@link #releaseLink}. */
    public static Object find(long nativePointer) {
        Object object;
        synchronized (OBJECTS) {
            WeakReference<Object> reference = OBJECTS.get(nativePointer);
            object = reference == null ? null : reference.get();
        }
        if (object != null) {
            LINKS.get().add(object);
        }
        return object;
    }

    /** Ends a callback. */
    public static void releaseLink() {
        LINKS.get().clear();
    }

    /** The native object is gone. */
    public static void removeFromNative(long nativePointer) {
        synchronized (OBJECTS) {
            OBJECTS.remove(nativePointer);
        }
    }
}
