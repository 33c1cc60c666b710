package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;
import static kivo.qor.preview.Sheet.box;
import static kivo.qor.preview.Sheet.stroke;

import java.util.Arrays;
import kivo.qor.render.Arc;
import kivo.qor.render.Canvas;
import kivo.qor.render.MaskFilter;
import kivo.qor.render.Paint;
import kivo.qor.render.Path;
import kivo.qor.render.PathEffect;
import kivo.qor.render.PixelMapHolder;
import kivo.qor.render.RadialShader;
import kivo.qor.render.SweepShader;
import kivo.qor.utils.Point;
import kivo.qor.utils.RectFloat;

/** What the canvas can do, a drawing for each theme. Each has its own origin. */
final class Gallery {
    /** Of a drawing; that of the text is wider. */
    static final int WIDTH = 360;
    static final int HEIGHT = 220;
    private static final int TEXT_WIDTH = 804;

    private static final int INTERSECT = 0;
    private static final int SUBTRACT = 1;
    private static final int MULTIPLY = 24;

    private final Sheet sheet;
    private final long canvas;
    private final PixelMapHolder landscape;

    Gallery(Sheet sheet, PixelMapHolder landscape) {
        this.sheet = sheet;
        this.canvas = sheet.canvas;
        this.landscape = landscape;
    }

    void text() {
        String[][] greetings = {
            {"en", "Hello, world"}, {"el", "Γειά σου, κόσμε"}, {"ru", "Привет, мир"},
            {"zh-Hans", "你好，世界"}, {"ja", "こんにちは世界"}, {"ko", "안녕, 세상아"},
            {"hi", "नमस्ते दुनिया"}, {"th", "สวัสดีชาวโลก"}, {"ta", "வணக்கம் உலகே"},
            {"ar", "مرحبا بالعالم"}, {"he", "שלום עולם"}, {"en", "👋🏽 🌍 🎨 ✨"},
        };
        int[] colors = {INK, VIOLET, PINK, TEAL};
        float[] columns = {0, 214, 418, 668};
        for (int i = 0; i < greetings.length; ++i) {
            long paint = sheet.type(colors[i / 3], 23);
            Paint.nativeSetLocales(paint, greetings[i][0]);
            Canvas.nativeDrawText(canvas, paint, greetings[i][1], columns[i / 3], 28 + i % 3 * 42);
        }
        RectFloat rule = box(0, 138, TEXT_WIDTH, 2);
        Canvas.nativeDrawRect(canvas, rule, sheet.fill(MIST));

        float x = 0;
        for (int size : new int[] {60, 42, 30, 20, 13}) {
            x = word("Ag", sheet.type(INK, size), x) + 10;
        }
        long[] styles = new long[4];
        Arrays.setAll(styles, i -> sheet.type(INK, 24));
        Paint.nativeSetFakeBoldText(styles[0], true);
        Paint.nativeHorizontalTilt(styles[1], -0.25f);
        Paint.nativeSetUnderLine(styles[2], true);
        Paint.nativeSetStrikeThrough(styles[3], true);
        String[] names = {"bold", "slanted", "underlined", "struck"};
        for (int i = 0; i < names.length; ++i) {
            x = word(names[i], styles[i], x + 48);
        }
    }

    /** Answers where the word ends. */
    private float word(String word, long paint, float x) {
        Canvas.nativeDrawText(canvas, paint, word, x, 204);
        return x + Paint.nativeMeasureText(paint, word);
    }

    void textOnPath() {
        long wave = sheet.path();
        Path.nativeMoveTo(wave, 6, 92);
        Path.nativeCubicTo(wave, new Point(110, -30), new Point(230, 170), new Point(354, 48));
        Canvas.nativeDrawPath(canvas, wave, stroke(sheet.fill(AMBER), 4));
        Canvas.nativeDrawTextOnPath(
                canvas, sheet.type(INK, 23), "Letters follow any curve at all", wave, 14, -11);

        long outline = sheet.path();
        Paint.nativeAddTextToPath(sheet.type(INK, 84), "Outline", 26, 204, outline);
        Canvas.nativeDrawPath(canvas, outline, sheet.fill(MIST));
        Canvas.nativeDrawPath(canvas, outline, stroke(sheet.fill(VIOLET), 2));
    }

