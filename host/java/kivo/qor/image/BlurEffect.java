package kivo.qor.image;

import kivo.media.image.PixelMap;

/** Blurs a picture. The engine cannot do this: see {@link kivo.qor.render.MaskFilter#blur} for blurred shapes. */
final class BlurEffect {
    private BlurEffect() {}

    // Natives. ------------------------------------------------------------------------------------

    static native void nativeBoxBlur(PixelMap source, PixelMap destination, int radius);
}
