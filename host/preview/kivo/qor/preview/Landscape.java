package kivo.qor.preview;

import static kivo.qor.preview.Drawing.*;

import kivo.media.image.PixelMap;
import kivo.qor.render.Canvas;
import kivo.qor.render.Path;
import kivo.qor.render.RadialShader;
import kivo.qor.utils.Point;

/** Draws a sunset behind hills, the picture that the pages show in many ways. */
final class Landscape {
    static final int SUN = 0xFFFFF8E1;

    private static final int WIDTH = 480;
    private static final int HEIGHT = 320;

    private static final int[] SKY = {0xFFFFE9A8, 0xFFFF9E6B, 0xFFD9568C, 0xFF4B3A9E};
    private static final int[] HILLS = {0xFFB04A8F, 0xFF7A3A8C, 0xFF472A72, 0xFF231A4D};

    private Landscape() {}

    /** Draws the picture with this size in pixels. If it is wider than 3 to 2, its lower part is cut off. */
    static PixelMap picture(int width, int height) {
        return Drawing.picture(width, height, (float) width / WIDTH, Landscape::draw);
    }

    private static void draw(Canvas canvas) {
        Point sun = new Point(290, 165);
        canvas.drawPaint(fill(new RadialShader(sun, 340, /*stops=*/null, SKY, /*tileMode=*/0)));
        canvas.drawCircle(sun.getX(), sun.getY(), 44, fill(SUN));
        for (int row = 0; row < HILLS.length; ++row) {
            // The outline begins with the lower edge. Then follows the ridge, from left to right.
            Path ridge = polyline(WIDTH, HEIGHT, 0, HEIGHT);
            for (int x = 0; x <= WIDTH; x += 4) {
                double swell = 17 * Math.sin(x / 63.0 + 2.1 * row);
                double ripple = 7 * Math.sin(x / 27.0 + 4 * row);
                ridge.lineTo(x, (float) (188 + 33 * row + swell + ripple));
            }
            canvas.drawPath(ridge, fill(HILLS[row]));
        }
    }
}
