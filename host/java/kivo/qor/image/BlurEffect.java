package kivo.qor.image;

import kivo.media.image.PixelMap;

/** Blurs a picture. The engine cannot do this: see {@link kivo.qor.render.MaskFilter#blur} for blurred shapes. */
public final class BlurEffect {
    private BlurEffect() {}

    /** Logs that the engine cannot blur pictures, and leaves the destination as it is. */
    public static native void nativeBoxBlur(PixelMap source, PixelMap destination, int radius);
}