    void gradients() {
        int[] wheel = {VIOLET, PINK, AMBER, TEAL, VIOLET};
        float[] stops = {0, 0.25f, 0.6f, 0.7f, 1};
        RectFloat ring = box(14, 24, 172, 172);
        Canvas.nativeDrawOval(canvas, ring, stroke(sheet.fill(MIST), 24));
        Canvas.nativeDrawArc(canvas, ring, new Arc(-90, 288, false),
                stroke(sheet.fill(new SweepShader(100, 110, wheel, stops)), 24));
        sheet.write("80%", 100, 124, Sheet.centered(sheet.type(INK, 38)));

        long ball = glow(276, 40, 92, 0xFFFFF3D6, AMBER, PINK, VIOLET);
        Canvas.nativeDrawCircle(canvas, 296, 62, 56, ball);
        Canvas.nativeDrawRoundRect(
                canvas, box(232, 138, 128, 76), 18, 18, glow(232, 214, 150, TEAL, VIOLET));
    }

    void shadows() {
        int[] colors = {VIOLET, PINK, TEAL};
        for (int i = 0; i < colors.length; ++i) {
            long tile = sheet.fill(colors[i]);
            Paint.nativeSetBlurDrawLooper(tile, 0, 3 + 6 * i, 3 + 8 * i, colors[i] & 0x99FFFFFF);
            Canvas.nativeDrawRoundRect(canvas, box(8 + 126 * i, 6, 92, 92), 22, 22, tile);

            long disc = sheet.fill(colors[i]);
            int style = new int[] {0, 2, 3}[i];  // all of it, outside, inside
            MaskFilter blur = new MaskFilter(MaskFilter.nativeGetBlurMaskFilterHandle(style, 12));
            Paint.nativeSetMaskFilter(disc, sheet.keep(blur));
            Canvas.nativeDrawCircle(canvas, 54 + 126 * i, 178, 34, disc);
        }
    }

    void dashes() {
        long arrow = sheet.polyline(-5, -5, 7, 0, -5, 5);
        long[] effects = {
            PathEffect.nativeGetCornerPathEffectHandle(26),
            PathEffect.nativeGetDashPathEffectHandle(new float[] {18, 12}, 2, 0),
            PathEffect.nativeGetDashPathEffectHandle(new float[] {0.1f, 11}, 2, 0),
            PathEffect.nativeGet1DPathEffectHandle(arrow, 1, 17, 0),
        };
        int[] colors = {VIOLET, PINK, TEAL, AMBER};
        long zigzag = sheet.polyline(6, 36, 76, 6, 146, 40, 216, 4, 286, 36, 354, 10);
        for (int i = 0; i < effects.length; ++i) {
            long paint = stroke(sheet.fill(colors[i]), 5);
            Paint.nativeSetPathEffect(paint, sheet.keep(new PathEffect(effects[i])));
            sheet.at(0, 57 * i, () -> Canvas.nativeDrawPath(canvas, zigzag, paint));
        }
    }

    void clips() {
        sheet.at(102, 118, () -> {
            Canvas.nativeClipPath(canvas, star(106, 56), INTERSECT);
            Canvas.nativeDrawPixelMapHolderRect(
                    canvas, landscape, box(-199, -118, 330, HEIGHT), sheet.fill(WHITE));
        });
        sheet.at(292, 118, () -> {
            Canvas.nativeClipPath(canvas, circle(68), INTERSECT);
            Canvas.nativeClipPath(canvas, circle(32), SUBTRACT);
            Canvas.nativeRotate(canvas, 35, 0, 0);
            int[] colors = {VIOLET, PINK, AMBER, TEAL};
            for (int i = 0; i < 10; ++i) {
                RectFloat stripe = box(-70 + 14 * i, -70, 15, 140);
                Canvas.nativeDrawRect(canvas, stripe, sheet.fill(colors[i % colors.length]));
            }
        });
    }

