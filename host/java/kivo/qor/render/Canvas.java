package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;
import kivo.qor.utils.RectFloat;

/**
 * What everything is drawn on. Rectangles are objects with the float fields left, top, right and
 * bottom, points have a float array position; colours are ARGB, angles in degrees, blend modes those
 * of Skia from 0 to 28. Used by one thread at a time.
 */
public final class Canvas extends NativeObject {
    public static final int INSIDE = 0;
    public static final int OUTSIDE = 1;

    /** Kept alive here: the engine holds only its address. */
    private Texture texture;

    /** Records what is drawn, for a layer to play. */
    public Canvas() {
        this(nativeGetCanvasHandle());
    }

    /** Draws into the texture at once. */
    public Canvas(Texture texture) {
        this(nativeGetTextureCanvasHandle(texture.getHandle()));
        this.texture = texture;
    }

    /** Takes over a native canvas. */
    public Canvas(long handle) {
        super(handle, CanvasCleaner::nativeCanvasRelease);
        CallbackHelper.add(handle, this);  // for the draw tasks
    }

    public void drawPaint(Paint paint) {
        nativeDrawPaint(handle, paint.getHandle());
        keepAlive(paint);
    }

    public void drawLine(float startX, float startY, float endX, float endY, Paint paint) {
        float[] line = {startX, startY, endX, endY};
        nativeDrawLines(handle, line, 0, line.length, line.length, paint.getHandle());
        keepAlive(paint);
    }

    public void drawRect(RectFloat rect, Paint paint) {
        if (!isEmpty(rect)) {
            nativeDrawRect(handle, rect, paint.getHandle());
        }
        keepAlive(paint);
    }

    public void drawRoundRect(RectFloat rect, float radius, Paint paint) {
        if (!isEmpty(rect)) {
            nativeDrawRoundRect(handle, rect, radius, radius, paint.getHandle());
        }
        keepAlive(paint);
    }

    public void drawCircle(float x, float y, float radius, Paint paint) {
        nativeDrawCircle(handle, x, y, radius, paint.getHandle());
        keepAlive(paint);
    }

    public void drawOval(RectFloat rect, Paint paint) {
        if (!isEmpty(rect)) {
            nativeDrawOval(handle, rect, paint.getHandle());
        }
        keepAlive(paint);
    }

    public void drawArc(RectFloat rect, Arc arc, Paint paint) {
        if (!isEmpty(rect)) {
            nativeDrawArc(handle, rect, arc, paint.getHandle());
        }
        keepAlive(paint);
    }

    public void drawPath(Path path, Paint paint) {
        nativeDrawPath(handle, path.getHandle(), paint.getHandle());
        keepAlive(path, paint);
    }

    /** y is the baseline. */
    public void drawText(String text, float x, float y, Paint paint) {
        nativeDrawText(handle, paint.getHandle(), text, x, y);
        keepAlive(paint);
    }

    public void drawTextOnPath(String text, Path path, float along, float below, Paint paint) {
        nativeDrawTextOnPath(handle, paint.getHandle(), text, path.getHandle(), along, below);
        keepAlive(path, paint);
    }

    public void drawImage(PixelMapHolder image, RectFloat target, Paint paint) {
        if (!isEmpty(target)) {
            nativeDrawPixelMapHolderRect(handle, image, target, paint.getHandle());
        }
        keepAlive(paint);
    }

    public void drawImage(PixelMapHolder image, RectFloat part, RectFloat target, Paint paint) {
        if (!isEmpty(part) && !isEmpty(target)) {
            nativeDrawPixelMapHolderRectShape(handle, image, part, target, paint.getHandle());
        }
        keepAlive(paint);
    }

    public void drawImageInCircle(
            PixelMapHolder image, RectFloat part, float x, float y, float radius) {
        if (!isEmpty(part)) {
            nativeDrawPixelMapHolderCircleShape(handle, image, part, x, y, radius);
        }
        keepAlive();
    }

