package kivo.qor.utils;

import java.util.concurrent.TimeUnit;

/**
 * Has garbage collected before it fills the native heap. The virtual machine waits for its own heap to
 * fill up, where a picture takes no more than any other object.
 */
final class NativeHeap {
    /** In bytes. The heap has to double too, as a collection can pause the UI thread. */
    private static final long MIN_GROWTH = 100_000_000;
    /** Counting takes up to a millisecond when the heap is in many pieces. */
    private static final long COUNT_INTERVAL_NS = TimeUnit.MILLISECONDS.toNanos(50);

    private static volatile long lastCount = System.nanoTime();
    /** The least that was in use since the last collection. */
    private static long minBytesInUse = Long.MAX_VALUE;

    private NativeHeap() {}

    /** To be called as native objects are made. */
    static void limitGarbage() {
        if (System.nanoTime() - lastCount >= COUNT_INTERVAL_NS) {
            collectIfGrown();
        }
    }

    private static synchronized void collectIfGrown() {
        long used = countBytes();
        minBytesInUse = Math.min(minBytesInUse, used);  // what a collection finds is released some time after it
        if (used - minBytesInUse > Math.max(MIN_GROWTH, minBytesInUse)) {
            minBytesInUse = used;
            System.gc();
        }
        lastCount = System.nanoTime();
    }

    /** In use by the whole process. */
    static native long countBytes();
}
