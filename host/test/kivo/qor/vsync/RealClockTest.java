package kivo.qor.vsync;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.util.concurrent.CompletableFuture;
import java.util.concurrent.TimeUnit;
import kivo.qor.testkit.TestEngine;
import org.junit.Test;

public class RealClockTest {
    @Test
    public void realClockTicksAtMostSixtyTimesASecond() throws Exception {
        CompletableFuture<Thread> lastFrame = new CompletableFuture<>();
        int[] frames = {0};
        // Asks for the next frame itself, until it has run with ten.
        Runnable[] draw = {null};
        draw[0] =
                () -> {
                    if (++frames[0] < 10) {
                        TestEngine.runWithNextFrame(draw[0]);
                    } else {
                        lastFrame.complete(Thread.currentThread());
                    }
                };

        long start = System.nanoTime();
        TestEngine.onUiThread(
                () -> {
                    VsyncSchedulerNativeAdapter.setDisplay(null);  // brings the real clock back
                    TestEngine.runWithNextFrame(draw[0]);
                });
        assertEquals("UI", lastFrame.get(30, TimeUnit.SECONDS).getName());
        // There are 9 intervals between 10 frames, each of nearly 17 ms.
        assertTrue(System.nanoTime() - start >= 9 * 16_000_000);
    }
}
