package kivo.qor.render;

import kivo.media.image.PixelMap;
import kivo.qor.utils.NativeObject;

/** Pixels that one canvas draws into, and another one draws. Any thread may make one, see {@link PixelMap}. */
public final class Texture extends NativeObject {
    /** Uses the pixels of this pixel map: what is drawn into the texture also appears there. */
    public Texture(PixelMap pixelMap) {
        this(nativeGetTextureHandleWithPixelMap(pixelMap));
    }

    /** Takes over a native texture. */
    public Texture(long handle) {
        super(handle, TextureCleaner::nativeTextureRelease);
    }

    /**
     * Creates a texture with transparent pixels. Colour types: 1 alpha, 2 RGB 565, 3 ARGB 4444, 4 RGBA 8888, 5 BGRA
     * 8888, 6 RGBA in floats. Alpha types: 1 opaque, 2 premultiplied, 3 not premultiplied.
     */
    public static native long nativeGetTextureHandle(
            int width, int height, int colorType, int alphaType);
    /** Creates a texture that uses the pixels of this pixel map. */
    public static native long nativeGetTextureHandleWithPixelMap(Object pixelMap);
    /** Despite its name, copies the texture into the pixel map. */
    public static native void nativeResetPixelMap(long handle, Object pixelMap);

    static final class TextureCleaner {
        static native void nativeTextureRelease(long handle);
    }
}
