package kivo.qor.testkit;

import java.util.Arrays;
import kivo.media.image.PixelMap;
import kivo.qor.render.Canvas;
import kivo.qor.render.PixelMapHolder;
import kivo.qor.render.Texture;

/** A canvas of transparent pixels, which a test can draw on and read. */
public final class Pixels {
    /** Stands in for a PixelMapHolder. The engine accepts any class that has this field. */
    public static final class HolderStandIn {
        public long mNativePlatformBitmapPtr;
    }

    private final int width;
    private final PixelMap pixelMap;
    private final Texture texture;
    /** The canvas, whose handle is `canvas()`. */
    public final Canvas canvas;

    public Pixels(int width, int height) {
        this.width = width;
        pixelMap = new PixelMap(width, height);
        texture = new Texture(pixelMap);
        canvas = new Canvas(texture);
    }

    /** Returns an image with these colours, row by row. */
    public static PixelMapHolder image(int width, int... colors) {
        PixelMap image = new PixelMap(width, colors.length / width);
        image.setPixels(colors);
        return new PixelMapHolder(image);
    }

    public long canvas() {
        return canvas.getHandle();
    }

    public long texture() {
        return texture.getHandle();
    }

    /** Returns a hash of all pixels. */
    public int hash() {
        return Arrays.hashCode(pixelMap.getPixels());
    }

    /** Returns a pixel as ARGB, with its colours multiplied by alpha. */
    public int at(int x, int y) {
        return pixelMap.getPixels()[y * width + x];
    }
}
