package kivo.qor.utils;

import kivo.qor.render.Path;

/**
 * The shape to which a component is cut, and that casts its shadow. Coordinates are pixels of the component. A new
 * contour is empty. A shape without an area makes it empty again.
 */
public final class Contour extends NativeObject {
    /** Creates an empty contour. */
    public Contour() {
        super(nativeGetContourHandle(), ContourCleaner::nativeContourRelease);
    }

    /** Copies another contour. */
    public void set(Contour other) {
        nativeSet(handle, other.handle);
        keepAlive(other);
    }

    /** Sets a rectangle. */
    public void setRect(Rect rect) {
        setRoundRect(rect, /*radius=*/0);
    }

    /** Sets a rectangle with round corners of this radius. */
    public void setRoundRect(Rect rect, float radius) {
        nativeSetContourEncompassRect(handle, rect.left, rect.top, rect.right, rect.bottom, radius);
        keepAlive();
    }

    /** Sets an oval that touches the four sides of the rectangle. */
    public void setOval(Rect rect) {
        nativeSetOval(handle, rect.left, rect.top, rect.right, rect.bottom);
        keepAlive();
    }

    /** Sets a path, which is copied. It has to be convex. Null makes the contour empty. */
    public void setPath(Path path) {
        nativeSetConvexPath(handle, handleOf(path));
        keepAlive(path);
    }

    /** Moves the shape. */
    public void translate(int dx, int dy) {
        nativeTranslate(handle, dx, dy);
        keepAlive();
    }

    /** {@return whether the contour is empty} */
    public boolean isEmpty() {
        return kept(nativeIsEmpty(handle));
    }

    /** Returns the rectangle, whose corners may be round, or that around a circle. Returns null for any other shape. */
    public Rect getRect() {
        Rect rect = new Rect();
        return kept(nativeGetRect(handle, rect)) ? rect : null;
    }

    /** {@return the radius of the corners or of the circle in pixels; 0 for any other shape} */
    public float getRadius() {
        return kept(nativeGetRadius(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetContourHandle();
    static native void nativeSetContourRect(long handle, int left, int top, int right, int bottom);
    static native void nativeSetContourEncompassRect(long handle, int left, int top, int right, int bottom,
            float radius);
    static native void nativeSetOval(long handle, int left, int top, int right, int bottom);
    static native void nativeTranslate(long handle, int dx, int dy);
    static native void nativeClear(long handle);
    static native boolean nativeIsEmpty(long handle);
    static native float nativeGetRadius(long handle);
    static native void nativeSetAlpha(long handle, int alpha);
    static native int nativeGetAlpha(long handle);
    static native void nativeSetContourColor(long handle, int color);
    static native int nativeGetContourColor(long handle);
    static native void nativeSetConvexPath(long handle, long path);
    static native void nativeSet(long handle, long source);
    static native boolean nativeGetRect(long handle, Rect out);

    static final class ContourCleaner {
        static native void nativeContourRelease(long handle);
    }
}
