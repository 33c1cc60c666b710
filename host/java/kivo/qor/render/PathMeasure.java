package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;

/**
 * Measures the outline of a path, for example to move something along it. If the outline has
 * several parts, each begun with `Path.moveTo`, only the first counts. Later changes of the path
 * have no effect. Distances are in pixels from the beginning of the outline. The natives that write
 * something return false, and write nothing, if the outline or the requested section has no length.
 */
public final class PathMeasure extends NativeObject {
    /** With `forceClosed`, the outline is measured with a line back to its beginning. */
    public PathMeasure(Path path, boolean forceClosed) {
        super(nativeCreatePathMeasureHandle(path.getHandle(), forceClosed),
                PathMeasureCleaner::nativePathMeasureRelease);
        Reference.reachabilityFence(path);
    }

    /** Creates the native object. Without a path everything has the length 0. */
    public static native long nativeCreatePathMeasureHandle(long path, boolean forceClosed);
    /** Measures another path. */
    public static native void nativeSetPath(long handle, long path, boolean forceClosed);
    /** {@return the length in pixels} */
    public static native float nativeGetLength(long handle);
    /** {@return whether the outline is closed} */
    public static native boolean nativeIsClosed(long handle);
    /**
     * Writes the point at this distance into `pos`, and the direction there into `tan`, each as x and y. Either may be
     * null.
     */
    public static native boolean nativeGetPosTan(
            long handle, float distance, float[] pos, float[] tan);
    /**
     * Writes a matrix that leads to this distance: flag 1 moves there, flag 2 turns in the direction of the outline; 3
     * does both.
     */
    public static native boolean nativeGetMatrix(
            long handle, float distance, long matrix, int flags);
    /**
     * Adds the section between two distances to the path `dstPath`. With `startWithMoveTo` it begins a new part of that
     * path's outline.
     */
    public static native boolean nativeGetSegment(long handle, float startDistance,
            float stopDistance, long dstPath, boolean startWithMoveTo);

    static final class PathMeasureCleaner {
        static native void nativePathMeasureRelease(long handle);
    }
}
