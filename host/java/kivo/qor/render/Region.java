package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/**
 * A set of pixels, for example all that a shape covers. Rectangles are objects with the int fields left, top, right and
 * bottom; one without an area has no pixels. Use a region on one thread at a time.
 *
 * <p>The methods with an `op` combine a region with another one, and return whether the result has
 * any pixels. `op` 0 removes the pixels of the other region, 1 keeps those that both have, 2 adds
 * those of the other, 3 keeps those that only one of them has, 4 keeps those that only the other
 * has, and 5 takes the other region as it is.
 */
public final class Region extends NativeObject {
    /** Creates an empty region. */
    public Region() {
        super(nativeGetRegionHandle(), RegionCleaner::nativeRegionRelease);
    }

    /** Creates an empty native region. */
    public static native long nativeGetRegionHandle();
    /** Copies another region. */
    public static native void nativeSetRegion(long handle, long srcRegion);
    /** Sets a rectangle. */
    public static native void nativeSetRect(long handle, int left, int top, int right, int bottom);
    /** Sets a rectangle, and returns whether it has any pixels. */
    public static native boolean nativeSetRectReturnBoolean(
            long handle, int left, int top, int right, int bottom);
    /** Sets the part of a path that lies inside another region. Returns whether it has any pixels. */
    public static native boolean nativeSetPath(long handle, long path, long clipRegion);

    /** Combines the region with a rectangle. */
    public static native boolean nativeOpWithRect(
            long handle, int left, int top, int right, int bottom, int op);
    /** Combines the region with another one. */
    public static native boolean nativeOpWithRegion(long handle, long other, int op);
    /** Combines two other regions, and stores the result here. */
    public static native boolean nativeOpWith2Region(
            long handle, long regionA, long regionB, int op);
    /** Combines a rectangle with another region, and stores the result here. */
    public static native boolean nativeOpWithRectAndRegion(
            long handle, Object rect, long other, int op);

    /** {@return whether the region has no pixels} */
    public static native boolean nativeIsEmpty(long handle);
    /** {@return whether the region is one rectangle} */
    public static native boolean nativeIsRect(long handle);
    /** {@return whether the region consists of several rectangles} */
    public static native boolean nativeIsComplex(long handle);
    /** {@return whether the region has this pixel} */
    public static native boolean nativeContains(long handle, int x, int y);
    /** {@return whether the region is one rectangle that contains this one} */
    public static native boolean nativeQuickContains(
            long handle, int left, int top, int right, int bottom);
    /** {@return whether the bounds of the region have nothing in common with this rectangle} */
    public static native boolean nativeQuickRejectWithRect(
            long handle, int left, int top, int right, int bottom);
    /** {@return whether the bounds of both regions have nothing in common} */
    public static native boolean nativeQuickRejectWithRegion(long handle, long other);
    /** Writes the rectangle around the region into `out`. Returns false if the region is empty. */
    public static native boolean nativeGetBounds(long handle, Object out);
    /** Writes the outline of the region into the path, unless the region is empty. */
    public static native boolean nativeGetBoundaryPath(long handle, long path);

    /** Writes the moved region into `dstRegion`. */
    public static native void nativeTranslate(long handle, int dx, int dy, long dstRegion);
    /** Moves the region. */
    public static native void nativeTranslateWithoutRegion(long handle, int dx, int dy);
    /** Despite its name, always returns null. */
    public static native String nativeToString(long handle);

    static final class RegionCleaner {
        static native void nativeRegionRelease(long handle);
    }
}
