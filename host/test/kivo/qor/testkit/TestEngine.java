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
    /** What a test does on the UI thread. */
    public interface Task {
        void run() throws Exception;
    }

    private static final long FRAME_NS = 16_000_000;
    private static final EventHandler UI_THREAD;
    private static long pendingRequest;
    private static long time;

    static {
        NativeLibraries.load();
        System.load(System.getProperty("qor.testkit"));
        VsyncSchedulerNativeAdapter.setDisplay(token -> pendingRequest = token);
        UI_THREAD = new EventHandler(EventRunner.startThread("UI"));
        UI_THREAD.postTask(TestEngine::start);
    }

    private TestEngine() {}

    /** Runs the task on the UI thread, and what it throws ends the test. */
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

    /** Until the cleaner has come to a new piece of garbage, and the UI thread to what it got. */
    public static void collectGarbage() throws Exception {
        CountDownLatch cleaned = new CountDownLatch(1);
        new NativeObject(1, handle -> cleaned.countDown()) {};
        System.gc();
        cleaned.await();
        onUiThread(() -> {});
    }

    /** Answers the engine's request for a frame. False when there is none. */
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

    /** Asks the engine for a frame and runs the task with it. To be called on the UI thread. */
    public static native void runWithNextFrame(Runnable task);

    /** From now on the engine's clock stands at this time. */
    public static native void setClock(long nanoseconds);

    /** Makes the calling thread the engine's UI thread. */
    private static native void start();
}
