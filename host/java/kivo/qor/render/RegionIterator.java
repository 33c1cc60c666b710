package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;

/** The rectangles of a region as it was, from top to bottom and from left to right. */
public final class RegionIterator extends NativeObject {
    public RegionIterator(Region region) {
        super(nativeGetIteratorHandle(region.getHandle()), RegionIteratorCleaner::nativeRegionIteratorRelease);
        Reference.reachabilityFence(region);
    }

    public static native long nativeGetIteratorHandle(long region);
    /** Writes the next one into the int fields left, top, right and bottom; false after the last. */
    public static native boolean nativeNext(long handle, Object out);

    static final class RegionIteratorCleaner {
        static native void nativeRegionIteratorRelease(long handle);
    }
}
