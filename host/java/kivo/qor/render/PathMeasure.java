package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;

/** Lengths and places along the first contour of a path, as the path was when it was handed over. */
public final class PathMeasure extends NativeObject {
    /** With `forceClosed`, an open contour counts as closed. */
    public PathMeasure(Path path, boolean forceClosed) {
        super(nativeCreatePathMeasureHandle(path.getHandle(), forceClosed), PathMeasureCleaner::nativePathMeasureRelease);
        Reference.reachabilityFence(path);
    }

    /** Without a path there is nothing to measure. */
    public static native long nativeCreatePathMeasureHandle(long path, boolean forceClosed);
    public static native void nativeSetPath(long handle, long path, boolean forceClosed);
    public static native float nativeGetLength(long handle);
    public static native boolean nativeIsClosed(long handle);
    /** Writes x and y into each array that is there and has room. */
    public static native boolean nativeGetPosTan(
            long handle, float distance, float[] pos, float[] tan);
    /** Flag 1 moves the matrix to the position, 2 turns it along the tangent. */
    public static native boolean nativeGetMatrix(
            long handle, float distance, long matrix, int flags);
    /** Appends what lies between two distances to the path. */
    public static native boolean nativeGetSegment(long handle, float startDistance,
            float stopDistance, long dstPath, boolean startWithMoveTo);

    static final class PathMeasureCleaner {
        static native void nativePathMeasureRelease(long handle);
    }
}
