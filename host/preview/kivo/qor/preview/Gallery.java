package kivo.qor.preview;

import static kivo.qor.preview.Drawing.*;
import static kivo.qor.preview.Kit.*;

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

/** Drawings that show what a Canvas can do. The caller puts the origin into the upper left corner of each drawing. */
final class Gallery {
    /** The width of each drawing except `text`, which has TEXT_WIDTH. */
    static final int WIDTH = 360;
    static final int HEIGHT = 220;
    private static final int TEXT_WIDTH = 816;

    private final Canvas canvas;
    private final PixelMapHolder landscape;

    Gallery(Canvas canvas, PixelMapHolder landscape) {
        this.canvas = canvas;
        this.landscape = landscape;
    }

    void text() {
        drawGreetings();
        RectFloat divider = box(0, 138, TEXT_WIDTH, 2);
        canvas.drawRect(divider, fill(MIST));
        drawSizesAndStyles();
    }

    /** Draws four columns of three greetings. */
    private void drawGreetings() {
        String[][] greetings = {
            {"en", "Hello, world"}, {"el", "Γειά σου, κόσμε"}, {"ru", "Привет, мир"},
            {"zh-Hans", "你好，世界"}, {"ja", "こんにちは世界"}, {"ko", "안녕, 세상아"},
            {"hi", "नमस्ते दुनिया"}, {"th", "สวัสดีชาวโลก"}, {"ta", "வணக்கம் உலகே"},
            {"ar", "مرحبا بالعالم"}, {"he", "שלום עולם"}, {"en", "👋🏽 🌍 🎨 ✨"},
        };
        int[] colors = {INK, VIOLET, PINK, TEAL};
        float[] columnX = {0, 218, 426, 678};
        for (int i = 0; i < greetings.length; ++i) {
            Paint paint = letters(colors[i / 3], 23);
            paint.setLocales(greetings[i][0]);
            canvas.drawText(greetings[i][1], columnX[i / 3], 28 + i % 3 * 42, paint);
        }
    }

    /** Draws one line of words in several sizes and styles. */
    private void drawSizesAndStyles() {
        float x = 0;
        for (int size : new int[] {60, 42, 30, 20, 13}) {
            x = drawWord("Ag", letters(INK, size), x) + 10;
        }
        Paint[] styles = new Paint[4];
        Arrays.setAll(styles, i -> letters(INK, 24));
        styles[0].setFakeBoldText(true);
        styles[1].setTextSkew(-0.25f);
        styles[2].setUnderLine(true);
        styles[3].setStrikeThrough(true);
        String[] names = {"bold", "slanted", "underlined", "struck"};
        for (int i = 0; i < names.length; ++i) {
            x = drawWord(names[i], styles[i], x + 52);
        }
    }

    /** Draws a word at x, and returns the x at which it ends. */
    private float drawWord(String word, Paint paint, float x) {
        canvas.drawText(word, x, 204, paint);
        return x + paint.measureText(word);
    }

    void textOnPath() {
        Path wave = new Path();
        wave.moveTo(6, 84);
        wave.cubicTo(new Point(110, 0), new Point(220, 110), new Point(354, 60));
        canvas.drawPath(wave, stroke(fill(AMBER), 4));
        canvas.drawTextOnPath("Letters follow any curve at all", wave, /*along=*/16, /*below=*/-9,
                letters(INK, 23));

        Path outline = letters(INK, 84).getTextPath("Outline", 26, 204);
        canvas.drawPath(outline, fill(MIST));
        canvas.drawPath(outline, stroke(fill(VIOLET), 2));
    }

    void gradients() {
        int[] colors = {VIOLET, PINK, AMBER, TEAL, VIOLET};
        float[] stops = {0, 0.25f, 0.6f, 0.7f, 1};
        // A ring of which 80 percent are coloured, from its top on.
        RectFloat ring = box(14, 24, 172, 172);
        canvas.drawOval(ring, stroke(fill(MIST), 24));
        canvas.drawArc(ring, new Arc(/*startAngle=*/-90, /*sweepAngle=*/288, /*useCenter=*/false),
                stroke(fill(new SweepShader(100, 110, colors, stops)), 24));
        canvas.drawText("80%", 100, 124, centered(letters(INK, 38)));

        Paint ball = glow(276, 40, 92, 0xFFFFF3D6, AMBER, PINK, VIOLET);
        canvas.drawCircle(296, 62, 56, ball);
        canvas.drawRoundRect(box(232, 138, 128, 76), 18, glow(232, 214, 150, TEAL, VIOLET));
    }

    void shadows() {
        int[] colors = {VIOLET, PINK, TEAL};
        int[] blurs = {MaskFilter.BLUR_ALL, MaskFilter.BLUR_OUTSIDE, MaskFilter.BLUR_INSIDE};
        for (int i = 0; i < colors.length; ++i) {
            Paint tile = fill(colors[i]);
            tile.setShadow(0, 3 + 6 * i, 3 + 8 * i, colors[i] & 0x99FFFFFF);
            canvas.drawRoundRect(box(8 + 126 * i, 6, 92, 92), 22, tile);

            Paint disc = fill(colors[i]);
            disc.setMaskFilter(MaskFilter.blur(blurs[i], 12));
            canvas.drawCircle(54 + 126 * i, 178, 34, disc);
        }
    }

