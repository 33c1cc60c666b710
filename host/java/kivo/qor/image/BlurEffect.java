package kivo.qor.image;

import kivo.media.image.PixelMap;

/** Blurs one pixel map into another. */
public final class BlurEffect {
    private BlurEffect() {}

    /** The engine has no algorithm for it: it logs that, and leaves the destination as it is. */
    public static native void nativeBoxBlur(PixelMap source, PixelMap destination, int radius);
}
