package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.components.element.Element;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;
import kivo.qor.utils.RectFloat;

/**
 * What you draw on. A component passes one to its draw task: see `Component.setDrawTask`. Coordinates are pixels,
 * colours are ARGB, angles are degrees. Use a canvas on one thread at a time.
 *
 * <p>In the methods whose names begin with `native`, rectangles are objects with the float fields left, top, right and
 * bottom, such as {@link RectFloat}, and points are {@link kivo.qor.utils.Point}. Blend modes are numbers from 0 to 28:
 * 3 draws on top, 24 multiplies, 5 draws only where something is already.
 */
public final class Canvas extends NativeObject {
    /** For `clipPath`: draws only inside the path. */
    public static final int INSIDE = 0;
    /** For `clipPath`: draws only outside the path. */
    public static final int OUTSIDE = 1;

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
    public Canvas(long handle) {
        super(handle, CanvasCleaner::nativeCanvasRelease);
        CallbackHelper.add(handle, this);  // so that the engine can pass this object to a draw task
    }

    /** Fills everything with the paint. */
    public void drawPaint(Paint paint) {
        nativeDrawPaint(handle, paint.getHandle());
        keepAlive(paint);
    }

    /** Draws a line, as thick as the paint's stroke width. */
    public void drawLine(float startX, float startY, float endX, float endY, Paint paint) {
        float[] line = {startX, startY, endX, endY};
        nativeDrawLines(
                handle, line, /*offset=*/0, line.length, line.length, paint.getHandle());
        keepAlive(paint);
    }