    void dashes() {
        Path arrow = polyline(-5, -5, 7, 0, -5, 5);
        PathEffect[] effects = {
            PathEffect.roundCorners(26),
            PathEffect.dashes(18, 12),
            PathEffect.dashes(0.1f, 11),  // dots, because lines have round ends
            PathEffect.stamps(arrow, 17),
        };
        int[] colors = {VIOLET, PINK, TEAL, AMBER};
        Path zigzag = polyline(6, 36, 76, 6, 146, 40, 216, 4, 286, 36, 354, 10);
        for (int i = 0; i < effects.length; ++i) {
            Paint paint = stroke(fill(colors[i]), 5);
            paint.setPathEffect(effects[i]);
            at(canvas, 0, 57 * i, () -> canvas.drawPath(zigzag, paint));
        }
    }

    void clips() {
        at(canvas, 102, 118, () -> {
            canvas.clipPath(star(/*outer=*/106, /*inner=*/56), Canvas.INSIDE);
            canvas.drawImage(landscape, box(-199, -118, 330, HEIGHT), fill(WHITE));
        });
        at(canvas, 292, 118, () -> {
            canvas.clipPath(circle(68), Canvas.INSIDE);
            canvas.clipPath(circle(32), Canvas.OUTSIDE);
            canvas.rotate(35);
            int[] colors = {VIOLET, PINK, AMBER, TEAL};
            for (int i = 0; i < 10; ++i) {
                RectFloat stripe = box(-70 + 14 * i, -70, 15, 140);
                canvas.drawRect(stripe, fill(colors[i % colors.length]));
            }
        });
    }

    void images() {
        canvas.drawImageInRoundRect(
                landscape, box(150, 80, 244, HEIGHT), box(0, 0, 244, HEIGHT), 18);
        canvas.drawImageInCircle(landscape, box(190, 80, 200, 200), 310, 50, 50);

        Paint grey = fill(WHITE);
        // Each channel gets the brightness of the pixel, and blue a little more.
        grey.setColorMatrix(new float[] {
            0.3f, 0.6f, 0.1f, 0, 0,
            0.3f, 0.6f, 0.1f, 0, 0,
            0.3f, 0.6f, 0.1f, 0, 14,
            0, 0, 0, 1, 0});
        canvas.drawImage(landscape, box(160, 50, 260, 260), box(260, 120, 100, 100), grey);
    }

    void blending() {
        int[] colors = {AMBER, PINK, TEAL};
        for (int i = 0; i < colors.length; ++i) {
            Paint disc = fill(colors[i]);
            disc.setBlendMode(Paint.BLEND_MULTIPLY);
            canvas.drawCircle(82 + 98 * i, 110, 82, disc);
        }
    }

    /** Bends the image like a flag in the wind. */
    void mesh() {
        int columns = 24;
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
        canvas.drawImageOnMesh(landscape, columns, rows, vertices, fill(WHITE));

        // Draw every second column and row of the mesh.
        Paint innerLine = stroke(fill(0x55FFFFFF), 1);
        Paint outerLine = stroke(fill(WHITE), 3);
        for (int row = 0; row <= rows; row += 2) {
            Path line = gridLine(vertices, /*first=*/row * (columns + 1), /*step=*/1, columns + 1);
            canvas.drawPath(line, row == 0 || row == rows ? outerLine : innerLine);
        }
        for (int column = 0; column <= columns; column += 2) {
            Path line = gridLine(vertices, /*first=*/column, /*step=*/columns + 1, rows + 1);
            canvas.drawPath(line, column == 0 || column == columns ? outerLine : innerLine);
        }
    }

    /** Returns a line through `count` vertices: the numbers `first`, `first + step`, `first + 2 * step` and so on. */
    private Path gridLine(float[] vertices, int first, int step, int count) {
        float[] points = new float[2 * count];
        for (int i = 0; i < count; ++i) {
            System.arraycopy(vertices, 2 * (first + i * step), points, 2 * i, 2);
        }
        return polyline(points);
    }

    /** Makes a paint that fills with a gradient around this point. */
    private Paint glow(float x, float y, float radius, int... colors) {
        Point center = new Point(x, y);
        return fill(new RadialShader(center, radius, /*stops=*/null, colors, /*tileMode=*/0));
    }

    private Path circle(float radius) {
        Path path = new Path();
        path.addCircle(new Point(0, 0), radius);
        return path;
    }

    private Path star(float outer, float inner) {
        float[] points = new float[20];
        for (int i = 0; i < 10; ++i) {
            float radius = i % 2 == 0 ? outer : inner;
            points[2 * i] = radius * (float) Math.sin(i * Math.PI / 5);
            points[2 * i + 1] = -radius * (float) Math.cos(i * Math.PI / 5);
        }
        return polyline(points);
    }
}
