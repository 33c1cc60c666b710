package kivo.qor.utils;

import java.util.concurrent.TimeUnit;

/**
 * Calls `System.gc()` when the native heap has grown a lot since the last collection: by more than 100 MB, and to more
 * than twice its size. By itself, the virtual machine waits until its own heap is full. But in that heap even a large
 * picture is a small object: its pixels are in the native heap.
 */
final class NativeHeap {
    /** In bytes. It is not less because a collection can pause the UI thread. */
    private static final long MIN_GROWTH = 100_000_000;
    /**
     * The least time between two counts. A count takes up to a millisecond when the heap is in many
     * pieces.
     */
    private static final long COUNT_INTERVAL_NS = TimeUnit.MILLISECONDS.toNanos(50);

    private static volatile long lastCountTime = System.nanoTime();
    /**
     * The fewest bytes that were in use since the last collection. The bytes in use go on falling after a collection,
     * because the objects that it finds are released some time later.
     */
    private static long minBytesInUse = Long.MAX_VALUE;

    private NativeHeap() {}

    /** Called after each native object is made. Collects garbage if the native heap has grown too much. */
    static void limitGarbage() {
        if (System.nanoTime() - lastCountTime >= COUNT_INTERVAL_NS) {
            collectIfGrown();
        }
    }

    private static synchronized void collectIfGrown() {
        long used = countBytes();
        minBytesInUse = Math.min(minBytesInUse, used);
        if (used - minBytesInUse > Math.max(MIN_GROWTH, minBytesInUse)) {
            minBytesInUse = used;
            System.gc();
        }
        lastCountTime = System.nanoTime();
    }

    /** Returns how many bytes of native memory the whole process uses. */
    static native long countBytes();
}
