package kivo.qor.preview;

import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.lang.ref.Reference;
import java.util.ArrayList;
import java.util.List;
import javax.imageio.ImageIO;
import kivo.media.image.PixelMap;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.render.Path;
import kivo.qor.render.PixelMapHolder;
import kivo.qor.render.Texture;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.RectFloat;

/** Pixels, the canvas that draws on them, and the paints and paths that it draws with. */
final class Sheet {
    static final int ALIGN_CENTER = 8;

    private static final int STYLE_STROKE = 1;
    private static final int ROUND = 1;

    /** A native object ends with its host object: these last as long as the sheet. */
    private final List<NativeObject> kept = new ArrayList<>();
    private final PixelMap pixels;

    final long canvas;

    Sheet(int width, int height) {
        pixels = new PixelMap(PixelMap.nativeCreate(width, height));
        long texture = keep(new Texture(Texture.nativeGetTextureHandleWithPixelMap(pixels)));
        canvas = keep(new Canvas(Canvas.nativeGetTextureCanvasHandle(texture)));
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

    /** The pixels, for another canvas to draw. */
    PixelMapHolder toImage() {
        return new PixelMapHolder(pixels);
    }

    /** Without transparency. */
    byte[] toPng() throws IOException {
        long map = pixels.getHandle();
        BufferedImage image = new BufferedImage(PixelMap.nativeGetWidth(map),
                PixelMap.nativeGetHeight(map), BufferedImage.TYPE_INT_RGB);
        int[] colors = ((DataBufferInt) image.getRaster().getDataBuffer()).getData();
        boolean read = PixelMap.nativeReadPixels(map, colors);
        Reference.reachabilityFence(this);
        if (!read) {
            throw new IOException("the engine has no pixels");
        }
        ByteArrayOutputStream png = new ByteArrayOutputStream();
        ImageIO.write(image, "png", png);
        return png.toByteArray();
    }
}
