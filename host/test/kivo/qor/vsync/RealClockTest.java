package kivo.qor.vsync;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.util.concurrent.CompletableFuture;
import java.util.concurrent.TimeUnit;
import kivo.qor.testkit.TestEngine;
import org.junit.Test;

public class RealClockTest {
    private static final int FRAMES = 10;
    /** A little less than a sixtieth of a second. */
    private static final long MIN_INTERVAL_NS = 16_000_000;

    @Test
    public void realClockTicksAtMostSixtyTimesASecond() throws Exception {
        CompletableFuture<Thread> lastFrame = new CompletableFuture<>();
        int[] frames = {0};
        // Each frame requests the next one.
        Runnable[] draw = {null};
        draw[0] =
                () -> {
                    if (++frames[0] < FRAMES) {
                        TestEngine.runWithNextFrame(draw[0]);
                    } else {
                        lastFrame.complete(Thread.currentThread());
                    }
                };

        long start = System.nanoTime();
        TestEngine.onUiThread(
                () -> {
                    VsyncSchedulerNativeAdapter.setDisplay(null);  // back to the real clock
                    TestEngine.runWithNextFrame(draw[0]);
                });
        assertEquals("UI", lastFrame.get(30, TimeUnit.SECONDS).getName());
        assertTrue(System.nanoTime() - start >= (FRAMES - 1) * MIN_INTERVAL_NS);
    }
}
