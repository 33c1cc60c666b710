package kivo.qor.testkit;

import java.util.concurrent.CompletableFuture;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.ExecutionException;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.TimeoutException;
import kivo.eventhandler.EventHandler;
import kivo.eventhandler.EventRunner;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.NativeObject;
import kivo.qor.vsync.VsyncSchedulerNativeAdapter;

/** The engine in a test: its UI thread, and a display that ticks when the test says so. */
public final class TestEngine {
    /** Code that a test runs on the UI thread. */
    public interface Task {
        void run() throws Exception;
    }

    private static final long FRAME_NS = 16_000_000;
    private static final EventHandler UI_THREAD;
    /** The token of the frame that the engine has requested, or 0. */
    private static long pendingRequest;
    /** The time of the last tick, in nanoseconds. */
    private static long time;

    static {
        NativeLibraries.load();
        System.load(System.getProperty("qor.testkit"));
        VsyncSchedulerNativeAdapter.setDisplay(token -> pendingRequest = token);
        UI_THREAD = new EventHandler(EventRunner.startThread("UI"));
        UI_THREAD.postTask(TestEngine::start);
    }

    private TestEngine() {}

    /** Runs the task on the UI thread and waits for it. If the task throws, the test fails. */
    public static void onUiThread(Task task) throws Exception {
        CompletableFuture<Void> done = new CompletableFuture<>();
        UI_THREAD.postTask(
                () -> {
                    try {
                        task.run();
                        done.complete(null);
                    } catch (Throwable failure) {
                        done.completeExceptionally(failure);
                    }
                });
        try {
            done.get(30, TimeUnit.SECONDS);
        } catch (ExecutionException failure) {
            throw new AssertionError("on the UI thread", failure.getCause());
        } catch (TimeoutException late) {
            throw new AssertionError("the UI thread does not answer", late);
        }
    }

    /**
     * Collects garbage. Waits until the cleaner thread has released an object that has just become garbage, and until
     * the UI thread has finished the releases that it has got so far.
     */
    public static void collectGarbage() throws Exception {
        CountDownLatch cleaned = new CountDownLatch(1);
        new NativeObject(/*handle=*/1, /*release=*/handle -> cleaned.countDown()) {};
        System.gc();
        cleaned.await();
        onUiThread(() -> {});
    }

    /** Runs a frame if the engine has requested one. Returns whether it has. */
    public static boolean tick() throws Exception {
        boolean[] requested = {false};
        onUiThread(
                () -> {
                    long token = pendingRequest;
                    pendingRequest = 0;
                    time += FRAME_NS;
                    requested[0] = token != 0;
                    if (requested[0]) {
                        VsyncSchedulerNativeAdapter.tick(token, time);
                    }
                });
        return requested[0];
    }

    /** Runs frames until the engine asks for no more, but at most 100. */
    public static void playToEnd() throws Exception {
        for (int i = 0; i < 100 && tick(); i++) {}
    }

    /** Asks the engine for a frame and runs the task with it. Call this on the UI thread. */
    public static native void runWithNextFrame(Runnable task);

    /** Stops the engine's clock at this time. */
    public static native void setClock(long nanoseconds);

    /** Makes the calling thread the engine's UI thread, and sets the date to 15 May 2024. */
    private static native void start();
}
