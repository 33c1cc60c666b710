package kivo.qor.utils;

import java.lang.StackWalker.Option;
import java.lang.ref.Cleaner.Cleanable;
import java.util.ArrayList;
import java.util.Collections;
import java.util.List;
import java.util.Map;
import java.util.Random;
import java.util.Set;
import java.util.concurrent.ConcurrentHashMap;
import kivo.eventhandler.EventRunner;
import kivo.qor.vsync.VsyncSchedulerNativeAdapter;
import kivo.qor.window.wmc.QOREngineAdapter;

/**
 * Releases all host objects on the UI thread while the engine is at work, as if they had just been
 * collected. `ReleaseScript` makes the engine call this class in place of CallbackHelper.
 */
public final class EarlyRelease {
    /** For `releaseAfter`: no call releases the objects. */
    public static final int NEVER = 0;

    /** The classes through which the host starts the engine's work. All other classes call the engine in a listener. */
    private static final Set<Class<?>> ENTRIES =
            Set.of(EventRunner.class, QOREngineAdapter.class, VsyncSchedulerNativeAdapter.class);

    private static final StackWalker STACK = StackWalker.getInstance(Option.RETAIN_CLASS_REFERENCE);

    /** What releases each object, by its handle. */
    private static final Map<Long, Cleanable> RELEASES = new ConcurrentHashMap<>();

    // Only the UI thread uses the fields from here on.
    private static boolean hasCalledFind;
    private static int calls;
    /** The number of the call that releases all objects, or NEVER. */
    private static int releasingCall;

    private EarlyRelease() {}

    /** Takes note of all objects that are made from now on. */
    public static void begin() {
        NativeObject.releaseObserver = (object, release) -> {
            RELEASES.put(object.handle, release);
        };
    }

    /** Releases all objects after this number of further calls of the engine to the host, or NEVER. */
    public static void releaseAfter(int newReleasingCall) {
        calls = 0;
        releasingCall = newReleasingCall;
    }

    /** Returns the number of calls since `releaseAfter`, without those made while a listener was running. */
    public static int countCalls() {
        return calls;
    }

    /** Releases all objects, in a random order like that of the cleaners. */
    public static void releaseAll() {
        RELEASES.keySet().forEach(CallbackHelper::removeFromNative);
        List<Cleanable> releases = new ArrayList<>(RELEASES.values());
        RELEASES.clear();
        Collections.shuffle(releases, new Random(calls));
        releases.forEach(Cleanable::clean);
    }

    // The engine calls `find`, `removeFromNative` and `releaseLink` in place of those of CallbackHelper.

    public static Object find(long nativePointer) {
        hasCalledFind = true;
        return CallbackHelper.find(nativePointer);
    }

    public static void removeFromNative(long nativePointer) {
        CallbackHelper.removeFromNative(nativePointer);
    }

    /** Called after each call of the engine to the host, and after each task that the host has posted. */
    public static void releaseLink() {
        // The first frame is this method. The second is the method through which the host has called the engine.
        boolean isInListener = STACK.walk(frames -> frames.skip(1).findFirst())
                .filter(caller -> ENTRIES.contains(caller.getDeclaringClass())).isEmpty();
        if (isInListener) {
            return;  // the listener goes on, and may use objects that would be destroyed at once, such as paths
        }
        if (hasCalledFind) {  // not for a task
            hasCalledFind = false;
            if (++calls == releasingCall) {
                releaseAll();
            }
        }
    }
}
