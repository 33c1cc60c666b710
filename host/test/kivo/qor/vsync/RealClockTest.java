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
        // The task asks for the next frame itself, until there were ten.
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
                    VsyncSchedulerNativeAdapter.setDisplay(null);  // back to the real clock
                    TestEngine.runWithNextFrame(draw[0]);
                });
        assertEquals("UI", lastFrame.get(30, TimeUnit.SECONDS).getName());
        // There are 9 intervals between 10 frames, each of nearly 17 ms.
        assertTrue(System.nanoTime() - start >= 9 * 16_000_000);
    }
}
