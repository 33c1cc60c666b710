package kivo.qor.testkit;

import java.util.Arrays;
import kivo.media.image.PixelMap;
import kivo.qor.render.Canvas;
import kivo.qor.render.PixelMapHolder;
import kivo.qor.render.Texture;

/** Transparent pixels to draw on. */
public final class Pixels {
    /** A holder of the test's own: the engine takes any class that has the field. */
    public static final class Image {
        public long mNativePlatformBitmapPtr;
    }

    private final int width;
    private final int[] colors;
    private final PixelMap pixelMap;
    private final Texture texture;
    private final Canvas canvas;

    public Pixels(int width, int height) {
        this.width = width;
        colors = new int[width * height];
        pixelMap = new PixelMap(PixelMap.nativeCreate(width, height));
        texture = new Texture(Texture.nativeGetTextureHandleWithPixelMap(pixelMap));
        canvas = new Canvas(Canvas.nativeGetTextureCanvasHandle(texture.getHandle()));
    }

    /** An image of those colours, row by row. */
    public static PixelMapHolder image(int width, int... colors) {
        PixelMap image = new PixelMap(PixelMap.nativeCreate(width, colors.length / width));
        PixelMap.nativeWritePixels(image.getHandle(), colors);
        return new PixelMapHolder(image);
    }

    public long canvas() {
        return canvas.getHandle();
    }

    public long texture() {
        return texture.getHandle();
    }

    /** Equal pictures have the same hash. */
    public int hash() {
        PixelMap.nativeReadPixels(pixelMap.getHandle(), colors);
        return Arrays.hashCode(colors);
    }

    /** ARGB, with colours multiplied by alpha. */
    public int at(int x, int y) {
        PixelMap.nativeReadPixels(pixelMap.getHandle(), colors);
        return colors[y * width + x];
    }
}
