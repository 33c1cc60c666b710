package kivo.qor.utils;

import static org.junit.Assert.assertTrue;
import static org.junit.Assume.assumeTrue;

import java.lang.ref.WeakReference;
import java.util.concurrent.atomic.AtomicLong;
import java.util.concurrent.locks.LockSupport;
import kivo.media.image.PixelMap;
import kivo.qor.testkit.TestEngine;
import org.junit.Test;

public class NativeHeapTest {
    private static final int SIDE = 2048;
    private static final int BYTES = 4 * SIDE * SIDE;
    /** Too few to fill the virtual machine's own heap. Their memory is never touched. */
    private static final int MOST_PICTURES = 10_000;

    @Test
    public void picturesAreCollectedThoughTheirHostObjectsAreSmall() throws Exception {
        AtomicLong growth = new AtomicLong();
        TestEngine.onUiThread(() -> {
            long before = NativeHeap.countBytes();
            WeakReference<PixelMap> first = new WeakReference<>(new PixelMap(SIDE, SIDE));
            growth.set(NativeHeap.countBytes() - before);
            for (int i = 0; i < MOST_PICTURES && growth.get() >= BYTES && first.get() != null; ++i) {
                new PixelMap(SIDE, SIDE);
                LockSupport.parkNanos(1_000_000);  // the heap is counted by time, not by pictures
            }
            assertTrue(growth.get() < BYTES || first.get() == null);
        });
        assumeTrue("a sanitizer has a heap of its own", growth.get() >= BYTES);
    }
}
