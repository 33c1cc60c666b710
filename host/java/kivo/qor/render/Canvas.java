package kivo.qor.render;

import kivo.qor.components.element.Element;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.Matrix;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Point;
import kivo.qor.utils.Rect;
import kivo.qor.utils.RectFloat;

/**
 * What you draw on. A component passes one to its draw task: see `Component.setDrawTask`. Coordinates are pixels,
 * colours are ARGB, angles are degrees. Use a canvas on one thread at a time.
 *
 * <p>`translate`, `scale`, `rotate`, `skew` and `concat` change what is drawn afterwards, until `restore` goes back to the
 * last `save`. Of several, the last call acts first.
 */
public final class Canvas extends NativeObject {
    /** For `clipPath` and `clipRect`: draws only inside the shape. */
    public static final int INSIDE = 0;
    /** For `clipPath` and `clipRect`: draws only outside the shape. */
    public static final int OUTSIDE = 1;

    /** For `drawVertices`: every three points make a triangle. */
    public static final int TRIANGLES = 0;
    /** For `drawVertices`: each point makes a triangle with the two points before it. */
    public static final int TRIANGLE_STRIP = 1;
    /** For `drawVertices`: each point makes a triangle with the point before it and the first point. */
    public static final int TRIANGLE_FAN = 2;

    /** The texture of the canvas, or null. Kept alive here: the engine does not do so. */
    private Texture texture;

    /** Creates a canvas that records what is drawn. */
    public Canvas() {
        this(nativeGetCanvasHandle());
    }

    /** Creates a canvas that draws into this texture. */
    public Canvas(Texture texture) {
        this(nativeGetTextureCanvasHandle(texture.getHandle()));
        this.texture = texture;
    }

    /** Takes over a native canvas. */
    Canvas(long handle) {
        super(handle, CanvasCleaner::nativeCanvasRelease);
        CallbackHelper.add(handle, this);  // so that the engine can pass this object to a draw task
    }

    /** Fills everything with a colour, with a blend mode of {@link Paint}. */
    public void drawColor(int color, int blendMode) {
        nativeDrawColor(handle, color, blendMode);
        keepAlive();
    }

    /** Fills everything with the paint. */
    public void drawPaint(Paint paint) {
        nativeDrawPaint(handle, paint.getHandle());
        keepAlive(paint);
    }

    /** Draws points, as large as the paint's stroke width. There is an x and a y for each. */
    public void drawPoints(float[] points, Paint paint) {
        nativeDrawPoints(handle, points, /*offset=*/0, points.length, paint.getHandle());
        keepAlive(paint);
    }

    /** Draws a line, as thick as the paint's stroke width. */
    public void drawLine(float startX, float startY, float endX, float endY, Paint paint) {
        drawLines(new float[] {startX, startY, endX, endY}, paint);
    }

    /** Draws lines. There are four numbers for each: x and y of its start, and of its end. */
    public void drawLines(float[] lines, Paint paint) {
        nativeDrawLines(handle, lines, /*offset=*/0, lines.length, lines.length, paint.getHandle());
        keepAlive(paint);
    }

