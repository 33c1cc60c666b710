package kivo.eventhandler;

/** Posts tasks to a message loop, from any thread. */
public final class EventHandler {
    private final long handle;

    public EventHandler(EventRunner runner) {
        this(nativeFromRunner(runner.handle));
    }

    private EventHandler(long handle) {
        this.handle = handle;
    }

    /** For the calling thread's loop; null when it has none. */
    public static EventHandler current() {
        long handle = nativeCurrent();
        return handle == 0 ? null : new EventHandler(handle);
    }

    public void postTask(Runnable task) {
        nativeSendEvent(handle, task);
    }

    public void postTask(Runnable task, long delayMicroseconds) {
        nativeSendEventDelayed(handle, delayMicroseconds, task);
    }

    private static native long nativeFromRunner(long runner);

    private static native long nativeCurrent();

    private static native void nativeSendEvent(long handler, Runnable task);

    private static native void nativeSendEventDelayed(
            long handler, long delayMicroseconds, Runnable task);
}
