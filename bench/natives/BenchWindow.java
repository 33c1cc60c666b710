import java.util.concurrent.CompletableFuture;
import kivo.eventhandler.EventHandler;
import kivo.eventhandler.EventRunner;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.vsync.VsyncSchedulerNativeAdapter;
import kivo.qor.window.wmc.QOREngineAdapter;

/** A window with its UI thread, whose clock and frames are driven by hand, on that thread. */
final class BenchWindow {
    private static final long FRAME_NANOSECONDS = 16_000_000;

    static {
        quietLog();
    }

    private final EventHandler uiThread = new EventHandler(EventRunner.startThread("UI"));
    private final QOREngineAdapter engine = new QOREngineAdapter();
    private ComponentContainer root;
    private long window;
    private long pendingRequest;
    private long time;

    /** From another thread, which waits for the task. */
    void onUiThread(Runnable task) {
        CompletableFuture.runAsync(task, uiThread::postTask).join();
    }

    /** The content fills the window. */
    void open(Component content, int width, int height) {
        long output = pixelFunction();
        VsyncSchedulerNativeAdapter.setDisplay(token -> pendingRequest = token);
        content.setSize(width, height);
        root = new ComponentContainer();
        root.setSize(width, height);
        root.addComponent(content);
        window = engine.nativeCreate();
        engine.nativeCreateOutputMultiplatformBuffer(window, output, width, height, width, height);
        engine.nativeSetContentLayout(window, root);
        engine.nativeLoad(window, null, width, height);
    }

    void close() {
        engine.nativeDestroy(window);
    }

    void setBackgroundColor(int rgb) {
        engine.nativeSetBackgroundColor(window, rgb >> 16 & 0xFF, rgb >> 8 & 0xFF, rgb & 0xFF);
    }

    /** Lets the time of a frame pass, and starts one if the engine has asked for it. */
    void tick() {
        time += FRAME_NANOSECONDS;
        setClock(time);
        long token = pendingRequest;
        pendingRequest = 0;
        if (token != 0) {
            VsyncSchedulerNativeAdapter.tick(token, time);
        }
    }

    /** In nanoseconds, of all threads of the process. */
    static native long processorTime();

    /**
     * Waits for the render thread. The processor time at which pixels last arrived, or 0 when none
     * have since the call before.
     */
    static native long awaitPixels();

    /** The whole picture of the last frame. */
    static native void readPixels(int[] argb);

    private static native void quietLog();

    private static native long pixelFunction();

    private static native void setClock(long nanoseconds);
}