    public void drawImageInRoundRect(
            PixelMapHolder image, RectFloat part, RectFloat target, float radius) {
        if (!isEmpty(part) && !isEmpty(target)) {
            nativeDrawPixelMapHolderRoundRectShape(handle, image, part, target, radius, radius);
        }
        keepAlive();
    }

    /** The vertices stand row by row, each an x and a y. */
    public void drawImageOnMesh(
            PixelMapHolder image, int columns, int rows, float[] vertices, Paint paint) {
        nativeDrawDeformedPixelMap(
                handle, image, columns, rows, vertices, 0, null, 0, paint.getHandle());
        keepAlive(paint);
    }

    public void save() {
        nativeSave(handle);
        keepAlive();
    }

    public void restore() {
        nativeRestore(handle);
        keepAlive();
    }

    public void translate(float dx, float dy) {
        nativeTranslate(handle, dx, dy);
        keepAlive();
    }

    public void scale(float sx, float sy) {
        nativeScale(handle, sx, sy);
        keepAlive();
    }

    public void rotate(float degrees) {
        nativeRotate(handle, degrees, 0, 0);
        keepAlive();
    }

    /** To what lies INSIDE or OUTSIDE. */
    public void clipPath(Path path, int side) {
        nativeClipPath(handle, path.getHandle(), side);
        keepAlive(path);
    }

    /** As the bar for a value of 0 is. The natives would log it as a mistake. */
    private static boolean isEmpty(RectFloat rect) {
        return rect.left == rect.right || rect.top == rect.bottom;
    }

    /** Until here, neither the canvas nor what a native has just used of these is released. */
    private void keepAlive(NativeObject... used) {
        Reference.reachabilityFence(used);
        Reference.reachabilityFence(this);
    }

    public static native long nativeGetCanvasHandle();
    /** Draws into the texture at once. */
    public static native long nativeGetTextureCanvasHandle(long texture);
    /** Draws into the texture from now on. */
    public static native void nativeSetTexture(long handle, long texture);

    public static native void nativeDrawColor(long handle, int color, int mode);
    /** Implements {@link #drawPaint}. */
    public static native void nativeDrawPaint(long handle, long paint);
    public static native void nativeDrawPoint(long handle, float x, float y, long paint);
    /** `count` floats, two a point, from `offset` on. */
    public static native void nativeDrawPoints(
            long handle, float[] points, int offset, int count, long paint);
    public static native void nativeDrawLine(long handle, Object start, Object end, long paint);
    /** `count` floats, four a line, from `offset` on; none when they reach beyond `length`. */
    public static native void nativeDrawLines(
            long handle, float[] points, int offset, int count, int length, long paint);
    /** Implements {@link #drawRect}. */
    public static native void nativeDrawRect(long handle, Object rect, long paint);
    /** Implements {@link #drawRoundRect}. */
    public static native void nativeDrawRoundRect(
            long handle, Object rect, float rx, float ry, long paint);
    /** Implements {@link #drawCircle}. */
    public static native void nativeDrawCircle(
            long handle, float cx, float cy, float radius, long paint);
    /** Implements {@link #drawOval}. */
    public static native void nativeDrawOval(long handle, Object rect, long paint);
    /** The arc has the fields of {@link Arc}. */
    public static native void nativeDrawArc(long handle, Object rect, Object arc, long paint);
    /** Implements {@link #drawPath}. */
    public static native void nativeDrawPath(long handle, long path, long paint);
    public static native void nativeDrawRegion(long handle, long region, long paint);
    /** Fills the polygon with the paint's gradient colours, from `start` to `end`. */
    public static native void nativeDrawPolylineShadow(
            long handle, float[] coords, Object start, Object end, int count, long paint);
    /**
     * Modes: 0 triangles, 1 strip, 2 fan. `vertexCount` counts floats, two a vertex. Texture
     * coordinates, colours and indices may be null. The colours are multiplied by the paint's shader,
     * if it has one.
     */
    public static native void nativeDrawVertices(long handle, int mode, int vertexCount,
            float[] vertices, int vertexOffset, float[] texs, int texOffset,
            int[] colors, int colorOffset, short[] indices, int indexOffset, int indexCount,
            long paint);

