package kivo.qor.render;

/** A gradient around a centre, clockwise from three o'clock. */
public final class SweepShader extends Shader {
    /** `stops` say where each colour stands, from 0 to 1; null spreads the colours evenly. */
    public SweepShader(float centerX, float centerY, int[] colors, float[] stops) {
        super(nativeGetSweepShaderHandle(/*matrix=*/0, centerX, centerY, colors, stops),
                SweepShaderCleaner::nativeSweepShaderRelease);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetSweepShaderHandle(long matrix, float centerX, float centerY, int[] colors,
            float[] stops);

    static final class SweepShaderCleaner {
        static native void nativeSweepShaderRelease(long handle);
    }
}
