package kivo.qor.utils;

import static org.junit.Assert.assertNull;
import static org.junit.Assume.assumeTrue;

import java.lang.ref.WeakReference;
import java.util.concurrent.atomic.AtomicLong;
import java.util.concurrent.locks.LockSupport;
import kivo.media.image.PixelMap;
import kivo.qor.testkit.TestEngine;
import org.junit.Test;

public class NativeHeapTest {
    /** The width and height of a picture. */
    private static final int SIDE = 2048;
    /** The size of the pixels of a picture. */
    private static final int BYTES = 4 * SIDE * SIDE;
    /**
     * So few that their host objects don't fill the heap of the virtual machine. Their pixels take
     * no memory, because nothing writes them.
     */
    private static final int MAX_PICTURES = 10_000;

    @Test
    public void picturesAreCollectedAlthoughTheirHostObjectsAreSmall() throws Exception {
        AtomicLong bytesPerPicture = new AtomicLong();
        TestEngine.onUiThread(() -> {
            long before = NativeHeap.countBytes();
            new PixelMap(SIDE, SIDE);
            bytesPerPicture.set(NativeHeap.countBytes() - before);
        });
        assumeTrue("a sanitizer has a heap of its own", bytesPerPicture.get() >= BYTES);

        // Makes pictures until NativeHeap starts a garbage collection, which frees the first one.
        TestEngine.onUiThread(() -> {
            WeakReference<PixelMap> first = new WeakReference<>(new PixelMap(SIDE, SIDE));
            for (int i = 0; i < MAX_PICTURES && first.get() != null; ++i) {
                new PixelMap(SIDE, SIDE);
                LockSupport.parkNanos(1_000_000);  // NativeHeap counts the bytes only every 50 ms
            }
            assertNull(first.get());
        });
    }
}