    void images() {
        Canvas.nativeDrawPixelMapHolderRoundRectShape(canvas, landscape,
                box(150, 80, 244, HEIGHT), box(0, 0, 244, HEIGHT), 18, 18);
        Canvas.nativeDrawPixelMapHolderCircleShape(
                canvas, landscape, box(190, 80, 200, 200), 310, 50, 50);

        long grey = sheet.fill(WHITE);
        Paint.nativeSetColorFilter(grey, new float[] {
            0.3f, 0.6f, 0.1f, 0, 0,
            0.3f, 0.6f, 0.1f, 0, 0,
            0.3f, 0.6f, 0.1f, 0, 14,
            0, 0, 0, 1, 0});
        Canvas.nativeDrawPixelMapHolderRectShape(
                canvas, landscape, box(160, 50, 260, 260), box(260, 120, 100, 100), grey);
    }

    void blending() {
        int[] colors = {AMBER, PINK, TEAL};
        for (int i = 0; i < colors.length; ++i) {
            long disc = sheet.fill(colors[i]);
            Paint.nativeSetBlendMode(disc, MULTIPLY);
            Canvas.nativeDrawCircle(canvas, 82 + 98 * i, 110, 82, disc);
        }
    }

    /** The image as a flag in the wind. */
    void mesh() {
        int columns = 48;
        int rows = 12;
        float[] vertices = new float[2 * (columns + 1) * (rows + 1)];
        int next = 0;
        for (int row = 0; row <= rows; ++row) {
            for (int column = 0; column <= columns; ++column) {
                float across = (float) column / columns;
                float down = (float) row / rows;
                vertices[next++] = 8 + 336 * across + 8 * across * (float) Math.sin(4 * down);
                vertices[next++] = 16 + 186 * down + 15 * (float) Math.sin(9 * across + down);
            }
        }
        Canvas.nativeDrawDeformedPixelMap(
                canvas, landscape, columns, rows, vertices, 0, null, 0, sheet.fill(WHITE));

        // The mesh itself, every fourth column and every second row of it.
        long thread = stroke(sheet.fill(0x55FFFFFF), 1);
        long edge = stroke(sheet.fill(WHITE), 3);
        for (int row = 0; row <= rows; row += 2) {
            long line = gridLine(vertices, row * (columns + 1), 1, columns + 1);
            Canvas.nativeDrawPath(canvas, line, row % rows == 0 ? edge : thread);
        }
        for (int column = 0; column <= columns; column += 4) {
            long line = gridLine(vertices, column, columns + 1, rows + 1);
            Canvas.nativeDrawPath(canvas, line, column % columns == 0 ? edge : thread);
        }
    }

    private long gridLine(float[] vertices, int first, int step, int count) {
        float[] points = new float[2 * count];
        for (int i = 0; i < count; ++i) {
            System.arraycopy(vertices, 2 * (first + i * step), points, 2 * i, 2);
        }
        return sheet.polyline(points);
    }

    private long glow(float x, float y, float radius, int... colors) {
        return sheet.fill(new RadialShader(new Point(x, y), radius, null, colors, 0));
    }

    private long circle(float radius) {
        long path = sheet.path();
        Path.nativeAddCircle(path, new Point(0, 0), radius, 0);
        return path;
    }

    private long star(float outer, float inner) {
        float[] points = new float[20];
        for (int i = 0; i < 10; ++i) {
            float radius = i % 2 == 0 ? outer : inner;
            points[2 * i] = radius * (float) Math.sin(i * Math.PI / 5);
            points[2 * i + 1] = -radius * (float) Math.cos(i * Math.PI / 5);
        }
        return sheet.polyline(points);
    }
}
