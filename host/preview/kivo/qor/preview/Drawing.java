package kivo.qor.preview;

import java.util.function.Consumer;
import kivo.media.image.PixelMap;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.render.Path;
import kivo.qor.render.Shader;
import kivo.qor.render.Texture;
import kivo.qor.text.Font;
import kivo.qor.utils.RectFloat;

/** Makes the pictures, paints and paths that the pages draw with. */
final class Drawing {
    private Drawing() {}

    /** Draws with all lengths multiplied by `unit`. */
    static void scaled(Canvas canvas, float unit, Runnable drawing) {
        at(canvas, 0, 0, () -> {
            canvas.scale(unit, unit);
            drawing.run();
        });
    }

    /** Draws with the origin at x, y, and undoes the clips and transforms of the drawing. */
    static void at(Canvas canvas, float x, float y, Runnable drawing) {
        canvas.save();
        canvas.translate(x, y);
        drawing.run();
        canvas.restore();
    }

    /** Draws a new picture of this size in pixels. The lengths of the drawing are multiplied by `unit`. */
    static PixelMap picture(int width, int height, float unit, Consumer<Canvas> drawing) {
        PixelMap pixels = new PixelMap(width, height);
        Canvas canvas = new Canvas(new Texture(pixels));
        canvas.scale(unit, unit);
        drawing.accept(canvas);
        return pixels;
    }

    static Paint fill(int color) {
        Paint paint = new Paint();
        paint.setColor(color);
        paint.setFilterBitmap(true);
        return paint;
    }

    static Paint fill(Shader shader) {
        Paint paint = fill(0xFF000000);
        paint.setShader(shader);
        paint.setDither(true);
        return paint;
    }

    /** Makes the paint draw outlines, with round ends and corners. */
    static Paint stroke(Paint paint, float width) {
        paint.setRoundStroke(width);
        return paint;
    }

    static Paint letters(int color, int size) {
        Paint paint = fill(color);
        paint.setTextSize(size);
        paint.setSubpixel(true);
        return paint;
    }

    static Paint bold(Paint paint) {
        paint.setFont(Font.getDefaultBold());
        return paint;
    }

    /** Makes the paint centre text at its x. */
    static Paint centered(Paint paint) {
        paint.setTextAlign(Paint.ALIGN_CENTER);
        return paint;
    }

    static RectFloat box(float x, float y, float width, float height) {
        return new RectFloat(x, y, x + width, y + height);
    }

    /** Returns lines through these points. `points` has the x and the y of each. */
    static Path polyline(float... points) {
        Path path = new Path();
        path.moveTo(points[0], points[1]);
        for (int i = 2; i < points.length; i += 2) {
            path.lineTo(points[i], points[i + 1]);
        }
        return path;
    }
}
