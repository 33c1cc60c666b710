package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Point;

/**
 * An outline of lines and curves, to be drawn, filled or used as a clip. Coordinates are pixels, angles are degrees.
 * Use a path on one thread at a time.
 *
 * <p>In the methods whose names begin with `native`, points are {@link Point} objects, and rectangles are objects with
 * the float fields left, top, right and bottom. A rectangle has to have an area. Shapes are added clockwise for
 * direction 0 and counter-clockwise for 1.
 */
public final class Path extends NativeObject {
    /** Creates an empty path. */
    public Path() {
        super(nativeGetPathHandle(), PathCleaner::nativePathRelease);
    }

    /** Creates a copy of a path. */
    public Path(Path other) {
        super(nativeCopyPath(other.getHandle()), PathCleaner::nativePathRelease);
        Reference.reachabilityFence(other);
    }

    /** Begins a new part of the outline at this point. */
    public void moveTo(float x, float y) {
        nativeMoveTo(handle, x, y);
        Reference.reachabilityFence(this);
    }

    /** Adds a line from the last point to this one. */
    public void lineTo(float x, float y) {
        nativeLineTo(handle, x, y);
        Reference.reachabilityFence(this);
    }

    /** Adds a curve from the last point to `end`, which the two control points bend. */
    public void cubicTo(Point control1, Point control2, Point end) {
        nativeCubicTo(handle, control1, control2, end);
        Reference.reachabilityFence(this);
    }

    /** Adds a circle. */
    public void addCircle(Point center, float radius) {
        nativeAddCircle(handle, center, radius, /*direction=*/0);
        Reference.reachabilityFence(this);
    }

    /** Creates an empty native path. */
    public static native long nativeGetPathHandle();
    /** Creates a copy of a native path. */
    public static native long nativeCopyPath(long source);
    /** Replaces the path by a copy of another one. */
    public static native void nativeSet(long handle, long source);
    /** Exchanges the contents of two paths. */
    public static native void nativeSwap(long handle, long other);
    /** Empties the path. */
    public static native void nativeReset(long handle);
    /** Empties the path, but keeps its memory for what you add next. */
    public static native void nativeRewind(long handle);

    /** Implements {@link #moveTo}. */
    public static native void nativeMoveTo(long handle, float x, float y);
    /** Implements {@link #lineTo}. */
    public static native void nativeLineTo(long handle, float x, float y);
    /** Adds a curve from the last point to `end`, which one control point bends. */
    public static native void nativeQuadTo(long handle, Object control, Object end);
    /**
     * Adds a curve from the last point to `end`, such as a part of an ellipse. A greater weight brings it closer to the
     * control point.
     */
    public static native void nativeConicTo(long handle, Object control, Object end, float weight);
    /** Implements {@link #cubicTo}. */
    public static native void nativeCubicTo(
            long handle, Object control1, Object control2, Object end);
    /** Adds an arc with this radius that rounds the corner between the last point, `corner` and `end`. */
    public static native void nativeArcTo(long handle, Object corner, Object end, float radius);
    /**
     * Adds a part of an ellipse that leads to `end`, as in SVG: `radii` is a point with its two radii, `xAxisRotate`
     * its rotation; arc size 0 takes the smaller part, 1 the larger one.
     */
    public static native void nativeArcToWithArcSize(
            long handle, Object radii, float xAxisRotate, int arcSize, int direction, Object end);
    /**
     * Adds a part of the oval that touches the four sides of the rectangle. With `forceMoveTo` it begins a new part of
     * the outline; otherwise a line leads there.
     */
    public static native void nativeArcToWithRect(long handle, float left, float top, float right,
            float bottom, float startAngle, float sweepAngle, boolean forceMoveTo);
    /** Adds a line back to the first point of this part of the outline. */
    public static native void nativeClose(long handle);
    /** Moves the last point. */
    public static native void nativeSetLastPoint(long handle, float x, float y);

    /** Begins a new part of the outline at this distance from the last point. */
    public static native void nativeRMoveTo(long handle, float dx, float dy);
    /** Adds a line over this distance. */
    public static native void nativeRLineTo(long handle, float dx, float dy);
    /** Like {@link #nativeQuadTo}, with distances from the last point. */
    public static native void nativeRQuadTo(
            long handle, float dx1, float dy1, float dx2, float dy2);
    /** Like {@link #nativeConicTo}, with distances from the last point. */
    public static native void nativeRConicTo(
            long handle, float dx1, float dy1, float dx2, float dy2, float weight);

    /** Adds a rectangle. */
    public static native void nativeAddRect(long handle, Object rect, int direction);
    /** Adds a rectangle that begins at a corner: 0 is the upper left one, the others follow clockwise. */
    public static native void nativeAddRectWithStart(
            long handle, Object rect, int direction, int startIndex);
    /** Adds an oval that touches the four sides of the rectangle. */
    public static native void nativeAddOval(long handle, Object rect, int direction);
    /** Adds an oval that begins at a side: 0 is the top, the others follow clockwise. */
    public static native void nativeAddOvalWithStart(
            long handle, Object rect, int direction, int startIndex);
    /** Implements {@link #addCircle}. */
    public static native void nativeAddCircle(
            long handle, Object center, float radius, int direction);
    /** Adds a part of the oval that touches the four sides of the rectangle. */
    public static native void nativeAddArc(
            long handle, Object rect, float startAngle, float sweepAngle);
    /**
     * Adds a rectangle with round corners. It has eight radii: x and y of each corner, clockwise from the upper left
     * one.
     */
    public static native void nativeAddRoundRect(
            long handle, Object rect, float[] radii, int radiiCount, int direction);
    /** Adds a rectangle with four equal round corners. */
    public static native void nativeAddRoundRectWithRadius(
            long handle, Object rect, float rx, float ry, int direction);

