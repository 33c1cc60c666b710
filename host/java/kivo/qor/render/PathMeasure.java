package kivo.qor.render;

import kivo.qor.utils.Matrix;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Point;

/**
 * Measures the outline of a path, for example to move something along it. If the outline has several parts, each begun
 * with `Path.moveTo`, only the first counts. Later changes of the path have no effect. Distances are in pixels from the
 * beginning of the outline.
 */
public final class PathMeasure extends NativeObject {
    private static final int MOVE_AND_TURN = 3;

    /** With `forceClosed`, the outline is measured with a line back to its beginning. */
    public PathMeasure(Path path, boolean forceClosed) {
        super(nativeCreatePathMeasureHandle(path.getHandle(), forceClosed),
                PathMeasureCleaner::nativePathMeasureRelease);
        keepAlive(path);
    }

    /** {@return the length in pixels} */
    public float getLength() {
        return kept(nativeGetLength(handle));
    }

    /** {@return whether the outline is closed} */
    public boolean isClosed() {
        return kept(nativeIsClosed(handle));
    }

    /** Returns the point at this distance, or null if the outline has no length. */
    public Point getPosition(float distance) {
        Point position = new Point(0, 0);
        return kept(nativeGetPosTan(handle, distance, position.position, /*tan=*/null)) ? position : null;
    }

    /**
     * Returns a matrix that moves the origin to the point at this distance, and turns the x axis in the direction of
     * the outline there. Returns null if the outline has no length.
     */
    public Matrix getMatrix(float distance) {
        Matrix matrix = new Matrix();
        return kept(nativeGetMatrix(handle, distance, matrix.getHandle(), MOVE_AND_TURN)) ? matrix : null;
    }

    /** Returns the part of the outline between two distances. It is empty if it has no length. */
    public Path getSegment(float startDistance, float stopDistance) {
        Path segment = new Path();
        nativeGetSegment(handle, startDistance, stopDistance, segment.getHandle(), /*startWithMoveTo=*/true);
        keepAlive();
        return segment;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreatePathMeasureHandle(long path, boolean forceClosed);
    static native void nativeSetPath(long handle, long path, boolean forceClosed);
    static native float nativeGetLength(long handle);
    static native boolean nativeIsClosed(long handle);
    static native boolean nativeGetPosTan(long handle, float distance, float[] pos, float[] tan);
    static native boolean nativeGetMatrix(long handle, float distance, long matrix, int flags);
    static native boolean nativeGetSegment(long handle, float startDistance, float stopDistance, long dstPath,
            boolean startWithMoveTo);

    static final class PathMeasureCleaner {
        static native void nativePathMeasureRelease(long handle);
    }
}
