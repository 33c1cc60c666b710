package kivo.qor.utils;

/** The shape that a component is clipped to, and casts its shadow from. */
public final class Contour extends NativeObject {
    public Contour() {
        super(nativeGetContourHandle(), ContourCleaner::nativeContourRelease);
    }

    public static native long nativeGetContourHandle();
    /** A shape without an area leaves the contour empty. */
    public static native void nativeSetContourRect(
            long handle, int left, int top, int right, int bottom);
    public static native void nativeSetContourEncompassRect(
            long handle, int left, int top, int right, int bottom, float radius);
    public static native void nativeSetOval(long handle, int left, int top, int right, int bottom);
    public static native void nativeTranslate(long handle, int dx, int dy);
    public static native void nativeClear(long handle);
    public static native boolean nativeIsEmpty(long handle);
    public static native float nativeGetRadius(long handle);
    public static native void nativeSetAlpha(long handle, int alpha);
    /** {@return what {@link #nativeSetAlpha} sets} */
    public static native int nativeGetAlpha(long handle);
    public static native void nativeSetContourColor(long handle, int color);
    /** {@return what {@link #nativeSetContourColor} sets} */
    public static native int nativeGetContourColor(long handle);
    /** Keeps a copy of the path. Handle 0 empties the contour. */
    public static native void nativeSetConvexPath(long handle, long path);
    public static native void nativeSet(long handle, long source);
    /** False, and all zeros, unless it is a rectangle, rounded or not. */
    public static native boolean nativeGetRect(long handle, Rect out);

    static final class ContourCleaner {
        static native void nativeContourRelease(long handle);
    }
}
