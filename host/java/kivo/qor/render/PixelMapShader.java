package kivo.qor.render;

/** Fills shapes with a picture. The tile modes are those of {@link Shader}. */
public final class PixelMapShader extends Shader {
    /** Creates a shader from a {@link PixelMapHolder}. */
    public PixelMapShader(Object pixelMapHolder, int tileModeX, int tileModeY) {
        super(nativeGetPixelMapShaderHandle(/*matrix=*/0, pixelMapHolder, tileModeX, tileModeY),
                PixelMapShaderCleaner::nativePixelMapShaderRelease);
    }

    /** Creates the native shader. `matrix` is the handle of a matrix that transforms it, or 0. */
    public static native long nativeGetPixelMapShaderHandle(
            long matrix, Object pixelMapHolder, int tileX, int tileY);

    static final class PixelMapShaderCleaner {
        static native void nativePixelMapShaderRelease(long handle);
    }
}
