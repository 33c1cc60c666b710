package kivo.qor.render;

import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * Returns the rectangles of a region one after the other, from top to bottom and from left to right. Later changes of
 * the region have no effect.
 */
public final class RegionIterator extends NativeObject {
    /** Begins with the first rectangle. */
    public RegionIterator(Region region) {
        super(nativeGetIteratorHandle(region.getHandle()), RegionIteratorCleaner::nativeRegionIteratorRelease);
        keepAlive(region);
    }

    /** Returns the next rectangle, or null after the last one. */
    public Rect next() {
        Rect rect = new Rect();
        return kept(nativeNext(handle, rect)) ? rect : null;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetIteratorHandle(long region);
    static native boolean nativeNext(long handle, Object out);

    static final class RegionIteratorCleaner {
        static native void nativeRegionIteratorRelease(long handle);
    }
}
