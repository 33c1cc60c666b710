package kivo.qor.render;

import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * A set of pixels, for example all that a shape covers. A rectangle without an area has no pixels. Use a region on one
 * thread at a time.
 */
public final class Region extends NativeObject {
    /** For `combine`: removes the other pixels. */
    public static final int DIFFERENCE = 0;
    /** For `combine`: keeps the pixels that both have. */
    public static final int INTERSECT = 1;
    /** For `combine`: adds the other pixels. */
    public static final int UNION = 2;
    /** For `combine`: keeps the pixels that only one of them has. */
    public static final int XOR = 3;
    /** For `combine`: keeps the pixels that only the other one has. */
    public static final int REVERSE_DIFFERENCE = 4;

    /** Creates an empty region. */
    public Region() {
        super(nativeGetRegionHandle(), RegionCleaner::nativeRegionRelease);
    }

    /** Copies another region. */
    public void set(Region other) {
        nativeSetRegion(handle, other.handle);
        keepAlive(other);
    }

    /** Sets a rectangle. */
    public void set(Rect rect) {
        nativeSetRect(handle, rect.left, rect.top, rect.right, rect.bottom);
        keepAlive();
    }

    /** Sets the part of a path that lies inside another region. */
    public void set(Path path, Region clip) {
        nativeSetPath(handle, path.getHandle(), clip.handle);
        keepAlive(path, clip);
    }

    /** Combines the region with a rectangle, for example by UNION. Returns whether the result has any pixels. */
    public boolean combine(Rect rect, int operation) {
        return kept(nativeOpWithRect(handle, rect.left, rect.top, rect.right, rect.bottom, operation));
    }

    /** Combines the region with another one, for example by UNION. Returns whether the result has any pixels. */
    public boolean combine(Region other, int operation) {
        return kept(nativeOpWithRegion(handle, other.handle, operation), other);
    }

    /** Moves the region. */
    public void translate(int dx, int dy) {
        nativeTranslateWithoutRegion(handle, dx, dy);
        keepAlive();
    }

    /** {@return whether the region has no pixels} */
    public boolean isEmpty() {
        return kept(nativeIsEmpty(handle));
    }

    /** {@return whether the region is one rectangle} */
    public boolean isRect() {
        return kept(nativeIsRect(handle));
    }

    /** {@return whether the region has this pixel} */
    public boolean contains(int x, int y) {
        return kept(nativeContains(handle, x, y));
    }

    /** {@return the rectangle around the region} */
    public Rect getBounds() {
        Rect bounds = new Rect();
        nativeGetBounds(handle, bounds);
        keepAlive();
        return bounds;
    }

    /** {@return the outline of the region} */
    public Path getBoundaryPath() {
        Path path = new Path();
        nativeGetBoundaryPath(handle, path.getHandle());
        keepAlive();
        return path;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetRegionHandle();
    static native void nativeSetRegion(long handle, long srcRegion);
    static native void nativeSetRect(long handle, int left, int top, int right, int bottom);
    static native boolean nativeSetRectReturnBoolean(long handle, int left, int top, int right, int bottom);
    static native boolean nativeSetPath(long handle, long path, long clipRegion);
    static native boolean nativeOpWithRect(long handle, int left, int top, int right, int bottom, int op);
    static native boolean nativeOpWithRegion(long handle, long other, int op);
    static native boolean nativeOpWith2Region(long handle, long regionA, long regionB, int op);
    static native boolean nativeOpWithRectAndRegion(long handle, Object rect, long other, int op);
    static native boolean nativeIsEmpty(long handle);
    static native boolean nativeIsRect(long handle);
    static native boolean nativeIsComplex(long handle);
    static native boolean nativeContains(long handle, int x, int y);
    static native boolean nativeQuickContains(long handle, int left, int top, int right, int bottom);
    static native boolean nativeQuickRejectWithRect(long handle, int left, int top, int right, int bottom);
    static native boolean nativeQuickRejectWithRegion(long handle, long other);
    static native boolean nativeGetBounds(long handle, Object out);
    static native boolean nativeGetBoundaryPath(long handle, long path);
    static native void nativeTranslate(long handle, int dx, int dy, long dstRegion);
    static native void nativeTranslateWithoutRegion(long handle, int dx, int dy);
    /** Despite its name, always returns null. */
    static native String nativeToString(long handle);

    static final class RegionCleaner {
        static native void nativeRegionRelease(long handle);
    }
}
