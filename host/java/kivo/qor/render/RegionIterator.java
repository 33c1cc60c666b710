package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;

/**
 * Returns the rectangles of a region one after the other, from top to bottom and from left to right. Later changes of
 * the region have no effect.
 */
public final class RegionIterator extends NativeObject {
    /** Begins with the first rectangle. */
    public RegionIterator(Region region) {
        super(nativeGetIteratorHandle(region.getHandle()), RegionIteratorCleaner::nativeRegionIteratorRelease);
        Reference.reachabilityFence(region);
    }

    /** Creates the native iterator. */
    public static native long nativeGetIteratorHandle(long region);
    /**
     * Writes the next rectangle into the int fields left, top, right and bottom of `out`. Returns false after the last
     * one.
     */
    public static native boolean nativeNext(long handle, Object out);

    static final class RegionIteratorCleaner {
        static native void nativeRegionIteratorRelease(long handle);
    }
}
