package kivo.qor.render;

import kivo.media.image.PixelMap;
import kivo.qor.utils.NativeObject;

/** Pixels that one canvas draws into, and another one draws. Any thread may make one, see {@link PixelMap}. */
public final class Texture extends NativeObject {
    /** Uses the pixels of this pixel map: what is drawn into the texture also appears there. */
    public Texture(PixelMap pixelMap) {
        super(nativeGetTextureHandleWithPixelMap(pixelMap), TextureCleaner::nativeTextureRelease);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTextureHandle(int width, int height, int colorType, int alphaType);
    static native long nativeGetTextureHandleWithPixelMap(Object pixelMap);
    /** Despite its name, copies the texture into the pixel map. */
    static native void nativeResetPixelMap(long handle, Object pixelMap);

    static final class TextureCleaner {
        static native void nativeTextureRelease(long handle);
    }
}
