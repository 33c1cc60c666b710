import java.util.concurrent.CompletableFuture;
import kivo.eventhandler.EventHandler;
import kivo.eventhandler.EventRunner;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.vsync.VsyncSchedulerNativeAdapter;
import kivo.qor.window.wmc.QOREngineAdapter;

/**
 * A window with its own UI thread. Time passes, and frames are drawn, only when the benchmark calls {@link #tick}.
 * The functions for the window, from {@link #open} to {@link #tick}, are called on the UI thread.
 */
final class BenchWindow {
    private static final long FRAME_NANOSECONDS = 16_000_000;

    static {
        quietLog();
    }

    private final EventHandler uiThread = new EventHandler(EventRunner.startThread("UI"));
    private final QOREngineAdapter engine = new QOREngineAdapter();
    private ComponentContainer root;
    private long window;
    /** The token of the frame that the engine has asked for, or 0 if it has asked for none. */
    private long requestedFrame;
    private long time;

    /** Runs the task on the UI thread and waits for it. Not to be called on the UI thread. */
    void onUiThread(Runnable task) {
        CompletableFuture.runAsync(task, uiThread::postTask).join();
    }

    /** Opens the window with `content`, which fills it. */
    void open(Component content, int width, int height) {
        long output = pixelFunction();
        VsyncSchedulerNativeAdapter.setDisplay(token -> requestedFrame = token);
        content.setSize(width, height);
        root = new ComponentContainer();
        root.setSize(width, height);
        root.addComponent(content);
        window = engine.nativeCreate();
        engine.nativeCreateOutputMultiplatformBuffer(window, output, width, height, width, height);
        engine.nativeSetContentLayout(window, root);
        engine.nativeLoad(window, /*surface=*/null, width, height);
    }

    void close() {
        engine.nativeDestroy(window);
    }

    void setBackgroundColor(int rgb) {
        engine.nativeSetBackgroundColor(window, rgb >> 16 & 0xFF, rgb >> 8 & 0xFF, rgb & 0xFF);
    }

    /** Advances the clock by one frame, and starts a frame if the engine has asked for one. */
    void tick() {
        time += FRAME_NANOSECONDS;
        setClock(time);
        long token = requestedFrame;
        requestedFrame = 0;
        if (token != 0) {
            VsyncSchedulerNativeAdapter.tick(token, time);
        }
    }

    /** Returns the processor time of all threads of the process, in nanoseconds. */
    static native long processorTime();

    /**
     * Waits until the render thread has finished. Returns the processor time at which the last pixels
     * arrived, or 0 if none have arrived since the previous call.
     */
    static native long awaitPixels();

    /** Copies the pixels of the whole window, as of the last frame, to `argb`. */
    static native void readPixels(int[] argb);

    private static native void quietLog();

    /** Returns the address of the native function that receives the pixels of each frame. */
    private static native long pixelFunction();

    private static native void setClock(long nanoseconds);
}
