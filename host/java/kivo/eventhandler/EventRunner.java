package kivo.eventhandler;

import java.util.concurrent.CompletableFuture;

/** The message loop of a thread: it runs the tasks that an {@link EventHandler} posts. */
public final class EventRunner {
    final long handle;

    private EventRunner(long handle) {
        this.handle = handle;
    }

    /** Returns the message loop of the calling thread, and makes it if there is none. Call `run` on this thread. */
    public static EventRunner create() {
        return new EventRunner(nativeCreate());
    }

    /** Does the same as `create`. The name suits a thread that already has a message loop. */
    public static EventRunner current() {
        return new EventRunner(nativeCurrent());
    }

    /**
     * Starts a thread that runs a message loop, and returns the loop. It is a daemon thread: it does not keep the
     * program from ending.
     */
    public static EventRunner startThread(String name) {
        CompletableFuture<EventRunner> started = new CompletableFuture<>();
        Thread thread = new Thread(() -> {
            // Both calls run on this thread. If `create` fails, `join` below throws its failure.
            started.completeAsync(EventRunner::create, Runnable::run);
            started.thenAccept(EventRunner::run);  // never returns
        }, name);
        thread.setDaemon(true);
        thread.start();
        return started.join();
    }

    /** Runs the tasks of the calling thread's loop as they come. Never returns. */
    public void run() {
        nativeCycle(handle);
    }

    private static native long nativeCreate();

    private static native long nativeCurrent();

    private static native void nativeCycle(long runner);
}
