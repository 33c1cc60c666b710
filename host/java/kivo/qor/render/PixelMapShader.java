package kivo.qor.render;

/** Fills with an image. */
public final class PixelMapShader extends Shader {
    public PixelMapShader(Object pixelMapHolder, int tileModeX, int tileModeY) {
        super(nativeGetPixelMapShaderHandle(0, pixelMapHolder, tileModeX, tileModeY),
                PixelMapShaderCleaner::nativePixelMapShaderRelease);
    }

    public static native long nativeGetPixelMapShaderHandle(
            long matrix, Object pixelMapHolder, int tileX, int tileY);

    static final class PixelMapShaderCleaner {
        static native void nativePixelMapShaderRelease(long handle);
    }
}
