package kivo.eventhandler;

/**
 * Runs tasks on a thread that has a message loop, such as the UI thread. Any thread may post.
 *
 * <p>To come back from a background thread, keep the UI thread's handler in a variable first:
 *
 * <pre>{@code
 * EventHandler ui = EventHandler.current();  // in a listener, for example
 * new Thread(() -> {
 *     String result = load();
 *     ui.postTask(() -> label.setText(result));
 * }).start();
 * }</pre>
 */
public final class EventHandler {
    private final long handle;

    /** Posts to the thread of this message loop. */
    public EventHandler(EventRunner runner) {
        this(nativeFromRunner(runner.handle));
    }

    private EventHandler(long handle) {
        this.handle = handle;
    }

    /**
     * Returns a handler for the calling thread. Null if that has no message loop: in an application, call this on
     * the UI thread.
     */
    public static EventHandler current() {
        long handle = nativeCurrent();
        return handle == 0 ? null : new EventHandler(handle);
    }

    /**
     * Runs `task` on this handler's thread, after the tasks that were posted before without a delay. If it throws,
     * the exception is printed and the thread goes on.
     */
    public void postTask(Runnable task) {
        nativeSendEvent(handle, task);
    }

    /** Runs `task` after a delay: 1_000_000 is a second. It cannot be taken back. */
    public void postTask(Runnable task, long delayMicroseconds) {
        nativeSendEventDelayed(handle, delayMicroseconds, task);
    }

    private static native long nativeFromRunner(long runner);

    private static native long nativeCurrent();

    private static native void nativeSendEvent(long handler, Runnable task);

    private static native void nativeSendEventDelayed(
            long handler, long delayMicroseconds, Runnable task);
}
