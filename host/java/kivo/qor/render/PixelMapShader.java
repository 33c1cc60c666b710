package kivo.qor.render;

/** Fills shapes with a picture. The tile modes are those of {@link Shader}. */
public final class PixelMapShader extends Shader {
    /** Creates a shader from a picture. */
    public PixelMapShader(PixelMapHolder image, int tileModeX, int tileModeY) {
        super(nativeGetPixelMapShaderHandle(/*matrix=*/0, image, tileModeX, tileModeY),
                PixelMapShaderCleaner::nativePixelMapShaderRelease);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetPixelMapShaderHandle(long matrix, Object pixelMapHolder, int tileX,
            int tileY);

    static final class PixelMapShaderCleaner {
        static native void nativePixelMapShaderRelease(long handle);
    }
}