    /** Draws a rectangle. */
    public void drawRect(RectFloat rect, Paint paint) {
        if (!rect.isEmpty()) {
            nativeDrawRect(handle, rect, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Draws a rectangle with round corners. */
    public void drawRoundRect(RectFloat rect, float radius, Paint paint) {
        if (!rect.isEmpty()) {
            nativeDrawRoundRect(handle, rect, radius, radius, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Draws a circle around this point. */
    public void drawCircle(float x, float y, float radius, Paint paint) {
        nativeDrawCircle(handle, x, y, radius, paint.getHandle());
        keepAlive(paint);
    }

    /** Draws an oval that touches the four sides of the rectangle. */
    public void drawOval(RectFloat rect, Paint paint) {
        if (!rect.isEmpty()) {
            nativeDrawOval(handle, rect, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Draws a part of the oval that touches the four sides of the rectangle. */
    public void drawArc(RectFloat rect, Arc arc, Paint paint) {
        if (!rect.isEmpty()) {
            nativeDrawArc(handle, rect, arc, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Draws a path. */
    public void drawPath(Path path, Paint paint) {
        nativeDrawPath(handle, path.getHandle(), paint.getHandle());
        keepAlive(path, paint);
    }

    /** Fills a region. */
    public void drawRegion(Region region, Paint paint) {
        nativeDrawRegion(handle, region.getHandle(), paint.getHandle());
        keepAlive(region, paint);
    }

    /**
     * Fills a rectangle with the colours of `Paint.setGradientColors`, which change along the line from `start` to
     * `end`. To fill another shape, call `clipPath` first.
     */
    public void drawGradient(RectFloat rect, Point start, Point end, Paint paint) {
        float[] corners = {rect.left, rect.top, rect.right, rect.top, rect.right, rect.bottom, rect.left, rect.bottom};
        nativeDrawPolylineShadow(handle, corners, start, end, corners.length, paint.getHandle());
        keepAlive(paint);
    }

    /**
     * Draws triangles. `mode` says which points make one, for example TRIANGLES. There is an x and a y for each point,
     * and for its place in the paint's shader, and one colour, by which the shader is multiplied. `indices` choose the
     * points in another order. `shaderPoints`, `colors` and `indices` may be null.
     */
    public void drawVertices(
            int mode, float[] points, float[] shaderPoints, int[] colors, short[] indices, Paint paint) {
        nativeDrawVertices(handle, mode, points.length, points, /*vertexOffset=*/0, shaderPoints, /*texOffset=*/0,
                colors, /*colorOffset=*/0, indices, /*indexOffset=*/0, indices == null ? 0 : indices.length,
                paint.getHandle());
        keepAlive(paint);
    }

    /** Draws a text; `y` is its baseline. By default it begins at `x`: see `Paint.setTextAlign`. */
    public void drawText(String text, float x, float y, Paint paint) {
        nativeDrawText(handle, paint.getHandle(), text, x, y);
        keepAlive(paint);
    }

    /** Draws a text along a path. It begins `along` pixels from the start of the path, and `below` pixels below it. */
    public void drawTextOnPath(String text, Path path, float along, float below, Paint paint) {
        nativeDrawTextOnPath(handle, paint.getHandle(), text, path.getHandle(), along, below);
        keepAlive(path, paint);
    }

    /** Plays a recorded picture. */
    public void drawPicture(Picture picture) {
        nativeDrawPicture(handle, picture.getHandle());
        keepAlive(picture);
    }

    /** Draws a picture in its own size, with its upper left corner here. */
    public void drawImage(PixelMapHolder image, float x, float y, Paint paint) {
        nativeDrawPixelMapHolder(handle, image, x, y, paint.getHandle());
        keepAlive(paint);
    }

    /** Draws a picture, stretched to this rectangle. */
    public void drawImage(PixelMapHolder image, RectFloat target, Paint paint) {
        if (!target.isEmpty()) {
            nativeDrawPixelMapHolderRect(handle, image, target, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Draws a part of a picture, stretched to the rectangle `target`. */
    public void drawImage(PixelMapHolder image, RectFloat part, RectFloat target, Paint paint) {
        if (!part.isEmpty() && !target.isEmpty()) {
            nativeDrawPixelMapHolderRectShape(handle, image, part, target, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Fills a circle with a part of a picture. */
    public void drawImageInCircle(
            PixelMapHolder image, RectFloat part, float x, float y, float radius) {
        if (!part.isEmpty()) {
            nativeDrawPixelMapHolderCircleShape(handle, image, part, x, y, radius);
        }
        keepAlive();
    }

    /** Fills a rectangle with round corners with a part of a picture. */
    public void drawImageInRoundRect(
            PixelMapHolder image, RectFloat part, RectFloat target, float radius) {
        if (!part.isEmpty() && !target.isEmpty()) {
            nativeDrawPixelMapHolderRoundRectShape(handle, image, part, target, radius, radius);
        }
        keepAlive();
    }

    /**
     * Draws the element, as large as its bounds, with its upper left corner at 0, 0. Only for the canvas of a draw task;
     * on any other, such as that of a {@link Picture}, nothing shows. The element has no states there: a StateElement
     * shows nothing, and a tint has no effect.
     */
    public void drawElement(Element element) {
        nativeDrawElement(handle, element.getHandle());
        keepAlive(element);
    }

    /**
     * Draws a picture on a grid of cells that can be bent. `vertices` has the x and y of each corner, row by row:
     * `columns + 1` in each of `rows + 1` rows.
     */
    public void drawImageOnMesh(
            PixelMapHolder image, int columns, int rows, float[] vertices, Paint paint) {
        drawImageOnMesh(image, columns, rows, vertices, /*colors=*/null, paint);
    }

    /** Draws a picture on a grid of cells, and multiplies it by the colours of the corners. */
    public void drawImageOnMesh(
            PixelMapHolder image, int columns, int rows, float[] vertices, int[] colors, Paint paint) {
        nativeDrawDeformedPixelMap(handle, image, columns, rows, vertices, /*vertexOffset=*/0, colors,
                /*colorOffset=*/0, paint.getHandle());
        keepAlive(paint);
    }

    /**
     * Draws a texture in its own size, with its upper left corner here. In a draw task, what is drawn into the texture
     * afterwards can appear too.
     */
    public void drawTexture(Texture texture, float x, float y) {
        nativeDrawTexture(handle, x, y, texture.getHandle());
        keepAlive(texture);
    }

    /** Stores the present transformation and clip until `restore`. */
    public void save() {
        nativeSave(handle);
        keepAlive();
    }

    /**
     * Like `save`, and draws what follows into a layer of its own. `restore` draws the layer with this paint, for
     * example with a blend mode. Only what lies in `bounds` is sure to show.
     */
    public void saveLayer(RectFloat bounds, Paint paint) {
        nativeSaveLayer(handle, bounds.left, bounds.top, bounds.right, bounds.bottom, paint.getHandle());
        keepAlive(paint);
    }

    /** Like the other `saveLayer`, but `restore` draws the layer with this alpha, from 0 to 255. */
    public void saveLayer(RectFloat bounds, int alpha) {
        nativeSaveLayerAlpha(handle, bounds.left, bounds.top, bounds.right, bounds.bottom, alpha);
        keepAlive();
    }

    /** Brings back the transformation and clip of the last `save`. */
    public void restore() {
        nativeRestore(handle);
        keepAlive();
    }

    /** Calls `restore` until `getSaveCount` returns this number. */
    public void restoreToCount(int count) {
        nativeRestoreToCount(handle, count);
        keepAlive();
    }

    /** Returns a number for `restoreToCount`, which then undoes all later calls of `save` and `saveLayer`. */
    public int getSaveCount() {
        int count = nativeSave(handle);  // `nativeGetSaveCount` does not count the saves of a picture or a PDF page
        nativeRestore(handle);
        return kept(count);
    }

    /** Moves everything that is drawn afterwards. */
    public void translate(float dx, float dy) {
        nativeTranslate(handle, dx, dy);
        keepAlive();
    }

    /** Scales everything that is drawn afterwards, around the origin. */
    public void scale(float sx, float sy) {
        nativeScale(handle, sx, sy);
        keepAlive();
    }

    /** Turns everything that is drawn afterwards clockwise around the origin, by this angle in degrees. */
    public void rotate(float degrees) {
        rotate(degrees, /*px=*/0, /*py=*/0);
    }

    /** Turns everything that is drawn afterwards clockwise around this point, by this angle in degrees. */
    public void rotate(float degrees, float px, float py) {
        nativeRotate(handle, degrees, px, py);
        keepAlive();
    }

    /** Skews everything that is drawn afterwards: adds `kx` times y to x, and `ky` times x to y. */
    public void skew(float kx, float ky) {
        nativeSkew(handle, kx, ky);
        keepAlive();
    }

    /** Applies a matrix to everything that is drawn afterwards, before the present transformation. */
    public void concat(Matrix matrix) {
        nativeConcat(handle, matrix.getHandle());
        keepAlive(matrix);
    }

    /** {@return the present transformation} */
    public Matrix getMatrix() {
        Matrix matrix = new Matrix();
        nativeGetMatrix(handle, matrix.getHandle());
        keepAlive();
        return matrix;
    }

    /** Draws afterwards only what is INSIDE or OUTSIDE of the rectangle. */
    public void clipRect(RectFloat rect, int side) {
        boolean hasArea = rect.left < rect.right && rect.top < rect.bottom;  // two that don't overlap intersect in none
        if (!hasArea) {
            clipPath(new Path(), side);  // the native would ignore the rectangle
            return;
        }
        nativeClipRect(handle, rect, side);
        keepAlive();
    }

    /** Draws afterwards only what is INSIDE or OUTSIDE of the path. */
    public void clipPath(Path path, int side) {
        nativeClipPath(handle, path.getHandle(), side);
        keepAlive(path);
    }

    /**
     * Returns the rectangle in which something can appear, in the present coordinates. A canvas that records, such as
     * that of a draw task, knows only its own clips: without one, the rectangle is very large.
     */
    public Rect getLocalClipBounds() {
        return kept(nativeGetLocalClipBounds(handle));
    }

    /** Like `getLocalClipBounds`, in pixels of the canvas. */
    public Rect getDeviceClipBounds() {
        return kept(nativeGetDeviceClipBounds(handle));
    }

    /** Returns whether nothing of this rectangle can appear. Can also return false for one that does not. */
    public boolean quickReject(RectFloat rect) {
        return kept(nativeQuickReject(handle, rect.left, rect.top, rect.right, rect.bottom));
    }

    /** Returns whether nothing of this path can appear. Can also return false for one that does not. */
    public boolean quickReject(Path path) {
        return kept(nativeQuickReject(handle, path.getHandle()), path);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetCanvasHandle();
    static native long nativeGetTextureCanvasHandle(long texture);
    static native void nativeSetTexture(long handle, long texture);
    static native void nativeDrawColor(long handle, int color, int mode);
    static native void nativeDrawPaint(long handle, long paint);
    static native void nativeDrawPoint(long handle, float x, float y, long paint);
    static native void nativeDrawPoints(long handle, float[] points, int offset, int count, long paint);
    static native void nativeDrawLine(long handle, Object start, Object end, long paint);
    static native void nativeDrawLines(long handle, float[] points, int offset, int count, int length,
            long paint);
    static native void nativeDrawRect(long handle, Object rect, long paint);
    static native void nativeDrawRoundRect(long handle, Object rect, float rx, float ry, long paint);
    static native void nativeDrawCircle(long handle, float cx, float cy, float radius, long paint);
    static native void nativeDrawOval(long handle, Object rect, long paint);
    static native void nativeDrawArc(long handle, Object rect, Object arc, long paint);
    static native void nativeDrawPath(long handle, long path, long paint);
    static native void nativeDrawRegion(long handle, long region, long paint);
    /** Despite its name, draws no shadow: fills a polygon with the two gradient colours of the paint. */
    static native void nativeDrawPolylineShadow(long handle, float[] coords, Object start, Object end,
            int count, long paint);
    static native void nativeDrawVertices(long handle, int mode, int coordinateCount, float[] vertices,
            int vertexOffset, float[] texs, int texOffset, int[] colors, int colorOffset, short[] indices,
            int indexOffset, int indexCount, long paint);
    static native void nativeDrawText(long handle, long paint, String text, float x, float y);
    static native void nativeDrawTextOnPath(long handle, long paint, String text, long path, float hOffset,
            float vOffset);
    static native void nativeDrawPixelMapHolder(long handle, Object pixelMapHolder, float x, float y,
            long paint);
    static native void nativeDrawPixelMapHolderRect(long handle, Object pixelMapHolder, Object dst,
            long paint);
    static native void nativeDrawPixelMapHolderRectShape(long handle, Object pixelMapHolder, Object src,
            Object dst, long paint);
    static native void nativeDrawPixelMapHolderCircleShape(long handle, Object pixelMapHolder, Object rect,
            float cx, float cy, float radius);
    static native void nativeDrawPixelMapHolderRoundRectShape(long handle, Object pixelMapHolder, Object rect,
            Object roundRect, float rx, float ry);
    static native void nativeDrawDeformedPixelMap(long handle, Object pixelMapHolder, int gridWidth,
            int gridHeight, float[] vertices, int vertexOffset, int[] colors, int colorOffset, long paint);
    static native void nativeDrawTexture(long handle, float x, float y, long texture);
    static native void nativeDrawChangelessTexture(long handle, float x, float y, long texture);
    static native void nativeDrawPicture(long handle, long picture);
    static native void nativeDrawElement(long handle, long element);
    static native int nativeSave(long handle);
    static native int nativeSaveLayer(long handle, float left, float top, float right, float bottom,
            long paint);
    static native int nativeSaveLayerAlpha(long handle, float left, float top, float right, float bottom,
            int alpha);
    static native void nativeRestore(long handle);
    static native void nativeRestoreToCount(long handle, int count);
    static native int nativeGetSaveCount(long handle);
    static native void nativeTranslate(long handle, float dx, float dy);
    static native void nativeScale(long handle, float sx, float sy);
    static native void nativeRotate(long handle, float degrees, float px, float py);
    static native void nativeSkew(long handle, float sx, float sy);
    static native void nativeConcat(long handle, long matrix);
    // In a draw task, the next two also remove the component's place on the screen. `save` and `concat` do not.
    static native void nativeSetMatrix(long handle, long matrix);
    static native void nativeResetMatrix(long handle);
    static native void nativeGetMatrix(long handle, long matrix);
    static native void nativeClipRect(long handle, Object rect, int op);
    static native void nativeClipPath(long handle, long path, int op);
    static native Rect nativeGetLocalClipBounds(long handle);
    static native Rect nativeGetDeviceClipBounds(long handle);
    static native boolean nativeQuickReject(long handle, float left, float top, float right, float bottom);
    static native boolean nativeQuickReject(long handle, long path);

    static final class CanvasCleaner {
        static native void nativeCanvasRelease(long handle);
    }
}
