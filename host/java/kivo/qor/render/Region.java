package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/**
 * A set of pixels. Rectangles are objects with the int fields left, top, right and bottom; one
 * without area holds no pixels. Operations: 0 difference, 1 intersect, 2 union, 3 exclusive or,
 * 4 reverse difference, 5 replace; they and the setters answer whether any pixels are left. Used by
 * one thread at a time.
 */
public final class Region extends NativeObject {
    /** Without pixels. */
    public Region() {
        super(nativeGetRegionHandle(), RegionCleaner::nativeRegionRelease);
    }

    public static native long nativeGetRegionHandle();
    public static native void nativeSetRegion(long handle, long srcRegion);
    public static native void nativeSetRect(long handle, int left, int top, int right, int bottom);
    public static native boolean nativeSetRectReturnBoolean(
            long handle, int left, int top, int right, int bottom);
    /** The part of the path that lies inside the other region. */
    public static native boolean nativeSetPath(long handle, long path, long clipRegion);

    public static native boolean nativeOpWithRect(
            long handle, int left, int top, int right, int bottom, int op);
    public static native boolean nativeOpWithRegion(long handle, long other, int op);
    /** Combines the two others into this region. */
    public static native boolean nativeOpWith2Region(
            long handle, long regionA, long regionB, int op);
    public static native boolean nativeOpWithRectAndRegion(
            long handle, Object rect, long other, int op);

    public static native boolean nativeIsEmpty(long handle);
    /** {@return what {@link #nativeSetRect} sets} */
    public static native boolean nativeIsRect(long handle);
    /** Whether it takes more than one rectangle. */
    public static native boolean nativeIsComplex(long handle);
    public static native boolean nativeContains(long handle, int x, int y);
    /** Whether the region is a rectangle that contains the other. */
    public static native boolean nativeQuickContains(
            long handle, int left, int top, int right, int bottom);
    /** Whether the bounds have nothing in common. */
    public static native boolean nativeQuickRejectWithRect(
            long handle, int left, int top, int right, int bottom);
    public static native boolean nativeQuickRejectWithRegion(long handle, long other);
    /** Writes into the rectangle. False when the region is empty. */
    public static native boolean nativeGetBounds(long handle, Object out);
    /** Replaces the path's content, unless the region is empty. */
    public static native boolean nativeGetBoundaryPath(long handle, long path);

    /** Into another region. A region that would leave the range of int stops at its end. */
    public static native void nativeTranslate(long handle, int dx, int dy, long dstRegion);
    public static native void nativeTranslateWithoutRegion(long handle, int dx, int dy);
    /** Always null. */
    public static native String nativeToString(long handle);

    static final class RegionCleaner {
        static native void nativeRegionRelease(long handle);
    }
}
