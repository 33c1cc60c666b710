package kivo.qor.preview;

import java.lang.ref.Reference;
import java.util.ArrayList;
import java.util.List;
import java.util.function.Consumer;
import kivo.media.image.PixelMap;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.render.Path;
import kivo.qor.render.Texture;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.RectFloat;

/** A canvas for the time of one drawing, and the paints and paths that it draws with. */
final class Sheet {
    private static final int ALIGN_CENTER = 8;
    private static final int STYLE_STROKE = 1;
    private static final int ROUND = 1;

    /** A native object ends with its host object: these last as long as the sheet. */
    private final List<NativeObject> kept = new ArrayList<>();

    final long canvas;

    private Sheet(Canvas canvas) {
        this.canvas = keep(canvas);
    }

    /** Draws on the canvas, with `unit` pixels to a length of 1. */
    static void draw(Canvas canvas, float unit, Consumer<Sheet> drawing) {
        Sheet sheet = new Sheet(canvas);
        sheet.at(0, 0, () -> {
            Canvas.nativeScale(sheet.canvas, unit, unit);
            drawing.accept(sheet);
        });
        Reference.reachabilityFence(sheet);
    }

    /** Draws a new picture. */
    static PixelMap picture(int width, int height, float unit, Consumer<Sheet> drawing) {
        PixelMap pixels = new PixelMap(PixelMap.nativeCreate(width, height));
        Texture texture = new Texture(Texture.nativeGetTextureHandleWithPixelMap(pixels));
        draw(new Canvas(Canvas.nativeGetTextureCanvasHandle(texture.getHandle())), unit, drawing);
        Reference.reachabilityFence(texture);
        return pixels;
    }

    static RectFloat box(float x, float y, float width, float height) {
        return new RectFloat(x, y, x + width, y + height);
    }

    /** The object's handle, valid as long as the sheet is. */
    long keep(NativeObject object) {
        kept.add(object);
        return object.getHandle();
    }

    long fill(int color) {
        long paint = keep(new Paint());
        Paint.nativeSetColor(paint, color);
        Paint.nativeSetFilterBitmap(paint, true);
        return paint;
    }

    long fill(NativeObject shader) {
        long paint = fill(0xFF000000);
        Paint.nativeSetShader(paint, keep(shader));
        Paint.nativeSetDither(paint, true);
        return paint;
    }

    /** Makes the paint draw outlines, with round ends and corners. */
    static long stroke(long paint, float width) {
        Paint.nativeSetStyle(paint, STYLE_STROKE);
        Paint.nativeSetStrokeWidth(paint, width);
        Paint.nativeSetStrokeCap(paint, ROUND);
        Paint.nativeSetStrokeJoin(paint, ROUND);
        return paint;
    }

    long type(int color, int size) {
        long paint = fill(color);
        Paint.nativeSetTextSize(paint, size);
        Paint.nativeSetSubpixel(paint, true);
        return paint;
    }

    static long bold(long paint) {
        Paint.nativeSetFakeBoldText(paint, true);
        return paint;
    }

    /** Makes the paint draw text around its x. */
    static long centered(long paint) {
        Paint.nativeSetTextAlign(paint, ALIGN_CENTER);
        return paint;
    }

    /** y is the baseline. */
    void write(String text, float x, float y, long paint) {
        Canvas.nativeDrawText(canvas, paint, text, x, y);
    }

    /** Filled, with round corners. */
    void rectangle(float x, float y, float width, float height, float radius, int color) {
        Canvas.nativeDrawRoundRect(canvas, box(x, y, width, height), radius, radius, fill(color));
    }

    long path() {
        return keep(new Path());
    }

    /** Lines through the points, each an x and a y. */
    long polyline(float... points) {
        long path = path();
        Path.nativeMoveTo(path, points[0], points[1]);
        for (int i = 2; i < points.length; i += 2) {
            Path.nativeLineTo(path, points[i], points[i + 1]);
        }
        return path;
    }

    /** Draws with the origin at x, y, and undoes the clips and transforms of the drawing. */
    void at(float x, float y, Runnable drawing) {
        Canvas.nativeSave(canvas);
        Canvas.nativeTranslate(canvas, x, y);
        drawing.run();
        Canvas.nativeRestore(canvas);
    }
}
