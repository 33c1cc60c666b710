package kivo.qor.render;

import java.util.Arrays;
import kivo.qor.utils.Matrix;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Point;
import kivo.qor.utils.RectFloat;

/**
 * An outline of lines and curves, to be drawn, filled or used as a clip. Coordinates are pixels, angles are degrees,
 * clockwise from three o'clock. Use a path on one thread at a time. To combine or subtract shapes, see {@link Region}.
 */
public final class Path extends NativeObject {
    /** A direction in which a shape is added. */
    public static final int CLOCKWISE = 0;
    /** A direction in which a shape is added. Such a shape is a hole in one that was added clockwise. */
    public static final int COUNTERCLOCKWISE = 1;

    /** For `setFillType`: fills everything that the outline winds around. */
    public static final int WINDING = 0;
    /** For `setFillType`: where parts of the outline overlap, fills every second area. */
    public static final int EVEN_ODD = 1;
    /** For `setFillType`: fills what WINDING leaves free. */
    public static final int INVERSE_WINDING = 2;
    /** For `setFillType`: fills what EVEN_ODD leaves free. */
    public static final int INVERSE_EVEN_ODD = 3;

    /** For `addPath`: adds the path as a part of its own. */
    public static final int SEPARATE = 0;
    /** For `addPath`: leads a line from the last point to the beginning of the added path. */
    public static final int JOINED = 1;

    /** Creates an empty path. */
    public Path() {
        super(nativeGetPathHandle(), PathCleaner::nativePathRelease);
    }

    /** Creates a copy of a path. */
    public Path(Path other) {
        super(nativeCopyPath(other.handle), PathCleaner::nativePathRelease);
        keepAlive(other);
    }

    /** Replaces the path by a copy of another one. */
    public void set(Path other) {
        nativeSet(handle, other.handle);
        keepAlive(other);
    }

    /** Empties the path. */
    public void reset() {
        nativeReset(handle);
        keepAlive();
    }

    /** Begins a new part of the outline at this point. */
    public void moveTo(float x, float y) {
        nativeMoveTo(handle, x, y);
        keepAlive();
    }

    /** Adds a line from the last point to this one. */
    public void lineTo(float x, float y) {
        nativeLineTo(handle, x, y);
        keepAlive();
    }

    /** Adds a curve from the last point to `end`, which the control point bends. */
    public void quadTo(Point control, Point end) {
        nativeQuadTo(handle, control, end);
        keepAlive();
    }

    /**
     * Adds a curve from the last point to `end`, such as a part of an ellipse. A greater weight brings it closer to the
     * control point.
     */
    public void conicTo(Point control, Point end, float weight) {
        nativeConicTo(handle, control, end, weight);
        keepAlive();
    }

    /** Adds a curve from the last point to `end`, which the two control points bend. */
    public void cubicTo(Point control1, Point control2, Point end) {
        nativeCubicTo(handle, control1, control2, end);
        keepAlive();
    }

    /** Adds an arc with this radius that rounds the corner between the last point, `corner` and `end`. */
    public void arcTo(Point corner, Point end, float radius) {
        nativeArcTo(handle, corner, end, radius);
        keepAlive();
    }

    /**
     * Adds a part of an ellipse that leads to `end`, as in SVG. `radii` has the two radii of the ellipse, which is
     * turned by `degrees`. `isLarge` takes the larger part of the ellipse, and not the smaller one.
     */
    public void arcTo(Point radii, float degrees, boolean isLarge, int direction, Point end) {
        nativeArcToWithArcSize(handle, radii, degrees, isLarge ? 1 : 0, direction, end);
        keepAlive();
    }

    /** Adds a part of the oval that touches the four sides of the rectangle, and a line that leads there. */
    public void arcTo(RectFloat oval, float startAngle, float sweepAngle) {
        if (Math.abs(sweepAngle) >= 360) {  // the native would leave out the whole turns
            float third = Math.copySign(120, sweepAngle);  // the strokes of two halves can have a hole where they meet
            arcTo(oval, startAngle, third);
            arcTo(oval, startAngle + third, 2 * third);
            return;
        }
        nativeArcToWithRect(handle, oval.left, oval.top, oval.right, oval.bottom, startAngle, sweepAngle,
                /*forceMoveTo=*/false);
        keepAlive();
    }

    /** Adds a line back to the first point of this part of the outline. */
    public void close() {
        nativeClose(handle);
        keepAlive();
    }

    /** Begins a new part of the outline at this distance from the last point. */
    public void moveBy(float dx, float dy) {
        nativeRMoveTo(handle, dx, dy);
        keepAlive();
    }

    /** Adds a line over this distance. */
    public void lineBy(float dx, float dy) {
        nativeRLineTo(handle, dx, dy);
        keepAlive();
    }

    /** Like `quadTo`, with distances from the last point. */
    public void quadBy(Point control, Point end) {
        nativeRQuadTo(handle, control.getX(), control.getY(), end.getX(), end.getY());
        keepAlive();
    }

