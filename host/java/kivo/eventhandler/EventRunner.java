package kivo.eventhandler;

import java.util.concurrent.CompletableFuture;

/** The message loop of a thread. */
public final class EventRunner {
    final long handle;

    private EventRunner(long handle) {
        this.handle = handle;
    }

    /** The loop of the calling thread, made when there is none. */
    public static EventRunner create() {
        return new EventRunner(nativeCreate());
    }

    public static EventRunner current() {
        return new EventRunner(nativeCurrent());
    }

    /** Starts a daemon thread that runs a loop for ever. */
    public static EventRunner startThread(String name) {
        CompletableFuture<EventRunner> started = new CompletableFuture<>();
        Thread thread = new Thread(() -> {
            started.completeAsync(EventRunner::create, Runnable::run);  // also with a failure
            started.thenAccept(EventRunner::run);
        }, name);
        thread.setDaemon(true);
        thread.start();
        return started.join();
    }

    /** Runs the loop of the calling thread. Does not return. */
    public void run() {
        nativeCycle(handle);
    }

    private static native long nativeCreate();

    private static native long nativeCurrent();

    private static native void nativeCycle(long runner);
}