    /** Adds another path as it is. */
    public static native void nativeAddPath(long handle, long source);
    /** Adds another path. Mode 0 leaves it as it is, 1 joins its beginning to the last point by a line. */
    public static native void nativeAddPathWithMode(long handle, long source, int mode);
    /** Adds another path, moved by this distance. The modes are those of {@link #nativeAddPathWithMode}. */
    public static native void nativeAddPathWithOffset(
            long handle, long source, float dx, float dy, int mode);
    /** Adds another path, transformed by a matrix. The modes are those of {@link #nativeAddPathWithMode}. */
    public static native void nativeAddPathWithMatrix(
            long handle, long source, long matrix, int mode);
    /** Adds another path, in the opposite direction. */
    public static native void nativeReverseAddPath(long handle, long source);

    /** Moves the path. */
    public static native void nativeOffset(long handle, float dx, float dy);
    /** Writes the moved path into `destination`. */
    public static native void nativeOffsetWithDst(
            long handle, float dx, float dy, long destination);
    /** Transforms the path by a matrix of nine values, in rows. */
    public static native void nativeTransform(long handle, float[] matrix);
    /** Writes the transformed path into `destination`, or transforms this one if that is 0. */
    public static native void nativeTransformToNewPath(long handle, long matrix, long destination);
    /** {@return whether both paths have the same kinds of lines and curves} */
    public static native boolean nativeIsInterpolatable(long handle, long other);
    /**
     * Writes a shape between the two paths into `output`: weight 1 gives this path, 0 the other one. Returns false, and
     * writes nothing, if they have different kinds of lines and curves.
     */
    public static native boolean nativeInterpolate(
            long handle, long ending, float weight, long output);

    /**
     * Sets what is inside where parts of the outline overlap: 0, the default, everything that the outline winds around,
     * 1 every second area. 2 and 3 do the same, but fill what lies outside.
     */
    public static native void nativeSetFillType(long handle, int fillType);
    /** {@return what {@link #nativeSetFillType} sets} */
    public static native int nativeGetFillType(long handle);
    /** {@return whether the path fills what lies outside} */
    public static native boolean nativeIsInverseFillType(long handle);
    /** Exchanges inside and outside. */
    public static native void nativeToggleInverseFillType(long handle);

    /** {@return whether the path is empty} */
    public static native boolean nativeIsEmpty(long handle);
    /** {@return whether the path is convex} */
    public static native boolean nativeIsConvex(long handle);
    /** {@return whether the last part of the outline is closed} */
    public static native boolean nativeIsLastContourClosed(long handle);
    /** {@return whether all coordinates are finite numbers} */
    public static native boolean nativeIsFinite(long handle);
    /** {@return whether the path is consistent} */
    public static native boolean nativeIsValid(long handle);
    /** Returns whether the path is an oval, and writes its bounds into `out` if it is. */
    public static native boolean nativeIsOval(long handle, Object out);
    /** {@return the number of points, with those that bend the curves} */
    public static native int nativeCountPoints(long handle);
    /** {@return the number of lines, curves, beginnings and closings} */
    public static native int nativeCountVerbs(long handle);
    /** Writes the last point into `out`. Returns false if there is none. */
    public static native boolean nativeGetLastPoint(long handle, Object out);
    /** {@return whether the point is inside the path} */
    public static native boolean nativeContains(long handle, float x, float y);
    /** Returns whether the rectangle is inside the path. To save time, can also return false for one that is. */
    public static native boolean nativeConservativelyContainsRect(long handle, Object rect);
    /** Writes the rectangle around all points into `out`, with those that bend the curves. */
    public static native void nativeComputeBounds(long handle, Object out);
    /** Writes the rectangle around the outline itself into `out`. */
    public static native void nativeComputeTightBounds(long handle, Object out);

    // Memory and speed. The outline stays as it is.

    /** {@return what {@link #nativeSetIsVolatile} sets} */
    public static native boolean nativeIsVolatile(long handle);
    /** Sets whether the path will soon change, so that the engine stores nothing for it. Off by default. */
    public static native void nativeSetIsVolatile(long handle, boolean isVolatile);
    /** Reserves memory for this many more points. */
    public static native void nativeIncReserve(long handle, int extraPointCount);
    /** Frees memory that the path does not need. */
    public static native void nativeShrinkToFit(long handle);
    /** Computes the bounds now, so that several threads can read the path. */
    public static native void nativeUpdateBoundsCache(long handle);

    static final class PathCleaner {
        static native void nativePathRelease(long handle);
    }
}