    /** Like `conicTo`, with distances from the last point. */
    public void conicBy(Point control, Point end, float weight) {
        nativeRConicTo(handle, control.getX(), control.getY(), end.getX(), end.getY(), weight);
        keepAlive();
    }

    /** Moves the last point. */
    public void setLastPoint(float x, float y) {
        nativeSetLastPoint(handle, x, y);
        keepAlive();
    }

    /** Returns the last point, or null if the path is empty. */
    public Point getLastPoint() {
        Point last = new Point(0, 0);
        return kept(nativeGetLastPoint(handle, last)) ? last : null;
    }

    /** Adds a rectangle. */
    public void addRect(RectFloat rect) {
        addRect(rect, CLOCKWISE);
    }

    /** Adds a rectangle in this direction. */
    public void addRect(RectFloat rect, int direction) {
        if (!rect.isEmpty()) {
            nativeAddRect(handle, rect, direction);
        }
        keepAlive();
    }

    /** Adds a rectangle with round corners. */
    public void addRoundRect(RectFloat rect, float radius) {
        float[] radii = new float[8];
        Arrays.fill(radii, radius);
        addRoundRect(rect, radii, CLOCKWISE);
    }

    /**
     * Adds a rectangle with round corners in this direction. It has eight radii: x and y of each corner, clockwise from
     * the upper left one.
     */
    public void addRoundRect(RectFloat rect, float[] radii, int direction) {
        if (!rect.isEmpty()) {
            nativeAddRoundRect(handle, rect, radii, radii.length, direction);
        }
        keepAlive();
    }

    /** Adds an oval that touches the four sides of the rectangle. */
    public void addOval(RectFloat rect) {
        addOval(rect, CLOCKWISE);
    }

    /** Adds an oval in this direction. */
    public void addOval(RectFloat rect, int direction) {
        if (!rect.isEmpty()) {
            nativeAddOval(handle, rect, direction);
        }
        keepAlive();
    }

    /** Adds a circle. */
    public void addCircle(Point center, float radius) {
        addCircle(center, radius, CLOCKWISE);
    }

    /** Adds a circle in this direction. */
    public void addCircle(Point center, float radius, int direction) {
        nativeAddCircle(handle, center, radius, direction);
        keepAlive();
    }

    /** Adds a part of the oval that touches the four sides of the rectangle. A negative `sweepAngle` goes backwards. */
    public void addArc(RectFloat oval, float startAngle, float sweepAngle) {
        if (oval.isEmpty()) {
            return;
        }
        if (Math.abs(sweepAngle) >= 360) {  // the native would leave out the whole turns, unless it begins at a quarter
            float third = Math.copySign(120, sweepAngle);  // see `arcTo`
            addArc(oval, startAngle, third);
            arcTo(oval, startAngle + third, 2 * third);
            close();
            return;
        }
        nativeAddArc(handle, oval, startAngle, sweepAngle);
        keepAlive();
    }

    /** Adds another path. */
    public void addPath(Path other) {
        nativeAddPath(handle, other.handle);
        keepAlive(other);
    }

    /** Adds another path, moved by this distance. */
    public void addPath(Path other, float dx, float dy) {
        nativeAddPathWithOffset(handle, other.handle, dx, dy, SEPARATE);
        keepAlive(other);
    }

    /** Adds another path, transformed by a matrix. `mode` is SEPARATE or JOINED. */
    public void addPath(Path other, Matrix matrix, int mode) {
        nativeAddPathWithMatrix(handle, other.handle, matrix.getHandle(), mode);
        keepAlive(other, matrix);
    }

    /** Adds another path, in the opposite direction. */
    public void addReversed(Path other) {
        nativeReverseAddPath(handle, other.handle);
        keepAlive(other);
    }

    /** Moves the path. */
    public void translate(float dx, float dy) {
        nativeOffset(handle, dx, dy);
        keepAlive();
    }

    /** Transforms the path. */
    public void transform(Matrix matrix) {
        nativeTransformToNewPath(handle, matrix.getHandle(), /*destination=*/0);
        keepAlive(matrix);
    }

    /**
     * Returns a shape between the two paths: weight 1 gives this path, 0 the other one. Returns null if they have
     * different kinds of lines and curves.
     */
    public Path interpolate(Path other, float weight) {
        Path between = new Path();
        return kept(nativeInterpolate(handle, other.handle, weight, between.handle), other) ? between : null;
    }

    /** Sets what is inside where parts of the outline overlap, for example EVEN_ODD. By default it is WINDING. */
    public void setFillType(int fillType) {
        nativeSetFillType(handle, fillType);
        keepAlive();
    }

    /** {@return what `setFillType` sets} */
    public int getFillType() {
        return kept(nativeGetFillType(handle));
    }

    /** {@return the rectangle around the outline} */
    public RectFloat getBounds() {
        RectFloat bounds = new RectFloat(0, 0, 0, 0);
        nativeComputeTightBounds(handle, bounds);
        keepAlive();
        return bounds;
    }