    /** Draws a rectangle. */
    public void drawRect(RectFloat rect, Paint paint) {
        if (!isEmpty(rect)) {
            nativeDrawRect(handle, rect, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Draws a rectangle with round corners. */
    public void drawRoundRect(RectFloat rect, float radius, Paint paint) {
        if (!isEmpty(rect)) {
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
        if (!isEmpty(rect)) {
            nativeDrawOval(handle, rect, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Draws a part of the oval that touches the four sides of the rectangle. */
    public void drawArc(RectFloat rect, Arc arc, Paint paint) {
        if (!isEmpty(rect)) {
            nativeDrawArc(handle, rect, arc, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Draws a path. */
    public void drawPath(Path path, Paint paint) {
        nativeDrawPath(handle, path.getHandle(), paint.getHandle());
        keepAlive(path, paint);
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

    /** Draws a picture, stretched to this rectangle. */
    public void drawImage(PixelMapHolder image, RectFloat target, Paint paint) {
        if (!isEmpty(target)) {
            nativeDrawPixelMapHolderRect(handle, image, target, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Draws a part of a picture, stretched to the rectangle `target`. */
    public void drawImage(PixelMapHolder image, RectFloat part, RectFloat target, Paint paint) {
        if (!isEmpty(part) && !isEmpty(target)) {
            nativeDrawPixelMapHolderRectShape(handle, image, part, target, paint.getHandle());
        }
        keepAlive(paint);
    }

    /** Fills a circle with a part of a picture. */
    public void drawImageInCircle(
            PixelMapHolder image, RectFloat part, float x, float y, float radius) {
        if (!isEmpty(part)) {
            nativeDrawPixelMapHolderCircleShape(handle, image, part, x, y, radius);
        }
        keepAlive();
    }

    /** Fills a rectangle with round corners with a part of a picture. */
    public void drawImageInRoundRect(
            PixelMapHolder image, RectFloat part, RectFloat target, float radius) {
        if (!isEmpty(part) && !isEmpty(target)) {
            nativeDrawPixelMapHolderRoundRectShape(handle, image, part, target, radius, radius);
        }
        keepAlive();
    }

    /**
     * Draws the element, as large as its bounds, with its upper left corner at 0, 0. Only for a canvas that records,
     * such as that of a draw task; on any other nothing shows.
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
        nativeDrawDeformedPixelMap(
                handle, image, columns, rows, vertices, /*vertexOffset=*/0, /*colors=*/null,
                /*colorOffset=*/0, paint.getHandle());
        keepAlive(paint);
    }

    /** Stores the present transformation and clip until `restore`. */
    public void save() {
        nativeSave(handle);
        keepAlive();
    }

    /** Brings back the transformation and clip of the last `save`. */
    public void restore() {
        nativeRestore(handle);
        keepAlive();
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
        nativeRotate(handle, degrees, /*px=*/0, /*py=*/0);
        keepAlive();
    }

    /** Draws afterwards only what is INSIDE or OUTSIDE of the path. */
    public void clipPath(Path path, int side) {
        nativeClipPath(handle, path.getHandle(), side);
        keepAlive(path);
    }

    /**
     * Returns whether the rectangle has no area, as the bar of a chart for the value 0. The natives would log that as
     * a mistake.
     */
    private static boolean isEmpty(RectFloat rect) {
        return rect.left == rect.right || rect.top == rect.bottom;
    }

    /**
     * Call it after a native. Until then, neither this canvas nor the objects in `used`, of which the native has only
     * the handles, are released.
     */
    private void keepAlive(NativeObject... used) {
        Reference.reachabilityFence(used);
        Reference.reachabilityFence(this);
    }

    /** Creates a native canvas that records. */
    public static native long nativeGetCanvasHandle();
    /** Creates a native canvas that draws into the texture. */
    public static native long nativeGetTextureCanvasHandle(long texture);
    /** Draws into another texture from now on. */
    public static native void nativeSetTexture(long handle, long texture);

    /** Fills everything with a colour, with this blend mode. */
    public static native void nativeDrawColor(long handle, int color, int mode);
    /** Implements {@link #drawPaint}. */
    public static native void nativeDrawPaint(long handle, long paint);
    /** Draws a point as large as the paint's stroke width. */
    public static native void nativeDrawPoint(long handle, float x, float y, long paint);
    /** Draws points: `count` floats from `offset` on, an x and a y for each. */
    public static native void nativeDrawPoints(
            long handle, float[] points, int offset, int count, long paint);
    /** Draws a line between two points. */
    public static native void nativeDrawLine(long handle, Object start, Object end, long paint);
    /** Draws lines: `count` floats from `offset` on, four for each. Draws nothing if they reach beyond `length`. */
    public static native void nativeDrawLines(
            long handle, float[] points, int offset, int count, int length, long paint);
    /** Implements {@link #drawRect}. */
    public static native void nativeDrawRect(long handle, Object rect, long paint);
    /** Draws a rectangle with round corners; `rx` and `ry` are their radii. */
    public static native void nativeDrawRoundRect(
            long handle, Object rect, float rx, float ry, long paint);
    /** Implements {@link #drawCircle}. */
    public static native void nativeDrawCircle(
            long handle, float cx, float cy, float radius, long paint);
    /** Implements {@link #drawOval}. */
    public static native void nativeDrawOval(long handle, Object rect, long paint);
    /** Draws a part of an oval. `arc` has the fields of {@link Arc}. */
    public static native void nativeDrawArc(long handle, Object rect, Object arc, long paint);
    /** Implements {@link #drawPath}. */
    public static native void nativeDrawPath(long handle, long path, long paint);
    /** Fills a region. */
    public static native void nativeDrawRegion(long handle, long region, long paint);
    /**
     * Despite its name, draws no shadow: fills a polygon with the two colours of `Paint.nativeSetGradientShaderColor`,
     * from `start` to `end`. `count` is the number of floats in `coords`.
     */
    public static native void nativeDrawPolylineShadow(
            long handle, float[] coords, Object start, Object end, int count, long paint);
    /**
     * Draws triangles. In mode 0, every three points make a triangle. In mode 1, each point makes
     * one with the two points before it, and in mode 2 with the point before it and the first
     * point. `coordinateCount` is twice the number of points. Texture coordinates, colours and
     * indices may be null. The colours are multiplied by the paint's shader, if it has one.
     */
    public static native void nativeDrawVertices(long handle, int mode, int coordinateCount,
            float[] vertices, int vertexOffset, float[] texs, int texOffset,
            int[] colors, int colorOffset, short[] indices, int indexOffset, int indexCount,
            long paint);

    /** Draws a text. `y` is its baseline; the paint's alignment says which end of the text is at `x`. */
    public static native void nativeDrawText(
            long handle, long paint, String text, float x, float y);
    /** Implements {@link #drawTextOnPath}. */
    public static native void nativeDrawTextOnPath(
            long handle, long paint, String text, long path, float hOffset, float vOffset);

    /** Draws a picture in its own size, with its upper left corner here. */
    public static native void nativeDrawPixelMapHolder(
            long handle, Object pixelMapHolder, float x, float y, long paint);
    /** Draws a picture, stretched to `dst`. */
    public static native void nativeDrawPixelMapHolderRect(
            long handle, Object pixelMapHolder, Object dst, long paint);
    /** Draws the part `src` of a picture, stretched to `dst`. */
    public static native void nativeDrawPixelMapHolderRectShape(
            long handle, Object pixelMapHolder, Object src, Object dst, long paint);
    /** Fills a circle with the part `rect` of a picture. */
    public static native void nativeDrawPixelMapHolderCircleShape(
            long handle, Object pixelMapHolder, Object rect, float cx, float cy, float radius);
    /** Fills a rectangle with round corners with the part `rect` of a picture. */
    public static native void nativeDrawPixelMapHolderRoundRectShape(
            long handle, Object pixelMapHolder, Object rect, Object roundRect, float rx, float ry);
    /**
     * Draws a picture on a grid of cells; see {@link #drawImageOnMesh}. `colors` may be null, or has a colour for each
     * corner.
     */
    public static native void nativeDrawDeformedPixelMap(long handle, Object pixelMapHolder,
            int gridWidth, int gridHeight, float[] vertices, int vertexOffset,
            int[] colors, int colorOffset, long paint);
    /** Draws a texture with its upper left corner here. */
    public static native void nativeDrawTexture(long handle, float x, float y, long texture);
    /** Draws a texture as it was when this method drew it for the first time. */
    public static native void nativeDrawChangelessTexture(
            long handle, float x, float y, long texture);
    /** Implements {@link #drawPicture}. */
    public static native void nativeDrawPicture(long handle, long picture);
    /** Draws an element as large as its bounds. Works only on a canvas that records, such as that of a draw task. */
    public static native void nativeDrawElement(long handle, long element);

    /** Like {@link #save}. Returns the number of saves before this one, for `nativeRestoreToCount`. */
    public static native int nativeSave(long handle);
    /**
     * Draws what follows into a layer of its own until `nativeRestore`. That then draws the layer with this paint, for
     * example half transparent. Returns the number of saves before this one.
     */
    public static native int nativeSaveLayer(
            long handle, float left, float top, float right, float bottom, long paint);
    /**
     * Draws what follows into a layer of its own until `nativeRestore`. That then draws the layer with this alpha, from
     * 0 to 255. Returns the number of saves before this one.
     */
    public static native int nativeSaveLayerAlpha(
            long handle, float left, float top, float right, float bottom, int alpha);
    /** Implements {@link #restore}. */
    public static native void nativeRestore(long handle);
    /** Calls `nativeRestore` until this number of saves is left. */
    public static native void nativeRestoreToCount(long handle, int count);
    /** {@return the number of saves that were not restored} */
    public static native int nativeGetSaveCount(long handle);

    /** Implements {@link #translate}. */
    public static native void nativeTranslate(long handle, float dx, float dy);
    /** Implements {@link #scale}. */
    public static native void nativeScale(long handle, float sx, float sy);
    /** Turns everything that is drawn afterwards clockwise around this point. */
    public static native void nativeRotate(long handle, float degrees, float px, float py);
    /** Skews everything that is drawn afterwards. */
    public static native void nativeSkew(long handle, float sx, float sy);
    /** Applies a matrix to everything that is drawn afterwards, before the present transformation. */
    public static native void nativeConcat(long handle, long matrix);
    /** Replaces the transformation. */
    public static native void nativeSetMatrix(long handle, long matrix);
    /** Removes the transformation. */
    public static native void nativeResetMatrix(long handle);
    /** Writes the transformation into `matrix`. */
    public static native void nativeGetMatrix(long handle, long matrix);

    /** Draws afterwards only what is inside the rectangle, or outside if `op` is 1. */
    public static native void nativeClipRect(long handle, Object rect, int op);
    /** Implements {@link #clipPath}. */
    public static native void nativeClipPath(long handle, long path, int op);
    /** {@return the rectangle in which something can appear, in the present coordinates} */
    public static native Rect nativeGetLocalClipBounds(long handle);
    /** {@return the rectangle in which something can appear, in pixels of the canvas} */
    public static native Rect nativeGetDeviceClipBounds(long handle);
    /** {@return whether nothing of this rectangle would be visible} */
    public static native boolean nativeQuickReject(
            long handle, float left, float top, float right, float bottom);
    /** {@return whether nothing of this path would be visible} */
    public static native boolean nativeQuickReject(long handle, long path);

    static final class CanvasCleaner {
        static native void nativeCanvasRelease(long handle);
    }
}
