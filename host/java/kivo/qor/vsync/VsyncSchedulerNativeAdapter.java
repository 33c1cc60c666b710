package kivo.qor.vsync;

import java.util.function.LongConsumer;
import kivo.eventhandler.EventHandler;

/**
 * The clock of the display. The engine asks it for each frame, and draws the frame when the tick comes. By default
 * there are 60 ticks a second; a test can send them itself.
 */
public final class VsyncSchedulerNativeAdapter {
    private static final long FRAME_NS = 1_000_000_000L / 60;

    private static volatile LongConsumer display = VsyncSchedulerNativeAdapter::postNextTick;
    private static EventHandler uiHandler;

    private VsyncSchedulerNativeAdapter() {}

    /**
     * Lets `newDisplay` send the ticks from now on. It is called on the UI thread for each tick that the engine needs,
     * with a token. It has to pass this token to {@link #tick}, during the call or later. Null brings the real clock
     * back.
     */
    public static void setDisplay(LongConsumer newDisplay) {
        display = newDisplay != null ? newDisplay : VsyncSchedulerNativeAdapter::postNextTick;
    }

    /**
     * Answers the request with this token: the engine makes the frame during the call. Call it on the UI thread,
     * once for each token. `timestampNs` is the time of the frame as {@link System#nanoTime} counts it.
     */
    public static void tick(long token, long timestampNs) {
        nativeOnVsync(token, timestampNs);
    }

    /** Called by the engine on the UI thread, when it needs a tick. */
    private static void requestVsync(long token) {
        display.accept(token);
    }

    private static void postNextTick(long token) {
        if (uiHandler == null) {
            uiHandler = EventHandler.current();
        }
        long now = System.nanoTime();
        long next = (now / FRAME_NS + 1) * FRAME_NS;
        long delayMicroseconds = (next - now) / 1000;
        uiHandler.postTask(() -> tick(token, next), delayMicroseconds);
    }

    private static native void nativeOnVsync(long token, long timestampNs);
}