    /** {@return whether the path is empty} */
    public boolean isEmpty() {
        return kept(nativeIsEmpty(handle));
    }

    /** {@return whether the path is convex} */
    public boolean isConvex() {
        return kept(nativeIsConvex(handle));
    }

    /** {@return whether the last part of the outline is closed} */
    public boolean isClosed() {
        return kept(nativeIsLastContourClosed(handle));
    }

    /** {@return whether the point is inside the path} */
    public boolean contains(float x, float y) {
        return kept(nativeContains(handle, x, y));
    }

    /** Returns whether the rectangle is inside the path. To save time, can also return false for one that is. */
    public boolean contains(RectFloat rect) {
        return kept(!rect.isEmpty() && nativeConservativelyContainsRect(handle, rect));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetPathHandle();
    static native long nativeCopyPath(long source);
    static native void nativeSet(long handle, long source);
    static native void nativeSwap(long handle, long other);
    static native void nativeReset(long handle);
    static native void nativeRewind(long handle);
    static native void nativeMoveTo(long handle, float x, float y);
    static native void nativeLineTo(long handle, float x, float y);
    static native void nativeQuadTo(long handle, Object control, Object end);
    static native void nativeConicTo(long handle, Object control, Object end, float weight);
    static native void nativeCubicTo(long handle, Object control1, Object control2, Object end);
    static native void nativeArcTo(long handle, Object corner, Object end, float radius);
    static native void nativeArcToWithArcSize(long handle, Object radii, float xAxisRotate, int arcSize,
            int direction, Object end);
    static native void nativeArcToWithRect(long handle, float left, float top, float right, float bottom,
            float startAngle, float sweepAngle, boolean forceMoveTo);
    static native void nativeClose(long handle);
    static native void nativeSetLastPoint(long handle, float x, float y);
    static native void nativeRMoveTo(long handle, float dx, float dy);
    static native void nativeRLineTo(long handle, float dx, float dy);
    static native void nativeRQuadTo(long handle, float dx1, float dy1, float dx2, float dy2);
    static native void nativeRConicTo(long handle, float dx1, float dy1, float dx2, float dy2, float weight);
    static native void nativeAddRect(long handle, Object rect, int direction);
    static native void nativeAddRectWithStart(long handle, Object rect, int direction, int startIndex);
    static native void nativeAddOval(long handle, Object rect, int direction);
    static native void nativeAddOvalWithStart(long handle, Object rect, int direction, int startIndex);
    static native void nativeAddCircle(long handle, Object center, float radius, int direction);
    static native void nativeAddArc(long handle, Object rect, float startAngle, float sweepAngle);
    static native void nativeAddRoundRect(long handle, Object rect, float[] radii, int radiiCount,
            int direction);
    static native void nativeAddRoundRectWithRadius(long handle, Object rect, float rx, float ry,
            int direction);
    static native void nativeAddPath(long handle, long source);
    static native void nativeAddPathWithMode(long handle, long source, int mode);
    static native void nativeAddPathWithOffset(long handle, long source, float dx, float dy, int mode);
    static native void nativeAddPathWithMatrix(long handle, long source, long matrix, int mode);
    static native void nativeReverseAddPath(long handle, long source);
    static native void nativeOffset(long handle, float dx, float dy);
    static native void nativeOffsetWithDst(long handle, float dx, float dy, long destination);
    static native void nativeTransform(long handle, float[] matrix);
    static native void nativeTransformToNewPath(long handle, long matrix, long destination);
    static native boolean nativeIsInterpolatable(long handle, long other);
    static native boolean nativeInterpolate(long handle, long ending, float weight, long output);
    static native void nativeSetFillType(long handle, int fillType);
    static native int nativeGetFillType(long handle);
    static native boolean nativeIsInverseFillType(long handle);
    static native void nativeToggleInverseFillType(long handle);
    static native boolean nativeIsEmpty(long handle);
    static native boolean nativeIsConvex(long handle);
    static native boolean nativeIsLastContourClosed(long handle);
    static native boolean nativeIsFinite(long handle);
    static native boolean nativeIsValid(long handle);
    static native boolean nativeIsOval(long handle, Object out);
    static native int nativeCountPoints(long handle);
    static native int nativeCountVerbs(long handle);
    static native boolean nativeGetLastPoint(long handle, Object out);
    static native boolean nativeContains(long handle, float x, float y);
    static native boolean nativeConservativelyContainsRect(long handle, Object rect);
    static native void nativeComputeBounds(long handle, Object out);
    static native void nativeComputeTightBounds(long handle, Object out);
    static native boolean nativeIsVolatile(long handle);
    static native void nativeSetIsVolatile(long handle, boolean isVolatile);
    static native void nativeIncReserve(long handle, int extraPointCount);
    static native void nativeShrinkToFit(long handle);
    static native void nativeUpdateBoundsCache(long handle);

    static final class PathCleaner {
        static native void nativePathRelease(long handle);
    }
}
