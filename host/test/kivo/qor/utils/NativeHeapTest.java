package kivo.qor.utils;

import static org.junit.Assert.assertNull;
import static org.junit.Assume.assumeTrue;

import java.lang.ref.WeakReference;
import kivo.media.image.PixelMap;
import kivo.qor.testkit.TestEngine;
import org.junit.Test;

public class NativeHeapTest {
    private static final int SIDE = 2048;
    private static final int BYTES = 4 * SIDE * SIDE;
    /** So few that they do not fill the virtual machine's own heap. Their memory is never touched. */
    private static final int MOST_PICTURES = 10_000;

    @Test
    public void picturesAreCollectedThoughTheirHostObjectsAreSmall() throws Exception {
        TestEngine.onUiThread(() -> {
            long before = NativeHeap.countBytes();
            WeakReference<PixelMap> first = new WeakReference<>(new PixelMap(SIDE, SIDE));
            assumeTrue("no sanitizer has a heap of its own", NativeHeap.countBytes() - before >= BYTES);
            for (int i = 0; i < MOST_PICTURES && first.get() != null; ++i) {
                new PixelMap(SIDE, SIDE);
            }
            assertNull(first.get());
        });
    }
}
