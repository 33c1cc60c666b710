package kivo.qor.testkit;

import kivo.qor.render.Canvas;

/** Transparent pixels to draw on. */
public final class Pixels {
    public final long texture;
    private final Canvas canvas;

    static { System.load(System.getProperty("qor.testkit")); }

    public Pixels(int width, int height) {
        texture = newTexture(width, height);
        canvas = new Canvas(Canvas.nativeGetTextureCanvasHandle(texture));
    }

    public long canvas() { return canvas.getHandle(); }

    /** ARGB. */
    public int at(int x, int y) { return colorAt(texture, x, y); }

    public static final class Image { public long mNativePlatformBitmapPtr; }

    public static Image image(int width, int... colors) {
        Image image = new Image();
        image.mNativePlatformBitmapPtr = newBitmap(width, colors);
        return image;
    }

    private static native long newTexture(int w, int h);
    private static native int colorAt(long t, int x, int y);
    private static native long newBitmap(int w, int[] colors);
}
