package kivo.qor.utils;

/**
 * The shape to which a component is cut, and that casts its shadow. Coordinates are pixels of the component. A new
 * contour is empty. A shape without an area makes it empty again.
 */
public final class Contour extends NativeObject {
    /** Creates an empty contour. */
    public Contour() {
        super(nativeGetContourHandle(), ContourCleaner::nativeContourRelease);
    }

    /** Creates the native contour. */
    public static native long nativeGetContourHandle();
    /** Sets a rectangle. */
    public static native void nativeSetContourRect(
            long handle, int left, int top, int right, int bottom);
    /** Sets a rectangle with round corners of this radius. */
    public static native void nativeSetContourEncompassRect(
            long handle, int left, int top, int right, int bottom, float radius);
    /** Sets an oval that touches the four sides. */
    public static native void nativeSetOval(long handle, int left, int top, int right, int bottom);
    /** Moves the shape. */
    public static native void nativeTranslate(long handle, int dx, int dy);
    /** Makes the contour empty. */
    public static native void nativeClear(long handle);
    /** {@return whether the contour is empty} */
    public static native boolean nativeIsEmpty(long handle);
    /** {@return the radius of the corners in pixels; 0 for any shape but a rectangle} */
    public static native float nativeGetRadius(long handle);
    /**
     * Stores how opaque the component is inside the contour, from 0 to 255. This does not change
     * what is drawn.
     */
    public static native void nativeSetAlpha(long handle, int alpha);
    /** {@return what {@link #nativeSetAlpha} sets} */
    public static native int nativeGetAlpha(long handle);
    /** Stores a colour, as ARGB. This does not change what is drawn. */
    public static native void nativeSetContourColor(long handle, int color);
    /** {@return what {@link #nativeSetContourColor} sets} */
    public static native int nativeGetContourColor(long handle);
    /** Sets a path, which is copied. It has to be convex. 0 makes the contour empty. */
    public static native void nativeSetConvexPath(long handle, long path);
    /** Copies another contour. */
    public static native void nativeSet(long handle, long source);
    /** Writes the rectangle into `out`. Returns false, and writes only zeros, for any other shape. */
    public static native boolean nativeGetRect(long handle, Rect out);

    static final class ContourCleaner {
        static native void nativeContourRelease(long handle);
    }
}
