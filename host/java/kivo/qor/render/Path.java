package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Point;

/**
 * An outline of lines and curves. Points are objects with a float array position, rectangles have
 * the float fields left, top, right and bottom, which must enclose an area where they are read.
 * Angles are in degrees; shapes are added clockwise for direction 0, counter-clockwise for 1. Used by
 * one thread at a time.
 */
public final class Path extends NativeObject {
    public Path() {
        super(nativeGetPathHandle(), PathCleaner::nativePathRelease);
    }

    /** A copy. */
    public Path(Path other) {
        super(nativeCopyPath(other.getHandle()), PathCleaner::nativePathRelease);
        Reference.reachabilityFence(other);
    }

    public void moveTo(float x, float y) {
        nativeMoveTo(handle, x, y);
        Reference.reachabilityFence(this);
    }

    public void lineTo(float x, float y) {
        nativeLineTo(handle, x, y);
        Reference.reachabilityFence(this);
    }

    public void cubicTo(Point control1, Point control2, Point end) {
        nativeCubicTo(handle, control1, control2, end);
        Reference.reachabilityFence(this);
    }

    /** Clockwise. */
    public void addCircle(Point center, float radius) {
        nativeAddCircle(handle, center, radius, 0);
        Reference.reachabilityFence(this);
    }

    public static native long nativeGetPathHandle();
    public static native long nativeCopyPath(long source);
    public static native void nativeSet(long handle, long source);
    public static native void nativeSwap(long handle, long other);
    public static native void nativeReset(long handle);
    /** Empties the path, but keeps its storage for what comes next. */
    public static native void nativeRewind(long handle);

    /** Implements {@link #moveTo}. */
    public static native void nativeMoveTo(long handle, float x, float y);
    /** Implements {@link #lineTo}. */
    public static native void nativeLineTo(long handle, float x, float y);
    public static native void nativeQuadTo(long handle, Object control, Object end);
    public static native void nativeConicTo(long handle, Object control, Object end, float weight);
    /** Implements {@link #cubicTo}. */
    public static native void nativeCubicTo(
            long handle, Object control1, Object control2, Object end);
    /** An arc that touches the lines to the corner and from there to the end. */
    public static native void nativeArcTo(long handle, Object corner, Object end, float radius);
    /** An arc of an ellipse; its larger part for arc size 1. */
    public static native void nativeArcToWithArcSize(
            long handle, Object radii, float xAxisRotate, int arcSize, int direction, Object end);
    public static native void nativeArcToWithRect(long handle, float left, float top, float right,
            float bottom, float startAngle, float sweepAngle, boolean forceMoveTo);
    public static native void nativeClose(long handle);
    public static native void nativeSetLastPoint(long handle, float x, float y);

    // Relative to the last point.
    public static native void nativeRMoveTo(long handle, float dx, float dy);
    public static native void nativeRLineTo(long handle, float dx, float dy);
    public static native void nativeRQuadTo(
            long handle, float dx1, float dy1, float dx2, float dy2);
    public static native void nativeRConicTo(
            long handle, float dx1, float dy1, float dx2, float dy2, float weight);

    public static native void nativeAddRect(long handle, Object rect, int direction);
    /** Begins at a corner: 0 is the upper left one, the others follow clockwise. */
    public static native void nativeAddRectWithStart(
            long handle, Object rect, int direction, int startIndex);
    public static native void nativeAddOval(long handle, Object rect, int direction);
    /** Begins at a side: 0 is the top, the others follow clockwise. */
    public static native void nativeAddOvalWithStart(
            long handle, Object rect, int direction, int startIndex);
    /** Implements {@link #addCircle}. */
    public static native void nativeAddCircle(
            long handle, Object center, float radius, int direction);
    public static native void nativeAddArc(
            long handle, Object rect, float startAngle, float sweepAngle);
    /** Eight radii: x and y for each corner, clockwise from the upper left one. */
    public static native void nativeAddRoundRect(
            long handle, Object rect, float[] radii, int radiiCount, int direction);
    public static native void nativeAddRoundRectWithRadius(
            long handle, Object rect, float rx, float ry, int direction);

    // Mode 0 adds the source's contours as they are, 1 joins the first one to the last point.
    public static native void nativeAddPath(long handle, long source);
    public static native void nativeAddPathWithMode(long handle, long source, int mode);
    public static native void nativeAddPathWithOffset(
            long handle, long source, float dx, float dy, int mode);
    public static native void nativeAddPathWithMatrix(
            long handle, long source, long matrix, int mode);
    public static native void nativeReverseAddPath(long handle, long source);

    public static native void nativeOffset(long handle, float dx, float dy);
    /** Into the destination. */
    public static native void nativeOffsetWithDst(
            long handle, float dx, float dy, long destination);
    /** Nine values, in rows. */
    public static native void nativeTransform(long handle, float[] matrix);
    /** Into the destination, or in place without one. */
    public static native void nativeTransformToNewPath(long handle, long matrix, long destination);
    /** Whether the two have the same verbs. */
    public static native boolean nativeIsInterpolatable(long handle, long other);
    /** Weight 1 gives this path, 0 the ending. False, with nothing written, when they differ. */
    public static native boolean nativeInterpolate(
            long handle, long ending, float weight, long output);

    /** 0 winding, 1 even-odd; 2 and 3 the same, but filling what lies outside. */
    public static native void nativeSetFillType(long handle, int fillType);
    /** {@return what {@link #nativeSetFillType} sets} */
    public static native int nativeGetFillType(long handle);
    public static native boolean nativeIsInverseFillType(long handle);
    public static native void nativeToggleInverseFillType(long handle);

    public static native boolean nativeIsEmpty(long handle);
    public static native boolean nativeIsConvex(long handle);
    public static native boolean nativeIsLastContourClosed(long handle);
    public static native boolean nativeIsFinite(long handle);
    public static native boolean nativeIsValid(long handle);
    /** Writes the oval's bounds, when the path is one. */
    public static native boolean nativeIsOval(long handle, Object out);
    public static native int nativeCountPoints(long handle);
    public static native int nativeCountVerbs(long handle);
    /** Writes the last point, when there is one. */
    public static native boolean nativeGetLastPoint(long handle, Object out);
    public static native boolean nativeContains(long handle, float x, float y);
    /** False also where finding out would cost too much. */
    public static native boolean nativeConservativelyContainsRect(long handle, Object rect);
    /** Writes the bounds of all points, those that only bend a curve included. */
    public static native void nativeComputeBounds(long handle, Object out);
    /** Writes the bounds of the outline itself. */
    public static native void nativeComputeTightBounds(long handle, Object out);

    // Hints.
    /** {@return what {@link #nativeSetIsVolatile} sets} */
    public static native boolean nativeIsVolatile(long handle);
    /** A volatile path will soon change: what is computed for it is not kept. */
    public static native void nativeSetIsVolatile(long handle, boolean isVolatile);
    public static native void nativeIncReserve(long handle, int extraPointCount);
    public static native void nativeShrinkToFit(long handle);
    public static native void nativeUpdateBoundsCache(long handle);

    static final class PathCleaner {
        static native void nativePathRelease(long handle);
    }
}