    /** The paint's alignment tells which end of the text is at x; y is its baseline. */
    public static native void nativeDrawText(
            long handle, long paint, String text, float x, float y);
    /** Implements {@link #drawTextOnPath}. */
    public static native void nativeDrawTextOnPath(
            long handle, long paint, String text, long path, float hOffset, float vOffset);

    public static native void nativeDrawPixelMapHolder(
            long handle, Object pixelMapHolder, float x, float y, long paint);
    /** Implements {@link #drawImage}. */
    public static native void nativeDrawPixelMapHolderRect(
            long handle, Object pixelMapHolder, Object dst, long paint);
    /** Implements {@link #drawImage}. */
    public static native void nativeDrawPixelMapHolderRectShape(
            long handle, Object pixelMapHolder, Object src, Object dst, long paint);
    /** `rect` is the part of the pixel map that fills the circle. */
    public static native void nativeDrawPixelMapHolderCircleShape(
            long handle, Object pixelMapHolder, Object rect, float cx, float cy, float radius);
    /** `rect` is the part of the pixel map that fills the rounded rectangle. */
    public static native void nativeDrawPixelMapHolderRoundRectShape(
            long handle, Object pixelMapHolder, Object rect, Object roundRect, float rx, float ry);
    /** Stretches the pixel map over a grid of cells, whose vertices stand row by row. */
    public static native void nativeDrawDeformedPixelMap(long handle, Object pixelMapHolder,
            int gridWidth, int gridHeight, float[] vertices, int vertexOffset,
            int[] colors, int colorOffset, long paint);
    public static native void nativeDrawTexture(long handle, float x, float y, long texture);
    /** Draws the texture as it was the first time. */
    public static native void nativeDrawChangelessTexture(
            long handle, float x, float y, long texture);
    public static native void nativeDrawPicture(long handle, long picture);
    /** Only onto a canvas that records. */
    public static native void nativeDrawElement(long handle, long element);

    /** The saves answer the count before the call, for nativeRestoreToCount. */
    public static native int nativeSave(long handle);
    public static native int nativeSaveLayer(
            long handle, float left, float top, float right, float bottom, long paint);
    public static native int nativeSaveLayerAlpha(
            long handle, float left, float top, float right, float bottom, int alpha);
    /** Implements {@link #restore}. */
    public static native void nativeRestore(long handle);
    public static native void nativeRestoreToCount(long handle, int count);
    public static native int nativeGetSaveCount(long handle);

    /** Implements {@link #translate}. */
    public static native void nativeTranslate(long handle, float dx, float dy);
    /** Implements {@link #scale}. */
    public static native void nativeScale(long handle, float sx, float sy);
    /** Implements {@link #rotate}. */
    public static native void nativeRotate(long handle, float degrees, float px, float py);
    public static native void nativeSkew(long handle, float sx, float sy);
    public static native void nativeConcat(long handle, long matrix);
    public static native void nativeSetMatrix(long handle, long matrix);
    public static native void nativeResetMatrix(long handle);
    /** Writes into the matrix. */
    public static native void nativeGetMatrix(long handle, long matrix);

    /** Clips to what lies inside for 0, outside for 1. */
    public static native void nativeClipRect(long handle, Object rect, int op);
    /** Implements {@link #clipPath}. */
    public static native void nativeClipPath(long handle, long path, int op);
    public static native Rect nativeGetLocalClipBounds(long handle);
    public static native Rect nativeGetDeviceClipBounds(long handle);
    /** Whether nothing of it would be seen. */
    public static native boolean nativeQuickReject(
            long handle, float left, float top, float right, float bottom);
    public static native boolean nativeQuickReject(long handle, long path);

    static final class CanvasCleaner {
        static native void nativeCanvasRelease(long handle);
    }
}
