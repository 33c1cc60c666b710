package kivo.qor.vsync;

import java.util.function.LongConsumer;
import kivo.eventhandler.EventHandler;

/** The display's clock: answers each request of the engine with one tick on the UI thread. */
public final class VsyncSchedulerNativeAdapter {
    private static final long FRAME_NS = 1_000_000_000L / 60;

    private static volatile LongConsumer display = VsyncSchedulerNativeAdapter::tickWithNextFrame;
    private static EventHandler uiThread;

    private VsyncSchedulerNativeAdapter() {}

    /**
     * Takes the requests from now on; null for the real clock. The display answers each with one
     * call of {@link #tick}.
     */
    public static void setDisplay(LongConsumer newDisplay) {
        display = newDisplay != null ? newDisplay : VsyncSchedulerNativeAdapter::tickWithNextFrame;
    }

    /** Answers the request `token`, on the UI thread. The time is that of {@link System#nanoTime}. */
    public static void tick(long token, long timestampNs) {
        nativeOnVsync(token, timestampNs);
    }

    /** Called by the engine, on the UI thread. */
    private static void requestVsync(long token) {
        display.accept(token);
    }

    private static void tickWithNextFrame(long token) {
        if (uiThread == null) {
            uiThread = EventHandler.current();
        }
        long now = System.nanoTime();
        long next = (now / FRAME_NS + 1) * FRAME_NS;
        uiThread.postTask(() -> tick(token, next), (next - now) / 1000);
    }

    private static native void nativeOnVsync(long token, long timestampNs);
}
